/*
 * Checks how a list takes in its entries page by page and keeps rows, group headers, focus and
 * selection right while it does. Most tests build the list with boundList over a JSON model, then
 * act on it through the trigger, keys, scrolling or model.setData. They wait for a rendering where
 * the change is taken up later, and compare the texts in the container's DOM by shownIn, so that
 * the document is tested and not just the list's own items.
 */
import { expect, it, vi } from 'vitest';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import StandardListItemRenderer from '../../../../src/kaw/m/StandardListItemRenderer.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { ScrollEnablement } from '../../../../src/kaw/ui/core/delegate/ScrollEnablement.ts';
import type { ClientListBinding } from '../../../../src/kaw/ui/model/ClientListBinding.ts';
import type { Context } from '../../../../src/kaw/ui/model/Context.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { key, keyDown, keyUp, press } from '../../../support/gestures.ts';
import { byId, nextRendering, show } from '../../../support/testControls.ts';
import { boundList, entriesOf, focusedId, selectedIn, shownIn } from './lists.ts';

/**
 * With pages of two, five entries appear as 2, 4 and 5 rows, which leaves a last page that is not
 * full.
 */
const GROWING = { growing: true, growingThreshold: 2 };
/**
 * The trigger stays in the document when nothing is left to load and is hidden by its inline
 * style, so looking for the element alone would not tell.
 */
const isTriggerShown = () => byId('list-triggerList').style.display !== 'none';

async function more(): Promise<void> {
  press('list-trigger');
  await nextRendering();
}

it('renders only the rows of each new page, and moves the focus to the first of them', async () => {
  const { list } = await boundList('a b c d e', GROWING);
  // The spy starts after the first page has been rendered, so its count covers added rows alone: 2
  // after c and d, 3 after e. Rendering a or b again would raise it.
  const render = vi.spyOn(StandardListItemRenderer, 'render');
  expect([shownIn(list), byId('list-triggerInfo').textContent]).toEqual(['a b', '[ 2 / 5 ]']);
  await more();
  expect([shownIn(list), render.mock.calls.length, isTriggerShown()]).toEqual(['a b c d', 2, true]);
  expect(focusedId()).toBe(list.getItems()[2].getId());
  // Row a has not been rendered again, yet its set size has to follow from 2 to 4 in the existing
  // element.
  expect(list.getItems()[0].getDomRef()?.getAttribute('aria-setsize')).toBe('4');
  await more();
  expect([shownIn(list), render.mock.calls.length, isTriggerShown()]).toEqual([
    'a b c d e',
    3,
    false,
  ]);
});

// The pages are a1 a2, then a3 b1, then c1, so the second one begins inside group a. Growing
// upwards, later rows come above earlier ones, yet a header still stands above its whole group: a
// has to end up over a3, not over a2.
it.each([
  ['Downwards', 'a a1 a2 a3 b b1 c c1'],
  ['Upwards', 'c c1 b b1 a a3 a2 a1'],
] as const)(
  'gives a group that goes on no second header, growing %s',
  async (growingDirection, expected) => {
    const { list } = await boundList(
      'a1 a2 a3 b1 c1',
      { ...GROWING, growingDirection },
      new Sorter('group', false, true),
    );
    await more();
    await more();
    expect(shownIn(list)).toBe(expected);
    // A full rendering has to give the same order as inserting page by page did.
    list.rerender();
    expect(shownIn(list)).toBe(expected);
  },
);

// Four rows are shown when the data changes, and that number is kept as far as there are entries:
// x pushes d out of the first four, while two entries give two rows.
it.each([
  ['an entry in the middle', 'a x b c d', 'a x b c'],
  ['fewer entries', 'b c', 'b c'],
  ['other entries', 'p q r s t', 'p q r s'],
])('follows the data to %s', async (_, names, expected) => {
  const { list, model } = await boundList('a b c d e', GROWING);
  await more();
  model.setData(entriesOf(names));
  await nextRendering();
  expect(shownIn(list)).toBe(expected);
});

it('follows the data when an application has read all entries meanwhile', async () => {
  const { list, model } = await boundList('a b c d e', GROWING);
  const binding = list.getBinding<ClientListBinding>('items')!;
  const shown: string[] = [];
  for (const names of ['b c d e', 'x b c d e']) {
    // Called without a range, getContexts reads every entry, which is more than the two rows
    // shown. The next change still has to be applied to those two: dropping a gives b c, then x in
    // its place gives x b.
    expect(binding.getContexts()).toHaveLength(binding.getLength());
    model.setData(entriesOf(names));
    await nextRendering();
    shown.push(shownIn(list));
  }
  expect(shown).toEqual(['b c', 'x b']);
});

it('regroups when the data changes, and starts with one page after sorting', async () => {
  const { list, model } = await boundList('a1 a2 b1', GROWING, new Sorter('group', false, true));
  await more();
  // All three entries are shown by now, so the new ones are too; a2 goes, and b2 joins the group
  // of b under its existing header.
  model.setData(entriesOf('a1 b1 b2'));
  await nextRendering();
  expect(shownIn(list)).toBe('a a1 b b1 b2');
  // Sorting goes back to the first page of two. The new sorter has no grouping, so the headers go
  // as well.
  list.getBinding<ClientListBinding>('items')!.sort(new Sorter('name', true));
  await nextRendering();
  expect(shownIn(list)).toBe('b2 b1');
});

it('heads a group with its present text, which may add up the rows', async () => {
  const group = (context: Context) => {
    const key = context.getProperty('group');
    const rows = (context.getModel().getProperty('/') as { group: string }[]).filter(
      (row) => row.group === key,
    );
    // The key stays b while the text goes from b:1 to b:2, so a header cannot be kept just because
    // its key is the same.
    return { key, text: `${key}:${rows.length}` };
  };
  const { list, model } = await boundList(
    'a1 b1',
    { growing: true },
    new Sorter('group', false, group),
  );
  model.setData(entriesOf('a1 b1 b2'));
  await nextRendering();
  expect(shownIn(list)).toBe('a:1 a1 b:2 b1 b2');
});

it.each([false, true])(
  'has one header for a day whose rows have a date each, growing %s',
  async (growing) => {
    const group = (context: Context) => {
      const text = context.getProperty('group');
      // Each call makes a new Date, so a1 and a2 have equal days in different objects. Comparing
      // keys by identity would put a header before each row.
      return { key: new Date(2027, 0, text === 'a' ? 1 : 2), text };
    };
    const { list, model } = await boundList(
      'a1 a2 b1',
      { growing },
      new Sorter('group', false, group),
    );
    expect(shownIn(list)).toBe('a a1 a2 b b1');
    const rows = list.getItems();
    model.setData(entriesOf('a1 a2 b1 b2'));
    await nextRendering();
    expect(shownIn(list)).toBe('a a1 a2 b b1 b2');
    // Index 0 is the header, so this is row a1. A growing list keeps its control through the
    // update; one that does not grow makes a new one.
    expect(list.getItems()[1] === rows[1]).toBe(growing);
  },
);

it('selects no rows of later pages by having selected all', async () => {
  const { list } = await boundList('a b c', { ...GROWING, mode: 'MultiSelect' });
  list.selectAll();
  await more();
  expect(selectedIn(list)).toBe('a b');
});

it('loads as many entries as are asked for', async () => {
  const { list } = await boundList('a b c d e f', GROWING);
  // Two rows and the three asked for make five. The threshold stays 2, so later pages keep their
  // size.
  list.requestItems(3);
  expect([shownIn(list), list.getGrowingThreshold()]).toEqual(['a b c d e', 2]);
  expect(() => list.requestItems(0)).toThrow(
    "The prerequisites to use 'requestItems' are not met.",
  );
});

it.each([
  ['Navigation', true],
  ['Edit', false],
] as const)('has Tab leave it from a new page in the mode %s: %s', async (keyboardMode, isLeft) => {
  const template = new CustomListItem({ content: new Input({ value: '{name}' }) });
  const items = { path: '/', template, templateShareable: false };
  // boundList spreads the settings last, so these items replace its own and each row holds an
  // input that Tab can reach.
  const { list } = await boundList('a b c d e', { ...GROWING, keyboardMode, items });
  byId('list-trigger').focus();
  await more();
  // In Navigation the focus goes to the element after the list, so that Tab leads out. In Edit it
  // stays on the first new row, from where Tab goes on to the input in it.
  key('TAB');
  // the key's own effect leads on from there
  expect(focusedId()).toBe(isLeft ? 'list-after' : list.getItems()[2].getId());
});

it('leads the arrow keys to its trigger, where Escape takes Space back', async () => {
  const { list } = await boundList('a b c', GROWING);
  list.focus();
  key('ARROW_DOWN');
  // Two rows are shown, so the second arrow goes past b to the trigger.
  key('ARROW_DOWN');
  expect(focusedId()).toBe('list-trigger');
  keyDown('SPACE');
  // Space takes effect when it is released. Escape in between cancels it, so the release loads
  // nothing, and the next full press loads c.
  key('ESCAPE');
  keyUp('SPACE');
  expect(shownIn(list)).toBe('a b');
  key('SPACE');
  expect(shownIn(list)).toBe('a b c');
});

it('waits for entries that are on their way, and can ask again when they fail to come', async () => {
  const { list } = await boundList('a b c', GROWING);
  const binding = list.getBinding<ClientListBinding>('items')!;
  // Stands for a read still under way: an empty result marked as requested, for one call. Taking
  // it for the real result would remove a and b.
  vi.spyOn(binding, 'getContexts').mockReturnValueOnce(Object.assign([], { dataRequested: true }));
  await more();
  expect([shownIn(list), byId('list-trigger').className]).toEqual([
    'a b',
    expect.stringContaining('BusyIndicatorVisible'),
  ]);
  // The event ends the waiting though no entry has come, so the trigger can be pressed again and
  // the next read reaches the real binding.
  binding.fireDataReceived();
  await nextRendering();
  await more();
  expect(shownIn(list)).toBe('a b c');
});

it('loads when its container is scrolled to the end, also while that renders', async () => {
  const { list } = await boundList('a b c d e', { ...GROWING, growingScrollToLoad: true });
  const box = new VBox('box', { items: list });
  const scroller = new ScrollEnablement(box, null, { vertical: true });
  await show(Object.assign(box, { getScrollDelegate: () => scroller }));
  // Fixed sizes decide what counts as the end: at 300 there are 1000 - 300 - 200 = 500 pixels left
  // below, at 790 just 10.
  Object.defineProperties(byId('box'), {
    scrollHeight: { value: 1000 },
    clientHeight: { value: 200 },
  });

  for (const [scrollTop, expected] of [
    [300, 'a b'],
    [790, 'a b c d'],
  ] as const) {
    byId('box').scrollTop = scrollTop;
    // Has the container render between the change of position and the scroll event.
    box.invalidate();
    await nextRendering();
    byId('box').dispatchEvent(new Event('scroll'));
    await nextRendering();
    expect([shownIn(list), isTriggerShown(), list.getSize()]).toEqual([expected, false, 5]);
  }
});

it('keeps its trigger where the container is as high as its rows, so that only the page around scrolls', async () => {
  const names = Array.from({ length: 60 }, (_, index) => `a${index}`).join(' ');
  const settings = { growing: true, growingThreshold: 50, growingScrollToLoad: true };
  const { list } = await boundList(names, settings);
  const box = new VBox('box', { items: list });
  const scroller = new ScrollEnablement(box, null, { vertical: true });
  await show(Object.assign(box, { getScrollDelegate: () => scroller }));
  // With both heights equal the container has nothing to scroll, so scrolling could never load the
  // ten entries left after the first fifty.
  Object.defineProperties(byId('box'), {
    scrollHeight: { value: 2500 },
    clientHeight: { value: 2500 },
  });
  // The sizes are set after the first rendering, so another one is needed for them to count.
  box.invalidate();
  await nextRendering();
  expect(isTriggerShown()).toBe(true);
});

it('goes on growing after a refresh that has brought no change', async () => {
  const { list } = await boundList('a b c', GROWING);
  list.refreshItems('Refresh');
  list.getBinding<ClientListBinding>('items')!.fireDataReceived();
  await nextRendering();
  await more();
  expect(shownIn(list)).toBe('a b c');
});

it('selects no other row when entries come before the one that the user has just selected', async () => {
  const settings = { growing: true, mode: 'MultiSelect' } as const;
  const { list, model } = await boundList(
    'a1 a2 a3 b1',
    settings,
    new Sorter('group', false, true),
  );
  // The header of group a is item 0, which makes item 3 the row of a3.
  const row = list.getItems()[3]!;
  row.focus();
  key('SPACE');
  expect(selectedIn(list)).toBe('a3');
  model.setData(entriesOf('a0 a1 a2 a3 b1'));
  await nextRendering();
  // a0 moves a3 from index 2 to 3 in the data. A selection held by its old path /2 would now be on
  // a2.
  expect([selectedIn(list), list.getSelectedContexts(true).map(String)]).toEqual(['a3', ['/3']]);
});

it('shows all entries when it stops growing', async () => {
  const { list } = await boundList('a b c', GROWING);
  list.setGrowing(false);
  await nextRendering();
  expect(shownIn(list)).toBe('a b c');
});
