/*
 * Builds the entries from which the lists of editable properties are put together. A heading is
 * followed by a switch, whose children show while it is on: the font of the text, its alignment if
 * a path for that is given, or, for an axis, the switches of its title and labels. Each call makes
 * new objects, so a caller may add to them.
 */
import CSSHelper from '../CSSHelper.ts';
import type { PropertyItem } from './PropertyItem.ts';

const AXIS = '.v-m-root .v-m-main .v-m-';

/** The kinds of entries that the lists are made of. */
const itemsOf = {
  heading: (path: string, text: string): PropertyItem => ({ path, text, type: 'separator' }),

  /** Shows a text, and how it is written. */
  text: (path: string, text: string, cssClass: string, alignment?: string): PropertyItem => ({
    path,
    text,
    type: 'boolean',
    children: [
      { path, cssClass, cssProperties: CSSHelper.FontCSSProperties, type: 'font' },
      ...(alignment ? [{ path: alignment, type: 'alignment' as const }] : []),
    ],
  }),

  // The path xAxis alone gives the caption PROPERTY_EDITOR_XAXIS and a selector that ends in
  // .v-m-xAxis. A nested path such as plotArea.valueAxis would bring its dot into both, so its
  // caller passes a selector and a caption.
  axis(
    path: string,
    selector = AXIS + path,
    text = `PROPERTY_EDITOR_${path.toUpperCase()}`,
  ): PropertyItem[] {
    const titlePath = `${path}.title.visible`;
    const labelPath = `${path}.label.visible`;
    return [
      itemsOf.heading(`${path}.visible`, text),
      {
        path: `${path}.visible`,
        type: 'boolean',
        text: 'PROPERTY_EDITOR_SHOW_AXIS',
        children: [
          itemsOf.text(titlePath, 'PROPERTY_EDITOR_SHOW_AXIS_TITLE', `${selector} .v-title`),
          itemsOf.text(labelPath, 'PROPERTY_EDITOR_SHOW_AXIS_LABEL', `${selector} .v-label`),
        ],
      },
    ];
  },

  polarAxis(plot: string): PropertyItem[] {
    const path = 'plotArea.polarAxis.title.visible';
    return [
      itemsOf.heading(path, 'PROPERTY_EDITOR_POLAR_AXIS'),
      itemsOf.text(path, 'PROPERTY_EDITOR_SHOW_AXIS_TITLE', `${plot} .v-polar-axis-title`),
    ];
  },

  dataLabels(path: string, selector: string): PropertyItem[] {
    return [
      itemsOf.heading(path, 'PROPERTY_EDITOR_DATA_LABEL'),
      itemsOf.text(path, 'PROPERTY_EDITOR_SHOW_DATA_LABEL', selector),
    ];
  },
};

export default itemsOf;
