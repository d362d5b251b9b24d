/** Fonts as CSS texts: writing them, reading them, and taking them from elements. */
import StyleUtils from '../StyleUtils.ts';

/** A CSS value, or a number of pixels. */
export type FontValue = string | number | null | undefined;

export interface Font {
  size: string;
  weight: string;
  family: string;
}

const defaultFont: Font = { size: '12px', weight: 'normal', family: 'sans-serif' };

/** The properties that the width of a text depends on. */
const sensitiveStyle = ['font-family', 'font-size', 'font-weight', 'font-style', 'letter-spacing'];

const FontCss = {
  /** The font with a unit to its size, and the default font's parts for those that are missing. */
  complete(size: FontValue, weight: FontValue, family: FontValue): Font {
    return {
      size: FontCss.withUnit(size) || defaultFont.size,
      weight: String(weight ?? '').trim() || defaultFont.weight,
      family: String(family ?? '').trim() || defaultFont.family,
    };
  },

  withUnit(length: FontValue): string {
    const text = String(length ?? '').trim();
    return /\d$/.test(text) ? `${text}px` : text;
  },

  write({ size, weight, family }: Font, spacing?: FontValue, fontStyle?: string | null): string {
    return StyleUtils.convertToCss({
      fontSize: size,
      fontWeight: weight,
      fontFamily: family,
      letterSpacing: FontCss.withUnit(spacing) || null,
      fontStyle: fontStyle || null,
    });
  },

  read(css: string): Font {
    const value = (name: string) => FontCss.valueIn(css, name);
    return FontCss.complete(value('font-size'), value('font-weight'), value('font-family'));
  },

  /** The value of a property as it stands there, blanks included. */
  valueIn(css: string, name: string): string | undefined {
    const start = css.indexOf(name);
    const colon = css.indexOf(':', start);
    if (start < 0 || colon < 0) {
      return undefined;
    }
    const end = css.indexOf(';', colon);
    return css.slice(colon + 1, end < 0 ? undefined : end);
  },

  /** A CSS text as it is; of an element, the font that it is drawn in. */
  of(style: string | Element | null | undefined): string {
    if (!style || typeof style === 'string') {
      return style ?? '';
    }
    const computed = window.getComputedStyle(style);
    let css = '';
    for (const name of sensitiveStyle) {
      const value = computed.getPropertyValue(name);
      css += value ? `${name}:${value};` : '';
    }
    return css;
  },

  /** The font size in pixels. */
  sizeIn(css: string): number {
    const size = Number.parseFloat(FontCss.valueIn(css, 'font-size') ?? '');
    return Number.isNaN(size) ? Number.parseFloat(defaultFont.size) : size;
  },
};

export default FontCss;
