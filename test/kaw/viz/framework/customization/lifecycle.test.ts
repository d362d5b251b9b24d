/*
 * These tests run charts with custom overlays, interactions and a registry of such classes. The
 * helper functions build a fresh class for each call and return it with a log or a list of
 * instances, which the tests read after driving the chart through its public calls. Drawing,
 * export, saved settings and the end of a chart are checked by what the logs and the page show.
 * Several tests depend on order: warnings have to be caught before the chart that causes them is
 * made, and instances are found by the order of their creation.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import type BaseCustomInteraction from '../../../../../src/kaw/viz/framework/customization/BaseCustomInteraction.ts';
import type { ModelInfo } from '../../../../../src/kaw/viz/framework/customization/VizModelInfo.ts';
import type { RenderInfo } from '../../../../../src/kaw/viz/framework/customization/VizRenderInfo.ts';
import BehaviorManager from '../../../../../src/kaw/viz/framework/interaction/BehaviorManager.ts';
import { createChart } from '../../../../support/charts.ts';
import { platform } from '../../../../support/platform.ts';
import { classFor, columns, core, customChart, offer, SERVICE } from './customCharts.ts';

// Takes the spies on the console and the logger away again, so that a warning muted in one test is
// not muted or counted in the next.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * Mutes warnings and returns a reader for them. The reader looks at the spy when it is called, so
 * it also sees warnings that come after this function has returned. It joins the arguments of all
 * console calls into one flat list, which lets a test check that there was exactly one message.
 */
function catchWarnings(): () => unknown[] {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});

  // The stub returns the logger itself, so that calls can still be chained on it. What passes
  // through here is muted but does not appear in the result.
  vi.spyOn(Logger, 'warn').mockImplementation(() => Logger);
  return () => warned.mock.calls.flat();
}

/** Writes a label over the highest column, which it paints. */
function peakOverlay() {
  // The class below writes to this list through its closure. All charts given the same class
  // therefore share one log, while a further call of the helper starts an empty one.
  const calls: string[] = [];

  class Peak extends core.BaseCustomOverlay.extend() {
    static override metadata = { propertyDefinition: { label: 'Peak', paint: 'gold' } };

    override init(): void {
      calls.push(`init in ${this.container()!.localName}`);
    }

    /**
     * Without a paint it overrules nothing, so that the palette of the chart shows again. With
     * "gold" the palette has a single colour, which the columns then take.
     */
    override overrideProperties() {
      const paint = this.properties('paint');
      return paint ? { plotArea: { colorPalette: [paint] } } : {};
    }

    override render({ label }: Record<string, string>, model: ModelInfo, drawn: RenderInfo): void {
      // The model selects points by value, here sales of at least 100, and the first match is
      // unpacked directly. Data without such a point would make this line throw.
      const [{ seriesIndex, itemIndex }] = model.dataPoints({ sales: { min: 100 } });
      // The indices found in the model also address the drawn points, series first and then item,
      // which gives the label the position of its column.
      const { x, y } = drawn.plot!().dataPoints!()[seriesIndex][itemIndex];

      calls.push('render');
      this.container()!.innerHTML = `<svg><text x="${x}" y="${y}">${label}</text></svg>`;
    }

    /**
     * Leaves out the inner svg element and returns just the text in it, because the result is
     * placed inside the svg of the exported chart.
     */
    override exportToSVGString(): string {
      return this.container()!.firstElementChild!.innerHTML;
    }

    override destroy(): void {
      calls.push('destroy');
    }
  }
  return { customOverlay: Peak, calls };
}

/** An interaction that hands out its instance. */
function idleInteraction() {
  const made: BaseCustomInteraction[] = [];

  class Idle extends core.BaseCustomInteraction.extend() {
    static override metadata = { propertyDefinition: { note: { text: 'none', size: 1 } } };

    /**
     * The instance is created by the framework, so the constructor is where the test gets hold of
     * it. The list follows the order of creation: the first chart has index 0, the second index 1.
     */
    constructor() {
      super();
      made.push(this);
    }

    override exportToSVGString(): string {
      return '<g id="note"/>';
    }
  }
  return { customInteraction: Idle, made };
}

describe('an overlay', () => {
  // The layer is expected as the sibling right after the svg. The result is null when the chart
  // has no overlay, which the tests use to see that it has gone.
  const layerOf = (svg: Element) =>
    svg.parentElement!.querySelector('svg + .v-custom-overlay-Layer');
  const fillOf = (svg: Element) => svg.querySelector('.v-datapoint rect')!.getAttribute('fill');

  it('draws over the chart as it is after each drawing, and is in its export', async () => {
    const { chart, svg } = customChart(columns, { ...peakOverlay(), ...idleInteraction() });
    // Measures how far the label is from the second column, the peak in this data. The position is
    // read anew on each call, so the same function works after a resize.
    const textAtPeak = () => {
      const { x, y } = svg.querySelectorAll('.v-datapoint')[1].getBoundingClientRect();
      const text = layerOf(svg)!.querySelector('text')!;
      // Rounding a small negative difference gives -0, which toEqual tells apart from 0. Adding 0
      // turns it into plain 0.
      return ['x', 'y'].map(
        (name, i) => Math.round(Number(text.getAttribute(name)) - [x, y][i]) + 0,
      );
    };

    expect(textAtPeak()).toEqual([0, 0]);
    chart.size({ width: 400, height: 300 });
    expect(textAtPeak()).toEqual([0, 0]);
    await platform.flush();
    // The pattern is tied to the end of the export: first the text of the overlay, then the group
    // of the interaction, then the closing tag.
    expect(chart.exportToSVGString()).toMatch(/>Peak<\/text><g id="note"\/><\/svg>$/);
  });

  it('takes properties without being made anew, and overrules those of the chart until it goes', () => {
    const { customOverlay, calls } = peakOverlay();
    // The colour of a chart without an overlay is the yardstick for the moments when nothing is
    // overruled.
    const plain = fillOf(createChart(columns).svg);
    const { chart, svg } = customChart(columns, { customOverlay });
    const { id } = chart.customizations();
    const fills = [fillOf(svg)];

    chart.customizations({ customOverlayProperties: { label: 'Top' } });
    // Naming the id that is already in use keeps the instance, as the single init in the log
    // shows. The null replaces the default paint, so the palette is no longer overruled.
    chart.customizations({ id, customOverlayProperties: { paint: null } });
    fills.push(fillOf(svg));
    chart.customizations({ customOverlayProperties: { paint: 'teal' } });
    fills.push(fillOf(svg));
    expect(layerOf(svg)!.textContent).toBe('Top');

    // An id of null removes the customization, which calls destroy and brings back the chart's own
    // colour.
    chart.customizations({ id: null });
    expect([...fills, fillOf(svg)]).toEqual(['#ffd700', plain, '#008080', plain]);
    // The four renderings are the first drawing, the new label, the paint of null and the teal
    // paint. Removing the overlay adds none.
    expect(calls).toEqual(['init in div', 'render', 'render', 'render', 'render', 'destroy']);
    // One missing layer and the four members of the settings make five nulls.
    expect([layerOf(svg), ...Object.values(chart.customizations())]).toEqual(Array(5).fill(null));
  });

  it('is saved with its version and what was set, and a newer save is warned of', () => {
    const warnings = catchWarnings();
    const { chart } = customChart(columns, peakOverlay(), {
      customOverlayProperties: { label: 'Top' },
    });
    const saved = chart.toJSON().customizations!;

    // Reading the settings gives the defaults with the set values laid over them, whereas the
    // saved form holds just the label that was set.
    expect(chart.customizations().customOverlayProperties).toEqual({ label: 'Top', paint: 'gold' });
    expect([saved.version, saved.customOverlayProperties]).toEqual(['1.2.0', { label: 'Top' }]);

    // The parts of a version have to be compared as numbers. As text, "1.10.0" would sort before
    // "1.2.0" and the save would pass for an older one. The chart still takes the saved label and
    // merely warns.
    const { svg } = createChart({ ...columns, customizations: { ...saved, version: '1.10.0' } });
    expect(layerOf(svg)!.textContent).toBe('Top');
    expect(warnings()).toEqual([expect.stringMatching(/version 1\.10\.0, but version 1\.2\.0/)]);
  });
});

// The override is applied for drawing alone. If it reached the saved properties, "Sales!" would be
// saved, and a chart made from that would show "Sales!!".
it('what an overlay overrules is not saved as the value of the user', () => {
  const customOverlay = core.BaseCustomOverlay.extend();
  customOverlay.prototype.overrideProperties = ({ title }) => ({
    title: { text: `${title.text}!` },
  });
  const properties = { title: { visible: true, text: 'Sales' } };
  const { chart, svg } = customChart({ ...columns, properties }, { customOverlay });

  expect(svg.querySelector('.v-m-title text')!.textContent).toBe('Sales!');
  expect(chart.toJSON().properties).toEqual(properties);
});

describe('a part', () => {
  it('has properties of its own, whose defaults no other chart shares', () => {
    const { customInteraction, made } = idleInteraction();
    const values = { customInteractionProperties: { note: { text: 'given' } } };
    const { chart } = customChart(columns, { customInteraction }, values);
    customChart(columns, { customInteraction });

    // The first call sets one member by its path and leaves the given text alone; the second tries
    // a name that the metadata does not declare, which is then missing from the settings. Both
    // charts exist by now, so a shared default object would show the size 2 in the second one.
    made[0].properties('note.size', 2).properties({ undeclared: true });
    expect(chart.customizations().customInteractionProperties).toEqual({
      note: { text: 'given', size: 2 },
    });
    expect(made[1].properties('note')).toEqual({ text: 'none', size: 1 });
  });

  it('can read its chart but not change it, and fires only events of its own', () => {
    const { customInteraction, made } = idleInteraction();
    const { chart } = customChart(columns, { customInteraction });
    const view = made[0].vizInstanceInfo()!;
    const heard = vi.fn();

    // One listener is put on both names. If the event were also sent under its plain name, the 7
    // would be recorded twice.
    chart.on('customization_selectData', heard).on('selectData', heard);
    view.dispatchEvent('selectData', 7);
    // Calls the getter with an argument that its type does not allow. The width is still 800
    // afterwards.
    Reflect.apply(view.size, view, [{ width: 1, height: 1 }]);
    // Writes into the object that the view has handed out. A second read has to match an untouched
    // chart, so the write must not reach the real properties.
    view.properties().title.text = 'spoilt';

    expect(heard.mock.calls).toEqual([[7]]);
    expect([view.type(), view.size().width]).toEqual(['info/column', 800]);
    expect(view.properties()).toEqual(createChart(columns).chart.properties());
  });

  it('gets one drawing for the requests of a turn; none after the end, nor is its behaviour kept', async () => {
    const { customInteraction, made } = idleInteraction();
    const { customOverlay, calls } = peakOverlay();
    const { chart } = customChart(columns, { customOverlay, customInteraction });
    // The key is put together while the chart is alive, because it is needed again after the chart
    // has ended.
    const behavior = `${chart.app._chartAppId}-${chart.customizations().id}`;

    made[0].reRenderVizInstance();
    made[0].reRenderVizInstance();
    await platform.flush();
    expect(BehaviorManager.has(behavior)).toBe(true);

    // This request is still waiting when the chart is destroyed, and the next one comes after the
    // end. Neither may draw.
    made[0].reRenderVizInstance();
    chart.destroy();
    made[0].reRenderVizInstance();
    await platform.flush();
    // With init cut off, the log holds the first drawing, one drawing for the two joined requests,
    // and destroy.
    expect(calls.slice(1)).toEqual(['render', 'render', 'destroy']);
    expect(BehaviorManager.has(behavior)).toBe(false);
  });
});

describe('the registry', () => {
  it.each([
    ['an unknown id', () => 'acme.unknown'],
    ['one for another type', () => offer('bar')],
  ])('refuses %s, and the chart keeps what it has', (_, idOf) => {
    const warnings = catchWarnings();
    const { chart } = customChart(columns, {});
    // The id comes from a function, so that a class is offered to the registry when the test runs
    // and not when the table is read.
    const [kept, id] = [chart.customizations().id, idOf()];

    expect(chart.customizations({ id }).customizations().id).toBe(kept);
    expect(warnings()).toEqual([expect.stringContaining(`"${id}" does not support`)]);
  });

  it('takes none for a pie', () => {
    const warnings = catchWarnings();
    const pie = { ...columns, type: 'pie', bindings: { color: ['city'], size: ['sales'] } };

    expect(customChart(pie, {}).chart.customizations().id).toBeNull();
    expect(warnings()[0]).toContain('"info/pie" cannot be customized');
  });

  it('takes the first class of an id, also from a function, behind a broken one, and if it needs a newer engine', () => {
    const warnings = catchWarnings();
    const [first, second] = [peakOverlay(), peakOverlay()];
    const id = 'acme.twice';
    // No engine here can meet version 99.0. That leads to a warning, but the class is used all the
    // same.
    const customProperties = { requires: [{ id: 'kaw.viz.common.core', version: '99.0' }] };
    const error = vi.spyOn(Logger, 'error').mockImplementation(() => Logger);
    const broken = () => {
      throw new Error('broken');
    };

    // The component that throws comes first, to show that the later ones are still read. The last
    // two share an id: the first is given through a function and wins over the second, which is
    // given directly.
    core.registerBundle({
      id: 'acme',
      components: [
        { id: 'broken', provide: SERVICE, instance: broken },
        { id: 'nameless', provide: SERVICE, instance: core.BaseCustomization.extend() },
        { id, provide: SERVICE, customProperties, instance: () => classFor('column', first, id) },
        { id, provide: SERVICE, instance: classFor('column', second, id) },
      ],
    });
    createChart({ ...columns, customizations: { id } });

    // The winner has logged init and render, the other class nothing.
    expect([first.calls.length, second.calls.length]).toEqual([2, 0]);
    expect(warnings()).toEqual([expect.stringContaining('"acme.twice" needs version 99.0')]);
    expect(error).toHaveBeenCalledWith(expect.stringContaining('"broken"'), expect.any(Error));
  });
});
