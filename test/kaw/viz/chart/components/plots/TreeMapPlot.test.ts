/*
 * Draws tree maps from seven small rows and reads the resulting SVG back as rectangles. The shared
 * request gives a flat map, which the first test measures; the second adds a group level and a
 * colour, and resizes the chart before reading it. The last test uses two rows of its own in a
 * small chart, where one group is too slight to show its name.
 */
import { describe, expect, it } from 'vitest';
import Constants from '../../../../../../src/kaw/viz/framework/common/util/Constants.ts';
import {
  type ChartRequest,
  createChart,
  drawChart,
  textsOf,
} from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';
import { cellsOf } from './cells.ts';

/**
 * Rows look their weight up by name, so the order of these keys has no effect.
 */
const weights = { Other: 6, 2023: 6, 2022: 4, constructor: 3, Gone: -5, None: null, Last: 1 };
const treemap: ChartRequest = {
  type: 'treemap',
  rows: ['Other', '2023', '2022', 'constructor', 'Gone', 'None', 'Last'].map((name, index) => ({
    name,
    region: index < 2 ? 'East' : 'West',
    size: weights[name as keyof typeof weights],
    growth: index,
  })),
  bindings: { title: ['name'], weight: ['size'] },
};

describe('tree maps', () => {
  it('fill the plot with near squares whose areas follow the positive weights', () => {
    const svg = drawChart({ ...treemap, properties: { plotArea: { border: { visible: false } } } });
    const bound = svg.querySelector('.v-plot-bound')!;
    const area = Number(bound.getAttribute('width')) * Number(bound.getAttribute('height'));
    const leaves = cellsOf(svg);

    // The positive weights add up to 20, so a leaf's share of the plot times 20 gives its weight
    // back: 6 of 20 reads as 6. Gone, at -5, and None, at null, get no leaf.
    expect(
      leaves.map(({ name, width, height }) => [
        name,
        Math.round((200 * width * height) / area) / 10,
      ]),
    ).toEqual([
      ['2022', 4],
      ['2023', 6],
      ['Other', 6],
      ['constructor', 3],
      ['Last', 1],
    ]);
    // Longer side over shorter, whichever way the leaf lies.
    expect(
      Math.max(...leaves.map(({ width, height }) => Math.max(width / height, height / width))),
    ).toBeLessThan(3);
    const [fill, ...others] = new Set(leaves.map((leaf) => leaf.fill));
    expect(Constants.COLOR.QUANTIZE.PALETTE).toContain(fill);
    expect(others).toEqual([]);
  });

  it('put leaves beneath the name of their group, also when drawn again', () => {
    const { chart, svg } = createChart({
      ...treemap,
      bindings: { title: ['region', 'name'], weight: ['size'], color: ['growth'] },
      properties: { plotArea: { dataLabel: { visible: true } } },
    });
    chart.size({ width: 700, height: 400, auto: false });

    const groups = Array.from(svg.querySelectorAll('.v-labelarea'), (band) => {
      const [left, bottom] = inChart(band, [0, Number(band.getAttribute('height'))]);
      const right = left + Number(band.getAttribute('width'));
      // A leaf belongs to a band when it starts within the band's width and at or beneath its
      // lower edge.
      const members = cellsOf(svg).filter(({ x, y }) => x >= left && x < right && y >= bottom);
      return [...textsOf(band.parentElement!, ''), ...members.map(({ name }) => name)];
    });

    expect(groups).toEqual([
      ['East', '2023', 'Other'],
      ['West', '2022', 'constructor', 'Last'],
    ]);
    expect(textsOf(svg, '.v-datalabel')).toEqual(['6', '6', '4', '3', '1']);
    // Last has the highest growth, 6, and shares its fill with the first legend item.
    expect(cellsOf(svg).at(-1)!.fill).toBe(
      svg.querySelector('.v-mbc-legend-item')!.getAttribute('fill'),
    );
  });

  it('begin each group with a band, so that none seems to belong to the one above', () => {
    const rows = [
      { region: 'Africa', name: 'Nigeria', size: 12 },
      { region: 'Europe', name: 'Germany', size: 1 },
    ];
    const bindings = { title: ['region', 'name'], weight: ['size'] };
    const svg = drawChart({ type: 'treemap', rows, bindings, size: [200, 260] });
    const bands = [...svg.querySelectorAll('.v-labelarea')];

    // Europe holds 1 of 13 parts, so its band carries no text but must still have a height.
    expect(bands.map((band) => textsOf(band.parentElement!, ''))).toEqual([['Africa'], []]);
    expect(Number(bands[1].getAttribute('height'))).toBeGreaterThan(2);
  });
});
