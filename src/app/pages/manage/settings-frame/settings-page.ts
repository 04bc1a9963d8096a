import { Directive, computed, inject, input, linkedSignal } from '@angular/core';
import { type Observable, filter, merge } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import {
  AnalysisService,
  EVENT_ID,
  type EventId,
  type EventParam,
} from '../../../service/analysis.service';
import { setInCloud } from '../../../service/api/set-in-cloud';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import {
  ConfirmCommandService,
  type ConfirmedCommand,
} from '../../../service/cmd/confirm-command.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { configureDevice } from '../../../service/cmd/configure-device';
import { isZigbeeDevice } from '../../../service/device/type-lists';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { type AppMessage, MessageService } from '../../../service/helper/message.service';
import type { DevicePayload, DeviceRecord } from '../../../service/model/device';
import type { Result } from '../../../service/model/result';
import { isEqual } from '../../../utils/is-equal';
import { numberOf } from '../../../utils/number-of';
import { DevicePage } from '../../share/device-page';

/** A device's record, or the part of it that a report holds. */
export type DeviceState<Payload extends DevicePayload = DevicePayload> = Partial<
  DeviceRecord<Payload>
>;

/** What a change is like, wherever the value is kept. */
export interface ChangeRules<T> extends Pick<ConfirmedCommand<unknown>, 'ms' | 'error'> {
  /** Asks `canDeviceEdit` first, which tells the user when the device can't be reached. */
  guarded?: boolean;
  /** A rule of the page's own, which tells the user when it says no. */
  allows?(value: T): boolean;
  /** Whether a choice changes nothing, and is not sent; every choice is sent when missing. */
  same?(chosen: T, known: T): boolean;
  /** A text of "success"; "Set Success" when missing, and no notice for false. */
  success?: TextCode | false;
  done?(value: T): void;
}

/** A value that the device keeps. */
export interface DeviceSetting<
  T,
  Payload extends DevicePayload = DevicePayload,
> extends ChangeRules<T> {
  /** The value in the record or in a report; nothing when that doesn't hold it. */
  read(state: DeviceState<Payload>): T | undefined;
  /** False when no transport took the command. */
  send(value: T): boolean;
  /** What is shown for a device that has never told the value. */
  otherwise?: T;
  /** Whether a report tells of the value at all; when missing, one in which `read` finds it. */
  tells?(report: DeviceState<Payload>): boolean;
}

/** A value that the cloud keeps. */
export interface CloudSetting<T> extends ChangeRules<T> {
  /** What the page has read; nothing before that. */
  known(): T | undefined;
  save(value: T): Observable<Result | null>;
}

/** The fields of a payload that hold one number. */
export type NumberField = {
  [Name in keyof DevicePayload & string]-?: number extends DevicePayload[Name] ? Name : never;
}[keyof DevicePayload & string];

/** Sends only a change, and only to a device in reach. */
export const CAREFUL = { guarded: true, same: Object.is } as const;

/**
 * What the settings pages of all devices do alike: they open for a device of the address, show what it
 * has, send a change, wait for this device, and go back to its value when that fails. A page extends this
 * class, and its template stands in `<app-settings-frame [page]="this">`; docs/settings.md shows one.
 */
@Directive()
export abstract class SettingsPage<
  Payload extends DevicePayload = DevicePayload,
> extends DevicePage<Payload> {
  protected readonly api = inject(CmdApiService);
  protected readonly commands = inject(ConfirmCommandService);
  protected readonly toast = inject(CustomToastService);
  private readonly analysis = inject(AnalysisService);
  private readonly globalUpdate = inject(GlobalUpdateService);
  private readonly messages = inject(MessageService);

  /** For a command whose effect shows in the home. */
  protected readonly look = this.globalUpdate.lookAtHome;

  /** Each puts a choice back that its device hasn't confirmed. */
  private readonly undo = new Set<() => void>();

  /** The name under which the usage analytics hear of each visit. */
  protected readonly trackedAs?: string;

  /** Most addresses name the device so, and not as `deviceId`. */
  readonly id = input('');
  readonly device = computed(() => this.findDevice(this.id() || this.deviceId()));

  protected get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.undo.forEach((undo) => undo());
    if (!this.device().id) return;
    if (this.trackedAs) this.track(EVENT_ID.SETTINGS_VIEW, { settings: this.trackedAs });
    this.onEnter?.();
  }

  /** Runs each time that the page is shown for a device that the home has. */
  protected onEnter?(): void;

  /** Shows the device's value, and a new one from when it is chosen until it has failed. */
  protected setting<T>(rules: DeviceSetting<T, Payload>): Setting<T> {
    const { read, send, otherwise, tells = (report) => read(report) !== undefined } = rules;
    return this.choice<T, unknown>(
      () => read(this.device()),
      { ...rules, otherwise },
      (value) => ({
        send: () => send(value),
        effect: this.held((state) => isEqual(read(state), value), tells),
        look: this.look,
      }),
    );
  }

  /** The usual setting: one number of the payload, changed with care. */
  protected field(
    name: NumberField,
    rules?: Partial<DeviceSetting<number, Payload>>,
  ): Setting<number> {
    return this.setting({
      read: ({ payload }) => numberOf(payload?.[name]),
      send: (value) => this.configure({ [name]: value }),
      ...CAREFUL,
      ...rules,
    });
  }

  /** A switch for what the device keeps as 1 or 0, changed with care. */
  protected flag({
    read,
    send,
  }: {
    read(state: DeviceState<Payload>): unknown;
    send(value: 0 | 1): boolean;
  }): Setting<boolean> {
    return this.setting<boolean>({
      read: (state) => {
        const value = numberOf(read(state));
        return value === undefined ? undefined : value === 1;
      },
      send: (on) => send(on ? 1 : 0),
      ...CAREFUL,
    });
  }

  /** A value of the device that the cloud keeps. */
  protected cloudSetting<T>(rules: CloudSetting<T>): Setting<T> {
    const known = linkedSignal(rules.known);
    return this.choice(known, rules, (value) => ({
      effect: this.commands.accepted(setInCloud(() => rules.save(value))),
      done: () => known.set(value),
    }));
  }

  /** Sends fields of the payload. */
  protected configure(payload: object): boolean {
    return configureDevice(this.api, this.home, this.device(), payload);
  }

  /** What this device reports from now on; fails when a command for it is refused. */
  protected reports(): Observable<DeviceState<Payload>> {
    const { id } = this.device();
    const reports = this.commands.reportsOf(id) as Observable<DeviceState<Payload>>;
    return merge(reports, this.commands.refusalOf(id));
  }

  /**
   * The device holds what was sent when a report of its own says so. After one that doesn't tell of the value,
   * it is asked once how things stand.
   */
  protected held(
    holds: (state: DeviceState<Payload>) => boolean,
    tells: (report: DeviceState<Payload>) => boolean,
  ): Observable<unknown> {
    const { id, type } = this.device();
    const before = holds(this.device());
    let isAsked = false;
    const ask = () => {
      if (isAsked) return;
      isAsked = true;
      if (isZigbeeDevice(type)) this.api.queryDevice(id);
      else this.globalUpdate.getThingShadowByHttp();
    };
    const isTold = (report: DeviceState<Payload>) => {
      if (!tells(report)) ask();
      return tells(report) && holds(this.device());
    };
    const isRead = ({ action }: AppMessage) =>
      action === 'things_update' && (isAsked || !before) && holds(this.device());
    return merge(
      this.reports().pipe(filter(isTold)),
      this.messages.getMessage().pipe(filter(isRead)),
    );
  }

  /** Tells the usage analytics, with the device. */
  protected track(event: EventId, fields: EventParam): void {
    const { id: deviceId, type } = this.device();
    this.analysis.onEvent(event, { deviceId, type, ...fields });
  }

  private choice<T, Answer>(
    read: () => T | undefined,
    rules: ChangeRules<T> & { otherwise?: T },
    commandFor: (value: T) => ConfirmedCommand<Answer>,
  ): Setting<T> {
    const { guarded, allows, same, success = 'set', ms, error, otherwise } = rules;
    const known = computed(read, { equal: isEqual });
    const shown = linkedSignal(() => known() ?? otherwise);
    this.undo.add(() => shown.set(known() ?? otherwise));

    const set = (value: T) => {
      if (!this.device().id || this.visit.closed) return;
      const before = known();
      if (before !== undefined && isEqual(before, shown()) && same?.(value, before)) return;
      if (allows && !allows(value)) return;
      if (guarded && !this.discover.canDeviceEdit(this.device())) return;
      shown.set(value);
      const command = commandFor(value);
      const { visit } = this;
      this.commands.confirm(visit, {
        ...command,
        ms,
        error,
        ifLeft: 'go on',
        done: (answer) => {
          command.done?.(answer);
          const isLeft = visit.closed;
          if (success) this.toast.showSuccessMessageToast(success, undefined, isLeft);
          if (!isLeft) rules.done?.(value);
        },
        // All of them: this command may have taken over the wait of another.
        failed: () => this.undo.forEach((undo) => undo()),
      });
    };
    return Object.assign(() => shown(), { set });
  }
}
