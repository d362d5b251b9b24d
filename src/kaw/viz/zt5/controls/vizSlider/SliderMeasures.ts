/** The sizes by which a chart slider places its tooltips. An unknown one is 0. */
import type { Slider } from '../../../../m/Slider.ts';

export interface Measures {
  /** In percent of the track. */
  tooltipHalf: number;
  handleHalf: number;
}

const CHARACTER_WIDTH_PX = 8;

const SliderMeasures = {
  CHARACTER_WIDTH_PX,
  UNKNOWN: { tooltipHalf: 0, handleHalf: 0 } satisfies Measures,

  of(slider: Slider, textWidth: number): Measures {
    const width = slider.getDomRef('inner')?.clientWidth;
    const handle = slider.getFocusDomRef();
    if (!width || !handle) {
      return SliderMeasures.UNKNOWN;
    }

    return {
      tooltipHalf: ((textWidth / 2 + CHARACTER_WIDTH_PX) / width) * 100,
      handleHalf: (handle.offsetWidth / 2 / width) * 100,
    };
  },

  /** Room for the longer limit with a point and the decimals of the step. */
  longestTextWidth(slider: Slider): number {
    const [min, max] = [slider.getMin(), slider.getMax()];
    const longest = String(Math.abs(min) > Math.abs(max) ? min : max);
    const decimals = slider.getDecimalPrecisionOfNumber(slider._getStep());

    return (longest.length + decimals + 1) * CHARACTER_WIDTH_PX;
  },

  /** Where the container of one tooltip begins, in percent: over its handle, and within the slider. */
  placeTooltip(percent: number, { tooltipHalf, handleHalf }: Measures): number {
    if (percent < handleHalf / 2) {
      return -handleHalf;
    }
    const isAtEnd = percent > 100 - tooltipHalf + handleHalf;
    return isAtEnd ? 100 - 2 * tooltipHalf + handleHalf : percent - tooltipHalf;
  },

  /** How far the container of two tooltips is from both ends of the slider, so that they don't overlap. */
  placeTooltips(low: number, high: number, measures: Measures): [start: number, end: number] {
    const { tooltipHalf, handleHalf } = measures;
    const end = 100 - high - tooltipHalf;
    const isAtEnd = high >= 100 - handleHalf / 2 || end < -handleHalf;

    return [startOfTooltips(low, high - low, measures), isAtEnd ? -handleHalf : end];
  },
};

export default SliderMeasures;

function startOfTooltips(low: number, span: number, { tooltipHalf, handleHalf }: Measures): number {
  const start = low - tooltipHalf;
  const limit = Math.floor(100 - 2 * tooltipHalf - Math.min(span / 2, tooltipHalf) + handleHalf);
  const overlap = Math.max(2 * tooltipHalf - span, 0);

  if (start <= handleHalf / 2) {
    return -handleHalf;
  }
  return low >= limit
    ? 100 - 4 * tooltipHalf + handleHalf
    : Math.max(start - overlap / 2, -handleHalf);
}
