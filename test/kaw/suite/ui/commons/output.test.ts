import { describe, expect, it } from 'vitest';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import periods from '../../../../../src/kaw/suite/ui/commons/timeline/periods.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import ElementRegistry from '../../../../../src/kaw/ui/core/ElementRegistry.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { press } from '../../../../support/gestures.ts';
import { flush, own, show } from '../../../m/popups/page.ts';
import { all, drawn, KINDS, showTimeline } from './timelines.ts';

const pressMore = () => press(all('ItemGetMoreButton')[0].firstElementChild);

describe.each(KINDS)('with %s', (kind) => {
  it('sorts, and turns the headers round with the entries', async () => {
    await showTimeline(kind, { groupByType: 'Month' });
    expect(drawn()).toBe('April 2024,d,February 2024,c,January 2024,b,a');

    press('tl-sortIcon');
    await flush();
    expect(drawn()).toBe('January 2024,a,b,February 2024,c,April 2024,d');
  });

  it('follows later changes of its order and its groups', async () => {
    const timeline = await showTimeline(kind);
    for (const [change, expected] of [
      [() => timeline.setSortOldestFirst(true), 'a,b,c,d'],
      [() => timeline.setGroupByType('Year'), '2024,a,b,c,d'],
      [() => timeline.setGroupByType('Quarter'), 'Q1 2024,a,b,c,Q2 2024,d'],
      [() => timeline.setGroupByType('None'), 'a,b,c,d'],
    ] as const) {
      change();
      await flush();
      expect(drawn()).toBe(expected);
    }
  });

  it('grows by its button, also after a refresh', async () => {
    const timeline = await showTimeline(kind, { growingThreshold: 3 });
    timeline.refreshContent();
    timeline.getBinding('content')?.checkUpdate(true);
    await flush();
    expect(drawn()).toBe('d,c,b,+');

    pressMore();
    await flush();
    expect([drawn(), timeline.getBusy()]).toEqual(['d,c,b,a', false]);
  });

  it('leaves no element behind', async () => {
    const before = new Set(Object.keys(ElementRegistry.all()));
    const timeline = await showTimeline(kind, {
      groupByType: 'Day',
      enableSocial: true,
      customMessage: 'Hello',
    });
    press('tl-filterIcon');
    await flush();
    timeline.destroy();
    await flush();
    const left = ElementRegistry.filter((element) => !before.has(element.getId()));
    // the texts that all controls share stay
    expect(left.filter((element) => !element.isA('kaw.ui.core.InvisibleText')).map(String)).toEqual(
      [],
    );
  });
});

it('keeps the order that its user has chosen when it is bound to another record', async () => {
  const template = new TimelineItem({ title: '{at}', dateTime: '{at}' });
  const content = (path: string) => ({ path, template, templateShareable: false });
  const days = ['2024-01-10', '2024-02-14', '2024-04-01'].map((at) => ({ at }));
  const timeline = await show(
    new Timeline('tl', {
      content: content('/a'),
      models: new JSONModel({ a: days, b: days }),
      growingThreshold: 2,
      modelFilter: true,
    }),
  );
  press('tl-sortIcon');
  timeline.bindAggregation('content', content('/b'));
  await flush();
  expect(drawn()).toBe('2024-01-10,2024-02-14,+');
});

it('puts one header out for each key of unsorted entries', async () => {
  await showTimeline('own entries', { groupByType: 'Month', sort: false });
  expect(drawn()).toBe('January 2024,a,b,February 2024,c,April 2024,d');
});

it('puts no entry under another day where its month lacks the one it names', async () => {
  const records = [{ title: 'a', dateTime: '2024-02-30' }];
  await show(new Timeline('tl', { groupByType: 'Day' }).setData(records));
  expect(drawn()).toBe('2024-02-30,a');
});

it('counts an invisible entry for the button, and drops its header', async () => {
  const timeline = await showTimeline('own entries', { groupByType: 'Month', growingThreshold: 3 });
  timeline.getContent()[3].setVisible(false);
  await flush();
  expect(drawn()).toBe('February 2024,c,January 2024,b,a,+');
});

it('keeps the controls and the braces of records when the order changes', async () => {
  const content = new Text({ text: 'inner' });
  await show(
    new Timeline('tl').setData([
      { dateTime: 1, title: '{a}', content },
      { dateTime: 2, title: 'b', text: 'GroupHeader' },
    ]),
  );
  press('tl-sortIcon');
  await flush();
  expect([drawn(), content.getDomRef()?.textContent]).toEqual(['{a},b', 'inner']);
});

it('adds headers to the content that is set, also after a reset', () => {
  const timeline = own(new Timeline({ groupByType: 'Year' }));
  const entries = ['2023-05-01', '2023-06-01', '2024-01-01'].map(
    (dateTime) => new TimelineItem({ dateTime }),
  );
  timeline.setContent([...entries, 'no entry']).reset();
  timeline.setContent(entries);
  expect(timeline.getContent().map((item) => item.getTitle())).toEqual([
    '2023',
    '',
    '',
    '2024',
    '',
  ]);
});

it.each([
  ['Vertical', false, 800, 13],
  ['Vertical', true, 0, 25],
  ['Vertical', true, 400, 8],
  ['Horizontal', false, 0, 13],
  ['Horizontal', true, 0, 17],
] as const)(
  'estimates a page: %s, double-sided %s, %i px',
  (axisOrientation, enableDoubleSided, size, count) => {
    const timeline = own(new Timeline({ axisOrientation, enableDoubleSided }));
    expect(timeline._growing.estimate({ width: size, height: size })).toBe(count);
  },
);

describe('periods', () => {
  const at = (text: string) => ZT5Date.getInstance(`${text}T10:00`);
  const bounds = (min: string, max: string) => ({ min: at(min), max: at(max) });

  it('names a week from Sunday to Saturday, in the configured zone', () => {
    expect(periods.groupOf(new Date('2024-03-10T03:00Z'), 'Week').title).toBe('March 3 – March 9');
  });

  it.each([
    ['Year', 1, -1],
    ['Quarter', 1, -1],
    ['Month', 3, 0],
    ['Day', 75, 75],
    ['Week', 0, 0],
  ] as const)('counts by %s', (type, ...counts) => {
    const spans = [bounds('2023-11-20', '2024-02-03'), bounds('2024-02-03', '2023-11-20')];
    expect(spans.map((span) => periods.count(type, span))).toEqual(counts);
  });

  it.each([
    ['Month', 1, undefined, '2024-02-29T10:00'],
    ['Month', 0, 'down', '2024-01-31T10:00'],
    ['Quarter', 1, 'down', '2024-04-01T00:00'],
    ['Quarter', 1, 'up', '2024-06-30T23:59:59.999'],
    ['Day', 1, 'up', '2024-02-01T23:59:59.999'],
    ['Year', 0, 'up', '2024-12-31T23:59:59.999'],
  ] as const)('adds %s %i, rounded %s', (type, offset, rounding, expected) => {
    const date = periods.add(type, at('2024-01-31'), offset, rounding);
    expect(date?.getTime()).toBe(ZT5Date.getInstance(expected).getTime());
  });

  it('begins with what services give in place of a missing date', () => {
    const first = at('0001-01-01');
    expect(periods.add('Month', first, 0, 'down')).toEqual(first);
  });
});
