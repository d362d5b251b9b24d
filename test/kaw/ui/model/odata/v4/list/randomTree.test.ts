/*
 * Lets a random user work on a hierarchical list and compares it with a plain model of the same
 * tree. The model holds just what the service cannot know, the open nodes and the order of new
 * ones, and reads everything else from the store the service works on. Each step changes list and
 * model together, so a step that forgets one of them makes the two drift apart. The first test
 * answers at once and compares after each step; the second delays and fails requests, checks row
 * positions on the way, and compares contents once all has calmed down.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { Sorter } from '../../../../../../../src/kaw/ui/model/Sorter.ts';
import { Random } from '../../../../../../../tools/steady/Random.ts';
import type { Node } from '../../../../../../support/AggregationStore.ts';
import { HastyUser } from '../../../../../../support/HastyUser.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { platform } from '../../../../../../support/platform.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** The tree as a user sees it: new nodes stand on top of their siblings until the list is refreshed. */
class PlainTree {
  /**
   * Holds names, not IDs, as do the other methods, so names in the store have to be unique. A leaf
   * may be in here without effect, since it has no children to show.
   */
  readonly expanded = new Set<string>();
  private created: string[] = [];
  private readonly store: { nodes: Node[] };
  private readonly expandTo: number;

  constructor(store: { nodes: Node[] }, expandTo: number) {
    this.store = store;
    this.expandTo = expandTo;
    this.refresh();
  }

  refresh(): void {
    this.created = [];
    this.expanded.clear();
    this.open(this.childrenOf(undefined), this.expandTo - 1);
  }

  /**
   * Opens the given nodes and goes down until the levels are used up: expandTo 1 opens nothing, 2
   * opens the roots.
   */
  open(names: string[], levels: number): void {
    if (levels > 0) {
      for (const name of names) {
        this.expanded.add(name);
        this.open(this.childrenOf(name), levels - 1);
      }
    }
  }

  /**
   * Forgets the nodes below as well, unlike a simple collapse, which removes one name and lets the
   * inner nodes show as before when it is opened again.
   */
  close(name: string): void {
    this.expanded.delete(name);
    for (const child of this.childrenOf(name)) {
      this.close(child);
    }
  }

  create(name: string): void {
    // Notes the place only. The row appears once the store has the node, because childrenOf drops
    // names it does not find there.
    this.created.unshift(name);
  }

  moved(name: string): void {
    this.created = this.created.filter((each) => each !== name);
  }

  /**
   * No parent means the roots, whose parent is undefined; a name the store does not know ends up
   * there as well. With n0, n3, c5, c7 in the store and c7 created after c5, the result is c7, c5,
   * n0, n3.
   */
  childrenOf(parent: string | undefined): string[] {
    const { nodes } = this.store;
    const id = nodes.find(({ Name }) => Name === parent)?.ID;
    const names = nodes.filter((node) => node.parent === id).map(({ Name }) => Name);
    return [
      ...this.created.filter((name) => names.includes(name)),
      ...names.filter((name) => !this.created.includes(name)),
    ];
  }

  /** New nodes have none before them, and the others do not count them. */
  siblingOf(name: string, offset: 1 | -1): string | undefined {
    const parent = this.parentOf(name);
    const siblings = this.childrenOf(parent).filter((each) => !this.created.includes(each));
    if (this.created.includes(name)) {
      // A new node is followed by the first of the older siblings, but below a parent that is new
      // itself it has no next one either.
      const isHidden = offset < 0 || (!!parent && this.created.includes(parent));
      return isHidden ? undefined : siblings[0];
    }
    // Before the first and behind the last sibling the index is out of range, which gives
    // undefined as wanted.
    return siblings[siblings.indexOf(name) + offset];
  }

  parentOf(name: string): string | undefined {
    const { nodes } = this.store;
    const id = nodes.find(({ Name }) => Name === name)?.parent;
    return nodes.find(({ ID }) => ID === id)?.Name;
  }

  get rows(): string[] {
    const show = (names: string[]): string[] =>
      names.flatMap((name) => [
        name,
        ...(this.expanded.has(name) ? show(this.childrenOf(name)) : []),
      ]);
    return show(this.childrenOf(undefined));
  }
}

/**
 * A parent has a lower index than its child, so there are no cycles, and the first node is a root.
 */
function createNodes(random: Random): Node[] {
  return Array.from({ length: 5 + random.below(25) }, (_none, index) => ({
    ID: String(index),
    Name: `n${index}`,
    ...(index > 0 && !random.oneIn(4) && { parent: String(random.below(index)) }),
  }));
}

interface Tree {
  plain: PlainTree;
  list: ODataListBinding;
  /**
   * Decides between two kinds of steps: nodes move only if this is true, and whole branches are
   * expanded only if it is false.
   */
  isMoving: boolean;
}

const nameOf = (context: Context): string => context.getProperty('Name');

/** What a user may do next. */
function createSteps(random: Random, { plain, list, isMoving }: Tree) {
  // Also drops the gaps in aContexts, which the callers of pick therefore need not expect.
  const isSaved = (context?: Context): context is Context => !!context && !context.isTransient();
  const pick = (accepts: (context: Context) => boolean = () => true) =>
    random.pick(list.aContexts.filter(isSaved).filter(accepts));
  const steps: Record<string, (index: number) => unknown> = {
    read() {
      list.getContexts(random.below(12), 1 + random.below(8));
    },
    expand() {
      // Leaves answer undefined, so the comparison with false finds closed nodes only.
      const node = pick((context) => context.isExpanded() === false);
      if (node) {
        plain.expanded.add(nameOf(node));
        return node.expand();
      }
    },
    expandAll() {
      const node = pick((context) => context.isExpanded() !== undefined);
      if (node && !isMoving) {
        plain.open([nameOf(node)], 40);
        return node.expand(true);
      }
    },
    collapse() {
      const node = pick((context) => !!context.isExpanded());
      if (node) {
        plain.expanded.delete(nameOf(node));
        node.collapse();
      }
    },
    collapseAll() {
      const node = pick((context) => !!context.isExpanded());
      if (node) {
        plain.close(nameOf(node));
        node.collapse(true);
      }
    },
    create(index) {
      // Closed nodes are left out as parents; a leaf is allowed and becomes an open node through
      // its first child.
      const parent = random.oneIn(4) ? null : pick((context) => context.isExpanded() !== false);
      const Name = `c${index}`;
      const created = list.create({ Name, '@$zt5.node.parent': parent });
      plain.create(Name);
      if (parent) {
        plain.expanded.add(nameOf(parent));
      }
      return created.created();
    },
    delete() {
      // The plain tree needs no step of its own here: it finds its rows from the roots down in the
      // store.
      return pick()?.delete();
    },
    move() {
      const child = pick();
      const parent = random.oneIn(4) ? null : pick();
      // A node must not go below itself or its own descendants, or the tree would have a cycle.
      if (!isMoving || !child || child === parent || (parent && child.isAncestorOf(parent))) {
        return undefined;
      }
      plain.moved(nameOf(child));
      if (parent) {
        plain.expanded.add(nameOf(parent));
      }
      // The new siblings come from the plain tree. They can include the child itself if its parent
      // stays the same, hence the comparison with it below.
      const siblings = plain.childrenOf(parent ? nameOf(parent) : undefined);
      const nextSibling = pick((context) => siblings.includes(nameOf(context)));
      return child.move({
        parent,
        ...(random.oneIn(2) && nextSibling && nextSibling !== child && { nextSibling }),
      });
    },
    async findParent() {
      const node = pick();
      // The expected parent is looked up after the answer has come. For a root both sides are
      // undefined.
      const parent = node && (await node.requestParent());
      expect(parent ? nameOf(parent) : undefined).toBe(node && plain.parentOf(nameOf(node)));
    },
    async findSibling() {
      const node = pick();
      const offset = random.pick([1, -1] as const)!;
      const sibling = node && (await node.requestSibling(offset));
      expect(sibling ? nameOf(sibling) : undefined).toBe(
        node && plain.siblingOf(nameOf(node), offset),
      );
    },
    // The plain tree stays as it is, because this read must keep open nodes open and new nodes on
    // top; the refresh below resets both.
    refreshAll: () => list.getHeaderContext()!.requestSideEffects(['']),
    refresh() {
      if (random.oneIn(3)) {
        list.refresh();
        plain.refresh();
      }
    },
  };
  return steps;
}

function openTree(random: Random, isMoving: boolean) {
  const service = openAggregation({ autoExpandSelect: true });
  const { model, store } = service;
  store.nodes = createNodes(random);
  // where levels are expanded together, a moved node follows its new parent in that
  const expandTo = isMoving ? 1 : random.pick([1, 2, 3, Number.MAX_SAFE_INTEGER]);
  // Comes after the nodes are set, as the constructor already looks for the roots. The tree starts
  // with at most 29 nodes, so 40 levels are enough for all of them.
  const plain = new PlainTree(store, Math.min(expandTo, 40));
  const list = model.bindList('/Nodes', null, [], [], {
    $count: true,
    $select: 'ID,Name',
    $$aggregation: { hierarchyQualifier: 'Tree', expandTo },
  });
  const count = model.bindProperty('$count', list.getHeaderContext()).initialize();
  const show = () => list.getContexts(0, 6);
  list.attachRefresh(show).attachChange(show).initialize();
  return { ...service, plain, list, count, isMoving };
}

it.each(seeds)('a list shows what a plain tree has: %i', async (seed) => {
  const random = new Random(seed, 0);
  const tree = openTree(random, random.oneIn(2));
  const { plain, list, store, count } = tree;
  await platform.flush();
  const steps = createSteps(random, tree);

  for (let index = 0; index < 20; index++) {
    const step = random.pick(Object.values(steps))!(index);
    // The step waits for answers that only come during a flush, so both have to run side by side.
    await Promise.all([step, platform.flush()]);
    await platform.flush();
    expect(list.getLength()).toBe(plain.rows.length);
  }
  // At most 29 nodes at the start and one more for each of 20 steps make 49, so 100 rows cover the
  // whole tree.
  const reading = list.requestContexts(0, 100);
  await platform.flush();
  const rows = await reading;
  expect(rows.map(nameOf)).toEqual(plain.rows);
  expect(count.getValue()).toBe(store.nodes.length);
});

/** What the user does besides, and others on the same service. */
function createOtherSteps(random: Random, { list, store }: ReturnType<typeof openTree>) {
  const pick = () => random.pick(list.aContexts.filter((row) => row && !row.isTransient()));
  // Collects the IDs of all descendants. It ends only because the tree has no cycles, which
  // moveByOthers checks with it before it changes a parent.
  const below = (id: string): string[] =>
    store.nodes.filter(({ parent }) => parent === id).flatMap(({ ID }) => [ID, ...below(ID)]);
  return {
    keep: () => pick()?.setKeepAlive(random.oneIn(2)),
    select: () => pick()?.setSelected(random.oneIn(2)),
    rename: (index: number) => pick()?.setProperty('Name', `r${index}`),
    refreshRow: () => pick()?.requestSideEffects([random.pick(['', '*'])!]),
    filter: () => list.filter(random.oneIn(2) ? [] : new Filter('Name', 'NE', 'n1')),
    sort: () => list.sort(random.oneIn(2) ? [] : new Sorter('Name')),
    moveByOthers() {
      const [node, parent] = [random.pick(store.nodes), random.pick(store.nodes)];
      if (node && parent && node !== parent && !below(node.ID).includes(parent.ID)) {
        node.parent = parent.ID;
      }
    },
    deleteByOthers() {
      const gone = random.pick(store.nodes)?.ID ?? '';
      const all = [gone, ...below(gone)];
      store.nodes = store.nodes.filter(({ ID }) => !all.includes(ID));
    },
  };
}

it.each(seeds)('a tree agrees with the service, whatever comes late or fails: %i', async (seed) => {
  const user = new HastyUser(seed, 1);
  const { network, random } = user;
  network.losesAnswers = false;
  const tree = openTree(random, true);
  const { plain, list, model, store, count, failures } = tree;
  await network.finish();
  // The find steps compare with the plain tree at once, which cannot hold while answers are late.
  const { findParent, findSibling, refresh, ...own } = createSteps(random, tree);
  const isShared = random.oneIn(2);
  const steps = { ...own, ...(isShared && createOtherSteps(random, tree)) };
  network.trouble = random.pick([0, 3])!;

  await user.act(15, Object.values(steps), () => {
    if (random.oneIn(8)) {
      failures.push(500);
    }
    // A row has to know its own position at each moment, also halfway through a request.
    const wrong = list.aContexts.filter((row, position) => row && row.getIndex() !== position);
    expect(wrong.map(String)).toEqual([]);
  });

  // Emptied in place, since the service works with this same array.
  failures.length = 0;
  await user.calmDown();
  const submitted = model.submitBatch('$auto');
  await network.finish();
  await submitted;
  // Works only if Log.error is a spy by now, as mocked() changes nothing but the type.
  const isOutdated = vi
    .mocked(Log.error)
    .mock.calls.some(([text]) => String(text).startsWith('Failed to get contexts'));
  // The plain tree knows no filter or order, and changes by others reach the list only with a new
  // read.
  if (isShared || isOutdated) {
    list.filter([]);
    list.sort([]);
    await network.finish();
    const refreshed = list.getHeaderContext()!.requestSideEffects(['']);
    await network.finish();
    await refreshed;
  }
  const reading = list.requestContexts(0, 100);
  await network.finish();
  const rows = await reading;
  // The list decides what is open, as failed or late expansions were not followed in the plain
  // tree.
  plain.expanded.clear();
  for (const row of rows.filter((each) => each.isExpanded())) {
    plain.expanded.add(nameOf(row));
  }
  // Sorted on both sides, so this compares which nodes are shown and not their order.
  expect(rows.map(nameOf).sort()).toEqual(plain.rows.sort());
  expect([list.getLength(), count.getValue()]).toEqual([rows.length, store.nodes.length]);
  expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
});
