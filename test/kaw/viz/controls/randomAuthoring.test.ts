/*
 * Puts a chart and a panel control connected to it through random sequences of authoring steps,
 * and expects something to be drawn after each step. Twelve seeds give a run of eight steps each,
 * once with and once without info charts. When the chart reports changed feeds, a listener builds
 * a dataset for its current fields and hands it back. The steps reach the chart directly or
 * through the panel, and both follow the shared variable for the current chart, which a reload
 * replaces.
 */
import { beforeAll, expect, it } from 'vitest';
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import Viz from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import AnalyticalType from '../../../../src/kaw/viz/controls/common/feeds/AnalyticalType.ts';
import FeedUtils from '../../../../src/kaw/viz/controls/common/feeds/FeedUtils.ts';
import VizControlBase from '../../../../src/kaw/viz/controls/common/VizControlBase.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import randomNumbers from '../../../support/randomNumbers.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

/**
 * Indexes 0 to 2 become dimensions and 3 to 5 measures, so Country is a dimension and Revenue a
 * measure.
 */
const FIELDS = ['Country', 'Year', 'City', 'Revenue', 'Cost', 'Profit'].map(
  (name, index) => new AnalysisObject(name, name, index < 3 ? 'dimension' : 'measure'),
);
const MEMBERS = [1, 2, 3];

const isMeasure = (field: AnalysisObject) => field.type() === AnalyticalType.MEASURE;

/** What a host answers: of each feed the fields, as an axis or a group of measures. */
function dataFor(chart: Chart) {
  const type = chart.vizType()!;
  const feeds = chart.feeds().map((feed) => {
    // Entries for the measure names are dropped here, because the datasets below are built from
    // real fields only.
    const fields = (feed.values() ?? []).filter((field) => field.type() !== AnalyticalType.MND);
    return { id: FeedUtils.engineIdOf(feed.id()), fields };
  });
  if (type.startsWith('info/')) {
    const fields = feeds.flatMap((feed) => feed.fields);
    // Has three rows whatever the fields are. Country with Revenue gives ['1', 1], ['2', 2] and
    // ['3', 3]: text for dimensions, numbers for measures.
    return new FlatTableDataset({
      metadata: {
        fields: fields.map((field) => ({
          id: field.id(),
          name: field.name(),
          semanticType: isMeasure(field) ? 'Measure' : 'Dimension',
        })),
      },
      data: MEMBERS.map((row) => fields.map((field) => (isMeasure(field) ? row : `${row}`))),
    });
  }
  // Groups follow the order of the feed definitions of the type, and feeds without fields are left
  // out, so the first axis is the first dimension feed that is filled.
  const groups = FeedUtils.getVizFeeds(type)!
    .map(({ id }) => feeds.filter((feed) => feed.id === id).flatMap((feed) => feed.fields))
    .filter((fields) => fields.length > 0);
  const axes = groups.filter(([field]) => !isMeasure(field));
  // The second axis sets the number of rows and the first their length: two axes give three rows
  // of [1, 2, 3], one gives [[1, 2, 3]], none gives [[1]].
  const values = (axes[1] ? MEMBERS : [1]).map(() => (axes[0] ? MEMBERS : [1]));
  const part = (members: any[]) => (fields: AnalysisObject[], index: number) => ({
    index: index + 1,
    data: fields.map((field) => ({ name: field.name(), values: members })),
  });
  const dataset = new CrosstableDataset();
  dataset.data({
    analysisAxis: axes.map(part(MEMBERS)),
    measureValuesGroup: groups.filter(([field]) => isMeasure(field)).map(part(values)),
  });
  return dataset;
}

it.each([false, true])(
  'draws whatever is done in whatever order (info charts: %s)',
  (useInfoChart) => {
    const types = Viz.get()
      .map(({ id }) => id)
      .filter((id) => id !== 'viz/time_bubble'); // takes days, not numbers

    for (let seed = 1; seed <= 12; seed++) {
      const random = randomNumbers(seed);
      const pick = <T>(list: readonly T[]) => list[random(list.length)];
      const element = document.body.appendChild(document.createElement('div'));
      Object.assign(element.style, { width: '600px', height: '400px' });
      const panel = new VizControlBase(document.createElement('div'));
      const trail: string[] = [];
      let chart: Chart;

      // Reassigns the outer variable, so the steps and the listener act on the newest chart, and
      // connects the panel to the id of that chart.
      const open = () => {
        chart = new Chart(element, { useInfoChart, enableMorphing: false });
        chart.addEventListener('feedsChanged', () => chart.vizUpdate({ data: dataFor(chart) }));
        panel.connect(chart.vizUid());
      };
      const steps = {
        type: () => chart.vizType(pick(types)),
        panelType: () => panel._vizModel().type(pick(types)),
        feed() {
          // Every field is kept or left out at random, so the list can also be empty.
          chart.feedAnalysisObjects(
            FIELDS.filter(() => random(2)),
            random(2) === 1,
          );
          chart.vizUpdate({ data: dataFor(chart) });
        },
        panelFeed() {
          const feeds = FeedUtils.cloneFeeds(chart.feeds());
          // Empties one feed in a copy, so that the change reaches the chart only through the
          // panel. With no feeds there is nothing to pick.
          pick(feeds)?.values([]);
          panel._vizModel().feedingItems(feeds, true);
        },
        names: () => panel._vizModel().isMNDVisible(random(2) === 1),
        turn: () => chart.vizProperties({ direction: 'horizontal' }),
        // Even without data the check after the step expects marks in the chart.
        clear: () => chart.vizUpdate({ data: null }),
        reload() {
          // The state has to be saved before the chart is destroyed. Passing it through JSON
          // proves that plain text is enough to load it into the new chart.
          const saved = JSON.parse(JSON.stringify(chart.save()));
          panel.disconnect();
          chart.destroy();
          open();
          chart.load(saved);
        },
      };

      open();
      chart!.createViz(chart!.getDefaultIncompleteOptions(pick(types)));
      for (let count = 0; count < 8; count++) {
        const name = pick(Object.keys(steps) as (keyof typeof steps)[]);
        steps[name]();
        // Recorded before the check, so that a failure message ends with the step that caused it.
        trail.push(`${name} ${chart!.vizType()}`);
        const isDrawn =
          element.querySelector('.v-datapoint, .v-pointItem, .v-m-plot text') !== null;
        expect(isDrawn, trail.join(', ')).toBe(true);
      }
      panel.destroy();
      chart!.destroy();
      element.remove();
    }
  },
);
