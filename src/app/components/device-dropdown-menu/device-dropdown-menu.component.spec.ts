/*
 * Opens the menu for a given device, chooses an entry by its visible text and checks which page
 * the navigator was sent to. The navigator, the room lookup and the check for editing are
 * replaced, so no page is really opened. The texts are not replaced, so the entries are found by
 * the words that the user reads.
 */
import { TestBed } from '@angular/core/testing';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { DeviceDropdownMenuComponent } from './device-dropdown-menu.component';

describe("a panel's menu", () => {
  const television = {
    id: 'tv1-7',
    type: 'tv',
    typeId: '2',
    irDeviceId: 'hub',
    brandId: '5',
    brandName: 'Any',
  };
  // Read at the moment of the call, so a test may change it before it chooses.
  let canEdit: boolean;
  let opened: unknown[][];

  /** Chooses an entry by its name, if there is one. */
  const choose = async (device: object, entry: string, virtual_type?: string) => {
    // Stands in for both ways of navigating, so `opened` tells the page and its parameters but not
    // which of the two was used.
    const open = (...page: unknown[]) => opened.push(page);
    // Providers can't be changed once the component has been created, so this comes first, and a
    // test can call `choose` only once.
    TestBed.configureTestingModule({
      providers: [
        { provide: DiscoverHelperService, useValue: { canDeviceEdit: () => canEdit } },
        {
          provide: NavigatorService,
          useValue: { open, navigateForward: open },
        },
        {
          provide: UIDataService,
          useValue: {
            getDeviceRoomId: () => '7',
          },
        },
      ],
    });
    const fixture = TestBed.createComponent(DeviceDropdownMenuComponent);
    fixture.componentRef.setInput('device', device);
    fixture.componentRef.setInput('virtual_type', virtual_type);
    fixture.componentRef.setInput('from', '/myHome');
    fixture.autoDetectChanges();
    (fixture.nativeElement as HTMLElement).querySelector('button')?.click();
    await fixture.whenStable();
    // Searched in the whole document, so it doesn't matter where the menu draws its entries.
    const entries = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')];
    entries.find(({ textContent }) => textContent?.trim() === entry)?.click();
    // The names are those read before the click, so they can be compared even if the menu has
    // closed since.
    return entries.map(({ textContent }) => textContent?.trim());
  };

  beforeEach(() => {
    canEdit = true;
    opened = [];
  });

  // What the detail page gets for a device without a channel: `switchIndex` falls back to 1. The
  // rows below override only what differs.
  const settings = { id: 'd1', from: '/myHome', switchIndex: 1 };

  it.each<[string, string, object, unknown[], string?]>([
    [
      'any device',
      'Setting',
      { id: 'd1', type: 'PIRSensor' },
      ['/manage/equip/detail', { ...settings, type: 'PIRSensor' }],
    ],
    [
      'the channel that the panel shows',
      'Setting',
      { id: 'd1', type: 'Switch_3gang', switchIndex: 3 },
      ['/manage/equip/detail', { ...settings, type: 'Switch_3gang', switchIndex: 3 }],
    ],
    [
      'the scene keys of a dimmer',
      'Setting',
      { id: 'd1', type: 'SceneSwitch_4gang' },
      ['/manage/equip/detail', { ...settings, type: 'SceneSwitch_4gang', dimmerScenePanel: true }],
      'Dimmer_Switch_Scene_1gang',
    ],
    [
      'the hub',
      'Setting',
      { id: 'd1', type: 'Gateway_COO' },
      ['/manage/gateway-detail', { id: 'd1' }],
    ],
    [
      'a light group',
      'Setting',
      { id: 'd1', type: 'group' },
      ['/scene/light-group', { id: 'd1', enterType: 'home' }],
    ],
    [
      'a socket that measures',
      'Overload protection history',
      { id: 'd1', type: 'VeltaSocket_2gang' },
      ['/device/sps-overload-history', { id: 'd1' }],
    ],
  ])('opens the page of %s', async (_, entry, device, page, virtual_type) => {
    await choose(device, entry, virtual_type);
    expect(opened).toEqual([page]);
  });

  it('lets a remote try other codes', async () => {
    const entries = await choose(television, 'Replace the control');
    expect(entries).toEqual(['Replace the control', 'Bad key repair', 'Setting']);
    // The remote's panel gets the device's id under the name `deviceId`; the other fields keep
    // their names.
    const { id: deviceId, ...remote } = television;
    expect(opened).toEqual([
      ['device/television', { ...remote, deviceId, roomId: '7', from: '/myHome', isTestRC: true }],
    ]);
  });

  // The entry is offered all the same; the refusal comes only when it is chosen.
  it('stays when a remote can not be reached', async () => {
    canEdit = false;
    await choose(television, 'Bad key repair');
    expect(opened).toEqual([]);
  });
});
