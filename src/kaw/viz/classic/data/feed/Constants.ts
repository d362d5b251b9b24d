/** What the definitions of feeds are written with. */
const Constants = {
  Type: { Dimension: 'Dimension', Measure: 'Measure' },
  /** The `max` of a feed that takes any number. */
  Constraints: { INF: Number.POSITIVE_INFINITY },
} as const;

export default Constants;
