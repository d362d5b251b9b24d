import type { LabelColumn } from '../../data/types.ts';
import type { ContinuousScale, TimeScale } from '../../svg/continuousScale.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { AxisScale } from '../axis.ts';
import categoryAxisCore from './categoryAxisCore.ts';
import categoryLevels, { type CategoryScale } from './categoryLevels.ts';
import type {
  AxisCore,
  AxisLabelProperties,
  AxisPosition,
  AxisProperties,
  AxisStyle,
  CategoryAxisCore,
  ValueAxisCore,
} from './contract.ts';
import timeValueAxisCore from './timeValueAxisCore.ts';
import valueAxisCore from './valueAxisCore.ts';

/** What its scale is, only who makes it knows. */
type AnyCore = AxisCore<never>;

export interface AxisBodyInput {
  properties: AxisProperties;
  style: AxisStyle;
  position: AxisPosition;
  scale: AxisScale | CategoryScale | null;
  /** The dimensions of a category axis. */
  columns: readonly LabelColumn[];
  defaultColor: string;
  /** Of an axis in the picture of a space, in degrees. */
  angle?: number;
  tickAngle?: number;
}

/** 1500000000 is written as 1.5B. */
const UNITS = 'u';

/** The body of an axis, with the core that its type asks for. It may have to do with less room. */
export class AxisBody {
  private readonly _input: AxisBodyInput;
  private _core: AnyCore;
  private _hasLabels: boolean;
  private _isShown = true;

  constructor(input: AxisBodyInput) {
    this._input = input;
    this._hasLabels = input.properties.label?.visible !== false;
    this._core = createCore(input);
  }

  /** Across the direction of the axis. */
  thickness(): number {
    return this._isShown ? this._thicknessOf(this._core) : 0;
  }

  /** What it makes do with before it gives up anything. */
  leastThickness(): number {
    return Math.min(this.thickness(), this._thicknessOf(this._coreInUnits() ?? this._core));
  }

  /**
   * Makes do with the room. Values that are too long for it, or displace each other, are written with units,
   * and labels of categories are cut. Where that does not help, all labels are left out, and where not even
   * the line fits, there is nothing.
   */
  fitInto(space: number): void {
    const inUnits = this._coreInUnits();
    const isCrowded =
      inUnits && !this._hasOwnFormat() && this._core.countLabels() < inUnits.countLabels();

    if (inUnits && (isCrowded || this.thickness() > space)) {
      this._core = inUnits;
    }
    if (this.thickness() <= space) {
      return;
    }
    if (!this._cutLabels(space)) {
      this._hasLabels = false;
      this._core = this._coreWith({ visible: false });
    }
    this._isShown = this.thickness() <= space;
  }

  countLabels(): number {
    return this._isShown && this._hasLabels ? this._core.countLabels() : 0;
  }

  /** The room that labels need beyond an end of the axis. */
  padding(end: 'startPadding' | 'endPadding'): number {
    const hasPadding =
      this._input.properties.type !== 'category' && this._isShown && this._hasLabels;
    return hasPadding ? (this._core as ValueAxisCore)[end]() : 0;
  }

  draw(group: NodeSelection, gridlineLength: number): void {
    if (this._isShown) {
      this._core.properties({ gridline: { length: gridlineLength } });
      this._core(group);
    }
  }

  destroy(): void {
    (this._core as CategoryAxisCore).scaleAndDrawDestroy?.();
  }

  private _thicknessOf(core: AnyCore): number {
    const isBeside = ['left', 'right'].includes(this._input.position);
    return core.getPreferredSize()[isBeside ? 'width' : 'height'];
  }

  /** Whether any labels are left. */
  private _cutLabels(space: number): boolean {
    if (this._input.properties.type !== 'category') {
      return false;
    }
    const core = this._core as CategoryAxisCore;
    const { layerNumber = 0, minTruncateSize = 0 } = core.sizeLimit(space).getPreferredSize();
    return layerNumber > 0 || (minTruncateSize > 0 && minTruncateSize <= space);
  }

  /** With shorter values, which shares don't have. */
  private _coreInUnits(): AnyCore | null {
    const { type, isPercentMode } = this._input.properties;
    const isPlain = type === 'value' && !isPercentMode && this._hasLabels;

    return isPlain ? this._coreWith({ formatString: UNITS, isShort: true }) : null;
  }

  /** A format that somebody has chosen stays as long as there is room. */
  private _hasOwnFormat(): boolean {
    const { formatString, numberFormat } = this._input.properties.label ?? {};
    return Boolean(formatString || numberFormat);
  }

  private _coreWith(label: AxisLabelProperties): AnyCore {
    const { properties } = this._input;
    return createCore({
      ...this._input,
      properties: { ...properties, label: { ...properties.label, ...label } },
    });
  }
}

function createCore(input: AxisBodyInput): AnyCore {
  const { properties, style, position, scale, angle = 0, tickAngle = 0 } = input;
  const core: AnyCore = {
    category: () => createCategoryCore(input),
    timeValue: () => timeValueAxisCore().axScale(scale as TimeScale),
    value: () => valueAxisCore().axScale(scale as ContinuousScale),
  }[properties.type ?? 'value']();

  return core
    .properties(properties)
    .style(style)
    .position(position)
    .angle(angle)
    .tickAngle(tickAngle);
}

/** In a small chart the ends may be all that is labelled. */
function createCategoryCore({ columns, scale, defaultColor }: AxisBodyInput): CategoryAxisCore {
  return categoryAxisCore()
    .axScale(categoryLevels(columns, scale as CategoryScale))
    .defaultColor(defaultColor)
    .firstAndLast(true);
}

export default AxisBody;
