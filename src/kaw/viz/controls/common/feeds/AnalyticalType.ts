/** The kinds of what can be put onto a feed. */
const AnalyticalType = {
  UNIVERSAL: 'universal',
  MEASURE: 'measure',
  DIMENSION: 'dimension',
  HIERARCHY: 'hierarchy',
  /** The names of the measures, as a dimension. */
  MND: 'mnd',

  /** Whether a place for the one kind takes an object of the other. */
  compatible(accepting: string, offered: string): boolean {
    switch (accepting) {
      case AnalyticalType.UNIVERSAL:
        return true;
      case AnalyticalType.DIMENSION:
        return ['dimension', 'hierarchy', 'mnd'].includes(offered);
      default:
        return accepting === offered;
    }
  },
};

export default AnalyticalType;
