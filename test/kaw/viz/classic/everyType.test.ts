/*
 * Runs each built-in chart type through its life: drawing, data changes, resizing, saving, loading
 * and destroying, then hovering and clicking. The table for a type is made from the feeds in its
 * own manifest, so a newly added type is covered without a change here. Charts finish drawing
 * through timers, which the tests run by hand before they look at the result. A last test compares
 * the feeds and properties that some manifests offer.
 */
import { describe, expect, it, vi } from 'vitest';
import core from '../../../../src/kaw/viz/classic/api/core.ts';
import VizManifests from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import builtInTypes from '../../../../src/kaw/viz/classic/manifests/builtInTypes.ts';
import definitions from '../../../../src/kaw/viz/classic/manifests/definitions.ts';
import { type Feed, sampleTable } from '../../../../tools/sheet/classicCharts.ts';
import { SAMPLES, type Sample } from '../../../../tools/sheet/sampleCards.ts';
import { click, hover, useDevice } from '../../../support/chartInput.ts';
import { useClassicPage } from '../../../support/useClassicPage.ts';

const page = useClassicPage();

/** A chart type from its first drawing to its end. */
describe.each(Object.keys(builtInTypes))('viz/%s', (name) => {
  const type = `viz/${name}`;

  // Each call builds a new dataset, so charts and steps do not share one. The feeding is needed
  // only at creation; later changes pass on just the data.
  function tableOf(sample: Sample) {
    const feeds = VizManifests.get(type)[0].allFeeds() as Feed[];
    const { data, feeding } = sampleTable(type, feeds, sample);
    const dataset = new kaw.viz.api.data.CrosstableDataset();
    dataset.data(data);
    return { data: dataset, feeding };
  }

  // The element count is taken before the chart exists and compared at the end, together with the
  // number of pending timers. A node or timer that outlives destroyViz makes the test fail.
  it('draws, changes, is saved and loaded, and leaves nothing behind', () => {
    const { container } = page;
    const nodes = document.querySelectorAll('*').length;
    const initialized = vi.fn();
    const pictures: string[] = [];
    // The timers must run first, or the export would catch the chart before its drawing is done.
    const picture = (chart: ReturnType<typeof core.createViz>) => {
      vi.runAllTimers();
      pictures.push(chart.exportToSVGString());
    };

    const chart = core.createViz({
      ...{ type, container, size: { width: 400, height: 300 } },
      ...tableOf(SAMPLES.ordinary),
      events: { initialized },
    });
    picture(chart);
    expect(initialized).toHaveBeenCalledTimes(1);
    // The list ends with the ordinary sample because the chart is saved in that state, and the
    // loaded chart is compared with the first picture, which shows the same sample.
    for (const sample of ['negative', 'missing', 'one', 'none', 'ordinary'] as const) {
      chart.data(tableOf(SAMPLES[sample]).data);
      picture(chart);
    }
    chart.size({ width: 150, height: 100 });
    picture(chart);
    // One for the first drawing, five for the samples and one for the new size make 7.
    expect(initialized).toHaveBeenCalledTimes(7);

    // The chart is saved at 150 by 100, so the loaded one is brought back to the first size before
    // the comparison; marks could differ in a smaller picture.
    const loaded = core.loadViz(chart.toJSON(), container)!;
    loaded.size({ width: 400, height: 300 });
    picture(loaded);

    // Failed arithmetic shows up as one of these words in the markup, so one search over the
    // joined pictures covers every sample and size.
    expect(pictures.join('')).not.toMatch(/NaN|undefined|Infinity/);
    expect(marksIn(pictures.at(-1)!)).toBe(marksIn(pictures[0]));
    core.destroyViz(chart, loaded);
    expect([document.querySelectorAll('*').length, vi.getTimerCount()]).toEqual([nodes, 0]);
  });

  // a click on the node of a tree opens or closes it, and a single number is not selected
  it.skipIf(['tree', 'number'].includes(name))(
    'tells of the data point under the pointer, and selects it with a click',
    () => {
      useDevice('mouse');
      const showTooltip = vi.fn();
      const chart = core.createViz({
        ...{ type, container: page.container, size: { width: 400, height: 300 } },
        events: { showTooltip },
        ...tableOf(SAMPLES.ordinary),
      });
      vi.runAllTimers();
      const point = page.container.querySelector('.v-datapoint')!;

      hover(point);
      vi.runAllTimers();
      expect(showTooltip.mock.calls[0][0].data.footer[0].value.val).toBeTruthy();
      click(point);
      const selected = chart.selection();
      expect(selected).toHaveLength(1);
      // a matrix has each pair of measures twice
      const found = name === 'scatter_matrix' ? [...selected, ...selected] : selected;
      // The entries are evaluated in order: clear the selection, set it again from what was read,
      // then read it back. This shows that the output of selection() is also valid input.
      expect([chart.selection([]), chart.selection(selected), chart.selection()]).toEqual([
        ...[true, true, found],
      ]);
      core.destroyViz(chart);
    },
  );
});

it('offers what each type can show and what its users may set up', () => {
  // The in checks ask whether a property is offered at all, whatever its default. A type may lack
  // dataTransform, which then counts as an empty list.
  const offeredBy = (name: string) => {
    const type = VizManifests.get(`viz/${name}`)[0];
    const { dataLabel, dataTransform, yAxis } = type.allProperties();
    return {
      feeds: type.allFeeds().map(({ id }) => id),
      placesLabels: 'position' in dataLabel,
      pointsFromAxes: 'indicator' in yAxis,
      transform: Object.keys(dataTransform ?? {}),
    };
  };
  const feeds = ['regionColor', 'axisLabels', 'primaryValues'];
  // Shared by the next two checks: the dual chart differs by one more feed and by having no
  // indicator on its value axis.
  const stacked = { feeds, placesLabels: false, pointsFromAxes: true, transform: [] };

  expect(offeredBy('stacked_column')).toEqual(stacked);
  expect(offeredBy('dual_stacked_column')).toEqual({
    ...stacked,
    feeds: [...feeds, 'secondaryValues'],
    pointsFromAxes: false,
  });
  expect(offeredBy('scatter').transform).toEqual(['dataSampling']);

  const { xAxis } = VizManifests.get('viz/time_bubble')[0].allProperties();
  const { label, scale } = definitions.defaultsOf(xAxis) as Record<string, object>;
  expect([label, scale].map(Object.keys)).toEqual([['visible', 'hideSubLevels'], ['fixedTicks']]);
});

/**
 * Splitting gives one part more than there are marks, so a picture with 3 marks yields 4. That
 * does no harm as long as two results are only compared with each other.
 */
function marksIn(picture: string): number {
  return picture.split('v-datapoint').length;
}
