import { Injectable, inject } from '@angular/core';
import * as rs485 from './device/rs485';
import { LogService } from './log.service';
import type { RS485Config, RS485Device } from './model/device';

/**
 * What is remembered about devices while the app runs. What holds for every device of a kind needs no
 * service: see the functions in the folder beside this file.
 */
@Injectable({ providedIn: 'root' })
export class DeviceService {
  private readonly log = inject(LogService);
  private rs485Configs: RS485Config[] = [];
  private manuals: unknown[] = [];

  /** The serial buses of the wired gateway that is being set up; the gateway keeps the lasting copy. */
  getRS485Configs(): RS485Config[] {
    return this.rs485Configs;
  }

  init4RS485Configs(): void {
    this.rs485Configs = [];
  }

  /** Replaces all by what a gateway reports in its `rs485_configs`. */
  loadRS485Configs(reported: unknown): void {
    this.init4RS485Configs();
    for (const { device, port, lib } of rs485.reportedDevices(reported)) {
      this.addRS485Device(device, port, lib);
    }
  }

  addRS485Device(device: RS485Device, port: number, protocol: string): void {
    if (!device || !port || !protocol) return;
    if (!rs485.addDevice(this.rs485Configs, device, port, protocol)) {
      this.log.error('DeviceService addRS485Device port conflict', port, protocol);
    }
  }

  removeRS485Device(rs485_addr: string, port: number): boolean {
    return rs485.removeDevice(this.rs485Configs, rs485_addr, port);
  }

  /** What the help pages read; each page puts in the manuals that it has loaded. */
  setDeviceManuals(manuals: readonly unknown[] = []): void {
    this.manuals = structuredClone([...manuals]);
  }

  getDeviceManuals<Manual = unknown>(): Manual[] {
    return structuredClone(this.manuals) as Manual[];
  }
}
