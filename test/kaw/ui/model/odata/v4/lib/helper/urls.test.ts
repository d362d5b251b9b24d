/*
 * Checks how `_Helper` writes OData query options, literals, key predicates and paths as text, and
 * how `ODataUrlParser` and `_Helper` read them back. Each case feeds fixed input to a static call
 * and compares the result or the error message, so the expected strings are the contract for
 * quoting and encoding. The key tests share one small metadata record, one sample order and its
 * predicate; the order is written to the predicate and then read back into filters, so these must
 * change together.
 */
import { describe, expect, it } from 'vitest';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import ODataUrlParser from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/ODataUrlParser.ts';

describe('query options', () => {
  const options = { $top: 5, custom: ['a b', 'c&d'], $filter: "Name eq 'x=1+ü'" };

  it('are written in the order of the record, or sorted', () => {
    const custom = 'custom=a%20b&custom=c%26d';
    const filter = "$filter=Name%20eq%20'x=1%2B%C3%BC'";

    expect(_Helper.buildQuery(options)).toBe(`?$top=5&${custom}&${filter}`);
    // Sorting here puts `custom` before the names with a `$`, which is not the order of character
    // codes, where `$` comes before letters.
    expect(_Helper.buildQuery(options, true)).toBe(`?${custom}&${filter}&$top=5`);
    // An empty list adds no pair, yet its key is enough for the question mark to be written.
    expect([_Helper.buildQuery(), _Helper.buildQuery({}), _Helper.buildQuery({ a: [] })]).toEqual([
      '',
      '',
      '?',
    ]);
    // An equals sign is encoded in the name but not in the value, because the first one in a pair
    // is what separates the two.
    expect(_Helper.encodePair('a=b', 'c=d')).toBe('a%3Db=c=d');
  });

  it('are read with those nested in what is expanded', () => {
    // Nested options are separated by semicolons. The `;` and `)` inside the quoted `'a;b)'`
    // belong to the literal and must not end the option or the parentheses, and the blank after
    // `ID,` is dropped.
    const text =
      "$expand=Items($select=ID, Name;$expand=Product;$filter=Name eq 'a;b)' or (ID eq 1)),Address/Country";
    expect(ODataUrlParser.parseSystemQueryOption(text)).toEqual({
      $expand: {
        Items: {
          $select: ['ID', 'Name'],
          $expand: { Product: {} },
          $filter: "Name eq 'a;b)' or (ID eq 1)",
        },
        'Address/Country': {},
      },
    });
    expect(ODataUrlParser.parseSystemQueryOption('$select=a,b/c')).toEqual({
      $select: ['a', 'b/c'],
    });
  });
});

describe('literals', () => {
  // Quotes are doubled within strings, and an unknown type such as `ns.State` becomes the prefix
  // of an enum literal. The Int64 is passed as a string because 9007199254740993 is 2^53 + 1,
  // which a number cannot hold exactly.
  it.each([
    ["O'Neil", 'Edm.String', "'O''Neil'"],
    [null, 'Edm.String', 'null'],
    [1e21, 'Edm.Double', '1e+21'],
    ['9007199254740993', 'Edm.Int64', '9007199254740993'],
    [false, 'Edm.Boolean', 'false'],
    ['P1D', 'Edm.Duration', "duration'P1D'"],
    ['New', 'ns.State', "ns.State'New'"],
    ['2024-01-01T10:00:00.5Z', 'Edm.DateTimeOffset', '2024-01-01T10:00:00.5Z'],
    ['0050568D-393C-1ED4-9D97-E65F0F3FCC23', 'Edm.Guid', '0050568D-393C-1ED4-9D97-E65F0F3FCC23'],
  ])('%s of %s is %s', (value, type, literal) => {
    expect(_Helper.formatLiteral(value, type)).toBe(literal);
  });

  // Types written without quotes must have their text checked, since `1 or true` or `ID` would
  // otherwise be read as an expression within a filter. `toThrow` looks for a part of the message,
  // so `Not a valid` is enough.
  it.each([
    [undefined, 'Edm.String', 'Illegal value: undefined'],
    ['x', 'Edm.Stream', 'Unsupported type: Edm.Stream'],
    ['1 or true', 'Edm.Int32', 'Not a valid Edm.Int32 value'],
    ['ID', 'Edm.Int64', 'Not a valid'],
    ['now()', 'Edm.DateTimeOffset', 'Not a valid'],
    ['ID', 'Edm.Guid', 'Not a valid'],
  ])('refuses %s as %s', (value, type, message) => {
    expect(() => _Helper.formatLiteral(value, type)).toThrow(message);
  });

  // Integers are read from their leading part, so `12abc` gives 12 and `0x1F` gives 31. Decimals
  // stay strings, which keeps the last zero of `1.10`.
  it.each([
    ["'O''Neil'", 'Edm.String', "O'Neil"],
    ['null', 'Edm.Int32', null],
    ['12abc', 'Edm.Int32', 12],
    ['0x1F', 'Edm.Byte', 31],
    ['-1.5e1', 'Edm.Double', -15],
    ['INF', 'Edm.Double', 'INF'],
    ["ns.State'New'", 'ns.State', 'New'],
    ['true', 'Edm.Boolean', true],
    ['1.10', 'Edm.Decimal', '1.10'],
  ])('%s as %s is read as %s', (literal, type, value) => {
    expect(_Helper.parseLiteral(literal, type, 'p')).toBe(value);
  });

  it.each([
    ['abc', 'Edm.Int32', 'p: Not a valid Edm.Int32 literal: abc'],
    ['Infinity', 'Edm.Single', 'p: Not a valid Edm.Single literal: Infinity'],
    ["binary'AA'", 'Edm.Binary', 'p: Unsupported type: Edm.Binary'],
  ])('does not read %s as %s', (literal, type, message) => {
    expect(() => _Helper.parseLiteral(literal, type, 'p')).toThrow(message);
  });
});

describe('key predicates', () => {
  // The record is keyed by metadata path. The second key of an order has the alias `Info` for the
  // path `Info/Code`, so its type has to be looked up under `/Orders/Info`.
  const types = {
    '/Orders': {
      $Key: ['ID', { Info: 'Info/Code' }],
      ID: { $Type: 'Edm.String' },
      Info: { $Type: 'ns.Info' },
    },
    '/Orders/Info': { Code: { $Type: 'Edm.DateTimeOffset' } },
    '/People': { $Key: ['ID'], ID: { $Type: 'Edm.String' } },
  };
  // Only the full path of `Code` yields the date type; asking with the alias `Info` would give
  // `Edm.String`.
  const metaModel = {
    getObject: (path: string) =>
      path === '/Orders/Info/Code/$Type' ? 'Edm.DateTimeOffset' : 'Edm.String',
  };
  const order = { ID: "O'N(1),/", Info: { Code: '2024-01-01T10:00:00Z' } };
  // The quote is doubled first, then comma, slash and colon are percent-encoded, while parentheses
  // stay as they are.
  const predicate = "(ID='O''N(1)%2C%2F',Info=2024-01-01T10%3A00%3A00Z)";

  it('name an entity, and are read again', () => {
    expect(_Helper.getKeyPredicate(order, '/Orders', types)).toBe(predicate);
    // With a single key the name is left out, unless the last argument asks for it.
    expect(_Helper.getKeyPredicate({ ID: '1' }, '/People', types)).toBe("('1')");
    expect(_Helper.getKeyPredicate({ ID: '1' }, '/People', types, undefined, true)).toBe(
      "(ID='1')",
    );
    // A filter uses the path instead of the alias and is not encoded yet.
    expect(_Helper.getKeyFilter(order, '/Orders', types)).toBe(
      "ID eq 'O''N(1),/' and Info/Code eq 2024-01-01T10:00:00Z",
    );

    const filter = _Helper.getFilterForPredicate(predicate, types['/Orders'], metaModel, '/Orders');
    expect(filter.isAnd()).toBe(true);
    expect(filter.getFilters()?.map((one) => [one.getPath(), one.getValue1()])).toEqual([
      ['ID', order.ID],
      ['Info/Code', order.Info.Code],
    ]);
  });

  it('have a mark for half an emoji, at which texts are cut', () => {
    // Half of a surrogate pair has no UTF-8 form, and `encodeURIComponent` throws on it. It is
    // replaced by U+FFFD, whose bytes are EF BF BD.
    expect(_Helper.getKeyPredicate({ ID: 'a\ud83d' }, '/People', types)).toBe("('a%EF%BF%BD')");
    expect(_Helper.encodePair('$search', 'a\ud83d')).toBe('$search=a%EF%BF%BD');
  });

  it('are missing when the entity lacks a key or sends it in another form, or nobody has declared it', () => {
    expect(_Helper.getKeyPredicate({ ID: '1' }, '/Orders', types)).toBeUndefined();
    expect(_Helper.getKeyPredicate({ ID: 1 }, '/A', { '/A': { $Key: ['ID'] } })).toBeUndefined();
    expect(
      _Helper.getKeyPredicate({ ID: '1', 'ID@odata.type': '#Int32' }, '/People', types),
    ).toBeUndefined();
  });

  // A value without a name is stored under the empty string. Values stay raw, with quotes and
  // encoding, and `%27` counts as a quote, so the comma after it does not split.
  it.each([
    ["('42')", { '': "'42'" }],
    ["('a=b,c')", { '': "'a=b,c'" }],
    ['(%27a%3Db,c%27)', { '': '%27a%3Db,c%27' }],
    ['($uid=id-1-2)', { $uid: 'id-1-2' }],
    ["(A='x''),(',B=1)", { A: "'x''),('", B: '1' }],
  ])('%s is taken apart', (text, values) => {
    expect(ODataUrlParser.parseKeyPredicate(text)).toEqual(values);
  });

  it.each(['', '()', "('a'", "('a)", '(1,2)', '(A=1,,B=2)'])('%s is no predicate', (text) => {
    expect(() => ODataUrlParser.parseKeyPredicate(text)).toThrow('Invalid key predicate');
  });
});

describe('paths', () => {
  it.each([
    ["/Orders('a/(b)')/Items(ID=1,No='2')/Name", '/Orders/Items/Name'],
    ["('1')/Name", 'Name'],
    ['/Orders/-1/Items/12', '/Orders/Items'],
    ["/Orders('1')", '/Orders'],
    ['3/Name', 'Name'],
    ['', ''],
  ])('the metadata of %s is at %s', (path, metaPath) => {
    expect(_Helper.getMetaPath(path)).toBe(metaPath);
  });

  // The base must end at a segment: `Orders_2` is not below `Orders` and gives undefined, whereas
  // equal paths give an empty string.
  it.each([
    ["Orders('1')/Name", 'Orders', "('1')/Name"],
    ['Orders_2', 'Orders', undefined],
    ['Orders', 'Orders', ''],
    ['Orders/Name', 'Orders', 'Name'],
    ['Orders', '', 'Orders'],
  ])('%s below %s is %s', (path, base, relative) => {
    expect(_Helper.getRelativePath(path, base)).toBe(relative);
  });

  it('leave out what others cover', () => {
    const list = ["/Orders('1')/Note", "/Orders('1')/Price", "/People('1')/Name"];
    expect(_Helper.filterPaths(['/Orders/Note', '/People'], list)).toEqual(["/Orders('1')/Price"]);
    expect(_Helper.stripPathPrefix('A', ['A/B', 'A', 'AB', "A('1')/C"])).toEqual([
      'B',
      '',
      "('1')/C",
    ]);
  });

  it('are joined, and end with the predicate of an entity', () => {
    // Empty and undefined parts are skipped, but the index 0 must survive, and a predicate is
    // added without a slash.
    expect(_Helper.buildPath('Orders', '', undefined, "('1')", 'Items', 0)).toBe(
      "Orders('1')/Items/0",
    );
    // `/Orders` has 7 characters, `('1')` 5 and `/Items` 6, so the last predicate starts at 18,
    // whatever parentheses its string contains.
    expect(_Helper.getPredicateIndex("/Orders('1')/Items('(2)')")).toBe(18);
    expect(() => _Helper.getPredicateIndex("/Orders('1')/Items")).toThrow('Not a list context');
  });
});

// The third argument admits `$single` but not `$cached`. An undefined ID passes, an empty one does
// not.
it.each([
  ['a_1', false, undefined, true],
  ['$auto.x', false, undefined, true],
  ['$auto', true, undefined, false],
  ['$single', false, undefined, false],
  ['$single', false, true, true],
  ['$cached', false, true, false],
  ['', false, undefined, false],
  [undefined, true, undefined, true],
])('group %s, only of applications: %s, %s: %s', (groupId, onlyOwn, third, isValid) => {
  const check = () => _Helper.checkGroupId(groupId, onlyOwn, third);
  isValid ? expect(check).not.toThrow() : expect(check).toThrow(`Invalid group ID: ${groupId}`);
});
