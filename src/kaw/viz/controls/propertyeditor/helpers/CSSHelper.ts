/** How a text of a chart is written. */
import type { PropertyTree } from '../../../framework/core/options.ts';

export interface FontItem {
  fontFamily?: string | null;
  /** With its unit. */
  fontSize?: string | number | null;
  fontWeight?: string | null;
  fontColor?: string | null;
  fontStyle?: string | null;
}

const FontProperties = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontColor',
  'fontStyle',
] as const satisfies (keyof FontItem)[];

/** In the order of the fields. Texts of charts are graphics, so that their colour is a fill. */
const FontCSSProperties = [
  'font-family',
  'font-size',
  'font-weight',
  'fill',
  'font-style',
] as const;

const CSSHelper = {
  FontProperties,
  FontCSSProperties,

  cssTofont: (styles: Readonly<PropertyTree>): FontItem =>
    Object.fromEntries(
      FontProperties.map((field, index) => [field, styles[FontCSSProperties[index]]]),
    ),

  /** A block of declarations, without a selector. */
  fontToCss(font: FontItem): string {
    const isHeld = (field: keyof FontItem) => font[field] !== undefined && font[field] !== null;
    const declarations = FontProperties.map((field, index) =>
      isHeld(field) ? `${FontCSSProperties[index]}:${font[field]};` : '',
    );
    return `{${declarations.join('')}}`;
  },
};

export default CSSHelper;
