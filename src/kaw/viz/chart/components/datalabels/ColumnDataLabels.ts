import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';

/** The labels of upright columns: beyond the end of each, or against the end within it. */
export class ColumnDataLabels extends DataLabels {
  override _computeDataLabelPosition({ dataPoint, box, value }: Label): Point {
    const gap = metrics.DATALABEL.COLUMN_OFFSET;
    const { position } = this._settings;
    const direction = this._directionOf(value);
    const { x, y } = Placement.at(direction < 0 ? 'down' : 'up', dataPoint.box, box, gap);
    const top = y + box.y;
    const hasRoom = top >= 0 && top + box.height <= this._getPlotSize().height;
    const fits = box.width <= dataPoint.box.width;
    const isInside = position === 'inside' || (position === 'outsideFirst' && !hasRoom && fits);

    return { x, y: isInside ? y + direction * (box.height + 2 * gap) : y };
  }

  /** Over bars side by side, a number is read as that of the longest. */
  override _compare(a: Label, b: Label): number {
    return this._compareLengths(a, b);
  }

  /** No one colour reads on a label that lies partly on a column and partly beside it. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const isBeyond = ({ dataPoint: { box: own }, ink: { y, height } }: Label) =>
      y + height <= own.y || y >= own.y + own.height;
    const fits = (label: Label) => isBeyond(label) || !this.isDataLabelOutOfDataPoint(label);

    return super.hideConditional(labels.filter(fits), points);
  }
}

export default ColumnDataLabels;
