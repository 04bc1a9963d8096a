/*
 * Describes, for each kind of guard setting, how its entries are listed, read again and written,
 * in the common shape of `Records`. Listing takes what the services already hold and turns it into
 * forms with text ids; a write turns a form back into what the cloud or the gateway expects.
 * Ranges, timers, sirens and the phone call go to the cloud and share one `renew`, which reads all
 * security settings at once. The flashing lamps go through the gateway, and scenes through
 * `IntelligentService`. The home id and the automation are looked up at the time of each call, so
 * nothing here has to be reset when the home changes.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { CmdApiService } from '../cmd/cmd-api.service';
import { CmdMgrEvent } from '../event/cmd-events';
import { UIDataService } from '../helper/ui-data.service';
import { IntelligentService } from '../intelligent.service';
import { storedActions } from '../intelligent/stored-actions';
import type { SceneSaveForm, SecurityAutomation } from '../model/scene';
import { PHONE_CALL, SIRENS, type SecurityRange } from '../model/security';
import { SecurityService } from '../security.service';
import { TextService } from '../text.service';
import { UserInfoService } from '../user/user-info.service';
import { GatewayCalls } from '../writes/gateway-calls';
import type { Records } from '../writes/records';
import { flashingLamps, lampKey, lampOf, withFlashing } from './bindings';
import { type LocalTimer, localTimer, storedTimer } from './timers';

/**
 * Ids are numbers in the cloud but text in a form: 7 becomes `'7'` here, and `Number` turns it
 * back on writing.
 */
export interface RangeForm extends Pick<SecurityRange, 'name' | 'deviceList'> {
  /** Empty for a new one. */
  id: string;
}

/**
 * There is only one such entry, so its id is the fixed action type `SIRENS` rather than something
 * the cloud hands out.
 */
export interface SirensForm {
  id: string;
  serialNoList: string[];
}

export interface PhoneCallForm {
  id: string;
  enable: boolean;
}

export interface LampsForm {
  id: string;
  /** By `lampKey`. */
  lamps: string[];
}

/** On the phone's clock: stored, the days depend on the time. */
export type TimerForm = Omit<LocalTimer, 'timerId'> & { id: string };

export const rangeForm = ({ rangeId, name, deviceList }: SecurityRange): RangeForm => ({
  id: String(rangeId),
  name,
  deviceList,
});

/**
 * Picks the fields by name, so anything else a timer carries stays out of the form. `rangeID` is
 * made a number whichever way it was stored.
 */
export const timerForm = ({ timerId, ...timer }: LocalTimer): TimerForm => ({
  id: timerId,
  enable: timer.enable,
  days: timer.days,
  rangeID: Number(timer.rangeID),
  securityTime: timer.securityTime,
  withdrawTime: timer.withdrawTime,
});

/** How the armed ranges, the timers that arm, and the scenes that do so are written: `Writes` does that. */
@Injectable({ providedIn: 'root' })
export class GuardRecords {
  private readonly api = inject(HttpApiService);
  private readonly commands = inject(CmdApiService);
  private readonly gateway = inject(GatewayCalls);
  private readonly intelligent = inject(IntelligentService);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  private readonly userInfo = inject(UserInfoService);
  /**
   * Resolves with whether the settings are current, so a failed read gives false rather than an
   * error. It has to stand above the records: fields are set in order, and they copy it.
   */
  private readonly renew = () => firstValueFrom(this.security.readConfig());

  readonly ranges: Records<RangeForm> = {
    kind: 'range',
    list: () => this.security.getSecurityRangeFromCloud().map(rangeForm),
    renew: this.renew,
    // The order of the devices doesn't count. The copy matters, because `sort` works in place and
    // this may be the very array that `SecurityService` holds.
    essence: ({ name, deviceList }) => [name, [...deviceList].sort()],
    add: ({ name, deviceList }) => this.api.addSecurityRange(this.homeId, name, deviceList),
    edit: ({ id, name, deviceList }) =>
      this.api.editSecurityRange(this.homeId, name, deviceList, Number(id)),
    delete: (id) => this.api.deleteSecurityRange(this.homeId, Number(id)),
  };

  readonly timers: Records<TimerForm> = {
    kind: 'arming-timer',
    // `localTimer` on the way in and `storedTimer` on the way out belong together: with only one
    // of them, times would shift between reading and writing.
    list: () => this.security.getSecurityTimers().map((timer) => timerForm(localTimer(timer))),
    renew: this.renew,
    add: (timer) => this.api.addTimerSecurity(this.homeId, ...storedTimer(timer, this.texts)),
    edit: ({ id, ...timer }) =>
      this.api.editTimerSecurity(this.homeId, id, ...storedTimer(timer, this.texts)),
    delete: (id) => this.api.deleteTimerSecurity(this.homeId, id),
  };

  /** Only to be switched on or off. */
  readonly timerSwitches: Records<TimerForm> = {
    ...this.timers,
    // Sends nothing but the switch, as 0 or 1, so a change to the days or times in the same form
    // isn't written. The rest comes from `timers`, which must be set first.
    edit: ({ id, enable }) => this.api.enableTimerSecurity(this.homeId, id, Number(enable)),
  };

  /** The one list of those that an alarm sounds; empty while they are switched off. */
  readonly sirens: Records<SirensForm> = {
    kind: 'sirens',
    // The service may still hold a list while the sirens are off: off with `['siren']` is shown as
    // an empty list.
    list: () => {
      const isOn = this.security.getAudibleAlarmOpenStatus();
      const serialNoList = isOn ? this.security.getAudibleAlarmDeviceList() : [];
      return [{ id: String(SIRENS), serialNoList }];
    },
    renew: this.renew,
    essence: ({ serialNoList }) => [...serialNoList].sort(),
    // The switch follows from the list: taking out the last siren also turns the sound off.
    edit: ({ serialNoList }) => {
      const isOn = serialNoList.length > 0;
      return this.api.addSecurityAlarmAction(this.homeId, SIRENS, isOn, serialNoList);
    },
  };

  /** Whether an alarm calls the emergency contacts. */
  readonly phoneCall: Records<PhoneCallForm> = {
    kind: 'phone-call',
    list: () => [{ id: String(PHONE_CALL), enable: this.security.getMobileAlarmOpenStatus() }],
    renew: this.renew,
    edit: ({ enable }) => this.api.addSecurityAlarmAction(this.homeId, PHONE_CALL, enable),
  };

  /** The lights that flash in an alarm, which the gateway keeps among its other actions. */
  readonly lamps: Records<LampsForm> = {
    kind: 'alarm-lamps',
    // Without an automation there is no entry at all, which differs from one entry with no lamps.
    // Channel 2 of device `a1` is listed as `a1 2`.
    list: () => {
      const { automation } = this;
      if (!automation) return [];
      return [{ id: automation.id, lamps: flashingLamps(automation.action).map(lampKey) }];
    },
    renew: () => this.gateway.renew('automation'),
    essence: ({ lamps }) => [...lamps].sort(),
    // The gateway's list is written back whole: the actions without alarm channels are kept from
    // the automation as it is now, and one is added for each lamp. So `a1 2` becomes `{ alarm: {
    // 2: 1 } }`, and a bare `a1` gets channel 1.
    edit: ({ lamps }) => {
      const actions = withFlashing(this.automation?.action, lamps.map(lampOf));
      return this.gateway.write(
        () => this.commands.editSecurityAutomation(actions),
        CmdMgrEvent.AutomationEditRsp,
      );
    },
  };

  /** Manual scenes, which have only gained or lost their arming. */
  readonly scenes: Records<SceneSaveForm> = {
    kind: 'scene',
    // Scenes are neither added nor deleted here. `renew` and `edit` are handed over as bare
    // functions, so in `IntelligentService` they must not depend on being called on the service.
    list: () =>
      this.intelligent.getStoredScenes().map(({ id, name, icon, lists }) => ({
        id,
        name,
        icon,
        lists: storedActions(lists),
      })),
    renew: this.intelligent.renewScenes,
    edit: this.intelligent.editSecurityScene,
  };

  private get automation(): SecurityAutomation | undefined {
    return this.uiData.getSecurityAutomation();
  }

  private get homeId(): string {
    return this.userInfo.getHomeId() ?? '';
  }
}
