import { Directive, computed, input, numberAttribute, signal } from '@angular/core';
import { keysOf } from '../../../service/device/channels';
import { DEVICES } from '../../../service/home/home-knowledge';
import { KeyTargetsPage } from './key-targets-page';

interface Bound {
  channel: number;
  id: string;
  name?: string;
}

/** Lists what each key drives, unbinds it, and leads to binding more. */
@Directive()
export abstract class BoundTargetsPage extends KeyTargetsPage {
  /** Without one, all keys. */
  readonly switchIndex = input(0, { transform: numberAttribute });

  /** The one that the user is asked about. */
  protected readonly leaving = signal<Bound | undefined>(undefined);
  protected readonly isAsking = signal(false);

  protected readonly keys = computed(() =>
    keysOf(this.device(), this.switchIndex()).map(({ channel, name }) => {
      // What has left the home stays in the key until it is unbound.
      const bound = this.bindingAt(channel).ids.map((id) => {
        const target = this.targets().find((each) => each.id === id);
        return { id, target, isGone: !target && this.uiData.isGone(id, ...DEVICES) };
      });
      const hasRoom = bound.filter(({ isGone }) => !isGone).length < this.kind.perKey;
      return { channel, name, bound, hasRoom };
    }),
  );

  toBindPage(switchIndex: number): void {
    if (!this.discover.canDeviceEdit(this.device())) return;
    this.navigator.open(this.kind.bindPage, { id: this.device().id, switchIndex });
  }

  ask(bound: Bound): void {
    this.leaving.set(bound);
    this.isAsking.set(true);
  }

  onUnbind({ channel, id }: Bound): void {
    this.isAsking.set(false);
    const { isGroup } = this.bindingAt(channel);
    this.change({ channel, action: 'Unbind', targets: [{ id, isGroup }] });
  }
}
