/*
 * Checks how the metadata document of a service is loaded, how paths and type names are resolved
 * against it, and how further documents are merged in. The loading tests create their objects
 * themselves, because they watch the request, the failed event and the promises. The structure
 * tests go through load(), which hands the document in as text and waits for it, so that the
 * queries after it are synchronous. Each of them loads its own object, as lookups are remembered
 * in it and a merge changes it.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { ODataMetadata } from '../../../../../src/kaw/ui/model/odata/ODataMetadata.ts';
import type { MetadataDocument } from '../../../../../src/kaw/ui/model/odata/v2/metadata/types.ts';
import { platform } from '../../../../support/platform.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';

const URL = 'https://service.example/metadata/$metadata';

async function load(metadata = shopMetadata): Promise<ODataMetadata> {
  const loaded = new ODataMetadata(URL, { metadata });
  await loaded._loadMetadata();
  return loaded;
}

describe('loading', () => {
  it('asks for the document in the language of the user, and tells its age', async () => {
    platform.network.answer(URL, {
      body: shopMetadata,
      headers: { 'Last-Modified': 'Monday', ETag: '"1"' },
    });
    // The given Accept-Language is replaced by the language of the user, en-US, while a header of
    // the caller's own such as x-own is sent unchanged.
    const metadata = new ODataMetadata(URL, {
      headers: { 'Accept-Language': 'xx', 'x-own': 'yes' },
    });
    const result = await metadata._loadMetadata();

    expect(result).toEqual({ metadataString: shopMetadata, lastModified: 'Monday', eTag: '"1"' });
    expect(await metadata.loaded()).toEqual(result);
    expect(platform.network.requests.at(-1)?.headers).toMatchObject({
      'accept-language': 'en-US',
      'kaw-cancel-on-close': 'true',
      'x-own': 'yes',
    });
  });

  it('reads a document that is given, and asks nobody', async () => {
    const count = platform.network.requests.length;
    const metadata = new ODataMetadata(URL, { metadata: shopMetadata });

    // There is no response here, so the result has no age and no tag, just the text.
    expect(await metadata._loadMetadata()).toEqual({ metadataString: shopMetadata });
    expect(platform.network.requests.length).toBe(count);
  });

  it.each([
    ['an error', { status: 500, body: 'secret' }, 'HTTP request failed', 500],
    ['another document', { body: '<feed/>' }, 'Invalid metadata document', 200],
    ['no XML', { body: 'welcome' }, 'The metadata is no XML', 200],
  ])('fails with %s, once for everybody', async (_title, answer, message, statusCode) => {
    platform.network.answer(URL, answer);
    const metadata = new ODataMetadata(URL);
    const failures: object[] = [];
    metadata.attachEvent('failed', (event) => failures.push(event.getParameters()));
    // Asked for before loading starts. With true the promise rejects when loading fails; without
    // it the promise stays pending, as the last step shows.
    const rejected = metadata.loaded(true);
    const failure = expect.objectContaining({
      message: expect.stringContaining(message),
      statusCode,
    });

    await expect(metadata._loadMetadata()).rejects.toEqual(failure);
    await expect(rejected).rejects.toEqual(failure);
    expect(failures).toEqual([failure]);
    // With true as the second argument the call rejects with the same failure but fires no further
    // event.
    await expect(metadata._loadMetadata(undefined, true)).rejects.toEqual(failure);
    expect(failures.length).toBe(1);
    // The promise from loaded() stands first, so it would win the race if it were settled; the
    // plain string wins because it is not.
    await expect(Promise.race([metadata.loaded(), 'still pending'])).resolves.toBe('still pending');
  });
});

describe('the structure of a service', () => {
  it('names types of two schemas, with what they have from their base types', async () => {
    const metadata = await load();
    const product = metadata._getEntityTypeByName('shop.types.Product')!;

    // Both schemas have a type Thing. The bare name finds the one in shop.service, although
    // shop.types comes first, so a full name is needed to reach the other.
    expect(metadata._getEntityTypeByName('Thing')?.namespace).toBe('shop.service');
    expect(metadata._getEntityTypeByPath('/Products(1)/Parts')?.entityType).toBe('shop.types.Part');
    expect(metadata.getKeyPropertyNamesByPath('/Products(1)')).toEqual(['ID']);
    expect(metadata.getKeyPropertyNamesByPath('/Products(1)/Parts(1)')).toEqual(['Product', 'No']);
    expect(metadata._getPropertyMetadata(product, 'Name')?.type).toBe('Edm.String');
    // A property path may go through a complex type, as here, or through a navigation property, as
    // with Category/Name.
    expect(metadata._getPropertyMetadata(product, 'Size/Measured')?.type).toBe(
      'Edm.DateTimeOffset',
    );
    expect(metadata._getPropertyMetadata(product, 'Category/Name')?.type).toBe('Edm.String');
    expect(metadata._getPropertyMetadata(product, 'Other')).toBeUndefined();
    // Goes from a foreign key to the navigation property that it serves.
    expect(metadata._getNavPropertyRefInfo(product, 'CategoryID')?.name).toBe('Category');
    expect(metadata.getUseBatch()).toBe(true);
  });

  // The last step decides: a key makes a single entity, while a set or $count stands for a
  // collection. Best and Discount are functions and follow their return type. The bracket inside
  // the quoted key No='(' must not be taken for the start of another key. A path that ends at a
  // plain property has no entity type.
  it.each([
    ['/Products', 'shop.types.Product', true],
    ['/Products(1)', 'shop.types.Product', false],
    ['/Products/$count', 'shop.types.Product', true],
    ["/Categories(1)/Products(ID=1)/Parts(No='(',Product=1)", 'shop.types.Part', false],
    ['/Best', 'shop.types.Product', true],
    ['/Discount', 'shop.types.Product', false],
    ['/Products(1)/Name', undefined, false],
    ['/Nothing', undefined, false],
  ])('knows where %s leads', async (path, type, isCollection) => {
    const metadata = await load();

    expect(metadata._getEntityTypeByPath(path)?.entityType).toBe(type);
    expect(metadata._isCollection(path)).toBe(isCollection);
  });

  it('follows navigation properties to their ends, and remembers that there is none', async () => {
    const metadata = await load();
    const category = metadata._getEntityTypeByName('shop.types.Category')!;
    const find = vi.spyOn(metadata, '_getNavigationProperty');

    expect(metadata._getEntityAssociationEnd(category, 'Products')).toMatchObject({
      type: 'shop.types.Product',
      multiplicity: '*',
    });
    expect(metadata._getEntityAssociationEnd(category, 'Name')).toBeNull();
    expect(metadata._getEntityAssociationEnd(category, 'Name')).toBeNull();
    // One search for Products and one for Name: the second question about Name is answered from
    // memory. The remembered null must therefore be told apart from a name not yet looked up.
    expect(find).toHaveBeenCalledTimes(2);
    // The key is the property on the category's side and the value is the one on the product's
    // side that refers to it. The opposite direction gives an empty object.
    expect(metadata._getReferentialConstraintsMapping(category, 'Products')).toEqual({
      ID: 'CategoryID',
    });
    const product = metadata._getEntityTypeByName('shop.types.Product')!;
    expect(metadata._getReferentialConstraintsMapping(product, 'Category')).toEqual({});
  });

  // A path is shortened where it comes back to an entity it has already passed: from product 1
  // through its category to product 1 again is just product 1, and Whole leads from a part back to
  // its product. Products(2) is a different entity, so that path stays as it is.
  it.each([
    ['/Products(1)/Name', '/Products(1)/Name'],
    ["/Products('1')/Parts('10')/Whole", "/Products('1')"],
    ['/Products(1)/Category/Products(1)/Name', '/Products(1)/Name'],
    ['/Products(1)/Category/Products(2)', '/Products(1)/Category/Products(2)'],
  ])('reduces %s to %s', async (path, reduced) => {
    expect((await load())._getReducedPath(path)).toBe(reduced);
  });

  it('splits a path at its last navigation property', async () => {
    const metadata = await load();

    // Category and Products(2) are both navigation steps, and the later one makes the cut.
    // Size/Width lies within the product and ends up behind it.
    expect(
      metadata._splitByLastNavigationProperty('/Products(1)/Category/Products(2)/Size/Width'),
    ).toEqual({
      pathBeforeLastNavigationProperty: '/Products(1)/Category',
      lastNavigationProperty: '/Products(2)',
      addressable: true,
      pathAfterLastNavigationProperty: '/Size/Width',
    });
    expect(metadata._splitByLastNavigationProperty('/Products(1)/Parts').addressable).toBe(false);
    // Without a navigation property the whole path counts as the part before, and addressable is
    // true.
    expect(metadata._splitByLastNavigationProperty('/Products(1)/Name')).toEqual({
      pathBeforeLastNavigationProperty: '/Products(1)/Name',
      lastNavigationProperty: '',
      addressable: true,
      pathAfterLastNavigationProperty: '',
    });
  });

  it('finds the entities that a function is about', async () => {
    const metadata = await load();
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const pathOf = (name: string, values: Record<string, unknown>) =>
      metadata._getCanonicalPathOfFunctionImport(
        metadata._getFunctionImportMetadataByName(name)[0],
        values,
      );

    // ID becomes the key, while Percent plays no part in the path. Without values the brackets
    // stay empty, and Best, which returns a collection, gets no key at all.
    expect(pathOf('Discount', { ID: '1', Percent: '5m' })).toBe('/Products(1)');
    expect(pathOf('Discount', {})).toBe('/Products()');
    expect(pathOf('Best', {})).toBe('/Products');
    expect(pathOf('Today', {})).toBe('');
    expect(log).not.toHaveBeenCalled();
    // An entity type that no set can be found for gives an empty path and a log entry. Today gives
    // an empty path as well, but without logging.
    expect(
      metadata._getCanonicalPathOfFunctionImport(
        { name: 'Any', returnType: 'shop.types.Thing' },
        {},
      ),
    ).toBe('');
    expect(log.mock.calls[0][0]).toBe(
      "Cannot determine path of the entity set for the function import 'Any'",
    );
  });

  it('answers paths into the metadata', async () => {
    const metadata = await load();

    // A path may start at a type, as in /#Product, or go from data to its metadata with /#. An @
    // then asks for an attribute, and a name without it for an annotation.
    expect(metadata._getAnnotation('/#Product/Name/@kaw:label')).toBe('Name of the thing');
    expect(metadata._getAnnotation('/Products(1)/Name/#@maxLength')).toBe('40');
    expect(metadata._getAnnotation('/Products(1)/Size/Width/#@type')).toBe('Edm.Int32');
    expect(
      metadata._getAnnotation('/Products(1)/Name/#com.kaw.vocabularies.Common.v1.Label').value,
    ).toEqual({ String: 'Product name' });
  });

  it('merges further documents, each schema for itself', async () => {
    const metadata = await load();
    const schema = (namespace: string, typeName: string, setName: string) => ({
      namespace,
      entityType: [{ name: typeName }, { name: 'Thing' }],
      entityContainer: [
        { name: 'Shop', entitySet: [{ name: setName, entityType: `x.${typeName}` }] },
      ],
    });
    const source: MetadataDocument = {
      dataServices: {
        schema: [schema('shop.types', 'New', 'News'), schema('shop.service', 'New', 'Codes')],
      },
    };
    const sets: { name: string }[] = [];
    // The call changes its first argument and fills sets: Codes, which the service already has, is
    // put there, and News is not.
    metadata.merge(metadata.oMetadata!, source, sets as any);

    const names = metadata
      ._getSchemas()
      .map(({ entityType }) => entityType!.map(({ name }) => name));
    // New is appended to the types of either schema, matched by namespace. Thing exists in both
    // and is not added a second time.
    expect(names).toEqual([
      ['Thing', 'Product', 'Category', 'Part', 'New'],
      ['Thing', 'Currency', 'New'],
    ]);
    expect(sets.map(({ name }) => name)).toEqual(['Codes']);
    expect(metadata._getEntityTypeByName('shop.service.New')).toBeDefined();
  });
});
