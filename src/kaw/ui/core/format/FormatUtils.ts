/** What the readers of dates and numbers do with a text before they compare it. */

const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202c]/g;
const WHITE_SPACE = /[\t-\r \u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]/g;

const FormatUtils = {
  /**
   * The text without direction marks, and with a plain space for each white-space character, or
   * none at all. Runs of white space keep their length.
   */
  normalize(text: string, removeWhiteSpace = false): string {
    return text.replace(DIRECTION_MARKS, '').replace(WHITE_SPACE, removeWhiteSpace ? '' : ' ');
  },

  /** Only three languages have rules of their own, and asking for those takes ten times as long. */
  toLowerCase(text: string, locale: string): string {
    return /^(?:az|lt|tr)\b/.test(locale) ? text.toLocaleLowerCase(locale) : text.toLowerCase();
  },
};

export default FormatUtils;
