/**
 * Measures, shortens and wraps the texts of all charts. Call the operations through this object:
 * the host replaces those that measure.
 */
import StyleUtils from './StyleUtils.ts';
import createMeasuring from './text/createMeasuring.ts';
import { DocumentRuler } from './text/DocumentRuler.ts';
import FontCss from './text/FontCss.ts';
import type { TextOperations } from './text/TextOperations.ts';
import wrapText from './text/wrapText.ts';

export type { EllipsisOptions, ShortenedText } from './text/TextShortener.ts';
export type { WrappedText } from './text/wrapText.ts';

/**
 * Matches the whole hundreds from 100 to 900; 50, 450 and 1000 do not match.
 */
const numericWeight = /^[1-9]00$/;

const TextUtils: TextOperations = {
  ...createMeasuring(new DocumentRuler()),

  // The call inside goes to the imported function, not back to this method. Widths come through
  // `this`, so a replaced `getTextLength` takes effect here too, and the method must not be
  // detached from its object.
  wrapText(text, delimiters, maxWidth, maxLines, style) {
    const css = typeof style === 'string' ? style : StyleUtils.convertToCss(style);
    return wrapText(text, delimiters, maxWidth, maxLines, (line) => this.getTextLength(line, css));
  },

  getAbsoluteTextBaselineOffset({ fontSize, fontWeight, fontFamily }) {
    // The sign is turned: a measured y of -9 gives an offset of 9.
    return -this.fastMeasure('Tag', fontSize, fontWeight, fontFamily).y;
  },

  validateFontStyle(value) {
    // Null and undefined become an empty text, which goes on to `withUnit`.
    const text = String(value ?? '').trim();
    return numericWeight.test(text) ? text : FontCss.withUnit(text);
  },
};

export default TextUtils;
