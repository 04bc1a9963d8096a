import { Component, inject, input } from '@angular/core';
import { PanelScreenComponent } from '../../../components/panel-screen/panel-screen.component';
import { HomeService } from '../../../service/home.service';
import { storedKeys } from '../../../service/touch-panel/screen';
import { flag } from '../../../utils/shape';
import { type PickerWords, ScreenPicker } from '../../manage/touch-panel/screen-picker';
import { ShareModule } from '../../share/share.module';

/** The readings on a touch panel's screen: of one that is being added, of the home's, or of a template's. */
@Component({
  selector: 'app-select-param',
  templateUrl: '../../manage/touch-panel/screen-picker.html',
  styleUrl: '../../manage/touch-panel/screen-picker.scss',
  imports: [ShareModule, PanelScreenComponent],
})
export class SelectParamComponent extends ScreenPicker {
  private readonly home = inject(HomeService);

  /** What a new panel is called at first. */
  readonly name = input('');
  /** The panel has been added before. */
  readonly isConfig = input(false, { transform: flag });
  /** In place of those that the panel has. */
  readonly mainParams = input('');

  protected readonly part = 'param';
  protected readonly words: PickerWords = {
    title: 'gateway_manage.select_first_page_param',
    tip: 'gateway_manage.select_param_tip',
    none: 'security.no_sensor',
    tooMany: 'over_four_params',
  };

  protected override stored(): string[] {
    return this.mainParams() ? storedKeys('param', this.mainParams()) : super.stored();
  }

  protected override canSkip(): boolean {
    return !this.isConfig();
  }

  protected override onSkip(): void {
    this.navigator.navigateForward('/device/device-detail-wifi', {
      id: this.id(),
      type: 'TouchPanelGateway',
      name: this.name(),
      // A panel that was added before keeps its own.
      mainParams: this.home.getDeviceById(this.id())?.payload?.mainParams || [],
    });
  }

  protected override onNext(): void {
    if (this.rooms().length) super.onNext({ name: this.name(), isConfig: this.isConfig() });
    else if (this.canSkip()) this.onSkip();
  }
}
