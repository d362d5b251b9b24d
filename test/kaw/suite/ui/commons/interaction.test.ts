/*
 * Renders timelines into the test page, drives them with simulated clicks, taps and keys, and
 * reads the result back from the DOM: visible texts, focus, styles and logged events. A test
 * usually shows a timeline, makes a gesture or changes a property, awaits `flush` for the new
 * rendering, and then compares. Sizes and offsets come from `supplyBoxes` and `supplyOffsets`,
 * which have to be called before the timeline is shown. The entries behind 'own entries' have the
 * ids a to d, from oldest to newest, so many expectations are strings of these letters.
 */
import { describe, expect, it, vi } from 'vitest';
import { List } from '../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../src/kaw/m/StandardListItem.ts';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import { CustomData } from '../../../../../src/kaw/ui/core/CustomData.ts';
import isDisplayed from '../../../../../src/kaw/ui/dom/isDisplayed.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { type KeyName, key, mouse, press, tap, type } from '../../../../support/gestures.ts';
import { flush, focusedId, record, show, supplyBoxes } from '../../../m/popups/page.ts';
import { all, showTimeline } from './timelines.ts';

/**
 * The `!` only quiets the type checker: for an unknown id this returns null, and the test fails
 * where the result is first used.
 */
const byId = (id: string) => document.getElementById(id)!;

describe('an entry', () => {
  // The rows fit a clock that stands at 31 December 2024 in a zone eight hours behind UTC: 03:00Z
  // on 1 January is still 7:00 PM of that day. A string without a zone is read as local time,
  // while 09:05+0100 is 08:05Z and so 12:05 AM. A date without a time, and text that is no date,
  // come out unchanged, with markup shown as plain characters.
  it.each([
    [new Date('2025-01-01T03:00Z'), 'Today at 7:00 PM'],
    ['2024-12-31T07:20:30.123Z', 'Yesterday at 11:20 PM'],
    ['2025-01-01 09:05:00', '1/1/25 at 9:05 AM'],
    ['1919-01-01 09:05:00', '1/1/1919 at 9:05 AM'],
    ['2025-01-01T09:05:00+0100', '1/1/25 at 12:05 AM'],
    ['2024-03-05', '2024-03-05'],
    ['<i>soon</i>', '<i>soon</i>'],
  ])('shows %s as %s', async (dateTime, text) => {
    await show(new Timeline({ content: new TimelineItem({ dateTime }) }));
    // Date formats can put a no-break space before AM or PM; `\s` matches that too, so the
    // expected texts can use ordinary spaces.
    expect(all('ItemShellDateTime')[0].textContent.replace(/\s/g, ' ')).toBe(text);
  });

  it('keeps a long text expanded through a rendering', async () => {
    const item = new TimelineItem('long', { text: `${'word '.repeat(200)}<end>\nlast` });
    await show(new Timeline({ content: item }));
    press('long-fullTextBtn');
    item.invalidate();
    await flush();
    // Checked on innerHTML because textContent would hide both points: angle brackets are escaped,
    // and a line feed becomes a `<br>`.
    expect(byId('long-realtext').innerHTML).toMatch(/&lt;end&gt;<br>last$/);

    press('long-fullTextBtn');
    await flush();
    // The collapsed text ends after 160 words of five characters, without the last blank: 160 * 5
    // - 1 = 799.
    expect([
      byId('long-realtext').textContent.length,
      byId('long-fullTextBtn').textContent,
    ]).toEqual([799, 'Show more']);
  });

  it.each(['None', 'Month'] as const)(
    'leaves open what the user has opened when others come, in groups by %s',
    async (groupByType) => {
      // With 900 characters each text is long enough to be cut, so each entry gets a button to
      // expand it.
      const entry = (title: string) => ({ title, at: `2024-01-${title}`, text: 'x'.repeat(900) });
      const model = new JSONModel([entry('11'), entry('12'), entry('13')]);
      const template = new TimelineItem({ title: '{title}', dateTime: '{at}', text: '{text}' });
      const content = { path: '/', template };
      const timeline = await show(new Timeline({ models: model, groupByType, content }));
      // Content that has no `realtext` element is left out, so that only real entries count. The
      // newest comes first, whatever the order in the model, so the first two are 13 and 12.
      const entries = () => timeline.getContent().filter((item) => item.getDomRef('realtext'));
      for (const item of entries().slice(0, 2)) {
        press(item.getId('fullTextBtn'));
      }

      // The new entry goes to the front and shifts the others by one. If the open state stuck to
      // positions, 14 and 13 would now be open instead of 13 and 12.
      model.setData([entry('14'), entry('11'), entry('12'), entry('13')]);
      await flush();
      // Only a text shown in full reaches 900 characters.
      const open = entries().filter((item) => item.getDomRef('realtext')!.textContent.length > 899);
      expect(open.map((item) => item.getTitle())).toEqual(['13', '12']);
    },
  );

  it('shows a long text in a popover when it is horizontal', async () => {
    const text = 'x'.repeat(900);
    await show(
      new Timeline({ axisOrientation: 'Horizontal', content: new TimelineItem('long', { text }) }),
    );
    press('long-fullTextBtn');
    await flush();
    expect(byId('long-fullText').textContent).toBe(text);
  });

  it('tells clicks apart, and posts a reply', async () => {
    const item = new TimelineItem('it', {
      userName: 'Ida',
      userNameClickable: true,
      customAction: new CustomData({ key: 'k', value: 'Share' }),
      replyList: new List({ items: new StandardListItem({ title: 'First' }) }),
    });
    await show(new Timeline({ enableSocial: true, content: item }));
    const log = record(item, [
      'press',
      'select',
      'userNameClicked',
      'customActionClicked',
      'replyListOpen',
    ]);
    // Logs the text of the reply instead of the event name, so the last log entry proves what was
    // posted.
    item.attachReplyPost((event) => log.push(event.getParameter('value')));

    for (const target of [
      'it-icon',
      'it-userNameLink',
      'it-header',
      all('ItemActionLink')[1],
      'it-replyLink',
    ]) {
      press(target);
    }
    await flush();
    type('Thanks');
    press('it-replyButton');
    // Order matters here: six presses lead to seven entries. The slice would hide an eighth one,
    // which is why the length is checked as well.
    expect(log.slice(0, 7).join()).toBe(
      'userNameClicked,select,customActionClicked,press,replyListOpen,press,Thanks',
    );
    // The count stays at 1, for the item 'First': posting hands the text to the listener and does
    // not add it to the list.
    expect([log.length, byId('it-replyLink').textContent]).toEqual([7, 'Reply (1)']);
  });
});

describe.each(['Vertical', 'Horizontal'] as const)('a %s timeline', (axisOrientation) => {
  it('collapses a group by a click, also for later renderings, and expands it by Enter', async () => {
    const timeline = await showTimeline('own entries', {
      axisOrientation,
      groupByType: 'Month',
      sortOldestFirst: true,
      enableDoubleSided: true,
    });
    const header = byId('tl-timelinegroupheader-0-outline');
    // Joins the ids of the entries that are displayed, so 'cd' means that a and b, the entries of
    // the first group, are hidden.
    const shown = () => [...'abcd'].filter((id) => isDisplayed(byId(`${id}-outline`))).join('');
    // A click on a group header must not count as selecting an entry, so a select event fails the
    // test at once.
    timeline.attachSelect(() => expect.fail('A page that opens a dialog now keeps the group open'));

    press(header);
    expect([shown(), header.getAttribute('aria-expanded')]).toEqual(['cd', 'false']);
    // Forces a rendering from scratch: the collapsed state and the focus have to survive it, not
    // just the styles set by the click.
    timeline.invalidate();
    await flush();
    expect([shown(), focusedId()]).toEqual(['cd', header.id]);
    expect(timeline._output.items[0]._objects.getObject('GroupCollapseIcon').getSrc()).toContain(
      'right',
    );

    // From here on the group opens with its animation, and it must still end with all four entries
    // displayed.
    timeline._noAnimation = false;
    key('ENTER');
    await flush();
    expect(shown()).toBe('abcd');
  });

  it('writes no size where it knows none', async () => {
    const timeline = await showTimeline('own entries', {
      axisOrientation,
      groupByType: 'Month',
      enableDoubleSided: true,
      scrollingFadeout: 'AreaWithButtons',
    });
    // No boxes are supplied, so calculations have little to start from. The last alternative finds
    // negative CSS values such as `top: -8px`.
    expect(timeline.getDomRef()?.outerHTML).not.toMatch(/NaN|undefined|: -\d/);
  });
});

describe('the keyboard', () => {
  it.each<[string, object, KeyName[], string]>([
    ['a list', {}, ['ARROW_DOWN', 'ARROW_RIGHT', 'ARROW_DOWN', 'ARROW_DOWN'], 'bcdd'],
    [
      'two columns',
      { enableDoubleSided: true },
      ['ARROW_UP', 'ARROW_DOWN', 'ARROW_DOWN', 'ARROW_RIGHT', 'ARROW_LEFT'],
      'acbcb',
    ],
    [
      'two lines',
      { enableDoubleSided: true, axisOrientation: 'Horizontal' },
      ['ARROW_RIGHT', 'ARROW_UP', 'ARROW_RIGHT', 'ARROW_DOWN'],
      'cbdd',
    ],
  ])('walks %s', async (_, settings, keys, way) => {
    await showTimeline('own entries', { sortOldestFirst: true, ...settings });
    byId('a-outline').focus();
    // Alt with an arrow must not move the focus. If it did, the first row would start from b and
    // its first key would lead to c instead of b.
    key('ARROW_DOWN', undefined, { altKey: true });
    // Collects the first letter of the focused id after each key, such as b for 'b-outline'. In
    // the first row 'bcdd' means that the walk stops at the last entry and does not wrap around.
    expect(keys.map((name) => key(name) && focusedId()?.[0]).join('')).toBe(way);
  });

  it.each([
    ['mouse', press],
    ['finger', tap],
  ])('reports what is selected, and whether the user meant it (%s)', async (_, select) => {
    const timeline = await showTimeline('own entries');
    const log: string[] = [];
    timeline.attachSelect((event) =>
      log.push(`${event.getParameter('selectedItem').getId()} ${event.getParameter('userAction')}`),
    );
    select('c-header');
    select('c-header');
    key('ARROW_DOWN');
    key('ENTER');
    // Moving to b with the arrow key selects it too, but with `userAction` false; Enter on the
    // same entry reports true. Newest entries come first, so b lies below c.
    expect(log).toEqual(['c true', 'c true', 'b false', 'b true']);
  });

  it('goes on at the first new entry when the button has gone', async () => {
    await showTimeline('own entries', { growingThreshold: 3 });
    // With a threshold of 3 the entries d, c and b are shown and a is held back. Loading it
    // removes the focused button, so the focus needs a new place.
    all('ItemGetMoreButton')[0].querySelector('button')?.focus();
    key('ENTER');
    await flush();
    expect(focusedId()).toBe('a-outline');
  });
});

describe('the layout', () => {
  // Replaces the getter for all HTML elements and answers by id, with 0 for an id that is not
  // listed. It needs a `function`, since an arrow function would not receive the element as
  // `this`.
  const supplyOffsets = (name: 'offsetTop' | 'offsetLeft', offsets: Record<string, number>) =>
    vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(function (this: HTMLElement) {
      return offsets[this.id] ?? 0;
    });

  it('pushes an entry down that has slipped into the other column, or is too close', async () => {
    supplyBoxes({ tl: { width: 800, height: 500 }, a: { height: 200 } });
    supplyOffsets('offsetTop', { b: 40, c: 120, d: 130 });
    supplyOffsets('offsetLeft', { b: 400, c: 400, d: 400 });
    await showTimeline('own entries', { enableDoubleSided: true, sortOldestFirst: true });
    // a starts at 0 and ends at 200, but c starts at 120 and is 80 short of that; with the other
    // 40 and 30 this makes 150px. The margin sits on b, the entry before c, and so pushes c down.
    expect(byId('b').style.marginBottom).toBe(`${200 - 120 + 40 + 30}px`);
  });

  it('moves the first lower entry of a group under its piece of the axis', async () => {
    supplyBoxes({ tl: { width: 800 } });
    supplyOffsets('offsetLeft', { 'b-line': 330 });
    await showTimeline('own entries', {
      axisOrientation: 'Horizontal',
      enableDoubleSided: true,
      groupByType: 'Month',
      sortOldestFirst: true,
      scrollingFadeout: 'Area',
    });
    // 30 less than the offset supplied for the line of b.
    expect(byId('b').style.marginLeft).toBe('300px');
  });

  it('scrolls while a scroller icon is held', async () => {
    await showTimeline('own entries', { scrollingFadeout: 'AreaWithButtons' });
    const icon = all('ScrollerIconWrapperBottom')[0].firstElementChild;
    // Switched on only after the timeline is shown, so its first rendering still runs on real
    // timers.
    vi.useFakeTimers();
    for (const type of ['mousedown', 'mouseup']) {
      mouse(type, icon);
      vi.advanceTimersByTime(120);
    }
    // Equal times pass after pressing and after releasing. An icon that went on scrolling when
    // released would lead to more than three steps of 90.
    expect(byId('tl-content').scrollTop).toBe(3 * 90);
  });

  // 670 is the least width for two columns; one pixel less and no entry is marked as odd or even.
  // Counting starts again in each group: a running count would make d the fourth, and so even.
  it.each([
    [670, 'a,c,d', 'b'],
    [669, '', ''],
  ])('numbers the entries of a group together at %i px', async (width, ...sides) => {
    supplyBoxes({ tl: { width, height: 500 } });
    await showTimeline('own entries', {
      enableDoubleSided: true,
      groupByType: 'Month',
      sortOldestFirst: true,
    });
    expect(
      ['ItemOdd', 'ItemEven'].map((name) =>
        all(name)
          .map((entry) => entry.parentElement?.id)
          .join(),
      ),
    ).toEqual(sides);
  });

  it.each([
    [449, false],
    [450, true],
  ])('colours the fades at %i px: %s', async (height, isColoured) => {
    supplyBoxes({ tl: { height } });
    const timeline = await showTimeline('own entries', { scrollingFadeout: 'Area' });
    timeline.getDomRef()!.parentElement!.style.backgroundColor = 'rgb(1, 2, 3)';
    vi.spyOn(byId('tl-content'), 'scrollHeight', 'get').mockReturnValue(900);
    // Neither the new background nor the mocked height causes a rendering, so the update is called
    // directly. A content height of 900 exceeds both boxes, which leaves something to scroll to.
    timeline._performUiChanges();

    const [fade] = all('BottomScroller');
    expect([isDisplayed(fade), /gradient.*1, ?2, ?3/.test(fade.style.backgroundImage)]).toEqual([
      isColoured,
      isColoured,
    ]);
  });
});

it('empties a message that is closed, and shows the next', async () => {
  const timeline = await showTimeline('own entries', { customMessage: 'One' });
  const log = record(timeline, ['customMessageClosed']);
  press(byId('tl-messageStrip').querySelector('button'));
  await flush();
  // Closing writes the empty text back into the property, and the event comes just once.
  expect([timeline.getCustomMessage(), log.length]).toEqual(['', 1]);

  timeline.setCustomMessage('Two');
  await flush();
  expect(byId('tl-messageStrip').textContent).toContain('Two');
});
