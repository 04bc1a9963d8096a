/*
 * Gives pages about a key's bindings their shared parts: the targets within the key's reach, the
 * key's present binding and one way to change it. A subclass supplies kind, which knows the
 * limits, the targets and the command; change sends through it and confirms the outcome against
 * the device's state.
 */
import { Directive, computed } from '@angular/core';
import { type DeviceState, SettingsPage } from '../settings-frame/settings-page';
import { type Binding, type KeyChange, type TargetKind, bindingOf } from './key-targets';

/** A page about the motors or the lights that the keys of a switch drive. */
@Directive()
export abstract class KeyTargetsPage extends SettingsPage {
  protected abstract readonly kind: TargetKind;

  /** All of the kind that the key can reach. */
  protected readonly targets = computed(() => {
    const { id: keyId } = this.device();
    return this.kind
      .targetsIn(this.uiData.getDevices(), this.uiData.getLightGroups())
      .filter(({ id }) => this.home.reaches(keyId, id))
      .map((target) => {
        // Without a room name, room stays empty instead of showing a lone dot.
        const { floorName, roomName } = this.uiData.getDeviceRoomName(target.id);
        return { ...target, room: roomName && `${floorName}·${roomName}` };
      });
  });

  protected bindingAt(channel: number): Binding {
    return bindingOf(this.device(), channel) ?? { ids: [], isGroup: false };
  }

  protected change(
    change: Pick<KeyChange, 'channel' | 'action' | 'targets'>,
    done?: () => void,
  ): void {
    const { channel, action, targets } = change;
    const device = this.device();
    if (!this.discover.canDeviceEdit(device)) return;
    const isBind = action === 'Bind';
    // Stays undefined when a state doesn't mention the key, whereas a key with no bindings gives
    // an empty list, which still counts as an answer. A Bind of a and b holds once both are
    // listed, an Unbind once its target is not.
    const idsIn = (state: DeviceState) => bindingOf(state, channel)?.ids;
    this.commands.confirm(this.visit, {
      send: () => this.kind.send(this.api, { ...change, device, binding: this.bindingAt(channel) }),
      effect: this.held(
        (state) => targets.every(({ id }) => !!idsIn(state)?.includes(id) === isBind),
        (report) => !!idsIn(report),
      ),
      look: this.look,
      error: isBind ? 'bind_failed' : 'unbind_failed',
      done: () => {
        this.toast.showSuccessMessageToast(isBind ? 'bind' : 'unbind');
        done?.();
      },
    });
  }
}
