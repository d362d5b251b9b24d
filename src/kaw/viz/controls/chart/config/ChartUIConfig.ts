import type { PropertyTree } from '../../../framework/core/options.ts';

/** What a new chart looks like. Types have settings of their own on top of the common ones. */
const ChartUIConfig = {
  instance: (): PropertyTree => ({
    defaultProperties: {
      title: { visible: true, alignment: 'center' },
      legend: { visible: true, title: { visible: true } },
    },
    specificProperties: {
      'viz/number': { title: { visible: false } },
    },
  }),
};

export default ChartUIConfig;
