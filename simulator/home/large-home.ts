/*
 * Fills a home with a repeatable load, then with scenes that work it. furnishLargeHome makes one
 * hub, writes the devices straight into its table and spreads them over rooms; addManyScenes reads
 * those rooms back to find its switches. So the furnishing has to come first, on a home without
 * rooms, because rooms are reached by their place in the list.
 */
import { newDevice } from './device-kinds.ts';
import { newThing } from './new-thing.ts';
import type { SimHome } from './sim-home.ts';

/** What a big house has most of; the mix repeats. */
const MIX = [
  ['Switch_2gang', 'Switch'],
  ['Light_1gang', 'Light'],
  ['Switch_1gang', 'Lamp'],
  ['CurtainMotor', 'Curtain'],
  ['Socket_1gang', 'Socket'],
  ['PIRSensor', 'Motion sensor'],
  ['Switch_3gang', 'Switch'],
  ['AirCondition', 'Air conditioner'],
  ['Dimmer_Switch_1gang', 'Dimmer'],
  ['DoorSensor', 'Window'],
] as const;

const PER_ROOM = 20;

/** A home for measuring, with as many devices as asked for. */
export function furnishLargeHome(home: SimHome, size: number): void {
  const hub = home.nextSerial('GW');
  home.addThing(hub, newThing(hub, 'Gateway'));
  const devices = home.things[hub].devices!;
  for (let index = 0; index < size; index++) {
    const number = Math.floor(index / PER_ROOM);
    // The room is opened before its first device is placed. Index 45 lands in rooms[2], made at
    // index 40 as `4-Room 3`, and becomes `Motion sensor 46`; the floor runs from 2 to 6 and
    // starts over.
    if (index % PER_ROOM === 0) home.addRoom(`${2 + (number % 5)}-Room ${number + 1}`);
    const [type, name] = MIX[index % MIX.length];
    const device = { ...newDevice(home.nextZigbeeId(), type), gatewayId: hub };
    devices[device.id] = device;
    home.placeDevice(home.rooms[number], device.id, `${name} ${index + 1}`, '');
  }
}

/** As many manual scenes as automations, each of which switches five channels. */
export function addManyScenes(home: SimHome, count: number): void {
  const devices = home.rooms.flatMap(({ deviceIds }) => deviceIds.map((id) => home.device(id)!));
  const switches = devices.filter(({ type }) => type?.startsWith('Switch'));
  const step = (place: number) => {
    // The place wraps around, so a few switches serve several steps; with none at all the
    // remainder is NaN and the destructuring throws.
    const { id, type } = switches[place % switches.length];
    return { type: 'device', id, device: { type }, payload: { status: { 1: 1 } } };
  };
  for (let number = 1; number <= count; number++) {
    const action = [1, 2, 3, 4, 5].map((place) => step(number + place));
    home.addScene({ sceneName: `Scene ${number}`, action });
    home.addScene({
      sceneName: `Automation ${number}`,
      sceneType: 'auto',
      logic: 'or',
      trigger: [{ type: 'timer', payload: { time: 'sunset', repeat: [1, 1, 1, 1, 1, 1, 1] } }],
      action,
    });
  }
}
