import feedTable from './feedTable.ts';

/** The feeds of combination charts over time with two value axes. */
const TimeYYBindings = feedTable({
  timeAxis: { configurable: false },
  color: { min: 1, max: 1, MNDOnly: true },
  valueAxis: {},
  valueAxis2: {},
});

export default TimeYYBindings;
