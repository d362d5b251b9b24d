/*
 * Adds to the text field's rendering what a box with a picker needs: classes for its state, a
 * class for the arrow and the picker's id for screen readers.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ComboBoxBase } from './ComboBoxBase.ts';
import ComboBoxTextFieldRenderer from './ComboBoxTextFieldRenderer.ts';

const CSS_CLASS = 'kawMComboBoxBase';

const ComboBoxBaseRenderer = {
  ...ComboBoxTextFieldRenderer,
  CSS_CLASS_COMBOBOXBASE: CSS_CLASS,

  addOuterClasses(rm: RendererInterface, box: ComboBoxBase): void {
    ComboBoxTextFieldRenderer.addOuterClasses(rm, box);
    // A disabled box gets kawMComboBoxBase and kawMComboBoxBaseDisabled; a read-only one gets the
    // Readonly class in the same way.
    rm.class(CSS_CLASS).class(box.getEnabled() ? '' : `${CSS_CLASS}Disabled`);
    rm.class(box.getEditable() ? '' : `${CSS_CLASS}Readonly`);
  },

  addButtonClasses(rm: RendererInterface): void {
    rm.class(`${CSS_CLASS}Arrow`);
  },

  getAccessibilityState(box: ComboBoxBase): AccessibilityValues {
    const state = ComboBoxTextFieldRenderer.getAccessibilityState.call(this, box);
    // The picker is made on first need, so `controls` stays undefined until then.
    return { ...state, controls: box.getPicker()?.getId() };
  },
};

export default ComboBoxBaseRenderer;
