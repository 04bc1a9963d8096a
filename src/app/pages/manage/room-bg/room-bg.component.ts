/*
 * Lets the user pick a picture for a room from the built-in ones and the photos kept on this
 * phone. A tap changes only `currentImage`; the room's stored picture follows when the choice is
 * saved. Leaving goes through `UnsavedWork`, which compares the two. New photos join the list as
 * soon as they are kept, whether or not the room takes one.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { FileService } from '../../../service/file.service';
import { HomeService } from '../../../service/home.service';
import type { RoomImage } from '../../../service/model/home';
import { PermissionService } from '../../../service/permission.service';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';

const BUILT_IN = ['living-1', 'living-2', 'bedroom-1'].map((key) => ({ key, isDefault: true }));

/** The camera's plug-in tells it only in words. */
const isCancelled = (error: unknown) => error instanceof Error && /cancel/i.test(error.message);

/** The picture of a room: one of the app's own, or a photo. The choice stays on this phone. */
@Component({
  selector: 'app-room-bg',
  templateUrl: './room-bg.component.html',
  styleUrl: './room-bg.component.scss',
  imports: [ShareModule, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomBgComponent extends VisitedPage implements ViewDidEnter {
  private readonly files = inject(FileService);
  private readonly home = inject(HomeService);
  private readonly injector = inject(Injector);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(CustomToastService);
  /**
   * Compares keys and not objects, since the same picture may come as another object from the list
   * than from the store.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.currentImage().key !== this.stored().key,
    save: () => this.onSave(),
  });
  private readonly tiles = viewChild.required<ElementRef<HTMLElement>>('tiles');

  readonly roomId = input('');

  protected readonly roomBgList = computed<RoomImage[]>(() => [
    ...BUILT_IN,
    ...this.home.getRoomBgCache().map((key) => ({ key, isDefault: false })),
  ]);
  private readonly stored = computed(() => this.home.getRoomBgImage(this.roomId()));
  /**
   * Holds the user's pick and falls back to the stored picture whenever that one changes.
   */
  protected readonly currentImage = linkedSignal(this.stored);

  /**
   * Waits until the page has been entered, because scrolling needs tiles that are laid out.
   */
  ionViewDidEnter(): void {
    this.reveal('[aria-checked="true"]');
  }

  protected onSelectFromPhone(): void {
    // The time makes the name, so a later photo doesn't take the name of an earlier one.
    const fileName = `room_${Date.now()}`;
    // A photo that arrives after the page was left is still kept. Only the scrolling is dropped.
    const keep = () => {
      this.home.setRoomBgCache(fileName);
      if (this.visit.closed) return;
      // The new tile isn't there until the list has been rendered again. The injector is passed
      // because this callback runs outside an injection context.
      afterNextRender(() => this.reveal('.new'), { injector: this.injector });
    };
    // Giving up the choice of a photo is no error, so it shows nothing.
    const failed = (error: unknown) =>
      isCancelled(error) || this.toast.showErrorToast('photo_not_kept');
    this.permissions.checkPhotoPermission(
      () => this.files.choosePhotoToCache(fileName, keep, failed),
      () => this.permissions.offerSettings('image'),
    );
  }

  protected onSave(): void {
    // Saves before going back, and goes by `super.onBack` because the page's own `onBack` would
    // ask `UnsavedWork` again.
    this.home.setRoomBgImage(this.roomId(), this.currentImage());
    super.onBack();
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  /** The file stays, and so does a room that has it. */
  protected onDeleteImage(): void {
    // The key has to be read before the next line replaces the pick with the stored picture.
    this.home.delRoomBgCache(this.currentImage().key);
    this.currentImage.set(this.stored());
    this.home.setRoomBgImage(this.roomId(), this.stored());
  }

  /**
   * Does nothing when no tile matches. 'nearest' moves the list only as far as needed, and not at
   * all for a tile in full sight.
   */
  private reveal(tile: string): void {
    this.tiles()
      .nativeElement.querySelector(tile)
      ?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }
}
