/*
 * Spreads the general date and time field renderer and overrides a few members, so an inherited
 * method that reads `this.POPUP_KIND` on this object gets 'grid' instead of 'dialog'.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { DatePicker } from './DatePicker.ts';
import DateTimeFieldRenderer from './DateTimeFieldRenderer.ts';

const DatePickerRenderer = {
  ...DateTimeFieldRenderer,
  POPUP_KIND: 'grid',

  addOuterClasses(rm: RendererInterface, picker: DatePicker): void {
    rm.class(picker.getHideInput() ? 'kawMDatePickerHiddenInput' : '');
  },

  writeInnerAttributes(rm: RendererInterface): void {
    rm.attr('type', 'text');
  },
};

export default DatePickerRenderer;
