import feedTable from './feedTable.ts';

/** The feeds of line charts over time. */
const TimeYBindings = feedTable({
  timeAxis: {},
  color: {},
  valueAxis: {},
});

export default TimeYBindings;
