import feedTable from './feedTable.ts';

/** The feeds of waterfall charts. */
const WaterFallBindings = feedTable({
  categoryAxis: {},
  waterfallType: {},
  valueAxis: {},
});

export default WaterFallBindings;
