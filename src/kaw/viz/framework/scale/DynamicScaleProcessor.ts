import type { DataModel } from '../chartmodel/DataModel.ts';
import type { MeasureResult, SeriesItem } from '../chartmodel/types.ts';
import UnitFormat from '../common/format/UnitFormat.ts';
import NumberUtils from '../common/util/NumberUtils.ts';
import type { Runtime } from '../core/Runtime.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { FeedScales } from './types.ts';

type FormatArguments = Parameters<typeof UnitFormat.format>;

/** Shows the values of one axis in thousands, millions and so on. */
export interface ScaleFactor {
  symbol: string;
  /** What follows the title that announces the factor. */
  postfix: string;
  format(...args: FormatArguments): unknown;
}

export interface DynamicScale {
  /** There is no axis title, so the chart's title shows `postfix`. */
  onlyChartTitle: boolean;
  postfix: string;
  /** No title announces the factor, so each label shows its symbol. */
  showSymbolOnDatalabel: boolean;
  /** Scaled values keep the unit of their measure. */
  showUnitOnDataLabel?: boolean;
  valueAxis?: ScaleFactor;
  valueAxis2?: ScaleFactor;
  getScaleFactor(measureId: string): ScaleFactor | undefined;
}

/** The low and the high ends of the values on the first and on the second value axis. */
export interface MinMaxTables {
  minTable: number[];
  maxTable: number[];
  minTable2?: number[];
  maxTable2?: number[];
}

const factors = [
  { size: 1e12, symbol: 'T' },
  { size: 1e9, symbol: 'B' },
  { size: 1e6, symbol: 'M' },
  { size: 1e3, symbol: 'K' },
];

/** A factor leaves no low end smaller than this, so that two decimals still show it. */
const smallestShown = 0.01;

/** Chooses the scaling factors of a chart. Subclasses say which values they are chosen for. */
export class DynamicScaleProcessor {
  protected readonly _chartType: string;
  protected readonly _properties: PropertyManager;
  protected readonly _dataModel: DataModel;
  protected readonly _scales: FeedScales;
  /** The feed of the first value axis. */
  protected _mainValue = 'valueAxis';

  constructor(
    chartType: string,
    properties: PropertyManager,
    model: DataModel,
    _runtime: Runtime,
    scales: FeedScales,
  ) {
    this._chartType = chartType;
    this._properties = properties;
    this._dataModel = model;
    this._scales = scales;
  }

  /** Nothing where all values are short enough as they are. */
  getdynamicScale(): DynamicScale | undefined {
    const { minTable, maxTable, minTable2 = [], maxTable2 = [] } = this.getMinMax();
    const valueAxis = factorFor([...minTable, ...maxTable]);
    const valueAxis2 = factorFor([...minTable2, ...maxTable2]);
    if (!valueAxis && !valueAxis2) {
      return undefined;
    }

    const isShown = (path: string) => Boolean(this._properties.get(`${path}.visible`));
    const hasAxisTitle = isShown('valueAxis') && isShown('valueAxis.title');
    // one title cannot speak for two axes
    const onlyChartTitle = !hasAxisTitle && maxTable2.length === 0;
    const second = this._dataModel.valueAxis2?.()?.metaData ?? [];
    return {
      onlyChartTitle,
      postfix: valueAxis?.postfix ?? '',
      showSymbolOnDatalabel: !(onlyChartTitle ? isShown('title') : hasAxisTitle),
      valueAxis,
      valueAxis2,
      getScaleFactor: (measure) =>
        second.some(({ id }) => id === measure) ? valueAxis2 : valueAxis,
    };
  }

  /** By default the ends of the values of all data points. */
  getMinMax(): MinMaxTables {
    let [min, max] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
    for (const item of this._dataModel.series().flat()) {
      const value = item && this.getValue(item);
      if (!NumberUtils.isNoValue(value)) {
        min = Math.min(min, Number(value));
        max = Math.max(max, Number(value));
      }
    }
    return { minTable: [this.cleanValue(min)], maxTable: [this.cleanValue(max)] };
  }

  getValue(item: SeriesItem): unknown {
    return item[this._mainValue];
  }

  /** What is no finite number counts as 0. */
  cleanValue(value: unknown): number {
    return NumberUtils.isNoValue(value) ? 0 : Number(value);
  }

  cleanRange([min, max]: readonly unknown[]): [min: number, max: number] {
    return [this.cleanValue(min), this.cleanValue(max)];
  }

  protected _mainResult(): MeasureResult | undefined {
    return this._dataModel.feed<MeasureResult>(this._mainValue);
  }
}

function factorFor(ends: readonly number[]): ScaleFactor | undefined {
  const sizes = ends.filter(Boolean).map(Math.abs);
  const limit = Math.min(Math.max(0, ...sizes), Math.min(...sizes) / smallestShown);
  const factor = factors.find(({ size }) => size <= limit);
  return (
    factor && {
      symbol: factor.symbol,
      postfix: ` (${factor.symbol})`,
      format: (value, ...rest) =>
        UnitFormat.format(
          NumberUtils.isNoValue(value) ? value : Number(value) / factor.size,
          ...rest,
        ),
    }
  );
}

export default DynamicScaleProcessor;
