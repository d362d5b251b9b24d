/*
 * Renders what date and time fields have in common on top of the input renderer: the shown text,
 * the placeholder and the accessibility state, for which it asks the field. Renderers that spread
 * this object can replace `POPUP_KIND` alone, since it is read through `this`.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { DateTimeField } from './DateTimeField.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';
import getText from './shared/getText.ts';

const DateTimeFieldRenderer = {
  ...InputBaseRenderer,

  /** What the picker is to assistive technology. */
  POPUP_KIND: 'dialog',

  getAriaRole(): string {
    return '';
  },

  getPlaceholder(field: DateTimeField): string {
    return field._getPlaceholder();
  },

  writeInnerValue(rm: RendererInterface, field: DateTimeField): void {
    // Text that is still being typed is taken from the DOM, so that rendering doesn't overwrite
    // it.
    const isTyping = field._inPreferredUserInteraction();
    rm.attr('value', isTyping ? field.getDOMValue() : field._getShownText());
  },

  getAccessibilityState(field: DateTimeField): AccessibilityValues {
    return {
      ...InputBaseRenderer.getAccessibilityState.call(this, field),
      roledescription: getText(field._describeKind().typeKey),
      haspopup: field._isChangeable() ? this.POPUP_KIND : undefined,
    };
  },
};

export default DateTimeFieldRenderer;
