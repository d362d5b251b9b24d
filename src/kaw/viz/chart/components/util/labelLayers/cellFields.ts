const UPRIGHT = {
  band: 'cellHeight',
  across: 'cellWidth',
  minAcross: 'minCellWidth',
  contentAlong: 'contentHeight',
  contentAcross: 'contentWidth',
} as const;

const LYING = {
  band: 'cellWidth',
  across: 'cellHeight',
  minAcross: 'minCellHeight',
  contentAlong: 'contentWidth',
  contentAcross: 'contentHeight',
} as const;

/** Which fields of a cell and of a label size run along an axis, and which across it. */
function cellFields(isVertical: boolean) {
  return isVertical ? UPRIGHT : LYING;
}

export default cellFields;
