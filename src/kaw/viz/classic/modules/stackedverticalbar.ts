/*
 * Stacks that stand: only the direction and the time for motion are set here.
 */
import BaseStackedBar from './BaseStackedBar.ts';
import directions, { type Direction } from './plot/directions.ts';

export class StackedVerticalBar extends BaseStackedBar {
  override _totalIntervalTime = 800;

  override get direction(): Direction {
    return directions.STANDING;
  }
}

export default StackedVerticalBar;
