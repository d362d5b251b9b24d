import SharedUtils from '../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../framework/common/util/TypeUtils.ts';

const { precise, preciseSimple, preciseObject } = SharedUtils;

/** Rounding, sizes and missing values, as classic charts understand them. */
const NumberUtils = {
  precise,
  preciseSimple,
  preciseObject,

  /** Pixels from "20px", or from a share of the total: "20%" or 0.2. There is never more than the total. */
  getSizeValue(size: unknown, total: number): number {
    const text = String(size ?? '');
    const number =
      text.includes('px') || text.includes('%') ? Number.parseFloat(text) : Number(size);
    const isLength = text.includes('px');
    const share = text.includes('%') ? number / 100 : number;
    const pixels = isLength ? Math.min(number, total) : Math.min(share, 1) * total;

    return preciseSimple(Math.max(pixels || 0, 0));
  },

  /** Whether a measure has no value there. The text of a number is none. */
  isNoValue(value: unknown): boolean {
    return !TypeUtils.isNumber(value);
  },
};

export default NumberUtils;
