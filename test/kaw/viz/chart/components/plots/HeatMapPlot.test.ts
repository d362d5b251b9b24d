/*
 * Draws small heat maps, and one tree map, through the chart helpers and checks the resulting SVG:
 * where cells lie, how they are filled and what the legend says. Most tests share one request of
 * three rows and spread their own properties, scales or rows over it. Expected lists follow the
 * order in which the cells are drawn, so they depend on that order as well as on the values. Tests
 * of a single category use a helper that hides the surroundings, so that the given size decides
 * the layout.
 */
import { describe, expect, it } from 'vitest';
import {
  type ChartRequest,
  createChart,
  drawChart,
  textsOf,
} from '../../../../../support/charts.ts';
import { drawnTexts } from '../../../../../support/chartTexts.ts';
import { cellsOf } from './cells.ts';

/**
 * Tue and South have no row together, so the grid of two days by two shops has one cell without a
 * value.
 */
const rows = [
  { day: 'Mon', shop: 'North', sold: 0 },
  { day: 'Mon', shop: 'South', sold: 20 },
  { day: 'Tue', shop: 'North', sold: 100 },
];
const heatmap: ChartRequest = {
  type: 'heatmap',
  rows,
  bindings: { categoryAxis: ['day'], categoryAxis2: ['shop'], color: ['sold'] },
};
const bare = {
  title: { visible: false },
  legend: { visible: false },
  categoryAxis: { visible: false },
};

/**
 * The index of a name serves as its value, so names must differ but need no numbers of their own.
 * Hidden title, legend and axis and a padding of 0 keep these from taking part of the size.
 */
function ofOneCategory(names: string[], size: [number, number]) {
  return drawChart({
    type: 'heatmap',
    rows: names.map((day, sold) => ({ day, sold })),
    bindings: { categoryAxis: ['day'], color: ['sold'] },
    properties: { ...bare, general: { layout: { padding: 0 } } },
    size,
  });
}

function legendColors(svg: Element) {
  return Array.from(svg.querySelectorAll('.v-mbc-legend-item'), (item) =>
    item.getAttribute('fill'),
  );
}

describe('heat maps', () => {
  it('have each value where the labels of its two categories meet', () => {
    const svg = drawChart({
      ...heatmap,
      properties: { plotArea: { dataLabel: { visible: true } } },
    });
    // Direction 0 compares x for the labels below, 1 compares y for those at the side. A label
    // counts as beside a point if their centres differ by less than 5; with no such label the text
    // becomes "undefined" and the comparison fails.
    const beside = (axis: string, direction: 0 | 1, at: number[]) =>
      drawnTexts(svg, `.v-m-${axis} .v-axis-item`).find(
        ({ centre }) => Math.abs(centre[direction] - at[direction]) < 5,
      )?.text;

    expect(
      drawnTexts(svg, '.v-datalabel').map(
        ({ text, centre }) =>
          `${beside('categoryAxis', 0, centre)} ${beside('categoryAxis2', 1, centre)} ${text}`,
      ),
    ).toEqual(['Mon South 20', 'Mon North 0', 'Tue South No value', 'Tue North 100']);
  });

  it('colour a cell as the legend colours its range, a bound as the range above it', () => {
    const svg = drawChart(heatmap);
    // The items run from the highest range down, with the one for missing values last. The value
    // 20 bounds two ranges, 0 to 20 and 20 to 40, and must take the colour of the latter, hence
    // "second" for Mon South.
    const [highest, , , second, lowest, none] = legendColors(svg);

    expect(textsOf(svg, '.v-mbc-content')).toEqual([
      '100',
      '80',
      '60',
      '40',
      '20',
      '0',
      'No value',
    ]);
    expect(cellsOf(svg).map(({ fill }) => fill)).toEqual([second, lowest, none, highest]);
  });

  it('keep their legend when it moves to the bottom, and thin its labels where it is short', () => {
    const { chart, svg } = createChart(heatmap);

    chart.size({ width: 180, height: 300, auto: false });
    expect(legendColors(svg)).toHaveLength(6);
    // The width of 180 costs the legend its inner bounds only: all six colours stay, and the outer
    // bounds still tell the direction.
    expect(textsOf(svg, '.v-mbc-content')).toEqual(['100', '0', 'No value']);
  });

  it('take their ranges from the scale, and write no end that the data passes', () => {
    const scales = [
      {
        feed: 'color',
        numOfSegments: 3,
        legendValues: [0, 10, 30, 50],
        startColor: '#000000',
        endColor: '#ffffff',
      },
    ];
    const svg = drawChart({ ...heatmap, scales });

    // The scale ends at 50 but the data reaches 100, so 50 is not written as an upper end. The
    // lower end 0 is also the smallest value and stays.
    expect(textsOf(svg, '.v-mbc-content')).toEqual(['30', '10', '0', 'No value']);
    expect(legendColors(svg).slice(0, 3)).toEqual(['#ffffff', '#808080', '#000000']);
  });

  it('list the rules where these colour the cells', () => {
    const rules = [
      { dataContext: { day: 'Tue' }, properties: { color: '#ff0000' }, displayName: 'Late' },
    ];
    const svg = drawChart({ ...heatmap, properties: { plotArea: { dataPointStyle: { rules } } } });

    expect(textsOf(svg, '.v-color-content')).toContain('Late');
    expect(svg.querySelector('.v-mbc-content')).toBeNull();
    // The rule asks for the day alone, so it also colours the empty cell of Tue and South, third
    // in drawing order.
    expect(cellsOf(svg).map(({ fill }) => fill === '#ff0000')).toEqual([false, false, true, true]);
  });

  it.each<[string, Partial<ChartRequest>]>([
    ['heat map', {}],
    [
      'tree map',
      { type: 'treemap', bindings: { title: ['shop'], weight: ['size'], color: ['sold'] } },
    ],
  ])(
    'in a %s, a cell without a value is none of the others, which are said to be fine',
    (_, request) => {
      // Of the values 100, 20 and null, the first meets the rule and the second falls to the
      // others. The null must get neither colour, or the count for green would be 2.
      const dataPointStyle = {
        rules: [{ dataContext: { sold: { min: 50 } }, properties: { color: '#ff0000' } }],
        others: { properties: { color: '#00ff00' }, displayName: 'Fine' },
      };
      const svg = drawChart({
        ...heatmap,
        rows: [
          { day: 'Mon', shop: 'North', size: 3, sold: 100 },
          { day: 'Mon', shop: 'South', size: 2, sold: 20 },
          { day: 'Mon', shop: 'West', size: 1, sold: null },
        ],
        properties: { plotArea: { dataPointStyle } },
        ...request,
      });

      const countOf = (color: string) => cellsOf(svg).filter(({ fill }) => fill === color).length;
      expect(['#ff0000', '#00ff00'].map(countOf)).toEqual([1, 1]);
    },
  );

  it('lay one category out in the rows whose cells are nearest to squares', () => {
    // Seven cells in 700 by 200 would be about 100 by 200 in one row, 175 by 100 in two and 233 by
    // 67 in three. Two rows come nearest to squares, which gives four cells and then three.
    const cells = cellsOf(ofOneCategory([...'ABCDEFG'], [700, 200]));

    const rowAt = (top: number) => cells.filter(({ y }) => y === top).map(({ name }) => name);

    expect([rowAt(cells[0].y), rowAt(cells[6].y)]).toEqual([[...'ABCD'], [...'EFG']]);
    expect(cells[1].x - cells[0].x - cells[0].width).toBeCloseTo(2);
  });

  it('shorten only the names that are too long', () => {
    const cells = cellsOf(ofOneCategory(['1', '1 0', 'A name that is far too long'], [240, 120]));

    expect(cells.map(({ name }) => name)).toEqual([
      '1',
      '1 0',
      expect.stringMatching(/^A name.*\.\.\.$/),
    ]);
  });
});
