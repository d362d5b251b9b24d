import feedTable from './feedTable.ts';

/** The feeds of stacked combination charts over time. */
const TimeYStackedCombinationBindings = feedTable({
  timeAxis: {},
  color: { min: 1 },
  valueAxis: { min: 2 },
});

export default TimeYStackedCombinationBindings;
