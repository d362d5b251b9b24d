/*
 * Moves a player on from slice to slice and tells it when it starts, pauses or stops. One handler
 * serves both the chart's update event and a timeout: it steps once LEAST_INTERVAL has passed
 * since the last step, and else sets a timeout unless one is waiting.
 */
import type { PlayControl } from './PlayControl.ts';
import PlayControlEvent from './PlayControlEvent.ts';

const { UPDATE_CHART_COMPLETE } = PlayControlEvent;
/** Between two steps, in milliseconds. */
const LEAST_INTERVAL = 800;

/** Paces a play control: the next step waits for the chart, and for the interval. */
export class PlayTimer {
  private readonly _player: PlayControl;
  private _lastUpdateTstmp = 0;
  private _t: ReturnType<typeof setTimeout> | undefined;

  constructor(player: PlayControl) {
    this._player = player;
  }

  /** The present slice shows as long as any other. */
  start(): void {
    this._player._start();
    this._lastUpdateTstmp = Date.now();
    if (!this._player.hasEventListener(UPDATE_CHART_COMPLETE, this._playerUpdateHandler)) {
      this._player.addEventListener(UPDATE_CHART_COMPLETE, this._playerUpdateHandler);
    }
    this._playerUpdateHandler();
  }

  pause(): void {
    this._rest();
    this._player._pause();
  }

  stop(): void {
    // Pausing clears the timeout and the listener; the state it sets is then replaced by stopped.
    this.pause();
    this._player._stop();
  }

  destroy(): void {
    // Unlike pause, this does not call the player back, whose controls are about to go.
    this._rest();
  }

  private _rest(): void {
    clearTimeout(this._t);
    this._t = undefined;
    this._player.removeEventListener(UPDATE_CHART_COMPLETE, this._playerUpdateHandler);
  }

  private readonly _playerUpdateHandler = (): void => {
    const now = Date.now();
    const elapsed = now - this._lastUpdateTstmp;
    if (elapsed >= LEAST_INTERVAL) {
      // Noted before the step, so that an update during the step is measured from this one.
      this._lastUpdateTstmp = now;
      this._player._progressing();
    } else if (this._t === undefined) {
      this._t = setTimeout(() => {
        this._t = undefined;
        this._playerUpdateHandler();
      }, elapsed);
    }
  };
}
export default PlayTimer;
