/*
 * Tests the small helpers that the classic charts are built on: events, linked collections, a
 * wrapper around DOM elements, and functions for objects, colours and logging. The collections and
 * events are checked by running a sequence of calls on one instance, so most expectations depend
 * on the steps before them. The wrapper tests build their own markup in the body, which is emptied
 * after each test. Registered colour names are shared by all callers, which makes the order of
 * steps matter there too.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Observable from '../../../../src/kaw/viz/classic/base/Observable.ts';
import DomUtils from '../../../../src/kaw/viz/classic/base/utils/DomUtils.ts';
import LinkedHashMap from '../../../../src/kaw/viz/classic/base/utils/LinkedHashMap.ts';
import LinkedHashSet from '../../../../src/kaw/viz/classic/base/utils/LinkedHashSet.ts';
import LogUtil from '../../../../src/kaw/viz/classic/base/utils/log/LogUtil.ts';
import NamedColorUtils from '../../../../src/kaw/viz/classic/base/utils/NamedColorUtils.ts';
import Objects from '../../../../src/kaw/viz/classic/util/Objects.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';

// Removes child nodes only; a handler set on the body itself has to be cleared by the test that
// set it.
afterEach(() => document.body.replaceChildren());

describe('an observable', () => {
  // Each class names just its own events, and getSupportedEvents has to gather them along the
  // chain of classes, though the getter of Derived hides that of Base.
  class Base extends Observable {
    get events() {
      return ['open'];
    }
  }
  class Derived extends Base {
    override get events() {
      return ['close'];
    }
  }

  it('lets listen to the events of its classes, by function and by category', () => {
    const calls: unknown[] = [];
    // A plain function and not an arrow, as the test checks that handlers run with the observable
    // as this. It reads source when an event fires, by which time the constant has been set.
    const log = (name: string) =>
      function (this: unknown, ...args: unknown[]) {
        calls.push([name, this === source, ...args]);
      };
    const [first, second] = [log('first'), log('second')];
    const config = { listeners: { open: first } };
    const source = new Derived(config);

    // on returns the observable, and listening to an event that no class declares is passed over
    // without an error.
    source.on('close', second, 'a').on('unknown', second).on('open', second, 'b');
    source.un('close', 'a');
    source.fireEvent('close', 1);
    source.fireEvent('open', 2);
    expect(calls).toEqual([
      ['second', true, 1],
      ['first', true, 2],
      ['second', true, 2],
    ]);
    // The constructor takes the listeners out of the object it is given, so a caller cannot use
    // the same config for a second instance.
    expect(config).toEqual({});
    expect(source.getSupportedEvents().sort()).toEqual(['close', 'open']);

    source.un('open', 'b');
    source.un('close', second);
    expect([source.isListening('open', first), source.isListening('open', second)]).toEqual([
      true,
      false,
    ]);
    // After the purge another event leaves the count at the three calls from before.
    source.purgeListeners();
    source.fireEvent('open');
    expect(calls).toHaveLength(3);
  });

  // extend takes a plain object, where events is a list instead of a getter. Its events join those
  // of both classes above, and "to" becomes a property that the handler can write.
  it('can be derived from without a class', () => {
    const Outside = Derived.extend({ events: ['move'], to: null });
    const source = new Outside({ listeners: { move: (place: string) => (source.to = place) } });

    source.fireEvent('move', 'left');
    expect([source.to, source.getSupportedEvents().sort()]).toEqual([
      'left',
      ['close', 'move', 'open'],
    ]);
  });
});

describe('linked collections', () => {
  // Walks forwards or, with the flag, from the last value to the first, so that links in both
  // directions are checked.
  const valuesOf = (set: LinkedHashSet<any>, isReverse?: boolean) => {
    const iterator = set.iterator(isReverse);
    const values = [];
    while (iterator.hasNext()) {
      values.push(iterator.next()!.id);
    }
    return values.join('');
  };

  // The id decides what counts as the same value. Adding a second "a" returns the old one and puts
  // the new one in its place, which is why the last value has "is" at the end.
  it('move a value that the set has, and keep it where it cannot be placed', () => {
    const set = new LinkedHashSet<{ id: string; is?: string }>(({ id }) => id);
    const [a, b, c, d] = [...'abcd'].map((id) => ({ id }));

    expect([a, b, c].map((value) => set.add(value))).toEqual([null, null, null]);
    expect(set.add({ id: 'a', is: 'new' })).toBe(a);
    expect([set.insertBefore(c, a), valuesOf(set)]).toEqual([c, 'cab']);
    expect([set.insertAfter(c, a), valuesOf(set)]).toEqual([c, 'acb']);
    // A value cannot be placed beside itself, nor beside d, which is not yet in the set; both
    // calls leave the order alone.
    expect([set.insertBefore(c, c), set.insertAfter(c, d)]).toEqual([undefined, undefined]);
    // The new value comes first, then the one it replaces. The order was a, c, b; b takes the
    // place of c and leaves its old one, which gives "ab".
    expect([set.replace(b, c), valuesOf(set)]).toEqual([c, 'ab']);
    set.add(d);
    set.moveToFirst(d);
    set.moveToLast(a);
    // c was replaced above, so this call must change nothing and must not bring it back.
    set.moveToFirst(c);
    expect([valuesOf(set), valuesOf(set, true), set._length]).toEqual(['dba', 'abd', 3]);
    expect([set.remove(d), set.remove(d), set.first(), set.last()!.is]).toEqual([
      d,
      null,
      b,
      'new',
    ]);
  });

  // Unlike the set, the map does not move an entry whose key is taken: such a call returns
  // undefined and has no effect. The same holds for a neighbour that does not exist, such as "f".
  it('refuse a key that the map has', () => {
    const map = new LinkedHashMap<number>();
    const entries = (isReverse?: boolean) => {
      const iterator = map.iterator(isReverse);
      let text = '';
      // There is no separate call to step on, so the iterator advances through these calls. Keep
      // one key and one value a round, in this order.
      while (iterator.hasMore()) {
        text += `${iterator.key()}${iterator.value()}`;
      }
      return text;
    };

    map.add('a', 1);
    map.add('b', 2);
    expect([map.insertBefore('c', 3, 'a'), map.insertAfter('d', 4, 'b')]).toEqual([3, 4]);
    expect([map.insertBefore('a', 9, 'd'), map.insertAfter('e', 9, 'f')]).toEqual([
      undefined,
      undefined,
    ]);
    map.moveToLast('c');
    // replace returns the old value, 2, and puts "e" where "b" was. The second call is refused, as
    // "d" is another entry of the map.
    expect([map.replace('b', 'e', 5), map.replace('a', 'd', 9)]).toEqual([2, undefined]);
    expect([entries(), entries(true)]).toEqual(['a1e5d4c3', 'c3d4e5a1']);
    expect([...'aedc'].map((key) => map.remove(key))).toEqual([1, 5, 4, 3]);
    expect([map.first(), map.last(), map.remove('a')]).toEqual([undefined, undefined, undefined]);
  });
});

describe('a wrapped element', () => {
  // A width of "10" without a unit is taken as pixels, and a height of "auto" is read as 0. An
  // element outside the document has the offset 0, 0.
  it('has styles in pixels, attributes and data', () => {
    document.body.innerHTML = '<div id="a" style="margin-top: 3px"><p></p></div>';
    const wrapper = new DomUtils('#a');

    wrapper.css({ width: '10', 'border-top-style': 'solid' });
    wrapper.css('height', 'auto');
    expect([wrapper.width(), wrapper.height(), wrapper.css('margin-top')]).toEqual([10, 0, '3px']);
    expect(wrapper.elem.style.borderTopStyle).toBe('solid');
    expect(wrapper.attr('title', 'b').attr('title')).toBe('b');
    expect(new DomUtils(document.createElement('p')).offset()).toEqual({ top: 0, left: 0 });

    // Data belongs to the element and not to the wrapper: two new wrappers around the same node
    // see what the first one stored and removed.
    const { elem } = wrapper.data('x', 1).data({ y: 2 });
    wrapper.removeData('x');
    expect([new DomUtils(elem).data('x'), new DomUtils(elem).data('y')]).toEqual([undefined, 2]);
  });

  // Of three presses, the first runs both handlers, and the false returned by one of them cancels
  // the event and keeps it from the body. The second press runs one handler, the third none, and
  // both reach the body. That makes 1, 2 and 2 calls.
  it('calls handlers until they are removed, and stops an event for them', () => {
    document.body.innerHTML = '<div id="a"></div>';
    const wrapper = new DomUtils('#a');
    const outer = vi.fn();
    const [first, second] = [vi.fn(() => false), vi.fn()];
    const press = () => {
      // It must be cancelable for defaultPrevented to become true, and must bubble for the body to
      // hear it.
      const event = new MouseEvent('click', { bubbles: true, cancelable: true });
      wrapper.elem.dispatchEvent(event);
      return event.defaultPrevented;
    };

    document.body.onclick = outer;
    wrapper.bind('click', first);
    wrapper.bind('click', second);
    expect(press()).toBe(true);
    wrapper.unbind('click', first);
    expect(press()).toBe(false);
    wrapper.unbind();
    press();
    expect([first, second, outer].map(({ mock }) => mock.calls.length)).toEqual([1, 2, 2]);
    // The afterEach above would not remove this handler.
    document.body.onclick = null;
  });

  // The calls are wrapped in functions so that the error arises inside expect. The casts let
  // through arguments that the types already forbid.
  it.each([
    [() => new (DomUtils as any)(), 'One and only one argument'],
    [() => new DomUtils('a'), 'please start with #'],
    [() => new DomUtils({}), 'must be an HTML node'],
    [() => new DomUtils(document).width(), 'does not support window or document'],
    [() => new DomUtils(document.body).offset(1), "Don't support set offset."],
    [() => (new DomUtils(document.body) as any).attr('a', 1, 2), 'Illegal argument number = 3'],
    [() => (new DomUtils(document.body) as any).bind('click'), 'you must pass in two arguments'],
    [() => new DomUtils(document.body).unbind('click', 1 as any), 'one or two arguments'],
  ])('refuses %s', (act, message) => {
    expect(act).toThrow(message);
  });
});

// size gives 0 for null, the length of a text or list and the number of keys of an object. It is
// handed to map as it is, so it must work without this.
it('finds the plot around an element, counts members and rounds numbers up', () => {
  document.body.innerHTML = '<svg><g><g id="plot"><rect/></g><path/></g></svg>';
  const [inPlot, outside, node] = ['rect', 'path', '#plot'].map((selector) =>
    document.querySelector(selector),
  );
  // The first plot has no parent method and must be skipped, not called.
  const plots: any[] = [{}, { parent: () => ({ node: () => node }) }];
  const record = { value: 0.123456789, text: '0.123456789' };

  expect(Objects.plotContainingTarget(plots, inPlot)).toBe(plots[1]);
  expect(Objects.plotIndexContainingTarget(plots, outside)).toBe(-1);
  expect([null, 'abc', { a: 1, b: 2 }, [1]].map(Objects.size)).toEqual([0, 3, 2, 1]);
  // Changes the record itself: numbers are rounded up at the eighth decimal, while a text that
  // looks like a number stays.
  Objects.normalizeNumbersCeil(record);
  expect(record).toEqual({ value: 0.12345679, text: '0.123456789' });
});

// The first check has to come before register, since afterwards "foo" is a known name. Names and
// hex values that are colours already pass unchanged.
it('draws what is no colour black, before any name is registered too', () => {
  expect(['red', '#abc', 'foo'].map(NamedColorUtils.convertColor)).toEqual([
    'red',
    '#abc',
    '#000000',
  ]);
  NamedColorUtils.register({ foo: 'blue' });
  expect(NamedColorUtils.convertColor('foo')).toBe('blue');
});

it('writes what is measured under its category', () => {
  // The replacement keeps the messages off the console and records them in the order of the calls.
  const debug = vi.spyOn(Logger, 'debug').mockImplementation(() => {});

  LogUtil.profiling('done');
  LogUtil.context('done');
  // Up to three numbers in brackets may precede the message, so the test does not depend on which
  // of them the platform can supply.
  expect(debug.mock.calls[0]).toEqual([expect.stringMatching(/^(\[\d+\]){0,3}done$/), 'PROFILING']);
  expect(debug.mock.calls[1]).toEqual([`[${navigator.userAgent}]done`, 'CONTEXT']);
});
