import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';

/** Reads a QR code and does what it is for. */
@Component({
  selector: 'scan-code-widget',
  template: '',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScanCodeWidgetComponent {
  readonly supportHome = input(false, { transform: booleanAttribute });
  readonly supportDevice = input(false, { transform: booleanAttribute });

  scanAction(): void {}
}
