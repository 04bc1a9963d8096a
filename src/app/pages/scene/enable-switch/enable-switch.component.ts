import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Enabling } from '../../../service/intelligent/enabling';
import type { EditingScene, LinkageRecord } from '../../../service/model/scene';

/** The switch of an automation, a timer or a linkage, in its row. */
@Component({
  selector: 'app-enable-switch',
  template: `
    <label>
      <input
        #box
        type="checkbox"
        role="switch"
        class="switch"
        [checked]="isOn()"
        [disabled]="isLocked()"
        (change)="onToggle(box)"
      />
      <span class="sr-only">{{ label() }}</span>
    </label>
  `,
  styles: `
    label {
      position: relative;
      display: grid;
      align-items: center;
      min-height: var(--touch);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EnableSwitchComponent {
  readonly record = input.required<EditingScene | LinkageRecord>();
  readonly label = input.required<string | undefined>();

  private readonly enabling = inject(Enabling);
  protected readonly isOn = computed(() => this.enabling.isOn(this.record()));
  /** A linkage is sent whole, and so one change at a time. */
  protected readonly isLocked = computed(
    () => !('actions' in this.record()) && this.enabling.isWaiting(this.record()),
  );

  protected onToggle(box: HTMLInputElement): void {
    const record = this.record();
    if ('actions' in record) this.enabling.toggleAuto(record);
    else this.enabling.toggleLinkage(record);
    // The browser has moved the switch, also when nothing comes of it.
    box.checked = this.isOn();
  }
}
