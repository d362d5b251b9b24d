/** A tree whose user goes on with what is in view, whether or not the server has answered. */
import { afterEach, expect, it, vi } from 'vitest';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { Sorter } from '../../../../../../../src/kaw/ui/model/Sorter.ts';
import type { Node } from '../../../../../../support/AggregationStore.ts';
import { HastyUser } from '../../../../../../support/HastyUser.ts';
import { openAggregation } from '../../../../../../support/openAggregation.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** What only those understand who have written the tree. */
const RIDDLES =
  /pending changes|Unsupported kept-alive|Not currently part|Not in the list|does not exist|Not expandable|No longer in the tree|Changed by somebody|Duplicate key|Wrong placeholder|Unexpected/;

const nameOf = (node: Context): string => node.getProperty('Name');

/** The rows that belong in view, with the names of the nodes that are open there. */
function flatten(nodes: Node[], open: Set<string>, parent?: string, level = 1): string[] {
  // Roots are the nodes without a parent. If n0 is open and has the child n1, this gives "n0 1"
  // and "n1 2"; if it is closed, n1 and all below it are left out. Children are found by ID but
  // open nodes by Name, so names have to be unique.
  return nodes
    .filter((node) => node.parent === parent)
    .flatMap(({ ID, Name }) => [
      `${Name} ${level}`,
      ...(open.has(Name) ? flatten(nodes, open, ID, level + 1) : []),
    ]);
}

it.each(seeds)('the tree is what was made of it: %i', async (seed) => {
  const user = new HastyUser(seed, 3);
  const { network, random } = user;
  const { model, store } = openAggregation({ autoExpandSelect: true });
  // A parent has a smaller index than its child, so there can be no cycle, and node 0 is a root.
  // Node 5, for instance, gets one of 0 to 4 as its parent or becomes another root.
  store.nodes = Array.from({ length: 4 + random.below(12) }, (_none, index) => ({
    ID: String(index),
    Name: `n${index}`,
    ...(index > 0 && !random.oneIn(4) && { parent: String(random.below(index)) }),
  }));
  const list = model.bindList('/Nodes', null, [], [], {
    $count: true,
    $select: 'ID,Name',
    $$aggregation: { hierarchyQualifier: 'Tree', expandTo: random.pick([1, 2, 9]) },
  });
  let seen: Context[] = [];
  const show = () => {
    // While data is still being requested, seen keeps the former rows, and the user goes on with
    // those. The list's next event calls this again.
    const rows = list.getContexts(0, 100);
    if (!rows.dataRequested) {
      seen = rows as Context[];
    }
  };
  // The handlers are attached before initialize, so that the first event already leads to reading
  // rows.
  list.attachRefresh(show).attachChange(show).initialize();
  await network.finish();
  network.losesAnswers = false;
  network.trouble = random.pick([0, 3]);

  // Keyed by the node itself, so a second renaming replaces the first name, and the last one is
  // what must be found in the store.
  const typed = new Map<Context, string>();
  const pick = (accepts: (node: Context) => boolean = () => true) =>
    random.pick(seen.filter((node) => !node.isDeleted() && accepts(node)));
  // A transient node is one the server has not created yet.
  const pickSaved = () => pick((node) => !node.isTransient());
  const toggle = () => {
    // A leaf has undefined here, unlike a closed node, which has false. If no node fits, the step
    // does nothing.
    const node = pick((each) => each.isExpanded() !== undefined);
    return node?.isExpanded() ? node.collapse() : node?.expand();
  };
  const create = (name: string, parent: Context | null) => {
    const node = list.create({ Name: name, '@$zt5.node.parent': parent });
    typed.set(node, name);
    return node;
  };
  const steps = {
    toggle,
    toggleAnother: toggle,
    collapseAll: () => pick((node) => node.isExpanded() === true)?.collapse(true),
    expandAll: () => pick((node) => node.isExpanded() !== undefined)?.expand(true),
    rename(index: number) {
      const node = pick();
      if (node) {
        typed.set(node, `r${index}`);
        return node.setProperty('Name', `r${index}`, undefined, true);
      }
    },
    // One in four becomes a root. Otherwise the parent is a leaf or an open node, not a closed
    // one.
    create: (index: number) =>
      create(
        `c${index}`,
        random.oneIn(4) ? null : pick((node) => node.isExpanded() !== false),
      ).created(),
    // The inner call comes first, so the child is added to a parent that is itself still being
    // created. Both names are noted in typed.
    createWithChild: (index: number) => create(`b${index}`, create(`c${index}`, null)).created(),
    // what is typed into nodes below would have nowhere to go
    delete: () =>
      pick(
        (node) => !node.isTransient() && !!nameOf(node) && node.isExpanded() === undefined,
      )?.delete(),
    move() {
      // The three picks are independent, so the same node may come up more than once, or a parent
      // that lies below the node.
      const [node, parent, nextSibling] = [pickSaved(), pickSaved(), pickSaved()];
      return node?.move({ parent, ...(random.oneIn(2) && { nextSibling }) });
    },
    readAgain: () => list.getHeaderContext()!.requestSideEffects(['']),
    showLevels: () =>
      list.setAggregation({ hierarchyQualifier: 'Tree', expandTo: random.pick([1, 2, 9]) }),
    sort: () => list.sort(random.pick([[], [new Sorter('Name', random.oneIn(2))]])),
  };
  await user.act(20, Object.values(steps), () => {
    // The set drops a node that is in view twice, which makes the two lists differ.
    expect(seen.map(String)).toEqual([...new Set(seen)].map(String));
    // nothing that is typed into such a row would be saved
    expect(seen.filter((node) => !node.oModel && !node.isDeleted()).map(String)).toEqual([]);
  });
  await user.calmDown();
  const submitted = model.submitBatch('$auto');
  await network.finish();
  await submitted;
  // By now the rows in view must have been read; one without a value is still a placeholder.
  expect(seen.filter((node) => node.getValue() === undefined).map(String)).toEqual([]);
  if (user.errors.length > 0) {
    // something may have been done of which nobody could read what has become of it
    list.getHeaderContext()!.requestSideEffects(['']);
    await network.finish();
  }

  // Which nodes are open is taken from the view itself, since the store's nodes do not say.
  // Sorting leaves order among siblings out of the comparison, while levels still count.
  const open = new Set(seen.filter((node) => node.isExpanded()).map(nameOf));
  const rows = seen.map((node) => `${nameOf(node)} ${node.getProperty('@$zt5.node.level')}`);
  expect(rows.sort()).toEqual(flatten(store.nodes, open).sort());
  const names = store.nodes.map(({ Name }) => Name);
  // Names typed into nodes that are deleted or have lost their model are not expected in the
  // store.
  const kept = [...typed].filter(([node]) => node.oModel && !node.isDeleted());
  const lost = kept.filter(([, name]) => !names.includes(name));
  expect(lost.map(String)).toEqual([]);
  // Errors as such are allowed. Searching for the first riddle makes a failure show its text.
  expect(user.errors.find((text) => RIDDLES.test(text))).toBe(undefined);
  expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
});
