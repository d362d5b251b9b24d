/*
 * Plays a user who presses, types and searches in a graph, and checks selection, focus and
 * buttons. Presses and keys go to the drawn page, and results are read from the graph or from the
 * log that `logSelection` fills with each selection event. An event reports what has changed, not
 * what is selected, so the log and the count from `selected` are checked side by side. Changes to
 * properties, buttons or bound data are flushed before the redrawn parts are read, because
 * elements found earlier may have been replaced.
 */
import { expect, it, vi } from 'vitest';
import { ActionButton } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/ActionButton.ts';
import type { Graph } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../../../support/gestures.ts';
import { platform } from '../../../../../support/platform.ts';
import { focusedId, page, wait } from '../../../../m/popups/page.ts';
import { lines, makeGraph, nodes, show } from './graphs.ts';

/** What `selectionChange` has reported, each time as the keys of nodes and the ends of lines. */
function logSelection(graph: Graph): string[] {
  // The list is handed out while still empty and grows with later events, so callers compare it
  // after their presses.
  const log: string[] = [];
  graph.attachSelectionChange((event) => {
    const items = event.getParameter('items') as (Node | { getFrom(): string; getTo(): string })[];
    log.push(
      items
        .map((item) => (item instanceof Node ? item.getKey() : item.getFrom() + item.getTo()))
        .join(' '),
    );
  });
  return log;
}

const selected = (graph: Graph) =>
  [...graph.getNodes(), ...graph.getLines()].filter((item) => item.getSelected()).length;
const node = (graph: Graph, name: string) => graph.getNodeByKey(name)!;
/**
 * Looked up at the time of the press, so that the element drawn at that moment is the one pressed.
 */
const wrapper = (graph: Graph, name: string) => node(graph, name).getDomRef('wrapper');

it('selects what is pressed, alone or with the Ctrl key besides others', async () => {
  const graph = await show(makeGraph({ nodes: nodes('abc'), lines: lines('ab bc') }));
  const log = logSelection(graph);
  const area = '.kawSuiteUiCommonsNetworkLineInvisibleWrapper';

  press(wrapper(graph, 'a'));
  press(wrapper(graph, 'b'), { ctrlKey: true });
  // The line is pressed on the invisible area that belongs to it.
  press(graph.getLines()[1].getDomRef()!.querySelector(area), { ctrlKey: true });
  expect([log, selected(graph)]).toEqual([['a', 'b', 'bc'], 3]);

  // With Ctrl, a selected node is let go. The press on c without Ctrl then drops a and bc and
  // takes c, all in one event, and a second press on c lets it go too.
  press(wrapper(graph, 'b'), { ctrlKey: true });
  press(wrapper(graph, 'c'));
  press(wrapper(graph, 'c'));
  expect([log.slice(3), selected(graph)]).toEqual([['b', 'a bc c', 'c'], 0]);
});

it('keeps to their nodes and groups what the user has selected and closed, whatever the service sends', async () => {
  // The names serve as keys through the bindings below, and they are what nodes and groups are
  // recognised by when new data comes.
  const entry = (name: string, status = '') => ({ name, status });
  const model = new JSONModel({
    nodes: ['a', 'b', 'c', 'd'].map((name) => entry(name)),
    groups: [entry('north')],
  });
  const graph = await show(
    makeGraph({
      models: model,
      nodes: {
        path: '/nodes',
        template: new Node({ key: '{name}', title: '{name}', status: '{status}', x: 0, y: 0 }),
      },
      groups: { path: '/groups', template: new Group({ key: '{name}' }) },
    }),
  );
  for (const name of ['b', 'c', 'd']) {
    press(wrapper(graph, name), { ctrlKey: true });
  }
  graph.getGroups()[0].setCollapsed(true);

  // one comes, one was changed, one is gone
  model.setData({
    nodes: [entry('new'), entry('a'), entry('b', 'Error'), entry('d')],
    groups: [entry('south'), entry('north')],
  });
  await platform.flush();
  // b has another status and d another place in the list, but both stay selected. The new node
  // stands where a was and must not inherit anything from its index.
  expect(graph.getNodes().map((each) => each.getSelected())).toEqual([false, false, true, true]);
  // north was first and is now second, and the closed state has to move along with it.
  expect(graph.getGroups().map((each) => each.getCollapsed())).toEqual([false, true]);
});

it('shows the buttons of a pressed node, unless the application prevents it', async () => {
  const onPress = vi.fn();
  const button = new ActionButton({ icon: 'kaw-icon://add', title: 'Add', press: onPress });
  const off = new ActionButton({ icon: 'kaw-icon://edit', title: 'Edit', enabled: false });
  const graph = await show(
    makeGraph({ nodes: [...nodes('a', { actionButtons: [button, off] }), ...nodes('b')] }),
  );
  // Reads the titles from the drawn buttons, so that a change counts once it has reached the
  // screen.
  const titles = () =>
    node(graph, 'a')
      .getEnabledActionButtons()
      .map((element) => element.querySelector('title')?.textContent);

  // The graph puts its own button for details before those of the application. The disabled one is
  // not in the list.
  press(wrapper(graph, 'a'));
  expect([node(graph, 'a').hasVisibleActionButtons(), titles()]).toEqual([
    true,
    ['Details', 'Add'],
  ]);
  // The press lands on a child of the button, as a real one would, and has to bubble up to be
  // noticed.
  press(node(graph, 'a').getEnabledActionButtons()[1].firstElementChild);
  expect(onPress).toHaveBeenCalledOnce();

  button.setTitle('More').setEnabled(false);
  await platform.flush();
  expect(titles()).toEqual(['Details']);

  // Preventing the event keeps the buttons of b away but not its selection. Those of a go
  // nevertheless, since another node was pressed.
  node(graph, 'b').attachPress((event) => event.preventDefault());
  press(wrapper(graph, 'b'));
  expect([node(graph, 'b').getSelected(), node(graph, 'b').hasVisibleActionButtons()]).toEqual([
    true,
    false,
  ]);
  expect(node(graph, 'a').hasVisibleActionButtons()).toBe(false);
});

it('finds elements by what is typed, or by the key of a suggestion', async () => {
  const graph = await show(
    makeGraph({
      nodes: [...nodes('ab'), ...nodes('c', { group: 'g' })],
      lines: lines('ab'),
      groups: [new Group({ key: 'g', title: 'Closed', collapsed: true, x: 0, y: 0 })],
    }),
  );
  const log = logSelection(graph);
  const { searchField } = graph._toolbar;
  // The line is proposed as well, because the title of one of its ends matches.
  graph._search.suggest('b');
  expect(searchField.getSuggestionItems().map((item) => item.getText())).toEqual([
    'Node b',
    '(Node a -> Node b)',
  ]);

  const [, line] = searchField.getSuggestionItems();
  // With the key of the suggestion the line itself is found. The next search, by title alone, lets
  // go of the line and selects b, which gives the entry "ab b".
  graph._search.search(line.getText(), line.getKey());
  graph._search.search('Node b');
  // c lies in a collapsed group, so this search finds nothing to select and leaves b as it was,
  // without an event.
  graph._search.search('Node c');
  expect(log).toEqual(['ab', 'ab b']);
  // An empty search lets go of b and takes the focus away.
  graph._search.search('');
  expect([log.at(-1), graph.getFocus()]).toEqual(['b', null]);

  // A search that the application prevents must select nothing by itself.
  graph.attachSearch((event) => event.preventDefault());
  graph._search.search('Node a');
  expect(selected(graph)).toBe(0);
});

it('leads the keys from element to element and over their buttons', async () => {
  const graph = await show(makeGraph({ nodes: [...nodes('ab'), ...nodes('c', { x: 0, y: 90 })] }));
  // Names the focused item and, if there is one, its button: by the last part of the id for an
  // element, or by the plain name that groups use. No focus gives an empty string.
  const at = () => {
    const { item, button } = graph.getFocus() ?? {};
    const name = item instanceof Node ? item.getKey() : item && 'group';
    return [name, button instanceof Element ? button.id.split('-').at(-1) : button]
      .filter(Boolean)
      .join(' ');
  };
  graph.focus();
  const walk = (...names: Parameters<typeof key>[0][]) =>
    names.map((name) => {
      key(name);
      return at();
    });

  // c stands in a second row below a. The right arrow goes on from b to that row, while END stops
  // at b, the last one in the row of a.
  expect(walk('TAB', 'ARROW_RIGHT', 'ARROW_RIGHT', 'ARROW_UP', 'END')).toEqual([
    'a',
    'b',
    'c',
    'a',
    'b',
  ]);
  // ENTER opens the buttons of b, and the next TAB goes there before it reaches c. After the last
  // element the focus leaves the graph.
  expect(walk('ENTER', 'TAB', 'TAB', 'TAB')).toEqual(['b', 'b actionDetail', 'c', '']);
  graph.focus();
  // Backwards the same way holds, so b is entered by its button and not by the node itself.
  key('TAB', undefined, { shiftKey: true });
  key('TAB', undefined, { shiftKey: true });
  expect(at()).toBe('b actionDetail');

  // There are no lines here, so the count of 3 is the nodes. The same keys pressed again let go of
  // them.
  key('A', undefined, { ctrlKey: true });
  expect(selected(graph)).toBe(3);
  key('A', undefined, { ctrlKey: true });
  expect(selected(graph)).toBe(0);
});

it('walks over the buttons of a group, and presses them', async () => {
  const graph = await show(
    makeGraph({
      nodes: nodes('a', { group: 'g', selected: true, y: 50 }),
      groups: [new Group({ key: 'g', headerCheckBoxState: 'Checked', x: 0, y: 0 })],
    }),
  );
  const log = logSelection(graph);
  const [group] = graph.getGroups();
  const checked = vi.fn();
  group.attachHeaderCheckBoxPress((event) => checked(event.getParameter('checked')));
  // Keeps the graph from doing what it would do by itself when the details of the group are asked
  // for.
  group.attachShowDetail((event) => event.preventDefault());
  graph.focus();

  key('TAB');
  key('TAB');
  // Two steps with TAB have led to the check box. SPACE turns Checked off, and the press on the
  // box turns it on again, which gives false and then true.
  key('SPACE');
  press(group.getDomRef('checkbox'));
  expect([checked.mock.calls, group.getHeaderCheckBoxState()]).toEqual([
    [[false], [true]],
    'Checked',
  ]);

  key('TAB');
  key('TAB');
  expect(graph.getFocus()!.button).toBe('collapse');
  key('ENTER');
  await platform.flush();
  // Closing the group also drops the selection of a, hence the single entry. The focus must
  // survive the redrawing and stay on the button that was pressed.
  expect([group.getCollapsed(), log, graph.getFocus()!.button]).toEqual([true, ['a'], 'collapse']);
  expect(node(graph, 'a').getDomRef()).toBeNull();
});

it('has a check box in the header of a node, which presses nothing else', async () => {
  const graph = await show(makeGraph({ nodes: nodes('ab', { headerCheckBoxState: 'Unchecked' }) }));
  const log = logSelection(graph);
  const [a, b] = graph.getNodes();
  // The box lies inside the node, so its press must not count as a press on the node too; the
  // empty log shows that.
  press(a.getDomRef('checkbox'));
  b.setHeaderCheckBoxState('Checked');
  await platform.flush();
  expect([a.getHeaderCheckBoxState(), b._getHeaderCheckbox().getSelected(), log]).toEqual([
    'Checked',
    true,
    [],
  ]);
});

// Without the button for details, the one added by the application comes first, at index 0.
it('keeps the focus on what is drawn anew by itself, and shows changed buttons', async () => {
  const buttons = [new ActionButton({ title: 'Add' }), new ActionButton({ title: 'Off' })];
  const graph = await show(
    makeGraph({
      nodes: nodes('ab', { showDetailButton: false }),
      lines: lines('ab', { actionButtons: [buttons[1]] }),
    }),
  );
  const [a, b] = graph.getNodes();
  a.addActionButton(buttons[0]);
  await platform.flush();
  // The class names differ with the kind of element, so a part of the name is looked for.
  const marked = () =>
    document.querySelector('[class*="ElementFocused"], [class*="ActionButtonFocused"]')?.id;

  press(wrapper(graph, 'a'));
  // A new status draws the node anew, and the mark of the focus has to be set again on the fresh
  // element.
  a.setStatus('Error');
  await platform.flush();
  expect(marked()).toBe(a.getId());

  key('TAB');
  // The changed title replaces the button. The focus has to point to the new element, as the old
  // one would no longer lead anywhere.
  buttons[0].setTitle('More');
  await platform.flush();
  expect([marked(), graph.getFocus()!.button]).toEqual([
    a.getEnabledActionButtons()[0].id,
    a.getEnabledActionButtons()[0],
  ]);

  const [line] = graph.getLines();
  press(line.getDomRef()!.querySelector('.kawSuiteUiCommonsNetworkLineInvisibleWrapper'));
  buttons[1].setTitle('Changed');
  await platform.flush();
  expect(line._getEnabledActionButtons()[0].title).toBe('Changed');

  graph.setFocus({ item: a });
  // b is the neighbour to the right, but a hidden node must not take the focus.
  b.setHidden(true);
  key('ARROW_RIGHT');
  expect(graph.getFocus()!.item).not.toBe(b);
});

it('leaves the focus where the user goes while a tooltip is open', async () => {
  const graph = await show(makeGraph({ nodes: nodes('a', { description: 'All about it' }) }));
  press(wrapper(graph, 'a'));
  graph._tooltip.openDetail({ item: node(graph, 'a') });
  await wait(50);
  press(page.opener);
  // The focus is moved by hand after the press, so that it is already outside when the tooltip
  // closes.
  page.opener.focus();
  await vi.waitFor(() => expect(graph._tooltip._getDetails().isOpen()).toBe(false));
  // Waits on after the closing, so that a focus given back late would still be noticed.
  await wait(400);
  expect(focusedId()).toBe('opener');
});

it('proposes what there is although the user typed before it was, and finds groups by their keys', async () => {
  const graph = makeGraph({
    nodes: [...nodes('a'), ...nodes('b', { group: 'a' })],
    groups: [new Group({ key: 'a', title: 'Group', x: 0, y: 0 })],
  });
  // This call comes before anything is drawn. It must not leave behind an empty list that the same
  // text would get again later.
  graph._search.suggest('g');
  await show(graph);
  graph._search.suggest('g');
  const items = graph._toolbar.searchField.getSuggestionItems();
  const suggestionItem = items.find((item) => item.getText() === 'Group')!;
  // A node and the group share the key "a", so the suggestion has to lead to the right kind of
  // element and not just to the first match.
  graph._toolbar.searchField.fireSearch({ query: 'Group', suggestionItem });
  expect(graph.getFocus()!.item).toBe(graph.getGroups()[0]);
});
