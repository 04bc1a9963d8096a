import { Injectable, inject } from '@angular/core';
import { filter, interval, map, take, tap } from 'rxjs';
import { isEqual } from '../../utils/is-equal';
import { layOver } from '../../utils/lay-over';
import { Queues } from '../../utils/queue';
import type { Visit } from '../../utils/visit';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import { UserInfoService } from '../user/user-info.service';
import { KNOWN_BY, type Kind, type Records, type Sent } from './records';
import { type Failure, type Outcome, REPORT_MS, type Sight, look, settle, within } from './settle';

type Operation = 'add' | 'edit' | 'delete';

export interface Words<T = unknown> {
  /** The waiting notice; false for a page that shows by itself that it waits. */
  notice?: string | false;
  /** Other words than the usual ones; nothing for those. `code` and `message` are those of a refusal. */
  errors?(failure: Failure, code?: number, message?: string): TextCode | undefined;
  /** Where the words are told, if not in a notice. */
  say?(code: TextCode): void;
  /** It shows after all, though the user has been told that it hasn't worked, and is still on the page. */
  late?(written: T): void;
}

export interface Adding<T = unknown> extends Words<T> {
  /** The page, when it makes one record only: a second tap changes what the first has made. */
  draft?: object;
}

/** A first tap whose end isn't known, or is still awaited. */
interface Try {
  kind: Kind;
  homeId: string | null;
  draft?: object;
  form: { id: string };
  /** The records that were there before. */
  known: Set<string>;
  /** None once it is done, and only the page hasn't heard so. */
  outcome?: Promise<Outcome<{ id: string }>>;
}

const NOT_DONE = { add: 2015, edit: 2009, delete: 2013 } as const;
const READ_MS = 12_000;
const READ_NAMES_MS = 4_000;
/** For words that one doesn't know yet. */
const READING_MS = 6_000;
const NO_ANSWER = 1109;

/**
 * Writes what the cloud or a gateway keeps. An answer that never came is no failure: the service asks how
 * things stand before it says anything. All calls give what was written, or nothing once the user has been
 * told why not, or has left. See docs/writes.md.
 */
@Injectable({ providedIn: 'root' })
export class Writes {
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);
  private tries: readonly Try[] = [];
  private readonly queues = new Queues();
  private logins = 0;

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => {
      this.logins++;
      this.tries = [];
      this.queues.clear();
    });
  }

  /** The new record, with its id when the list has told it. */
  add<Form extends { id: string }>(
    visit: Visit,
    records: Records<Form>,
    form: Form,
    { draft, ...words }: Adding<Form> = {},
  ): Promise<Form | undefined> {
    return this.tell(visit, 'add', this.addOnce(visit, records, form, draft), words);
  }

  /** Whether the page's own record may have been made under this name already, which is then no other's. */
  isTried(draft: object, form: object): boolean {
    return this.tries.some(
      (tried) => tried.draft === draft && isKnownBy(tried.kind, tried.form, form),
    );
  }

  /** Lays over a fresh read what has changed between `opened` and `now`; other changes stay. */
  edit<Form extends { id: string }>(
    visit: Visit,
    records: Records<Form>,
    { opened, now }: { opened: Form; now: Form },
    words?: Words<Form>,
  ): Promise<Form | undefined> {
    const change = (fresh: Form) => layOver(opened, now, fresh, records.keyOf);
    return this.change(visit, records, now.id, change, words);
  }

  /** @param change makes the record of the one that a fresh read has given; made twice, it changes nothing more */
  change<Form extends { id: string }>(
    visit: Visit,
    records: Records<Form>,
    id: string,
    change: (fresh: Form) => Form,
    words?: Words<Form>,
  ): Promise<Form | undefined> {
    return this.tell(visit, 'edit', this.changeFresh(records, id, change), words);
  }

  /** What a fresh list doesn't show is gone, whatever the answer was. */
  async delete<Form extends { id: string }>(
    visit: Visit,
    records: Records<Form>,
    id: string,
    words?: Words<boolean>,
  ): Promise<boolean> {
    const isThere = () => records.list().some((each) => each.id === id);
    // A list that has never shown it proves nothing.
    let isKnown = isThere();
    const held = () => (isKnown && !isThere()) || null;
    const fresh = async () => {
      if (!(await records.renew())) return undefined;
      isKnown = true;
      return held();
    };
    const sight: Sight<true> = { held, fresh };
    const isHere = this.hereOnly(records.kind);
    const work = this.inTurn(records, id, async () =>
      isHere() ? deleted(records.delete!(id), sight) : ({ failure: 'undone' } as const),
    );
    return !!(await this.tell(visit, 'delete', work, words));
  }

  /** For what is no record of a list. `isDone` reads afresh, and tells nothing when nobody could be asked. */
  async send(
    visit: Visit,
    operation: Operation,
    sent: Sent,
    isDone: () => Promise<boolean | undefined>,
    words?: Words<boolean>,
  ): Promise<boolean> {
    let isShown: true | null = null;
    const fresh = async () => {
      const answer = isShown ?? (await isDone());
      return answer === undefined ? undefined : (isShown = answer || null);
    };
    const answered = sent.pipe(tap((reply) => reply?.code === 200 && (isShown = true)));
    const sight = { held: () => isShown, fresh };
    const work =
      operation === 'delete' ? deleted(answered, sight) : settle(answered, sight, true as const);
    return !!(await this.tell(visit, operation, work, words));
  }

  /** What an earlier tap has made, or is making, is not made again. */
  private addOnce<Form extends { id: string }>(
    visit: Visit,
    records: Records<Form>,
    form: Form,
    draft?: object,
  ): Promise<Outcome<Form>> {
    const { kind } = records;
    const homeId = this.userInfo.getHomeId();
    const isHere = this.hereOnly(kind);
    const ofHome = this.tries.filter((tried) => tried.kind === kind && tried.homeId === homeId);
    const own = ofHome.find((tried) => draft && tried.draft === draft);
    const isOpen = (tried: Try) => tried.outcome && isKnownBy(kind, tried.form, form);
    const earlier = own ?? ofHome.find(isOpen);
    const known = earlier?.known ?? new Set(records.list().map(({ id }) => id));
    const madeOf = (tried: { id: string }) =>
      sightOf(
        records,
        (list) => list.find((each) => !known.has(each.id) && isKnownBy(kind, each, tried)) ?? null,
      );

    const tried: Try = { kind, homeId, draft, known, form: earlier?.form ?? form };
    const add = async (): Promise<Outcome<Form>> => {
      if (earlier) {
        const done = (await earlier.outcome)?.done as Form | undefined;
        const made = done?.id ? done : await look(madeOf(tried.form));
        if (made === undefined || !isHere()) return { failure: 'unknown' };
        const wanted = { ...form, id: made?.id ?? '' };
        if (made && own) return this.changeFresh(records, made.id, () => wanted);
        if (made && isSame(records, made, wanted)) return { done: made };
        if (made?.id === form.id) return this.changeFresh(records, made.id, () => wanted);
        // Another one, which only bears the same name.
        if (made) known.add(made.id);
      }
      tried.form = form;
      const started = Date.now();
      const isUnread = records.isTold?.() === false;
      if (isUnread || (records.hasUniqueNames && !records.isTold)) {
        // A slow gateway keeps nobody from adding: the page has looked at what the app holds.
        const isRead = await within(records.renew(), isUnread ? READ_MS : READ_NAMES_MS);
        if (!isHere()) return { failure: 'undone' };
        if (isUnread && !isRead) return { failure: 'unread' };
        if (isRead && records.list().some((each) => isKnownBy(kind, each, form)))
          return { failure: 'taken' };
      }
      return settle(records.add!(form), madeOf(form), form, started);
    };
    const outcome = (tried.outcome = add());
    this.tries = [...this.tries.filter((other) => other !== earlier), tried];
    void outcome.then(({ failure }) => {
      // Back from where a link has led meanwhile, the page offers to make it still.
      if (!failure && draft && visit.closed) tried.outcome = undefined;
      else if (failure !== 'undone' && failure !== 'unknown')
        this.tries = this.tries.filter((other) => other !== tried);
    });
    return outcome;
  }

  private changeFresh<Form extends { id: string }>(
    records: Records<Form>,
    id: string,
    change: (fresh: Form) => Form,
  ): Promise<Outcome<Form>> {
    const isHere = this.hereOnly(records.kind);
    return this.inTurn(records, id, async () => {
      const isRead = await within(records.renew(), READ_MS);
      if (!isRead || !isHere()) return { failure: 'unread' };
      const find = (list: readonly Form[]) => list.find((each) => each.id === id);
      const fresh = find(records.list());
      if (!fresh) return { failure: 'gone' };
      const wanted = change(fresh);
      if (!records.edit || isEqual(wanted, fresh)) return { done: fresh };
      if (records.hasUniqueNames && takesName(records, fresh, wanted)) return { failure: 'taken' };
      const sight = sightOf(records, (list) => {
        const stored = find(list);
        return stored && isSame(records, change(stored), stored) ? stored : null;
      });
      return settle(records.edit(wanted), sight, wanted);
    });
  }

  /** The same id means another record in the next home, where nothing may arrive that was asked in this one. */
  private hereOnly(kind: Kind): () => boolean {
    const homeId = this.userInfo.getHomeId();
    return () => kind === 'home' || homeId === this.userInfo.getHomeId();
  }

  /** Two changes of one record: the second is made on what the first has left. */
  private inTurn<T>({ kind }: { kind: Kind }, id: string, work: () => Promise<T>): Promise<T> {
    return this.queues.run(`${kind} ${id}`, work);
  }

  private async tell<T>(
    visit: Visit,
    operation: Operation,
    work: Promise<Outcome<T>>,
    { notice, errors, say, late }: Words<T> = {},
  ): Promise<T | undefined> {
    const { logins } = this;
    const waiting =
      notice === false ? undefined : this.toast.waitDuring(visit, { message: notice });
    const outcome = await work;
    waiting?.unsubscribe();
    if (logins !== this.logins) return undefined;
    if (!outcome.failure) return visit.closed ? undefined : outcome.done;
    const { failure, code, message, late: isShown } = outcome;
    const usual = {
      refused: code,
      undone: NOT_DONE[operation],
      unknown: 'not_known',
      unread: NO_ANSWER,
      gone: 'gone',
      taken: 'scene_name_repeat',
    };
    const told = errors?.(failure, code, message) ?? (usual[failure] || NOT_DONE[operation]);
    if (say) say(told);
    else this.toast.showErrorToast(told, message, failure === 'unknown' ? READING_MS : undefined);
    if (late && isShown) {
      const shown = interval(REPORT_MS).pipe(map(isShown), filter(Boolean), take(1));
      visit.add(shown.subscribe((written) => late(written as T)));
    }
    return undefined;
  }
}

function sightOf<Form extends { id: string }, T>(
  records: Records<Form>,
  find: (list: readonly Form[]) => T | null,
): Sight<T> {
  const held = () => find(records.list());
  return { held, fresh: async () => ((await records.renew()) ? held() : undefined) };
}

/** Whether the change gives it a name that another one bears. */
const takesName = <Form extends { id: string }>(
  { kind, list }: Records<Form>,
  fresh: Form,
  wanted: Form,
) =>
  !isKnownBy(kind, fresh, wanted) &&
  list().some((other) => other.id !== fresh.id && isKnownBy(kind, other, wanted));

const isSame = <Form extends { id: string }>(records: Records<Form>, one: Form, other: Form) => {
  const { essence = (form: Form) => form } = records;
  return isEqual(essence(one), essence(other));
};

/** Refused or not: what is gone is gone. */
async function deleted(sent: Sent, sight: Sight<true>): Promise<Outcome<true>> {
  const outcome = await settle(sent, sight, true);
  return outcome.failure === 'refused' && (await look(sight)) ? { done: true } : outcome;
}

type Fields = Record<string, unknown>;

const isKnownBy = (kind: Kind, one: object, other: object): boolean =>
  KNOWN_BY[kind].every((field) => (one as Fields)[field] === (other as Fields)[field]);
