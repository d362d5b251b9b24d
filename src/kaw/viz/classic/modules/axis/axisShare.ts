import type { AxisType } from './contract.ts';

const DEFAULT = 0.25;
/** What a small chart gives an axis for its labels, up to a share of its room. */
const DIGITS = { pixels: 55, most: 0.3 };
const LETTERS = { pixels: 60, most: 0.5 };
const NAMES = { pixels: 100, most: 0.4 };
/** For each level of names, where they are nested. */
const NESTED_NAMES = { pixels: 100, most: 0.5 };

/** The largest share of a chart's main area that an axis may take across its direction. */
const axisShare = {
  /** What cannot be a share stands for the default one. */
  parse(value: unknown): number {
    const share = Number.parseFloat(String(value));
    return share >= 0 && share <= 1 ? share : DEFAULT;
  },

  /**
   * In pixels, of the main area's extent, for so many levels of labels. The user's own share holds also
   * where labels need more.
   */
  lengthOf(
    share: number,
    extent: number,
    hasOpposite: boolean,
    type: AxisType,
    levels = 1,
  ): number {
    if (share !== DEFAULT) {
      return share * extent;
    }
    const names = levels > 1 ? { ...NESTED_NAMES, pixels: levels * NESTED_NAMES.pixels } : NAMES;
    const alone = type === 'category' ? [LETTERS, names] : [LETTERS];
    const needs = hasOpposite ? [DIGITS] : alone;
    return Math.max(
      share * extent,
      ...needs.map(({ pixels, most }) => Math.min(pixels, most * extent)),
    );
  },
};

export default axisShare;
