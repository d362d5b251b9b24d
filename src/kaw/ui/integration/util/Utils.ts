/** Small readings of manifest values that several parts of a card share. */
import { Locale } from '../../core/Locale.ts';

export interface FormatArguments<Options> {
  formatOptions: Options | Record<string, never>;
  locale: Locale | undefined;
}

const FALSY_TEXTS = new Set(['', 'false', 'null', 'undefined']);

const Utils = {
  /** The optional arguments of a formatter. The locale may stand in the place of the options. */
  processFormatArguments<Options extends object>(
    formatOptions?: Options | string | null,
    locale?: string | null,
  ): FormatArguments<Options> {
    const isLocale = typeof formatOptions === 'string';
    const tag = isLocale ? formatOptions : locale;
    return {
      formatOptions: (!isLocale && formatOptions) || {},
      locale: tag ? new Locale(tag) : undefined,
    };
  },

  /** Whether a text spells a false value, as one does that a placeholder has been written into. */
  hasFalsyValueAsString(value: unknown): boolean {
    return typeof value === 'string' && FALSY_TEXTS.has(value.trim().toLowerCase());
  },

  /** Whether a value counts as set, which a text that spells a false one doesn't. */
  toFlag(value: unknown): boolean {
    return !!value && !Utils.hasFalsyValueAsString(value);
  },

  /** A placeholder may have left a text in place of the flag. A binding stays as it is written. */
  readVisibility<Written>(visible: Written): Written | boolean {
    return typeof visible === 'string' && !visible.includes('{') ? Utils.toFlag(visible) : visible;
  },

  /** A positive whole number from a number or a text; null for anything else. */
  toCount(value: unknown): number | null {
    const count = Number.parseInt(String(value), 10);
    return count > 0 ? count : null;
  },

  /** What went wrong, from whatever has been thrown or rejected with. */
  messageOf(reason: unknown): string {
    return String((reason as Partial<Error> | null | undefined)?.message ?? reason);
  },
};

export default Utils;
