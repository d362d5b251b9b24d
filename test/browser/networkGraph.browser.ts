/** A network graph in its real surroundings: laid out by a worker, with sizes, a pointer and keys. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, screenshot, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

// Opens a network graph in a browser page, acts on it with pointer, keys, scrolling or new data,
// and reads the result back as boxes, counts, focus or pixels. Most tests begin with `showGraph`,
// which returns once the picture is there; the one with a site plan builds its graph from markup
// instead. The picture is taken away and drawn anew as groups close, data change or room is lost,
// so tests wait for it again or poll before they measure. New data go through `change`, which
// edits the model inside the page.
useGallery();

/**
 * Ids are matched by their ends, so that no test depends on what stands before them.
 */
const PICTURE = '[id$="-networkGraphSvg"]';

/**
 * The search stays within the picture, because the small map carries `nodeid` as well. It
 * therefore also finds nothing while there is no picture.
 */
const nodeOf = (page: Page, key: string) =>
  page.locator(`${PICTURE} [nodeid="${key}"] [id$="-wrapper"]`);
const partOf = (page: Page, suffix: string) => page.locator(`[id$="--graph-${suffix}"]`);

/** One worker is enough for a graph that is laid out once. */
async function showGraph(query: Record<string, string> = {}, width = 1100): Promise<Page> {
  const page = await show({ cards: ['network-graph'], width, query });
  await page.waitForSelector(PICTURE);
  expect(page.workers()).toHaveLength(1);
  return page;
}

it.each([{ language: 'en' }, { language: 'ar' }])(
  'leads lines from left to right, or back: $language',
  async ({ language }) => {
    const page = await showGraph({ 'kaw-ui-language': language });
    const [start, end] = [await boxOf(nodeOf(page, 'forest')), await boxOf(nodeOf(page, 'mill'))];
    // In English the forest must end before the mill begins. In Arabic the same comparison has to
    // be false.
    expect(start.right < end.left).toBe(language === 'en');
    await screenshot(page, `network-${language}`);
  },
);

it('closes a group, finds a node in it, and shows the whole graph', async () => {
  const page = await showGraph();
  const [group] = [page.locator('.kawSuiteUiCommonsNetworkGroup', { hasText: 'Material' }).first()];

  await group.locator('[id$="-collapse"]').click();
  await expect.poll(() => nodeOf(page, 'forest').count()).toBe(0);
  // The count of 0 above is also reached while the picture is missing as a whole. The second click
  // therefore waits until the graph without the group's nodes has been drawn.
  await page.waitForSelector(PICTURE);
  await group.locator('[id$="-collapse"]').click();
  await nodeOf(page, 'forest').waitFor();

  await page.getByRole('searchbox').fill('desk pl');
  // The find is taken with keys alone: the arrow goes from the field into the suggestions, and
  // Enter selects the node, which is then told by its key and not by its title.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => page.locator('.kawSuiteUiCommonsNetworkElementSelected').getAttribute('nodeid'))
    .toBe('plant');
  await page.locator('[id$="-actionCollapse-circle"]').click();
  // The state `hidden` accepts both a node that is invisible and one that has left the document.
  await nodeOf(page, 'shop').waitFor({ state: 'hidden' });

  // Three steps closer come first, so that the button for the whole graph has something to undo.
  // Without them the widths below could agree although that button did nothing.
  await partOf(page, 'zoomIn').click({ clickCount: 3 });
  await partOf(page, 'fit').click();
  const [picture, view] = [
    await boxOf(page.locator(PICTURE)),
    await boxOf(partOf(page, 'scroller')),
  ];
  expect(picture.width).toBeLessThanOrEqual(view.width);
  await screenshot(page, 'network-collapsed');
});

it('fills the screen and comes back with the same part in view, of the graph and of the page', async () => {
  const page = await showGraph();
  // Room above the graph makes the page itself scroll, so that there are two positions to lose:
  // that of the graph in its frame and that of the page.
  await page.evaluate(() => document.body.style.setProperty('padding-top', '60rem'));
  // Gives a pair and a number, such as [[200, 40], 700]. The page's position is rounded because
  // browsers may report fractions of a pixel.
  const readPlaces = async () => [
    await partOf(page, 'scroller').evaluate(({ scrollLeft, scrollTop }) => [scrollLeft, scrollTop]),
    await page.evaluate(() => Math.round(scrollY)),
  ];
  // The graph has to outgrow its frame first, since `scrollTo` goes no further than there is
  // something to scroll to.
  await partOf(page, 'zoomIn').click({ clickCount: 5 });
  await partOf(page, 'scroller').evaluate((element) => element.scrollTo(200, 40));
  const button = page.getByRole('button', { name: 'full screen' });
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  // Playwright scrolls a button into view before it uses it. Hovering does that now, so that the
  // later click does not move the page after its place has been read.
  await button.hover();
  const places = await readPlaces();
  // A page that stands at 0 would seem to come back even if its place were forgotten.
  expect(places).not.toContain(0);

  const layer = page.locator('.kawSuiteUiCommonsFullScreen');
  await button.click();
  await layer.locator(PICTURE).waitFor();
  // While the graph fills the screen, its own part is compared and the page's position is left
  // out. Both count again after Escape.
  await expect.poll(async () => (await readPlaces())[0]).toEqual(places[0]);
  await page.keyboard.press('Escape');
  await layer.waitFor({ state: 'detached' });
  await page.waitForSelector(PICTURE);
  await expect.poll(readPlaces).toEqual(places);
});

it('is drawn when it comes into sight', async () => {
  const page = await showGraph();
  const main = page.locator('main');
  const title = page.locator(`${PICTURE} text`, { hasText: 'Timber' });

  await main.evaluate((element) => element.style.setProperty('display', 'none'));
  // The title changes while the graph has no room. When `Timber` appears later, the picture must
  // have been drawn from the data that came in the meantime.
  await change(page, (data) => {
    data.nodes[0].title = 'Timber';
  });
  await expect.poll(() => page.locator(PICTURE).count()).toBe(0);
  await main.evaluate((element) => element.style.removeProperty('display'));
  await title.waitFor();
});

it('says so in its middle when a line leads nowhere, until that is mended', async () => {
  const page = await showGraph();
  await page.evaluate(() => {
    const Log = kaw.ui.requireSync('kaw/base/Log');
    Log.setLevel(Log.Level.NONE);
  });
  await change(page, (data) => {
    data.lines[0].to = 'nowhere';
  });
  const text = page.getByText('The network graph cannot be shown');
  await text.waitFor();
  const [{ bottom }, frame] = [await boxOf(text), await boxOf(partOf(page, 'scroller'))];
  expect(bottom).toBeLessThan(frame.bottom);

  await change(page, (data) => {
    data.lines[0].to = 'mill';
  });
  await page.waitForSelector(PICTURE);
  // No polling here: once the picture is back, the message must already be gone.
  expect(await text.count()).toBe(0);
});

it('lets the Tab key in, through and out, also where it scrolls', async () => {
  // At 480 pixels instead of 1100 the graph is wider than its frame. The check of `isScrollable`
  // makes sure of that before the walk begins.
  const page = await showGraph({}, 480);
  const [frame, card] = [partOf(page, 'wrapper'), page.locator('ui-integration-card')];
  // Presses a key until the focus has left the frame, and counts the press that took it out. A
  // result of 18 thus means 17 presses that stayed inside. The limit of 40 turns a focus that
  // never gets out into a wrong number instead of an endless loop.
  const walk = async (key: string) => {
    let count = 0;
    while (count < 40 && (await holdsFocus(frame))) {
      await page.keyboard.press(key);
      count += 1;
    }
    return count;
  };
  const isScrollable = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
  expect(await partOf(page, 'scroller').evaluate(isScrollable)).toBe(true);

  await frame.focus();
  expect(await walk('Tab')).toBe(18);
  // The way out must lead past the whole card. One step back then has to enter the graph again
  // from its end, from where the walk backwards takes as many presses.
  expect(await holdsFocus(card)).toBe(false);
  await page.keyboard.press('Shift+Tab');
  expect(await holdsFocus(frame)).toBe(true);
  expect(await walk('Shift+Tab')).toBe(18);
  expect(await holdsFocus(partOf(page, 'toolbar'))).toBe(true);
});

it('shows hundreds of nodes in its map', async () => {
  const page = await showGraph();
  await change(page, (data) => {
    const keys = Array.from({ length: 250 }, (_, index) => String(index));
    data.groups = [];
    data.nodes = keys.map((key) => ({ key, title: key }));
    // Makes a tree by dividing each key by eight and dropping the rest: nodes 1 to 7 hang on 0,
    // nodes 8 to 15 on 1, and 249 on 31. Node 0 has no line to itself, as the first key is left
    // out.
    data.lines = keys.slice(1).map((key) => ({ from: String(Number(key) >> 3), to: key }));
  });
  const map = page.locator('.kawSuiteUiCommonsNetworkGraphMapSvg');
  await expect.poll(() => map.locator('[nodeid]').count()).toBe(250);
  // The frame that marks the visible part would add dark pixels of its own, so it goes before the
  // map is pictured.
  await map.locator('[id$="-mapNavigator"]').evaluate((frame) => frame.remove());
  expect(await darkest(page, await map.screenshot())).toBeLessThan(160);
});

it('shows its nodes on the plan of a site, where they can be pressed', async () => {
  const page = await showPage();
  const graph = `<g:Graph xmlns:g="kaw.suite.ui.commons.networkgraph" height="300px"
      backgroundImage="/specimens/image-editor/harbour.jpg">
    <g:nodes><g:Node key="a" title="Weir" /></g:nodes>
  </g:Graph>`;
  await showView(page, graph, {});
  const { left, right, top, bottom } = await boxOf(nodeOf(page, 'a'));
  // The mouse is sent to a point and not to an element. Whatever lies on top there gets the press,
  // so a background picture above the node would make this fail.
  await page.mouse.click((left + right) / 2, (top + bottom) / 2);
  await page.locator('.kawSuiteUiCommonsNetworkElementSelected').waitFor();
});

/**
 * Holds just what the edits in these tests touch. Groups are replaced as a whole, so their fields
 * do not matter here.
 */
interface Network {
  nodes: { key: string; title: string }[];
  lines: { from: string; to: string }[];
  groups: object[];
}

/** As when the service sends other data. */
function change(page: Page, edit: (data: Network) => void): Promise<void> {
  // A function cannot be handed to the page as an argument, so its source goes there as text and
  // is built again. An edit may therefore use its parameter and what it makes itself, but no
  // variable from around it.
  return page.evaluate((source) => {
    const graph = document.querySelector('.kawSuiteUiCommonsNetworkGraph')!.id;
    const Element = kaw.ui.requireSync('kaw/ui/core/Element');
    const model = Element.getElementById(graph)!.getModel() as JSONModel;
    new Function('data', `(${source})(data)`)(model.getData());
    // The edit changes the data in place, behind the model's back. Without this call nothing would
    // tell the graph.
    model.refresh();
  }, String(edit));
}

/** Of a picture's pixels, from 0 to 255. */
function darkest(page: Page, picture: Buffer): Promise<number> {
  // The page decodes the picture itself, from an address that holds its bytes, so the tests need
  // no decoder for PNG.
  return page.evaluate(
    async (address) => {
      const image = await createImageBitmap(await (await fetch(address)).blob());
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
      context.drawImage(image, 0, 0);
      const { data } = context.getImageData(0, 0, image.width, image.height);
      // Goes through red, green, blue and opacity of the pixels alike and keeps the least number.
      // A pixel of 200, 180, 90 and 255 counts as 90. Full opacity is 255 and so never lowers the
      // result.
      return data.reduce((least, value) => Math.min(least, value), 255);
    },
    `data:image/png;base64,${picture.toString('base64')}`,
  );
}
