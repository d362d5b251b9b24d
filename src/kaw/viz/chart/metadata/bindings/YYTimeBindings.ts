import feedTable from './feedTable.ts';

/** The feeds of scatter and bubble charts over time. */
const YYTimeBindings = feedTable({
  color: { acceptMND: false },
  shape: {},
  valueAxis: { max: 1 },
  timeAxis: { sort: false },
  bubbleWidth: {},
});

export default YYTimeBindings;
