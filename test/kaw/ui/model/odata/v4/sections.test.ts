/** Sections of forms and rows that show a part of an entity: a complex value, or what a derived type adds. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { key, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { createRows, METADATA_WITH_ITEMS, openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

type Section = { path: string; parameters?: Record<string, unknown> };

/**
 * With $$ownRequest the section sends a request of its own instead of having its data read by the
 * binding around it.
 */
const OWN_REQUEST = { path: 'Address', parameters: { $$ownRequest: true } };

function createOrders() {
  const [order, rush] = createRows(2);
  return [
    { ...order, Address: { City: 'Rome', Place: { Floor: 1 } } },
    { ...rush, '@odata.type': '#example.RushOrder', Fee: 7, Route: { City: 'Oslo' } },
  ];
}

/**
 * Without a section the box gets no binding of its own, so its field is resolved against whatever
 * surrounds it.
 */
function createSection(section: Section | undefined, field: string) {
  const input = new Input({ value: `{${field}}` });
  const box = new VBox({ items: [input] });
  if (section) {
    box.bindObject(section);
  }
  return { box, input };
}

/**
 * The models here mostly send a change without a submit, so flushing after ENTER is enough to have
 * it saved or refused on return. With the group 'later' it only waits.
 */
async function enter(input: Input, text: string): Promise<void> {
  input.focus();
  (input.getFocusDomRef() as HTMLInputElement).select();
  type(text);
  key('ENTER');
  await platform.flush();
}

/**
 * The entries begin with the request's method, so this leaves out what was merely read.
 */
const changes = (urls: string[]) => urls.filter((url) => !url.startsWith('GET'));

// The id is the order that the form is bound to, and the path says where the value is in the
// stored order. A type name in a section or field is a cast and not part of the data, so it is
// missing from that path.
it.each<[section: Section | undefined, field: string, id: string, path: string]>([
  [{ path: 'Address' }, 'City', '1', 'Address/City'],
  [{ path: 'Address/Place' }, 'Floor', '1', 'Address/Place/Floor'],
  [OWN_REQUEST, 'City', '1', 'Address/City'],
  [{ path: "/Orders('1')/Address" }, 'City', '1', 'Address/City'],
  [{ path: 'example.RushOrder' }, 'Fee', '2', 'Fee'],
  [{ path: "/Orders('2')/example.RushOrder" }, 'Fee', '2', 'Fee'],
  [{ path: 'example.RushOrder/Route' }, 'City', '2', 'Route/City'],
  [undefined, 'example.RushOrder/Fee', '2', 'Fee'],
])(
  'in %j the field %s changes the entity, as the fields around it do',
  async (section, field, id, path) => {
    for (const autoExpandSelect of [true, false]) {
      const { model, store, urls } = openOrders(createOrders(), { autoExpandSelect });
      // Follows the path through the stored order at the time of the call. For id 1 and
      // 'Address/Place/Floor' it goes from orders[0] by way of Address and Place to 1.
      const savedValue = () =>
        path.split('/').reduce<any>((value, name) => value[name], store.orders[Number(id) - 1]);
      const { box, input } = createSection(section, field);
      const note = new Input({ value: '{Note}' });
      const form = new VBox({ models: model, items: [note, box] }).placeAt('content');
      form.bindObject({ path: `/Orders('${id}')` });
      await platform.flush();
      expect(input.getValue()).toBe(String(savedValue()));
      urls();

      await enter(input, '17');
      await enter(note, 'New');
      // The second change of the section comes after the form has saved the note, so the section
      // must know the state which that save left.
      await enter(input, '18');
      expect([String(savedValue()), store.orders[Number(id) - 1]!.Note]).toEqual(['18', 'New']);
      // The three changes go to the order itself, even those made in a section, since a complex
      // value or a cast has no entity of its own to change.
      expect(changes(urls())).toEqual(Array(3).fill(`PATCH Orders('${id}')`));
      form.destroy();
    }
  },
);

it('rows read their sections with the list', async () => {
  const { model, urls } = openOrders(createOrders(), { autoExpandSelect: true });
  const template = new VBox({
    items: [
      createSection({ path: 'Address' }, 'City').box,
      createSection({ path: 'example.RushOrder' }, 'Fee').box,
    ],
  });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const [, url] = urls().join().split('?');
  // Takes the value of the first query option, so '$select=ID,Address/City' becomes a list of two
  // names. It is sorted because the order of the names does not matter.
  expect(url!.split('&')[0]!.split('=')[1]!.split(',').sort()).toEqual([
    'Address/City',
    'ID',
    'example.RushOrder/Fee',
    'example.RushOrder/ID',
  ]);
  list.destroy();
});

it('rows read their parts and the parts of these with the list, however late the metadata come', async () => {
  const Notes = [{ ID: 'n', Text: 'Note of a part' }];
  // In the replacement '$&' stands for the matched text, so the property Place stays and the
  // navigation property is added after it.
  const metadata = METADATA_WITH_ITEMS.replace(
    'Name="Place" Type="Edm.String"/>',
    '$&<NavigationProperty Name="Notes" Type="Collection(example.Item)" ContainsTarget="true"/>',
  );
  const rows = [{ ID: '1', Items: [{ ID: 'a', Text: 'Part', Notes }] }];
  const { model, urls } = openOrders(rows, { autoExpandSelect: true }, metadata);
  // Everything is held from the start, so the metadata are not there yet when the nested lists are
  // created.
  const network = new HeldNetwork(() => 0);
  const text = () => new Input({ value: '{Text}' });
  const notes = new VBox({ items: { path: 'Notes', template: text() } });
  const part = new VBox({ items: [text(), notes] });
  const row = new VBox({ items: { path: 'Items', template: part } });
  const list = new VBox({ models: model, items: { path: '/Orders', template: row } });
  list.placeAt('content');
  // The page waits for answers that the network holds, so both have to run side by side.
  await Promise.all([platform.flush(), network.finish()]);
  const shown = [...document.querySelectorAll('input')].map((field) => field.value);
  // One request has to bring the orders, their parts and the notes of these.
  expect([shown, urls().length]).toEqual([['Part', 'Note of a part'], 1]);
  list.destroy();
});

// The last case has no section but a count, which also cannot be asked for before the row exists
// in the service.
it.each<[section: Section | undefined, field: string]>([
  [{ path: 'Address' }, 'City'],
  [OWN_REQUEST, 'City'],
  [{ path: 'example.RushOrder/Route' }, 'City'],
  [undefined, 'Items/$count'],
])('in a new row the section %j asks for nothing until that is saved', async (section, field) => {
  // The group 'later' keeps the new row unsaved until the batch is submitted by name, which leaves
  // time to look at the requests before that.
  const { model, store, urls } = openOrders(createOrders(), {
    autoExpandSelect: true,
    updateGroupId: 'later',
  });
  const template = createSection(section, field).box;
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  list.placeAt('content');
  await platform.flush();
  (list.getBinding('items') as ODataListBinding).create({ Note: 'New' });
  await platform.flush();
  // The new row is on top of the list, so its field is the first one.
  const input = (list.getItems()[0] as VBox).getItems()[0] as Input;
  // The count is not typed into, it only has to turn up after the save.
  if (section) {
    await enter(input, 'Bonn');
  }
  // '$uid' is how the path of an unsaved row is told here, so no request may contain it.
  expect(urls().filter((url) => url.includes('$uid'))).toEqual([]);

  await model.submitBatch('later');
  await platform.flush();
  expect(input.getValue()).toBe(section ? 'Bonn' : '0');
  const { Address, Route, '@odata.type': type } = store.orders[2]!;
  // A value typed in the cast section has to be saved together with the derived type, or the new
  // order would be a plain one without a Route. In the case of the count Address is undefined,
  // which toEqual treats like a missing property.
  const saved = section?.path.includes('Route')
    ? { Route: { City: 'Bonn' }, type: '#example.RushOrder' }
    : { Address: section && { City: 'Bonn' } };
  expect({ Address, Route, type }).toEqual(saved);
  list.destroy();
});

it('a section of its own can be saved again after a conflict', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store } = openOrders(createOrders(), { autoExpandSelect: true });
  // A second binding reads the same order apart from the section, so both have a state of it.
  const note = new Input({ models: model, value: '{Note}' }).bindObject({ path: "/Orders('1')" });
  const { box, input } = createSection({ path: "/Orders('1')/Address" }, 'City');
  box.setModel(model).placeAt('content');
  await platform.flush();
  // The order changes behind the page's back, so Bonn is refused and Rome stays. The section must
  // then pick up the new state, or Oslo would be refused as well.
  store.touch(store.orders[0]!);
  await enter(input, 'Bonn');
  expect(store.orders[0]!.Address.City).toBe('Rome');
  await enter(input, 'Oslo');
  expect(store.orders[0]!.Address.City).toBe('Oslo');
  box.destroy();
  note.destroy();
});

it('what another user has changed since an independent section was read is not overwritten', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The section may have had no value at all when it was read, which must not make its change pass
  // unchecked.
  for (const Address of [{ City: 'Rome' }, null]) {
    const orders = [{ ...createRows(1)[0], Address }];
    const { model, store, urls } = openOrders(orders, { autoExpandSelect: true });
    const note = new Input({ models: model, value: '{Note}' }).bindObject("/Orders('1')");
    const { box, input } = createSection({ path: "/Orders('1')/Address" }, 'City');
    box.setModel(model).placeAt('content');
    await platform.flush();
    store.orders[0]!.Address = { City: 'Hers' };
    store.touch(store.orders[0]!);
    // Only the form learns of the new state. The section still shows what it read before, so it
    // may not make use of the form's newer knowledge.
    note.getObjectBinding()!.refresh();
    await platform.flush();
    urls();

    await enter(input, 'Mine');
    expect([input.getValue(), store.orders[0]!.Address.City, urls().length]).toEqual([
      'Mine',
      'Hers',
      3,
    ]);
    // After the refusal the user has had the chance to see the other value, so the second try may
    // replace it.
    await enter(input, 'Mine all the same');
    expect(store.orders[0]!.Address.City).toBe('Mine all the same');
    box.destroy();
    note.destroy();
  }
});

it.each([
  ['with a form', ['Address', 'example.RushOrder/Route', '']],
  ['alone', ['Address', 'example.RushOrder/Route']],
])("a user's own changes are no conflict in independent sections %s", async (_how, paths) => {
  const { model, store, urls } = openOrders(createOrders(), { autoExpandSelect: true });
  // An empty path stands for the whole order, so the slash is left out and Note is shown:
  // 'Address' gives "/Orders('2')/Address", the empty one "/Orders('2')".
  const sections = paths.map((path) =>
    createSection({ path: `/Orders('2')${path && '/'}${path}` }, path ? 'City' : 'Note'),
  );
  const page = new VBox({ models: model, items: sections.map(({ box }) => box) });
  page.placeAt('content');
  await platform.flush();
  urls();
  // In the second round each section has to save on top of what the others have saved since its
  // own last change.
  for (const text of ['a', 'b']) {
    for (const { input } of sections) {
      await enter(input, text);
    }
    const { Address, Route, Note } = store.orders[1]!;
    // Without the form there are two paths, so the note is cut off before the comparison.
    expect([Address.City, Route.City, Note].slice(0, paths.length)).toEqual(paths.map(() => text));
  }
  // Three paths make six requests and two make four, all of them changes. A refused change or a
  // section read again would add to these.
  expect(urls()).toEqual(Array(2 * paths.length).fill("PATCH Orders('2')"));
  page.destroy();
});
