import feedTable from './feedTable.ts';

/** The feeds of scatter and bubble charts. */
const YYBindings = feedTable({
  dataFrame: {},
  trellisColumn: {},
  trellisRow: {},
  color: { acceptMND: false },
  shape: {},
  valueAxis: { max: 1 },
  valueAxis2: { max: 1 },
  bubbleWidth: {},
});

export default YYBindings;
