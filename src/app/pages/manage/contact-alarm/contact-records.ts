import { type Observable, firstValueFrom, map, of, switchMap } from 'rxjs';
import type { HttpApiService } from '../../../service/api/http-api.service';
import type { AlarmContact } from '../../../service/model/alarm';
import { type Result, isFresh } from '../../../service/model/result';
import type { Records } from '../../../service/writes/records';

export type Contact = AlarmContact & { id: string };

/** What no list of the app follows: it is known since the last read, and read before one is added. */
function read<Form>(ask: () => Observable<Result<Form[]> | null>) {
  let known: readonly Form[] = [];
  return {
    list: () => known,
    isTold: () => false,
    renew: async () => {
      const reply = await firstValueFrom(ask());
      if (!isFresh(reply)) return false;
      known = reply.body;
      return true;
    },
  };
}

const withBody = <From, To>(reply: Result<From> | null, body: (from: From) => To) =>
  reply && { ...reply, body: body(reply.body) };

/** Whom the cloud calls for the alarm of a device or, without one, of the armed home. It knows them by name. */
export function contactsOf(
  cloud: HttpApiService,
  homeId: string,
  deviceId: string,
): Records<Contact> {
  const named = (contacts: AlarmContact[] = []) =>
    contacts.map((contact) => ({ ...contact, id: contact.name }));
  return {
    kind: 'contact',
    // The cloud would keep both, and delete both at once.
    hasUniqueNames: true,
    ...read(() =>
      deviceId
        ? cloud
            .getSOSButtonAlertStatus(homeId, deviceId)
            .pipe(map((reply) => withBody(reply, (alarm) => named(alarm?.duressAlarmTargets))))
        : cloud
            .getSecurityEmergencyContact(homeId)
            .pipe(map((reply) => withBody(reply, (contacts) => named(contacts ?? [])))),
    ),
    add: ({ phone, name, address }) =>
      cloud.addSOSEmergencyContact(homeId, deviceId, phone, name, address),
    delete: (name) => cloud.deleteSOSEmergencyContact(homeId, deviceId, name),
  };
}

/** The keys of a lock that raise the silent alarm, each with the person who is told. */
export function duressKeysOf(cloud: HttpApiService, serialNo: string): Records<Contact> {
  const add = ({ id, name, address, phone }: Contact) =>
    cloud.addCoerceFingerprint(serialNo, id, name, address, phone);
  const remove = (keyId: string) => cloud.deleteCoerceFingerprint(serialNo, keyId);
  return {
    kind: 'duress-key',
    // The cloud would keep a second entry for a key, and delete both at once.
    hasUniqueNames: true,
    // The list leaves out the address.
    essence: ({ id, name, phone }) => [id, name, phone],
    ...read(() =>
      cloud.getCoerceFingerprint(serialNo).pipe(
        map((reply) =>
          withBody(reply, (alarm) =>
            (alarm?.duressAlarmTargets ?? []).map(({ keyId, name, phone }) => ({
              id: keyId,
              name,
              phone,
              address: '',
            })),
          ),
        ),
      ),
    ),
    add,
    // The cloud would keep the old number beside the new one.
    edit: (key) =>
      remove(key.id).pipe(switchMap((reply) => (reply?.code === 200 ? add(key) : of(reply)))),
    delete: remove,
  };
}
