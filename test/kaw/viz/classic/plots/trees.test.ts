/*
 * Checks the tree that is built from pairs of parent and child: which levels appear, how clicks
 * open and close nodes, and how odd pairs and tight space are handled. The drawn nodes are read
 * back as one string of labels for each level, so a whole tree compares as a short list. Positions
 * decide the level, and therefore a click is followed by running the clock until the nodes have
 * arrived. Later drawings reuse the same plot, which lets the tests see what state it keeps.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import TreeBundle from '../../../../../src/kaw/viz/classic/modules/manifests/Tree.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { type DrawnPlot, drawPlot } from '../../../../support/classicPlots.ts';

beforeEach(() => {
  vi.useFakeTimers();
  installTextMeasuring();
  return () => vi.useRealTimers();
});

/**
 * Loose types, since nulls and numbers occur as members too.
 */
type Pair = [parent: any, child: any];

const WORLD: Pair[] = [
  ['World', 'Europe'],
  ['World', 'Asia'],
  ['Europe', 'Germany'],
  ['Germany', 'Berlin'],
  ['Asia', 'Japan'],
];

function tableOf(pairs: Pair[]) {
  return crosstable(
    [{ Parent: pairs.map(([one]) => one), Child: pairs.map(([, one]) => one) }],
    [],
  );
}

function drawTree(pairs: Pair[], properties = {}, width = 600): DrawnPlot {
  const size = { width, height: 300 };
  return drawPlot(TreeBundle, { dataset: tableOf(pairs), properties, size });
}

/** The labels by level, each level from the top. */
function levelsOf({ root }: DrawnPlot): string[] {
  // Keyed by the x of the node, which nodes of one level share exactly; a node caught on its way
  // would open a level of its own.
  const levels = new Map<number, [number, string][]>();

  for (const node of root.selectAll('.v-treeNode').nodes()) {
    const [x, y] = node
      .getAttribute('transform')!
      .match(/[\d.]+/g)!
      .map(Number);
    const label = node.querySelector('text')?.firstChild?.nodeValue;
    // Nodes without a label are passed over, so a level where nothing is written does not appear
    // in the result.
    if (label) {
      levels.set(x, [...(levels.get(x) ?? []), [y, label]]);
    }
  }
  return [...levels]
    .sort(([a], [b]) => a - b)
    .map(([, labels]) =>
      labels
        .sort(([a], [b]) => a - b)
        .map(([, label]) => label)
        .join(' '),
    );
}

function press({ root }: DrawnPlot, name: string): void {
  // Looks the node up anew by its whole text on each call, so names must be unique in the drawn
  // tree, and the node has to be visible.
  const node = root
    .selectAll('.v-treeNode')
    .nodes()
    .find(({ textContent }) => textContent === name)!;
  node.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  vi.runAllTimers();
}

describe('a tree', () => {
  it('begins with its first levels, and a click closes and opens a node', () => {
    const tree = drawTree(WORLD);
    // Three levels are open at first; Berlin is on the fourth and waits for a click on Germany.
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia', 'Germany Japan']);

    press(tree, 'Europe');
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia', 'Japan']);
    // Opening Europe again brings back Germany but not yet Berlin.
    press(tree, 'Europe');
    press(tree, 'Germany');
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia', 'Germany Japan', 'Berlin']);

    // The same pairs keep the nodes the user has opened, so there are still four levels. One more
    // pair makes it new data, and the tree starts again with three.
    tree.update(tableOf(WORLD));
    expect(levelsOf(tree)).toHaveLength(4);
    tree.update(tableOf([...WORLD, ['Asia', 'India']]));
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia', 'Germany Japan India']);
    // Setting properties gives back the plot, which is then called with the root to draw itself
    // again.
    tree.plot.properties({ showLevels: 1 })(tree.root);
    expect(levelsOf(tree)).toEqual(['World']);
  });

  it('opens and closes nodes while that is allowed', () => {
    const tree = drawTree(WORLD, { clickAble: false, showLevels: 1 });
    press(tree, 'World');
    expect(levelsOf(tree)).toEqual(['World']);
    // The setting must take effect on the nodes already there, with no new data.
    tree.plot.properties({ clickAble: true })(tree.root);
    press(tree, 'World');
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia']);
  });

  it('closes a node in the middle of a movement, and leaves nothing of its children', () => {
    const tree = drawTree(WORLD);
    const node = tree.root
      .selectAll('.v-treeNode')
      .nodes()
      .find(({ textContent }) => textContent === 'Europe')!;
    // Sends clicks without running the clock, so that the next one can meet a movement only 100
    // milliseconds old.
    const click = () => node.dispatchEvent(new MouseEvent('click'));

    click();
    vi.advanceTimersByTime(100);
    click();
    vi.advanceTimersByTime(100);
    click();
    vi.runAllTimers();
    // Three clicks close, open and close again, so Germany has to be gone in the end.
    expect(levelsOf(tree)).toEqual(['World', 'Europe Asia', 'Japan']);
    // Children that fade out have to be removed, not just left invisible.
    expect(tree.root.selectAll('[opacity="0"]').size()).toBe(0);
  });

  it('has smaller names where its rows are closer', () => {
    const names = Array.from({ length: 28 }, (_, index) => `N${index}`);
    const tree = drawTree(names.map((name) => ['All', name]));
    const sizes = tree.root
      .selectAll('text')
      .nodes()
      .map((text) => text.getAttribute('font-size'));

    expect(levelsOf(tree)).toEqual(['All', names.join(' ')]);
    // 28 rows in a height of 300 leave about 10.7 for each, and the font may not be larger than
    // that.
    expect(Number.parseFloat(sizes[0]!)).toBeLessThan(300 / 28 + 0.01);
  });

  // Jan stands below both years, but the pair given twice counts once. A child with children of
  // its own appears below its first parent alone. Circles end where they would begin again, pairs
  // with a null are dropped, and a name such as __proto__ is a plain name, so members cannot be
  // kept as keys of an ordinary object without care.
  it.each<[string, Pair[], string[]]>([
    [
      'children of several parents',
      [
        ['2025', 'Jan'],
        ['2025', 'Feb'],
        ['2026', 'Jan'],
        ['2026', 'Jan'],
      ],
      ['2025 2026', 'Jan Feb Jan'],
    ],
    [
      'a second parent of a child with children',
      [
        ['a', 'c'],
        ['b', 'c'],
        ['c', 'd'],
      ],
      ['a b', 'c', 'd'],
    ],
    [
      'circles',
      [
        ['a', 'b'],
        ['b', 'a'],
      ],
      ['a', 'b'],
    ],
    [
      'a child that is called as its parent',
      [
        ['New York', 'Buffalo'],
        ['New York', 'New York'],
      ],
      ['New York', 'Buffalo New York'],
    ],
    [
      'gaps',
      [
        ['a', 'b'],
        ['a', null],
        [null, 'b'],
      ],
      ['a', 'b'],
    ],
    [
      'names of built-in members',
      [
        ['__proto__', 'constructor'],
        ['constructor', 1],
      ],
      ['__proto__', 'constructor', '1'],
    ],
    ['no pairs', [], []],
  ])('makes sense of %s', (_, pairs, levels) => {
    expect(levelsOf(drawTree(pairs))).toEqual(levels);
  });

  it.each([
    [600, ['World', 'A name that is lon...', 'Berlin']],
    [90, []],
  ])(
    'cuts labels that are too long, and shows none where one has no room at all',
    (width, levels) => {
      const pairs: Pair[] = [
        ['World', 'A name that is longer than its level'],
        ['A name that is longer than its level', 'Berlin'],
      ];
      // At a width of 90 the nodes have no labels, and so the list of levels is empty rather than
      // filled with dots.
      expect(levelsOf(drawTree(pairs, {}, width))).toEqual(levels);
    },
  );
});
