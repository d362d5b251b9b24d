import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import Edges from '../../../layout/Edges.ts';
import metrics from '../../../layout/metrics.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import ValueScaleUtil from '../../../scales/ValueScaleUtil.ts';
import type { Box, Point, Size } from '../../contracts.ts';
import AxisBodyUtil from '../../util/AxisBodyUtil.ts';
import BoundUtil from '../../util/BoundUtil.ts';
import ClippathUtil from '../../util/ClippathUtil.ts';
import type { AxisLabel } from '../../util/ValueAxisUtils.ts';
import type AxisCanvas from '../renderer/AxisCanvas.ts';
import ValueBodyRenderer from '../renderer/ValueBodyRenderer.ts';
import AxisComponent, { type AxisPreferredSize } from './AxisComponent.ts';
import ValueAxisLabels from './ValueAxisLabels.ts';

const { AXIS } = metrics;
const CLASS = Constants.CSS.CLASS.AXIS;
const BAND = AXIS.TICK_LENGTH + AXIS.LABEL_GAP;

/** The line, ticks and labels of a value axis. Its data is the scale, with a range in pixels. */
export class ValueAxisBody extends AxisComponent<ValueScale> {
  _isPercentageMode = false;
  _tickGroupNode: Selection | null = null;
  _labelGroupNode: Selection | null = null;
  /** While the axis keeps an earlier size: the scale which that size was found for. */
  private _fullScale: ValueScale | null = null;
  private _offset: Point = { x: 0, y: 0 };
  protected readonly _labels: ValueAxisLabels = new ValueAxisLabels(this);
  /** Ticks are left out only where they could not be told apart. */
  protected readonly _keepsCloseTicks: boolean = false;

  /** With `noReLayout` the axis keeps its thickness, and wider labels may reach beyond it. */
  override setData(scale: ValueScale, noReLayout = false): this {
    this._fullScale = noReLayout ? (this._fullScale ?? this._data) : null;
    return super.setData(scale);
  }

  override setOffset(offset: Partial<Point>): void {
    this._offset = { x: offset.x ?? 0, y: offset.y ?? 0 };
    AxisBodyUtil.setTransform(this, this._offset);
  }

  getAvailableLayersNumber(): number {
    return 1;
  }

  /** Numbers that are too long for the offered room are shortened. */
  override getPreferredSize(available?: Size): AxisPreferredSize {
    const scale = this._fullScale ?? this._data;
    if (!scale || !this.visible()) {
      return this._preferredSize();
    }
    const [from, to] = (this._data ?? scale).getRange();
    const length = Math.abs(from - to);
    if (available) {
      this._labels.fitInto(this._widthForLabels(available), this._getTicks(scale), scale);
    }
    const labels = this._showsLabels()
      ? this._labels.shown(this._getTicks(scale), scale, true)
      : [];
    const text = this._isVertical()
      ? this._labels.widest(labels)
      : Math.max(0, ...labels.map(({ height }) => height));
    const most = this._isVertical() ? Math.max(text, this._labels.widestOfAllPages(scale)) : text;

    return this._preferredSize(
      [length, length],
      [BAND + text, BAND + most],
      [{ interval: BAND + text, type: 'step' }],
    );
  }

  /** How far the labels of the domain's first and last value hang over their ends of the axis. */
  getPadding(scale: ValueScale): { start: number; end: number } {
    const padding = this._position === 'top' ? AXIS.TOP_END_PADDING : AXIS.END_PADDING;
    if (!this.visible() || !this._showsLabels()) {
      return { start: AXIS.END_PADDING, end: AXIS.END_PADDING };
    }
    const { length } = Edges.orientation(this._position);
    const [first, last] = this._labels.measured(scale.getDomain(), scale);

    return {
      start: AXIS.END_PADDING + first[length] / 2,
      end: padding + (this._labels.endsAtTick(last) ? 0 : last[length] / 2),
    };
  }

  /** The same, for the left or upper end and for the other one. */
  getOverhang(): { start: number; end: number } {
    if (!this._data) {
      return { start: 0, end: 0 };
    }
    const { start, end } = this.getPadding(this._data);
    const [from, to] = this._data.getRange();
    return from <= to ? { start, end } : { start: end, end: start };
  }

  override render(selection: Selection): void {
    const scale = this._data;

    super.render(selection);
    BoundUtil.drawBound(selection, this._size.width, this._size.height, null, true);
    this._removeGroups(selection);
    if (!scale || !this.visible() || !this._isSpaceEnough()) {
      return;
    }

    const canvas = this._canvas();
    const { axisLine, axisTick } = canvas.settings;
    const ticks = this._getTicks(scale);
    const labels = this._showsLabels() ? this._labels.shown(ticks, scale) : [];

    if (axisLine?.visible) {
      const group = selection.append('g', { class: CLASS.LINE_GROUP });
      const data = { isVertical: canvas.isVertical, isPercentage: this._isPercentageMode };
      ValueBodyRenderer.drawLines(group, scale.getRange(), canvas);
      DataGraphics.setData(group.node, data);
    }
    if (axisTick?.visible) {
      const box = { x: 0, y: 0, ...this._size };
      this._tickGroupNode = appendClipped(selection, box, 'ticks', CLASS.TICK_GROUP);
    }
    if (labels.length > 0) {
      const box = this._labelBox(labels);
      this._labelGroupNode = appendClipped(selection, box, 'labels', CLASS.LABEL_GROUP);
    }
    this._draw(scale, ticks, labels, canvas);

    if (this._offset.x || this._offset.y) {
      AxisBodyUtil.setTransform(this, this._offset);
    }
  }

  /** Draws ticks and labels anew into the groups of the last render. */
  update(): void {
    const scale = this._data;

    if (scale && this.visible() && this._isSpaceEnough()) {
      const ticks = this._getTicks(scale);
      this._draw(scale, ticks, this._labels.shown(ticks, scale), this._canvas());
    }
  }

  override destroy(): void {
    super.destroy();
    this._tickGroupNode = this._labelGroupNode = this._fullScale = null;
  }

  protected _widthForLabels({ width }: Size): number {
    return width - BAND;
  }

  /** The values that get a tick. */
  _getTicks(scale: ValueScale): number[] {
    return ValueScaleUtil.getTicks(scale);
  }

  private _showsLabels(): boolean {
    return Boolean(this._properties.get('label.visible'));
  }

  private _removeGroups(selection: Selection): void {
    selection.child(CLASS.LINE_GROUP)?.remove();
    this._tickGroupNode?.parent()?.remove();
    this._labelGroupNode?.parent()?.remove();
    this._tickGroupNode = this._labelGroupNode = null;
  }

  private _draw(scale: ValueScale, ticks: number[], labels: AxisLabel[], canvas: AxisCanvas): void {
    if (this._tickGroupNode) {
      const positions = ValueScaleUtil.getTicksPosition(ticks, scale);
      ValueBodyRenderer.drawTicks(this._tickGroupNode, positions, canvas, this._keepsCloseTicks);
    }
    if (this._labelGroupNode) {
      ValueBodyRenderer.drawLabels(this._labelGroupNode, scale, labels, canvas, {
        isTrellis: this._options.applyTrellisBehavior,
        adjustLastLabel: labels.length > 0 && this._labels.endsAtTick(labels.at(-1)!),
        ground: this._ground(),
      });
    }
  }

  /** Of labels that lie on the plot. */
  protected _ground(): string | undefined {
    return undefined;
  }

  /** The body, lengthened by what its end labels hang over. */
  private _labelBox(labels: AxisLabel[]): Box {
    const { along, across, length, thickness } = Edges.orientation(this._position);
    const { start, end } = this.getOverhang();
    const box = { x: 0, y: 0, ...this._size };
    const excess = BAND + this._labels.widest(labels) - box[thickness];

    box[along] -= start;
    box[length] += start + end;
    if (this._fullScale && excess > 0) {
      box[thickness] += excess;
      box[across] -= Edges.isLeading(this._position) ? excess : 0;
    }
    return box;
  }
}

/** The clip is on a group of its own, so that it stays while the inner group is scrolled. */
function appendClipped(selection: Selection, box: Box, suffix: string, name: string): Selection {
  const { x, y, width, height } = box;
  const id = ClippathUtil.drawClippath(selection, width + 2, height + 2, x - 1, y - 1, suffix);
  return selection.append('g', { 'clip-path': `url(#${id})` }).append('g', { class: name });
}

export default ValueAxisBody;
