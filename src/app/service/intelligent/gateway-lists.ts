/*
 * Keeps four lists in step with what a gateway reports. `follow` picks the automations and
 * linkages out of a message, and `takeList` turns a whole list into the same kind of partial
 * report by adding null for what is absent. Both end in `followAutomations` or `followLinkages`,
 * which store the changed list first and then send a message, so that a screen that reads on
 * hearing it finds the new state. Arming is also passed on to the security service.
 */
import { Injectable, inject } from '@angular/core';
import { changedList, toldEntries } from '../../utils/changed-list';
import { makeLive } from '../../utils/live';
import { isRecord } from '../../utils/shape';
import { CmdMgrEvent } from '../event/cmd-events';
import { type MessageAction, MessageService } from '../helper/message.service';
import type { GatewayAutomation, LinkageRecord } from '../model/scene';
import { type ReplyEvent, reportedIn } from '../model/reply-event';
import { DISARMED } from '../model/security';
import { SecurityService } from '../security.service';
import { isSecurityAutomation, isTimer } from './editing-form';

/**
 * A linkage without a type is an ordinary one.
 */
export const isLightGroup = ({ type }: Partial<LinkageRecord>): boolean => type === 'group';

/** What a home's gateway keeps itself: the arming, timers, linkages and light groups. */
@Injectable({ providedIn: 'root' })
export class GatewayLists {
  private readonly security = inject(SecurityService);
  private readonly messages = inject(MessageService);

  securityAutos: readonly GatewayAutomation[] = [];
  timers: readonly GatewayAutomation[] = [];
  linkages: readonly LinkageRecord[] = [];
  lightGroups: readonly LinkageRecord[] = [];

  constructor() {
    // Runs after the field initialisers, so the four lists exist by then. A list added to the
    // class has to be named here to be treated alike.
    makeLive(this, ['securityAutos', 'timers', 'linkages', 'lightGroups']);
  }

  /**
   * Empties the lists without telling the screens, and resets the range held by the security
   * service along with them.
   */
  clear(): void {
    this.securityAutos = [];
    this.timers = [];
    this.linkages = [];
    this.lightGroups = [];
    this.security.setSecurityRange();
  }

  /** Takes what a shadow update or a gateway's report says of them, and tells the screens of each change. */
  follow({ topic, data }: ReplyEvent, netType: 'mqtt' | 'wss'): void {
    // A shadow update can carry both kinds at once; over the socket the topic says which kind it
    // is, and other topics are ignored.
    if (netType === 'mqtt') {
      const { automation, linkage } = reportedIn(data);
      this.followAutomations(automation);
      this.followLinkages(linkage);
    } else if (topic === CmdMgrEvent.AutomationReport) {
      this.followAutomations(data['data']);
    } else if (topic === CmdMgrEvent.LinkageReport) {
      this.followLinkages(data['data']);
    }
  }

  /** Takes a whole list: what it lacks is gone. */
  takeList(kind: 'automation' | 'linkage', told: unknown): void {
    // An answer that is no record says nothing about what is gone, so the lists stay as they are.
    if (!isRecord(told)) return;
    // For automations only timers are compared, so a list that lacks the arming doesn't count as
    // its removal.
    const held = kind === 'linkage' ? [...this.linkages, ...this.lightGroups] : this.timers;
    // With 1 and 2 held and only 2 told, 1 is added as null and then goes the way of a reported
    // deletion.
    const gone = held.filter(({ id }) => !Object.hasOwn(told, id)).map(({ id }) => [id, null]);
    const all = { ...told, ...Object.fromEntries(gone) };
    if (kind === 'linkage') this.followLinkages(all);
    else this.followAutomations(all);
  }

  private followAutomations(told: unknown): void {
    for (const [id, entry] of toldEntries<GatewayAutomation>(told)) {
      if (isSecurityAutomation({ id })) this.followSecurity(id, entry);
      else this.followTimer(id, entry);
    }
  }

  private followSecurity(id: string, told: Partial<GatewayAutomation> | null): void {
    // Null for the arming is passed over: the entry stays, and nothing is told.
    const changed = told && changedList(this.securityAutos, id, told);
    if (!changed) return;
    this.securityAutos = changed.list;
    const isNew = changed.change === 'add';
    // A first report may lack `enable`; it then counts as disarmed, while a told value wins over
    // this default.
    this.security.hear(isNew ? { enable: DISARMED, ...told } : told);
    // `in` asks whether the field was told, so an `enable` of 0 counts as well.
    if (isNew || 'enable' in told) this.tell('update_security');
    if (!isNew && 'range' in told) {
      this.security.setSecurityRange(this.security.formatSecurityRange(told.range));
      this.tell('update_security_range');
    }
  }

  /** Other automations come from the cloud. */
  private followTimer(id: string, told: Partial<GatewayAutomation> | null): void {
    const changed = changedList(this.timers, id, told);
    // Only a new entry is tested for being a timer: a change to a held one may be just { enable: 0
    // }, without the trigger that would show it.
    if (!changed || (changed.change === 'add' && !isTimer(told!))) return;
    this.timers = changed.list;
    this.tell(`${changed.change}_scene`, id);
  }

  private followLinkages(told: unknown): void {
    for (const [id, entry] of toldEntries<LinkageRecord>(told)) {
      // A partial change or a null brings no type, so the id is also looked up among the held
      // groups: { 2: { enable: 0 } } changes group 2 rather than adding a linkage 2.
      const isGroup = !!entry?.type || this.lightGroups.some((group) => group.id === id);
      const list = isGroup ? 'lightGroups' : 'linkages';
      // Null has to stay null here, since it means that the linkage is gone.
      const changed = changedList(this[list], id, entry && withoutGone(entry));
      if (!changed) continue;
      this[list] = changed.list;
      this.tell(`${changed.change}_${isGroup ? 'light_group' : 'linkage'}`, id);
    }
  }

  private tell(action: MessageAction, id?: string): void {
    this.messages.sendMessage({ source: 'app', action, ...(id && { id }) });
  }
}

/** A device that has left a linkage is told as null. */
function withoutGone(linkage: Partial<LinkageRecord>): Partial<LinkageRecord> {
  // A change that doesn't speak of members must stay without `devlists`; an empty one would read
  // as having lost them all.
  if (!linkage.devlists) return linkage;
  const devlists = Object.entries(linkage.devlists).filter(([, channels]) => channels);
  return { ...linkage, devlists: Object.fromEntries(devlists) };
}
