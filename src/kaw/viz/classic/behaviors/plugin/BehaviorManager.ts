import Behavior from './Behavior.ts';

/** The behaviours of applications by id. Every chart has the actions of the one named "default". */
class BehaviorRegistry {
  private readonly _records = new Map<string, { bhr: Behavior; updated: boolean }>();

  /** An unknown id gets an empty behaviour that is not registered. */
  get(id: string): Behavior {
    const record = this._records.get(id);
    if (!record) {
      return new Behavior();
    }
    record.updated = false;
    return record.bhr;
  }

  has(id: string): boolean {
    return this._records.has(id);
  }

  /** Whether the behaviour has been registered since it was last asked for. */
  hasUpdate(id: string): boolean {
    return this._records.get(id)?.updated ?? false;
  }

  /** Ends another behaviour that has the id. */
  register(id: string, behavior: Behavior): this {
    if (behavior instanceof Behavior) {
      const present = this._records.get(id)?.bhr;
      if (present !== behavior) {
        present?.destroy();
      }
      this._records.set(id, { bhr: behavior, updated: true });
    }
    return this;
  }

  unregister(id: string): this {
    this._records.get(id)?.bhr.destroy();
    this._records.delete(id);
    return this;
  }
}

const BehaviorManager = new BehaviorRegistry();

export default BehaviorManager;
