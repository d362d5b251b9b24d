/*
 * Checks a data-bound table in the rendered page: which columns have room, which move into a
 * pop-in under their row, which cells merge, and how selection, focus, menus and pasting react.
 * Except for the last test, which calls Util.calcColumnWidth directly, each test shows its table
 * through showTable, acts on it by setters, model changes or gestures, and waits for rendering
 * where the change needs it. Expected strings come from shownIn, which gives the texts of the rows
 * with spaces between them. A pop-in counts as a text of its own there, with the column header in
 * front of the value, as in "Na1".
 */
import { describe, expect, it, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Column } from '../../../../src/kaw/m/Column.ts';
import { ColumnListItem } from '../../../../src/kaw/m/ColumnListItem.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Popover } from '../../../../src/kaw/m/Popover.ts';
import { Table } from '../../../../src/kaw/m/Table.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import Util from '../../../../src/kaw/m/table/Util.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import ElementRegistry from '../../../../src/kaw/ui/core/ElementRegistry.ts';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { StringType } from '../../../../src/kaw/ui/model/type/String.ts';
import { type KeyName, key, mouse, press, type } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { byId, nextRendering, show } from '../../../support/testControls.ts';
import { announced, entriesOf, focusedId, shownIn } from './lists.ts';

/** The columns G, N and X show each entry's group, its name and "x". */
async function showTable(
  settings: Settings<Table> = {},
  columns: Settings<Column>[] = [],
  sorter?: Sorter,
) {
  // The table gets the id "t" and the columns the ids "G", "N" and "X", which the tests use to
  // look up elements. Caller settings are spread last, so they can replace even the items binding
  // or a column's header.
  const cells = ['{group}', '{name}', 'x'].map((text) => new Text({ text }));
  const table = new Table('t', {
    columns: ['G', 'N', 'X'].map(
      (text, index) => new Column(text, { header: new Text({ text }), ...columns[index] }),
    ),
    items: { path: '/', template: new ColumnListItem({ cells }), templateShareable: false, sorter },
    ...settings,
  });
  // The names a1, a2 and b1 give the groups a, a and b, so the first two rows are equal in column
  // G and differ in column N.
  await show(table.setModel(new JSONModel(entriesOf('a1 a2 b1'))));
  return table;
}

/** The number of columns that each row spans. */
const spans = () =>
  new Set(
    Array.from(byId('t').querySelectorAll('tr:not(.kawMListTblHeaderNone)'), (row) =>
      Array.from(row.children).reduce(
        (sum, cell) => sum + Number(cell.getAttribute('colspan') ?? 1),
        0,
      ),
    ),
  );

/**
 * Below tablet width a column with these settings moves under its row. With minScreenWidth alone,
 * as for "30rem" further down, it disappears instead of popping in.
 */
const POPS_IN = { minScreenWidth: 'Tablet', demandPopin: true };

it.each<[string, Settings<Table>, (table: Table) => unknown]>([
  ['goes', {}, (table) => table.getColumns()[0].setVisible(false)],
  ['has no room', { hiddenInPopin: ['None'] }, (table) => table.setContextualWidth('100px')],
])('keeps what is being typed into a column that %s', async (_, settings, hide) => {
  // The input sits in the first column, the one that gets POPS_IN. At 2000px it is a real column,
  // so hiding it has to remove an input that has the focus.
  const cells = [new Input({ value: '{name}' }), new Text()];
  const items = { path: '/', template: new ColumnListItem({ cells }), templateShareable: false };
  // Hiding "None" in the pop-in concerns columns without a set importance, so at 100px the input
  // has no pop-in to move to either.
  const table = await showTable({ contextualWidth: '2000px', items, ...settings }, [POPS_IN]);
  table.getDomRef()!.querySelector('input')!.focus();
  type('+');
  hide(table);
  await nextRendering();
  // The model is checked because the input leaves the page: the "+" must be written back before
  // that happens. Its position depends on the caret, hence toContain.
  expect(table.getModel()!.getProperty('/0/name')).toContain('+');
});

it('puts a new row behind a hidden one, which has no pop-in', async () => {
  const table = await showTable({ growing: true, contextualWidth: '100px' }, [POPS_IN]);
  table.getItems()[0].setVisible(false);
  await nextRendering();
  // c1 goes in right after a1, whose row is hidden. With no pop-in there to serve as an anchor,
  // the new row must still land before a2.
  table.getModel<JSONModel>()!.setData(entriesOf('a1 c1 a2 b1'));
  await nextRendering();
  // The hidden row adds an empty text at the start, which trim removes.
  expect(shownIn(table).trim()).toBe('c1x Gc a2x Ga b1x Gb');
});

it('selects all rows in view, and tells of no other that a button "Delete" would take along', async () => {
  const table = await showTable({ mode: 'MultiSelect' });
  const [first, second] = table.getItems();
  const selected = () => table.getSelectedContexts().map((row) => row.getProperty('name'));
  first.setVisible(false);
  await nextRendering();
  press(byId('t-sa'));
  // a1 is hidden when the box is pressed, so it stays unselected.
  expect(selected()).toEqual(['a2', 'b1']);

  first.setVisible(true);
  second.setVisible(false);
  await platform.flush();
  // Now a2 is selected but hidden, so it drops out of the selected contexts. The visible a1 was
  // never selected, so the box must not be ticked although b1 still is.
  expect([selected(), table._getSelectAllCheckbox()!.getSelected()]).toEqual([['b1'], false]);
});

it('takes the entries of a client model as exportable', async () => {
  const table = await showTable();
  expect(Util.isExportable(table._getItemsBinding())).toBe(true);
});

describe('columns', () => {
  it('lose the one for types when the last row that needs it hides', async () => {
    const table = await showTable();
    const row = table.getItems()[0].setType('Navigation');
    await nextRendering();
    const before = byId('t-listUl').getAttribute('aria-colcount');
    row.setVisible(false);
    await platform.flush();
    const counts = ['col', 'row'].map((name) => byId('t-listUl').getAttribute(`aria-${name}count`));
    // Three columns plus the one for types make 4. Hiding the navigation row leaves 3 columns and
    // 2 rows, so the column header is not part of the row count.
    expect([before, counts]).toEqual(['4', ['3', '2']]);
  });

  it('keep their own cells when others hide or move', async () => {
    const table = await showTable({}, [{ visible: false }]);
    // The order becomes X, G, N with G hidden. Cells must be matched to columns by where they
    // belong, not by their present position, or the names would end up under X.
    table.getColumns()[2].setIndex(0);
    await nextRendering();
    expect([byId('t-tblHeader').textContent, shownIn(table)]).toEqual(['XN', 'xa1 xa2 xb1']);
  });

  it('line up in all kinds of rows, also when a row comes to need the one for types', async () => {
    // The footer, the group headers from the sorter and the pop-in of the third column bring
    // differently built rows into one table. A set with a single number means that their colspans
    // add up to the same total.
    const widths = [{ width: '5rem', footer: new Text() }, { width: '5rem' }, POPS_IN];
    const table = await showTable(
      { mode: 'MultiSelect', fixedLayout: 'Strict' },
      widths,
      new Sorter('group', false, true),
    );
    expect(spans()).toEqual(new Set([6]));
    table.getItems()[1].setType('Navigation');
    await nextRendering();
    // One navigation row widens the whole table from 6 to 7, including header, footer and group
    // rows. Emptying the data takes that column away again, and the row shown for no data must
    // also span 6.
    expect(spans()).toEqual(new Set([7]));
    table.getModel<JSONModel>()!.setData([]);
    await nextRendering();
    expect(spans()).toEqual(new Set([6]));
  });

  it('merge equal cells, also those of a page that is loaded later', async () => {
    const table = await showTable({ growing: true, growingThreshold: 1 }, [
      { mergeDuplicates: true },
    ]);
    // The first page holds just a1. The row of a2 arrives later and must be compared with the last
    // row already there, which gives a, merged a, b.
    table.requestItems(2);
    await nextRendering();
    const isMerged = table
      .getItems()
      .map((row) => row.getDomRef('cell0')?.matches('.kawMListTblCellDup'));
    expect(isMerged).toEqual([false, true, false]);
  });

  it('merge other cells when rows are sorted, change or hide', async () => {
    const table = await showTable({}, [{}, { mergeDuplicates: true }]);
    const model = table.getModel<JSONModel>()!;
    /** As it is read: a merged cell stands for the one above. */
    const read = () => {
      // Starts empty on each read, so a first row wrongly left merged would read as nothing
      // instead of a name.
      let name = '';
      return Array.from(byId('t-tblBody').querySelectorAll('.kawMListTblRow'), (row) => {
        const cell = row.querySelector('[id$="-cell1"]')!;
        name = cell.matches('.kawMListTblCellDup') ? name : cell.textContent!;
        return name;
      });
    };
    const names = (...all: string[]) => all.map((name, id) => ({ id, name }));
    // Hidden rows stay in getItems, so the last step's index 1 is the first "a", right behind the
    // hidden "c". The second "a" was merged into it and must now show its own text, or the result
    // would be "b" instead of "ab".
    const steps: [change: () => unknown, names: string][] = [
      [() => model.setData(names('a', 'a', 'b', 'a')), 'aaba'],
      [() => table.getBinding<ListBinding>('items')!.sort(new Sorter('name')), 'aaab'],
      [() => model.setProperty('/0/name', 'c'), 'caab'],
      [() => table.getItems()[0]!.setVisible(false), 'aab'],
      [() => table.getItems()[1]!.setVisible(false), 'ab'],
    ];
    for (const [change, expected] of steps) {
      change();
      await platform.flush();
      expect(read().join('')).toBe(expected);
    }
  });

  it('are said to be missing', async () => {
    const table = await showTable({}, [{ visible: false }, { visible: false }, { visible: false }]);
    byId('t-nodata').focus();
    expect([shownIn(table), announced()]).toEqual(['No columns are shown', 'No columns are shown']);
  });
});

describe('pop-in', () => {
  it('follows the room that the table has, and is reported', async () => {
    const heard: boolean[] = [];
    const table = await showTable({}, [{}, POPS_IN, { minScreenWidth: '30rem' }]);
    table.attachPopinChanged((event) => void heard.push(event.getParameter('hasPopin')));
    // At the initial width neither N nor X has room: N pops in, while X, which does not demand it,
    // is missing altogether.
    expect(shownIn(table)).toBe('a Na1 a Na2 b Nb1');
    table.setContextualWidth('Desktop');
    await nextRendering();
    expect(shownIn(table)).toBe('aa1x aa2x bb1x');
    // The second width replaces the first before rendering, so only one event is heard for both.
    // At 500px there is room for 30rem, which is 480px at 16px per rem, but not for a tablet
    // column: X stays and N pops in.
    table.setContextualWidth('wide').setContextualWidth(500);
    await nextRendering();
    expect(shownIn(table)).toBe('ax Na1 ax Na2 bx Nb1');
    table.setHiddenInPopin(['None']);
    await nextRendering();
    // Hiding the pop-in's content also counts as a change, so the last event reports false.
    expect([shownIn(table), heard]).toEqual(['ax ax bx', [false, true, false]]);
  });

  it('shows the present text of a header', async () => {
    const header = new Text({ text: 'Old' });
    const table = await showTable({ contextualWidth: '100px' }, [{ ...POPS_IN, header }]);
    header.setText('New');
    await nextRendering();
    expect(table.getItems()[0].getDomRef('subcont')?.textContent).toBe('Newa');
  });

  it('follows the window', async () => {
    const table = await showTable({}, [{}, POPS_IN]);
    // Read before resizing, so that the window can be put back to its first size. No contextual
    // width is set here, which leaves the window to decide.
    const { innerWidth, innerHeight } = window;
    platform.resize(800, innerHeight);
    await vi.waitFor(() => expect(shownIn(table)).toBe('aa1x aa2x bb1x'));
    platform.resize(innerWidth, innerHeight);
  });

  it('stays with its row as rows change, hide and come, and leaves nothing behind', async () => {
    const before = ElementRegistry.size;
    const table = await showTable({ growing: true, growingThreshold: 2 }, [{}, POPS_IN]);
    const [first, second] = table.getItems();
    first.setHighlight('Error');
    second.setVisible(false);
    await nextRendering();
    table.requestItems();
    // The double space is the hidden a2, which must leave no pop-in behind. The text is read
    // without waiting after the request.
    expect(shownIn(table)).toBe('ax Na1  bx Nb1');
    table.destroy();
    // InvisibleText elements may outlive the table and are not counted here. They may be part of
    // the earlier number, so the result can be lower than it.
    expect(
      ElementRegistry.filter((element) => !element.isA('kaw.ui.core.InvisibleText')).length,
    ).toBeLessThanOrEqual(before);
  });

  it('acts as part of its row', async () => {
    const itemPress = vi.fn();
    const row = (await showTable({ itemPress }, [{}, POPS_IN])).getItems()[0].setType('Active');
    await nextRendering();
    mouse('mouseover', row.getDomRef('subcont'));
    press(row.getDomRef('subcont'));
    expect([row.getDomRef()?.matches('.kawMPopinHovered'), itemPress.mock.calls.length]).toEqual([
      true,
      1,
    ]);
  });

  it('is worked out from importance and width', async () => {
    const table = await showTable({ autoPopinMode: true }, [
      { importance: 'High', width: '10rem' },
      { importance: 'Low', width: '160px' },
      { width: '5em' },
    ]);
    // Widths add up in order of importance, not of position. The 10rem of the first column plus 5
    // give 15 for the third, and the Low one comes last with another 10, for 25; each result has
    // 0.25rem on top. The High column gets no limit and so keeps its place.
    expect(table.getColumns().map((column) => column.getMinScreenWidth())).toEqual([
      '',
      '25.25rem',
      '15.25rem',
    ]);
  });
});

it('keeps the box that selects all in line with the rows', async () => {
  const table = await showTable({ mode: 'MultiSelect' });
  const state = async () => {
    await nextRendering();
    return [byId('t-sa').getAttribute('aria-checked'), table.getSelectedItems().length];
  };
  press('t-sa');
  expect(await state()).toEqual(['true', 3]);
  key('SPACE', table.getItems()[0].getDomRef('ModeCell'));
  expect(await state()).toEqual(['false', 2]);
  // Enter on the header row acts like the box: with 2 of 3 rows selected it selects the missing
  // one rather than clearing the others.
  key('ENTER', 't-tblHeader');
  expect(await state()).toEqual(['true', 3]);

  table.setMultiSelectMode('ClearAll');
  await nextRendering();
  press('t-clearSelection');
  expect([
    table.getSelectedItems(),
    byId('t-clearSelection').matches('.kawMTableDisableClearAll'),
  ]).toEqual([[], true]);
});

it('tells that selecting all has reached only the loaded rows, until the selection changes', async () => {
  const table = await showTable({
    mode: 'MultiSelect',
    multiSelectMode: 'SelectAll',
    growing: true,
    growingThreshold: 2,
  });
  press('t-sa');
  const { oSelectAllNotificationPopover: popover } = await Util.getSelectAllPopover();
  // Of the three entries a threshold of 2 loads two, which is the number that the message names.
  await vi.waitFor(() => expect(popover.getDomRef()?.textContent).toContain('Only the 2 rows'));
  table.removeSelections();
  await vi.waitFor(() => expect(popover.isOpen()).toBe(false));
});

it('lists amounts of several units in a popover that is used again', async () => {
  const control = await showTable();
  const settings = (grandTotal: boolean) => ({
    control,
    grandTotal,
    itemsBindingInfo: { path: '/' },
    listItemContentTemplate: new Text({ text: '{name}' }),
  });
  const popover = await Util.createOrUpdateMultiUnitPopover('units', settings(false));
  // Given a popover instead of an id, the call updates that one, so the title read below comes
  // from the second settings. As a dependent of the table it can resolve "/" and "{name}" against
  // the table's model.
  control.addDependent(await Util.createOrUpdateMultiUnitPopover(popover, settings(true)));
  popover.openBy(control);
  await vi.waitFor(() => expect(byId('units-detailsList').textContent).toBe('a1a2b1'));
  expect([popover.getTitle(), popover.getPlacement()]).toEqual(['Total', 'VerticalPreferredTop']);
});

it.each([
  ['ARROW_UP', 'Header row G . N . X .'],
  ['ARROW_DOWN', 'Row . 2 of 5 . a . G a . N a1 . X x'],
  ['ARROW_DOWN ARROW_RIGHT ARROW_RIGHT ARROW_DOWN', 'a2'],
  ['ARROW_DOWN ARROW_DOWN ARROW_RIGHT ARROW_DOWN', '4 of 5 . b'],
  ['ARROW_DOWN ARROW_DOWN ARROW_RIGHT ARROW_DOWN ARROW_DOWN', 'b'],
  ['ARROW_DOWN ARROW_RIGHT END HOME', 'a'],
  ['ARROW_DOWN ARROW_RIGHT END END', 'Row . 2 of 5 . a . G a . N a1 . X x'],
  ['END', 'Row . 5 of 5 . b . G b . N b1 . X x'],
])('moves through its grid by %s', async (keys, expected) => {
  // Grouping adds two header rows to the three entries, hence "of 5", and focus starts on the
  // first of them. Moving down from a cell onto a group header focuses that whole row, but the
  // column is remembered: the next step down lands in G again. End pressed twice goes from the
  // cells back to their row.
  (await showTable({}, [], new Sorter('group', false, true))).focus();
  for (const name of keys.split(' ')) {
    key(name as KeyName);
  }
  expect(announced()).toBe(expected);
});

it('focuses the row of a cell that the mouse presses', async () => {
  const row = (await showTable()).getItems()[1];
  press(row.getDomRef('cell1'));
  expect(focusedId()).toBe(row.getId());
});

it('keeps the focus on its overlay while it has one', async () => {
  const table = await showTable({ showOverlay: true });
  table.getItems()[0].focus();
  expect(focusedId()).toBe('t-overlay');
  table.setShowOverlay(false);
  await nextRendering();
  // The row could not take the focus while the overlay was up, and has it once the overlay is
  // gone.
  expect([byId('t-overlay'), focusedId()]).toEqual([null, table.getItems()[0].getId()]);
});

it('opens the menu of a column at its header, but not from a control that stands there', async () => {
  const openers: string[] = [];
  const menu = new Popover({
    afterOpen: (event) => openers.push(event.getParameter('openBy').getId()),
    afterClose: () => openers.push('closed'),
  });
  const header = new Button('inHeader', { text: 'More' });
  await showTable({}, [{ headerMenu: menu }, { header, headerMenu: menu }]);
  // The first three open the menu. The next two act on the button inside the header of N and must
  // leave the menu shut, and X has no menu. Closing a menu that is not open adds no "closed" to
  // the list.
  const presses = [
    () => press(byId('G').querySelector('.kawMText')),
    () => key('ENTER', byId('G')),
    () => key('SPACE', byId('N')),
    () => key('ENTER', byId('inHeader')),
    () => press(header),
    () => press(byId('X')),
  ];
  for (const act of presses) {
    act();
    await platform.flush();
    menu.close();
    await platform.flush();
  }
  expect(openers).toEqual(['G', 'closed', 'G', 'closed', 'N', 'closed']);
  menu.destroy();
});

it('hands on what is pasted', async () => {
  const pasted: unknown[] = [];
  await showTable({ paste: (event) => void pasted.push(event.getParameter('data')) });
  for (const text of ['', 'a\tb\nc\td']) {
    // A plain Event has no clipboardData, so it is added by hand. It has to bubble to reach a
    // listener above the table body.
    const event = Object.assign(new Event('paste', { bubbles: true }), {
      clipboardData: { getData: () => text },
    });
    byId('t-tblBody').dispatchEvent(event);
  }
  // The empty text fires no paste event. The other is split into rows at line breaks and into
  // cells at tabs.
  expect(pasted).toEqual([
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ]);
});

it.each([
  [[8], '', {}, '9.0625rem'],
  [[3], 'A label of 12 rem', {}, '8.2725rem'],
  [[1], 'A', {}, '3.0625rem'],
  [[4, 5], '', { padding: 0 }, '9.5rem'],
  [[4, 5], '', { padding: 0, verticalArrangement: true }, '5rem'],
  [[4], '', { padding: 0, minWidth: 0, maxWidth: 0 }, '1rem'],
])(
  'gives contents of %j rem under "%s" with %j the width %s',
  (contents, header, settings, expected) => {
    // Any measured header is 11.95rem wide, at 16px per rem, whatever its text.
    vi.spyOn(Geometry, 'textWidth').mockReturnValue(11.95 * 16);
    const types = contents.map((defaultWidth): [StringType, object] => [
      new StringType(),
      { defaultWidth },
    ]);
    // The default padding is 1.0625rem, so 8 gives 9.0625. The long label widens a content of 3 to
    // 7.21, short of its own 11.95, while "A" over a content of 1 just gets the minimum of 2. Side
    // by side, 4 and 5 add up with 0.5 between them; stacked, the wider one counts. Even a maximum
    // of 0 leaves 1rem.
    expect(Util.calcColumnWidth(types, header, settings)).toBe(expected);
  },
);
