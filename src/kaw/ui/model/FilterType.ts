import enumOf from '../../base/util/enumOf.ts';

/** A binding keeps the filters that controls set apart from those of the application. */
const FilterType = enumOf('Application', 'Control');

type FilterType = keyof typeof FilterType;

export default FilterType;
