import { IonContent } from '@ionic/angular/ion-content';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { BleDeviceComponent } from '../../components/ble-device/ble-device.component';
import { CenterSelectDialogComponent } from '../../components/center-select-dialog/center-select-dialog.component';
import { DeviceDropdownMenuComponent } from '../../components/device-dropdown-menu/device-dropdown-menu.component';
import { DropdownMenuComponent } from '../../components/dropdown-menu/dropdown-menu.component';
import { EquipmentIconComponent } from '../../components/equipment-icon/equipment-icon.component';
import { GridSelectDialogComponent } from '../../components/grid-select-dialog/grid-select-dialog.component';
import { HeaderLineComponent } from '../../components/header-line/header-line.component';
import { IconComponent } from '../../components/icon/icon.component';
import { LightControlComponent } from '../../components/light-control/light-control.component';
import { NameErrorComponent } from '../../components/name-error/name-error.component';
import { PowerButtonComponent } from '../../components/power-button/power-button.component';
import { ProgressTipDialogComponent } from '../../components/progress-tip-dialog/progress-tip-dialog.component';
import { PushNoteComponent } from '../../components/push-note/push-note.component';
import { ReadFailureComponent } from '../../components/read-failure/read-failure.component';
import { ChoiceRowsComponent } from '../../components/setting-rows/choice-rows.component';
import { SwitchRowComponent } from '../../components/setting-rows/switch-row.component';
import { SliderComponent } from '../../components/slider/slider.component';
import { SecretFieldComponent } from '../../components/secret-field/secret-field.component';
import { BusyButtonComponent } from '../../components/spinner/busy-button.component';
import { SpinnerComponent } from '../../components/spinner/spinner.component';
import { TipFieldComponent } from '../../components/tip-field/tip-field.component';
import { VerificationCodeSixComponent } from '../../components/verification-code-six/verification-code-six.component';
import { VerificationCodeComponent } from '../../components/verification-code/verification-code.component';
import { VobNavBarComponent } from '../../components/vob-nav-bar/vob-nav-bar.component';
import { NameInputDirective } from '../../directive/name-input.directive';
import { SecurityDirective } from '../../directive/security.directive';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { VerificationCodeInputComponent } from '../../components/verification-code-input/verification-code-input.component';

/**
 * What pages share: texts, the page's content and the app's widgets; no page.
 * A plain list, not a module class: a page then carries only what its template uses.
 */
export const ShareModule = [
  TranslatePipe,
  IonContent,
  BaseDialogComponent,
  BleDeviceComponent,
  BusyButtonComponent,
  CenterSelectDialogComponent,
  ChoiceRowsComponent,
  DeviceDropdownMenuComponent,
  DropdownMenuComponent,
  EquipmentIconComponent,
  GridSelectDialogComponent,
  HeaderLineComponent,
  IconComponent,
  LightControlComponent,
  NameErrorComponent,
  NameInputDirective,
  PowerButtonComponent,
  ProgressTipDialogComponent,
  PushNoteComponent,
  ReadFailureComponent,
  SecretFieldComponent,
  SecurityDirective,
  SliderComponent,
  SpinnerComponent,
  SwitchRowComponent,
  TipFieldComponent,
  VerificationCodeComponent,
  VerificationCodeInputComponent,
  VerificationCodeSixComponent,
  VobNavBarComponent,
];
