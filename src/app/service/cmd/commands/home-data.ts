import { CmdMgrEvent, CmdSecurityEvent } from '../../event/cmd-events';
import { CmdBody } from '../../model/cmd-body';

/**
 * Commands about what the main gateway keeps of the home: rooms, scenes, automations, linkages, armed ranges.
 * A list of devices is always the complete one. Gateways know it as `lists` in most new records, and as
 * `devlists` in edits. What is undefined isn't sent.
 */

/** A query without an id asks for all. */
const all = (id?: number | null) => (id === undefined || id === null ? {} : { id });

/** @param name with the floor in front: "2-Kitchen" */
export const addRoom = (name: string, deviceIds: readonly string[]) =>
  new CmdBody(CmdMgrEvent.RoomAdd, null, { name, lists: deviceIds });

export const editRoom = (id: number, name: string, deviceIds: readonly string[]) =>
  new CmdBody(CmdMgrEvent.RoomEdit, null, { id, name, devlists: deviceIds });

export const deleteRoom = (id: number) => new CmdBody(CmdMgrEvent.RoomDel, null, { id });

export const queryRoom = (id?: number | null) => new CmdBody(CmdMgrEvent.RoomQuery, null, all(id));

/** @param states what the scene makes of each device, by device id */
export const addScene = (name: string, states: object, icon: string) =>
  new CmdBody(CmdMgrEvent.SceneAdd, null, { name, lists: states, icon });

export const editScene = (id: number, name: string, states: object, icon: string) =>
  new CmdBody(CmdMgrEvent.SceneEdit, null, { id, name, devlists: states, icon });

export const deleteScene = (id: number) => new CmdBody(CmdMgrEvent.SceneDel, null, { id });

export const queryScene = (id?: number | null) =>
  new CmdBody(CmdMgrEvent.SceneQuery, null, all(id));

/** Runs a scene by a rule of the cloud; a local link asks the gateway to do the same. */
export const executeScene = (id: string | number, homeId: string) =>
  new CmdBody(`${CmdMgrEvent.SceneExecuteApi}${homeId}/auto/execute`, null, { id });

type Logic = 'and' | 'or';

export const addAutomation = (
  name: string,
  trigger: readonly object[],
  action: readonly object[],
  validTime: object,
  logic: Logic,
  icon: string,
) =>
  new CmdBody(CmdMgrEvent.AutomationAdd, null, { name, trigger, action, validTime, logic, icon });

export const editAutomation = (
  id: number,
  name: string,
  trigger: readonly object[],
  action: readonly object[],
  validTime: object,
  logic: Logic,
  icon: string,
) =>
  new CmdBody(CmdMgrEvent.AutomationEdit, null, {
    id,
    name,
    trigger,
    action,
    validTime,
    logic,
    icon,
  });

export const deleteAutomation = (id: number) =>
  new CmdBody(CmdMgrEvent.AutomationDel, null, { id });

export const queryAutomation = (id?: number | null) =>
  new CmdBody(CmdMgrEvent.AutomationQuery, null, all(id));

/** Switches an automation on (1) or off (0). */
export const cfgAutomation = (id: number, enable: number, rangeID?: number) =>
  new CmdBody(CmdMgrEvent.AutomationCfg, null, { id, enable, rangeID });

/** What happens when an alarm sounds. The range's key is spelt otherwise than in `cfgAutomation`. */
export const editSecurityAutomation = (action: readonly object[], rangeId?: number | string) =>
  new CmdBody(CmdMgrEvent.AutomationEdit, null, {
    id: 999,
    security: 1,
    action,
    rangeid: rangeId || undefined,
  });

export const clearSecurityAlarm = () => new CmdBody(CmdSecurityEvent.AlarmClear);

export const addSecurityRange = (name: string, deviceIds: readonly string[]) =>
  new CmdBody(CmdSecurityEvent.RangeAdd, null, { name, lists: deviceIds });

export const editSecurityRange = (id: number, name: string, deviceIds: readonly string[]) =>
  new CmdBody(CmdSecurityEvent.RangeEdit, null, { id, name, devlists: deviceIds });

export const deleteSecurityRange = (id: number) =>
  new CmdBody(CmdSecurityEvent.RangeDel, null, { id });

export const querySecurityRange = (id?: number | null) =>
  new CmdBody(CmdSecurityEvent.RangeQuery, null, all(id));

/** Which channels of each device take part, by device id. */
type Channels = Readonly<Record<string, readonly number[]>>;

/**
 * @param payload JSON text that describes each channel
 * @param type "group" makes it a light group
 */
export const addLinkage = (
  name: string,
  channels: Channels,
  payload: string,
  type?: 'group',
  icon?: string,
) => new CmdBody(CmdMgrEvent.LinkageAdd, null, { name, devlists: channels, type, payload, icon });

/** Also switches it on (1) or off (0). */
export const editLinkage = (
  id: number,
  name: string,
  channels: Channels,
  payload: string,
  enable: number,
  type?: 'group',
  icon?: string,
) =>
  new CmdBody(CmdMgrEvent.LinkageEdit, null, {
    id,
    name,
    devlists: channels,
    payload,
    enable,
    type,
    icon,
  });

export const deleteLinkage = (id: number, type?: 'group') =>
  new CmdBody(CmdMgrEvent.LinkageDel, null, { id, type });

export const queryLinkage = (id?: number | null, type?: 'group') =>
  new CmdBody(CmdMgrEvent.LinkageQuery, null, { ...all(id), type });

/** Has the gateway report its scenes. */
export const distributeScene = (gatewaySerialNo?: string) =>
  new CmdBody(CmdMgrEvent.SceneReport, gatewaySerialNo);
