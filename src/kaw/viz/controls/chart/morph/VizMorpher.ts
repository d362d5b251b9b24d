import jQuery from '../../../../ui/dom/jQuery.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import className from '../../common/utils/className.ts';
import ColorMorpher from './morphers/ColorMorpher.ts';
import LineMorpher from './morphers/LineMorpher.ts';
import PathMorpher from './morphers/PathMorpher.ts';
import RectMorpher from './morphers/RectMorpher.ts';
import type { ShapeMorpher } from './morphers/ShapeMorpher.ts';
import TextMorpher from './morphers/TextMorpher.ts';
import TransformMorpher from './morphers/TransformMorpher.ts';
import ShapeCollector from './ShapeCollector.ts';
import ShapeMapper from './ShapeMapper.ts';
import SVGShapeMetadata from './utils/SVGShapeMetadata.ts';
import VizShapesHolder, { type ShapePair } from './vo/VizShapesHolder.ts';

type Wrapped = JQuery<HTMLElement>;

const DEFAULT_DURATION = 1000;
const MOST = { path: 200, rect: 300, all: 400 };

const morphers: readonly ShapeMorpher[] = [
  ColorMorpher,
  LineMorpher,
  RectMorpher,
  PathMorpher,
  TransformMorpher,
  TextMorpher,
];

/**
 * Has a new chart grow out of the one before, on a layer that lies over both. Between two morphs the
 * layer holds a picture of the present chart, which the next one starts from.
 */
export class VizMorpher {
  static {
    className(this, 'kaw.viz.controls.chart.morph.VizMorpher');
  }

  readonly _vizDiv: Wrapped;
  readonly _morphDiv: Wrapped;
  _currentVizType = '';
  _currentVizShapesHolder = new VizShapesHolder();
  _tween: JQuery<{ percentage: number }> | null = null;

  /** Takes elements or their ids. */
  constructor(chart: HTMLElement | string, layer: HTMLElement | string) {
    this._vizDiv = elementOf(chart);
    this._morphDiv = elementOf(layer);
  }

  isPlaying(): boolean {
    return this._tween !== null;
  }

  getCurrentVizType(): string {
    return this._currentVizType;
  }

  /** Goes from the chart before to the one that is drawn now. One that is overtaken never tells its end. */
  morphVizType(type?: string | null, duration?: number | null, done?: (() => void) | null): void {
    const time = typeof duration === 'number' ? duration : DEFAULT_DURATION;
    this.stop();

    const shapes = collect(this._vizDiv[0]);
    const pairs = canMorph(shapes) ? this._pair(shapes) : [];
    if (pairs.length === 0) {
      shapes.empty();
    }
    this._hold(type, shapes);

    const finish = () => {
      this._tween = null;
      this.showMorphing(false, true);
      done?.();
    };
    if (pairs.length > 0 && time > 0) {
      this._draw(pairs, 0);
      this.showMorphing(true, false);
      this._startMorphShapes(pairs, time, finish);
    } else {
      this._draw(pairs, 100);
      finish();
    }
  }

  /** Ends a running morph at once. */
  stop(): void {
    if (this._tween) {
      this._tween.stop();
      this._tween = null;
      this.showMorphing(false, true);
    }
  }

  showMorphing(showsLayer: boolean, showsChart: boolean): void {
    this._morphDiv.css('display', showsLayer ? '' : 'none');
    this._vizDiv.css('visibility', showsChart ? 'visible' : 'hidden');
  }

  /** Empties the layer, and answers where to draw now. */
  resetMorphSvg(): SVGSVGElement {
    const size = { width: this._vizDiv.width() ?? 0, height: this._vizDiv.height() ?? 0 };
    const host$ = jQuery<HTMLElement>('<div></div>').css({ overflow: 'hidden', ...size });
    const svg = SVG.createSVGNode('svg');
    const chart = this._vizDiv[0]?.querySelector('svg');

    // what the styles of the chart hold for holds for the copies too
    if (chart) {
      host$.addClass(`vc-morph-svg-host ${chart.parentElement?.className}`);
    }
    for (const [name, value] of Object.entries(size)) {
      svg.setAttribute(name, String(value));
    }
    this._morphDiv.empty().append(host$.append(svg));
    return svg;
  }

  /** Draws one moment between the chart before and the present one. */
  testDrawShapes(type: string, percentage: number): void {
    const shapes = ShapeCollector.getShapes(this._vizDiv[0]);
    this._draw(this._pair(shapes), percentage);
    this._hold(type, shapes);
  }

  _startMorphShapes(pairs: readonly ShapePair[], duration: number, done: () => void): void {
    const step = (percentage: number) => this._applyMorphers(pairs, percentage);
    this._tween = jQuery({ percentage: 1 }).animate(
      { percentage: 100 },
      { duration, easing: 'swing', step, complete: done },
    );
  }

  _applyMorphers(pairs: readonly ShapePair[], percentage: number): void {
    for (const { from, to, display } of pairs) {
      for (const morpher of morphers) {
        morpher.svg(from, to, display, percentage);
      }
    }
  }

  private _pair(shapes: VizShapesHolder): ShapePair[] {
    ShapeMapper.map(shapes, this._currentVizShapesHolder);
    return shapes.allByOrder();
  }

  private _hold(type: string | null | undefined, shapes: VizShapesHolder): void {
    this._currentVizType = typeof type === 'string' ? type : this._currentVizType;
    this._currentVizShapesHolder = shapes;
  }

  private _draw(pairs: readonly ShapePair[], percentage: number): void {
    const svg = this.resetMorphSvg();
    for (const pair of pairs.filter(({ to }) => to)) {
      pair.display = SVGShapeMetadata.clone(pair.to!.cloneNode(true) as Element, pair.to!);
      svg.append(pair.display);
    }
    if (percentage !== 100) {
      this._applyMorphers(pairs, percentage);
    }
  }
}
export default VizMorpher;

function elementOf(element: HTMLElement | string): Wrapped {
  return typeof element === 'string'
    ? jQuery<HTMLElement>(element.startsWith('#') ? element : `#${element}`)
    : jQuery<HTMLElement>(element);
}

/** More data points than can move are not worth a copy. */
function collect(chart: Element): VizShapesHolder {
  const isDense = chart.querySelectorAll('.v-datapoint').length > MOST.all;
  return isDense ? new VizShapesHolder() : ShapeCollector.getShapes(chart);
}

/** A chart of too many shapes would stutter. */
function canMorph(shapes: VizShapesHolder): boolean {
  const byType = shapes.toShapesBySvgType();
  return (
    byType.all.length > shapes.backgrounds.length &&
    Object.entries(MOST).every(([type, most]) => (byType[type]?.length ?? 0) <= most)
  );
}
