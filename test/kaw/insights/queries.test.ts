/*
 * Checks how the filters of insight cards become OData queries, tokens, data URLs and stored date
 * ranges. Ranges are written as short texts, which rangesOf and variantOf turn into the objects
 * that the helpers take. The part about dates runs in two time zones with the current time held at
 * a late evening, so that a day reckoned in UTC would show. There, sectionOf builds the card
 * section from which the URLs are made.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../src/kaw/base/i18n/Localization.ts';
import helper from '../../../src/kaw/insights/utils/SelectionVariantHelper.ts';
import UrlGenerateHelper, {
  type InsightSection,
} from '../../../src/kaw/insights/utils/UrlGenerateHelper.ts';
import { type Range, SelectionVariant } from '../../../src/kaw/qo/navigation/SelectionVariant.ts';
import { ZT5Date } from '../../../src/kaw/ui/core/date/ZT5Date.ts';

/** From "I BT 1 5; E EQ 3". */
const rangesOf = (text: string): Range[] =>
  text.split('; ').map((range) => {
    // A part that is left out stays undefined, whereas a trailing space, as in "I EQ ", gives an
    // empty Low. Values can't hold spaces themselves.
    const [Sign, Option, Low, High] = range.split(' ');
    return { Sign, Option, Low, High };
  });
const variantOf = (name: string, ranges: string) =>
  new SelectionVariant().massAddSelectOption(name, rangesOf(ranges));

// Included ranges are joined by "or", excluded ones by "and". A double negation turns around: E NE
// 4 is included as "P eq 4", while I NE 3 joins the exclusions. Text that is no number is quoted
// even for an integer, and a quote inside is doubled. A star in the middle, as in d*e, is taken
// literally.
it.each([
  ["I EQ it's; I EQ a&b", '', "(P eq 'it''s' or P eq 'a&b')"],
  ['I EQ 1)or(true', 'integer', "(P eq '1)or(true')"],
  ['I BT 1 5', 'number', '((P ge 1m and P le 5m))'],
  [
    'E EQ 1; I GT 2; I NE 3; E NE 4',
    'integer',
    '(P gt 2 or P eq 4) and (not (P eq 1) and not (P eq 3))',
  ],
  [
    'I CP *a*; I CP b*; I CP *c; I CP d*e',
    '',
    "(substringof('a',P) or startswith(P,'b') or endswith(P,'c') or substringof('d*e',P))",
  ],
  ["I EQ datetime'2027-01-01T00:00:00'", 'string', "(P eq datetime'2027-01-01T00:00:00')"],
])('writes %s as a filter', (ranges, type, expression) => {
  const query = helper.getFilterQueryFromSV(variantOf('P', ranges), { P: type })!;
  // Checked before decoding: quotes, brackets and "&" have to be encoded, or they could end the
  // query option early.
  expect(query).toMatch(/^\$filter=[\w%.~-]+$/);
  expect(decodeURIComponent(query)).toBe(`$filter=${expression}`);
});

it('turns ranges into tokens, whose conditions give the ranges back', () => {
  const ranges = rangesOf('I BT 1 2; I GT 3; E EQ {X}; I CP *ab; I CP ab*; I CP *ab*; I EQ ');
  // Tokens for single values have the value as key and take no number, so range_2 follows range_1
  // although {X} stands between them.
  const tokens = helper.getTokenFromSelectOptions(ranges, 'P');

  expect(tokens.map((token) => `${token.getKey()} ${token.getText()}`)).toEqual([
    'range_0 1 .. 2',
    'range_1 >3',
    '{X} !({X})',
    'range_2 *ab',
    'range_3 ab*',
    'range_4 *ab*',
    '<EMPTY> <EMPTY>',
  ]);
  tokens.forEach((token, index) => {
    const { High = '', ...range } = ranges[index];
    const condition = token.data('range');
    // The excluded value at index 2 gives no range back. The others return their range along with
    // the text of the token, and a High that was left out comes back as an empty string.
    expect(condition && helper.getSelectOptionFromRange(condition)).toEqual(
      index === 2 ? null : { ...range, High, Text: token.getText() },
    );
    token.destroy();
  });
});

describe.each(['America/Los_Angeles', 'Asia/Tokyo'])('in %s', (zone) => {
  // Read while the tests are being collected, thus before beforeEach changes the zone for the
  // first time.
  const formerZone = Localization.getTimezone();

  beforeEach(() => {
    // The zone is set first, because the moment on the next line is meant in local time. At 23:30
    // on 10 March it is already the 11th in UTC for Los Angeles, but not for Tokyo.
    Localization.setTimezone(zone);
    vi.spyOn(Date, 'now').mockReturnValue(ZT5Date.getInstance(2027, 2, 10, 23, 30).getTime());
  });
  afterEach(() => Localization.setTimezone(formerZone));

  function sectionOf(filter: string, type = 'datetime', more = {}): InsightSection {
    // Names with an underscore steer how the URL is built, and the others are the filters and
    // parameters. An empty filter text stays empty instead of becoming a variant, and entries in
    // "more" override those above.
    const parameters = {
      _entitySet: { value: 'Sales' },
      _relevantODataFilters: { value: ['Day'] },
      _relevantODataParameters: { value: [] },
      _semanticDateRangeSetting: { value: '{"Day":{},"Since":{}}' },
      Day: { type, value: filter && variantOf('Day', filter).toJSONString() },
      ...more,
    };
    return {
      type: 'Analytical',
      configuration: { parameters },
      data: { request: { url: 'given' } },
    };
  }
  const urlOf = (section: InsightSection) =>
    decodeURIComponent(UrlGenerateHelper.getDataUrls(section).content);
  const day = (text: string) => `datetime'2027-${text}T00:00:00'`;
  const endOf = (text: string) => `datetime'2027-${text}T23:59:59'`;

  // Two days back and five ahead of 10 March give 8 to 15 March, which in Los Angeles spans the
  // change to summer time. Hours keep their minutes, days run to 23:59:59. The end of a fixed
  // interval is moved from midnight to the end of its day, but a single LE keeps its time.
  it.each([
    ['I BT TODAYFROMTO 2,5', 'datetime', `(Day ge ${day('03-08')} and Day le ${endOf('03-15')})`],
    [
      'I BT LASTHOURS 2',
      'datetime',
      "(Day ge datetime'2027-03-10T21:30:00' and Day le datetime'2027-03-10T23:30:00')",
    ],
    ['I EQ TODAY', 'Edm.String', "(Day ge '20270310' and Day le '20270310')"],
    ['I EQ QUARTER1', 'datetime', `(Day ge ${day('01-01')} and Day le ${endOf('03-31')})`],
    ['I EQ TODAY', 'datetime', `(Day ge ${day('03-10')} and Day le ${endOf('03-10')})`],
    [
      'I BT 2027-01-01T00:00:00.000 2027-01-02T00:00:00.000',
      'datetime',
      `(Day ge ${day('01-01')} and Day le datetime'2027-01-02T23:59:59.999')`,
    ],
    [
      'I LE 2027-01-01T00:00:00.000; I GE 2027-06-01T00:00:00.000',
      'datetime',
      `Day le ${day('01-01')} or Day ge ${day('06-01')}`,
    ],
  ])('resolves the dates of %s', (filter, type, expression) => {
    expect(urlOf(sectionOf(filter, type))).toBe(`Sales?$filter=(${expression})`);
  });

  // A quote is doubled in the path, where it would end the literal, but not in the navigation. The
  // semantic value QUARTER1 is resolved to the first day of the quarter, and the former Day
  // parameter is gone.
  it('writes parameters into the path and into a navigation', () => {
    const section = sectionOf('I EQ TODAY', 'datetime', {
      _relevantODataParameters: { value: ['constructor', 'Since'] },
      _urlSuffix: { value: '/Results' },
      constructor: { value: { value: "O'Neil" } },
      Since: { type: 'datetime', value: 'QUARTER1' },
    });

    expect(urlOf(section).split('?')[0]).toBe(
      `Sales(constructor='O''Neil',Since=${day('01-01')})/Results`,
    );
    expect(UrlGenerateHelper.semanticDateProcess({ ibnParams: { Day: 'x' } }, section)).toEqual({
      ibnParams: { constructor: "O'Neil", Since: ['2027-01-01T00:00:00.000'] },
    });
  });

  it('fixes a URL in the manifest, unless it names a semantic date', () => {
    const section = sectionOf('', 'datetime', {
      _headerDataUrl: { value: 'old' },
      _headerSortQuery: { value: '$orderby=A%2CB' },
      _contentDataUrl: { value: 'old' },
      _contentSelectQuery: { value: '$select=Day' },
      _contentTopQuery: { value: '$top=1' },
    });
    // Kept in a variable because processPrivateParams writes into this very object, and the URLs
    // are read from it afterwards.
    const batch = { header: { url: 'given' }, content: { url: 'given' } };
    const holder = {
      descriptorContent: { 'kaw.card': { ...section, type: 'List', data: { request: { batch } } } },
    };
    // The expected paging takes the place of the "$top=1" that the section asks for.
    const paging = '$inlinecount=allpages&$skip=0&$top=13';
    const target = {};

    expect(UrlGenerateHelper.processPrivateParams(holder, target)).toBeUndefined();
    // The header names no semantic date, so its URL can be fixed now. The content selects Day,
    // hence its URL becomes a binding that is worked out later.
    expect(target).toEqual({ _headerDataUrl: `Sales?$orderby=A%2CB&${paging}` });
    expect([batch.header.url, batch.content.url]).toEqual([
      'given',
      '{= extension.formatters.formatContentDataUrlForSemanticDate() }',
    ]);
    // Without a target, the URLs are returned instead of being stored.
    expect(UrlGenerateHelper.processPrivateParams(holder)).toEqual({
      header: '',
      content: `Sales?$select=Day&${paging}`,
    });
  });

  it('stores dynamic dates as ranges', () => {
    const evening = ZT5Date.getInstance(2027, 4, 1, 22, 15);
    const store = (operator: string, ...values: (Date | number)[]) =>
      Object.values(
        UrlGenerateHelper.getDateRangeValue({ operator, values }, false, 'Today (1 May)')!,
      )
        .slice(0, 3)
        .join(' ');

    // Fixed dates are stored as times: DATE covers its whole day, TO runs to the end of it and
    // FROMDATETIME keeps 22:15. Relative ones keep their name as the first value and their
    // numbers, joined by commas, as the second, so they can be resolved anew on another day.
    expect([
      store('DATE', evening),
      store('FROMDATETIME', evening),
      store('TO', evening),
      store('LASTDAYS', 7),
      store('NEXTWEEKSINCLUDED', 2),
      store('SPECIFICMONTHINYEAR', 4, 2027),
      store('TODAY'),
    ]).toEqual([
      '2027-05-01T00:00:00.000 2027-05-01T23:59:59.999 BT',
      '2027-05-01T22:15:00.000  GE',
      '2027-05-01T23:59:59.999  LE',
      'LASTDAYS 7 BT',
      'NEXTWEEKSINCLUDED 2 BT',
      'SPECIFICMONTHINYEAR 4,2027 BT',
      'TODAY  EQ',
    ]);
  });
});
