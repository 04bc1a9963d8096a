/*
 * Tests the loading, keeping and naming of rooms through HomeService, with the cloud calls and the
 * texts replaced. A test asks first and then answers by hand through the Subject in replies, since
 * a Subject gives nothing of the past to those who subscribe later. Callbacks and app messages go
 * into one list, heard, so that their order can be checked too.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, first, of } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { MessageService } from '../helper/message.service';
import type { CloudRoom } from '../model/home';
import type { Result } from '../model/result';
import { TextService } from '../text.service';
import { HOME_MODEL } from './home-model.token';

/**
 * The number before the dash in a room's name is a place in this list, counted from 0: "3-Study"
 * lies on "2F".
 */
const FLOORS = ['B2', 'B1', '1F', '2F', '3F', '4F', '5F', 'Other'];

const room = (roomId: string, roomName: string, names: Record<string, string> = {}): CloudRoom => ({
  roomId,
  roomName,
  deviceIds: Object.keys(names),
  deviceNames: names,
  icons: {},
});

describe('the rooms', () => {
  let replies: Subject<Result<CloudRoom[] | undefined> | null>;
  let home: HomeService;
  let heard: string[];
  const done = () => heard.push('done');
  const fail = () => heard.push('fail');
  const load = (...rooms: CloudRoom[]) => {
    home.updateRoomsFromCloud('a', done, fail);
    replies.next({ code: 200, body: rooms });
  };

  beforeEach(() => {
    vi.useFakeTimers();
    replies = new Subject();
    TestBed.configureTestingModule({
      providers: [
        {
          provide: HttpApiService,
          useValue: {
            // Takes the Subject that replies holds at the time of asking, so a test can swap it
            // and still answer the older question. With first() a question ends after one reply.
            getRooms: () => replies.pipe(first()),
            getHomeList: () => of({ code: 200, body: [] }),
          },
        },
        {
          provide: TextService,
          useValue: { get: (key: string) => key, list: () => FLOORS, table: () => ({}) },
        },
      ],
    });
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    home = TestBed.inject(HomeService);
    home.setHomeInfo({ homeId: 'a' });
    home.addDevice({ id: 'lamp', type: 'Light_1gang' });
    heard = [];
    TestBed.inject(MessageService)
      .getMessage()
      .subscribe(({ action }) => heard.push(action));
  });

  it('are refused to who has lost the home, and he hears so', () => {
    load(room('1', '3-Study'));
    TestBed.inject(HOME_MODEL).hasThings = true;
    heard = [];
    home.updateRoomsFromCloud('a', done, fail);
    replies.next({ code: 547, body: undefined });
    // The message comes first, because the loader asks whether the home was left before it calls
    // back.
    expect(heard).toEqual(['things_error', 'fail']);
  });

  it('come by floor, with what the user calls the devices', () => {
    load(
      room('1', '3-Study', { lamp: 'Lamp', gone: 'Gone' }),
      room('2', '0-Cellar'),
      room('3', '3-Bath'),
    );

    expect(heard).toEqual(['done', 'update_room']);
    // Sorted by floor number 0, 3, 3; the sort is stable, so Study stays before Bath. "gone" is no
    // device of this home and is not listed.
    expect(home.getRooms().map(({ name, devlists }) => [name, devlists])).toEqual([
      ['0-Cellar', []],
      ['3-Study', ['lamp']],
      ['3-Bath', []],
    ]);
    expect(home.getDeviceById('lamp')?.name).toBe('Lamp');
    const floors = home.getConstructedRooms();
    expect(
      floors.map(({ name, rooms }) => [name, ...rooms.map((r) => `${r.name} ${r.number}`)]),
    ).toEqual([
      ['B2', 'Cellar 0'],
      ['2F', 'Study 1', 'Bath 0'],
    ]);
  });

  it('stay as they are when the cloud says nothing about them', () => {
    load(room('1', '2-Kitchen'));
    heard = [];

    home.updateRoomsFromCloud('a', done, fail);
    replies.next({ code: 200, body: undefined });
    expect(heard).toEqual(['fail']);
    expect(home.getRooms()).toHaveLength(1);

    // Empties the rooms, so that the next call must fall back on the copy stored by the first
    // load.
    home.setRooms();
    home.getRoomsFromCache('a', done, fail);
    expect(heard).toEqual(['fail', 'done', 'update_room']);
    expect(home.getRooms()).toHaveLength(1);
  });

  it('are asked for again until the cloud tells them', () => {
    home.getRoomsFromCache('a');
    for (const pause of [1000, 2000]) {
      // A null reply counts as a failure. The next reply is heard only if the question has been
      // put again within the pause.
      replies.next(null);
      vi.advanceTimersByTime(pause);
    }
    replies.next({ code: 200, body: [room('1', '2-Kitchen', { lamp: 'Lamp' })] });
    expect(home.getDeviceById('lamp')?.name).toBe('Lamp');
    vi.advanceTimersByTime(60_000);
    expect(replies.observed).toBe(false);
  });

  it('are not replaced by older ones', () => {
    const late = replies;
    home.updateRoomsFromCloud('a');
    replies = new Subject();
    load(room('1', '2-Kitchen'));
    // Answers the first question after the second has succeeded, so its empty list must not wipe
    // the kitchen.
    late.next({ code: 200, body: [] });
    home.updateRoomsFromCloud('a', done, fail);
    // Not fresh because of its message, and as there are rooms already, its list is not taken.
    replies.next({ code: 200, message: 'offline', body: [] });

    expect(heard).toEqual(['done', 'update_room', 'fail']);
    expect(home.getRooms()).toHaveLength(1);
  });

  it('of a home that was left meanwhile change nothing', () => {
    home.updateRoomsFromCloud('a', done, fail);
    home.setHomeInfo({ homeId: 'b' });
    replies.next({ code: 200, body: [room('1', '2-Kitchen')] });

    expect(heard).toEqual([]);
    expect(home.getRooms()).toEqual([]);
    home.getRoomsFromCache('b', done, fail);
    expect(heard).toEqual(['fail']);
  });

  it('keep their pictures until they are gone', () => {
    load(room('1', '2-Kitchen'), room('2', '2-Hall'));
    const image = { key: 'room_1', isDefault: false };
    home.setRoomBgImage('1', image);
    home.setRoomBgImage('2', image);
    expect(home.getRoomById('1')?.image).toEqual(image);

    // Room 2 is missing from this fresh list, so its picture is dropped and the default answers
    // for it.
    load(room('1', '2-Kitchen'));
    expect(home.getRoomBgImage('1')).toEqual(image);
    expect(home.getRoomBgImage('2')).toEqual({ key: 'living-1', isDefault: true });
  });

  // In turn: a room's own name, the name of another room, a new room without an id, and the same
  // name on another floor.
  it.each([
    ['1', '2-Kitchen', false],
    ['2', '2-Kitchen', true],
    ['', '2-Kitchen', true],
    ['2', '3-Kitchen', false],
  ])('room %s may not be called %s: %s', (id, name, expected) => {
    load(room('1', '2-Kitchen'), room('2', '2-Hall'));
    expect(home.duplicateRoomName(id, name, home.getRooms())).toBe(expected);
  });

  it('and all devices are forgotten with the user', () => {
    load(room('1', '2-Kitchen'));
    TestBed.inject(EventBusService).publish('signed_out');
    expect([home.getRooms(), home.getDevices()]).toEqual([[], []]);
  });
});
