import { recoverDeviceType } from '../../../service/device/show-type';
import {
  getDeviceModelIdByType,
  getDeviceTypeByModelId,
} from '../../../service/device/type-derivation';
import { isEngModeNoSupportDevice } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import type { BatchInstallProgress } from '../../../service/model/installation';
import type { TemplateDevice } from '../../../service/model/template';

// A slot is a device of the template, which a real one is to fill.

export type SlotState = 'installed' | 'singleBind' | 'confirm' | 'missing';
export type Joined = Pick<BatchInstallProgress, 'finish' | 'confirm'>;

const SECONDS_EACH = 180;
const SECONDS_AT_MOST = 3600;

/** How long a gateway lets these devices in. */
export const joinWindow = (slots: readonly unknown[]): number =>
  Math.min(SECONDS_EACH * slots.length, SECONDS_AT_MOST);

/** The joined devices without a slot that could be this one. Some products come in several models. */
export function candidatesFor({ realType }: TemplateDevice, { confirm }: Joined): DeviceRecord[] {
  const planned = getDeviceModelIdByType(realType);
  return confirm.filter(
    ({ modelId, type }) =>
      getDeviceTypeByModelId(modelId) === realType ||
      (planned ? modelId === planned : type === recoverDeviceType(realType)),
  );
}

/** @param slots all of the gateway */
export function stateOf(
  slot: TemplateDevice,
  slots: readonly TemplateDevice[],
  joined: Joined,
): SlotState {
  if (joined.finish.some(({ deviceId }) => deviceId === slot.id)) return 'installed';
  // Two that can't show themselves could never be told apart after a batch.
  const hasTwin = slots.some(({ id, type }) => type === slot.type && id !== slot.id);
  if (hasTwin && isEngModeNoSupportDevice(slot.type)) return 'singleBind';
  return candidatesFor(slot, joined).length ? 'confirm' : 'missing';
}

/** Each slot has its device, but some are still to be told apart. */
export function isWhole(slots: readonly TemplateDevice[], joined: Joined): boolean {
  const open = slots.filter((slot) => stateOf(slot, slots, joined) !== 'installed');
  const areFound = open.every((slot) => stateOf(slot, slots, joined) === 'confirm');
  const found = new Set(open.flatMap((slot) => candidatesFor(slot, joined)));
  return open.length > 0 && areFound && found.size >= open.length;
}

/** Only what must be added alone is left. */
export const isBatchOver = (slots: readonly TemplateDevice[], joined: Joined): boolean =>
  slots.every((slot) => ['installed', 'singleBind'].includes(stateOf(slot, slots, joined)));

/** Nothing is missing, and the cloud knew every device that the template gives to a gateway. */
export const isComplete = (
  gateways: readonly TemplateDevice[],
  { uninstall }: Pick<BatchInstallProgress, 'uninstall'>,
): boolean =>
  !uninstall.length &&
  gateways.every(({ devIdList = [], devices = [] }) =>
    devIdList.every((id) => devices.some(({ deviceId }) => deviceId === id)),
  );
