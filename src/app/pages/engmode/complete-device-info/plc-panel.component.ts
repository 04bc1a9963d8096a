/*
 * Lets the user put up to eight children on a panel and open one of them to bind its key. Adding
 * asks for a kind in a dialog, then appends a child with a name and a number made from the list so
 * far. The list lives in a signal of this component and is lost with it. Opening a child hands its
 * data to the binding page through the navigation parameters.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { GridSelectDialogComponent } from '../../../components/grid-select-dialog/grid-select-dialog.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { CustomToastService } from '../../../service/custom-toast.service';
import { GridSelectDialogService } from '../../../service/grid-select-dialog.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';

export const PLC_PANEL = 'PLC_Switch_8gang';
/**
 * Both the dimming of the add button and the check in add() rest on this limit.
 */
const PLC_MAX_CHILD = 8;

/**
 * The value is what the dialog gives back and what a child keeps as its type, so it must be unique
 * here. The label begins the child's name.
 */
const KINDS = [
  { value: 'scene', label: '场景', icon: 'scene_def' },
  { value: 'switch', label: '开关', icon: 'Switch_1gang' },
  { value: 'curtain', label: '窗帘', icon: 'curtain' },
  { value: 'dimmer', label: '调光', icon: 'Dimmer_Switch_1gang' },
];

interface Child {
  /**
   * Counted from 1 in the order of adding. The template tracks rows by it, and the binding page
   * gets it as keyIndex.
   */
  index: number;
  type: string;
  name: string;
  icon: string;
}

/** What the keys of a powerline panel are for. The wizard offers no such panel yet, and keeps nothing of this. */
@Component({
  selector: 'app-plc-panel',
  template: `
    <section class="group">
      <button
        type="button"
        class="row add"
        [attr.aria-disabled]="children().length === most"
        (click)="add()"
      >
        <app-icon class="tile" picture="oxa_mulfun_panel" />
        <span class="row-label">{{ 'plc_key_panel.plc_switch_8gang' | translate }}</span>
        <app-icon name="add" />
      </button>
      @for (child of children(); track child.index) {
        <button type="button" class="row" (click)="open(child)">
          <app-icon class="tile rest" [picture]="child.icon" />
          <span class="row-label">{{ child.name }}</span>
          <app-icon name="forward" />
        </button>
      }
    </section>
    <app-grid-select-dialog />
  `,
  styles: "[aria-disabled='true'] > :last-child { opacity: 0.45; }",
  imports: [GridSelectDialogComponent, IconComponent, TranslatePipe],
  providers: [GridSelectDialogService],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlcPanelComponent {
  readonly deviceId = input.required<string>();

  private readonly dialog = inject(GridSelectDialogService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);

  /**
   * The template reaches members of the class only, not constants of the module.
   */
  protected readonly most = PLC_MAX_CHILD;
  /**
   * Replaced by a new array at each change, since a signal would not notice a push into the old
   * one.
   */
  protected readonly children = signal<readonly Child[]>([]);

  protected async add(): Promise<void> {
    const children = this.children();
    // The button is only marked as disabled for assistive tools and still takes clicks, so the
    // limit must be held here, where it can also be explained.
    if (children.length === PLC_MAX_CHILD) {
      return this.toast.showToast({ message: 'PLC 八键开关最多支持 8 个子设备', noType: true });
    }
    const { value: type } = await this.dialog.open({ title: '添加开关', columns: 2, list: KINDS });
    const kind = KINDS.find(({ value }) => value === type);
    // An answer that is none of the kinds leaves the list as it was.
    if (!kind) return;
    // Numbers run per kind, while the index runs over all. After one scene and one switch, another
    // switch is named 开关2 and gets index 3. As nothing here removes a child, the count gives no
    // number twice.
    const name = `${kind.label}${children.filter((child) => child.type === type).length + 1}`;
    this.children.set([
      ...children,
      { index: children.length + 1, type: kind.value, name, icon: kind.icon },
    ]);
  }

  protected open({ index, type, name }: Child): void {
    // The input is required and throws when read before it is set, so it is read on the click. Its
    // value goes out under both id and deviceId.
    const deviceId = this.deviceId();
    this.navigator.navigateForward('/engmode/plc-key-binding', {
      id: deviceId,
      type,
      name,
      keyIndex: index,
      deviceId,
    });
  }
}
