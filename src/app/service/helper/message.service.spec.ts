/*
 * Pins down the order in which `sendMessage` reaches direct subscribers and the event bus, with
 * one shared list, `heard`, recording both.
 */
import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../event/event-bus.service';
import { MessageService } from './message.service';

describe('the message stream', () => {
  let messages: MessageService;
  let heard: string[];

  beforeEach(() => {
    messages = TestBed.inject(MessageService);
    const bus = TestBed.inject(EventBusService);
    heard = [];
    bus.subscribe('updateGlobal', (message) => heard.push(`bus ${message.action}`));
  });

  it('delivers to the subscribers, then on the event bus, and only then returns', () => {
    messages.sendMessage({ source: 'app', action: 'update_home' });
    // The bus listener from `beforeEach` has just put `bus update_home` here. Cleared, the list
    // also proves that later subscribers get no replay of that message.
    heard = [];
    messages.getMessage().subscribe((message) => heard.push(`first ${message.action}`));
    messages.getMessage().subscribe((message) => heard.push(`second ${message.action}`));

    messages.sendMessage({ source: 'app', action: 'things_update' });

    expect(heard).toEqual(['first things_update', 'second things_update', 'bus things_update']);
  });

  it('delivers a message sent by a receiver before it goes on with the outer one', () => {
    messages.getMessage().subscribe(({ action }) => {
      heard.push(action);
      // The nested call runs to its end inside the outer `next`, so `bus check_ota` comes before
      // `bus view_room`.
      if (action === 'view_room') messages.sendMessage({ source: 'home', action: 'check_ota' });
    });

    messages.sendMessage({ source: 'app', action: 'view_room' });

    expect(heard).toEqual(['view_room', 'check_ota', 'bus check_ota', 'bus view_room']);
  });
});
