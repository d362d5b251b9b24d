/** The kinds of feeds, and of the data of what is on them. */
const FeedItemType = {
  MEASURE: 'Measure',
  DIMENSION: 'Dimension',
  SUBTOTAL: 'Subtotal',
  GEOGRAPHY: 'Geography',
  ROWS: 'rows',
  ROW_SUBTOTALS: 'r_subtotals',
  COLUMNS: 'columns',
  COLUMNS_SUBTOTALS: 'c_subtotals',
  CALCULATION: 'calculation',
  LEVEL: 'level',
  HIERARCHY: 'hierarchy',
} as const;

export default FeedItemType;
