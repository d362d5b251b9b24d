import EngineBehavior from '../../framework/interaction/Behavior.ts';
import type { BehaviorDefinition } from '../../framework/interaction/types.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

/** `trigger` is another name for `triggerEvent`. */
export type ActionDefinition = Partial<BehaviorDefinition> & {
  trigger?: BehaviorDefinition['triggerEvent'];
};

/** `kaw.viz.api.interaction.Behavior`: a named set of actions that an application puts together. */
export class Behavior {
  id: string;
  _behavior = new EngineBehavior();

  constructor(options?: { id?: string }) {
    this.id = options?.id ?? '';
  }

  /** Replaces an action of the same id. */
  add(definition: ActionDefinition): void {
    if (!definition) {
      warnOfMisuse();
      return;
    }
    if (definition.trigger && !definition.triggerEvent) {
      Object.assign(definition, { triggerEvent: definition.trigger });
    }
    this._behavior.addActionByDef(definition as BehaviorDefinition);
  }

  remove(id: string): void {
    this._behavior.removeActionById(id);
  }
}

export default Behavior;
