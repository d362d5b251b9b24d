/*
 * Checks the geometry and colour helpers of the classic charts on small SVG trees and plain
 * numbers. Boxes are compared after transforms, clip paths by their place and id in the tree, and
 * module trees by the order of their flattened keys. The colouring tests first build a scale from
 * a minimum, a maximum and options, then file data points into the ranges that this scale carries
 * with it.
 */
import { describe, expect, it } from 'vitest';
import ClippathUtil from '../../../../src/kaw/viz/classic/modules/util/ClippathUtil.ts';
import flattenModules from '../../../../src/kaw/viz/classic/modules/util/flattenModules.ts';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import BoundingBox from '../../../../src/kaw/viz/classic/util/BoundingBox.ts';
import ColorSeriesGenerator from '../../../../src/kaw/viz/classic/util/ColorSeriesGenerator.ts';
import MeasureBasedColoring from '../../../../src/kaw/viz/classic/util/MeasureBasedColoring.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';

const createPicture = () => {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  document.body.append(svg);
  return NodeSelection.of(svg);
};

describe('BoundingBox', () => {
  it('surrounds a node that is moved and turned', () => {
    const group = createPicture().append('g', { transform: 'translate(100, 50)' });
    const turned = group.append('g', { transform: 'rotate(45)' });
    const bar = turned.append('rect', { x: 0, y: 0, width: 10, height: 10 }).node()!;
    // Half the diagonal of a 10 by 10 square. Turned by 45 degrees about its corner at (100, 50),
    // the bar spans from 92.93 to 107.07 across and from 50 to 64.14 down.
    const half = Math.SQRT1_2 * 10;

    const { x, y, width, height } = BoundingBox.getBBox(bar);
    expect([x, y, width, height].map((value) => value.toFixed(6))).toEqual(
      [100 - half, 50, 2 * half, 2 * half].map((value) => value.toFixed(6)),
    );
    // Measured relative to the group, the group's own shift of 50 drops out.
    expect(BoundingBox.getBBox(bar, group.node()!).y).toBeCloseTo(0);
  });

  it('counts edges as parts of a rectangle', () => {
    const box = { x: 0, y: 0, width: 10, height: 10 };
    // Boxes that merely touch still intersect, in a strip of width 0; a gap of 0.1 gives null.
    const beside = { ...box, x: 10 };
    const apart = { ...box, x: 10.1 };
    expect(BoundingBox.intersection(box, beside)).toEqual({ x: 10, y: 0, width: 0, height: 10 });
    expect([BoundingBox.intersects(box, apart), BoundingBox.intersection(box, apart)]).toEqual([
      false,
      null,
    ]);
    expect(BoundingBox.contains(box, { x: 10, y: 10 })).toBe(true);
  });
});

it('keeps one clip path for each container', () => {
  const outer = createPicture().append('g');
  const inner = outer.append('g');
  // The inner clip path is drawn first, so a search through all descendants of the outer group
  // would find it and wrongly reuse it. Only a direct child may count.
  const innerId = ClippathUtil.drawClippath(inner, 5, 5);
  const id = ClippathUtil.drawClippath(outer, 30, -5, 1, 2);
  expect(outer.node()!.firstElementChild!.id).toBe(id);
  expect(id).not.toBe(innerId);
  // A second call keeps the id, so references to it stay valid, but replaces the rectangle.
  // Negative sizes become 0, as SVG does not allow them.
  expect(ClippathUtil.drawClippath(outer, -5, 20)).toBe(id);
  expect(outer.node()!.firstElementChild!.innerHTML).toBe('<rect width="0" height="20"></rect>');
});

it('lists modules by their path, parents first', () => {
  // A module without children has no modules function at all, while moduleOf({}) has one that
  // answers an empty object; both must be listed as leaves.
  const moduleOf = (children?: Record<string, ClassicModule>) =>
    Object.assign(() => {}, children && { modules: () => children }) as ClassicModule;
  const plot = moduleOf();
  const main = moduleOf({ plot, dataLabel: moduleOf({}) });
  const rootNode = moduleOf({ main, legend: moduleOf() });

  const flat = flattenModules({ rootKey: 'root', rootNode });
  expect(Object.keys(flat)).toEqual([
    'root',
    'root.main',
    'root.main.plot',
    'root.main.dataLabel',
    'root.legend',
  ]);
  expect(flat['root.main.plot']).toBe(plot);
  expect(Object.keys(flattenModules({ joiner: '/', rootKey: 'm', rootNode: main }))[1]).toBe(
    'm/plot',
  );
});

it('gives each caller the default colours from the start', () => {
  const [first, second] = [ColorSeriesGenerator.kaw32(), ColorSeriesGenerator.kaw32()];
  // The scales hand out colours in the order in which keys are first seen. 'b' is second for the
  // first caller but first for the other, so the two must not share a scale.
  expect([first('a'), first('b'), second('b')]).toEqual(['#748CB2', '#9CC677', '#748CB2']);
  expect(ColorSeriesGenerator.kaw32dualaxis2().range()).toHaveLength(12);
});

describe('MeasureBasedColoring', () => {
  const { getColorScale, fillContexts2DomainInfo4MBC } = MeasureBasedColoring;

  it('colours ranges from the lowest up, and what has no value last', () => {
    const options = { numberOfTicks: 2, startColor: '#000000', endColor: '#ffffff' };
    const colors = getColorScale(0, 20, true, { ...options, nullColor: '#ff0000' });
    // Two ticks over 0 to 20 give ranges 10 wide. The empty range at the end stands for points
    // without a value and takes the null colour; the third argument asks for it.
    expect(colors.domain()).toEqual([[0, 10], [10, 20], []]);
    expect(colors.domain().map(colors)).toEqual(['#000000', '#ffffff', '#ff0000']);

    const palette = { ...options, colorPalette: ['#111111', '#222222'] };
    expect(getColorScale(0, 20, false, palette).range()).toEqual(['#111111', '#222222']);
  });

  it('leaves an outer range open where the given bounds do not hold the data', () => {
    // These bounds give the ranges 5 to 10 and 10 to 15. A minimum of 0 lies below them, so the
    // first range opens downward; a maximum of 16 opens the last one upward, and the other end
    // keeps its bound.
    const bounds = { numberOfTicks: 2, legendValues: [5, 10, 15] };
    const { MAX_VALUE } = Number;
    expect(getColorScale(0, 15, false, bounds).domain()).toEqual([
      [-MAX_VALUE, 10],
      [10, 15],
    ]);
    expect(getColorScale(5, 16, false, bounds).domain()[1]).toEqual([10, MAX_VALUE]);
  });

  it('has no range for values where there is none', () => {
    // A minimum above the maximum is what a search over no values leaves behind, so just the range
    // for missing values remains.
    const colors = getColorScale(Number.MAX_VALUE, -Number.MAX_VALUE, true, { numberOfTicks: 5 });
    expect([colors.domain(), colors.domainInfo.length]).toEqual([[[]], 1]);
  });

  it('files each data point with one range', () => {
    const colors = getColorScale(0, 20, true, { numberOfTicks: 2 });
    const points = [0, 10, 20, null, 99].map((val) => ({ val, ctx: { path: `at ${val}` } }));
    fillContexts2DomainInfo4MBC(colors, points);
    // A shared bound belongs to the upper range, so 10 is filed there, while the last range
    // includes its top, 20. The 99 lies outside and is filed nowhere.
    expect(colors.domainInfo.map(({ dpPaths }) => dpPaths)).toEqual([
      ['at 0'],
      ['at 10', 'at 20'],
      ['at null'],
    ]);
    // Without a scale the call must simply do nothing.
    fillContexts2DomainInfo4MBC(null, points);
  });
});
