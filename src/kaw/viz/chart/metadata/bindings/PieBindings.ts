import feedTable from './feedTable.ts';

/** The feeds of pie and donut charts. */
const PieBindings = feedTable({
  dataFrame: {},
  size: {},
  color: { min: 1 },
});

export default PieBindings;
