import { Injectable, inject } from '@angular/core';
import { Observable, filter, of, switchMap } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import type { AwaitedCommand } from '../../../service/cmd/confirm-command.service';
import { EngmodeService } from '../../../service/engmode.service';
import { CmdShadowEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { isManualScene } from '../../../service/intelligent/editing-form';
import {
  type SaveForm,
  formatSceneData,
  formatSceneLists,
} from '../../../service/intelligent/stored-form';
import { serialOf } from '../../../service/model/device';
import { type ReplyEvent, reportedIn } from '../../../service/model/reply-event';
import type {
  AutomationSaveForm,
  EditingScene,
  GatewayScene,
  SceneSaveForm,
} from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { toldEntries } from '../../../utils/changed-list';

/** A write on its way. When the cloud refuses, its `effect` fails with the code. */
export type Write = AwaitedCommand<unknown>;

type Kind = 'scene' | 'automation';

/**
 * Where a record goes: into the cloud; to the gateway while an installer tries the home out (manual scenes
 * still into the cloud); into the template while he builds one.
 */
@Injectable({ providedIn: 'root' })
export class SceneStore {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly engmode = inject(EngmodeService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);

  /** The template is on the phone: what is written there is done at once. */
  get isTemplate(): boolean {
    return this.engmode.checkIfInEngMode() && !this.engmode.getIsTrial();
  }

  getSceneSaveData(scene: EditingScene): SaveForm {
    if (!isManualScene(scene)) return formatSceneData(scene, this.texts);
    const { id, name, icon, actions } = scene;
    const gateway = this.isTemplate ? undefined : (serialOf(this.home.getGatewayInfo()) ?? '');
    return { id, name, icon, lists: formatSceneLists(actions, gateway) };
  }

  /** The records of a kind; at home the timers are among the automations. */
  listOf(kind: Kind): readonly { id: string; name: string }[] {
    const { engmode, uiData } = this;
    if (this.isTemplate) {
      return kind === 'scene' ? engmode.getToInstallScenes() : engmode.getToInstallAutoList();
    }
    return kind === 'scene' ? uiData.getScenes() : uiData.getAutomations(uiData.isNormalMode());
  }

  /** The names of all records but this one. */
  otherNames(kind: Kind, id: string): string[] {
    return (['scene', 'automation'] as const).flatMap((each) =>
      this.listOf(each).flatMap((other) => (each === kind && other.id === id ? [] : other.name)),
    );
  }

  saveToTemplate(form: SaveForm): void {
    const { engmode } = this;
    const id = form.id || engmode.generateSceneId();
    if ('lists' in form) {
      const actionNum = form.lists.filter(({ isDelete }) => !isDelete).length;
      engmode.setToInstallScenes(put(engmode.getToInstallScenes(), { ...form, id, actionNum }));
      return;
    }
    const action = form.action.map(({ device, ...rest }) => ({
      ...rest,
      device: device && { ...device, devices: undefined, devIdList: undefined },
    }));
    const automation = {
      ...form,
      id,
      trigger: JSON.stringify(form.trigger),
      action: JSON.stringify(action),
      validTime: JSON.stringify(form.validTime),
      actionNum: action.length,
    };
    engmode.setToInstallAutoList(put(engmode.getToInstallAutoList(), automation));
  }

  deleteFromTemplate(kind: Kind, id: string): void {
    if (kind === 'scene') this.engmode.delToInstallScene(id);
    else this.engmode.delToInstallAuto(id);
  }

  save(form: SaveForm): Write {
    if ('lists' in form) return { effect: this.saveScene(form) };
    if (this.engmode.getIsTrial()) return this.sendAutomation(form);
    return { effect: this.cloud(this.intelligent[form.id ? 'editAuto' : 'addAuto'], form) };
  }

  delete(kind: Kind, id: string): Write {
    if (!this.engmode.getIsTrial()) return { effect: this.cloud(this.intelligent.deleteScene, id) };
    return {
      send: () => this.api[kind === 'scene' ? 'deleteScene' : 'deleteAutomation'](Number(id)),
      reply: `${kind}/del/rsp`,
      effect: this.reported(kind).pipe(filter(([told, entry]) => told === id && !entry)),
    };
  }

  private saveScene(form: SceneSaveForm): Observable<unknown> {
    const { addScene, editScene } = this.intelligent;
    if (!form.id) return this.cloud(addScene, form);
    const id = this.engmode.getIsTrial() ? this.cloudId(form.id) : of(form.id);
    return id.pipe(switchMap((id) => this.cloud(editScene, { ...form, id })));
  }

  /** A home that is tried out knows its scenes by the gateway's numbers. */
  private cloudId(reportId: string): Observable<string> {
    return new Observable((receiver) => {
      const find = () => this.intelligent.getSceneByReportId(reportId)?.id;
      const tell = () => (find() ? receiver.next(find()!) : receiver.error(2009));
      if (find()) return tell();
      this.intelligent.getSceneListFromCloud(this.home.getHomeId(), tell, (code) =>
        receiver.error(code),
      );
    });
  }

  private sendAutomation(form: AutomationSaveForm): Write {
    const { id, name, trigger, action, validTime, logic, icon } = form;
    const fields = [name, trigger, action, validTime, logic, icon] as const;
    const known = this.engmode.getAutomations(true, true).map((other) => other.id);
    const isThis = ([told, entry]: [string, Partial<GatewayScene> | null]) =>
      !!entry && (id ? told === id : !known.includes(told) && entry.name === name);
    return {
      send: () =>
        id ? this.api.editAutomation(Number(id), ...fields) : this.api.addAutomation(...fields),
      reply: `automation/${id ? 'edit' : 'add'}/rsp`,
      effect: this.reported('automation').pipe(filter(isThis)),
    };
  }

  /** Each entry of the kind that the gateway reports, by whichever road. */
  private reported(kind: Kind): Observable<[id: string, entry: Partial<GatewayScene> | null]> {
    return new Observable((receiver) => {
      const tell = (told: unknown) => {
        for (const entry of toldEntries<GatewayScene>(told)) receiver.next(entry);
      };
      const onShadow = ({ data }: ReplyEvent) => tell(reportedIn(data)[kind]);
      const onReport = ({ data }: ReplyEvent) => tell(data['data']);
      receiver.add(this.bus.subscribe(CmdShadowEvent.UpdateAccepted, onShadow));
      receiver.add(this.bus.subscribe(`${kind}/report`, onReport));
    });
  }

  private cloud<Form>(
    write: (homeId: string, form: Form, onDone: () => void, onFail: (code: number) => void) => void,
    form: Form,
  ): Observable<void> {
    return new Observable((receiver) =>
      write(
        this.home.getHomeId() ?? '',
        form,
        () => receiver.next(),
        (code) => receiver.error(code),
      ),
    );
  }
}

/** In place of the record with its id; at the end when there is none any more. */
function put<Entry extends { id: string }>(list: Entry[], entry: Entry): Entry[] {
  const place = list.findIndex(({ id }) => id === entry.id);
  return place < 0 ? [...list, entry] : list.with(place, { ...list[place], ...entry });
}
