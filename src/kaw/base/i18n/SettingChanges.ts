import type { EventWith } from '../Event.ts';
import Eventing from '../Eventing.ts';

/**
 * Collects what the setters of a settings module change. Setters may call each other: the outermost
 * one announces all changes in one event, and nothing when there are none. What a listener changes is
 * announced after what it was told, so that all listeners hear of the changes in their order.
 */
export class SettingChanges<Changes extends object> {
  _eventing = new Eventing<{ change: Partial<Changes> }>();
  /** Exists only while a setter runs. */
  _pending: Partial<Changes> | undefined;
  /** The first of them is being announced. */
  _unannounced: Partial<Changes>[] = [];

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
      // those that were made before a failure count too
      if (Object.keys(changes).length > 0 && this._unannounced.push(changes) === 1) {
        this._announceNext();
      }
    }
  }

  /** Notes a new value; only the body of a setter may call this. */
  record<Name extends keyof Changes>(name: Name, value: Changes[Name]): void {
    this._pending![name] = value;
  }

  _announceNext(): void {
    try {
      this._eventing.fireEvent('change', this._unannounced[0]!);
    } finally {
      this._unannounced.shift();
      if (this._unannounced.length > 0) {
        this._announceNext();
      }
    }
  }
}

export default SettingChanges;
