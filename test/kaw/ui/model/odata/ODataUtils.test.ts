import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../src/kaw/ui/model/Filter.ts';
import ODataUtils from '../../../../../src/kaw/ui/model/odata/ODataUtils.ts';
import { Sorter } from '../../../../../src/kaw/ui/model/Sorter.ts';

const product = { name: 'Product' };
const types: Record<string, string> = {
  Name: 'Edm.String',
  Price: 'Edm.Decimal',
  Stock: 'Edm.Int32',
  Date: 'Edm.DateTime',
  Id: 'Edm.Guid',
};
const metadata = {
  _getPropertyMetadata: (_type: unknown, path: string) =>
    types[path] ? { type: types[path] } : undefined,
};
const write = (filter: Filter) => ODataUtils.createFilterParams(filter, metadata, product);

describe('the parameters of a read', () => {
  it('sorts by several properties, and skips what is no sorter', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const sorters = [new Sorter('Name'), 'x' as any, new Sorter('Date', true)];

    expect(ODataUtils.createSortParams(sorters)).toBe('$orderby=Name%20asc,Date%20desc');
    expect(ODataUtils.createSortParams(['x' as any])).toBeUndefined();
    expect(log.mock.calls[0][0]).toBe('Trying to use x as a Sorter, but it is a string');
  });

  const stock = new Filter('Stock', 'GT', 5);
  const name = new Filter('Name', 'EQ', 'A&B');
  it.each<[string, Filter]>([
    ['(Price%20ge%2010m%20and%20Price%20le%2020m)', new Filter('Price', 'BT', 10, 20)],
    ['not%20(Stock%20ge%201%20and%20Stock%20le%202)', new Filter('Stock', 'NB', 1, 2)],
    [
      'substringof(%27O%27%27K%27,toupper(Name))',
      new Filter({ path: 'Name', operator: 'Contains', value1: "o'k", caseSensitive: false }),
    ],
    ['not%20startswith(Name,%27x%27)', new Filter('Name', 'NotStartsWith', 'x')],
    ['Stock%20eq%20null', new Filter('Stock', 'EQ', null)],
    ['Name%20eq%20%27A%26B%27%20and%20Stock%20gt%205', new Filter([name, stock], true)],
    [
      '(Name%20eq%20%27A%26B%27%20or%20Stock%20gt%205)%20and%20Stock%20gt%205',
      new Filter([new Filter([new Filter([name, stock], false)]), stock], true),
    ],
    ['true', new Filter([], true)],
    ['false', new Filter([], false)],
    ['false', Filter.NONE],
  ])('filters by %s', (expression, filter) => {
    expect(write(filter)).toBe(`$filter=${expression}`);
  });

  it.each([
    ['Stock', 'Stock%20eq%20%275%20or%201%20eq%201%27'],
    ['Price', 'Price%20eq%20%275%20or%201%20eq%201%27'],
    ['Id', 'Id%20eq%20guid%275%20or%201%20eq%201%27'],
  ])('lets no value of %s go on with an expression of its own', (path, expression) => {
    expect(write(new Filter(path, 'EQ', '5 or 1 eq 1'))).toBe(`$filter=${expression}`);
    expect(write(new Filter('Id', 'EQ', "' or '"))).toContain('guid%27%27%27%20or%20%27%27%27');
  });

  it('writes values without a type as they stand, if they are one operand', () => {
    const untyped = (value: unknown) =>
      ODataUtils._createFilterParams(new Filter('Name', 'EQ', value));

    expect(['a/b', 0, false, "guid'1'", '1 or 1 eq 1'].map(untyped)).toEqual([
      'Name%20eq%20a%2Fb',
      'Name%20eq%200',
      'Name%20eq%20false',
      'Name%20eq%20guid%271%27',
      'Name%20eq%20%271%20or%201%20eq%201%27',
    ]);
  });

  it('reports a property that the metadata lacks, and keeps its value', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});

    expect(write(new Filter('Other', 'EQ', 'x'))).toBe('$filter=Other%20eq%20x');
    expect(log.mock.calls[0][0]).toBe(
      "Property type for property 'Other' of EntityType 'Product' not found!",
    );
  });

  it('takes parameters as texts, lists and records', () => {
    expect(ODataUtils._createUrlParamsArray({ $top: 5, 'a b': 'ü&', $x: 'a b' })).toEqual([
      '$top=5&a%20b=%C3%BC%26&$x=a%20b',
    ]);
    expect([['a=1'], 'a=1', '', {}, 5, null].map(ODataUtils._createUrlParamsArray as any)).toEqual([
      ['a=1'],
      ['a=1'],
      [],
      [],
      [],
      [],
    ]);
  });
});

describe('a literal', () => {
  const day = Date.UTC(2024, 0, 31, 10, 20, 30);

  it.each<[string, unknown, string, unknown]>([
    ["'it''s'", "it's", 'Edm.String', "it's"],
    ["datetime'2024-01-31T10:20:30'", new Date(day), 'Edm.DateTime', new Date(day)],
    ["datetime'2024-01-31T10:20:30.123'", day + 123, 'Edm.DateTime', new Date(day + 123)],
    ["datetimeoffset'2024-01-31T10:20:30Z'", new Date(day), 'Edm.DateTimeOffset', new Date(day)],
    [
      "time'PT10H20M30S'",
      { ms: 37_230_000 },
      'Edm.Time',
      { __edmType: 'Edm.Time', ms: 37_230_000 },
    ],
    ['12.30m', '12.30', 'Edm.Decimal', '12.30'],
    ['9007199254740993l', '9007199254740993', 'Edm.Int64', '9007199254740993'],
    ['-12', -12, 'Edm.Int32', -12],
    ["guid'0-1'", '0-1', 'Edm.Guid', '0-1'],
    ["binary'0F'", '0F', 'Edm.Binary', '0F'],
    ['true', true, 'Edm.Boolean', true],
    ['null', null, 'Edm.String', null],
  ])('%s is written and read', (literal, value, type, parsed) => {
    expect(ODataUtils.formatValue(value, type)).toBe(literal);
    expect(ODataUtils.parseValue(literal)).toEqual(parsed);
  });

  it('has the digits of the seconds that a date cannot hold', () => {
    const withDigits = (time: number, type: string) =>
      ODataUtils._formatValue(new Date(time), type, true, '4567');

    expect(withDigits(day, 'Edm.DateTime')).toBe("datetime'2024-01-31T10:20:30.0004567'");
    expect(withDigits(day + 120, 'Edm.DateTimeOffset')).toBe(
      "datetimeoffset'2024-01-31T10:20:30.1204567Z'",
    );
    expect(ODataUtils.parseValue("datetime'2024-01-31T10:20:30.1234567'")).toEqual(
      new Date(day + 123),
    );
  });

  it('of a time is read without the parts that are zero', () => {
    const read = (text: string) => ODataUtils.parseValue(`time'${text}'`);
    expect(['PT1H', 'PT2M', 'PT1H3.5S'].map(read)).toMatchObject([
      { ms: 3_600_000 },
      { ms: 120_000 },
      { ms: 3_603_500 },
    ]);
  });

  it('is read with its suffix in either case, and must be one', () => {
    expect(['1.5M', '9007199254740993L', '1.5'].map(ODataUtils.parseValue)).toEqual([
      '1.5',
      '9007199254740993',
      1,
    ]);
    expect(() => ODataUtils.parseValue('abc')).toThrow(
      "Cannot parse value 'abc', no Edm type found",
    );
  });

  it('compares by the value of its type', () => {
    const compare = (type: string, a: unknown, b: unknown) => ODataUtils.getComparator(type)(a, b);

    expect(compare('Edm.Int64', '9007199254740993', '9007199254740992')).toBe(1);
    expect(compare('Edm.Decimal', '10.0', 9.5)).toBe(1);
    expect(compare('Edm.Decimal', '1.50', '1.5')).toBe(0);
    expect(compare('Edm.Time', { ms: 5 }, { ms: 10 })).toBe(-1);
    expect(compare('Edm.String', '10', '9')).toBe(-1);
    expect(compare('Edm.Decimal', null, '9')).toBeNaN();
  });
});

describe('the origin of a service', () => {
  it.each<[string, any, string]>([
    ['/s/Srv/?a=/b', 'SYS', '/s/Srv;o=SYS/?a=/b'],
    ['/s/Srv', { system: 'A', client: 100 }, '/s/Srv;o=sid(A.100)'],
    ['/s/Srv;o=X;v=2/', 'SYS', '/s/Srv;o=X;v=2/'],
    ['/s/Srv;o=X;v=2/', { alias: 'SYS', force: true }, '/s/Srv;o=SYS;v=2/'],
    ['/s/Srv;mo/', 'SYS', '/s/Srv;mo/'],
  ])('in %s becomes %j', (url, origin, result) => {
    expect(ODataUtils.setOrigin(url, origin)).toBe(result);
  });

  it('reaches the URLs of annotations', () => {
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const set = (url: string, preOriginBaseUri = '/old') =>
      ODataUtils.setAnnotationOrigin(url, {
        alias: 'SYS',
        preOriginBaseUri,
        postOriginBaseUri: '/new;o=SYS',
      });

    expect(set("/cat/Annotations('A')/$value/")).toBe("/cat;o=SYS/Annotations('A')/$value/");
    expect(set('/old/a.xml')).toBe('/new;o=SYS/a.xml');
    expect(set('/old/a.xml', '/x.vqodata')).toBe('/old/a.xml;o=SYS');
    expect(set("/cat/Annotations('A')")).toBe("/cat/Annotations('A')");
    expect(ODataUtils.setOrigin('/s', { system: 'A' })).toBe('/s');
    expect(log).toHaveBeenCalledTimes(2);
  });
});

describe('the rows to read', () => {
  const rows = (count: number) => Array.from({ length: count }, () => 'row');

  it('reach further where the next rows are missing', () => {
    expect(ODataUtils._getReadRange([], 5, 5, 10)).toEqual({ start: 0, length: 20 });
    expect(ODataUtils._getReadRange(rows(30), 20, 10, 10)).toEqual({ start: 20, length: 20 });
    expect(ODataUtils._getReadRange(rows(30), 10, 10, 10)).toEqual({ start: 10, length: 10 });
    expect(ODataUtils._getReadRange([], 5, 5, Infinity)).toEqual({ start: 0, length: Infinity });
    const isLow = (row: string) => row === 'low';
    expect(ODataUtils._getReadRange([...rows(9), 'low'], 0, 8, 4, isLow).length).toBe(13);
  });

  it.each<[string, unknown[], [number, number, number, number?], [number, number][]]>([
    ['nothing of what is there', rows(30), [0, 10, 10], []],
    [
      'the gaps between',
      [1, undefined, 3, undefined, undefined, 6],
      [0, 6, 0],
      [
        [1, 2],
        [3, 5],
      ],
    ],
    ['no more than the prefetch length', rows(13), [0, 10, 10], [[13, 20]]],
    ['up to the limit', [1], [0, 10, 100, 4], [[1, 4]]],
    ['an open end', [1], [0, Infinity, 0], [[1, Infinity]]],
    ['nothing behind the limit', [1], [5, 5, 0, 3], []],
  ])('are %s', (_title, elements, [start, length, prefetch, limit], gaps) => {
    const intervals = ODataUtils._getReadIntervals(elements, start, length, prefetch, limit);

    expect(intervals).toEqual(gaps.map(([from, end]) => ({ start: from, end })));
    expect(ODataUtils._mergeIntervals(intervals)).toEqual(
      gaps.length ? { start: gaps[0][0], end: gaps.at(-1)![1] } : undefined,
    );
  });
});
