const DEFAULT = 0.25;
/** For a few letters: what a small chart gives an axis in pixels, up to this share of its room. */
const READABLE = 60;
const MOST = 0.5;

/** The largest share of a chart's main area that an axis may take across its direction. */
const axisShare = {
  /** What cannot be a share stands for the default one. */
  parse(value: any): number {
    const share = Number.parseFloat(value);
    return share >= 0 && share <= 1 ? share : DEFAULT;
  },

  /** In pixels, of the main area's extent. The user's own share holds also where labels need more. */
  lengthOf(share: number, extent: number, hasOpposite: boolean): number {
    const isFree = share === DEFAULT && !hasOpposite;
    return Math.max(share * extent, isFree ? Math.min(READABLE, MOST * extent) : 0);
  },
};

export default axisShare;
