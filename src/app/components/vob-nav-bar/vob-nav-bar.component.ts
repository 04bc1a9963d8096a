import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { phoneKind } from '../../platform/phone';
import { UIDataService } from '../../service/helper/ui-data.service';
import { WayOut } from '../../service/navigator/way-out';
import { OpenDialogs } from '../base-dialog/open-dialogs';
import { IconComponent } from '../icon/icon.component';

/** What a tap on the icon does, for those who don't see it. */
const MEANINGS: Record<string, string> = {
  back: 'back',
  close: 'alert.close',
  'set-up': 'center.account',
};

/**
 * The title bar, over the page's content. What the page places inside stands at its end:
 * `<vob-nav-bar [title]="name" [roomId]="roomId" (iconClick)="onBack()"><button …></vob-nav-bar>`.
 */
@Component({
  selector: 'vob-nav-bar',
  templateUrl: './vob-nav-bar.component.html',
  styleUrl: './vob-nav-bar.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.centred]': 'isCentred' },
})
export class VobNavBarComponent {
  readonly icon = input('back');
  readonly hasIcon = input(true, { transform: booleanAttribute });
  /** Shown as it is: it may be a name that somebody gave. */
  readonly title = input<string | null>();
  /** What the page is called where no title is drawn. */
  readonly spokenTitle = input<string | null>();
  /** Shows the floor and the name of the room under the title. */
  readonly roomId = input<string | null>();
  /** Stands there on a page that is about no room. */
  readonly subtitle = input('');
  readonly fullWidth = input(false, { transform: booleanAttribute });

  readonly iconClick = output();

  private readonly data = inject(UIDataService);
  private readonly dialogs = inject(OpenDialogs);
  private readonly wayOut = inject(WayOut);
  protected readonly isCentred = phoneKind() === 'ios';
  protected readonly meaning = computed(() => MEANINGS[this.icon()] ?? this.icon());
  protected readonly roomName = linkedSignal<string | null | undefined, string>({
    source: this.roomId,
    computation: (id, shown) => (id ? this.roomLine(id) : (shown?.value ?? '')),
  });

  /** The page before has its own icon in the same place. */
  protected onIcon(): void {
    this.dialogs.catchSecondTap();
    this.wayOut.back(() => this.iconClick.emit());
  }

  private roomLine(id: string): string {
    const room = this.data.getRoomNameById(id);
    return room ? `${room.floorName}·${room.roomName}` : '';
  }
}
