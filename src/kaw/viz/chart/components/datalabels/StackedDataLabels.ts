/*
 * Lays out the segments' labels through the base class, then groups the same points into stacks
 * and adds one total for each sign of a stack. When overlaps are to be hidden, totals that touch
 * marks of other stacks drop out before the remaining labels are compared with each other. A total
 * gets its place, colour and stackId when it is made, and later steps tell it from a segment's
 * label by that stackId.
 */
import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import Stacks, { type Stack } from './Stacks.ts';

/** The labels of stacks: each segment's in its middle, and the totals beyond the ends. */
export class StackedDataLabels extends DataLabels {
  override _isVisible(): boolean {
    return super._isVisible() || this._showsTotals();
  }

  _showsTotals(): boolean {
    return Boolean(this._settings.showTotal);
  }

  /** A total wins over every segment's label that it overlaps. */
  override _layOut(points: DrawnPoint[]): Label[] {
    const segments = super._layOut(points);
    if (!this._showsTotals()) {
      return segments;
    }
    const stacks = Stacks.of(points, Boolean(this._options.isFlexibleStack));
    // The position in the list ties totals to their stack: _clearOf takes totals[i] as those of
    // stacks[i].
    const totals = stacks.map((stack, index) => this._totalsOf(stack, index));

    return this._settings.hideWhenOverlap
      ? this.detectAndRemoveOverlappedDataLabel([...segments, ...this._clearOf(stacks, totals)])
      : [...segments, ...totals.flat()];
  }

  override drawZero(_point: DrawnPoint): boolean {
    return false;
  }

  override _computeDataLabelPosition({ dataPoint, box, value }: Label): Point {
    const { x, y } = Placement.at('inside', dataPoint.box, box);
    const zero = this._options.allowMicroAdjust ? this._gridlineScale?.scale(0) : undefined;
    // The label is taken to reach from y - box.height to y. With a height of 12, y 105 and zero at
    // 100, a positive value moves to 100 and a negative one to 112, so each ends at the zero line.
    const isAcross = zero !== undefined && y - box.height < zero && zero < y;

    return { x, y: isAcross ? zero + (value < 0 ? box.height : 0) : y };
  }

  override _seemsOthers(label: Label): boolean {
    // Under 'hideOverlappedLabels' a label may lie over other marks, just as hideConditional then
    // lets it exceed its own.
    return this._settings.overlapBehavior !== 'hideOverlappedLabels' && super._seemsOthers(label);
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const stays = (label: Label) =>
      this._settings.overlapBehavior === 'hideOverlappedLabels' ||
      this._isMarker(label.dataPoint) ||
      !this.isDataLabelOutOfDataPoint(label);

    return super.hideConditional(labels.filter(stays), points);
  }

  override updateColor(labels: Label[]): void {
    // Totals were coloured in _totalsOf against what lies beneath them, and keep that fill.
    super.updateColor(labels.filter(({ stackId }) => stackId === undefined));
  }

  /**
   * The plot's edge may push a total back onto its stack. There it has to stand out against the segment
   * beneath it, and on one of the other sign it would be misread.
   */
  private _totalsOf(stack: Stack, index: number): Label[] {
    return stack.totals.flatMap((total) => {
      const point = Stacks.representative(stack, total);
      const info = this._infoOf(point.context.measureNames, total);
      const label = this._createLabel(point, info, this._paints.styleFor());

      label.stackId = `${index}-${total < 0 ? 'negative' : 'positive'}`;
      // The place must be final before segmentBeneath reads the label's bounds.
      label.translation = this._forceInner(this._totalPosition(stack, label), label);

      const beneath = segmentBeneath(label, stack);
      if (beneath && !this._paints.isFixedEverywhere()) {
        label.fill = this._paints.fillOn(beneath.data);
      }
      // A total of 8 on a segment of -3 gives -24 and is dropped. With no segment beneath, the
      // product is NaN, which is not below 0, so the total stays.
      return Number(beneath?.value) * total < 0 ? [] : label;
    });
  }

  /** A total of 0 takes the negative side where the positive one lies outside the plot. */
  private _totalPosition(stack: Stack, { box, value }: Label): Point {
    const { HORIZONTAL_TOTAL_LABEL_PADDING, VERTICAL_TOTAL_LABEL_PADDING } = metrics.DATALABEL;
    const [positive, negative] = this._horizontal
      ? (['right', 'left'] as const).map((side) =>
          Placement.at(side, stack.box, box, HORIZONTAL_TOTAL_LABEL_PADDING),
        )
      : (['up', 'down'] as const).map((side) =>
          Placement.at(side, stack.box, box, VERTICAL_TOTAL_LABEL_PADDING),
        );
    const isOut = this._horizontal
      ? positive.x > this._getPlotSize().width
      : positive.y + box.y < 0;

    // Only a total of 0 changes sides for want of room; the others rely on _forceInner to bring
    // them back into the plot.
    return this._directionOf(value) < 0 || (value === 0 && isOut) ? negative : positive;
  }

  /** The totals that touch no mark outside their own stack. */
  _clearOf(stacks: Stack[], totals: Label[][]): Label[] {
    // A point in no stack has no entry here, so it differs from every index and counts as foreign.
    const stackOf = new Map(
      stacks.flatMap((stack, index) => stack.points.map((point) => [point, index])),
    );
    return totals.flatMap((labels, own) =>
      labels.filter(
        ({ bounds }) => !this._marks.touch(bounds, (point) => stackOf.get(point) !== own),
      ),
    );
  }
}

function segmentBeneath({ bounds }: Label, { points }: Stack): DrawnPoint | undefined {
  const { x, y, width, height } = bounds;
  // A box without size tests the label's centre alone, so a label that merely overlaps a segment's
  // edge does not count as lying on it.
  const middle = { x: x + width / 2, y: y + height / 2, width: 0, height: 0 };

  return points.find(({ box }) => Placement.contains(box, middle));
}

export default StackedDataLabels;
