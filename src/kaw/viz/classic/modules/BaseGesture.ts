import type { Size } from '../../../ui/dom/Geometry.ts';
import type { Point } from '../../chart/components/contracts.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { LabelColumn } from '../data/types.ts';
import type { ContinuousScale, Interval } from '../svg/continuousScale.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';
import type { ModuleContext, ResolvedModuleManifest } from './contract.ts';
import BasePlot from './plot/BasePlot.ts';
import directions, { type Direction } from './plot/directions.ts';
import PlotGestures, { type PinchStart, type StretchableScales } from './plot/PlotGestures.ts';
import scaleValueAxes, { type Gap } from './plot/scaleValueAxes.ts';
import ValueAxis, { type DataRange } from './plot/ValueAxis.ts';

type Scale = ContinuousScale | OrdinalScale;

const TITLE_SEPARATOR = ' & ';

/** The base of plots that draw between a category axis and one or two value axes. */
export abstract class BaseGesture extends BasePlot {
  _categoryScale: OrdinalScale = scale.ordinal();
  _valueAxis1 = new ValueAxis();
  _valueAxis2 = new ValueAxis();
  /** Takes the place of the category scale where a plot has another one across its values. */
  _dimensionScale: OrdinalScale | null = null;
  /** Values belong to the second axis too. */
  _isDualAxis = false;
  _gapObj?: Gap;
  private readonly _gestures = new PlotGestures({
    size: () => this.size() as Size,
    scales: () => this.stretchableScales(),
    shapes: () => this._datashapesgroup,
    redraw: () => this.render(this._rootSelection!, { isPinching: true }),
    fire: (event, payload) => this.dispatch()?.[event](...(payload ? [payload] : [])),
  });

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    this._exposeMoreEvents(['scale', 'stretch', 'stretchEnd']);
  }

  get direction(): Direction {
    return directions.of(this._props.orientation);
  }

  abstract countCategories(): number;

  /** Values are shares of their stack. */
  isPercentage(): boolean {
    return this._props.mode === 'percentage';
  }

  /** The data is read anew for another mode. */
  override properties(values?: PropertyTree | null): unknown {
    const wasPercentage = this.isPercentage();
    const result = super.properties(values);

    if (this._data && this.isPercentage() !== wasPercentage) {
      this.data(this._data);
    }
    return result;
  }

  /** A band for each category, and the scales of the values. */
  makeScales(): void {
    const size = { width: this._width ?? 0, height: this._height ?? 0 };
    const { thickness, valueRange } = this.direction;
    // shares reach up to their whole, whatever the values are
    const { minPriValue, maxPriValue, minSecValue, maxSecValue } = this.isPercentage()
      ? {}
      : this._props;

    this._valueAxis1.reach = reachOf(minPriValue, maxPriValue);
    this._valueAxis2.reach = reachOf(minSecValue, maxSecValue);
    this._categoryScale = scale
      .ordinal()
      .domain([...new Array(this.countCategories()).keys()])
      .rangeBands([0, size[thickness]]);
    scaleValueAxes(
      [this._valueAxis1, this._valueAxis2],
      valueRange(size),
      this._isDualAxis,
      this._gapObj,
    );
  }

  // What axes read, and fix

  primaryDataRange(range?: DataRange | null): unknown {
    return this._dataRange(this._valueAxis1, range);
  }

  secondDataRange(range?: DataRange | null): unknown {
    return this._dataRange(this._valueAxis2, range);
  }

  primaryAxisTitle(title?: unknown): unknown {
    return title === undefined ? this._titleOf(0) : this;
  }

  secondAxisTitle(title?: unknown): unknown {
    return title === undefined ? this._titleOf(1) : this;
  }

  /** A scale that is given is the one to draw with, until size or data change. */
  primaryScale(given?: ContinuousScale): unknown {
    return this._scaleOf(this._valueAxis1, 'scale', given);
  }

  secondScale(given?: ContinuousScale): unknown {
    return this._scaleOf(this._valueAxis2, 'scale', given);
  }

  secondaryScale(given?: ContinuousScale): unknown {
    return this.secondScale(given);
  }

  categoryScale(given?: OrdinalScale): unknown {
    return this._scaleOf(this, '_categoryScale', given);
  }

  /**
   * What stands along a category axis, where that is not the data as it is. The axis across from the first
   * one is the second.
   */
  categoryColumns(_axis: number): LabelColumn[] | null {
    return null;
  }

  // What fingers do. Points are on the screen, but for the one of a pinch, which is in the plot

  isZoomed(): boolean {
    return this._gestures.isZoomed();
  }

  override isPart(): boolean {
    return this.isZoomed();
  }

  panStart(point: Point): void {
    this._gestures.panStart(point);
  }

  panMove(point: Point): void {
    this._gestures.panMove(point);
  }

  panEnd(): void {
    this._gestures.panEnd();
  }

  pinchBegan(start: PinchStart): void {
    this._gestures.pinchBegan(start);
  }

  /** By a factor since the last step. */
  pinch({ scale }: { scale: number }): void {
    this._gestures.pinch(scale);
  }

  pinchEnd(): void {
    this._gestures.pinchEnd();
  }

  /** What a pinch stretches along each direction of the picture. */
  stretchableScales(): StretchableScales {
    const values = [this._valueAxis1.scale, this._valueAxis2.scale];
    const categories = [this._dimensionScale ?? this._categoryScale];
    return this.direction.isLying ? { x: values, y: categories } : { x: categories, y: values };
  }

  override destroy(): void {
    const ends: Interval = [0, 1];
    this._categoryScale.domain([0, 1]).range(ends);
    for (const axis of [this._valueAxis1, this._valueAxis2]) {
      axis.scale.domain(ends).range(ends);
    }
    super.destroy();
  }

  private _dataRange(axis: ValueAxis, range?: DataRange | null): unknown {
    if (range === undefined) {
      const [min, max] = this.isPercentage() ? [0, 1] : axis.ends();
      return { min, max };
    }
    if (axis.setRange(range)) {
      this._updateScales();
    }
    return this;
  }

  private _titleOf(group: number): string {
    const measures = this._data?.getMeasureValuesGroupDataByIdx(group)?.values ?? [];
    return measures.map(({ col }) => col ?? LangManager.get('IDS_ISNOVALUE')).join(TITLE_SEPARATOR);
  }

  private _scaleOf<Name extends string, S extends Scale>(
    holder: Record<Name, S>,
    name: Name,
    given?: S,
  ): S | this {
    if (given === undefined) {
      return holder[name];
    }
    holder[name] = given;
    return this;
  }
}

export default BaseGesture;

/** Both ends are 0 where the data says how far the values reach. */
function reachOf(least = 0, most = 0): Interval | null {
  return most > least ? [least, most] : null;
}
