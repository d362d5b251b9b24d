import { beforeEach, describe, expect, it, vi } from 'vitest';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { useDevice } from '../../../../support/chartInput.ts';
import { type ClassicRequest, createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';

const still = { animation: { dataLoading: false, dataUpdating: false } };

/** Bars of as many products in two countries. */
function products(count: number) {
  const names = Array.from({ length: count }, (_, index) => `Product ${index + 1}`);
  const profits = names.map((_, index) => [10 + index, 20]);
  return crosstable([{ Country: ['China', 'France'] }, { Product: names }], [{ Profit: profits }]);
}

function draw(count: number, options: ClassicRequest['options'] = {}, size?: [number, number]) {
  const chart = createClassicChart({
    type: 'bar',
    dataset: products(count),
    options: { plotArea: still, ...options },
    size,
  });
  const modules = chart.chart.controller!.rootUIComponent!.modules();
  return { ...chart, legend: modules['root.legends.legend'] };
}

const at = (position: string) => ({ legendGroup: { layout: { position } } });
const itemsOf = (svg: Element) => [...svg.querySelectorAll('.v-m-legend .v-row')];
const textsOf = (svg: Element) =>
  itemsOf(svg).map((item) => item.querySelector('text')!.firstChild!.textContent);
const boxOf = (svg: Element, selector: string) =>
  svg.querySelector(selector)!.getBoundingClientRect();

beforeEach(() => useDevice('mouse'));

describe('the legend of a chart', () => {
  it('has the colours of the marks, and tells which of them it means', () => {
    const { chart, svg } = draw(3);
    const fillOf = (selector: string) =>
      [...svg.querySelectorAll(selector)].map((node) => node.getAttribute('fill'));
    const fills = () => [fillOf('.v-legend-marker'), fillOf('.v-bar:first-child .v-datapoint')];

    expect(textsOf(svg)).toEqual(['Product 1', 'Product 2', 'Product 3']);
    expect(new Set(fills().map(String)).size).toBe(1);
    expect(DataGraphics.getContext(itemsOf(svg)[1])).toMatchObject({
      ctx: { path: { dii_a2: 1 } },
    });

    chart.update({ properties: { plotArea: { colorPalette: ['#ff0000', '#00ff00'] } } });
    expect(fills()[0]).toEqual(['#ff0000', '#00ff00', '#ff0000']);
    chart.update({ data: products(2)._crosstableDataset });
    expect(textsOf(svg)).toEqual(['Product 1', 'Product 2']);
  });

  it.each(['right', 'left', 'top', 'bottom'])('at the %s leaves most of it to the plot', (side) => {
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
    const tops = [...svg.querySelectorAll('.v-group, .v-row')]
      .sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
      .map((node) => node.querySelector('text')!.textContent);
    expect(tops).toEqual(['Asia', 'A', 'B', 'Africa', 'C']);

    chart.update({ properties: { legend: { isScrollable: true } } });
    expect([headers(), textsOf(svg)]).toEqual([[], ['Asia / A', 'Asia / B', 'Africa / C']]);
  });

  it('names its zones, with the title apart', () => {
    const { legend, svg } = draw(3, { legend: { title: { visible: true } } });
    const [title, items] = legend.getPropertyZone();

    expect(svg.querySelector('.v-m-legend .v-title')!.textContent).toBe('Product');
    expect([title.name, items.name]).toEqual(['legend title', 'legend']);
    expect(items.bound[0][0][1]).toBe(title.bound[0][2][1] + 1);
  });
});

describe('a legend that scrolls', () => {
  it.each(['right', 'bottom'])('at the %s brings more items at its end', (side) => {
    const { chart, legend, svg } = draw(100, { ...at(side), legend: { isScrollable: true } });
    const content = svg.querySelector('.v-legend-content')!;
    const wheel = () =>
      content.dispatchEvent(new WheelEvent('wheel', { deltaY: 5, cancelable: true }));
    const first = itemsOf(svg).length;
    const chosen = vi.fn();

    while (wheel() === false) {}
    expect(first).toBeLessThan(60);
    expect(itemsOf(svg)).toHaveLength(100);
    expect(
      itemsOf(svg)[99].getBoundingClientRect()[side === 'right' ? 'bottom' : 'right'],
    ).toBeLessThan(side === 'right' ? 400 : 600);

    legend.dispatch().on('highlightedByLegend.test', chosen);
    itemsOf(svg)[99]
      .querySelector('text')!
      .dispatchEvent(new MouseEvent('click', { bubbles: true }));
    expect(chosen.mock.lastCall![0]).toMatchObject({ ctx: { path: { dii_a2: 99 } } });

    chart.update({ properties: { legend: { isScrollable: false } } });
    expect(svg.querySelector('.v-legend-scrollbar')).toBeNull();
    expect(content.getAttribute('transform')).toBeNull();
  });

  it('follows a finger, and hides its bar afterwards', () => {
    vi.useFakeTimers();
    useDevice('touch');
    const { chart, svg } = draw(100, { legend: { isScrollable: true } });
    const content = svg.querySelector('.v-legend-content')!;
    const visibility = () => svg.querySelector('.v-scrollbarThumb')!.getAttribute('visibility');
    const touch = (type: string, clientY = 0) =>
      content.dispatchEvent(
        Object.assign(new Event(type, { cancelable: true }), {
          touches: [{ clientX: 0, clientY }],
        }),
      );

    expect(visibility()).toBe('visible');
    vi.advanceTimersByTime(2000);
    expect(visibility()).toBe('hidden');
    touch('touchmove', 90);
    touch('touchstart', 100);
    touch('touchmove', 70);
    expect([content.getAttribute('transform'), visibility()]).toEqual([
      'translate(0,-30)',
      'visible',
    ]);
    touch('touchend');
    chart.destroy();
    vi.runAllTimers();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});
