/*
 * Turns the base box plot to the lying direction and changes nothing else.
 */
import BaseBoxplot from './BaseBoxplot.ts';
import directions, { type Direction } from './plot/directions.ts';

export class HorizontalBoxplot extends BaseBoxplot {
  override get direction(): Direction {
    return directions.LYING;
  }
}

export default HorizontalBoxplot;
