/*
 * Lists what a key can be bound to, holds the user's choice, and writes the binding by one of two
 * routes. The targets are computed from the home's devices and scenes, and the choice is kept as
 * an id that is looked up again whenever those change. Saving checks the choice, the right to edit
 * and the limit of keys per target, then either asks the cloud or sends commands to the switch and
 * waits for its record to show the binding. Both routes end in the same success message and
 * return.
 */
import { Component, computed, inject, input, numberAttribute, signal } from '@angular/core';
import { defer, firstValueFrom, merge, of, switchMap } from 'rxjs';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import { WallSwitchComponent } from '../../../components/wall-switch/wall-switch.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import {
  SUPPROT_DEVICE_BIND_AUX_NUM,
  supportSceneBind,
} from '../../../service/device/capabilities';
import { keyCount, splitChannels } from '../../../service/device/channels';
import { isFreeLocationDevice } from '../../../service/device/type-lists';
import type { RoomGroup } from '../../../service/home/room-groups';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { SettingsPage } from '../settings-frame/settings-page';
import {
  type KeyTarget,
  bindCommands,
  bindingOf,
  channelTarget,
  keysBoundTo,
  sceneTarget,
} from './key-binding';

/** Chooses what one key of a switch without a load of its own does: switch a channel, or run a scene. */
@Component({
  selector: 'app-bind-device',
  templateUrl: './bind-device.component.html',
  styleUrl: './bind-device.component.scss',
  imports: [ShareModule, DeviceGoneComponent, WallSwitchComponent],
})
export class BindDeviceComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  private readonly texts = inject(TextService);
  /**
   * The present binding is not preselected, so any choice that can still be found counts as
   * unsaved.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !!this.chosen(),
    save: () => this.onSave(),
  });
  private readonly writes = inject(Writes);

  /** The key, from 1. */
  readonly index = input(1, { transform: numberAttribute });

  readonly showsScenes = signal(false);
  private readonly chosenId = signal('');

  private readonly isFree = computed(() => isFreeLocationDevice(this.device().type));
  protected readonly roomId = computed(() => this.uiData.getDeviceRoomId(this.device().id));
  protected readonly keys = computed(() => keyCount(this.device().type));
  protected readonly keyName = computed(() =>
    this.texts.get('bind_device.key').replace('#key#', String(this.index())),
  );
  /** Scenes have their numbers on the main gateway: no other one can run them. */
  readonly canBindScene = computed(
    () =>
      !this.home.getOwnGateway(this.device()) &&
      supportSceneBind(this.device(), this.uiData.getGatewayInfo()?.ver),
  );

  /** The wall switches that speak the key's radio, room by room. */
  private readonly channels = computed((): RoomGroup<KeyTarget>[] => {
    // The two families don't mix: a type that begins with BlemeshSwitch doesn't begin with Switch,
    // so each kind of key sees its own.
    const family = this.isFree() ? 'BlemeshSwitch' : 'Switch';
    const { id: keyId } = this.device();
    const switches = this.uiData
      .getRoster()
      .filter(({ id, type }) => type.startsWith(family) && this.home.reaches(keyId, id));
    // Gives 1 for the key's room and 0 for others. Comparing another room with the own one gives 1
    // - 0 = 1, which moves the own room up; two other rooms give 0 and keep their order.
    const isOwn = ({ id }: { id: string }) => Number(id === this.roomId());
    return (
      this.uiData
        .inRooms(switches.flatMap(splitChannels))
        // The key's lamp is mostly in its own room.
        .sort((one, other) => isOwn(other) - isOwn(one))
        .map((room) => ({ ...room, entries: room.entries.map(channelTarget) }))
    );
  });

  /** Only those that the gateway knows by a number. */
  private readonly scenes = computed((): RoomGroup<KeyTarget>[] => {
    // An empty report id or "0" turns into 0 and other text into NaN, and all of these drop out;
    // "12" stays and becomes the target scene/12.
    const scenes = this.uiData.getScenes().filter(({ reportId }) => Number(reportId));
    return scenes.length ? [{ id: 'scenes', title: '', entries: scenes.map(sceneTarget) }] : [];
  });

  readonly sections = computed(() => (this.showsScenes() ? this.scenes() : this.channels()));
  /** Nothing any more when it has left the home. */
  readonly chosen = computed(() => this.find(this.chosenId()));

  /** The key shows what it is about to do, and its neighbours what they do. */
  protected readonly icons = computed(() =>
    Array.from({ length: this.keys() }, (_, at) =>
      at + 1 === this.index()
        ? (this.chosen()?.icon ?? 'add')
        : this.find(bindingOf(this.device(), at + 1))?.icon,
    ),
  );

  onChoose({ id }: KeyTarget): void {
    this.chosenId.set(id);
  }

  onSave(): void {
    const target = this.chosen();
    // The choice is missing when nothing was tapped or when the target has since left the home;
    // nothing is sent then.
    if (!target || !this.discover.canDeviceEdit(this.device())) return;
    // The count runs over the keys of all auxiliary switches among the devices, not just this one.
    // At the limit the page stays open with the choice intact.
    if (keysBoundTo(target, this.uiData.getDevices()) >= SUPPROT_DEVICE_BIND_AUX_NUM) {
      return this.toast.showErrorToast('key_bind_limit');
    }
    // Calls the base version on purpose: the choice is still set, so the override would ask about
    // unsaved work that has just been saved.
    const done = () => {
      this.toast.showSuccessMessageToast('bind');
      super.onBack();
    };
    if (this.isFree()) void this.bindInCloud(target).then((isBound) => isBound && done());
    else this.commands.confirm(this.visit, { ...this.bindInSwitch(target), done });
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  /**
   * Searches channels and scenes alike, whichever list is showing, so a choice survives a change
   * of list. An empty or undefined id finds nothing, because each target's id contains a slash.
   */
  private find(id?: string): KeyTarget | undefined {
    const sections = [...this.channels(), ...this.scenes()];
    return sections.flatMap(({ entries }) => entries).find((target) => target.id === id);
  }

  private bindInSwitch(target: KeyTarget) {
    const { id } = this.device();
    // The device's record is the proof. It works because both sides build the id alike: device a1
    // with channel 2 is a1/2 as a target and as a binding.
    const isBound = () => bindingOf(this.device(), this.index()) === target.id;
    return {
      // Stops at the first command that configure turns down, so a bind never follows an unbind
      // that wasn't sent.
      send: () =>
        bindCommands(this.device(), this.index(), target).every((it) => this.configure(it)),
      effect: merge(this.commands.until(isBound), this.commands.refusalOf(id)),
      look: this.look,
      error: 'bind_failed',
    };
  }

  /** The cloud adds the channel to those that the key has: asked twice, it would have it twice. */
  private bindInCloud({ deviceId = '', channel = 1 }: KeyTarget): Promise<boolean> {
    const { cloud, homeId } = this;
    const { id } = this.device();
    const key = this.index();
    // Has three answers: true or false from a fresh reply, and undefined when the cloud's present
    // state can't be told. A key missing from the reply counts as having no channels.
    const isBound = async () => {
      const reply = await firstValueFrom(cloud.getBleFreeLocationBindDevices(homeId, id));
      if (!isFresh(reply)) return undefined;
      const bound = reply.body[key] ?? [];
      return bound.some((it) => it.deviceId === deviceId && it.deviceElement === channel);
    };
    const bind = () => cloud.bindDevicesForBleFreeLocation(homeId, key, id, deviceId, channel);
    // The check runs when the request is subscribed to, not when it is built. False leads to the
    // bind, true to a ready success without asking again, and undefined to null, because binding
    // blindly could add the channel twice.
    const request = defer(isBound).pipe(
      switchMap((isThere) =>
        isThere === false ? bind() : of(isThere ? { code: 200, body: undefined } : null),
      ),
    );
    const errors = (failure: Failure) => (failure === 'unknown' ? undefined : 'bind_single_error');
    return this.writes.send(this.visit, 'add', request, isBound, { errors });
  }
}
