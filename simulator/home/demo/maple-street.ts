/*
 * Describes the demo house as plain data: its rooms, the devices in them, and the words for both
 * in two languages. furnishDemoHome walks the table to make rooms, give out ids and place the
 * devices, and takeHabits searches it by English name to find what its scenes and alarms mean.
 * Entries refer to each other only through `serves` and `by`, so a server and its devices may
 * stand in different rooms and in any order. Otherwise the order of rooms and devices does count,
 * because they are added and placed in it.
 */
import type { DeviceRecord, Payload } from '../records.ts';

/** The same words in English and in Chinese. */
export type Words = readonly [en: string, zh: string];

/** The thing of the house that serves a device. */
export type Server = 'hub' | 'hallPanel' | 'bedroomPanel' | 'wired' | 'smartSocket';

/**
 * Only `type` and `name` are required; the other fields say where an entry departs from what
 * newDevice or newThing makes of its type. The type also decides which link is read: `serves`
 * counts for things with a serial of their own, `by` for the rest. 'Desk lamp', with `by:
 * 'smartSocket'`, gets its id from `nextMac` and is stored under the night light socket; without
 * `by` it would get a Zigbee id and be stored under the hub.
 */
export interface Furniture {
  /**
   * The exact spelling matters, capitals included, since the type is a key in several tables: it
   * picks the serial prefix of a thing and the behaviour in operateDevice. 'CurtainMotor' and
   * 'curtainMotor_electrify' are separate entries there, though both lead to curtainMotor. A type
   * without a behaviour just takes over what is asked of it. Two patterns count as well: a type
   * that begins with 'Lock' makes a thing, and one that ends in 'Switch_1gang', 'Socket_1gang' or
   * 'Curtain_1gang' has its icon put in a list.
   */
  type: string;
  /**
   * The English word doubles as the key by which the habits find a device, so changing it means
   * changing it there too, for instance in the acts of the scenes. That search takes the first
   * match, and the home is then asked for the word in the chosen language, so a device that the
   * habits use needs a name of its own in both. Names of channels aren't searched in the table:
   * 'Hall panel' can name both the panel and its first channel.
   */
  name: Words;
  /** Module, where it isn't the usual one of the type. */
  modelId?: string;
  /**
   * Used for placing only when there are no `channels`, which bring their own icons. Scenes and
   * linkages use it too, for a device that lists no such channel, and fall back on the type:
   * 'Curtains' is remembered with 'curtain', but 'Television socket', which has no icon, with
   * 'Socket_1gang'. Where both this and `channels` are missing, a device is placed with an empty
   * icon, except for an infrared hub, whose remotes go there.
   */
  icon?: string;
  /** Name and icon of each channel, or of each part of a thermostat. */
  channels?: readonly (readonly [Words, string])[];
  /** What differs from a new device; a `name` in it may be in both languages. */
  state?: Payload;
  /**
   * Goes onto the device itself, whereas `state` goes into its payload. Which of them holds a
   * reading depends on the type: 'Night light socket' has its `powerCurrent` here, 'Television
   * socket' in `state`. These fields are laid on after `modelId` and before `state`. A `payload`
   * among them replaces the default one whole, so 'Front door' starts with just `{ batteryLevel: 1
   * }`. A `name` in here isn't translated, as only `state` goes through the translation.
   */
  record?: Partial<DeviceRecord>;
  /** The hub when nothing is said; locks, sockets and gateways are on their own. */
  by?: Server;
  /** By this name it serves others. */
  serves?: Server;
  /** What an infrared hub controls. */
  remotes?: readonly {
    /**
     * The first five are looked up in the appliance catalogue, which gives the remote its `rid`,
     * type and brand. As that `rid` depends on the type alone, two remotes of one such type on the
     * same hub would share it. 'customize' has no catalogue entry: its `rid` ends in its place in
     * the list, 6 for 'Projector', so moving it changes the `rid`. Its keys become commands
     * numbered from 1, here 1 for 'Power' and 2 for 'Lens'. The type serves as the remote's icon
     * as well.
     */
    type: 'tv' | 'setbox' | 'internet_box' | 'a_c' | 'fan' | 'customize';
    name: Words;
    /** Keys that it was taught. */
    keys?: readonly Words[];
  }[];
}

/**
 * Becomes one room whose name starts with the floor and a dash: the living room on floor 2 is
 * added as '2-Living room', or '2-客厅' in Chinese, and the garden as '7-Garden'. The habits refer
 * to rooms by their position, so a room can be renamed without touching them, but moving one may
 * change which room they mean.
 */
export interface FurnishedRoom {
  name: Words;
  /** 0 to 7: B2, B1, 1F to 5F, other. */
  floor: number;
  /**
   * Devices are placed in this order, and the first room's order is also kept in the settings. Ids
   * are asked for in table order too, first for the things of the whole house and then for the
   * other devices, so an entry put in the middle may change which ids later ones get. Each entry
   * has to be an object of its own, since the ids are kept in a map by object: one listed twice
   * would be placed twice under its last id.
   */
  devices: readonly Furniture[];
}

/**
 * Two positions have a meaning for the habits: index 0, the living room, becomes the default room,
 * and index 2, the dining room, takes the device of the 'Evening lights' group. A new room
 * therefore belongs after these. A value used in `by` needs a thing here that `serves` it; with
 * two of them, the later would win. Rooms don't follow the servers: 'Guest curtains' hangs in the
 * guest room but is stored under the socket in the children's room.
 */
export const MAPLE_STREET: readonly FurnishedRoom[] = [
  {
    name: ['Living room', '客厅'],
    floor: 2,
    devices: [
      {
        type: 'Light_1gang',
        name: ['Ceiling light', '吸顶灯'],
        icon: 'chandelier',
        state: {
          status: { 1: 1 },
          lightLevel: { 1: 70 },
          lightTemp: { 1: 35 },
          lightScene: {
            1: {
              0: { name: ['Sleep', '睡眠'], modeId: 0, level: 10, temp: 10 },
              1: { name: ['Film', '观影'], modeId: 1, level: 25, temp: 20 },
            },
          },
        },
      },
      { type: 'Switch_1gang', name: ['Reading lamp', '阅读灯'], icon: 'reading-lamp' },
      {
        type: 'AirCondition',
        modelId: '_TZE284_ksubawat_01',
        name: ['Air conditioner', '空调'],
        state: { status: 1, targetTemperature: '24.00', fanMode: 2 },
      },
      {
        type: 'CurtainMotor',
        modelId: 'ZEL024',
        name: ['Curtains', '窗帘'],
        icon: 'curtain',
        state: {
          status: { 1: 0 },
          Mode: {
            1: {
              Level: '100',
              RunMode: '0',
              ManualSet: '1',
              WeakSwitchMode: '1',
              StrongSwitchMode: '1',
            },
          },
        },
      },
      {
        type: 'Lock_K241',
        name: ['Front door', '入户门'],
        record: { model: 'K241', battery: 12, payload: { batteryLevel: 1 } },
      },
      {
        type: 'Socket_1gang',
        modelId: '_TZ321A_fynappgg',
        name: ['Television socket', '电视插座'],
        state: { status: { 1: 1 }, powerCurrent: 86 },
      },
      { type: 'PIRSensor', name: ['Motion sensor', '人体传感器'] },
      { type: 'Switch_1gang', name: ['Hall switch', '玄关开关'], record: { alive: 0 } },
    ],
  },
  {
    name: ['Kitchen', '厨房'],
    floor: 2,
    devices: [
      {
        type: 'Switch_2gang',
        modelId: '_TZ321A_769npyyz',
        name: ['Kitchen switch', '厨房开关'],
        channels: [
          [['Kitchen light', '厨房灯'], 'ceiling-lamp'],
          [['Worktop light', '台面灯'], 'strip-lights'],
        ],
        state: { status: { 1: 1, 2: 0 } },
      },
      {
        type: 'Socket_1gang',
        name: ['Coffee machine', '咖啡机'],
        icon: 'Socket_2gang',
        state: { status: { 1: 1 }, powerCurrent: 4 },
      },
      { type: 'AirQualitySensor', name: ['Kitchen air', '厨房空气'] },
      { type: 'SmokeDetector', name: ['Smoke detector', '烟雾报警器'] },
      { type: 'CombustibleGasDetector', name: ['Gas detector', '燃气报警器'] },
      { type: 'WaterDetector', name: ['Sink leak detector', '水槽水浸传感器'] },
    ],
  },
  {
    name: ['Dining room', '餐厅'],
    floor: 2,
    devices: [
      {
        type: 'Dimmer_Switch_1gang',
        name: ['Table light', '餐桌灯'],
        icon: 'european-chandelier',
        state: { status: { 1: 1 }, lightLevel: { 1: 45 } },
      },
      {
        type: 'SceneSwitch_4gang',
        modelId: '_TZ321A_ospq5sia',
        name: ['Dining room keys', '餐厅情景面板'],
      },
      {
        type: 'Curtain_1gang',
        modelId: '_TZ321A_uv3euwe1',
        name: ['Blinds', '百叶帘'],
        icon: 'curtain',
        state: { status: { 1: 0 } },
      },
    ],
  },
  {
    name: ['Hallway', '走廊'],
    floor: 2,
    devices: [
      {
        type: 'TouchPanelGateway',
        name: ['Hall panel', '走廊触摸屏'],
        channels: [
          [['Hall panel', '走廊触摸屏'], 'TouchPanelGateway'],
          [['Hall light', '走廊灯'], 'wall-lamp'],
          [['Stair light', '楼梯灯'], 'spotlights'],
        ],
        record: { isMaster: 1 },
        serves: 'hallPanel',
      },
      { type: 'DoorSensor', name: ['Door contact', '门磁'] },
      {
        type: 'SceneSwitch_2gang',
        modelId: '_TZ321A_evnbadad',
        name: ['Door keys', '门口情景面板'],
        by: 'hallPanel',
      },
      { type: 'AuxiliarySwitch_1gang', name: ['Stair switch', '楼梯双控开关'] },
      { type: 'AudibleAndVisualAlarm', name: ['Siren', '声光报警器'] },
    ],
  },
  {
    name: ['Bedroom', '卧室'],
    floor: 3,
    devices: [
      {
        type: 'Switch_1gang',
        modelId: '_TZ321A_ilwia3d9',
        name: ['Bedside lamp', '床头灯'],
        icon: 'bedside-lamp',
      },
      {
        type: 'ThermostatMulti',
        name: ['Bedroom climate', '卧室温控'],
        channels: [
          [['Bedroom air', '卧室空调'], 'VeltaAirCondition'],
          [['Bedroom fresh air', '卧室新风'], 'VeltaFreshAir'],
        ],
        state: { FreshAir: { status: 1, systemMode: 0, fanMode: 2, bypassStatus: 0 } },
      },
      {
        type: 'Curtain_2gang',
        modelId: '_TZ321A_gj8ogglh',
        name: ['Bedroom curtains', '卧室窗帘'],
        channels: [
          [['Night curtains', '遮光帘'], 'curtain'],
          [['Sheer curtains', '纱帘'], 'curtain'],
        ],
      },
      {
        type: 'TouchPanelGateway',
        name: ['Bedroom panel', '卧室触摸屏'],
        channels: [
          [['Bedroom panel', '卧室触摸屏'], 'TouchPanelGateway'],
          [['Wardrobe light', '衣柜灯'], 'strip-lights'],
          [['Window light', '窗边灯'], 'spotlight'],
        ],
        serves: 'bedroomPanel',
      },
      {
        type: 'HumanPresenceSensor',
        name: ['Bedroom presence', '卧室存在传感器'],
        by: 'bedroomPanel',
      },
      { type: 'SosSensor', name: ['Emergency button', '紧急按钮'] },
    ],
  },
  {
    name: ['Children', '儿童房'],
    floor: 3,
    devices: [
      {
        type: 'BlemeshGateway',
        name: ['Night light socket', '夜灯插座'],
        state: { status: 1 },
        record: { powerCurrent: 6 },
        serves: 'smartSocket',
      },
      {
        type: 'BlemeshSwitch_2gang',
        name: ['Play lights', '游戏区灯'],
        channels: [
          [['Play light', '游戏灯'], 'ceiling-lamp'],
          [['Star light', '星空灯'], 'series-lamp'],
        ],
        state: { status: { 1: 0, 2: 1 } },
        by: 'smartSocket',
      },
      {
        type: 'BlemeshSwitch_1gang',
        name: ['Desk lamp', '书桌灯'],
        icon: 'desk-lamp',
        by: 'smartSocket',
      },
      {
        type: 'BlemeshFreeLocationSwitch_2gang',
        name: ['Bed switch', '床边随意贴'],
        by: 'smartSocket',
      },
      {
        type: 'curtainMotor_electrify',
        name: ['Roller blind', '卷帘'],
        icon: 'curtain',
        by: 'smartSocket',
      },
    ],
  },
  {
    name: ['Bathroom', '浴室'],
    floor: 3,
    devices: [
      {
        type: 'Switch_3gang',
        modelId: '_TZ321A_lf4e9dfm',
        name: ['Bathroom switch', '浴室开关'],
        channels: [
          [['Bathroom light', '浴室灯'], 'ceiling-lamp'],
          [['Mirror light', '镜前灯'], 'mirror-light'],
          [['Ventilator', '排风扇'], 'ventilatorr'],
        ],
      },
      {
        type: 'FloorHeating',
        modelId: '_TZE284_ksubawat_00',
        name: ['Floor heating', '地暖'],
        state: { status: 1, targetTemperature: '23.50' },
      },
      { type: 'FallDetector', name: ['Fall detector', '跌倒检测仪'] },
    ],
  },
  {
    name: ['Study', '书房'],
    floor: 3,
    devices: [
      {
        type: 'ThermostatDual',
        name: ['Study climate', '书房温控'],
        channels: [
          [['Study cooling', '书房空调'], 'VeltaAirCondition'],
          [['Study heating', '书房地暖'], 'VeltaFloorHeating'],
        ],
      },
      {
        type: 'Dimmer_Switch_2gang',
        name: ['Study lights', '书房灯'],
        channels: [
          [['Desk light', '桌面灯'], 'desk-lamp'],
          [['Shelf light', '书架灯'], 'strip-lights'],
        ],
      },
      {
        type: 'SceneSwitch_6gang',
        modelId: 'ZEL015',
        name: ['Scene remote', '情景遥控器'],
        icon: 'SceneController',
      },
      {
        type: 'Socket_1gang',
        modelId: '_TZ321A_itzfcbxx',
        name: ['Computer socket', '电脑插座'],
        state: { status: { 1: 1 }, powerCurrent: 148 },
      },
    ],
  },
  {
    name: ['Home cinema', '影音室'],
    floor: 4,
    devices: [
      {
        type: 'IRControl',
        name: ['Media remote', '红外遥控器'],
        state: { RegistrationCode: 'MAPLE0001', Key: 'activated' },
        remotes: [
          { type: 'tv', name: ['Television', '电视'] },
          { type: 'setbox', name: ['Set-top box', '机顶盒'] },
          { type: 'internet_box', name: ['Streaming box', '网络盒子'] },
          { type: 'a_c', name: ['Cinema cooling', '影音室空调'] },
          { type: 'fan', name: ['Fan', '风扇'] },
          {
            type: 'customize',
            name: ['Projector', '投影仪'],
            keys: [
              ['Power', '电源'],
              ['Lens', '镜头'],
            ],
          },
        ],
      },
      {
        type: 'TrackSocket',
        name: ['Track socket', '轨道插座'],
        record: { powerCurrent: 320, gearCurrent: 'middle' },
      },
      { type: 'SceneSwitch_4gang', name: ['Cinema keys', '影音室情景面板'] },
      {
        type: 'Switch_3gang',
        name: ['Cinema switch', '影音室开关'],
        channels: [
          [['Wall lights', '壁灯'], 'wall-lamp'],
          [['Floor lights', '地脚灯'], 'strip-lights'],
          [['Starry ceiling', '星空顶'], 'series-lamp'],
        ],
      },
    ],
  },
  {
    name: ['Guest room', '客房'],
    floor: 4,
    devices: [
      { type: 'AirCondition', name: ['Guest cooling', '客房空调'] },
      { type: 'FreshAir', name: ['Guest fresh air', '客房新风'] },
      { type: 'FloorHeating', name: ['Guest heating', '客房地暖'] },
      {
        type: 'nonSwitch_2gang',
        name: ['Guest switch', '客房开关'],
        channels: [
          [['Guest light', '客房灯'], 'ceiling-lamp'],
          [['Guest bed lamp', '客房床头灯'], 'bedside-lamp'],
        ],
        by: 'smartSocket',
      },
      { type: 'auxSwitch_1gang', name: ['Guest bed switch', '客房随意贴'], by: 'smartSocket' },
      {
        type: 'curtainMotor_battery',
        name: ['Guest curtains', '客房窗帘'],
        icon: 'curtain',
        by: 'smartSocket',
      },
      {
        type: 'Lock_M137',
        name: ['Guest room door', '客房门'],
        record: { model: 'khg7wgq6cfxpn3rx' },
      },
      { type: 'SceneSwitch', name: ['Guest key', '客房情景按键'] },
    ],
  },
  {
    name: ['Utility room', '设备间'],
    floor: 7,
    devices: [
      { type: 'Gateway', name: ['Home hub', '家庭网关'], serves: 'hub' },
      { type: 'SubGateway_COO', name: ['Upstairs hub', '楼上子网关'] },
      {
        type: 'HalvoGateway_KQ4',
        name: ['Wired gateway', '有线网关'],
        state: {
          rs485_configs: [
            {
              port: 1,
              lib: 'libcurtain_lib',
              devices: [
                {
                  rs485_addr: '1',
                  type: 'curtain',
                  name: ['Awning', '遮阳篷'],
                  icon: 'curtain',
                  room_id: 'unassigned',
                },
              ],
            },
            {
              port: 2,
              lib: 'libthermostat_lib',
              devices: [
                {
                  rs485_addr: '5',
                  type: 'thermostat',
                  name: ['Cellar', '地下室'],
                  icon: 'ThermostatDual',
                  room_id: 'unassigned',
                },
              ],
            },
          ],
        },
        serves: 'wired',
      },
      { type: 'oxa_mulfun_panel', name: ['Smart panel', '多功能面板'], by: 'wired' },
      {
        type: 'PLC_CurtainMotor',
        name: ['Skylight blind', '天窗帘'],
        icon: 'curtain',
        by: 'wired',
      },
      { type: 'light', name: ['Boiler light', '锅炉房灯'], by: 'wired' },
      { type: 'MODBUS', modelId: 'ZEL2PTotal', name: ['Main breaker', '总断路器'] },
      { type: 'MODBUS', modelId: 'ZEL2P', name: ['Heat pump breaker', '热泵断路器'] },
      { type: 'MODBUS', modelId: 'ZEL1P', name: ['Lighting breaker', '照明断路器'] },
      { type: 'SmartRCBO', name: ['Kitchen breaker', '厨房漏电断路器'] },
      {
        type: 'Socket_3gang',
        name: ['Washing machine', '洗衣机'],
        channels: [
          [['Washing machine', '洗衣机'], 'Socket_2gang'],
          [['Laundry USB', '洗衣房USB'], 'Socket_USB'],
        ],
      },
    ],
  },
  {
    name: ['Garage', '车库'],
    floor: 7,
    devices: [
      {
        type: 'SwitchGateway',
        name: ['Garage gateway', '车库开关网关'],
        channels: [
          [['Garage gateway', '车库开关网关'], 'SwitchGateway'],
          [['Garage light', '车库灯'], 'ceiling-lamp'],
          [['Workbench light', '工作台灯'], 'spotlight'],
        ],
      },
      { type: 'Curtain_1gang', name: ['Garage gate', '车库门'], icon: 'curtain' },
      {
        type: 'CurtainMotorAuxSwitch_1gang',
        name: ['Gate switch', '车库门开关'],
      },
      { type: 'Lock_K591', name: ['Garage door', '车库侧门'], record: { model: 'K591' } },
      { type: 'ThirdPartyDevice', name: ['Car charger', '充电桩'] },
      {
        type: 'AuxiliarySwitch_2gang',
        name: ['Garage switch', '车库双控开关'],
      },
    ],
  },
  {
    name: ['Garden', '花园'],
    floor: 7,
    devices: [
      { type: 'Lock_K481', name: ['Garden gate', '花园门'], record: { model: 'K481' } },
      { type: 'InfraredCurtainDetector', name: ['Terrace detector', '露台探测器'] },
      {
        type: 'Switch_2gang',
        name: ['Garden switch', '花园开关'],
        channels: [
          [['Path lights', '小路灯'], 'spotlights'],
          [['Fountain', '喷泉'], 'Switch_1gang'],
        ],
      },
    ],
  },
  {
    name: ['Garden house', '花园小屋'],
    floor: 7,
    devices: [
      { type: 'Lock', name: ['Veranda door', '小屋门'], record: { model: 'M133' } },
      { type: 'Lock_K251H_K251P', name: ['Bike shed', '单车棚'], record: { model: 'K251' } },
      {
        type: 'Lock_K241N_K251H_K265H',
        name: ['Wine cellar', '酒窖'],
        record: { model: '0zsnwnu2lkttar8x' },
      },
      {
        type: 'Lock_K241NP_K251P_K265P',
        name: ['Sauna door', '桑拿房门'],
        record: { model: 'churwskafvevmgxi' },
      },
      {
        type: 'nonSwitch_1gang',
        name: ['Veranda light', '廊灯'],
        icon: 'ceiling-lamp',
        by: 'smartSocket',
      },
      {
        type: 'nonSwitch_3gang',
        name: ['Pool switch', '泳池开关'],
        channels: [
          [['Pool light', '泳池灯'], 'spotlight'],
          [['Deck lights', '平台灯'], 'strip-lights'],
          [['Pool pump', '泳池水泵'], 'Switch_1gang'],
        ],
        by: 'smartSocket',
      },
      { type: 'auxSwitch_2gang', name: ['Poolside switch', '池边随意贴'], by: 'smartSocket' },
      {
        type: 'BlemeshSwitch_3gang',
        name: ['Sauna switch', '桑拿房开关'],
        channels: [
          [['Sauna light', '桑拿房灯'], 'wall-lamp'],
          [['Shower light', '淋浴灯'], 'ceiling-lamp'],
          [['Sauna fan', '桑拿房排风'], 'ventilatorr'],
        ],
        by: 'smartSocket',
      },
      {
        type: 'BlemeshFreeLocationSwitch_1gang',
        name: ['Veranda switch', '门边随意贴'],
        by: 'smartSocket',
      },
      { type: 'SceneSwitch_2gang', name: ['Veranda keys', '门廊情景面板'] },
      { type: 'SceneSwitch_6gang', name: ['Party keys', '聚会情景面板'] },
      {
        type: 'SceneSwitch_6gang',
        modelId: '_TZ321A_ganqadvi',
        name: ['Lounge keys', '休息区情景面板'],
      },
      {
        type: 'FreshAir',
        modelId: '_TZE284_ksubawat_03',
        name: ['Lounge fresh air', '休息区新风'],
      },
      {
        type: 'Curtain_2gang',
        name: ['Shutters', '卷闸门'],
        channels: [
          [['East shutter', '东侧卷帘'], 'curtain'],
          [['West shutter', '西侧卷帘'], 'curtain'],
        ],
      },
      { type: 'CurtainMotorAuxSwitch_2gang', name: ['Shutter switch', '卷闸门开关'] },
      { type: 'AuxiliarySwitch_3gang', name: ['Light keys', '灯光双控开关'] },
    ],
  },
];
