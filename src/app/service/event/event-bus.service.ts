import { Injectable, inject } from '@angular/core';
import { LogService } from '../log.service';
import type { AppEvents } from './app-events';

type Receiver<T> = (payload: T) => void;

/** A gateway's reply or report, published under its topic of the protocol ("device/ctrl/rsp"). */
type ProtocolTopic = `${string}/${string}`;

/**
 * The app-wide event bus. Topics of the app are typed in `AppEvents`; topics of the gateway protocol
 * all hold a "/". Receivers are called in the order of subscription, and one that throws stops nobody.
 */
@Injectable({ providedIn: 'root' })
export class EventBusService {
  private readonly log = inject(LogService);
  private readonly receivers = new Map<string, readonly Receiver<never>[]>();
  private readonly unheard = new Map<string, () => void>();

  /** Returns the operation that ends the subscription. */
  subscribe<K extends keyof AppEvents>(topic: K, receiver: Receiver<AppEvents[K]>): () => void;
  subscribe<T = unknown>(topic: ProtocolTopic, receiver: Receiver<T>): () => void;
  subscribe(topic: string, receiver: Receiver<never>): () => void {
    // A wrapper of its own for each subscription: the same function may subscribe twice.
    const entry: Receiver<never> = (payload) => receiver(payload);
    this.receivers.set(topic, [...(this.receivers.get(topic) ?? []), entry]);
    const publish = this.unheard.get(topic);
    this.unheard.delete(topic);
    // The receiver may still be under construction.
    if (publish) queueMicrotask(publish);
    return () => {
      const left = (this.receivers.get(topic) ?? []).filter((other) => other !== entry);
      if (left.length) {
        this.receivers.set(topic, left);
      } else {
        this.receivers.delete(topic);
      }
    };
  }

  hasReceiver(topic: keyof AppEvents): boolean {
    return this.receivers.has(topic);
  }

  /** For a receiver that may not be loaded yet: it then gets the last of what came before it. */
  publishOnceHeard<K extends keyof AppEvents>(
    topic: K,
    ...payload: AppEvents[K] extends void ? [] : [AppEvents[K]]
  ): void {
    const publish = () => this.publish(topic, ...payload);
    if (this.hasReceiver(topic)) publish();
    else this.unheard.set(topic, publish);
  }

  publish<K extends keyof AppEvents>(
    topic: K,
    ...payload: AppEvents[K] extends void ? [] : [AppEvents[K]]
  ): void;
  publish(topic: ProtocolTopic, payload: unknown): void;
  publish(topic: string, payload?: unknown): void {
    for (const receiver of this.receivers.get(topic) ?? []) {
      try {
        receiver(payload as never);
      } catch (error) {
        // An error's own words may repeat what was typed on the secure keyboard.
        const reason = topic.startsWith('keyboard_') ? (error as Error)?.name : error;
        this.log.error('EventBusService publish', topic, reason);
      }
    }
  }
}
