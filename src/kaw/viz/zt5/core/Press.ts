import { Timers } from '../../../base/util/Timers.ts';

const RELEASES = ['mouseup', 'touchend', 'touchcancel'];
/** In milliseconds. A dialog, for one, may keep the release from the page. */
const LONGEST = 2000;

/** Knows while the user presses an element, and tells when everybody has heard of the release. */
export class Press {
  isDown = false;
  private readonly _released: () => void;
  private readonly _timers = new Timers();

  constructor(released: () => void) {
    this._released = released;
  }

  begin(): void {
    this.end();
    this.isDown = true;
    for (const type of RELEASES) {
      document.addEventListener(type, this._release, true);
    }
    this._timers.restart('end', () => this._finish(), LONGEST);
  }

  /** Without a word. */
  end(): void {
    this.isDown = false;
    this._timers.stopAll();
    for (const type of RELEASES) {
      document.removeEventListener(type, this._release, true);
    }
  }

  private readonly _release = () => this._timers.restart('end', () => this._finish());

  private _finish(): void {
    this.end();
    this._released();
  }
}
export default Press;
