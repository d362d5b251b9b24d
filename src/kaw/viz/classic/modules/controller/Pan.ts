/*
 * Hands a drag to the plots that can pan: the start fixes which plots take part, and the moves and
 * the end go to those same plots. The start point is kept so that a move can be held to one axis.
 */
import type { Point } from '../../../chart/components/contracts.ts';
import type { ModuleWith } from '../contract.ts';
import GestureController from './GestureController.ts';

type MovablePlot = ModuleWith<'parent' | 'panStart' | 'panMove' | 'panEnd'>;

/** Moves plots that have been zoomed. Points are on the screen. */
export class Pan extends GestureController {
  private _start: Point = { x: 0, y: 0 };
  private _moved: readonly MovablePlot[] = [];

  isZoomed(): boolean {
    return this._isEnabled() && this._plots('isZoomed').some((plot) => plot.isZoomed());
  }

  panStart(point: Point): void {
    this._start = point;
    this._moved = this._isEnabled() ? this._plots('panStart', 'panMove', 'panEnd') : [];
    for (const plot of this._moved) {
      plot.panStart(this._inPlot(plot, point));
    }
  }

  panMove({ x, y }: Point): void {
    const { orientation } = this.properties();
    // With orientation 'vertical', a drag from (10, 20) to (50, 60) reaches the plots as (10, 60).
    const point = {
      x: orientation === 'vertical' ? this._start.x : x,
      y: orientation === 'horizontal' ? this._start.y : y,
    };
    for (const plot of this._moved) {
      plot.panMove(this._inPlot(plot, point));
    }
  }

  panEnd(): void {
    for (const plot of this._moved) {
      plot.panEnd();
    }
    this._moved = [];
  }
}

export default Pan;
