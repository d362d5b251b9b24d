import feedTable from './feedTable.ts';

/** The feeds of combination charts with two value axes. */
const XYYCombinationBindings = feedTable({
  dataFrame: {},
  trellisColumn: { acceptMND: false },
  trellisRow: { acceptMND: false },
  categoryAxis: { acceptMND: false },
  color: {},
  valueAxis: {},
  valueAxis2: {},
});

export default XYYCombinationBindings;
