/*
 * Keeps a name for the channels of the template's devices while the user moves between room tabs.
 * The active tab picks the room, and the room picks the devices shown. Typing goes through
 * nameChannel, which writes the name into the rooms first and then judges that one channel again.
 * On leaving, nextStep rewrites and checks all rooms, and either goes forward or opens the first
 * room with a fault. The faults are held apart from the rooms, in one record keyed by channelKey.
 */
import { stepOf } from '../../../service/engmode/steps';
import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { TemplateDevice } from '../../../service/model/template';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { ShareModule } from '../../share/share.module';
import { ChannelPlaceComponent } from '../wizard/channel-place.component';
import type { NameFault } from '../wizard/name-faults';
import { NameInputComponent } from '../wizard/name-input.component';
import { type Room, changeDevices, roomTitle } from '../wizard/rooms';
import { WizardStep } from '../wizard/wizard-step';
import { channelFaults, channelKey, withNames } from './channel-names';
import { PLC_PANEL, PlcPanelComponent } from './plc-panel.component';

const PER_FRAME = 10;

/** Step 2: a name for every channel, room by room. */
@Component({
  selector: 'app-complete-device-info',
  templateUrl: './complete-device-info.component.html',
  styleUrl: './complete-device-info.component.scss',
  imports: [ShareModule, ChannelPlaceComponent, NameInputComponent, PlcPanelComponent],
})
export class CompleteDeviceInfoComponent extends WizardStep {
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly content = viewChild.required(IonContent);

  protected readonly step = stepOf('complete-device-info');
  protected readonly faultTexts = {
    empty: 'common.empty_device_name',
    repeated: 'common.repeat_device_name',
  };
  protected readonly plcPanel: string = PLC_PANEL;
  protected readonly channelKey = channelKey;
  protected readonly roomTitle = roomTitle;

  protected readonly deviceActiveTab = signal(0);
  /**
   * An index past the last room gives undefined, which the device list below turns into an empty
   * list. A negative index would count from the end, so -1 must not get here.
   */
  private readonly room = computed(() => this.rooms().at(this.deviceActiveTab()));
  protected readonly devices = frameByFrame(
    () => this.room()?.devices ?? [],
    PER_FRAME,
    this.deviceActiveTab,
  );
  /**
   * A key with undefined means that the channel was checked again and found right.
   */
  protected readonly faults = signal<Record<string, NameFault | undefined>>({});

  constructor() {
    super();
    // It has to run after rendering, because it measures elements. It reads the active tab, so it
    // runs again when that changes.
    afterRenderEffect(() => {
      const tabs = this.page.querySelector('.room-tabs')!;
      const tab = tabs.children[this.deviceActiveTab()] as HTMLElement | undefined;
      // Puts the middle of the tab in the middle of the row. A tab at 300 that is 100 wide, in a
      // row showing 360, gives 300 + (100 - 360) / 2 = 170, and its middle at 350 is then 180 from
      // the left edge. The browser limits values beyond either end.
      if (tab) tabs.scrollLeft = tab.offsetLeft + (tab.offsetWidth - tabs.clientWidth) / 2;
    });
  }

  protected enter(): void {
    // Names that are already wrong on arrival are marked before anything is typed.
    this.checkRooms(this.rooms());
  }

  protected nextStep(): void {
    // The rewritten names must be stored before the check, which reads the rooms again and so
    // judges what will be kept.
    this.setRooms(changeDevices(this.rooms(), (device) => withNames(device)));
    this.checkRooms(this.rooms());
    // Gives the first room with a fault, or -1. Entries without a fault don't count, hence the
    // Boolean test.
    const wrong = this.rooms().findIndex((room) =>
      Object.values(channelFaults(room)).some(Boolean),
    );
    if (wrong < 0) return this.goForward(this.step.next);
    // The name may stand in any of fifty rooms.
    this.showRoom(wrong);
    this.refuse('invalid_device_name');
  }

  protected showRoom(index: number): void {
    // Compared before the tab is set, else it would never differ. A fault in the room already
    // shown leaves the scroll position alone.
    if (index !== this.deviceActiveTab()) void this.content().scrollToTop();
    this.deviceActiveTab.set(index);
  }

  /** While a name is typed, the other channels keep what they say. */
  protected nameChannel(named: TemplateDevice, place: number, name: string): void {
    const rename = (device: TemplateDevice) =>
      withNames(
        device,
        device.iconDevice.map((channel, at) => (at === place ? { ...channel, name } : channel)),
      );
    // Devices with another id are passed on as the same objects.
    this.setRooms(
      changeDevices(this.rooms(), (device) => (device.id === named.id ? rename(device) : device)),
    );
    const key = channelKey(named, place);
    // The device must belong to the active room, since only that room is judged. The room is read
    // after the name was stored, so the new name counts.
    this.faults.update((faults) => ({ ...faults, [key]: channelFaults(this.room()!)[key] }));
  }

  protected checkRooms(rooms: readonly Room[]): void {
    // The record is replaced as a whole, so faults of channels that are gone go with it. Without
    // rooms it becomes empty.
    this.faults.set(Object.assign({}, ...rooms.map(channelFaults)) as Record<string, NameFault>);
  }
}
