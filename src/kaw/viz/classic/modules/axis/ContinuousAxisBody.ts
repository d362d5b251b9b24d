/*
 * Turns the ticks of a scale into measured labels, works out from them how much room the axis
 * takes, and draws it. Scale, position, angle and pen are inherited; the kind that is passed in
 * supplies the ticks and picks the labels to leave out. Sizing and drawing run the same label
 * step, which stores nothing, so they agree only while scale and properties stay as they are in
 * between. Without a scale, or with a range from 0 to 0, the size is zero and the group is left
 * empty.
 */
import AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import type { AxisLabel } from '../../../chart/components/util/ValueAxisUtils.ts';
import Edges from '../../../chart/layout/Edges.ts';
import metrics from '../../../chart/layout/metrics.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import type { TimeScale } from '../../svg/continuousScale.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import NumberUtils from '../../util/NumberUtils.ts';
import AxisDrawing from './AxisDrawing.ts';
import type { AxisBodySize, AxisProperties, AxisTick } from './contract.ts';
import drawLines from './drawLines.ts';
import type { TextBox } from './LabelPen.ts';

/** A label with its extent along the axis. */
type ContinuousLabel = AxisLabel & TextBox;

/** What axes of values and those of times do each in their way. */
export interface ContinuousKind {
  /** Ascending. */
  ticks(scale: TimeScale, properties: AxisProperties): AxisTick[];
  /** Leaves out labels that would overlap; they come in their order on the screen. */
  thin(
    labels: ContinuousLabel[],
    keepZero: boolean,
    collide: (before: AxisLabel, label: AxisLabel) => boolean,
  ): ContinuousLabel[];
}

const { TICK_LENGTH, LABEL_GAP } = metrics.AXIS;
/** Between two numbers that stand side by side, or they would be read as one. */
const BLANK = 5;

/** Measures and draws the line, the ticks, the labels and the gridlines of an axis of values or times. */
export class ContinuousAxisBody extends AxisDrawing<TimeScale> {
  private readonly _kind: ContinuousKind;

  constructor(kind: ContinuousKind) {
    super();
    this._kind = kind;
  }

  // Sizes

  startPadding(): number {
    return this._overhang(this._labels()[0]);
  }

  endPadding(): number {
    return this._overhang(this._labels().at(-1));
  }

  /**
   * Counts what is left after thinning: 0 rather than 1 where a single label would remain, unless
   * the user chose the ticks.
   */
  countLabels(): number {
    return this._labels().length;
  }

  getPreferredSize(): AxisBodySize {
    const [first, last] = this._scale?.range() ?? [0, 0];
    if (first === 0 && last === 0) {
      return { width: 0, height: 0, spacings: [] };
    }
    // The range may run backwards: from 200 down to 0 is still a length of 200.
    const length = Math.abs(last - first);
    const thickness = this._thickness(length);
    const size = Edges.size(this._position, length + this._lineWidth(), thickness);

    return { ...size, spacings: [thickness] };
  }

  // Drawing

  render(group: NodeSelection): void {
    // Emptied before the range is checked, so that an axis which has lost its scale does not keep
    // its former drawing. The group must hold an element.
    const body = new Selection(group.node()!).empty();
    const [first, last] = this._scale?.range() ?? [0, 0];
    if (first === 0 && last === 0) {
      return;
    }

    const frame = this._leaningFrame() ?? new AxisFrame(this._position, this.getPreferredSize());
    const ticks = this._kind
      .ticks(this._scale!, this._properties)
      .map(({ value }) => this._scale!(value));

    if (this._angle === 0) {
      drawLines.gridlines(body, frame, ticks, this._properties);
    }
    this._drawAxisLine(body, frame, ticks);
    if (this._showsLabels()) {
      this._drawLabels(body, frame);
    }
  }

  private _drawAxisLine(body: Selection, frame: AxisFrame, positions: readonly number[]): void {
    const { axisline, axisTick, color } = this._properties;
    const ticks = axisTick?.visible === false ? [] : positions;

    drawLines.axis(body, frame, {
      name: 'v-valueaxisline',
      ends: axisline?.visible === false ? null : this._scale!.range(),
      ticks: ticks.map((along) => ({ along, depth: TICK_LENGTH })),
      color,
      width: this._lineWidth(),
    });
  }

  private _drawLabels(body: Selection, frame: AxisFrame): void {
    const depth = this._labelDepth(TICK_LENGTH + LABEL_GAP);

    for (const label of this._labels()) {
      const along = this._scale!(label.value);
      const place =
        this._angle === 0
          ? this._pen.place(label, frame, along, depth)
          : this._pen.leaningPlace(frame.point(along, depth), this._tickAngle);

      body.append('g', this._pen.look).append('text', place).text(label.text);
    }
  }

  private _labels(): ContinuousLabel[] {
    const scale = this._scale;
    if (!scale) {
      return [];
    }
    const { length } = Edges.orientation(this._position);
    const leaning = this._leaningFrame();
    const isTurned = this._properties.forceVerticalFont || leaning !== null;
    // Only labels that lie flat in a row need the gap. Half of it goes to each end: a text 30 wide
    // at 100 spans 82.5 to 117.5, so two neighbours that just clear each other are 5 apart.
    const blank = length === 'width' && !isTurned ? BLANK : 0;
    const labels = this._kind
      .ticks(scale, this._properties)
      .filter(({ value }) => !NumberUtils.isNoValue(value))
      .map(({ value, text }) => {
        const box = this._pen.measure(text, isTurned);
        // A leaning label takes up a different stretch of the axis than its own length, so the
        // frame converts it.
        const extent = leaning?.depthOf(box[length]) ?? box[length];
        const [at, half] = [scale(value), (extent + blank) / 2];
        return { ...box, value, start: at - half, end: at + half };
      });
    // Ticks ascend by value, but on a range such as 200 to 0 that is backwards on the screen.
    // Thinning compares each label with the one before it, and the paddings take the first and the
    // last, so all need screen order.
    const runsBack = labels.length > 0 && labels[0].start > labels.at(-1)!.start;

    return this._thin(runsBack ? labels.reverse() : labels);
  }

  /** Ticks that the user has chosen all have their labels. A single other one would say nothing. */
  private _thin(labels: ContinuousLabel[]): ContinuousLabel[] {
    if (this._scale?.userTicks) {
      return labels;
    }
    // Extents that merely touch count as a collision: after an end at 117.5, the next label must
    // start beyond 117.5.
    const kept = this._kind.thin(labels, false, (before, label) => label.start <= before.end);
    return kept.length > 1 ? kept : [];
  }

  private _thickness(length: number): number {
    const bare = this._labelDepth(TICK_LENGTH + LABEL_GAP) + this._lineWidth() / 2;
    if (!this._showsLabels()) {
      return bare;
    }
    const { thickness } = Edges.orientation(this._position);
    const labels = this._labels();
    // On an upright axis shorter than one line of text, the labels' widths are not counted. With
    // no labels the comparison is false, and the largest width falls back to 0.
    const isTooShort = thickness === 'width' && labels[0]?.height > length;

    return isTooShort
      ? TICK_LENGTH + 2 * LABEL_GAP
      : bare + LABEL_GAP + Math.max(0, ...labels.map((label) => label[thickness]));
  }

  /** How far the label at an end of the axis stands out beyond it. */
  private _overhang(label: ContinuousLabel | undefined): number {
    // Half the measured size, without the gap that is added for thinning: a text 30 wide stands
    // out by 15.
    return label ? label[Edges.orientation(this._position).length] / 2 : 0;
  }
}

export default ContinuousAxisBody;
