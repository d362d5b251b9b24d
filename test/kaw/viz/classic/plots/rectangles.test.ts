/*
 * Checks plots made of rectangles: heat maps with their colour ranges and legend, and treemaps
 * with the algorithm that divides their area. Plots drawn alone are compared by position, size and
 * colour, while legend and selection need a whole chart with its modules. Fake timers run in each
 * test, so an animation stands still until its timers are run, and text measuring is installed
 * before anything is drawn.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import HeatMap from '../../../../../src/kaw/viz/classic/modules/manifests/HeatMap.ts';
import TreeMap from '../../../../../src/kaw/viz/classic/modules/manifests/TreeMap.ts';
import squarify from '../../../../../src/kaw/viz/classic/modules/treemap/squarify.ts';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { click, useDevice } from '../../../../support/chartInput.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, marksOf } from '../../../../support/classicPlots.ts';

const LAND = { land: ['DE', 'FR'] };
const YEAR = { year: [2020, 2021] };
const SIZE = { width: 200, height: 100 };
const STILL = { plotArea: { animation: { dataLoading: false } } };

beforeEach(() => {
  vi.useFakeTimers();
  installTextMeasuring();
  return () => vi.useRealTimers();
});

it('a heat map has a row for each member of the second dimension, the first at the bottom', () => {
  const { plot, root } = drawPlot(HeatMap, {
    dataset: crosstable(
      [LAND, YEAR],
      [
        {
          sales: [
            [0, 10],
            [null, 50],
          ],
        },
      ],
    ),
    size: SIZE,
    properties: { border: { visible: false }, startColor: '#000000', endColor: '#ffffff' },
  });
  const colors = plot.mbcLegendInfo().colorScale.range();

  // The row at y 50 is the year 2020. The values 0 and 10 fall into the first two ranges, a
  // missing value has the last colour of the scale to itself, and the highest value has the end
  // colour.
  expect(marksOf(root)).toEqual([
    [0, 50, 100, 50, colors[0]],
    [100, 50, 100, 50, colors[1]],
    [0, 0, 100, 50, colors.at(-1)],
    [100, 0, 100, 50, '#ffffff'],
  ]);
});

it('without a second dimension the cells of a heat map fill the height', () => {
  const dataset = crosstable([LAND], [{ sales: [[1, 2]] }]);
  const { root } = drawPlot(HeatMap, { dataset, size: SIZE });

  // The border is visible here and takes a pixel at the top and the bottom, which leaves 98 of
  // 100.
  expect(marksOf(root).map(([, y, , height]) => [y, height])).toEqual([
    [1, 98],
    [1, 98],
  ]);
});

it('the legend of a heat map selects the cells of a range, and follows the properties', () => {
  useDevice('mouse');
  const { chart, svg } = createClassicChart({
    type: 'heatmap',
    dataset: crosstable(
      [LAND, YEAR],
      [
        {
          sales: [
            [0, 10],
            [null, 50],
          ],
        },
      ],
    ),
    options: STILL,
  });
  const plot = (chart.controller!.rootUIComponent as any).modules()['root.main.plot'];
  const items = () => [...svg.querySelectorAll('.v-m-legend .v-legend-marker')];
  // The range bound to a legend marker is handed to the plot, which answers with the cells that
  // fall into it.
  const valuesOf = (item: any) =>
    plot.getDatapointsByRange(item.__data__).map((node: any) => node.__data__.val);

  // The legend runs from the highest range down, with the missing values at the end. From 0 to 50
  // there are five steps of 10, and the value 10 belongs to the one that begins with it.
  expect(items().map(valuesOf)).toEqual([[50], [], [], [10], [0], [null]]);
  vi.runAllTimers();
  // The first click selects the cell of 10, and the second, with the control key, adds the one
  // without a value, so two are selected.
  click(items()[3]);
  click(items()[5], { ctrlKey: true });
  expect(svg.querySelectorAll('.v-datapoint-selected')).toHaveLength(2);
  chart.update({ properties: { plotArea: { startColor: '#000000', endColor: '#ffffff' } } });
  // The first marker belongs to the highest range, so it has to take the new end colour.
  expect(items()[0].getAttribute('fill')).toBe('#ffffff');
});

it('a heat map holds no page by its size: many cells are there at once, and far too many refused', () => {
  // Keeps the expected refusal below from filling the output of the tests.
  vi.spyOn(Logger, 'error').mockImplementation(() => {});
  const draw = (size: number) => {
    const members = [...Array(size).keys()].map(String);
    const values = members.map(() => Array(size).fill(null));
    const dataset = crosstable([{ patient: members }, { drug: members }], [{ packs: values }]);
    return createClassicChart({ type: 'heatmap', dataset }).svg;
  };
  const opacityOf = (svg: Element) => svg.querySelector('.v-datashape')!.getAttribute('opacity');

  // Four cells start out invisible and are faded in, while 6,400 are shown at once without an
  // opacity. The 160,000 of the next check are refused with an error.
  expect([draw(2), draw(80)].map(opacityOf)).toEqual(['0', null]);
  expect(() => draw(400)).toThrow('[50016]');
});

it('boxes of a treemap share a row while that makes them less long', () => {
  // The weights add up to 19, so the first two take 12 / 19 of the width, 379 pixels, and are 200
  // high each. With the third box in the same column it would be 505 wide and the first box only
  // 150 high, which is longer, so a new row begins.
  const boxes = squarify([6, 6, 4, 3], { x: 0, y: 0, width: 600, height: 400 });

  expect(boxes.map((box) => Object.values(box).map(Math.round))).toEqual([
    [0, 0, 379, 200],
    [0, 200, 379, 200],
    [379, 0, 221, 229],
    [379, 229, 221, 171],
  ]);
});

it('a treemap has one group for each member, whatever the order of the rows, and nothing for what has no weight', () => {
  // The first two lands occur twice, with another one in between, so a group has to gather rows
  // that aren't next to each other.
  const members = {
    land: ['A name too long for its group', 'B', 'A name too long for its group', 'B', 'A'],
    city: ['a', 'b', 'c', 'd', 'e'],
  };
  const { plot, root } = drawPlot(TreeMap, {
    dataset: crosstable([members], [{ sales: [[2, 4, 3, -4, null]] }]),
    size: { width: 100, height: 1000 },
    properties: { border: { visible: false } },
  });
  const groups = root.selectAll('.v-labelarea').nodes();
  const pathsOf = (node: any) => node.labelContexts.map(({ path }: any) => path.dii_a1);
  // The area stands for the weight whatever shape a box has, so weights are compared as ratios of
  // areas.
  const areas = marksOf(root).map(([, , width, height]) => Number(width) * Number(height));
  // The boxes follow the groups and not the rows: 2 and 3 of the first land, then 4. The weights
  // -4 and null come last in this list only because they have no area to compare.
  const [first, second, third, ...others] = areas;

  expect(groups.map(pathsOf)).toEqual([[0, 2], [1, 3], [4]]);
  expect(groups.map(({ textContent }) => textContent)).toEqual([
    'A name too long for its group',
    '',
    '',
  ]);
  expect([first / second, (first + second) / third]).toEqual([
    expect.closeTo(2 / 3, 1),
    expect.closeTo(5 / 4, 1),
  ]);
  expect(others).toEqual([0, 0]);
  expect(marksOf(root)[0].at(-1)).toBe('#748cb2');
  // One row has no value, yet asking for such boxes finds none.
  expect(plot.getDatapointsByRange({ val: 'N/A', ctx: { path: [] } })).toEqual([]);
});
