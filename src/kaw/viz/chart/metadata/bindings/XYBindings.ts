import feedTable from './feedTable.ts';

/** The feeds of bar, column, line, area and radar charts. */
const XYBindings = feedTable({
  dataFrame: {},
  trellisColumn: {},
  trellisRow: {},
  categoryAxis: {},
  color: {},
  valueAxis: {},
});

export default XYBindings;
