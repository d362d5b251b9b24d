/*
 * Tests a classic chart from the outside: how its modules are wired, which properties and styles
 * it answers, how it follows its holder's size, and what redraws, replaces or ends it. The wiring
 * test joins bare functions, while the later ones draw a real bar chart from the shared dataset
 * and then look at its svg, its spies or its answers. Two tests run on fake timers, and the last
 * one also changes the shared config and the global Image, so these have to be put back before the
 * test ends.
 */
import { expect, it, vi } from 'vitest';
import config from '../../../../src/kaw/viz/classic/config.ts';
import flattenModules from '../../../../src/kaw/viz/classic/modules/util/flattenModules.ts';
import Wiring from '../../../../src/kaw/viz/classic/mvc/Wiring.ts';
import createDispatcher from '../../../../src/kaw/viz/classic/svg/createDispatcher.ts';
import FormatManager from '../../../../src/kaw/viz/framework/common/format/FormatManager.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import { createClassicChart } from '../../../support/classicCharts.ts';
import { crosstable } from '../../../support/classicData.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';
import { platform } from '../../../support/platform.ts';

const dataset = crosstable([{ Country: ['China', 'France'] }], [{ Profit: [[25, 136]] }]);
const still = {
  plotArea: { animation: { dataLoading: false, dataUpdating: false, resizing: false } },
};
/**
 * The merge is shallow: a test that passes its own plotArea replaces the one in still, and with it
 * the switched-off animations.
 */
const draw = (options = {}) =>
  createClassicChart({ type: 'bar', dataset, options: { ...still, ...options } });

it('joins modules by their paths, lists in pairs, and each listener once', () => {
  const create = (members: object): ClassicModule => Object.assign(() => {}, members);
  const plots = ['red', 'blue'].map((color) => {
    const events = createDispatcher('initialized');
    return create({ colorPalette: () => color, dispatch: () => events });
  });
  // Two plots face two legends, so they are paired by position: red goes to the first legend and
  // blue to the second. The label is a single module, so both plots share it.
  const legends = [0, 1].map(() => create({ colorPalette: vi.fn() }));
  const label = create({ showLabel: vi.fn() });
  const main = create({ modules: () => ({ plot: plots, label }) });
  const root = create({ modules: () => ({ main, legend: legends }) });
  const modules = flattenModules({ rootKey: 'root', rootNode: root });

  const colors = {
    sourceModule: 'root.main.plot',
    source: 'colorPalette',
    targetModule: 'root.legend',
    target: 'colorPalette',
  };
  const labels = {
    sourceModule: 'root.main.plot',
    type: 'initialized',
    targetModule: 'root.main.label',
    listener: 'showLabel',
  };
  // The null among the attributes must be passed over without an error.
  const wiring = new Wiring({ attributes: [null, colors], events: [labels] });
  wiring.connect(modules);
  // Connecting again must not add the listener a second time, or the one event below would call
  // showLabel twice.
  wiring.connect(modules);
  expect(legends.map((legend) => legend.colorPalette.mock.lastCall)).toEqual([['red'], ['blue']]);

  plots[1].dispatch().initialized();
  expect(label.showLabel).toHaveBeenCalledTimes(1);
  wiring.disconnect(modules);
  // The count stays at 1 although the other plot fires here, because disconnect has taken the
  // listener off.
  plots[0].dispatch().initialized();
  expect(label.showLabel).toHaveBeenCalledTimes(1);

  const refuse = vi.spyOn(Logger, 'error').mockImplementation(() => {});
  // Two plots now face three legends, the last of them without a colorPalette, so the lists no
  // longer pair up.
  legends.push(create({}));
  expect(() => wiring.connect(modules)).toThrow(
    'Error on resolving dependency:root.main.plot,root.legend',
  );
  // The label has showLabel but no hideLabel, so the listener cannot be resolved. Both refusals
  // log an error as well as throwing, hence the two calls counted below.
  const missing = new Wiring({ events: [{ ...labels, listener: 'hideLabel' }] });
  expect(() => missing.connect(modules)).toThrow('dependency configuration error');
  expect(refuse).toHaveBeenCalledTimes(2);
});

it('answers the properties that can be set, as the modules have them', () => {
  const { chart } = draw({
    title: { text: 'Profit', visible: 'nonsense', other: 1 },
    plotArea: { colorPalette: ['red'], animation: 5 },
    xAxis: { label: { visible: false }, type: 'category' },
  });
  const { title, plotArea, xAxis, general } = chart.getProperties()!;

  // A known property keeps even a senseless value, an unknown one such as other is dropped, and
  // alignment is filled in by default.
  expect(title).toEqual({ visible: 'nonsense', text: 'Profit', alignment: 'center' });
  // The 5 given for animation is no group of settings, so the defaults hold and dataLoading is
  // true.
  expect([plotArea.colorPalette, plotArea.animation.dataLoading]).toEqual([['red'], true]);
  expect([xAxis.label.visible, xAxis.label.unitFormatType]).toEqual([false, 'FinancialUnits']);
  expect(xAxis).not.toHaveProperty('type');
  expect(general.layout.padding).toBe(24);
});

it('takes styles for itself alone', () => {
  const { chart, svg } = draw({ title: { visible: true, text: 'Profit' } });
  const other = draw({ title: { visible: true, text: 'Profit' } });
  const titleOf = (picture: Element) => picture.querySelector('.v-m-title text')!;

  chart.update({ css: '.v-m-title .v-title{fill:#ff0000;font-size:30px;}' });
  expect(titleOf(svg).getAttribute('font-size')).toBe('30px');
  expect(getComputedStyle(titleOf(svg)).fill).toContain('255, 0, 0');
  // Both charts are in the same document with the same class names, so a rule that was not
  // confined to its chart would change this 16px as well.
  expect(titleOf(other.svg).getAttribute('font-size')).toBe('16px');
  expect(chart.cssProperty('.v-m-title .v-title', 'font-size')).toBe('30px');
  expect(chart.css()).toContain('.v-title{fill');
});

it('follows its holder, which may have no size at first, until it gets a size of its own', async () => {
  // Handed over at creation, so the count includes the very first drawing, at a size of 0 by 0.
  const drawn = vi.fn();
  const { chart, holder, svg } = createClassicChart({
    type: 'bar',
    dataset,
    options: still,
    size: [0, 0],
    events: { initialized: { fn: drawn } },
  });
  // Resizes the holder, waits until the chart has had its chance to react, and answers the svg's
  // width and height with the number of drawings so far.
  const resizeTo = async (width: number, height: number) => {
    Object.assign(holder.style, { width: `${width}px`, height: `${height}px` });
    await platform.flush();
    return [svg.getAttribute('width'), svg.getAttribute('height'), drawn.mock.calls.length];
  };

  chart.size({ auto: true });
  expect(await resizeTo(500, 300)).toEqual(['500', '300', 2]);
  // A width of 0 leaves the last picture as it is: same size, and still two drawings.
  expect(await resizeTo(0, 300)).toEqual(['500', '300', 2]);
  chart.size({ auto: false, width: 200, height: 100 });
  // The chart's own size costs one more drawing. The holder's 600 pixels then change nothing, so
  // the count stops at 3.
  expect(await resizeTo(600, 300)).toEqual(['200', '100', 3]);
});

it('is drawn anew when values are formatted differently, and leaves nothing when it ends', () => {
  vi.useFakeTimers();
  // Counted before the chart exists, so that the comparison at the end shows whether its style
  // elements are gone.
  const before = document.querySelectorAll('style').length;
  const { chart, holder } = draw();
  const render = vi.spyOn(chart.controller!.rootUIComponent!, 'render');

  FormatManager.onFormatChanged();
  expect(render).toHaveBeenCalledTimes(1);

  // Starts an animated update, the second render, and ends the chart in the middle of it. The
  // format change after destroy must not add a third.
  chart.update({ properties: { plotArea: { animation: { dataUpdating: true } } } });
  chart.destroy();
  FormatManager.onFormatChanged();
  expect(render).toHaveBeenCalledTimes(2);
  expect(holder.childElementCount).toBe(0);
  expect(document.querySelectorAll('style')).toHaveLength(before);
  vi.runAllTimers();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

it('is a picture when it is large, as soon as that is there', () => {
  vi.useFakeTimers();
  // With limits this low, the chart of two values already counts as large.
  config.enableCanvg(true).register({ id: 'viz/bar', value: { max_svg: 2, max_canvas: 1 } });
  vi.stubGlobal(
    'Image',
    class {
      onload = () => {};
      private _src = '';

      get src() {
        return this._src;
      }

      set src(value) {
        this._src = value;
        // Loading ends in a timeout, so under fake timers the picture arrives when the test runs
        // them. The handler is looked up at that moment, so it may be set after src.
        setTimeout(() => this.onload());
      }
    },
  );
  // Without a drawing context no picture can be made, so the svg has to stay visible.
  const context = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
  const { chart, svg } = draw();
  const cut = vi.fn();
  chart.controller!.rootUIComponent!.attachEvent('dataTruncation', cut);

  vi.runAllTimers();
  expect([svg.getAttribute('visibility'), cut.mock.calls.length]).toEqual([null, 1]);

  const drawImage = vi.fn();
  context.mockReturnValue({ drawImage } as Partial<CanvasRenderingContext2D> as any);
  chart.update({ css: '.v-title{fill:red;}' });
  vi.runAllTimers();
  // The first argument of drawImage is the image, whose src holds the encoded svg. Finding the new
  // rule in it shows that the picture was made after the update.
  const [{ src }] = drawImage.mock.lastCall!;
  expect(decodeURIComponent(src)).toContain('.v-title{fill:red;}');
  expect(svg.getAttribute('visibility')).toBe('hidden');

  // The config is shared by whatever imports it, so the limits must not outlast this test.
  config.enableCanvg(false).register({ id: 'viz/bar', value: undefined });
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
