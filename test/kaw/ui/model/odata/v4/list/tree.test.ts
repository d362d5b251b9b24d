/*
 * Checks single situations of a hierarchical list in which expanding, creating, moving, deleting
 * and reading overlap, fail or come in an unexpected order. Most tests open one small tree, start
 * some work, and then let the answers through, either all at once with a flush or a few at a time
 * with a held network. Rows are compared as name and level, so "b2" is node b on the second level.
 * Changes by other users are made directly in the store, past the list. The last group of tests
 * uses 300 nodes and a viewer with few rows, so that pages and their borders matter.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { HeldNetwork } from '../../../../../../support/HeldNetwork.ts';
import { ListViewer } from '../../../../../../support/ListViewer.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { platform } from '../../../../../../support/platform.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The work has to be started already. It is awaited beside the flush that answers its requests;
 * awaited alone, it would not come to an end.
 */
async function finish<T>(work: PromiseLike<T>): Promise<T> {
  const [result] = await Promise.all([work, platform.flush()]);
  return result;
}

/** Shows the tree "a(b(c) d) e". */
async function openTree(expandTo = 1, updateGroupId = '$auto') {
  // The default group sends changes by itself. Tests that need unsaved nodes pass 'later', which
  // goes out with submitBatch.
  const service = openAggregation({ autoExpandSelect: true, updateGroupId });
  const { model, store } = service;
  store.nodes = Object.entries({ a: '', b: 'a', c: 'b', d: 'a', e: '' }).map(([ID, parent]) => ({
    ID,
    Name: ID,
    ...(parent && { parent }),
  }));
  const list = model.bindList('/Nodes', null, [], [], {
    $select: 'Name',
    $$aggregation: { hierarchyQualifier: 'Tree', expandTo },
  });
  const show = () => list.getContexts(0, 20);
  list.attachRefresh(show).attachChange(show).initialize();
  await platform.flush();

  return {
    ...service,
    list,
    /** By name and level. */
    rows: () =>
      list.aContexts.map((row) =>
        ['Name', '@$zt5.node.level'].map((path) => row!.getProperty(path)).join(''),
      ),
    // Looks only among the rows in view and gives undefined for others, in spite of the type; some
    // tests use that to see whether a node is shown.
    find: (name: string): Context =>
      list.aContexts.find((row) => row!.getProperty('Name') === name)!,
    create: (parent: Context) => list.create({ Name: 'new', '@$zt5.node.parent': parent }),
  };
}

it.each<[string, (node: Context, failures: number[]) => unknown, string[]]>([
  ['that cannot be read', (_node, failures) => failures.push(0, 500), ['a1', 'e1']],
  ['that is closed at once', (node) => node.collapse(), ['a1', 'e1']],
  ['that is being deleted', (node) => node.delete(), ['e1']],
])('a new node leaves with the level %s', async (_what, end, expected) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { rows, find, create, failures } = await openTree();
  // Not awaited, so that the new node is created while the children of "a" are still on their way.
  const expansion = find('a').expand();
  // One of the cases makes the expansion fail, and a rejection nobody handles would fail the run.
  expansion.catch(() => {});
  create(find('a'));
  end(find('a'), failures);
  await platform.flush();
  expect(rows()).toEqual(expected);
});

it('further rows come while new nodes wait for the user to save those above them', async () => {
  const { list, create, model, store, rows } = await openTree(2, 'later');
  for (let index = 0; index < 30; index++) {
    store.nodes.push({ ID: `n${index}`, Name: `n${index}` });
  }
  list.refresh();
  await platform.flush();
  const above = list.create({ Name: 'above' });
  create(above);
  // Two new rows, then a, b, d, e and 30 more make 36 rows. Asked from 20 on, the list has to end
  // with n29 at index 35; if the unsaved rows were not counted correctly, the last row would be
  // another.
  const reading = finish(list.requestContexts(20, 20));
  expect((await reading).map((row) => row.getProperty('Name')).at(-1)).toBe('n29');

  // The child can only be created once its parent exists, yet one submit has to save both.
  await finish(model.submitBatch('later'));
  expect(rows().slice(0, 3)).toEqual(['above1', 'new2', 'a1']);
});

it('a tree is read again when a node turns out to be elsewhere by now', async () => {
  const { rows, find, store } = await openTree();
  // The list still has "e" as a root while the service returns it below "a". It must not show
  // twice.
  store.nodes.find(({ ID }) => ID === 'e')!.parent = 'a';
  await finish(find('a').expand());
  expect(rows()).toEqual(['a1', 'b2', 'd2', 'e2']);
});

it('a node that is read again by itself stays where it is', async () => {
  const { rows, find, store } = await openTree(2);
  store.nodes[0]!.Name = 'A';
  // Reads the one row, not the tree: the new name arrives, and the rows below and behind keep
  // their places.
  await finish(find('a').requestSideEffects(['']));
  expect(rows()).toEqual(['A1', 'b2', 'd2', 'e1']);
  // Closing, deleting behind and opening again would bring wrong rows if the read had upset the
  // positions.
  find('A').collapse();
  await finish(find('e').delete());
  await finish(find('A').expand());
  expect(rows()).toEqual(['A1', 'b2', 'd2']);
});

it('a node leaves also when the tree was read again before it was deleted', async () => {
  const { rows, find, list } = await openTree();
  // The function chooses which waiting request is answered next: below - 1 takes the latest, 0 the
  // one that has waited longest.
  const latestFirst = new HeldNetwork((below) => below - 1);
  find('a').delete();
  // Answers nothing yet, but gets the deletion under way before the filter causes a new read.
  await latestFirst.letThrough(0);
  list.filter(new Filter('Name', 'NE', 'x'));
  await latestFirst.letThrough(2);
  // The tree read meanwhile still has "a", because the deletion is answered last. Its end has to
  // find the node in the new rows and not in those it started with.
  expect(rows()).toEqual(['a1', 'e1']);
  await latestFirst.finish();
  expect([rows(), list.getLength()]).toEqual([['e1'], 1]);
});

it.each<[string, (node: Context) => Promise<unknown>]>([
  ['moved', (node) => node.move({ parent: node.getParent() })],
  ['renamed', (node) => node.setProperty('Name', 'D')],
  ['read', () => Promise.resolve()],
])(
  'a node that was just %s is deleted for good, though it has left the view meanwhile',
  async (_how, change) => {
    const { rows, find } = await openTree();
    await finish(find('a').expand());
    const network = new HeldNetwork(() => 0);
    const node = find('d');
    change(node).catch(() => {});
    // One answer is let through before the deletion starts, so that the two overlap at a fixed
    // point.
    await network.letThrough(1);
    const deletion = node.delete();
    // Takes "d" out of view while its deletion is under way. Opened again, "a" must not bring it
    // back from what was kept.
    find('a').collapse();
    await network.finish();
    await deletion;
    await Promise.all([find('a').expand(), network.finish()]);
    expect(rows()).toEqual(['a1', 'b2', 'e1']);
  },
);

it.each([
  ['before', 0],
  ['after', 2],
])(
  'a node that was closed above another comes back with what that has been opened for, %s the answer',
  async (_when, answers) => {
    const { rows, find } = await openTree();
    await finish(find('a').expand());
    const network = new HeldNetwork(() => 0);
    const expansion = find('b').expand();
    await network.letThrough(0);
    find('a').collapse();
    // With 0, "a" is opened again before the children of "b" have come, with 2 afterwards. In both
    // cases c3 has to be there in the end.
    await network.letThrough(answers);
    find('a').expand();
    await network.finish();
    await expansion;
    expect(rows()).toEqual(['a1', 'b2', 'c3', 'd2', 'e1']);
  },
);

it.each([1, 2, 9])(
  'an unsaved node is there again when the one above it is opened, though the tree was read meanwhile: %i',
  async (expandTo) => {
    const { list, create, model, rows, find } = await openTree(expandTo, 'later');
    // With one level "a" is still closed; with 2 or 9 it is open from the start.
    if (!find('a').isExpanded()) {
      await finish(find('a').expand());
    }
    const node = create(find('a'));
    const former = rows();
    find('a').collapse();
    // The group is named so that the read goes out now, while the new node stays unsaved in
    // 'later'.
    await finish(list.getHeaderContext()!.requestSideEffects([''], '$auto'));
    await finish(find('a').expand());
    // The same context has to return, not just a row of that name, as others may hold on to it.
    expect([rows(), find('new') === node]).toEqual([former, true]);
    await finish(model.submitBatch('later'));
    expect(rows()).toEqual(former);
  },
);

it.each([1, 2, 9])(
  'what is not saved yet is there again after all below the node was closed, of levels: %i',
  async (expandTo) => {
    const { create, model, rows, find } = await openTree(expandTo, 'later');
    if (!find('a').isExpanded()) {
      await finish(find('a').expand());
    }
    // With 9 levels "b" is open and takes the new node; otherwise it goes below "a". So an unsaved
    // node is tried at both depths.
    create(find('b').isExpanded() ? find('b') : find('a'));
    find('d')
      .setProperty('Name', 'typed')
      .catch(() => {});
    const former = rows();
    find('a').collapse(true);
    await finish(find('a').expand());
    // Closing all below "a" has closed "b", too, so a node created there needs one more expansion.
    if (!find('new')) {
      await finish(find('b').expand());
    }
    expect(rows()).toEqual(former);
    await finish(model.submitBatch('later'));
    expect(rows()).toContain('typed2');
  },
);

it.each([1, 2, 9])(
  'new nodes below one another can be closed all at once: %i',
  async (expandTo) => {
    const { create, model, rows, find, list } = await openTree(expandTo, 'later');
    if (!find('a').isExpanded()) {
      await finish(find('a').expand());
    }
    // Both new nodes are named "new", so the upper one is kept here instead of being looked up by
    // name.
    const parent = create(find('a'));
    create(parent);
    const former = rows();
    find('a').collapse(true);
    expect(rows()).toEqual(['a1', 'e1']);
    await finish(list.getHeaderContext()!.requestSideEffects([''], '$auto'));
    await finish(find('a').expand());
    await finish(parent.expand());
    // Only "a" and the two new nodes are compared, because "b" was open with 9 levels and has been
    // closed together with the rest.
    expect(rows().slice(0, 3)).toEqual(former.slice(0, 3));
    parent.collapse(true);
    await finish(parent.expand(true));
    expect(rows().slice(0, 3)).toEqual(former.slice(0, 3));
    await finish(model.submitBatch('later'));
    expect(model.hasPendingChanges()).toBe(false);
  },
);

it('a new node that is taken back does not come back with its siblings', async () => {
  const { rows, find, list, model } = await openTree(2);
  const created = list.create({ Name: 'new', '@$zt5.node.parent': find('a') });
  // Taking the node back rejects this promise, and that is expected here.
  created.created()!.catch(() => {});
  // The node is hidden when it is taken back, so it has to disappear from what is kept for "a" and
  // not only from the visible rows.
  find('a').collapse();
  model.resetChanges();
  await finish(find('a').expand());
  expect(rows()).toEqual(['a1', 'b2', 'd2', 'e1']);
});

it('a new node comes with a tree that could not be read before', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { list, rows } = await openTree();
  const network = new HeldNetwork(() => 0);
  list.setAggregation({ hierarchyQualifier: 'Tree', expandTo: 2 });
  list
    .getHeaderContext()!
    .requestSideEffects([''])
    .catch(() => {});
  await network.letThrough(0);
  // Created while the read is held back, so there are no rows of the new tree yet to which it
  // could be added.
  list.create({ Name: 'new' });
  network.trouble = 20;
  await network.finish();

  network.trouble = 0;
  // Asks for the rows again now that requests succeed. The new node stands above a tree with the
  // two levels set before the failure.
  list.getContexts(0, 20);
  await network.finish();
  expect(rows()).toEqual(['new1', 'a1', 'b2', 'd2', 'e1']);
});

it('a node that is saved while its tree is read is told as saved, and has its data', async () => {
  const { list, rows } = await openTree(2);
  const network = new HeldNetwork(() => 0);
  const saved: string[] = [];
  // Reads the name during the event, so the data must be in place by then. The array also shows if
  // the event comes twice.
  list.attachCreateCompleted((event) => {
    const { context, success } = event.getParameters() as { context: Context; success: boolean };
    saved.push(`${context.getProperty('Name')} ${success}`);
  });
  list.refresh();
  // The creation falls between the first answer and the rest of the refresh.
  await network.letThrough(1);
  list.create({ Name: 'new' });
  await network.finish();
  expect([saved, rows()]).toEqual([['new true'], ['new1', 'a1', 'b2', 'd2', 'e1']]);
});

it('new nodes keep their order when the tree could not be read again', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { list, rows } = await openTree(2, 'later');
  const network = new HeldNetwork(() => 0);
  const create = (name: string) =>
    list
      .create({ Name: name }, true)
      .created()!
      .catch(() => {});
  create('first');
  const reading = list.getHeaderContext()!.requestSideEffects([''], '$auto');
  await network.letThrough(0);
  // One new node is older than the read and one younger. The later one belongs on top, also when
  // the failed read is undone.
  create('second');
  network.trouble = 20;
  // The expectation is attached before the failure comes; afterwards the rejection would already
  // count as unhandled.
  await Promise.all([expect(reading).rejects.toThrow(), network.letThrough(20)]);
  expect(rows()).toEqual(['second1', 'first1', 'a1', 'b2', 'd2', 'e1']);
});

it('a tree that is read twice shows the second answer, though the first read has failed', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { list, rows, store } = await openTree(2);
  const network = new HeldNetwork(() => 0);
  const readAgain = () => list.getHeaderContext()!.requestSideEffects(['']);
  store.nodes.push({ ID: 'f', Name: 'f', parent: 'a' });
  const first = readAgain();
  await network.letThrough(0);
  // Starts before the first read has failed. That failure must not restore the old rows over the
  // second answer, which is the one with "f".
  const second = readAgain();
  network.trouble = 20;
  await Promise.all([expect(first).rejects.toThrow(), network.letThrough(1)]);
  network.trouble = 0;
  await Promise.all([second, network.finish()]);
  expect(rows()).toEqual(['a1', 'b2', 'd2', 'f2', 'e1']);
});

it.each<[string, string, (node: Context) => unknown, string[]]>([
  ['opened', 'b', (node) => node.expand(), ['a1', 'b2', 'c3', 'd2', 'e1']],
  ['closed', 'a', (node) => node.collapse(), ['a1', 'e1']],
  ['deleted', 'b', (node) => node.delete(), ['a1', 'd2', 'e1']],
])('a node can be %s after a refresh that has failed', async (_what, name, change, expected) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { list, rows, find, failures } = await openTree(2);
  // Taken before the refresh and used after it, so contexts have to survive a read that fails.
  const node = find(name);
  failures.push(500);
  await expect(finish(list.requestRefresh())).rejects.toThrow('Refused');
  // Collapsing gives no promise, so the result is wrapped for finish.
  await finish(Promise.resolve(change(node)));
  expect(rows()).toEqual(expected);
});

it('a node that moves before another is placed there in the same batch', async () => {
  const { find, rows } = await openTree(2);
  const network = new HeldNetwork(() => 0);
  const changes = [find('d').setProperty('Name', 'D')];
  await network.letThrough(0);
  // it waits for the new name, and the other change for it
  changes.push(find('D').move({ parent: null, nextSibling: find('e') }));
  // Starts while the move is waiting, so a rename of another node must neither overtake it nor get
  // lost.
  changes.push(find('b').setProperty('Name', 'B'));
  await network.finish();
  await Promise.all(changes);
  expect(rows()).toEqual(['a1', 'B2', 'D1', 'e1']);
  // Thrown at once and not as a rejected promise, which is why the call is wrapped in a function.
  expect(() => find('a').move({ parent: find('a') })).toThrow('Unsupported parent context');
});

it('the other nodes stay in view when one is deleted while the tree is read again', async () => {
  const { model } = await openTree();
  const list = model.bindList('/Nodes', null, [], [], {
    $$aggregation: { hierarchyQualifier: 'Tree', expandTo: 2 },
  });
  // Has to be set before the viewer reads, since the list then reports what has changed between
  // two reads.
  list.enableExtendedChangeDetection(false);
  const viewer = new ListViewer(list, 20);
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const [, b, d] = viewer.contexts as Context[];
  const changes = [d!.move({ parent: null }), b!.delete()];
  await network.letThrough(2);
  expect(viewer.takeEvents()).toContain('change Remove');
  // More data is still requested at this point, yet the three remaining nodes are already there
  // and the view is not empty.
  expect([viewer.contexts.dataRequested, viewer.ids]).toEqual([true, ['a', 'd', 'e']]);
  await Promise.all([...changes, network.finish()]);
  expect(viewer.ids).toEqual(['a', 'd', 'e']);
});

it.each([
  ['b', 4, ['a', 'd']],
  ['a', 3, []],
])(
  'the nodes below "%s" leave with it, though those behind are still to come',
  async (name, length, expected) => {
    const { model } = await openTree();
    const list = model.bindList('/Nodes', null, [], [], {
      $$aggregation: { hierarchyQualifier: 'Tree', expandTo: 3 },
    });
    list.enableExtendedChangeDetection(false);
    // The rows are a, b, c, d, e. Four of them leave out "e", so without b and c just a and d are
    // known; three hold only "a" and what is below it, so nothing is left until "e" arrives.
    const viewer = new ListViewer(list, length);
    await platform.flush();
    const network = new HeldNetwork(() => 0);
    const node = viewer.contexts[viewer.ids.indexOf(name)] as Context;
    const deletion = node.delete();
    await network.letThrough(2);
    // without a difference the control goes on showing what it has
    const seen = [viewer.ids, !!viewer.contexts.diff];
    await Promise.all([deletion, network.finish()]);
    expect(seen).toEqual([expected, true]);
    expect(viewer.ids).toEqual([...expected, 'e']);
  },
);

it('a node leaves that is deleted without the tree', async () => {
  const { model, rows } = await openTree(2);
  // Spied on after the tree was opened, so the requests for that do not count.
  const send = vi.spyOn(platform.network, 'send');
  await finish(model.delete("/Nodes('b')"));
  expect(rows()).toEqual(['a1', 'd2', 'e1']);
  // A single send means that the tree removes the row by itself and is not read again.
  expect(send).toHaveBeenCalledOnce();
});

it('the number of nodes follows deletions, also of one that the tree has never read', async () => {
  const { model, urls } = await openTree();
  const list = model.bindList('/Nodes', null, [], [], {
    $count: true,
    $$aggregation: { hierarchyQualifier: 'Tree' },
  });
  // Without expandTo just the roots a and e are read, so "c" is unknown to the list when it is
  // deleted.
  const [, last] = await finish(list.requestContexts(0, 20));
  const count = model.bindProperty('$count', list.getHeaderContext()!).initialize();
  await platform.flush();
  const counts = [count.getValue()];
  // Drops the URLs noted so far, so that the check below sees only what the deletions cause.
  urls();
  for (const remove of [() => model.delete("/Nodes('c')"), () => last!.delete()]) {
    await finish(remove());
    counts.push(count.getValue());
  }
  expect(counts).toEqual([5, 4, 3]);
  // Each deletion costs one read of the number, and no read of the tree.
  expect(urls().filter((url) => url.startsWith('GET'))).toEqual(Array(2).fill('GET Nodes/$count'));
});

it.each<[string, (form: Context) => unknown, string[]]>([
  ['renamed', (form) => form.setProperty('Name', 'D'), ['a1', 'b2', 'D2', 'e1']],
  ['deleted', (form) => form.delete(), ['a1', 'b2', 'e1']],
])(
  'a node that is %s in a form while one above it is closed is so in the tree',
  async (_what, change, expected) => {
    const { model, list, rows, find } = await openTree(2);
    const form = model.bindContext("/Nodes('d')").getBoundContext()!;
    await finish(form.requestProperty('Name'));
    // Keeps the context of "d" while it is hidden.
    find('d').setKeepAlive(true);
    // The change in the form happens while the row is out of view, so it has to reach the rows
    // kept for "a" as well.
    find('a').collapse();
    await finish(change(form) as Promise<unknown>);
    await finish(find('a').expand());
    expect(rows()).toEqual(expected);
    expect(list.getLength()).toBe(expected.length);
  },
);

it('a change of something else with the key of a hidden node costs the tree nothing', async () => {
  const { model, store, find, urls } = await openTree(2);
  // The sale has the same key as node "d" but belongs to another set, so a comparison by key alone
  // would mix them up.
  store.sales = [{ ID: 'd', Region: 'South' }];
  const sale = model.bindContext("/Sales('d')").getBoundContext()!;
  await finish(sale.requestProperty('Region'));
  find('a').collapse();
  await finish(sale.setProperty('Region', 'North'));
  urls();
  await finish(find('a').expand());
  // The children of "a" are shown from memory. Had the sale counted as a change of the node, they
  // would be read again.
  expect(urls()).toEqual([]);
});

it.each([1, 3])(
  'a form leaves a node that goes with the one above it, of levels: %i',
  async (expandTo) => {
    const { model, find } = await openTree(expandTo);
    const form = model.bindContext("/Nodes('c')");
    await finish(form.getBoundContext()!.requestProperty('Name'));
    // With one level neither b nor c is in view, find gives undefined for both, and only the form
    // is left to check.
    const kept = [find('b'), find('c')].filter(Boolean);
    for (const node of kept) {
      node.setKeepAlive(true);
    }
    await finish(find('a').delete());
    // The form loses its context, and a kept node without oModel has been destroyed.
    expect([form.getBoundContext(), kept.filter((node) => node.oModel)]).toEqual([null, []]);
  },
);

it('a node keeps its place when it was read again together with the tree', async () => {
  const { store, list, find } = await openTree(3);
  const node = find('b');
  node.setKeepAlive(true);
  // Not awaited: the refresh and the read of the single node run together, and "b" must still know
  // its row afterwards.
  list.refresh();
  await finish(node.requestSideEffects(['']));
  store.nodes.find(({ ID }) => ID === 'b')!.Name = 'B';
  await finish(node.requestSideEffects(['']));
  // Shows whether the position is right: closing "b" has to take away exactly "c".
  node.collapse();
  expect(list.getContexts(0, 20).map((row) => row.getProperty('Name'))).toEqual([
    'a',
    'B',
    'd',
    'e',
  ]);
});

it('what is typed into a form for a node is saved when that is hidden, and the tree was read since', async () => {
  const { model, store, list, find, failures } = await openTree(3);
  const node = find('c');
  node.setKeepAlive(true);
  find('a').collapse();
  // The new tree is read while "a" is closed, so "c" lives on only as a kept context without a
  // row.
  await finish(list.getHeaderContext()!.requestSideEffects(['']));
  await finish(node.setProperty('Name', 'C'));
  expect(store.nodes.map(({ Name }) => Name)).toContain('C');

  vi.spyOn(Log, 'error').mockImplementation(() => {});
  failures.push(500);
  // The last argument keeps the change waiting when the service refuses it, so the promise is
  // settled only by the submit below.
  const change = node.setProperty('Name', 'refused at first', undefined, true);
  await platform.flush();
  await finish(find('a').expand());
  // The expansion brings the stored name of "c", which must not replace what is typed and not yet
  // saved.
  expect(node.getProperty('Name')).toBe('refused at first');
  await finish(Promise.all([model.submitBatch('$auto'), change]));
  expect(store.nodes.map(({ Name }) => Name)).toContain('refused at first');

  // what is unknown to the tree by now goes, too
  await finish(find('a').delete());
  expect([node.oModel, model.hasPendingChanges()]).toEqual([undefined, false]);
});

it('what is typed into a node that others have changed is saved at the second try, also where it is hidden', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, find, rows } = await openTree(3, 'changes');
  for (const name of ['c', 'e']) {
    // As above, the last argument lets a refused change wait for another submit.
    find(name).setProperty('Name', name.toUpperCase(), undefined, true);
  }
  find('a').collapse();
  // Someone else changes "c" in between, so the first submit is refused. Both changes then have to
  // survive, although "c" has no visible row.
  store.touch(store.nodes.find(({ ID }) => ID === 'c')!);

  await finish(model.submitBatch('changes'));
  expect(model.hasPendingChanges()).toBe(true);
  await finish(model.submitBatch('changes'));
  expect(model.hasPendingChanges()).toBe(false);
  expect(store.nodes.map(({ Name }) => Name)).toEqual(['a', 'b', 'C', 'd', 'E']);
  await finish(find('a').expand());
  expect(rows()).toEqual(['a1', 'b2', 'C3', 'd2', 'E1']);
});

it.each([
  { what: 'its new place', failures: [0, 500], end: 'moved', last: 'e2' },
  { what: 'the tree at once', failures: [0, 0, 500], end: 'moved', last: 'e2' },
  {
    what: 'the tree',
    failures: [0, 0, 500, 500],
    end: "/Nodes('e') has moved, but the tree cannot be read: Refused",
    last: 'e1',
  },
])('a node has moved though the service does not tell $what', async ({ end, last, ...round }) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { rows, find, failures } = await openTree(2);
  failures.push(...round.failures);
  const move = find('e').move({ parent: find('a') });
  // Turns success and failure into a text, so that one column of the table can hold either.
  expect(
    await finish(
      move.then(
        () => 'moved',
        ({ message }) => message,
      ),
    ),
  ).toBe(end);
  expect(rows()).toEqual(['a1', 'b2', 'd2', last]);
});

it('a node moves when the user saves, and stays when the user cancels', async () => {
  const { model, rows, find } = await openTree(2, 'later');
  const canceled = find('b').move({ parent: null });
  await platform.flush();
  // A move that waits for the user counts as a pending change, like typed text.
  expect(model.hasPendingChanges()).toBe(true);
  model.resetChanges('later');
  await expect(canceled).rejects.toMatchObject({ canceled: true });

  const moving = find('d').move({ parent: null });
  await platform.flush();
  // Nothing moves in view before the save, so "d" is still at level 2.
  expect(rows()).toEqual(['a1', 'b2', 'd2', 'e1']);
  await finish(model.submitBatch('later'));
  await finish(moving);
  expect(rows()).toEqual(['a1', 'b2', 'd1', 'e1']);
});

it.each([
  ['while the service moves it', 1],
  ['while the tree is read again', 3],
])('a node goes up twice for who presses twice: %s', async (_when, steps) => {
  const { rows, find, list, store } = await openTree(2);
  store.nodes.push({ ID: 'f', Name: 'f', parent: 'a' });
  list.refresh();
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const node = find('f');
  // Keeps the parent and goes before the previous sibling: b, d, f becomes b, f, d, and the second
  // time f, b, d. If the second press worked with the old place, "f" would again land just before
  // "d".
  const goUp = async () => {
    const parent = await node.requestParent();
    await node.move({ parent, nextSibling: await node.requestSibling(-1) });
  };
  const first = goUp();
  // With 1 the second press comes during the move itself, with 3 while the tree is being read for
  // it.
  await network.letThrough(steps);
  await Promise.all([first, goUp(), network.finish()]);
  expect(rows()).toEqual(['a1', 'f2', 'b2', 'd2', 'e1']);
});

it('a move ends well where the tree is read once more for something else', async () => {
  const { rows, find, list } = await openTree(2);
  const network = new HeldNetwork(() => 0);
  const move = find('e').move({ parent: find('a') });
  await network.letThrough(2);
  // Replaces the read the move is waiting for. The move still has to resolve, and not wait for an
  // answer that no longer counts.
  list.refresh();
  await Promise.all([move, network.finish()]);
  expect(rows()).toEqual(['a1', 'b2', 'd2', 'e2']);
});

it('a move ends quietly with its list', async () => {
  const { find, list } = await openTree(2);
  const move = find('b').move({ parent: find('e') });
  list.destroy();
  // The flag canceled tells this end apart from a real failure of the move.
  await expect(finish(move)).rejects.toMatchObject({ canceled: true });
});

describe('a long tree', () => {
  // Returns before anything is answered. The tests flush by themselves and can set a page size or
  // parents before the first read.
  const openLongTree = async (expandTo = 1) => {
    const { model, store } = openAggregation({ autoExpandSelect: true });
    store.nodes = Array.from({ length: 300 }, (_none, index) => ({
      ID: `n${index}`,
      Name: `n${index}`,
    }));
    const list = model.bindList('/Nodes', null, [], [], {
      $select: 'Name',
      $$aggregation: { hierarchyQualifier: 'Tree', expandTo },
    });
    return { list, model, store, viewer: new ListViewer(list, 5) };
  };

  it('shows the rows after a jump, though the server ends its page before it comes to them', async () => {
    const { store, viewer } = await openLongTree();
    store.maxPageSize = 8;
    // The wide prefetch asks for rows long before 210 as well, so a page of 8 can end before the
    // wanted rows. The list has to ask on until it has them.
    viewer.prefetchLength = 100;
    await platform.flush();
    viewer.show(210, 3);
    await platform.flush();
    expect(viewer.ids).toEqual(['n210', 'n211', 'n212']);
  });

  it('keeps a new node at its top while it is read again, also with a text that is being saved', async () => {
    const { list, store, viewer } = await openLongTree();
    await platform.flush();
    const node = list.create({ ID: 'new', Name: 'New' });
    await platform.flush();
    node.setProperty('Name', 'Aida');
    // Goes out together with the first text, and the second text is typed afterwards. Neither may
    // move the node from the top or be lost.
    list.getHeaderContext()!.requestSideEffects([''], '$auto');
    await platform.flush();
    node.setProperty('Name', 'Aida, act two');
    await platform.flush();
    // The store appends new nodes at its end, while the list shows them first.
    expect([viewer.ids[0], store.nodes.at(-1)!.Name]).toEqual(['new', 'Aida, act two']);
  });

  it('shows what was typed last into a new node, though it was read before that was saved', async () => {
    const { list, store, viewer } = await openLongTree();
    await platform.flush();
    const node = list.create({ ID: 'new', Name: 'New' });
    await platform.flush();
    const latestFirst = new HeldNetwork((below) => below - 1);
    list.getHeaderContext()!.requestSideEffects([''], '$auto');
    // Lets the read start while the service still has the old name; the text is typed only after
    // that.
    await latestFirst.letThrough(1);
    node.setProperty('Name', 'Aida');
    await latestFirst.finish();
    expect([viewer.contexts[0]!.getProperty('Name'), store.nodes.at(-1)!.Name]).toEqual([
      'Aida',
      'Aida',
    ]);
  });

  it('does not replace unseen what others have typed into a kept node, though it was read again since', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { list, model, store, viewer } = await openLongTree();
    await platform.flush();
    const node = store.nodes[0]!;
    const context = viewer.contexts[0] as Context;
    context.setKeepAlive(true);
    // The save is refused later, and this keeps the expected rejection from failing the run.
    context.setProperty('Name', 'mine', 'later').catch(() => {});
    node.Name = 'hers';
    store.touch(node);
    // Brings the newer state of the node while "mine" is still waiting. If the change were now
    // sent against that state, it would overwrite "hers" although the user has not seen it.
    list.getHeaderContext()!.requestSideEffects([''], '$auto');
    await platform.flush();
    await Promise.allSettled([model.submitBatch('later'), platform.flush()]);
    expect(node.Name).toBe('hers');
  });

  it('is read again when a further page shows that others have added nodes above', async () => {
    const { store, viewer } = await openLongTree();
    await platform.flush();
    // Moves all nodes down by one. The viewer knows n0 to n4, and the page from index 5 now begins
    // with n4 again, which shows that the rows above no longer fit.
    store.nodes.unshift({ ID: 'x', Name: 'x' });
    viewer.show(0, 7);
    await platform.flush();
    expect(viewer.ids).toEqual(['x', 'n0', 'n1', 'n2', 'n3', 'n4', 'n5']);
  });

  it.each([
    ['some in open ones', 5, 0, ['n1'], ['n0', 'n2', 'n3', 'n4', 'n5', 'n6', 'n7']],
    ['some in closed ones', 5, 5, ['n1'], ['n0', 'n5', 'n10', 'n15', 'n20', 'n25', 'n26']],
    ['also the next one', 6, 0, ['n1', 'n5'], ['n0', 'n2', 'n3', 'n4', 'n6', 'n7', 'n8']],
  ])(
    'has nodes below their own parent, where others have deleted %s before a further page',
    async (_how, size, closed, deleted, expected) => {
      const { store, viewer } = await openLongTree(2);
      // The first node of each block becomes the parent of the rest: with size 5, n0 has n1 to n4
      // and n5 has n6 to n9.
      store.nodes.forEach((node, index) => {
        if (index % size > 0) {
          node.parent = `n${index - (index % size)}`;
        }
      });
      await platform.flush();
      // Each collapse moves the next parent up to the next row, so rows 0 to 4 become n0, n5, n10,
      // n15 and n20.
      for (let index = 0; index < closed; index++) {
        (viewer.contexts[index] as Context).collapse();
        await platform.flush();
      }
      // In the first case n0 to n4 were read. Without n1, index 5 is n6, so the next page skips
      // its parent n5, and the rows have to be read again to place it.
      store.nodes = store.nodes.filter(({ ID }) => !deleted.includes(ID));
      viewer.show(0, 7);
      await platform.flush();
      // the next page has nodes whose parent it leaves out
      expect(viewer.ids).toEqual(expected);
    },
  );
});

it('a new node stays though it has the key of a deleted one, whose deletion is answered after it', async () => {
  const { rows, find, list, store } = await openTree();
  const latestFirst = new HeldNetwork((below) => below - 1);
  find('e').delete();
  await latestFirst.letThrough(1);
  // Takes the key of the node whose deletion is still unanswered. When that answer comes, it must
  // remove the old node and not the new one.
  const node = list.create({ ID: 'e', Name: 'new' });
  await latestFirst.letThrough(4);
  // Typed before the rest is answered, to see that the new node can still be changed and saved.
  node.setProperty('Name', 'typed');
  await latestFirst.finish();
  expect([rows(), store.nodes.at(-1)!.Name]).toEqual([['typed1', 'a1'], 'typed']);
});
