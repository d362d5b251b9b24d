/*
 * Adapts the general input renderer to the field inside a step input. The element stays a text
 * field with a number pad, while its role and accessibility state become those of a spin button,
 * read from the parent step input. With another parent, the inherited state is returned unchanged.
 */
import Localization from '../base/i18n/Localization.ts';
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import InputRenderer from './InputRenderer.ts';
import type { NumericInput } from './NumericInput.ts';
import type { StepInput } from './StepInput.ts';
import deviceKind from './shared/deviceKind.ts';

/** To screen readers the field is its step input: a spin button with that one's limits and labels. */
const NumericInputRenderer = {
  ...InputRenderer,

  /** An element for numbers would make 15 of "1,5" wherever the browser writes a point. */
  writeInnerAttributes(rm: RendererInterface, field: NumericInput): void {
    const owner = field.getParent<StepInput>();
    // Only whole numbers from 0 up make a count. A missing minimum is taken as -1, because
    // negative numbers are then possible and need a sign.
    const isCount = owner?.getDisplayValuePrecision() === 0 && (owner.getMin() ?? -1) >= 0;
    rm.attr('type', 'text');
    InputRenderer.writeNumberPad(rm, isCount);
    if (Localization.getRTL()) {
      // Keeps signs and digits in left-to-right order on right-to-left pages.
      rm.attr('dir', 'ltr');
    }
  },

  getAriaRole(): string {
    return 'spinbutton';
  },

  getAccessibilityState(field: NumericInput): AccessibilityValues {
    const state = InputRenderer.getAccessibilityState.call(this, field);
    const owner = field.getParent<StepInput>();
    if (!owner?.isA('kaw.m.StepInput')) {
      return state;
    }
    // The set names a label once even if it both refers to the step input and is listed in its
    // `ariaLabelledBy`.
    const labels = new Set([
      ...LabelEnablement.getReferencingLabels(owner),
      ...owner.getAriaLabelledBy(),
      ...(owner.getDescription() ? [field.getId('descr')] : []),
    ]);
    const descriptions = [...owner.getAriaDescribedBy(), this.getAriaDescribedBy(field)];
    // The inherited state is spread first so that the step input's values override it. Empty lists
    // and texts become undefined rather than empty strings.
    return {
      ...state,
      valuenow: owner._workingValue,
      valuetext: (deviceKind.isDesktop() && field.getValue()) || undefined,
      valuemin: owner.getMin(),
      valuemax: owner.getMax(),
      readonly: owner.getEditable() ? null : true,
      describedby: descriptions.join(' ').trim() || undefined,
      labelledby: [...labels].join(' ') || undefined,
    };
  },
};

export default NumericInputRenderer;
