/*
 * Checks the JSON model on its own: reading and writing paths, noticing changes, and the list
 * bindings that filter, sort and cut its data. Bindings take part in updates once somebody listens
 * to their change event, which is why many tests attach a listener before they change anything.
 * Timers are faked throughout, so deferred updates run when a test asks for them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Filter } from '../../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Sorter } from '../../../../../src/kaw/ui/model/Sorter.ts';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

/**
 * Attaching the listener also registers the binding with the model. Some tests call this for that
 * effect alone and drop the returned reasons, which keep growing as events fire.
 */
function watch(binding: any): string[] {
  const reasons: string[] = [];
  binding.attachChange((event: any) => reasons.push(event.getParameter('reason')));
  return reasons;
}

describe('JSONModel', () => {
  it('reads paths, absolute and relative to a context', () => {
    const model = new JSONModel({ items: [{ name: 'A' }, { name: 'B', size: { width: 2 } }] });
    const context = model.getContext('/items/1');

    expect(model.getProperty('/items/0/name')).toBe('A');
    expect(model.getProperty('/items/length')).toBe(2);
    expect(model.getProperty('size/width', context)).toBe(2);
    expect(context.getProperty('name')).toBe('B');
    expect(context.getObject()).toBe(model.getData().items[1]);
    expect(model.getProperty('/')).toBe(model.getData());
    expect(model.resolve('title', model.getContext('/'))).toBe('/title');
    expect(model.getProperty('/items/7/name')).toBeUndefined();
    // A relative path without a context leads to no data, not to a member of the root.
    expect(model.getProperty('name')).toBeUndefined();
  });

  it('treats "__proto__" and inherited members as no data', () => {
    const model = new JSONModel();
    // The data comes as text because parsing JSON creates an own member called "__proto__",
    // whereas an object literal would set the prototype.
    model.setJSON('{"__proto__": {"polluted": 1}, "list": [1]}');
    model.setJSON('{"__proto__": {"polluted": 1}, "a": {"constructor": {"x": 1}}}', true);

    expect(model.setProperty('/__proto__', { polluted: 1 })).toBe(false);
    expect(model.setProperty('/a/constructor/prototype', 1)).toBe(false);
    // A new object would show the member if one of the writes had reached Object.prototype.
    expect(({} as any).polluted).toBeUndefined();
    expect(model.getProperty('/polluted')).toBeUndefined();
    expect(model.getProperty('/a/toString')).toBeUndefined();
    // The data has its own "constructor" with just x in it, so the name inherited from Object must
    // not show through.
    expect(model.getProperty('/a/constructor/name')).toBeUndefined();
    expect(model.getProperty('/list/map')).toBeUndefined();
    expect(model.getProperty('/list/0')).toBe(1);
  });

  it('writes values, reports unknown paths, and replaces everything at "/"', () => {
    const model = new JSONModel({ a: { b: 1 } });
    const binding = model.bindProperty('/a/b');
    const reasons = watch(binding);

    expect(model.setProperty('/a/b', 2)).toBe(true);
    expect(binding.getValue()).toBe(2);
    // There is no /x to hold the member. The model answers with false, while the context throws
    // for the same path.
    expect(model.setProperty('/x/y', 2)).toBe(false);
    expect(() => model.getContext('/x').setProperty('y', 5)).toThrow(
      'Cannot set the value 5 for the property y as the context path /x does not refer to an entry in the model data.',
    );
    expect(model.setProperty('/', { a: { b: 3 } })).toBe(true);
    expect(binding.getValue()).toBe(3);
    // Only the two successful writes have been reported; the refused ones leave no event.
    expect(reasons).toEqual(['Change', 'Change']);
  });

  it('merges data when asked to', () => {
    const model = new JSONModel({ a: { x: 1 }, list: [1, 2] });
    model.setData({ a: { y: 2 } }, true);
    expect(model.getData()).toEqual({ a: { x: 1, y: 2 }, list: [1, 2] });
    // of an answer without a body
    model.setData(undefined, true);
    expect(model.getData()).toEqual({ a: { x: 1, y: 2 }, list: [1, 2] });
  });

  it('fires "change" once the bindings have followed, also for asynchronous updates', () => {
    const model = new JSONModel({ a: 1 });
    const binding = model.bindProperty('/a');
    watch(binding);
    const values: unknown[] = [];
    model.attachEvent('change', () => values.push(binding.getValue()));

    model.setData({ a: 2 });
    // The last argument defers the update. Both calls share one, so the listener sees 4 but not 3,
    // and sees it only once the timers run.
    model.setProperty('/a', 3, undefined, true);
    model.setProperty('/a', 4, undefined, true);
    expect(values).toEqual([2]);
    vi.runAllTimers();
    expect(values).toEqual([2, 4]);
    // Nothing has changed since, so even an explicit check fires no event.
    model.checkUpdate();
    expect(values).toEqual([2, 4]);
  });

  it('notices changes made in place, at any depth', () => {
    const data: any = { list: [{ a: [1] }] };
    // The data contains itself. Copying or comparing it in depth has to end nevertheless.
    data.self = data;
    const model = new JSONModel(data);
    const root = watch(model.bindProperty('/'));
    const member = watch(model.bindProperty('/list/0/a/0'));

    data.list[0].a[0] = 2;
    model.updateBindings();
    // The first call must also renew what the binding compares with, or this second one would
    // report the same change again.
    model.updateBindings();

    expect(root).toEqual(['Change']);
    expect(member).toEqual(['Change']);
  });

  it('stops updating bindings that nobody listens to any more', () => {
    const model = new JSONModel({ a: 1 });
    const binding = model.bindProperty('/a');
    const listener = vi.fn();
    binding.attachChange(listener);
    expect(model.getBindings()).toEqual([binding]);

    binding.detachChange(listener);
    // Listening again registers the binding anew, and just once.
    binding.attachChange(listener);
    expect(model.getBindings()).toEqual([binding]);

    binding.destroy();
    binding.destroy();
    expect(model.getBindings()).toEqual([]);
  });
});

describe('list binding of a client model', () => {
  // Gives new objects at each call, so a test can replace the data by an equal copy.
  const items = () => [
    { name: 'pear', price: 3 },
    { name: 'Apple', price: 1 },
    { name: 'fig', price: null },
    { name: 'apple pie', price: 2 },
  ];
  // The range is a start and a length: 1 and 2 give the second and third entry.
  const names = (binding: any, ...range: number[]) =>
    binding.getContexts(...range).map((context: any) => context.getProperty('name'));

  it('hands out the asked range, at most the size limit', () => {
    const model = new JSONModel({ items: items() });
    model.setSizeLimit(3);
    const binding = model.bindList('/items');

    expect(names(binding)).toEqual(['pear', 'Apple', 'fig']);
    expect(names(binding, 1, 2)).toEqual(['Apple', 'fig']);
    // The length counts all four entries, although the limit hands out three at most.
    expect(binding.getLength()).toBe(4);
  });

  it.each<[string, any, string[]]>([
    [
      'ignores the case of letters',
      new Filter('name', 'Contains', 'APPLE'),
      ['Apple', 'apple pie'],
    ],
    [
      'takes a Turkish capital for its letter',
      new Filter('name', 'EndsWith', 'PİE'),
      ['apple pie'],
    ],
    [
      'minds the case when told to',
      new Filter({ path: 'name', operator: 'StartsWith', value1: 'a', caseSensitive: true }),
      ['apple pie'],
    ],
    ['compares numbers', new Filter('price', 'BT', 1, 2), ['Apple', 'apple pie']],
    ['finds absent values', new Filter('price', 'EQ', null), ['fig']],
    ['negates', new Filter('price', 'NE', 1), ['pear', 'fig', 'apple pie']],
    ['asks a function', new Filter('price', (price) => price > 2), ['pear']],
    [
      'takes filters on one path as alternatives',
      [new Filter('name', 'EQ', 'fig'), new Filter('name', 'EQ', 'pear')],
      ['pear', 'fig'],
    ],
    [
      'and on different paths together',
      [new Filter('name', 'Contains', 'apple'), new Filter('price', 'GE', 2)],
      ['apple pie'],
    ],
    ['shows nothing for NONE', Filter.NONE, []],
    ['shows all without filters', [], ['pear', 'Apple', 'fig', 'apple pie']],
  ])('%s', (_title, filters, expected) => {
    const binding = new JSONModel({ items: items() }).bindList('/items');
    // One filter or a list is accepted. Filters on the same path are alternatives, those on
    // different paths must all hold: 'apple' matches two names, and a price of at least 2 leaves
    // 'apple pie'.
    binding.filter(filters);
    expect(names(binding)).toEqual(expected);
  });

  it('keeps the filters of the application beside those of controls', () => {
    const binding = new JSONModel({ items: items() }).bindList('/items');
    binding.filter(new Filter('name', 'Contains', 'apple'), 'Application');
    // Each kind replaces its own filters only, and both have to match. Clearing those of the
    // control brings back the two entries that the application's filter lets through.
    binding.filter(new Filter('price', 'EQ', 2), 'Control');
    expect(names(binding)).toEqual(['apple pie']);
    binding.filter([], 'Control');
    expect(names(binding)).toEqual(['Apple', 'apple pie']);
  });

  it('sorts by several criteria, absent values last', () => {
    const binding = new JSONModel({ items: items() }).bindList('/items', null, [
      new Sorter('price'),
    ]);
    // The price of 'fig' is null and comes last, not first as a 0 would.
    expect(names(binding)).toEqual(['Apple', 'apple pie', 'pear', 'fig']);
    binding.sort(new Sorter('name', true));
    expect(names(binding)).toEqual(['pear', 'fig', 'apple pie', 'Apple']);
  });

  it('tells distinct values and groups', () => {
    const model = new JSONModel({ items: [{ t: 'a' }, { t: 'b' }, { t: 'a' }, {}] });
    const binding = model.bindList('/items', null, new Sorter('t', false, true));
    // The fourth entry has no t and adds no distinct value.
    expect(binding.getDistinctValues('t')).toEqual(['a', 'b']);
    expect(binding.isGrouped()).toBe(true);
    expect(binding.getGroup(binding.getContexts()[0])).toEqual({ key: 'a' });
  });

  it('reports other entries, but not what happens inside of them', () => {
    const model = new JSONModel({ items: items() });
    const reasons = watch(model.bindList('/items'));

    model.setProperty('/items/0/name', 'plum');
    // The list still has the same entries; only one of them looks different inside.
    expect(reasons).toEqual([]);
    model.getData().items.push({ name: 'new' });
    model.updateBindings();
    // There were five entries, now there are four, so this is reported. The same data set once
    // more below are new but equal objects and are not.
    model.setData({ items: items() });
    expect(reasons).toEqual(['Change', 'Change']);
    model.setData({ items: items() });
    model.setProperty('/items/0/name', 'plum');
    expect(reasons).toHaveLength(2);
    // Refreshing reports a change even though the entries compare as equal.
    model.refresh();
    expect(reasons).toHaveLength(3);
  });

  it('tells the differences from front to back, without replaced entries when they may stay', () => {
    const model = new JSONModel({ items: ['a', 'b', 'c'] });
    const [precise, reusing] = [model.bindList('/items'), model.bindList('/items')];
    precise.enableExtendedChangeDetection(true);
    // With replace, an entry exchanged at its place counts as kept, so a control can reuse its
    // child there.
    reusing.enableExtendedChangeDetection(false, undefined, { replace: true });
    for (const binding of [precise, reusing]) {
      watch(binding);
      // The first reading sets the state that the next differences are counted from.
      binding.getContexts();
    }

    model.setProperty('/items', ['x', 'b']);

    // Each index applies after the steps before it: 'a' makes way for 'x' at 0, 'b' stays at 1,
    // and so 'c' is deleted at 2. The second binding leaves out the exchanged pair and reports the
    // deletion alone.
    expect(precise.getContexts().diff).toEqual([
      { type: 'delete', index: 0 },
      { type: 'insert', index: 0 },
      { type: 'delete', index: 2 },
    ]);
    expect(reusing.getContexts().diff).toEqual([{ type: 'delete', index: 2 }]);
  });
});
