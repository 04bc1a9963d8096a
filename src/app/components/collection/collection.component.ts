import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import type { FavouriteDevice } from '../../service/model/user-settings';
import { UserInfoService } from '../../service/user/user-info.service';
import { UserService } from '../../service/user.service';
import { IconComponent } from '../icon/icon.component';

/** The star in a panel's title bar: whether the device, or one channel of it, is among the favourites. */
@Component({
  selector: 'app-collection',
  template: `
    @if (showCollection()) {
      <button type="button" [attr.aria-pressed]="isCollect()" (click)="onCollection()">
        <app-icon [name]="isCollect() ? 'star' : 'star-outline'" [size]="28" />
        <span class="sr-only">{{ 'home.common_equip' | translate }}</span>
      </button>
    }
  `,
  styleUrl: './collection.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollectionComponent {
  readonly deviceId = input.required<string>();
  /** The channel, from 1; none for the device as a whole. */
  readonly switchIndex = input<string | number | null>();
  readonly type = input('');
  readonly showCollection = input(true, { transform: booleanAttribute });

  private readonly discover = inject(DiscoverHelperService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private readonly userInfo = inject(UserInfoService);

  /** 0 stands for the whole device. A curtain motor's panel has a channel, but is a favourite as a whole. */
  private readonly channel = computed(() =>
    this.type() === 'CurtainMotor' ? 0 : Number(this.switchIndex() ?? 0) || 0,
  );
  protected readonly isCollect = linkedSignal(() => this.favourites().length > 0);

  protected onCollection(): void {
    if (this.discover.showOfflineMessage()) return;
    const isAdded = !this.isCollect();
    this.toast.showWaitToast();
    const change = isAdded
      ? this.user.setCommonDevice(this.deviceId(), this.channel())
      : this.user.cancelDeviceCollection(this.deviceId(), this.channelToRemove());
    change.subscribe({
      next: (reply) => this.onCollectionResult(Number(reply?.code) === 200, isAdded),
      error: () => this.onCollectionResult(false, isAdded),
    });
  }

  private onCollectionResult(isDone: boolean, isAdded: boolean): void {
    if (!isDone) {
      this.toast.showErrorToast(2009);
      return;
    }
    this.toast.hideToast();
    this.isCollect.set(isAdded);
    this.toast.showCommonDeviceToast(isAdded ? 'set' : 'remove');
  }

  /** What fills the star: this channel, or the whole device. */
  private favourites(): FavouriteDevice[] {
    const [id, channel] = [this.deviceId(), this.channel()];
    return this.userInfo
      .getCommonDevice()
      .filter(
        ({ deviceId, switchIndex }) =>
          deviceId === id && (!switchIndex || Number(switchIndex) === channel),
      );
  }

  /** Where the whole device is a favourite, taking out one channel would change nothing. */
  private channelToRemove(): number {
    return this.favourites().some(({ switchIndex }) => !switchIndex) ? 0 : this.channel();
  }
}
