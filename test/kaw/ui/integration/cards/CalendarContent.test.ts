/*
 * Checks a calendar card from its manifest to the page: the agenda of the selected day, all-day
 * and endless entries, the legend, navigation, and the actions it reports to its host. A shared
 * helper fills in a default section, places the card, records its actions as short texts and
 * returns once the card has rendered. Tests then press cells or buttons, flush, and compare
 * visible texts, model counts or recorded actions. Several expectations take 2024-12-31 as today.
 */
import { setTimeout } from 'node:timers/promises';
import { describe, expect, it } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import type { CalendarContent } from '../../../../../src/kaw/ui/integration/cards/CalendarContent.ts';
import type { CalendarSection } from '../../../../../src/kaw/ui/integration/cards/calendar/sections.ts';
import { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { press, touch } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { cell, date, item, textOf, textsOf } from '../../unified/calendar/calendars.ts';
import { errors, manifestOf, place, resolved } from '../widgets/cards.ts';

/**
 * Without an end the field stays undefined, which makes an entry with an open end.
 */
const entry = (title: string, start: string, end?: string) => ({
  title,
  start: `2024-${start}`,
  end: end && `2024-${end}`,
});
/**
 * The first five entries touch 10 June and the last two do not: 'eve' ends exactly as that day
 * begins and 'tomorrow' starts exactly as it ends. A test takes the first five by position, so
 * keep them in front.
 */
const AGENDA = [
  entry('morning', '06-10T08:00', '06-10T09:00'),
  entry('overnight', '06-09T22:00', '06-10T01:00'),
  entry('to midnight', '06-10T23:00', '06-11T00:00'),
  entry('three days', '06-09T12:00', '06-11T12:00'),
  entry('open end', '06-10T10:00'),
  entry('eve', '06-09T23:00', '06-10T00:00'),
  entry('tomorrow', '06-11T00:00', '06-11T01:00'),
];
const template = { title: '{title}', startDate: '{start}', endDate: '{end}' } as const;

/**
 * The given section is spread last, so it replaces defaults as a whole; passing `item: undefined`
 * removes the agenda template. Listening starts before the flush, so the actions fired while the
 * card first renders are recorded too.
 */
async function showCard(json: object, section: CalendarSection = {}) {
  const actions: string[] = [];
  const content: CalendarSection = {
    data: { json },
    date: '2024-06-10T15:00',
    item: { template },
    ...section,
  };
  const card = place(new Card().setManifest(manifestOf({ type: 'Calendar', content })));
  card.attachAction((event) => {
    const values: (Date | string)[] = Object.values(event.getParameter('parameters'));
    const texts = values.map((value) => (typeof value === 'string' ? value : textOf(value)));
    actions.push([event.getParameter('type'), ...texts].join(' '));
  });
  await platform.flush();
  return { card, actions, content: card.getCardContent() as CalendarContent };
}

const titles = () => textsOf('.kawUiCalendarAppTitle');

describe('the appointments of the day', () => {
  it('are those that touch it, whatever the time of the selected date', async () => {
    const { card } = await showCard(AGENDA, {
      maxItems: 4,
      moreItems: { actions: [{ type: 'Custom' }] },
    });

    // Entries that fill the day come first, the others by start. The fifth, 'to midnight', exceeds
    // the limit of four but is still counted in allItems. 'morning' is included although it is
    // over by the selected time of 15:00.
    expect(titles()).toEqual(['three days', 'overnight', 'morning', 'open end']);
    // Start and end texts run together. 'overnight' began the evening before, so its start is
    // shown as 00:00, and 'open end' shows a start only.
    expect(textsOf('.kawUiCalendarAppContainerLeft')).toEqual([
      'All Day',
      '00:0001:00',
      '08:0009:00',
      '10:00',
    ]);
    expect(card.getModel('parameters')?.getProperty('/')).toMatchObject({
      visibleItems: 4,
      allItems: 5,
    });
    expect(textsOf('.kawFCalCardRightSide button')).toEqual(['More']);
    // The resolved manifest holds all five entries in the order of the data, regardless of the
    // display order and limit.
    expect(resolved(card).content).toMatchObject({
      items: AGENDA.slice(0, 5).map(({ title, start }) => ({
        title,
        startDate: date(start).toISOString(),
      })),
      moreItems: { actions: [{ type: 'Custom' }] },
    });
    expect(errors).toEqual([]);
  });

  it('last all day where they are given as that day alone', async () => {
    // One entry has no end and the other ends on its own start date; both are given without a time
    // and so fill the day.
    await showCard([entry('fair', '06-10'), entry('holiday', '06-10', '06-10')]);
    expect([titles(), textsOf('.kawUiCalendarAppStart')]).toEqual([
      ['fair', 'holiday'],
      ['All Day', 'All Day'],
    ]);
  });

  it.each([
    [['08-09'], ['08-09'], []],
    [['08-09', '09-10', '10-11', '11-12'], ['10-11', '11-12'], []],
    [['08-09', '19-20', '19-21', '22-23'], ['19-20', '19-21'], ['19-21']],
    [['07-22', '08-09', '21-22'], ['07-22', '21-22'], ['07-22']],
  ])('give way today once they are over: %j', async (times, shown, current) => {
    // '08-09' stands for 08:30 to 09:30 on the last day of the year. An entry that is over still
    // shows when it is alone, as in the first row, and drops out only where others take its place,
    // as in the second.
    const agenda = times.map((time) => {
      const [start, end] = time.split('-').map((hour) => `12-31T${hour}:30`);
      return entry(time, start, end);
    });
    await showCard(agenda, { date: '2024-12-31' });
    expect([titles(), textsOf('.kawUiCalendarAppCurrent .kawUiCalendarAppTitle')]).toEqual([
      shown,
      current,
    ]);
  });

  // Local time pushes both moments over the edge of the years from 1 to 9999: New York is behind
  // UTC, so the first falls before year 1, and Berlin is ahead, so the second falls in year 10000.
  it.each([
    ['0001-01-01T00:00:00Z', 'America/New_York'],
    ['9999-12-31T23:59:59Z', 'Europe/Berlin'],
  ])('hold what goes on for ever, as %s in %s', async (moment, zone) => {
    Localization.setTimezone(zone);
    // The moments are compared as text: '0001…' sorts before '2' and replaces the start, '9999…'
    // does not and replaces the end. The other bound stays in June.
    const range = {
      start: '2024-06-01',
      end: '2024-06-20',
      [moment < '2' ? 'start' : 'end']: moment,
    };
    const { card } = await showCard([{ title: 'for ever', ...range }], {
      specialDate: { path: '/', template: { startDate: '{start}', endDate: '{end}' } },
    });

    expect([titles(), textsOf('.kawUiCalendarAppContainerLeft')]).toEqual([
      ['for ever'],
      ['All Day'],
    ]);
    expect(resolved(card).content?.specialDates).toHaveLength(1);
    expect(errors).toEqual([]);
  });

  it('fire their action where that is enabled', async () => {
    const { actions } = await showCard(AGENDA.slice(0, 2), {
      item: {
        template: {
          ...template,
          actions: [
            {
              type: 'Custom',
              enabled: "{= ${title} === 'morning' }",
              parameters: { of: '{title}' },
            },
          ],
        },
      },
    });
    for (const element of document.querySelectorAll('.kawUiCalendarApp')) {
      press(element);
    }
    // The first two actions are the date and the month reported when the card appeared. Of the two
    // pressed entries only 'morning' fulfils the condition.
    expect(actions.slice(2)).toEqual(['Custom morning']);
  });
});

it('tells the host each day and month once, however the user gets there', async () => {
  const { card, actions, content } = await showCard(
    { day: '2024-06-10', list: AGENDA },
    { date: '{/day}', item: { path: '/list', template } },
  );
  const { picker, next, today } = content._oCalendar._buttons;
  // Loading the data again sets the same date again, which must not be reported a second time.
  card.refreshData();
  await platform.flush();
  expect(picker.getText()).toBe('June 2024');

  // Targets are functions because some of them exist only after the press before has rendered. The
  // second `next` acts while the picker shows months and moves a year on, so 'July' is then July
  // 2025; the year change alone is not reported.
  for (const target of [
    () => cell('2024-06-12'),
    () => next,
    () => picker,
    () => next,
    () => item('July'),
    () => today,
  ]) {
    press(target());
    await platform.flush();
  }
  expect(actions).toEqual([
    'DateChange 2024-06-10',
    'MonthChange 2024-05-26 2024-07-06',
    'DateChange 2024-06-12',
    'MonthChange 2024-06-30 2024-08-10',
    'MonthChange 2025-06-29 2025-08-09',
    'MonthChange 2024-12-01 2025-01-11',
    'DateChange 2024-12-31',
  ]);
  // The today button is disabled once today is selected and shown.
  expect([picker.getText(), today.getEnabled(), textsOf('.kawFCalCardNoItemsText')]).toEqual([
    'December 2024',
    false,
    ['No appointments'],
  ]);
});

it.each([
  [[], ['No appointments']],
  [AGENDA.slice(0, 1), ['morning', 'More']],
])(
  'shows the agenda of the selected day, free or not, beside no other month',
  async (json, agenda) => {
    const section: CalendarSection = {
      maxItems: 1,
      moreItems: { actions: [{ type: 'Custom' }] },
    };
    const { card, content } = await showCard([...json, ...json], section);
    const { previous, next } = content._oCalendar._buttons;
    const shown = [];
    // The first round presses nothing and records the initial state; the others go a month on and
    // back.
    for (const button of [undefined, next, previous]) {
      if (button) {
        press(button);
        await platform.flush();
      }
      const count = card.getModel('parameters')?.getProperty('/allItems');
      shown.push([
        count,
        ...textsOf('.kawFCalCardNoItemsText, .kawUiCalendarAppTitle, .kawFCalCardRightSide button'),
      ]);
    }
    // The next month holds no selected day, so it shows neither entries nor the text for a free
    // day, just a count of 0. Coming back restores the first state. Doubled data gives two entries
    // against a limit of one, hence the 'More' button.
    expect(shown).toEqual([[json.length * 2, ...agenda], [0], [json.length * 2, ...agenda]]);
  },
);

it('stays under the keys of its user while the next month is loaded, and calls no day free yet', async () => {
  platform.network.answer('/duties', { json: [] });
  const { card } = await showCard([], { data: { request: { url: '/duties' } } });
  card.attachAction((event) => {
    if (event.getParameter('type') === 'MonthChange') {
      // as for who has come through another month
      card.refreshData();
      card.refreshData();
    }
  });
  const meanwhile: unknown[] = [];
  let count = 0;
  // Replaces the first answer only after the card is shown, so the requests counted here are those
  // made by the month change.
  platform.network.answer('/duties', async () => {
    count += 1;
    const isLast = count === 2;
    // This is the promise version from node:timers/promises. The answers take 50 and then 100 ms,
    // so the empty one arrives while the one with the entry is still awaited.
    await setTimeout(count * 50);
    // Collects loading placeholders and 'No appointments' texts as each answer comes due; none may
    // be on the page at that time.
    meanwhile.push(...document.querySelectorAll('.kawFCardContentLoading'));
    meanwhile.push(...textsOf('.kawFCalCardNoItemsText'));
    return { json: isLast ? [entry('late', '07-01T14:00', '07-01T22:00')] : [] };
  });

  cell('2024-07-01').focus();
  press(cell('2024-07-01'));
  await platform.flush();
  expect([meanwhile, titles()]).toEqual([[], ['late']]);
});

it('shows the day of the next month that a finger has touched, and no later month', async () => {
  const { actions } = await showCard([]);
  // 5 July is on the page of June, in its sixth and last week. The touch brings up July, whose
  // page has 9 August at that same place, so the mouse press that follows must not select it.
  touch('touchstart', cell('2024-07-05'), { x: 50, y: 50 });
  touch('touchend', cell('2024-07-05'), { x: 50, y: 50 });
  await platform.flush();
  // the device reports the press only now, for what has come under the finger
  press(cell('2024-08-09'), { clientX: 50, clientY: 50 });
  await platform.flush();
  expect(actions.slice(-2)).toEqual(['DateChange 2024-07-05', 'MonthChange 2024-06-30 2024-08-10']);
});

it.each([
  ['calendar appointment appointment appointment', ['0', '1', 'More (2)']],
  ['appointment calendar calendar appointment calendar', ['1', '2', 'More (3)']],
  ['appointment appointment', ['0', '1']],
])('shows of the legend %s what fits, and reports all', async (categories, shown) => {
  const legend = categories
    .split(' ')
    .map((category, index) => ({ category, text: String(index) }));
  // With no agenda template, only the legend is set up here.
  const { card } = await showCard(
    { legend },
    { item: undefined, legendItem: { path: '/legend', template: { text: '{text}' } } },
  );

  expect(textsOf('.kawUiUnifiedLegendItem')).toEqual(shown);
  // Calendar entries come before appointments, and the sort is stable, so each group keeps its
  // order. The second row becomes 1, 2, 4, 0, 3: two fit, and 'More (3)' stands for the rest.
  const inGroups = legend.toSorted((one, other) => other.category.localeCompare(one.category));
  expect(resolved(card).content?.legendItems).toEqual(inGroups.map(({ text }) => ({ text })));
});

it('leads from its picker button through years to their ranges, and finds today there', async () => {
  const { content, actions } = await showCard([], { date: '1990-06-10' });
  const { picker, previous, today } = content._oCalendar._buttons;
  const texts = [];
  for (const button of [picker, picker, previous, picker, picker, today]) {
    press(button);
    await platform.flush();
    texts.push(picker.getText());
  }
  // The picker goes from the month to its year, to 20 years and to eight ranges of 20 years, 160
  // in all. A further press changes nothing, as there is no wider view. Today keeps that view but
  // moves it: 2014 - 2033 is the range with 2024, and four ranges stand before it, so the view
  // starts at 1934.
  expect(texts).toEqual([
    '1990',
    '1980 - 1999',
    '1960 - 1979',
    '1880 - 2039',
    '1880 - 2039',
    '1934 - 2093',
  ]);
  expect([today.getEnabled(), actions.at(-1)]).toEqual([false, 'DateChange 2024-12-31']);

  // Choosing a range leads back down to the view of its 20 years.
  press(item('2014 - 2033'));
  await platform.flush();
  expect(picker.getText()).toBe('2014 - 2033');
});
