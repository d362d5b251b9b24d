/** The tests that a filter knows. */
const FilterOperator = {
  EQ: 'EQ',
  NE: 'NE',
  LT: 'LT',
  LE: 'LE',
  GT: 'GT',
  GE: 'GE',
  /** Between two values, both included. */
  BT: 'BT',
  NB: 'NB',
  Contains: 'Contains',
  NotContains: 'NotContains',
  StartsWith: 'StartsWith',
  NotStartsWith: 'NotStartsWith',
  EndsWith: 'EndsWith',
  NotEndsWith: 'NotEndsWith',
  /** At least one entry of a collection fulfils the condition. */
  Any: 'Any',
  /** Every entry of a collection fulfils the condition. */
  All: 'All',
} as const;

type FilterOperator = keyof typeof FilterOperator;

export default FilterOperator;
