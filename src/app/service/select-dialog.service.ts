import { Injectable, signal } from '@angular/core';

/** One choice of a picker. Its texts are keys of the text tables, or plain texts. */
export interface PickerItem<T = unknown> {
  value: T;
  label: string;
  /** The label is a name that somebody gave, and shown as it is. */
  isName?: boolean;
  disabled?: boolean;
}

export interface PickerRequest<Item> {
  title: string;
  list: readonly Item[];
  /** The choice at the start. */
  value?: unknown;
  /** Look of the dialog's frame. */
  theme?: string;
}

/** The value is missing when the user confirmed without a choice. */
export interface PickerResult<T = unknown> {
  confirmed: boolean;
  value?: T;
}

/** What both pickers share: the open request, which their widget draws and answers. */
export abstract class Picker<Item extends PickerItem> {
  readonly visible = signal(false);
  readonly title = signal('');
  readonly list = signal<readonly Item[]>([]);
  readonly value = signal<unknown>(undefined);
  readonly theme = signal('default');
  private answer?: (result: PickerResult) => void;

  confirm(): void {
    this.close({ confirmed: true, value: this.value() });
  }

  cancel(): void {
    this.close({ confirmed: false });
  }

  close(result: PickerResult): void {
    this.visible.set(false);
    this.answer?.(result);
    this.answer = undefined;
  }

  /** Only one request at a time: a second one is refused at once. */
  protected request(request: PickerRequest<Item>, keepMore: () => void): Promise<PickerResult> {
    if (this.answer) return Promise.resolve({ confirmed: false });
    this.title.set(request.title);
    this.list.set(request.list);
    this.value.set(request.value);
    this.theme.set(request.theme ?? 'default');
    keepMore();
    // Shown after the current work, and only if nobody has closed it meanwhile.
    setTimeout(() => this.visible.set(!!this.answer));
    return new Promise((resolve) => (this.answer = resolve));
  }
}

export interface SelectDialogItem<T = unknown> extends PickerItem<T> {
  /** A second, smaller line. */
  desc?: string;
}

export interface SelectDialogRequest<T = unknown> extends PickerRequest<SelectDialogItem<T>> {
  /** A second line under the title, shown as it is. */
  room?: string;
}

/**
 * Asks for one choice out of a list. Each page provides its own instance, and holds one
 * `<app-center-select-dialog />`, which draws it.
 */
@Injectable()
export class SelectDialogService extends Picker<SelectDialogItem> {
  readonly room = signal('');

  open<T>(request: SelectDialogRequest<T>): Promise<PickerResult<T>> {
    const answer = this.request(request, () => this.room.set(request.room ?? ''));
    return answer as Promise<PickerResult<T>>;
  }
}
