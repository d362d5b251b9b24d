import type Event from './events/Event.ts';

/** It names the kind of event that it expects. */
export type Listener<Heard extends Event = Event> = (event: Heard) => void;

interface Registration {
  listener: Listener;
  scope?: unknown;
}

/** Whoever raises events, in general of one kind. They are delivered before the raising call returns. */
export class EventDispatcher<Told extends Event = Event> {
  private readonly _listeners = new Map<string, Registration[]>();
  private _isDispatching = true;

  /** The scope becomes the listener's receiver. */
  addEventListener<Heard extends Event = Told>(
    type: string,
    listener: Listener<Heard>,
    scope?: unknown,
  ): void {
    this._listeners.set(type, [...this._of(type), { listener: listener as Listener, scope }]);
  }

  removeEventListener<Heard extends Event = Told>(
    type: string,
    listener: Listener<Heard>,
    scope?: unknown,
  ): void {
    const isOther = (one: Registration) => one.listener !== listener || one.scope !== scope;
    this._listeners.set(type, this._of(type).filter(isOther));
  }

  hasEventListener<Heard extends Event = Told>(
    type: string,
    listener: Listener<Heard>,
    scope?: unknown,
  ): boolean {
    return this._of(type).some((one) => one.listener === listener && one.scope === scope);
  }

  removeAllEventListeners(): void {
    this._listeners.clear();
  }

  /** While it is off, events reach nobody. */
  enableDispatchEvent(isDispatching: boolean): void {
    this._isDispatching = isDispatching;
  }

  /** Listeners that join or leave meanwhile count from the next event. */
  _dispatchEvent(event: Event): void {
    if (this._isDispatching) {
      for (const { listener, scope } of this._of(event.type())) {
        listener.call(scope, event);
      }
    }
  }

  private _of(type: string): readonly Registration[] {
    return this._listeners.get(type) ?? [];
  }
}
export default EventDispatcher;
