import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelStyle } from './types.ts';

const { WATERFALL_OFFSET, BOUND_OFFSET } = metrics.DATALABEL;

/**
 * The labels of a waterfall: beyond the end of each bar, and bold for totals. Over time the total at the
 * end of each period has a label too, the recap.
 */
export class WaterfallDataLabels extends DataLabels {
  private _recaps = new Set<Label>();

  override _isVisible(): boolean {
    return super._isVisible() || Boolean(this._settings.showRecap);
  }

  override _layOut(points: DrawnPoint[]): Label[] {
    const bars = super._layOut(points);
    const recaps = this._settings.showRecap
      ? points.flatMap((point) => this._recapOf(point) ?? [])
      : [];
    this._recaps = new Set(recaps);

    const all = [...bars, ...recaps.sort((a, b) => a.translation.x - b.translation.x)];
    return this._settings.hideWhenOverlap && recaps.length > 0
      ? this.hideConditional(all, points)
      : all;
  }

  override _getStyle(point: DrawnPoint): LabelStyle {
    return this._paints.styleFor(point.data.color, point.context.isCumulative ? 'bold' : undefined);
  }

  /** A lying bar that falls is labelled on its right where only that side has room. */
  override _computeDataLabelPosition({ dataPoint: { box: bar }, box, value }: Label): Point {
    const plot = this._getPlotSize();
    if (!this._horizontal) {
      const gap = WATERFALL_OFFSET.vertical / (plot.height < WATERFALL_OFFSET.smallPlot ? 5 : 1);
      return Placement.at(value < 0 ? 'down' : 'up', bar, box, gap);
    }

    const need = box.width + WATERFALL_OFFSET.horizontal + BOUND_OFFSET;
    const isLeft = value < 0 && (bar.x >= need || plot.width - (bar.x + bar.width) < need);
    return Placement.at(isLeft ? 'left' : 'right', bar, box, WATERFALL_OFFSET.horizontal);
  }

  /** The next bar begins where this one ends, so only the middle of a number tells whose it is. */
  override _seemsOthers({ ink, dataPoint }: Label): boolean {
    const { x, y, width, height } = ink;
    const middle = this._horizontal
      ? { x, y: y + height / 2, width, height: 0 }
      : { x: x + width / 2, y, width: 0, height };
    return this._marks.claim(middle, dataPoint);
  }

  /** Totals keep their labels. */
  override _compare(a: Label, b: Label): number {
    return Number(isTotal(a)) - Number(isTotal(b)) || super._compare(a, b);
  }

  /** A label that touches any bar goes. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    return super.hideConditional(
      labels.filter((label) => !this._marks.touch(label.ink)),
      points,
    );
  }

  override _afterRender(labels: Label[]): void {
    for (const { node, dataPoint, value } of labels.filter((label) => this._recaps.has(label))) {
      node!
        .classed('v-datalabel-recap', true)
        .attrs({ 'data-datapoint-id': null, 'data-recap-id': dataPoint.id });
      DataGraphics.setDatum(node!.node, { val: value });
    }
  }

  /** On the side of the marker that the next bar leaves free, and clear of its own bar. */
  private _recapOf(point: DrawnPoint): Label | undefined {
    const { recap } = point.data;
    if (!recap) {
      return undefined;
    }

    const info = this._infoOf(this._data?.valueAxis?.metaData[0]?.id, recap.value);
    const label = this._createLabel(point, info, this._paints.styleFor());
    const marker = { x: recap.x, y: recap.y, width: 0, height: 0 };
    const side = recap.isBeforeFall ? 'up' : 'down';
    const { x, y } = Placement.at(side, marker, label.box, WATERFALL_OFFSET.recap);
    const clear = Placement.at('right', point.box, label.box, WATERFALL_OFFSET.recap).x;
    label.translation = this._forceInner({ x: Math.max(x, clear), y }, label);
    return label;
  }
}

function isTotal({ dataPoint }: Label): boolean {
  return dataPoint.context.isCumulative === true;
}

export default WaterfallDataLabels;
