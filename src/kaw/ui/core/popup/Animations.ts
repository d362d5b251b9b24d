/** How a popup comes into sight and goes: by fading, unless its owner has something else. */
import assert from '../../../base/assert.ts';
import jQuery from '../../dom/jQuery.ts';

/** Moves the content root into sight, or out of it, and calls `done` once at the end. */
export type PopupAnimation = (
  $root: JQuery<HTMLElement>,
  duration: number | string,
  done: () => void,
) => void;

type Way = 'open' | 'close';

const fade: Record<Way, PopupAnimation> = {
  open: ($root, duration, done) => $root.stop(true, true).hide().fadeIn(duration, done),
  close: ($root, duration, done) => $root.stop(true, true).fadeOut(duration, done),
};

export class Animations {
  /** Milliseconds, or the name of a speed. */
  readonly durations: Record<Way, number | string> = { open: 'fast', close: 'fast' };

  private readonly _animations = { ...fade };
  /** Changes whenever one starts or is ended. */
  private _current = 0;

  /** Null leaves an animation as it is. */
  set(open: PopupAnimation | null, close: PopupAnimation | null): void {
    assert(open === null || typeof open === 'function', 'fnOpen must be a function');
    assert(close === null || typeof close === 'function', 'fnClose must be a function');
    if (typeof open === 'function') {
      this._animations.open = open;
    }
    if (typeof close === 'function') {
      this._animations.close = close;
    }
  }

  /** In milliseconds. What is absent or negative leaves a duration as it is. */
  setDurations(open?: number | null, close?: number | null): void {
    assert(isEmptyOrInteger(open), 'iOpenDuration must be null or an integer');
    assert(isEmptyOrInteger(close), 'iCloseDuration must be null or an integer');
    this.durations.open = this._getDuration('open', open);
    this.durations.close = this._getDuration('close', close);
  }

  private _getDuration(way: Way, given: number | null | undefined): number | string {
    return typeof given === 'number' && given >= 0 ? given : this.durations[way];
  }

  /** With a duration of 0, `done` is called at once. */
  play(
    way: Way,
    root: HTMLElement | null,
    given: number | null | undefined,
    done: () => void,
  ): void {
    const duration = this._getDuration(way, given);
    this.stop();
    if (duration === 0 || !root) {
      done();
      return;
    }

    const started = this._current;
    this._animations[way](jQuery(root), duration, () => {
      // an animation that was overtaken says nothing about the one that runs now
      if (started === this._current) {
        done();
      }
    });
  }

  /** The end of what is under way counts no more. */
  stop(): void {
    this._current += 1;
  }
}

function isEmptyOrInteger(value: unknown): boolean {
  return value === undefined || value === null || Number.isInteger(value);
}

export default Animations;
