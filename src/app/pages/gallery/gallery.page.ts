/*
 * Holds sample data and small handlers with which the template shows the shared widgets. The
 * samples are chosen for their edge cases: long names, disabled entries, a missing network, each
 * status of a step. Handlers open a dialog, a toast or an alarm through the same services that the
 * app's pages inject, and what a menu entry or a selection dialog gives back lands in one signal.
 * Timers stand in for events that a gateway would otherwise cause.
 */
import { Component, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { DropdownOption } from '../../components/dropdown-menu/dropdown-menu.component';
import { pictures } from '../../components/icon/pictures';
import type { ProgressTipDialogComponent } from '../../components/progress-tip-dialog/progress-tip-dialog.component';
import { CustomToastService } from '../../service/custom-toast.service';
import { GridSelectDialogService } from '../../service/grid-select-dialog.service';
import { HomeService } from '../../service/home.service';
import { SecurityService } from '../../service/security.service';
import { SelectDialogService } from '../../service/select-dialog.service';
import { TextService } from '../../service/text.service';
import { GatewayDialogComponent } from '../manage/gateway-dialog/gateway-dialog.component';
import { GatewayProgressDialogComponent } from '../manage/gateway-progress-dialog/gateway-progress-dialog.component';
import type { SetUpStep } from '../manage/gateway-progress-dialog/set-up-steps.component';
import { ShareModule } from '../share/share.module';

/** Every shared widget in its states, to be looked at. Only in builds with a simulated phone. */
@Component({
  selector: 'app-gallery',
  templateUrl: './gallery.page.html',
  styleUrl: './gallery.page.scss',
  imports: [ShareModule, FormsModule, GatewayDialogComponent, GatewayProgressDialogComponent],
  providers: [SelectDialogService, GridSelectDialogService],
})
export class GalleryPage {
  protected readonly toast = inject(CustomToastService);
  private readonly house = inject(HomeService);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  /**
   * This one and the grid service are provided by the component itself, so the gallery has its own
   * instances of them.
   */
  private readonly select = inject(SelectDialogService);
  private readonly grid = inject(GridSelectDialogService);

  protected readonly pictures = Object.keys(pictures);
  protected readonly dialogs = {
    question: false,
    help: false,
    sheet: false,
    card: false,
    dark: false,
  };
  /**
   * One name that is too long for a narrow row, and the case without a network.
   */
  protected readonly networks = [{ name: 'Corvant_5G_upstairs_bedroom_and_hall' }, undefined];
  /**
   * Only the first entry has a callback, and the second can't be chosen, so the three kinds of
   * entry stand side by side.
   */
  protected readonly menu: DropdownOption<string>[] = [
    { value: '1', label: 'Add device', callback: () => this.answer.set('callback') },
    { value: '2', label: 'Scan the code on the back of a device', disable: true },
    { value: '3', label: 'Setting' },
  ];
  /**
   * Fourteen entries, numbered 0 to 13, make a long list; the last one is gray, the others bold.
   * The labels equal the values, so the home chosen below, "Maple Street 11", is the twelfth
   * entry.
   */
  protected readonly homes: DropdownOption<string>[] = Array.from({ length: 14 }, (_, index) => ({
    value: `Maple Street ${index}`,
    label: `Maple Street ${index}`,
    fontStyle: index === 13 ? 'gray' : 'bold',
  }));
  /**
   * One step for each of four statuses, which a real set-up would show one after another.
   */
  protected readonly steps: SetUpStep[] = [
    { status: 'success', text: 'Connected to the gateway' },
    { status: 'fail', text: 'The gateway has not taken the network, trying again' },
    { status: 'loading', text: 'Checking the connection' },
    { status: 'wait', text: 'Binding to your home' },
  ];
  protected readonly home = signal('Maple Street 11');
  protected readonly name = signal('');
  protected readonly wide = signal(true);
  protected readonly isOn = signal(true);
  protected readonly answer = signal('');

  protected switchLanguage(): void {
    void this.texts.use(this.texts.language === 'en' ? 'zh' : 'en');
  }

  protected showChildLock(): void {
    this.toast.showToast({
      message: this.texts.get('alert.childLock_on'),
      description: this.texts.get('alert.childLock_desc'),
      noType: true,
    });
  }

  protected showAlarm(): void {
    const detector = { id: 'gas', type: 'CombustibleGasDetector', name: 'Gas detector' } as const;
    // The alarm names its detector by id alone, so the home gets the device first.
    this.house.addDevice(detector);
    this.security.hear({ enable: 2, reason: detector.id });
  }

  protected showProgress(progress: ProgressTipDialogComponent): void {
    progress.show();
    // Three seconds of progress can be watched before it turns into the error.
    setTimeout(() => progress.setError('gateway.not_support_5g', false), 3000);
  }

  /** For a dialog that only its page can close. */
  protected closeSoon(dialog: { hide(): void }): void {
    setTimeout(() => dialog.hide(), 8000);
  }

  protected async pick(theme?: string): Promise<void> {
    const result = await this.select.open({
      title: 'errors.please_select_protocol',
      room: '1F·Living room',
      value: 2,
      theme,
      list: Array.from({ length: 9 }, (_, index) => ({
        value: index,
        label: `COM${index}`,
        desc: index % 2 ? 'device_type.Switch_1gang' : undefined,
        disabled: index === 3,
      })),
    });
    this.answer.set(JSON.stringify(result));
  }

  protected async pickFromGrid(columns: number): Promise<void> {
    const kinds = ['SceneSwitch_2gang', 'Switch_1gang', 'Curtain_1gang', 'Dimmer_Switch_1gang'];
    // The caller sets the number of columns, so the same four kinds can be seen in different
    // grids. The second is chosen beforehand and the last, the dimmer, is disabled.
    const result = await this.grid.open({
      title: 'manage.check_icon',
      columns,
      value: 'Switch_1gang',
      list: kinds.map((kind, index) => ({
        value: kind,
        label: `device_type.${kind}`,
        icon: `icon-60 icon-${kind}-std`,
        disabled: index === 3,
      })),
    });
    this.answer.set(JSON.stringify(result));
  }
}
