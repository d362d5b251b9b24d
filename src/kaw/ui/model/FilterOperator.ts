import enumOf from '../../base/util/enumOf.ts';

/** The tests that a filter knows. */
const FilterOperator = enumOf(
  'EQ',
  'NE',
  'LT',
  'LE',
  'GT',
  'GE',
  /** Between two values, both included. */
  'BT',
  'NB',
  'Contains',
  'NotContains',
  'StartsWith',
  'NotStartsWith',
  'EndsWith',
  'NotEndsWith',
  /** At least one entry of a collection fulfils the condition. */
  'Any',
  /** Every entry of a collection fulfils the condition. */
  'All',
);

type FilterOperator = keyof typeof FilterOperator;

export default FilterOperator;
