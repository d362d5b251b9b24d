/** Writes a slider. Renderers of variants spread this one and replace its steps. */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Slider } from './Slider.ts';
import decimals from './shared/decimals.ts';
import TICKMARKS from './slider/tickmarks.ts';

const CSS_CLASS = 'kawMSlider';
/**
 * Holds true or false on the tick marks, which tells those that the value has reached from the
 * rest.
 */
const ACTIVE = 'data-zt5-active-tickmark';

const SliderRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  // The steps are called through "this", so that a variant's replacements take effect. Their order
  // is the order of the elements: tick marks, progress and handles lie in the inner element, the
  // labels and the input after it.
  render(rm: RendererInterface, slider: Slider): void {
    const tooltip = slider.getTooltip_AsString();

    rm.openStart('div', slider);
    this.addClass(rm, slider);
    rm.class(slider.getEnabled() ? '' : `${CSS_CLASS}Disabled`).style('width', slider.getWidth());
    if (tooltip && slider.getShowHandleTooltip()) {
      rm.attr('title', slider._formatValueByCustomElement(tooltip));
    }
    rm.openEnd();

    rm.openStart('div', slider.getId('inner'));
    this.addInnerClass(rm, slider);
    rm.class(slider.getEnabled() ? '' : `${CSS_CLASS}InnerDisabled`).openEnd();
    this.renderTickmarks(rm, slider);
    if (slider.getProgress()) {
      this.renderProgressIndicator(rm, slider);
    }
    this.renderHandles(rm, slider);
    rm.close('div');

    this.renderLabels(rm, slider);
    // Browsers leave a field without a name out of a form's data, so without one no input is
    // written.
    if (slider.getName()) {
      this.renderInput(rm, slider);
    }
    rm.close('div');
  },

  addClass(rm: RendererInterface, _slider: Slider): void {
    rm.class(CSS_CLASS);
  },

  addInnerClass(rm: RendererInterface, slider: Slider): void {
    rm.class(`${CSS_CLASS}Inner`);
    rm.class(slider.getProperty('handlePressed') ? `${CSS_CLASS}Pressed` : '');
  },

  renderProgressIndicator(rm: RendererInterface, slider: Slider): void {
    rm.openStart('div', slider.getId('progress'));
    this.addProgressIndicatorClass(rm, slider);
    this.addProgressIndicatorStyles(rm, slider);
    // Hidden from screen readers, since the handle already tells them the value.
    rm.attr('aria-hidden', true).openEnd().close('div');
  },

  addProgressIndicatorClass(rm: RendererInterface, slider: Slider): void {
    rm.class(`${CSS_CLASS}Progress`);
    rm.class(slider.getEnableTickmarks() ? `${CSS_CLASS}ProgressWithTickmarks` : '');
  },

  addProgressIndicatorStyles(rm: RendererInterface, slider: Slider): void {
    // With limits 0 and 200, a value of 50 gives a width of 25%.
    rm.style('width', `${slider._getPercentOfValue(slider.getValue())}%`);
  },

  // handles

  renderHandles(rm: RendererInterface, slider: Slider): void {
    for (const index of slider._getValues().keys()) {
      this.renderHandle(rm, slider, index);
    }
  },

  renderHandle(rm: RendererInterface, slider: Slider, index: number): void {
    // Value, id and label of a handle are all found by the same index, so the lists that the
    // slider returns must agree in their order.
    const value = slider._getValues()[index];

    rm.openStart('span', slider._getHandleIds()[index]);
    // A native title would show up beside the advanced tooltip, so it is left out when that one is
    // in use.
    if (slider.getShowHandleTooltip() && !slider.getShowAdvancedTooltip()) {
      this.writeHandleTooltip(rm, slider, index);
    }
    if (slider.getInputsAsTooltips()) {
      rm.attr('aria-describedby', InvisibleText.getStaticId('kaw.m', 'SLIDER_INPUT_TOOLTIP'));
      // A disabled handle can't take the focus, so the key is not announced for it.
      if (slider.getEnabled()) {
        rm.attr('aria-keyshortcuts', 'F2');
      }
    }
    this.addHandleClass(rm, slider);
    // Measured from the right in right-to-left languages, so the same percentage serves both
    // directions. With limits 20 and 60, a value of 30 stands at 10 of 40, which is 25%.
    rm.style(slider._getStartSide(), `${slider._getPercentOfValue(value)}%`);
    this.writeAccessibilityState(rm, slider, index);
    if (slider.getEnabled()) {
      rm.attr('tabindex', 0);
    }
    rm.openEnd().close('span');
  },

  addHandleClass(rm: RendererInterface, _slider: Slider): void {
    rm.class(`${CSS_CLASS}Handle`);
  },

  writeHandleTooltip(rm: RendererInterface, slider: Slider, index: number): void {
    rm.attr('title', textOf(slider, index));
  },

  // The current value has to be a number for screen readers, so a label that is a word goes into
  // valuetext. If 1 has the label "Low", valuetext is "Low" and valuenow stays "1". A numeric
  // label replaces the plain number in valuenow when a scale is in use, and valuetext is then left
  // out.
  writeAccessibilityState(rm: RendererInterface, slider: Slider, index: number): void {
    const value = slider._getValues()[index];
    const text = slider._formatValueByCustomElement(value);
    const isWord = slider._isElementsFormatterNotNumerical(value);
    const label = slider.getAggregation('_handlesLabels')?.[index];

    rm.accessibilityState(slider, {
      role: 'slider',
      orientation: 'horizontal',
      valuemin: slider.toFixed(slider.getMin()),
      valuemax: slider.toFixed(slider.getMax()),
      valuenow: slider._getUsedScale() && !isWord ? text : slider.toFixed(value),
      valuetext: isWord ? text : undefined,
      labelledby: { value: label?.getId(), append: true },
    });
  },

  renderLabels(rm: RendererInterface, slider: Slider): void {
    for (const label of slider.getAggregation('_handlesLabels') ?? []) {
      rm.renderControl(label);
    }
  },

  renderInput(rm: RendererInterface, slider: Slider): void {
    rm.voidStart('input', slider.getId('input')).attr('type', 'text').class(`${CSS_CLASS}Input`);
    if (!slider.getEnabled()) {
      rm.attr('disabled', 'disabled');
    }
    // The input carries the text of the first handle, formatted as in that handle's title.
    rm.attr('name', slider.getName()).attr('value', textOf(slider, 0)).voidEnd();
  },

  // tick marks

  renderTickmarks(rm: RendererInterface, slider: Slider): void {
    const scale = slider._getUsedScale();
    if (!scale) {
      return;
    }
    const [min, max, step] = [slider.getMin(), slider.getMax(), slider._getStep()];
    const count = scale.calcNumberOfTickmarks(Math.abs(min - max), step, TICKMARKS.MAX_POSSIBLE);
    // _calcTickmarksDistance returns a value and not a length; its percentage is the width of one
    // gap, because the first mark stands at 0%. With limits 0 and 100, step 5 and 11 marks, 20
    // steps over 10 gaps make 2 steps each, so the value is 10 and the gap 10%.
    const distance = slider._getPercentOfValue(this._calcTickmarksDistance(count, min, max, step));
    const perLabel = scale.getTickmarksBetweenLabels();
    const openTick = (width: string) =>
      rm.openStart('li').class(`${CSS_CLASS}Tick`).style('width', width);

    rm.openStart('ul').class(`${CSS_CLASS}Tickmarks`).openEnd();
    // The first and the last mark have a label whatever the scale says, so both are written
    // outside the loop.
    this.renderTickmarksLabel(rm, slider, min);
    openTick(`${distance}%`).attr(ACTIVE, this.shouldRenderFirstActiveTickmark(slider));
    rm.openEnd().close('li');
    // The loop leaves out index 0 and the last index. With 11 marks it runs from 1 to 9.
    for (let index = 1; index <= count - 2; index++) {
      // Without a number of marks between labels, just the two limits are labelled. With 5 and
      // gaps of 10%, the mark at index 5 gets the label for 50%, which _getValueOfPercent turns
      // back into a value.
      if (perLabel && index % perLabel === 0) {
        this.renderTickmarksLabel(rm, slider, slider._getValueOfPercent(index * distance));
      }
      openTick(`${distance}%`);
      this.applyTickmarkStyles(rm, slider, index, count);
      rm.openEnd().close('li');
    }
    this.renderTickmarksLabel(rm, slider, max);
    // A mark is as wide as the gap that follows it, so the last one has no width.
    openTick('0').attr(ACTIVE, this.shouldRenderLastActiveTickmark(slider));
    rm.openEnd().close('li').close('ul');
  },

  renderTickmarksLabel(rm: RendererInterface, slider: Slider, value: number): void {
    // The digits come from the step alone; by default toFixed would also count those of the lower
    // limit.
    const fixed = slider.toFixed(value, slider.getDecimalPrecisionOfNumber(slider._getStep()));
    rm.openStart('li').class(`${CSS_CLASS}TickLabel`);
    rm.style(slider._getStartSide(), `${slider._getPercentOfValue(value)}%`).openEnd();
    rm.openStart('div').class(`${CSS_CLASS}Label`).openEnd();
    rm.text(slider._formatValueByCustomElement(fixed, 'scale')).close('div').close('li');
  },

  /** The value of the first tick mark after the lower limit. The steps are shared among the gaps. */
  _calcTickmarksDistance(count: number, min: number, max: number, step: number): number {
    // Rounded before the floor, because a division may fall just short of a whole number: 0.3 /
    // 0.1 gives 2.9999999999999996, which would count as 2 steps and not 3.
    const steps = Math.floor(decimals.round(Math.abs(min - max) / step, 10));
    // A count of 1 or less is taken as one gap, which avoids a division by zero.
    return min + Math.ceil(steps / Math.max(count - 1, 1)) * step;
  },

  applyTickmarkStyles(rm: RendererInterface, slider: Slider, index: number, count: number): void {
    // For 50 between 0 and 100 with 11 marks, 0.5 * 11 is 5.5, so the marks up to index 5 are
    // active, the last of them at 50%.
    const percent = Math.trunc(slider._getPercentOfValue(slider.getValue()));
    rm.attr(ACTIVE, index <= (percent / 100) * count);
  },

  shouldRenderFirstActiveTickmark(_slider: Slider): boolean {
    // No value lies below the lower limit, so the first mark counts as reached.
    return true;
  },

  shouldRenderLastActiveTickmark(slider: Slider): boolean {
    // The last value is that of the highest handle, so this also holds for a variant with several
    // handles.
    return slider._getValues().at(-1) === slider.getMax();
  },
};

export default SliderRenderer;

/**
 * Fixes the decimals first and then asks for a label, so label lookups get the number as a string
 * such as "5".
 */
function textOf(slider: Slider, index: number): string {
  return slider._formatValueByCustomElement(slider.toFixed(slider._getValues()[index]));
}
