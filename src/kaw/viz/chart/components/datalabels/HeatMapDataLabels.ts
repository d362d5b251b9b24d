import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

/** The labels of a heat map's cells, which show the value behind the colour. */
export class HeatMapDataLabels extends DataLabels {
  override _ignoreEmptyDataLabel = true;

  override _getDataLabelInfo({ context }: DrawnPoint): LabelInfo {
    const key = this._getMeasureId();
    return this._infoOf(key, context[key ?? '']);
  }

  _getMeasureId(): string | undefined {
    return this._data?.color?.metaData[0]?.id;
  }

  /** In the middle of the cell, or beneath the cell's name. */
  override _computeDataLabelTranslate({ dataPoint, box }: Label): Point {
    const { box: cell, data } = dataPoint;
    const { x } = Placement.at('inside', cell, box);

    return data.nameBottom === undefined
      ? { x, y: cell.y + cell.height / 2 - box.y / 2 }
      : { x, y: cell.y + data.nameBottom - box.y };
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const fits = ({ dataPoint, ink }: Label) => Placement.contains(dataPoint.box, ink);
    return super.hideConditional(labels.filter(fits), points);
  }

  /** The cells fill the plot, so even a label that reaches over its own lies on one. */
  override isDataLabelOutOfDataPoint(): boolean {
    return false;
  }
}

export default HeatMapDataLabels;
