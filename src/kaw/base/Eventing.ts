import assert from './assert.ts';
import { Event, type EventParameters, type EventWith } from './Event.ts';

/**
 * A small registry of event listeners for the settings modules below the object model. The type
 * parameter maps event types to their parameters: `new Eventing<{ change: { theme: string } }>()`.
 */

/** A listener that detaches itself knows the callback that it stands for. */
// biome-ignore lint/suspicious/noExplicitAny: each event tells something else
type Callback = ((event: any) => void) & { original?: Callback };

interface Listener {
  fnFunction: Callback;
  oData?: unknown;
}

export class Eventing<Events extends object = Record<string, EventParameters>> {
  /** An event type has a list only while it has listeners. */
  _listeners = new Map<string, Listener[]>();

  /** The same callback may be attached more than once, and is then called as often. */
  attachEvent<T extends keyof Events & string>(
    type: T,
    callback: (event: EventWith<Events[T] & object>) => void,
    data?: unknown,
  ): void {
    checkArguments('attachEvent', type, callback);

    const listeners = this._listeners.get(type);
    const listener: Listener = { fnFunction: callback, oData: data };
    if (listeners) {
      listeners.push(listener);
    } else {
      this._listeners.set(type, [listener]);
    }
  }

  /** The callback is detached before it is called, so it may fire the same event again. */
  attachEventOnce<T extends keyof Events & string>(
    type: T,
    callback: (event: EventWith<Events[T] & object>) => void,
    data?: unknown,
  ): void {
    const once: Callback = (event) => {
      this.detachEvent(type, once);
      callback(event);
    };
    once.original = callback;
    this.attachEvent(type, once, data);
  }

  /** Removes one listener; a callback that was attached once is found by itself. */
  detachEvent<T extends keyof Events & string>(
    type: T,
    callback: (event: EventWith<Events[T] & object>) => void,
  ): void {
    checkArguments('detachEvent', type, callback);

    const listeners = this._listeners.get(type);
    if (!listeners) {
      return;
    }
    let index = listeners.findIndex(({ fnFunction }) => fnFunction === callback);
    if (index < 0) {
      index = listeners.findIndex(({ fnFunction }) => fnFunction.original === callback);
    }
    if (index >= 0) {
      listeners.splice(index, 1);
    }
    if (listeners.length === 0) {
      this._listeners.delete(type);
    }
  }

  /**
   * Calls the listeners in the order in which they were attached. Those attached meanwhile are not
   * called, those detached meanwhile still are. An exception ends the call and reaches the caller.
   */
  fireEvent<T extends keyof Events & string>(type: T, parameters?: Events[T]): void {
    const listeners = this._listeners.get(type);
    if (!listeners) {
      return;
    }
    const event = new Event(type, parameters as EventParameters | undefined);
    for (const { fnFunction } of [...listeners]) {
      fnFunction(event);
    }
  }
}

function checkArguments(operation: string, type: unknown, callback: unknown): void {
  assert(
    typeof type === 'string' && type,
    `Eventing.${operation}: sType must be a non-empty string`,
  );
  assert(typeof callback === 'function', `Eventing.${operation}: fnFunction must be a function`);
}

export default Eventing;
