/*
 * Publishes twice to three receivers of one topic, of which one unsubscribes while it is being
 * called and one throws, and checks who was heard.
 */
import { TestBed } from '@angular/core/testing';
import { EventBusService } from './event-bus.service';

describe('the event bus', () => {
  let bus: EventBusService;
  beforeEach(() => (bus = TestBed.inject(EventBusService)));

  it('delivers in the order of subscription, past a receiver that throws or leaves', () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const heard: string[] = [];
    const leave = bus.subscribe('device/report', () => {
      heard.push('first');
      // Leaving puts a filtered copy in place of the topic's list, so the loop that is running
      // still reaches the others.
      leave();
    });
    bus.subscribe('device/report', () => {
      throw new Error('broken page');
    });
    bus.subscribe('device/report', () => heard.push('last'));

    bus.publish('device/report', {});
    bus.publish('device/report', {});

    // The first round gives 'first' and 'last', the second only 'last'.
    expect(heard).toEqual(['first', 'last', 'last']);
  });
});
