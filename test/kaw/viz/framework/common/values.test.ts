/*
 * Exercises the framework's shared helpers for merging, cloning, comparing, iterating, rounding,
 * ordering versions, reading addresses, deriving classes and testing types. The cases call the
 * helpers directly and draw no chart. Tables of rows feed one assertion where many inputs share a
 * rule, so a new edge case is usually one more row. State is shared in one place: the case about
 * dates puts an entry into globalSettings and takes it out again, and the others depend on no
 * order.
 */
import { describe, expect, it } from 'vitest';
import ArrayUtils from '../../../../../src/kaw/viz/framework/common/util/ArrayUtils.ts';
import NumberUtils from '../../../../../src/kaw/viz/framework/common/util/NumberUtils.ts';
import ObjectUtils from '../../../../../src/kaw/viz/framework/common/util/ObjectUtils.ts';
import oo from '../../../../../src/kaw/viz/framework/common/util/oo.ts';
import TypeUtils from '../../../../../src/kaw/viz/framework/common/util/TypeUtils.ts';
import UrlUtils from '../../../../../src/kaw/viz/framework/common/util/UrlUtils.ts';
import VersionComparator from '../../../../../src/kaw/viz/framework/common/util/VersionComparator.ts';
import globalSettings from '../../../../../src/kaw/viz/framework/core/globalSettings.ts';

describe('merging', () => {
  it('merges lists by index, or takes them over whole', () => {
    // The list is shorter than the target's, c is undefined and d is new, so one source covers
    // overwriting, skipping and adding. The target is a function so that each merge starts from
    // fresh values.
    const source = { a: [9], b: { c: undefined, d: 2 } };
    const target = () => ({ a: [1, 2, 3], b: { c: 1 } });

    // A deep merge replaces index 0 by 9 and leaves 2 and 3 in place. The null source is passed
    // over, and the undefined c does not erase the 1.
    expect(ObjectUtils.extend(true, target(), null, source)).toEqual({
      a: [9, 2, 3],
      b: { c: 1, d: 2 },
    });
    // toBe checks identity: the list is taken over by reference here, so a later change to the
    // source's list shows in the result as well.
    expect(ObjectUtils.extendByRepalceArray(true, target(), source).a).toBe(source.a);
    expect(ObjectUtils.extend(false, target(), source).b).toBe(source.b);
    // A null target is accepted, and the deep merge still copies b instead of sharing it as the
    // shallow one does.
    expect(ObjectUtils.extend(true, null, source).b).not.toBe(source.b);
  });

  it('shares what stands for a node of a document', () => {
    // The nodeType member alone makes this plain object count as a node, so even a deep merge has
    // to pass it on by reference.
    const node = { nodeType: 1, parts: {} };
    expect(ObjectUtils.extend(true, {}, { node }).node).toBe(node);
  });

  it('reaches no prototype and does not follow a source back to the target', () => {
    const target = {};
    // JSON.parse makes "__proto__" an ordinary own member, whereas writing it in an object literal
    // would set the prototype and leave nothing to merge.
    const hostile = JSON.parse('{"__proto__":{"x":1},"constructor":{"prototype":{"x":1}}}');

    // The self member would make the target contain itself; it is left out, as are both prototype
    // names, so the target stays empty.
    ObjectUtils.extend(true, target, hostile, { self: target });
    expect(Object.keys(target)).toEqual([]);
    expect('x' in {}).toBe(false);
  });
});

describe('copying and comparing', () => {
  it('shares nothing, and keeps a member named like the prototype', () => {
    // The spread keeps "__proto__" as an own member. A clone that assigned it plainly would change
    // the copy's prototype, and copy.x would then be 1.
    const value = { ...JSON.parse('{"__proto__":{"x":1}}'), list: [{ at: new Date(5) }] };
    const copy = ObjectUtils.clone(value);

    expect(JSON.stringify(copy)).toBe(JSON.stringify(value));
    expect(copy.x).toBeUndefined();
    expect(copy.list[0].at).not.toBe(value.list[0].at);
  });

  it('copies dates with the date class of the application', () => {
    class ZonedDate extends Date {}
    globalSettings.set('ZT5Date', { getInstance: (date: Date) => new ZonedDate(date) });
    const [copy] = ObjectUtils.clone([new Date(5)], true);
    // Removed before the assertion, so that a failing expectation does not leave the entry behind
    // for later cases.
    globalSettings.delete('ZT5Date');

    expect(copy).toBeInstanceOf(ZonedDate);
  });

  // The last two columns are the answers of deepEqual and leftEqual. The latter asks whether the
  // left value is contained in the right: { a: 1 } is in { a: 1, b: 2 } without being equal to it.
  // A missing member differs from an undefined one, and NaN differs from itself.
  it.each([
    [[1, 2], { 0: 1, 1: 2 }, true, true],
    [null, {}, true, true],
    [{ a: 1 }, { a: 1, b: 2 }, false, true],
    [{ a: 1 }, null, false, false],
    [{ a: undefined }, { b: undefined }, false, false],
    [Number.NaN, Number.NaN, false, false],
    [[new Date(1)], [new Date(1)], true, true],
    [[new Date(1)], [new Date(2)], false, false],
  ])('compares %j with %j', (a, b, isEqual, isContained) => {
    expect([ObjectUtils.deepEqual(a, b), ObjectUtils.leftEqual(a, b)]).toEqual([
      isEqual,
      isContained,
    ]);
  });

  it('visits until the callback answers false', () => {
    const seen: unknown[] = [];
    // push answers the new length: 1 < 2 goes on, 2 < 2 is false and stops. The pair that ends the
    // visit is therefore still recorded, and 30 is not reached.
    ObjectUtils.each([10, 20, 30], (index, value) => seen.push([index, value]) < 2);
    expect(seen).toEqual([
      [0, 10],
      [1, 20],
    ]);
  });

  it.each([
    [{ 0: 'a', 1: 'b', length: '2' }, [0, 1]],
    [{ 0: 'a', length: 'long' }, []],
    [{ 0: 'a', length: -1 }, []],
  ])('visits the indexes below the length of %j', (list, expected) => {
    const seen: unknown[] = [];
    // void makes the callback answer undefined, which must not end the visit the way false does.
    ObjectUtils.each(list, (index) => void seen.push(index));
    expect(seen).toEqual(expected);
  });

  it('gives different tuples different keys', () => {
    // Joining with commas would give the first two tuples the same key; the others try to imitate
    // a separator, a length prefix, null, an empty text or a nested list.
    const tuples = [
      ['a,b'],
      ['a', 'b'],
      ['1:a,1:b'],
      [null],
      ['null'],
      ['-'],
      [''],
      ['', ''],
      [['a', 'b']],
    ];

    expect(new Set(tuples.map(ArrayUtils.valuesToString)).size).toBe(tuples.length);
    // Keys ignore the difference between a number and its text, and a bare value counts as a tuple
    // of one.
    expect(ArrayUtils.valuesToString([1])).toBe(ArrayUtils.valuesToString('1'));
  });
});

describe('numbers', () => {
  // Numbers up to 1 are fractions of the whole, so 1 gives 200 while '1px' gives 1. Values are
  // held between 0 and 200, and 0 is a real value that does not call for the fallback. The
  // fallback follows the fraction rule too, 0.25 giving 50, but 300 is not cut to 200.
  it.each([
    [1, 0, 200],
    ['1px', 0, 1],
    [0.5, 0, 100],
    ['50%', 0, 100],
    ['150%', 0, 200],
    ['-10%', 0, 0],
    [300, 0, 200],
    [0, 40, 0],
    ['wide', 0.25, 50],
    ['wide', 300, 300],
  ])('reads the size %j with the fallback %d out of 200', (value, fallback, pixels) => {
    expect(NumberUtils.getSizeValue(value, 200, fallback)).toBe(pixels);
  });

  it('rounds to eight decimals, of the mantissa where there is an exponent', () => {
    expect(NumberUtils.preciseObject({ a: [0.1 + 0.2, 1.000000005] })).toEqual({ a: [0.3, 1] });
    // The mantissa 1.234567891 is rounded to 1.23456789 and the exponent stays; rounding the plain
    // value to eight decimals would give 0.
    expect(NumberUtils.precise(1.234567891e-10)).toBe(1.23456789e-10);
    expect([1.23456789e-10, 1e-10].map((value) => NumberUtils.precise(value, true))).toEqual([
      0, 1e-10,
    ]);
  });

  // Parts compare as numbers, so 9 comes before 10 and 05 equals 5. Missing parts count as zero, a
  // fourth part has no effect, and the star ranks above 3.
  it.each([
    ['1.9.1', '1.10', -1],
    ['2', '2.0.0', 0],
    ['05.1.1.9', '5.1.1', 0],
    ['5.14.*', '5.14.3', 1],
    ['', '0.0.1', -1],
  ])('orders the versions %j and %j', (a, b, sign) => {
    expect(Math.sign(VersionComparator.compare(a, b))).toBe(sign);
  });
});

it('reads addresses as the document does', () => {
  // The relative address is resolved against the test document, hence the host. A parameter
  // without an equals sign is undefined and not an empty string.
  expect(UrlUtils.parseUrl('a/b.js?a=1&b#top')).toMatchObject({
    host: 'cards.example',
    file: 'b.js',
    segments: ['a', 'b.js'],
    params: { a: '1', b: undefined },
    relative: '/a/b.js?a=1&b#top',
  });
  // The query is cut from both paths, and its value is handed on as the text 'true', not as a
  // boolean.
  expect(UrlUtils.buildUrlInfo('/t?_viz_template_with_css=true', 'std', 'tpl')).toEqual({
    path: '/t/std/tpl',
    originalPath: '/t/',
    hasCssFile: 'true',
  });
});

it('lets a constructor function derive from a class', () => {
  class Base {
    words: string[];
    constructor(word: string) {
      this.words = [word];
    }
    say() {
      return this.words.join(' ');
    }
  }
  // A class constructor throws when it is called without new, so superclass.constructor has to be
  // something that can run on an existing object and still set its words.
  const Derived: any = function (this: Base, word: string) {
    Derived.superclass.constructor.call(this, word);
    this.words.push('too');
  };
  // Put on the prototype before oo.extend runs below, so deriving must keep members that are
  // already there.
  Derived.prototype.say = function () {
    return `${Derived.superclass.say.call(this)}!`;
  };
  const made = new (oo.extend(Derived, Base))('me');

  expect(made).toBeInstanceOf(Base);
  expect(made.say()).toBe('me too!');
});

it('tests values for outside authors', () => {
  const values = {
    list: [],
    none: null,
    text: 'a',
    nan: Number.NaN,
    record: {},
    fn() {},
    one: { a: 1 },
    window: { setInterval() {} },
  };
  // Names come back in the order in which values declares them, so the expected lists have to keep
  // that order.
  const passing = (name: keyof typeof TypeUtils) =>
    Object.keys(values).filter((key) => TypeUtils[name](values[key as keyof typeof values]));

  // Lists count as objects, but null and functions do not. The record with setInterval passes for
  // a window and is therefore not plain, and an empty list counts as an empty object.
  expect({
    isArray: passing('isArray'),
    isFunction: passing('isFunction'),
    isString: passing('isString'),
    isNaN: passing('isNaN'),
    isObject: passing('isObject'),
    isPlainObject: passing('isPlainObject'),
    isEmptyObject: passing('isEmptyObject'),
  }).toEqual({
    isArray: ['list'],
    isFunction: ['fn'],
    isString: ['text'],
    isNaN: ['nan'],
    isObject: ['list', 'record', 'one', 'window'],
    isPlainObject: ['record', 'one'],
    isEmptyObject: ['list', 'record'],
  });
});
