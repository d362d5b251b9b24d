/*
 * Exercises the filter class: which argument forms it accepts, refuses or merely logs, how its
 * default comparison orders values, and which expression tree it yields. The constructor cases are
 * tables whose argument lists are spread into a constructor cast to any, so combinations that the
 * declared types might forbid can be tried too. One filter made at load time serves several cases
 * as an operand. The language set for comparing texts is global state, so it is reset after each
 * case.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';

const single = new Filter('a', 'EQ', 1);

afterEach(() => {
  Localization.setLanguage(null);
});

describe('Filter', () => {
  it.each<[string, any[], boolean | undefined]>([
    ['a path with operator and value', ['a', 'EQ', null], false],
    ['a path with a test', [{ path: '', test: () => true }], false],
    ['a list', [[single], true], true],
    ['an empty list beside an operand of 0', [{ filters: [], value1: 0 }], true],
    ['"Any" without variable and condition', [{ path: 'a', operator: 'Any' }], undefined],
  ])('takes %s', (_title, args, isMultiFilter) => {
    const log = vi.spyOn(Log, 'error');
    const filter = new (Filter as any)(...args);
    // The strict comparison keeps three outcomes apart: the bare "Any" in the last row leaves the
    // flag undefined, not false.
    expect(filter._bMultiFilter).toBe(isMultiFilter);
    expect(log).not.toHaveBeenCalled();
  });

  it.each<[string, any[]]>([
    ['only supported with the parameter object notation', ['a', 'Any', 1]],
    ['or neither', [{ path: 'a', operator: 'Any', variable: 'x' }]],
    ['has to be given', [{ path: 'a', operator: 'All', variable: 'x' }]],
    ['Filter.NONE not allowed in multiple filter', [{ filters: [single, Filter.NONE] }]],
    ['not allowed as condition', [{ operator: 'Any', variable: 'x', condition: Filter.NONE }]],
  ])('fails with "%s"', (message, args) => {
    expect(() => new (Filter as any)(...args)).toThrow(message);
  });

  it('reports what makes no filter', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    new Filter({ path: 'a' });
    new Filter({ filters: ['x' as any] });
    expect(log.mock.calls.map(([message]) => message)).toEqual([
      'Wrong parameters defined for filter.',
      'Filter in aggregation of multi filter has to be instance of kaw.ui.model.Filter',
    ]);
  });

  it('lets NONE stand alone only', () => {
    expect(() => Filter.checkFilterNone([Filter.NONE])).not.toThrow();
    expect(() => Filter.checkFilterNone([Filter.NONE, single])).toThrow(
      'Filter.NONE cannot be used together with other filters',
    );
  });

  it('compares values, texts as the language sorts them', () => {
    expect(Filter.defaultComparator(null, undefined)).toBe(0);
    // NaN means that the two cannot be ordered, which is not the same as 0 for equal.
    expect(Filter.defaultComparator(null, 1)).toBeNaN();
    expect(Filter.defaultComparator('a', 5)).toBeNaN();
    expect(Filter.defaultComparator(1, 2)).toBe(-1);
    Localization.setLanguage('de');
    // German sorts ä beside a, Swedish after z, so the same pair changes its sign. The comparator
    // has to follow a language change between two calls.
    expect(Filter.defaultComparator('ä', 'z')).toBeLessThan(0);
    Localization.setLanguage('sv');
    expect(Filter.defaultComparator('ä', 'z')).toBeGreaterThan(0);
  });

  it('writes itself as an expression tree', () => {
    // The true joins both by "and". BT 1 to 2 unfolds into a >= 1 and a <= 2, and NotContains into
    // a negated call of contains.
    const filter = new Filter(
      [new Filter('a', 'BT', 1, 2), new Filter('b', 'NotContains', 'x')],
      true,
    );
    const reference = (path: string) => ({ type: 'Reference', path });
    const literal = (value: unknown) => ({ type: 'Literal', value });

    expect(filter.getAST()).toEqual({
      type: 'Logical',
      op: '&&',
      left: {
        type: 'Logical',
        op: '&&',
        left: { type: 'Binary', op: '>=', left: reference('a'), right: literal(1) },
        right: { type: 'Binary', op: '<=', left: reference('a'), right: literal(2) },
      },
      right: {
        type: 'Unary',
        op: '!',
        arg: { type: 'Call', name: 'contains', args: [reference('b'), literal('x')] },
      },
    });
    expect(single.getAST(true).origin).toBe(single);
  });

  it('is refused by client models when it looks into collections', () => {
    // The filter is wrapped in another one below, so the model has to search nested filters too.
    const filter = new Filter({ path: 'a', operator: 'Any' });
    expect(() => new JSONModel().bindList('/a', null, null, [new Filter([filter])])).toThrow(
      '"Any"',
    );
  });
});
