import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import createDispatcher, { type Dispatcher, type Trigger } from '../svg/createDispatcher.ts';

/** Named events of an object that can get more of them. The member of each name raises the event. */
export class EventDispatch {
  // biome-ignore lint/suspicious/noExplicitAny: raises the event of that name
  [type: string]: any;
  _edp_dispatch: Dispatcher | null;

  constructor(names: readonly string[] = []) {
    this._edp_dispatch = createDispatcher(...names);
    Object.assign(this, triggersOf(this._edp_dispatch));
  }

  addEventTypes(names: readonly string[]): this {
    const triggers = triggersOf(createDispatcher(...names));
    Object.assign(this, triggers);
    Object.assign(this._edp_dispatch!, triggers);
    return this;
  }

  /** Listens under a name, "type" or "type.namespace". A name has one listener; null removes it. */
  on(name: string, listener: Listener | null): Dispatcher | undefined {
    return this._edp_dispatch?.on(name, listener);
  }

  /** An event that is raised afterwards reaches nobody. */
  destroy(): void {
    for (const trigger of Object.values(triggersOf(this._edp_dispatch))) {
      trigger.destroy();
    }
    this._edp_dispatch = null;
  }
}

function triggersOf(dispatcher: Dispatcher | null): Record<string, Trigger> {
  const { on: _on, ...triggers } = dispatcher ?? {};
  return triggers as Record<string, Trigger>;
}

export default EventDispatch;
