/*
 * Plays an HLS clip through hls.js, or through the web view's own player where hls.js isn't
 * supported, and can save the clip to the album. After the first render `playVideo` loads the
 * library, connects its events and starts loading; fatal errors then lead to a retry, a media
 * recovery or `giveUp`. Playing and saving share `headersFor`, which decides for each address
 * whether the login goes along. `visit` marks the end of the component's life, and work that
 * finishes late checks it before touching anything.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  afterNextRender,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type Hls from 'hls.js';
import type { ErrorData } from 'hls.js';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { downloadVideo } from '../../platform/video-downloader';
import { CustomToastService } from '../../service/custom-toast.service';
import { LogService } from '../../service/log.service';
import { PermissionService } from '../../service/permission.service';
import { Visit } from '../../utils/visit';
import { accessHeaders } from './clip-access';

const HLS_TYPE = 'application/vnd.apple.mpegurl';
/**
 * Milliseconds, used twice: as the pause before a network retry, and as the least time between two
 * media recoveries.
 */
const RETRY_AFTER = 3000;

/**
 * Plays a clip that a video lock has recorded, over the whole screen. Opened by the modal controller
 * with `componentProps: { videoUrl, token }`.
 */
@Component({
  selector: 'app-video-player',
  templateUrl: './video-player.component.html',
  styleUrl: './video-player.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoPlayerComponent {
  /** Address of the HLS playlist. */
  readonly videoUrl = input('');
  /** The user's access token. */
  readonly token = input('');

  private readonly modals = inject(ModalController);
  private readonly log = inject(LogService);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(CustomToastService);
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly visit = new Visit();
  private hls?: Hls;
  /**
   * Time of the last media recovery; 0 lets the first media error through to one.
   */
  private recoveredAt = 0;

  protected readonly loadingVideo = signal(true);
  protected readonly isSaving = signal(false);
  /** Key of a text. */
  protected readonly errorMsg = signal('');

  constructor() {
    // Both branches need the `<video>` element, which exists only once the view is rendered.
    afterNextRender(() => {
      if (this.videoUrl()) void this.playVideo();
      else this.giveUp('video.no_address');
    });
    inject(DestroyRef).onDestroy(() => {
      this.visit.unsubscribe();
      this.destroyPlayer();
    });
  }

  protected dismiss(): void {
    void this.modals.dismiss();
  }

  protected downloadVideo(): void {
    // The answer may come after the player was closed; then neither callback does anything.
    this.permissions.checkPhotoPermission(
      () => this.visit.closed || this.saveVideo(),
      () => this.visit.closed || this.toast.showErrorToast('image_permission_forbidden'),
    );
  }

  private saveVideo(): void {
    this.isSaving.set(true);
    downloadVideo(this.videoUrl(), (url) => this.headersFor(url))
      .then(
        () => {
          this.log.log('VideoPlayerComponent 视频下载完成');
          this.toast.showSuccessMessageToast('record');
        },
        // The words of an error may hold the address, and with it a signature.
        (error: { code?: string }) => {
          this.log.error('VideoPlayerComponent 视频下载失败', error.code);
          this.toast.showErrorToast('album_fail');
        },
      )
      .finally(() => this.isSaving.set(false));
  }

  private async playVideo(): Promise<void> {
    const { default: Player } = await import('hls.js');
    // The player may have been closed during the import. Without this check a new `Hls` would be
    // created after `onDestroy` had run, and nothing would destroy it.
    if (this.visit.closed) return;
    const video = this.video().nativeElement;
    if (!Player.isSupported()) {
      this.playNatively(video);
      return;
    }
    const hls = new Player({
      workerPath: new URL('assets/hls.worker.js', document.baseURI).href,
      lowLatencyMode: true,
      xhrSetup: (request, url) => {
        // `setRequestHeader` throws on a request that isn't open yet, so it is opened here, before
        // the headers are set.
        request.open('GET', url);
        for (const [name, value] of Object.entries(this.headersFor(url))) {
          request.setRequestHeader(name, value);
        }
      },
    });
    this.hls = hls;
    hls.on(Player.Events.MANIFEST_PARSED, () => this.start(video));
    // A segment that arrives proves that the connection is back, so the message of an earlier
    // failure goes.
    hls.on(Player.Events.FRAG_LOADED, () => this.errorMsg.set(''));
    hls.on(Player.Events.ERROR, (_, error) => this.onPlayerError(error));
    hls.loadSource(this.videoUrl());
    hls.attachMedia(video);
  }

  /** The web view's own player brings no headers along. */
  private playNatively(video: HTMLVideoElement): void {
    if (!video.canPlayType(HLS_TYPE)) {
      this.log.error('VideoPlayerComponent playVideo not supported');
      this.giveUp('video.cannot_play');
      return;
    }
    video.src = this.videoUrl();
    this.start(video);
  }

  private start(video: HTMLVideoElement): void {
    video.play().catch(({ name }: DOMException) => {
      // The user can still press play.
      this.log.warn('VideoPlayerComponent play', name);
    });
  }

  private onPlayerError({ type, details, fatal, response }: ErrorData): void {
    this.log.warn('VideoPlayerComponent', type, details, response?.code, fatal);
    // hls.js deals with errors that aren't fatal by itself.
    if (!fatal) return;
    // Without any response the status is 0, which counts as a lost connection and is retried. A
    // 403 or 404 is a refusal that waiting won't change, so it ends in `giveUp`.
    const status = response?.code ?? 0;
    const isRefused = status >= 400 && status < 500;
    if (type === 'networkError' && !isRefused) {
      this.errorMsg.set('errors.network_error');
      this.visit.after(RETRY_AFTER, () => this.loadAgain());
    } else if (type === 'mediaError' && Date.now() - this.recoveredAt > RETRY_AFTER) {
      // A second fatal media error within 3 seconds means that the recovery didn't help: at 1000
      // ms after it the condition above fails, and the player gives up.
      this.recoveredAt = Date.now();
      this.hls?.recoverMediaError();
    } else {
      this.giveUp('video.cannot_play');
    }
  }

  private loadAgain(): void {
    // `levels` stays empty until the playlist has been parsed. If that was what failed,
    // `startLoad` would have nothing to load, so the playlist is requested again.
    if (this.hls?.levels.length) this.hls.startLoad();
    else this.hls?.loadSource(this.videoUrl());
  }

  private giveUp(reason: string): void {
    // The player goes first, so that no later event of it can clear or replace the message set
    // below.
    this.destroyPlayer();
    this.video().nativeElement.controls = false;
    this.loadingVideo.set(false);
    this.errorMsg.set(reason);
  }

  private destroyPlayer(): void {
    this.hls?.destroy();
    // Cleared so that a retry still pending finds no player and does nothing, and a second call is
    // harmless.
    this.hls = undefined;
  }

  private headersFor(url: string): Record<string, string> {
    return accessHeaders(url, this.videoUrl(), this.token());
  }
}
