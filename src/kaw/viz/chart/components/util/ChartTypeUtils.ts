/** What follows from the name of a chart type. */
import ChartTypeOptions from '../../metadata/ChartTypeOptions.ts';
import ChartConstants from './ChartConstants.ts';

export interface ChartTypeProperty {
  /** One of the kinds of `ChartConstants`. */
  type?: string;
  /** Absent for a type without a direction. */
  isVerticalRender?: boolean;
}

/** The first that matches decides. */
const kinds: [pattern: RegExp, kind: string | undefined][] = [
  [/^(?=.*stacked).*(bar|column)/, ChartConstants.STACKED_COLUMN],
  [/stacked_combination/, ChartConstants.STACKED_COMBINATION],
  [/stacked/, undefined],
  [/bar|column/, ChartConstants.COLUMN],
  [/bullet/, ChartConstants.BULLET],
  [/line/, ChartConstants.LINE],
  [/combination/, ChartConstants.COLUMN_COMBINATION],
  [/pie|donut/, ChartConstants.PIE],
  [/^timeseries.*(scatter|bubble)/, ChartConstants.TIMESCATTER],
  [/scatter|bubble/, ChartConstants.SCATTER],
  [/heatmap/, ChartConstants.HEATMAP],
  [/treemap/, ChartConstants.TREEMAP],
  [/waterfall/, ChartConstants.WATERFALL],
  [/area/, ChartConstants.AREA],
  [/radar/, ChartConstants.RADAR],
];

const ChartTypeUtils = {
  /** The ids, followed by the trellis twin of each that has one. */
  addTrellisType(ids: readonly string[]): string[] {
    const plain = ids.filter((id) => id.includes('info/') && !id.includes('info/trellis_'));
    return [...ids, ...plain.map((id) => id.replace('info/', 'info/trellis_'))];
  },

  /** Null for a type that is not registered. */
  getChartTypeProperty(chartType: string): ChartTypeProperty | null {
    const options = ChartTypeOptions.getOptions(chartType);
    if (!options) {
      return null;
    }
    const type = kinds.find(([pattern]) => pattern.test(chartType))?.[1];
    return options.isHorizontal === undefined
      ? { type }
      : { type, isVerticalRender: !options.isHorizontal };
  },
};

export default ChartTypeUtils;
