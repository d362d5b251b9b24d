/** Timelines and T accounts with real sizes, which decide on what can be read. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Timeline } from '../../src/kaw/suite/ui/commons/Timeline.ts';
import type { TAccountGroup } from '../../src/kaw/suite/ui/commons/taccount/TAccountGroup.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, screenshot, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

/**
 * The settings go to the timeline as they are, and one that is left out keeps the default of the
 * control.
 */
type Layout = Partial<
  Record<'axisOrientation' | 'groupByType' | 'height' | 'scrollingFadeout', string>
>;

/**
 * Also the beginning of the class names of its parts, which the tests complete with endings such
 * as "ContentsV" or "ItemOutline".
 */
const CLASS = '.kawSuiteUiCommonsTimeline';

/** With an event each fortnight, of which some have more to tell. */
async function showTimeline(layout: Layout, width: number, isRtl = 'false'): Promise<Page> {
  const page = await show({ cards: ['timeline'], width, query: { 'kaw-ui-rtl': isRtl } });
  // The function runs in the page and sees no variables of the test, so the layout is handed over
  // as an argument.
  await page.evaluate((settings) => {
    const Timeline = kaw.ui.requireSync('kaw/suite/ui/commons/Timeline');
    const TimelineItem = kaw.ui.requireSync('kaw/suite/ui/commons/TimelineItem');
    // The dates run from 1 January in steps of 14 days to 26 March 2026, which makes three groups
    // by month. The text is repeated 1, 21, 41, 1, 21, 41 and 1 times, so short and long events
    // stand next to each other.
    const content = Array.from(
      { length: 7 },
      (_, index) =>
        new TimelineItem({
          dateTime: new Date(2026, 0, 1 + 14 * index),
          title: `Event ${index}`,
          text: 'More of it. '.repeat(1 + 20 * (index % 3)),
          icon: 'kaw-icon://cart',
        }),
    );
    // A threshold of 9 is above the 7 events, so growing holds none of them back.
    const timeline = new Timeline({ enableDoubleSided: true, growingThreshold: 9, content });
    // The elements of the gallery card make way, so that the selectors find the parts of the new
    // timeline alone.
    document.querySelector('main')!.replaceChildren();
    timeline.applySettings(settings).placeAt(document.querySelector('main')!);
  }, layout);
  return page;
}

it.each([
  { axisOrientation: 'Vertical' },
  { axisOrientation: 'Vertical', groupByType: 'Month' },
  { axisOrientation: 'Horizontal' },
  { axisOrientation: 'Horizontal', groupByType: 'Month' },
])('puts events on both sides of a time line, each at its mark: %o', async (layout) => {
  const page = await showTimeline(layout, 1000);
  const isVertical = layout.axisOrientation === 'Vertical';
  // The marks have another class in each orientation, while the events share one.
  const marks = page.locator(CLASS + (isVertical ? 'ItemBarIconWrapperV' : 'ItemIconWrapper'));
  const events = page.locator(`${CLASS}ItemOutline`);
  await expect.poll(() => marks.count()).toBe(7);

  // Gives the positions along the axis, which is y for a vertical and x for a horizontal timeline.
  // They are sorted because the order in the document need not be the order on the screen when
  // there are two sides.
  const starts = async (parts: typeof marks) => {
    const boxes = await parts.evaluateAll((all) => all.map((each) => each.getBoundingClientRect()));
    return boxes.map(({ x, y }) => (isVertical ? y : x)).toSorted((a, b) => a - b);
  };
  // Pairs the first mark with the first event along the axis, the second with the second, and so
  // on. This needs as many events as marks, which the count of 7 has made sure of for the marks.
  const distances = async () => {
    const [ofMarks, ofEvents] = [await starts(marks), await starts(events)];
    return ofMarks.map((start, index) => Math.abs(start - ofEvents[index]));
  };
  // The greatest distance counts, so a single event that has slipped from its mark fails the test.
  // Polling gives the layout time to settle.
  await expect.poll(async () => Math.max(...(await distances()))).toBeLessThan(16);
  // The function is sent to the page as source text, so it must not use anything that is defined
  // outside of it.
  expect(await events.evaluateAll(countOverlaps)).toBe(0);
  await screenshot(page, `timeline-${Object.values(layout).join('-')}`);
});

it('shows a timeline to its end, and scrolls it only where the page gives it a height', async () => {
  const page = await showTimeline({}, 500);
  const content = page.locator(`${CLASS}ContentsV`);
  const heights = () => content.evaluate((area) => [area.clientHeight, area.scrollHeight]);
  // Two equal heights make a set of size 1: the area is as high as its content, and there is
  // nothing to scroll.
  await expect.poll(async () => new Set(await heights()).size).toBe(1);

  // The new height comes from the page and not from a setting of the control, so the timeline is
  // invalidated to be rendered again under it.
  await page.evaluate((selector) => {
    Object.assign(document.querySelector('main')!.style, { height: '300px', marginTop: '150px' });
    const { id } = document.querySelector(selector)!;
    kaw.ui.requireSync('kaw/ui/core/Element').getElementById<Timeline>(id)!.invalidate();
  }, CLASS);
  await expect.poll(async () => (await heights())[0]).toBeLessThan(300);
  // The lower bound catches a timeline that loses the margin from its height as well: 300 less 150
  // would leave 150 at best.
  expect(Math.min(...(await heights()))).toBeGreaterThan(200);
});

// In a box of 600 pixels, a timeline that begins at 400 is in sight from the start, and one that
// begins at 700 is below the edge.
it.each([400, 700])(
  'scrolls the page to all entries of a timeline that begins %i pixels down in it',
  async (above) => {
    const page = await showPage();
    const log = Array.from({ length: 40 }, (_, index) => ({ at: new Date(2026, 0, 40 - index) }));
    const timeline = `<s:Timeline xmlns:s="kaw.suite.ui.commons" lazyLoading="true" content="{/log}">
      <s:TimelineItem title="Weighed" dateTime="{at}" />
    </s:Timeline>`;
    const content = `<Page><VBox height="${above}px" />${timeline}</Page>`;
    await showView(page, `<VBox height="600px">${content}</VBox>`, { log });

    const entries = page.getByText('Weighed');
    await expect.poll(() => entries.count()).toBeGreaterThan(10);
    // The wheel turns what is under the pointer, so the pointer has to be over the page first.
    await page.mouse.move(400, 300);
    // Turning the wheel is part of the polled step: one turn may bring just some more entries, and
    // the next attempt scrolls on from there until the 40 are reached.
    await expect
      .poll(async () => {
        await page.mouse.wheel(0, 2000);
        return entries.count();
      })
      .toBe(40);
    const area = page.locator(`${CLASS}ContentsV`);
    // The area of the timeline has no scroll range of its own, so it was the page around it that
    // scrolled.
    expect(await area.evaluate((it) => it.scrollHeight - it.clientHeight)).toBe(0);
  },
);

it.each(['false', 'true'])(
  'stays at the entry that is read when a phone is turned, on two sides: %s',
  async (isDouble) => {
    const page = await showPage();
    await page.setViewportSize({ width: 360, height: 780 });
    // Day 0 of January is 31 December 2025, so the entries go back from there, and "Day 25." is
    // dated 6 December.
    const log = Array.from({ length: 40 }, (_, day) => ({ day, at: new Date(2026, 0, -day) }));
    const timeline = `<s:Timeline xmlns:s="kaw.suite.ui.commons" growingThreshold="40"
        enableDoubleSided="${isDouble}" content="{/log}">
      <s:TimelineItem title="Day {day}." text="${'Weighed again. '.repeat(9)}" dateTime="{at}" />
    </s:Timeline>`;
    // The height is a share of the window, so the box shrinks from 702 to 324 pixels when the
    // phone is turned, and grows again when it is turned back.
    await showView(page, `<VBox height="90vh" renderType="Bare"><Page>${timeline}</Page></VBox>`, {
      log,
    });
    const read = page.getByText('Day 25.');
    await read.evaluate((entry) => entry.scrollIntoView());
    const isInView = async () => {
      const [{ top, bottom }, { height }] = [await boxOf(read), page.viewportSize()!];
      return top > 0 && bottom < height;
    };
    // Turns the phone to its side and back, because the texts wrap differently each time and move
    // the entry that is read.
    for (const [width, height] of [
      [780, 360],
      [360, 780],
    ] as const) {
      await page.setViewportSize({ width, height });
      await page.waitForTimeout(500); // until all has its new size
      // Checked once after the pause. Polling would also accept an entry that passes through the
      // window for a moment.
      expect(await isInView()).toBe(true);
    }
  },
);

it('leaves who reads on in a timeline at the same entry when others add some, and begins anew with a search or another order', async () => {
  const page = await showPage();
  const createEntry = (day: number) => ({ id: day, day, at: new Date(2026, 0, -day) });
  const log = Array.from({ length: 40 }, (_, day) => createEntry(day));
  const timeline = `<s:Timeline xmlns:s="kaw.suite.ui.commons" growingThreshold="40" content="{/log}">
    <s:TimelineItem title="Day {day}." dateTime="{at}" />
  </s:Timeline>`;
  await showView(page, `<VBox height="400px" renderType="Bare">${timeline}</VBox>`, { log });
  const read = page.getByText('Day 25.');
  const readOn = () => read.evaluate((entry) => entry.scrollIntoView());
  const offset = () => page.locator(`${CLASS}ContentsV`).evaluate((area) => area.scrollTop);
  await readOn();
  // Both are needed later: the place of the entry on the screen must stay, while the offset of the
  // area has to change for that.
  const [{ top }, former] = [await boxOf(read), await offset()];
  // Day -1 is 1 January 2026, the newest of the entries, so it comes in above the one that is
  // read.
  await page.evaluate(
    (entries) => {
      const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
      (view.getModel() as JSONModel).setProperty('/log', entries);
    },
    [createEntry(-1), ...log],
  );
  // The area has to scroll down by about the height of the new entry to keep the old one in place,
  // so a greater offset shows that the entry has arrived.
  await expect.poll(offset).toBeGreaterThan(former);
  // A precision of -1 allows a difference of less than 5 pixels.
  expect((await boxOf(read)).top).toBeCloseTo(top, -1);

  await page.getByRole('searchbox').fill('5');
  await page.keyboard.press('Enter');
  // "Day 24." has no 5 in its title, so its disappearance tells that the search has been carried
  // out and the offset can be read.
  await page.getByText('Day 24.').waitFor({ state: 'detached' });
  expect(await offset()).toBe(0);

  // Scrolls away from the top once more. Otherwise an offset of 0 after the press would prove
  // nothing.
  await readOn();
  await page.getByRole('button', { name: 'Newest first' }).click();
  await expect.poll(offset).toBe(0);
});

it.each(['false', 'true'])(
  'leaves the readers of grouped entries where they are when others add some, also where the page scrolls; two sides: %s',
  async (isDoubleSided) => {
    const page = await showPage();
    const log = Array.from({ length: 40 }, (_, day) => ({ id: day, at: new Date(2026, 0, -day) }));
    await showView(
      page,
      `<VBox height="400px" renderType="Bare"><Page title="Log"><VBox renderType="Bare">
        <s:Timeline xmlns:s="kaw.suite.ui.commons" growingThreshold="40" groupByType="Month"
            enableDoubleSided="${isDoubleSided}" content="{/log}">
          <s:TimelineItem title="Day {id}." dateTime="{at}" />
        </s:Timeline>
      </VBox></Page></VBox>`,
      { log },
    );
    const read = page.getByText('Day 25.');
    await read.evaluate((entry) => entry.scrollIntoView());
    const { top } = await boxOf(read);
    // The former entries lie in December and November 2025. The new one is of 1 January 2026, so a
    // whole group with its heading appears above the reader, not just an entry.
    await page.evaluate(
      (entries) => {
        const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
        (view.getModel() as JSONModel).setProperty('/log', entries);
      },
      [{ id: -1, at: new Date(2026, 0, 1) }, ...log],
    );
    // Until the new entry is in the document, the position would be unchanged anyway and the
    // comparison would pass too early.
    await page.getByText('Day -1.').waitFor({ state: 'attached' });
    expect((await boxOf(read)).top).toBeCloseTo(top, -1);
  },
);

it('leaves who has folded a group and reads on with the entries that come then', async () => {
  const page = await showPage();
  // Days 0 to 4 are 5 to 1 January 2026, and day 5 is 31 December. Folding January therefore hides
  // "Day 1." and leaves "Day 9." of 27 December to be scrolled from.
  const log = Array.from({ length: 90 }, (_, day) => ({ day, at: new Date(2026, 0, 5 - day) }));
  const timeline = `<s:Timeline xmlns:s="kaw.suite.ui.commons" lazyLoading="true" groupByType="Month"
      content="{/log}">
    <s:TimelineItem title="Day {day}." dateTime="{at}" />
  </s:Timeline>`;
  await showView(page, `<VBox height="400px" renderType="Bare">${timeline}</VBox>`, { log });
  await page.getByText('January 2026').click();
  await page.getByText('Day 1.', { exact: true }).waitFor({ state: 'hidden' });

  const entries = page.getByText('Day ');
  // The count covers what is in the document, whether it can be seen or not, so folding does not
  // disturb the comparison below.
  const count = await entries.count();
  await page.getByText('Day 9.', { exact: true }).hover();
  await page.mouse.wheel(0, 5000);
  await expect.poll(() => entries.count()).toBeGreaterThan(count);
  await page.waitForTimeout(300); // in which the focus comes back
  const area = page.locator(`${CLASS}ContentsV`);
  // A jump back to the beginning of the list, where the folded group is, would leave an offset
  // near 0.
  expect(await area.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(300);
});

it('has a growing timeline fill a high window, and leaves the focus in the note that is being written', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 800, height: 1000 });
  const log = Array.from({ length: 60 }, (_, index) => ({ at: new Date(2026, 0, 60 - index) }));
  const content = `<Page><Input />
    <s:Timeline xmlns:s="kaw.suite.ui.commons" lazyLoading="true" content="{/log}">
      <s:TimelineItem title="Weighed" dateTime="{at}" />
    </s:Timeline></Page>`;
  await showView(page, `<VBox height="1000px">${content}</VBox>`, { log });
  const entries = page.getByText('Weighed');
  // Nothing has been scrolled yet, so what was loaded beyond the first entries came because the
  // window still had room.
  await expect.poll(() => entries.count()).toBeGreaterThan(20);

  // The timeline gets the focus first and loses it to the note. Loading more entries must not
  // fetch it back.
  await entries.first().click();
  const note = page.getByRole('textbox').first();
  await note.click();
  // Hovering moves the pointer but not the focus, so the wheel scrolls the entries while the note
  // stays active.
  await entries.first().hover();
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2000);
      return entries.count();
    })
    .toBe(60);
  expect(await holdsFocus(note)).toBe(true);
});

it('lets its user go on to what is below a growing timeline, without reading all that has ever happened', async () => {
  const page = await showPage();
  const log = Array.from({ length: 1000 }, (_, index) => ({ at: new Date(2026, 0, -index) }));
  const content = `<Page><s:Timeline xmlns:s="kaw.suite.ui.commons" lazyLoading="true" content="{/log}">
      <s:TimelineItem title="Weighed" dateTime="{at}" />
    </s:Timeline><VBox height="1500px" /><Input /></Page>`;
  await showView(page, `<VBox height="600px">${content}</VBox>`, { log });
  const entries = page.getByText('Weighed');
  await expect.poll(() => entries.count()).toBeGreaterThan(10);

  // The field lies below a spacer of 1500 pixels, so the click has to scroll past the end of the
  // timeline to reach it.
  await page.getByRole('textbox').last().click();
  // A limit from above holds at once, so polling would be of no use. The pause gives a timeline
  // that keeps loading the time to exceed it.
  await page.waitForTimeout(500);
  expect(await entries.count()).toBeLessThan(100);
});

it.each(['false', 'true'])(
  'scrolls a horizontal timeline within its height by buttons at its ends, from right to left: %s',
  async (isRtl) => {
    const layout = { axisOrientation: 'Horizontal', height: '300px' };
    const page = await showTimeline({ ...layout, scrollingFadeout: 'AreaWithButtons' }, 600, isRtl);
    const content = page.locator(`${CLASS}ContentsH`);
    const next = await boxOf(page.locator(`${CLASS}ScrollerIconWrapperRight > *`));
    const [root, area] = [await boxOf(page.locator(`${CLASS}H`)), await boxOf(content)];
    expect([area.bottom <= root.bottom, area.height > 200]).toEqual([true, true]);

    // The button of the mouse is held down while the position is polled, and released after the
    // content has moved.
    await page.mouse.move(next.x + next.width / 2, next.y + next.height / 2);
    await page.mouse.down();
    // From right to left, browsers count the scroll position from 0 downwards, hence the absolute
    // value.
    await expect
      .poll(() => content.evaluate(({ scrollLeft }) => Math.abs(scrollLeft)))
      .toBeGreaterThan(0);
    await page.mouse.up();
  },
);

it('scrolls to the end of an entry that is higher than its horizontal timeline', async () => {
  const page = await showTimeline({ axisOrientation: 'Horizontal', height: '300px' }, 600);
  const content = await boxOf(page.locator(`${CLASS}ContentsH`));
  const lower = page.getByText('Event 1', { exact: true });
  // Makes sure that the title is below the visible area at first, without which the check after
  // scrolling would say nothing.
  expect((await boxOf(lower)).bottom).toBeGreaterThan(content.bottom);

  await page.mouse.move(content.left + 50, content.top + 50);
  await page.mouse.wheel(0, 1000);
  await expect.poll(async () => (await boxOf(lower)).bottom).toBeLessThan(content.bottom);
});

it('says on a phone what a timeline is filtered by', async () => {
  const page = await showTimeline({}, 375);
  await page.locator(CLASS).evaluate(({ id }) => {
    const timeline = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<Timeline>(id)!;
    timeline.setFilterMessages({ dataMessage: 'Author (Anna Berg, Ben Castor, Carla Dietz)' });
  });
  await page.getByText('Carla Dietz').waitFor();
  await page.getByTitle('Clear filters').waitFor();
});

it('keeps the total of accounts together with its name', async () => {
  const query = { 'kaw-ui-language': 'de' };
  const page = await show({ cards: ['business-widgets'], width: 375, query });
  // The beginning of the ids is left open, as the controls are found by how their ids end.
  const [name, total] = ['balancelabel', 'sumtitle'].map((part) =>
    page.locator(`[id$="-toolbar${part}"]`),
  );
  // A debit of eleven digits makes the total too wide for the toolbar at 375 pixels, which pushes
  // it into the overflow.
  await page.evaluate(() => {
    const { id } = document.querySelector('.kawSuiteUiCommonsAccountGroup')!;
    const group = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<TAccountGroup>(id)!;
    group.getAccounts()[0].getDebit()[0].setValue('12345678901.5');
  });
  await total.waitFor({ state: 'hidden' });
  // A name that stayed behind without its number would be misleading, so it has to be hidden
  // together with the total.
  expect(await name.isVisible()).toBe(false);

  await page.locator('.kawMPanel [id$="-overflowButton"]').last().click();
  await total.waitFor();
  expect([await name.textContent(), await total.textContent()]).toEqual([
    'Saldo im Soll:',
    expect.stringMatching(/^12\.345\.\d+\.\d+,\d\d EUR$/),
  ]);
});

/** How many pairs cover each other. */
function countOverlaps(elements: Element[]): number {
  const boxes = elements.map((element) => element.getBoundingClientRect());
  // Slicing after the current index takes each pair once, which makes 21 pairs of 7 boxes. The
  // comparisons are strict, so boxes that merely touch do not count: with one ending at 100 and
  // the next beginning at 100, 100 < 100 is false.
  return boxes.flatMap((one, index) =>
    boxes
      .slice(index + 1)
      .filter(
        (other) =>
          one.left < other.right &&
          other.left < one.right &&
          one.top < other.bottom &&
          other.top < one.bottom,
      ),
  ).length;
}
