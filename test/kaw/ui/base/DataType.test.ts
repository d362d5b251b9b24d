/*
 * Specifies how DataType finds types by name, builds array and enumeration types on demand, and
 * checks, parses and normalizes values with them. Failed lookups are logged instead of thrown, so
 * the log methods are replaced before each test and the expectations read the messages from the
 * mocks. Nothing here unregisters a type again, so the tests take names of their own under the
 * prefix test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import EnumRegistry from '../../../../src/kaw/base/EnumRegistry.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { DataType } from '../../../../src/kaw/ui/base/DataType.ts';

const log = { error: vi.fn(), warning: vi.fn() };

beforeEach(() => {
  log.error = vi.spyOn(Log, 'error').mockImplementation(() => {}) as any;
  log.warning = vi.spyOn(Log, 'warning').mockImplementation(() => {}) as any;
});

describe('getType', () => {
  it('makes array types of any depth, each once', () => {
    const type = DataType.getType('int[][]')!;
    expect(type.getComponentType()).toBe(DataType.getType('int[]'));
    expect(DataType.getType('int[][]')).toBe(type);
    expect([type.isArrayType(), type.getDefaultValue()]).toEqual([true, []]);
    // The check goes down to the innermost elements: the empty inner array passes because it has
    // no element to fail, 1.5 fails as an int, and [1] fails because 1 is no int[].
    expect([[[1], []], [[1.5]], [1], 1].map((value) => type.isValid(value))).toEqual([
      true,
      false,
      false,
      false,
    ]);
  });

  it('makes enumeration types from registered values', () => {
    DataType.registerEnum('test.Size', { Small: 'S', Large: 'L' });
    EnumRegistry.register('test.Mode', { On: 'On' });
    const type = DataType.getType('test.Size')!;

    expect([type.isEnumType(), type.getDefaultValue()]).toEqual([true, 'S']);
    expect(type.getPrimitiveType().getName()).toBe('string');
    // Validity goes by the values and parsing by the keys, so 'Small' is refused here while
    // 'Large' is read as 'L' below.
    expect(['S', 'Small', null].map((value) => type.isValid(value))).toEqual([true, false, false]);
    expect(type.parseValue('Large')).toBe('L');
    expect(DataType.getType('test.Mode')!.isValid('On')).toBe(true);
  });

  it('answers nothing for the hidden base of arrays, and reports names without a type', () => {
    expect(DataType.getType('array')).toBeUndefined();
    expect(log.error).not.toHaveBeenCalled();

    for (const name of ['[]', 'test.Missing', 'test.Missing[]']) {
      expect(DataType.getType(name)).toBeUndefined();
    }
    // An array type is reported under the name of its missing component, which is why the last two
    // messages are alike; '[]' has no component name to report.
    expect(log.error.mock.calls.map(([message]) => message)).toEqual([
      "[FUTURE FATAL] data type '[]' could not be found.",
      "[FUTURE FATAL] data type 'test.Missing' could not be found.",
      "[FUTURE FATAL] data type 'test.Missing' could not be found.",
    ]);
  });

  it('finds enumerations among the globals, with a complaint, and nothing else there', () => {
    vi.stubGlobal('globals', { Color: { Red: 'Red' }, Thing: class {} });
    expect(DataType.getType('globals.Color')!.isValid('Red')).toBe(true);
    expect(log.error.mock.calls[0][0]).toContain(
      "[DEPRECATED] The type 'globals.Color' was accessed via globals.",
    );
    // The class is found, but since it is no enumeration the shared type any is returned instead
    // of undefined.
    expect(DataType.getType('globals.Thing')).toBe(DataType.getType('any'));
    expect(log.warning.mock.calls[0][0]).toContain(
      "'globals.Thing' is not a valid data type. Falling back to type 'any'.",
    );
    vi.unstubAllGlobals();
  });
});

describe('createType', () => {
  it('narrows its base', () => {
    const percent = DataType.createType(
      'test.Percent',
      { isValid: (value) => value <= 100, defaultValue: 50 },
      'int',
    );
    // The own check alone would let 1.5 and '1' through, as both compare as at most 100; it is the
    // check of the base int that refuses them.
    expect([50, 101, 1.5, '1'].map((value) => percent.isValid(value))).toEqual([
      true,
      false,
      false,
      false,
    ]);
    expect(percent.getPrimitiveType()).toBe(DataType.getType('int'));
    expect(percent.parseValue('7')).toBe(7);

    percent.setNormalizer(Math.abs);
    expect(percent.normalize(-3)).toBe(3);
  });

  it('refuses primitive types, and replaces derived ones with a warning', () => {
    expect(() => DataType.createType('int')).toThrow(
      "DataType.createType: primitive or hidden type int can't be re-defined",
    );
    expect(() => DataType.createType('array')).toThrow('hidden type array');
    expect(() => new DataType()).toThrow();

    DataType.createType('test.Twice', {}, 'string');
    const second = DataType.createType('test.Twice', {}, 'string');
    expect(log.warning).toHaveBeenCalledOnce();
    expect(DataType.getType('test.Twice')).toBe(second);
  });
});

it('knows ids', () => {
  const type = DataType.getType('kaw.ui.core.ID')!;
  for (const id of ['a', '_1', '__box0-x.y:z']) {
    expect(type.isValid(id), id).toBe(true);
  }
  for (const id of ['', '1a', '-a', '.a', 'a b', 'ä']) {
    expect(type.isValid(id), id).toBe(false);
  }
});

it('reads texts', () => {
  const context = { onPress: () => context };
  const read = (type: string, text: string) =>
    DataType.getType(type)!.parseValue(text, { context });
  expect(read('boolean', 'true')).toBe(true);
  expect(read('boolean', 'false')).toBe(false);
  expect(read('float', '1.5')).toBe(1.5);
  expect(read('string[]', 'a, b')).toEqual(['a', 'b']);
  expect(read('string[]', '')).toEqual([]);
  expect(read('object', '{"a":1}')).toEqual({ a: 1 });
  // The leading dot looks the name up in the given context; onPress returns that context, so the
  // identity proves which function was found.
  expect(read('function', '.onPress')()).toBe(context);
});

it('tells enumerations from namespaces', () => {
  // One nested object or function makes a namespace, while an object without members still passes.
  // map calls the function without a receiver, so it must not depend on this.
  expect([{}, { A: 'A', B: 1 }, { a: {} }, { a: () => {} }].map(DataType._isEnumCandidate)).toEqual(
    [true, true, false, false],
  );
});
