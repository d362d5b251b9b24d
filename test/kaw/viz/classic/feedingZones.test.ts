/*
 * Checks which areas of a chart accept a dropped field, and which feeds each area takes. The first
 * tests draw real charts and compare the reported corners with the boxes on the page. For charts
 * with cells, a made-up type is registered and its picture written by hand, so the zones follow
 * from known modules and offsets. A type may also bring its own function.
 */
import { describe, expect, it } from 'vitest';
import VizManifests from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import type { VizManifest } from '../../../../src/kaw/viz/classic/manifests/types.ts';
import chartTypes from '../../../../src/kaw/viz/classic/manifests/Viz.ts';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import FeedingZoneUtil from '../../../../src/kaw/viz/classic/util/FeedingZoneUtil.ts';
import type { FeedingZone } from '../../../../src/kaw/viz/classic/util/feedingZones/types.ts';
import { createClassicChart } from '../../../support/classicCharts.ts';
import { crosstable } from '../../../support/classicData.ts';

/** By zone the feeds that it takes. */
const feedsOf = (zones: FeedingZone[]) =>
  Object.fromEntries(zones.map(({ name, feedDef }) => [name, feedDef.map(({ id }) => id)]));

describe('fields can be dropped', () => {
  const dataset = crosstable(
    [{ Country: ['China', 'Italy'] }, { Year: [2001, 2002] }],
    [
      {
        Profit: [
          [25, 136],
          [23, 80],
        ],
      },
    ],
  );
  // The order matters, since the feeds of a zone are compared as lists. The plot takes each of
  // them, while an axis takes only the feed that it shows.
  const data = ['regionColor', 'axisLabels', 'primaryValues'];

  // A bar chart lies on its side, so its x axis takes the values and its y axis the labels. The
  // dual column has them the other way round and a second value axis.
  it.each([
    ['bar', { plot: data, xAxis: ['primaryValues'], yAxis: ['axisLabels'] }],
    [
      'dual_column',
      {
        plot: [...data, 'secondaryValues'],
        xAxis: ['axisLabels'],
        yAxis: ['primaryValues'],
        yAxis2: ['secondaryValues'],
      },
    ],
  ])('where a %s chart shows them', (type, feeds) => {
    const { chart, holder } = createClassicChart({ type, dataset });
    const zones = chart.getAllFeedingZone()!;
    // Zones are given relative to the chart, while the browser measures from the window, so the
    // origin of the holder is subtracted below.
    const picture = holder.getBoundingClientRect();

    expect(feedsOf(zones)).toEqual({ ...feeds, legend: ['regionColor'] });
    for (const { name, bound } of zones) {
      const box = holder.querySelector(`.v-m-${name} .v-bound`)!.getBoundingClientRect();
      // Corners run clockwise from the top left, the order in which a zone lists its points.
      const corners = [
        [box.left, box.top],
        [box.right, box.top],
        [box.right, box.bottom],
        [box.left, box.bottom],
      ].map(([x, y]) => [x - picture.x, y - picture.y]);
      expect(bound).toHaveLength(1);
      expect(bound[0].flat()).toEqual(corners.flat().map((place) => expect.closeTo(place, 3)));
    }
  });
});

describe('a chart with cells', () => {
  // The type decides what the axis takes: value leads to primaryValues and category to axisLabels,
  // as the checks below show.
  const axis = (type: string) => ({
    id: 'kaw.viz.modules.axis',
    configure: { properties: { type } },
  });
  const plot = { id: 'kaw.viz.modules.bar' };

  /** The type has these modules in its main one; the picture holds the given markup. */
  function zonesIn(id: string, main: object, markup: string) {
    VizManifests.get('viz/bar');
    const type = {
      id,
      modules: { root: { id: 'kaw.viz.modules.rootContainer', modules: { main } } },
    };
    chartTypes.register(type as VizManifest);
    const page = document.createElement('div');
    page.innerHTML = `<svg class="v-m-root">${markup}</svg>`;
    // The markup has to be in the document, since elements outside it have no measurable boxes.
    document.body.append(page);
    return FeedingZoneUtil.getFeedingZoneFunction(id)(id, NodeSelection.of(page));
  }

  // Offsets add up when groups are nested: an axis at 1 inside a plot at 20 starts at 21.
  const bound = (name: string, x: number, inner = '') =>
    `<g class="v-m-${name}" transform="translate(${x},0)">
      <rect class="v-bound" width="10" height="10"/>${inner}</g>`;

  // The two inner x axes belong to the cells and form one zone with two areas, at 21 and 22. The
  // outer xAxis2 and yAxis are the heads and make up the multiplier, at 5 and 7. The markup holds
  // no plot within a cell, so that zone is there without an area.
  it('takes the members of which it has a cell each at its heads', () => {
    const cell = { id: 'kaw.viz.modules.xycontainer', modules: { plot, xAxis: axis('value') } };
    const zones = zonesIn(
      'viz/multi_test',
      { id: 'kaw.viz.modules.xycontainer', modules: { plot: cell } },
      bound('xAxis2', 5) +
        bound('yAxis', 7) +
        bound('plot', 20, bound('xAxis', 1) + bound('xAxis', 2)),
    );
    // Keeps just the x of the first corner of each area, which is enough to tell where it came
    // from.
    const starts = zones.map(({ name, bound: areas }) => [name, areas.map(([[x]]) => x)]);

    expect(starts).toEqual([
      ['plot', []],
      ['xAxis', [21, 22]],
      ['mainPlot', [20]],
      ['multiplier', [5, 7]],
    ]);
    expect(feedsOf(zones).xAxis).toEqual(['primaryValues']);
  });

  // The markup closes the root svg early and opens another at its end, so that the div elements
  // stand beside the picture and not inside it. No heads are drawn, which leaves the multiplier
  // without an area.
  it('can share the axes of its cells, which then stand beside its picture', () => {
    const cell = { id: 'kaw.viz.modules.xycontainer', modules: { plot, yAxis: axis('category') } };
    const div = (name: string, content = '') =>
      `<div class="v-m-${name}" style="width: 10px; height: 10px; left: 30px">${content}</div>`;
    const zones = zonesIn(
      'viz/trellis_test',
      {
        id: 'kaw.viz.modules.xycontainer',
        modules: { plot: cell, legend: { id: 'kaw.viz.modules.title' } },
      },
      `</svg>${div('yAxis')}${div('plot')}${div('legends', `<svg>${bound('legend', 1)}</svg>`)}<svg>`,
    );

    expect(zones.map(({ name, bound: areas }) => [name, areas.length])).toEqual([
      ['yAxis', 1],
      ['mainPlot', 1],
      ['legend', 1],
      ['multiplier', 0],
    ]);
    expect(feedsOf(zones).yAxis).toEqual(['axisLabels']);
    // The div is 30 from the left and the group in its svg is moved by 1 more.
    expect(zones[2].bound[0][0]).toEqual([31, 0]);
  });

  // The function itself is handed back, not a wrapper around it.
  it('has the answer of its own type, where that gives one', () => {
    const own = () => [];
    chartTypes.register({ id: 'viz/ownZones', modules: {}, feedingZone: own });
    expect(FeedingZoneUtil.getFeedingZoneFunction('viz/ownZones')).toBe(own);
  });
});
