import metrics from '../../layout/metrics.ts';
import type { Box, Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

/**
 * The actual value of each bullet: right behind its bar, or beyond a target that is too close to it. It
 * stands on the bar where another one goes on from there, whose value it would else seem to be.
 */
export class BulletDataLabels extends DataLabels {
  override _beforeRender(points: DrawnPoint[]): DrawnPoint[] {
    return super._beforeRender(points.filter(({ data }) => data.actual !== undefined));
  }

  override _getDataLabelInfo({ data: { actual = '' }, context }: DrawnPoint): LabelInfo {
    return this._infoOf(actual, context[actual]);
  }

  override _computeDataLabelPosition(label: Label): Point {
    const { dataPoint, box, value } = label;
    const { BAR_OFFSET, COLUMN_OFFSET } = metrics.DATALABEL;
    const covered = coveredBarOf(dataPoint);
    if (covered) {
      return Placement.at('inside', covered, box);
    }
    const back = this._fitsBeforeTarget(label) ? dataPoint.data.roomToTarget! : 0;

    if (this._horizontal) {
      const { x, y } = Placement.at(value < 0 ? 'left' : 'right', dataPoint.box, box, BAR_OFFSET);
      return { x: value < 0 ? x + back : x - back, y };
    }
    const { x, y } = Placement.at(value < 0 ? 'down' : 'up', dataPoint.box, box, COLUMN_OFFSET);
    return { x, y: value < 0 ? y - back : y + back };
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const stays = (label: Label) => {
      const covered = coveredBarOf(label.dataPoint);
      if (covered) {
        return Placement.contains(covered, label.ink);
      }
      return this._fitsBeforeTarget(label) || !this._marks.touch(label.ink);
    };
    return super.hideConditional(labels.filter(stays), points);
  }

  override isDataLabelOutOfDataPoint(label: Label): boolean {
    return this._fitsBeforeTarget(label) || super.isDataLabelOutOfDataPoint(label);
  }

  /** Beyond a target that is far from the bars, the value would pass for the target's. */
  private _fitsBeforeTarget({ dataPoint, box }: Label): boolean {
    const { BAR_OFFSET, COLUMN_OFFSET } = metrics.DATALABEL;
    const { roomToTarget = 0 } = dataPoint.data;
    return this._horizontal
      ? roomToTarget > box.width + 2 * BAR_OFFSET
      : roomToTarget > box.height + 2 * COLUMN_OFFSET;
  }
}

function coveredBarOf({ data: { coveredBar }, box }: DrawnPoint): Box | undefined {
  return coveredBar && { ...coveredBar, x: box.x + coveredBar.x, y: box.y + coveredBar.y };
}

export default BulletDataLabels;
