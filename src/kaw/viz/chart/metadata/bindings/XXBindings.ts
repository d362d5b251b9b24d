import feedTable from './feedTable.ts';

/** The feeds of heat maps. */
const XXBindings = feedTable({
  categoryAxis: { acceptMND: false },
  categoryAxis2: {},
  quantizeColor: { min: 1 },
});

export default XXBindings;
