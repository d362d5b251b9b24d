const DEFAULT = 0.25;
/** For a few letters: a small chart gives an axis this much in pixels, but not most of its room. */
const READABLE = 60;
const MOST_OF_SMALL = 0.4;

/** The largest share of a chart's main area that an axis may take across its direction. */
const axisShare = {
  /** What cannot be a share stands for the default one. */
  parse(value: any): number {
    const share = Number.parseFloat(value);
    return share >= 0 && share <= 1 ? share : DEFAULT;
  },

  /** In pixels of the main area's extent. */
  lengthOf(share: number, extent: number): number {
    const least = share === DEFAULT ? Math.min(READABLE, MOST_OF_SMALL * extent) : 0;
    return Math.max(share * extent, least);
  },
};

export default axisShare;
