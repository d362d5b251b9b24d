/*
 * Checks how feeds become the bindings from which a classic chart is drawn. FeedUtils matches the
 * fields of the feeds with the axes and measure groups of a dataset, and draw hands the result
 * straight to core, without a Chart control in between. The marks in the drawing then prove that
 * the bindings are usable, for real data as well as for the placeholders of IncompleteGhost.
 */
import { beforeAll, expect, it, onTestFinished } from 'vitest';
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import core from '../../../../src/kaw/viz/classic/api/core.ts';
import Viz from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import FeedUtils from '../../../../src/kaw/viz/controls/common/feeds/FeedUtils.ts';
import HierarchyLevelObject from '../../../../src/kaw/viz/controls/common/feeds/HierarchyLevelObject.ts';
import IncompleteGhost from '../../../../src/kaw/viz/controls/common/utils/IncompleteGhost.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

/**
 * The chart is destroyed before its container is removed, also when the test fails.
 */
function draw(type: string, data: CrosstableDataset, feeding: unknown): HTMLElement {
  const container = document.body.appendChild(document.createElement('div'));
  const chart = core.createViz({
    type,
    container,
    data,
    feeding,
    size: { width: 600, height: 400 },
  } as any);
  onTestFinished(() => {
    core.destroyViz(chart as any);
    container.remove();
  });
  return container;
}

const dimension = (id: string) => new AnalysisObject(id, id, 'dimension');
/**
 * City is the selected level. Country and City therefore take part in the binding, while Street
 * does not, and the dataset below has no such field.
 */
const place = new AnalysisObject('Place', 'Place', 'hierarchy', 'hierarchy', [
  new HierarchyLevelObject('country', 'Country', dimension('Country')),
  new HierarchyLevelObject('city', 'City', dimension('City')).selected(true),
  new HierarchyLevelObject('street', 'Street', dimension('Street')),
]);

// The lost field is unknown to the dataset. It stands last in one feed and first in the other, so
// it must be skipped at either place without hiding its neighbor.
it.each([
  ['any order', []],
  ['any order that has lost fields', [dimension('Renamed')]],
])('binds data in %s, hierarchies down to the selected level', (_, lost) => {
  const dataset = new CrosstableDataset();
  dataset.data({
    analysisAxis: [
      {
        index: 1,
        data: [
          { name: 'Country', values: ['A', 'A'] },
          { name: 'City', values: ['X', 'Y'] },
        ],
      },
      { index: 2, data: [{ name: 'Year', values: ['2025', '2026'] }] },
    ],
    measureValuesGroup: [
      {
        index: 1,
        data: [
          {
            name: 'Revenue',
            values: [
              [1, 2],
              [3, 4],
            ],
          },
        ],
      },
    ],
  });
  const feeds = [
    new FeedItem('axisLabels', 'Dimension', [place, ...lost]),
    new FeedItem('regionColor', 'Dimension', [...lost, dimension('Year')]),
    new FeedItem('primaryValues', 'Measure', [new AnalysisObject('Revenue', 'Revenue', 'measure')]),
  ];
  // Fields are found by name: Country and City lie on the axis with index 1, Year on that with
  // index 2. The bindings come out in another order than the feeds went in.
  const feeding = FeedUtils.buildFeedings('viz/column', feeds, dataset);
  expect(feeding).toEqual([
    { feedId: 'regionColor', binding: [{ type: 'analysisAxis', index: 2 }] },
    { feedId: 'axisLabels', binding: [{ type: 'analysisAxis', index: 1 }] },
    { feedId: 'primaryValues', binding: [{ type: 'measureValuesGroup', index: 1 }] },
  ]);
  // Two cities in two years make four data points.
  expect(draw('viz/column', dataset, feeding).querySelectorAll('.v-datapoint')).toHaveLength(4);
});

it('draws placeholders for every type', () => {
  const empty: string[] = [];
  // The ids of failing types are collected, so that one run names all of them instead of stopping
  // at the first.
  for (const { id } of Viz.get()) {
    const ghost = IncompleteGhost.getDataset(id) as CrosstableDataset;
    // No feeds are given, so the bindings are made up from the placeholder data alone.
    const feeding = FeedUtils.buildFeedingsWithFakeData(id, [], ghost);
    const chart = draw(id, ghost, FeedUtils.buildMNDFeedings(feeding, id));
    // Not all types draw their data as .v-datapoint, so points and plain text in the plot count as
    // well.
    if (
      !ghost.hasFakeData() ||
      !chart.querySelector('.v-datapoint, .v-pointItem, .v-m-plot text')
    ) {
      empty.push(id);
    }
  }
  expect(empty).toEqual([]);
});
