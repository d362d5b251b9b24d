/** Timeline tests run on New Year's Eve in Los Angeles, when it is next year on most machines. */
import { beforeEach, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { show } from '../../../m/popups/page.ts';

beforeEach(() => {
  Localization.setTimezone('America/Los_Angeles');
  Localization.setLanguage('en-US');
  // That instant is 04:00 UTC on 1 January 2025, so code that takes the day from UTC gets another
  // year than code that uses the set time zone. Only Date.now is replaced: new Date() without
  // arguments still reads the real clock.
  vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2024-12-31T20:00:00-08:00'));
});

/** Not in the order of time, which is a, b, c, d. */
export const RECORDS = [
  { title: 'a', dateTime: '2024-01-10T10:00:00', filterValue: 'mail', text: 'xABCy' },
  { title: 'c', dateTime: '2024-02-14T10:00:00', filterValue: 'Call', text: '' },
  { title: 'b', dateTime: '2024-01-31T10:00:00', filterValue: 'mail', text: '' },
  { title: 'd', dateTime: '2024-04-01T10:00:00', filterValue: '', text: 'abc' },
];

export const KINDS = ['own entries', 'records', 'model filtering', 'client filtering'] as const;

/**
 * Settings are spread last where a kind brings its own, so a test can override content, models or
 * modelFilter. The last two kinds share the bound template and differ only in modelFilter.
 */
export function showTimeline(kind: (typeof KINDS)[number], settings: Settings<Timeline> = {}) {
  if (kind === 'own entries') {
    return show(
      new Timeline('tl', {
        content: RECORDS.map((record) => new TimelineItem(record.title, record)),
        ...settings,
      }),
    );
  }
  if (kind === 'records') {
    return show(new Timeline('tl', settings).setData(RECORDS));
  }
  const template = new TimelineItem({
    title: '{title}',
    dateTime: '{dateTime}',
    filterValue: '{filterValue}',
    text: '{text}',
  });
  // Each call copies the records, so what is written through the model cannot alter RECORDS for a
  // later test.
  return show(
    new Timeline('tl', {
      content: { path: '/', template, templateShareable: false },
      models: new JSONModel(RECORDS.map((record) => ({ ...record }))),
      modelFilter: kind === 'model filtering',
      ...settings,
    }),
  );
}

export const all = (name: string) => [
  ...document.querySelectorAll<HTMLElement>(`.kawSuiteUiCommonsTimeline${name}`),
];

/** The titles of headers and entries in the document, and "+" for the show-more button. */
export function drawn(): string {
  // A combined selector yields elements in document order, so the result shows the real sequence
  // on the page, however the names are listed here. Calling join() without an argument supplies
  // the commas of both selector and result.
  const selector = ['GroupHeaderTitle', 'ItemShellHdr', 'ItemGetMoreButton'].map(
    (name) => `.kawSuiteUiCommonsTimeline${name}`,
  );
  return Array.from(document.querySelectorAll(selector.join()), (element) =>
    element.querySelector('button') ? '+' : element.textContent.trim(),
  ).join();
}
