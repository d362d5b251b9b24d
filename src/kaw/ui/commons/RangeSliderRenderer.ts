/*
 * Writes a range slider as an outer element with three nested rail elements, the innermost of
 * which holds ticks, highlight and grips. The order in render matters: the opening steps leave
 * elements open that the End steps close. Steps call each other through this, so a renderer built
 * from this object can replace single ones. Highlight and grips get no position here; the slider
 * finds them by their ids and places them after rendering.
 */
import decimals from '../../m/shared/decimals.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { RangeSlider } from './RangeSlider.ts';

/** What a grip tells assistive technology, and the tip that it has. */
export interface GripState {
  /**
   * Where it is undefined, no title is written.
   */
  title?: string;
  valuemin: string | number;
  valuemax: string | number;
  valuenow: number;
  valuetext: string | number;
}

/** Each part is a step of its own, which the renderers of other sliders replace. */
const RangeSliderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, slider: RangeSlider): void {
    this.renderEnclosingDiv(rm, slider);
    this.renderSliderBar(rm, slider);
    this.renderTicksAndLabels(rm, slider);
    this.renderHighlightBar(rm, slider);
    this.renderGrips(rm, slider);
    this.renderSliderBarEnd(rm);
    this.renderEnclosingDivEnd(rm);
  },

  /** Further classes and attributes of the slider's element. */
  controlAdditionalCode(_rm: RendererInterface, _slider: RangeSlider): void {},

  /** Leaves the start tag closed. */
  renderEnclosingDiv(rm: RendererInterface, slider: RangeSlider): void {
    const isHorizontal = !slider.getVertical();
    const tooltip = slider.getTooltip_AsString();
    rm.openStart('div', slider).class('kawUiSli');
    // Runs while the start tag is open, so it can add to the tag but must not write content.
    this.controlAdditionalCode(rm, slider);
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    // A vertical slider takes no notice of its width.
    if (isHorizontal && slider.getWidth()) {
      rm.style('width', slider.getWidth());
    }
    // Disabled goes before read-only: a slider that is neither enabled nor editable gets
    // kawUiSliDsbl.
    rm.class(`kawUiSli${!slider.getEnabled() ? 'Dsbl' : slider.getEditable() ? 'Std' : 'Ro'}`);
    if (isHorizontal) {
      rm.class('kawUiSliHori');
    }
    rm.openEnd();
  },

  renderEnclosingDivEnd(rm: RendererInterface): void {
    rm.close('div');
  },

  renderSliderBar(rm: RendererInterface, slider: RangeSlider): void {
    rm.openStart('div', slider.getId('right')).class('kawUiSliR').openEnd();
    rm.openStart('div', slider.getId('left')).class('kawUiSliL').openEnd();
    rm.openStart('div', slider.getId('bar')).class('kawUiSliBar').openEnd();
  },

  renderSliderBarEnd(rm: RendererInterface): void {
    // One for each element that renderSliderBar leaves open: bar, left and right. A replacement of
    // either step has to keep the two in balance.
    rm.close('div').close('div').close('div');
  },

  renderTicksAndLabels(rm: RendererInterface, slider: RangeSlider): void {
    const labels = slider.getLabels() ?? [];
    const [min, max] = [slider.getMin(), slider.getMax()];
    // Labels, if there are any, decide the number of ticks. Otherwise it is one more than the
    // parts: 4 units give 5 ticks, 0 units none.
    const ticks = labels.length || (slider.getTotalUnits() > 0 ? slider.getTotalUnits() + 1 : 0);
    const last = ticks - 1;
    for (let step = 0; step < ticks; step++) {
      // A single tick makes last 0; it goes to the start instead of dividing 0 by 0.
      const share = last > 0 ? step / last : 0;
      const place = `${share * 100}%`;
      rm.openStart('div', slider.getId(`tick${step}`)).class('kawUiSliTick');
      // Counts from the start of the reading direction, so ticks need no case for right to left.
      rm.style('inset-inline-start', place).openEnd().close('div');
      if (slider.getStepLabels()) {
        rm.openStart('div', slider.getId(`text${step}`)).class('kawUiSliText');
        if (step === 0 || step === last) {
          rm.class(step === 0 ? 'kawUiSliTextLeft' : 'kawUiSliTextRight');
        }
        rm.style('inset-inline-start', place).openEnd();
        // From 0 to 50 with 5 ticks, step 1 has a share of 0.25 and the text 12.5. Rounding drops
        // the remains of floating-point sums, as in 0.30000000000000004.
        rm.text(labels[step] ?? String(decimals.round(min + share * (max - min), 10))).close('div');
      }
    }
  },

  renderHighlightBar(rm: RendererInterface, slider: RangeSlider): void {
    rm.openStart('div', slider.getId('hili')).class('kawUiSliHiLi').openEnd().close('div');
  },

  /** The later grip is above the other one. */
  renderGrips(rm: RendererInterface, slider: RangeSlider): void {
    // What is written later lies on top, so a second grip that alone is pinned goes first. If both
    // or neither are pinned, the second is on top.
    if (slider.getPinGrip2() && !slider.getPinGrip()) {
      this.renderGrip2(rm, slider);
      this.renderGrip(rm, slider);
    } else {
      this.renderGrip(rm, slider);
      this.renderGrip2(rm, slider);
    }
  },

  renderGrip(rm: RendererInterface, slider: RangeSlider): void {
    this.writeGrip(rm, slider, 'grip', slider.getPinGrip(), this.getGripState(slider));
  },

  renderGrip2(rm: RendererInterface, slider: RangeSlider): void {
    this.writeGrip(rm, slider, 'grip2', slider.getPinGrip2(), this.getGrip2State(slider));
  },

  // The other grip's value is the limit: with grips at 20 and 70 from 0 to 100, this one may go
  // from 0 to 70.
  getGripState(slider: RangeSlider): GripState {
    const value = slider.getValue();
    return {
      valuemin: slider.getMin(),
      valuemax: slider.getValue2(),
      valuenow: value,
      valuetext: value,
    };
  },

  // With the same numbers, this one may go from 20 to 100.
  getGrip2State(slider: RangeSlider): GripState {
    const value = slider.getValue2();
    return {
      valuemin: slider.getValue(),
      valuemax: slider.getMax(),
      valuenow: value,
      valuetext: value,
    };
  },

  /** Ids that describe the grips, if not those that the application names. */
  getDescription(_slider: RangeSlider): string | undefined {
    return undefined;
  },

  writeGrip(
    rm: RendererInterface,
    slider: RangeSlider,
    part: 'grip' | 'grip2',
    isPinned: boolean,
    { title, ...state }: GripState,
  ): void {
    const id = slider.getId(part);
    rm.openStart('div', id).class('kawUiSliGrip');
    if (isPinned) {
      rm.class('kawUiSliGripPin');
    }
    // A read-only slider's grips can still be reached by the tab key, though they are announced as
    // disabled below.
    rm.attr('tabindex', slider.getEnabled() ? '0' : '-1');
    if (title !== undefined) {
      rm.attr('title', title);
    }
    // The title was taken out of the state above, as it is written as a plain attribute.
    rm.accessibilityState(slider, {
      role: 'slider',
      controls: id,
      orientation: slider.getVertical() ? 'vertical' : 'horizontal',
      ...state,
      disabled: !slider._canMove(),
      describedby: this.getDescription(slider),
      live: 'assertive',
    });
    rm.openEnd().text('▲').close('div');
  },
};

export default RangeSliderRenderer;
