import NumberUtils from '../../framework/common/util/NumberUtils.ts';

/** From a value to a diameter in pixels. */
export type SizeFunction = (value: unknown) => number;

/** The flag says that some data points have no value. */
export type SizeDomain = readonly [low: number | undefined, high: number | undefined] & {
  withNoValue?: boolean;
};

const SMALLEST = 4;
const FALLBACK = 10;

/** Sizes of markers whose area follows a value. */
const SizeScaleUtil = {
  /** With a minimum the sizes grow from it over the domain; without one they grow from zero. */
  build(minSize: number | null | undefined, maxSize: number, domain: SizeDomain): SizeFunction {
    const minimum = minSize && (minSize < 0 || minSize > maxSize) ? FALLBACK : minSize;
    const [low, high] = domain.map(Number);

    const sizeOf = (value: number): number => {
      if (low === high) {
        return domain.withNoValue ? maxSize : FALLBACK;
      }
      if (!minimum) {
        return maxSize * Math.sqrt(Math.abs(value) / high);
      }
      return value >= low && value <= high
        ? minimum + (maxSize - minimum) * Math.sqrt((Math.abs(value) - low) / (high - low))
        : minimum;
    };

    return (value) => {
      const isUnknown = NumberUtils.isNoValue(value) || domain.every(NumberUtils.isNoValue);
      const size = isUnknown ? minimum : sizeOf(Number(value));
      return size && size > SMALLEST ? size : SMALLEST;
    };
  },
};

export default SizeScaleUtil;
