/*
 * Checks how the model turns answers of a service into shared entities, and how bindings and paths
 * lead to them. Nearly every test begins with start, which reads one product with its category and
 * parts and returns once the answer is stored. From there the tests look at values, copies and
 * missing properties, at the events of context bindings, and at the cache that maps long paths to
 * short ones. Requests are checked through the service's log, which some tests empty first so that
 * the read of start doesn't count.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v2/types.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** A model that has read a product with its category and its parts. */
async function start(settings: ODataModelSettings = {}, metadata = shopMetadata) {
  const service = new ScriptedService(metadata);
  // The key has its parts in another order than the model's own key for this entity, so that the
  // tests can see it brought into one form.
  const part = service.entity("Parts(No='a%20b',Product=1)", { Product: 1, No: 'a b', Text: 'x' });
  const product = service.entity('Products(ID=1)', {
    ID: 1,
    Name: '/Date(5)/',
    Price: '1.50',
    Since: '/Date(1000)/',
    Opens: 'PT08H30M00S',
    Size: { Width: 1, Measured: '/Date(3602000+0060)/' },
    Category: service.entity('Categories(3)', { ID: 3, Name: 'Tools' }),
    Parts: [part],
  });
  // The property is put into the JSON text, because __proto__ in an object literal would set the
  // prototype. JSON.parse makes it an ordinary property, as a real answer would.
  const answer = JSON.parse(
    JSON.stringify(product).replace('"ID":1', '"ID":1,"__proto__":{"isBad":true}'),
  );
  service.answers['GET Products(1)'] = { d: answer };
  const model = new ODataModel(service.url, settings);
  model.read('/Products(1)', { urlParameters: { $expand: 'Category,Parts' } });
  // Without this the model would be returned before it has any data.
  await platform.flush();
  return { service, model };
}

describe('an entity', () => {
  it('has values of their types', async () => {
    const { model } = await start();
    const read = (path: string) => model.getProperty(`/Products(1)/${path}`);

    // The name looks like a date but is declared as a string, so it stays as it is.
    expect(read('Name')).toBe('/Date(5)/');
    expect(read('Price')).toBe('1.50');
    expect(read('Since')).toEqual(new Date(1000));
    // 8 hours and 30 minutes are 30,600 seconds.
    expect(read('Opens')).toEqual({ __edmType: 'Edm.Time', ms: 30_600_000 });
    // The offset of 60 minutes is taken off: 3,602,000 - 3,600,000 = 2,000 milliseconds.
    expect(read('Size/Measured')).toEqual(new Date(2000));
    // What came under __proto__ must not be inherited by the entity.
    expect(read('isBad')).toBeUndefined();
  });

  it('keeps a value as it came whose type the metadata leave out', async () => {
    // Takes the type out of the metadata; with nothing to convert by, the text is kept.
    const { model } = await start(
      {},
      shopMetadata.replace('Name="Since" Type="Edm.DateTime"', 'Name="Since"'),
    );
    expect(model.getProperty('/Products(1)/Since')).toBe('/Date(1000)/');
  });

  it('is one, however it is named and reached', async () => {
    const { model } = await start();
    const keys = Object.keys(model.oData);

    // Sorts the array in place, so that keys[1] is the part further down. The category and the
    // part have become entries of their own beside the product.
    expect(keys.sort()).toEqual(['Categories(3)', "Parts(Product=1,No='a%20b')", 'Products(1)']);
    for (const path of [
      "/Parts(Product=1,No='a%20b')/Text",
      "/Parts(No='a b', Product=1)/Text",
      "/Products(ID=1)/Parts(Product=1,No='a%20b')/Text",
    ]) {
      // Other orders of the key, a plain blank instead of %20, and the way through the product all
      // end at the same entry.
      expect(model.getProperty(path)).toBe('x');
    }
    expect(model.getProperty('/Products(1)/Category/Name')).toBe('Tools');
    // The last argument asks for the canonical path, which replaces the way through the product by
    // the category's own key.
    expect(model.resolve('/Products(1)/Category/Name', null, true)).toBe('/Categories(3)/Name');
    expect(model.getProperty('/Products(1)/Parts')).toEqual([keys[1]]);
  });

  it('keeps what a later answer leaves out', async () => {
    const { service, model } = await start();
    // This answer has a new price, no date, and only deferred links for the parts and the
    // category. The links must not replace the related entities that are already known.
    service.answers['GET Products(1)'] = {
      d: service.entity('Products(1)', {
        Price: '2',
        Parts: { __deferred: { uri: 'x' } },
        Category: { __deferred: { uri: 'x' } },
      }),
    };
    model.read('/Products(1)', { urlParameters: '$select=Price' });
    await platform.flush();

    expect(model.getProperty('/Products(1)/Price')).toBe('2');
    expect(model.getProperty('/Products(1)/Since')).toEqual(new Date(1000));
    expect(model.getProperty('/Products(1)/Parts').length).toBe(1);
    expect(model.getProperty('/Products(1)/Category/Name')).toBe('Tools');
  });

  it('is given out as a copy, with what is asked for', async () => {
    const { service, model } = await start();
    const copy = model.getObject('/Products(1)');
    copy.Name = 'other';
    // A nested object shows whether the copy is deep; a shallow one would let this 99 into the
    // model.
    copy.Size.Width = 99;
    expect(model.getProperty('/Products(1)/Size/Width')).toBe(1);

    // Category is selected but not expanded, so it comes as a deferred link even though the model
    // has it. Of the parts only the selected text is given, with the metadata.
    expect(
      model.getObject('/Products(1)', { select: 'Price,Category,Parts/Text', expand: 'Parts' }),
    ).toEqual({
      Price: '1.50',
      Parts: [{ Text: 'x', __metadata: expect.anything() }],
      Category: { __deferred: { uri: `${service.url}/Products(ID=1)/Category` } },
      __metadata: expect.anything(),
    });
    const log = vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    // One selected property that was not loaded makes the whole result undefined, and not just
    // that property.
    expect(model.getObject('/Products(1)', { select: 'CategoryID' })).toBeUndefined();
    expect(log.mock.calls[0][0]).toBe(
      'No data loaded for select property: CategoryID of entry: Products(1)',
    );
  });

  it('is read only as far as something is missing', async () => {
    const { model } = await start();
    const isNeeded = (select: string, expand?: string) =>
      model._isReloadNeeded('/Products(1)', { select, expand });

    expect(isNeeded('Name')).toBe(false);
    expect(isNeeded('')).toBe(true);
    expect(isNeeded('Name,Category/Name', 'Category')).toBe(false);
    expect(isNeeded('Name,Parts', 'Parts')).toBe(false);
    // The category is there, but its products have not been read, so the deeper expand needs a
    // request.
    expect(isNeeded('Name,Category', 'Category/Products')).toBe(true);
    // Nothing is known of this product at all.
    expect(model._isReloadNeeded('/Products(2)')).toBe(true);
  });
});

describe('a binding to an entity', () => {
  it('reads it, and follows a navigation property', async () => {
    const { service, model } = await start();
    service.log.length = 0;
    service.answers['GET Products(2)/Category'] = {
      d: service.entity('Categories(4)', { ID: 4, Name: 'Toys' }),
    };
    // Product 2 itself has not been read. Its path is enough to ask for the category.
    const binding = model.bindContext('Category', model.getContext('/Products(2)'));
    const events: string[] = [];
    binding
      .attachChange(() => events.push(String(binding.getBoundContext())))
      .attachDataRequested(() => events.push('requested'))
      .attachDataReceived(() => events.push('received'));
    binding.initialize();
    await platform.flush();
    // The change comes between the two data events, so the new context can already be used when
    // the data is reported as received.
    expect(events).toEqual(['requested', '/Categories(4)', 'received']);
    // The context points to the category by its own key, but remembers the way on which it was
    // reached.
    expect(binding.getBoundContext()?.getDeepPath()).toBe('/Products(2)/Category');

    binding.setContext(model.getContext('/Products(1)'));
    // The category of product 1 came with the first read, so the change comes at once and without
    // a request, as the log confirms below.
    expect(events.slice(3)).toEqual(['/Categories(3)']);
    binding.setContext(null);
    expect(events.slice(4)).toEqual(['null']);
    expect(service.log).toEqual(['GET Products(2)/Category']);
  });

  it('lets others go on before the entity is there', async () => {
    const { service, model } = await start();
    service.answers['GET Products(2)'] = { d: service.entity('Products(2)', { ID: 2 }) };
    const binding = model.bindContext('/Products(2)', null, { createPreliminaryContext: true });
    const states: (boolean | undefined)[] = [];
    binding.attachChange(() => states.push(binding.getBoundContext()?.isPreliminary()));
    binding.initialize();
    await platform.flush();
    // Two changes are expected: one with a context that has no data yet, and one when the product
    // has arrived.
    expect(states).toEqual([true, false]);
  });

  it('tells of a failure, and reads again when it is refreshed', async () => {
    const { service, model } = await start();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const binding = model.bindContext('/Products(2)');
    const failures: boolean[] = [];
    binding
      .attachChange(() => {})
      .attachDataReceived((event) => failures.push(!!event.getParameter('error')));
    binding.initialize();
    await platform.flush();
    // The failure is reported through the event, and the binding is left without a context.
    expect([failures, binding.getBoundContext()]).toEqual([[true], null]);

    service.answers['GET Products(2)'] = { d: service.entity('Products(2)', { ID: 2 }) };
    // The answer exists only from here on, so a context now proves that the refresh has sent a new
    // request.
    binding.refresh();
    await platform.flush();
    expect(binding.getBoundContext()?.getPath()).toBe('/Products(2)');
  });
});

describe('paths', () => {
  it('are remembered with where they lead', async () => {
    const { model } = await start();
    model._writePathCache('/Products(8)', '/Other(1)');
    model._writePathCache('/Products(9)', '/Other(1)', true);
    // Written without the third argument, the entry doesn't lead away from its own path; the other
    // one was written with it and gives its target.
    expect(model.resolveFromCache('/Products(8)')).toBe('/Products(8)');
    expect(model.resolveFromCache('/Products(9)')).toBe('/Other(1)');

    model._writePathCache('/Products(1)/Category/Products(5)', '/Products(5)');
    model._writePathCache('/Categories(3)/Products(5)', '/Products(5)');
    // With the fourth argument the new target also reaches the shorter path through category 3,
    // since the category of product 1 is known to be that one.
    model._writePathCache('/Products(1)/Category/Products(5)', '/Products(6)', false, true);
    expect(model.resolveFromCache('/Categories(3)/Products(5)')).toBe('/Products(6)');
  });

  it('of requests are canonical where that is wanted', async () => {
    const { service, model } = await start({ canonicalRequests: true });
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.log.length = 0;
    model.read('/Products(1)/Category/Products(7)');
    model.read('/Products(1)/Category/Products');
    model.read("/Products(1)/Parts(Product=1,No='a%20b')/Text");
    model.read('/Products(1)/Category/Products', { canonicalRequest: false });
    await platform.flush();

    // The way to a single entity shrinks to its key, and for a collection only the part before it
    // is shortened. The path to a part's text stays whole, and the last read opts out for itself.
    expect(service.log).toEqual([
      'GET Products(7)',
      'GET Categories(3)/Products',
      "GET Products(1)/Parts(Product=1,No='a b')/Text",
      'GET Products(1)/Category/Products',
    ]);
  });

  it('to an entity are known unless there are several', async () => {
    const { model } = await start();
    const bind = (path: string, context: string) => {
      const binding = model.bindContext(path, model.getContext(context));
      binding.attachChange(() => {});
      return binding;
    };
    const way = bind('Category', '/Products(1)');
    expect(model.getDeepPathForCanonicalPath('/Categories(3)')).toBe('/Products(1)/Category');
    // Makes the category of product 2 the same as that of product 1, without a request.
    model._writePathCache('/Products(2)/Category', '/Categories(3)');
    bind('Category', '/Products(2)');
    // Two bindings now lead to the category on different ways, so no single answer is right.
    // Destroying one of them makes the other way the known one.
    expect(model.getDeepPathForCanonicalPath('/Categories(3)')).toBeUndefined();
    way.destroy();
    expect(model.getDeepPathForCanonicalPath('/Categories(3)')).toBe('/Products(2)/Category');
  });

  it('of metadata have the parameters of both', async () => {
    const { service, model } = await start({
      metadataUrlParams: { 'kaw-language': 'DE', a: 'b c' },
    });

    expect(model.getMetadataUrl()).toBe(`${service.url}/$metadata?kaw-language=DE&a=b%20c`);
    // A parameter in the URL wins over the one from the settings, so EN replaces DE, while a is
    // added from the settings. What was already encoded isn't encoded again.
    expect(model._createMetadataUrl('$metadata?kaw-language=EN&x=A%2FB,C')).toBe(
      `${service.url}/$metadata?a=b%20c&kaw-language=EN&x=A%2FB,C`,
    );
    // This model was made without useCache, and so has no key.
    expect(model._getAnnotationCacheKey('/m')).toBeUndefined();
    const cached = new ODataModel(service.url, {
      useCache: true,
      annotationURI: ['/a', '/b'],
      metadata: shopMetadata,
    });
    // Both annotation files have to be answered before the flush, as the key below names the two
    // of them.
    platform.network.answer('/a', shopMetadata);
    platform.network.answer('/b', shopMetadata);
    await platform.flush();
    expect(cached._getAnnotationCacheKey('/m')).toBe(
      '/m#annotations_/a#annotations_/b#annotations',
    );
    // With this flag the annotations within the metadata are left out, so their part is missing at
    // the front of the key.
    cached.bSkipMetadataAnnotationParsing = true;
    expect(cached._getAnnotationCacheKey('/m')).toBe('/a#annotations_/b#annotations');
  });
});
