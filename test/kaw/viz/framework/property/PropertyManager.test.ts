/*
 * Exercises a tree of named leaves whose value in force comes from stacked layers: customizeValue
 * over value over templateValue over the default. Most tests start from createTree, write with
 * set, load or reset, and read back with get or serialize. Views made by proxy work on the tree's
 * own leaves, so a write through a view shows in the tree as well.
 */
import { describe, expect, it, vi } from 'vitest';
import PropertyManager from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';

/**
 * A dotted key and nested records lead to the same kind of path, so 'gridline.type' reads back as
 * gridline: { type }. The record under id describes one leaf because it has a defaultValue; style
 * has none and is a branch.
 */
function createTree(): PropertyManager {
  const tree = new PropertyManager();
  tree.add({
    title: { visible: true, text: 'Chart', style: { color: 'black' } },
    'gridline.type': 'line',
    palette: ['red'],
    id: { defaultValue: 1, readonly: true, serializable: false, ignored: 2 },
  });
  return tree;
}

describe('layers', () => {
  it('uncovers each lower layer as the one above is reset, and lets null hide them', () => {
    const tree = createTree();
    const seen = [];

    tree.set({ title: { text: 'template' } }, false, 'templateValue');
    tree.set('title.text', null);
    tree.set('title.text', 'custom', false, 'customizeValue');
    expect(tree.get('title.text', 'value')).toBeNull();
    // Reads before it clears, from the top layer down, so 'Chart', the default, shows only after
    // the loop. The null set by the user counts as a value and hides 'template'.
    for (const layer of ['customizeValue', 'value', 'templateValue'] as const) {
      seen.push(tree.get('title.text'));
      tree.reset(layer);
    }
    expect([...seen, tree.get('title.text')]).toEqual(['custom', null, 'template', 'Chart']);
  });

  it('resets below a path only, on request with the higher layers', () => {
    const tree = createTree();
    tree.set({ title: { text: 'a' }, palette: [] });
    // With true, the layers above templateValue are cleared too, which removes 'a'; palette lies
    // outside the path and stays.
    tree.reset('title', 'templateValue', true);
    expect(tree.get('', 'value', true)).toEqual({ palette: [] });
  });

  it('drops what names no leaf or is read-only, and converts to a boolean', () => {
    const tree = createTree();
    // The default of visible is a boolean, so the string 'false' is stored as false.
    tree.set({ title: { visible: 'false', other: 1 }, id: 2, 'gridline.type': 'dash' });
    expect(tree.get('', 'value', true)).toEqual({
      title: { visible: false },
      gridline: { type: 'dash' },
    });
    // The third argument overrides readonly; the default stays 1 beneath the new 3.
    tree.set('id', 3, true);
    expect([tree.get('id'), tree.getDefault('id'), tree.get('id.ignored'), tree.get('no')]).toEqual(
      [3, 1, undefined, undefined],
    );
  });

  it('passes writes and reads through the hooks, which adding again replaces', () => {
    const tree = createTree();
    tree.add('title.text', {
      set: (text: string) => text.trim(),
      get: (text: string) => `<${text}>`,
    });
    tree.set('title.text', ' a ');
    // The set hook trims before storing; a true third argument reads the stored 'a' without the
    // get hook.
    expect([tree.get('title.text'), tree.get('title.text', 'value', true)]).toEqual(['<a>', 'a']);
    tree.add('title.text', { get: null });
    expect(tree.get('title.text')).toBe('a');
  });
});

describe('the shape of the tree', () => {
  it('shows a leaf below a leaf in a copy of the upper value', () => {
    const tree = new PropertyManager();
    tree.add('frame', { defaultValue: { feed: 'frame' } });
    tree.add('frame.domain', [1]);
    expect(tree.get()).toEqual({ frame: { feed: 'frame', domain: [1] } });
    // Reading frame alone must not show domain, or the merge above would have written into the
    // default record.
    expect(tree.get('frame')).toEqual({ feed: 'frame' });
  });

  it('adds values only where nothing is', () => {
    const tree = createTree();
    // With true, plain entries become user values instead of defaults, so serialize writes them.
    // Only fresh finds a free place: title is a branch, title.text a leaf, and palette.first lies
    // below a leaf.
    tree.add({ title: 1, 'title.text': 2, 'palette.first': 3, fresh: 4 }, true);
    expect(tree.serialize()).toEqual({ fresh: 4 });
  });

  it('never reaches a prototype', () => {
    const tree = new PropertyManager();
    // JSON.parse makes __proto__ an own key; in an object literal it would set the prototype and
    // never be enumerated.
    const hostile = JSON.parse(
      '{"__proto__": {"hit": 1}, "a": {"constructor": {"prototype": {"hit": 1}}}}',
    );
    tree.add(hostile, true);
    tree.set(hostile);
    expect([tree.get(), tree.serialize({ all: true }), 'hit' in {}]).toEqual([
      undefined,
      {},
      false,
    ]);
  });

  it('lets views work under their prefix, also before the leaves are there', () => {
    const tree = createTree();
    const style = tree.proxy('legend').proxy('style');

    style.add({});
    expect(tree.get('legend')).toBeUndefined();
    style.add({ size: 1 });
    style.set({ size: 2 });
    expect([tree.get('legend.style.size'), style.parentLevel!.get(), style.origin]).toEqual([
      2,
      { style: { size: 2 } },
      tree,
    ]);
  });

  it('removes exactly the leaves that were added under a mark', () => {
    const tree = createTree();
    const before = tree.get();
    const view = tree.proxy();

    view.flag(1);
    // The text leaf exists already, so the mark covers custom alone and removal leaves text in
    // place.
    view.proxy('title').add({ text: 'Chart', custom: 1 });
    expect(view.names()).toEqual(['title.custom']);
    view.remove('title.custom');
    expect(tree.get()).toEqual(before);
  });

  it('loads and serializes the layer of the user', () => {
    const tree = createTree();
    tree.add('palette', { serialize: (colors: string[]) => colors.join() });
    tree.load({ color: 'red', size: 1 }, 'title.style');
    tree.load({ palette: ['a', 'b'], id: 5 });

    // A view serializes the whole tree, not just its prefix.
    expect(tree.proxy('gridline').serialize()).toEqual({
      title: { style: { color: 'red' } },
      palette: 'a,b',
    });
    // A filter also lets through values that are still defaults, but id stays out because it is
    // not serializable.
    expect(tree.serialize({ filter: (path) => /type|id$/.test(path) })).toEqual({
      gridline: { type: 'line' },
    });
  });
});

describe('watchers', () => {
  it('calls those of the leaf, then of its ancestors, once each, until removed', () => {
    const tree = createTree();
    const calls: unknown[] = [];
    const watcher =
      (name: string) =>
      (...args: unknown[]) =>
        calls.push([name, ...args]);
    const onTitle = watcher('title');

    tree.watch(watcher('root'));
    tree.proxy('title').watch(onTitle);
    // The same function is registered twice, through the view and directly, yet is called once.
    tree.watch('title', onTitle);
    tree.watch('title.text', watcher('leaf'));
    tree.watch('title.text', watcher('gone')).remove();
    tree.set('title.text', 'new');

    expect(calls).toEqual(
      ['leaf', 'title', 'root'].map((name) => [name, 'new', 'Chart', 'title.text']),
    );
  });

  it('stays silent unless the user changes the value in force', () => {
    const tree = createTree();
    const watcher = vi.fn();

    tree.watch(watcher);
    tree.set('title.text', 'Chart');
    tree.setDefault('title.visible', false);
    tree.load({ palette: [] });
    tree.set('gridline.type', 'dot', false, 'customizeValue');
    // The 'dot' in the layer above still hides this write, so nothing changes for a reader.
    tree.set('gridline.type', 'dash');
    tree.reset();
    expect(watcher).not.toHaveBeenCalled();
  });
});

it("gives each heir of a model leaves of its own, beside those it has, also in the heir's older views", () => {
  const model = createTree();
  const [first, second] = [new PropertyManager(), new PropertyManager()];
  const style = first.proxy('title.style');

  style.add('size', 12);
  first.inherit(model);
  second.inherit(model);
  expect(style.get()).toEqual({ size: 12, color: 'black' });

  first.set({ title: { visible: 'false', style: { color: 'red' } } });
  expect(first.get('title.visible')).toBe(false);
  first.destroy();
  // Destroying one heir must not touch the leaves of the other.
  expect([first.get(), second.get()]).toEqual([undefined, createTree().get()]);
});
