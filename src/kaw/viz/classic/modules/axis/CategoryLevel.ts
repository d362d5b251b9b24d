import metrics from '../../../chart/layout/metrics.ts';
import UnitFormat from '../../format/UnitFormat.ts';
import type AngledFrame from './AngledFrame.ts';
import categoryText from './categoryText.ts';
import type { AxisItem, AxisLevel, AxisProperties } from './contract.ts';
import hideLabels from './hideLabels.ts';
import type LabelPen from './LabelPen.ts';
import type { TextBox } from './LabelPen.ts';

/** A label of a category, placed along the axis. */
export interface LabelBox extends TextBox {
  item: AxisItem;
  /** Of the item in its level. */
  originalIndex: number;
  /** The whole text of a label that is cut. */
  originalText?: string;
  band: readonly [start: number, end: number];
  start: number;
  middle: number;
  end: number;
}

export interface LevelSettings {
  pen: LabelPen;
  properties: AxisProperties;
  isVertical: boolean;
  /** Of an axis that labels leave lengthwise. */
  leaning: AngledFrame | null;
  /** The axis has more than one level, shown or not. */
  hasLevels: boolean;
  /** The first and the last label are always shown. */
  forcesEnds: boolean;
  /** The bands differ in width by what they stand for. */
  isUneven: boolean;
}

const DOTS = '...';
/** Between two names that stand side by side, or they would be read as one. */
const BLANK = 4;

/** The labels of one dimension of a category axis: measures them, and chooses those that fit. */
export class CategoryLevel {
  readonly source: AxisLevel;
  /** Only every so-manyth item is looked at. */
  readonly skipInterval: number;
  /** Labels that are wider than their bands read upwards. */
  readonly isTurned: boolean;
  labelsToDraw: LabelBox[] = [];
  private readonly _settings: LevelSettings;

  constructor(source: AxisLevel, settings: LevelSettings, skipInterval: number) {
    const { properties, isVertical, leaning } = settings;

    this.source = source;
    this.skipInterval = skipInterval;
    this._settings = settings;
    this.isTurned =
      leaning !== null ||
      Boolean(properties.forceVerticalFont) ||
      (!isVertical && this._visited().some((index) => this._isWiderThanBand(index)));
    if (source.domain.length > 0) {
      this.labelsToDraw = this._chooseLabels();
    }
  }

  /** All its labels are shown, or some where the bands differ in width. */
  isReadable(noEqual: boolean): boolean {
    const { length } = this.labelsToDraw;
    return length === this.source.domain.length || (noEqual && length > 0);
  }

  /** Where the first band begins and the last one ends. */
  extent(): [start: number, end: number] {
    const { range } = this.source;
    return range.length > 0 ? [range[0][0], range.at(-1)![1]] : [0, 0];
  }

  /** Of the largest label, across the axis. */
  thickness(): number {
    return Math.max(0, ...this._counted().map((box) => box[this._across]));
  }

  /** Of a few letters with dots, across the axis; -1 where labels lie flat and cutting does not help. */
  minTruncateSize(): number {
    if (!this._settings.isVertical && !this.isTurned) {
      return -1;
    }
    const { pen } = this._settings;
    const sizes = this._counted().map(({ text }) => {
      const whole = pen.measure(text).width;
      const letters = [...text];
      return letters.length > 3
        ? Math.min(pen.measure(letters.slice(0, 3).join('') + DOTS).width, whole)
        : whole;
    });
    return Math.max(0, ...sizes);
  }

  /** Cuts the texts of the labels that are longer. */
  truncate(length: number): void {
    const { pen } = this._settings;

    this.labelsToDraw = this.labelsToDraw.map((box) => {
      const whole = box.originalText ?? box.text;
      const text = pen.fit(whole, length) === whole ? whole : pen.fit(inShort(box, whole), length);
      const cut = { ...box, ...pen.measure(text, this.isTurned) };
      return text === whole ? cut : { ...cut, originalText: whole };
    });
  }

  private get _across(): 'width' | 'height' {
    return this._settings.isVertical ? 'width' : 'height';
  }

  private _chooseLabels(): LabelBox[] {
    const { properties, isVertical, hasLevels, forcesEnds, isUneven } = this._settings;
    const { domain, range } = this.source;
    const boxes = this._visited(false).map((index) => this._boxOf(index));
    const lengths =
      this.skipInterval > 1
        ? boxes.map(({ start, end }) => end - start)
        : range.map(([start, end]) => end - start);

    for (const item of domain) {
      item.drawLabel = false;
    }
    return hideLabels(boxes, {
      isVertical,
      hasLevels,
      isUneven,
      isGreedy: properties.label?.hideStrategy === 'greedy',
      forcedEnds: forcesEnds ? [this._boxOf(0), this._boxOf(domain.length - 1)] : null,
      range: this.extent(),
      overhang: isVertical || this.isTurned ? metrics.AXIS.LABEL_OVERHANG.box : 0,
      room: lengths.reduce((sum, length) => sum + length, 0),
    });
  }

  /** The labels for which the axis has its thickness. */
  private _counted(): TextBox[] {
    return this._visited()
      .filter((index) => this.skipInterval > 1 || this.source.domain[index].drawLabel)
      .map((index) => this._measure(index));
  }

  private _visited(withLast = this._settings.forcesEnds): number[] {
    const last = this.source.domain.length - 1;
    const indexes: number[] = [];

    for (let index = 0; index <= last; index += this.skipInterval) {
      indexes.push(index);
    }
    return withLast && last > indexes.at(-1)! ? [...indexes, last] : indexes;
  }

  private _isWiderThanBand(index: number): boolean {
    const { width, height } = this._settings.pen.measure(this._textOf(index));
    const [start, end] = this.source.range[index];
    return height < width && end !== start && width + BLANK > end - start;
  }

  private _boxOf(index: number): LabelBox {
    const band = this.source.range[index];
    const box = this._measure(index);
    const middle = (band[0] + band[1]) / 2;
    const extent = box[this._settings.isVertical ? 'height' : 'width'];
    const half = (this._settings.leaning?.depthOf(extent) ?? extent) / 2;
    const place = { band, start: middle - half, middle, end: middle + half };

    return { ...box, ...place, item: this.source.domain[index], originalIndex: index };
  }

  private _measure(index: number): TextBox {
    return this._settings.pen.measure(this._textOf(index), this.isTurned);
  }

  private _textOf(index: number): string {
    return categoryText(this.source.domain[index], this._settings.properties.label);
  }
}

/** Of a value the magnitude matters, so it has few digits: its unit would be cut off behind more. */
function inShort({ item: { isTotal, val } }: LabelBox, text: string): string {
  const value = typeof val === 'number' ? Number(val.toPrecision(3)) : val;
  return isTotal ? String(UnitFormat.format(value, 'u')) : text;
}

export default CategoryLevel;
