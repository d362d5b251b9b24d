/*
 * Checks how a tree binding finds roots and children in plain JSON data, and how sorting,
 * filtering and counting act on them. Each call of bind() makes its own model from a fresh copy of
 * the data, and nodes are compared by their paths, so a context from one binding can serve another
 * with equal data. The last test goes through the model instead, because only there do changes of
 * the data matter.
 */
import { describe, expect, it } from 'vitest';
import { ClientTreeBinding } from '../../../../src/kaw/ui/model/ClientTreeBinding.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';

/**
 * A function, so that a test which writes to its model cannot alter the data of another.
 */
const data = () => ({
  list: [{ n: 5 }, { n: 1 }, { n: 4 }, { n: 2 }, { n: 3 }],
  tree: {
    left: { n: 'left', kids: [{ n: 'a', kids: [{ n: 'deep' }] }, { n: 'b' }] },
    right: { n: 'right', tags: [{ n: 't' }] },
  },
});

const paths = (contexts: any[]) => contexts.map((context) => context.getPath());

function bind(
  path: string,
  options: { context?: any; filters?: any; parameters?: any; sorters?: any },
) {
  const { context, filters, parameters, sorters } = options;
  return new ClientTreeBinding(new JSONModel(data()), path, context, filters, parameters, sorters);
}

describe('ClientTreeBinding', () => {
  it('hands out roots: none, one, or a sorted range', () => {
    // A relative path without a context leads nowhere and gives no roots.
    expect(bind('tree', {}).getRootContexts()).toEqual([]);
    expect(
      paths(bind('/tree', { parameters: { displayRootNode: true } }).getRootContexts(3, 5)),
    ).toEqual(['/tree']);

    const binding = bind('/list', { sorters: new Sorter('n') });
    // Sorted, the values are 1 to 5. Skipping two and taking two gives 3 and 4.
    expect(binding.getRootContexts(2, 2).map((context) => context.getProperty('n'))).toEqual([
      3, 4,
    ]);
    // The cached length is that of the whole list and not of the range handed out.
    expect(binding._mLengthsCache['/list/']).toBe(5);
  });

  it('follows the members that hold entries', () => {
    const binding = bind('/tree', { parameters: { arrayNames: ['kids'] } });
    const [left] = bind('/tree', {}).getRootContexts();

    expect(paths(binding.getNodeContexts(left))).toEqual([
      '/tree/left/kids/0',
      '/tree/left/kids/1',
    ]);
    expect(binding.hasChildren(left)).toBe(true);
    // The right node has only "tags", which is not among the array names, so it counts as a leaf.
    expect(binding.hasChildren(left.getModel().getContext('/tree/right'))).toBe(false);
    expect(binding.hasChildren(null)).toBe(false);
  });

  it('keeps the ancestors of what matches its filter', () => {
    // Only the deepest node matches. Its ancestors "left" and "a" stay reachable, while "b" and
    // "right" are gone.
    const binding = bind('/tree', { filters: [new Filter('n', 'EQ', 'deep')] });
    const [root, ...others] = binding.getRootContexts();
    const [child, ...siblings] = binding.getNodeContexts(root);

    expect([others, siblings]).toEqual([[], []]);
    expect(paths(binding.getNodeContexts(child))).toEqual(['/tree/left/kids/0/kids/0']);
    // The filtered contexts include the two ancestors, but the count covers just the match.
    expect(binding.filterInfo.aFilteredContexts).toHaveLength(3);
    expect(binding.getCount()).toBe(1);
    binding.filter([], 'Application');
    expect(binding.getRootContexts()).toHaveLength(2);
  });

  it('counts records, below the named members only', () => {
    const list = [{}, {}, {}];
    const nested = { a: { list }, b: { list } };
    // The objects a and b and three records in each list make 8; the arrays themselves do not
    // count.
    expect(ClientTreeBinding._getTotalNodeCount(nested, undefined, true)).toBe(8);
    expect(ClientTreeBinding._getTotalNodeCount(nested, ['x'], true)).toBe(0);
    // These are left, a, deep, b, right and t.
    expect(bind('/tree', {}).getCount()).toBe(6);
  });

  it('refuses NONE beside other filters', () => {
    expect(() => bind('/tree', { filters: [Filter.NONE, new Filter('n', 'EQ', 1)] })).toThrow(
      'Filter.NONE cannot be used together with other filters',
    );
  });

  it('reports changes inside the tree', () => {
    const model = new JSONModel(data());
    const binding = model.bindTree('/tree');
    let changes = 0;
    binding.attachChange(() => {
      changes += 1;
    });
    // This lies outside "/tree" and must not be reported, so the one change comes from the second
    // write.
    model.setProperty('/list/0/n', 7);
    model.setProperty('/tree/left/kids/0/kids', []);
    expect(changes).toBe(1);
  });
});
