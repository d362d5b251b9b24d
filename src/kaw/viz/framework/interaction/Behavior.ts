import type { BehaviorDefinition } from './ActionItem.ts';
import ActionItem from './ActionItem.ts';

/** A set of actions by id. Each chart works on its own clone of a registered one. */
export class Behavior {
  private readonly _actions = new Map<string, ActionItem>();

  addActionByDef(definition: BehaviorDefinition): this {
    return this.addAction(definition.id, new ActionItem(definition));
  }

  /** An action of the same id is replaced, and its place is kept. */
  addAction(id: string, action: ActionItem): this {
    this._tell(id, 'onBeforeUnregistered');
    this._actions.set(id, action);
    this._tell(id, 'onAfterRegistered');
    return this;
  }

  getActionById(id: string): ActionItem | null {
    return this._actions.get(id) ?? null;
  }

  removeActionById(id: string): this {
    this._tell(id, 'onBeforeUnregistered');
    this._actions.delete(id);
    return this;
  }

  /** The behaviour's own map. */
  getAllActions(): Map<string, ActionItem> {
    return this._actions;
  }

  clone(): Behavior {
    const copy = new Behavior();
    for (const [id, action] of this._actions) {
      copy.addAction(id, action.clone());
    }
    return copy;
  }

  destroy(): void {
    for (const id of this._actions.keys()) {
      this.removeActionById(id);
    }
  }

  private _tell(id: string, hook: 'onAfterRegistered' | 'onBeforeUnregistered'): void {
    for (const { trigger } of this._actions.get(id)?.routes ?? []) {
      trigger[hook]?.call(this);
    }
  }
}

export default Behavior;
