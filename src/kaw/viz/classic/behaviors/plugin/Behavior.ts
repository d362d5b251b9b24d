import Timers from '../../../../base/util/Timers.ts';
import ActionItem from '../../../framework/interaction/ActionItem.ts';
import type { Trigger } from '../../../framework/interaction/types.ts';
import EventDispatch from '../../base/EventDispatch.ts';

/** In milliseconds. Listeners hear of an event when its cause is over. */
const DELAY = 1;

/** Actions that an application adds to charts, by id, with events of their own. */
export class Behavior {
  _dispatch: EventDispatch | null = new EventDispatch();
  /** The latest come first. */
  _dispatchTypes: string[] = [];
  _actionItems = new Map<string, ActionItem>();
  private readonly _timers = new Timers();

  /** The actions alone. */
  clone(): Behavior {
    const copy = new Behavior();
    for (const [id, item] of this._actionItems) {
      copy.addAction(id, item.clone());
    }
    return copy;
  }

  exposeMoreEvents(...names: [readonly string[]] | string[]): this {
    const types = names.flat() as string[];

    this._dispatch?.addEventTypes(types);
    this._dispatchTypes = [...types, ...this._dispatchTypes];
    return this;
  }

  getDispatch(): EventDispatch | null {
    return this._dispatch;
  }

  dispatchEvent(name: string, payload?: unknown): void {
    if (this._dispatchTypes.includes(name)) {
      this._timers.start(() => this._dispatch?.[name](payload), DELAY);
    }
  }

  /** Takes the place of the action that has the id. What is no action is ignored. */
  addAction(id: string, item: ActionItem): this {
    if (item instanceof ActionItem) {
      this._tell(id, 'onBeforeUnregistered');
      this._actionItems.set(id, item);
      this._tell(id, 'onAfterRegistered');
    }
    return this;
  }

  getActionById(id: string): ActionItem | null {
    return this._actionItems.get(id) ?? null;
  }

  removeActionById(id: string): this {
    this._tell(id, 'onBeforeUnregistered');
    this._actionItems.delete(id);
    return this;
  }

  getAllActions(): Map<string, ActionItem> {
    return this._actionItems;
  }

  /** Runs an action on this behaviour. Answers what its last handler answers. */
  trigger(id: string, first?: unknown, second?: unknown): unknown {
    const handlers = this._actionItems.get(id)?.getHandler() ?? [];
    // biome-ignore lint/suspicious/noExplicitAny: handlers of classic charts take other arguments
    return handlers.map((handler: any) => handler.call(this, first, second)).at(-1);
  }

  destroy(): void {
    this._timers.stopAll();
    this._dispatch?.destroy();
    this._dispatch = null;
    for (const id of [...this._actionItems.keys()]) {
      this.removeActionById(id);
    }
  }

  private _tell(id: string, hook: 'onAfterRegistered' | 'onBeforeUnregistered'): void {
    const trigger: Trigger | null | undefined = this._actionItems.get(id)?.getTrigger();
    // biome-ignore lint/suspicious/noExplicitAny: hooks of classic charts run on this behaviour
    trigger?.[hook]?.call(this as any);
  }
}

export default Behavior;
