/*
 * Turns the horizontal bar's base upright by answering the standing direction, and names its own
 * classes for groups and points.
 */
import BaseHorizontalBar from './BaseHorizontalBar.ts';
import directions, { type Direction } from './plot/directions.ts';

/** Columns. */
export class VerticalBar extends BaseHorizontalBar {
  readonly look = { groupClass: 'v-column', pointClass: () => 'v-datapoint' };

  override get direction(): Direction {
    return directions.STANDING;
  }
}

export default VerticalBar;
