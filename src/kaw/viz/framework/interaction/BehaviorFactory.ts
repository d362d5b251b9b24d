import Behavior from './Behavior.ts';
import type { BehaviorTable } from './types.ts';

const BehaviorFactory = {
  /** Adds the rows of all tables, in order, to the target or to a new behaviour. Skips what is no table. */
  buildBehavior(tables: readonly BehaviorTable[], target?: Behavior): Behavior {
    const behavior = target instanceof Behavior ? target : new Behavior();

    for (const definition of [tables].flat().filter(Array.isArray).flat()) {
      behavior.addActionByDef(definition);
    }
    return behavior;
  },
};

export default BehaviorFactory;
