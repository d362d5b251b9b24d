/*
 * Binds managed objects to JSON models and checks what arrives at either end. Values travel from
 * the model through a type or formatter into a property; for inputs they go back from the setter
 * through parsing and validation into the model, with the events recorded on the way. Contexts and
 * models are handed down from parents to nested items, and aggregations are filled from templates
 * or factories. The objects under test are mostly of one small item class that can contain itself,
 * and two types defined here convert amounts, one of them together with a unit.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import { Element } from '../../../../src/kaw/ui/core/Element.ts';
import { CompositeType } from '../../../../src/kaw/ui/model/CompositeType.ts';
import { FormatException } from '../../../../src/kaw/ui/model/FormatException.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { ParseValueException } from '../../../../src/kaw/ui/model/ParseValueException.ts';
import { SimpleType } from '../../../../src/kaw/ui/model/SimpleType.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { ValidateValueException } from '../../../../src/kaw/ui/model/ValidateValueException.ts';

/**
 * The class is built at runtime, and accessors such as getText, bindItems and setContent follow
 * from the metadata, hence the any. Both aggregations take the class itself, so items can be
 * nested to any depth.
 */
const Item: any = (ManagedObject as any).extend('test.Item', {
  metadata: {
    properties: {
      text: 'string',
      count: { type: 'int', defaultValue: 0 },
      value: 'any',
      list: 'string[]',
    },
    defaultAggregation: 'items',
    aggregations: {
      items: { type: 'test.Item', bindable: true },
      content: { type: 'test.Item', multiple: false },
    },
  },
});

/** Shows numbers with two decimals, and takes back positive ones only. */
class Amount extends SimpleType {
  formatValue(value: any): any {
    if (typeof value !== 'number') {
      // The tests for values that cannot be shown rely on this exception: a text such as 'many' in
      // the model ends here.
      throw new FormatException('no number');
    }
    return value.toFixed(2);
  }

  parseValue(text: any): any {
    // Number('') is 0, so an empty text is read as 0 and not refused.
    if (Number.isNaN(Number(text))) {
      throw new ParseValueException('unreadable');
    }
    return Number(text);
  }

  validateValue(value: any): void {
    // Zero passes; only values below it are refused.
    if (value < 0) {
      throw new ValidateValueException('negative');
    }
  }
}

/**
 * Joins and splits texts only. The parts convert themselves: '2 lb' becomes ['2', 'lb'], and the
 * type of the first part then turns '2' into the number 2.
 */
class AmountWithUnit extends CompositeType {
  formatValue([amount, unit]: any[]): string {
    return `${amount} ${unit}`;
  }

  parseValue(text: any): any[] {
    return text.split(' ');
  }

  validateValue(): void {}
}

function texts(parent: any): string[] {
  return parent.getItems().map((item: any) => item.getText());
}

describe('bound properties', () => {
  it('have their value when the binding call returns, one model after the other', () => {
    const item = new Item();
    for (const name of ['first', 'second']) {
      // The item is used for both rounds, so what the first one bound has to go before the second
      // model comes. The result must then show nothing of 'first'.
      item.unbindProperty('text');
      item.unbindObject();
      item.setModel(new JSONModel({ name, amount: 1.5 }));
      item.bindObject('/');
      item.bindProperty('text', {
        parts: [{ path: 'name' }, { path: 'amount', type: new Amount() }, { value: '!' }],
        // The formatter gets what the types have made of the parts, so 1.5 arrives as '1.50', and
        // the fixed value '!' comes as the third argument.
        formatter: (a: string, b: string, c: string) => `${a} ${b}${c}`,
      });
      expect(item.getText()).toBe(`${name} 1.50!`);
    }
  });

  it('show typed values within a text', () => {
    const models = new JSONModel({ price: 5, currency: 'EUR' });
    const type = "'kaw.ui.model.type.Currency', formatOptions: {showMeasure: false}";
    // A composite binding sits inside a longer text here. With showMeasure off the type gives just
    // '5.00', and the currency is appended by the second binding.
    const item = new Item({
      models,
      text: `Pay {parts: ['/price', '/currency'], type: ${type}} {/currency}`,
    });
    expect(item.getText()).toBe('Pay 5.00 EUR');
  });

  it('take settings with bindings, expressions and escaped text', () => {
    // The key "undefined" stands for the default model, which paths without a prefix use. The
    // expression gives 2 * 3 = 6 as a number, fit for the int property, while the escaped braces
    // stay plain text.
    const item = new Item({
      models: { undefined: new JSONModel({ a: 2 }), m: new JSONModel({ b: 3 }) },
      text: '{/a} of {m>/b}',
      count: '{= ${/a} * ${m>/b} }',
      value: '\\{/a\\}',
    });
    expect([item.getText(), item.getCount(), item.getValue()]).toEqual(['2 of 3', 6, '{/a}']);
  });

  it.each([
    { path: '/n', type: new Amount() },
    { parts: ['/n'], type: new Amount() },
    { parts: [{ path: '/n', type: new Amount() }] },
    {
      path: '/n',
      type: 'kaw.ui.model.type.Float',
      formatOptions: { minFractionDigits: 2 },
    },
  ])('are converted by their type, wherever the record has it (%#)', (info) => {
    const item = new Item({ models: new JSONModel({ n: 1.5 }) });
    // The type may sit on the record, beside a list with one part, on the part itself, or be given
    // by name with options. Each way 1.5 has to become '1.50'.
    item.bindProperty('text', info);
    expect(item.getText()).toBe('1.50');
  });

  it('arise when the model arrives at an ancestor, and go with it', () => {
    const parent = new Item();
    const item = new Item({ text: '{/name}' });
    // The bound item lies two levels below the parent, so the model has to be handed on through an
    // item that has no bindings of its own.
    parent.setContent(new Item({ content: item }));
    expect(item.getText()).toBe('');

    const model = new JSONModel({ name: 'x' });
    parent.setModel(model);
    expect(item.getText()).toBe('x');

    parent.setModel(null);
    // The binding object goes and the old model keeps no reference to it, but the item remembers
    // how it was bound. That is why the next model brings the value back without another
    // bindProperty.
    expect(item.getBinding('text')).toBeUndefined();
    expect(model.getBindings()).toEqual([]);
    parent.setModel(new JSONModel({ name: 'y' }));
    expect(item.getText()).toBe('y');
  });

  it('start from the entry of an object binding, their own or that of a parent', () => {
    const model = new JSONModel({ a: { b: { name: 'deep' } }, c: { b: { name: 'other' } } });
    // The paths add up: 'b' is resolved against the parent's '/a' and 'name' against the result,
    // which gives /a/b/name. When the parent moves to /c, the item follows to /c/b/name.
    const item = new Item({ text: '{name}', objectBindings: 'b' });
    const parent = new Item({ models: model, content: item, objectBindings: '/a' });
    const changes = vi.fn();
    item.attachModelContextChange(changes);

    expect(item.getText()).toBe('deep');
    parent.bindObject('/c');
    expect(item.getText()).toBe('other');

    // Moving the parent has fired the event already. Those calls are dropped, so that what is
    // checked is setting the context the item has anyway, which must not fire.
    changes.mockClear();
    item.setElementBindingContext(item.getBindingContext());
    expect(changes).not.toHaveBeenCalled();
    parent.setModel(new JSONModel({ c: { b: { name: 'new' } } }));
    expect(item.getText()).toBe('new');
    // Without the parent's entry the relative 'b' leads nowhere, so the text falls back to its
    // default.
    parent.unbindObject();
    expect(item.getText()).toBe('');
  });

  it('go with their model, and leave those of other models alone', () => {
    const models = { undefined: new JSONModel({ a: { x: 1 } }), m: new JSONModel({ y: 2 }) };
    const item = new Item({ models, objectBindings: '/a', text: '{x}', count: '{m>/y}' });
    // Removes the default model only. The object binding and the text depend on it and go; the
    // count belongs to model m and still follows the write below.
    item.setModel(null);

    expect(item.getObjectBinding()).toBeUndefined();
    expect(item.getBinding('text')).toBeUndefined();
    expect(item.getBindingContext()).toBeUndefined();
    models.m.setProperty('/y', 3);
    expect(item.getCount()).toBe(3);
  });

  it('wait while suspended, as lists and object bindings do', () => {
    const model = new JSONModel({ a: { name: 'x', rows: [{ name: 'y' }] } });
    const item = new Item({ models: model });
    item.bindObject({ path: '/a', suspended: true });
    item.bindProperty('text', { parts: ['/a/name', '/a/rows/length'], suspended: true });
    item.bindItems({ path: '/a/rows', template: new Item({ text: '{name}' }), suspended: true });
    // While suspended, none of the three has read anything: there is no context, the text has its
    // default and no child exists.
    expect([item.getBindingContext(), item.getText(), texts(item)]).toEqual([undefined, '', []]);

    // Sorting would normally refresh the list. On a suspended binding it must not create children
    // early.
    item.getBinding('items').sort(new Sorter('name'));
    expect(texts(item)).toEqual([]);
    item.getObjectBinding().resume();
    item.getBinding('text').resume();
    item.getBinding('items').resume();
    expect(item.getBindingContext().getPath()).toBe('/a');
    // The 1 in 'x 1' is the length of the rows array, read through the path as if it were a
    // member.
    expect([item.getText(), texts(item)]).toEqual(['x 1', ['y']]);
  });

  it('read once in one-time mode', () => {
    const model = new JSONModel({ a: 1 });
    // The expressions with ':=' are read once, while {/b} inside the text stays live. /b doesn't
    // exist yet at this point.
    const item = new Item({ models: model, text: '{:= ${/a} } of {/b}', value: '{:= ${/b} }' });
    for (const b of [2, 3]) {
      model.setData({ a: b, b });
    }
    // the data of the second came later
    expect([item.getText(), item.getValue()]).toEqual(['1 of 3', 2]);
  });

  it('wait in one-time mode until there is a value', () => {
    const model = new JSONModel({ name: null });
    const item = new Item({ models: model, text: { path: '/name', mode: 'OneTime' } });
    for (const [name, shown] of [
      [null, ''],
      ['first', 'first'],
      ['second', 'first'],
    ]) {
      // A null doesn't use up the single reading. 'first' does, so 'second' is no longer taken
      // over.
      model.setProperty('/name', name);
      expect(item.getText()).toBe(shown);
    }
  });

  it('follow their context, also where the values are the same or were written over', () => {
    const model = new JSONModel({ rows: [{ a: 'x' }, { a: 'x' }], b: 'y' });
    const item = new Item({ models: model, bindingContexts: model.getContext('/rows/0') });
    item.bindProperty('text', { parts: ['a', '/b'] });
    item.bindProperty('value', {
      parts: ['a', '/b'],
      // The result depends on the context alone, so it is right only if the formatter runs again
      // when the context changes.
      formatter(this: any) {
        return this.getBindingContext().getPath();
      },
    });
    // Without a type or formatter the input is split at the space: 'p' goes to the first row and
    // 'q' to /b. After the move the second row gives its own 'x' beside the shared 'q'.
    item.setText('p q');

    item.setBindingContext(model.getContext('/rows/1'));
    expect([item.getText(), item.getValue()]).toEqual(['x q', '/rows/1']);
  });

  it.each([
    ['has a value', () => 'first'],
    ['fails', () => Promise.reject(new FormatException('unknown'))],
  ])('keep the value of the present record when the former one %s at last', async (_, answer) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A placeholder until the promise below hands out its resolve function; the answer is held
    // back until the item has moved to the second record.
    let answerFirst = (_value: unknown) => {};
    const first = new Promise((resolve) => {
      answerFirst = resolve;
    });
    const item = new Item({ models: new JSONModel([{ name: first }, { name: 'second' }]) });
    item.bindProperty('text', 'name').bindObject('/0').bindObject('/1');
    // Resolving with a rejected promise makes the first one reject too, so the same line serves
    // both cases.
    answerFirst(answer());
    // A timer runs after the pending promise callbacks, so a late answer would have shown itself
    // by now.
    await new Promise((resolve) => setTimeout(resolve));
    expect(item.getText()).toBe('second');
  });
});

describe('inputs', () => {
  let model: JSONModel;
  let item: any;
  let events: [string, Record<string, any>][];
  let writes: unknown[];

  beforeEach(() => {
    model = new JSONModel({ amount: 1, unit: 'kg' });
    item = new Item({ models: model });
    events = [];
    writes = [];
    // Collects what bindings write to the model. Direct calls of setProperty on the model don't
    // appear here, as the first test below relies on.
    model.attachPropertyChange((event) => writes.push(event.getParameter('value')));
    for (const name of ['formatError', 'parseError', 'validationError', 'validationSuccess']) {
      item.attachEvent(name, (event: any) => events.push([name, event.getParameters()]));
    }
  });

  it('are written once, and come back as the type has normalised them', () => {
    item.bindProperty('text', { path: '/amount', type: new Amount() });
    // The text is parsed to 2.5, validated, written, and then shown as '2.50'. That last step sets
    // the property again and must not count as a second input, so there is just one write and one
    // success event.
    item.setText('2.5');

    expect(model.getProperty('/amount')).toBe(2.5);
    expect(item.getText()).toBe('2.50');
    expect(writes).toEqual([2.5]);
    expect(events).toEqual([
      ['validationSuccess', expect.objectContaining({ property: 'text', newValue: '2.5' })],
    ]);

    model.setProperty('/amount', 4);
    expect(item.getText()).toBe('4.00');
    expect(writes).toEqual([2.5]);
  });

  it.each([
    ['parseError', 'x', 'unreadable'],
    ['validationError', '-1', 'negative'],
  ])('end in %s and leave the model alone', (event, input, message) => {
    item.bindProperty('text', { path: '/amount', type: new Amount() });
    item.setText(input);

    // Just one event is expected: an input that cannot be parsed isn't validated, and neither
    // failure is followed by a success.
    expect(events).toEqual([[event, expect.objectContaining({ newValue: input, message })]]);
    expect(model.getProperty('/amount')).toBe(1);
    // The refused text stays visible, so the user can correct it, and the data state holds it as
    // invalid until the model supplies a new value.
    expect(item.getText()).toBe(input);
    expect(item.getBinding('text').getDataState().getInvalidValue()).toBe(input);
    model.setProperty('/amount', 2);
    expect(item.getBinding('text').getDataState().getInvalidValue()).toBeUndefined();
  });

  it('reach the parts of a composite', () => {
    item.bindProperty('text', {
      parts: [{ path: '/amount', type: new Amount() }, '/unit'],
      type: new AmountWithUnit(),
    });
    expect(item.getText()).toBe('1.00 kg');
    // The binding holds the raw model values here, not '1.00' as the part's type shows it.
    expect(item.getBinding('text').aValues).toEqual([1, 'kg']);
    // The composite splits the text, the part's type turns '2' into 2, and each part is written
    // once, in the order of the parts. Formatting then gives '2.00 lb'.
    item.setText('2 lb');

    expect(model.getData()).toEqual({ amount: 2, unit: 'lb' });
    expect(item.getText()).toBe('2.00 lb');
    expect(writes).toEqual([2, 'lb']);
  });

  it('stay in the control without a two-way binding', () => {
    item.bindProperty('text', { path: '/unit', mode: 'OneWay' });
    // A formatter works in one direction only: the 1 is shown as 2, but the 5 set below cannot be
    // turned back into an amount and stays in the item.
    item.bindProperty('count', '/amount', (amount: number) => amount * 2);
    item.setText('g');
    item.setCount(5);

    expect(model.getData()).toEqual({ amount: 1, unit: 'kg' });
    expect([item.getText(), item.getCount()]).toEqual(['g', 5]);
  });

  it('are refused where a formatter has joined several values, which then come back', () => {
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    item.bindProperty('text', {
      parts: ['/amount', '/unit'],
      formatter: (amount: number, unit: string) => `${amount} ${unit}`,
    });
    // A joined text cannot be taken apart by a formatter. The input is therefore dropped with a
    // single warning and the property returns to what the model gives.
    item.setText('2 lb');

    expect(item.getText()).toBe('1 kg');
    expect(writes).toEqual([]);
    expect(log).toHaveBeenCalledOnce();
  });

  it('can be written again after a setter has failed', () => {
    item.bindProperty('count', '/amount');
    // The error reaches whoever changed the model. The failed update must leave nothing behind
    // that makes the binding ignore later inputs, or the 3 below would not be written.
    expect(() => model.setProperty('/amount', 'no number')).toThrow('not valid');
    item.setCount(3);
    expect(model.getProperty('/amount')).toBe(3);
  });

  it('are kept from nobody by one that fails', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const rows = new JSONModel({ rows: [{ name: 'a' }] });
    const formatter = (name: string) => {
      if (name.startsWith('bad')) {
        throw new Error(name);
      }
      return name;
    };
    const list = new Item({
      models: rows,
      items: { path: '/rows', template: new Item({ text: { path: 'name', formatter } }) },
    });
    const last = new Item({ models: rows, text: '{/rows/0/name}' });

    const names = ['bad 1', 'b', 'bad 2', 'c'].map((name) => ({ name }));
    // Two rows fail here. The caller gets one error, 'bad 2', and the other goes to the log, so
    // neither is lost.
    expect(() => rows.setProperty('/rows', names)).toThrow('bad 2');
    // Each failing row shows its default, and the rows after it are still filled. The same holds
    // for the item outside the list, whose binding was made later.
    expect(list.getItems().map((row: any) => row.getText())).toEqual(['', 'b', '', 'c']);
    expect(last.getText()).toBe('bad 1');
    expect(log).toHaveBeenCalledOnce();
  });

  it('report a value that cannot be shown, and show the default instead', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    item.bindProperty('text', { path: '/amount', type: new Amount() });
    model.setProperty('/amount', 'many');

    // The event names the text shown before, '1.00', not the raw 1. The property then takes its
    // default while the model keeps 'many'.
    expect(events).toEqual([
      ['formatError', expect.objectContaining({ newValue: 'many', oldValue: '1.00' })],
    ]);
    expect(item.getText()).toBe('');
    expect(model.getProperty('/amount')).toBe('many');
    expect(log).toHaveBeenCalledOnce();
  });

  it('show the default in place of the former record where the new one has no valid value', () => {
    const records = new JSONModel([{ count: 5 }, { count: 'many' }]);
    item.setModel(records, 'records').bindObject('records>/0');
    item.bindProperty('count', { path: 'records>count', mode: 'TwoWay' });
    expect(item.getCount()).toBe(5);

    // The int property rejects 'many' and the caller hears of it. Still, the 5 must not stay, as
    // it would pass for a value of the second record.
    expect(() => item.bindObject('records>/1')).toThrow('"many"');
    expect(item.getCount()).toBe(0);
    // The binding is two-way, so resetting the property to 0 could flow back and overwrite the
    // record. It must not.
    expect(records.getProperty('/1/count')).toBe('many');
  });
});

describe('bound aggregations', () => {
  // The group is the first letter of the name, so 'a1' and 'a2' both belong to 'a'.
  const rows = (...names: string[]) => names.map((name) => ({ name, group: name[0] }));

  it('keep their children when entries are replaced or removed', () => {
    const model = new JSONModel({ rows: rows('a', 'b', 'c') });
    const list = new Item('list', { models: model });
    list.bindItems('/rows', new Item({ text: '{name}' }));
    const before = list.getItems();
    expect(texts(list)).toEqual(['a', 'b', 'c']);

    // Children are reused by position: the first one shows 'x' from now on, the second stays as it
    // was, and the third has no entry left and is destroyed.
    model.setProperty('/rows', rows('x', 'b'));

    expect(texts(list)).toEqual(['x', 'b']);
    expect(list.getItems()).toEqual(before.slice(0, 2));
    expect(before[2].isDestroyed()).toBe(true);
    list.destroy();
    // The bindings of the children have to be released along with that of the list.
    expect(model.getBindings()).toEqual([]);
  });

  it('of a copy are made from its own template', () => {
    const model = new JSONModel({ rows: rows('a') });
    const list = new Item({ models: model });
    const template = new Item({ text: '{name}' });
    // A template that isn't shareable belongs to its list and is destroyed with it. The copy has
    // to hold one of its own, or it could not make the row for 'b' after the list is gone.
    list.bindItems({ path: '/rows', template, templateShareable: false });
    const copy = list.clone();
    list.destroy();

    model.setProperty('/rows', rows('a', 'b'));
    expect(texts(copy)).toEqual(['a', 'b']);
  });

  it('within rows share a template, which stays in use when rows go', () => {
    const warning = vi.spyOn(Log, 'warning');
    const model = new JSONModel({ rows: [{ cells: rows('a') }, { cells: rows('b', 'c') }] });
    const cell = new Item({ text: '{name}' });
    const row = new Item({ items: { path: 'cells', template: cell } });
    const list = new Item({ models: model, items: { path: '/rows', template: row } });

    // The second row is destroyed here. It must not take the cell template along, because the next
    // line needs it for a new second row.
    model.setProperty('/rows', [{ cells: rows('d') }]);
    model.setProperty('/rows', [{ cells: rows('d') }, { cells: rows('e') }]);
    expect(list.getItems().map(texts)).toEqual([['d'], ['e']]);
    expect(warning).not.toHaveBeenCalled();
  });

  it('follow a list of differences', () => {
    const model = new JSONModel({ rows: rows('a', 'b', 'c') });
    const list = new Item({ models: model });
    // Has to be set before binding, so that the list asks for differences from the start. The key
    // tells which entries are the same: from a, b, c to n, a, c, d the children of a and c stay, b
    // goes, n and d are new.
    list.bUseExtendedChangeDetection = true;
    list.bindItems({ path: '/rows', key: 'name', template: new Item({ text: '{name}' }) });
    const [a, b, c] = list.getItems();

    model.setProperty('/rows', rows('n', 'a', 'c', 'd'));

    expect(texts(list)).toEqual(['n', 'a', 'c', 'd']);
    expect(list.getItems()[1]).toBe(a);
    expect(list.getItems()[2]).toBe(c);
    expect(b.isDestroyed()).toBe(true);
  });

  it('have a header before each group', () => {
    const groups: unknown[] = [];
    const model = new JSONModel({ rows: rows('a1', 'a2', 'b1') });
    const list = new Item({ models: model });
    // Takes the place of the default way to add a header, so it has to insert the header itself
    // besides noting the key.
    list.addItemGroup = (group: any, header: any) => {
      groups.push(group.key);
      list.addItem(header);
    };
    list.bindItems({
      path: '/rows',
      sorter: new Sorter('name', false, (context: any) => context.getProperty('group')),
      template: new Item({ text: '{name}' }),
      groupHeaderFactory: (group: any) => new Item({ text: group.key.toUpperCase() }),
    });

    expect(texts(list)).toEqual(['A', 'a1', 'a2', 'B', 'b1']);
    expect(groups).toEqual(['a', 'b']);
    // The new sorter doesn't group, so the headers must disappear and not be left among the rows.
    list.getBinding('items').sort(new Sorter('name', true));
    expect(texts(list)).toEqual(['b1', 'a2', 'a1']);
  });

  it.each([true, false])('are all there but one that cannot be made (differences: %s)', (diff) => {
    const model = new JSONModel({ rows: rows('a', 'bad', 'c') });
    const list = new Item({ models: model });
    list.bUseExtendedChangeDetection = diff;
    const bind = () =>
      list.bindItems('/rows', (_id: string, context: any) => {
        const text = context.getProperty('name');
        if (text === 'bad') {
          throw new Error(text);
        }
        return new Item({ text });
      });
    // The error is thrown only after the other entries have been made, so 'c' exists although
    // 'bad' came before it.
    expect(bind).toThrow('bad');
    expect(texts(list)).toEqual(['a', 'c']);
    model.setProperty('/rows', rows('a', 'b', 'c'));
    // The gap left by the failed entry must not shift the others: the list has to make a child for
    // 'b' between the two.
    expect(texts(list)).toEqual(['a', 'b', 'c']);
  });

  it('are those of the new entries when another model comes', () => {
    const model = (...names: string[]) => new JSONModel({ rows: rows(...names) });
    const list = new Item({
      models: model('a', 'b'),
      items: { path: '/rows', template: new Item({ text: '{name}' }) },
    });
    list.addItemGroup = () => list.addItem(new Item({ text: 'header' }));
    // This sorter is given to the binding alone, not to the record it was made from. The binding
    // for the next model therefore starts without it, and no header may be left or be reused as an
    // entry.
    list.getBinding('items').sort(new Sorter('name', false, true));
    list.setModel(model('c', 'd'));
    expect(texts(list)).toEqual(['c', 'd']);

    const made = new Item({ models: model('a', 'b') });
    // Here the texts are fixed when the factory runs. Children of the old model would keep showing
    // 'a' and 'b', so they have to be made again.
    made.bUseExtendedChangeDetection = true;
    made.bindItems(
      '/rows',
      (_id: string, context: any) => new Item({ text: context.getProperty('name') }),
    );
    made.setModel(model('c', 'd'));
    expect(texts(made)).toEqual(['c', 'd']);
  });

  it('are made anew by a factory, which gets id and context', () => {
    const model = new JSONModel({ rows: rows('a', 'b') });
    const list = new Item('made', { models: model });
    const ids: string[] = [];
    list.bindItems('/rows', (id: string, context: any) => {
      ids.push(id);
      return new Item({ text: context.getPath() });
    });
    const [first] = list.getItems();
    // Without a list of differences the children of a factory aren't reused, since it might build
    // something else for each entry. Adding 'c' replaces the first two as well.
    model.setProperty('/rows', rows('a', 'b', 'c'));

    expect(texts(list)).toEqual(['/rows/0', '/rows/1', '/rows/2']);
    expect(first.isDestroyed()).toBe(true);
    expect(ids.slice(0, 2)).toEqual(['made-0', 'made-1']);
  });

  it('move on to new contexts where no differences are known, also those of a factory', () => {
    const model = new JSONModel({ rows: [{ name: 'a' }], others: [{ name: 'b' }] });
    const list = new Item({ models: model });
    list.bUseExtendedChangeDetection = true;
    list.bindItems('/rows', () => new Item({ text: '{name}' }));
    const [child] = list.getItems();

    // The plain array carries no differences. The existing child is then moved to the new context,
    // and its bound text changes from 'a' to 'b'.
    list.getBinding('items').getContexts = () => [model.getContext('/others/0')];
    list.updateAggregation('items');
    expect(list.getItems()[0]).toBe(child);
    expect(texts(list)).toEqual(['b']);
  });

  it('nest the entries of a tree', () => {
    // elements, whose ids have to differ
    const Tree: any = Element.extend('test.Tree', {
      metadata: {
        properties: { text: 'string' },
        aggregations: { items: { type: 'test.Tree', bindable: true } },
      },
      // Makes bindItems create a tree binding. The members of /root become the first level, here
      // just a, and its kids become the children of that item.
      isTreeBinding: () => true,
    });
    const tree = new Tree({
      models: new JSONModel({ root: { a: { n: 'a', kids: [{ n: 'a1' }, { n: 'a2' }] } } }),
    });
    tree.bindItems('/root', new Tree({ text: '{n}' }));

    expect(texts(tree)).toEqual(['a']);
    expect(texts(tree.getItems()[0])).toEqual(['a1', 'a2']);
  });
});

describe('an object that leaves its entry', () => {
  const create = () =>
    new Item({
      models: new JSONModel({ a: { name: 'a' }, b: { name: 'b' } }),
      objectBindings: '/a',
      content: new Item({ text: '{name}' }),
    });

  // In the first two cases the item has lost its context, but the child hasn't been told and keeps
  // 'a'. A relative path without a parent context is passed on as no entry, so there the child
  // falls back to its default.
  it.each([
    ['unbound in silence', (item: any) => item.unbindObject(undefined, true), 'a'],
    ['bound and suspended', (item: any) => item.bindObject({ path: '/b', suspended: true }), 'a'],
    ['bound to nowhere', (item: any) => item.bindObject('relative'), ''],
  ])('has no context when it is %s', (_way, leave, childText) => {
    const item = create();
    leave(item);
    expect(item.getBindingContext()).toBeUndefined();
    expect(item.getContent().getText()).toBe(childText);
  });
});

it('tells the field help of each composite, and of single parts only for their model', () => {
  const model = new JSONModel({});
  const item = new Item({ models: model, text: '{/a} {/b}', value: '{/a}' });
  item.updateFieldHelp = vi.fn();
  item.setBindingContext(model.getContext('/'), 'other');
  // The context belongs to a model that neither property uses. The composite is told nevertheless,
  // while the single binding of the value is skipped.
  expect(item.updateFieldHelp.mock.calls).toEqual([['text']]);
});

it('reports an input before the form that its type gives to it', () => {
  const text = { path: '/amount', type: new Amount() };
  const item = new Item({ models: new JSONModel({ amount: 1 }), text });
  const values: string[] = [];
  item.attachEvent('_change', (event: any) => values.push(event.getParameter('newValue')));
  item.setText('2.5');
  // One input causes two events, first with the raw text and then with the text the type has made
  // of the 2.5. Listeners see them in this order.
  expect(values).toEqual(['2.5', '2.50']);
});
