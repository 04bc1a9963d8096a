/*
 * Takes pictures and recordings of a video and saves them to the phone's album. A picture goes
 * through a canvas; a recording is gathered in pieces and saved when its recorder stops, whoever
 * stopped it. A running recording is a `Visit`, whose end stops both the clock and the recorder.
 * Both ways end in `tell`, which reports success or failure to the user.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { phoneKind } from '../../../platform/phone';
import { saveImageToAlbum, saveVideoToAlbum } from '../../../platform/photo-album';
import { CustomToastService } from '../../../service/custom-toast.service';
import { LogService } from '../../../service/log.service';
import { Visit } from '../../../utils/visit';

const SECOND_MS = 1000;
const TOLD_FOR_MS = 2000;

/** The first that the phone knows is taken. */
const FORMATS = {
  mp4: ['video/mp4; codecs="avc1.64001f"', 'video/mp4'],
  webm: ['video/webm'],
};

/**
 * Cuts off the fraction before padding: 75 seconds give 75 / 60 = 1.25 and so "01", then 75 % 60 =
 * 15, together "01:15".
 */
const two = (part: number) => String(Math.floor(part)).padStart(2, '0');

/** Snapshots and recordings of the live view, on their way to the photo album. */
@Injectable()
export class Keepsakes {
  private readonly log = inject(LogService);
  private readonly toast = inject(CustomToastService);
  /**
   * Undefined means that nothing is being recorded, while 0 is a recording that has just begun.
   */
  private readonly seconds = signal<number | undefined>(undefined);
  private recording?: Visit;

  readonly isRecording = computed(() => this.seconds() !== undefined);
  /** "mm:ss" */
  readonly recorded = computed(() => {
    const seconds = this.seconds() ?? 0;
    return `${two(seconds / 60)}:${two(seconds % 60)}`;
  });

  snapShot(video: HTMLVideoElement): void {
    const canvas = document.createElement('canvas');
    // Sized by the stream's own pixels and not by the element on the screen, so the picture keeps
    // its full resolution.
    canvas.width = video.videoWidth;
    canvas.height = video.videoHeight;
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    // `toBlob` hands over null when it can't make a picture; the rejection sends that case down
    // the same path as a failed save.
    const save = (image: Blob | null) =>
      image ? saveImageToAlbum(`snapshot_${Date.now()}.jpeg`, image) : Promise.reject('No picture');
    canvas.toBlob((image) => this.tell(save(image), 'snap_shot'), 'image/jpeg');
  }

  startRecording(stream: MediaStream): void {
    try {
      const recorder = this.recorderOf(stream);
      recorder.start(SECOND_MS);
      // This runs for a wanted stop and for the recorder's own "stop" event. In the second case
      // the recorder is already inactive, hence the check.
      const recording = (this.recording = new Visit(() => {
        this.seconds.set(undefined);
        if (recorder.state !== 'inactive') recorder.stop();
      }));
      // It also stops by itself, when it fails.
      recorder.addEventListener('stop', () => recording.unsubscribe());
      // Set only after the recorder has started, so an error above leaves `isRecording` false.
      this.seconds.set(0);
      recording.every(SECOND_MS, () => this.seconds.update((seconds = 0) => seconds + 1));
      this.toast.showMessageToast('recording', TOLD_FOR_MS, 'alert');
    } catch (error) {
      this.log.error('Keepsakes startRecording', error);
      this.toast.showErrorToast('record_fail');
    }
  }

  /** What was recorded is saved, also when the page is gone by then. */
  stopRecording(): void {
    // Does nothing when no recording was made, so the page may call it at any end of use.
    this.recording?.unsubscribe();
  }

  private recorderOf(stream: MediaStream): MediaRecorder {
    const ending = phoneKind() === 'ios' ? 'mp4' : 'webm';
    const types = FORMATS[ending];
    // If the phone reports support for none of the types, the first is tried, and the constructor
    // may then throw, which `startRecording` catches.
    const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type)) ?? types[0];
    const recorder = new MediaRecorder(stream, { mimeType });
    const chunks: Blob[] = [];
    recorder.addEventListener('dataavailable', ({ data }) => data.size && chunks.push(data));
    // The last piece of data comes before the "stop" event, so the chunks are complete here.
    recorder.addEventListener('stop', () => {
      const video = new Blob(chunks, { type: `video/${ending}` });
      this.tell(saveVideoToAlbum(`${Date.now()}.${ending}`, video), 'record');
    });
    return recorder;
  }

  private tell(saving: Promise<void>, success: string): void {
    saving.then(
      () => this.toast.showSuccessMessageToast(success),
      (error: unknown) => {
        this.log.error('Keepsakes', success, error);
        this.toast.showErrorToast('album_fail');
      },
    );
  }
}
