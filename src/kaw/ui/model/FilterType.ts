/** A binding keeps the filters that controls set apart from those of the application. */
const FilterType = {
  Application: 'Application',
  Control: 'Control',
} as const;

type FilterType = keyof typeof FilterType;

export default FilterType;
