import type { EventWith } from '../Event.ts';
import Eventing from '../Eventing.ts';

/**
 * Collects what the setters of a settings module change. Setters may call each other: the outermost
 * one announces all changes in one event, and nothing when there are none.
 */
export class SettingChanges<Changes extends object> {
  _eventing = new Eventing<{ change: Partial<Changes> }>();
  /** Exists only while a setter runs. */
  _pending: Partial<Changes> | undefined;

  attachChange(listener: (event: EventWith<Partial<Changes>>) => void): void {
    this._eventing.attachEvent('change', listener);
  }

  detachChange(listener: (event: EventWith<Partial<Changes>>) => void): void {
    this._eventing.detachEvent('change', listener);
  }

  /** Runs the body of a setter. */
  collect(setter: () => void): void {
    if (this._pending) {
      setter();
      return;
    }
    const changes: Partial<Changes> = {};
    this._pending = changes;
    try {
      setter();
    } finally {
      // first of all, so that the changes of a listener get an event of their own
      this._pending = undefined;
    }
    if (Object.keys(changes).length > 0) {
      this._eventing.fireEvent('change', changes);
    }
  }

  /** Notes a new value; only the body of a setter may call this. */
  record<Name extends keyof Changes>(name: Name, value: Changes[Name]): void {
    this._pending![name] = value;
  }
}

export default SettingChanges;
