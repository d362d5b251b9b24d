import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import HeatMapDataLabels from './HeatMapDataLabels.ts';
import type Label from './Label.ts';

/** The labels of a tree map's leaves, which show the weight and line up with the leaves' names. */
export class TreeMapDataLabels extends HeatMapDataLabels {
  override _getMeasureId(): string | undefined {
    return this._data?.weight?.metaData[0]?.id;
  }

  override _computeDataLabelTranslate(label: Label): Point {
    if (this._properties.origin.get('plotArea.labelPosition') !== 'topleft') {
      return super._computeDataLabelTranslate(label);
    }
    const { LEFT_PADDING, TOP_PADDING } = metrics.TREEMAP;
    const { box: leaf, data } = label.dataPoint;

    return {
      x: leaf.x + LEFT_PADDING - label.box.x,
      y: leaf.y + (data.nameBottom ?? TOP_PADDING) - label.box.y,
    };
  }
}

export default TreeMapDataLabels;
