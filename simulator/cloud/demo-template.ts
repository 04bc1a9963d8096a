/** The flat that installers find in their list, in the form in which the wizard uploads it. */

interface Channel {
  name: string;
  icon: string;
  type?: string;
  isGateway?: boolean;
}

/**
 * `device` picks a room by its place in this list, counted from 0, and not by its id: place 2 is
 * the bedroom, whose id is "3".
 */
const ROOMS = [
  { id: '1', name: 'Living room', floor: '1F', fullName: '2-Living room' },
  { id: '2', name: 'Kitchen', floor: '1F', fullName: '2-Kitchen' },
  { id: '3', name: 'Bedroom', floor: '2F', fullName: '3-Bedroom' },
];

/** What the app calls each kind, at length and for short. */
const NAMES: Record<string, [typeName: string, defaultTypeName: string]> = {
  TouchPanelGateway: ['TouchPanelGateway', 'TouchPanelGateway'],
  SwitchGateway: ['Switch Gateway', 'Switch Gateway'],
  VeltaSwitch_1gang: ['Switch 1 Gang', 'Light'],
  VeltaSwitch_2gang: ['Switch 2 Gang', 'Light'],
  VeltaSceneSwitch_4gang: ['Scene Switch 4 Gang', 'Scene Switch 4 Gang'],
  VeltaCurtain_1gang: ['Curtain Switch 1 Gang', 'Curtain'],
  WaterDetector: ['Water Detector', 'Water Detector'],
};

/**
 * Builds a device in full from its model and the names of its channels. `device('5', 1,
 * 'VeltaSwitch_2gang', ['Worktop', 'Table'])` is named "KitchenLight1", and its `icon` is the JSON
 * text of two channels. A water detector has no channels, so its name is simply the first one
 * given and its `icon` is its type. `more` is spread last and so replaces defaults, as the scene
 * panel does with `scenes` and `payload`.
 */
function device(id: string, room: number, realType: string, names: string[], more = {}) {
  // Only curtains differ here: "VeltaCurtain_1gang" has the type "Curtain_1gang". `NAMES` is keyed
  // by the real type, so it must not be searched with this one.
  const type = realType.replace('VeltaCurtain', 'Curtain');
  const isGateway = type.endsWith('Gateway');
  const hasChannels = /^(VeltaSwitch|Curtain)/.test(type);
  // In a gateway the first name is the gateway itself, and those after it are its own switch
  // channels. "Touch panel" therefore gets the gateway's icon, while "Hall light" and "Porch
  // light" get that of a switch.
  const iconDevice = names.map((name, place): Channel =>
    isGateway && place
      ? { name, icon: 'VeltaSwitch_1gang', type: 'VeltaSwitch_2gang', isGateway }
      : { name, icon: type.startsWith('Curtain') ? 'curtain' : type },
  );
  // A model without an entry in `NAMES` makes this line throw while the module loads, so a new
  // kind has to be added there first.
  const [typeName, defaultTypeName] = NAMES[realType];
  const { id: roomId, name: roomName, floor } = ROOMS[room];
  return {
    id,
    name: isGateway || hasChannels ? `${roomName}${defaultTypeName}1` : names[0],
    type,
    realType,
    iconType: type,
    icon: isGateway || hasChannels ? JSON.stringify(iconDevice) : type,
    iconDevice,
    typeName,
    defaultTypeName,
    payload: type.startsWith('VeltaSwitch') ? { status: 1 } : {},
    alive: 1,
    scenes: [1, 2, 3, 4, 5, 6] as (number | string)[],
    roomId,
    roomName,
    floor,
    edited: true,
    ...more,
  };
}

/**
 * The ids in `devices` are written by hand and have to agree with the `gatewayId` of the devices
 * below: 3 to 6 belong to gateway 1, 7 and 8 to gateway 2.
 */
const gateways = [
  device('1', 0, 'TouchPanelGateway', ['Touch panel', 'Hall light', 'Porch light'], {
    isMaster: 0,
    masterconnect: 0,
    devices: ['3', '4', '5', '6'],
  }),
  device('2', 2, 'SwitchGateway', ['Switch gateway', 'Landing', 'Stairs'], { devices: ['7', '8'] }),
];

/**
 * The gateways are in this list too, as the same objects. That is how they get into the rooms'
 * `devlists`: the living room's is 1, 3, 4.
 */
const devices = [
  ...gateways,
  device('3', 0, 'VeltaSwitch_2gang', ['Ceiling light', 'Reading lamp'], { gatewayId: '1' }),
  device('4', 0, 'VeltaSceneSwitch_4gang', ['Door keys'], {
    gatewayId: '1',
    scenes: ['Back', 'Leave', 3, 4, 5, 6],
    payload: { 1: { mode: 2, sceneId: 1 }, 2: { mode: 2, sceneId: 2 } },
  }),
  device('5', 1, 'VeltaSwitch_2gang', ['Worktop', 'Table'], { gatewayId: '1' }),
  device('6', 1, 'WaterDetector', ['Leak sensor'], { gatewayId: '1' }),
  device('7', 2, 'VeltaSwitch_1gang', ['Bed light'], { gatewayId: '2' }),
  device('8', 2, 'VeltaCurtain_1gang', ['Curtains'], { gatewayId: '2' }),
];

/**
 * Channels count from 1, but their list from 0: `action('5', 2, 1)` takes the second entry,
 * "Table", and its payload is `{ status: { 2: 1 } }`. The name and icon are the channel's, the
 * type and real type the whole device's. An id that is not in `devices` throws while the module
 * loads.
 */
function action(id: string, channel: number, status: number) {
  const { type, realType, iconDevice } = devices.find((each) => each.id === id)!;
  const { name, icon } = iconDevice[channel - 1];
  return {
    id,
    name,
    type: 'device',
    classify: 'device',
    gateway: '',
    payload: { status: { [channel]: status } },
    delay: 0,
    device: { name, type, realType, icon },
  };
}

/**
 * `actionNum` is counted from the list, so it can't drift from it: 2 for "Back", 3 for "Leave".
 */
const scene = (id: string, name: string, icon: string, lists: object[]) => ({
  id,
  name,
  icon,
  lists,
  actionNum: lists.length,
  missed: false,
});

/** Three rooms and two gateways; devices 3 and 5 are of one model, and 4 is a scene panel. */
export const DEMO_TEMPLATE = {
  name: 'Three rooms',
  content: {
    rooms: ROOMS.map((room) => ({
      ...room,
      type: 'living',
      devlists: devices.filter(({ roomId }) => roomId === room.id).map(({ id }) => id),
    })),
    devices,
    gateways,
    scenes: [
      scene('1', 'Back', 'at-home', [action('3', 1, 1), action('5', 2, 1)]),
      scene('2', 'Leave', 'egress', [action('3', 1, 0), action('5', 2, 0), action('7', 1, 0)]),
    ],
    automation: [
      {
        id: '3',
        name: 'Leak',
        icon: '',
        logic: 'and',
        trigger: JSON.stringify([
          {
            type: 'device',
            id: '6',
            payload: { firstAlarm: 1 },
            device: { name: 'Leak sensor', type: 'WaterDetector' },
          },
        ]),
        action: JSON.stringify([
          {
            type: 'device',
            id: '5',
            payload: { status: { 1: 1 } },
            device: action('5', 1, 1).device,
          },
        ]),
        validTime: JSON.stringify({
          wholeDay: 1,
          start: '00:00',
          end: '23:59',
          repeat: [1, 1, 1, 1, 1, 1, 1],
        }),
        actionNum: 1,
        missed: false,
      },
    ],
    constructedRooms: [{ name: '1F' }, { name: '2F' }],
  },
};
