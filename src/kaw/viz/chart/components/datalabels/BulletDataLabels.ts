import metrics from '../../layout/metrics.ts';
import type { Box, Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

/**
 * The actual value of each bullet, right behind its bar. It stands on the bar where another one goes on from
 * there, or the target leaves no room: behind these it would seem to be their value.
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
    if (this._standsOnBar(label)) {
      return Placement.at('inside', actualBarOf(dataPoint), box);
    }
    const back = this._fitsBeforeTarget(label) ? dataPoint.data.targetDistance! : 0;

    if (this._horizontal) {
      const { x, y } = Placement.at(value < 0 ? 'left' : 'right', dataPoint.box, box, BAR_OFFSET);
      return { x: value < 0 ? x + back : x - back, y };
    }
    const { x, y } = Placement.at(value < 0 ? 'down' : 'up', dataPoint.box, box, COLUMN_OFFSET);
    return { x, y: value < 0 ? y - back : y + back };
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const stays = (label: Label) =>
      this._standsOnBar(label)
        ? Placement.contains(actualBarOf(label.dataPoint), label.ink) || this._mayOverhang(label)
        : this._fitsBeforeTarget(label) || !this._marks.touch(label.ink);
    return super.hideConditional(labels.filter(stays), points);
  }

  override isDataLabelOutOfDataPoint(label: Label): boolean {
    return (
      !this._standsOnBar(label) &&
      (this._fitsBeforeTarget(label) || super.isDataLabelOutOfDataPoint(label))
    );
  }

  /** A number that is broader than its bar has the bar's colour all around. */
  override _afterRender(labels: Label[]): void {
    for (const label of labels.filter((one) => this._standsOnBar(one))) {
      if (!Placement.contains(actualBarOf(label.dataPoint), label.ink)) {
        label.drawPlate();
      }
    }
  }

  /** Only on both sides of the bar, and where it hides neither the target nor another bullet. */
  private _mayOverhang({ dataPoint, bounds }: Label): boolean {
    const bar = actualBarOf(dataPoint);
    const side = this._horizontal ? 'width' : 'height';
    return (
      bounds[side] <= bar[side] &&
      Number(dataPoint.data.targetDistance) > 0 &&
      !this._marks.touch(bounds, (other) => other !== dataPoint)
    );
  }

  private _standsOnBar(label: Label): boolean {
    const { isContinued, targetDistance = 0 } = label.dataPoint.data;
    const isTargetBeyond = targetDistance > metrics.BULLET.TARGET_WIDTH;
    return isContinued || (isTargetBeyond && !this._fitsBeforeTarget(label));
  }

  private _fitsBeforeTarget({ dataPoint, box }: Label): boolean {
    const { BAR_OFFSET, COLUMN_OFFSET } = metrics.DATALABEL;
    const { isContinued, targetDistance = 0 } = dataPoint.data;
    const need = this._horizontal ? box.width + 2 * BAR_OFFSET : box.height + 2 * COLUMN_OFFSET;
    return !isContinued && targetDistance > need;
  }
}

function actualBarOf({ data: { actualBar }, box }: DrawnPoint): Box {
  return actualBar ? { ...actualBar, x: box.x + actualBar.x, y: box.y + actualBar.y } : box;
}

export default BulletDataLabels;
