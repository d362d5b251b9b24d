/*
 * Draws horizontal bullets from three groups of measures (values, targets and references) and
 * reads back the rectangles in drawing order, which decides what covers what. The later tests vary
 * the gap between bullets and follow a range as it is fixed, released and replaced by new data.
 */
import { expect, it } from 'vitest';
import Bullet from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Bullet.ts';
import type NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, labelPlot, labelsOf } from '../../../../support/classicPlots.ts';

const SIZE = { width: 200, height: 200 };
const LAND = { land: ['DE', 'FR'] };
const dataset = crosstable(
  [LAND],
  [
    { actual: [[50, null]], forecast: [[20, 30]] },
    { target: [[60, -20]] },
    { low: [[40, 10]], high: [[100, 80]] },
  ],
);

/** What each part of a bullet covers. */
const partsOf = (root: NodeSelection<any, any>) =>
  root
    .selectAll('rect[class^=v-]:not(.v-bound)')
    .nodes()
    .map((part) => [
      part.getAttribute('class'),
      ...['x', 'y', 'width', 'height'].map((side) => Math.round(Number(part.getAttribute(side)))),
    ]);

it('bullets show values before references, the largest of these at the back', () => {
  const { plot, root } = drawPlot(Bullet, { dataset, size: SIZE });
  plot.primaryDataRange({ min: -100, max: 100 });
  plot(root);

  // One unit is one pixel and zero is at 100. The reference of 100 is drawn before that of 40, or
  // it would hide it. The forecast continues where the actual value ends, at 150, but starts at
  // zero where that is null. Targets are 2 wide and centred on their value.
  expect(partsOf(root)).toEqual([
    ['v-reference', 100, 19, 100, 63],
    ['v-reference', 100, 19, 40, 63],
    ['v-effect', 100, 29, 50, 42],
    ['v-effect', 150, 29, 20, 42],
    ['v-target', 159, 9, 2, 82],
    ['v-reference', 100, 119, 80, 63],
    ['v-reference', 100, 119, 10, 63],
    ['v-effect', 100, 129, 30, 42],
    ['v-target', 79, 109, 2, 82],
  ]);
  labelPlot(plot);
  expect(labelsOf(root).map(([text]) => text)).toEqual(['50']);
});

// A bullet has 100 pixels, so a gap of 20 leaves 80. Gaps of 4 and 120 are not taken and give the
// usual 63.
it.each([
  [20, 80],
  [4, 63],
  [120, 63],
])('a gap of %i between bullets leaves references a height of %i', (barGap, height) => {
  const { root } = drawPlot(Bullet, { dataset, size: SIZE, properties: { barGap } });
  expect(partsOf(root)[0].at(-1)).toBe(height);
});

it('a range that is no longer fixed stays as it was rounded, until there is new data', () => {
  const { plot, update } = drawPlot(Bullet, { dataset, size: SIZE });

  plot.primaryDataRange({ min: 0, max: 950, from: 'axis' });
  plot.primaryDataRange(null);
  // Releasing the range twice must not change it again.
  plot.primaryDataRange(null);
  expect(plot.primaryDataRange()).toEqual({ min: 0, max: 1000 });
  update(dataset);
  expect(plot.primaryDataRange()).toEqual({ min: -20, max: 100 });
});
