/*
 * Draws number charts from a dataset without dimensions and with a single value, and checks the
 * text that is written, whether the name of the measure fits below the height given, and the font
 * size.
 */
import { expect, it } from 'vitest';
import NumberBundle from '../../../../../src/kaw/viz/classic/modules/manifests/Number.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot } from '../../../../support/classicPlots.ts';

/**
 * Selects the first text, which is the number. Any further text has to be looked for through its
 * parent.
 */
const draw = (value: number | null, label = {}, size = { width: 400, height: 300 }) =>
  drawPlot(NumberBundle, {
    dataset: crosstable([], [{ sales: [[value]] }]),
    properties: { valuePoint: { label } },
    size,
  }).root.select('text');

// 0.1 + 0.2 is slightly more than 0.3 in floating point, and this must not show. A 0 is a value
// like others, while null is not.
it.each([
  [1234.5, {}, '1234.5'],
  [0.1 + 0.2, {}, '0.3'],
  [1234.5, { formatString: '#,##0.00' }, '1,234.50'],
  [0, {}, '0'],
  [null, {}, 'No value'],
])('a number chart shows %s with %j as "%s"', (value, label, text) => {
  expect(draw(value, label).text()).toBe(text);
});

// In a height of 20 pixels the name of the measure is given up and the number stays.
it.each([
  [300, ['588', 'sales']],
  [20, ['588']],
])('a number chart with a height of %i shows %j', (height, texts) => {
  installTextMeasuring();
  const all = draw(588, {}, { width: 400, height }).node()!.parentElement!.querySelectorAll('text');

  expect([...all].map((text) => text.textContent)).toEqual(texts);
});

it('a number that is too large for its chart is written smaller', () => {
  installTextMeasuring();
  const sizes = [400, 100].map((width) => draw(1234567, {}, { width, height: 300 }));

  // The precision of 0 lets the smaller size differ by less than half a pixel.
  expect(sizes.map((text) => Number.parseFloat(text.attr('font-size')!))).toEqual([
    72,
    expect.closeTo(24.7, 0),
  ]);
});
