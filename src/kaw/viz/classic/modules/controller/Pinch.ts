/*
 * Turns the states of a gesture detector into pinchBegan, pinch and pinchEnd calls on plots. The
 * first state picks the plots whose area holds all fingers and keeps them with that area; the
 * later steps and the end work on this list alone. Plots are told the factor between two steps,
 * not the total scale. The finger marks go on the chart of the first plot in the list.
 */
import Geometry, { type Box } from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import Analyzer from '../../base/utils/log/Analyzer.ts';
import PinchGestureDetector from '../../mvc/PinchGestureDetector.ts';
import BoundingBox from '../../util/BoundingBox.ts';
import type { ModuleWith } from '../contract.ts';
import GestureController from './GestureController.ts';
import markFingers from './markFingers.ts';

interface Participant {
  plot: ModuleWith<'parent' | 'pinchBegan' | 'pinch' | 'pinchEnd'>;
  /** In the window. */
  area: Box;
}

const { Began, Changed } = PinchGestureDetector.TransitionState;

/** Has two fingers zoom the plots on which they lie. */
export class Pinch extends GestureController {
  private _detector: PinchGestureDetector | null = null;
  private _participants: readonly Participant[] = [];
  /** Since the start, at the last step. */
  private _scale = 1;

  /** Begins to watch the chart. It can be called after every drawing. */
  registerEvent(): void {
    const { eventManager } = this._context;

    // An existing detector stops repeated calls from adding a second one. If pinching is disabled
    // at the first call, a later one can still add it.
    if (!this._detector && eventManager && this._isEnabled()) {
      this._detector = new PinchGestureDetector();
      this._detector.addGestureAction((detector) => this._follow(detector));
      eventManager.addGestureDetector(this._detector);
    }
  }

  override destroy(): void {
    this._detector?.enable(false);
    this._participants = [];
    super.destroy();
  }

  private _follow(detector: PinchGestureDetector): void {
    if (detector.state === Began) {
      Analyzer.profile('Interaction:Pinch_start', () => this._begin(detector));
    } else if (detector.state === Changed) {
      this._step(detector);
    } else {
      // Every state but Began and Changed ends the pinch.
      Analyzer.profile('Interaction:Pinch_end', () => this._end());
    }
  }

  private _begin(detector: PinchGestureDetector): void {
    const origin = originOf(detector);
    const middle = moved(detector.globalLocOfGesture()!, origin);
    const { orientation = 'both' } = this.properties();

    this._scale = rounded(detector.scale());
    // Areas are measured once, before any plot is told of the pinch, and the later steps test the
    // fingers against these same boxes.
    this._participants = (this._isEnabled() ? this._plots('pinchBegan', 'pinch', 'pinchEnd') : [])
      .map((plot) => ({ plot, area: areaOf(plot) }))
      .filter(({ area }) => isOn(area, detector));
    this._mark(detector);
    for (const { plot, area } of this._participants) {
      // The middle is taken relative to the area's corner: at x 300 in the window, over an area
      // that begins at 120, it becomes 180.
      const point = this._inPlot(plot, moved(middle, { x: -area.x, y: -area.y }));
      plot.pinchBegan({ point, pinchProperties: { orientation } });
    }
  }

  private _step(detector: PinchGestureDetector): void {
    const scale = rounded(detector.scale());
    // Going from a total of 1.2 to 1.5 gives the factor 1.25. The total is what is stored, so the
    // rounding of one factor does not carry into the next.
    const factor = rounded(scale / this._scale);
    this._scale = scale;

    this._mark(detector);
    for (const { plot, area } of this._participants) {
      // A plot that a finger has left misses this step. The stored scale moves on regardless, so
      // the missed factor is not made up when the finger returns.
      if (isOn(area, detector)) {
        plot.pinch({ scale: factor });
      }
    }
  }

  private _mark(detector?: PinchGestureDetector): void {
    const plot = this._participants[0]?.plot.parent()?.node() as SVGElement | undefined;
    const chart = plot?.ownerSVGElement;

    if (chart) {
      markFingers(chart, detector ? fingersOf(detector) : []);
    }
  }

  private _end(): void {
    const participants = this._participants;

    // The marks are found through the first participant, so they must go before the list is
    // emptied.
    this._mark();
    this._participants = [];
    for (const { plot } of participants) {
      plot.pinchEnd();
    }
  }
}

/** Whether all fingers are. */
function isOn(area: Box, detector: PinchGestureDetector): boolean {
  return fingersOf(detector).every((point) => BoundingBox.contains(area, point));
}

function fingersOf(detector: PinchGestureDetector): Point[] {
  const origin = originOf(detector);
  return detector.involvedTouchePoints().map((point) => moved(point, origin));
}

/** From where the detector counts, in the window. */
function originOf({ watchedComponent }: PinchGestureDetector): Point {
  return Geometry.boxOf(watchedComponent!.container);
}

/** The plot's own coordinates begin at its corner. */
function areaOf(plot: ModuleWith<'parent'>): Box {
  return Geometry.boxOf(plot.parent()!.select('.v-bound').node()!);
}

function moved(point: Point, by: Point): Point {
  return { x: point.x + by.x, y: point.y + by.y };
}

function rounded(value: number): number {
  return Math.round(value * 100) / 100;
}

export default Pinch;
