/*
 * Checks that a meta model gives bindings access to the metadata and annotations of a service, and
 * that it fetches code lists and value lists on demand. start() waits until the meta model is
 * loaded, so its users can read metadata synchronously; tests that build a model themselves call
 * platform.flush() to let pending work finish before they look at values or logs. Code lists are
 * shared between models with the same service URL and language, while fetched value lists are
 * merged into the metadata of the model that asked.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { ODataMetaModel } from '../../../../../src/kaw/ui/model/odata/ODataMetaModel.ts';
import { ODataModel } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { platform } from '../../../../support/platform.ts';
import { ScriptedService } from '../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';

async function start(metadata = shopMetadata) {
  const service = new ScriptedService(metadata);
  // The language is passed on to later requests for code lists and value lists, which is why
  // kaw-language=DE stands in the URLs expected further down.
  const model = new ODataModel(service.url, { metadataUrlParams: { 'kaw-language': 'DE' } });
  const metaModel = model.getMetaModel();
  await metaModel.loaded();
  return { service, model, metaModel };
}

describe('the metadata', () => {
  it('can be bound to, with its annotations', async () => {
    const { model, metaModel } = await start();
    const read = (path: string) => model.getProperty(path);

    // What stands before ## names data and what follows is looked up in the metadata about it. No
    // product has been read here, so the values come from the metadata alone.
    expect(read('/Products(1)/Name/##com.kaw.vocabularies.Common.v1.Label/String')).toBe(
      'Product name',
    );
    expect(read('/Products(1)/CategoryID/##kaw:value-list')).toBe('standard');
    expect(read('/Products(1)/Size/Width/##type')).toBe('Edm.Int32');
    expect(read('/Products/##name')).toBe('Product');
    expect(metaModel.getODataEntitySet('Codes')?.entityType).toBe('shop.service.Thing');
    expect(metaModel.getODataEntityType('shop.service.Thing')?.property.length).toBe(1);
    expect(
      metaModel.getFunctionImportParameterContext('Discount', 'Percent').getProperty('type'),
    ).toBe('Edm.Decimal');
    expect(() => metaModel.getFunctionImportParameterContext('Discount', 'x')).toThrow(
      'Parameter "x" not found for function import "Discount"',
    );
    expect(() => metaModel.getFunctionImportParameterContext('x', 'x')).toThrow(
      'Function import "x" not found',
    );
  });

  it('reaches bindings that were made before it was there', async () => {
    const service = new ScriptedService(shopMetadata);
    const model = new ODataModel(service.url);
    const binding = model.bindProperty(
      '/Products(1)/Name/##com.kaw.vocabularies.Common.v1.Label/String',
    );
    const values: unknown[] = [binding.getValue()];
    binding.attachChange(() => values.push(binding.getValue()));
    await platform.flush();
    expect(model.getObject('/')).toEqual({});
    // Until this call the path with ## gives null and fires no change, even after the first flush.
    // The call brings the meta model into being, and once it is loaded the binding fires a single
    // change with the label.
    model.getMetaModel();
    await platform.flush();
    expect(values).toEqual([null, 'Product name']);
  });
});

it('reports annotations that cannot be had, whenever that is known', async () => {
  const service = new ScriptedService(shopMetadata);
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const model = new ODataModel(service.url, { annotationURI: '/none.xml' });
  // Nobody waits for the annotations at this point, and the failure has to be logged nevertheless.
  // Asking for the metadata later still resolves.
  await platform.flush();
  expect(log.mock.calls.map(([message]) => message)).toEqual(['HTTP request failed']);
  await expect(model.metadataLoaded(true)).resolves.toBeDefined();
});

describe('a code list', () => {
  it('is read once for all models of a service, and reaches the bindings', async () => {
    const { service, model } = await start();
    const currency = (Code: string, Decimals: number | null) =>
      service.entity(`Currencies('${Code}')`, { Code, Text: `${Code}!`, Decimals, ISO: Code });
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.answers['GET Currencies'] = {
      d: [currency('EUR', 2), currency('JPY', 0), currency('XXX', null)],
    };
    // The list is not there when the binding is made, so its value arrives with a change event
    // after the request.
    const binding = model.bindProperty('/##@@requestCurrencyCodes');
    let value: unknown;
    binding.attachChange(() => {
      value = binding.getValue();
    });
    await platform.flush();

    // Decimals becomes UnitSpecificScale and ISO becomes StandardCode. XXX has null and is left
    // out with a log entry, but JPY with 0 stays, so the check has to be for null and not for a
    // falsy value.
    expect(value).toEqual({
      EUR: { Text: 'EUR!', UnitSpecificScale: 2, StandardCode: 'EUR' },
      JPY: { Text: 'JPY!', UnitSpecificScale: 0, StandardCode: 'JPY' },
    });
    expect(log.mock.calls[0][0]).toBe(
      'Ignoring customizing w/o unit-specific scale for code XXX from Currencies',
    );
    expect(service.log).toEqual(['GET Currencies?kaw-language=DE&$skip=0&$top=5000']);
    const other = new ODataModel(service.url, { metadataUrlParams: { 'kaw-language': 'DE' } });
    await other.getMetaModel().loaded();
    // The same object, not an equal one: the second model takes the list that the first has read.
    // getResult() can give it without waiting, as it is already there.
    expect(other.getMetaModel().fetchCodeList('CurrencyCodes').getResult()).toBe(value);
    // A term that the service does not annotate resolves to null, whereas an annotation with an
    // unsupported URL rejects.
    expect(await other.getMetaModel().fetchCodeList('Other')).toBeNull();
    await expect(other.getMetaModel().fetchCodeList('UnitsOfMeasure')).rejects.toThrow(
      `com.kaw.vocabularies.CodeList.v1.UnitsOfMeasure/Url/String has to be './$metadata' for the service ${service.url}`,
    );
  });

  it('that cannot be read is reported', async () => {
    const { metaModel } = await start();
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // No answer is scripted for Currencies here, so the request ends with 404, and the caller gets
    // that error besides the log entry.
    await expect(metaModel.fetchCodeList('CurrencyCodes')).rejects.toMatchObject({
      statusCode: 404,
    });
    expect(log.mock.calls.at(-1)?.[0]).toMatch(/^Couldn't load code list: Currencies for /);
  });

  it('is asked for by language and client alone', () => {
    // One entry can hold several parameters: kaw-client=1&x=2 is cut down to kaw-client=1, as x
    // would not change the list. Language and client are also taken from the metadata URL, as with
    // FR below.
    const model = { aUrlParams: ['kaw-client=1&x=2', 'kaw-language=EN'] } as ODataModel;
    ODataMetaModel.cleanupCodeListModelURLParameters(model, '/m');
    expect(model.aUrlParams).toEqual(['kaw-client=1', 'kaw-language=EN']);
    model.aUrlParams = [];
    ODataMetaModel.cleanupCodeListModelURLParameters(model, '/m?kaw-language=FR');
    expect(model.aUrlParams).toEqual(['kaw-language=FR']);
  });
});

describe('value lists', () => {
  const contextOf = (metaModel: ODataMetaModel, path: string) => metaModel.getMetaContext(path)!;

  it('are there, or are asked for together', async () => {
    // Marks Price as a property with a value list that the metadata does not contain, like
    // CategoryID, so that there are two lists to ask for.
    const { service, model, metaModel } = await start(
      shopMetadata.replaceAll('Name="Price"', 'Name="Price" kaw:value-list="standard"'),
    );
    const known = await metaModel.getODataValueLists(contextOf(metaModel, '/Products(1)/Name'));
    expect(known[''].CollectionPath).toEqual({ String: 'Codes' });
    expect(await metaModel.getODataValueLists(contextOf(metaModel, '/Products(1)/Since'))).toEqual(
      {},
    );

    const annotate = (property: string) => `
      <Annotations Target="shop.types.Product/${property}"><Annotation Term="com.kaw.vocabularies.Common.v1.ValueList">
      <Record><PropertyValue Property="CollectionPath" String="New"/></Record></Annotation></Annotations>`;
    // Both lists are asked for before either is awaited, so one request carries both names. They
    // are sorted in the URL: CategoryID comes first although Price is asked for first. The answer
    // covers CategoryID alone, which makes the promise for Price reject.
    platform.network.answer(
      `${service.url}/$metadata?kaw-language=DE&kaw-value-list=shop.types.Product%2FCategoryID,shop.types.Product%2FPrice`,
      `<edmx:Edmx xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx"><edmx:DataServices>
      <Schema Namespace="shop.types" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
      <EntityType Name="New"/>${annotate('CategoryID')}</Schema></edmx:DataServices></edmx:Edmx>`,
    );
    // Index 4 does not exist yet: the schema has four entity types, and New becomes the fifth when
    // the answer is merged. The change therefore has to be applied after the merge, and the list
    // of changes is then dropped.
    metaModel.aAnnotationChanges = [
      { path: '/dataServices/schema/0/entityType/4/name', value: 'X' },
    ];
    const price = metaModel.getODataValueLists(contextOf(metaModel, '/Products(1)/Price'));
    const category = contextOf(metaModel, '/Products(1)/CategoryID');
    const first = metaModel.getODataValueLists(category);
    // While the request is pending, a second call gets the same promise and starts no further
    // request.
    expect(metaModel.getODataValueLists(category)).toBe(first);

    expect(await first).toEqual({ '': { CollectionPath: { String: 'New' } } });
    await expect(price).rejects.toThrow(/^No value lists returned for \/dataServices\/schema\/0/);
    expect(metaModel.getProperty('/dataServices/schema/0/entityType/4/name')).toBe('X');
    expect(metaModel.aAnnotationChanges).toBeUndefined();
    // The changed name X shows in the meta model, but the metadata object still finds the type as
    // New.
    expect(model.oMetadata._getEntityTypeByName('shop.types.New')).toBeDefined();
    // A context of the wrong kind throws at once instead of returning a promise that rejects.
    expect(() => metaModel.getODataValueLists(metaModel.createBindingContext('/x'))).toThrow(
      '"/x" neither references a property nor a function import parameter',
    );
  });
});
