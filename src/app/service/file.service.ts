import { Injectable, inject } from '@angular/core';
import { environment } from '../../environments/environment';
import * as transfer from '../platform/file-transfer';
import * as files from '../platform/files';
import { isPhone } from '../platform/phone';
import { pickPhoto } from '../platform/photo-picker';
import { type WidgetShare, widgetShare } from '../platform/widget-share';
import { hostAddress } from '../utils/host-address';
import { Queue } from '../utils/queue';
import { CachedPictures } from './file/cached-pictures';

/** Enough for a screen. A camera's own photo would take megabytes each time that it is shown. */
const PHOTO_PIXELS = 1600;

type Failure = (error?: unknown) => void;

/** A file in the app's own folder. */
export interface FileEntry {
  name: string;
}

/** The phone's files, and what the app shares with its home-screen widgets. */
@Injectable({ providedIn: 'root' })
export class FileService {
  private readonly pictures = inject(CachedPictures);
  private readonly groupId = environment.groupId;
  private readonly shareQueue = new Queue();
  private readonly logFileApiUrl = `${hostAddress(environment.logBase, 'http')}/api/log/sendLogFile`;

  // The photos that the user has taken into the app.

  /** Has the user pick one photo, and keeps it, scaled, under that name. */
  choosePhotoToCache(
    fileName: string,
    successCB: (photo: FileEntry) => void,
    errorCB: Failure,
  ): void {
    if (!isPhone()) return;
    const pick = async () => {
      const photo = await pickPhoto(PHOTO_PIXELS);
      if (!photo) throw 'error';
      await files.keepFile(photo, fileName);
      return { name: fileName };
    };
    pick().then(successCB, errorCB);
  }

  /** Puts a kept photo behind the element. */
  displayImageCache(fileName: string, target: HTMLElement, sCB: () => void, eCB: Failure): void {
    if (isPhone()) this.pictures.put(fileName, target).then(sCB, eCB);
  }

  /** Puts a kept photo behind the element of that selector, as soon as there is one. */
  showImageFromCache(fileName: string, ele: string): void {
    if (!isPhone()) return;
    this.pictures
      .show(fileName, ele)
      .catch((error: unknown) => console.error('FileService showImageFromCache', error));
  }

  // The widget share.

  /** Sets the given entries of the widget share; the others stay. */
  saveDataToWidget(share: Partial<WidgetShare>, written = () => undefined as void): void {
    if (!isPhone()) return;
    this.shareQueue
      .run(() => widgetShare.write({ groupId: this.groupId, share }))
      .then(written)
      .catch((error: unknown) => console.error('FileService saveDataToWidget', error));
  }

  /** The widget share; the empty text outside a phone. Nothing is in it on a phone that never had a home. */
  async loadWidgetSharedData(): Promise<Partial<WidgetShare> | ''> {
    if (!isPhone()) return '';
    const read = () => widgetShare.read({ groupId: this.groupId });
    return (await this.shareQueue.run(read)).share;
  }

  // Downloads. They lie where the system may delete them.

  /** `success` gets the file's address. */
  download(
    url: string,
    success: (address: string) => void,
    error: Failure,
    progress: (percentage: number) => void = () => undefined,
    fileName = url,
  ): void {
    if (!isPhone()) return;
    const load = async () =>
      files.download(new URL(url).href, this.getFileNameWithPath(fileName), progress);
    load().then(success, error);
  }

  /** In bytes. */
  getFileSize(
    directory: string,
    fileName: string,
    success: (size: number) => void,
    error: Failure,
  ): void {
    if (isPhone()) files.fileSize(directory + fileName).then(success, error);
  }

  /** `success` gets a character for each byte. */
  readAsBinary(
    directory: string,
    fileName: string,
    success: (bytes: string) => void,
    error: Failure,
  ): void {
    if (isPhone())
      files
        .readBase64(directory + fileName)
        .then(atob)
        .then(success, error);
  }

  // Text files.

  getFileList(fileEnd: string, success: (entries: FileEntry[]) => void, error: Failure): void {
    if (!isPhone()) {
      error('platform_error');
      return;
    }
    files
      .fileNames()
      .then((names) => names.filter((name) => name.endsWith(fileEnd)).map((name) => ({ name })))
      .then(success, error);
  }

  read(fileName: string, success: (text: string) => void, error: Failure): void {
    this.withFile(fileName, () => files.readText(fileName)).then(success, error);
  }

  /** Adds a line to the file, or makes it the only one. */
  write(
    fileName: string,
    content: string,
    success: () => void,
    error: Failure,
    replace = false,
  ): void {
    const put = replace ? files.writeText : files.appendText;
    this.withFile(fileName, () => put(fileName, `${content}\n`)).then(success, error);
  }

  /** False when there is no such file and none can be created. */
  async checkAndCreate(fileName: string): Promise<boolean> {
    if (await files.fileExists(fileName)) return true;
    return files.writeText(fileName, '').then(
      () => true,
      () => false,
    );
  }

  upload(fileName: string, success: (response: unknown) => void, error: Failure): void {
    const send = async () => {
      if (!isPhone()) throw 'resolve error';
      await files.fileSize(fileName).catch(failWith('getFile error'));
      const address = await files.fileAddress(fileName);
      return transfer.upload(this.logFileApiUrl, address).catch(failWith('upload error'));
    };
    send().then(success, error);
  }

  getFileNameWithPath(filePath: string): string {
    return filePath.slice(Math.max(filePath.lastIndexOf('/'), filePath.lastIndexOf('\\')) + 1);
  }

  private async withFile<T>(fileName: string, work: () => Promise<T>): Promise<T> {
    if (!isPhone()) throw 'platform_error';
    if (!(await this.checkAndCreate(fileName))) throw 'file_error';
    return work();
  }
}

const failWith = (what: string) => (error: unknown) => {
  const { message } = error as { message?: string };
  throw `${what} ${message ?? error}`;
};
