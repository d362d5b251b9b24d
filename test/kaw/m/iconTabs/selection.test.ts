/*
 * Checks which tab is selected, which one the strip marks and which content shows, after user
 * actions, changes of key and changes to the tabs. The state() triple holds the selected key, the
 * marked tab and the content, and these can differ: a sub-tab is marked through its parent, and a
 * collapsed bar keeps its key. The events list pairs the old and the new key, as in 'a>b', and
 * stays empty where the selection is repaired without the user.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { IconTabFilter } from '../../../../src/kaw/m/IconTabFilter.ts';
import { IconTabHeader } from '../../../../src/kaw/m/IconTabHeader.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, mouse, press, type } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { parse, place, rows, rowTexts, showBar } from './tabs.ts';

it('selects by pointer and keys, and collapses at a press on the selected tab', async () => {
  const { tab, state, events } = await showBar('a|bc');
  expect(state()).toEqual(['a', 'a', 'about a']);

  press(tab('b').getDomRef('text'));
  expect(state()).toEqual(['b', 'b', 'about b']);
  key('ENTER');
  // Collapsing clears the mark and the content but not the key, so the next SPACE can open b
  // again. Both directions are reported as 'b>b'.
  expect(state()).toEqual(['b', '', '']);
  key('SPACE');
  expect(state()).toEqual(['b', 'b', 'about b']);
  key('ENTER');
  key('ARROW_RIGHT');
  key('ENTER');
  expect(state()).toEqual(['c', 'c', 'about c']);
  expect(events).toEqual(['a>b', 'b>b', 'b>b', 'b>b', 'b>c']);
});

it('selects through the icon, and renders only the strip for a count', async () => {
  const { bar, tab, state } = await showBar('abc', { content: new Text({ text: 'shared' }) });
  // Without content of its own, b shows the content of the bar.
  tab('b').setIcon('kaw-icon://decline').destroyContent();
  tab('c').setEnabled(false);
  await platform.flush();
  press(tab('b').getDomRef('icon'));
  press(tab('c'));
  expect(state()).toEqual(['b', 'b', 'shared']);

  const rendering = vi.spyOn(bar, 'onBeforeRendering');
  tab('b').setCount('5');
  await platform.flush();
  expect([tab('b').getDomRef('count')?.textContent, rendering.mock.calls]).toEqual(['5', []]);
  // The disabled c cannot be selected but still counts as a position.
  expect(tab('c').getDomRef()?.getAttribute('aria-posinset')).toBe('3');
});

it('saves what is being typed into a tab that the page turns, and leaves a field that stays to its user', async () => {
  const { bar, tab } = await showBar('abc');
  const [own, shared] = [new Input(), new Input()];
  tab('a').addContent(own);
  // b and c now both show the bar's content, so switching between them leaves the shared field on
  // the page.
  tab('b').destroyContent();
  tab('c').destroyContent();
  bar.addContent(shared).invalidate();
  await platform.flush();
  own.focus();
  type('Ring twice');
  bar.setSelectedKey('b');
  // The property is read, not the field in the page: it gets the typed text only when the value is
  // committed, here because own leaves the page with a.
  expect(own.getProperty('value')).toBe('Ring twice');

  shared.focus();
  type('Ring');
  bar.setSelectedKey('c');
  // The shared field stays between b and c, so its text is not committed yet; going to a takes it
  // off the page and saves 'Ring'.
  expect(shared.getProperty('value')).toBe('');
  bar.setSelectedKey('a');
  expect(shared.getProperty('value')).toBe('Ring');
});

it('keeps its key in a model, over new rows', async () => {
  const model = new JSONModel({ key: 'b', tabs: [{ key: 'a' }, { key: 'b' }] });
  const template = new IconTabFilter({ key: '{key}', text: '{key}' });
  const items = { path: '/tabs', template, templateShareable: false };
  const { tab, state, events } = await showBar('', { models: model, selectedKey: '{/key}', items });
  expect(state()).toEqual(['b', 'b', '']);

  press(tab('a'));
  // The selection is written back through the binding, so the rows that replace the old ones are
  // matched against 'a' and not the initial 'b'.
  expect(model.getProperty('/key')).toBe('a');
  model.setProperty('/tabs', [{ key: 'x' }, { key: 'y' }, { key: 'a' }]);
  await platform.flush();
  expect(state()).toEqual(['a', 'a', '']);
  model.setProperty('/key', 'y');
  // A key set in the model moves the selection without an event; the only one comes from the
  // press.
  expect([state(), events]).toEqual([['y', 'y', ''], ['b>a']]);

  // a list that the tabs filter still follows the key when they come again
  const tabs = model.getProperty('/tabs');
  model.setProperty('/tabs', []);
  await platform.flush();
  expect(model.getProperty('/key')).toBe('y');
  model.setProperty('/tabs', tabs);
  await platform.flush();
  expect(state()).toEqual(['y', 'y', '']);
});

// The successor is sought from the place of the removed tab. If b goes while its sub-tab x is
// selected, c follows, and if the only tab goes, the key stays with nothing marked.
it.each([
  ['the next', 'abc', 'b', 'b', ['c', 'c', 'about c']],
  ['the new last', 'abc', 'c', 'c', ['b', 'b', 'about b']],
  ['the next, for a sub-tab', 'ab(x)c', 'x', 'b', ['c', 'c', 'about c']],
  ['nobody', 'a', 'a', 'a', ['a', '', '']],
])('passes the selection of a removed tab to %s', async (_, outline, selectedKey, gone, after) => {
  const { tab, state, events } = await showBar(outline, { selectedKey });
  tab(gone).destroy();
  await platform.flush();
  expect([state(), events]).toEqual([after, []]);
});

it('repairs the selection also where the aggregation is changed by its name', async () => {
  const { header, tab, state } = await showBar('abcd', { selectedKey: 'b' });
  header.removeAggregation('items', tab('b'));
  await platform.flush();
  expect(state()).toEqual(['c', 'c', 'about c']);

  // With c gone and d disabled there is no usable tab behind, so the selection goes back to a.
  tab('d').setEnabled(false);
  tab('c').destroy();
  await platform.flush();
  expect(state()).toEqual(['a', 'a', 'about a']);
});

it('keeps the default of a tap on a part without an id', async () => {
  const { tab } = await showBar('ab');
  const parts = [tab('b').getDomRef('text'), tab('a').getDomRef()?.lastElementChild];
  expect(parts.map((part) => mouse('click', part).defaultPrevented)).toEqual([true, false]);
});

it('goes from end to end with the page keys', async () => {
  const { tab } = await showBar('abc');
  tab('a').focus();
  key('PAGE_DOWN');
  expect(document.activeElement).toBe(tab('c').getDomRef());
});

it('falls back to the first visible tab in a bar, and to none alone', async () => {
  const { tab, state } = await showBar('ab', { selectedKey: 'unknown' });
  expect(state()).toEqual(['a', 'a', 'about a']);
  tab('a').setVisible(false);
  await platform.flush();
  expect(state()).toEqual(['b', 'b', 'about b']);

  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const header = await place(new IconTabHeader({ items: parse('aba') }));
  // Without a bar around it, the header takes no substitute for an unknown key.
  expect(header.setSelectedKey('unknown').oSelectedItem).toBeUndefined();
  expect(header.setSelectedKey('').oSelectedItem).toBe(header.getItems()[0]);
  // The duplicate is reported once, not again with each change of the key.
  expect(warning).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("duplicate key 'a'"));
});

it('shows the next tab while the selected one is disabled, and stays there with who types', async () => {
  const { tab, state } = await showBar('abc');
  const field = new Input();
  tab('b').addContent(field);
  const enable = async (isEnabled: boolean) => {
    tab('a').setEnabled(isEnabled);
    await platform.flush();
    return state();
  };
  // The key stays 'a' while b stands in, which is what lets the selection return once a is
  // enabled.
  expect(await enable(false)).toEqual(['a', 'b', 'about b']);
  expect(await enable(true)).toEqual(['a', 'a', 'about a']);
  await enable(false);
  field.focus();
  // With the focus in b's field, going back would take the field from its user, so b becomes the
  // real selection and the key changes too.
  expect(await enable(true)).toEqual(['b', 'b', 'about b']);
});

it('marks no other tab for a disabled one where all share their content, as a list that the tabs filter', async () => {
  const { tab, state } = await showBar('ab', { content: new Text({ text: 'shared' }) });
  tab('a').setEnabled(false).destroyContent();
  tab('b').destroyContent();
  await platform.flush();
  // The shared content is on show whichever tab is marked, so b does not stand in for a.
  expect(state()).toEqual(['a', '', 'shared']);
});

it('offers the sub-tabs of a tab that has nothing to show', async () => {
  const { tab, state, events } = await showBar('a(xy)b');
  tab('a').destroyContent();
  tab('y').setCount('5').addItem(parse('z')[0]);
  await platform.flush();
  // With nothing of its own to show, a passes the selection to its first sub-tab x but stays
  // marked as its parent.
  expect(state()).toEqual(['x', 'a', 'about x']);

  press(tab('a'));
  await platform.flush();
  expect([rowTexts(), document.activeElement]).toEqual(['xy (5)z', rows()[0]]);
  // x and y are the top level of this list; only z, a sub-tab of y, is indented.
  expect(rows().map((row) => row.style.paddingLeft)).toEqual(['', '', '0.5rem']);
  key('END');
  key('ENTER');
  await platform.flush();
  expect([state(), events, rowTexts()]).toEqual([['z', 'a', 'about z'], ['x>z'], '']);

  // Opened again, the list puts the focus on the selected row z, not on the first.
  key('ARROW_DOWN', tab('a'));
  await platform.flush();
  expect(document.activeElement?.textContent).toBe('z');
});
