import { Directive, inject, signal } from '@angular/core';
import { NEVER, type Observable, filter, map } from 'rxjs';
import { HttpApiService } from '../../service/api/http-api.service';
import {
  type AwaitedCommand,
  ConfirmCommandService,
} from '../../service/cmd/confirm-command.service';
import { CustomToastService, type TextCode } from '../../service/custom-toast.service';
import { type MessageAction, MessageService } from '../../service/helper/message.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { DEVICES, HomeKnowledge } from '../../service/home/home-knowledge';
import { HomeService } from '../../service/home.service';
import type { Result } from '../../service/model/result';
import { WHOLE_HOUSE } from '../../service/model/security';
import { lampOf } from '../../service/security/bindings';
import { GuardRecords } from '../../service/security/guard-records';
import { HomeGuard } from '../../service/security/home-guard';
import { SecurityService } from '../../service/security.service';
import { TextService } from '../../service/text.service';
import type { Records } from '../../service/writes/records';
import { Writes } from '../../service/writes/writes';
import { Visit } from '../../utils/visit';
import { VisitedPage } from '../share/visited-page';
import type { Ticks } from './parts/ticks';

const CONFIRM_MS = 12_000;

interface Change extends Pick<AwaitedCommand<unknown>, 'look'> {
  /** Tells that it is made; fails with the code of a refusal. */
  effect: Observable<unknown>;
  done?(): void;
  ms?: number;
  /** What the user hears when the time is up. */
  error?: TextCode;
}

/** What the pages of the security mode do alike: they read its settings, and wait for their changes. */
@Directive()
export abstract class SecurityScreen extends VisitedPage {
  protected readonly cloud = inject(HttpApiService);
  protected readonly commands = inject(ConfirmCommandService);
  readonly guard = inject(HomeGuard);
  protected readonly home = inject(HomeService);
  protected readonly security = inject(SecurityService);
  protected readonly texts = inject(TextService);
  protected readonly toast = inject(CustomToastService);
  protected readonly uiData = inject(UIDataService);
  protected readonly records = inject(GuardRecords);
  protected readonly writes = inject(Writes);
  private readonly messages = inject(MessageService);
  protected readonly knowledge = inject(HomeKnowledge);

  /** Until it is "fresh" the page shows what was known before, and writes none of that back. */
  readonly reading = signal<'asked' | 'fresh' | 'failed'>('asked');
  /** The change that waits for its confirmation. */
  protected pending = new Visit();

  protected get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.onReload()));
  }

  /** What was read before is read anew for all pages at once. */
  protected onReload(): void {
    if (this.reading() === 'failed') this.load(true);
  }

  /** @param isQuiet without the waiting notice, which would take the place of another */
  load(isQuiet = false): void {
    const answer = this.read();
    this.visit.add(
      (isQuiet ? answer : this.toast.waitFor(answer, { canLeave: true })).subscribe((isFresh) =>
        this.reading.set(isFresh ? 'fresh' : 'failed'),
      ),
    );
  }

  /** Asks for all that the page shows, and tells whether the cloud has answered. */
  protected read(): Observable<boolean> {
    return this.security.readConfig();
  }

  /** Some sensor that the range names is here. */
  protected isWatching(rangeId: number | string = WHOLE_HOUSE): boolean {
    return this.security.isValidRange(rangeId, this.uiData.getRoster());
  }

  /** Arming it would watch nothing: it, or its sensors, are gone. */
  protected isEmptyRange(rangeId: number | string = WHOLE_HOUSE): boolean {
    return !this.isWatching(rangeId) && this.knowledge.isGone(rangeId, 'security', ...DEVICES);
  }

  /** What is to be stored of a choice. A device that isn't here is left out only when it is known to be gone. */
  protected async keysOf(ticks: Ticks): Promise<string[]> {
    const isMissing = (id: string) => !this.home.hasDevice(id);
    const keys = ticks.chosenKeys(() => false);
    if (!keys.some((key) => isMissing(lampOf(key).id))) return keys;
    const waiting = this.toast.waitDuring(this.visit);
    const isKnown = await this.knowledge.renew(...DEVICES);
    waiting.unsubscribe();
    return ticks.chosenKeys((id) => isKnown && isMissing(id));
  }

  protected heard(...actions: MessageAction[]): Observable<unknown> {
    return this.messages
      .getMessage()
      .pipe(filter(({ source, action }) => source === 'app' && actions.includes(action)));
  }

  /** The cloud's yes. A request whose reply is lost may have arrived all the same, so that tells nothing. */
  protected consent(request: Observable<Result | null>): Observable<void> {
    return request.pipe(
      filter(Boolean),
      map(({ code }) => {
        if (code !== 200) throw code;
      }),
    );
  }

  /** The waiting notice has its time, but an answer that comes after it still counts. */
  protected change({
    effect,
    look,
    done,
    ms = CONFIRM_MS,
    error = 'gw_unstable_connect',
  }: Change): void {
    if (this.visit.closed) return;
    this.pending.unsubscribe();
    const pending = (this.pending = new Visit());
    this.visit.add(pending);
    this.commands.confirm(pending, { effect: NEVER, look, ms, error });
    pending.add(
      effect.subscribe({
        next: () => {
          pending.unsubscribe();
          done?.();
        },
        error: (code: TextCode) => {
          pending.unsubscribe();
          this.toast.showErrorToast(code);
        },
      }),
    );
  }

  /** Saves the one record of what an alarm does, and leaves. */
  protected async saveAndLeave<Form extends { id: string }>(
    records: Records<Form>,
    change: Partial<Form>,
  ): Promise<void> {
    const { visit } = this;
    const [opened] = records.list();
    if (!opened) return this.presentAlertMessage();
    const now = { ...opened, ...change };
    const say = () => visit.closed || this.presentAlertMessage();
    if (await this.writes.edit(visit, records, { opened, now }, { say })) this.navigator.pop();
  }

  /** For the pages that save when they are left: the user gives the change up, or leaves once more. */
  protected presentAlertMessage(): void {
    const { visit } = this;
    this.toast.showAlertDialog(
      'security.alarm_light.save_failed',
      undefined,
      { text: 'security.alarm_light.retry', handler: () => visit.closed || this.onBack() },
      {
        text: 'security.alarm_light.back',
        cssClass: 'secondary',
        handler: () => visit.closed || this.navigator.pop(),
      },
    );
  }
}
