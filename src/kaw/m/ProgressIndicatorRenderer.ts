/*
 * Draws the indicator as two parts side by side, the filled bar and the remainder, each with its
 * own copy of the text. The percentage sets the bar's `flex-basis`, and the last change of the
 * value sets how long the bar takes to get there. Classes on the root tell the ends and the upper
 * half apart for the styles.
 */
import type { ValueState } from '../ui/core/library.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ProgressIndicator } from './ProgressIndicator.ts';
import animation from './shared/animation.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

/**
 * Typed as a record over the value states, so a new state without a class fails type checking.
 */
const STATE_CLASSES: Record<ValueState, string> = {
  Warning: 'kawMPIBarCritical',
  Error: 'kawMPIBarNegative',
  Success: 'kawMPIBarPositive',
  Information: 'kawMPIBarInformation',
  None: 'kawMPIBarNeutral',
};

/**
 * Keeps the speed constant whatever the distance: a change of 25 points takes 500 ms, one of 100
 * points two seconds.
 */
const MILLISECONDS_PER_PERCENT = 20;

const ProgressIndicatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, indicator: ProgressIndicator): void {
    const percent = indicator.getPercentValue();

    rm.openStart('div', indicator).class('kawMPI');
    rm.class(
      percent === 100 ? 'kawMPIValueMax' : percent === 0 ? 'kawMPIValueMin' : 'kawMPIValueNormal',
    );
    // Exactly 50 doesn't count as the greater half. The control's tap handler uses the same limit
    // to pick the text it measures, so both must change together.
    rm.class(percent > 50 ? 'kawMPIValueGreaterHalf' : '');
    rm.style('width', indicator.getWidth()).style('height', indicator.getHeight());
    if (indicator.getEnabled()) {
      rm.attr('tabindex', -1);
    } else {
      rm.class('kawMPIBarDisabled');
    }
    rm.class(indicator.getDisplayOnly() ? 'kawMPIDisplayOnly' : '');
    rm.accessibilityState(indicator, {
      role: 'progressbar',
      valuemin: 0,
      valuenow: percent,
      valuemax: 100,
      valuetext: indicator._getAriaValueText(),
    });
    writeTooltip(rm, indicator);
    rm.openEnd();

    renderBar(rm, indicator);
    rm.openStart('div', indicator.getId('remainingBar')).class('kawMPIBarRemaining').openEnd();
    renderText(rm, indicator, 'Right');
    rm.close('div').close('div');
  },
};

function renderBar(rm: RendererInterface, indicator: ProgressIndicator): void {
  rm.openStart('div', indicator.getId('bar')).class('kawMPIBar');
  // A disabled indicator looks neutral, whatever its state.
  rm.class(STATE_CLASSES[indicator.getEnabled() ? indicator.getState() : 'None']);
  if (indicator.getDisplayAnimation() && animation.isOn()) {
    rm.style('transition-property', 'flex-basis');
    // The difference is negative when the value has grown, and a duration can't be, hence the
    // absolute value.
    rm.style(
      'transition-duration',
      `${Math.abs(indicator._fPercentValueDiff) * MILLISECONDS_PER_PERCENT}ms`,
    );
    rm.style('transition-timing-function', 'linear');
  }
  rm.style('flex-basis', `${indicator.getPercentValue()}%`).openEnd();
  renderText(rm, indicator, 'Left');
  rm.close('div');
}

/** The text stands on both sides; the value's classes decide which of the two shows. */
function renderText(
  rm: RendererInterface,
  indicator: ProgressIndicator,
  side: 'Left' | 'Right',
): void {
  // The tap handler finds the spans by these ids, `textLeft` and `textRight`.
  rm.openStart('span', indicator.getId(`text${side}`))
    .class('kawMPIText')
    .class(`kawMPIText${side}`);
  writeDirection(rm, indicator.getTextDirection());
  rm.openEnd();
  // The span is written even when the value is hidden; it is just empty then.
  if (indicator.getShowValue()) {
    rm.text(indicator.getDisplayValue());
  }
  rm.close('span');
}

export default ProgressIndicatorRenderer;
