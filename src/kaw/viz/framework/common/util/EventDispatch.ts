/**
 * Named events of a component. A listener is registered under a name, "type" or "type.namespace", and
 * a name has one listener: a second replaces the first.
 */

/** What an event carries is agreed between who fires and who listens. */
// biome-ignore lint/suspicious/noExplicitAny: only the two sides know it
export type Listener = (...args: any[]) => unknown;

export class EventDispatch {
  private readonly _channels = new Map<string, Map<string, Listener>>();

  constructor(...types: string[]) {
    this.addEventTypes(...types);
  }

  static typeOf(name: string): string {
    const dot = name.indexOf('.');
    return dot < 0 ? name : name.slice(0, dot);
  }

  addEventTypes(...types: string[]): this {
    for (const type of types) {
      if (!this._channels.has(type)) {
        this._channels.set(type, new Map());
      }
    }
    return this;
  }

  /** Whether the type of this name is known. */
  has(name: string): boolean {
    return this._channels.has(EventDispatch.typeOf(name));
  }

  /** Null removes the name's listener. Listening to a type that is not known is an error. */
  on(name: string, listener: Listener | null | undefined): this {
    const channel = this._channels.get(EventDispatch.typeOf(name));

    channel?.delete(name);
    if (listener) {
      if (!channel) {
        throw new Error(`EventDispatch.on: the event type of "${name}" is not known`);
      }
      channel.set(name, listener);
    }
    return this;
  }

  /** Calls the type's listeners in their order. One that is removed meanwhile is not called any more. */
  fire(type: string, ...args: unknown[]): this {
    const channel = this._channels.get(type);

    for (const [name, listener] of channel?.size ? [...channel] : []) {
      if (channel!.get(name) === listener) {
        listener(...args);
      }
    }
    return this;
  }

  /** Removes all listeners. */
  destroy(): void {
    for (const channel of this._channels.values()) {
      channel.clear();
    }
  }
}

export default EventDispatch;
