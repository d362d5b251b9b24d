import DataSelector, { type Selector } from '../chartmodel/DataSelector.ts';
import type { DataContext, FieldMetadata } from '../chartmodel/types.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import type { ValueRanges } from '../core/app/ChartModel.ts';
import type ChartApp from '../core/ChartApp.ts';

/** Each query answers copies of what the chart holds at that moment. */
export interface ModelInfo {
  /** The bound fields by feed. */
  fields(): Record<string, FieldMetadata[]>;
  /** Also those that are scrolled out of sight; without a condition, all. */
  dataPoints(condition?: Selector): ModelPoint[];
  /** The ends of the value axes, by feed. */
  valueRanges(): ValueRanges;
}

export interface ModelPoint {
  id: number;
  /** Its place in the lists of the render information. */
  seriesIndex: number;
  itemIndex: number;
  context: DataContext;
}

/** The bound data of a chart, as the code of a customization sees it. */
const VizModelInfo = {
  createInfo({ _model: model }: ChartApp): ModelInfo {
    return {
      fields: () => ObjectUtils.clone(model.manager.getDataModel()?.getBindingMetaData() ?? {}),
      dataPoints: (condition = DataSelector.ALL) =>
        new DataSelector(condition).getDataPoints(model.manager.getDataModel()).map((point) => {
          const [itemIndex, seriesIndex] = point.address();
          return { id: point.id, seriesIndex, itemIndex, context: { ...point.context() } };
        }),
      valueRanges: () => model.valueRanges(),
    };
  },
};

export default VizModelInfo;
