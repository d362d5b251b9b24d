import BehaviorManager from '../framework/interaction/BehaviorManager.ts';
import Behavior from './interaction/Behavior.ts';

/** `kaw.viz.api.interaction`: the behaviours that a chart can name in "interaction.behaviorType". */
const interaction = {
  Behavior,

  /** Its actions join those that are registered under its id. One without an id is ignored. */
  add(behavior: Behavior): void {
    if (behavior?.id) {
      BehaviorManager.register(behavior.id, behavior._behavior);
    }
  },

  remove(id: string): void {
    BehaviorManager.unregister(id);
  },

  /** A copy: changing it leaves the registered behaviour as it is. */
  getBehaviorById(id: string): Behavior | null {
    const registered = BehaviorManager.get(id, null);
    return registered
      ? Object.assign(new Behavior({ id }), { _behavior: registered.clone() })
      : null;
  },
};

export default interaction;
