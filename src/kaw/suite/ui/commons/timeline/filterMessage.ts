/*
 * Joins up to three parts into the info bar's text: chosen values, time range and custom message.
 * A message set for the values or the range takes the place of the text that describeValues() or
 * describeRange() would work out. Empty parts drop out before joining, so no stray commas remain.
 */
import TimezoneUtils from '../../../../base/i18n/date/TimezoneUtils.ts';
import Localization from '../../../../base/i18n/Localization.ts';
import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';
import type { Timeline } from '../Timeline.ts';
import dates from '../util/dates.ts';
import getText from '../util/getText.ts';

/** What the info bar says of the filters in force; empty where there are none. */
function filterMessage(timeline: Timeline): string {
  const { dataMessage, rangeMessage, customMessage } = timeline._filters;
  const text = [
    dataMessage || describeValues(timeline),
    rangeMessage || describeRange(timeline),
    customMessage,
  ]
    .filter((part) => part)
    .join(', ');
  return text && getText('TIMELINE_FILTER_INFO_BY', [text]);
}

export default filterMessage;

function describeValues(timeline: Timeline): string {
  // A value without a text is shown by its key.
  const texts = timeline._filters.chosen.map(({ key, text }) => text || key);
  return texts.length > 0 ? `${timeline._getFilterTitle()} (${texts.join(', ')})` : '';
}

/** An application's own time filter has no dates to tell. */
function describeRange(timeline: Timeline): string {
  const { startDate, endDate, rangeType = 'None', model } = timeline._filters;
  // Both dates are needed for a range to be told.
  if (!startDate || !endDate) {
    return model.own.Time ? getText('TIMELINE_RANGE_SELECTION') : '';
  }
  // A title may itself be a date rather than a text, and is then written out as a moment.
  const titles = [startDate, endDate]
    .map((date) => timeline._formatGroupBy(date, rangeType).title)
    .map((title) => (dates.isDate(title) ? formatMoment(title) : title));
  return `${getText('TIMELINE_RANGE_SELECTION')} (${titles.join(' - ')})`;
}

function formatMoment(date: Date): string {
  const zone = Localization.getTimezone();
  // In a zone other than the local one, the text is formatted for that zone and names it, so that
  // the time is not misread.
  return zone === TimezoneUtils.getLocalTimezone()
    ? DateFormat.getDateTimeInstance().format(date)
    : DateFormat.getDateTimeWithTimezoneInstance().format(date, zone);
}
