/*
 * Lists the kinds of action that can be added and emits the one chosen. The list depends on
 * whether the scene is started by hand and on the actions already there, and is computed anew when
 * either input changes. A kind that conflicts with those actions stays visible and clickable, but
 * a click explains the refusal instead of choosing it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { stepPicture } from '../../../service/intelligent/device-states';
import type { SceneStep } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { isInConflict } from '../detail/editor-rules';

/**
 * Text keys for each kind; where there are two, as for security, both texts appear joined by " /
 * ".
 */
const WORDS = {
  device: ['scene.action_device'],
  security: ['security.arm', 'security.withdrawal'],
  scene: ['scene.action_scene'],
  notification: ['scene.action_push'],
};
/**
 * The order here is the order of the rows. "as const" keeps the literal types, so each entry is
 * known to be a key of WORDS.
 */
const MANUAL = ['device', 'security'] as const;
const AUTOMATIC = ['device', 'scene', 'notification'] as const;

/** The kinds of action that a scene or an automation can have. */
@Component({
  selector: 'app-scene-action-kinds',
  template: `
    <section class="group">
      @for (kind of kinds(); track kind.type) {
        <button
          type="button"
          class="row choice"
          [attr.aria-disabled]="kind.isRefused"
          (click)="kind.isRefused ? onShowPrompt() : choose.emit(kind.type)"
        >
          <app-icon class="tile" [picture]="kind.picture" />
          <span class="row-label">{{ kind.text }}</span>
          <app-icon name="forward" />
        </button>
      }
    </section>
  `,
  styleUrl: '../_step-page.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ActionKindsComponent {
  readonly isManual = input.required<boolean>();
  /** The actions beside which the new one will stand. */
  readonly others = input<readonly SceneStep[]>([]);
  /**
   * Emits the type, such as "device", not the translated text.
   */
  readonly choose = output<string>();

  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  /**
   * The conflict is worked out here for each kind, so the template needs just a flag. That flag
   * sets aria-disabled and not disabled, because a disabled button would swallow the click that
   * brings up the explanation.
   */
  protected readonly kinds = computed(() =>
    (this.isManual() ? MANUAL : AUTOMATIC).map((type) => ({
      type,
      text: WORDS[type].map((key) => this.texts.get(key)).join(' / '),
      picture: stepPicture({ type }),
      isRefused: isInConflict(type, this.others()),
    })),
  );

  protected onShowPrompt(): void {
    this.toast.showAlertMessage('disabled', 'action_conflict', 'alert.ok');
  }
}
