/*
 * Answers the commands that an app sends to a gateway, as a table from topic to handler. A handler
 * changes the shared home and answers, and where a real gateway would take its time, it sets a
 * timer that sends a second answer or adds a device later. Devices join through home.nearby and
 * home.joinResults; a mass installation keeps its progress in home.installing. Rooms, scenes,
 * automations and linkages share one pattern: change the list first, then call changed, which
 * answers and tells the new list.
 */
import { randomInt } from 'node:crypto';
import type { Call, Commands } from './commands.ts';
import { newDevice } from './device-kinds.ts';
import { configureDevice } from './device-settings.ts';
import { netInfoReports } from './radio-mesh.ts';
import type { AutomationRecord, LinkageRecord, Payload } from './records.ts';
import { listIn } from './scenes.ts';
import type { SimHome } from './sim-home.ts';

/**
 * In milliseconds. The describing delay starts when the result is sent, so a device added by id
 * appears 2000 + 1200 = 3200 ms after the command.
 */
const JOINS_AFTER = 2000;
/** The gateway has asked the device what it is. */
const DESCRIBED_AFTER = 1200;
/**
 * Also assumed for a device that has no entry in home.joinResults.
 */
const JOINED = 1;
const REFUSED = { error: 1 };

const gateway: Commands = {
  'gateway/bind': ({ serial, answer }) =>
    answer({ data: { randomNo: String(randomInt(100_000, 1_000_000)), serialNo: serial } }),
  'gateway/cfg/Wi-Fi': ({ answer }) => answer(),
  'gateway/cfg/sys': ({ answer }) => answer(),
  'gateway/connState': ({ answer }) => answer({ data: { connected: 1 } }),
  'gateway/info': ({ serial, answer }) => answer({ data: { sn: serial, ver: '1.7.2' } }),
  'gateway/updateUTC': ({ answer }) => answer(),
  /** It keeps its devices, and forgets what they did by themselves. */
  'gateway/reset': ({ home, serial, answer }) => {
    if (home.faults.refusesReset) return answer({ data: REFUSED });
    // Both maps are replaced by new empty ones, and the other members of the gateway's entry stay.
    if (home.things[serial]) Object.assign(home.things[serial], { automation: {}, linkage: {} });
    answer();
  },
  'gateway/reboot': ({ answer }) => answer(),
  'gateway/replace': ({ answer }) => answer(),
  'gateway/connect/query': ({ home, serial, answer }) =>
    answer({ payload: { wired: home.onCable.has(serial) } }),
};

/** The result comes first, and the device's state a while after it. */
function join({ home, serial, data, answer }: Call, id: string): void {
  // There are three outcomes: "never" stays silent, JOINED goes on to add the device, and another
  // result is reported but adds nothing. In that last case the device stays in home.nearby and can
  // be tried again.
  const result = home.joinResults.get(id) ?? JOINED;
  if (result === 'never') return;
  answer({ data: { result, id } }, 'device/add/result');
  if (result !== JOINED) return;
  // What is really near decides the type; the command's own type counts only for an id that isn't
  // listed there.
  const type = home.nearby.get(id) ?? (typeof data.type === 'string' ? data.type : 'Switch_2gang');
  home.nearby.delete(id);
  home.timers.later(DESCRIBED_AFTER, () => {
    // Looked up when the timer fires. A device that the home already has keeps its state and name;
    // the name and model of the command go to a new one alone.
    const device = home.device(id) ?? {
      ...newDevice(id, type),
      ...(typeof data.name === 'string' && { name: data.name }),
      ...(typeof data.model === 'string' && { modelId: data.model }),
    };
    home.addDevice(serial, { ...device, id, alive: 1 });
  });
}

const joining: Commands = {
  'device/add': (call) => {
    const { home, data } = call;
    const id = typeof data.id === 'string' ? data.id : home.nextZigbeeId();
    // This only confirms the command. The outcome follows under 'device/add/result'.
    call.answer();
    // Who misses this command needs another, however soon he is ready.
    if (home.joinResults.get(id) === 'never') return;
    // The name 'joining' is what 'device/zigbeeNet' cancels, so each wait for a join has to use
    // it.
    home.timers.laterFor('joining', JOINS_AFTER, () => join(call, id));
  },
  /** Whatever waits near the gateway joins, one device or, for an installer, all. */
  'device/add_3party': (call) => {
    const { home, serial, data } = call;
    const gateway = String(data.subgatewayid || serial);
    if (data.enginstall) return home.site.openWindow(gateway, Number(data.eitimeout));
    // Mounted devices are asked for only when nothing waits in home.nearby, so the waiting ones go
    // first.
    const mounted = !home.nearby.size && home.site.pressed(gateway, data.name);
    if (mounted) {
      return home.timers.laterFor('joining', JOINS_AFTER, () => {
        call.answer({ data: { result: JOINED, id: mounted.id } }, 'device/add/result');
        home.timers.later(DESCRIBED_AFTER, () => home.site.join(mounted));
      });
    }
    // With nothing near and nothing mounted, a two-gang switch is made up, so that the search has
    // something to find.
    if (!home.nearby.size) home.nearby.set(home.nextZigbeeId(), 'Switch_2gang');
    home.timers.laterFor('joining', JOINS_AFTER, () => {
      // Read when the timer fires, because the list may have changed since the command. A Map
      // keeps its order of insertion, so the device that has waited longest joins; an emptied list
      // lets the command end quietly.
      const [first] = home.nearby.keys();
      if (first) join(call, first);
    });
  },
  'device/zigbeeNet': ({ home, answer }) => {
    home.site.closeWindows();
    // This stops joins that still wait for their result. One that has already reported it runs on
    // a timer without this name, and its device is still added.
    home.timers.cancel('joining');
    answer();
  },
  'touchpanel/add_3party': ({ home, answer }) =>
    home.timers.laterFor('search', JOINS_AFTER, () => answer({ status: 0 }, 'ui/discover/result')),
};

/** A command for one device of the gateway, refused when it isn't there. */
function forDevice(
  act: (home: SimHome, id: string, data: Payload, answer: Call['answer']) => void,
): (call: Call) => void {
  // The answer goes out before act runs, so reports that the change causes come after it. Handlers
  // wrapped in this may rely on the device being there. A command without an id looks for
  // "undefined" and is refused.
  return ({ home, data, answer }) => {
    const id = String(data.id);
    if (!home.device(id)) return answer({ ...REFUSED, id });
    answer({ id });
    act(home, id, data, answer);
  };
}

/** Like the rooms, names and icons are kept once, for cloud and gateway. */
function namedDevices(home: SimHome, serial: string): Payload {
  // The first room that lists the device supplies its name and icon. Each record is copied before
  // they are laid over it, and a device in no room keeps its own.
  const devices = Object.entries(home.shadow()[serial].devices ?? {}).map(([id, device]) => {
    const room = home.rooms.find(({ deviceIds }) => deviceIds.includes(id));
    const [name, icon] = [room?.deviceNames[id], room?.icons[id]];
    return [id, { ...device, ...(name && { name }), ...(icon && { icon }) }];
  });
  return Object.fromEntries(devices);
}

const devices: Commands = {
  'device/ctrl': forDevice((home, id, { payload }) => home.operate(id, payload as Payload)),
  'device/cfg': forDevice((home, id, data, answer) => {
    const [device, asked] = [home.device(id)!, data.payload as Payload];
    if (device.type !== 'IRControl') return configureDevice(home, device, asked);
    // Infrared remotes answer a second time, with a payload under another topic, beside the plain
    // answer that forDevice has sent.
    home.infrared(id).configure(asked, (payload) => answer({ id, payload }, 'device/cfg/result'));
  }),
  'device/cfgname': forDevice((home, id, { name }) => {
    home.renameDevice(id, String(name));
    home.change(id, { name });
  }),
  'device/cfgicon': forDevice((home, id, { icon }) => {
    home.renameDevice(id, undefined, String(icon));
    home.change(id, { icon });
  }),
  'device/del': forDevice((home, id) => home.removeDevice(id)),
  'device/query': ({ home, serial, data, answer }) => {
    const id = String(data.id ?? '');
    const found = id ? { [id]: home.device(id) } : namedDevices(home, serial);
    // Cloned, so the answer keeps the state of this moment even if the home changes afterwards.
    answer({ data: { device: structuredClone(found) ?? {} } });
    if (id) home.reportState(id);
    else reportInstalled(home, serial);
  },
  'device/list': ({ home, serial, answer }) => {
    answer();
    home.tell({ serial, topic: 'device/report', list: home.shadow()[serial].devices ?? {} });
  },
  'device/netInfo': ({ home, serial, data: { clientToken }, answer }) => {
    answer();
    // One notice goes out for each report, and each carries the clientToken of the question so
    // that the asker can match them.
    for (const report of netInfoReports(home, serial)) {
      answer({ data: { clientToken, ...report } }, 'device/netInfo/notify');
    }
  },
};

/**
 * In seconds, as restTime is; the end itself is kept in milliseconds.
 */
const INSTALL_TIME = 600;

/** While it installs, a gateway that is asked for its devices reports those that have joined again. */
function reportInstalled(home: SimHome, serial: string): void {
  if (home.installing.until < Date.now()) return;
  for (const id of Object.keys(home.installing.joined)) {
    // A device that was removed after it joined is passed over.
    const device = home.device(id);
    if (device) home.addDevice(serial, { ...device, id });
  }
}

const installation: Commands = {
  /** Those of the list that are near join one after the other, under the names that it gives them. */
  'device/massive/install': ({ home, serial, data, answer }) => {
    answer();
    // The timers below hold on to this run. A later installation puts another object in
    // home.installing, and timers left from this one still write to their own.
    const run = { until: Date.now() + INSTALL_TIME * 1000, joined: {} as Record<string, 1> };
    home.installing = run;
    const lists = (data.lists ?? []) as { id: string; name: string }[];
    // The first device is due after 2000 ms and the third after 6000 ms.
    lists.forEach(({ id, name }, index) =>
      home.timers.laterFor(`install ${id}`, JOINS_AFTER * (index + 1), () => {
        const type = home.nearby.get(id) ?? home.device(id)?.type;
        const isLetIn = (home.joinResults.get(id) ?? JOINED) === JOINED;
        // Checked when the device's turn comes, so an installation that has ended or run out lets
        // no more in. An id that is neither near nor known has no type and is skipped.
        if (!type || !isLetIn || run.until < Date.now()) return;
        home.nearby.delete(id);
        // Unlike a single join, this gives even a known device a new record.
        home.addDevice(serial, { ...newDevice(id, type), name });
        run.joined[id] = 1;
      }),
    );
  },
  'device/massive/status': ({ home, answer }) => {
    // Never below 0. With 89,600 ms left it says 90; with 300 ms left it rounds to 0, and the
    // status is then 0 too.
    const restTime = Math.max(0, Math.round((home.installing.until - Date.now()) / 1000));
    answer({ data: { restTime, status: restTime ? 1 : 0 } });
  },
  'device/massive/exitinstall': ({ home, answer }) => {
    // The running timers look at this same object, so an end in the past stops the joins that are
    // still due. The list of those that have joined stays readable.
    home.installing.until = 0;
    answer();
  },
  'device/massive/list': ({ home, answer }) => answer({ data: home.installing.joined }),
};

type Kind = 'room' | 'scene' | 'automation' | 'linkage';

/** The gateway's own list of a kind, by id. */
function listOf(home: SimHome, serial: string, kind: Kind): Payload {
  // Rooms and scenes belong to the home and are reshaped here on each call. Automations and
  // linkages are the gateway's own, and their live map is returned, not a copy.
  if (kind === 'room') {
    return Object.fromEntries(
      home.rooms.map((room) => [room.roomId, { name: room.roomName, devlists: room.deviceIds }]),
    );
  }
  if (kind === 'scene') {
    return Object.fromEntries(
      home.scenes
        .filter(({ reportId }) => reportId)
        .map((scene) => [
          scene.reportId,
          { name: scene.sceneName, icon: scene.icon, lists: JSON.parse(scene.action) },
        ]),
    );
  }
  return home.things[serial][kind] ?? {};
}

/** After a change: the answer, then the entry and the new list. */
function changed({ home, serial, answer }: Call, kind: Kind, id: string | number): void {
  // Read after the caller's change, so callers must finish theirs first. An id that is gone is
  // told as null, which is how a deletion is announced.
  const all = listOf(home, serial, kind);
  answer();
  home.tellEntry(serial, kind, { [id]: all[id] ?? null }, all);
}

/**
 * One above the highest id, with the security entry left out: 1, 4 and 999 give 5, and an empty
 * list gives 1. Gaps aren't filled.
 */
function nextId(list: Payload): number {
  return (
    Math.max(
      0,
      ...Object.keys(list)
        .map(Number)
        .filter((id) => id !== SECURITY),
    ) + 1
  );
}

function queryOf(kind: Kind): (call: Call) => void {
  return ({ home, serial, data, answer }) => {
    const all = listOf(home, serial, kind);
    // Without an id the whole list is returned, otherwise a map with that one entry. Rooms alone
    // are wrapped in a member of their own.
    const found = data.id === undefined ? all : { [String(data.id)]: all[String(data.id)] };
    answer({ data: kind === 'room' ? { room: found } : found });
  };
}

const rooms: Commands = {
  'room/add': (call) => {
    const room = call.home.addRoom(String(call.data.name));
    call.home.fillRoom(room, (call.data.lists ?? []) as string[]);
    changed(call, 'room', room.roomId);
  },
  'room/edit': (call) => {
    const { home, data } = call;
    // Compared as numbers without conversion of the command's id, so that id has to arrive as a
    // number.
    const room = home.rooms.find(({ roomId }) => Number(roomId) === data.id);
    if (!room) return call.answer(REFUSED);
    room.roomName = String(data.name);
    home.fillRoom(room, (data.devlists ?? []) as string[]);
    changed(call, 'room', room.roomId);
  },
  'room/del': (call) => {
    // Deleting a room that isn't there changes nothing, yet is answered and told like a deletion.
    call.home.rooms = call.home.rooms.filter(({ roomId }) => Number(roomId) !== call.data.id);
    changed(call, 'room', String(call.data.id));
  },
  'room/query': queryOf('room'),
};

const scenes: Commands = {
  'scene/add': (call) => {
    const { name, lists, icon } = call.data;
    const scene = call.home.addScene({
      sceneName: String(name),
      icon: String(icon),
      action: lists,
    });
    changed(call, 'scene', scene.reportId!);
  },
  'scene/edit': (call) => {
    const { id, name, devlists, icon } = call.data;
    const scene = call.home.scene(String(id));
    if (!scene) return call.answer(REFUSED);
    // Stored as text because listOf parses it again. The steps come as devlists here, but as lists
    // in 'scene/add'.
    Object.assign(scene, { sceneName: name, icon, action: JSON.stringify(devlists) });
    changed(call, 'scene', scene.reportId!);
  },
  'scene/del': (call) => {
    const scene = call.home.scene(String(call.data.id));
    call.home.scenes = call.home.scenes.filter((other) => other !== scene);
    changed(call, 'scene', String(call.data.id));
  },
  'scene/query': queryOf('scene'),
};

/**
 * The id of the automation that arms the home. It is switched through home.arm, and nextId ignores
 * it, or the next new automation would get 1000.
 */
const SECURITY = 999;
/** Of linkages, of light groups, and of timers of devices. */
const MOST_OF_A_KIND = 50;

const isDeviceTimer = ({ trigger }: Partial<AutomationRecord>) =>
  listIn<{ deviceTimer?: number }>(trigger).some(({ deviceTimer }) => deviceTimer);

const automations: Commands = {
  'automation/add': (call) => {
    const list = automationsOf(call);
    // Only device timers count towards the limit: with 50 held, one more is refused, while other
    // automations can still be added.
    const timers = Object.values(list).filter(isDeviceTimer);
    if (isDeviceTimer(asTexts(call.data)) && timers.length >= MOST_OF_A_KIND) {
      return call.answer(REFUSED);
    }
    const id = nextId(list);
    // Since asTexts lets no enable through, a new automation starts enabled whatever the command
    // says.
    list[id] = { enable: 1, ...asTexts(call.data) };
    changed(call, 'automation', id);
  },
  'automation/edit': (call) => {
    const held = automationsOf(call)[String(call.data.id)];
    if (!held || (call.data.id === SECURITY && call.home.faults.refusesSecurity)) {
      return call.answer(REFUSED);
    }
    Object.assign(held, asTexts(call.data));
    changed(call, 'automation', String(call.data.id));
  },
  'automation/del': (call) => {
    delete automationsOf(call)[String(call.data.id)];
    changed(call, 'automation', String(call.data.id));
  },
  'automation/query': queryOf('automation'),
  'automation/cfg': (call) => {
    const { id, enable, rangeID } = call.data;
    // Arming takes its own way: the answer goes first, and this handler doesn't call changed.
    if (id === SECURITY) {
      call.answer();
      return call.home.arm(Number(enable), rangeID as number | undefined);
    }
    const held = automationsOf(call)[String(id)];
    if (!held) return call.answer(REFUSED);
    held.enable = Number(enable);
    changed(call, 'automation', String(id));
  },
  'security/alarm/clear': ({ home, answer }) => {
    if (home.faults.refusesSecurity) return answer(REFUSED);
    answer();
    home.clearAlarm();
  },
};

function automationsOf({ home, serial }: Call): Record<string, AutomationRecord> {
  // A missing map is created and stored in the home, so what callers write to it is kept.
  return (home.things[serial].automation ??= {});
}

/** The gateway keeps the lists of an automation as texts. */
function asTexts(data: Payload): Payload {
  // Other fields, such as id and enable, are dropped. A field that wasn't sent is left out, so an
  // edit keeps the old one. A list [1,2] becomes "[1,2]", and a text passes as it is, or it would
  // be quoted twice.
  const kept = ['name', 'icon', 'logic', 'trigger', 'action', 'validTime'];
  return Object.fromEntries(
    kept
      .filter((field) => data[field] !== undefined)
      .map((field) => [
        field,
        typeof data[field] === 'string' ? data[field] : JSON.stringify(data[field]),
      ]),
  );
}

const linkages: Commands = {
  'linkage/add': (call) => {
    const list = linkagesOf(call);
    // The limit holds for each type by itself, so 50 groups don't stop a linkage of another type.
    const alike = Object.values(list).filter(({ type }) => type === call.data.type);
    if (alike.length >= MOST_OF_A_KIND) return call.answer(REFUSED);
    const id = nextId(list);
    // Here an enable in the command does override the default of 1.
    list[id] = { enable: 1, ...linkageFields(call.data) } as LinkageRecord;
    // A light group is also a device, under the same id as its linkage, so that it can be operated
    // like one.
    if (call.data.type === 'group')
      call.home.addDevice(call.serial, newDevice(String(id), 'group'));
    changed(call, 'linkage', id);
  },
  'linkage/edit': (call) => {
    const held = linkagesOf(call)[String(call.data.id)];
    if (!held) return call.answer(REFUSED);
    Object.assign(held, linkageFields(call.data));
    changed(call, 'linkage', String(call.data.id));
  },
  'linkage/del': (call) => {
    const id = String(call.data.id);
    delete linkagesOf(call)[id];
    // The type is checked because an id may belong to no group; only a group's device goes with
    // its linkage.
    if (call.home.device(id)?.type === 'group') call.home.removeDevice(id);
    changed(call, 'linkage', id);
  },
  'linkage/query': queryOf('linkage'),
};

function linkagesOf({ home, serial }: Call): Record<string, LinkageRecord> {
  return (home.things[serial].linkage ??= {});
}

function linkageFields({ name, devlists, payload, enable, type, icon }: Payload): Payload {
  const fields = { name, devlists, payload, enable, type, icon };
  // Fields that weren't sent are left out, or Object.assign would overwrite held ones with
  // undefined when a linkage is edited.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
}

/**
 * A topic that appeared in two tables would be handled by the later one, so topics must stay
 * distinct.
 */
export const gatewayCommands: Commands = {
  ...gateway,
  ...joining,
  ...devices,
  ...installation,
  ...rooms,
  ...scenes,
  ...automations,
  ...linkages,
};
