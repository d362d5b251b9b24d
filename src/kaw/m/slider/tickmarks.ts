/** The limits of a slider's tick marks. */
const TICKMARKS = {
  MAX_POSSIBLE: 101,
  /** The least distances, in pixels, at which marks and labels are shown. */
  MIN_SIZE: { SMALL: 8, WITH_LABEL: 80 },
};

export default TICKMARKS;
