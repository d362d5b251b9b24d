import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

/** The actual value of each bullet, beyond the last of its marks. */
export class BulletDataLabels extends DataLabels {
  override _beforeRender(points: DrawnPoint[]): DrawnPoint[] {
    return super._beforeRender(points.filter(({ data }) => data.actual !== undefined));
  }

  override _getDataLabelInfo({ data: { actual = '' }, context }: DrawnPoint): LabelInfo {
    return this._infoOf(actual, context[actual]);
  }

  override _computeDataLabelPosition({ dataPoint, box, value }: Label): Point {
    const { BAR_OFFSET, COLUMN_OFFSET } = metrics.DATALABEL;
    return this._horizontal
      ? Placement.at(value < 0 ? 'left' : 'right', dataPoint.box, box, BAR_OFFSET)
      : Placement.at(value < 0 ? 'down' : 'up', dataPoint.box, box, COLUMN_OFFSET);
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const touchesBullet = this._touchesOthers(points, true);
    return super.hideConditional(
      labels.filter((label) => !touchesBullet(label)),
      points,
    );
  }
}

export default BulletDataLabels;
