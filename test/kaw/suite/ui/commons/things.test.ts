/*
 * Tests for the thing inspector, its facets, the thing collection, the header cell, the business
 * card and the zooming picture. Each control is placed into the page by show(), which also has it
 * destroyed when the test ends, so that fixed ids such as 'uti' and 'tc' are free for the next
 * test. Parts are then found by these ids and pressed, or reached with keys that go to the focused
 * element. Rendering is awaited with a flush, whereas page changes and scrolling take longer and
 * are polled for.
 */
import { beforeAll, expect, it, onTestFinished } from 'vitest';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { Input } from '../../../../../src/kaw/m/Input.ts';
import { Link } from '../../../../../src/kaw/m/Link.ts';
import { Page } from '../../../../../src/kaw/m/Page.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { BusinessCard } from '../../../../../src/kaw/suite/ui/commons/BusinessCard.ts';
import { FacetOverview } from '../../../../../src/kaw/suite/ui/commons/FacetOverview.ts';
import { HeaderCell } from '../../../../../src/kaw/suite/ui/commons/HeaderCell.ts';
import { HeaderCellItem } from '../../../../../src/kaw/suite/ui/commons/HeaderCellItem.ts';
import { PictureZoomIn } from '../../../../../src/kaw/suite/ui/commons/PictureZoomIn.ts';
import { ThingCollection } from '../../../../../src/kaw/suite/ui/commons/ThingCollection.ts';
import { UnifiedThingInspector } from '../../../../../src/kaw/suite/ui/commons/UnifiedThingInspector.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../../src/kaw/ui/core/Control.ts';
import Device from '../../../../../src/kaw/ui/Device.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, keyDown, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

// Holds for all tests below, as nothing here sets it back.
beforeAll(() => {
  Object.assign(Device.system, { desktop: true, phone: false });
});

/**
 * Returns the same control once it is rendered, with its own type kept, so a test can create and
 * show it in one expression.
 */
async function show<Shown extends Control>(control: Shown): Promise<Shown> {
  control.placeAt('content');
  onTestFinished(() => {
    control.destroy();
  });
  await platform.flush();
  return control;
}

/**
 * The fixed id lets tests address buttons of the inspector as 'uti-master-...'.
 */
const inspect = (settings: Settings<UnifiedThingInspector>) =>
  show(new UnifiedThingInspector('uti', settings));

async function pressOn(id: string): Promise<void> {
  press(id);
  await platform.flush();
}

/**
 * False both for a control that has no element and for one whose element is no longer in the
 * document.
 */
const isShown = (control: Control) => !!control.getDomRef()?.isConnected;

/** Facets of these heights, in two columns. */
async function showColumns(heights: number[]) {
  const style = document.head.appendChild(document.createElement('style'));
  // The margin counts for the layout: a facet of 100px takes up 110px of its column.
  style.textContent = '.kawUiRespGrid > div { margin-bottom: 10px }';
  onTestFinished(() => style.remove());
  const facets = heights.map(
    (height, index) => new FacetOverview(`f${index}`, { height: `${height}px` }),
  );
  const inspector = await inspect({ facets });
  // The class puts the grid into its desktop layout by hand. The columns must be worked out again
  // after that, hence the direct call in the next line.
  inspector._getFacets().getDomRef()!.classList.add('kawUiRespGridMedia-Std-Desktop');
  inspector._adjustFacetLayout();
  return facets.map((facet) => facet.getDomRef()!);
}

it('puts each facet into the column that is shorter so far', async () => {
  const facets = await showColumns([100, 40, 40, 40, 40]);
  const places = facets.map(({ dataset }) => [dataset.col, dataset.row, dataset.f].join(''));
  // With margins, f0 fills the first column to 110. f1, f2 and f3 bring the second to 50, 100 and
  // 150, as it is the shorter one each time. Then 110 is less than 150, and f4 goes below f0.
  expect(places).toEqual(['000', '100', '110', '120', '011']);
  // f4 moves up by the difference of the columns, 110 - 150 = -40, to close the gap below f0.
  expect(facets[4].parentElement!.style.marginTop).toBe('-40px');
});

it('leads through the facets with keys, there and back', async () => {
  const facets = await showColumns([100, 40, 40, 40, 40]);
  // Exactly one facet is a tab stop; the others are reached with the arrow keys.
  const stops = () => facets.filter((facet) => facet.tabIndex === 0).map(({ id }) => id);
  expect(stops()).toEqual(['f0']);
  facets[0].focus();

  const visited = (
    ['ARROW_RIGHT', 'ARROW_DOWN', 'ARROW_LEFT', 'ARROW_RIGHT', 'END', 'HOME'] as const
  ).map((name) => {
    key(name);
    return document.activeElement?.id;
  });
  // f0 and f4 form the left column, f1 to f3 the right one. The second step to the right returns
  // to f2, from where the left column was entered, and not to f1 at the top. END and HOME go to
  // the last and the first facet.
  expect(visited).toEqual(['f1', 'f2', 'f0', 'f2', 'f4', 'f0']);
  // There is nothing above f0, yet the key is still taken, so it does not scroll the page.
  expect(key('ARROW_UP').defaultPrevented).toBe(true);
  expect(stops()).toEqual(['f0']);
});

it('shows the content of a facet, and comes back once from a page that was shown twice', async () => {
  const inspector = await inspect({ destroyPageOnBack: true });
  const visits: unknown[] = [];
  inspector.attachAfterNavigate((event) => {
    // The parameters hold the event of the inner navigation, which in turn knows whether it led
    // back.
    visits.push((event.getParameters() as any).getParameter('isBack'));
  });
  // Navigation is animated; the next step has to wait until the flag is down again.
  const settle = () => expect.poll(() => inspector._isDetailPageTransitioning).toBe(false);
  const content = new Text({ text: 'More' });
  inspector.navigateToDetailWithContent(content);
  await settle();
  // on the page already: nothing moves, and the next content is let in
  inspector.navigateToDetailWithContent([content]);
  expect(inspector._isDetailPageTransitioning).toBe(false);
  expect(isShown(content)).toBe(true);

  const page = new Page('own', { showNavButton: true });
  const container = inspector._pages.container;
  inspector.navigateToPage(page);
  // Waits for the page to arrive, so that the second call finds it as the current one.
  await expect.poll(() => visits.length).toBe(2);
  inspector.navigateToPage(page);
  await pressOn('own-navButton');
  // The repeated call adds no visit, so a single press on the back button leads to the detail
  // page.
  await expect.poll(() => visits).toEqual([false, false, true]);
  expect(container.getCurrentPage()).toBe(inspector._getDetailPage());
  // This follows from destroyPageOnBack.
  expect(page.isDestroyed()).toBe(true);
});

it('has a row of KPIs as soon as a service has sent some', async () => {
  const model = new JSONModel({ kpis: [] });
  // The items are plain strings, so the template binds to the item itself.
  const template = new Text({ text: '{}' });
  const inspector = await inspect({ models: model, kpis: { path: '/kpis', template } });
  const shown = () => inspector.getKpis().filter(isShown).length;
  // The empty list in the middle checks that the row disappears again and can come back.
  for (const kpis of [['48 K'], [], ['48 K', '7 %']]) {
    model.setProperty('/kpis', kpis);
    await platform.flush();
    expect([shown(), isShown(inspector._getKpis())]).toEqual([kpis.length, kpis.length > 0]);
  }
});

it('has a settings button whenever that is wanted', async () => {
  const inspector = await inspect({ configurationVisible: true });
  const callers: unknown[] = [];
  inspector.attachConfigurationButtonPress((event) => callers.push(event.getParameter('caller')));
  // Starts from visible, so both directions of the change are covered.
  for (const isVisible of [false, true]) {
    inspector.setConfigurationVisible(isVisible);
    inspector.invalidate();
    await platform.flush();
    expect(!!document.getElementById('uti-master-settings-button')).toBe(isVisible);
  }
  // Alt+S moves the focus to the settings button. ENTER is sent without a target and so presses
  // whatever has the focus.
  key('S', inspector, { altKey: true });
  key('ENTER');
  expect(callers).toEqual([expect.objectContaining({ sId: 'uti-master-settings-button' })]);
});

it('leaves letters to a field after Alt has led to another window', async () => {
  const field = new Input();
  await inspect({ configurationVisible: true, facets: [field] });
  const input = field.getFocusDomRef() as HTMLElement;
  input.focus();
  // No release of Alt follows, as happens when the window changes while the key is down. Losing
  // the focus must end the Alt state, or the plain S would jump to a button.
  keyDown('ALT');
  input.blur();
  input.focus();
  key('S');
  expect(document.activeElement).toBe(input);
});

it('leaves a letter that Alt types to its field, as a Polish "ó" on the key O', async () => {
  const field = new Input();
  const inspector = await inspect({ facets: [field] });
  field.focus();
  // Alt makes the key type a character of its own here, so it belongs to the field. With a plain
  // 'o', two lines below, the same keys are a shortcut to the transaction button.
  key('O', undefined, { altKey: true, key: 'ó' });
  expect(field._hasFocus()).toBe(true);
  key('O', undefined, { altKey: true, key: 'o' });
  expect(document.activeElement!.id).toBe(`${inspector.getId()}-master-transaction-button`);
});

it('opens its sheet of buttons and links unless the application does', async () => {
  const link = new Link({ text: 'All' });
  const inspector = await inspect({
    transactions: [new Button({ text: 'New' }), link, new Text()],
  });
  const sheet = inspector._getTransactionSheet();
  // Prevents the default for the first press only; the second press opens the sheet.
  inspector.attachEventOnce('transactionsButtonPress', (event) => event.preventDefault());

  await pressOn('uti-master-transaction-button');
  expect(sheet.isOpen()).toBe(false);
  await pressOn('uti-master-transaction-button');
  // Of the three controls given, the Text gets no place in the sheet.
  expect(sheet.getDomRef()?.querySelectorAll('button, a')).toHaveLength(2);
  await pressOn(link.getId());
  await expect.poll(() => sheet.isOpen()).toBe(false);
});

it.each([
  [{ heightType: 'XS' }, '4rem', ''],
  [{ heightType: 'S', quantity: 0, title: 'T' }, '6rem', 'T(0)No entries'],
  [{ height: '50px', title: 'T', content: new Text({ text: 'C' }) }, '50px', 'TC'],
] as const)('shows a facet with %o', async (settings, height, text) => {
  const facet = await show(new FacetOverview(settings as Settings<FacetOverview>));
  expect(facet.getDomRef()?.style.height).toBe(height);
  expect(facet.getDomRef()?.textContent).toBe(text);
});

it('has what a facet holds reached by the Tab key only from inside', async () => {
  const button = new Button();
  const facet = await show(new FacetOverview({ content: button }));
  // Focusing the facet itself is what opens its content to the Tab key.
  expect(button.getDomRef()!.tabIndex).toBe(-1);
  facet.getDomRef()!.focus();
  expect(button.getDomRef()!.tabIndex).toBe(0);
});

it('brings in the neighbour of a thing that is removed', async () => {
  const removed: string[] = [];
  const collection = await show(
    new ThingCollection('tc', {
      content: ['a', 'b', 'c', 'd'].map((text) => new Text({ text })),
      remove: (event) => removed.push((event.getParameter('item') as Text).getText()),
    }),
  );
  const centre = () => collection.getDomRef()!.querySelector('.kawSuiteTcCenter')!.textContent;
  // A side counts as available when its arrow has a title; the elements themselves must exist, or
  // this throws.
  const arrows = () =>
    ['prev', 'next'].filter((side) => document.getElementById(`tc-nav-${side}`)!.title);
  const settle = async (text: string, ...sides: string[]) => {
    // Scrolling blocks further steps, so its end is awaited before the next press.
    await expect.poll(() => collection._isScrollingDisabled).toBe(false);
    await platform.flush();
    expect([centre(), arrows()]).toEqual([text, sides]);
  };
  // Nothing comes before 'a', so this press has no effect and must not block the next one.
  await pressOn('tc-nav-prev');
  await pressOn('tc-nav-next');
  await settle('b', 'prev', 'next');
  await pressOn('tc-remove-button');
  // The neighbour after the removed thing moves in; at the end of the list, as with 'd' below, it
  // is the one before.
  await settle('c', 'prev', 'next');
  await pressOn('tc-nav-next');
  await settle('d', 'prev');
  await pressOn('tc-remove-button');
  await settle('c', 'prev');
  await pressOn('tc-remove-button');
  await settle('a');
  expect(removed).toEqual(['b', 'd', 'c']);
  // With one thing left there are neither arrows nor a button to remove it.
  expect(document.getElementById('tc-remove-button')).toBeNull();
});

it('takes another thing after the user has removed one of a model', async () => {
  const model = new JSONModel({ names: ['a', 'b', 'c'] });
  const collection = new ThingCollection('tc', {
    content: { path: '/names', template: new Text({ text: '{}' }) },
    models: model,
    // The application takes the thing out of its model while the event is being handled; the
    // collection must still follow later changes of that model.
    remove: () => model.setProperty('/names', ['b', 'c']),
  });
  await pressOn((await show(collection)).getId('remove-button'));
  model.setProperty('/names', ['b', 'c', 'd']);
  expect(collection.getContent().map((item) => (item as Text).getText())).toEqual(['b', 'c', 'd']);
});

it('leaves the user the thing that he looks at when others come before it', async () => {
  const model = new JSONModel({ names: ['a', 'b', 'c'] });
  const template = new Text({ text: '{}' });
  const collection = await show(
    new ThingCollection('tc', { content: { path: '/names', template }, models: model }),
  );
  const centre = () => collection.getDomRef()!.querySelector('.kawSuiteTcCenter')!.textContent;
  await pressOn('tc-nav-next');
  // The position of 'b' changes from 1 to 2, so the centre has to be kept by the thing and not by
  // its index.
  model.setProperty('/names', ['new', 'a', 'b', 'c']);
  await platform.flush();
  expect(centre()).toBe('b');
  await expect.poll(() => collection._isScrollingDisabled).toBe(false);
  model.setProperty('/names', ['newer', 'new', 'a', 'b']);
  await platform.flush();
  expect(centre()).toBe('b');
  // Now 'b' itself is gone, and 'a', which stood right before it, takes the centre.
  model.setProperty('/names', ['new', 'a']);
  await platform.flush();
  expect(centre()).toBe('a');
});

it('names a header cell by the sides that it has', async () => {
  const text = new Text({ text: 'W' });
  const cell = await show(
    new HeaderCell('cell', {
      west: new HeaderCellItem({ content: text }),
      north: new HeaderCellItem({ height: '20px' }),
    }),
  );
  const [west, north] = cell.getDomRef()!.children as unknown as HTMLElement[];
  // Two sides are filled, so two ids are listed, each followed by a blank.
  expect(cell.getDomRef()?.getAttribute('aria-labelledby')).toBe('cell-west cell-north ');
  expect([west.className, west.getAttribute('aria-labelledby')]).toEqual([
    'WN kawSuiteHdrCellWest',
    text.getId(),
  ]);
  // This item has no content that could name it, so the attribute is left out.
  expect([north.style.height, north.hasAttribute('aria-labelledby')]).toEqual(['20px', false]);
});

it('shows all that a business card and a picture hold', async () => {
  const card = await show(
    new BusinessCard({
      type: 'Contact',
      iconPath: 'kaw-icon://person',
      firstTitle: new Text({ text: 'Anna' }),
      secondTitle: 'Owner',
      content: new Text({ text: 'more' }),
    }),
  );
  expect(card.getDomRef()?.querySelector('.kawUiIcon')).not.toBeNull();
  // Only the order of the texts is checked; the gap after the type leaves room for what the icon
  // writes.
  expect(card.getDomRef()?.textContent).toMatch(/^Contact.*AnnaOwnermore$/);

  const picture = await show(
    new PictureZoomIn({
      imageSrc: 'a.png',
      description: 'A',
      busyIndicator: new Text({ text: '…' }),
    }),
  );
  expect(picture.getDomRef()?.textContent).toBe('…A');
  press(picture);
  await platform.flush();
  expect(document.querySelector('.kawMDialog img')?.getAttribute('src')).toBe('a.png');
});
