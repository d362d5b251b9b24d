import ActionItem from './ActionItem.ts';
import ActionItemUtil from './ActionItemUtil.ts';
import type { LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';
import type { BehaviorDefinition, TriggerHooks } from './types.ts';

/** A set of actions by id. Each chart works on its own clone of a registered one. */
export class Behavior {
  private readonly _actions = new Map<string, ActionItem>();

  /** A definition of a function that names no trigger is left out. */
  addActionByDef(definition: BehaviorDefinition): this {
    if (definition.handlerType === 'class') {
      ActionItemUtil.createActionItems(this, definition);
    } else if (definition.triggerEvent) {
      this.addAction(definition.id, new ActionItem(definition));
    }
    return this;
  }

  /** An action of the same id is replaced, and its place is kept. What is no action is ignored. */
  addAction(id: string, action: ActionItem): this {
    if (action instanceof ActionItem) {
      this._tell(id, 'onBeforeUnregistered');
      this._actions.set(id, action);
      this._tell(id, 'onAfterRegistered');
    }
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

  /** Runs one action. Answers what its last handler answers. */
  trigger(id: string, event: LogicalEvent, service: InteractionService): unknown {
    return this._actions.get(id)?.run(event, service, id);
  }

  /** What a hook adds to the copy meanwhile is not replaced. */
  clone(): Behavior {
    const copy = new Behavior();
    for (const [id, action] of this._actions) {
      if (!copy._actions.has(id)) {
        copy.addAction(id, action.clone());
      }
    }
    return copy;
  }

  destroy(): void {
    for (const id of this._actions.keys()) {
      this.removeActionById(id);
    }
  }

  private _tell(id: string, hook: keyof TriggerHooks): void {
    for (const trigger of this._actions.get(id)?.getTriggers() ?? []) {
      trigger[hook]?.call(this);
    }
  }
}

export default Behavior;
