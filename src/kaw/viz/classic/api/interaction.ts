import BehaviorManager from '../behaviors/plugin/BehaviorManager.ts';
import Behavior from './interaction/Behavior.ts';

/** Adds behaviours of applications to classic charts. */
const interaction = {
  Behavior,

  /** Takes the place of the one that has its id. One without an id is ignored. */
  add(behavior?: Behavior | null): void {
    if (behavior?.id) {
      BehaviorManager.register(behavior.id, behavior.getBehavior());
    }
  },

  remove(id: string): void {
    BehaviorManager.unregister(id);
  },

  /** Changing it changes the registered behaviour. */
  getBehaviorById(id: string): Behavior | null {
    return BehaviorManager.has(id)
      ? Object.assign(new Behavior({ id }), { _sdkBehavior: BehaviorManager.get(id) })
      : null;
  },
};

export default interaction;
