/** Both axes show values, so only their titles tell which is which. */
import type { PropertyTree } from '../../../framework/core/options.ts';

const TITLED_AXES = { xAxis: { title: { visible: true } }, yAxis: { title: { visible: true } } };

/** What a new chart looks like. Types have settings of their own on top of the common ones. */
const ChartUIConfig = {
  instance: (): PropertyTree => ({
    defaultProperties: {
      title: { visible: true, alignment: 'center' },
      legend: { visible: true, title: { visible: true } },
    },
    specificProperties: {
      'viz/number': { title: { visible: false } },
      'viz/scatter': TITLED_AXES,
      'viz/bubble': TITLED_AXES,
    },
  }),
};

export default ChartUIConfig;
