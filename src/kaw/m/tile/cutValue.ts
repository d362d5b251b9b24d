import Formatting from '../../base/i18n/Formatting.ts';
import { Locale } from '../../ui/core/Locale.ts';
import { LocaleData } from '../../ui/core/LocaleData.ts';

/** Languages that are written from right to left put them before a minus. They take no room. */
const DIRECTION_MARKS = /[\u061c\u200e\u200f]/g;

/**
 * The value as a tile shows it: no longer than the app has said, if it has, else without decimals that have no room.
 * What is cut does not end in a separator.
 */
export default function cutValue(value: string, limit = 0, room = 4): string {
  const marks = value.match(DIRECTION_MARKS)?.length ?? 0;
  const length = limit || Math.max(room + marks, lengthWithoutDecimals(value));
  return value.length >= length ? value.slice(0, length).replace(/[.,]$/, '') : value;
}

/** Without its last digits, 4,200 would be another number, 28.09.2026 another day, and 12.5K lacks its unit. */
function lengthWithoutDecimals(value: string): number {
  const localeData = LocaleData.getInstance(new Locale(Formatting.getLanguageTag()));
  const [end] = /([.,]\d*)?$/.exec(value)!;
  const length = value.length - end.length;
  const isGroup = end.length === 4 && !end.startsWith(localeData.getNumberSymbol('decimal'));
  const isOfDate = end !== '' && value.slice(0, length).includes(end[0]);
  return isGroup || isOfDate ? value.length : length;
}
