import feedTable from './feedTable.ts';

/** The feeds of tree maps. */
const TreeBindings = feedTable({
  title: {},
  quantizeColor: {},
  weight: {},
});

export default TreeBindings;
