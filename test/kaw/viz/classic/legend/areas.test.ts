/*
 * Checks the drawing areas inside legends: circles for sizes, a list of colours, and bands for
 * ranges of values. An area is set up through chained setters, then asked for its preferred size
 * or rendered into a shared SVG wrapper, from which the texts and marks are read back. The wrapper
 * is made anew for each test, and text measurement is replaced by a fixed rule so that the
 * expected pixels do not depend on fonts.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import ColorLegendArea from '../../../../../src/kaw/viz/classic/modules/legend/colorLegendArea.ts';
import MbcLegendArea from '../../../../../src/kaw/viz/classic/modules/legend/mbcLegendArea.ts';
import SizeLegendArea from '../../../../../src/kaw/viz/classic/modules/legend/sizeLegendArea.ts';
import type { LegendLabel } from '../../../../../src/kaw/viz/classic/modules/legend/types.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import TextUtils from '../../../../../src/kaw/viz/classic/util/TextUtils.ts';

/**
 * Leaves out the rim that marks the range under the pointer, which would otherwise be counted
 * among the items.
 */
const ITEM = '.v-legend-item:not(.v-indicatedRect)';
let wrap: NodeSelection<any, any>;

/** A text is as many pixels long as it has letters, times ten. */
beforeEach(() => {
  const box = (text: unknown) => ({ x: 0, y: -11, width: 10 * String(text).length, height: 14 });
  // Replaced before any area is measured, and restored by the returned function, which the test
  // runner calls after each test.
  const measure = vi.spyOn(TextUtils, 'fastMeasure').mockImplementation(box);
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');

  wrap = NodeSelection.of(document.body.appendChild(svg));
  return () => {
    measure.mockRestore();
    svg.remove();
  };
});

const texts = () =>
  wrap
    .selectAll('text')
    .nodes()
    .map((node) => node.textContent);

it.each([
  ['right', { width: 95, minWidth: 95, height: 68, minHeight: 68 }],
  ['bottom', { width: 109, minWidth: 109, height: 54, minHeight: 54 }],
] as const)('a legend for sizes at the %s', (position, size) => {
  // The scale gives diameters: 400 becomes 40 and is drawn with a radius of 20.
  const area = new SizeLegendArea().scale((value) => value / 10).data([400, 99, 9]);

  expect(area.properties({ position }).getPreferredSize()).toEqual(size);
  area.render(wrap);
  expect(
    wrap
      .selectAll('circle')
      .nodes()
      .map((node) => node.getAttribute('r')),
  ).toEqual(['20', '4.95', '0.45']);
  // the middle value would cover the last
  expect(texts()).toEqual(['400', '9']);
});

it.each([
  [10, 10],
  [13, 13],
  [15, 12],
])('of %i items in a column %i are shown, since they move closer first', (count, shown) => {
  const labels = Array.from({ length: count }, (_, id) => ({ val: `S${id}`, ctx: { path: [] } }));
  // In 190 pixels 13 items still find room by moving closer. With 15 even that is not enough, and
  // some give way.
  const area = new ColorLegendArea().data(labels).properties({ position: 'right' }).height(190);

  area.render(wrap);
  // Counts just the texts made from the labels, so that a sign for omitted items does not matter.
  expect(texts().filter((text) => text?.startsWith('S'))).toHaveLength(shown);
});

/**
 * Ranges go from the highest down. Each label holds its lower bound, and the first one also the
 * upper bound of the whole, so [30, 20] with 40 means 30 to 40 and 20 to 30.
 */
const ranges = (values: (number | undefined)[], upper?: number): LegendLabel[] =>
  values.map((val, index) => ({ val, val1: index ? undefined : upper, ctx: { path: [] } }));
const noValue: LegendLabel = { val: 'N/A', ctx: { path: [] } };

it.each<[string, 'right' | 'bottom', LegendLabel[], object]>([
  ['column', 'right', ranges([30, 20, 10, 0], 40), { height: 159, minHeight: 63 }],
  ['column', 'right', [...ranges([30, 20, 10, 0], 40), noValue], { height: 202, minHeight: 82 }],
  ['row', 'bottom', ranges([30, 20, 15, 10], 40), { width: 168, height: 30, minWidth: 72 }],
  // the last bound leaves no room for the text of missing values
  ['row', 'bottom', [...ranges([30, 20, 10], 40), noValue], { width: 165 }],
  ['row', 'bottom', [...ranges([30, 20, 1], 40), noValue], { width: 209 }],
  // one text is longer than all bands together
  ['row', 'bottom', ranges([30], 1e6), { width: 37, height: 12 }],
])('a legend for ranges is a %s at the %s', (_name, position, labels, size) => {
  // Nothing is rendered here: the preferred size must follow from the labels and the position
  // alone.
  const area = new MbcLegendArea().data(labels).properties({ position });
  expect(area.getPreferredSize()).toMatchObject(size);
});

it('a legend for ranges keeps the outermost texts where there is little room', () => {
  // The fourth range is open below and has no text for that end, so four bounds and the missing
  // values give five texts.
  const labels = [...ranges([30, 20, 10, undefined], 40), noValue];
  const area = new MbcLegendArea().data(labels).colors(['1', '2', '3', '4', '5']);
  // Draws the same area into the same wrapper again and again, so the exact lists below also show
  // that no text of an earlier drawing remains.
  const drawAt = (position: 'right' | 'bottom', width: number, height: number) => {
    area.properties({ position }).width(width).height(height).render(wrap);
    return texts();
  };
  const endOf = (side: 'right' | 'bottom') =>
    Math.max(
      ...wrap
        .selectAll(ITEM)
        .nodes()
        .map((node) => node.getBoundingClientRect()[side]),
    );

  // 202 is the height that such a legend asks for in the table above, so nothing has to be left
  // out.
  expect(drawAt('right', 200, 202)).toEqual(['40', '30', '20', '10', 'No value']);
  // At 60 the inner bounds 30 and 20 go first, while both ends and the missing values stay.
  expect(drawAt('right', 200, 60)).toEqual(['40', '10', 'No value']);
  expect(endOf('bottom')).toBeLessThanOrEqual(60);
  expect(drawAt('bottom', 300, 30)).toEqual(['40', '30', '20', '10', 'No value']);
  expect(drawAt('bottom', 110, 30)[0]).toEqual('40');
  expect(endOf('right')).toBeLessThanOrEqual(110);
});

it('a range under the pointer has a rim', () => {
  const area = new MbcLegendArea().data(ranges([10, 0], 20)).colors(['red', 'blue']);
  const rim = () => wrap.select('.v-indicatedRect');

  area.width(100).height(85).render(wrap);
  // The second item is the lower band, so the rim starts near the middle of the 85 pixels.
  area.highlight(wrap.selectAll(ITEM).nodes()[1]);
  expect([rim().attr('x'), rim().attr('y'), rim().attr('height')]).toEqual(['-2', '42', '38']);
  area.hideIndicator();
  expect(rim().attr('visibility')).toBe('hidden');
  // The wrapper is not an item, so choosing it must not bring the rim back.
  area.selected(wrap.node()!);
  expect(rim().attr('visibility')).toBe('hidden');
});
