import type { AppLanguage } from '../../utils/languages';
import { isPanelGateway } from '../device/type-lists';
import type { FirmwareModuleVersion, FirmwareVersionReport } from '../model/firmware';

/** A part of the home whose new firmware the cloud insists on. */
export interface ForcedUpgradeItem extends Partial<FirmwareModuleVersion> {
  /** Serial number of a gateway, smart socket or lock; else the id of the device or sub-gateway. */
  id: string;
  type: string;
  /** What is new, line by line. */
  info: string[];
  /** Locks have this instead of a module's fields. */
  force?: true;
}

/** What the list needs to know of the home. */
export interface UpgradedHome {
  /** Whether the gateway can be reached, or the one that leads to it. */
  isGatewayAlive(serialNo: string): boolean;
  hasSubGateway(id: string): boolean;
  typeOf(deviceId: string): string | undefined;
}

const DEFAULT_NOTES = '1、bug fix；\n 2、系统优化';

/** Gateways and devices in the order of the reports, then the locks. */
export function forcedUpgrades(
  reports: readonly FirmwareVersionReport[],
  home: UpgradedHome,
  language: AppLanguage,
): ForcedUpgradeItem[] {
  const locks = reports.filter(({ gateway }) => !gateway);
  return [
    ...reports.flatMap((report) => gatewayItems(report, home, language)),
    ...locks.flatMap((report) => lockItem(report, home, language)),
  ];
}

function gatewayItems(
  { serialNo, gateway, subgateway, devices }: FirmwareVersionReport,
  home: UpgradedHome,
  language: AppLanguage,
): ForcedUpgradeItem[] {
  if (!gateway) return [];
  const isSocket = gateway.type === 'BlemeshGateway';
  // A Zigbee hub upgrades nothing while it is offline.
  if (!isSocket && !home.isGatewayAlive(serialNo)) return [];

  const items = new Map<string, ForcedUpgradeItem>();
  const add = (id: string, module: FirmwareModuleVersion, type = module.type ?? '') => {
    const info = notes(module, language);
    const known = items.get(id);
    if (known) known.info.push(...info);
    else items.set(id, { ...module, id, type, info });
  };

  const isNamed = isSocket || isPanelGateway(gateway.type);
  if (gateway.forceUpgrade) add(serialNo, gateway, isNamed ? gateway.type : 'Gateway');
  if (!isSocket) for (const [id, module] of forced(subgateway)) add(id, module, 'SubGateway');
  for (const [id, module] of forced(devices)) {
    const isSubGateway = !isSocket && module.type === 'SubGateway_COO';
    if (!isSubGateway || home.hasSubGateway(id)) add(id, module);
  }
  return [...items.values()];
}

const forced = (modules: Record<string, FirmwareModuleVersion>) =>
  Object.entries(modules).filter(([, { forceUpgrade }]) => forceUpgrade);

function lockItem(
  { serialNo, smartLock }: FirmwareVersionReport,
  home: UpgradedHome,
  language: AppLanguage,
): ForcedUpgradeItem[] {
  const modules = [smartLock['Lock_MCU'], smartLock['Lock_WIFI']];
  const info = modules.flatMap((module) => (module?.forceUpgrade ? notes(module, language) : []));
  if (!info.length) return [];
  return [{ id: serialNo, type: home.typeOf(serialNo) ?? 'Lock', info, force: true }];
}

/** The last text whose key names the language. */
function notes({ noticeContent }: FirmwareModuleVersion, language: AppLanguage): string[] {
  const texts = Object.entries(noticeContent).filter(([key]) => key.includes(language));
  return (texts.at(-1)?.[1] ?? DEFAULT_NOTES).split('\n');
}
