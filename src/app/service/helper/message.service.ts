import { Injectable, inject } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import { EventBusService } from '../event/event-bus.service';
import type { DeviceRecord } from '../model/device';

/** The state that services own, the home page, or the template being edited. */
export type MessageSource = 'app' | 'home' | 'engmode';

export type MessageAction =
  | 'things_update'
  | 'things_error'
  | 'add_device'
  | 'update_device'
  | 'delete_device'
  | 'update_home'
  | 'change_home'
  | 'home_error'
  | 'add_room'
  | 'update_room'
  | 'delete_room'
  | 'view_room'
  | 'add_scene'
  | 'update_scene'
  | 'delete_scene'
  | 'add_linkage'
  | 'update_linkage'
  | 'delete_linkage'
  | 'add_light_group'
  | 'update_light_group'
  | 'delete_light_group'
  | 'update_security'
  | 'update_security_range'
  | 'gateway_update'
  | 'network_change'
  | 'network_available_changed'
  | 'socket_disconnect'
  | 'ota_start'
  | 'check_ota';

/** Tells that something has happened. Senders send after their own state is complete. */
export interface AppMessage {
  source: MessageSource;
  action: MessageAction;
  /** What the message is about: a room, scene, linkage, light group or deleted device. */
  id?: string;
  /** The device that was added or updated; some reports carry no more than the changed part. */
  device?: DeviceRecord;
  name?: string;
  /** Whether the main gateway is online. */
  alive?: boolean;
}

@Injectable({ providedIn: 'root' })
export class MessageService {
  private readonly bus = inject(EventBusService);
  private readonly messages = new Subject<AppMessage>();
  private isSilent = false;

  /** Reaches every receiver before it returns; one that throws stops nobody. */
  sendMessage(message: AppMessage): void {
    if (this.isSilent) return;
    this.messages.next(message);
    this.bus.publish('updateGlobal', message);
  }

  /** For work that repeats what everybody has heard of already. */
  silently(work: () => void): void {
    this.isSilent = true;
    try {
      work();
    } finally {
      this.isSilent = false;
    }
  }

  getMessage(): Observable<AppMessage> {
    return this.messages.asObservable();
  }
}
