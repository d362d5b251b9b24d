/** The lengths of the bands, in pixels. */
const band = {
  thickness: 12,
  longest: 36,
  shortest: 12,
  gap: 1,
  /** Before the band of missing values. */
  noValueGap: 18,
  /** Multiples of the text's height, between bands and texts. */
  textGap: 0.5,
};

export default band;
