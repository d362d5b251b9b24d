import BaseStackedBar from './BaseStackedBar.ts';
import directions, { type Direction } from './plot/directions.ts';

/** Stacks that lie, whatever `orientation` says. */
export class StackedBar extends BaseStackedBar {
  override get direction(): Direction {
    return directions.LYING;
  }
}

export default StackedBar;
