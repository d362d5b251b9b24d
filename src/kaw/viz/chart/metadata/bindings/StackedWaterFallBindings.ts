import feedTable from './feedTable.ts';

/** The feeds of stacked waterfall charts. Without a colour, the last category gives the segments. */
const StackedWaterFallBindings = feedTable({
  categoryAxis: {},
  color: { acceptMND: false },
  waterfallType: {},
  valueAxis: {},
});

export default StackedWaterFallBindings;
