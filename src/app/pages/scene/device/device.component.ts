/*
 * Offers the devices that suit the step in hand, by room, and saves the chosen one with its state.
 * Entering the page settles whether a trigger or an action is edited and builds the list from
 * that. A tap first checks whether the device can be reached, then leads to the panel page or
 * opens the dialog here. `picked` carries the device from the tap to the save, and `isCondition`
 * steers both, so `offer` has to run before either.
 */
import {
  Component,
  Injector,
  booleanAttribute,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import {
  type DevicePick,
  DevicePicksComponent,
} from '../../../components/device-picks/device-picks.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isNeedCheckSceneStep2Device } from '../../../service/device/type-derivation';
import { getDeviceType, isZigbeeDevice } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { DEVICES } from '../../../service/home/home-knowledge';
import { type RoomGroup, groupByRoom } from '../../../service/home/room-groups';
import { hasValuePage } from '../../../service/intelligent/device-states';
import { isManualScene } from '../../../service/intelligent/editing-form';
import { LogService } from '../../../service/log.service';
import type { Equipment } from '../../../service/model/device';
import type { StepPayload } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { channelIcons } from '../../../utils/device-icon-util';
import { once } from '../../../utils/once';
import { ShareModule } from '../../share/share.module';
import { EditorPage } from '../editor-page';
import { offeredDevices } from './offered-devices';
import { StateDialogComponent } from './state-dialog.component';

/** The choice of the device for a trigger or an action, and of its state. */
@Component({
  selector: 'app-scene-device',
  templateUrl: './device.component.html',
  styles: '.link { color: var(--bad); }',
  imports: [ShareModule, DevicePicksComponent, StateDialogComponent],
})
export class DeviceComponent extends EditorPage {
  private readonly home = inject(HomeService);
  private readonly injector = inject(Injector);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** "sensor" and "switch" for a trigger, "device" for an action. */
  readonly type = input('');
  /** The step's device is gone; where no other is there, the step can be deleted. */
  readonly isReplaceDevice = input(false, { transform: booleanAttribute });
  /**
   * Read on deleting: "action" removes the action, any other value the trigger.
   */
  readonly conditionOrAction = input('');
  readonly bleFreeDeviceShouldShow = input(false, { transform: booleanAttribute });

  private readonly dialog = viewChild.required(StateDialogComponent);
  /** As on entering: nothing moves under the finger. None before the home has told any. */
  protected readonly rooms = signal<RoomGroup<Equipment>[] | undefined>(undefined);
  private isCondition = false;
  /**
   * Set just before the dialog opens; `onSave` asserts that it is there.
   */
  private picked?: Equipment;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.offer();
    // An empty list can mean that the home has no fitting device or that its devices aren't known
    // yet. In the second case `rooms` goes back to undefined, and the offer is made again as soon
    // as they are known.
    const isKnown = () => this.uiData.isKnown(...DEVICES);
    if (this.rooms()!.length || isKnown()) return;
    this.rooms.set(undefined);
    once(this.injector, isKnown, () => this.offer());
  }

  protected onSelectDevice({ room, entry }: DevicePick): void {
    if (!this.canReach(entry)) return;
    const { id: device, type, switchIndex } = entry;
    // The panel page saves actions, so a trigger gets the dialog even if its device has a page for
    // values.
    if (!this.isCondition && hasValuePage(entry)) {
      const from = this.from() || undefined;
      this.navigator.navigateForward('/scene/device_panel', { device, type, switchIndex, from });
    } else {
      this.picked = entry;
      this.dialog().show(`${room.title} ${entry.name}`, entry, this.isCondition);
    }
  }

  protected onSave(payload: StepPayload): void {
    const entry = this.picked!;
    // Worked out before the callbacks run, so it tells the motion as it was when the user saved. A
    // motion without a type means a first trigger, after which the way leads on to the actions
    // instead of back to the editor.
    const isFirstTrigger = this.isCondition && !this.intelligent.getMotion().type;
    this.finish(
      () => {
        if (this.isCondition) this.intelligent.setCondition({ type: triggerType(entry) });
        const { id, name } = entry;
        // The id and name stay those of the picked entry, even where the panel stands in as its
        // device.
        this.intelligent.saveDevice({ id, name, payload, device: this.panelOf(entry) ?? entry });
      },
      () => (isFirstTrigger ? this.navigator.navigateForward('/scene/action') : this.toEditor()),
    );
  }

  protected onDelete(): void {
    // Taken off the service and called without it, so both must work without a `this` from the
    // call.
    const { deleteCurrentAction, deleteCurrentCondition } = this.intelligent;
    this.finish(
      this.conditionOrAction() === 'action' ? deleteCurrentAction : deleteCurrentCondition,
    );
  }

  private offer(): void {
    const motion = this.intelligent.getMotion();
    const scene = this.intelligent.getCurrentScene();
    // A step counts as a trigger while no action has a type, or when the motion aims at a
    // condition. This has to be set before the devices are filtered, as the filter depends on it.
    this.isCondition = !this.intelligent.getAction().type || motion.target === 'condition';
    const { entries, fullHubs } = offeredDevices(this.uiData.getDevices(), {
      type: this.type(),
      isCondition: this.isCondition,
      scene,
      motion,
      filter: this.intelligent.getFilterDevices(),
      withFreeKeys: this.bleFreeDeviceShouldShow(),
      // A new record gets its trigger only with the first action.
      isManual: isManualScene(scene) || this.intelligent.getCondition().type === 'manual',
      isEngMode: this.uiData.keeper() === 'template',
    });
    this.rooms.set(
      groupByRoom(entries, this.uiData.getRooms(), (name) => this.uiData.getRoomTitle(name)),
    );
    // Hubs that can't take more are named in one message, while the devices on offer are shown all
    // the same.
    if (!fullHubs.length) return;
    const hubs = fullHubs.map(({ name }) => name).join(',');
    // The names are given through a function because `replace` reads "$" patterns in a plain text:
    // a hub called "A$&B" would otherwise come out as "A#B".
    const message = this.texts.get('errors.max_infrared_device').replace('#', () => hubs);
    this.toast.showToast({ message, noType: true });
  }

  /** Says why not. */
  private canReach({ id, type, modelId }: Equipment): boolean {
    // The parts of a device share its id, and the first one stands for it here. A device that
    // isn't found, or has no gateway of its own, is judged by the gateway of the home.
    const [device] = this.uiData.getDeviceParts(id);
    const gateway = (device && this.home.getOwnGateway(device)) ?? this.home.getGatewayInfo();
    // Just a plain 0 blocks the choice; a gateway whose state is missing lets it pass. The check
    // below is stricter and also refuses a device that isn't found or has no `alive`.
    if (this.uiData.keeper() !== 'template' && isZigbeeDevice(type) && gateway?.alive === 0) {
      this.log.warn('DeviceComponent onSelectDevice gateway offline');
      this.toast.showAlertErrorToast(2014);
      return false;
    }
    // These are tried out before a scene is saved.
    if (isNeedCheckSceneStep2Device(modelId) && !device?.alive) {
      this.toast.showAlertErrorToast('device_offline');
      return false;
    }
    return true;
  }

  /** A panel's own lights are told through the panel; the channel stands only in the payload. */
  private panelOf({ id }: Equipment): Equipment | undefined {
    // Finds nothing for a device that isn't itself a gateway, and the caller then keeps the entry.
    // The icon is replaced on a copy, so the gateway in the home's list keeps its own.
    const panel = this.home.getGateways().find((gateway) => gateway.id === id);
    const list = channelIcons(panel?.icon);
    return panel && list ? { ...panel, icon: JSON.stringify(list) } : panel;
  }
}

/**
 * The type can't be taken from the page's input, since a lock's trigger is chosen under "sensor"
 * too. What is neither sensor nor lock, such as a switch, becomes "device".
 */
function triggerType(entry: Equipment): string {
  const group = getDeviceType(entry);
  return group === 'sensor' || group === 'lock' ? group : 'device';
}
