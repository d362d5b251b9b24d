/** Charts on the phones of people in other countries: one manifest serves them all. */
import { expect, it, onTestFinished } from 'vitest';
import { NativeApp } from '../../tools/NativeApp.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

const COLUMNS = {
  chartType: 'Column',
  dimensions: [{ name: 'Region', value: '{region}' }],
  measures: [{ name: 'Sales', value: '{sales}' }],
  feeds: [
    { uid: 'categoryAxis', type: 'Dimension', values: ['Region'] },
    { uid: 'valueAxis', type: 'Measure', values: ['Sales'] },
  ],
};

/**
 * The dimension is declared as a date, so the tests below can hand it days as text, as '/Date(…)/'
 * or as bare years.
 */
const DAYS = {
  chartType: 'timeseries_line',
  dimensions: [{ name: 'Day', value: '{day}', dataType: 'Date' }],
  measures: [{ name: 'Sales', value: '{sales}' }],
  feeds: [
    { uid: 'timeAxis', type: 'Dimension', values: ['Day'] },
    { uid: 'valueAxis', type: 'Measure', values: ['Sales'] },
  ],
};

/** On a phone with these settings. */
async function textsOf(settings: string, content: object, rows: object[]): Promise<string[]> {
  // Language and time zone are part of the start, so each call needs an app of its own. Its
  // closing is registered at once and therefore happens even if a later step fails.
  const app = new NativeApp(startBuilt(dist, 'ios', { query: `?${settings}`, time: 'controlled' }));
  onTestFinished(() => app.platform.close());
  await app.platform.flush();
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.chart', type: 'card' },
    'kaw.card': { type: 'Analytical', data: { json: rows }, content },
  });
  const svg = new DOMParser().parseFromString(await app.imageOf('a', [400, 300]), 'image/svg+xml');
  return Array.from(svg.querySelectorAll('text'), (text) => text.textContent);
}

it.each([
  ['de', '-2.000.000,0'],
  ['fr', '-2\u202f000\u202f000,0'],
  ['ar', '\u200e-2,000,000.0'],
  ['ar-MA', '\u200e-2.000.000,0'],
  ['es-MX', '-2,000,000.0'],
  ['de-CH', "-2'000'000.0"],
])('writes numbers under a format code as they are written in %s', async (language, expected) => {
  // In the code, comma and point only mark where groups and decimals go; the language decides what
  // is written there.
  const chartProperties = { valueAxis: { label: { formatString: '#,##0.0' } } };
  // A negative number of seven digits brings out the sign, two group separators and the decimal
  // one in a single label.
  const rows = [{ region: 'North', sales: -2_000_000 }];
  const content = { ...COLUMNS, chartProperties };
  expect(await textsOf(`kaw-ui-language=${language}`, content, rows)).toContain(expected);
});

// 1798606800000 is 05:00 on 30 December in universal time, which is midnight in New York. The
// plain '2026-12-30' must not be read as universal midnight, which is still 19:00 on the 29th
// there.
it.each([
  ['2026-12-30', '2026-12-31'],
  ['/Date(1798606800000)/', '/Date(1798693200000)/'],
])('shows the days of a service that writes them as %s west of Greenwich', async (...days) => {
  const rows = days.map((day, sales) => ({ day, sales }));
  // The second label is '31' alone, as the month is not repeated.
  expect(await textsOf('kaw-ui-timezone=America/New_York', DAYS, rows)).toEqual(
    expect.arrayContaining(['Dec 30', '31']),
  );
});

// The Iranian year 1400 began in March 2021, so most of 2021 lies in it, although 1 January 2021
// still belongs to 1399.
it('counts the years of a service as most of each is counted in Iran', async () => {
  const rows = [2021, 2022, 2023].map((day, sales) => ({ day, sales }));
  expect(await textsOf('kaw-ui-language=fa', DAYS, rows)).toEqual(
    expect.arrayContaining(['1400', '1401', '1402']),
  );
});

// 'de-AT' gets the German text, while 'pt' shows the fallback to English.
it.each([
  ['de-AT', 'Kein Wert'],
  ['pt', 'No value'],
])('names a missing region in %s, or else in English', async (language, expected) => {
  const rows = [{ region: null, sales: 3 }];
  expect(await textsOf(`kaw-ui-language=${language}`, COLUMNS, rows)).toContain(expected);
});
