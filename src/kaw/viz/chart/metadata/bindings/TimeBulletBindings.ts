import feedTable from './feedTable.ts';

/** The feeds of bullet charts over time. */
const TimeBulletBindings = feedTable({
  timeAxis: {},
  color: { acceptMND: false },
  actualValues: {},
  additionalValues: {},
  targetValues: {},
});

export default TimeBulletBindings;
