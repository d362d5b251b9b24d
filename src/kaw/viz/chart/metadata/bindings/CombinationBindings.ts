/*
 * Passes six feeds to feedTable; only valueAxis sets a min, and color leaves acceptMND unset.
 */
import feedTable from './feedTable.ts';

/** The feeds of combination charts. */
const CombinationBindings = feedTable({
  dataFrame: {},
  trellisColumn: { acceptMND: false },
  trellisRow: { acceptMND: false },
  categoryAxis: { acceptMND: false },
  color: {},
  valueAxis: { min: 2 },
});

export default CombinationBindings;
