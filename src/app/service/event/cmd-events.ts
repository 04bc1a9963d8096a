/** The state of the transport in use, published each time it is set. */
export const CmdNetEvent = {
  Connected: 'CmdNetConnected',
  Connecting: 'CmdNetConnecting',
  Closed: 'CmdNetClosed',
  Closing: 'CmdNetClosing',
  Error: 'CmdNetError',
} as const;

/** The kept state of a thing. Live changes come as `UpdateAccepted`, by whichever road. */
export const CmdShadowEvent = {
  UpdateAccepted: 'shadow/update',
  GetAccepted: 'shadow/get/accepted',
  GetRejected: 'shadow/get/rejected',
  MainUpdateAccepted: 'shadow/update/accepted',
  MainUpdateRejected: 'shadow/update/rejected',
} as const;

/** The gateway's own commands. */
export const CmdGatewayEvent = {
  CfgWifi: 'gateway/cfg/Wi-Fi',
  CfgWifiRsp: 'gateway/cfg/Wi-Fi/rsp',
  CfgSys: 'gateway/cfg/sys',
  CfgSysRsp: 'gateway/cfg/sys/rsp',
  Bind: 'gateway/bind',
  BindRsp: 'gateway/bind/rsp',
  connState: 'gateway/connState',
  connStateRsp: 'gateway/connState/rsp',
  ExitAP: 'gateway/exitAP',
  Reboot: 'gateway/reboot',
  RebootRsp: 'gateway/reboot/rsp',
  Replace: 'gateway/replace',
  ReplaceRsp: 'gateway/replace/rsp',
  ConnQuery: 'gateway/connect/query',
  ConnQueryRsp: 'gateway/connect/query/rsp',
  Payload: 'gateway/payload',
  Reset: 'gateway/reset',
  ResetRsp: 'gateway/reset/rsp',
  Info: 'gateway/info',
  InfoRsp: 'gateway/info/rsp',
  updateUTC: 'gateway/updateUTC',
  updateUTCRsp: 'gateway/updateUTC/rsp',
} as const;

/** Devices, rooms, scenes, linkages, automations, locks, smart sockets and touch panels. */
export const CmdMgrEvent = {
  DeviceAdd: 'device/add',
  DeviceAdd3Party: 'device/add_3party',
  DeviceAddRsp: 'device/add/rsp',
  DeviceAddResult: 'device/add/result',
  DeviceCancelAdd: 'device/zigbeeNet',
  DeviceCancelAddRsp: 'device/zigbeeNet/rsp',
  DeviceDel: 'device/del',
  DeviceDelRsp: 'device/del/rsp',

  DeviceCfgName: 'device/cfgname',
  DeviceCfgNameRsp: 'device/cfgname/rsp',
  DeviceCfgIcon: 'device/cfgicon',
  DeviceCfgIconRsp: 'device/cfgicon/rsp',
  DeviceCtrl: 'device/ctrl',
  DeviceCtrlRsp: 'device/ctrl/rsp',
  DeviceCfg: 'device/cfg',
  DeviceCfgRsp: 'device/cfg/rsp',
  DeviceCfgResult: 'device/cfg/result',
  WaveCfg: 'device/wavecfg',
  WaveCfgRsp: 'device/wavecfg/rsp',

  DeviceQuery: 'device/list',
  DeviceQueryRsp: 'device/list/rsp',
  DeviceReport: 'device/report',
  DeviceNewQuery: 'device/query',
  DeviceNewQueryRsp: 'device/query/rsp',
  DeviceNetInfo: 'device/netInfo',
  DeviceNetInfoRsp: 'device/netInfo/rsp',
  DeviceNetInfoReport: 'device/netInfo/notify',

  DeviceDiscovery: 'device/discovery',
  DeviceDiscoveryRsp: 'device/discovery/result',
  DeviceConfirm: 'device/confirm',
  DeviceConfirmRsp: 'device/confirm/result',

  SmartSocketCtrl: 'device/ctrl',
  SmartSocketCtrlRsp: 'device/ctrl/rsp',
  SmartSocketQuery: 'device/query',
  VersionGet: 'request/getVersion',

  RoomAdd: 'room/add',
  RoomAddRsp: 'room/add/rsp',
  RoomDel: 'room/del',
  RoomDelRsp: 'room/del/rsp',
  RoomQuery: 'room/query',
  RoomQueryRsp: 'room/query/rsp',
  RoomReport: 'room/report',
  RoomEdit: 'room/edit',
  RoomEditRsp: 'room/edit/rsp',

  SceneQuery: 'scene/query',
  SceneQueryRsp: 'scene/query/rsp',
  SceneReport: 'scene/report',
  SceneExecute: 'scene/execute',
  SceneExecuteRsp: 'scene/execute/rsp',
  SceneAdd: 'scene/add',
  SceneAddRsp: 'scene/add/rsp',
  SceneEdit: 'scene/edit',
  SceneEditRsp: 'scene/edit/rsp',
  SceneDel: 'scene/del',
  SceneDelRsp: 'scene/del/rsp',
  /** Only the beginning of the topic: "<home id>/auto/execute" follows. */
  SceneExecuteApi: '$aws/rules/RunAutoAction/things/',
  SceneExecuteRspApi: 'auto/execute/rsp',

  LinkageQuery: 'linkage/query',
  LinkageQueryRsp: 'linkage/query/rsp',
  LinkageReport: 'linkage/report',
  LinkageAdd: 'linkage/add',
  LinkageAddRsp: 'linkage/add/rsp',
  LinkageEdit: 'linkage/edit',
  LinkageEditRsp: 'linkage/edit/rsp',
  LinkageDel: 'linkage/del',
  LinkageDelRsp: 'linkage/del/rsp',

  AutomationAdd: 'automation/add',
  AutomationAddRsp: 'automation/add/rsp',
  AutomationDel: 'automation/del',
  AutomationDelRsp: 'automation/del/rsp',
  AutomationQuery: 'automation/query',
  AutomationQueryRsp: 'automation/query/rsp',
  AutomationReport: 'automation/report',
  AutomationEdit: 'automation/edit',
  AutomationEditRsp: 'automation/edit/rsp',
  AutomationCfg: 'automation/cfg',
  AutomationCfgRsp: 'automation/cfg/rsp',

  LockKeyAdd: 'key/app/add',
  LockKeyAddRsp: 'key/app/add/rsp',
  LockKeyDelete: 'key/app/delete',
  LockKeyDeleteRsp: 'key/app/delete/rsp',
  LockRemoteCtrl: 'app/remote/ctrl',
  LockRemoteCtrlRsp: 'app/remote/ctrl/rsp',
  LockWebRTC: 'setting/webrtc/cfg',
  LockWebRTCRsp: 'setting/webrtc/cfg/rsp',
  SettingSysCfg: 'setting/sys/cfg/rsp',

  TouchPanelAdd3Party: 'touchpanel/add_3party',
  TouchPanelAdd3PartyRsp: 'ui/discover/result',
} as const;

/** Many devices installed in one go. */
export const CmdMassiveEvent = {
  DeviceInstall: 'device/massive/install',
  DeviceInstallRsp: 'device/massive/install/rsp',
  DeviceInstallStatus: 'device/massive/status',
  DeviceInstallStatusRsp: 'device/massive/status/rsp',
  DeviceExitInstall: 'device/massive/exitinstall',
  DeviceExitInstallRsp: 'device/massive/exitinstall/rsp',
  DeviceList: 'device/massive/list',
  DeviceListRsp: 'device/massive/list/rsp',
} as const;

/**
 * The topics for security ranges and for clearing an alarm, in pairs: a request, and the same
 * topic with "/rsp" added for the reply, as in 'security/range/add' and 'security/range/add/rsp'.
 * Each holds a "/", so the event bus takes them as protocol topics, with no entry in `AppEvents`
 * and a payload that the subscriber types himself. `as const` is needed for that: widened to plain
 * `string`, a value would fit neither the app's topics nor the "/" pattern, and `subscribe` and
 * `publish` would not compile with it.
 */
export const CmdSecurityEvent = {
  RangeAdd: 'security/range/add',
  RangeAddRsp: 'security/range/add/rsp',
  RangeEdit: 'security/range/edit',
  RangeEditRsp: 'security/range/edit/rsp',
  RangeDel: 'security/range/del',
  RangeDelRsp: 'security/range/del/rsp',
  RangeQuery: 'security/range/query',
  RangeQueryRsp: 'security/range/query/rsp',
  AlarmClear: 'security/alarm/clear',
  AlarmClearRsp: 'security/alarm/clear/rsp',
} as const;

/** Events of the app itself, never sent to a gateway. */
export const CmdCustomEvent = {
  WssConnected: 'WssConnected',
  WsConnected: 'WsConnected',
  MqttConnected: 'MqttConnected',
  /** The gateway has answered through the cloud, so it is online. */
  MqttGwConnected: 'MqttGwConnected',
  NetClose: 'CmdCustomNetClose',
  NetChange: 'CmdCustomNetChange',
  NetConnect: 'CmdCustomNetConnect',
  CmdSend: 'CmdSend',
} as const;

/** Commands of the firmware upgrade over Bluetooth, one byte each. */
export const OTA_CMMD_TYPE = {
  RANDOM_REQ: 0x10,
  RANDOM_ACK: 0x11,
  AUTH_REQ: 0x12,
  AUTH_ACK: 0x13,
  VERSION_REQ: 0x20,
  VERSION_ACK: 0x21,
  OTA_REQ: 0x22,
  OTA_REQ_ACK: 0x23,
  FILE_TRANSPORT: 0x2f,
  FILE_TRANSPORT_ACK: 0x24,
  OTA_FINISH_REQ: 0x25,
  OTA_FINISH_ACK: 0x26,
} as const;

/** Events of the account. */
export const NetEvent = {
  Register: 'USER_REGISTER',
  Login: 'USER_LOGIN',
  Logout: 'USER_LOGOUT',
} as const;
