import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { FileService } from '../../service/file.service';
import { HomeService } from '../../service/home.service';
import type { RoomLook } from '../../service/home/room-looks';
import { DEFAULT_ROOM_IMAGE, type RoomImage } from '../../service/model/home';
import { painted } from '../../utils/idle';
import { isEqual } from '../../utils/is-equal';
import { motion } from '../../utils/motion';

interface Picture extends Partial<RoomLook> {
  /** Behind a photo that isn't there yet, or is gone, the room has the default picture. */
  key: string;
  photo?: string;
}

interface ShownPicture extends Picture {
  turn: number;
}

/** A quick finger may be two rooms further before a picture has gone. */
const FADING = 2;

/**
 * A room's picture, as big as its host makes it: one of the app's own, or a photo that the user took.
 * The app's own are in `src/theme/_rooms.scss`. The one before fades away over the new one.
 */
@Component({
  selector: 'app-room-picture',
  template: `
    @for (picture of pictures(); track picture.turn) {
      <div
        [class]="'room-bg-' + picture.key"
        [class.before]="!$first"
        [attr.data-hour]="picture.hour"
        [style.--cut.%]="picture.cut"
        [style.--sun-x.%]="picture.sun"
      >
        @if (picture.photo) {
          <span #photo></span>
        }
      </div>
    }
  `,
  styleUrl: './room-picture.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomPictureComponent {
  readonly image = input<RoomImage | null>();
  /** Gives the default picture this room's own hour. */
  readonly roomId = input<string>();

  private readonly files = inject(FileService);
  private readonly home = inject(HomeService);
  /** Each photo has an element of its own, so that one that comes late can't replace the next. */
  private readonly photo = viewChild<ElementRef<HTMLElement>>('photo');
  private readonly picture = computed<Picture>(
    () => {
      const image = this.image();
      const { key } = (image?.isDefault && image.key && image) || DEFAULT_ROOM_IMAGE;
      return { key, photo: image?.isDefault ? undefined : image?.key, ...this.look() };
    },
    { equal: isEqual },
  );
  private readonly look = computed(() => {
    const roomId = this.roomId();
    return roomId ? this.home.getRoomLook(roomId) : undefined;
  });
  /** The first is known only when the page around it is. */
  private isPainted = false;
  protected readonly pictures = linkedSignal<Picture, readonly ShownPicture[]>({
    source: this.picture,
    computation: (picture, last) => {
      const before = last?.value ?? [];
      const next = { ...picture, turn: (before[0]?.turn ?? 0) + 1 };
      const isFading = this.isPainted && motion('slow').duration;
      return [next, ...(isFading ? before.slice(0, FADING) : [])];
    },
  });

  constructor() {
    void painted().then(() => (this.isPainted = true));
    // By the clock: on a page that is hidden meanwhile, no animation ends, but begins anew when it is back.
    effect((onCleanup) => {
      if (this.pictures().length < 2) return;
      const forget = () => this.pictures.update(([shown]) => [shown]);
      const fading = setTimeout(forget, motion('slow').duration);
      onCleanup(() => clearTimeout(fading));
    });
    const nothing = () => undefined;
    afterRenderEffect(() => {
      const { photo } = this.picture();
      const place = this.photo()?.nativeElement;
      if (photo && place) this.files.displayImageCache(photo, place, nothing, nothing);
    });
  }
}
