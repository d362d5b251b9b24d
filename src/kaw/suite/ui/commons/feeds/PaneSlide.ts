import { Timers } from '../../../../base/util/Timers.ts';
import animation from '../../../../m/shared/animation.ts';

/** Until the panes stand where they start from, in milliseconds. */
const START_DELAY = 60;

/** Moves one pane of a feed tile out to the left, and the other one after it. */
export class PaneSlide {
  readonly _timers = new Timers();
  _giveUp: (() => void)[] = [];

  start(incoming: HTMLElement, outgoing: HTMLElement, onEnd: () => void): void {
    this.stop();
    place(incoming, 'Right');
    place(outgoing, 'Center');
    this._timers.start(() => {
      place(outgoing, 'Sliding', 'Left');
      place(incoming, 'Sliding', 'Center');

      let moving = 2;
      const end = () => {
        moving -= 1;
        if (moving === 0) {
          place(incoming, 'Center');
          place(outgoing, 'Hidden', 'Right');
          onEnd();
        }
      };
      this._giveUp = [incoming, outgoing].map((pane) => animation.whenEnded(pane, end));
    }, START_DELAY);
  }

  stop(): void {
    this._timers.stopAll();
    for (const giveUp of this._giveUp.splice(0)) {
      giveUp();
    }
  }
}
export default PaneSlide;

function place(pane: HTMLElement, ...places: string[]): void {
  for (const name of ['Hidden', 'Right', 'Center', 'Left', 'Sliding']) {
    pane.classList.toggle(`kawSuiteFTItem${name}`, places.includes(name));
  }
}
