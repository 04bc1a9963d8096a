import { Injectable, Injector, inject } from '@angular/core';
import { type Observable, Subscription, defer, finalize, tap } from 'rxjs';
import { EventBusService } from './event/event-bus.service';
import { LogService } from './log.service';
import { TextService } from './text.service';

export type ToastType = 'success' | 'fail' | 'wait' | 'alert';

/** One notice. */
export interface ToastOptions {
  message?: string;
  /** The icon; "success" when missing. */
  type?: ToastType;
  /** Milliseconds on screen; 3000 when missing or 0. A waiting notice stays until it is hidden. */
  duration?: number;
  /** Lets touches through to the page. */
  toastNoEvent?: boolean;
  /** A waiting notice holds the page, unless this lets its back icon and the phone's back button through. */
  canLeave?: boolean;
  /** A compact box without icon. */
  noType?: boolean;
  /** A second, smaller line. */
  description?: string;
}

/** What is being saved holds the page until its end is heard; a read lets the user leave: `canLeave`. */
export type WaitOptions = Pick<ToastOptions, 'message' | 'canLeave'>;

export interface AlertButton {
  /** A key of the text tables, or a plain text. */
  text: string;
  handler?: () => void;
  role?: string;
  /** A class of the toolkit's, such as "secondary". */
  cssClass?: string;
}

/** An error code of the cloud, a gateway or the app, or the name of a text in the tables. */
export type TextCode = number | string;

/** A command has come to nothing. By now, the finger may be at the next lamp. */
const PASSING: readonly TextCode[] = ['control_failed', 'device_offline', 2014, 2018];

/**
 * The one way in which results, progress and failures reach the user: notices and alerts.
 * The toast host in the root component's view draws the notices, and puts its own operations in place
 * of the first five here.
 */
@Injectable({ providedIn: 'root' })
export class CustomToastService {
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly injector = inject(Injector);
  private lastAlert?: HTMLIonAlertElement;
  /** What the alert says that is about to come. */
  private coming = '';

  constructor() {
    // The next user is not to answer a question that was put to the last one.
    inject(EventBusService).subscribe('signed_out', () => this.hideAlert());
  }

  showToast(options: ToastOptions): void {
    void options;
  }

  /** Hides the notice, at once or after `delay` ms. */
  hideToast(delay = 0): void {
    void delay;
  }

  /** A waiting notice takes all touches, so that the page can't be left. */
  isHolding(): boolean {
    return false;
  }

  /** Hides what a page has left behind that led on; why it failed is still to be read. */
  hideUnlessFailure(): void {
    this.hideToast();
  }

  /** Tells near the star of a panel that its device is a favourite now, or no more. */
  showCommonDeviceToast(action: 'set' | 'remove'): void {
    void action;
  }

  showSuccessToast(message: string, duration?: number): void {
    this.showToast({ message, duration, type: 'success' });
  }

  showFailToast(message: string, duration?: number): void {
    this.showToast({ message, duration, type: 'fail' });
  }

  /** Shows that something is under way, and holds the page until `hideToast`. */
  showWaitToast(message = '', options?: Pick<ToastOptions, 'duration' | 'canLeave'>): void {
    this.showToast({ message, ...options, type: 'wait' });
  }

  /** The waiting notice, until what this returns is ended, or the page is left. */
  waitDuring(visit: Subscription, { message, ...options }: WaitOptions = {}): Subscription {
    const notice = new Subscription();
    visit.add(notice);
    if (notice.closed) return notice;
    this.showWaitToast(message, options);
    notice.add(() => this.hideToast());
    return notice;
  }

  /** The answer, with a waiting notice until it comes, or until nobody wants it any more. */
  waitFor<T>(answer: Observable<T>, { message, ...options }: WaitOptions = {}): Observable<T> {
    return defer(() => {
      this.showWaitToast(message, options);
      const notice = new Subscription(() => this.hideToast());
      const end = () => notice.unsubscribe();
      return answer.pipe(tap({ next: end, error: end }), finalize(end));
    });
  }

  /** "success.<code>" */
  showSuccessMessageToast(code: TextCode, duration?: number, toastNoEvent = false): void {
    this.showToast({
      message: this.find('success', code),
      duration,
      toastNoEvent,
      type: 'success',
    });
  }

  /** "wait.<code>" */
  showWaitMessageToast(code: TextCode, duration?: number): void {
    this.showModuleWaitMessageToast('wait', code, undefined, false, duration);
  }

  /** "<module>.<code>", else the message. */
  showModuleWaitMessageToast(
    module: string,
    code: TextCode,
    message = 'Loading',
    toastNoEvent = false,
    duration?: number,
  ): void {
    message = this.find(module, code) ?? message;
    this.showToast({ message, duration, toastNoEvent, type: 'wait' });
  }

  /** "<module>.<code>", else the message. */
  showModuleErrorToast(
    module: string,
    code: TextCode,
    message = 'Invalid Code',
    duration?: number,
  ): void {
    this.showToast({ message: this.find(module, code) ?? message, duration, type: 'fail' });
  }

  /**
   * "errors.<code>", else the message, for example the cloud's own. Without a message, a code that has
   * no text is shown as a number.
   */
  showErrorToast(
    code: TextCode,
    message = 'invalid_code',
    duration = 3000,
    type: ToastType = 'fail',
  ): void {
    if (message === 'invalid_code') message = `${this.texts.get('errors.invalid_code')}${code}`;
    message = this.find('errors', code) ?? message;
    this.showToast({
      message,
      duration,
      type,
      ...(PASSING.includes(code) && { toastNoEvent: true }),
    });
  }

  showAlertErrorToast(code: TextCode, message?: string, duration?: number): void {
    this.showErrorToast(code, message, duration, 'alert');
  }

  /** "<module>.<code>", in a box without icon. */
  showMessageToast(code: TextCode, duration?: number, module = 'errors'): void {
    this.showToast({ message: this.find(module, code), duration, noType: true });
  }

  /** An alert with one button: title "<module>.<code>", text "<module>.<message>". */
  showAlertMessage(code: TextCode, message?: string, button?: string, module = 'alert'): void {
    void this.present({
      header: this.find(module, code),
      message: message ? this.find(module, message) : undefined,
      buttons: [
        {
          text:
            (button && this.texts.find(button)) ||
            (this.texts.find(`${module}.close`) ?? this.texts.get('alert.close')),
        },
      ],
    });
  }

  /** An alert with up to two buttons; the negative one stands first. All texts are keys. */
  showAlertDialog(
    header: string,
    message?: string,
    positive?: AlertButton,
    negative?: AlertButton,
    clickBackHide = true,
  ): void {
    let text = message ? this.texts.get(message) : '';
    if (message === 'manage.update_tip') text += this.texts.get('manage.update_ble');
    const buttons = [negative, positive].filter((button) => !!button?.text) as AlertButton[];
    for (const button of buttons) button.text = this.texts.get(button.text);
    void this.present({
      header: this.texts.get(header),
      message: text,
      buttons,
      backdropDismiss: clickBackHide,
    });
  }

  /** What a page has asked is of no use on the next one. */
  hideAlert(): void {
    void this.lastAlert?.dismiss();
  }

  /** A command did not reach the gateway. */
  showGwOfflineMessage(): void {
    this.hideToast();
    this.showAlertMessage('2007', 'cmd_add_failed', 'confirm', 'errors');
  }

  private find(module: string, code: TextCode): string | undefined {
    return this.texts.find(`${module}.${code}`);
  }

  /** The toolkit's alerts are loaded with the first one. */
  private async present(alert: {
    header?: string;
    message?: string;
    buttons: AlertButton[];
    backdropDismiss?: boolean;
  }): Promise<void> {
    // A second press, before the first has been answered with anything.
    const words = `${alert.header} ${alert.message}`;
    if (this.coming === words) return;
    this.coming = words;
    try {
      const { AlertController } = await import('@ionic/angular/alert-controller');
      const buttons = alert.buttons.map(({ handler, ...button }) => ({
        ...button,
        // The toolkit keeps an alert open whose handler returns false.
        handler: () => void handler?.(),
      }));
      const element = await this.injector.get(AlertController).create({
        ...alert,
        buttons,
        mode: 'ios',
        // The toolkit names it by its header only.
        htmlAttributes: alert.header ? {} : { 'aria-label': alert.message },
      });
      this.lastAlert = element;
      await element.present();
    } catch (error) {
      this.log.error('CustomToastService present', error);
    } finally {
      this.coming = '';
    }
  }
}
