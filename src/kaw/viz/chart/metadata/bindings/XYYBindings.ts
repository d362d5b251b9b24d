import feedTable from './feedTable.ts';

/** The feeds of bar, column and line charts with two value axes. */
const XYYBindings = feedTable({
  dataFrame: {},
  trellisColumn: { acceptMND: false },
  trellisRow: { acceptMND: false },
  categoryAxis: { acceptMND: false },
  color: { min: 1 },
  valueAxis: {},
  valueAxis2: {},
});

export default XYYBindings;
