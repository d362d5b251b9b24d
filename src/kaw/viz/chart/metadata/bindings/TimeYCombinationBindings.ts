import feedTable from './feedTable.ts';

/** The feeds of combination charts over time. */
const TimeYCombinationBindings = feedTable({
  timeAxis: { configurable: false },
  color: { min: 1, max: 1, MNDOnly: true },
  valueAxis: { min: 2 },
});

export default TimeYCombinationBindings;
