/** Charts of both engines as parts of a page. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, countSheets, HEIGHT, holdsFocus, show, useGallery } from './gallery.ts';
import { openById, showPage, showView } from './view.ts';

useGallery();

/**
 * Four rows give four bars, so `nth(3)` or `last()` stands for a chart that is drawn completely.
 * Tests also count on the order: row 2 is March with 38, and April with 66 is the highest bar.
 */
const ORDERS = {
  rows: [
    { month: 'Jan', orders: 42 },
    { month: 'Feb', orders: 57 },
    { month: 'Mar', orders: 38 },
    { month: 'Apr', orders: 66 },
  ],
};

/**
 * Both engines share this dataset. The names "Month" and "Orders" are what the feeds of the newer
 * chart refer to, so renaming a field here means renaming it there, too.
 */
const DATASET = `<data:FlattenedDataset xmlns:data="kaw.viz.zt5.data" data="{/rows}">
  <data:dimensions>
    <data:DimensionDefinition name="Month" value="{month}" axis="1" />
  </data:dimensions>
  <data:measures><data:MeasureDefinition name="Orders" value="{orders}" group="1" /></data:measures>
</data:FlattenedDataset>`;

/**
 * Two tests put another height in place of `240px` by a plain string replacement, which changes
 * the first match only and does nothing without one. That text therefore has to stay here, and
 * only once.
 */
const CHART = `<viz:VizFrame id="chart" width="100%" height="240px"
  xmlns:viz="kaw.viz.zt5.controls" xmlns:feed="kaw.viz.zt5.controls.common.feeds">
  <viz:dataset>${DATASET}</viz:dataset>
  <viz:feeds>
    <feed:FeedItem uid="categoryAxis" type="Dimension" values="Month" />
    <feed:FeedItem uid="valueAxis" type="Measure" values="Orders" />
  </viz:feeds>
</viz:VizFrame>`;

const CLASSIC_CHART = `<old:Column id="classic" width="100%" height="240px" xmlns:old="kaw.viz.zt5">
  <old:dataset>${DATASET}</old:dataset>
</old:Column>`;

/** With placeholders until somebody puts fields on it. */
const COMPOSED_CHART = '<old:VizContainer id="composed" height="620px" xmlns:old="kaw.viz.zt5" />';

/**
 * `drawnWidth` looks for the ids of both charts, so it can be used only where this markup, with
 * both of them, is on the page.
 */
const CHARTS = `<VBox>${CHART}${CLASSIC_CHART}</VBox>`;

/**
 * Only the part of the event that the test of the keys reads: the first selected point and its
 * `data`.
 */
interface Selecting {
  getParameter(name: 'data'): { data: object }[];
}

/** Whether the drawing of a chart is as wide as its place. */
async function fills(place: Locator): Promise<boolean> {
  const drawing = place.locator('.v-background-body').first();
  // One pixel of difference is allowed for rounding: a drawing of 767.5 in a place of 768 fills
  // it, one of 760 does not.
  return Math.abs((await boxOf(place)).width - (await boxOf(drawing)).width) <= 1;
}

/** The width that both charts have, where they fill it. */
async function drawnWidth(page: Page): Promise<number | undefined> {
  const [chart, classic] = [page.locator('#view--chart'), page.locator('#view--classic')];
  // Undefined stands for "not yet" and equals no expected number, so `expect.poll` goes on asking
  // until both drawings have followed their places.
  return (await fills(chart)) && (await fills(classic)) ? (await boxOf(chart)).width : undefined;
}

it('shows all of a chart on paper that is narrower than the window', async () => {
  const page = await showPage();
  await showView(page, CHART, ORDERS);
  const place = page.locator('#view--chart');
  await place.locator('.v-datapoint').last().waitFor();
  // The window changes its width before anything is printed, so the drawing has already followed
  // one resize and has the width of a window of 900 pixels when the paper turns out narrower.
  await page.setViewportSize({ width: 900, height: HEIGHT });
  await expect.poll(() => fills(place)).toBe(true);

  await page.emulateMedia({ media: 'print' });
  // Event, narrower body and measuring share one task of the page. Reading the boxes forces the
  // new layout at once, but nothing that the chart would do later, such as after a resize event,
  // can help it to pass.
  const room = await place.evaluate((chart) => {
    window.dispatchEvent(new Event('beforeprint'));
    document.body.style.width = '400px';
    const [last] = [...chart.querySelectorAll('.v-datapoint')].slice(-1);
    // The distance from the right edge of the last column to that of the chart. With the chart
    // ending at 400 and the column at 380 it is 20; a drawing that is still as wide as the window
    // gives a negative number.
    return chart.getBoundingClientRect().right - last.getBoundingClientRect().right;
  });
  expect(room).toBeGreaterThan(0);
});

it('prints the texts of a chart in their size, also from a wide window', async () => {
  const page = await show({ cards: [], width: 1600 });
  await showView(page, CHART, ORDERS);
  await page.locator('#view--chart .v-datapoint').last().waitFor();
  // Not awaited here, since the promise settles only when printing begins. The listener has to be
  // in place before `page.pdf()` switches the media, and awaiting it first would wait forever.
  const scale = page.evaluate(
    () =>
      new Promise((resolve) => {
        const drawing = document.querySelector<SVGSVGElement>('#view--chart svg.v-m-root')!;
        // The `a` of this matrix is the horizontal scale from units of the drawing to pixels of
        // the page. At 1 a text of 12 units prints 12 pixels wide per em; a drawing of 1600
        // squeezed into 800 would give 0.5.
        const tell = () => resolve(drawing.getScreenCTM()!.a);
        matchMedia('print').addEventListener('change', tell, { once: true });
      }),
  );
  await page.pdf();
  expect(await scale).toBeCloseTo(1);
});

// The first entry of each pair is also the id in the markup, from which the test builds its
// selectors.
it.each([
  ['classic', CLASSIC_CHART],
  ['composed', COMPOSED_CHART],
])('prints all columns of a %s chart, also from a wide window', async (id, chart) => {
  const page = await show({ cards: [], width: 1920 });
  await showView(page, chart, ORDERS);
  await page.locator(`#view--${id} .v-datapoint:visible`).last().waitFor();
  const room = page.evaluate(
    (name) =>
      new Promise((resolve) => {
        const place = document.getElementById(`view--${name}`)!;
        // Measures at the moment when the media changes. The first of `ends` is the right edge of
        // the chart, the others those of its columns: 700 against 300, 500 and 690 leaves a room
        // of 10. The wait for a visible column before this matters, as without columns the maximum
        // would be -Infinity.
        const tell = () => {
          const ends = [place, ...place.querySelectorAll('.v-datapoint')].map(
            (element) => element.getBoundingClientRect().right,
          );
          resolve(ends[0] - Math.max(...ends.slice(1)));
        };
        matchMedia('print').addEventListener('change', tell, { once: true });
      }),
    id,
  );
  await page.pdf();
  expect(await room).toBeGreaterThan(0);
});

it('prints a composed chart on one sheet', async () => {
  const page = await showPage();
  // a sheet has 1056 pixels: the chart begins on the second, and pushes the end to the third
  await showView(
    page,
    `<VBox><VBox height="850px" />${COMPOSED_CHART}<VBox height="500px" /></VBox>`,
    {},
  );
  await page.locator('#view--composed .v-datapoint:visible').last().waitFor();
  // The space of 850 and the chart of 620 make 1470, more than one sheet. Moved as a whole, the
  // chart takes 1056 to 1676, and the 500 after it end at 2176, beyond the 2112 of two sheets. A
  // chart cut in two would end at 1970 and need only two sheets.
  expect(await countSheets(page)).toBe(3);
});

it('prints what follows a chart below it, also where that has moved on to the next sheet', async () => {
  const page = await showPage();
  const container = `<s:ChartContainer xmlns:s="kaw.suite.ui.commons">
    <s:ChartContainerContent><s:content>${CHART}</s:content></s:ChartContainerContent>
  </s:ChartContainer>`;
  // a sheet has 1056 pixels: the chart begins on the second, and pushes the end to the third
  await showView(
    page,
    `<VBox><VBox height="850px" />${container}<VBox height="870px" /></VBox>`,
    ORDERS,
  );
  await page.locator('#view--chart .v-datapoint').last().waitFor();
  // Without what the container itself adds, 850 and 240 make 1090, so the chart moves on to 1056.
  // The 870 below it then end at 2166, past the 2112 of two sheets. If they did not move along
  // with the chart, they would end at 1960, and two sheets would do.
  expect(await countSheets(page)).toBe(3);
});

it('shows the popups of a chart also where the browser fills the screen with it', async () => {
  const page = await showPage();
  // The select and the dialog belong to the container, one in its toolbar and one as a dependent,
  // so that both kinds of popups are opened while it fills the screen.
  const container = `<s:ChartContainer id="container" xmlns:s="kaw.suite.ui.commons"
      showFullScreen="true" enableBrowserFullScreen="true">
    <s:dimensionSelectors>
      <Select id="select"><core:Item text="Month" /><core:Item text="Year" /></Select>
    </s:dimensionSelectors>
    <s:ChartContainerContent><s:content>${CHART}</s:content></s:ChartContainerContent>
    <s:dependents><Dialog id="dialog"><Input id="note" /><Button text="Answer" /></Dialog></s:dependents>
  </s:ChartContainer>`;
  await showView(page, container, ORDERS);
  await page.getByRole('button', { name: 'Full Screen' }).click();
  // The browser enters full screen asynchronously, and popups opened before that would be tested
  // in the ordinary page.
  await expect.poll(() => page.evaluate(() => !!document.fullscreenElement)).toBe(true);

  await page.locator('#view--select').click();
  await page.getByRole('option', { name: 'Year' }).click();
  await openById(page, 'dialog');
  const note = page.locator('#view--note');
  // In full screen the browser shows the element and what is inside it, so a dialog elsewhere in
  // the body would stay unseen. The nested selector demands that it lies within the container.
  await page.locator('#view--container #view--note').waitFor();
  expect(await holdsFocus(note)).toBe(true);
  await page.keyboard.type('wil');
  // as new data has it drawn
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    // The rendering happens between two halves of one word. "willow" comes out only if the field
    // keeps its focus, its text and the place of the caret; otherwise "low" gets lost or lands in
    // front.
    (getElementById('view--container') as unknown as { rerender(): void }).rerender();
  });
  await page.keyboard.type('low');
  expect(await note.locator('input').inputValue()).toBe('willow');

  const answer = page.getByRole('button', { name: 'Answer' });
  // The button has no handler, so the dialog stays open. The click itself is the check, as
  // Playwright waits until the button is visible and really receives the pointer. It is repeated
  // after full screen has ended, when the dialog has to be usable in the ordinary page.
  await answer.click();
  await page.evaluate(() => document.exitFullscreen());
  await page.locator('.kawSuiteUiCommonsFullScreen').waitFor({ state: 'detached' });
  await answer.click();
});

it('draws charts in the size of their place, and follows it', async () => {
  const page = await showPage();
  const main = page.locator('main');
  // Taken while the window is 800 pixels wide; the numbers expected further down are derived from
  // it.
  const { width } = await boxOf(main);

  await showView(page, CHARTS, ORDERS);
  await expect.poll(() => drawnWidth(page)).toBe(width);
  await page.setViewportSize({ width: 360, height: HEIGHT });
  // The page is to lose as many pixels as the window. If `main` has 768 of 800, the charts have to
  // shrink to 768 - 800 + 360 = 328.
  await expect.poll(() => drawnWidth(page)).toBe(width - 800 + 360);

  // Back to the first width, since a dialog of 500 pixels has no room in a window of 360, and the
  // last step compares with `width` again.
  await page.setViewportSize({ width: 800, height: HEIGHT });
  await showView(
    page,
    `<Text text="A page" /><Dialog id="dialog" contentWidth="500px">${CHARTS}</Dialog>`,
    ORDERS,
  );
  await openById(page, 'dialog');
  await expect.poll(() => drawnWidth(page)).toBe(500);
  await page.keyboard.press('Escape');

  await showView(page, `<Panel expandable="true" headerText="Orders">${CHARTS}</Panel>`, ORDERS);
  // The charts get their place only when the panel is opened, after they have been created. The
  // limit of 700 leaves the panel some of the 800 pixels for its own edges.
  await page.getByRole('button', { name: 'Orders' }).click();
  await expect.poll(() => drawnWidth(page)).toBeGreaterThan(700);

  // A transform changes what is seen, but not the width in the layout. A chart that took the
  // scaled box for its room would be shrunk twice: with 768 in the layout it would draw 384 and
  // show 192, where 384 are expected.
  await main.evaluate((element) => element.style.setProperty('transform', 'scale(0.5)'));
  await showView(page, CHARTS, ORDERS);
  await expect.poll(() => drawnWidth(page)).toBe(width / 2);
});

it('fills a dialog of a given height with the chart that is all of it', async () => {
  const page = await showPage();
  // A height in percent makes the chart depend on the dialog, whose content has 400 pixels.
  const chart = CHART.replace('240px', '100%');
  await showView(
    page,
    `<Text text="A page" /><Dialog id="dialog" contentHeight="400px">${chart}</Dialog>`,
    ORDERS,
  );
  await openById(page, 'dialog');
  const drawing = page.locator('#view--chart .v-background-body').first();
  await expect.poll(async () => (await boxOf(drawing)).height).toBe(400);
});

it('keeps the space below a chart that is taller than its padded dialog', async () => {
  const page = await showPage();
  const dialog = `<Dialog id="dialog" contentHeight="400px" class="kawUiContentPadding">`;
  const content = `${dialog}${CHART.replace('240px', '600px')}</Dialog>`;
  await showView(page, `<Text text="A page" />${content}`, ORDERS);
  await openById(page, 'dialog');
  const section = page.locator('#view--dialog .kawMDialogSection');
  // The content that can be scrolled is the chart of 600 and 32 of padding. Were the space below
  // the chart lost, the sum would be smaller.
  await expect.poll(() => section.evaluate(({ scrollHeight }) => scrollHeight)).toBe(632);
});

it('keeps a chart in its column when the page around it is rendered anew, as when it gets a dialog', async () => {
  const page = await showPage();
  const grid = `<l:Grid xmlns:l="kaw.ui.layout" defaultSpan="M6">${CHART}</l:Grid>`;
  await showView(page, grid, ORDERS);
  const place = page.locator('#view--chart');
  await place.locator('.v-datapoint').last().waitFor();
  await expect.poll(() => fills(place)).toBe(true);
  await page.evaluate(async () => {
    const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
    // The delegate is added before the view is invalidated, so the rendering can't be missed.
    // Without waiting for it, the last check could still find the old drawing and pass at once.
    const rendered = new Promise<void>((resolve) => {
      view.addEventDelegate({ onAfterRendering: () => resolve() });
    });
    view.invalidate();
    await rendered;
  });
  await expect.poll(() => fills(place)).toBe(true);
});

it('fits a chart into the narrower window of somebody who composes it', async () => {
  const page = await show({ cards: ['authoring'], width: 1300 });
  const place = page.locator('.viz-controls-frame-frame');
  const { width } = await boxOf(place);

  await expect.poll(() => fills(place)).toBe(true);
  await page.setViewportSize({ width: 1000, height: HEIGHT });
  await expect.poll(() => fills(place)).toBe(true);
  // Shows that the place did become narrower; otherwise a drawing that never changed would fill it
  // as well.
  expect((await boxOf(place)).width).toBeLessThan(width);
});

it.each(['Full', 'Chart'])(
  'leads on with every press on a column, where the area to press is: %s',
  async (actionableArea) => {
    const page = await showPage();
    // The route belongs to the context and not to the page, because the shop opens in a popup,
    // whose first request a route of this page would not catch. The empty answer keeps the test
    // off the network.
    await page.context().route('https://shop.example/**', (route) => route.fulfill({ body: '' }));
    await page.evaluate(async (area) => {
      const manifest = await (await fetch('examples/column/manifest.json')).json();
      manifest['kaw.card'].content.actionableArea = area;
      // The manifest is handed over as an object, so `baseUrl` has to tell where its relative
      // paths begin. That is also why these are assigned as properties: an attribute could hold
      // only text.
      const settings = { dataMode: 'Active', baseUrl: 'examples/column/', manifest };
      document
        .querySelector('main')!
        .append(Object.assign(document.createElement('ui-integration-card'), settings));
    }, actionableArea);
    const column = page.locator('.v-datapoint').first();
    await column.waitFor();

    // The second press meets a column that has been pressed already and has to lead on just the
    // same. The box is measured anew each time, in case the chart has moved, and the popup is
    // awaited from before the click.
    for (const press of ['first', 'second']) {
      const { x, y, width, height } = await boxOf(column);
      const opened = page.waitForEvent('popup');
      await page.mouse.click(x + width / 2, y + height / 2);
      expect([press, (await opened).url()]).toEqual([press, 'https://shop.example/revenue']);
    }
  },
);

it('opens the popover of a chart by keys, and goes on from its point', async () => {
  const page = await show({ cards: ['chart-popover'] });
  const chart = page.locator('.v-info');
  const popover = page.locator('.kawMPopover');

  await chart.focus();
  // Tab goes to the first point, the arrow to the second, with 57, and Enter opens its popover.
  // After Escape one more arrow has to reach 38, the third; a chart that began again at its first
  // point would not show that.
  for (const key of ['Tab', 'ArrowRight', 'Enter']) {
    await page.keyboard.press(key);
  }
  await popover.getByText('57').waitFor();
  await page.keyboard.press('Escape');
  await popover.waitFor({ state: 'hidden' });
  expect(await holdsFocus(chart)).toBe(true);

  for (const key of ['ArrowRight', 'Enter']) {
    await page.keyboard.press(key);
  }
  await popover.getByText('38').waitFor();
});

it('keeps the popover of a chart at its bar when the phone is turned', async () => {
  const page = await show({ cards: ['chart-popover'], width: 390, hasTouch: true });
  const bar = page.locator('.v-datapoint').nth(2);
  await bar.tap();
  await page.locator('.kawMPopover').getByText('38').waitFor();

  await page.setViewportSize({ width: 700, height: 390 });
  const distance = async () => {
    const [{ x }, arrow] = [await boxOf(bar), await boxOf(page.locator('.kawMPopoverArr'))];
    // The popover stands to the left of the bar, so the right end of its arrow is compared with
    // the left edge of the bar. An arrow that stayed where the bar was before the turn would be
    // far more than 10 pixels away.
    return Math.abs(arrow.right - x);
  };
  await expect.poll(distance).toBeLessThan(10);
});

it('shows the details of each bar that a finger taps, also where there is a mouse', async () => {
  const page = await show({ cards: ['chart-popover'], width: 390, hasTouch: true });
  for (const [index, orders] of ['42', '57', '38'].entries()) {
    const { left, right, bottom } = await boxOf(page.locator('.v-datapoint').nth(index));
    // The tap goes 4 pixels above the foot of the bar, which hits a low bar as well as a high one.
    await page.touchscreen.tap((left + right) / 2, bottom - 4);
    // the popover of the bar before shows them, too, while it closes
    await page.waitForTimeout(500);
    const details = page.locator('.kawMPopover:visible').getByText(orders);
    expect(await details.count(), orders).toBe(1);
  }
});

it('keeps the keys in a chart whose data goes on changing', async () => {
  const page = await showPage();
  await showView(page, CHART, ORDERS);
  await page.evaluate(() => {
    const chart = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--chart')!;
    Reflect.get(chart, 'setVizProperties').call(chart, { interaction: { enableKeyboard: true } });
    // The title of the page carries the selected point out to the test, which can read it without
    // a handle to the chart.
    Reflect.get(chart, 'attachSelectData').call(chart, (event: Selecting) => {
      document.title = JSON.stringify(event.getParameter('data')[0].data);
    });
  });
  const marks = page.locator('.v-datapoint');
  await marks.nth(3).waitFor();
  await page.locator('.v-info').focus();
  await page.keyboard.press('Tab');

  // The first arrow leads from January to February, the second to March, whose orders change to 58
  // and then 59 in between. Enter has to select March with 59: a lost position would bring another
  // month, and an old drawing another number.
  for (const orders of [58, 59]) {
    await page.keyboard.press('ArrowRight');
    await page.evaluate((value) => {
      const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
      view.getModel()!.setProperty('/rows/2/orders', value);
    }, orders);
    await page.waitForTimeout(500);
  }
  await page.keyboard.press('Enter');
  await expect.poll(() => page.title()).toMatch(/"Month":"Mar".*59/);
});

it('hears every click on a classic chart whose data goes on changing', async () => {
  const page = await showPage();
  await showView(page, CLASSIC_CHART, ORDERS);
  const marks = page.locator('.v-datapoint');
  await marks.nth(3).waitFor();
  // they have to grow first
  await page.waitForTimeout(1500);
  // The first bar is left out because its number is the one that changes. The others keep their
  // places, so boxes measured once will do.
  const boxes = await Promise.all([1, 2, 3].map((index) => boxOf(marks.nth(index))));
  await page.evaluate(() => {
    const chart = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--classic')!;
    const model = chart.getModel()!;
    document.title = '';
    Reflect.get(chart, 'attachSelectData').call(chart, () => {
      document.title += '+';
    });
    // The numbers run from 30 to 49 and so stay below the 66 of April; the highest value, and with
    // it the scale of the other bars, remains the same.
    setInterval(() => model.setProperty('/rows/0/orders', 30 + (Date.now() % 20)), 400);
  });

  for (const [index, { x, y, width, height }] of boxes.entries()) {
    // a hand is slow enough for the data to change meanwhile
    await page.mouse.click(x + width / 2, y + height - 4, { delay: 450 });
    await expect.poll(() => page.title()).toBe('+'.repeat(index + 1));
  }
});

it.each([
  ['laptop', undefined],
  [
    'tablet',
    'Mozilla/5.0 (Linux; Android 15; Tablet) AppleWebKit/537.36 Chrome/140.0 Safari/537.36',
  ],
])('answers mouse and finger in turns, on a %s that has both', async (_, userAgent) => {
  const page = await show({ cards: [], width: 800, userAgent });
  // The page has no touch support switched on, which `page.touchscreen` would require, so touches
  // are sent through the protocol of the browser.
  const touch = await page.context().newCDPSession(page);
  await showView(page, CHARTS, ORDERS);

  for (const id of ['chart', 'classic']) {
    const marks = page.locator(`#view--${id} .v-datapoint`);
    await marks.nth(3).waitFor();
    // they have to grow first
    await page.waitForTimeout(1500);
    await page.evaluate((name) => {
      const chart = kaw.ui.requireSync('kaw/ui/core/Element').getElementById(`view--${name}`)!;
      document.title = '';
      Reflect.get(chart, 'attachSelectData').call(chart, () => {
        document.title += '+';
      });
    }, id);

    // Each of the four bars gets one press, by mouse and finger in turns. After a touch browsers
    // also send mouse events, so a chart that listens to both could count a tap twice or ignore
    // the mouse that follows. The title has to grow by exactly one sign each time.
    for (const [index, pointer] of ['mouse', 'finger', 'mouse', 'finger'].entries()) {
      const box = await boxOf(marks.nth(index));
      const point = { x: box.x + box.width / 2, y: box.y + box.height - 4 };
      if (pointer === 'mouse') {
        await page.mouse.click(point.x, point.y);
      } else {
        await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] });
        await page.waitForTimeout(60);
        await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      }
      await expect
        .poll(() => page.title(), { message: `${id}, ${pointer}` })
        .toBe('+'.repeat(index + 1));
    }
  }
});
