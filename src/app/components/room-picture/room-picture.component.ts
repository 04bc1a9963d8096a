import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { FileService } from '../../service/file.service';
import { HomeService } from '../../service/home.service';
import { DEFAULT_ROOM_IMAGE, type RoomImage } from '../../service/model/home';
import { roomLooks } from './room-looks';

/**
 * A room's picture, as big as its host makes it: one of the app's own, or a photo that the user took.
 * The app's own are in `src/theme/_rooms.scss`.
 */
@Component({
  selector: 'app-room-picture',
  template: '@for (photo of photos(); track photo) {<span #photo></span>}',
  styleUrl: './room-picture.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[class]': "'room-bg-' + key()",
    '[attr.data-hour]': 'look()?.hour',
    '[style.--cut.%]': 'look()?.cut',
    '[style.--sun-x.%]': 'look()?.sun',
  },
})
export class RoomPictureComponent {
  readonly image = input<RoomImage | null>();
  /** Gives the default picture this room's own hour. */
  readonly roomId = input<string>();

  private readonly files = inject(FileService);
  private readonly home = inject(HomeService);
  /** Each photo has an element of its own, so that one that comes late can't replace the next. */
  private readonly photo = viewChild<ElementRef<HTMLElement>>('photo');
  protected readonly photos = computed(() => {
    const image = this.image();
    return image?.key && !image.isDefault ? [image.key] : [];
  });
  /** Behind a photo that isn't there yet, or is gone, the room has the default picture. */
  protected readonly key = computed(() => {
    const image = this.image();
    return (image?.isDefault && image.key) || DEFAULT_ROOM_IMAGE.key;
  });
  protected readonly look = computed(() => {
    const roomId = this.roomId();
    return roomId ? roomLooks(this.home.getRooms().map(({ id }) => id)).get(roomId) : undefined;
  });

  constructor() {
    const nothing = () => undefined;
    effect(() => {
      const [key] = this.photos();
      const place = this.photo()?.nativeElement;
      if (key && place) this.files.displayImageCache(key, place, nothing, nothing);
    });
  }
}
