/*
 * Gathers action definitions under one id, turning each into an engine `ActionItem` inside a
 * single plugin behaviour that is handed out for registration.
 */
import type { ActionDefinition } from '../../../api/interaction/Behavior.ts';
import warnOfMisuse from '../../../api/warnOfMisuse.ts';
import ActionItem from '../../../framework/interaction/ActionItem.ts';
import type { FunctionDefinition } from '../../../framework/interaction/types.ts';
import PluginBehavior from '../../behaviors/plugin/Behavior.ts';

/** A named set of actions that an application puts together for classic charts. */
export class Behavior {
  id: string;
  _sdkBehavior = new PluginBehavior();

  constructor(options?: { id?: string }) {
    this.id = options?.id ?? '';
  }

  /** Replaces an action of the same id. */
  add(definition: ActionDefinition): void {
    if (!definition?.id) {
      warnOfMisuse();
      return;
    }
    // `trigger` stands in only when `triggerEvent` is undefined: with both given, `triggerEvent`
    // wins and `trigger` is dropped.
    const {
      id,
      trigger,
      triggerEvent = trigger,
      handler,
      destroy,
    } = definition as FunctionDefinition & ActionDefinition;
    this._sdkBehavior.addAction(
      id,
      new ActionItem({ triggerEvent, handler, destroy } as FunctionDefinition),
    );
  }

  remove(id: string): void {
    this._sdkBehavior.removeActionById(id);
  }

  /**
   * Hands out the live object, not a copy, so a later `add` or `remove` here also reaches whoever
   * holds it.
   */
  getBehavior(): PluginBehavior {
    return this._sdkBehavior;
  }
}

export default Behavior;
