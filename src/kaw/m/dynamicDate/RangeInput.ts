/*
 * Shows the text field of a dynamic date range to assistive technology as if it were the range
 * itself. The renderer starts from the accessibility state of a plain input and replaces what the
 * parent range knows better, such as its labels, its descriptions and its popup. The class
 * registers that renderer and decides when the value help icon is decorative.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';
import type { AccessibilityValues } from '../../ui/core/rendering/accessibilityState.ts';
import Device from '../../ui/Device.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import { Input } from '../Input.ts';
import InputRenderer from '../InputRenderer.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

/** To assistive technology the input is the range. */
const RangeInputRenderer = {
  ...InputRenderer,

  getAccessibilityState(input: RangeInput): AccessibilityValues {
    const own = InputRenderer.getAccessibilityState.call(this, input);
    const range = input.getParent<DynamicDateRange>();
    // The labels and the popup are read from the range, so an input without a parent keeps its
    // plain state.
    if (!range) {
      return own;
    }
    const labels = [...LabelEnablement.getReferencingLabels(range), ...range.getAriaLabelledBy()];
    // The input's own description goes last. Where it is missing, the join leaves a trailing
    // blank, which the trim removes so that an empty text becomes undefined.
    const descriptions = [...range.getAriaDescribedBy(), this.getAriaDescribedBy(input)];
    return {
      ...own,
      labelledby: labels.join(' ') || undefined,
      describedby: descriptions.join(' ').trim() || undefined,
      roledescription: getText('ACC_CTR_TYPE_DYNAMIC_DATE_RANGE'),
      haspopup: input._isChangeable() ? 'listbox' : undefined,
      controls: range.getAggregation('_popup')?.getDomRef()?.id,
    };
  },
};

/** The text field of a dynamic date range. */
export class RangeInput extends Input {
  static {
    declareClass(this, 'kaw.m.dynamicDate.RangeInput', {
      metadata: { library: 'kaw.m' },
      renderer: RangeInputRenderer,
    });
  }

  constructor(...args: Arguments<RangeInput>) {
    super(...args);
  }

  override _getValueHelpIcon(): Icon {
    // The icon stays exposed only on touch devices that are no desktops.
    return super._getValueHelpIcon().setDecorative(!Device.support.touch || deviceKind.isDesktop());
  }
}
export default RangeInput;
