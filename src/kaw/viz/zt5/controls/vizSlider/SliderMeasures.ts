/** The sizes by which a chart slider places its tooltips and reads the pointer. An unknown one is 0. */
import type { Slider } from '../../../../m/Slider.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';

export interface Measures {
  /** Of the slider, in pixels. */
  width: number;
  left: number;
  inset: number;
  /** In percent of the slider. */
  tooltipHalf: number;
  handleHalf: number;
}

const CHARACTER_WIDTH_PX = 8;

const SliderMeasures = {
  CHARACTER_WIDTH_PX,
  UNKNOWN: { width: 0, left: 0, inset: 0, tooltipHalf: 0, handleHalf: 0 } satisfies Measures,

  of(slider: Slider, textWidth: number): Measures {
    const [root, track] = [slider.getDomRef(), slider.getDomRef('inner')];
    const handle = slider.getFocusDomRef();
    if (!root || !track || !handle) {
      return SliderMeasures.UNKNOWN;
    }
    const { x: left, width } = Geometry.boxOf(root);
    const handleWidth = handle.clientWidth + 2 * pixelsOf(handle, 'border-left-width');

    return {
      width,
      left,
      inset: pixelsOf(root, 'padding-left'),
      tooltipHalf: percentOf(textWidth / 2 + CHARACTER_WIDTH_PX, width),
      handleHalf: percentOf(handleWidth / 2, Geometry.boxOf(track).width),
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

function pixelsOf(element: HTMLElement, property: string): number {
  return Number.parseFloat(getComputedStyle(element).getPropertyValue(property)) || 0;
}

function percentOf(part: number, whole: number): number {
  return whole ? (part / whole) * 100 : 0;
}
