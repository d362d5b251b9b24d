import { afterEach, expect, it, vi } from 'vitest';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { Random } from '../../../../../../../tools/steady/Random.ts';
import type { Node } from '../../../../../../support/AggregationStore.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { platform } from '../../../../../../support/platform.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** The tree as a user sees it: new nodes stand on top of their siblings until the list is refreshed. */
class PlainTree {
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

  open(names: string[], levels: number): void {
    if (levels > 0) {
      for (const name of names) {
        this.expanded.add(name);
        this.open(this.childrenOf(name), levels - 1);
      }
    }
  }

  close(name: string): void {
    this.expanded.delete(name);
    for (const child of this.childrenOf(name)) {
      this.close(child);
    }
  }

  create(name: string): void {
    this.created.unshift(name);
  }

  moved(name: string): void {
    this.created = this.created.filter((each) => each !== name);
  }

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
      const isHidden = offset < 0 || (!!parent && this.created.includes(parent));
      return isHidden ? undefined : siblings[0];
    }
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

function createNodes(random: Random): Node[] {
  return Array.from({ length: 5 + random.below(25) }, (_none, index) => ({
    ID: String(index),
    Name: `n${index}`,
    ...(index > 0 && !random.oneIn(4) && { parent: String(random.below(index)) }),
  }));
}

it.each(seeds)('a list shows what a plain tree has: %i', async (seed) => {
  const random = new Random(seed, 0);
  const { model, store } = openAggregation({ autoExpandSelect: true });
  store.nodes = createNodes(random);
  // where levels are expanded together, a moved node follows its new parent in that
  const isMoving = random.oneIn(2);
  const expandTo = isMoving ? 1 : random.pick([1, 2, 3, Number.MAX_SAFE_INTEGER]);
  const plain = new PlainTree(store, Math.min(expandTo, 40));
  const list = model.bindList('/Nodes', null, [], [], {
    $count: true,
    $select: 'ID,Name',
    $$aggregation: { hierarchyQualifier: 'Tree', expandTo },
  });
  const count = model.bindProperty('$count', list.getHeaderContext()).initialize();
  let window: [number, number] = [0, 6];
  const show = () => {
    list.getContexts(...window);
  };
  list.attachRefresh(show).attachChange(show).initialize();
  await platform.flush();

  const nameOf = (context: Context): string => context.getProperty('Name');
  const isSaved = (context?: Context): context is Context => !!context && !context.isTransient();
  const pick = (accepts: (context: Context) => boolean = () => true) =>
    random.pick(list.aContexts.filter(isSaved).filter(accepts));
  const steps: Record<string, (index: number) => unknown> = {
    read() {
      window = [random.below(12), 1 + random.below(8)];
      show();
    },
    expand() {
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
      return pick()?.delete();
    },
    move() {
      const child = pick();
      const parent = random.oneIn(4) ? null : pick();
      if (!isMoving || !child || child === parent || (parent && child.isAncestorOf(parent))) {
        return undefined;
      }
      plain.moved(nameOf(child));
      if (parent) {
        plain.expanded.add(nameOf(parent));
      }
      const siblings = plain.childrenOf(parent ? nameOf(parent) : undefined);
      const nextSibling = pick((context) => siblings.includes(nameOf(context)));
      return child.move({
        parent,
        ...(random.oneIn(2) && nextSibling && nextSibling !== child && { nextSibling }),
      });
    },
    async findParent() {
      const node = pick();
      const parent = node && (await list.fetchOrGetParent(node, true));
      expect(parent ? nameOf(parent) : undefined).toBe(node && plain.parentOf(nameOf(node)));
    },
    async findSibling() {
      const node = pick();
      const offset = random.pick([1, -1] as const)!;
      const sibling = node && (await list.fetchOrGetSibling(node, offset, true));
      expect(sibling ? nameOf(sibling) : undefined).toBe(
        node && plain.siblingOf(nameOf(node), offset),
      );
    },
    refreshAll: () => list.getHeaderContext()!.requestSideEffects(['']),
    refresh() {
      if (random.oneIn(3)) {
        list.refresh();
        plain.refresh();
      }
    },
  };

  for (let index = 0; index < 20; index++) {
    const step = random.pick(Object.values(steps))!(index);
    await Promise.all([step, platform.flush()]);
    await platform.flush();
    expect(list.getLength()).toBe(plain.rows.length);
  }
  const reading = list.requestContexts(0, 100);
  await platform.flush();
  const rows = await reading;
  expect(rows.map(nameOf)).toEqual(plain.rows);
  expect(count.getValue()).toBe(store.nodes.length);
});
