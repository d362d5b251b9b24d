/*
 * Adapts the plain slider's renderer to a range by overriding the parts that depend on where the
 * handles stand. They work from the slider's values turned into percentages.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Slider } from './Slider.ts';
import SliderRenderer from './SliderRenderer.ts';

/** Progress and active tick marks lie between the two handles. */
const RangeSliderRenderer = {
  ...SliderRenderer,

  addClass(rm: RendererInterface, slider: Slider): void {
    SliderRenderer.addClass(rm, slider);
    rm.class('kawMRangeSlider');
  },

  addProgressIndicatorStyles(rm: RendererInterface, slider: Slider): void {
    const [lower, upper] = percentsOf(slider);
    // With handles at 20% and 70% the bar starts at 20% and is 50% wide.
    rm.style(slider._getStartSide(), `${lower}%`).style('width', `${upper - lower}%`);
  },

  applyTickmarkStyles(rm: RendererInterface, slider: Slider, index: number, count: number): void {
    // Percentages become positions on the scale of marks: with 11 marks, 20% and 70% give 2 and 7,
    // so marks 2 to 7 are active. The small tolerance keeps a mark under a handle active despite
    // rounding errors.
    const [lower, upper] = percentsOf(slider).map((percent) => (percent * (count - 1)) / 100);
    rm.attr('data-zt5-active-tickmark', index >= lower - 1e-6 && index <= upper + 1e-6);
  },

  shouldRenderFirstActiveTickmark(slider: Slider): boolean {
    return percentsOf(slider)[0] === 0;
  },
};

export default RangeSliderRenderer;

function percentsOf(slider: Slider): number[] {
  // `RangeSlider._getValues` sorts its values, so the lower end comes first here and the width
  // above does not turn negative.
  return slider._getValues().map((value) => slider._getPercentOfValue(value));
}
