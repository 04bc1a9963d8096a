/*
 * Lets the user pick one icon name out of a list that depends on `type`. `show` clears the last
 * mark and opens the sheet; a tap marks the icon, emits its name at once and lets `hide` follow
 * 300 ms later. The two share the timer in `closing`, so that a close still pending can't shut a
 * sheet that has just been opened again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { DeviceIcons } from '../../service/device/icons';
import { TextService } from '../../service/text.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';

/**
 * `index + 1` makes the names run from custom-1 to custom-9.
 */
const SceneIcons = [
  'at-home',
  ...Array.from({ length: 9 }, (_, index) => `custom-${index + 1}`),
  'daytime',
  'egress',
  'entertainment',
  'have-meals',
  'nighttime',
];

/** Long enough to see which one was hit. */
const LINGER_MS = 300;

/** A sheet of icons to choose from: `<icon-dialog #icons (iconClick)="save($event)" />`, then `icons.show()`. */
@Component({
  selector: 'icon-dialog',
  templateUrl: './icon-dialog.component.html',
  styleUrl: './icon-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IconDialogComponent {
  private readonly texts = inject(TextService);

  readonly type = input<'device' | 'scene'>('device');
  readonly iconClick = output<string>();

  protected readonly icons = computed<readonly string[]>(() =>
    this.type() === 'scene' ? SceneIcons : DeviceIcons,
  );
  protected readonly activeIcon = signal('');
  protected readonly visible = signal(false);
  private closing?: ReturnType<typeof setTimeout>;

  show(): void {
    clearTimeout(this.closing);
    this.activeIcon.set('');
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  /** For those who hear the screen. The picture of a type is called as the type. */
  protected nameOf(icon: string): string {
    // The second text is looked up only when the first lookup gives null or undefined.
    return this.texts.find(`icon_name.${icon}`) ?? this.texts.get(`device_type.${icon}`);
  }

  protected onCheckIcon(icon: string): void {
    this.activeIcon.set(icon);
    this.iconClick.emit(icon);
    // Another tap within the 300 ms emits again and starts the wait anew.
    clearTimeout(this.closing);
    this.closing = setTimeout(() => this.hide(), LINGER_MS);
  }
}
