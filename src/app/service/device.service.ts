import { Injectable, inject, signal } from '@angular/core';
import { isEqual } from '../utils/is-equal';
import { readConfigs } from './device/rs485';
import { HomeService } from './home.service';
import type { RS485Config } from './model/device';

type Configs = readonly RS485Config[];

/**
 * What is remembered about devices while the app runs. What holds for every device of a kind needs no
 * service: see the functions in the folder beside this file.
 */
@Injectable({ providedIn: 'root' })
export class DeviceService {
  private readonly home = inject(HomeService);
  /** By gateway: what the user has made of its list, and the list that he began with. */
  private readonly drafts = signal<Partial<Record<string, { base: Configs; configs: Configs }>>>(
    {},
  );
  private manuals: unknown[] = [];

  /** The serial buses of a wired gateway, as it has told them last. */
  getReportedRS485Configs(gatewayId: string): Configs {
    return readConfigs(this.home.getDeviceParts(gatewayId)[0]?.payload?.rs485_configs);
  }

  /** The same with what is not saved yet. */
  getRS485Configs(gatewayId: string): Configs {
    const draft = this.getRS485Draft(gatewayId) === 'unsaved' && this.drafts()[gatewayId];
    return draft ? draft.configs : this.getReportedRS485Configs(gatewayId);
  }

  /** Changes are overtaken when the gateway reports another list: saving them would erase what is new in it. */
  getRS485Draft(gatewayId: string): 'none' | 'unsaved' | 'overtaken' {
    const draft = this.drafts()[gatewayId];
    const reported = this.getReportedRS485Configs(gatewayId);
    if (!draft || isEqual(draft.configs, reported)) return 'none';
    return isEqual(draft.base, reported) ? 'unsaved' : 'overtaken';
  }

  setRS485Configs(gatewayId: string, configs: Configs): void {
    const base = this.getReportedRS485Configs(gatewayId);
    this.drafts.update((drafts) => ({ ...drafts, [gatewayId]: { base, configs } }));
  }

  /** Forgets what is not saved. */
  init4RS485Configs(gatewayId: string): void {
    this.drafts.update((drafts) => ({ ...drafts, [gatewayId]: undefined }));
  }

  /** What the help pages read; each page puts in the manuals that it has loaded. */
  setDeviceManuals(manuals: readonly unknown[] = []): void {
    this.manuals = structuredClone([...manuals]);
  }

  getDeviceManuals<Manual = unknown>(): Manual[] {
    return structuredClone(this.manuals) as Manual[];
  }
}
