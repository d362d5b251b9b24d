/*
 * Drives a ViewRepeater in the document through its methods and buttons, and compares the drawn
 * rows, the page position and the reported view changes. Each test calls show, which places a
 * repeater with a fixed id and keeps it in a shared variable, and then reads the document after
 * pass has moved the fake clock on. Without that wait the assertions would see the old rendering.
 * Where sizes matter, layOut has to replace the measurement before the repeater is shown.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { RepeaterViewConfiguration } from '../../../../../src/kaw/suite/ui/commons/RepeaterViewConfiguration.ts';
import { ViewRepeater } from '../../../../../src/kaw/suite/ui/commons/ViewRepeater.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { RowRepeaterFilter } from '../../../../../src/kaw/ui/commons/RowRepeaterFilter.ts';
import { RowRepeaterSorter } from '../../../../../src/kaw/ui/commons/RowRepeaterSorter.ts';
import ResizeHandler from '../../../../../src/kaw/ui/core/ResizeHandler.ts';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import { Filter } from '../../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Sorter } from '../../../../../src/kaw/ui/model/Sorter.ts';
import { press } from '../../../../support/gestures.ts';
import { openOrders } from '../../../../support/openOrders.ts';

// the runtime counts on its timers, so they stay the same for all tests
vi.useFakeTimers();
afterAll(() => {
  vi.useRealTimers();
});

/**
 * Promises settle between the timers, too. One millisecond is enough for a pending rendering,
 * while service answers, size checks and slides need the longer times that their tests give.
 */
const pass = (milliseconds = 1) => vi.advanceTimersByTimeAsync(milliseconds);
/**
 * The names are strings, so sorting by name is textual: in descending order '9' comes before '19'.
 */
const numbers = Array.from({ length: 20 }, (_, index) => ({ name: `${index}`, odd: index % 2 }));

let repeater: ViewRepeater;
let changes: object[];

/**
 * Settings come last and may replace the model with its twenty rows. The list of changes is
 * emptied before construction, because the choice of the first view is reported as well.
 */
async function show(settings: Settings<ViewRepeater>): Promise<ViewRepeater> {
  changes = [];
  repeater = new ViewRepeater('repeater', {
    models: new JSONModel({ numbers }),
    changeView: (event) => {
      const { id: _id, ...parameters } = event.getParameters() as any;
      changes.push(parameters);
    },
    ...settings,
  }).placeAt('content');
  await pass();
  return repeater;
}

afterEach(() => {
  // Frees the id for the next test. Where a test has destroyed the repeater itself, this is a
  // second call on the same object.
  repeater.destroy();
  vi.restoreAllMocks();
});

const createView = (settings: Settings<RepeaterViewConfiguration> = {}) =>
  new RepeaterViewConfiguration({
    path: '/numbers',
    template: new Text({ text: '{name}' }),
    ...settings,
  });
const cells = () => Array.from(document.querySelectorAll<HTMLElement>('#repeater .kawUiRrRow'));
const texts = () => cells().map((cell) => cell.textContent);

/** Gives the elements whose id ends so a size; all others have none. */
function layOut(sizes: Record<string, { width: number; height: number }>): void {
  vi.spyOn(Geometry, 'boxOf').mockImplementation((element) => {
    // Sizes are looked up at each call, so a test can change its object later and have the new
    // numbers measured.
    const { width, height } = sizes[(element as Element).id] ?? { width: 0, height: 0 };
    return new DOMRect(0, 0, width, height);
  });
}

it('selects views by button, index and object, and tells of each change', async () => {
  const views = [
    createView({ numberOfTiles: 3 }),
    createView({ icon: 'kaw-icon://table-chart', itemMinWidth: 0, numberOfTiles: 0 }),
    createView({ template: new Text({ text: 'No. {name}' }), numberOfTiles: 2 }),
  ];
  // Index 7 is beyond the three views, and the last one, index 2, is shown.
  await show({ views, defaultViewIndex: 7 });
  const buttons = [...document.querySelectorAll<HTMLElement>('#repeater-segBtn button')];
  // A view without a title is called by its position, counted from 1; the one with an icon has no
  // text in its button.
  expect(buttons.map((button) => button.querySelector('bdi')?.textContent)).toEqual([
    'View 1',
    undefined,
    'View 3',
  ]);
  expect(texts()).toEqual(['No. 0', 'No. 1']);
  expect(buttons.map((button) => button.getAttribute('aria-pressed'))).toEqual([
    'false',
    'false',
    'true',
  ]);

  press(buttons[0]);
  await pass();
  expect(texts()).toEqual(['0', '1', '2']);
  // Nothing is reported for 0, which is selected already, for 3, which is out of range, or for a
  // view that is not in the repeater. The last two calls report a change from 0 to 1 and one from
  // 1 to 1.
  repeater.selectView(0);
  repeater.selectView(3);
  repeater.selectView(createView());
  repeater.selectView(views[1]);
  repeater.selectView(1);
  // The zeros of views[1] do not replace the values in force: the 3 stays from views[0], and 300
  // holds although nothing in this test sets it.
  expect([repeater.getNumberOfRows(), repeater.getItemMinWidth()]).toEqual([3, 300]);
  expect(changes).toEqual(
    [
      [2, undefined],
      [0, 2],
      [1, 0],
      [1, 1],
    ].map(([newViewIndex, oldViewIndex]) =>
      expect.objectContaining({ newViewIndex, oldViewIndex, page: 1 }),
    ),
  );
});

it('pages through bound rows, and keeps filter and sorter from view to view', async () => {
  const filters = [
    new RowRepeaterFilter('odd', { text: 'Odd', filters: [new Filter('odd', 'EQ', 1)] }),
  ];
  const sorters = [
    new RowRepeaterSorter('down', { text: 'Down', sorter: new Sorter('name', true) }),
  ];
  await show({ views: [createView({ numberOfTiles: 9 }), createView()], filters, sorters });
  // Nine to a page splits twenty rows into 9, 9 and 2, so page 3 starts with row 18. Row ids count
  // from 0 across the pages, page ids from 1.
  repeater.setCurrentPage(3);
  await pass();
  expect(texts()).toEqual(['18', '19']);
  expect(document.getElementById('repeater-position')!.textContent).toBe('3 of 3');
  expect(document.getElementById('repeater-row_18')!.parentElement!.id).toBe('repeater-page_3');

  press('repeater-odd');
  press('repeater-down');
  await pass();
  // Ten odd names remain. Nine fill the first page, and '1', the last in descending text order, is
  // left for the second.
  expect(texts()).toEqual(['9', '7', '5', '3', '19', '17', '15', '13', '11']);
  press('repeater-next');
  await pass();
  expect(texts()).toEqual(['1']);
  // The other view sets no number of tiles, and page 2 still holds the tenth row alone. So page
  // size, page, filter and sorter outlive the change of view.
  repeater.selectView(1);
  await pass();
  expect(texts()).toEqual(['1']);
  expect(changes.at(-1)).toMatchObject({ filterId: 'odd', sorterId: 'down', page: 2 });

  // fewer rows than the page begins with
  repeater.getModel<JSONModel>()!.setProperty('/numbers', numbers.slice(0, 4));
  await pass();
  // Of the names 0 to 3 only 3 and 1 pass the filter. Page 2 would begin with the tenth row, so
  // page 1 is shown.
  expect(texts()).toEqual(['3', '1']);
});

it('names its views and filters by texts that come later', async () => {
  const views = [createView({ title: '{/texts/view}' })];
  await show({ views, filters: [new RowRepeaterFilter({ text: '{/texts/filter}' })] });
  // The model has no texts at first, so the buttons are drawn without them and must follow this
  // later change.
  repeater.getModel()!.setProperty('/texts', { view: 'Tiles', filter: 'Open' });
  await pass();
  const buttons = [...repeater.getDomRef()!.querySelectorAll('button')];
  expect(buttons.map((button) => button.textContent)).toEqual(
    expect.arrayContaining(['Tiles', 'Open']),
  );
});

it('leads to rows that have come behind the page', async () => {
  const models = new JSONModel({ numbers: numbers.slice(0, 3) });
  await show({ models, views: [createView({ numberOfTiles: 3 })] });
  expect(document.getElementById('repeater-position')).toBeNull();

  // Three rows fill one page, for which no position is drawn; seven make pages of 3, 3 and 1.
  repeater.getModel<JSONModel>()!.setProperty('/numbers', numbers.slice(0, 7));
  await pass();
  press('repeater-next');
  await pass();
  press('repeater-next');
  await pass();
  expect(texts()).toEqual(['6']);
  expect(document.getElementById('repeater-position')!.textContent).toBe('3 of 3');
});

it('goes back to a page that has rows when a service has fewer than before', async () => {
  const { model, store } = openOrders(7);
  const template = new Text({ text: '{Note}' });
  await show({
    models: model,
    views: [createView({ path: '/Orders', template, numberOfTiles: 2 })],
  });
  const shown = async () => {
    await pass(100);
    return [...texts(), document.getElementById('repeater-position')?.textContent];
  };
  await pass(100);
  repeater.setCurrentPage(4);
  expect(await shown()).toEqual(['Note 7', '4 of 4']);

  // Three of seven orders are left, which makes two pages. The last order is the same before and
  // after, so only the position tells page 4 from page 2.
  store.orders.splice(0, 4);
  model.refresh();
  expect(await shown()).toEqual(['Note 7', '2 of 2']);
});

it('goes to another view or page when its own is gone', async () => {
  const view = createView();
  const other = createView({ template: new Text({ text: 'no. {name}' }), numberOfTiles: 2 });
  await show({ views: [view, other] });
  view.destroy();
  await pass();
  expect(texts()).toEqual(['no. 0', 'no. 1']);
  // The second repeater gets the same id, so the first must go before it is created.
  repeater.destroy();

  const rows = ['a', 'b', 'c'].map((text) => new Text({ text }));
  await show({ rows, numberOfRows: 2, currentPage: 2 });
  expect(texts()).toEqual(['c']);
  // Row c was alone on page 2; without it the repeater falls back to page 1.
  rows[2].destroy();
  await pass();
  expect(texts()).toEqual(['a', 'b']);
});

it('adds rows to its only page, in steps', async () => {
  const rows = numbers.map(({ name }) => new Text({ text: name }));
  // Four rows and a step of ten make 14. The next step would reach 24 but ends at 20, and the
  // button disappears with nothing left to add.
  await show({ rows, numberOfRows: 4, showMoreSteps: 10 });
  expect(cells()).toHaveLength(4);
  press('repeater-more');
  await pass();
  expect(cells()).toHaveLength(14);
  press('repeater-more');
  await pass();
  expect([cells().length, document.getElementById('repeater-more')]).toEqual([20, null]);
});

// 1000 / 300 gives three columns, whose whole percentages 34, 33 and 33 add up to 100; the fourth
// item starts the next line with 34 again. At 900 three would fit exactly, yet two columns are
// expected. Below the minimum width, or when not responsive, an item takes the full width.
it.each([
  [1000, 300, true, ['34%', '33%', '33%', '34%']],
  [900, 300, true, ['50%', '50%', '50%', '50%']],
  [200, 300, true, ['100%', '100%', '100%', '100%']],
  [1000, 300, false, ['100%', '100%', '100%', '100%']],
])(
  'fills a width of %d with items of at least %d',
  async (width, itemMinWidth, responsive, expected) => {
    layOut({ repeater: { width, height: 500 } });
    await show({ views: [createView({ numberOfTiles: 4 })], itemMinWidth, responsive });
    expect(cells().map((cell) => cell.style.width)).toEqual(expected);
  },
);

it('has as many rows as fit, and follows the size', async () => {
  const resize = vi.spyOn(ResizeHandler, 'register');
  const body = { width: 1000, height: 250 };
  layOut({ repeater: { width: 1000, height: 400 }, 'repeater-body': body });
  await show({ views: [createView()], responsive: true, itemHeight: 77, numberOfRows: 2 });
  const footer = () => document.getElementById('repeater-footer')!.style.visibility;
  expect([cells().length, footer()]).toEqual([2, 'hidden']);
  // The two configured rows stand under a hidden footer until the body has been measured. Then 250
  // / 77 gives 3 lines, and with 3 columns that makes 9 cells.
  await pass(300);
  expect([cells().length, footer()]).toEqual([9, '']);

  body.height = 100;
  // Calls the function that was registered last for size changes, as nothing else announces the
  // new height here. 100 / 77 leaves one line of three.
  resize.mock.lastCall![1]({} as any);
  await pass(300);
  expect([cells().length, footer()]).toEqual([3, '']);

  // No line fits into a height of 0, so the former three cells stay instead of none.
  body.height = 0;
  resize.mock.lastCall![1]({} as any);
  await pass(300);
  expect([cells().length, footer()]).toEqual([3, '']);
});

it('slides from page to page', async () => {
  const page = { width: 500, height: 200 };
  layOut({ 'repeater-page_1': page, 'repeater-page_2': page });
  await show({ views: [createView({ numberOfTiles: 15 })] });
  const pages = () =>
    [...document.querySelectorAll<HTMLElement>('#repeater .kawUiRrPage')].map(({ id, style }) => [
      id,
      style.left || style.right,
    ]);

  // During the slide both pages are in the document, the new one first: 5 rows of page 2 beside 15
  // of page 1. Afterwards the old page is removed and the offset is cleared.
  repeater.setCurrentPage(2);
  await pass(2);
  expect(pages().map(([id]) => id)).toEqual(['repeater-page_2', 'repeater-page_1']);
  expect(document.querySelectorAll('#repeater-page_2 > li')).toHaveLength(5);
  expect(document.querySelectorAll('#repeater-page_1 > li')).toHaveLength(15);
  await pass(700);
  expect(pages()).toEqual([['repeater-page_2', '']]);

  // back before the next slide has ended
  repeater.setCurrentPage(1);
  await pass(100);
  repeater.setCurrentPage(2);
  await pass(1000);
  expect(pages()).toEqual([['repeater-page_2', '']]);

  repeater.setCurrentPage(1);
  await pass(100);
  repeater.destroy();
  await pass(20);
  // The fake clock is shared by the whole file, so this also fails for a timer that an earlier
  // test has left behind, not only for the slide cut off by destroy.
  expect(vi.getTimerCount()).toBe(0);
});

it('shows a control of the application in place of the rows', async () => {
  const own = new Text('own', { text: 'Own' });
  const external = createView({ external: true, externalRepresentation: own });
  await show({ views: [external, createView()] });
  // The control is a direct child of the repeater, and neither body nor footer is drawn. The view
  // buttons stay, as they lead the user back to the rows.
  expect(document.querySelector('#repeater > #own')).not.toBeNull();
  expect(document.querySelector('#repeater-body, #repeater-footer')).toBeNull();
  expect(document.getElementById('repeater-segBtn')).not.toBeNull();

  repeater.selectView(1);
  repeater.setDesign('BareShell');
  await pass();
  expect(document.getElementById('own')).toBeNull();
  expect(repeater.getDomRef()!.children).toHaveLength(1);
});
