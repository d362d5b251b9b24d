/*
 * Charts are created through a support helper or loaded from their saved form, and the SVG or the
 * numbers they report are then checked. Most drawings are compared as markup, with the ids blanked
 * first so that two charts can be held against each other as text. The export tests flush the
 * platform before they parse the exported string as a document of its own. Resizing is driven by a
 * stubbed observer, and zooming by single steps whose results are read from the chart's state.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import core from '../../../../src/kaw/viz/api/core.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import type { SavedChart } from '../../../../src/kaw/viz/framework/core/options.ts';
import { createChart, textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';

/** The public interface, on the engine's own chart types. */

const rows = Array.from({ length: 40 }, (_, index) => ({ shop: `S${index}`, sales: index + 1 }));
/**
 * The rows run from S0 with sales of 1 to S39 with sales of 40; tests that need readable labels
 * cut them down.
 */
const columns = {
  type: 'column',
  rows,
  bindings: { categoryAxis: ['shop'], valueAxis: ['sales'] },
};
const pie = { type: 'pie', rows, bindings: { color: ['shop'], size: ['sales'] } };
const zoomable = { interaction: { zoom: { enablement: 'enabled' } } };

/**
 * Blanks the values of id attributes, of attributes ending in -id, and of url(#…) references: `
 * id="a1"` becomes ` id=""` and `url(#a1)` becomes `url(#)`. What remains must be equal to the
 * letter.
 */
const withoutIds = (svg: Element) => svg.innerHTML.replace(/([ -]id="|url\(#)[^")]*/g, '$1');

/**
 * The container is never put into the document, so destroying the chart is all the clean-up that a
 * loaded chart needs.
 */
function load(saved: SavedChart): Element {
  const container = document.createElement('div');
  const chart = core.loadViz(saved, container)!;

  onTestFinished(() => chart.destroy());
  return container.querySelector('svg')!;
}

describe('a saved chart', () => {
  it.each([columns, pie])('is the same $type chart when it is loaded', (data) => {
    const { chart, svg } = createChart({
      ...data,
      properties: { plotArea: { colorPalette: ['#ff0000'], dataLabel: { visible: true } } },
      scales: [{ feed: 'valueAxis', min: -10, max: 90 }],
    });

    // Palette, labels and the fixed range from -10 to 90 all show in the markup, so losing one of
    // them in toJSON or loadViz breaks the equality.
    expect(withoutIds(load(chart.toJSON()))).toBe(withoutIds(svg));
  });

  it('of an old version keeps its range and its labels', () => {
    // The later keys replace the saved ones, so the chart is read as version 5.0.0, with dataLabel
    // and valueAxis at the top level of its properties instead of under plotArea.
    const svg = load({
      ...createChart({ ...columns, rows: rows.slice(0, 2) }).chart.toJSON(),
      version: '5.0.0',
      properties: {
        dataLabel: { visible: true },
        valueAxis: { scale: { fixedRange: true, minValue: 0, maxValue: 200 } },
      },
    });

    // The two rows have sales of 1 and 2, so a 200 on the axis can only come from maxValue.
    expect(textsOf(svg, '.v-m-valueAxis')).toContain('200');
    expect(textsOf(svg, '.v-datalabel')).toEqual(['1', '2']);
  });
});

it("takes neither scales nor properties at a level that is not the user's", () => {
  const { chart, svg } = createChart(columns);
  const before = withoutIds(svg);

  // The refused scales come back as an empty list, while refused properties are dropped without a
  // word. The forced update afterwards would bring out a change that had been stored but not yet
  // drawn.
  expect(chart.scales([{ feed: 'valueAxis', min: 0, max: 500 }], { level: 'other' })).toEqual([]);
  chart.properties({ plotArea: { colorPalette: ['#ff0000'] } }, { level: 'other' });
  chart.update(true);

  expect(withoutIds(svg)).toBe(before);
});

it('exports a picture whose clip paths are its own', async () => {
  const { chart, svg } = createChart(columns);
  await platform.flush();
  const picture = new DOMParser().parseFromString(chart.exportToSVGString(), 'image/svg+xml');
  // Cuts `url(#` from the front and the closing bracket from the end, so `url(#c1)` gives `c1`.
  const used = Array.from(picture.querySelectorAll('[clip-path]'), (node) =>
    node.getAttribute('clip-path')!.slice('url(#'.length, -1),
  );

  // Without this check the next one would pass on a picture that has no clip paths at all.
  expect(used).not.toEqual([]);
  // Keeps each id that the picture does not define itself or that also occurs in the page's SVG;
  // neither kind may exist.
  expect(used.filter((id) => !picture.getElementById(id) || svg.innerHTML.includes(id))).toEqual(
    [],
  );
});

it('exports labels that keep their order where the page is read from right to left', async () => {
  const { chart, svg } = createChart(columns);
  await platform.flush();
  svg.setAttribute('direction', 'rtl');
  const picture = new DOMParser().parseFromString(chart.exportToSVGString(), 'image/svg+xml');
  const orders = Array.from(picture.querySelectorAll('text'), (text) =>
    text.getAttribute('unicode-bidi'),
  );
  // Comparing sets demands the value on every text and also at least one text, since an empty set
  // would not match.
  expect(new Set(orders)).toEqual(new Set(['plaintext']));
});

it('follows its container only with the side that it was not given', () => {
  const observers: (() => void)[] = [];
  // The stub only collects the callbacks, so a change of size is reported when the test calls one
  // and at no other time.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(onResize: () => void) {
        observers.push(onResize);
      }
      observe() {}
      disconnect() {}
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  const container = document.body.appendChild(document.createElement('div'));
  container.style.cssText = 'width:400px;height:300px';
  const saved = createChart(columns).chart.toJSON();
  // This size replaces the saved one as a whole. The width is fixed at 250 and the height, left
  // out, comes from the container.
  const chart = core.loadViz({ ...saved, size: { width: 250 } }, container)!;

  container.style.cssText = 'width:600px;height:350px';
  // The last callback belongs to the chart loaded last, which is the one under test.
  observers.at(-1)!();

  // The container grew from 400 by 300 to 600 by 350; the chart takes over the 350 and keeps its
  // own 250.
  expect(chart.size()).toEqual({ width: 250, height: 350, auto: true });
  chart.destroy();
  container.remove();
});

it('warns of an appender and an action that are none', () => {
  const warn = vi.spyOn(Logger, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  createChart(pie);
  const { log, interaction } = kaw.viz.api;

  log.Logger.appenders([null]);
  new interaction.Behavior().add();

  // One warning for each of the two wrong calls; creating the pie adds none.
  expect(warn).toHaveBeenCalledTimes(2);
  expect(Object.values(log.Logger.appenders())).not.toContain(null);
});

describe('zooming', () => {
  // The categories lie on x in a column chart and on y in a bar chart, so the axis that must keep
  // its scale changes too.
  it.each([
    ['column', 'x', 'y'],
    ['bar', 'y', 'x'],
  ] as const)('stretches a %s chart along its categories, up to a limit', (type, along, across) => {
    const { chart } = createChart({ ...columns, type, size: [1200, 1200], properties: zoomable });
    const status = chart.app._runtime.statusManager();
    const read = (name: string) => status.get<Record<string, number>>(`plot.transform.${name}`);
    // Zooms one step at a time and returns the level reached, so a call with one step more shows
    // whether the limit still holds.
    const zoom = (direction: 'in' | 'out', steps: number) => {
      for (let step = 0; step < steps; step++) {
        chart.zoom({ direction });
      }
      return chart.states()!.zoomInOut!.currentZoomLevel;
    };

    expect(zoom('in', 1)).toBeCloseTo(1.25);
    expect(read('scale')[across]).toBe(1);
    // Twelve steps after the first must reach the limit, because the fourteenth may not change the
    // level any further.
    const largest = zoom('in', 12);
    expect(zoom('in', 1)).toBe(largest);

    // Moves the plot away from its start, so that zooming out fully also has to bring it back to
    // 0; otherwise the unzoomed chart would stay shifted.
    status.set('plot.transform.translate', { [along]: -200 });
    expect(zoom('out', 12)).toBe(1);
    expect(read('translate')[along]).toBeCloseTo(0);
  });

  // A column chart without the setting reports zooming as disabled at level 1, whereas a pie
  // reports no zoom state even when the setting is on.
  it.each([
    [columns, { enabled: false, currentZoomLevel: 1, maxZoomLevel: 1 }],
    [{ ...pie, properties: zoomable }, undefined],
  ])('is refused where it is off (%#)', (request, state) => {
    const { chart } = createChart(request);

    expect(chart.zoom({ direction: 'in' }).states()!.zoomInOut).toEqual(state);
  });
});
