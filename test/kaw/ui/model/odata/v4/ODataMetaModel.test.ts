/*
 * Checks how an ODataMetaModel turns paths into metadata, annotations, types and edit URLs, with
 * the fixture orders.xml answered by a faked network. A fresh model, a cleared request log and a
 * silenced warning log are set up before each test, and tests that need other documents replace
 * the answers and build their own model. Asynchronous calls load the documents; the synchronous
 * ones, such as getObject or getReducedPath, find something only once that has happened, so many
 * tests first await a request or fetchEntityContainer. The quiet warning log is itself part of
 * several expectations, because some failures must be reported and others must not.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, type MockInstance, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { NameResolver } from '../../../../../../src/kaw/ui/base/NameResolver.ts';
import { SyncPromise } from '../../../../../../src/kaw/ui/base/SyncPromise.ts';
import _MetadataRequestor from '../../../../../../src/kaw/ui/model/odata/v4/lib/_MetadataRequestor.ts';
import type { AnnotationChange } from '../../../../../../src/kaw/ui/model/odata/v4/metaModel/ScopeLoader.ts';
import type { ServiceModel } from '../../../../../../src/kaw/ui/model/odata/v4/metaModel/ServiceModel.ts';
import {
  type DataContext,
  ODataMetaModel,
} from '../../../../../../src/kaw/ui/model/odata/v4/ODataMetaModel.ts';
import { platform } from '../../../../../support/platform.ts';

const SERVICE = 'https://service.example/orders/';
const METADATA = `${SERVICE}$metadata`;
const COUNTRIES = 'https://service.example/countries/$metadata';
const ORDERS = readFileSync(`${import.meta.dirname}/orders.xml`, 'utf8');

/**
 * Wraps a schema in the smallest envelope these tests need; an empty string gives a document
 * without schemas.
 */
const edmx = (schema: string) =>
  `<Edmx Version="4.0"><DataServices>${schema}</DataServices></Edmx>`;
/**
 * Builds a document with one string annotation. The namespace is a parameter because two documents
 * of one model must not define the same one.
 */
const annotations = (namespace: string, target: string, term: string, value: string) =>
  edmx(`<Schema Namespace="${namespace}"><Annotations Target="${target}">
    <Annotation Term="${term}" String="${value}"/></Annotations></Schema>`);

/**
 * Read by the service model at the moment it is asked, so a test may assign a new array before its
 * first request.
 */
let changes: AnnotationChange[];
let metaModel: ODataMetaModel;
let warning: MockInstance<typeof Log.warning>;

beforeEach(() => {
  changes = [];
  // Emptied in place because the log belongs to the shared platform; tests that compare or count
  // requests would otherwise see those of earlier tests.
  platform.network.requests.length = 0;
  // Two shapes of answer are used: an object with body and headers, and a bare string without
  // headers. The countries document is a bare string, which is why its ETag is later expected to
  // be null.
  platform.network.answerAll({
    [METADATA]: {
      body: ORDERS,
      headers: { ETag: 'W/1', 'Last-Modified': 'Sun, 06 Nov 1994 08:49:37 GMT' },
    },
    [COUNTRIES]: edmx(`<Schema Namespace="com.countries"><EntityType Name="Country">
      <Key><PropertyRef Name="Code"/></Key><Property Name="Code" Type="Edm.String"/></EntityType></Schema>`),
    'https://service.example/vocabulary.xml': edmx('<Schema Namespace="com.other"/>'),
  });
  metaModel = create();
  // Keeps the output quiet and records the calls, so that tests can tell a silent undefined from a
  // reported one.
  warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
});

// Destroys whichever model the variable holds at the end of the test, then gives Log its real
// methods back.
afterEach(() => {
  metaModel.destroy();
  vi.restoreAllMocks();
});

/**
 * Builds a model on a service model that has just the three members given here. The annotation
 * files are passed in the order in which they take effect.
 */
function create(annotationUris?: string[]): ODataMetaModel {
  const model: Partial<ServiceModel> = {
    sServiceUrl: SERVICE,
    _requestAnnotationChanges: async () => changes,
    // An error that reaches the reporter is thrown on as an assertion error with its text, instead
    // of passing unnoticed.
    getReporter: () => (error) => expect.unreachable(String(error)),
  };
  return new ODataMetaModel(
    _MetadataRequestor.create({}, '4.0'),
    METADATA,
    annotationUris,
    model as ServiceModel,
  );
}

/**
 * Starts with the @ sign, so it can be appended to a path directly and also serves as the key in a
 * map of annotations.
 */
const label = '@com.vocabulary.Label';
/**
 * Used with toMatchObject, hence a subset: the real type may have more members than these.
 */
const order = { $kind: 'EntityType', $BaseType: 'com.shop.Document', $Key: ['ID'] };

describe('a path', () => {
  // A trailing slash matters: /Orders is the entity set itself, while /Orders/ goes on to its
  // type, the same object shape that /com.shop.Order gives. Key and ID are found although the type
  // derives from com.shop.Document. The constructor row makes sure that names inherited from
  // Object.prototype are not taken for metadata.
  it.each<[string, unknown]>([
    ['/', { $kind: 'EntityContainer' }],
    ['/$EntityContainer', 'com.shop.Container'],
    ['/$EntityContainer/Orders/$kind', 'EntitySet'],
    ['/Orders', { $kind: 'EntitySet', $Type: 'com.shop.Order' }],
    ['/Orders/', order],
    ['/com.shop.Order', order],
    ['/Orders/ID', { $Type: 'Edm.String', $MaxLength: 10 }],
    ['/Orders/$Key', ['ID']],
    ['/Orders/$Type', 'com.shop.Order'],
    ['/Orders/Items/$Partner', 'Order'],
    ['/Orders/Items/Order/Customer/', { $Key: ['ID'] }],
    ['/Orders/$NavigationPropertyBinding/Customer', 'Customers'],
    ['/Orders/$NavigationPropertyBinding/Customer/', { $Key: ['ID'] }],
    ['/Me/Orders/Price/$Scale', 2],
    ['/Orders/Price/', undefined],
    ['/Orders/$count', undefined],
    ['/Orders/constructor', undefined],
    ['/Orders/Unknown/Name@x.Y/$Path', undefined],
    ['/Newest/Price/$Precision', 9],
    ['/Newest/', order],
    ['/Orders/com.shop.Confirm/@$zt5.overload/0/$ReturnType/$Type', 'com.shop.Order'],
    ['/Orders/com.shop.Confirm/@$zt5.overload/0/$ReturnType/Price', { $Precision: 9 }],
    ['/Orders/com.shop.Confirm/$Parameter/Reason', { $Name: 'Reason' }],
    ['/Orders/com.shop.Confirm/Note', { $Type: 'Edm.String' }],
    ['/Orders/Address/City/$Type', 'Edm.String'],
  ])('%s leads to %j', async (path, result) => {
    const value = await metaModel.requestObject(path);
    // Objects are compared by the listed members, primitives and undefined exactly.
    result !== null && typeof result === 'object'
      ? expect(value).toMatchObject(result)
      : expect(value).toBe(result);
    expect(warning).not.toHaveBeenCalled();
  });

  // /Orders@ asks for annotations of the entity set, /Orders/@ for those of its type, as the two
  // $zt5.target rows show. Steps after $Path continue at the property that the annotation names,
  // so Price, ISOCurrency, $Path and then the label give the label of the currency property. An
  // operation reached through /Orders may have other annotations than the one named directly:
  // Reason is Why in one case and General in the other. A lone @ at the end collects the
  // annotations in a map, or gives undefined if there are none.
  it.each<[string, unknown]>([
    [`/Orders/Price${label}`, 'The price'],
    [`/Orders/Price@Org.OData.Measures.V1.ISOCurrency/$Path${label}`, 'In'],
    [`/Orders/Price@Org.OData.Measures.V1.ISOCurrency/$Path/$kind`, 'Property'],
    ['/Orders@com.vocabulary.Title/$Path/$MaxLength', undefined],
    ['/Orders@com.vocabulary.Title/$Path/$Nullable', false],
    ['/Orders@com.vocabulary.Columns/0/Value/$Path/$Scale', 2],
    ['/Orders@com.vocabulary.Columns/1/$PropertyPath', 'Note'],
    ['/Orders/@com.kaw.vocabularies.Common.v1.Messages/$Path', 'Note'],
    ['/Orders/@$zt5.target', 'com.shop.Order'],
    ['/Orders@$zt5.target', 'com.shop.Container/Orders'],
    ['/Orders/ID@$zt5.target', 'com.shop.Document/ID'],
    ['/Orders/@kawui.name', 'com.shop.Order'],
    ['/Orders/com.shop.Confirm/@kawui.name', 'com.shop.Confirm'],
    [`/Orders/com.shop.Confirm/Reason${label}`, 'Why'],
    ['/Orders/com.shop.Confirm/Reason@', { [label]: 'Why', '@com.vocabulary.Hidden': true }],
    [`/com.shop.Confirm/Reason${label}`, 'General'],
    ['/Orders/Note@', undefined],
  ])('of annotations, %s, leads to %j', async (path, result) => {
    // Stricter than the comparison above: the map for Reason@ must not hold a further annotation.
    expect(await metaModel.requestObject(path)).toEqual(result);
    expect(warning).not.toHaveBeenCalled();
  });

  // Malformed or unresolvable paths do not reject; they give undefined and leave a warning that
  // ends with the path. The last row shows that an exception thrown by a called function is
  // treated the same way.
  it.each([
    ['/com.unknown.Type/x', 'Unknown qualified name com.unknown.Type at /com.unknown.Type/x'],
    // its document does not hold it
    [
      '/com.vocabulary.Term/x',
      'Unknown qualified name com.vocabulary.Term at /com.vocabulary.Term/x',
    ],
    ['/Orders/Note@@none', 'none is not a function but: undefined at /Orders/Note@@none'],
    ['/Orders/Note@@eval', 'eval is not a function but: undefined at /Orders/Note@@eval'],
    ['/Orders/Note@@f(1', "Expected ')' instead of '1' at /Orders/Note@@f(1"],
    ['/Orders/Note@@f(1 2)', /^Expected ',' or '\]' .*: 1 <--2 at/],
    ['/Orders/Note@@f@x', 'Unsupported path after @@f at /Orders/Note@@f@x'],
    ['/Orders/Note@@.bad', 'Error calling .bad: Error: no at /Orders/Note@@.bad'],
  ])('%s is reported', async (path, message) => {
    // A name with a leading dot, such as .bad, is looked up in this object.
    const scope = {
      bad() {
        throw new Error('no');
      },
    };
    expect(await metaModel.requestObject(path, undefined, { scope })).toBeUndefined();
    expect(warning).toHaveBeenLastCalledWith(
      typeof message === 'string' ? message : expect.stringMatching(message),
      path,
      'kaw.ui.model.odata.v4.ODataMetaModel',
    );
  });

  it('can name functions of a scope', async () => {
    // Joins value and arguments so that one string shows both: the arguments 5 and {x} turn into
    // 5,{x} when the array is made a string.
    const format = vi.fn((value, details) => `${value}-${details.arguments}`);
    // After the template literal is read, the path holds one backslash before each brace. The
    // argument parser removes these too, so the function receives {x}.
    const path = `/Orders/Price${label}@@.format(5,'\\{x\\}')`;
    const parameters = { scope: { format }, $$valueAsPromise: true };
    expect(await metaModel.requestObject(path, undefined, parameters)).toBe('The price-5,{x}');
    // The second argument describes the call. Its context stands for the path before @@, not for
    // the whole path, and the caller's $$valueAsPromise is handed through.
    expect(format.mock.calls[0]?.[1]).toMatchObject({
      $$valueAsPromise: true,
      schemaChildName: 'com.shop.Order',
      context: metaModel.getContext(`/Orders/Price${label}`),
    });
    // Without a leading dot no scope is needed for this name; none is passed here.
    expect(await metaModel.requestObject('/@@requestCurrencyCodes')).toBeNull();
  });

  it('calls what the application has loaded only for its bindings', async () => {
    const pay = vi.fn(() => 'paid');
    // Defining is not enough: requireSync runs the definition, after which the module my/bank
    // counts as loaded and can be named my.bank.
    kaw.ui.define('my/bank', [], { pay });
    kaw.ui.requireSync('my/bank');
    // Turns the $Path of an annotation into a computed one, so that following it would lead to the
    // function. The new answer is set before the model is asked for its first path.
    const body = ORDERS.replace('Path="Note"', 'Path="@@my.bank.pay"');
    platform.network.answer(METADATA, { body });
    const read = (path: string, scope?: object) =>
      metaModel.requestObject(path, undefined, { scope });

    // An empty scope object is sufficient for the loaded module to be found.
    expect(await read('/Orders/Note@@my.bank.pay', {})).toBe('paid');
    // Forgets the permitted call above; without this the final check would count it.
    pay.mockClear();
    // as in the target of a message, in a text of a card, and in an annotation that a binding follows
    await read('/Orders/Note@@my.bank.pay');
    // Here a scope is given, but its WITHOUT_MODULES mark excludes loaded modules.
    await read('/Orders/Note@@my.bank.pay', { [NameResolver.WITHOUT_MODULES]: true });
    // The scope is the same as in the permitted call. What differs is that the name comes from the
    // metadata and not from the path of the binding.
    await read('/Orders/@com.kaw.vocabularies.Common.v1.Messages/$Path/x', {});
    expect(pay).not.toHaveBeenCalled();
  });

  it('is relative to a context', () => {
    const context = metaModel.getContext('/T');
    // No path and an empty path both mean the context itself, an absolute path ignores it, and an
    // annotation is appended without a slash.
    expect(
      [undefined, '', '/x', './Name', '@Term', 'Name'].map((path) =>
        metaModel.resolve(path, context),
      ),
    ).toEqual(['/T', '/T', '/x', '/T/Name', '/T@Term', '/T/Name']);
    expect(() => metaModel.resolve('.Name', context)).toThrow('Unsupported relative path: .Name');
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // A relative path without a context is no exception but an error in the log and a null result.
    expect(metaModel.fetchObject('Name').getResult()).toBeNull();
    expect(error.mock.calls[0]?.slice(0, 2)).toEqual(['Invalid relative path w/o context', 'Name']);
  });
});

describe('documents', () => {
  it('are read when a path needs them, and at once afterwards', async () => {
    // Loads the main document. The country type lives in another one, so the synchronous read that
    // follows still finds nothing.
    await metaModel.fetchEntityContainer();
    expect(metaModel.getObject('/Orders/Address/Country/Code')).toBeUndefined();
    expect(await metaModel.requestObject('/Orders/Address/Country/Code')).toMatchObject({
      $Type: 'Edm.String',
    });
    // Also reaches the country type, by way of the entity set, now without waiting.
    expect(metaModel.getObject('/Countries/')).toMatchObject({ $Key: ['Code'] });
    // Compares the whole log: the two documents are requested in this order and once each,
    // although several paths needed them.
    expect(platform.network.requests.map(({ url }) => url)).toEqual([METADATA, COUNTRIES]);
    expect(metaModel.getETags()).toEqual({ [METADATA]: 'W/1', [COUNTRIES]: null });
    // The number is the Last-Modified header of the main document in milliseconds. The result has
    // to be later, as the countries document came without such a header.
    expect(metaModel.getLastModified().getTime()).toBeGreaterThan(784111777000);
  });

  // Both files annotate the same property with the same term, so the expected value two depends on
  // their order in the array.
  it('are annotated by files, of which the last one wins, and by the application', async () => {
    const [one, two] = [`${SERVICE}one.xml`, `${SERVICE}two.xml`];
    const target = 'com.shop.Order/Price';
    platform.network.answerAll({
      [one]: annotations('a1', target, 'com.vocabulary.Label', 'one'),
      [two]: annotations('a2', target, 'com.vocabulary.Label', 'two'),
    });
    // The second change concerns a type whose document is not loaded at first. It has to be kept
    // and applied when that document arrives.
    changes = [
      { path: '/Orders/Note@x.Y', value: 'changed' },
      { path: '/Countries/Code@x.Y', value: 'later' },
    ];
    // Replaces the model from the setup, which knows neither of the two files.
    metaModel = create([one, two]);

    expect(await metaModel.requestObject(`/Orders/Price${label}`)).toBe('two');
    // Can be read synchronously because the request above has loaded the main document and applied
    // the changes to it.
    expect(metaModel.getObject('/Orders/Note@x.Y')).toBe('changed');
    expect(await metaModel.requestObject('/Countries/Code@x.Y')).toBe('later');
  });

  it('must not contradict each other', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const file = `${SERVICE}one.xml`;
    // Uses the namespace of the main document on purpose; target and term play no part in the
    // conflict.
    platform.network.answer(file, annotations('com.shop', 'x.Y', 'x.Z', ''));
    await expect(create([file]).requestObject('/')).rejects.toThrow(
      'A schema cannot span more than one document: com.shop',
    );
    // The log entry names the offending file, which the message of the rejection does not.
    expect(error.mock.calls[0]?.[1]).toBe(file);

    const reference = (uri: string) =>
      `<Reference Uri="${uri}"><Include Namespace="com.countries"/></Reference>`;
    // Puts the references next to DataServices and before it, not inside.
    const withReference = (content: string) =>
      edmx('').replace('<DataServices>', `${content}<DataServices>`);
    // The relative address is resolved against the annotation file: ../other/$metadata seen from
    // orders/one.xml becomes other/$metadata at the root of the host, as the message below shows.
    // The main document refers to the same namespace elsewhere, hence the conflict.
    platform.network.answer(file, withReference(reference('../other/$metadata')));
    // The previous model has failed with the earlier content of the file, so a new one is needed.
    metaModel = create([file]);
    await expect(metaModel.requestObject('/Countries/')).rejects.toThrow(
      `schema is referenced by following URLs: ${COUNTRIES}, https://service.example/other/$metadata`,
    );
  });

  it('can be loaded ahead', async () => {
    // With true the call returns null, not a promise. The request that follows shares the document
    // already on its way, so the log holds one entry.
    expect(metaModel.fetchEntityContainer(true)).toBeNull();
    expect(await metaModel.requestObject('/Orders/$kind')).toBe('EntitySet');
    expect(platform.network.requests).toHaveLength(1);
  });
});

describe('where changes go', () => {
  // Values that the faked context returns for a path. The predicate supplies the key where a path
  // has none, as after a navigation to one entity, for an index or for an operation; transient
  // marks an entity that has no key yet.
  const entities: Record<string, object> = {
    "/Orders('1')/Customer": { '@$zt5._': { predicate: "('C1')" } },
    '/Orders/-1': { '@$zt5._': { transient: 'g' } },
    '/Orders/0': { '@$zt5._': { predicate: "('0')" } },
    '/Newest(...)': { '@$zt5._': { predicate: "('9')" } },
    "/Orders('1')/com.shop.Confirm(...)": { '@$zt5._': { predicate: "('2')" } },
    "/Orders('1')/Address/Country": { '@$zt5._': { predicate: "('DE')" } },
  };
  // Offers just the two methods used here. SyncPromise makes the value available at once, and a
  // path not listed above gives undefined.
  const contextOf = (path: string) =>
    ({
      getPath: () => path,
      fetchValue: (entityPath: string) => SyncPromise.resolve(entities[entityPath]),
    }) as Partial<DataContext> as DataContext;

  // Columns are context path, property, edit URL, entity path and property path. For
  // /Orders('1')/Customer the key ('C1') is taken from the entity and joined with the bound set to
  // Customers('C1'). In the row with Address/Country/Code the property path crosses into another
  // entity, so Country moves to the entity path and Code remains. A transient entity has no edit
  // URL.
  it.each([
    ["/Orders('1')", 'Address/City', "Orders('1')", "/Orders('1')", 'Address/City'],
    ["/Orders('1')/Customer", 'ID', "Customers('C1')", "/Orders('1')/Customer", 'ID'],
    [
      "/Customers('2')/Orders('1')",
      'Note',
      "Customers('2')/Orders('1')",
      "/Customers('2')/Orders('1')",
      'Note',
    ],
    ["/Orders('1')/Items(3)", 'No', "Orders('1')/Items(3)", "/Orders('1')/Items(3)", 'No'],
    [
      "/Orders('1')/Items(3)/Product('P')",
      'ID',
      "Customers('P')",
      "/Orders('1')/Items(3)/Product('P')",
      'ID',
    ],
    [
      "/Orders('1')",
      'Address/Country/Code',
      "Countries('DE')",
      "/Orders('1')/Address/Country",
      'Code',
    ],
    ['/Me', 'ID', 'Me', '/Me', 'ID'],
    ['/Orders/0', 'Note', "Orders('0')", '/Orders/0', 'Note'],
    ['/Orders/-1', 'Note', undefined, '/Orders/-1', 'Note'],
    ['/Newest(...)', 'Note', "Orders('9')", '/Newest(...)', 'Note'],
    [
      "/Orders('1')/com.shop.Confirm(...)",
      'Note',
      "Orders('2')",
      "/Orders('1')/com.shop.Confirm(...)",
      'Note',
    ],
  ])('for %s, %s it is %s', async (path, property, editUrl, entityPath, propertyPath) => {
    const context = contextOf(path);
    expect(await metaModel.fetchUpdateData(property, context)).toEqual({
      editUrl,
      entityPath,
      propertyPath,
    });
    // With true as third argument no edit URL is determined, so the result is the same for
    // transient and other entities.
    expect(await metaModel.fetchUpdateData(property, context, true)).toEqual({
      entityPath,
      propertyPath,
    });
  });

  it('is also the canonical path of an entity', async () => {
    // Same key and set as the edit URL for this context, with a leading slash.
    expect(await metaModel.fetchCanonicalPath(contextOf("/Orders('1')/Customer"))).toBe(
      "/Customers('C1')",
    );
    await expect(metaModel.fetchCanonicalPath(contextOf('/Orders/-1'))).rejects.toThrow(
      '/Orders/-1: No canonical path for transient entity',
    );
    // Address is a structured property of the order, so the message points to the entity that
    // contains it.
    await expect(metaModel.fetchCanonicalPath(contextOf("/Orders('1')/Address"))).rejects.toThrow(
      "Context /Orders('1')/Address does not point to an entity. It should be /Orders('1')",
    );
    // Synchronous, and therefore placed after the calls that have loaded the metadata.
    expect(metaModel.getUnitOrCurrencyPath("/Orders('1')/Price")).toBe('Currency');
    expect(metaModel.getUnitOrCurrencyPath("/Orders('1')/Note")).toBeUndefined();
  });
});

it('shortens paths that lead back to where they came from', async () => {
  // The methods below do not wait, so the metadata has to be there first.
  await metaModel.fetchEntityContainer();
  const root = "/Orders('1')";
  const path = `${root}/Items(3)/Order/Customer/Orders('1')/Note`;

  // Items(3)/Order leads back to the order the item belongs to and can be dropped, which leaves
  // Customer/Orders('1')/Note. The unshortened path comes first in the list.
  expect(metaModel.getAllPathReductions(path, root)).toEqual([
    path,
    `${root}/Customer/Orders('1')/Note`,
  ]);
  // An index step, Items/3, is reduced like the key form Items(3).
  expect(metaModel.getReducedPath(`${root}/Items/3/Order/Note`, root)).toBe(`${root}/Note`);
  // The parameter named it stands for the entity the operation is bound to, so operation and
  // parameter drop out together.
  expect(metaModel.getReducedPath(`${root}/com.shop.Confirm(...)/$Parameter/it/Note`, root)).toBe(
    `${root}/Note`,
  );
  // The second argument is a limit: nothing above it may be removed. Dropping Items(3)/Order would
  // cut into this root, so the path stays as it is.
  expect(metaModel.getReducedPath(`${root}/Items(3)/Order/Note`, `${root}/Items(3)`)).toBe(
    `${root}/Items(3)/Order/Note`,
  );
});

it('makes the types of properties', async () => {
  // Awaited once to load the metadata; the helper below then takes its results synchronously.
  const price = await metaModel.fetchZT5Type("/Orders('1')/Price");
  expect([price.getName(), price.getConstraints()]).toEqual([
    'kaw.ui.model.odata.type.Decimal',
    { precision: 9, scale: 2 },
  ]);
  const fetch = (path: string, options?: object) =>
    metaModel.fetchZT5Type(`/Orders('1')/${path}`, options).getResult();
  // The same instance is shared by repeated calls. The option parseKeepsEmptyString makes no
  // difference for this property, whereas a format option such as style leads to a separate
  // instance.
  expect(fetch('Price')).toBe(price);
  expect(fetch('Price', { parseKeepsEmptyString: true })).toBe(price);
  expect(fetch('Price', { style: 'short' })).not.toBe(price);
  expect(fetch('ID').getConstraints()).toEqual({ maxLength: 10, nullable: false });
  expect(fetch('CreatedAt').getConstraints()).toEqual({ V4: true });
  // Neither this annotation nor $count below is a declared property, yet both have a fixed type.
  expect(fetch('@$zt5.context.isSelected').getName()).toBe('kaw.ui.model.odata.type.Boolean');
  expect(fetch('Items/$count').getName()).toBe('kaw.ui.model.odata.type.Int64');
  // Checked before the fallbacks below, which do warn.
  expect(warning).not.toHaveBeenCalled();

  const raw = 'kaw.ui.model.odata.type.Raw';
  expect([fetch('Tags').getName(), fetch('Nothing').getName()]).toEqual([raw, raw]);
  expect(warning.mock.calls.map(([text]) => text)).toEqual([
    `Unsupported collection type, using ${raw}`,
    `No metadata for path '/Orders('1')/Nothing', using ${raw}`,
  ]);
});

it('answers what annotations say for an entity', async () => {
  await metaModel.fetchEntityContainer();
  // Keyed by paths relative to the order; a path that is requested in any other form gives
  // undefined.
  const values: Record<string, unknown> = { Price: '10.5', Note: 'x', Code: "it's" };
  const context = {
    getPath: () => "/Orders('1')",
    requestProperty: async (path: string) => values[path],
  } as Partial<DataContext> as DataContext;
  // The second argument says where the annotation was found, which decides what its relative paths
  // refer to.
  const request = (value: unknown, path = '/Orders/Price@x.Y') =>
    metaModel.requestValue4Annotation(value, path, context);
  const path = ($Path: string) => ({ $Path });

  // Braces in a constant text are not taken for a binding.
  expect(await request('{x}')).toBe('{x}');
  expect(await request([path('Code'), { $Decimal: '1' }, path('Code')])).toEqual([
    "it's",
    '1',
    "it's",
  ]);
  // Compared as numbers: 10.5 is greater than 9, whereas as texts '10.5' would come before '9' and
  // give low.
  expect(await request({ $If: [{ $Gt: [path('Price'), { $Int: '9' }] }, 'high', 'low'] })).toBe(
    'high',
  );
  expect(
    await request({
      $And: [{ $Eq: [path('Note'), 'x'] }, { $Not: { $Ne: [path('Price'), 10.5] } }],
    }),
  ).toBe(true);
  // The annotation sits at the customer, so the path means Customer/Orders/Note. It has to be
  // shortened to Note, since the context knows a value under that name alone.
  expect(await request(path('Orders/Note'), '/Orders/Customer/ID@x.Y')).toBe('x');
  await expect(request({ $Apply: [], $Function: 'f' })).rejects.toThrow('Unsupported expression');
});

it('is bound by controls, also before it has come', async () => {
  const binding = metaModel.bindProperty(`/Orders/Price${label}`);
  const list = metaModel.bindList('/Orders/');
  const onChange = vi.fn();
  binding.attachChange(onChange);
  list.attachChange(onChange);
  // Nothing has been requested yet, so the bindings start empty instead of failing.
  expect([binding.getValue(), list.getLength()]).toEqual([undefined, 0]);

  await metaModel.fetchEntityContainer();
  // Change events are sent after the metadata has arrived, so pending work has to finish before
  // the values are checked.
  await platform.flush();
  expect(binding.getValue()).toBe('The price');
  expect(list.getContexts().map((context) => context.getPath())).toContain('/Orders/Price');
  expect(metaModel.bindList('/Orders/Price@').getContexts()[1]?.getPath()).toBe(
    `/Orders/Price${label}`,
  );
  // One event from the property binding and one from the list; both share the listener.
  expect(onChange).toHaveBeenCalledTimes(2);
});
