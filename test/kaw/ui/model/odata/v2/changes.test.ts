/*
 * Checks how the model lays edits over what it has read, sends them to a scripted service and
 * settles them when the answer comes. Most tests call start(), script answers by method and path,
 * edit, call submit() and let platform.flush() run the traffic. An answer that is a function runs
 * while its request is at the service, which is how edits in the middle of a save are made. Where
 * the order of messages matters, a HeldNetwork holds them and lets them through by count. The
 * results are read from the service's log and requests and from the model's pending changes.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { ZT5Date } from '../../../../../../src/kaw/ui/core/date/ZT5Date.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v2/types.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService, type ServiceRequest } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** A model that has read a product and a category. */
async function start(settings: ODataModelSettings = {}) {
  const service = new ScriptedService(shopMetadata);
  // The tests lean on these values: the etag comes back as if-match, the Price of '1.5' can be
  // compared with '1.50', Size has two parts of which one can change, and the CategoryID of 0 is a
  // key although it is falsy.
  service.answers['GET Products(1)'] = {
    d: service.entity(
      'Products(1)',
      {
        ID: 1,
        Name: 'Hammer',
        Price: '1.5',
        Since: null,
        Opens: null,
        Size: { Width: 1, Height: 2 },
        CategoryID: 0,
      },
      { etag: '"1"' },
    ),
  };
  service.answers['GET Categories(0)'] = {
    d: service.entity('Categories(0)', { ID: 0, Name: 'Tools' }),
  };
  // The settings are spread last, so a test can turn refreshAfterChange on again. With it off, the
  // log stays free of reads that merely follow a save.
  const model = new ODataModel(service.url, { refreshAfterChange: false, ...settings });
  model.read('/Products(1)');
  model.read('/Categories(0)');
  await platform.flush();
  // This empties the very array that the service writes to, so that a test finds in the log what
  // it has caused itself. The list of requests is left as it is, so tests look at its end or
  // search it.
  service.log.length = 0;
  return { service, model };
}

/** What the two callbacks of a submit are called with, one entry a call. */
function submit(model: ODataModel, settings: object = {}) {
  // The array is handed out empty and filled later by the callbacks. A test that finds it empty
  // right after the call knows that the save has not ended yet, and two entries would mean that a
  // caller was told twice.
  const outcomes: [string, any][] = [];
  // The settings come after the two callbacks, so a test can also put its own success in place of
  // the one that records. Nothing is recorded for that outcome then.
  const handle = model.submitChanges({
    success: (data) => outcomes.push(['success', data]),
    error: (error) => outcomes.push(['error', error]),
    ...settings,
  });
  return { outcomes, handle };
}

describe('a change', () => {
  it('that is saved at once and has failed goes out again with the next submit', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, model } = await start();
    // The group 'direct' is not among the deferred ones, so a change of any type goes out without
    // a submit.
    model.setChangeGroups({ '*': { groupId: 'direct' } });
    service.answers['MERGE Products(1)'] = { status: 500 };
    model.setProperty('/Products(1)/Name', 'Saw');
    await platform.flush();
    // The first save has already failed when the loop starts. The submit that gets 500 must leave
    // the change pending, and the one that gets 204 must clear it, which makes three MERGE
    // requests together.
    for (const [status, end] of [
      [500, 'error'],
      [204, 'success'],
    ] as const) {
      service.answers['MERGE Products(1)'] = { status };
      const { outcomes } = submit(model);
      await platform.flush();
      expect(outcomes.map(([name]) => name)).toEqual([end]);
      expect(model.hasPendingChanges()).toBe(end === 'error');
    }
    expect(service.log).toEqual(Array(3).fill('MERGE Products(1)'));
  });

  it('that was to be saved at once has its list read again by the submit, too', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, model } = await start({ refreshAfterChange: true });
    // With no deferred group left, the group that changes belong to by default is sent at once,
    // too.
    model.setDeferredGroups([]);
    service.answers['GET Products/$count'] = { body: '1' };
    service.answers['GET Products'] = { d: [service.entity('Products(1)', { ID: 1 })] };
    const template = new StandardListItem({ title: '{Name}' });
    new List({ models: model, items: { path: '/Products', template } }).placeAt('content');
    await platform.flush();
    // The refused save leaves the change behind, and the log is emptied after it. A count that is
    // read from then on can only come from the submit.
    service.answers['MERGE Products(1)'] = { status: 409 };
    model.setProperty('/Products(1)/Name', 'Saw');
    await platform.flush();
    service.log.length = 0;

    service.answers['MERGE Products(1)'] = { status: 204 };
    submit(model);
    await platform.flush();
    // The list asks for its count when it reads its rows again, so this entry shows that the
    // refresh has happened although the change was first sent without a submit.
    expect(service.log).toContain('GET Products/$count');
  });

  it.each([
    [500, 'error'],
    [204, 'success'],
  ])('that is saved at once and submitted in one go is sent once: %i', async (status, end) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, model } = await start();
    model.setChangeGroups({ '*': { groupId: 'direct' } });
    service.answers['MERGE Products(1)'] = { status };
    // There is no flush between the change and the submit, so the request that the change has
    // started is not answered yet. The submit has to join it: it sends nothing of its own, but
    // ends as that request ends.
    model.setProperty('/Products(1)/Name', 'Saw');
    const { outcomes } = submit(model);
    expect(outcomes).toEqual([]);
    await platform.flush();
    expect([outcomes.map(([name]) => name), service.log]).toEqual([[end], ['MERGE Products(1)']]);
  });

  it('lies over the data until the server has it', async () => {
    const { service, model } = await start();
    // The answer has no body, and its header brings the new version. The second save below must
    // send that as if-match; with '"1"' it would name a version that the server no longer has.
    service.answers['MERGE Products(1)'] = { status: 204, headers: { ETag: '"2"' } };
    model.setProperty('/Products(1)/Name', 'Saw');
    model.setProperty('/Products(1)/Size/Width', 7);

    // Reading gives the merged value, Width 7 beside the untouched Height 2, while the original
    // still has 1 and 2. The pending changes name the Width alone.
    expect(model.getProperty('/Products(1)/Size')).toEqual({ Width: 7, Height: 2 });
    expect(model.getOriginalProperty('/Products(1)/Size')).toEqual({ Width: 1, Height: 2 });
    expect(model.getPendingChanges()).toMatchObject({
      'Products(1)': { Name: 'Saw', Size: { Width: 7 } },
    });

    const { outcomes } = submit(model);
    await platform.flush();
    expect(outcomes.map(([kind]) => kind)).toEqual(['success']);
    expect(model.hasPendingChanges()).toBe(false);
    expect(model.getOriginalProperty('/Products(1)/Name')).toBe('Saw');
    // A complex value is sent whole although one part of it was typed: Size goes with Width 7 and
    // the Height of 2 that was read.
    expect(service.requests.at(-1)).toMatchObject({
      method: 'MERGE',
      headers: { 'if-match': '"1"' },
      data: { Name: 'Saw', Size: { Width: 7, Height: 2 } },
    });

    // With merge off the save becomes a PUT, which replaces the entity. It must therefore carry
    // the values that did not change as well, such as the ID and the Name from the save before.
    model.setProperty('/Products(1)/Price', '2');
    submit(model, { merge: false });
    await platform.flush();
    expect(service.requests.at(-1)).toMatchObject({
      method: 'PUT',
      headers: { 'if-match': '"2"' },
      data: { Name: 'Saw', Price: '2', ID: 1 },
    });
  });

  it('goes with the whole entity, but without links that contradict it', async () => {
    const { service, model } = await start();
    // The product is read together with its category 7. Setting CategoryID to 8 makes the expanded
    // category contradict the key, so a PUT with both would say two things about one link.
    const Category = service.entity('Categories(7)', { ID: 7 });
    const product = service.entity('Products(1)', { ID: 1, CategoryID: 7, Category });
    service.answers['GET Products(1)'] = { d: product };
    model.read('/Products(1)', { urlParameters: { $expand: 'Category' } });
    await platform.flush();
    model.setProperty('/Products(1)/CategoryID', 8);
    submit(model, { merge: false });
    await platform.flush();
    const { data } = service.requests.find(({ method }) => method === 'PUT')!;
    expect([data.ID, data.CategoryID, 'Category' in data]).toEqual([1, 8, false]);
  });

  it('goes alone where the rest of the entity was not read: the server would empty that', async () => {
    const { service, model } = await start();
    const product = service.entity('Products(2)', { ID: 2, Name: 'Saw' });
    service.answers['GET Products(2)'] = { d: product };
    // With $select just ID and Name are known. A PUT of those would clear the other properties on
    // the server, so the model sends a MERGE although merge is off.
    model.read('/Products(2)', { urlParameters: { $select: 'ID,Name' } });
    await platform.flush();
    model.setProperty('/Products(2)/Name', 'Axe');
    submit(model, { merge: false });
    await platform.flush();
    expect(service.log.at(-1)).toBe('MERGE Products(2)');
  });

  it('is saved though the server answers with the next version of the entity', async () => {
    const { service, model } = await start();
    // The answer to the save of product 1 describes product 2. The change must still end, with
    // 'Saw' as the value of product 1, and the entity of the answer is stored under its own key
    // beside it.
    const next = service.entity('Products(2)', { ID: 2, Name: 'Hammer 2' }, { etag: '"9"' });
    service.answers['MERGE Products(1)'] = { d: next };
    model.setProperty('/Products(1)/Name', 'Saw');
    submit(model);
    await platform.flush();

    expect(model.hasPendingChanges()).toBe(false);
    expect(['/Products(1)', '/Products(2)'].map((path) => model.getObject(path))).toMatchObject([
      { ID: 1, Name: 'Saw' },
      { ID: 2, Name: 'Hammer 2' },
    ]);
  });

  it('ends with its save though the server writes the values in its own way', async () => {
    const { service, model } = await start();
    service.answers['MERGE Products(1)'] = ({ data }) => {
      // The category is typed after the request was sent, so it is no part of this save and must
      // outlive it. Name, Price and Width are part of it, and they end although the answer has
      // 'SAW', '2.00' and 8 in their place.
      model.setProperty('/Products(1)/CategoryID', 7);
      const Size = { Width: 8, Height: 2 };
      return { d: service.entity('Products(1)', { ...data, Name: 'SAW', Price: '2.00', Size }) };
    };
    for (const [name, value] of Object.entries({ Name: 'Saw', Price: '2', 'Size/Width': 7 })) {
      model.setProperty(`/Products(1)/${name}`, value);
    }
    submit(model);
    await platform.flush();

    expect(model.getObject('/Products(1)')).toMatchObject({
      Name: 'SAW',
      Price: '2.00',
      Size: { Width: 8 },
    });
    // Pending changes carry the metadata of their entity along, which is set aside here to compare
    // what is really open: CategoryID 7 and nothing else.
    const { __metadata, ...open } = model.getPendingChanges()['Products(1)'];
    expect(open).toEqual({ CategoryID: 7 });
  });

  it('is gone when the old value is back, or when it is taken back', async () => {
    const { model } = await start();
    // One edit on the entity itself and one inside a complex value, since the two are taken back
    // by different paths below.
    const change = () => {
      model.setProperty('/Products(1)/Name', 'Saw');
      model.setProperty('/Products(1)/Size/Width', 7);
    };
    change();
    model.setProperty('/Products(1)/Size/Width', 1);
    // With Width back at 1 nothing in Size differs, and the whole Size has to go from the changes.
    // An empty object left there would keep the entity pending.
    expect(model.getPendingChanges()['Products(1)']).not.toHaveProperty('Size');
    model.setProperty('/Products(1)/Name', 'Hammer');
    model.setProperty('/Products(1)/Price', '2');
    // The Price was read as '1.5'. Decimals are compared by their value, so '1.50' is the old
    // value again and no change stays.
    model.setProperty('/Products(1)/Price', '1.50');
    expect(model.getPendingChanges()).toEqual({});

    change();
    // A reset reaches as far as its path: first the one property, with the Size still pending,
    // then the whole entity, and without paths everything.
    model.resetChanges(['/Products(1)/Name']);
    expect(model.getProperty('/Products(1)/Name')).toBe('Hammer');
    expect(model.getPendingChanges()['Products(1)']).toMatchObject({ Size: { Width: 7 } });
    model.resetChanges(['/Products(1)']);
    expect(model.getPendingChanges()).toEqual({});
    change();
    model.resetChanges();
    expect(model.getPendingChanges()).toEqual({});
  });

  it('stays when the server refuses it, and its caller hears why', async () => {
    const { service, model } = await start();
    // The spy silences the log and counts it as well: one refusal must give one entry, not one for
    // each place that the error passes on its way to the caller.
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const error = { code: 'X1', message: { value: 'Too sharp' } };
    service.answers['MERGE Products(1)'] = { status: 400, json: { error } };
    model.setProperty('/Products(1)/Name', 'Saw');
    const { outcomes } = submit(model);
    await platform.flush();

    expect(outcomes).toEqual([['error', expect.objectContaining({ statusCode: 400 })]]);
    expect(model.getProperty('/Products(1)/Name')).toBe('Saw');
    expect(model.getMessagesByPath('/Products(1)').map(({ message }) => message)).toEqual([
      'Too sharp',
    ]);
    expect(log.mock.calls.length).toBe(1);

    // Without a scripted answer the service falls back to one of its own, which accepts the
    // change. The first submit has kept the change, so this one sends it without anything being
    // typed again.
    service.answers['MERGE Products(1)'] = undefined;
    expect(submit(model).outcomes).toEqual([]);
    await platform.flush();
    expect(model.hasPendingChanges()).toBe(false);
  });

  it('made while another is on its way survives, even back to the old value', async () => {
    const { service, model } = await start();
    // While 'Saw' is at the service the name goes back to 'Hammer'. That equals what was read, but
    // the server is about to hold 'Saw', so the model must compare with what it has sent.
    // Otherwise the change would vanish and the server would keep 'Saw'.
    service.answers['MERGE Products(1)'] = ({ data }) => {
      if (data.Name === 'Saw') {
        model.setProperty('/Products(1)/Name', 'Hammer');
        model.setProperty('/Products(1)/Price', '3');
      }
      return { status: 204, headers: { ETag: '"2"' } };
    };
    model.setProperty('/Products(1)/Name', 'Saw');
    submit(model);
    await platform.flush();

    expect(model.getPendingChanges()).toMatchObject({
      'Products(1)': { Name: 'Hammer', Price: '3' },
    });
    submit(model);
    await platform.flush();
    // The second save must build on the version that the first one brought, or the server would
    // take it for an outdated one.
    expect(service.requests.at(-1)).toMatchObject({
      headers: { 'if-match': '"2"' },
      data: { Name: 'Hammer', Price: '3' },
    });
    expect(model.hasPendingChanges()).toBe(false);
  });

  it('that is taken back while it is saved leaves what the server has, and can be made again', async () => {
    const { service, model } = await start();
    service.answers['MERGE Products(1)'] = () => {
      // The reset comes too late to stop the request, which the service is answering already. The
      // model must then show 'Saw', as that is what the server has.
      model.resetChanges();
      return { status: 204, headers: { ETag: '"2"' } };
    };
    model.setProperty('/Products(1)/Name', 'Saw');
    submit(model);
    await platform.flush();
    expect(model.getProperty('/Products(1)/Name')).toBe('Saw');

    // 'Hammer' is the value that was read at first, but after the save it differs from the
    // server's 'Saw'. It therefore counts as a change and is sent, with the new version.
    model.setProperty('/Products(1)/Name', 'Hammer');
    submit(model);
    await platform.flush();
    expect(service.requests.at(-1)).toMatchObject({
      headers: { 'if-match': '"2"' },
      data: { Name: 'Hammer' },
    });
  });

  it('goes out at once where its group is not a deferred one', async () => {
    const { service, model } = await start();
    model.setChangeGroups({ '*': { groupId: 'direct' } });
    // Both edits are made before the flush, so they travel in one MERGE and not in two.
    model.setProperty('/Products(1)/Name', 'Saw');
    model.setProperty('/Products(1)/Price', '2');
    await platform.flush();

    expect(service.log).toEqual(['MERGE Products(1)']);
    expect(service.requests.at(-1)?.data).toMatchObject({ Name: 'Saw', Price: '2' });

    // Each answer adds a plus to the version it was sent, so the versions show the order of the
    // saves. 'Axe' goes with '"1"' and is answered with '"1"+', and 'Awl', typed in between, has
    // to wait for that and go with it.
    service.answers['MERGE Products(1)'] = ({ data, headers }) => {
      if (data.Name === 'Axe') {
        model.setProperty('/Products(1)/Name', 'Awl');
      }
      return { status: 204, headers: { ETag: `${headers['if-match']}+` } };
    };
    model.setProperty('/Products(1)/Name', 'Axe');
    await platform.flush();
    expect(
      service.requests.slice(-2).map(({ data, headers }) => [data.Name, headers['if-match']]),
    ).toEqual([
      ['Axe', '"1"'],
      ['Awl', '"1"+'],
    ]);
    expect(model.hasPendingChanges()).toBe(false);
    // Nothing is pending here, and a submit without work still ends with success, so that a caller
    // who waits for it is not left hanging.
    const { outcomes } = submit(model);
    await platform.flush();
    expect(outcomes).toEqual([['success', {}]]);

    service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
    // Change groups hold for new entities as well: without a submit the entry is posted, and its
    // context moves to the key from the answer.
    const created = model.createEntry('/Products', { properties: { Name: 'New' } })!;
    await platform.flush();
    expect(String(created)).toBe('/Products(7)');
  });

  it('does not reach what is no entity, nor any prototype', async () => {
    const { model } = await start();
    // The first path leads to a product that was not read, and the last through a navigation
    // property with nothing loaded behind it. The three between them try to pass through names
    // that every object inherits.
    const paths = [
      '/Products(9)/Name',
      '/Products(1)/__proto__/x',
      '/Products(1)/Size/constructor',
      '/__proto__/x',
      '/Products(1)/Category/Name',
    ];

    expect(paths.map((path) => model.setProperty(path, 1))).toEqual(paths.map(() => false));
    expect(model.getPendingChanges()).toEqual({});
    // A write through __proto__ would show up on an unrelated empty object, which is what this
    // line looks for.
    expect(({} as any).x).toBeUndefined();
    expect(model.getProperty('/Products(1)/__proto__')).toBeUndefined();
    expect(model.getProperty('/Products(1)/constructor')).toBeUndefined();
  });

  it("refuses headers that are the model's own", async () => {
    const { model } = await start();

    // A header of the model's own makes the call throw, whereas the unknown group below is merely
    // logged as fatal.
    expect(() =>
      model.submitChangesWithChangeHeaders({ changeHeaders: { 'X-CSRF-Token': 'x' } }),
    ).toThrow('Must not use private header: X-CSRF-Token');
    const log = vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    submit(model, { groupId: 'other' });
    expect(log.mock.calls[0][0]).toContain('submitChanges: "other" is not a deferred group!');
  });
});

describe('an entity that is made here', () => {
  it('gets its key from the server, and what was typed meanwhile goes with the next submit', async () => {
    const { service, model } = await start();
    let posts = 0;
    // The function uses the context that is declared after it. That works because it runs when the
    // request arrives, and that is after the submit further down.
    service.answers['POST Products'] = ({ data }) => {
      posts += 1;
      // This is typed while the POST is under way, when the entity has no key yet. It can be sent
      // only after the answer has brought one, as a MERGE of Products(7).
      model.setProperty('Name', 'Later', context);
      // a second submit must not make a second product
      submit(model);
      return { d: service.entity('Products(7)', { ...data, ID: 7 }) };
    };
    const success = vi.fn();
    const context = model.createEntry('/Products', { properties: { Name: 'New' }, success })!;
    const created = context.created();
    const name = model.bindProperty('Name', context);
    const seen: string[] = [];
    // Collects what a bound field would show. The answer still holds 'New', and the last entry
    // shows that it did not push away what was typed.
    name.attachChange(() => seen.push(name.getValue()));

    expect([context.isTransient(), context.getProperty('Name')]).toEqual([true, 'New']);
    submit(model);
    await platform.flush();
    await created;
    expect([context.getPath(), context.isTransient(), posts]).toEqual(['/Products(7)', false, 1]);
    expect(success).toHaveBeenCalledTimes(1);
    expect(seen.at(-1)).toBe('Later');
    expect(service.log).toEqual(['POST Products', 'MERGE Products(7)']);
    expect(service.requests.at(-1)?.data).toMatchObject({ Name: 'Later' });
    expect(model.getPendingChanges()).toEqual({});
    // No entry with a temporary key may stay in the data after the entity has moved to its real
    // one, or it would be there twice.
    expect(Object.keys(model.oData).filter((key) => key.includes('id-'))).toEqual([]);
  });

  it('has what the server gives it where nobody has entered a value', async () => {
    const { service, model } = await start();
    service.answers['POST Products'] = ({ data }) => ({
      d: service.entity('Products(7)', { ...data, ID: 7, Price: '9.5' }),
    });
    // Given as a list of names, the properties exist without a value. Name is typed afterwards and
    // Price is not, so the 9.5 of the server has to be taken over and must not count as
    // overwritten.
    const context = model.createEntry('/Products', { properties: ['Name', 'Price'] })!;
    model.setProperty('Name', 'New', context);
    submit(model);
    await platform.flush();
    expect(context.getObject()).toMatchObject({ Name: 'New', Price: '9.5' });
    expect(model.hasPendingChanges()).toBe(false);
  });

  it('takes what is typed into its parts, and leaves alone what the page has given it', async () => {
    const { service, model } = await start();
    service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
    // The caller keeps this object. Both edits go into nested parts of it, so the model needs its
    // own copies down to that depth; the last expectation finds the caller's object as it was.
    const properties = { Size: { Width: 1 }, Category: { ID: 3, Name: 'Tools' } };
    const context = model.createEntry('/Products', { properties })!;
    expect(model.setProperty('Size/Width', 5, context)).toBe(true);
    expect(model.setProperty('Category/Name', 'Toys', context)).toBe(true);
    expect(context.getProperty('Category/Name')).toBe('Toys');
    submit(model);
    await platform.flush();
    expect(service.requests.at(-1)?.data).toMatchObject({
      Size: { Width: 5 },
      Category: { ID: 3, Name: 'Toys' },
    });
    expect(properties).toEqual({ Size: { Width: 1 }, Category: { ID: 3, Name: 'Tools' } });
  });

  it('is read with what is around it, before its maker hears of it', async () => {
    const { service, model } = await start();
    service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
    // The answer is found by the path without its query, while the log has the query, too.
    service.answers['GET Products(7)'] = {
      d: service.entity('Products(7)', {
        Category: service.entity('Categories(1)', { Name: 'X' }),
      }),
    };
    const seen: string[] = [];
    const context = model.createEntry('/Products', {
      expand: 'Category',
      // The name of the category is looked up inside the callback. Had success been called after
      // the POST and before the read, it would be undefined there.
      success: () => seen.push(context.getProperty('Category/Name')),
    })!;
    submit(model);
    await platform.flush();
    expect([seen, service.log.at(-1)]).toEqual([['X'], 'GET Products(7)?$expand=Category']);
  });

  it('stays when the connection is lost', async () => {
    const { service, model } = await start();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The batch as a whole fails, with a body that is no batch answer. Nobody can tell from it
    // what became of the single request, so the entry has to stay transient and be ready for
    // another submit.
    service.batchAnswer = { status: 502, body: '<html>' };
    const context = model.createEntry('/Products', { properties: { Name: 'New' } })!;
    const { outcomes } = submit(model);
    await platform.flush();
    expect(outcomes).toEqual([['error', expect.objectContaining({ statusCode: 502 })]]);
    expect(context.isTransient()).toBe(true);

    service.batchAnswer = undefined;
    // The answer has no entity, just the address where it lies. The key is taken from that, and
    // the typed name stays.
    service.answers['POST Products'] = {
      status: 201,
      headers: { Location: `${service.url}/Products(8)` },
    };
    submit(model);
    await platform.flush();
    expect([context.getPath(), context.getProperty('Name')]).toEqual(['/Products(8)', 'New']);
  });

  it.each([
    [true, '<p>Done</p>'],
    [false, '<p>Done</p>'],
    [true, '"Done"'],
  ])(
    'is read, and not made again, where the answer tells only its address (batch: %s, %s)',
    async (useBatch, body) => {
      vi.spyOn(Log, 'warning').mockImplementation(() => {});
      const { service, model } = await start({ useBatch });
      const headers = { Location: `${service.url}/Products(8)` };
      // Neither a page of HTML nor a bare JSON text is an entity. The status and the Location are
      // enough to know that the product exists, so the model reads it from there.
      service.answers['POST Products'] = { status: 201, headers, body };
      const stored = service.entity('Products(8)', { ID: 8, Name: 'NEW' }, { etag: '"8"' });
      service.answers['GET Products(8)'] = { d: stored };
      const context = model.createEntry('/Products', { properties: { Name: 'New' } })!;
      const { outcomes } = submit(model);
      await platform.flush();
      // The second submit finds nothing to send. If the entry still counted as new, a second POST
      // would be in the log and the product would exist twice.
      submit(model);
      await platform.flush();
      const sent = ['POST Products', 'GET Products(8)'];
      expect([outcomes[0]?.[0], service.log]).toEqual(['success', sent]);
      expect([context.getPath(), context.getProperty('Name')]).toEqual(['/Products(8)', 'NEW']);

      // Without batches the service sees the change as a POST to the address of the entity, hence
      // the two keys. The version '"8"' that is expected with it can have come from the read
      // alone, as the first answer had none.
      service.answers[`${useBatch ? 'MERGE' : 'POST'} Products(8)`] = { status: 204 };
      model.setProperty('Name', 'Newer', context);
      submit(model);
      await platform.flush();
      expect(service.requests.at(-1)?.headers['if-match']).toBe('"8"');
    },
  );

  // Each failure is a set of fields that is laid over the service once the save has succeeded.
  // Thus the POST is accepted, and what breaks is the read after it.
  it.each<[useBatch: boolean, failure: object, parameters?: object]>([
    [true, { respond: () => ({ status: 403 }) }],
    [false, { respond: () => ({ status: 403 }) }],
    [true, { batchAnswer: { status: 502 } }],
    [true, { respond: () => ({ status: 403 }) }, { expand: 'Category' }],
  ])(
    'is saved without a complaint where it cannot be read afterwards (batch: %s, %o, %o)',
    async (useBatch, failure, parameters = {}) => {
      const warn = vi.spyOn(Log, 'warning').mockImplementation(() => {});
      const { service, model } = await start({ useBatch });
      const messages = () => Object.values(model.mMessages ?? {}).flat();
      const tell = vi.fn();
      model.attachRequestFailed(tell).attachBatchRequestFailed(tell);
      const headers = { Location: `${service.url}/Products(8)` };
      service.answers['POST Products'] = { status: 201, headers };
      model.createEntry('/Products', { properties: { Name: 'New' }, ...parameters });
      // This callback replaces the one of submit() and is the moment at which the service starts
      // to fail. Setting the failure earlier would make the creation itself fail.
      submit(model, { success: () => Object.assign(service, failure) });
      await platform.flush();
      expect(warn).toHaveBeenCalled();
      // The user's data is stored, so there is no message and neither of the two failure events. A
      // warning in the log is the one trace.
      expect([messages(), tell.mock.calls]).toEqual([[], []]);

      // who asks for it is told, also where the model asks along
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      // Both reads go for the same entity in one go, and the first declares its failure
      // unimportant. The second caller has not, so one message must come; that the requests
      // coincide may not silence it.
      model.read('/Products(8)', { isOptional: true });
      model.read('/Products(8)');
      await platform.flush();
      expect(messages()).toHaveLength(1);
    },
  );

  it('repeats the key of the entity above, also one of 0', async () => {
    const { model } = await start();

    // The key is taken from the entity above where that is known. A test for truth would lose the
    // 0 of this category. Category 5 was not read and '/Products' has nothing above it, so both
    // give an empty object.
    expect(model.getForeignKeysFromReferentialConstraints('/Categories(0)/Products')).toEqual({
      CategoryID: 0,
    });
    expect(model.getForeignKeysFromReferentialConstraints('/Categories(5)/Products')).toEqual({});
    expect(model.getForeignKeysFromReferentialConstraints('/Products')).toEqual({});
    const category = model.getContext('/Categories(0)');
    const context = model.createEntry('Products', { context: category })!;
    expect(context.getProperty('CategoryID')).toBe(0);
  });

  it('is deleted on the server when that has made it in the meantime', async () => {
    const { service, model } = await start();
    const context = model.createEntry('/Products')!;
    let deleted: Promise<void> | undefined;
    // The deletion comes while the POST is being answered, when there is no key to delete yet. It
    // has to wait for the answer and then go to Products(7); dropping the entry here alone would
    // leave the product on the server.
    service.answers['POST Products'] = () => {
      deleted = context.delete();
      return { d: service.entity('Products(7)', { ID: 7 }) };
    };
    submit(model);
    await platform.flush();
    await deleted;
    expect(service.log).toEqual(['POST Products', 'DELETE Products(7)']);
  });

  it.each(['added', 'typed into'])(
    'that was left in view by a reset goes out with a part that is %s then',
    async (step) => {
      const { service, model } = await start();
      const context = model.createEntry('/Products', { properties: { Name: 'Saw' } })!;
      const addPart = () => model.createEntry('Parts', { context, properties: { Text: 'blade' } })!;
      const part = step === 'added' ? undefined : addPart();
      // Without further arguments a reset leaves new entries in place. They no longer wait to be
      // sent, and an edit below them has to bring the entry back, together with the name that it
      // was given.
      model.resetChanges();
      // In one case the part exists since before the reset and is typed into, in the other it is
      // made now. Both must end in one creation that holds the product and its part.
      model.setProperty('Text', 'handle', part ?? addPart());
      service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
      submit(model);
      await platform.flush();
      expect(service.requests.find(({ data }) => data)?.data).toMatchObject({
        Name: 'Saw',
        Parts: [{ Text: 'handle' }],
      });
    },
  );

  it('is deleted with all that belongs to it', async () => {
    const { model } = await start();
    const context = model.createEntry('/Products')!;
    const inactive = model.createEntry('/Products', { inactive: true })!;
    const created = context.created();
    // The third argument includes entities that were made here. Their created() promise is
    // rejected as aborted, so that nobody waits for it in vain, whereas an inactive entry stays
    // until it is deleted by itself.
    model.resetChanges(undefined, false, true);

    await expect(created).rejects.toMatchObject({ aborted: true });
    expect(model.getObject('', context)).toBeUndefined();
    expect(inactive.getObject()).toBeDefined();
    model.deleteCreatedEntry(inactive);
    expect(model.getObject('', inactive)).toBeUndefined();
  });

  it('is saved without those below it that were deleted again', async () => {
    const { service, model } = await start();
    const context = model.createEntry('/Products')!;
    const [first] = ['a', 'b'].map((Text) =>
      model.createEntry('Parts', { context, properties: { Text } }),
    );
    // The product itself is not saved yet, so the deletion needs no request. The part simply must
    // be missing from the body of the POST.
    model.deleteCreatedEntry(first);
    service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
    submit(model);
    await platform.flush();
    const creation = service.requests.find(({ method }) => method === 'POST');
    expect(creation?.data.Parts).toEqual([{ Text: 'b' }]);
  });

  it('takes the new entities below it along', async () => {
    const { service, model } = await start();
    const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
    const part = model.createEntry('Parts', { context: product, properties: { Text: 'a' } })!;
    // Typed after the part was made and before the submit, so it has to be in the body that
    // creates both.
    model.setProperty('Text', 'b', part);
    service.answers['POST Products'] = ({ data }) => ({
      d: service.entity('Products(7)', {
        ...data,
        Parts: { results: [service.entity("Parts(Product=7,No='1')", { Text: 'b' })] },
      }),
    });

    // An entity below a new one travels in the request of that one. It can have no group of its
    // own, and it must hang on a navigation property that leads to many; the three refusals follow
    // from this.
    expect(part.hasTransientParent()).toBe(true);
    expect(() => model.createEntry('Parts', { context: product, groupId: 'x' })).toThrow(
      'deep create, unsupported parameter: groupId',
    );
    expect(() => model.createEntry('Category', { context: product })).toThrow(
      "Cannot create entity; deep create on navigation property 'Category' with single cardinality is not supported",
    );
    expect(() => model.createEntry('Name', { context: product })).toThrow(
      "Cannot create entity; path 'Name' is not a navigation property of 'Product'",
    );
    submit(model);
    await platform.flush();
    expect(service.log).toEqual(['POST Products']);
    const creation = service.requests.find(({ method }) => method === 'POST');
    expect(creation?.data.Parts).toEqual([{ Text: 'b' }]);
    // The data holds the parts as keys, not as objects. The entity of each lies under its own key,
    // as with entities that were read.
    expect(product.getProperty('Parts')).toEqual(["Parts(Product=7,No='1')"]);
    expect(model.hasPendingChanges()).toBe(false);
  });
});

it('what is typed into a part with a date while it is being saved stays for the next save', async () => {
  const { service, model } = await start();
  const category = model.createEntry('/Categories', { properties: { Name: 'Toys' } })!;
  const product = model.createEntry('Products', { context: category, properties: { ID: 7 } })!;
  // as a field gives it
  model.setProperty('Since', ZT5Date.getInstance(2027, 0, 12), product);
  // The service sends the product back with its date as it was written to the request. The model
  // must recognise its own entry in that although the field held a ZT5Date, or the typed 'Kite'
  // would have no entity to go to.
  service.answers['POST Categories'] = ({ data }) => {
    model.setProperty('Name', 'Kite', product);
    const results = [service.entity('Products(7)', data.Products[0])];
    return { d: service.entity('Categories(5)', { ID: 5, Products: { results } }) };
  };
  submit(model);
  await platform.flush();
  expect([product.getPath(), product.getProperty('Name')]).toEqual(['/Products(7)', 'Kite']);
  expect(model.getPendingChanges()).toMatchObject({ 'Products(7)': { Name: 'Kite' } });
});

it.each(['nothing', 'the first page'])(
  'what is typed into the last part stays also where the parts come in pages, and the answer has %s of them',
  async (told) => {
    const { service, model } = await start();
    const product = model.createEntry('/Products', { properties: { ID: 7 } })!;
    const texts = ['a', 'b', 'c', 'd', 'e'];
    const parts = texts.map((Text) =>
      model.createEntry('Parts', { context: product, properties: { Text } }),
    );
    // Two parts make a page, so the five come in three: from 0, from 2 and from 4. The last has no
    // __next, since 4 < 4 is false.
    const page = (start: number) => ({
      results: texts
        .slice(start, start + 2)
        .map((Text) => service.entity(`Parts(Product=7,No='${Text}')`, { Text })),
      ...(start < 4 && { __next: `Products(7)/Parts?$skiptoken=${start + 2}` }),
    });
    // Every page is cut by the number after skip= in the path, and a path without it gets the
    // first page.
    service.answers['GET Products(7)/Parts'] = ({ path }) => ({
      d: page(Number(/skip=(\d)/.exec(path)?.[1] ?? 0)),
    });
    service.answers['POST Products'] = () => {
      // The fifth part is on the third page. To give the typed text its key the model has to go on
      // reading past the first page, whether the answer has brought that or nothing.
      model.setProperty('Text', 'typed', parts[4]);
      return {
        d: service.entity('Products(7)', { ID: 7, ...(told !== 'nothing' && { Parts: page(0) }) }),
      };
    };
    submit(model);
    await platform.flush();
    expect(parts[4]?.getPath()).toBe("/Parts(Product=7,No='e')");
    expect(model.getPendingChanges()).toMatchObject({
      "Parts(Product=7,No='e')": { Text: 'typed' },
    });
  },
);

it('a date that is typed as it was before is no change', async () => {
  const { model } = await start();
  const day = ZT5Date.getInstance(2027, 0, 12);
  // The date is put into the data as a plain Date with the same time as the one that is typed
  // later. Two date objects are never identical, so the comparison has to go by their time, also
  // across the two classes.
  model.oData['Products(1)'].Since = new Date(day.getTime());
  model.setProperty('/Products(1)/Since', ZT5Date.getInstance(2027, 0, 13));
  expect(model.hasPendingChanges()).toBe(true);
  model.setProperty('/Products(1)/Since', day);
  expect(model.hasPendingChanges()).toBe(false);
});

it('an entity that was saved with its parts gets further ones', async () => {
  const { service, model } = await start();
  const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
  const items = { path: 'Parts', template: new Text({ text: '{Text}' }) };
  const list = new VBox({ models: model, items }).setBindingContext(product);
  const parts = list.getBinding('items') as ODataListBinding;
  const texts = () => list.getItems().map((row) => (row as Text).getText());
  const part = (No: number, Text: string) =>
    service.entity(`Parts(Product=7,No='${No}')`, { Product: 7, No: String(No), Text });
  const first = { results: [part(1, 'a')] };
  service.answers['POST Products'] = {
    d: service.entity('Products(7)', { ID: 7, Parts: first }),
  };
  service.answers['POST Products(7)/Parts'] = { d: part(2, 'b') };
  // The part is made through the binding of the list while the product is new, so it goes along in
  // the POST of the product. Its row must then be one with part 1 of the answer and not appear
  // twice.
  parts.create({ Text: 'a' }, true);
  submit(model);
  await platform.flush();
  expect(texts()).toEqual(['a']);

  // another new one gets its own
  list.setBindingContext(model.createEntry('/Products')!);
  parts.create({ Text: 'x' }, true);
  expect(texts()).toEqual(['x']);
  model.resetChanges(undefined, false, true);

  // a colleague has added one by then
  service.answers['GET Products(7)/Parts/$count'] = { body: '2' };
  service.answers['GET Products(7)/Parts'] = { d: { results: [part(1, 'a'), part(3, 'c')] } };
  // Back at the saved product the list has to ask the service, as 'c' is known nowhere else. The
  // rows that were made here must not stand in for that read.
  list.setBindingContext(product);
  await platform.flush();
  expect(texts()).toEqual(['a', 'c']);

  parts.create({ Text: 'b' }, true);
  // The new row goes to the end, after the rows of the server, and keeps its place when it is
  // saved.
  expect(texts()).toEqual(['a', 'c', 'b']);
  submit(model);
  await platform.flush();
  expect(texts()).toEqual(['a', 'c', 'b']);
  // The first part went inside its product. The second one is made below a product that exists, so
  // it has a POST of its own to the Parts of that.
  expect(service.log.filter((entry) => entry.startsWith('POST'))).toEqual([
    'POST Products',
    'POST Products(7)/Parts',
  ]);

  // whoever comes back, or shows it elsewhere, finds them all
  service.answers['GET Products(7)/Parts'] = { d: { results: [part(1, 'a'), part(2, 'b')] } };
  service.answers['GET Products(1)/Parts/$count'] = { body: '0' };
  service.answers['GET Products(1)/Parts'] = { d: { results: [] } };
  parts.refresh();
  await platform.flush();
  list.setBindingContext(model.getContext('/Products(1)'));
  await platform.flush();
  list.setBindingContext(product);
  const other = list.clone().setBindingContext(product) as VBox;
  await platform.flush();
  expect([texts(), other.getItems().length]).toEqual([['a', 'b'], 2]);
  list.destroy();
  other.destroy();
});

// Both cases touch the part first and the product second. The service below accepts them in one
// order only, so the order of typing cannot be the order of sending.
it.each<[what: string, change: (model: ODataModel, parts: ODataListBinding) => unknown]>([
  ['changed', (model, parts) => model.setProperty('Text', 'new', parts.getContexts()[0])],
  ['added', (_model, parts) => parts.create({ Text: 'new' }, true)],
])(
  'a record is saved with a part that was %s before it, and a new one after that',
  async (_what, change) => {
    const { service, model } = await start({ defaultCountMode: 'None' });
    const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text: 'old' });
    // The service counts a version for the product that rises with every part it takes. Its
    // answers to the part tell nothing of this, so the model cannot learn the new version from
    // them.
    let version = 1;
    const takePart = () => {
      version += 1;
      return { status: 204 };
    };
    // At version 1 the product is accepted with if-match '"1"'; had the part gone first, the
    // version would be 2 and the answer 412. The new product needs a version above 1 or gets 409.
    // What succeeds is therefore product, part, new product.
    Object.assign(service.answers, {
      'GET Products(1)/Parts': { d: { results: [part] } },
      "MERGE Parts(Product=1,No='1')": takePart,
      'POST Products(1)/Parts': takePart,
      'MERGE Products(1)': ({ headers }: ServiceRequest) => ({
        status: headers['if-match'] === `"${version}"` ? 204 : 412,
      }),
      // it takes what the part has set free
      'POST Products': () =>
        version > 1 ? { d: service.entity('Products(7)', { ID: 7 }) } : { status: 409 },
    });
    const parts = model.bindList('Parts', model.getContext('/Products(1)')) as ODataListBinding;
    parts.initialize().getContexts();
    await platform.flush();

    change(model, parts);
    // a list below another record shows it, too
    model.getContext('/Products(1)', '/Categories(0)/Products(1)');
    model.createEntry('/Products');
    model.setProperty('/Products(1)/Name', 'Saw');
    const { outcomes } = submit(model);
    await platform.flush();
    expect([outcomes[0][0], model.hasPendingChanges()]).toEqual(['success', false]);
  },
);

it('new rows come to a service without batches in their order, until their save is ended', async () => {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 0);
  const model = new ODataModel(service.url, { useBatch: false });
  await model.metadataLoaded();
  const save = (...names: string[]) => {
    for (const Name of names) {
      model.createEntry('/Products', { properties: { Name } });
    }
    return model.submitChanges();
  };
  // the last one first
  const network = new HeldNetwork((below) => below - 1);
  // The store ends up with the order of typing, so each creation has to wait until the one before
  // it is answered.
  save('Saw', 'Axe', 'File');
  await network.finish();
  const second = save('Drill', 'Plane');
  // One message goes through, the request for 'Drill', and then the save is aborted. 'Drill' is
  // stored by then, and 'Plane' must not be sent any more.
  await network.letThrough(1);
  second.abort();
  await network.finish();
  expect(store.products.map(({ Name }) => Name)).toEqual(['Saw', 'Axe', 'File', 'Drill']);
});

it('a save without an answer holds up the next one of its group until it is aborted', async () => {
  // Without token handling no extra request is in the way, so the counts of letThrough are those
  // of the saves alone.
  const { service, model } = await start({ tokenHandling: false });
  model.setChangeGroups({ Product: { groupId: 'a' }, Category: { groupId: 'b' } });
  model.setDeferredGroups(['a', 'b']);
  // whoever has waited longest gets nothing
  const network = new HeldNetwork((below) => below - 1);
  const save = (path: string, Name: string, groupId: string) => {
    model.setProperty(`${path}/Name`, Name);
    return submit(model, { groupId });
  };
  // Two saves in group 'a' and one in 'b'. The second of 'a' has to wait for the first, which gets
  // no answer because later messages are let through before it. The category belongs to another
  // group and passes.
  const saves = [
    save('/Products(1)', 'Saw', 'a'),
    save('/Products(1)', 'Axe', 'a'),
    save('/Categories(0)', 'Toys', 'b'),
  ];
  await network.letThrough(2);
  expect(service.log).toEqual(['MERGE Categories(0)']);

  // The abort ends the first save with an error and sets the second one free. What follows takes
  // four messages, a read and the save of 'Axe', each there and back.
  saves[0].handle.abort();
  // the service may have the first one, so that it is asked before
  await network.letThrough(4);
  expect(service.requests.at(-1)?.data.Name).toBe('Axe');
  expect(saves.map(({ outcomes }) => outcomes.map(([kind]) => kind))).toEqual([
    ['error'],
    ['success'],
    ['success'],
  ]);
  await network.finish();
});

it('a save can be ended also while the service is asked what has become of the last one', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const { model } = await start();
  model.setProperty('/Products(1)/Name', 'Saw');
  // The request is rejected without any answer, so the model cannot know whether the service has
  // taken the change. It asks for that before it saves again.
  const line = vi.spyOn(platform.network, 'send').mockRejectedValue(new Error('The line is dead'));
  submit(model);
  await platform.flush();
  line.mockRestore();
  const network = new HeldNetwork(() => 0);
  const { outcomes, handle } = submit(model);
  // Nothing is let through, so the question to the service is still held and the save cannot have
  // ended. An abort at this point must reach the caller although the change itself was not sent
  // yet.
  await network.letThrough(0);
  expect(outcomes).toEqual([]);
  handle.abort();
  await network.letThrough(0);
  expect(outcomes).toEqual([['error', expect.objectContaining({ aborted: true })]]);
  await network.finish();
});

it.each<[what: string, change: (model: ODataModel, made: Context) => unknown, sent: string]>([
  [
    'gets a part',
    (model, made) => model.createEntry('Parts', { context: made }),
    'POST Products(2)/Parts',
  ],
  [
    'is changed further',
    (model, made) => model.setProperty('Name', 'Axe', made),
    'MERGE Products(2)',
  ],
])('a group waits for a new entity of another where that %s', async (_what, change, sent) => {
  const { service, model } = await start({ tokenHandling: false });
  // Later changes fall into group 'b', while the entity is made in 'a' by name. So the two submits
  // concern one entity but different groups.
  model.setChangeGroups({ '*': { groupId: 'b' } });
  model.setDeferredGroups(['a', 'b']);
  service.answers['POST Products'] = { d: service.entity('Products(2)', { ID: 2, Name: 'Saw' }) };
  service.answers['POST Products(2)/Parts'] = { d: service.entity("Parts(Product=2,No='1')") };
  const network = new HeldNetwork(() => 0);
  const made = model.createEntry('/Products', { groupId: 'a', properties: { Name: 'Saw' } })!;
  submit(model, { groupId: 'a' });
  change(model, made);
  // The request of group 'b' needs the key of the product, which comes with the answer to group
  // 'a'. It must wait for that, and then go to Products(2) and not to a temporary address.
  const { outcomes } = submit(model, { groupId: 'b' });
  expect(outcomes).toEqual([]);

  await network.finish();
  expect(service.log).toEqual(['POST Products', sent]);
});

it('that a save got no answer is told until the change is saved', async () => {
  const { model } = await start();
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const told = () => Object.values(model.mMessages ?? {}).flat().length;
  const lost = vi.spyOn(platform.network, 'send').mockRejectedValue(new Error('The line is dead'));
  model.setProperty('/Products(1)/Name', 'Saw');
  submit(model);
  await platform.flush();
  expect(told()).toBe(1);

  lost.mockRestore();
  // A read that succeeds shows that the line works again, but not that the change has arrived. The
  // message may go only with the submit that saves it.
  model.read('/Categories(0)');
  await platform.flush();
  expect(told()).toBe(1);
  submit(model);
  await platform.flush();
  expect([told(), model.hasPendingChanges()]).toEqual([0, false]);
});

it.each<[what: string, change: (model: ODataModel, product: Context) => unknown]>([
  ['a change', (model) => model.setProperty('/Products(1)/Name', 'typed')],
  ['a new part', (model, context) => model.createEntry('Parts', { context })],
])('%s of what others have deleted fails once, and is given up', async (_what, change) => {
  const { service, model } = await start();
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  change(model, model.getContext('/Products(1)'));
  const save = async () => {
    const { outcomes } = submit(model);
    await platform.flush();
    return [outcomes.length, model.hasPendingChanges()];
  };
  // Without scripted answers every request gets what respond gives.
  service.answers = {};
  // A 503 can pass, so the change stays pending and the outcome is [1, true]. A 404 tells that
  // there is nothing left to change, so it gives [1, false]: told once and then given up.
  for (const status of [503, 404]) {
    service.respond = () => ({ status, json: { error: { message: 'There is no such product' } } });
    expect(await save()).toEqual([1, status !== 404]);
  }
  expect(Object.values(model.mMessages ?? {}).flat()).not.toEqual([]);
  service.log.length = 0;
  // One more submit must send nothing. A change that was kept after the 404 would fail each time
  // and hold up all later saves.
  await save();
  expect(service.log).toEqual([]);
});

it('what others have deleted leaves with the attempt to delete it', async () => {
  const { service, model } = await start();
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  service.answers = { 'DELETE Products(1)': { status: 404 } };
  const product = model.getContext('/Products(1)');
  // The deletion waits for the submit. Its promise is rejected, as the request has failed, but the
  // entity leaves the data all the same: a 404 means that the server does not have it either.
  const deletion = product.delete();
  submit(model);
  await expect(deletion).rejects.toMatchObject({ statusCode: 404 });
  await platform.flush();
  expect(product.getObject()).toBeUndefined();
});

it('a new entity that is saved leaves alone what was typed below it meanwhile', async () => {
  const { service, model } = await start();
  const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
  const make = (Text: string) =>
    model.createEntry('Parts', { context: product, properties: { Text } })!;
  const [first, second] = [make('a'), make('b')];
  let late = first;
  const part = (No: number, Text: string) =>
    service.entity(`Parts(Product=7,No='${No}')`, { Product: 7, No: String(No), Text });
  service.answers['POST Products'] = () => {
    // This part is made after the body of the POST was written, so the service has not seen it and
    // its answer names two parts. It must stay a new entry and may not be taken for one of those
    // two.
    late = make('c');
    // The first part was sent as 'a' and comes back as 'a'. The later 'a2' has to lie over that as
    // a change of part 1.
    model.setProperty('Text', 'a2', first);
    const results = [part(1, 'a'), part(2, 'b')];
    return { d: service.entity('Products(7)', { ID: 7, Parts: { results } }) };
  };
  service.answers['POST Products(7)/Parts'] = { d: part(3, 'c') };
  submit(model);
  await platform.flush();

  expect([first, second].map(String)).toEqual([
    "/Parts(Product=7,No='1')",
    "/Parts(Product=7,No='2')",
  ]);
  expect([first, second, late].map((one) => one.getProperty('Text'))).toEqual(['a2', 'b', 'c']);
  submit(model);
  await platform.flush();
  // The second submit sends what was left: the late part as a creation below the saved product,
  // and the text of the first one as a MERGE.
  expect(service.log).toEqual([
    'POST Products',
    'POST Products(7)/Parts',
    "MERGE Parts(Product=7,No='1')",
  ]);
  expect([String(late), model.hasPendingChanges()]).toEqual(["/Parts(Product=7,No='3')", false]);
});

// In each row the second part is the one that is typed into, and its place must be found among the
// parts that are read. '30' has to match '30.00' by value, 'a' has to match 'A' by its No, and in
// the last row the No of '0' goes before the place in the list.
it.each([
  ['writes decimals with all their places', [{ Text: '20' }, { Text: '30' }], ['20.00', '30.00']],
  [
    'changes what is sent',
    [
      { No: '0', Text: 'a' },
      { No: '1', Text: 'a' },
    ],
    ['A', 'A'],
  ],
  ['has another order', [{ Text: 'a' }, { No: '0', Text: 'a' }], ['a', 'a'], '0'],
])(
  'what is typed below a new entity reaches that though the answer to its save names no parts: the service %s',
  async (_title, sent, made, No = '1') => {
    const { service, model } = await start();
    const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
    const [, second] = sent.map((properties) =>
      model.createEntry('Parts', { context: product, properties }),
    );
    const results = made.map((Text, index) =>
      service.entity(`Parts(Product=7,No='${index}')`, { Product: 7, No: String(index), Text }),
    );
    // The answer to the creation has no Parts, so the model reads them itself to learn their keys.
    service.answers['GET Products(7)/Parts'] = { d: { results } };
    service.answers['POST Products'] = () => {
      model.setProperty('Text', 'typed', second);
      return { d: service.entity('Products(7)', { ID: 7 }) };
    };
    submit(model);
    await platform.flush();
    const key = `Parts(Product=7,No='${No}')`;
    // The typed text must be under the key of the right part. A guess by position would give No 1
    // in the last case, where No 0 is right.
    expect(model.getPendingChanges()).toMatchObject({ [key]: { Text: 'typed' } });
    submit(model);
    await platform.flush();
    expect([service.log.at(-1), String(second)]).toEqual([`MERGE ${key}`, `/${key}`]);
    expect(model.hasPendingChanges()).toBe(false);
  },
);

it('what was typed into an entity that has left with the one above it holds up no save, but others keep it', async () => {
  const { service, model } = await start();
  const part = "Parts(Product=1,No='1')";
  const entity = (key: string) => ({ d: service.entity(key, { Text: 'old', Name: 'old' }) });
  service.answers['GET Products(1)/Parts'] = { d: { results: [entity(part).d] } };
  // A part and a category are both reached through the product, and both are changed. The deletion
  // of the product takes the part with it on this server, but not the category.
  service.answers['GET Products(1)/Category'] = entity('Categories(7)');
  model.read('/Products(1)/Parts');
  model.read('/Products(1)/Category');
  await platform.flush();
  model.setProperty(`/${part}/Text`, 'typed');
  model.setProperty('/Categories(7)/Name', 'typed');

  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  // The part is gone when the model asks for it, while the category is still found. So the change
  // of the first is dropped and that of the second stays pending.
  service.answers[`GET ${part}`] = { status: 404 };
  service.answers['GET Categories(7)'] = entity('Categories(7)');
  model.remove('/Products(1)');
  await platform.flush();
  expect(Object.keys(model.getPendingChanges())).toEqual(['Categories(7)']);
});

it('what was typed below a deleted entity stays out of a new one that gets its key', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { service, model } = await start();
  const part = (Text: string) =>
    service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text });
  service.answers['GET Products(1)/Parts'] = { d: { results: [part('old')] } };
  model.read('/Products(1)/Parts');
  await platform.flush();
  model.setProperty("/Parts(Product=1,No='1')/Text", 'typed');
  // The deletion waits for the submit, so the typed text, the deletion and the new product all go
  // in one save.
  model.remove('/Products(1)', { groupId: 'changes' });
  service.answers["MERGE Parts(Product=1,No='1')"] = { status: 404 };
  service.answers["GET Parts(Product=1,No='1')"] = { d: part('new') };

  const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
  const made = model.createEntry('Parts', { context: product, properties: { Text: 'new' } })!;
  // The service gives the new product and its part the keys of the former ones. The old change
  // lies under just that key, and it would cover the 'new' of the part if it were kept.
  service.answers['POST Products'] = {
    d: service.entity('Products(1)', { ID: 1, Parts: { results: [part('new')] } }),
  };
  submit(model);
  await platform.flush();
  expect([String(made), made.getProperty('Text')]).toEqual(["/Parts(Product=1,No='1')", 'new']);
});

describe('what is typed below a new entity while that is saved, right before the link breaks,', () => {
  const key = "Parts(Product=7,No='1')";

  async function save(model: ODataModel) {
    const { outcomes } = submit(model);
    await platform.flush();
    return outcomes;
  }

  // Leaves the model with a saved product whose parts are still without a key: the answer names
  // none, and the read that would tell them fails with 503. What was typed into the second part
  // has no address yet. Calling end() lets that read succeed.
  async function startOutage() {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, model } = await start();
    const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
    // Both parts have the same text, so they can be told apart by their No alone.
    const [, second] = ['0', '1'].map((No) =>
      model.createEntry('Parts', { context: product, properties: { No, Text: 'a' } }),
    );
    service.answers['GET Products(7)/Parts'] = { status: 503 };
    service.answers['POST Products'] = () => {
      model.setProperty('Text', 'typed', second);
      return { d: service.entity('Products(7)', { ID: 7 }) };
    };
    await save(model);
    // this service changes what is sent
    const results = ['0', '1'].map((No) =>
      service.entity(`Parts(Product=7,No='${No}')`, { Product: 7, No, Text: 'A' }),
    );
    const end = () => {
      service.answers['GET Products(7)/Parts'] = { d: { results } };
    };
    return { service, model, end };
  }

  it('counts as pending, and goes out with the next save', async () => {
    const { service, model, end } = await startOutage();
    expect(model.hasPendingChanges()).toBe(true);
    // The parts still cannot be read, so this save must end with an error. Success would tell the
    // user that the typed text is stored.
    expect((await save(model)).map(([name]) => name)).toEqual(['error']);

    end();
    service.answers[`MERGE ${key}`] = ({ data }) => {
      expect(data).toMatchObject({ Text: 'typed' });
      return { status: 204 };
    };
    // This time the parts are read first, the text finds its key, and a MERGE follows within the
    // same submit.
    expect((await save(model)).map(([name]) => name)).toEqual(['success']);
    expect([service.log.at(-1), model.hasPendingChanges()]).toEqual([`MERGE ${key}`, false]);
  });

  it('stays away when it was taken back', async () => {
    const { model, end } = await startOutage();
    // The reset has to reach also a text that is held back without a key. Otherwise it would come
    // up again as soon as the parts can be read.
    model.resetChanges();
    end();
    await save(model);
    expect(model.getPendingChanges()).toEqual({});
  });

  it('replaces nothing that is typed later', async () => {
    const { model, end } = await startOutage();
    end();
    // Here the page reads the parts, and its callback types into the same one. The text that was
    // held back is the older of the two, so it may not be laid over 'newer' afterwards.
    model.read('/Products(7)/Parts', {
      success: () => model.setProperty(`/${key}/Text`, 'newer'),
    });
    await platform.flush();
    expect(model.getPendingChanges()).toMatchObject({ [key]: { Text: 'newer' } });
  });

  it('holds up no other change while the link hangs', async () => {
    const { service, model } = await startOutage();
    // The spy records the timers, so that the test can let them run out by hand instead of
    // waiting.
    const timers = vi.spyOn(globalThis, 'setTimeout');
    const network = new HeldNetwork((below) => below - 1);
    service.answers['MERGE Products(1)'] = { status: 204 };
    model.setProperty('/Products(1)/Name', 'Saw');
    submit(model);
    await network.letThrough(0);

    // Timers of more than a second are taken to be those that limit a wait. Running them tells the
    // model that the held read will not be answered, and the change of product 1 can go.
    for (const [runOut, delay] of timers.mock.calls) {
      if (delay! > 1000) {
        runOut();
      }
    }
    await network.letThrough(1);
    expect(service.log.at(-1)).toBe('MERGE Products(1)');
    await network.finish();
  });
});

it('a new entity is saved though a link that breaks then keeps those below it from being read', async () => {
  const { service, model } = await start();
  const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
  model.createEntry('Parts', { context: product, properties: { Text: 'a' } });
  service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
  const timers = vi.spyOn(globalThis, 'setTimeout');
  const network = new HeldNetwork(() => 0);
  const { outcomes } = submit(model);
  // there and back
  await network.letThrough(2);
  expect([service.log, outcomes]).toEqual([['POST Products'], []]);

  // Once the wait for the parts has run out, the save ends a single time and nothing is pending.
  // The product and its part were stored by the POST, whose answer has arrived.
  for (const [runOut, delay] of timers.mock.calls) {
    if (delay! > 1000) {
      runOut();
    }
  }
  await network.letThrough(0);
  expect([outcomes.length, model.hasPendingChanges()]).toEqual([1, false]);
  await network.finish();
});

it.each([true, false])(
  'what is deleted below a new entity while it is saved goes, whether the answer names parts: %s',
  async (isNamed) => {
    const { service, model } = await start();
    const product = model.createEntry('/Products', { properties: { Name: 'Set' } })!;
    const [, second] = ['a', 'b'].map((Text) =>
      model.createEntry('Parts', { context: product, properties: { Text } }),
    );
    const results = ['a', 'b'].map((Text, index) =>
      service.entity(`Parts(Product=7,No='${index}')`, { Product: 7, No: String(index), Text }),
    );
    service.answers['GET Products(7)/Parts'] = { d: { results } };
    let deletion: Promise<void> | undefined;
    service.answers['POST Products'] = () => {
      // The part is in the body that was sent already, so the service creates it and a deletion of
      // its own is needed. The key comes from the answer or, where that names no parts, from a
      // read.
      deletion = second!.delete();
      return {
        d: service.entity('Products(7)', { ID: 7, ...(isNamed && { Parts: { results } }) }),
      };
    };
    submit(model);
    await platform.flush();
    await deletion;
    expect(service.log.at(-1)).toBe("DELETE Parts(Product=7,No='1')");
    expect(model.hasPendingChanges()).toBe(false);
  },
);

// Versions would tell which answer is newer, but one of the two sides lacks them here: first the
// answer to the save has none, then the entity that was read. The order in which the requests went
// out has to decide.
it.each([
  ['the save', { etag: '"1"' }, {}],
  ['an answer', {}, { etag: '"2"' }],
])(
  'what is saved stays over an older answer, also where %s names no version',
  async (_what, metadata, headers) => {
    const { service, model } = await start();
    service.answers['GET Products(1)'] = {
      d: service.entity('Products(1)', { ID: 1, Name: 'Hammer' }, metadata),
    };
    model.read('/Products(1)');
    await platform.flush();
    service.answers['MERGE Products(1)'] = { status: 204, headers };
    // the read was there first, and its answer comes last
    const network = new HeldNetwork((below) => below - 1);
    model.read('/Products(1)');
    // One message brings the read to the service, which answers with 'Hammer'. The save then goes
    // there and back before that answer is let through, so an outdated value arrives last.
    await network.letThrough(1);
    model.setProperty('/Products(1)/Name', 'Saw');
    submit(model);
    await network.finish();
    expect(model.getProperty('/Products(1)/Name')).toBe('Saw');
  },
);

it('what a function makes of an entity that is being saved stays', async () => {
  const { service, model } = await start();
  // Sets what a read of the product gives from now on and returns the same, so that the function
  // can use it as its own answer.
  const show = (Name: string, etag: string) => {
    service.answers['GET Products(1)'] = {
      d: service.entity('Products(1)', { ID: 1, Name }, { etag }),
    };
    return service.answers['GET Products(1)'];
  };
  service.answers['MERGE Products(1)'] = () => {
    show('Saw', '"2"');
    return { status: 204, headers: { etag: '"2"' } };
  };
  service.answers['POST Discount'] = () => show('Cheap saw', '"3"');
  // the first one first
  const network = new HeldNetwork(() => 0);
  model.setProperty('/Products(1)/Name', 'Saw');
  submit(model);
  // The save is sent and held. The function and the read start while it is open, so their answers
  // can be newer than what the save has sent.
  await network.letThrough(0);
  model.callFunction('/Discount', { method: 'POST' });
  model.read('/Products(1)');
  await network.finish();
  // The end state must be that of version '"3"'. If the save laid its 'Saw' over it when it ended,
  // the work of the function would be lost from view.
  expect(model.getProperty('/Products(1)')).toMatchObject({
    Name: 'Cheap saw',
    __metadata: { etag: '"3"' },
  });
});

it('an entity can be deleted while one save is under way and the next one waits', async () => {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const model = new ODataModel(service.url);
  model.read('/Products(1)');
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  // After the loop the save of 'Saw' is under way and that of 'Axe' waits behind it, as nothing
  // was let through.
  for (const name of ['Saw', 'Axe']) {
    model.setProperty('/Products(1)/Name', name);
    submit(model);
    await network.letThrough(0);
  }
  // The deletion has to find its turn among the two saves. If it went out with the version that
  // the model knows now, a save that is answered before it could have made that version outdated.
  const deletion = model.getContext('/Products(1)').delete();
  await network.finish();
  await deletion;
  expect(store.products).toEqual([]);
});

describe('a request of its own', () => {
  it('creates and removes', async () => {
    const { service, model } = await start();
    service.answers['POST Products'] = { d: service.entity('Products(7)', { ID: 7 }) };
    const success = vi.fn();
    // No group is named, so both requests go without a submit. The date is written as '/Date(5)/',
    // with the milliseconds of the Date.
    model.create('/Products', { Since: new Date(5) }, { success, urlParameters: { a: 'b c' } });
    model.remove('/Products(1)', { success });
    await platform.flush();

    expect(success).toHaveBeenCalledTimes(2);
    expect(service.log).toEqual(['POST Products?a=b c', 'DELETE Products(1)']);
    expect(service.requests.at(-2)?.data).toEqual({ Since: '/Date(5)/' });
    // The version that was read goes along with a deletion, too, so that a product that others
    // have changed since is not removed unseen.
    expect(service.requests.at(-1)?.headers).toMatchObject({ 'if-match': '"1"' });
    expect(model.getProperty('/Products(1)')).toBeUndefined();
    expect(model.getProperty('/Products(7)/ID')).toBe(7);
  });

  it('that waits for a submit can be taken back', async () => {
    const { service, model } = await start();
    const error = vi.fn();
    const handle = model.create('/Products', {}, { groupId: 'changes', error });
    model.remove('/Products(1)', { groupId: 'changes', error });
    expect(model.iPendingDeferredRequests).toBe(2);
    // The second abort must do nothing: the error callback is called once, and the number of
    // waiting requests goes from 2 to 1, not to 0.
    handle.abort();
    handle.abort();
    expect([error.mock.calls.length, model.iPendingDeferredRequests]).toEqual([1, 1]);
    // The second argument takes back the waiting requests as well. The deletion ends with an
    // error, so the two requests have called error once each, and the submit finds nothing to
    // send.
    model.resetChanges(undefined, true);
    submit(model);
    await platform.flush();
    expect([error.mock.calls.length, model.iPendingDeferredRequests]).toEqual([2, 0]);
    expect(service.log).toEqual([]);
  });

  it('about one entity goes with what is taken back of that', async () => {
    const { service, model } = await start();
    const groupId = 'changes';
    const error = vi.fn();
    model.remove('/Products(1)', { groupId, error });
    model.remove('/Categories(0)', { groupId });
    const urlParameters = { ID: 1, Percent: '10' };
    model.callFunction('/Discount', { method: 'POST', urlParameters, groupId, error });
    // The path takes the deletion of product 1 with it and also the function call, whose ID is 1.
    // The deletion of the category has no part in this and is sent.
    model.resetChanges(['/Products(1)'], true);
    submit(model);
    await platform.flush();

    expect(error.mock.calls.map(([{ aborted }]) => aborted)).toEqual([true, true]);
    expect(service.log).toEqual(['DELETE Categories(0)']);
  });

  it('removes the entity to which a navigation property leads', async () => {
    const { service, model } = await start();
    service.answers['GET Products(1)'] = {
      d: service.entity('Products(1)', { Category: service.entity('Categories(0)', { ID: 0 }) }),
    };
    model.read('/Products(1)', { urlParameters: { $expand: 'Category' } });
    await platform.flush();
    // The path is relative and leads through the product to its category. The category has to go,
    // and the product must keep its place and its name.
    model.remove('Category', { context: model.getContext('/Products(1)') });
    await platform.flush();

    expect(model.getProperty('/Categories(0)')).toBeUndefined();
    expect(model.getProperty('/Products(1)/Name')).toBe('Hammer');
  });

  it('calls functions, whose parameters can change as long as they wait', async () => {
    const { service, model } = await start();
    service.answers['POST Discount'] = { d: service.entity('Products(1)', { Price: '1' }) };
    const success = vi.fn();
    const call = model.callFunction('/Discount', {
      method: 'POST',
      urlParameters: { ID: 1, Percent: '10' },
      groupId: 'changes',
      success,
    });
    // The parameters have a context of their own from the start, so that fields can be bound to
    // them before the function is called.
    const context = await call.contextCreated();
    context.setProperty('Percent', '20');
    const deleted = vi.fn();
    // This goes out at once and overtakes the function, which shows that a waiting call is not
    // swept along by other traffic.
    model.remove('/Categories(0)', { success: deleted });
    await platform.flush();
    expect([deleted.mock.calls.length, success.mock.calls.length]).toEqual([1, 0]);
    submit(model);
    await platform.flush();

    // The address is built when the call is sent, so it has the 20 and not the 10 from the start.
    // A decimal is written there with an m at its end.
    expect(service.log).toEqual(['DELETE Categories(0)', 'POST Discount?ID=1&Percent=20m']);
    expect(success).toHaveBeenCalledTimes(1);
    // The result lies below the context of the call, and the product that was returned is updated
    // under its own key as well.
    expect(context.getProperty('$result/Price')).toBe('1');
    expect(model.getProperty('/Products(1)/Price')).toBe('1');
    expect([context.getProperty('Percent'), model.hasPendingChanges()]).toEqual(['20', false]);
  });

  it('a function that its page gives up leaves no changes behind', async () => {
    const { service, model } = await start();
    const urlParameters = { ID: 1, Percent: '10' };
    const call = model.callFunction('/Discount', {
      method: 'POST',
      urlParameters,
      groupId: 'changes',
    });
    const context = await call.contextCreated();
    context.setProperty('Percent', '20');
    expect(model.hasPendingChanges()).toBe(true);
    call.abort();
    expect(model.hasPendingChanges()).toBe(false);
    // After the abort nobody will send these parameters. A later edit must not count as pending,
    // or the model would stay changed for good.
    context.setProperty('Percent', '30');
    submit(model);
    await platform.flush();
    expect([model.hasPendingChanges(), service.log]).toEqual([false, []]);
  });

  it.each([500, 204])(
    'a function that was called at once is not called by a submit, whatever its dialog holds: %i',
    async (status) => {
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      const { service, model } = await start();
      service.answers['POST Discount'] = { status };
      const urlParameters = { ID: 1, Percent: '10' };
      // Without a group the call leaves at once, with a Percent of 10. The later 20 is typed into
      // a call that is over, whether it was refused or not, so the submit has the name of the
      // product alone to save.
      const call = model.callFunction('/Discount', { method: 'POST', urlParameters });
      const context = await call.contextCreated();
      await platform.flush();
      context.setProperty('Percent', '20');
      model.setProperty('/Products(1)/Name', 'Saw');
      const { outcomes } = submit(model);
      await platform.flush();
      expect(outcomes.map(([name]) => name)).toEqual(['success']);
      expect(service.log).toEqual(['POST Discount?ID=1&Percent=10m', 'MERGE Products(1)']);
      expect([context.getProperty('Percent'), model.hasPendingChanges()]).toEqual(['20', false]);
    },
  );

  // Each row says what the user does after the refusal and which calls the service must then see.
  // In the last row the new call replaces the refused one, so that it is called with 7 and not
  // with 20 as well.
  it.each<[then: string, act: (model: ODataModel, call: Context) => unknown, sent: string[]]>([
    ['goes out again with the next submit', () => {}, ['20']],
    [
      'takes a corrected parameter along',
      (_model, call) => call.setProperty('Percent', '5'),
      ['5'],
    ],
    [
      'is left where the page calls the function anew',
      (model) =>
        model.callFunction('/Discount', {
          method: 'POST',
          urlParameters: { ID: 1, Percent: '7' },
          groupId: 'changes',
        }),
      ['7'],
    ],
  ])('a refused function with parameters of the user %s', async (_then, act, sent) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service, model } = await start();
    service.answers['POST Discount'] = { status: 500 };
    const ends: string[] = [];
    const call = model.callFunction('/Discount', {
      method: 'POST',
      urlParameters: { ID: 1, Percent: '10' },
      groupId: 'changes',
      success: () => ends.push('called'),
      error: () => ends.push('refused'),
    });
    const context = await call.contextCreated();
    context.setProperty('Percent', '20');
    submit(model);
    await platform.flush();
    // The caller has heard of the refusal, but the typed parameters remain as a pending change.
    expect([ends, model.hasPendingChanges()]).toEqual([['refused'], true]);

    service.answers['POST Discount'] = { d: service.entity('Products(1)', { Price: '1' }) };
    service.log.length = 0;
    act(model, context);
    submit(model);
    await platform.flush();
    // The second submit proves that the call is settled: a function that has been accepted must
    // not be called again.
    submit(model);
    await platform.flush();
    // One entry for each value shows that the callback of the refused call is not the only thing
    // that has ended, but the request, too.
    expect(service.log).toEqual(sent.map((value) => `POST Discount?ID=1&Percent=${value}m`));
    expect(model.hasPendingChanges()).toBe(false);
  });
});

// The group 'now' is not deferred, so that deletion is sent at once. With 'changes' it waits for
// the submit and goes in one save with the creation.
it.each([
  ['whose deletion is answered after it', 'now'],
  ['that is deleted in the same save', 'changes'],
])(
  'a new entity stays, without what was typed into the former one, though it has the key of one %s',
  async (_case, groupId) => {
    const { service, model } = await start();
    service.answers['DELETE Products(1)'] = { status: 204 };
    service.answers['POST Products'] = { d: service.entity('Products(1)', { ID: 1, Name: 'New' }) };
    // The last message goes first, so in the first case the creation is answered while the answer
    // to the deletion is still held.
    const network = new HeldNetwork((below) => below - 1);
    // This edit belongs to the former product 1. The new one gets the same key and must not
    // inherit the Price.
    model.setProperty('/Products(1)/Price', '2');
    model.remove('/Products(1)', { groupId });
    await network.letThrough(1);
    const product = model.createEntry('/Products', { properties: { Name: 'New' } })!;
    submit(model);
    await network.letThrough(2);
    expect([service.log, String(product)]).toEqual([
      ['DELETE Products(1)', 'POST Products'],
      '/Products(1)',
    ]);

    model.setProperty('Name', 'typed', product);
    // Now the late answer to the deletion arrives. It concerns the former entity, so it may not
    // remove the new one, nor what was just typed into that.
    await network.finish();
    submit(model);
    await network.finish();
    // The object has exactly these members. A Price here would be the edit of the former product,
    // or a value that was read of it.
    expect([service.log.at(-1), model.getObject('/Products(1)')]).toEqual([
      'MERGE Products(1)',
      { ID: 1, Name: 'typed', __metadata: expect.anything() },
    ]);
  },
);
