/*
 * Writes a range slider as one absolutely placed box: a track holding tickmarks, two shades, the
 * bar, two handles and optional labels, then the hidden-label controls and, for a named slider, an
 * input. The bar and both handles go through the same helper, which gives each the slider role,
 * the limits and its current value. No offsets or widths are derived from the range here; the ids
 * written on the parts are what later code can find them by.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizRangeSlider } from './VizRangeSlider.ts';
import VizSliderBasicRenderer from './VizSliderBasicRenderer.ts';

/** Writes the parts of a range slider; the control puts the range into them. */
const VizRangeSliderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, slider: VizRangeSlider): void {
    const startSide = slider._getStartSide();

    rm.openStart('div', slider).class('kawMSlider').class('kawVizRangeSlider');
    rm.class(slider.getEnabled() ? '' : 'kawMSliderDisabled').style('position', 'absolute');
    // The direction follows the slider's own start side, so the content of the box runs the same
    // way as the handles.
    rm.attr('dir', startSide === 'left' ? 'ltr' : 'rtl');
    rm.style('left', slider.getLeft()).style('top', slider.getTop());
    rm.style('width', slider.getWidth()).style('height', slider.getHeight()).openEnd();

    rm.openStart('div', slider.getId('inner')).class('kawMSliderInner');
    rm.style('position', 'relative').style('width', '100%').style('height', '100%').openEnd();
    VizSliderBasicRenderer.renderTickmarks(rm, slider);
    // Shades hang on opposite ends of the track. When the slider starts on the right, leftMock is
    // the one anchored at the right.
    renderShade(rm, slider.getId('leftMock'), startSide);
    renderShade(rm, slider.getId('rightMock'), startSide === 'left' ? 'right' : 'left');
    renderBar(rm, slider);
    renderHandle(rm, slider, 0);
    renderHandle(rm, slider, 1);
    if (slider.getShowPercentageLabel()) {
      rm.openStart('span', slider.getId('label')).class('kawVizRangeSliderLabel');
      rm.openEnd().close('span');
    }
    if (slider.getShowStartEndLabel() || slider.getShowAdvancedTooltip()) {
      VizSliderBasicRenderer.renderTooltips(rm, slider);
    }
    rm.close('div');

    for (const label of slider.getAggregation('_handlesLabels') ?? []) {
      rm.renderControl(label);
    }
    if (slider.getName()) {
      VizSliderBasicRenderer.renderInput(rm, slider);
    }
    rm.close('div');
  },
};

export default VizRangeSliderRenderer;

function renderShade(rm: RendererInterface, id: string, outerSide: string): void {
  rm.openStart('div', id).class('kawVizRangeSliderMock');
  rm.style(outerSide, '0').openEnd().close('div');
}

function renderBar(rm: RendererInterface, slider: VizRangeSlider): void {
  rm.openStart('div', slider.getId('progress')).class('kawMSliderProgress');
  // The bar stands for the whole span, so a range of 20 and 60 gives the value "20-60".
  writeSliderState(rm, slider, 2, slider.getRange().join('-'));
  rm.openEnd().close('div');
}

function renderHandle(rm: RendererInterface, slider: VizRangeSlider, index: number): void {
  rm.openStart('div', slider._getHandleIds()[index]).class('kawMSliderHandle');
  rm.attr('data-range-val', index === 0 ? 'start' : 'end');
  writeSliderState(rm, slider, index, String(slider.getRange()[index]));
  rm.openEnd().close('div');
}

function writeSliderState(
  rm: RendererInterface,
  slider: VizRangeSlider,
  labelIndex: number,
  valuenow: string,
): void {
  // Labels 0 and 1 belong to the handles and 2 to the bar. Without a label, only the ids from
  // ariaLabelledBy count.
  const label = slider.getAggregation('_handlesLabels')?.[labelIndex];

  rm.accessibilityState(slider, {
    role: 'slider',
    orientation: 'horizontal',
    valuemin: slider.getMin(),
    valuemax: slider.getMax(),
    valuenow,
    labelledby: [...slider.getAriaLabelledBy(), label?.getId()].join(' '),
  });
  // A div without tabindex is not reached by Tab, which keeps a disabled slider out of the tab
  // order.
  if (slider.getEnabled()) {
    rm.attr('tabindex', 0);
  }
}
