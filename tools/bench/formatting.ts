/**
 * Measures the formatters: 100,000 numbers, amounts and dates, each against `Intl` in the same run,
 * and the locale data that a start loads. Run it with `npm run bench:formatting`.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { createPlatform } from '../../platform/index.ts';
import type { DateFormat as DateFormatClass } from '../../src/kaw/ui/core/format/DateFormat.ts';
import type { NumberFormat as NumberFormatClass } from '../../src/kaw/ui/core/format/NumberFormat.ts';
import type { Locale as LocaleClass } from '../../src/kaw/ui/core/Locale.ts';
import { startFromSources } from '../sourceRuntime.ts';

const COUNT = 100_000;
/**
 * An odd number, so that the median is one of the measured times.
 */
const ROUNDS = 5;

/**
 * Platform first, runtime second: both steps have to be done before the first use of `kaw` below.
 * The answered function undoes the publishing at the end.
 */
const takeBack = createPlatform({
  realm: 'shared',
  files: { 'https://cards.example/resources/': 'src/' },
}).publish();
startFromSources();

const Locale = kaw.ui.requireSync<typeof LocaleClass>('kaw/ui/core/Locale');
const NumberFormat = kaw.ui.requireSync<typeof NumberFormatClass>(
  'kaw/ui/core/format/NumberFormat',
);
const DateFormat = kaw.ui.requireSync<typeof DateFormatClass>('kaw/ui/core/format/DateFormat');

const locale = new Locale('de');
/**
 * Runs from about -617,284 through 0 at index 500 to about 122.8 million, so signs, fractions and
 * grouping all occur.
 */
const numbers = Array.from({ length: COUNT }, (_, index) => (index - 500) * 1234.567);
/**
 * Takes each number as seconds around a fixed moment: neighbours lie some 20 minutes apart, from
 * seven days before it to almost four years after.
 */
const dates = numbers.map((number) => new Date(1.7e12 + number * 1000));

/** The median time of formatting all values, in milliseconds. */
function measure<T>(values: T[], format: (value: T) => string): number {
  // Each round formats every value once. The first may run cold code, which the median keeps out
  // of the result.
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    for (const value of values) {
      format(value);
    }
    return performance.now() - start;
  });

  // Without the comparing function, `sort` would order the times as texts, 100 before 20. Of five
  // times, index 2 is the middle.
  return times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)];
}

function compare<T>(
  name: string,
  values: T[],
  own: (value: T) => string,
  builtIn: (value: T) => string,
): void {
  const time = measure(values, own);
  // Above 1 the own formatter is slower: 150 ms against 100 ms prints "1.5 × Intl".
  const ratio = time / measure(values, builtIn);

  console.log(`${name.padEnd(10)} ${time.toFixed(0).padStart(5)} ms, ${ratio.toFixed(1)} × Intl`);
}

const float = NumberFormat.getFloatInstance({ maxFractionDigits: 2 }, locale);
const intlFloat = new Intl.NumberFormat('de', { maximumFractionDigits: 2 });
// `format` of an `Intl` formatter is a getter that answers a bound function, so it can be handed
// over bare; the own method is called on its object.
compare('numbers', numbers, (value) => float.format(value), intlFloat.format);

// the formatters of cards make a format for each value
compare(
  'one each',
  numbers,
  (value) => NumberFormat.getFloatInstance({ maxFractionDigits: 2 }, locale).format(value),
  (value) => new Intl.NumberFormat('de', { maximumFractionDigits: 2 }).format(value),
);

const currency = NumberFormat.getCurrencyInstance(locale);
/**
 * `Intl` fixes the currency when the formatter is made, while the own one takes it with each
 * amount.
 */
const intlCurrency = new Intl.NumberFormat('de', { style: 'currency', currency: 'EUR' });
compare('amounts', numbers, (value) => currency.format(value, 'EUR'), intlCurrency.format);

const short = NumberFormat.getFloatInstance({ style: 'short' }, locale);
const intlShort = new Intl.NumberFormat('de', { notation: 'compact' });
compare('compact', numbers, (value) => short.format(value), intlShort.format);

const date = DateFormat.getDateTimeInstance({ style: 'medium' }, locale);
/**
 * Both styles are given, since `dateStyle` alone would leave out the time of day.
 */
const intlDate = new Intl.DateTimeFormat('de', { dateStyle: 'medium', timeStyle: 'medium' });
compare('dates', dates, (value) => date.format(value), intlDate.format);

/**
 * The size of the file on disk, not of the memory that its parsed content takes.
 */
const { size } = statSync(join(import.meta.dirname, '../../src/kaw/ui/core/cldr/de.json'));
console.log(`A start loads ${(size / 1024).toFixed(0)} KB of locale data (de)`);

// Comes last, after every comparison has used the runtime.
takeBack();
