import type { Listener } from '../common/util/EventDispatch.ts';
import EventDispatch from '../common/util/EventDispatch.ts';

/** The event bus of one chart. Any name can be listened to or fired; its type arises with its use. */
export class EventDispatcher {
  private _dispatch: EventDispatch | null = new EventDispatch();

  /** The name is "type" or "type.namespace"; a second listener under it replaces the first. */
  on(name: string, listener: Listener | null): this {
    this._dispatch?.addEventTypes(EventDispatch.typeOf(name)).on(name, listener);
    return this;
  }

  /** Removes the listener of exactly this name. */
  off(name: string): this {
    this._dispatch?.on(name, null);
    return this;
  }

  fire(type: string, data?: unknown): this {
    this._dispatch?.fire(type, data);
    return this;
  }

  destroy(): void {
    this._dispatch?.destroy();
    this._dispatch = null;
  }
}

export default EventDispatcher;
