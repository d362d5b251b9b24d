/*
 * Specifies the life of a ManagedObject: creation from settings, changes to properties,
 * aggregations and associations, cloning and destruction. The tests work on Part, whose accessors
 * such as getName or addPart come from the metadata given to declareClass. Part takes children of
 * its own class, so whole trees can be built with create alone. A spy on invalidate, set up before
 * each test, counts how often objects report a change, and logged errors are kept silent.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { DataType } from '../../../../src/kaw/ui/base/DataType.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';

DataType.registerEnum('test.Color', { Red: 'Red', Blue: 'Blue' });
DataType.registerInterfaceTypes(['test.IPart']);

class Part extends ManagedObject {
  static {
    // The declared name differs from that of the class, and it is the declared one that appears in
    // messages, as in test.SparePart#p. The aggregations of type test.SparePart refer back to the
    // class being declared here.
    declareClass(this, 'test.SparePart', {
      metadata: {
        properties: {
          name: 'string',
          count: { type: 'int', defaultValue: 1 },
          color: { type: 'test.Color', defaultValue: null },
          tags: 'string[]',
          data: 'object',
          options: { type: 'object', defaultValue: {} },
          secret: { type: 'string', visibility: 'hidden' },
        },
        defaultAggregation: 'parts',
        aggregations: {
          parts: { type: 'test.SparePart', bindable: true },
          label: { type: 'test.SparePart', altTypes: ['string'], multiple: false },
          lid: { type: 'test.SparePart', multiple: false, visibility: 'hidden' },
          notes: { type: 'test.SparePart', altTypes: ['string'], multiple: true },
          adapters: { type: 'test.IPart' },
          handles: 'test.SparePart',
        },
        associations: { target: {}, friends: { multiple: true } },
        events: { wear: { allowPreventDefault: true } },
      },
    });
  }
}
const create = (...args: any[]): any => new Part(...args);

let invalidate: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  invalidate = vi.spyOn(Part.prototype, 'invalidate');
  vi.spyOn(Log, 'error').mockImplementation(() => {});
});

describe('creation', () => {
  it('makes ids from the last word of the class name', () => {
    const [first, second] = [create().getId(), create({ count: 2 }).getId()];
    expect(first).toMatch(/^__part\d+$/);
    // The prefix __part has six characters, so slicing '__part7' leaves 7; the numbers run on
    // whether or not settings are given.
    expect(Number(second.slice(6))).toBe(Number(first.slice(6)) + 1);
    const Version2 = Part.extend('test.PartV2');
    // Of PartV2 the last word counts, without its digit, and this prefix has a counter of its own
    // that starts at 0.
    expect(new Version2().getId()).toBe('__v0');
    expect(create({ id: 'given' }).getId()).toBe('given');
    expect(create(undefined, { id: 'given' }).getId()).toBe('given');
    expect(create('p1').getId('title')).toBe('p1-title');
    expect(() => create('1x')).toThrow('"1x" is not a valid ID.');
  });

  it('applies properties, then children, then bindings of aggregations, in whatever order given', () => {
    const calls: string[] = [];
    const Recorder = Part.extend('test.Recorder', {
      setCount(this: any, count: number) {
        calls.push('count');
        return this.setProperty('count', count);
      },
      setLabel(this: any, label: unknown) {
        calls.push('label');
        return this.setAggregation('label', label);
      },
      addFriend(this: any, friend: string) {
        calls.push('friend');
        return this.addAssociation('friends', friend);
      },
      bindAggregation() {
        calls.push('binding');
      },
    });
    new Recorder({
      parts: { path: '/parts', template: create() },
      friends: ['a'],
      label: 'x',
      wear: () => {},
      count: 3,
    });
    // The settings name the binding first and count last, so their own order cannot give this
    // result; friend comes before label as it does in the settings.
    expect(calls).toEqual(['count', 'friend', 'label', 'binding']);
  });

  it('takes texts with escaped braces, children of all kinds and listeners', () => {
    vi.spyOn(console, 'assert').mockImplementation(() => {});
    vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    const wear = vi.fn();
    const listener = {};
    // Unescaped braces in a text would be read as a binding, so the name is escaped first and
    // arrives as it was. In parts the nested array is flattened and its null skipped, which leaves
    // three children. For wear the data 7 comes before the handler, followed by the receiver.
    const part = create({
      name: ManagedObject.escapeSettingsValue('{a} \\'),
      label: 'plain',
      parts: [create('one'), { Type: Part, name: 'made' }, [null, create('nested')]],
      target: create('t'),
      wear: [7, wear, listener],
      unknown: 1,
    });
    expect(part.getName()).toBe('{a} \\');
    expect(part.getLabel()).toBe('plain');
    expect(part.getParts().map((child: any) => child.getName())).toEqual(['', 'made', '']);
    expect(part.getTarget()).toBe('t');
    part.fireWear();
    expect(wear).toHaveBeenCalledWith(expect.anything(), 7);
    expect(wear.mock.contexts).toEqual([listener]);
    expect(() => create({ parts: [{ name: 'x' }] })).toThrow(
      "Don't know how to create a ManagedObject from [object Object] (object)",
    );
  });

  it('finds a class by its global name, but calls no other global function', () => {
    vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    const run = vi.fn(() => {});
    vi.stubGlobal('test', { Part, run });
    // Part is declared as test.SparePart, so the name test.Part can lead to it only through the
    // stubbed global.
    expect(
      create({ parts: [{ Type: 'test.Part', name: 'x' }] })
        .getParts()[0]
        .getName(),
    ).toBe('x');
    expect(() => create({ parts: [{ Type: 'test.run' }] })).toThrow("Don't know how to create");
    expect(run).not.toHaveBeenCalled();
    vi.unstubAllGlobals();
  });

  it('that fails takes back what it has begun', () => {
    const exit = vi.spyOn(Part.prototype, 'exit');
    const child = create();
    // The label is taken before parts fails on 5, so two objects have to go: the unfinished one
    // and the child handed to it, which the caller cannot use afterwards.
    expect(() => create({ label: child, parts: [5] })).toThrow('"5" is not valid');
    expect(exit).toHaveBeenCalledTimes(2);
    expect(child.isDestroyed()).toBe(true);
  });

  it('knows its owner, and preprocesses what is given while it is asked to', () => {
    const owned = ManagedObject.runWithOwner(
      () =>
        ManagedObject.runWithPreprocessors(() => create('a', { name: 'n' }), {
          id: (id) => `view--${id}`,
          settings: (settings) => ({ ...settings, count: 9 }),
        }),
      'app',
    );
    expect([owned.getId(), owned.getName(), owned.getCount()]).toEqual(['view--a', 'n', 9]);
    expect(ManagedObject.getOwnerIdFor(owned)).toBe('app');
    expect(ManagedObject.getOwnerIdFor(create('a'))).toBeUndefined();
  });
});

describe('properties', () => {
  it('have defaults until they are set', () => {
    const part = create();
    expect([part.getName(), part.getCount(), part.getColor(), part.getTags()]).toEqual([
      '',
      1,
      null,
      [],
    ]);
    part.setCount(1);
    expect(part.isPropertyInitial('count')).toBe(false);
    // In settings undefined counts as not given, whereas null passed to the setter below brings
    // back the default 1.
    expect(create({ count: undefined }).isPropertyInitial('count')).toBe(true);
    part.setCount(5).resetProperty('count');
    expect([part.getCount(), part.isPropertyInitial('count')]).toEqual([1, true]);
    expect(part.setCount(5).setCount(null).getCount()).toBe(1);
  });

  // A number fits string by conversion, and a single value fits an array type by being wrapped.
  // The hidden property secret can still be reached through the generic methods.
  it.each([
    ['name', 5, '5'],
    ['tags', 'one', ['one']],
    ['color', 'Blue', 'Blue'],
    ['secret', 's', 's'],
  ])('convert what fits the type of %s', (name, value, stored) => {
    expect(create().setProperty(name, value).getProperty(name)).toEqual(stored);
  });

  it.each([
    ['count', '5', 'Invalid'],
    ['color', 'Green', 'Invalid'],
    ['missing', 1, 'Property "missing" does not exist in test.SparePart#p'],
  ])('refuse for %s what does not fit', (name, value, message) => {
    const part = create('p');
    const expected = message === 'Invalid' ? `for property "${name}" of test.SparePart#p` : message;
    expect(() => part.setProperty(name, value)).toThrow(expected);
    // The value is checked before it is stored, so a refused one leaves no trace.
    expect(part.mProperties).toEqual({});
  });

  it('tell of real changes only', () => {
    const part = create();
    const changes: unknown[] = [];
    part.attachEvent('_change', (event: any) => changes.push(event.getParameters()));

    part
      .setName('a')
      .setName('a')
      .setData({ a: [1] })
      .setData({ a: [1] });
    // getTags hands out an array of its own, so pushing to it must leave the stored value alone;
    // otherwise setTags would compare the array with itself and find no change.
    const tags = part.getTags();
    tags.push('x');
    part.setTags(tags);
    expect(changes).toMatchObject([
      { name: 'name', oldValue: '', newValue: 'a' },
      { name: 'data', newValue: { a: [1] } },
      { name: 'tags', oldValue: [], newValue: ['x'] },
    ]);
    expect(invalidate).toHaveBeenCalledTimes(3);
    part.setProperty('name', 'b', true);
    expect(invalidate).toHaveBeenCalledTimes(3);
  });

  it('notice what callers have changed in the record or date that they set again', () => {
    const part = create();
    const [record, date] = [{ a: [1] }, new Date(0)];
    const changes = vi.fn();
    part.setData(record).attachEvent('_change', changes);
    // The object has to keep a copy of its own: comparing the record with itself would show no
    // change. The three calls are the pushed 2, the switch to the date and the date's new time;
    // the first setData came before the listener.
    record.a.push(2);
    part.setData(record).setData(date);
    date.setTime(1);
    part.setData(date);
    expect(changes).toHaveBeenCalledTimes(3);
  });

  it('keep their default when an object changes the record that it got', () => {
    // Objects need their own copies of the default record; were it shared, a would turn up in
    // objects created later. The second line takes the way through null.
    create().getOptions().a = 1;
    create().setOptions(null).getOptions().a = 1;
    expect(create().getOptions()).toEqual({});
  });
});

describe('aggregations', () => {
  it('keep a child in one place', () => {
    const [one, two, child] = [create(), create(), create('c')];
    // A negative index inserts at the front, giving b, a, c; adding the first child again then
    // moves b to the end, giving a, c, b.
    one.addPart(create('a')).addPart(child).insertPart(create('b'), -1);
    one.addPart(one.getParts()[0]);
    expect(one.getParts().map(String)).toEqual(
      ['#a', '#c', '#b'].map((id) => `test.SparePart${id}`),
    );

    two.setLabel(child);
    expect([one.indexOfPart(child), child.getParent(), child.sParentAggregationName]).toEqual([
      -1,
      two,
      'label',
    ]);
    // -2 is the answer for an aggregation that holds a single child, even though the child is
    // there.
    expect(two.indexOfAggregation('label', child)).toBe(-2);

    one.insertPart(child, 1);
    expect([two.getLabel(), one.indexOfPart(child)]).toEqual([null, 1]);
    child.setParent(null);
    child.setParent(two);
    expect(child.getParent()).toBe(two);
    expect(two.findAggregatedObjects()).toEqual([]);
  });

  it('use the accessors when a child goes by itself', () => {
    // The overrides must be the ones called, so that a subclass notices when a child leaves
    // because it is destroyed. They are functions, not arrows, since they need the owner as this.
    const Owner = Part.extend('test.Owner', {
      removePart: vi.fn(function (this: any, index: number) {
        return this.removeAggregation('parts', index);
      }),
      setLabel: vi.fn(function (this: any, label: unknown) {
        return this.setAggregation('label', label);
      }),
    });
    const owner = new Owner({ parts: [create(), create('x')], label: create('y') });
    owner.getParts()[1].destroy();
    owner.getLabel().destroy();
    expect(owner.removePart).toHaveBeenCalledWith(1);
    expect(owner.setLabel).toHaveBeenLastCalledWith(null);
    expect(owner.findAggregatedObjects()).toHaveLength(1);
  });

  it('remove by object, id and index, and answer null for anything else', () => {
    const owner = create({ parts: [create('a'), create('b'), create('c')] });
    const [a, b, c] = owner.getParts();
    // From a, b, c the first call leaves a, c, the second leaves c, and index 0 then means c.
    // Repeated on the empty list, the three calls find nothing.
    expect([owner.removePart(b), owner.removePart('a'), owner.removePart(0)]).toEqual([b, a, c]);
    expect([owner.removePart(b), owner.removePart('a'), owner.removePart(0)]).toEqual([
      null,
      null,
      null,
    ]);
    expect([a.getParent(), a.isDestroyed()]).toEqual([null, false]);
    owner.addPart(a).addPart(b);
    expect(owner.removeAllParts()).toEqual([a, b]);
    expect(a.getParent()).toBeNull();
  });

  it('are destroyed last to first; plain values just go', () => {
    const order: string[] = [];
    vi.spyOn(Part.prototype, 'exit').mockImplementation(function (this: Part) {
      order.push(this.getId());
    });
    const owner = create({ parts: [create('a'), create('b')], notes: ['text', create('n')] });
    owner.setLabel('plain');
    // destroyParts goes from b back to a. The texts in notes and label have no exit, so only n is
    // added after them.
    owner.destroyParts().destroyNotes().destroyLabel();
    expect(order).toEqual(['b', 'a', 'n']);
    expect(owner.mAggregations).toEqual({});
    expect(owner.getAggregation('parts', 'none')).toBe('none');
  });

  // The third value says whether the caller means an aggregation of many. Name and cardinality are
  // checked even for null, which would otherwise be an acceptable child.
  it.each([
    ['parts', 'x', true, '"x" is not valid for aggregation "parts" of test.SparePart#p'],
    ['missing', null, true, 'Aggregation "missing" does not exist in test.SparePart#p'],
    ['parts', null, false, 'wrong cardinality (declared as 0..n)'],
    ['label', null, true, 'wrong cardinality (declared as 0..1)'],
    ['label', 5, false, '"5" is not valid'],
  ])('refuse for %s a wrong child or cardinality', (name, child, multiple, message) => {
    expect(() => create('p').validateAggregation(name, child, multiple)).toThrow(message);
  });

  it('accept alternative types, nothing, and for interfaces anything with a complaint', () => {
    const complaint = vi.spyOn(console, 'assert').mockImplementation(() => {});
    const part = create();
    expect(part.validateAggregation('label', 'text', false)).toBe('text');
    expect(part.validateAggregation('notes', null, true)).toBeNull();
    expect(part.bindProperty('label', { value: 'text' }).getLabel()).toBe('text');
    expect(part.unbindProperty('label').getLabel()).toBeNull();
    expect(complaint).not.toHaveBeenCalled();
    expect(part.validateAggregation('adapters', part, true)).toBe(part);
    expect(complaint).toHaveBeenCalledOnce();
  });

  it('invalidate once per change, and not at all when suppressed', () => {
    const owner = create({ parts: [create('a'), create('b')] });
    const child = create();
    invalidate.mockClear();
    owner.addPart(child);
    owner.destroyParts();
    // One call is for adding and one for destroying all three children together. Children may
    // invalidate themselves too, so only calls on the owner count.
    expect(invalidate.mock.contexts.filter((object: unknown) => object === owner)).toHaveLength(2);

    invalidate.mockClear();
    for (const part of [create(), create(), create()]) {
      owner.addAggregation('parts', part, true);
    }
    owner.removePart(0, true);
    owner.destroyAggregation('parts', true);
    owner.setAggregation('label', 'x', true);
    expect(invalidate).not.toHaveBeenCalled();
    expect(owner.isInvalidateSuppressed()).toBe(false);

    // an index that a loop hands over is no wish for suppression
    [owner.addPart(create()), owner.addPart(create())]
      .map(() => 0)
      .forEach(owner.removePart, owner);
    // Two additions and two removals make 4. forEach passes 0, 1 and the array to the second
    // removal; were the 1 taken for suppression, the count would be 3.
    expect(invalidate.mock.contexts.filter((object: unknown) => object === owner)).toHaveLength(4);
  });

  it('are searched depth first, through children that the filter rejects', () => {
    const template = create('template', { parts: [create('inner')] });
    const root = create({
      parts: [create('a', { count: 2, parts: [create('a1')] }), create('b')],
      label: create('l'),
    });
    root.bindParts({ path: '/none', template });
    const find = (...args: unknown[]) =>
      root.findAggregatedObjects(...args).map((object: any) => object.getId());

    expect(find()).toEqual(['a', 'b', 'l']);
    // a has count 2 and is rejected, but its child a1 is still reached.
    expect(find(true, (object: any) => object.getCount() === 1)).toEqual(['a1', 'b', 'l']);
    expect(find(true, null, true)).toEqual(['template', 'inner', 'a', 'a1', 'b', 'l']);
  });
});

it('associations hold ids, also of objects that are gone', () => {
  const friend = create('f');
  const part = create({ target: 'a', friends: ['x', friend, 'x'] });
  friend.destroy();
  expect([part.getTarget(), part.getFriends()]).toEqual(['a', ['x', 'f', 'x']]);
  // Removing x takes only the first of the two, an object counts by its id, and 7 is an index
  // beyond the end. One x is left.
  expect([part.removeFriend('x'), part.removeFriend(friend), part.removeFriend(7)]).toEqual([
    'x',
    'f',
    null,
  ]);
  expect(part.removeAllFriends()).toEqual(['x']);
  expect(part.setTarget(null).getTarget()).toBeNull();
});

describe('destroy', () => {
  it('takes children, bindings and listeners along, once', () => {
    const child = create('child');
    const part = create({ parts: [child], label: create('l') });
    const owner = create({ parts: [part] });
    part.bindProperty('name', '/x');
    part.attachWear(() => {});
    const exit = vi.spyOn(part, 'exit').mockImplementation(() => {
      expect(part.getParts()).toEqual([child]);
    });

    part.destroy();
    part.destroy();
    expect(exit).toHaveBeenCalledOnce();
    expect([part.isDestroyed(), child.isDestroyed(), owner.getParts()]).toEqual([true, true, []]);
    expect([part.mBindingInfos, part.mEventRegistry, part.getParent()]).toEqual([{}, {}, null]);
  });
});

it('an object whose exit fails goes all the same', () => {
  const [part, child] = [create(), create()];
  const owner = create({ parts: [part.addPart(child)] });
  vi.spyOn(part, 'exit').mockImplementation(() => {
    throw new Error('Nothing to close');
  });
  part.destroy();
  expect([part.isDestroyed(), child.isDestroyed(), owner.getParts()]).toEqual([true, true, []]);
  // The error ends in the log and does not reach the caller, so the child and the place in the
  // owner are still cleared up.
  expect(Log.error).toHaveBeenCalledOnce();
});

describe('clone', () => {
  it('copies the tree under new ids, with associations among the copies', () => {
    const wear = vi.fn();
    const part = create('p', {
      name: ManagedObject.escapeSettingsValue('{name}'),
      parts: [create('a', { target: 'p' }), create('b', { target: 'outside' })],
      notes: ['{'],
      wear,
    });
    // Two special cases for the copy: resetProperty has the part itself as receiver and is left
    // out of the copy's listeners, and data holds a record with a path, which must stay a value
    // and not become a binding.
    part.attachWear(part.resetProperty, part).setData({ path: '/no/binding' });
    const copy = part.clone('copy');

    expect(copy.getId()).toBe('p-copy');
    expect([copy.getName(), copy.getData()]).toEqual(['{name}', { path: '/no/binding' }]);
    expect(copy.getNotes()).toEqual(['{']);
    // p lies within the cloned tree, so the target of a follows it to p-copy, while 'outside'
    // names nothing in the tree and stays.
    expect(copy.getParts().map((child: any) => [child.getId(), child.getTarget()])).toEqual([
      ['a-copy', 'p-copy'],
      ['b-copy', 'outside'],
    ]);
    expect(copy.mEventRegistry.wear.map((record: any) => record.fFunction)).toEqual([wear]);
    expect(part.clone('x', [], { cloneChildren: false }).getParts()).toEqual([]);
  });
});

describe('aggregations that another object holds', () => {
  // Box presents items and header as its own but keeps the children in its inner part, under parts
  // and handles there. header is single although handles holds many.
  class Box extends Part {
    static {
      declareClass(this, 'test.Box', {
        metadata: {
          aggregations: {
            items: {
              type: 'test.SparePart',
              bindable: true,
              forwarding: { getter: 'getInner', aggregation: 'parts', forwardBinding: true },
            },
            header: {
              type: 'test.SparePart',
              multiple: false,
              forwarding: { getter: 'getInner', aggregation: 'handles' },
            },
            inner: { type: 'test.SparePart', multiple: false, visibility: 'hidden' },
          },
        },
      });
    }

    override init(): void {
      // The inner part has to exist before the settings are applied, since items given there go
      // straight into it. Its id is built from that of the box, so a clone gets one of its own.
      this.setAggregation('inner', create(`${this.getId()}-inner`));
    }

    getInner(): any {
      return this.getAggregation('inner');
    }
  }

  it('look like own ones', () => {
    const [a, b, header] = [create('a'), create('b'), create('h')];
    const box: any = new Box({ items: [a], header });
    box.insertItem(b, 0);

    expect([box.getItems(), box.getHeader(), box.indexOfItem(a)]).toEqual([[b, a], header, 1]);
    expect(a.getParent()).toBe(box.getInner());
    // This record keeps the order of arrival, a then b, while getItems above returns the order of
    // the inner part after insertItem put b in front.
    expect(box.mForwardedAggregations).toEqual({ items: [a, b], header });
    expect(() => box.addItem('x')).toThrow('"x" is not valid for aggregation "parts"');

    expect(box.removeItem(b)).toBe(b);
    // Giving a to another object takes it out of the box as well, though the box was not called.
    create({ parts: [a] });
    box.setHeader(null);
    expect([box.getItems(), box.getHeader()]).toEqual([[], null]);
    expect(box.mForwardedAggregations).toEqual({ items: [] });

    // With forwardBinding the box and its inner part both count as bound, and the clone takes the
    // path along.
    box.bindItems('/items', create('template'));
    expect([box.isBound('items'), box.getInner().isBound('parts')]).toEqual([true, true]);
    expect(box.clone().getBindingPath('items')).toBe('/items');
    box.unbindItems();
    expect(box.isBound('items')).toBe(false);
  });
});
