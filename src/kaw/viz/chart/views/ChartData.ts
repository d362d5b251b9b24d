import type DataModel from '../../framework/chartmodel/DataModel.ts';
import type {
  ContextResult,
  DataContext,
  DataPoints,
  DimensionResult,
  MeasureResult,
  SeriesList,
  SeriesType,
} from '../../framework/chartmodel/types.ts';
import type CategoryScale from '../scales/CategoryScale.ts';
import type ColorScale from '../scales/ColorScale.ts';
import type ValueScale from '../scales/ValueScale.ts';

/** What a view hands to its children: the items of the data model, each with its scale. */

/** What the application hands to a view. */
export interface RawData {
  dataModel: DataModel;
  /** By feed id. */
  scales?: Record<string, { destroy?(): void } | null | undefined>;
}

export interface ValueItem extends MeasureResult {
  scale: ValueScale;
  /** Set by the plot area; axis and gridlines ask their scale for this many steps. */
  tickHint?: number;
  /** The scale that there would be without fixed ends. */
  autoScale?: ValueScale;
}

export interface CategoryItem extends DimensionResult {
  scale: CategoryScale;
}

export interface ColorItem extends DimensionResult {
  scale: ColorScale;
}

/** An item that the data model does not offer is missing. */
export interface ChartData {
  valueAxis?: ValueItem;
  valueAxis2?: ValueItem;
  actualValues?: ValueItem;
  size?: MeasureResult;
  categoryAxis?: CategoryItem;
  color?: ColorItem;
  color2?: ColorItem;
  series?: SeriesList;
  seriesContext?: (DataContext | null)[];
  context?: ContextResult;
  rawData: RawData;
  _dataPoints?: DataPoints;
  _seriesType?: SeriesType;
  [item: string]: unknown;
}

export type ValueFeed = 'valueAxis' | 'valueAxis2' | 'actualValues';
