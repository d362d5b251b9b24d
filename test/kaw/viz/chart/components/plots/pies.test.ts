/*
 * Draws pies and donuts and checks their geometry, highlighting and outlines on the finished SVG.
 * draw turns a list of values into a chart, slicesOf finds the paths of the slices in document
 * order, and edgeOf recovers angles and radii from the path text. Expected angles are therefore
 * shares of a full turn and do not depend on the size of the chart.
 */
import { describe, expect, it } from 'vitest';
import { createChart } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';

/**
 * Every value gets a name of its own and so its own slice, while the kinds alternate, starting
 * with "even". That lets a highlight by kind cover several slices.
 */
function draw(type: string, values: (number | null)[], plotArea = {}, size?: [number, number]) {
  return createChart({
    type,
    size,
    rows: values.map((Sales, index) => ({
      Kind: index % 2 ? 'odd' : 'even',
      Name: `n${index}`,
      Sales,
    })),
    bindings: { color: ['Name', 'Kind'], size: ['Sales'] },
    properties: { plotArea, general: { groupData: false } },
  });
}

const slicesOf = (svg: Element) => [...svg.querySelectorAll('.v-datapoint-group > g > path')];

/** The outer edge of a slice as its path draws it; turns are shares of the circle from the top. */
function edgeOf(slice: Element) {
  const path = slice.getAttribute('d')!;
  // The outer edge comes first in the path, so cutting at the first line or closing command keeps
  // the inner edge of a donut out of the angles.
  const [outer] = path.split(/[LZ]/);
  // Takes the start point after M and the end point of each arc, which follows the arc's last
  // flag.
  const points = Array.from(outer.matchAll(/(?:M|,[01] )(-?[\d.]+),(-?[\d.]+)/g), ([, x, y]) => [
    +x,
    +y,
  ]);
  // With y pointing down, atan2(x, -y) is 0 at the top and grows clockwise: the point (1, 0) gives
  // 0.25.
  const turns = points.map(([x, y]) => Math.atan2(x, -y) / (2 * Math.PI));
  // Steps are taken modulo one turn, so crossing the top does no harm. A full circle comes out as
  // 1 because it is summed from shorter arcs, such as 0.5 + 0.5; a single step of a whole turn
  // would count as 0.
  const span = turns
    .slice(1)
    .reduce((sum, turn, index) => sum + ((turn - turns[index] + 1) % 1), 0);
  // Radii stay in path order with repeats removed, so the outer one is first and the inner one of
  // a donut second.
  const radii = new Set(Array.from(path.matchAll(/A([\d.]+)/g), ([, radius]) => Number(radius)));

  return { turns: [(turns[0] + 1) % 1, span].map((turn) => +turn.toFixed(3)), radii: [...radii] };
}

describe('the slices', () => {
  // Beside positive values, negative ones and nulls get no slice: 3 and 1 share the circle as 0.75
  // and 0.25. If all are negative, their sizes count. A zero keeps a slice without a span.
  it.each<[(number | null)[], number[][]]>([
    [
      [1, 2, 5],
      [
        [0, 0.125],
        [0.125, 0.25],
        [0.375, 0.625],
      ],
    ],
    [
      [3, -2, null, 1],
      [
        [0, 0.75],
        [0.75, 0.25],
      ],
    ],
    [
      [-3, -1],
      [
        [0, 0.75],
        [0.75, 0.25],
      ],
    ],
    [
      [1, 0, 1],
      [
        [0, 0.5],
        [0.5, 0],
        [0.5, 0.5],
      ],
    ],
    [[7], [[0, 1]]],
    [
      [0, 0],
      [
        [0, 0],
        [0, 0],
      ],
    ],
  ])('of %j begin and span %j', (values, expected) => {
    for (const type of ['pie', 'donut']) {
      const { svg } = draw(type, values);
      expect(slicesOf(svg).map((slice) => edgeOf(slice).turns)).toEqual(expected);
    }
  });

  it.each<[number, number]>([
    [320, 180],
    [800, 500],
    [200, 600],
  ])('fill the plot of a chart of %i × %i and stay inside it', (...size) => {
    const { svg } = draw('donut', [1, 2], { innerRadiusRatio: 0.5 }, size);
    const bound = svg.querySelector('.v-plot-bound')!;
    const [slice] = slicesOf(svg);
    const [outer, inner] = edgeOf(slice).radii;
    // The arcs are drawn around the slice's own origin, so mapping [0, 0] into the chart gives the
    // centre of the donut.
    const [[x, y], [left, top]] = [inChart(slice, [0, 0]), inChart(bound, [0, 0])];
    const [width, height] = ['width', 'height'].map((side) => Number(bound.getAttribute(side)));

    // The distance from the centre to the nearest side of the plot exceeds the outer radius by a
    // gap of 8 pixels, whatever the proportions of the chart.
    expect(Math.min(x - left, left + width - x, y - top, top + height - y) - outer).toBeCloseTo(8);
    expect(inner).toBeCloseTo(outer / 2);
  });

  // The second row shows the limit: a radius of 0.9 is drawn as 0.4 of the side.
  it.each([
    [0.25, 0.25],
    [0.9, 0.4],
  ])('with a radius of %j take %j of the smaller side', (radius, share) => {
    const { svg } = draw('pie', [1, 2], { radius });
    const height = Number(svg.querySelector('.v-plot-bound')!.getAttribute('height'));
    expect(edgeOf(slicesOf(svg)[0]).radii[0]).toBeCloseTo(share * height);
  });
});

describe('a highlight', () => {
  const highlight = (Kind: string) => ({ highlight: { highlightContext: [{ Kind }] } });
  const centreOf = (svg: Element) =>
    Array.from(svg.querySelectorAll('.v-datapoint-group tspan'), (line) => line.textContent);

  it('names the share of its slices alone, and greys the others', () => {
    const { svg, chart } = draw('donut', [1, 4, 3], highlight('even'));

    // The even slices hold 1 and 3 of a total of 8, hence 50.0%. The greyed slice also stops being
    // a data point, which leaves two of three.
    expect(centreOf(svg)).toEqual(['even', '50.0%']);
    expect(slicesOf(svg)[1].getAttribute('fill')).toBe('#cccccc');
    expect(svg.querySelectorAll('.v-datapoint')).toHaveLength(2);

    chart.size({ width: 600, height: 400 });
    expect(centreOf(svg)).toEqual(['even', '50.0%']);
    // No slice has this kind, so the text in the centre has to go.
    chart.properties({ plotArea: highlight('none') });
    expect(centreOf(svg)).toEqual([]);
  });

  it('means nothing to a pie', () => {
    const { svg } = draw('pie', [1, 4, 3], highlight('even'));
    expect([centreOf(svg), svg.querySelectorAll('.v-datapoint').length]).toEqual([[], 3]);
  });
});

// The second slice is a thousandth of the circle, too narrow to show any fill beside an outline.
it('outlines no slice that the outline would cover', () => {
  const { svg } = draw('pie', [999, 1], { dataPoint: { stroke: { visible: true } } });
  expect(slicesOf(svg).map((slice) => slice.hasAttribute('stroke'))).toEqual([true, false]);
});
