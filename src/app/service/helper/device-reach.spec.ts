/*
 * Checks DeviceReach.isOnline against a table of devices and homes, each row naming the expected
 * answer. The home and the road are plain stubs, but isServed is borrowed from the
 * DiscoverHelperService prototype, so the real gateway rule runs with the stub as its "this" and
 * reads the stub's home. The phone's connection type is not stubbed, so outside trial mode a true
 * answer needs a test platform that doesn't report "none".
 */
import { TestBed } from '@angular/core/testing';
import { EngmodeService } from '../engmode.service';
import { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import type { NetModel } from '../model/net-status';
import { DeviceReach } from './device-reach';
import { DiscoverHelperService } from './discover-helper.service';
import { UIDataService } from './ui-data.service';

interface Home {
  road?: NetModel;
  internet?: boolean;
  isTrial?: boolean;
  /**
   * Null stands for a home without a main gateway; left out, the home gets one that is online.
   */
  hub?: Partial<DeviceRecord> | null;
  panel?: Partial<DeviceRecord>;
  /** Another hub, on which the device hangs. */
  own?: Partial<DeviceRecord>;
}

const ZIGBEE = { type: 'Switch_1gang' } as const;
const BEHIND_PANEL = { ...ZIGBEE, gatewayId: 'panel' };
/**
 * Names no gatewayId, so its own masterconnect has to decide whether the main gateway reaches it.
 */
const LIGHT_OF_PANEL = { type: 'VeltaSwitch_2gang', isMaster: 0 } as const;

// An alive of 2 shows both modes: normally just 1 counts, so the answer is false, while a trial
// accepts any truthy value.
it.each<[boolean, Partial<DeviceRecord>, Home]>([
  [true, ZIGBEE, {}],
  [false, { ...ZIGBEE, alive: 0 }, {}],
  [false, ZIGBEE, { hub: null }],
  [false, ZIGBEE, { hub: { alive: 0 } }],
  [false, ZIGBEE, { internet: false }],
  [true, ZIGBEE, { road: 'wss', internet: false }],
  [true, { ...ZIGBEE, gatewayId: 'hub' }, {}],
  [true, BEHIND_PANEL, { panel: { alive: 1, masterconnect: 1 } }],
  [false, BEHIND_PANEL, { panel: { alive: 1, masterconnect: 0 } }],
  [false, BEHIND_PANEL, {}],
  [true, ZIGBEE, { hub: { alive: 0 }, own: { alive: 1 } }],
  [false, ZIGBEE, { own: { alive: 0 } }],
  [false, ZIGBEE, { road: 'wss', own: { alive: 1 } }],
  [true, { ...LIGHT_OF_PANEL, masterconnect: 1 }, {}],
  [false, { ...LIGHT_OF_PANEL, masterconnect: 0 }, {}],
  [false, { type: 'TouchPanelGateway', isMaster: 0, masterconnect: 0 }, {}],
  [true, { type: 'TouchPanelGateway', isMaster: 1 }, { hub: null }],
  [false, { type: 'TouchPanelGateway', isMaster: 1 }, { road: 'ws' }],
  [true, { type: 'Lock' }, { hub: null }],
  [false, { type: 'Lock' }, { road: 'wss' }],
  [true, { type: 'BlemeshGateway' }, { hub: null }],
  [false, { type: 'BlemeshSwitch_1gang', alive: 0 }, {}],
  [false, { ...ZIGBEE, alive: 2 }, {}],
  [true, { ...ZIGBEE, alive: 2 }, { isTrial: true }],
])('says %s for %o in a home with %o', (expected, device, home) => {
  const { road = 'mqtt', internet = true, isTrial = false, hub = {}, panel, own } = home;
  // A null hub passes through the && and leaves the home without a gateway, while {} becomes an
  // online Gateway_COO.
  const main = hub && { id: 'hub', type: 'Gateway_COO', alive: 1, ...hub };
  const house = {
    getDeviceParts: () => (panel ? [panel] : []),
    getGatewayInfo: () => main ?? undefined,
    getOwnGateway: () => own,
    getSubGateway: () => undefined,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: EngmodeService, useValue: {} },
      { provide: HomeService, useValue: house },
      {
        provide: UIDataService,
        useValue: { isNormalMode: () => !isTrial },
      },
      {
        provide: DiscoverHelperService,
        useValue: {
          getAppState: () => ({ netModel: road }),
          isOffline: () => !internet,
          isDeviceOffline: ({ alive }: DeviceRecord) => !alive,
          isServed: DiscoverHelperService.prototype.isServed,
          home: house,
        },
      },
    ],
  });
  // The row's fields come last, so they override these defaults.
  const asked = { id: 'd1', type: 'Switch_1gang', alive: 1, ...device } as const;
  expect(TestBed.inject(DeviceReach).isOnline(asked)).toBe(expected);
});
