/*
 * Drives whole classic charts through their public interface: creating, saving, loading, changing,
 * exporting and destroying them, with cross tables as well as flat tables. Each chart comes from
 * the create helper, is drawn into a shared page container, and is judged mostly by the rounded
 * widths of its bars. Where drawing or updating continues in timers, a test runs them before it
 * looks at the page. The last group makes sure that refused input neither leaves elements behind
 * nor disturbs a chart that already works.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { ChartOptions } from '../../../../src/kaw/viz/classic/api/core/VizInstance.ts';
import core from '../../../../src/kaw/viz/classic/api/core.ts';
import CrosstableDataset from '../../../../src/kaw/viz/classic/api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../../../src/kaw/viz/classic/api/data/FlatTableDataset.ts';
import extensionCore from '../../../../src/kaw/viz/classic/extapi/core.ts';
import type { CrosstableValue } from '../../../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import { crosstable } from '../../../support/classicData.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';
import { useClassicPage } from '../../../support/useClassicPage.ts';

const countries = ['China', 'France', 'Italy'];
/**
 * With all animations off, the bars have their final widths as soon as they are drawn.
 */
const still = {
  plotArea: { animation: { dataLoading: false, dataUpdating: false, resizing: false } },
};
/**
 * A cross table is fed by the position of its axes and measure groups, a flat table by the ids of
 * its fields. The two forms cannot be exchanged, which the tests of refused input rely on.
 */
const axisFeed = { feedId: 'axisLabels', binding: [{ type: 'analysisAxis', index: 1 }] };
const valueFeed = { feedId: 'primaryValues', binding: [{ type: 'measureValuesGroup', index: 1 }] };
const crossFeeding = [axisFeed, valueFeed];
const flatFeeding = { axisLabels: ['country'], primaryValues: ['profit'] };

const page = useClassicPage();

const crossData = (values = [25, 136, 80]) =>
  crosstable([{ Country: countries }], [{ Profit: [values] }]);

/** As pages have it, who know the datasets of the other engine only. */
const flatData = (values = [25, 136, 80]) =>
  new kaw.viz.api.data.FlatTableDataset({
    metadata: {
      fields: [
        { id: 'country', name: 'Country', semanticType: 'Dimension' },
        { id: 'profit', name: 'Profit', semanticType: 'Measure' },
      ],
    },
    data: countries.map((country, index) => [country, values[index]]),
  });

/**
 * Options given by a test replace the defaults as a whole, not property by property. The chart is
 * destroyed when the test ends, even if it fails, so that the shared container is free for the
 * next one.
 */
function create(options: Partial<ChartOptions> = {}) {
  const chart = core.createViz({
    type: 'viz/bar',
    ...page,
    size: { width: 400, height: 300 },
    properties: still,
    ...options,
  });
  onTestFinished(() => chart.destroy());
  return chart;
}

/**
 * Widths are rounded because only the proportions of the bars matter, not fractions of a pixel.
 */
const barsOf = (element: Element = page.container) =>
  [...element.querySelectorAll('.v-m-plot .v-datapoint')].map((bar) =>
    Math.round(Number(bar.getAttribute('width'))),
  );

describe('a chart', () => {
  it.each([
    ['a cross table', () => ({ data: crossData(), feeding: crossFeeding })],
    ['a flat table', () => ({ data: flatData(), feeding: flatFeeding })],
  ])('of %s is the same after it has been saved and loaded', (_name, request) => {
    // Frozen options make a write to their top level throw, so the chart has to leave the caller's
    // object as it is.
    const options = Object.freeze({ ...request(), css: '.v-title{fill:#123456}' });
    const chart = create(options);
    chart.properties({ title: { visible: true, text: 'Profits' } });
    // The trip through JSON proves that the saved form is plain data; functions or class instances
    // would not survive it.
    const saved = JSON.parse(JSON.stringify(core.exportViz(chart)));
    const other = document.createElement('div');
    const loaded = core.loadViz(saved, other)!;
    // This container is not attached to the document, so the chart is given its size by hand
    // before its bars are compared with the first one's.
    loaded.size({ width: 400, height: 300 });

    // Both kinds of data are saved as a cross table, and colours in the CSS come back in rgb form:
    // #123456 is 18, 52, 86.
    expect(saved).toMatchObject({ type: 'viz/bar', data: { type: 'Crosstable' }, template: null });
    expect(saved.properties.title.text).toBe('Profits');
    expect(barsOf(page.container)).toHaveLength(3);
    expect(barsOf(other)).toEqual(barsOf(page.container));
    expect(saved.css).toContain('{fill:rgb(18, 52, 86);}');
    // Saving the loaded chart gives the same document again, so repeated saving and loading
    // changes nothing.
    expect(core.exportViz(loaded)).toEqual(saved);
    loaded.destroy();
  });

  it('is made through the other engine, too, which leaves its documents alone', () => {
    const { api, core: older } = kaw.viz;
    const chart = api.core.createViz({ type: 'viz/bar', ...page, data: crossData() });
    const saved = api.core.exportViz(chart);
    const loaded = api.core.loadViz(saved, page.container);

    expect([chart, loaded].every((made) => made instanceof core.VizInstance)).toBe(true);
    // A document of a classic chart passes through the migration of the other engine without a
    // change.
    expect(api.serialization.migrate(saved)).toEqual(saved);
    older.destroyViz(chart, loaded);
    expect(page.container.childElementCount).toBe(0);
  });

  it('saves the side data of its values, or no values at all', () => {
    const data = crossData();
    const info = [{ type: 'additionalData', info: { a: 1 } }];
    data.info(info as never);
    const chart = create({ data });

    expect(chart.toJSON().data.info).toBeDefined();
    // An empty dataset keeps its structure, so the axis is still there with an empty list of
    // values, but the side data goes with the values.
    const { val, info: none } = chart.toJSON({ emptyDataset: true }).data;
    const { analysisAxis } = val as CrosstableValue;
    expect([analysisAxis![0].data[0].values, none]).toEqual([[], undefined]);
  });

  it('shows new values of either kind of data, and keeps its listeners', () => {
    const initialized = vi.fn();
    const selected = vi.fn();
    const chart = create({
      data: flatData(),
      feeding: flatFeeding,
      events: { initialized: { fn: initialized } },
    });
    chart.on('selectData.mine', selected);
    const before = barsOf();

    chart.data(flatData([136, 25, 80]));
    vi.runAllTimers();
    // China and France have swapped their values, 25 and 136, so the first two widths must change
    // places while Italy keeps its own.
    expect(barsOf()).toEqual([before[1], before[0], before[2]]);
    expect((chart.data() as FlatTableDataset).data().data![0]).toEqual(['China', 136]);
    expect(initialized).toHaveBeenCalled();

    chart.off('initialized');
    // The earlier calls are forgotten here, so that the check at the end sees only what the update
    // after off() causes.
    initialized.mockClear();
    chart.update({ properties: { title: { text: 'New' } } });
    vi.runAllTimers();
    expect(initialized).not.toHaveBeenCalled();
  });

  it('can be empty, and gets data later', () => {
    const empty = new CrosstableDataset();
    empty.data({
      analysisAxis: [{ index: 1, data: [{ name: 'Country', values: [] }] }],
      measureValuesGroup: [{ index: 1, data: [{ name: 'Profit', values: [] }] }],
    } as never);
    const chart = create({ data: empty });

    // An empty chart keeps its svg element but hides it, and shows bars once data arrives without
    // being given a feeding.
    expect(page.container.querySelector('svg')!.getAttribute('display')).toBe('none');
    const { analysisAxis } = (chart.data() as CrosstableDataset).data()!;
    expect(analysisAxis![0].data[0].values).toEqual([]);
    chart.data(crossData());
    expect(barsOf()).toHaveLength(3);
  });

  it('reads and writes its parts', () => {
    const chart = create({ data: crossData() });

    // With a value, css and cssProperty write and return the chart for chaining; without one,
    // cssProperty reads.
    chart.css('.v-title{fill:red}').cssProperty('.v-m-title .v-title', 'font-size', '20px');
    expect(chart.cssProperty('.v-m-title .v-title', 'font-size')).toBe('20px');
    expect(chart.size({ width: 500, height: 200 }).size()).toEqual({ width: 500, height: 200 });
    const description = chart.description();
    expect(description).toEqual({ type: 'viz/bar', classId: expect.any(String) });
    expect(document.getElementById(description!.classId!)).not.toBeNull();
  });

  it('does what extensions have registered, and answers copies', () => {
    const chart = create({ data: crossData() });
    const size = { width: 1 };
    const main: ClassicModule = chart.app!.controller!.rootUIComponent!.modules()['root.main'];
    main.tools = { size, measure: (factor: number) => size.width * factor, read: () => size };
    // The path is followed from the main module, and further arguments of action() go to the
    // function found there: 1 times 3 gives 3. A path that breaks off, like an unknown name,
    // answers undefined instead of throwing.
    extensionCore.registerVizAction('measure', 'tools.measure');
    extensionCore.registerVizAction('read', 'tools.read');
    extensionCore.registerVizAction('lost', 'tools.none.read');

    const read = chart.action('read');
    expect([chart.action('measure', 3), read]).toEqual([3, size]);
    // Objects are answered as copies, so a caller cannot change the module's state through them.
    expect(read).not.toBe(size);
    expect([chart.action('lost'), chart.action('unknown')]).toEqual([undefined, undefined]);
  });
});

describe('a picture of a chart', () => {
  const parse = (text: string) => {
    const page = document.createElement('div');
    page.innerHTML = text;
    return page.querySelector('svg')!;
  };

  it('stands alone: it has its size, its styles for itself only, and its own clip paths', () => {
    // The label looks like markup, an attribute name and a clip reference at once. Rewriting ids
    // and attributes for the export must leave such text untouched.
    const label = 'viewbox <b>, url(#clip)';
    const chart = create({
      data: crosstable([{ Country: [label, 'France'] }], [{ Profit: [[25, 136]] }]),
      css: '.v-title, .v-m-yAxis .v-label{fill:#123456}',
    });
    vi.runAllTimers();
    const [first, second] = [
      chart.exportToSVGString(),
      chart.exportToSVGString({ width: 800, height: 600 }),
    ].map(parse);
    const clipsOf = (svg: Element) => [...svg.querySelectorAll('clipPath')].map(({ id }) => id);
    const sheet = first.querySelector('style')!.textContent!;

    // The requested size sets only width and height. The viewBox keeps the 400 by 300 of the
    // chart, so the picture is scaled by two and not laid out anew.
    expect(['width', 'height', 'viewBox'].map((name) => second.getAttribute(name))).toEqual([
      '800',
      '600',
      '0 0 400 300',
    ]);
    expect(first.textContent).toContain(label);
    expect(sheet.split('}').slice(0, -1)).not.toHaveLength(0);
    // The piece after the last brace is cut off, as it holds no rule. Each rule must begin with a
    // class that the exported root itself carries, so that its styles do not reach other pictures
    // on the same page.
    for (const rule of sheet.split('}').slice(0, -1)) {
      expect(rule).toMatch(/^\.[\w-]+\.v-m-root /);
      expect(first.matches(rule.split(' ')[0])).toBe(true);
    }
    for (const id of clipsOf(first)) {
      expect(first.querySelector(`[clip-path*="${id}"]`)).not.toBeNull();
    }
    // Two exports of the same chart have different clip ids; otherwise a reference in one picture
    // could resolve to a clip path in the other.
    expect(clipsOf(first).some((id) => clipsOf(second).includes(id))).toBe(false);
  });

  it('is XML, whatever its labels hold', () => {
    // XML allows neither these control characters nor a lone surrogate or U+FFFF, and one of them
    // would make the whole document unreadable. The lone surrogate comes out as the replacement
    // character U+FFFD.
    const labels = ['\0\x01\x1b', 'a\ud800b\uffff'];
    const chart = create({ data: crosstable([{ Country: labels }], [{ Profit: [[25, 136]] }]) });
    vi.runAllTimers();
    const { documentElement: svg } = new DOMParser().parseFromString(
      chart.exportToSVGString(),
      'image/svg+xml',
    );
    expect([svg.localName, svg.textContent]).toEqual(['svg', expect.stringContaining('a\ufffdb')]);
  });

  it('is empty before the chart is drawn and after its end', () => {
    const warn = vi.spyOn(Logger, 'warn').mockImplementation(() => {});
    const chart = create({ data: crossData() });

    // The timers have not run yet, so the chart does not count as drawn. The export then warns and
    // still returns an svg element, just without children.
    expect(parse(chart.exportToSVGString()).childElementCount).toBe(0);
    expect(warn).toHaveBeenCalledWith(expect.stringContaining('cannot export to svg'));
    chart.destroy();
    expect(parse(chart.exportToSVGString()).childElementCount).toBe(0);
  });
});

describe('what does not fit', () => {
  beforeEach(() => {
    vi.spyOn(Logger, 'error').mockImplementation(() => {});
  });

  it.each<[string, () => Partial<ChartOptions>, string]>([
    ['a type that nobody knows', () => ({ type: 'viz/geomap' }), 'viz/geomap'],
    [
      'a flat table fed as a cross table',
      () => ({ data: flatData(), feeding: crossFeeding }),
      'Binding',
    ],
    [
      'a cross table fed as a flat table',
      () => ({ data: crossData(), feeding: flatFeeding }),
      'Binding',
    ],
    [
      'a feeding without values',
      () => ({ data: crossData(), feeding: [axisFeed] }),
      'primaryValues',
    ],
  ])('is refused, and leaves nothing: %s', (_name, request, message) => {
    // Styles are counted beforehand because a refused chart must also take back any style element
    // it has added, besides emptying the container.
    const styles = document.querySelectorAll('style').length;

    expect(() => create(request())).toThrow(message);
    expect([page.container.childElementCount, document.querySelectorAll('style').length]).toEqual([
      0,
      styles,
    ]);
  });

  it('does not stay in the chart', () => {
    const chart = create({ data: crossData(), feeding: crossFeeding });
    const before = barsOf();

    expect(() => chart.feeding([axisFeed])).toThrow();
    expect(() => chart.data(flatData())).toThrow('Wrong Data Type');
    // Unlike the setters above, update() does not throw for a flat table in a chart made from a
    // cross table. The later title change shows that neither the refused data nor the refused
    // feeding was kept for the next drawing.
    chart.update({ data: flatData(), feeding: flatFeeding });
    chart.properties({ title: { text: 'New' } });
    expect([chart.feeding(), barsOf()]).toEqual([crossFeeding, before]);
  });
});
