/*
 * Drives lists the way a user and a page do, and reads what they show, select, report and write
 * back. Most tests build a list over a JSON model, change the data, the binding or the focus, wait
 * for the next rendering and compare short strings such as "a b c". Rows are used again for other
 * entries, so much of this pins down that selection, focus and key presses belong to an entry and
 * not to the row that happens to show it. The order of change, wait and check matters: some cases
 * act on purpose before the rendering, others after it.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { ActionListItem } from '../../../../src/kaw/m/ActionListItem.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CheckBox } from '../../../../src/kaw/m/CheckBox.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { GenericTile } from '../../../../src/kaw/m/GenericTile.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import type { ListItemBase } from '../../../../src/kaw/m/ListItemBase.ts';
import type { ListMode } from '../../../../src/kaw/m/library.ts';
import PopupInstances from '../../../../src/kaw/m/PopupInstances.ts';
import { ScrollContainer } from '../../../../src/kaw/m/ScrollContainer.ts';
import { Slider } from '../../../../src/kaw/m/Slider.ts';
import { StandardListItem } from '../../../../src/kaw/m/StandardListItem.ts';
import StandardListItemRenderer from '../../../../src/kaw/m/StandardListItemRenderer.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { ScrollEnablement } from '../../../../src/kaw/ui/core/delegate/ScrollEnablement.ts';
import { DragInfo } from '../../../../src/kaw/ui/core/dnd/DragInfo.ts';
import type { ClientListBinding } from '../../../../src/kaw/ui/model/ClientListBinding.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { Context as V4Context } from '../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { XMLModel } from '../../../../src/kaw/ui/model/xml/XMLModel.ts';
import {
  type KeyName,
  key,
  keyDown,
  keyUp,
  mouse,
  press,
  swipe,
  tap,
  type,
} from '../../../support/gestures.ts';
import { HeldNetwork } from '../../../support/HeldNetwork.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { platform } from '../../../support/platform.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { byId, nextRendering, show } from '../../../support/testControls.ts';
import {
  announced,
  boundList,
  entriesOf,
  focusedId,
  giveBoxes,
  selectedIn,
  shownIn,
} from './lists.ts';

const titleOf = (row: ListItemBase) => row.getProperty('title');

/**
 * Fits Array.map: the first note gets the ID "1", as text.
 */
const orderOf = (Note: string, index: number) => ({ ID: String(index + 1), Note });

/**
 * Presses at x 100, moves to 200 and lets go there, all on the same element.
 */
function dragByMouse(target: Element): void {
  mouse('mousedown', target, { clientX: 100 });
  mouse('mousemove', target, { clientX: 200 });
  mouse('mouseup', target, { clientX: 200 });
}

/**
 * Hands out its array at once and fills it later, so a test can act first and compare afterwards.
 * Selecting a and c by "select all" is noted as "+ac all", taking b off as "-b".
 */
function hearSelection(list: List): string[] {
  const heard: string[] = [];
  list.attachSelectionChange((event) => {
    const { listItems, selected, selectAll } = event.getParameters();
    heard.push(
      `${selected ? '+' : '-'}${listItems.map(titleOf).join('')}${selectAll ? ' all' : ''}`,
    );
  });
  return heard;
}

describe('binding', () => {
  it('uses its rows again, and renders only the one that has changed', async () => {
    const { list, model } = await boundList('a b c');
    const rows = list.getItems();
    // The spy counts the calls and still lets the renderer work, so the new title is seen in the
    // DOM, too.
    const render = vi.spyOn(StandardListItemRenderer, 'render');
    model.setProperty('/1/name', 'x');
    await nextRendering();
    expect([shownIn(list), render.mock.calls.length]).toEqual(['a x c', 1]);

    model.setData(entriesOf('p q'));
    await nextRendering();
    expect(shownIn(list)).toBe('p q');
    // The rows of a and b now show p and q; the third has gone, and the size told to screen
    // readers goes down with it.
    expect(list.getItems()).toEqual(rows.slice(0, 2));
    expect(rows[1].getDomRef()?.getAttribute('aria-setsize')).toBe('2');
  });

  it('takes a refresh and its change for one update, and is busy while it waits', async () => {
    const { list, model } = await boundList('a');
    const heard: string[] = [];
    list.attachUpdateStarted(() => void heard.push('started'));
    list.attachUpdateFinished(
      (event) => void heard.push(`finished ${event.getParameter('actual')}`),
    );
    list.refreshItems('Refresh');
    // Tells the list that data is on its way, as a binding to a service would; a JSON model has
    // its data at hand.
    list.getBinding<ClientListBinding>('items')!.fireDataRequested();
    expect(list.getBusy()).toBe(true);
    model.setData(entriesOf('a b'));
    await nextRendering();
    // The refresh and the new data together give one pair of events, with the count of rows after
    // the change.
    expect([list.getBusy(), heard]).toEqual([false, ['started', 'finished 2']]);
  });

  it.each([
    ['been unbound', (list: List) => list.unbindItems()],
    ['lost its model', (list: List) => list.setModel(null)],
  ])('waits no more for data when it has %s', async (_, end) => {
    const { list } = await boundList('a');
    list.getBinding<ClientListBinding>('items')!.fireDataRequested();
    // Nobody fires that data has been received, so the end of the binding itself has to take the
    // busy state away.
    end(list);
    expect(list.getBusy()).toBe(false);
  });

  it('shows the text for no data when it is bound to nothing, or all rows hide', async () => {
    const { list } = await boundList('a', { noDataText: 'None' });
    list.getItems()[0].setVisible(false);
    await nextRendering();
    expect(shownIn(list).trim()).toBe('None');
    list.getItems()[0].setVisible(true);
    await nextRendering();
    expect(shownIn(list)).toBe('a');

    // The model has nothing at this path, so the factory is not needed for any entry.
    list.bindAggregation('items', { path: '/none', factory: () => new StandardListItem() });
    await nextRendering();
    expect(shownIn(list)).toBe('None');
  });

  it('keeps one item for a virtual context, outside its rows', async () => {
    const { list } = await boundList('a b');
    list.updateItems('Change', { detailedReason: 'AddVirtualContext' });
    // The second call must not add a second item: one dependent is there in the end, beside the
    // two rows.
    list.updateItems('Change', { detailedReason: 'AddVirtualContext' });
    expect([list.getDependents().length, list.getItems().length]).toEqual([1, 2]);
    list.updateItems('Change', { detailedReason: 'RemoveVirtualContext' });
    expect(list.getDependents()).toEqual([]);
  });

  // The five items are a, a1, a2, b and b1. A list counts b1 within its group, as 1 of 1; a
  // listbox counts all items with their headers, as 5 of 5, and its header owns the row after it.
  it.each([
    ['list', 'listitem', '1/1', null],
    ['listbox', 'group', '5/5', 1],
  ])('counts groups as a %s does', async (role, headerRole, position, owned) => {
    const { list } = await boundList('a1 a2 b1', {}, new Sorter('group', false, true));
    list.applyAriaRole(role);
    list.rerender();
    const [header, row] = list
      .getItems()
      .slice(-2)
      .map((item) => item.getDomRef()!);
    expect(shownIn(list)).toBe('a a1 a2 b b1');
    expect(header.getAttribute('role')).toBe(headerRole);
    // For a list this compares with null, which is what getAttribute gives for a missing
    // attribute.
    expect(header.getAttribute('aria-owns')).toBe(owned && row.id);
    expect(`${row.getAttribute('aria-posinset')}/${row.getAttribute('aria-setsize')}`).toBe(
      position,
    );
  });
});

it('counts its rows anew when one hides, and leads the arrow keys past it', async () => {
  const { list } = await boundList('a b c');
  const [first, second, third] = list.getItems();
  first.focus();
  second.setVisible(false);
  await nextRendering();
  key('ARROW_DOWN');
  const position = ['posinset', 'setsize'].map((name) => third.$().attr(`aria-${name}`));
  // With b hidden, c is number 2 of 2 and the next stop below a.
  expect([position, focusedId()]).toEqual([['2', '2'], third.getId()]);
});

describe('selection', () => {
  it('of a single row stays in the model when sorting moves its entry up', async () => {
    const template = new StandardListItem({ title: '{name}', selected: '{isChosen}' });
    const model = new JSONModel([
      { name: 'a', isChosen: false },
      { name: 'b', isChosen: true },
    ]);
    const items = { path: '/', template, templateShareable: false };
    const list = new List({ mode: 'SingleSelectMaster', items, models: model });
    await show(list);
    // Turns the order to b, a without touching the data, so "/1" is still b. The row that showed a
    // now shows b; if choosing it took the mark off the second row while that row still stood for
    // b, false would land in the model.
    list.getBinding<ClientListBinding>('items')!.sort(new Sorter('name', true));
    await nextRendering();
    expect([selectedIn(list), model.getProperty('/1/isChosen')]).toEqual(['b', true]);
  });

  it.each([
    ['the entries in another order', 'b c a', 'b'],
    ['a new entry', 'x c', 'x'],
  ])('of a single row follows the data to %s, and writes nothing', async (_, names, chosen) => {
    // Makes fresh objects at each call, with isChosen true for one name. The same call gives the
    // data that goes in and the data expected afterwards, so any write by the list shows up.
    const write = (names: string, chosen: string) =>
      entriesOf(names).map((entry) => ({ ...entry, isChosen: entry.name === chosen }));
    // a row with a box of its own goes along with its entry
    for (const content of [new CheckBox({ text: '{name}' }), new Text({ text: '{name}' })]) {
      // Both kinds of content are tried because rows with a box follow their entries, while others
      // are simply given new ones.
      const template = new CustomListItem({ selected: '{isChosen}', content });
      const items = { path: '/', template, templateShareable: false };
      const { list, model } = await boundList('', {
        mode: 'SingleSelectLeft',
        growing: true,
        items,
      });
      model.setData(write('a c b', 'c'));
      await nextRendering();
      model.setData(write(names, chosen));
      await nextRendering();
      expect([selectedIn(list), model.getData()]).toEqual([chosen, write(names, chosen)]);
      // One context, that of the first row, as the chosen entry comes first in both cases.
      expect(list.getSelectedContexts(true)).toEqual([list.getItems()[0].getBindingContext()]);
      list.destroy();
    }
  });

  it.each([
    ['a search ends', {}],
    ['"More" is pressed', { growing: true, growingThreshold: 1 }],
  ])('of a single row ends that of one out of view, also before %s', async (_, growing) => {
    const template = new StandardListItem({ title: '{name}', selected: '{isChosen}' });
    // Keeps the entry of the group "other" out of this list. Its isChosen is true from start to
    // end, and the list may not change what it does not hold.
    const filters = new Filter('group', 'NE', 'other');
    const items = { path: '/', template, templateShareable: false, filters };
    const { list, model } = await boundList('', { mode: 'SingleSelectMaster', items, ...growing });
    const write = (chosen: string) => [
      ...entriesOf('a b c').map((entry) => ({ ...entry, isChosen: entry.name === chosen })),
      { name: 'of another list', group: 'other', isChosen: true },
    ];
    const binding = list.getBinding<ClientListBinding>('items')!;
    binding.filter(new Filter('name', 'EQ', 'a'));
    // b is chosen in the data, but the search shows a alone. Tapping a therefore has to clear b
    // without a row for it.
    model.setData(write('b'));
    await nextRendering();
    tap(list.getItems()[0]);
    expect(model.getData()).toEqual(write('a'));

    binding.filter([]);
    // With a threshold of 1 the list shows one row after the search, so the second has to be asked
    // for before b could be seen again.
    if (list.getGrowing()) {
      list.requestItems(2);
    }
    await nextRendering();
    expect([selectedIn(list), model.getData()]).toEqual(['a', write('a')]);
  });

  it('of a single row goes on to the entry that the page picks in the data', async () => {
    const template = new StandardListItem({ title: '{name}', selected: '{isChosen}' });
    const items = { path: '/', template, templateShareable: false };
    const { list, model } = await boundList('a b', { mode: 'SingleSelectLeft', items });
    // First a is chosen in the data, then b. When b is picked the list has to write false for a,
    // since one entry may be chosen at a time.
    for (const [index, name] of ['a', 'b'].entries()) {
      model.setProperty(`/${index}/isChosen`, true);
      await nextRendering();
      const chosen = model.getData().filter(({ isChosen }: { isChosen?: boolean }) => isChosen);
      expect([selectedIn(list), chosen]).toEqual([name, [{ name, group: name, isChosen: true }]]);
    }
  });

  it('of a single row changes no record that a service has left out', async () => {
    const service = new ScriptedService(shopMetadata);
    // The answers read both variables when a request comes in, so setting them anew changes what
    // the service says from then on.
    let [ids, chosen] = [[2, 1], 1];
    const write = (ID: number) =>
      service.entity(`Products(${ID})`, { ID, IsChosen: ID === chosen });
    service.respond = () => ({ d: { results: ids.map(write), __count: '2' } });
    const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
    const template = new StandardListItem({ title: '{ID}', selected: '{IsChosen}' });
    const items = { path: '/Products', template, templateShareable: false };
    const list = new List({ mode: 'SingleSelectLeft', items, models: model }).placeAt('area');
    await platform.flush();
    expect(selectedIn(list)).toBe('1');

    // Product 1, which was chosen, is missing from this answer, and 3 is chosen instead. Ending
    // the old selection by writing to product 1 would leave a pending change for a record that is
    // no longer listed.
    [ids, chosen] = [[3, 2], 3];
    list.getBinding<ListBinding>('items')!.refresh();
    await platform.flush();
    expect([selectedIn(list), model.getPendingChanges()]).toEqual(['3', {}]);
  });

  it('stays with the entries when rows move on to others', async () => {
    const { list, model } = await boundList('a b c', { mode: 'MultiSelect' });
    press(list.getItems()[0].getModeControl());
    list.getBinding<ClientListBinding>('items')!.sort(new Sorter('name', true));
    await nextRendering();
    expect([shownIn(list), selectedIn(list)]).toEqual(['c b a', 'a']);
    // The box in the DOM is checked as well as the property: the third row had been drawn unticked
    // before a moved there.
    expect(list.getItems()[2].getDomRef('selectMulti')?.getAttribute('aria-checked')).toBe('true');

    model.setData([]);
    // The list is empty, yet the selection is remembered and its context still told; when a is
    // back, it is ticked again.
    expect(list.getSelectedContexts(true).map((context) => context.getPath())).toEqual(['/0']);
    model.setData(entriesOf('a b'));
    await nextRendering();
    expect(selectedIn(list)).toBe('a');
  });

  it('stays with the entries where rows go along with them, as what is ticked there does', async () => {
    const template = new CustomListItem({ content: new CheckBox({ text: '{name}' }) });
    const { list, model } = await boundList('a b c d', {
      mode: 'MultiSelect',
      items: { path: '/', template, templateShareable: false },
    });
    // Ticks c in the third row. In the new order c is second, and its tick has to be there.
    press(list.getItems()[2].getModeControl());
    model.setData(entriesOf('d c a b'));
    await nextRendering();
    expect([shownIn(list), selectedIn(list)]).toEqual(['d c a b', 'c']);
  });

  // Each function gets the entries a, b and c, of which b is selected. Some hand back the same
  // objects in a new order, others make new ones by entriesOf, as a second read would, so identity
  // alone is not enough to find b again. In the last case b2 stands where b stood, between the
  // same neighbours.
  it.each<[change: string, next: (rows: object[]) => object[], selected: string]>([
    ['it is deleted', ([a, , c]) => [a, c], ''],
    ['one before it is deleted', ([, b, c]) => [b, c], 'b'],
    ['others come before it', (rows) => [...entriesOf('x y'), ...rows], 'b'],
    ['the others turn round', ([a, b, c]) => [c, a, b], 'b'],
    ['all others go, and new ones come', ([, b]) => [b, ...entriesOf('x')], 'b'],
    ['the list is read again', () => entriesOf('x a b'), 'b'],
    ['the list is read again without it', () => entriesOf('a c'), ''],
    ['it has changed when the list is read again', () => entriesOf('a b2 c'), 'b2'],
  ])('stays with its entry when %s', async (_change, next, selected) => {
    // Says "selected" for an entry named z, which is not among the data, so the tick comes from
    // the press alone. The plain quotes matter: in backticks JavaScript itself would try to fill
    // in ${name}.
    const untold = { title: '{name}', selected: "{= ${name} === 'z' }" };
    for (const [mode, row] of [
      ['MultiSelect', { title: '{name}' }],
      ['MultiSelect', untold],
      ['SingleSelectMaster', { title: '{name}' }],
    ] as const) {
      for (const growing of [false, true]) {
        const template = new StandardListItem(undefined, row);
        const items = { path: '/', template, templateShareable: false };
        const { list, model } = await boundList('a b c', { mode, growing, items });
        // In MultiSelect the box is pressed; in SingleSelectMaster there is none to aim at, and
        // undefined gives the element of the row itself.
        press(list.getItems()[1].getDomRef(mode === 'MultiSelect' ? 'selectMulti' : undefined));
        model.setData(next(model.getData()));
        await nextRendering();
        expect(selectedIn(list)).toBe(selected);
        expect(
          list
            .getSelectedContexts(true)
            .map((row) => row.getProperty('name'))
            .join(),
        ).toBe(selected);
        // Frees the id of the list for the next round of the loops.
        list.destroy();
      }
    }
  });

  it('stays with its entry where the ids come as texts when the list is read again', async () => {
    const { list, model } = await boundList('a b c', { mode: 'MultiSelect' });
    // Both the type of the ids and the names change between the reads, so 7 and "7" have to be
    // taken for the same entry. It moves from the second place to the third as well.
    const write = (ids: unknown[], state: string) =>
      ids.map((id) => ({ id, name: `${state} ${id}` }));
    model.setData(write([12, 7, 9], 'open'));
    await nextRendering();
    press(list.getItems()[1].getModeControl());
    model.setData(write(['12', '9', '7'], 'late'));
    await nextRendering();
    expect(selectedIn(list)).toBe('late 7');
  });

  it('stays with its entry while a search hits none', async () => {
    const { list, model } = await boundList('a b c', { mode: 'MultiSelect' });
    press(list.getItems()[1].getModeControl());
    const names = () => list.getSelectedContexts(true).map((row) => row.getProperty('name'));
    const none = new Filter('name', 'EQ', 'z');
    // The same filter is set in both ways, for the user and for the page, so there is no row that
    // could hold the tick of b.
    list.getBinding<ClientListBinding>('items')!.filter(none).filter(none, 'Application');
    const [a, b, c] = model.getData();

    // The objects a, b and c are the same as before, one place further down: b stays selected.
    // Once it is missing from the data, the selection ends, though no row has changed.
    model.setData([...entriesOf('x'), a, b, c]);
    expect(names()).toEqual(['b']);
    model.setData([a, c]);
    expect(names()).toEqual([]);
  });

  it('ends when the entry leaves the list, as one that is rejected in its row', async () => {
    const template = new StandardListItem({ title: '{name}' });
    const items = { path: '/', template, filters: new Filter('group', 'EQ', 'a') };
    const { list, model } = await boundList('a1 a2 a3', { mode: 'MultiSelect', items });
    const binding = list.selectAll().getBinding<ClientListBinding>('items')!;
    const names = () => list.getSelectedContexts(true).map((row) => row.getProperty('name'));

    // a2 no longer fits the filter of the list, but stays in view until the binding is refreshed,
    // and is still selected up to then.
    model.setProperty('/1/group', 'rejected');
    const inView = names();
    binding.refresh(true);
    // This search hides a3, which stays selected as it still belongs to the list. a2 was put out
    // by the filter of the list itself, and is gone from the selection.
    binding.filter(new Filter('name', 'EQ', 'a1'));
    expect([inView, names()]).toEqual([
      ['a1', 'a2', 'a3'],
      ['a1', 'a3'],
    ]);
  });

  it('stays with its entry in XML data, too', async () => {
    // Wraps each letter in a row of its own; "$&" is the letter that was found.
    const write = (names: string) =>
      `<all>${names.replace(/\w/g, '<row><name>$&</name></row>')}</all>`;
    const { list } = await boundList('', { mode: 'MultiSelect' });
    const model = new XMLModel();
    model.setXML(write('a b c'));
    list.setModel(model).bindItems({
      path: '/row',
      template: new StandardListItem({ title: '{name}' }),
    });
    await nextRendering();
    press(list.getItems()[1].getDomRef('selectMulti'));
    for (const names of ['x a b c', 'b c']) {
      // New XML means new nodes, so b is a different object in each round and stands at another
      // place: third first, then first.
      model.setXML(write(names));
      await nextRendering();
      expect(selectedIn(list)).toBe('b');
    }
  });

  it.each<[change: string, work: (binding: ClientListBinding) => void]>([
    ['sorted', (binding) => binding.sort(new Sorter('name', true))],
    ['shorter', (binding) => (binding.getModel() as JSONModel).setData(entriesOf('b'))],
  ])('is dropped where it is not remembered, and the list is %s', async (_change, work) => {
    const { list } = await boundList('a b', { mode: 'MultiSelect', rememberSelections: false });
    // All rows are selected before the work. Either change gives rows other entries, and without
    // remembering them no tick may stay behind on a row.
    work(list.selectAll().getBinding('items')!);
    expect(list.getSelectedItems()).toEqual([]);
  });

  it('has no row that is being deleted, though it is in view until the list has been read again', async () => {
    const { model } = openOrders(2);
    const items = { path: '/Orders', template: new StandardListItem({ title: '{ID}' }) };
    const list = new List({ mode: 'MultiSelect', items, models: model }).placeAt('area');
    await platform.flush();
    const [first, second] = list.selectAll().getSelectedContexts() as V4Context[];
    // Holds the answers back from here on, so the test decides when the deletion and the read of
    // the list get through.
    const network = new HeldNetwork(() => 0);
    list.getBinding<ODataListBinding>('items')!.refresh();
    const deletion = first!.delete();
    await network.letThrough(0);
    // Taken while both orders are still in view, but the first is already being deleted. The
    // comparison waits until all requests have ended, so that nothing runs on into the next test.
    const seen = [list.getItems().length, list.getSelectedContexts()];
    await Promise.all([deletion, network.finish()]);
    expect(seen).toEqual([2, [second]]);
  });

  it.each(['SingleSelect', 'SingleSelectMaster'] as const)(
    'holds one row in the mode %s',
    async (mode) => {
      const { list } = await boundList('a b', { mode });
      const heard = hearSelection(list);
      // The second press on row 1 finds it selected and tells nothing, hence three events for four
      // presses.
      for (const index of [0, 1, 1, 0]) {
        const row = list.getItems()[index];
        // Where a row has no control for its mode, the row itself is what is tapped.
        tap(row.getModeControl() ?? row);
        await nextRendering();
      }
      expect([selectedIn(list), heard]).toEqual(['a', ['+a', '+b', '+a']]);
      expect(list.getSelectedContexts(true)).toHaveLength(1);
    },
  );

  // b is selected before the keys. By default the first press adds a and c, and the second takes
  // all three off. With ClearAll plain Ctrl+A does nothing; together with Shift it takes b off,
  // and the second press finds nothing left to do.
  it.each([
    ['Default', false, ['+ac all', '-abc']],
    ['ClearAll', false, []],
    ['ClearAll', true, ['-b']],
  ] as const)(
    'answers Ctrl+A twice with %s, Shift %s',
    async (multiSelectMode, shiftKey, expected) => {
      const { list } = await boundList('a b c', { mode: 'MultiSelect', multiSelectMode });
      const row = list.getItems()[1].setSelected(true);
      // Listens after b has been selected, so that step is not among the events.
      const heard = hearSelection(list);
      key('A', row, { ctrlKey: true, shiftKey });
      key('A', row, { ctrlKey: true, shiftKey });
      expect(heard).toEqual(expected);
    },
  );

  it('reaches from the anchor to a box or along the arrows while Shift is held', async () => {
    const { list } = await boundList('a b c d e', { mode: 'MultiSelect' });
    const rows = list.getItems();
    const heard = hearSelection(list);
    const shift = { shiftKey: true };
    rows[0].focus();
    // Space selects a and makes it the anchor. The arrows then stretch the range to b and c and
    // draw it back to b. The box of d, pressed with Shift, fills the range up to it, which adds c
    // and d in one event.
    key('SPACE');
    keyDown('SHIFT', undefined, shift);
    for (const arrow of ['ARROW_DOWN', 'ARROW_DOWN', 'ARROW_UP'] as const) {
      key(arrow, undefined, shift);
    }
    press(rows[3].getModeControl(), shift);
    // Without Shift the next press is an ordinary one: it takes b off and leaves the others.
    keyUp('SHIFT');
    press(rows[1].getModeControl());
    expect(heard).toEqual(['+a', '+b', '+c', '-c', '+cd', '-b']);
  });

  it('leaves what is bound two-way to the model when it is bound anew', async () => {
    const { list, model } = await boundList('a b', { mode: 'MultiSelect' });
    list.bindAggregation('items', {
      path: '/',
      factory: () => new StandardListItem({ selected: '{chosen}' }),
    });
    // selectAll writes true through the two-way binding. Taking the selection off with these flags
    // then leaves the rows to the model, where true stays.
    list.selectAll().removeSelections(true, false, true);
    expect(model.getProperty('/1/chosen')).toBe(true);
  });

  // Neither mode selects anything, so the list shows no selection. That must not be written back
  // as false.
  it.each<ListMode>(['None', 'Delete'])(
    'stays in the data while the mode is %s, and follows what is changed there',
    async (mode) => {
      const template = new StandardListItem({ title: '{name}', selected: '{isTicked}' });
      const items = { path: '/', template, templateShareable: false };
      const { list, model } = await boundList('', { mode: 'MultiSelect', items });
      const write = (ticked: string) =>
        entriesOf('a b c').map((entry) => ({ ...entry, isTicked: ticked.includes(entry.name) }));
      model.setData(write('ab'));
      await nextRendering();
      list.setMode(mode);
      await nextRendering();
      expect([selectedIn(list), model.getData()]).toEqual(['', write('ab')]);

      // The ticks in the data move from a and b to b and c while the list has another mode. When
      // MultiSelect returns, the list takes over what is there now and not what it had before.
      model.setData(write('bc'));
      list.setMode('MultiSelect');
      await nextRendering();
      expect([selectedIn(list), model.getData()]).toEqual(['b c', write('bc')]);
      expect(list.getSelectedContexts(true)).toHaveLength(2);
    },
  );

  it.each([
    ['JSON', () => new JSONModel({ Orders: ['open', 'new', 'new', 'open'].map(orderOf) })],
    ['V4', () => openOrders(['open', 'new', 'new', 'open'].map(orderOf)).model],
  ])(
    'keeps what its user ticks against the data of a %s model while they search',
    async (_, open) => {
      // Can be read but not written, so the model does not learn of a press. The list itself has
      // to remember where its user differs from the data. At first orders 1 and 4 are "open".
      const selected = "{= ${path: 'Note', targetType: 'any'} === 'open' }";
      const template = new StandardListItem({ title: '{ID}', selected });
      const items = { path: '/Orders', template, templateShareable: false };
      const list = new List({ mode: 'MultiSelect', items, models: open() }).placeAt('area');
      await platform.flush();
      const search = async (id?: string) => {
        list.getBinding<ListBinding>('items')!.filter(id ? new Filter('ID', 'EQ', id) : []);
        await platform.flush();
        return selectedIn(list);
      };
      const pressFirst = () => press(list.getItems()[0].getDomRef('selectMulti'));
      const seen = [selectedIn(list)];
      // Each search leaves one row, whose box is pressed: 3 is added, 4 is taken off, then 2 is
      // added and taken off again. After each press the search ends, and the whole list is noted.
      for (const id of ['3', '4', '2', '2']) {
        await search(id);
        pressFirst();
        seen.push(await search());
      }
      // All rows are in view, so this unticks order 1. A search for 2 then shows no tick, and one
      // for 3 shows its own.
      pressFirst();
      seen.push(await search('2'), await search('3'), await search());
      expect(seen).toEqual(['1 4', '1 3 4', '1 3', '1 2 3', '1 3', '', '3', '3']);
      const told = list.getSelectedContexts(true).map((context) => context.getProperty('ID'));
      expect(told).toEqual(['3']);
    },
  );

  it('leaves out what its user has unticked where all rows come ticked', async () => {
    // The template itself says true, so each row made or given a new entry would come ticked, that
    // of b included.
    const template = new StandardListItem({ title: '{name}', selected: true });
    const items = { path: '/', template, templateShareable: false };
    const { list } = await boundList('a b c', { mode: 'MultiSelect', items });
    press(list.getItems()[1].getModeControl());
    // The search for a takes the row of b away, and the empty filter brings it back; only a
    // remembered "off" can keep it unticked.
    for (const filter of [new Filter('name', 'EQ', 'a'), []]) {
      list.getBinding<ClientListBinding>('items')!.filter(filter);
      await nextRendering();
    }
    expect(selectedIn(list)).toBe('a c');
  });

  it.each<ListMode>(['MultiSelect', 'SingleSelectLeft'])(
    'is gone for good when the page takes it off, also where the data has ticked it: %s',
    async (mode) => {
      const template = new StandardListItem({ title: '{name}', selected: "{= ${name} === 'a' }" });
      const items = { path: '/', template, templateShareable: false };
      const { list } = await boundList('a b c', { mode, items });
      // In MultiSelect this adds b to a, which the data has ticked; in SingleSelectLeft b takes
      // its place. Both have to be forgotten when the page clears the selection.
      press(list.getItems()[1].getModeControl());
      await nextRendering();
      list.removeSelections(true);
      for (const filter of [new Filter('name', 'EQ', 'b'), []]) {
        list.getBinding<ClientListBinding>('items')!.filter(filter);
        await nextRendering();
      }
      expect(selectedIn(list)).toBe('');
    },
  );

  // A search for b leaves a out of view, one for "nobody" leaves both. The ticks are bound
  // two-way, so false has to reach the model also for entries without a row.
  it.each(['b', 'nobody'])(
    'is gone in the data, too, when the page takes it off while a search has found %s',
    async (found) => {
      const template = new StandardListItem({ title: '{name}', selected: '{isTicked}' });
      const items = { path: '/', template, templateShareable: false };
      const { list, model } = await boundList('a b c', { mode: 'MultiSelect', items });
      press(list.getItems()[0].getModeControl());
      press(list.getItems()[1].getModeControl());
      list.getBinding<ClientListBinding>('items')!.filter(new Filter('name', 'EQ', found));
      await nextRendering();
      list.removeSelections(true);
      const ticks = [0, 1].map((index) => model.getProperty(`/${index}/isTicked`));
      expect(ticks).toEqual([false, false]);
    },
  );

  it('is what the data says when the page empties a list and fills it for the next task', async () => {
    const template = new StandardListItem({ title: '{name}', selected: "{= ${name} === 'a' }" });
    const items = { path: '/', template, templateShareable: false };
    const { list, model } = await boundList('a b c', { mode: 'MultiSelect', items });
    // The press on a takes off the tick that the data gave it, the one on b adds a tick. Both are
    // the user's own.
    press(list.getItems()[0].getModeControl());
    press(list.getItems()[1].getModeControl());
    expect(selectedIn(list)).toBe('b');
    // Emptied and filled without a rendering in between. The empty list has to count as the end of
    // the task, after which what the user did no longer holds and the expression alone decides.
    model.setData([]);
    model.setData(entriesOf('a b c'));
    expect(selectedIn(list)).toBe('a');
  });

  it('stays after a search when others add an entry, also where two values say what is selected', async () => {
    // True for b, whose name and group are both "b". It depends on two properties, so the
    // selection has no single path in the model.
    const selected = "{= ${name} + ${group} === 'bb' }";
    const template = new StandardListItem({ title: '{name}', selected });
    const items = { path: '/', template, templateShareable: false };
    const { list, model } = await boundList('a b c d', { mode: 'MultiSelect', items });
    press(list.getItems()[2].getModeControl());
    for (const filter of [new Filter('name', 'EQ', 'a'), []]) {
      list.getBinding<ClientListBinding>('items')!.filter(filter);
      await nextRendering();
    }
    // The new entry x moves the others down by one, so the tick of c may not be tied to its place.
    model.setData(entriesOf('x a b c d'));
    await nextRendering();
    expect(selectedIn(list)).toBe('b c');
  });

  it('follows data that the page keeps of it, also where a search has hidden entries', async () => {
    const page = new JSONModel({ ticked: 'a' });
    // Whether a row is ticked depends on its name and on a string in a second model. After each
    // change of the selection the page writes the titles of the selected rows there, so "a"
    // becomes "ab" when b is pressed.
    const template = new StandardListItem({
      title: '{name}',
      selected: '{= ${page>/ticked}.includes(${name}) }',
    });
    const items = { path: '/', template, templateShareable: false };
    const { list } = await boundList('a b c', { mode: 'MultiSelect', items });
    list.setModel(page, 'page').attachSelectionChange(() => {
      page.setProperty('/ticked', list.getSelectedItems().map(titleOf).join(''));
    });
    const binding = list.getBinding<ClientListBinding>('items')!;
    press(list.getItems()[1].getModeControl());
    const seen = [selectedIn(list)];
    for (const ticked of ['c', 'ac']) {
      binding.filter(new Filter('name', 'EQ', 'c'));
      // Set while the search shows c alone. a and b have no row that could hear of it, yet both
      // have to follow once they are back: neither for "c", and a for "ac".
      page.setProperty('/ticked', ticked);
      binding.filter([]);
      await nextRendering();
      seen.push(selectedIn(list));
    }
    expect(seen).toEqual(['a b', 'c', 'a c']);
  });

  it('follows contexts that keep a selection of their own', async () => {
    const { list, model } = await boundList('a b', { mode: 'MultiSelect' });
    const heard = hearSelection(list);
    const warn = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // "/1" is the entry b, whose row gets selected. "/7" has no row, so the list logs a warning
    // and goes on.
    for (const path of ['/1', '/7']) {
      const context = Object.assign(model.getContext(path), { isSelected: () => true });
      list.getBinding<ClientListBinding>('items')!.fireEvent('selectionChanged', { context });
    }
    await nextRendering();
    expect([heard, warn.mock.calls.length]).toEqual([['+b'], 1]);
  });
});

describe('rows', () => {
  // The events are compared in their order: that of the list comes first, then those of the row. A
  // press on the button inside tells the row nothing.
  it.each([
    ['a press', () => press('row'), 'itemPress tap press'],
    ['Enter', () => key('ENTER', 'row'), 'itemPress tap press'],
    ['a press on a control in it', () => press('inner'), ''],
    ['its detail button', () => press('row-imgDet'), 'detailTap detailPress'],
    ['Ctrl+E', () => key('E', 'row', { ctrlKey: true }), 'detailTap detailPress'],
    ['its delete button', () => tap('row-imgDel'), 'delete'],
    ['Delete', () => key('DELETE', 'row'), 'delete'],
    ['Space on an action', () => key('SPACE', 'action'), 'itemPress'],
  ])('tell of %s', async (_, act, expected) => {
    const heard: string[] = [];
    const row = new CustomListItem('row', {
      type: 'DetailAndActive',
      content: new Button('inner'),
    });
    const list = new List({ mode: 'Delete', items: [row, new ActionListItem('action')] });
    // The list hears itemPress and delete for all its rows; the other events are heard on "row"
    // alone, so Space on the action item gives itemPress and no more.
    for (const name of ['itemPress', 'delete', 'tap', 'press', 'detailTap', 'detailPress']) {
      (name === 'itemPress' || name === 'delete' ? list : row).attachEvent(
        name,
        () => void heard.push(name),
      );
    }
    await show(list);
    act();
    await nextRendering();
    expect(heard.join(' ')).toBe(expected);
  });

  it.each([
    ['two fast presses', (id: string) => press(`${id}-imgDel`)],
    ['a key that is held', (id: string, repeat: boolean) => key('DELETE', id, { repeat })],
  ])('are deleted one at a time by %s', async (_, remove) => {
    const { list, model } = await boundList('a b c', {
      mode: 'Delete',
      // Deletes by place: the entry whose path has the index is left out of the new array. The row
      // that showed it then shows the next one, and a second press at the same spot would hit
      // that.
      delete: (event) => {
        const { sPath } = event.getParameter('listItem')!.getBindingContext()!;
        const rows = model.getProperty('/') as object[];
        model.setData(rows.filter((_row, index) => sPath !== `/${index}`));
      },
    });
    // Both presses get the same time, as if no time lay between them. The second is to be ignored,
    // which leaves b and c.
    const time = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(1000);
    for (const isSecond of [false, true]) {
      // The flag marks the second key event as a repeat; the function for presses takes no notice
      // of it.
      remove(list.getItems()[0].getId(), isSecond);
      await nextRendering();
    }
    expect(model.getProperty('/')).toEqual(entriesOf('b c'));

    // 400 ms later a press counts as a new one, and b goes, too.
    time.mockReturnValue(1400);
    remove(list.getItems()[0].getId(), false);
    expect(model.getProperty('/')).toEqual(entriesOf('c'));
  });

  it.each<[KeyName, place: string, (row: ListItemBase) => void]>([
    ['DELETE', 'the row', (row) => row.focus()],
    ['ENTER', 'its button', (row) => row.getDeleteControl(true)!.focus()],
    ['SPACE', 'its button', (row) => row.getDeleteControl(true)!.focus()],
  ])(
    'are spared by a second %s on %s that comes before they are seen in the place of the first',
    async (name, _place, focus) => {
      const { list, model } = await boundList('a b c', { mode: 'Delete' });
      const paths: unknown[] = [];
      list.attachDelete((event) =>
        paths.push(event.getParameter('listItem')!.getBindingContextPath()),
      );
      focus(list.getItems()[0]);
      key(name);
      // The data has moved on, but the page still shows a in the first row. A key pressed now was
      // meant for a, so it must not delete b.
      model.setData(entriesOf('b c'));
      key(name);
      expect(paths).toEqual(['/0']);

      await nextRendering();
      // By now the user sees b in the first row, so the same key counts. The path is "/0" again,
      // but it stands for b.
      key(name);
      expect(paths).toEqual(['/0', '/0']);
    },
  );

  it.each<[KeyName, string, (press: () => void) => Control]>([
    ['SPACE', 'a button', (press) => new Button({ press })],
    ['ENTER', 'a tile', (press) => new GenericTile({ press })],
  ])(
    'are spared by %s on %s that is released in the place of an entry that has gone',
    async (name, _place, createContent) => {
      const onPress = vi.fn();
      const template = new CustomListItem({ content: createContent(onPress) });
      const items = { path: '/', template, templateShareable: false };
      const { list, model } = await boundList('a b c', { items });
      // Holds the key down on the control in the first row, changes the data and lets the key go
      // after the rendering.
      const press = async (data: string) => {
        (list.getItems()[0] as CustomListItem).getContent()[0].focus();
        keyDown(name);
        keyUp('TAB'); // by which the user has come there
        model.setData(entriesOf(data));
        await nextRendering();
        keyUp(name);
      };
      // The entry a goes while the key is down, and the row may by now stand for b: letting go
      // there presses nothing.
      await press('b c');
      expect(onPress).not.toHaveBeenCalled();
      // This time b is first before and after the change, so the press goes through. It shows that
      // new data alone does not call a press off.
      await press('b c d');
      expect(onPress).toHaveBeenCalledOnce();
    },
  );

  it('are deleted one after the other by Delete, whose focus goes on to the next row', async () => {
    const list = new List({
      mode: 'Delete',
      items: [...'abc'].map((title) => new StandardListItem(title, { title })),
      // The page destroys the row itself; there is no binding that would use it for another entry.
      delete: (event) => event.getParameter('listItem')!.destroy(),
    });
    await show(list);
    byId('b').focus();
    // After b the focus goes to c. After c nothing follows, so it goes back to a, and after a to
    // the text for no data.
    for (const next of ['c', 'a', list.getId('nodata')]) {
      key('DELETE');
      await nextRendering();
      // A real timer of 0 ms: it lets work run that has been put off until after the rendering.
      await sleep(0);
      expect(focusedId()).toBe(next);
    }
  });

  it.each([
    [false, false],
    [true, false],
    [true, true],
  ])(
    'leave the focus to the next one when Delete takes them away, growing: %s, with groups: %s',
    async (growing, hasGroups) => {
      const sorter = new Sorter('group', false, hasGroups);
      const { list, model } = await boundList('a b c d', { growing, mode: 'Delete' }, sorter);
      list.attachDelete((event) => {
        const path = event.getParameter('listItem')!.getBindingContextPath();
        // The rows are deleted from the data, so they may be used again for other entries, or go,
        // depending on whether the list grows. The focus has to reach the next entry in either
        // case.
        model.setData(
          model.getData().filter((_row: object, index: number) => path !== `/${index}`),
        );
      });
      // Both indexes mean b. With groups the items are the header a, the row a, the header b and
      // the row b.
      list.getItems()[hasGroups ? 3 : 1].focus();
      for (const next of ['c', 'd']) {
        key('DELETE');
        await nextRendering();
        await sleep(0);
        // The text of the row is its title followed by that of its delete button.
        expect(document.activeElement?.textContent).toBe(`${next}Delete`);
      }
    },
  );

  it.each([false, true])(
    'are deleted one after the other by their own buttons, and nothing else in them is pressed, growing: %s',
    async (growing) => {
      const onPress = vi.fn();
      const template = new CustomListItem({ content: new Button({ press: onPress }) });
      const items = { path: '/', template, templateShareable: false };
      const { list, model } = await boundList('a b c d', { growing, mode: 'Delete', items });
      list.attachDelete((event) => {
        // The entry is found by identity and not by its place, so what is deleted is what the row
        // stood for at the event.
        const gone = event.getParameter('listItem')!.getBindingContext()!.getObject();
        model.setData(model.getData().filter((row: object) => row !== gone));
      });
      list.getItems()[1].getDomRef('imgDel')!.focus();
      // The second Space works without a new focus: it has to come to the delete button of c by
      // itself. If it came to the button inside the row instead, onPress would be called.
      for (const left of ['a c d', 'a d']) {
        key('SPACE');
        await nextRendering();
        await sleep(0);
        expect(model.getData()).toEqual(entriesOf(left));
      }
      expect(onPress).not.toHaveBeenCalled();
    },
  );

  it.each([false, true])(
    'lead the arrow keys on from the one in focus when others come or go before it, growing: %s',
    async (growing) => {
      const { list, model } = await boundList('a b c d e', { growing });
      list.getItems()[1].focus();
      // First a goes before b, which has the focus, and the arrow leads to c. Then x and y come
      // before c, and the arrow leads to d. The second case goes on from the first.
      for (const [data, next] of Object.entries({ 'b c d e': 'c', 'x y b c d e': 'd' })) {
        model.setData(entriesOf(data));
        await nextRendering();
        key('ARROW_DOWN');
        expect(document.activeElement?.textContent).toBe(next);
      }
    },
  );

  it('lead an arrow key on from the one that others delete in a growing list with groups', async () => {
    const sorter = new Sorter('group', false, true);
    const { list, model } = await boundList('a1 a2 b1 b2 b3', { growing: true }, sorter);
    // The items are a, a1, a2, b, b1, b2 and b3, headers included, so this is b2, which the new
    // data leaves out.
    list.getItems()[5].focus();
    model.setData(entriesOf('a1 a2 b1 b3'));
    await nextRendering();
    await sleep(0);
    key('ARROW_DOWN');
    expect(document.activeElement?.textContent).toBe('b3');
  });

  it('take no tick along to the entry that follows the one deleted there', async () => {
    const template = new CustomListItem({ content: new Button({ text: '{name}' }) });
    const sorter = new Sorter('group', false, true);
    const items = { path: '/', template, templateShareable: false, sorter };
    const { list, model } = await boundList('a b', { growing: true, mode: 'MultiSelect', items });
    // Item 0 is the header of the group a, so item 1 is its row. Both entries are ticked, and so b
    // has to be ticked still when a has gone.
    const row = list.selectAll().getItems()[1] as CustomListItem;
    // The press deletes its own entry while the focus is on the button, and the key event is still
    // under way.
    (row.getContent()[0] as Button).attachPress(() => model.setData(entriesOf('b'))).focus();
    key('ENTER');
    await nextRendering();
    expect([document.activeElement?.textContent, selectedIn(list)]).toEqual(['b', 'b']);
  });

  // 3 is c and 0 is a, neither of which begins with "b". The row in focus thus goes in each case,
  // from the end of the list or from its start.
  it.each([
    { growing: false, index: 3 },
    { growing: false, index: 0 },
    { growing: true, index: 0 },
  ])(
    'leave the focus to their list when a search takes them away, and get it back by an arrow: %o',
    async ({ growing, index }) => {
      const { list } = await boundList('a b1 b2 c', { growing });
      const pressed = vi.fn();
      list.attachItemPress(pressed).getItems()[index].focus();
      // Active rows answer Enter, so a press would be heard if the focus had slipped on to a row.
      list.getItems().forEach((row) => void row.setType('Active'));
      (list.getBinding('items') as ClientListBinding).filter(new Filter('name', 'StartsWith', 'b'));
      await nextRendering();
      await sleep(0);
      key('ENTER');
      expect([focusedId(), pressed.mock.calls]).toEqual(['list-listUl', []]);
      // From the list the arrow leads to its first row, b1.
      key('ARROW_DOWN');
      expect(document.activeElement?.textContent).toBe('b1');
    },
  );

  it('say their states and their content', async () => {
    const row = new StandardListItem({
      title: 'Pump',
      info: '3',
      infoState: 'Error',
      highlight: 'Error',
      unread: true,
      counter: 5,
    });
    await show(new List({ mode: 'MultiSelect', showUnread: true, items: row }));
    row.focus();
    // The states come before the title, and that the row is not selected comes last, as the list
    // has the mode MultiSelect.
    expect(announced()).toBe('List item . Error . Unread . Counter 5 . Pump . 3 . Not selected');
    // A wrong value is refused with an error instead of being drawn.
    expect(() => row.setHighlight('Red')).toThrow('"Red" is not a value of the enums');
  });

  it('cut long texts until the user asks for more, which is no press', async () => {
    const pressed = vi.fn();
    const row = new StandardListItem('row', {
      title: 'abcdef',
      wrapping: true,
      wrapCharLimit: 3,
      type: 'Active',
      press: pressed,
    });
    await show(new List({ items: row }));
    expect(byId('row').textContent).toBe('abc ... Show more');
    press('row-titleButton');
    expect(byId('row').textContent).toBe('abcdef Show less');
    // Drawn anew while the text is open, after which the button still has to know that its next
    // use closes it.
    row.rerender();
    key('ENTER', 'row-titleButton');
    await nextRendering();
    // The row is Active and has a handler, yet neither the press nor Enter on its button reaches
    // it.
    expect([byId('row').textContent, pressed.mock.calls.length]).toEqual(['abc ... Show more', 0]);
  });

  it('open the context menu for their entry, unless that is prevented', async () => {
    const contextMenu = Object.assign(new Button(), { openAsContextMenu: vi.fn() });
    const { list } = await boundList('a b', { contextMenu });
    // Holds for the first row alone, as the handler is taken off after one event.
    list.attachEventOnce('beforeOpenContextMenu', (event) => event.preventDefault());
    mouse('contextmenu', list.getItems()[0]);
    mouse('contextmenu', list.getItems()[1]);
    expect(contextMenu.openAsContextMenu).toHaveBeenCalledOnce();
    // The menu gets the context of the second row, so what is bound in it shows that entry.
    expect(contextMenu.getBindingContext()?.getPath()).toBe('/1');
  });
});

describe('keyboard', () => {
  const rowOf = (id: string) =>
    new CustomListItem(id, { content: [new Button(`${id}1`), new Button(`${id}2`)] });

  // The focus starts on the row a. Down stays on b, as it is the last. F2 goes into a row and back
  // out, F7 does so, too, and Down inside a row goes to the same button of the next: from a1 to
  // b1. Tab leaves the list by the element after its rows.
  it.each([
    ['ARROW_DOWN ARROW_DOWN', 'b'],
    ['END F2', 'b1'],
    ['F2 ARROW_DOWN F2', 'b'],
    ['F2 ARROW_DOWN F7 HOME F7', 'a1'],
    ['ARROW_DOWN TAB', 'list-after'],
  ])('goes by %s to %s', async (keys, expected) => {
    const list = new List('list', { items: [rowOf('a'), rowOf('b')] });
    await show(list);
    list.focus();
    for (const name of keys.split(' ')) {
      key(name as 'F2');
    }
    expect(focusedId()).toBe(expected);
  });

  it.each([
    ['Navigation', 'b'],
    ['Edit', 'b1'],
  ] as const)('comes back to the current row in the mode %s', async (keyboardMode, expected) => {
    await show(
      new List('list', { keyboardMode, items: [rowOf('a'), rowOf('b')] }),
      new Button('outside'),
    );
    // The user has been at the second button of b, then left, and now comes back in from behind
    // the list. That leads to the row b, or in the mode Edit to its first button.
    for (const id of ['b2', 'outside', 'list-after']) {
      byId(id).focus();
    }
    expect(focusedId()).toBe(expected);
  });

  it.each([true, false])(
    'comes to the first field that takes a text in the mode Edit, with groups: %s',
    async (hasGroups) => {
      // The field of a is disabled, so the focus has to pass it by, and the headers of groups as
      // well.
      const content = new Input({ value: '{name}', enabled: "{= ${name} !== 'a' }" });
      const items = {
        path: '/',
        template: new CustomListItem({ content }),
        templateShareable: false,
        sorter: new Sorter('group', false, hasGroups),
      };
      const { list } = await boundList('a b', { keyboardMode: 'Edit', items });
      list.getNavigationRoot()!.focus();
      expect(document.activeElement).toHaveProperty('value', 'b');
    },
  );

  it.each([
    ['Edit', []],
    ['Navigation', ['F2']],
    ['Navigation', ['F7']],
  ] as const)(
    'types over the number that it comes to, in the mode %s by %j',
    async (mode, keys) => {
      const items = new CustomListItem({ content: new Input('amount', { value: '12' }) });
      await show(new List('list', { keyboardMode: mode, items }));
      // In the mode Edit this leads straight into the field; in Navigation it leads to the row,
      // and F2 or F7 goes on from there.
      byId('list-listUl').focus();
      for (const name of keys) {
        key(name);
      }
      // Replaces "12" only if the text was selected on arrival; otherwise both numbers would be in
      // the field.
      type('5');
      expect(byId('amount-inner')).toHaveProperty('value', '5');
    },
  );

  it.each([
    [false, false],
    [true, false],
    [true, true],
  ])('comes to the first entry of a search, growing: %s, early: %s', async (growing, isEarly) => {
    const { list } = await boundList('Ann Bea Bob', { growing, busyIndicatorDelay: 0 });
    const binding = list.getBinding<ClientListBinding>('items')!;
    await show(new Button('search'));
    // Bob has been the current row. After the search the way into the list must lead to Bea, who
    // is first, and not back to him.
    list.getItems()[2].focus();
    byId('search').focus();
    if (isEarly) {
      // The user goes to the list before the answer is there, and the focus waits on the busy
      // indicator. It appears at once, as its delay is set to 0.
      binding.fireDataRequested();
      await nextRendering();
      byId('list-busyIndicator').focus();
    }
    binding.filter(new Filter('name', 'StartsWith', 'B'));
    await nextRendering();
    await sleep(0);
    // The early user is already in the list, so the focus has to reach Bea without another step.
    if (!isEarly) {
      list.getNavigationRoot()!.focus();
    }
    expect(document.activeElement?.textContent).toBe('Bea');
  });
});

it('shows its swipe content for swipes in its direction, until a press elsewhere', async () => {
  const pressed = vi.fn();
  const swipeContent = new Button('remove', { press: pressed });
  const { list } = await boundList('a b', { swipeContent, swipeDirection: 'EndToBegin' });
  const [first, second] = list.getItems();
  // EndToBegin is a swipe to the left here, so one to the right shows nothing.
  swipe(first, 'right');
  expect(byId('remove')).toBeNull();
  swipe(first, 'left');
  tap('remove');
  expect(pressed).toHaveBeenCalledOnce();
  // A press on the other row closes the swipe content, without counting as a press of its button.
  tap(second);
  expect(byId('remove')).toBeNull();

  const done = vi.fn();
  swipe(second, 'left');
  list.swipeOut(done);
  // The callback is given the row that was swiped and the content shown for it.
  expect(done).toHaveBeenCalledWith(second, swipeContent);
  swipe(second, 'left');
  // The content counts as an open popover, so it goes when the page closes them all.
  PopupInstances.closeAllPopovers();
  expect(byId('remove')).toBeNull();
});

it.each([
  ['finger', (handle: Element) => swipe(handle, 'right')],
  ['mouse', dragByMouse],
])('leaves a row where it is while the %s moves a slider in it', async (_, drag) => {
  const changed = vi.fn();
  const slider = new Slider('slider', { change: changed });
  const items = new CustomListItem({ content: slider });
  await show(new List({ items, swipeContent: new Button('remove') }));
  // The slider needs a width to turn the way of the pointer into a value.
  giveBoxes({ 'slider-inner': { width: 200, height: 20 } });
  drag(slider.getFocusDomRef()!);
  // The slider has changed once, and the same movement has not opened the swipe content of the
  // row.
  expect([changed.mock.calls.length, byId('remove')]).toEqual([1, null]);
});

it('lets its entries be dragged, but not the header of a group', async () => {
  const dragDropConfig = new DragInfo({ sourceAggregation: 'items' });
  const { list } = await boundList(
    'a1 a2 b1',
    { dragDropConfig },
    new Sorter('group', false, true),
  );
  const draggable = list.getDomRef()!.querySelectorAll('[draggable="true"]');
  // Of five items three can be dragged; the headers a and b are left out.
  expect(Array.from(draggable, ({ textContent }) => textContent)).toEqual(['a1', 'a2', 'b1']);
});

it('leaves a row where it is while a finger scrolls something in it sideways', async () => {
  const content = new ScrollContainer('facts', { horizontal: true, content: new Button('fact') });
  const items = new CustomListItem({ content });
  await show(new List({ items, swipeContent: new Button('remove') }));
  // With nothing to scroll in the container, the swipe belongs to the row.
  swipe('fact', 'left');
  expect(byId('remove')).not.toBeNull();
  tap('fact');

  // Makes the content wider than its container. The same swipe now scrolls there, and the row has
  // to stay.
  Object.defineProperty(byId('facts'), 'scrollWidth', { value: 600 });
  swipe('fact', 'left');
  expect(byId('remove')).toBeNull();
});

it('releases the button from which a finger has swiped the row', async () => {
  const items = new CustomListItem({ content: new Button('more') });
  await show(new List({ items, swipeContent: new Button('remove') }));
  swipe('more', 'left');
  expect(byId('remove')).not.toBeNull();
  // The swipe began on the button, which was thus pressed down; it may not keep that look once the
  // finger has moved on.
  expect(byId('more')!.querySelector('.kawMBtnActive')).toBeNull();
});

it('scrolls a row out from under its sticky areas', async () => {
  const infoToolbar = new Toolbar();
  const { list } = await boundList('a b', {
    headerText: 'H',
    infoToolbar,
    sticky: ['HeaderToolbar', 'InfoToolbar'],
  });
  // Nothing around the list scrolls yet, so the promise is rejected, without a reason.
  await expect(list.scrollToIndex(0)).rejects.toBeUndefined();
  const box = new VBox('box', { items: list });
  const scroller = new ScrollEnablement(box, null, { vertical: true });
  await show(Object.assign(box, { getScrollDelegate: () => scroller }));
  // The class has 3 for header and info toolbar together; with the header alone it is 1, as seen
  // at the end.
  expect(byId('list').className).toContain('kawMSticky3');

  const row = list.getItems()[1];
  // The row begins at 30 and the header covers the first 40 px, so 10 px of the row are hidden.
  // The info toolbar has no height here.
  giveBoxes({
    box: { height: 200 },
    'list-header': { height: 40 },
    [row.getId()]: { y: 30, height: 20 },
  });
  scroller.scrollTo(0, 100);
  row.focus();
  await nextRendering();
  // 100 less the 10 px that were covered: the row now starts right below the header.
  expect(scroller.getScrollTop()).toBe(90);

  // A hidden toolbar sticks no longer, and the old class has to go: the match finds a single one.
  infoToolbar.setVisible(false);
  expect(byId('list').className.match(/kawMSticky\d/g)).toEqual(['kawMSticky1']);
});

it('goes from its rows to its toolbar with Alt and the arrows', async () => {
  const headerToolbar = new Toolbar({ content: new Button('add') });
  const { list } = await boundList('a b', { headerToolbar });
  // Starts from the second row, so Alt has to lead out of the rows, where the arrow alone would go
  // to a.
  list.getItems()[1].focus();
  key('ARROW_UP', undefined, { altKey: true });
  expect(focusedId()).toBe('add');
});
