/**
 * Calls its listeners again and again, with one timer for all of them. It rests while there is no
 * listener and while nothing goes on in the page. The module's own trigger is there for everybody.
 */
import attempt from '../../base/util/attempt.ts';
import ActivityTracker from './ActivityTracker.ts';

// biome-ignore lint/suspicious/noExplicitAny: a listener says itself what it runs on
export type IntervalListener = (this: any) => void;

const SHARED_INTERVAL = 200;

export class IntervalTrigger {
  static _shared: IntervalTrigger | undefined;

  static addListener(callback: IntervalListener, listener?: object): void {
    IntervalTrigger._shared ??= new IntervalTrigger(SHARED_INTERVAL);
    IntervalTrigger._shared.addListener(callback, listener);
  }

  static removeListener(callback: IntervalListener, listener?: object): void {
    IntervalTrigger._shared?.removeListener(callback, listener);
  }

  /** Milliseconds between two calls. */
  _interval: number;
  _listeners: { callback: IntervalListener; listener: object | undefined }[] = [];
  _timer: number | undefined;
  _isSleeping = false;

  constructor(interval: number) {
    this._interval = interval;
  }

  /** The callback runs with the listener as its receiver. Adding it twice has no effect. */
  addListener(callback: IntervalListener, listener?: object): void {
    if (this._indexOf(callback, listener) < 0) {
      this._listeners.push({ callback, listener });
      this._schedule();
    }
  }

  removeListener(callback: IntervalListener, listener?: object): void {
    const index = this._indexOf(callback, listener);
    if (index >= 0) {
      this._listeners.splice(index, 1);
    }
    if (this._listeners.length === 0) {
      clearTimeout(this._timer);
      this._timer = undefined;
    }
  }

  _indexOf(callback: IntervalListener, listener?: object): number {
    return this._listeners.findIndex(
      (entry) => entry.callback === callback && entry.listener === listener,
    );
  }

  _schedule(): void {
    if (this._timer === undefined && !this._isSleeping && this._listeners.length > 0) {
      this._timer = window.setTimeout(() => this._trigger(), this._interval);
    }
  }

  _trigger(): void {
    this._timer = undefined;
    for (const { callback, listener } of [...this._listeners]) {
      attempt(() => callback.call(listener), 'A listener failed', 'kaw.ui.core.IntervalTrigger');
    }

    if (ActivityTracker.isActive()) {
      this._schedule();
    } else {
      this._isSleeping = true;
      ActivityTracker.sleep(() => {
        this._isSleeping = false;
        this._schedule();
      });
    }
  }
}

export default IntervalTrigger;
