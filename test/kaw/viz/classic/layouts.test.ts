/*
 * Checks how a chart's area is shared out: by a dock, by a stack, by a grid of cells, and by a
 * choice of lengths that fit. The modules are stubs from one factory, and their least and most
 * lengths can change while a layout runs. A dock takes its items in one call and returns bounds
 * keyed by alias. A stack returns positions alone and writes the sizes into the modules, where the
 * tests read them back.
 */
import { describe, expect, it } from 'vitest';
import type { ModuleWith } from '../../../../src/kaw/viz/classic/modules/contract.ts';
import Dock from '../../../../src/kaw/viz/classic/modules/layout/Dock.ts';
import Stack from '../../../../src/kaw/viz/classic/modules/layout/Stack.ts';
import type { DockItem, Edge } from '../../../../src/kaw/viz/classic/modules/layout/types.ts';
import layout from '../../../../src/kaw/viz/classic/modules/layout.ts';

type Placed = ModuleWith<'width' | 'height' | 'size' | 'getPreferredSize'>;
type Length = [least: number, most: number];

/** A module that asks for these sizes; they are read anew each time. */
function module(alias: string, width: Length = [0, 0], height: Length = [0, 0]) {
  // Stays at -1 until a layout sets it, so a length that was never given cannot pass for a real
  // one.
  const size = { width: -1, height: -1 };
  const accessor = (side: 'width' | 'height') => (value?: number) => {
    if (value === undefined) {
      return size[side];
    }
    size[side] = value;
    return undefined;
  };
  // A module is a function that carries its methods, hence the empty function as the base.
  return Object.assign(() => {}, {
    alias,
    width: accessor('width'),
    height: accessor('height'),
    size: (value: typeof size) => Object.assign(size, value),
    getPreferredSize: () => ({
      minWidth: width[0],
      maxWidth: width[1],
      minHeight: height[0],
      maxHeight: height[1],
    }),
  }) as object as Placed;
}

const item = (position: Edge, priority: number, one: Placed): DockItem => ({
  module: one,
  position,
  priority,
});

/**
 * Padding is taken from both ends, so 600 by 400 leaves 552 by 352 to share. The centre states no
 * wish, since it gets the rest.
 */
function createDock(width: number, height: number) {
  return Dock()
    .sort((a: DockItem, b: DockItem) => a.priority! - b.priority!)
    .size(({ module: one, position }: DockItem) =>
      position === 'center' ? undefined : (one as Placed).getPreferredSize(),
    )
    .width(width)
    .height(height)
    .padding(24)
    .hgap(8)
    .vgap(8);
}

describe('dock', () => {
  it('gives each module what the earlier ones have left, and the rest to the centre', () => {
    // The list is not in order of priority, so the result rests on the sort. The title takes 20
    // and a gap of 8, so the next ones start at 24 + 20 + 8 = 52 with a height of 324. The legends
    // and a gap take 108 of 552, which leaves 444 for the note, and the centre keeps 324 - 10 - 8
    // = 306.
    const items = [
      item('center', 10, module('main')),
      item('right', 1, module('legends', [40, 100], [20, 200])),
      item('top', 0, module('title', [0, 300], [20, 20])),
      item('bottom', 2, module('note', [0, 300], [10, 10])),
    ];

    expect(createDock(600, 400)(items)).toEqual({
      title: { x: 24, y: 24, width: 552, height: 20 },
      legends: { x: 476, y: 52, width: 100, height: 324 },
      note: { x: 24, y: 366, width: 444, height: 10 },
      main: { x: 24, y: 52, width: 444, height: 306 },
    });
  });

  it('leaves out what does not fit or asks for nothing, but for a size legend that stands alone', () => {
    const place = (...items: DockItem[]) => createDock(148, 100)(items);
    // Needs at least 120, while 148 less twice 24 leaves 100.
    const wide = module('legends', [120, 200], [10, 50]);
    const none = { x: 0, y: 0, width: 0, height: 0 };

    expect(place(item('right', 1, wide), item('center', 2, module('main')))).toEqual({
      legends: none,
      main: { x: 24, y: 24, width: 100, height: 52 },
    });
    expect(place(item('top', 0, module('title', [0, 10], [0, 0]))).title).toEqual(none);

    // With a size legend among its modules it gets its full 200, though that is more than the 100
    // there are, and the centre shrinks to 0 instead of below it.
    wide.modules = () => ({ sizeLegend: wide });
    expect(place(item('right', 1, wide)).legends.width).toBe(200);
    const { main } = place(item('right', 1, wide), item('center', 2, module('main')));
    expect([main.width, main.height]).toEqual([0, 52]);
  });

  it('brings modules to the sizes for which they ask after the first layout, if others can bear it', () => {
    const width: Length = [10, 40];
    const axis = module('axis', width, [10, 100]);
    const items = [item('left', 0, axis), item('center', 1, module('main'))];
    // The function stands for a rendering that makes the axis wish for more: it raises the upper
    // limit from 40 to 60 in the array that the stub reads.
    const dock = createDock(200, 100).rewire({ func: () => (width[1] = 60), scope: null });

    const { main, axis: placed } = dock(items, 'approximate');
    // A precision of -0.5 allows a difference of about 1.58, as this mode need not hit the wish
    // exactly.
    expect(placed.width).toBeCloseTo(60, -0.5);
    // What one gains the other loses: 200 less 48 of padding and a gap of 8 is 144.
    expect(placed.width + main.width).toBe(144);

    // alone, it has nobody to take from
    width[1] = 40;
    expect(dock([items[0]], 'approximate').axis.width).toBe(40);
    width[1] = 40;
    expect(dock(items, 'relayout').axis.width).toBe(60);
  });
});

it('stacks modules below each other beside a chart, and side by side above it', () => {
  const legends = ['color', 'size'].map((alias, order) => ({
    module: module(alias, [30, 80], [20, 60]),
    order,
  }));
  // Of 90 pixels, 10 go to the gap and 20 are kept for the least height of the second, so the
  // first gets 60 of its 80 at most in the other direction, and likewise 100 - 10 - 30 = 60 in
  // width.
  const stack = Stack().width(100).height(90).spacing(10);

  // Handed over in reverse, the legends still come out by their order.
  expect(stack(legends.toReversed(), 'left')).toEqual({
    color: { x: 0, y: 0 },
    size: { x: 0, y: 70 },
  });
  expect(legends.map(({ module: one }) => one.height())).toEqual([60, 20]);
  stack.position('top');
  expect(stack(legends)).toEqual({ color: { x: 0, y: 0 }, size: { x: 70, y: 0 } });
  expect(legends.map(({ module: one }) => one.width())).toEqual([60, 30]);
});

it('lays out cells in the middle of their slots', () => {
  const cells = layout.cells({ size: { width: 300, height: 200 } });
  const [last] = cells.at(-1)!.slice(-1);

  // The outer index runs across and the inner one down. Slots are 100 wide, and a cell of 90
  // leaves 5 on either side.
  expect([cells.length, cells[0].length]).toEqual([3, 2]);
  expect(last.bounds).toEqual({ x: 205, y: 105, width: 90, height: 90 });
  expect(layout.cells({ size: { width: 30, height: 200 } })[0][0].bounds.width).toBe(6);
});

it('takes as many lengths as fit, and a part of the next where there is something to show', () => {
  expect(layout.fittingLength(100, 0, [30, 30, 30, 30])).toBe(90);
  // Two whole lengths make 60. The 20 left are used when at least 5 are asked for, but not when it
  // takes 25.
  expect(layout.fittingLength(80, 5, [30, 30, 30])).toBe(80);
  expect(layout.fittingLength(80, 25, [30, 30, 30])).toBe(60);
  expect(layout.fittingLength(100, 5, [20, 20, 40], [10, 10, 10])).toBe(70);
});
