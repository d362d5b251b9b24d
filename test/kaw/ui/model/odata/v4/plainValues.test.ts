/** Values whose types the protocol writes as a text or a number, though no control has a format for them. */
import { expect, it } from 'vitest';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataContextBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataContextBinding.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

const ORDER = { ID: '1', State: 'New', Code: 'A1', Weight: 7, Wait: 'PT2H', Tags: ['a', 'b'] };
/**
 * Saving changes the order, so a test starts from a copy and leaves `ORDER` as it is. The copy is
 * shallow: `Tags` remains the same array.
 */
const open = () => openOrders([{ ...ORDER }], { autoExpandSelect: true });
/**
 * The rows are bare texts without properties, so `{}` binds the input to the row itself.
 */
const createList = (path: string) =>
  new VBox({ items: { path, template: new Input({ value: '{}' }) } });
const shown = (box: VBox) => box.getItems().map((item) => (item as Input).getValue());

it('are shown, and saved in the same form', async () => {
  const { model, store } = open();
  const names = ['State', 'Code', 'Weight', 'Wait'];
  const fields = new VBox({ items: names.map((name) => new Input({ value: `{${name}}` })) });
  const tags = createList('Tags');
  const form = new VBox({ models: model, items: [fields, tags] });
  form.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  expect([shown(fields), shown(tags)]).toEqual([
    ['New', 'A1', '7', 'PT2H'],
    ['a', 'b'],
  ]);

  // The texts go to the fields in the order of `names`. The service refuses `too long`, so `Code`
  // stays `A1`, while the text `8` has to be stored as the number 8 and the empty text as null.
  ['Sent', 'too long', '8', ''].forEach((text, index) => {
    (fields.getItems()[index] as Input).setValue(text);
  });
  await platform.flush();
  expect(store.orders[0]).toMatchObject({ State: 'Sent', Code: 'A1', Weight: 8, Wait: null });
  form.destroy();
});

it('are shown when a function answers them', async () => {
  const { model, operations } = open();
  operations.NextState = () => ({ json: { value: 'Sent' } });
  operations.TopTags = () => ({ json: { value: ['x', 'y'] } });
  // The `(...)` defers the call, so there is a result to bind to just after `invoke` has settled.
  const call = async (name: string) => {
    const binding = model.bindContext(`/${name}(...)`) as ODataContextBinding;
    await binding.invoke();
    return binding.getBoundContext()!;
  };
  // A function that returns a single value or a collection of them wraps it in `value`, hence the
  // binding to that name.
  const field = new Input({ models: model, value: '{value}' });
  field.setBindingContext(await call('NextState'));
  const list = createList('value').setModel(model);
  list.setBindingContext(await call('TopTags'));
  await platform.flush();
  expect([field.getValue(), shown(list)]).toEqual(['Sent', ['x', 'y']]);
  field.destroy();
  list.destroy();
});

it('can be keys, and be searched for', async () => {
  const { model, operations, urls } = open();
  const row = { State: 'New', Code: 'A1', Text: 'Fresh' };
  operations.StateTexts = () => ({ json: { value: [row] } });
  const filters = [new Filter('State', 'EQ', 'New'), new Filter('Code', 'EQ', 'A1')];
  const [context] = await model.bindList('/StateTexts', null, [], filters).requestContexts();
  // An enumeration member needs its qualified type before the quoted name, a plain text just the
  // quotes. The filter must follow the same rule as the key.
  expect((context as Context).getPath()).toBe("/StateTexts(State=example.State'New',Code='A1')");
  expect(urls().join()).toContain("$filter=State eq example.State'New' and Code eq 'A1'");
});
