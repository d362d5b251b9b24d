/*
 * Checks a binding that joins several property bindings into one value and spreads an input over
 * them again. Most tests write through setExternalValue and then look at the data of the model, or
 * count the calls of the change listener. The model, the binding and that listener are made anew
 * before each test, and bind() replaces the last two when a test needs other paths. Much of it is
 * about silence: one report for many parts, and none where a report would overwrite what the user
 * has typed.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Message } from '../../../../src/kaw/ui/core/message/Message.ts';
import { CompositeBinding } from '../../../../src/kaw/ui/model/CompositeBinding.ts';
import { CompositeType } from '../../../../src/kaw/ui/model/CompositeType.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { DateTimeWithTimezone } from '../../../../src/kaw/ui/model/odata/type/DateTimeWithTimezone.ts';
import { ParseValueException } from '../../../../src/kaw/ui/model/ParseValueException.ts';
import { StaticBinding } from '../../../../src/kaw/ui/model/StaticBinding.ts';
import { CurrencyType } from '../../../../src/kaw/ui/model/type/Currency.ts';

/** Takes texts such as "1-2"; "later" makes it answer later. */
class Range extends CompositeType {
  formatValue([from, to]: any[]): string {
    return `${from}-${to}`;
  }

  /**
   * For "later7-8" the prefix is cut off and a promise for [7, 8] is returned. A text without a
   * dash throws at once, even if it asks for a late answer.
   */
  parseValue(text: any): any {
    if (!text.includes('-')) {
      throw new ParseValueException('no range');
    }
    const values = text.replace('later', '').split('-').map(Number);
    return text.startsWith('later') ? Promise.resolve(values) : values;
  }

  validateValue(): void {}
}

describe('CompositeBinding', () => {
  let model: JSONModel;
  let binding: CompositeBinding;
  let changed: ReturnType<typeof vi.fn>;

  beforeEach(() => {
    model = new JSONModel({ a: 1, b: 2, c: 3, row: { a: 5, b: 6 } });
    binding = bind('/a', '/b');
  });

  // Replaces the shared listener too, so that "changed" counts only reports of the newest binding.
  function bind(...paths: string[]): CompositeBinding {
    const composite = new CompositeBinding(paths.map((path) => model.bindProperty(path)));
    changed = vi.fn();
    composite.attachChange(changed as any);
    return composite;
  }

  it('splits a text at its blanks and leaves the other parts alone', () => {
    binding = bind('/a', '/b', '/c');
    // The one-way part must skip its share of the input: "x" goes to the first part, "y" is
    // dropped, and the third part gets no text at all.
    binding.getBindings()[1].setBindingMode('OneWay');
    expect(binding.getExternalValue()).toBe('1 2 3');
    expect(binding.setExternalValue('x y')).toBeUndefined();
    expect(model.getData()).toMatchObject({ a: 'x', b: 2, c: 3 });
  });

  it('hands the entries of a list to its parts when the property holds a list', () => {
    // For a list type the values are neither joined with blanks nor split.
    binding.setType(null, 'string[]');
    expect(binding.getExternalValue()).toEqual([1, 2]);
    binding.setExternalValue([8, 9]);
    expect(model.getData()).toMatchObject({ a: 8, b: 9 });
  });

  it('refuses inputs when a formatter has made the value', () => {
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // A sum cannot be taken apart again, so the input is dropped with a warning and the data stays
    // as it was.
    binding.setFormatter((a, b) => a + b);
    expect(binding.getExternalValue()).toBe(3);
    binding.setExternalValue('5');
    expect(model.getData()).toMatchObject({ a: 1, b: 2 });
    expect(log).toHaveBeenCalledWith(
      'Tried to use twoway binding, but a formatter function is used',
    );
  });

  it('writes what its type has parsed, and raises the errors of the type', () => {
    binding.setType(new Range(), 'string');
    binding.setExternalValue('3-4');
    expect(model.getData()).toMatchObject({ a: 3, b: 4 });
    // Both parts have changed, but the binding does not report what was written through it.
    expect(changed).not.toHaveBeenCalled();

    expect(() => binding.setExternalValue('5')).toThrow(ParseValueException);
    // The refused text is kept in the data state, while the model still has the last good values.
    expect(binding.getDataState()!.getInvalidValue()).toBe('5');
    expect(model.getData()).toMatchObject({ a: 3, b: 4 });
  });

  it('leaves a refused amount in view while its currency is picked', () => {
    const order = { amount: '5', currency: 'PLN' };
    // The copy has equal values, so that the switch of context below is a reason to report by
    // itself.
    model.setData({ order, other: { ...order } });
    binding = bind('amount', 'currency');
    binding.setType(new CurrencyType(), 'string');
    binding.setContext(model.getContext('/order'));
    // Setting the context has been reported already and must not count below.
    changed.mockClear();

    expect(() => binding.setExternalValue('1850,5p')).toThrow(ParseValueException);
    model.setProperty('/order/currency', 'EUR');
    // A report here would make a control replace the refused text with the old amount. The user
    // could then not correct it after picking the currency.
    expect(changed).not.toHaveBeenCalled();

    // Another record makes the refused text meaningless, so this is reported although amount and
    // currency might look the same.
    binding.setContext(model.getContext('/other'));
    expect(changed).toHaveBeenCalledOnce();
  });

  it('shows the time zone that is picked in place of one that was refused', () => {
    model.setData({ moment: new Date(0), zone: 'Europe/Stockholm' });
    binding = bind('/moment', '/zone');
    // Without date and time the zone is all that is shown, so a newly picked one replaces the
    // refused text. This is the opposite of the amount above.
    binding.setType(new DateTimeWithTimezone({ showDate: false, showTime: false }), 'string');
    changed.mockClear();

    expect(() => binding.setExternalValue('Europe/Stokholm')).toThrow(ParseValueException);
    model.setProperty('/zone', 'Europe/Berlin');
    expect(changed).toHaveBeenCalledOnce();
  });

  it('writes a late result below the context that the input was meant for', async () => {
    binding = bind('a', 'b');
    binding.setType(new Range(), 'string');
    binding.setContext(model.getContext('/row'));
    const written = binding.setExternalValue('later7-8');
    // The context changes while the result is pending. The values must still go to "/row", and the
    // a and b at the top keep their 1 and 2.
    binding.setContext(model.getContext('/'));
    await written;
    expect(model.getData()).toMatchObject({ a: 1, b: 2, row: { a: 7, b: 8 } });
  });

  it('reports one change for a new context, and none when nothing differs', () => {
    binding = bind('a', 'b');
    // Both parts get new values, but the listener hears of it once. The check that follows finds
    // no difference, and only the forced one reports again.
    binding.setContext(model.getContext('/row'));
    binding.checkUpdate(false);
    expect(changed).toHaveBeenCalledOnce();
    binding.checkUpdate(true);
    expect(changed).toHaveBeenCalledTimes(2);
  });

  it('reports one change for new data, however many of its parts that concerns', () => {
    model.setData({ a: 7, b: 8 });
    expect(changed).toHaveBeenCalledOnce();
    expect(binding.getExternalValue()).toBe('7 8');

    // The values are the same as before, so it is the force that causes the second report, again
    // one for both parts.
    model.refresh(true);
    expect(changed).toHaveBeenCalledTimes(2);
  });

  it('stops with the first of several models', () => {
    const other = new JSONModel({ x: 1 });
    // The parts belong to two models, with a fixed text between them that has none.
    binding = new CompositeBinding([
      model.bindProperty('/a'),
      new StaticBinding('|'),
      other.bindProperty('/x'),
    ]);
    let changes = 0;
    binding.attachChange(() => {
      changes += 1;
    });
    expect(binding.getExternalValue()).toBe('1 | 1');
    // One destroyed model silences the whole binding, even for changes in the model that lives on.
    other.destroy();
    model.setProperty('/a', 2);
    expect(changes).toBe(0);
  });

  it('takes composite types only, and those with one kind of values', () => {
    expect(() => binding.setType({} as any)).toThrow(
      'Only CompositeType can be used as type for composite bindings!',
    );
    const greedy = new Range();
    // A type may ask for raw or for internal values, but not for both.
    greedy.bUseRawValues = true;
    greedy.bUseInternalValues = true;
    expect(() => binding.setType(greedy)).toThrow("both 'bUseRawValues' & 'bUseInternalValues'");
    // The flags are taken over before the check throws, so the binding keeps them despite the
    // error.
    expect(binding.bRawValues).toBe(true);
  });

  it('shows the messages of its parts', () => {
    const shown = vi.fn();
    binding.attachDataStateChange(shown as any);
    const message = new Message({ message: 'wrong' });
    // The message concerns only the second part, and the composite still has to report and show
    // it.
    model.setMessages({ '/b': [message] });
    expect(shown).toHaveBeenCalled();
    expect(binding.getDataState()!.getMessages()).toEqual([message]);
  });

  it('leaves nothing behind', () => {
    // The parts were registered with the model as well, so destroying the composite has to release
    // them too.
    binding.destroy();
    expect(model.getBindings()).toEqual([]);
  });
});
