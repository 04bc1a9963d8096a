/*
 * Opens each panel in `DEVICES` with the network there, takes the network away and reads the text
 * again. The word "Offline" must then appear, and a value that holds only now must be gone. Panels
 * in `OTHERS` are merely counted as known.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TestPanels } from '../../../test-panels';
import { GlobalService } from '../../service/helper/global.service';
import type { DevicePanel } from './panel-frame/device-panel';
import { panels } from './panel.routes';

/** A device for each panel, and what it shows that only holds now. */
const DEVICES: Record<string, [name: string, shown?: string]> = {
  'switch-1gang': ['Kitchen switch'],
  light: ['Ceiling light', '70%'],
  'dimmer-switch': ['Study lights'],
  socket: ['Coffee machine', 'On'],
  sps: ['Television socket'],
  'track-socket': ['Track socket', '320'],
  'circuit-breaker': ['Lighting breaker', 'On'],
  'smart-rcbo': ['Kitchen breaker', '50.0 Hz'],
  curtain: ['Curtains', '100%'],
  'air-conditioner': ['Air conditioner', '24℃'],
  'fresh-air': ['Guest fresh air', '24℃'],
  'floor-heating': ['Floor heating', '23℃'],
  'pir-sensor': ['Motion sensor'],
  'air-quality-sensor': ['Kitchen air', '612'],
  'remote-controller': ['Scene remote'],
  'auxiliary-switch': ['Door keys'],
  'blefree-switch': ['Light keys'],
  'gateway-panel': ['Home hub'],
  'ir-controller': ['Media remote'],
};
/** They say by themselves why nothing can be told, or stand for a remote of the hub. */
const OTHERS = [
  'lock',
  'television',
  'setbox',
  'internet-box',
  'midea-fan',
  'air-conditioner-infrared',
  'infrared/customize',
];

describe('without the internet, the panel of', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('every device is known here', () => {
    // Sorted, since only the names matter. A path missing from the lists, one too many or one in
    // both lists fails here.
    expect([...Object.keys(DEVICES), ...OTHERS].sort()).toEqual(Object.keys(panels).sort());
  });

  it.each(Object.entries(DEVICES))(
    '%s says so, and shows nothing as if it were now',
    async (path, [name, shown = '']) => {
      const home = new TestPanels();
      const loaded = (await panels[path]()) as Record<string, Type<DevicePanel>>;
      const { text } = home.open(Object.values(loaded)[0], name);
      // A panel without a value has '' here, which any text contains, so this line then checks
      // nothing.
      expect(text()).toContain(shown);
      expect(text()).not.toContain('Offline');
      // The panel stays open meanwhile, so it must react to the change and not just look on entry.
      TestBed.inject(GlobalService).setNetworkAvailable(false);
      expect(text()).toContain('Offline');
      // Guarded because no text could pass for lacking ''.
      if (shown) expect(text()).not.toContain(shown);
    },
  );
});
