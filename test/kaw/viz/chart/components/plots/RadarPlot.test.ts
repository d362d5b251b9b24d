/*
 * Draws radar charts and checks the net, the ring labels, the branch names and the markers.
 * Geometry is read back from the SVG: the centre comes from a branch line and the scale from the
 * label of a ring, so no pixel sizes are written into the expectations. Further tests redraw after
 * a change of size, crowd a small card with texts, and compare the attributes of markers under
 * different style settings.
 */
import { describe, expect, it } from 'vitest';
import {
  type ChartRequest,
  createChart,
  drawChart,
  textsOf,
} from '../../../../../support/charts.ts';
import { drawnTexts, inChart, textFaults } from '../../../../../support/chartTexts.ts';

/**
 * The null for C leaves a gap in the middle of the net, and the constant area matters only where
 * branches are named by two members.
 */
const radar: ChartRequest = {
  type: 'radar',
  rows: [40, 20, null, 10].map((score, index) => ({ skill: 'ABCD'[index], score, area: 'X' })),
  bindings: { categoryAxis: ['skill'], valueAxis: ['score'] },
};

describe('radar charts', () => {
  it('close a net through the values, counter-clockwise from the top, by the labels of the rings', () => {
    const svg = drawChart(radar);
    const net = svg.querySelector('.v-radar-net')!;
    const branch = svg.querySelector('.v-radar-branch-axis')!;
    const [cx, cy] = ['x1', 'y1'].map((name) => Number(branch.getAttribute(name)));
    const ring = drawnTexts(svg, '.v-m-valueAxis').find(({ text }) => text === '40')!;
    // Pixels for one unit of score: the height of the label 40 above the centre, divided by 40.
    // Both points are first brought into the coordinates of the chart.
    const unit = (inChart(branch, [cx, cy])[1] - ring.centre[1]) / 40;
    const corners = net
      .getAttribute('d')!
      .slice(1)
      .split('L')
      .map((corner) => {
        const [x, y] = corner.split(',').map(Number);
        // The y difference is turned round because SVG counts downwards. Adding 0 makes a rounded
        // -0 a plain 0, which toEqual would otherwise tell apart.
        return [x - cx, cy - y].map((length) => Math.round(length / unit) + 0);
      });

    // A lies 40 up, B 20 to the left and D 10 to the right; C has no corner, and the last corner
    // repeats the first to close the net.
    expect(corners).toEqual([
      [0, 40],
      [-20, 0],
      [10, 0],
      [0, 40],
    ]);
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(3);
  });

  it('have a ground beneath the labels of the rings, since markers may lie there', () => {
    const properties = { general: { background: { color: '#123456' } } };
    const labels = drawChart({ ...radar, properties }).querySelectorAll('.v-m-valueAxis .v-label');
    const fills = Array.from(labels, ({ firstElementChild }) =>
      firstElementChild!.getAttribute('fill'),
    );
    // The count is checked too, since a single label would make the set of one colour prove
    // little.
    expect([fills.length > 1, new Set(fills)]).toEqual([true, new Set(['#123456'])]);
  });

  it('name a branch by all its members, and draw once after a change of size', () => {
    const bindings = { ...radar.bindings, categoryAxis: ['area', 'skill'] };
    const { chart, svg } = createChart({ ...radar, bindings });

    // The second drawing has to replace the first: a net or ring label left over from it would be
    // counted twice.
    chart.size({ width: 500, height: 400, auto: false });
    expect(textsOf(svg, '.v-axis-item')).toEqual(['X/A', 'X/B', 'X/C', 'X/D']);
    expect(svg.querySelectorAll('.v-radar-net')).toHaveLength(1);
    expect(textsOf(svg, '.v-m-valueAxis').filter((text) => text === '40')).toHaveLength(1);
  });

  it.each([
    [12, 'Skill'],
    [7, 'A skill with a name that is far too long'],
    [200, 'Skill'],
  ])('with %i branches called "%s" keep their texts apart on a small card', (length, name) => {
    const rows = Array.from({ length }, (_, index) => ({
      skill: `${name} ${index}`,
      score: (index * 370) % 1000,
    }));
    const properties = {
      title: { visible: false },
      plotArea: { dataLabel: { visible: true }, polarAxis: { title: { visible: true } } },
    };

    expect(
      textFaults(drawChart({ ...radar, rows, properties, size: [320, 180] }), [320, 180]),
    ).toEqual([]);
  });
});

describe('the markers of a radar', () => {
  const markersOf = (plotArea: object) => {
    const svg = drawChart({
      type: 'radar',
      rows: ['a', 'b'].map((skill) => ({ skill, level: 1 })),
      bindings: { categoryAxis: ['skill'], color: ['measureNames'], valueAxis: ['level'] },
      properties: { plotArea },
    });
    return Array.from(svg.querySelectorAll('.v-datapoint > :first-child'), (marker) =>
      ['d', 'fill', 'stroke'].map((name) => marker.getAttribute(name)),
    );
  };
  const hollow = { color: '#ff0000', pattern: 'noFill' };

  // A series rule nests the marker's look under dataPoint, while a data point rule holds it
  // directly. Both must end in the same fill and stroke.
  it.each([
    ['seriesStyle', { dataContext: { level: '*' }, properties: { dataPoint: hollow } }],
    ['dataPointStyle', { dataContext: { skill: 'a' }, properties: hollow }],
  ])('are hollow where a rule of the %s says so', (style, rule) => {
    expect(markersOf({ [style]: { rules: [rule] } })[0].slice(1)).toEqual([
      'transparent',
      '#ff0000',
    ]);
  });

  it('fall back from an unknown shape and a negative size', () => {
    // The path is compared along with fill and stroke, so both shape and size have to equal those
    // of a chart without settings.
    expect(markersOf({ marker: { shape: 'blot', size: -4 } })).toEqual(markersOf({}));
  });
});
