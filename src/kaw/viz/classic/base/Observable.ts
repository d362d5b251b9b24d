import type { Listener as EventListener } from '../../framework/common/util/EventDispatch.ts';
import Class, { type ExtensibleClass } from './Class.ts';

/** What a listener is registered for. It stands on the function itself, so it has one at a time. */
type Listener = EventListener & { category?: unknown };

export interface ObservableConfig {
  /** From event type to listener. It is taken out of the record. */
  listeners?: Record<string, Listener>;
}

/**
 * The event source of the engine's user interface. A class names its event types in the member
 * `events` of its prototype, and has those of its base classes too:
 *
 *     get events() { return ['resized']; }
 */
export class Observable {
  /** Derives a class from a record of members, for code from outside. */
  declare static extend: ExtensibleClass['extend'];

  /** Only types that are in here can be listened to. */
  _events = new Map<string, readonly Listener[]>();

  constructor(config?: ObservableConfig | null) {
    for (let type = Object.getPrototypeOf(this); type; type = Object.getPrototypeOf(type)) {
      this.addEvents(...(type.events ?? []));
    }
    if (config?.listeners) {
      this.on(config.listeners);
      delete config.listeners;
    }
  }

  addEvents(...types: string[]): void {
    for (const type of types) {
      this._events.set(type, this._events.get(type) ?? []);
    }
  }

  on(listeners: Record<string, Listener>): this;
  on(type: string, listener: Listener, category?: unknown): this;
  on(types: string | Record<string, Listener>, listener?: Listener, category?: unknown): this {
    const added = typeof types === 'string' ? { [types]: listener! } : types;

    for (const [type, fn] of Object.entries(added)) {
      const present = this._events.get(type);
      if (present) {
        fn.category = category;
        this._events.set(type, [...present, fn]);
      }
    }
    return this;
  }

  isListening(type: string, listener: Listener): boolean {
    return this._events.get(type)?.includes(listener) ?? false;
  }

  /** Removes a listener, those of a category, or without a second argument all of the type. */
  un(...given: [type: string, listenerOrCategory?: unknown]): void {
    const [type, which] = given;
    const present = this._events.get(type);
    const staysOn = (listener: Listener): boolean =>
      typeof which === 'function' ? listener !== which : listener.category !== which;

    if (present && given.length <= 2) {
      this._events.set(type, given.length === 1 ? [] : present.filter(staysOn));
    }
  }

  /** Removes all listeners; the types can still be listened to. */
  purgeListeners(): void {
    for (const type of this._events.keys()) {
      this._events.set(type, []);
    }
  }

  /** Calls those that listen now, whatever they add or remove meanwhile. */
  fireEvent(type: string, ...args: unknown[]): void {
    for (const listener of this._events.get(type) ?? []) {
      listener.apply(this, args);
    }
  }

  /** Their names. A chart tells of its modules instead. */
  getSupportedEvents(): unknown[] {
    return [...this._events.keys()];
  }
}

Class.define(Observable);

export default Observable;
