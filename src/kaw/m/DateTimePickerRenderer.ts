/*
 * Adds the time zone to the markup of a date picker: a label with the zone's name, which also
 * describes the input. The outer class, the label and the description each ask `_getShowTimezone`,
 * so they appear and vanish together.
 */
import { ZT5Date } from '../ui/core/date/ZT5Date.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import DatePickerRenderer from './DatePickerRenderer.ts';
import type { DateTimePicker } from './DateTimePicker.ts';
import getText from './shared/getText.ts';

const DateTimePickerRenderer = {
  ...DatePickerRenderer,
  POPUP_KIND: 'dialog',

  addOuterClasses(rm: RendererInterface, picker: DateTimePicker): void {
    // A spread object has no `super`, hence the call by name.
    DatePickerRenderer.addOuterClasses(rm, picker);
    rm.class('kawMDTP').class(picker._getShowTimezone() ? 'kawMDTPWithTimezone' : '');
  },

  /** The zone, and a sample by which the styles leave room for the date. */
  writeDecorations(rm: RendererInterface, picker: DateTimePicker): void {
    if (picker._getShowTimezone()) {
      rm.openStart('div', picker.getId('timezoneLabel')).class('kawMDTPTimezoneLabel').openEnd();
      rm.openStart('span', picker.getId('timezoneID')).openEnd();
      rm.text(picker._getTranslatedTimezone()).close('span').close('div');
      rm.openStart('span').class('kawMDummyContent').openEnd();
      // Day, hour, minute and second have two digits each, so that the sample isn't narrower than
      // a real date.
      rm.text(picker._formatValue(ZT5Date.getInstance(2000, 10, 20, 10, 10, 10))).close('span');
    }
  },

  getDescribedByAnnouncement(): string {
    return getText('DATETIMEPICKER_TYPE');
  },

  getAriaDescribedBy(picker: DateTimePicker): string {
    // Must be the id of the span in `writeDecorations`.
    const zone = picker._getShowTimezone() ? picker.getId('timezoneID') : '';
    return `${DatePickerRenderer.getAriaDescribedBy(picker)} ${zone}`.trim();
  },
};

export default DateTimePickerRenderer;
