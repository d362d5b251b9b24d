/*
 * Draws whole charts and checks their legends in the resulting SVG: colours, place, omitted items,
 * headers, scrolling and selection. Most tests go through one helper that makes a bar chart with a
 * given number of products and also hands out the legend module. Later changes go through the
 * chart's update, so the tests cover what a redraw keeps and what it renews. The last group
 * registers chart types of its own, in which the plot supplies the information for a legend.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import chartTypes from '../../../../../src/kaw/viz/classic/manifests/Viz.ts';
import Bar from '../../../../../src/kaw/viz/classic/modules/bar.ts';
import modules from '../../../../../src/kaw/viz/classic/modules/Manifest.ts';
import MeasureBasedColoring from '../../../../../src/kaw/viz/classic/util/MeasureBasedColoring.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { useDevice } from '../../../../support/chartInput.ts';
import { type ClassicRequest, createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

/**
 * Without animations the marks are in their final state as soon as the chart is made or updated,
 * so the tests can read them at once.
 */
const still = { animation: { dataLoading: false, dataUpdating: false } };

/** Bars of as many products in two countries. */
function products(count: number) {
  // One row of profits for each product, with a value for each country. The first grows with the
  // index, so that the bars differ.
  const names = Array.from({ length: count }, (_, index) => `Product ${index + 1}`);
  const profits = names.map((_, index) => [10 + index, 20]);
  return crosstable([{ Country: ['China', 'France'] }, { Product: names }], [{ Profit: profits }]);
}

/**
 * Options for the plot area replace the whole entry and with it the switched-off animations, so
 * tests that pass them must add these again.
 */
function draw(count: number, options: ClassicRequest['options'] = {}, size?: [number, number]) {
  const chart = createClassicChart({
    type: 'bar',
    dataset: products(count),
    options: { plotArea: still, ...options },
    size,
  });
  // The modules are keyed by their path from the root, not by their alias.
  const modules = chart.chart.controller!.rootUIComponent!.modules();
  return { ...chart, legend: modules['root.legends.legend'] as ClassicModule };
}

const at = (position: string) => ({ legendGroup: { layout: { position } } });
const itemsOf = (svg: Element) => [...svg.querySelectorAll('.v-m-legend .v-row')];
/**
 * Reads the first node inside the text element, so whatever else the element contains is not part
 * of the result.
 */
const textsOf = (svg: Element) =>
  itemsOf(svg).map((item) => item.querySelector('text')!.firstChild!.textContent);
const boxOf = (svg: Element, selector: string) =>
  svg.querySelector(selector)!.getBoundingClientRect();

// Set before each test, since one of them switches to touch.
beforeEach(() => useDevice('mouse'));

describe('the legend of a chart', () => {
  it('has the colours of the marks, and tells which of them it means', () => {
    const { chart, svg } = draw(3);
    // Looks at the bars of the first group alone, where each product occurs once, in the order of
    // the legend.
    const fillOf = (selector: string) =>
      [...svg.querySelectorAll(selector)].map((node) => node.getAttribute('fill'));
    const fills = () => [fillOf('.v-legend-marker'), fillOf('.v-bar:first-child .v-datapoint')];

    expect(textsOf(svg)).toEqual(['Product 1', 'Product 2', 'Product 3']);
    // Both lists are turned into strings, so a set of size 1 means that markers and bars have
    // equal colours in equal order.
    expect(new Set(fills().map(String)).size).toBe(1);
    expect(DataGraphics.getContext(itemsOf(svg)[1])).toMatchObject({
      ctx: { path: { dii_a2: 1 } },
    });

    chart.update({ properties: { plotArea: { colorPalette: ['#ff0000', '#00ff00'] } } });
    // Two colours for three products: the third starts again with the first.
    expect(fills()[0]).toEqual(['#ff0000', '#00ff00', '#ff0000']);
    chart.update({ data: products(2)._crosstableDataset });
    expect(textsOf(svg)).toEqual(['Product 1', 'Product 2']);
  });

  it.each(['right', 'left', 'top', 'bottom'])('at the %s leaves most of it to the plot', (side) => {
    // 200 products are far more than fit at any side, so the legend has to limit itself and end in
    // dots.
    const { svg } = draw(200, at(side));
    const [legend, plot] = [boxOf(svg, '.v-m-legends'), boxOf(svg, '.v-m-main')];
    const items = itemsOf(svg).map((item) => item.getBoundingClientRect());
    const dots = svg.querySelector('.v-itemsEllipsis')!;
    const isBeside = {
      right: legend.left >= plot.right,
      left: legend.right <= plot.left,
      top: legend.bottom <= plot.top,
      bottom: legend.top >= plot.bottom,
    };

    expect(isBeside[side as keyof typeof isBeside]).toBe(true);
    // At least 40 percent of the 240000 square pixels must remain for the plot.
    expect(plot.width * plot.height).toBeGreaterThan(600 * 400 * 0.4);
    expect(items.length).toBeGreaterThan(10);
    expect(Math.max(...items.map(({ bottom }) => bottom))).toBeLessThan(400);
    expect(Math.max(...items.map(({ right }) => right))).toBeLessThan(600);
    expect(dots.textContent).toBe('...');
    expect(dots.getBoundingClientRect().bottom).toBeLessThan(400);
  });

  it('gives way in a small chart', () => {
    expect(textsOf(draw(3, {}, [150, 100]).svg)).toEqual([]);
    expect(textsOf(draw(3, at('top'), [80, 50]).svg)).toEqual([]);
  });

  it('shows outer members above their items, unless it scrolls', () => {
    // Region and City lie on the same axis, so Asia occurs twice in the data but must give a
    // single header.
    const dataset = crosstable(
      [{ Country: ['China'] }, { Region: ['Asia', 'Asia', 'Africa'], City: ['A', 'B', 'C'] }],
      [{ Profit: [[1], [2], [3]] }],
    );
    const options = { plotArea: still, legend: { isHierarchical: true } };
    const { chart, svg } = createClassicChart({ type: 'bar', dataset, options });
    const headers = () => [...svg.querySelectorAll('.v-group')].map((node) => node.textContent);

    expect([headers(), textsOf(svg)]).toEqual([
      ['Asia', 'Africa'],
      ['A', 'B', 'C'],
    ]);
    // Sorted by where they are on the screen, since the order in the document need not tell what
    // stands above what.
    const tops = [...svg.querySelectorAll('.v-group, .v-row')]
      .sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
      .map((node) => node.querySelector('text')!.textContent);
    expect(tops).toEqual(['Asia', 'A', 'B', 'Africa', 'C']);

    chart.update({ properties: { legend: { isScrollable: true } } });
    // When scrolling, there are no headers, so the outer member moves into the text of each item.
    expect([headers(), textsOf(svg)]).toEqual([[], ['Asia / A', 'Asia / B', 'Africa / C']]);
  });

  it('shows all its items below a title of any size', () => {
    const { chart, svg } = draw(3, { legend: { title: { visible: true } } });
    // Rounding of the title's height could cost the last item its room, so odd and even sizes are
    // tried in turn on one chart.
    for (const size of [9, 10, 11, 12, 13, 17]) {
      chart.update({ css: `.v-m-legend .v-title{font-size:${size}px;}` });
      expect(textsOf(svg), `${size}`).toHaveLength(3);
    }
  });

  it('names its zones, with the title apart', () => {
    const { legend, svg } = draw(3, { legend: { title: { visible: true } } });
    const [title, items] = legend.getPropertyZone();

    expect(svg.querySelector('.v-m-legend .v-title')!.textContent).toBe('Product');
    expect([title.name, items.name]).toEqual(['legend title', 'legend']);
    // The numbers are the second coordinates of the title's third corner and the items' first. The
    // items start one pixel below the title, so the two zones do not touch.
    expect(items.bound[0][0][1]).toBe(title.bound[0][2][1] + 1);
  });
});

describe('a legend that scrolls', () => {
  it.each(['right', 'bottom'])('at the %s brings more items at its end', (side) => {
    const { chart, legend, svg } = draw(100, { ...at(side), legend: { isScrollable: true } });
    const content = svg.querySelector('.v-legend-content')!;
    // Returns false as long as the legend uses the event and prevents its default. At the end of
    // the content it returns true, which ends the loop below.
    const wheel = () =>
      content.dispatchEvent(new WheelEvent('wheel', { deltaY: 5, cancelable: true }));
    const first = itemsOf(svg).length;
    const chosen = vi.fn();

    while (wheel() === false) {}
    expect(first).toBeLessThan(60);
    // Items are added while scrolling and earlier ones stay, so all 100 are there at the end.
    expect(itemsOf(svg)).toHaveLength(100);
    expect(
      itemsOf(svg)[99].getBoundingClientRect()[side === 'right' ? 'bottom' : 'right'],
    ).toBeLessThan(side === 'right' ? 400 : 600);

    // The name after the dot keeps this listener apart from others for the same event.
    legend.dispatch().on('highlightedByLegend.test', chosen);
    itemsOf(svg)[99]
      .querySelector('text')!
      .dispatchEvent(new MouseEvent('click', { bubbles: true }));
    expect(chosen.mock.lastCall![0]).toMatchObject({ ctx: { path: { dii_a2: 99 } } });

    // Turning it off must also undo the shift of the content, or the first items would remain out
    // of sight.
    chart.update({ properties: { legend: { isScrollable: false } } });
    expect(svg.querySelector('.v-legend-scrollbar')).toBeNull();
    expect(content.getAttribute('transform')).toBeNull();
  });

  it('follows a finger, and hides its bar afterwards', () => {
    // Must come before the chart is drawn, so that the timer that hides the bar is already under
    // the test's control.
    vi.useFakeTimers();
    useDevice('touch');
    const { chart, svg } = draw(100, { legend: { isScrollable: true } });
    const content = svg.querySelector('.v-legend-content')!;
    const visibility = () => svg.querySelector('.v-scrollbarThumb')!.getAttribute('visibility');
    // A plain event with a list of touches added takes the place of a real touch event.
    const touch = (type: string, clientY = 0) =>
      content.dispatchEvent(
        Object.assign(new Event(type, { cancelable: true }), {
          touches: [{ clientX: 0, clientY }],
        }),
      );

    expect(visibility()).toBe('visible');
    vi.advanceTimersByTime(2000);
    expect(visibility()).toBe('hidden');
    // A move without a start before it must have no effect. The distance counts from the start at
    // 100, so 70 gives -30.
    touch('touchmove', 90);
    touch('touchstart', 100);
    touch('touchmove', 70);
    expect([content.getAttribute('transform'), visibility()]).toEqual([
      'translate(0,-30)',
      'visible',
    ]);
    touch('touchend');
    // Destroyed while the timer for hiding the bar may still be waiting. Nothing may be left
    // afterwards that starts timers again.
    chart.destroy();
    vi.runAllTimers();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});

describe('legends that a plot explains itself', () => {
  /** Has a size and a colour for its largest value. */
  class Measured extends Bar {
    /**
     * Missing values count as 0, so an empty cell cannot turn the result into NaN.
     */
    private _largest(): number {
      return Math.max(...this._seriesData.flat().map(({ val }) => val ?? 0));
    }

    sizeLegend() {
      return { scale: (value: number) => value / 10, data: [this._largest(), 1], title: 'Area' };
    }

    ranges() {
      const options = { numberOfTicks: 2, startColor: '#ffffff', endColor: '#000000' };
      const colorScale = MeasureBasedColoring.getColorScale(0, this._largest(), false, options);
      return { colorScale, title: 'Profit' };
    }
  }

  // Connects an attribute of the plot to one of a legend: the legend gets what the plot's method
  // of that name supplies.
  const wire = (source: string, legend: string, target: string) => ({
    sourceModule: 'root.main.plot',
    source,
    targetModule: `root.legends.${legend}`,
    target,
  });
  const plot = { modules: { plot: { id: 'test.measured' } } };

  beforeAll(() => {
    // The result is not used; the call matters for what it does to the type on which the two below
    // are based.
    chartTypes.get('viz/bar');
    modules.register({ id: 'test.measured', base: 'kaw.viz.modules.bar', fn: Measured });
    // Adds a second legend beside the one for colours, placed after it by its order. The other
    // type turns the existing legend into one for ranges instead.
    chartTypes.register({
      id: 'viz/testSizes',
      base: 'viz/bar',
      modules: {
        root: {
          modules: {
            main: plot,
            legends: {
              modules: {
                sizeLegend: {
                  id: 'kaw.viz.modules.legend.common',
                  configure: {
                    propertyCategory: 'sizeLegend',
                    properties: { type: 'SizeColorLegend', layout: { order: 1 } },
                  },
                },
              },
            },
          },
        },
      },
      dependencies: { attributes: [wire('sizeLegend', 'sizeLegend', 'sizeLegendInfo')] },
    });
    const ranges = { configure: { properties: { type: 'MeasureBasedColoringLegend' } } };
    chartTypes.register({
      id: 'viz/testRanges',
      base: 'viz/bar',
      modules: { root: { modules: { main: plot, legends: { modules: { legend: ranges } } } } },
      dependencies: { attributes: [wire('ranges', 'legend', 'mbcLegendInfo')] },
    });
  });

  // A single measure with 1 and the given value, which thereby becomes the largest.
  const table = (largest: number) =>
    crosstable([{ Country: ['China', 'France'] }], [{ Profit: [[1, largest]] }]);
  const drawType = (type: string, size?: [number, number]) =>
    createClassicChart({ type, dataset: table(300), options: { plotArea: still }, size });

  it('stand in their order, as many as have room', () => {
    const { svg } = drawType('testSizes');
    const [colors, sizes] = ['.v-m-legend', '.v-m-sizeLegend'].map((name) => boxOf(svg, name));

    expect(colors.bottom).toBeLessThan(sizes.top);
    expect(svg.querySelectorAll('.v-m-sizeLegend circle')).toHaveLength(2);
    // At a height of 80 there is no room for both, and the later one gives way.
    expect(drawType('testSizes', [300, 80]).svg.querySelector('circle')).toBeNull();
  });

  it('have room for the texts of new data', () => {
    const { chart, svg } = drawType('testRanges');
    const texts = () =>
      [...svg.querySelectorAll('.v-m-legend text')].map(({ textContent }) => textContent);

    // The largest value is 300, yet the scale ends at 400: its two ranges get round bounds. With
    // new data the texts grow to nine digits and must still all be shown.
    expect(texts()).toEqual(['400', '200', '0']);
    chart.update({ data: table(3e8)._crosstableDataset });
    expect(texts()).toEqual(['400000000', '200000000', '0']);
  });
});
