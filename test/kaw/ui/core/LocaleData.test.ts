/*
 * Checks what LocaleData answers for a locale: which data serves it, and the names, patterns, week
 * rules, plural categories and currency formats found there. The tests get their object through
 * `of`, which builds a new Locale from a tag. Tables of tags and expected answers cover the
 * special cases, and one long loop goes through all supported locales to find gaps. Formats set by
 * the user are global, but they take effect just for tags with the private part 'x-kawufmt'.
 */
import { describe, expect, it } from 'vitest';
import Formatting from '../../../../src/kaw/base/i18n/Formatting.ts';
import { Locale } from '../../../../src/kaw/ui/core/Locale.ts';
import { LocaleData } from '../../../../src/kaw/ui/core/LocaleData.ts';
import sharedData from '../../../../src/kaw/ui/core/localeData/sharedData.ts';

const of = (tag: string) => LocaleData.getInstance(new Locale(tag));

it('keeps one object for each locale, however it was asked for', async () => {
  // Each call of `of` makes a new Locale, so equal objects mean that the data is kept by tag and
  // not by Locale instance.
  expect(of('de_CH')).toBe(of('de-CH'));
  expect(await LocaleData.requestInstance(new Locale('de-CH'))).toBe(of('de-CH'));
  // The private part belongs to the key, because this locale follows the user's formats and must
  // not share its object with plain 'de'.
  expect(of('de-x-kawufmt')).not.toBe(of('de'));
});

// The region can decide between relatives, as with 'en-DE' and 'en-CA'. A language without data
// gets some form of English. Old codes such as 'iw' lead to the current ones, and for Chinese and
// Serbian script and region count together.
it.each([
  ['de-CH', 'de-CH'],
  ['de-LI', 'de-CH'],
  ['en-DE', 'en-GB'],
  ['en-CA', 'en'],
  ['es-GT', 'es-PE'],
  ['es-419', 'es-MX'],
  ['xx', 'en'],
  ['bn', 'en-GB'],
  ['gu', 'en-IN'],
  ['fil', 'en'],
  ['root', 'en'],
  ['ta-IN', 'en-IN'],
  ['rm-CH', 'en-GB'],
  ['is-IS', 'en-GB'],
  ['fil-PH', 'en'],
  ['zh', 'zh-CN'],
  ['zh-Hant', 'zh-TW'],
  ['zh-Hant-HK', 'zh-HK'],
  ['zh-MO', 'zh-HK'],
  ['zh-SG', 'zh-SG'],
  ['sr', 'sr'],
  ['sr-Latn-RS', 'sr-Latn'],
  ['sr-Latn-ME', 'cnr'],
  ['sr-ME', 'cnr'],
  ['zh-yue-HK', 'zh-HK'],
  ['sh', 'sr-Latn'],
  ['iw', 'he'],
  ['no', 'nb'],
])('serves %s from the data of %s', (tag, id) => {
  expect(of(tag).sCLDRLocaleId).toBe(id);
});

it('has all names and patterns in every locale', () => {
  const calendars = ['Gregorian', 'Islamic', 'Japanese', 'Persian', 'Buddhist'] as const;
  const widths = ['abbreviated', 'wide', 'narrow'] as const;
  const isText = (text: unknown) => typeof text === 'string' && text !== '';

  // The ids are one string, separated by spaces. For each locale, eight lists are checked in five
  // calendars and three widths, which makes 120.
  for (const id of sharedData.localeIds.split(' ')) {
    const data = of(id);

    for (const calendar of calendars) {
      for (const width of widths) {
        const lists: [string[], number][] = [
          [data.getMonths(width, calendar), 12],
          [data.getMonthsStandAlone(width, calendar), 12],
          [data.getDays(width, calendar), 7],
          [data.getDaysStandAlone(width, calendar), 7],
          [data.getQuarters(width, calendar), 4],
          [data.getQuartersStandAlone(width, calendar), 4],
          [data.getDayPeriods(width, calendar), 2],
          [data.getEras(width, calendar), data.getEraDates(calendar).length],
        ];
        for (const [list, length] of lists) {
          // The id and the calendar are compared along with the result so that a failure tells
          // where the gap is.
          expect([id, calendar, list.length, list.every(isText)]).toEqual([
            id,
            calendar,
            length,
            true,
          ]);
        }
      }
      for (const style of ['short', 'medium', 'long', 'full'] as const) {
        expect(data.getCombinedDateTimePattern(style, style, calendar)).toMatch(/[hHK].*m/);
      }
      // The 'h' in the skeleton asks for a 12-hour clock, which is ambiguous without a marker for
      // the part of the day.
      expect(data.getCustomDateTimePattern('hms', calendar)).toMatch(/[aB]/);
    }
    const zones = Object.values(data.getTimezoneTranslations());
    // A set drops duplicates, so equal sizes mean that no two time zones share a name.
    expect(new Set(zones).size).toBe(zones.length);

    // Half past keeps clear of exact moments such as 12:00, which has the period 'noon' of its
    // own. A period without a name would leave a formatted time with a gap.
    for (let hour = 0; hour < 24; hour++) {
      const period = data.getFlexibleDayPeriodOfTime(hour, 30);
      expect(data.getFlexibleDayPeriods('wide')).toHaveProperty(period);
    }
  }
});

describe('dates', () => {
  it('knows the days, eras and periods by which dates are told', () => {
    expect(of('de').getDays('wide')[0]).toBe('Sonntag');
    expect(of('ja').getEras('wide', 'Japanese').at(-1)).toBe('令和');
    expect(of('ja').getEraDates('Japanese')[235]).toEqual({ _start: '1989-1-8' });
    // The index of an era is its number, so the list has holes where no data is given. Its length
    // still counts them.
    expect(0 in of('ja').getEraDates('Japanese')).toBe(false);
    expect(of('en').getEras('abbreviated', 'Islamic')).toEqual(['AH']);
    expect(of('en-GB')._getMonthsWithAlternatives('abbreviated')[8]).toEqual(['Sept', 'Sep']);
    expect(of('en').getFlexibleDayPeriodOfTime(12, 0)).toBe('noon');
    expect(of('de').getFlexibleDayPeriodOfTime(2, 0)).toBe('night1');
    expect(of('de').getTimezoneTranslations()['Europe/Vienna']).toBe('Europa, Wien');
    expect(of('de').getCalendarWeek('wide')).toBe('Kalenderwoche {0}');
    expect(of('de').getCalendarWeek('narrow', '05')).toBe('KW 05');
  });

  // The order of letters in the skeleton does not matter: 'dMMMMy' gives 'MMMM d, y'. 'j' stands
  // for the hour as the locale tells it, 'h' with a marker in English and 'HH' in German. Other
  // calendars than the Gregorian add the era.
  it.each([
    ['en', 'yMMMd', undefined, 'MMM d, y'],
    ['en', 'dMMMMy', undefined, 'MMMM d, y'],
    ['en', 'yMMMd', 'Buddhist', 'MMM d, y G'],
    ['en', 'yw', undefined, 'Y w'],
    ['en', 'yMMMMEEEEdjm', undefined, 'EEEE, MMMM d, y, h:mm a'],
    ['de', 'yyyyMMdd', undefined, 'dd.MM.yyyy'],
    ['de', 'jms', undefined, 'HH:mm:ss'],
    ['es', 'yMMMMd', undefined, "d 'de' MMMM 'de' y"],
    ['ja', 'yMMMMd', undefined, 'y年M月d日'],
    ['ja', 'yMMMd', 'Japanese', 'Gy年M月d日'],
  ] as const)('finds the pattern in %s for %s (%s)', (tag, skeleton, calendar, pattern) => {
    const text = of(tag).getCustomDateTimePattern(skeleton, calendar);
    expect(text.replace('\u202f', ' ')).toBe(pattern);
  });

  // The largest differing field decides what is repeated: for days 'd – d', for months and days
  // both parts. If the skeleton does not show the differing field, as with the hour in 'yMMMd', a
  // single pattern is enough. With date and time together, a different day repeats the whole.
  it.each([
    ['en', 'yMMMd', { Day: true }, 'MMM d – d, y'],
    ['en', 'yMMMd', { Month: true, Day: true }, 'MMM d – MMM d, y'],
    ['en', 'yMMMd', { Hour: true }, 'MMM d, y'],
    ['en', 'hm', { DayPeriod: true, Hour: true }, 'h:mm a – h:mm a'],
    ['en', 'yMMMdHm', { Hour: true }, 'MMM d, y, HH:mm – HH:mm'],
    ['en', 'yMMMdHm', { Day: true }, 'MMM d, y, HH:mm – MMM d, y, HH:mm'],
  ])(
    'finds the interval pattern in %s for %s that differs in %o',
    (tag, skeleton, groups, pattern) => {
      // the locale data has thin spaces around its dashes
      const text = of(tag).getCustomIntervalPattern(skeleton, groups);
      expect(text.replace(/[\u2009\u202f]/g, ' ')).toBe(pattern);
    },
  );

  it('joins quoted texts without making an apostrophe of their quotes', () => {
    // Put side by side, the closing quote of 'b' and the opening quote of the separator would form
    // '', which means an apostrophe. The quoted stretches are therefore merged into one: 'b – a'.
    expect(
      of('en')
        .getCombinedIntervalPattern("'a'd'b'")
        .replace(/\u2009/g, ' '),
    ).toBe("'a'd'b – a'd'b'");
    expect(of('es-AR').getCombinedIntervalPattern('d')).toBe("d 'a el' d");
    expect(of('en').applyTimezonePattern("h 'o''clock'")).toBe("h 'o''clock' VV");
  });

  it('tells differences in words, and lists the words for reading', () => {
    const data = of('ru');

    // These five distances have words of their own in German. Others get a pattern with a place
    // for the number, in the plural form that fits: in Russian 5 and 3 need different ones.
    expect([-2, -1, 0, 1, 2].map((days) => of('de').getRelativePattern('day', days))).toEqual([
      'vorgestern',
      'gestern',
      'heute',
      'morgen',
      'übermorgen',
    ]);
    expect(data.getRelativePattern('day', 5)).toBe('через {0} дней');
    expect(data.getRelativePattern('day', -3)).toBe('{0} дня назад');
    // A pattern without a place for the number carries its value, since a reader could not get it
    // from the text. Where {0} stands, the sign is enough.
    expect(data.getRelativePatterns(['day'])).toContainEqual({
      pattern: 'завтра',
      scale: 'day',
      sign: 1,
      value: 1,
    });
    expect(data.getRelativePatterns(['day'], 'wide')).toContainEqual({
      pattern: '{0} дня назад',
      scale: 'day',
      sign: -1,
    });
  });

  it('knows the number of a text that has no place for it', () => {
    // Arabic has a form for exactly two months that does not write the number, so the value 2
    // comes from the plural category.
    expect(of('ar').getRelativePatterns(['month'])).toContainEqual({
      pattern: 'خلال شهرين',
      scale: 'month',
      sign: 1,
      value: 2,
    });
  });

  it('counts weeks by the region', () => {
    const weekOf = (tag: string) => {
      const data = of(tag);
      return [
        data.getFirstDayOfWeek(),
        data.getMinimalDaysInFirstWeek(),
        data.getWeekendStart(),
        data.getWeekendEnd(),
      ];
    };
    // Days count from 0 for Sunday, so 'de' starts on Monday and has its weekend from Saturday to
    // Sunday. 'en-DE' counts like Germany although its texts are those of 'en-GB'.
    expect(weekOf('de')).toEqual([1, 4, 6, 0]);
    expect(weekOf('en')).toEqual([0, 1, 6, 0]);
    expect(weekOf('ar-EG')).toEqual([6, 1, 5, 6]);
    expect(weekOf('en-DE')).toEqual([1, 4, 6, 0]);
  });
});

it('puts the formats of the user in the place of the locale’s', () => {
  Formatting.setTELKDateFormat('1');
  Formatting.setTELKTimeFormat('2');
  Formatting.setTELKNumberFormat('X');

  // The user's formats reach the locale with the private part, while plain 'en' keeps its own.
  expect(of('en-x-kawufmt').getDatePattern('medium')).toBe('dd.MM.yyyy');
  expect(of('en-x-kawufmt').getDayPeriods('abbreviated')).toEqual(['am', 'pm']);
  expect(of('en').getDatePattern('medium')).toBe('MMM d, y');

  Formatting.setTELKDateFormat('');
  expect(of('en-x-kawufmt').getDatePattern('medium')).toBe('MMM d, y');
});

// Numbers are given as text because the written form matters: in English '1' is 'one' but '1.0' is
// 'other'. The last one is beyond what a double can hold exactly. In Russian 21 goes by its last
// digit, while 12 is an exception.
it.each([
  ['ru', '21', 'one'],
  ['ru', '12', 'many'],
  ['ru', '1.5', 'other'],
  ['ar', '105', 'few'],
  ['pl', '22', 'few'],
  ['en', '1', 'one'],
  ['en', '1.0', 'other'],
  ['fr', '1.5', 'one'],
  ['lv', '0.21', 'one'],
  ['de', '9007199254740993', 'other'],
])('puts numbers into plural categories: %s %s is %s', (tag, number, category) => {
  expect(of(tag).getPluralCategory(number)).toBe(category);
});

it('knows currencies and the patterns of compact numbers', () => {
  expect(of('en').getCurrencySymbols().EUR).toBe('€');
  expect(['EUR', 'JPY', 'KWD', 'CLF'].map((code) => of('en').getCurrencyDigits(code))).toEqual([
    2, 0, 3, 4,
  ]);
  expect(of('en').getCompactDecimalPattern('short', '1000', 'other')).toBe('0K');
  // German does not shorten thousands in the short style, and a bare '0' says so. In the next
  // pattern the dot of the abbreviation is quoted, as it would otherwise be read as the decimal
  // sign.
  expect(of('de').getCompactDecimalPattern('short', '1000', 'other')).toBe('0');
  expect(of('de').getCompactCurrencyPattern('kaw-short', '1000000', 'one')).toBe(
    "0\u00a0Mio'.'\u00a0¤",
  );
  expect(of('en').getCompactCurrencyPattern('short', '1000', 'other', 'alphaNextToNumber')).toBe(
    '¤\u00a00K',
  );
  // Counting in lakhs is known to the Indian data alone of these two: 100000 becomes '0L' there,
  // and plain 'en' has no such pattern.
  expect(of('en').getCompactCurrencyPattern('short-indian', '100000', 'other')).toBeUndefined();
  expect(of('en-IN').getCompactCurrencyPattern('short-indian', '100000', 'other')).toBe('¤0L');
});
