/*
 * Calls the renderers of bars, series, lines and radar gridlines directly, without a chart, and
 * checks the SVG they leave. Bars and lines are first created and then updated, because an update
 * works on an element that still carries its earlier attributes.
 */
import { expect, test } from 'vitest';
import type { WrapperConfig } from '../../../../../../src/kaw/viz/chart/components/plots/types.ts';
import BarRenderer from '../../../../../../src/kaw/viz/chart/components/renderers/BarRenderer.ts';
import GridlineRenderer from '../../../../../../src/kaw/viz/chart/components/renderers/GridlineRenderer.ts';
import LineRenderer from '../../../../../../src/kaw/viz/chart/components/renderers/LineRenderer.ts';
import SeriesRenderer from '../../../../../../src/kaw/viz/chart/components/renderers/SeriesRenderer.ts';
import ValueScale from '../../../../../../src/kaw/viz/chart/scales/ValueScale.ts';
import Selection from '../../../../../../src/kaw/viz/framework/common/svg/Selection.ts';

// A bar is drawn at least 1 wide, so 0.3 becomes 1. The border is left out at a width of 2.5 and
// drawn at 3.5, and the last row keeps one nearly as wide as its bar.
test.each([
  [0.3, 1, '1', null],
  [2.5, 1, '2.5', null],
  [3.5, 1, '3.5', '1'],
  [5, 4, '5', '4'],
])('a bar %s wide with a border of %s', (width, strokeWidth, drawnWidth, drawnBorder) => {
  const graphic = { width, height: 50, fill: 'red', stroke: 'blue', strokeWidth };
  const updated = BarRenderer({ graphic: { ...graphic, width: 40 } })!;

  // The updated bar began 40 wide with a border, so the update must also take away a border that
  // no longer fits.
  BarRenderer.update!(updated, { graphic });
  for (const bar of [BarRenderer({ graphic })!, updated]) {
    expect([bar.getAttribute('width'), bar.getAttribute('stroke-width')]).toEqual([
      drawnWidth,
      drawnBorder,
    ]);
  }
});

test('a series of a higher layer lies on top', () => {
  const parent = Selection.create('g').node;
  // Only series 0 has a layer. SVG paints later elements over earlier ones, so it must come last,
  // while 1 and 2 keep their order: "120".
  const renderer = new SeriesRenderer((_group, _points, index) => (index === 0 ? 1 : undefined));
  const box = { x: 0, y: 0, width: 0, height: 0 };
  const config: WrapperConfig = { graphic: box, data: { ...box, translate: [0, 0] } };

  renderer.init(3);
  for (const index of [0, 1, 2]) {
    renderer.addDataPoint(index, 0, config, box, Selection.create('g').text(index).node);
  }
  renderer.render(parent);
  expect(parent.textContent).toBe('120');
});

test('an updated line keeps its colour and loses its dashes', () => {
  const renderer = LineRenderer();
  const path = renderer({ points: [], graphic: { color: 'red', width: 2, dash: '1,1' } });

  // The empty graphic separates the two rules: a missing colour leaves the old one in place, a
  // missing dash removes it.
  renderer.update(path, {
    points: [
      [0, 1],
      [2, 3],
    ],
    graphic: {},
  });
  expect(['d', 'stroke', 'stroke-dasharray'].map((name) => path.getAttribute(name))).toEqual([
    'M0,1L2,3',
    'red',
    null,
  ]);
});

test('a radar has a closed polygon at each tick but the centre', () => {
  const root = Selection.create('g');
  // Values from 0 to 100 become radii from 0 to 50. The tick at 0 has no radius and gets no
  // polygon, which leaves two, the outer one at index 1.
  const scale = new ValueScale([0, 100], [0, 50]).setTickHint(2);
  const angles = [0, 0.5, 1, 1.5].map((turn) => turn * Math.PI);

  GridlineRenderer.drawRadarGridLine(root, { x: 50, y: 50 }, angles, scale, { visible: true });
  const polygons = root.children()[0].children();
  const sides = polygons[1]
    .children()
    .map((line) => ['x1', 'y1', 'x2', 'y2'].map((name) => line.attr(name)).join());

  expect(polygons).toHaveLength(2);
  // Each side starts where the one before ended, and the last returns to 100,50, the start of the
  // first.
  expect(sides).toEqual(['100,50,50,0', '50,0,0,50', '0,50,50,100', '50,100,100,50']);
});
