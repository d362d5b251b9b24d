import propFields, { type PropConfig } from './propFields.ts';

/** Of the title of a chart. */
const ChartTitlePropConfig = { instance: (): PropConfig => propFields.font('title.style') };

export default ChartTitlePropConfig;
