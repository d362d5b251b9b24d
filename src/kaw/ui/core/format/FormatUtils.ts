/** What the readers of dates and numbers do with a text before they compare it. */

/** Marks of direction, and those of where a line may break: they come along with what is pasted. */
const INVISIBLE_MARKS = /[\u061c\u200b\u200e\u200f\u202a-\u202c\u2060\u2066-\u2069]/g;
const WHITE_SPACE = /[\t-\r \u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]/g;

/** Keyboards of Eastern Asia have wide forms of the ASCII characters. */
const WIDE_FORMS = /[\uff01-\uff5e]/g;
const WIDE_FORMS_DISTANCE = 0xfee0;
const WIDE_CURRENCIES = { '\uffe0': '¢', '\uffe1': '£', '\uffe5': '¥', '\uffe6': '₩' };
/** Keyboards have none of them, but the plain one. */
const APOSTROPHES = /[\u2019\u02bc]/g;
const OTHER_DIGITS = /(?![0-9])\p{Nd}/gu;

type WideCurrency = keyof typeof WIDE_CURRENCIES;

const FormatUtils = {
  /**
   * The text without invisible marks, with plain digits and apostrophes, and with a plain space for
   * each white-space character, or none at all. Runs of white space keep their length. Some keyboards, such as the
   * Vietnamese one of Windows, give a letter and its accent apart.
   */
  normalize(text: string, removeWhiteSpace = false): string {
    return FormatUtils.removeMarks(text.normalize('NFC'))
      .replace(WHITE_SPACE, removeWhiteSpace ? '' : ' ')
      .replace(APOSTROPHES, "'")
      .replace(WIDE_FORMS, (form) => String.fromCharCode(form.charCodeAt(0) - WIDE_FORMS_DISTANCE))
      .replace(/[\uffe0\uffe1\uffe5\uffe6]/g, (sign) => WIDE_CURRENCIES[sign as WideCurrency])
      .replace(OTHER_DIGITS, toPlainDigit);
  },

  removeMarks(text: string): string {
    return text.replace(INVISIBLE_MARKS, '');
  },

  /** Only three languages have rules of their own, and asking for those takes ten times as long. */
  toLowerCase(text: string, locale: string): string {
    return /^(?:az|lt|tr)\b/.test(locale) ? text.toLocaleLowerCase(locale) : text.toLowerCase();
  },
};

/** The digits of a script follow each other from 0 to 9, and some scripts follow each other too. */
function toPlainDigit(digit: string): string {
  const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCodePoint(code));
  let distance = 0;
  while (isDigit(digit.codePointAt(0)! - distance - 1)) {
    distance++;
  }
  return String(distance % 10);
}

export default FormatUtils;
