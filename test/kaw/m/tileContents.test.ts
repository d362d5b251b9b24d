/*
 * Checks the texts that the contents of tiles show and tell: how a formatted number is split and
 * cut, how alternative texts are put together and which tooltip is left. The first test calls the
 * parser alone; the others render contents and read the DOM beside getAltText().
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { FeedContent } from '../../../src/kaw/m/FeedContent.ts';
import { NewsContent } from '../../../src/kaw/m/NewsContent.ts';
import { NumericContent } from '../../../src/kaw/m/NumericContent.ts';
import { TileContent } from '../../../src/kaw/m/TileContent.ts';
import { press } from '../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);

// The scale may stand after the number or before it, as the dollar sign does. Spaces, commas and
// apostrophes within the digits stay in the value, and a leading direction mark is dropped.
it.each([
  ['1.5 K', '1.5', 'K'],
  ['\u200e−12,3%', '−12,3', '%'],
  ['1,5 Mio.', '1,5', 'Mio.'],
  ['$1 200', '1 200', '$'],
  ["1'234'567", "1'234'567", ''],
])('splits "%s" into value and scale', (text, value, scale) => {
  expect(new NumericContent()._parseFormattedValue(text)).toEqual({ value, scale });
});

it('shows a number cut to its room, with scale and trend', async () => {
  const content = new NumericContent('n', {
    value: '123.45',
    scale: 'K',
    indicator: 'Up',
    valueColor: 'Good',
  });
  await show(content);
  // The shown value loses its decimals, while the alternative text keeps the full 123.45.
  expect([byId('n').textContent, content.getAltText()]).toEqual(['123K', '123.45K\nRising\nGood']);
  expect(byId('n-icon-indicator')).not.toBeNull();
  content.setValue('').setScale('').setIndicator('None').setValueColor('None');
  await nextRendering();
  // An empty value counts as 0 in both texts, and None adds no line for trend or colour.
  expect([byId('n').textContent, content.getAltText(), byId('n-icon-indicator')]).toEqual([
    '0',
    '0',
    null,
  ]);
});

// Only decimals may be cut, as in 1,234,567.89. A cut within 4,200 or before the K of 12.5K would
// show a smaller number, so these stay whole, as does a date.
it.each([
  ['4,200', '4,200'],
  ['12345', '12345'],
  ['12.5K', '12.5K'],
  ['28.09.2026', '28.09.2026'],
  ['1,234,567.89', '1,234,567'],
  ['\u200e\u22120.5', '\u200e\u22120.5'],
])('shows the value %s as %s, never as a smaller one', async (value, shown) => {
  await show(
    new NumericContent('n', { value, valueColor: 'None' }),
    new FeedContent('f', { value }),
  );
  expect([byId('n').textContent, byId('f').textContent]).toEqual([shown, shown]);
});

it('gathers the tooltips of a content, and keeps presses from a disabled one', async () => {
  const pressed = vi.fn();
  const number = new NumericContent({ value: '5', valueColor: 'None', tooltip: 'Orders' });
  const tile = new TileContent('t', {
    content: number,
    unit: 'EUR',
    footer: 'Today',
    tooltip: 'Sales',
  });
  await show(
    tile,
    new TileContent({ disabled: true, content: new NewsContent('news', { press: pressed }) }),
  );
  // The tooltips are joined on the tile content and no element within has a title, so the browser
  // shows a single one.
  expect([byId('t').title, byId('t').querySelector('[title]')]).toEqual([
    'Sales\nOrders\nEUR, Today',
    null,
  ]);
  expect(tile.getAltText()).toBe('5\nEUR\nToday');
  press('news');
  expect(pressed).not.toHaveBeenCalled();
});
