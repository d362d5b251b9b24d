import enumOf from '../../../../base/util/enumOf.ts';

/** The aspects of an element's look that a status of the application can set. */
const ColorType = enumOf(
  'Background',
  'Border',
  'BorderStyle',
  'BorderWidth',
  'Content',
  'Focus',
  'HeaderContent',
  'HoverBackground',
  'HoverBorder',
  'HoverContent',
  'SelectedBackground',
  'SelectedBorder',
  'SelectedContent',
  'SelectedFocus',
);
export type ColorAspect = keyof typeof ColorType;
export default ColorType;
