import BaseHorizontalBar from './BaseHorizontalBar.ts';
import directions, { type Direction } from './plot/directions.ts';

/** Bars that lie, whatever `orientation` says. */
export class Bar extends BaseHorizontalBar {
  readonly look = { groupClass: 'v-bar', pointClass: 'v-datapoint v-morphable-datapoint' };

  override get direction(): Direction {
    return directions.LYING;
  }
}

export default Bar;
