/**
 * Carries messages between parts that don't know each other. A message goes to everybody who has
 * subscribed to its channel and event id, and all of them have had it when `publish` returns: what a
 * handler writes into the data is the answer that the publisher reads.
 */
import assert from '../../base/assert.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';

// biome-ignore lint/suspicious/noExplicitAny: publishers and subscribers agree on the data
export type MessageHandler = (this: any, channelId: string, eventId: string, data: any) => void;

interface Subscription {
  handler: MessageHandler;
  listener: object | undefined;
}

let shared: EventBus | undefined;

export class EventBus extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.EventBus');
  }

  /** By channel and event id; there is no entry without a subscription. */
  _subscriptions = new Map<string, Subscription[]>();
  _isSuspended = false;

  /** The bus of the framework, for everybody. */
  static getInstance(): EventBus {
    shared ??= new EventBus();
    return shared;
  }

  /** The handler runs with the listener, or else the bus, as its receiver. */
  subscribe(channelId: string, eventId: string, handler: MessageHandler, listener?: object): this {
    assert(typeof handler === 'function', 'EventBus.subscribe: the handler must be a function');
    const key = keyOf(channelId, eventId);
    // a message that is under way keeps to the former list
    this._subscriptions.set(key, [...(this._subscriptions.get(key) ?? []), { handler, listener }]);
    return this;
  }

  /** Ends one subscription of this very handler and listener. */
  unsubscribe(
    channelId: string,
    eventId: string,
    handler: MessageHandler,
    listener?: object,
  ): this {
    const key = keyOf(channelId, eventId);
    const list = this._subscriptions.get(key) ?? [];
    const index = list.findIndex(
      (entry) => entry.handler === handler && entry.listener === listener,
    );
    if (index >= 0 && list.length === 1) {
      this._subscriptions.delete(key);
    } else if (index >= 0) {
      this._subscriptions.set(key, [...list.slice(0, index), ...list.slice(index + 1)]);
    }
    return this;
  }

  publish(channelId: string, eventId: string, data?: unknown): void {
    if (this._isSuspended) {
      return;
    }
    for (const { handler, listener } of this._subscriptions.get(keyOf(channelId, eventId)) ?? []) {
      handler.call(listener ?? this, channelId, eventId, data);
    }
  }

  /** Until `resume`, messages reach nobody. */
  suspend(): void {
    this._isSuspended = true;
  }

  resume(): void {
    this._isSuspended = false;
  }

  override destroy(): void {
    this._subscriptions.clear();
    super.destroy();
  }
}

function keyOf(channelId: string, eventId: string): string {
  return `${channelId}\n${eventId}`;
}

export default EventBus;
