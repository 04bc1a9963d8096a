/*
 * Builds the entries of a panel's menu from the type of its device, and opens the page that
 * belongs to the chosen one. A remote gets two entries that lead to its own panel in a special
 * mode, a device with the overload trait gets its history, and the settings are there for every
 * device. The list is recomputed when the `device` input changes, while `from` is read only when
 * an entry is chosen and its page wants it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { hasTrait } from '../../service/device/device-types';
import { typeToRoute } from '../../service/device/panel-routes';
import { getDeviceType } from '../../service/device/type-lists';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import type { DeviceRecord, Equipment } from '../../service/model/device';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { TextService } from '../../service/text.service';
import {
  DropdownMenuComponent,
  type DropdownOption,
} from '../dropdown-menu/dropdown-menu.component';
import { IconComponent } from '../icon/icon.component';

/** The "more" menu in the title bar of a device's panel. */
@Component({
  selector: 'device-dropdown-menu',
  template: `
    <dropdown-menu [options]="options()" [position]="position()">
      <ng-content>
        <app-icon name="more" /><span class="sr-only">{{ 'more' | translate }}</span>
      </ng-content>
    </dropdown-menu>
  `,
  imports: [DropdownMenuComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceDropdownMenuComponent {
  /** What the panel shows: perhaps one channel of a device, or one part of it. */
  readonly device = input.required<Equipment>();
  /** The panel's own parameters of these names. */
  readonly from = input<string>();
  /**
   * With `Dimmer_Switch_Scene_1gang`, the settings page is told to show the scene keys of a
   * dimmer.
   */
  readonly virtual_type = input<string>();
  readonly position = input<'left' | 'right'>('right');

  private readonly discover = inject(DiscoverHelperService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);

  protected readonly options = computed<DropdownOption[]>(() => {
    const device = this.device();
    // Holds the route of the remote's panel. For a device that is no remote, or a type without a
    // route, it is falsy, and spreading it below adds no entries.
    const remote = getDeviceType(device) === 'infrared' && typeToRoute(device.type);
    // The keys are text keys, and their order here is the order in the menu, since an object keeps
    // its string keys as they were added. A television thus shows replace, repair, setting.
    const actions: Record<string, () => void> = {
      ...(remote && {
        'infrared.change_control': () => this.openRemote(device, remote, 'isTestRC'),
        'infrared.repair_bad_key': () => this.openRemote(device, remote, 'isRepairKey'),
      }),
      ...(hasTrait(device.type, 'overload') && {
        'gateway_manage.overload_protection': () =>
          this.navigator.navigateForward('/device/sps-overload-history', { id: device.id }),
      }),
      'infrared.setting': () => this.openSettings(device),
    };
    // The values only number the entries, from 1; what an entry does lies in its `callback`.
    return Object.entries(actions).map(([label, callback], index) => ({
      value: index + 1,
      label: this.texts.get(label),
      callback,
    }));
  });

  /** The remote's own panel, to try other codes for it. */
  private openRemote(device: DeviceRecord, route: string, mode: 'isTestRC' | 'isRepairKey'): void {
    // Asked on the tap and not while the entries are built, so they stay visible for a remote that
    // can't be edited, and choosing one then opens nothing.
    if (!this.discover.canDeviceEdit(device)) return;
    const { id, type, typeId, irDeviceId, brandId, brandName } = device;
    // `mode` becomes the name of a parameter, so the page gets either `isTestRC: true` or
    // `isRepairKey: true`, never both.
    this.navigator.open(route, {
      roomId: this.uiData.getDeviceRoomId(id),
      type,
      typeId,
      deviceId: id,
      irDeviceId,
      brandId,
      brandName,
      from: this.from(),
      [mode]: true,
    });
  }

  /**
   * The hub and light groups have pages of their own, which take little more than the id. For the
   * others a missing or 0 channel becomes 1: a `PIRSensor` without one opens with `switchIndex:
   * 1`, a `Switch_3gang` on its third channel with 3.
   */
  private openSettings({ id, type, switchIndex }: Equipment): void {
    if (type === 'Gateway_COO') {
      this.navigator.open('/manage/gateway-detail', { id });
    } else if (type === 'group') {
      this.navigator.navigateForward('/scene/light-group', { id, enterType: 'home' });
    } else {
      this.navigator.open('/manage/equip/detail', {
        id,
        type,
        from: this.from(),
        switchIndex: switchIndex || 1,
        ...(this.virtual_type() === 'Dimmer_Switch_Scene_1gang' && { dimmerScenePanel: true }),
      });
    }
  }
}
