/*
 * Renders the text field as an input with the combobox role, limits its width and supplies the
 * accessibility state that the renderers of subclasses build on.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ComboBoxTextField } from './ComboBoxTextField.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';

const ComboBoxTextFieldRenderer = {
  ...InputBaseRenderer,
  CSS_CLASS_COMBOBOXTEXTFIELD: 'kawMComboBoxTextField',

  addOuterClasses(rm: RendererInterface, _field: ComboBoxTextField): void {
    // The class is read from `this`, so the method has to be called on a renderer object, as
    // ComboBoxBaseRenderer does.
    rm.class(this.CSS_CLASS_COMBOBOXTEXTFIELD);
  },

  addOuterStyles(rm: RendererInterface, field: ComboBoxTextField): void {
    rm.style('max-width', field.getMaxWidth());
  },

  writeInnerAttributes(rm: RendererInterface): void {
    rm.attr('role', 'combobox').attr('type', 'text');
    rm.attr('autocomplete', 'off').attr('autocorrect', 'off').attr('autocapitalize', 'off');
  },

  writeIconsAttributes(rm: RendererInterface): void {
    rm.attr('aria-hidden', true);
  },

  getAriaRole(): string {
    // The role is already written by `writeInnerAttributes`.
    return '';
  },

  getAccessibilityState(field: ComboBoxTextField): AccessibilityValues {
    // Passing on `this` lets inherited code see the overrides of the renderer in use. `expanded`
    // is a starting value, which ComboBoxRenderer replaces with the real state.
    return {
      ...InputBaseRenderer.getAccessibilityState.call(this, field),
      haspopup: 'dialog',
      autocomplete: 'both',
      expanded: false,
    };
  },
};

export default ComboBoxTextFieldRenderer;
