/*
 * Builds the picker's rendering on that of the date-time field by spreading it, then adds the
 * picker's own classes, input attributes and a description for mobile devices.
 */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import DateTimeFieldRenderer from './DateTimeFieldRenderer.ts';
import type { TimePicker } from './TimePicker.ts';

const CSS_CLASS = 'kawMTimePicker';

const TimePickerRenderer = {
  ...DateTimeFieldRenderer,
  CSS_CLASS,

  addOuterClasses(rm: RendererInterface, picker: TimePicker): void {
    rm.class(CSS_CLASS).class(picker.getHideInput() ? `${CSS_CLASS}HiddenInput` : '');
  },

  writeInnerAttributes(rm: RendererInterface, picker: TimePicker): void {
    // A read-only input can still take the focus, but no text can be typed into it.
    if (picker._isMobileDevice()) {
      rm.attr('readonly', 'readonly');
    }
    if (picker.getShowValueStateMessage()) {
      rm.attr('autocomplete', 'off');
    }
  },

  getAriaDescribedBy(picker: TimePicker): string {
    const hint = picker._isMobileDevice()
      ? InvisibleText.getStaticId('kaw.m', 'ACC_CTR_TYPE_TIMEINPUT_MOBILE_DESCRIBEDBY')
      : '';
    // The inherited ids come first; the trim removes the space that is left over when either side
    // is empty.
    return `${DateTimeFieldRenderer.getAriaDescribedBy(picker)} ${hint}`.trim();
  },
};

export default TimePickerRenderer;
