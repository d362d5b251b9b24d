import capabilities from '../core/capabilities.ts';
import Behavior from './Behavior.ts';
import BehaviorFactory from './BehaviorFactory.ts';
import Constants from './Constants.ts';
import type { BehaviorTable } from './types.ts';

const { DEFAULT_BEHAVIOR_ID, NOHOVER_BEHAVIOR_ID } = Constants.BEHAVIOR;

/**
 * The behaviours of the process by id. Charts take the one named "default" unless they name another. A
 * chart that is drawn as an image has none, so the built-in ones come with the first question.
 */
class BehaviorRegistry {
  private readonly _registered = new Map<string, Behavior>();
  private _hasBuiltIn = false;
  private readonly _updated = new Set<string>();
  private readonly _extensionTypes: string[] = [];

  /** The registered behaviour itself. Else the fallback, be it null; without one an empty behaviour. */
  get(id: string): Behavior;
  get<T>(id: string, fallback: T): Behavior | T;
  get(id: string, ...fallback: unknown[]): unknown {
    this._updated.delete(id);
    return this._behaviors.get(id) ?? (fallback.length > 0 ? fallback[0] : new Behavior());
  }

  has(id: string): boolean {
    return this._behaviors.has(id);
  }

  /** Whether something has been registered under the id since it was last asked for. */
  hasUpdate(id: string): boolean {
    return this._updated.has(id);
  }

  /** The actions of a second behaviour under an id are merged into the first, without their hooks. */
  register(id: string, behavior: Behavior): this {
    if (!(behavior instanceof Behavior)) {
      return this;
    }

    const actions = this._behaviors.get(id)?.getAllActions();
    if (actions?.size) {
      for (const [actionId, action] of behavior.getAllActions()) {
        actions.set(actionId, action);
      }
    } else {
      this._behaviors.set(id, behavior);
    }
    this._updated.add(id);
    return this;
  }

  /** Adds a table to the default behaviour, to those of extensions, and to the one without hover. */
  registerAll(table: BehaviorTable, noHoverTable = table): this {
    for (const id of [DEFAULT_BEHAVIOR_ID, ...this._extensionTypes]) {
      this.register(id, BehaviorFactory.buildBehavior([table]));
    }
    return this.register(NOHOVER_BEHAVIOR_ID, BehaviorFactory.buildBehavior([noHoverTable]));
  }

  /** From now on `registerAll` feeds this id too. */
  addBehaviorType(id: string): this {
    this._extensionTypes.push(id);
    return this;
  }

  unregister(id: string): this {
    this._behaviors.get(id)?.destroy();
    this._behaviors.delete(id);
    this._updated.delete(id);
    return this;
  }

  private get _behaviors(): Map<string, Behavior> {
    if (capabilities.registerBehaviors && !this._hasBuiltIn) {
      this._hasBuiltIn = true;
      capabilities.registerBehaviors();
    }
    return this._registered;
  }
}

const BehaviorManager = new BehaviorRegistry();

export default BehaviorManager;
