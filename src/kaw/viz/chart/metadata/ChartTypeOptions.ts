import chartTypes, { type ChartType } from './chartTypes.ts';

const PREFIX = 'info/';

/** The rows of the table of chart types, by chart id or by render type. */
const ChartTypeOptions = {
  idOf(renderType: string): string {
    return PREFIX + renderType;
  },

  renderTypeOf(type: string): string {
    return type.startsWith(PREFIX) ? type.slice(PREFIX.length) : type;
  },

  getOptions(type: string): ChartType | undefined {
    return chartTypes.get(ChartTypeOptions.renderTypeOf(type));
  },
};

export default ChartTypeOptions;
