import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizRangeSlider } from './VizRangeSlider.ts';
import VizSliderBasicRenderer from './VizSliderBasicRenderer.ts';

const SHADE = 'rgba(128, 128, 128, 0.3)';
const HANDLE = { width: '12px', 'margin-inline-start': '-6px', cursor: 'ew-resize' };

/** Writes the parts of a range slider; the control puts the range into them. */
const VizRangeSliderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, slider: VizRangeSlider): void {
    const startSide = slider._getStartSide();

    rm.openStart('div', slider).class('kawMSlider').class('kawVizRangeSlider');
    rm.class(slider.getEnabled() ? '' : 'kawMSliderDisabled').style('position', 'absolute');
    rm.style('left', slider.getLeft()).style('top', slider.getTop());
    rm.style('width', slider.getWidth()).style('height', slider.getHeight()).openEnd();

    rm.openStart('div', slider.getId('inner')).class('kawMSliderInner');
    rm.style('position', 'relative').style('width', '100%').style('height', '100%').openEnd();
    VizSliderBasicRenderer.renderTickmarks(rm, slider);
    renderShade(rm, slider.getId('leftMock'), startSide);
    renderShade(rm, slider.getId('rightMock'), startSide === 'left' ? 'right' : 'left');
    renderBar(rm, slider);
    renderHandle(rm, slider, 0);
    renderHandle(rm, slider, 1);
    if (slider.getShowPercentageLabel()) {
      rm.openStart('span', slider.getId('label')).class('kawVizRangeSliderLabel');
      rm.style('position', 'absolute').style('pointer-events', 'none').openEnd().close('span');
    }
    rm.close('div');

    for (const label of slider.getAggregation('_handlesLabels') ?? []) {
      rm.renderControl(label);
    }
    if (slider.getShowStartEndLabel() || slider.getShowAdvancedTooltip()) {
      VizSliderBasicRenderer.renderTooltips(rm, slider);
    }
    if (slider.getName()) {
      VizSliderBasicRenderer.renderInput(rm, slider);
    }
    rm.close('div');
  },
};

export default VizRangeSliderRenderer;

function renderShade(rm: RendererInterface, id: string, outerSide: string): void {
  openStrip(rm, id, 'kawVizRangeSliderMock');
  rm.style(outerSide, '0').style('background', SHADE).openEnd().close('div');
}

function renderBar(rm: RendererInterface, slider: VizRangeSlider): void {
  openStrip(rm, slider.getId('progress'), 'kawMSliderProgress');
  writeSliderState(rm, slider, 2, slider.getRange().join('-'));
  rm.openEnd().close('div');
}

function renderHandle(rm: RendererInterface, slider: VizRangeSlider, index: number): void {
  openStrip(rm, slider._getHandleIds()[index], 'kawMSliderHandle');
  rm.attr('data-range-val', index === 0 ? 'start' : 'end');
  for (const [name, value] of Object.entries(HANDLE)) {
    rm.style(name, value);
  }
  writeSliderState(rm, slider, index, String(slider.getRange()[index]));
  rm.openEnd().close('div');
}

/** A part that is as high as the slider. */
function openStrip(rm: RendererInterface, id: string, className: string): void {
  rm.openStart('div', id).class(className);
  rm.style('position', 'absolute').style('top', '0').style('height', '100%');
}

function writeSliderState(
  rm: RendererInterface,
  slider: VizRangeSlider,
  labelIndex: number,
  valuenow: string,
): void {
  const label = slider.getAggregation('_handlesLabels')?.[labelIndex];

  rm.accessibilityState(slider, {
    role: 'slider',
    orientation: 'horizontal',
    valuemin: slider.getMin(),
    valuemax: slider.getMax(),
    valuenow,
    labelledby: [...slider.getAriaLabelledBy(), label?.getId()].join(' '),
  });
  if (slider.getEnabled()) {
    rm.attr('tabindex', 0);
  }
}
