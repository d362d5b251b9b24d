import type Behavior from './Behavior.ts';

const behaviors = new Map<string, Behavior>();

/** The behaviours of the process by id. Charts take the one named "default" unless they name another. */
const BehaviorManager = {
  /** The actions of a second behaviour under an id are merged into the first, without their hooks. */
  register(id: string, behavior: Behavior): void {
    const registered = behaviors.get(id) ?? behavior;

    for (const [actionId, action] of behavior.getAllActions()) {
      registered.getAllActions().set(actionId, action);
    }
    behaviors.set(id, registered);
  },

  unregister(id: string): void {
    behaviors.get(id)?.destroy();
    behaviors.delete(id);
  },

  has(id: string): boolean {
    return behaviors.has(id);
  },

  /** The registered behaviour itself. */
  get(id: string): Behavior | undefined {
    return behaviors.get(id);
  },
};

export default BehaviorManager;
