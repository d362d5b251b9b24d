/** An object whose events others can listen to. */
import assert from '../../base/assert.ts';
import { BaseObject } from './BaseObject.ts';
import { declareClass } from './declareClass.ts';
import { Event } from './Event.ts';

/** Declared as a method, so that a handler for the event of a subclass is one for the base's too. */
// biome-ignore lint/suspicious/noExplicitAny: each event tells something else
export type EventHandler<Fired = Event<any>> = {
  // biome-ignore lint/suspicious/noExplicitAny: a handler says itself what it expects
  handle(this: any, event: Fired, data?: any): unknown;
}['handle'];

export interface ListenerRecord {
  fFunction: EventHandler;
  /** Receiver of the handler; the event provider when absent. */
  oListener?: object | null;
  oData?: unknown;
  /** Goes after its first call. */
  bOnce?: boolean;
}

/** Fired with `EventId`, `type` and `func` whenever a listener comes or goes. */
const LISTENERS_CHANGED = 'EventHandlerChange';

export class EventProvider extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.base.EventProvider', { metadata: { abstract: true } });
  }

  /** Listeners by event id, in the order of attachment; no entry without a listener. */
  declare mEventRegistry: Record<string, ListenerRecord[]>;

  constructor() {
    super();
    this.mEventRegistry = {};
  }

  static getEventList(provider: EventProvider): Record<string, ListenerRecord[]> {
    return provider.mEventRegistry;
  }

  /** `data` is handed to the handler after the event. */
  attachEvent(eventId: string, handler: EventHandler, listener?: object | null): this;
  attachEvent(
    eventId: string,
    data: unknown,
    handler: EventHandler,
    listener?: object | null,
  ): this;
  attachEvent(eventId: string, first: unknown, second?: unknown, third?: unknown): this {
    return addListener(this, 'attachEvent', eventId, toRecord(first, second, third));
  }

  attachEventOnce(eventId: string, handler: EventHandler, listener?: object | null): this;
  attachEventOnce(
    eventId: string,
    data: unknown,
    handler: EventHandler,
    listener?: object | null,
  ): this;
  attachEventOnce(eventId: string, first: unknown, second?: unknown, third?: unknown): this {
    const record = { ...toRecord(first, second, third), bOnce: true };
    return addListener(this, 'attachEventOnce', eventId, record);
  }

  /** Removes the first registration of this very handler and listener. */
  detachEvent(eventId: string, handler: EventHandler, listener?: object | null): this {
    const record = this.mEventRegistry[eventId]?.find(
      (entry) => entry.fFunction === handler && (entry.oListener ?? null) === (listener ?? null),
    );
    return record ? removeListener(this, eventId, record) : this;
  }

  /**
   * Calls the listeners with one event; with `enableEventBubbling` also those of the eventing
   * parents. Answers false when the default may be prevented and a listener has done so.
   */
  fireEvent(
    eventId: string,
    parameters?: object,
    allowPreventDefault?: boolean,
    enableEventBubbling?: boolean,
  ): boolean {
    let event: Event | undefined;
    let provider: EventProvider | null | undefined = this;

    do {
      const listeners = provider.mEventRegistry[eventId];
      if (listeners) {
        event ??= new Event(eventId, this, parameters);
        notify(provider, listeners, event);
      }
      provider = enableEventBubbling && !event?.bCancelBubble ? provider.getEventingParent() : null;
    } while (provider);

    return !(allowPreventDefault && event?.bPreventDefault);
  }

  hasListeners(eventId: string): boolean {
    return !!this.mEventRegistry[eventId];
  }

  /** Where bubbling events go next. */
  getEventingParent(): EventProvider | null | undefined {
    return null;
  }

  override destroy(..._args: unknown[]): void {
    this.mEventRegistry = {};
    super.destroy();
  }
}
export default EventProvider;

/** The data before the handler may be left out. */
// biome-ignore lint/suspicious/noExplicitAny: two forms of arguments
function toRecord(first: any, second: any, third: any): ListenerRecord {
  return typeof first === 'function'
    ? { fFunction: first, oListener: second, oData: undefined }
    : { fFunction: second, oListener: third, oData: first };
}

function addListener<T extends EventProvider>(
  provider: T,
  operation: string,
  eventId: string,
  record: ListenerRecord,
): T {
  if (typeof record.fFunction !== 'function') {
    assert(false, `EventProvider.${operation}: the handler of "${eventId}" must be a function`);
    return provider;
  }
  (provider.mEventRegistry[eventId] ??= []).push(record);
  return reportChange(provider, eventId, 'listenerAttached', record);
}

function removeListener<T extends EventProvider>(
  provider: T,
  eventId: string,
  record: ListenerRecord,
): T {
  const listeners = provider.mEventRegistry[eventId];
  const index = listeners ? listeners.indexOf(record) : -1;
  if (index < 0) {
    return provider;
  }

  listeners.splice(index, 1);
  if (!listeners.length) {
    delete provider.mEventRegistry[eventId];
  }
  return reportChange(provider, eventId, 'listenerDetached', record);
}

function reportChange<T extends EventProvider>(
  provider: T,
  eventId: string,
  type: string,
  { fFunction, oListener }: ListenerRecord,
): T {
  if (provider.mEventRegistry[LISTENERS_CHANGED]) {
    provider.fireEvent(LISTENERS_CHANGED, {
      EventId: eventId,
      type,
      listener: oListener,
      func: fFunction,
    });
  }
  return provider;
}

/** Listeners that come or go meanwhile make no difference to this event. */
function notify(provider: EventProvider, listeners: ListenerRecord[], event: Event): void {
  const records = listeners.length > 1 ? listeners.slice() : listeners;
  const count = records.length;
  for (let index = 0; index < count; index++) {
    const record = records[index];
    if (record.bOnce) {
      removeListener(provider, event.sId, record);
    }
    record.fFunction.call(record.oListener || provider, event, record.oData);
  }
}
