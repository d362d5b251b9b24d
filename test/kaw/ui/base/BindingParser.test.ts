/*
 * Pins down how binding texts become binding information: simpleParser for a lone path,
 * complexParser for object literals, embedded bindings, expressions, formatters and types, and
 * composeFormatters for joining results. A composite text yields parts and a formatter, and
 * compute feeds that formatter with values to see the outcome. A text that cannot be read yields
 * undefined and counts as plain text, while an unusable formatter or type is dropped and the path
 * kept. Several tests replace Log.error, to keep it quiet and to check that a message was written.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { LiteralReader } from '../../../../src/kaw/base/util/LiteralReader.ts';
import BindingParser from '../../../../src/kaw/ui/base/BindingParser.ts';
import { ZT5Date } from '../../../../src/kaw/ui/core/date/ZT5Date.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';

const { complexParser, simpleParser } = BindingParser;

describe('simpleParser', () => {
  // The braces must enclose the whole text. Blanks are kept in the path, and a > splits off a
  // model only if a name stands before it.
  it.each([
    ['{/enabled}', { path: '/enabled' }],
    ['{cart>/items}', { model: 'cart', path: '/items' }],
    ['{>x}', { path: '>x' }],
    ['{ a }', { path: ' a ' }],
    ['a {b}', undefined],
    ['{b} c', undefined],
  ])('reads %s', (text, expected) => {
    expect(simpleParser(text)).toEqual(expected);
  });
});

describe('complexParser', () => {
  /** Computes a binding from the values of its paths, as a binding would. */
  function compute(text: string, data: Record<string, unknown> = {}, context: object = {}): any {
    // Values are found by path alone, and the model name is ignored. The text must be a composite
    // one, as a lone {/a} has neither parts nor a formatter.
    const { parts, formatter } = complexParser(text, context);
    return formatter(...parts.map((part: any) => data[part.path]));
  }

  // A model in front of the path is split off in the object form as well, and a bare string among
  // the parts is short for an object with that path.
  it.each([
    ['{/a/b}', { path: '/a/b' }],
    ['{m>b}', { model: 'm', path: 'b' }],
    ["{path: 'm>b', targetType: 'any'}", { model: 'm', path: 'b', targetType: 'any' }],
    ['{"path": "", "parameters": {"x": [1, true]}}', { path: '', parameters: { x: [1, true] } }],
    ["{parts: ['a', {value: 5}]}", { parts: [{ path: 'a' }, { value: 5 }] }],
  ])('reads %s', (text, expected) => {
    expect(complexParser(text)).toEqual(expected);
  });

  it.each(['plain', '', 'a { b', '}', '{"title": "JSON", "n": {"x": 1}}', 'function() {'])(
    'finds no binding in %j',
    (text) => {
      // The third argument asks for the unescaped text if there was something to unescape. Nothing
      // is escaped in these texts, so the result is undefined even then.
      expect(complexParser(text, {}, true)).toBeUndefined();
    },
  );

  it('joins text and bindings, and leaves a gap for what is absent', () => {
    // After the escaped brace the next one opens a binding that ends at the first closing brace.
    // So the third path is '{age', and the last brace is plain text.
    const info = complexParser('{first} {m>last}, \\{{{age}}');
    expect(info.parts).toEqual([{ path: 'first' }, { model: 'm', path: 'last' }, { path: '{age' }]);
    // Numbers among the fragments are indexes into the parts, strings are literal text.
    expect(complexParser('{a},{b}').formatter.textFragments).toEqual([0, ',', 1]);
    // Only the absent b becomes empty; 0 is a value and gets printed.
    expect(compute('Hello {a}{b}!', { a: 0 })).toBe('Hello 0!');
  });

  it('reads an escaped text back as it was', () => {
    const text = 'a {b} \\ {= c}';
    expect(complexParser.escape(text)).toBe('a \\{b\\} \\\\ \\{= c\\}');
    expect(complexParser(complexParser.escape(text), {}, true)).toBe(text);
    // Without the third argument an escaped text gives the same answer as any text without a
    // binding.
    expect(complexParser(complexParser.escape(text), {})).toBeUndefined();
  });

  // In the third row -4 % 3 is -1, so 1 + 6 - -1 gives 8. In the fourth the unknown fail is not
  // reached, because the left side is true. A missing a makes a.b.c() undefined instead of an
  // error, and the brace inside the string 'y}' does not end the expression.
  it.each([
    ['{= ${a} > 1 && ${b} !== "x" }', { a: 2, b: 'y' }, true],
    ['{= ${a} ? "yes" : ${b} ? "maybe" : "no" }', { a: 0, b: 0 }, 'no'],
    ['{= 1 + 2 * 3 - -4 % 3 }', {}, 8],
    ['{= (1 + 2) * 3 === 9 || fail() }', {}, true],
    ['{= ${a} ?? "none" }', {}, 'none'],
    ['{= ${a}.items[1].name.toUpperCase() }', { a: { items: [0, { name: 'x' }] } }, 'X'],
    ['{= ${a}.b.c() }', {}, undefined],
    ['{= !${a} + typeof ${a} }', { a: '' }, 'truestring'],
    ["{= [1, ${a}].concat({x: 'y}'}).length }", { a: 2 }, 3],
    ["{= ${path: 'a', model: 'm'} * 2 }", { a: 4 }, 8],
    ['{= Math.max(${a}, 3) }', { a: 5 }, 5],
    ['{= "x" in ${a} }', { a: { x: 1 } }, true],
    ['Sum: {= ${a} + ${b} } of {c}', { a: 1, b: 2, c: 4 }, 'Sum: 3 of 4'],
    ['Sum {= ${parts: ["a", "b"]} }', { a: 1, b: 2 }, 'Sum 1 2'],
    ['{c}: {parts: [{parts: ["a", {parts: ["b", "c"]}]}]}', { a: 1, b: 2, c: 3 }, '3: 1 2 3'],
    ['{"json": {"inner": {path: "a"}}}', { a: 1 }, '{"json": {"inner": 1}}'],
    ['{= ${a}.map(Math.abs).sort().join() }', { a: [-2, 1] }, '1,2'],
  ])('computes %s', (text, data, expected) => {
    expect(compute(text, data)).toBe(expected);
  });

  it('uses one part for a value that an expression reads twice, and knows one-time expressions', () => {
    // Reading a twice and b once gives two parts, not three.
    expect(complexParser('{= ${a} && ${a} + ${b} }').parts).toEqual([{ path: 'a' }, { path: 'b' }]);
    expect(complexParser('{:= ${a} }').parts).toEqual([{ path: 'a', mode: 'OneTime' }]);
  });

  it('finds functions in the context, the local names and loaded modules', () => {
    const formatters = {
      prefix: '#',
      // Relies on this, so the prefix in a result shows which object the function was called on.
      id(value: string) {
        return this.prefix + value;
      },
    };
    const context = { extension: { formatters }, prefix: '!', own: formatters.id };
    const format = (formatter: string, locals?: object) =>
      complexParser(
        `{path: 'a', formatter: '${formatter}'}`,
        context,
        false,
        false,
        false,
        false,
        locals as any,
      ).formatter('1');

    // A dotted name ties the function to the object that holds it, a leading dot to the context.
    // An explicit bind wins over that: extension itself has no prefix, hence the word undefined in
    // the third result.
    expect(format('extension.formatters.id')).toBe('#1');
    expect(format('.own')).toBe('!1');
    expect(format('extension.formatters.id.bind(extension)')).toBe('undefined1');
    expect(format('Local.id', { Local: formatters })).toBe('#1');
    kaw.ui.define('my/own/formats', [], { id: (value: string) => `~${value}` });
    // Loads the module that has just been defined, because functions are looked up among loaded
    // modules.
    kaw.ui.requireSync('my/own/formats');
    expect(format('my.own.formats.id')).toBe('~1');
    expect(compute('{= extension.formatters.id(${a}) }', { a: 2 }, context)).toBe('#2');
  });

  it.each([
    '{= [${a}].forEach([].push, Math) }',
    '{= [${a}].forEach([].push, Math.max) }',
    '{= [${a}].forEach(shared.list.push, shared) }',
    '{= shared.list.push(${a}) }',
    '{= ${list}.reverse() }',
  ])('lets %s change nothing that it is offered', (text) => {
    const shared = { list: [1, 2] };
    compute(text, { a: 'secret', list: shared.list }, { shared });
    // The built-in members of Math are not enumerable, so its list of keys is empty unless a push
    // has added an index. The same goes for the function Math.max.
    expect([Object.keys(Math), Object.keys(Math.max), shared]).toEqual([[], [], { list: [1, 2] }]);
  });

  it.each([
    '{= ${day}.setTime(0) }',
    '{= [0].map(${day}.setFullYear)[0] }',
    '{= shared.day.setUTCMonth(5) }',
  ])('lets %s compute with a copy of the date', (text) => {
    for (const day of [new Date(1e12), new ZT5Date([1e12], 'Asia/Tokyo')]) {
      // A number as the result shows that the setter did run, yet the date on offer stays at 1e12.
      // A date with a time zone has to be copied just like the native one.
      expect(compute(text, { day }, { shared: { day } })).toEqual(expect.any(Number));
      expect(day.getTime()).toBe(1e12);
    }
  });

  it('reads each piece of nested JSON once', () => {
    const readText = vi.spyOn(LiteralReader.prototype, 'readText');
    expect(complexParser(`${'{"a":'.repeat(150)}1${'}'.repeat(150)}`)).toBeUndefined();
    // That is one read for each level. Starting over at each inner brace would take 150 + 149 and
    // so on down to 1, which is 11,325 reads.
    expect(readText).toHaveBeenCalledTimes(150);
  });

  describe('with texts that want too much', () => {
    let errors: ReturnType<typeof vi.spyOn>;

    beforeEach(() => {
      errors = vi.spyOn(Log, 'error').mockImplementation(() => {});
    });

    afterEach(() => {
      // Applies to each test of this group, so a text that is refused without a message fails even
      // if its result is right.
      expect(errors).toHaveBeenCalled();
    });

    it.each([
      'eval',
      'window.eval',
      'constructor.constructor',
      'toString',
      'fn.constructor',
      'fn.call',
      'kaw.base.util.uid',
      'kaw/base.util.uid',
    ])('knows no function %s', (name) => {
      const info = complexParser(`{path: 'a', formatter: '${name}'}`, { fn() {} });
      // The binding survives without its formatter; only the function name is refused.
      expect(info).toEqual({ path: 'a' });
    });

    it.each([
      '{= ${a}.constructor }',
      '{= "".__proto__ }',
      '{= prototype }',
      '{= {__proto__: 1} }',
      '{= 1 + }',
      '{= alert(1)',
      "{path: 'a', x: }",
      '{path: 1}',
      "{path: ['a']}",
      '{parts: 1}',
      '{parts: [null]}',
      "{parts: [{path: 'a', formatter: 1}]}",
      "{path: 'a', sorter: [null]}",
    ])('takes %s for plain text', (text) => {
      // Unlike an unknown formatter, these mistakes spoil the whole text, so not even the path is
      // kept.
      expect(complexParser(text)).toBeUndefined();
    });

    it.each([
      ['', '{a:'],
      ['', '{parts:['],
      ['', '{= $'],
      ['{=', '['],
      ['{=', '('],
    ])('gives up on %s%s without end', (start, repeated) => {
      // A parser that goes one call deeper for each of 20,000 openings could exhaust the stack, so
      // it has to stop before that. The message must stay short although the text has up to
      // 160,000 characters.
      expect(complexParser(start + repeated.repeat(20_000))).toBeUndefined();
      expect(errors.mock.calls[0].join().length).toBeLessThan(1000);
    });

    it('keeps nothing of unknown names, and quotes little of the text', () => {
      const modules = kaw.ui.loader._.getAllModules();
      // Taken before parsing, because looking up the unknown name must not add a module. The name
      // has 4,004 characters, of which the message may quote only a part.
      const { size } = modules;
      complexParser(`{path: 'a', formatter: '${'no.such.'.repeat(500)}name'}`);
      expect(modules.size).toBe(size);
      expect(errors.mock.calls[0].join().length).toBeLessThan(1000);
    });

    it.each([
      '{= ${a}["const" + "ructor"] }',
      // its text is "safe" first, then "constructor"
      '{= [][{0: "constructor", 1: "safe", length: 2, toString: [].pop}] || none() }',
      '{= kaw.base.util.uid() }',
      '{= ({})["__lookupGetter__"]("x") }',
      '{= [].push.call(Math, 1) }',
      '{= window.eval("1") }',
      '{= eval("1") }',
      '{= ${a}.missing() }',
    ])('answers nothing for %s', (text) => {
      // Since compute needs parts and a formatter, these texts must be parsed, and then yield
      // undefined on evaluation instead of throwing. The first one puts its member name together
      // from two strings only at that point.
      expect(compute(text, { a: {} })).toBeUndefined();
    });
  });

  it('makes sorters, filters, types and event handlers from their descriptions', () => {
    const context = { byName: () => 'g', changed: () => {} };
    const info = complexParser(
      `{path: '/items', sorter: {path: 'a', descending: true, group: '.byName'},
        filters: [{filters: [{path: 'b', operator: 'EQ', value1: 1}], and: true}],
        events: {change: '.changed'}}`,
      context,
    );

    expect(info.sorter).toBeInstanceOf(Sorter);
    expect(info.sorter.isDescending()).toBe(true);
    // The string that byName returns is wrapped into a group object with that key.
    expect(info.sorter.getGroup({})).toEqual({ key: 'g' });
    expect(info.filters[0]).toBeInstanceOf(Filter);
    expect(info.filters[0].getFilters()[0].getPath()).toBe('b');
    expect(info.events.change).toBeTypeOf('function');
  });
});

describe('types in binding texts', () => {
  const text = "{:= ${path: 'a', type: 'my.orders.Late', constraints: {maximum: 5}} }";
  // Whatever parse is given goes in as the eighth argument, which asks for a promise along with
  // the binding information.
  const parse = (...args: any[]) =>
    complexParser(text, {}, false, false, false, false, {}, ...args);

  it('are there at once, or when the promise is kept', async () => {
    const known = complexParser("{path: 'a', type: 'kaw.ui.model.type.Boolean'}");
    expect(known.type.getName()).toBe('Boolean');

    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The class is not loaded, and without a promise nobody can wait for it. So the type is left
    // out with one message, and the rest of the binding is kept.
    expect(parse().parts).toEqual([{ path: 'a', mode: 'OneTime' }]);
    expect(log).toHaveBeenCalledOnce();

    // Answers a request for a list of modules with the Float type at once. A request by a single
    // name gets undefined, as for a module that is not loaded.
    const load = vi.spyOn(kaw.ui, 'require').mockImplementation(((names: any, callback: any) => {
      if (Array.isArray(names)) {
        callback(kaw.ui.requireSync('kaw/ui/model/type/Float'));
      }
    }) as any);
    // The type is sure to be in its part only when resolved is settled, so it must not be read
    // earlier. The constraints written in the text have to arrive in the class that was loaded
    // late.
    const { bindingInfo, resolved } = parse(true);
    await resolved;
    load.mockRestore();
    expect(bindingInfo.parts[0].type.getConstraints()).toEqual({ maximum: 5 });
  });

  it('cannot be just any class', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // Filter is loaded, being imported above, but it is not a type. It is left out with a message,
    // and the path stays.
    expect(complexParser("{path: 'a', type: 'kaw.ui.model.Filter'}")).toEqual({ path: 'a' });
    expect(log).toHaveBeenCalledOnce();
  });

  it('run no module of ours that is not named like one', () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const run = vi.fn();
    // Preloading stores the function without running it, so a call of run could only come from the
    // parser looking for the type.
    kaw.ui.require.preload({ 'kaw/some/start.js': run });
    expect(complexParser("{path: 'a', type: 'kaw.some.start'}")).toEqual({ path: 'a' });
    expect(run).not.toHaveBeenCalled();
  });
});

describe('composeFormatters', () => {
  it('joins results with a blank, and leaves a single one as it is', () => {
    const [first, second] = [(a: number) => a, (_a: number, b: number) => b];
    // Both formatters get the full list of arguments; the first returns 1 and the second 2, which
    // are joined as text. A single formatter is not joined, so its 2 stays a number.
    expect(BindingParser.composeFormatters([first, second])(1, 2)).toBe('1 2');
    expect(BindingParser.composeFormatters([second])(1, 2)).toBe(2);
  });

  it('gives the interface context only to those who ask for it', () => {
    // Only the function with this mark gets the context in front; the other one receives 1 as its
    // first argument. The composed function carries the mark too, so that its caller knows to pass
    // the context first.
    const asking = Object.assign((context: string, a: number) => context + a, {
      requiresIContext: true,
    });
    const composed = BindingParser.composeFormatters([asking, (a: number) => a]);
    expect(composed('ctx', 1)).toBe('ctx1 1');
    expect(composed.requiresIContext).toBe(true);
  });
});
