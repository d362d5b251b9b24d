/** Style records of chart texts. */
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';

/** CSS values; sizes carry their unit ("12px"). */
export interface TextStyle {
  color?: string | null;
  fontFamily?: string | null;
  fontSize?: string | null;
  fontWeight?: string | null;
  letterSpacing?: string | null;
  fontStyle?: string | null;
}

const cssNames = [
  ['color', 'fill'],
  ['fontFamily', 'font-family'],
  ['fontSize', 'font-size'],
  ['fontWeight', 'font-weight'],
  ['letterSpacing', 'letter-spacing'],
  ['fontStyle', 'font-style'],
] as const;

const StyleUtils = {
  /** The declarations of an SVG text in that style. */
  convertToCss(style: TextStyle): string {
    const declarations: string[] = [];
    for (const [field, name] of cssNames) {
      const value = field === 'color' ? ColorUtils.safePaint(style.color) : style[field];
      if (value !== undefined && value !== null) {
        declarations.push(`${name}:${value}`);
      }
    }
    return declarations.join(';');
  },

  /** The fields of the base, each replaced by that of the override where that is not empty. */
  buildParentStyle<Style extends object>(base: Style, override?: Partial<Style> | null): Style {
    const style = { ...base };
    for (const field in style) {
      style[field] = override?.[field] || base[field];
    }
    return style;
  },
};

export default StyleUtils;
