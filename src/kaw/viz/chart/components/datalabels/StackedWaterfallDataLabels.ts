import metrics from '../../layout/metrics.ts';
import WaterFallTypeScale from '../../scales/WaterFallTypeScale.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo, LabelStyle } from './types.ts';

const { CHANGE, TOTAL, SUBTOTAL } = WaterFallTypeScale;
/** Of two labels that overlap, that of the later kind stays. */
const ORDER = [SUBTOTAL, CHANGE, TOTAL];

/** The labels of a stacked waterfall: those of changes within their segments, the others bold and beyond them. */
export class StackedWaterfallDataLabels extends DataLabels {
  override drawZero(): boolean {
    return false;
  }

  /** A total looks like one bar, so the label beyond it tells the whole, and not the last segment. */
  override _getDataLabelInfo(point: DrawnPoint): LabelInfo {
    const info = super._getDataLabelInfo(point);
    return isBeyond(point) ? { ...info, value: point.data.stackValue } : info;
  }

  override _getStyle(point: DrawnPoint): LabelStyle {
    return this._paints.styleFor(point.data.color, kindOf(point) === CHANGE ? undefined : 'bold');
  }

  /** A segment with another one beyond it keeps its label within, whatever its kind. */
  override _computeDataLabelPosition({ dataPoint, box, value }: Label): Point {
    if (!isBeyond(dataPoint)) {
      return Placement.at('inside', dataPoint.box, box);
    }

    const { horizontal, vertical } = metrics.DATALABEL.WATERFALL_OFFSET;
    return this._horizontal
      ? Placement.at(value < 0 ? 'left' : 'right', dataPoint.box, box, horizontal)
      : Placement.at(value < 0 ? 'down' : 'up', dataPoint.box, box, vertical);
  }

  override _compare(a: Label, b: Label): number {
    return ORDER.indexOf(kindOf(a.dataPoint)) - ORDER.indexOf(kindOf(b.dataPoint));
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const stays = (label: Label) =>
      isBeyond(label.dataPoint) || !this.isDataLabelOutOfDataPoint(label);
    return super.hideConditional(labels.filter(stays), points);
  }
}

/** Whether its label stands beyond the bar. */
function isBeyond(point: DrawnPoint): boolean {
  return kindOf(point) !== CHANGE && !point.data.isCovered;
}

function kindOf({ data }: DrawnPoint): number {
  return data.waterfallKind ?? CHANGE;
}

export default StackedWaterfallDataLabels;
