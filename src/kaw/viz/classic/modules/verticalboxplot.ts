/*
 * Takes everything from the box plot's base and only answers the standing direction.
 */
import BaseBoxplot from './BaseBoxplot.ts';
import directions, { type Direction } from './plot/directions.ts';

export class VerticalBoxplot extends BaseBoxplot {
  override get direction(): Direction {
    return directions.STANDING;
  }
}

export default VerticalBoxplot;
