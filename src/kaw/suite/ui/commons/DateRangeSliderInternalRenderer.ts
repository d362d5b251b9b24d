/*
 * Builds on RangeSliderRenderer by spreading it and then redefining the parts that differ for
 * dates: the order of output, the bubbles, the tooltip and the state of the grips. render opens
 * the enclosing div and the bar, fills them through methods of this object, and closes them last.
 * The two bubbles and the space kept for them depend on the same getShowBubbles setting.
 */
import type { Label } from '../../../m/Label.ts';
import RangeSliderRenderer, { type GripState } from '../../../ui/commons/RangeSliderRenderer.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { DateRangeSliderInternal } from './DateRangeSliderInternal.ts';
import tooltipDescription from './daterange/tooltipDescription.ts';

const BUBBLE_CLASS = 'kawSuiteUiCommonsDateRangeSliderBubble';

/**
 * The spread must come first: members written after it replace inherited ones of the same name.
 * Calls through "this" then reach the replacements, so render has to be called as a method of this
 * object.
 */
const DateRangeSliderInternalRenderer = {
  ...RangeSliderRenderer,

  render(rm: RendererInterface, slider: DateRangeSliderInternal): void {
    this.renderEnclosingDiv(rm, slider);
    if (slider.getShowBubbles()) {
      this.renderBufferDivForBubbles(rm, slider);
    }
    this.renderAriaGripTooltip(rm, slider);
    if (slider.getShowBubbles()) {
      this.renderBubbles(rm, slider);
    }
    this.renderSliderBar(rm, slider);
    this.renderTicksAndLabels(rm, slider);
    this.renderHighlightBar(rm, slider);
    this.renderGrips(rm, slider);
    this.renderSliderBarEnd(rm);
    this.renderEnclosingDivEnd(rm);
  },

  controlAdditionalCode(rm: RendererInterface, slider: DateRangeSliderInternal): void {
    if (slider.getShowBubbles()) {
      rm.class('kawUiSuiteDRSliBub');
    }
  },

  /** Room for the bubbles, which take none. */
  renderBufferDivForBubbles(rm: RendererInterface, slider: DateRangeSliderInternal): void {
    const id = slider.getId('bubbleBuffer');
    rm.openStart('div', id).style('height', '40px').openEnd().close('div');
  },

  renderAriaGripTooltip(rm: RendererInterface, slider: DateRangeSliderInternal): void {
    tooltipDescription.write(rm, slider);
  },

  getDescription: tooltipDescription.idsOf,

  renderBubbles(rm: RendererInterface, slider: DateRangeSliderInternal): void {
    writeBubble(rm, slider.getId('bubble'), slider._oBubble);
    writeBubble(rm, slider.getId('bubble2'), slider._oBubble2);
  },

  // Each grip is bounded by the other one. With a range from January to December and values in
  // March and June, this grip goes from January to June, and the second from March to December.
  // The bounds and the text are formatted dates, while valuenow stays the raw slider value.
  getGripState(slider: DateRangeSliderInternal): GripState {
    const text = slider.getFormattedDate(slider.getValueDate());
    return {
      valuemin: slider.getFormattedDate(slider.getMinDate()),
      valuemax: slider.getFormattedDate(slider.getValue2Date()),
      valuenow: slider.getValue(),
      valuetext: text,
    };
  },

  getGrip2State(slider: DateRangeSliderInternal): GripState {
    return {
      title: String(slider.getValue2()),
      valuemin: slider.getFormattedDate(slider.getValueDate()),
      valuemax: slider.getFormattedDate(slider.getMaxDate()),
      valuenow: slider.getValue2(),
      valuetext: slider.getFormattedDate(slider.getValue2Date()),
    };
  },
};

export default DateRangeSliderInternalRenderer;

function writeBubble(rm: RendererInterface, id: string, bubble: Label | undefined): void {
  rm.openStart('div', id).class(BUBBLE_CLASS).openEnd();
  rm.openStart('div').class(`${BUBBLE_CLASS}Lbl`).openEnd();
  // Closes the label div first and then the bubble div.
  rm.renderControl(bubble).close('div').close('div');
}
