import feedTable from './feedTable.ts';

/** The feeds of column charts over time. */
const TimeYColumnBindings = feedTable({
  timeAxis: {},
  valueAxis: {},
  color: {},
});

export default TimeYColumnBindings;
