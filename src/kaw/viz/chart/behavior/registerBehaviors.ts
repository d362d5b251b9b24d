/*
 * Fills `BehaviorManager` with two behaviours under the ids from `Constants`, then the extension
 * behaviours, then those of each table in `AllBehaviors`. Importing the module registers nothing
 * here; that waits for a call of the exported function.
 */
import BehaviorFactory from '../../framework/interaction/BehaviorFactory.ts';
import BehaviorManager from '../../framework/interaction/BehaviorManager.ts';
import Constants from '../../framework/interaction/Constants.ts';
import AllBehaviors from './AllBehaviors.ts';
import DefaultBehavior from './DefaultBehavior.ts';
import ExtensionBehavior from './ExtensionBehavior.ts';
import TolvBehavior from './TolvBehavior.ts';

const { DEFAULT_BEHAVIOR_ID, NOHOVER_BEHAVIOR_ID } = Constants.BEHAVIOR;

/** Registers the behaviours that charts can run. The tables of the families join all of them. */
function registerBehaviors(): void {
  BehaviorManager.register(DEFAULT_BEHAVIOR_ID, BehaviorFactory.buildBehavior(DefaultBehavior));
  BehaviorManager.register(NOHOVER_BEHAVIOR_ID, BehaviorFactory.buildBehavior(TolvBehavior));
  ExtensionBehavior.register();

  for (const variants of AllBehaviors) {
    // Each entry is itself a list, spread so that its elements arrive as separate arguments.
    BehaviorManager.registerAll(...variants);
  }
}

export default registerBehaviors;
