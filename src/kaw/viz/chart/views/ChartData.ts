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
import type BubbleSizes from '../scales/BubbleSizes.ts';
import type CategoryScale from '../scales/CategoryScale.ts';
import type ColorScale from '../scales/ColorScale.ts';
import type ShapeScale from '../scales/ShapeScale.ts';
import type TimeScale from '../scales/TimeScale.ts';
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

export interface TimeItem extends DimensionResult {
  scale: TimeScale;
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
  weight?: MeasureResult;
  bubbleWidth?: MeasureResult;
  /** Added by the view of a bubble chart. */
  bubbleSizes?: BubbleSizes;
  shape?: DimensionResult & { scale: ShapeScale };
  categoryAxis?: CategoryItem;
  categoryAxis2?: CategoryItem;
  timeAxis?: TimeItem;
  color?: ColorItem;
  color2?: ColorItem;
  /** A tuple for each category. */
  waterfallType?: DimensionResult;
  additionalValues?: MeasureResult;
  forecastValues?: MeasureResult;
  targetValues?: MeasureResult;
  series?: SeriesList;
  seriesContext?: (DataContext | null)[];
  context?: ContextResult;
  rawData: RawData;
  _dataPoints?: DataPoints;
  _seriesType?: SeriesType;
  [item: string]: unknown;
}

export type ValueFeed = 'valueAxis' | 'valueAxis2' | 'actualValues';
