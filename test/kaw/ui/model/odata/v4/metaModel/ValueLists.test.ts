/*
 * Checks how ODataMetaModel finds the value lists of a property or an action parameter: the kind
 * it reports, the mappings and models it returns, and the annotations it refuses. The tests first
 * have the network answer with small metadata documents, from shop() for the service itself and
 * from lists() for the services it refers to, and then ask the meta model for the list. The
 * variable model is shared with the helpers; it is made before each test and destroyed after it. A
 * test that goes on with other metadata puts a new model in its place.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import _MetadataRequestor from '../../../../../../../src/kaw/ui/model/odata/v4/lib/_MetadataRequestor.ts';
import type { ServiceModel } from '../../../../../../../src/kaw/ui/model/odata/v4/metaModel/ServiceModel.ts';
import {
  type DataContext,
  ODataMetaModel,
} from '../../../../../../../src/kaw/ui/model/odata/v4/ODataMetaModel.ts';
import { platform } from '../../../../../../support/platform.ts';

const ROOT = 'https://service.example/';
const COMMON = 'com.kaw.vocabularies.Common.v1.';

/** As much of a V4 model as value lists need. */
class TestModel implements ServiceModel {
  readonly settings: Record<string, any>;
  readonly sServiceUrl: string;
  readonly metaModel: ODataMetaModel;
  fnRetryAfter: ((error: Error) => unknown) | undefined;
  isDestroyed = false;

  constructor(settings: Record<string, any>) {
    this.settings = settings;
    this.sServiceUrl = settings.serviceUrl;
    const requestor = _MetadataRequestor.create({}, '4.0');
    this.metaModel = new ODataMetaModel(
      requestor,
      `${this.sServiceUrl}$metadata`,
      [],
      this,
      true,
      'de',
    );
  }

  getMetaModel = () => this.metaModel;
  /**
   * An error that is reported instead of thrown fails the test here, as expect.unreachable throws.
   */
  getReporter = () => (error: unknown) => expect.unreachable(String(error));
  _requestAnnotationChanges = async () => [];
  getHttpHeaders = () => ({ 'X-Own': '1' });
  getOrCreateRetryAfterPromise = vi.fn();
  /**
   * Keeps the handler, so that a test can play a "retry after" answer by calling it itself.
   */
  setRetryAfterHandler = (handler: (error: Error) => unknown) => {
    this.fnRetryAfter = handler;
  };
  destroy(): void {
    // The flag can still be read after the end, which shows whether the meta model has taken the
    // models of other services down with it.
    this.isDestroyed = true;
    this.metaModel.destroy();
  }
}

let model: TestModel;

beforeEach(() => {
  model = new TestModel({ serviceUrl: `${ROOT}shop/` });
});
afterEach(() => model.destroy());

const edmx = (schema: string) =>
  `<Edmx Version="4.0"><DataServices>${schema}</DataServices></Edmx>`;
/**
 * The qualifier becomes the key in the result, so a mapping without one is found under the empty
 * string. Further PropertyValue elements go in through more.
 */
const mapping = (collection: string, more = '', qualifier = '') =>
  `<Annotation Term="${COMMON}ValueListMapping" Qualifier="${qualifier}"><Record>
    <PropertyValue Property="CollectionPath" String="${collection}"/>${more}</Record></Annotation>`;
const references = (...urls: string[]) =>
  `<Annotation Term="${COMMON}ValueListReferences"><Collection>${urls
    .map((url) => `<String>${url}</String>`)
    .join('')}</Collection></Annotation>`;
const term = (name: string, value = '') => `<Annotation Term="${COMMON}${name}" ${value}/>`;

/** The property "Country" has the annotations, as has the parameter "Where" of an action. */
function shop(annotations: string): void {
  platform.network.answer(
    `${ROOT}shop/$metadata`,
    edmx(`<Schema Namespace="com.shop"><EntityType Name="Order"><Key><PropertyRef Name="ID"/></Key>
      <Property Name="Country" Type="Edm.String">${annotations}</Property></EntityType>
      <Action Name="Send" IsBound="true"><Parameter Name="it" Type="com.shop.Order"/>
        <Parameter Name="Where" Type="Edm.String">${annotations}</Parameter></Action>
      <EntityContainer Name="C"><EntitySet Name="Orders" EntityType="com.shop.Order"/></EntityContainer>
      </Schema>`),
  );
}

/** Another service, which says for the shop's property how its list is read. */
function lists(name: string, annotations: string, target = 'com.shop.Order/Country'): void {
  platform.network.answer(
    `${ROOT}${name}/$metadata`,
    edmx(
      `<Schema Namespace="com.${name}"><Annotations Target="${target}">${annotations}</Annotations></Schema>`,
    ),
  );
}

/**
 * The true comes back as autoExpandSelect in the settings of the model for another service.
 */
const request = (path = "/Orders('1')/Country", context?: DataContext) =>
  model.metaModel.requestValueListInfo(path, true, context);

// The kind comes from the shop's own metadata, as nothing is prepared for the service x. The term
// for fixed values counts more than the references beside it, and a mapping counts as fixed when
// it says that search is not supported.
it.each([
  [term('ValueListWithFixedValues') + references('x'), 'Fixed'],
  [references('x'), 'Standard'],
  [term('ValueList', 'Qualifier="q"'), 'Standard'],
  [mapping('A', '<PropertyValue Property="SearchSupported" Bool="false"/>'), 'Fixed'],
  [mapping('A'), 'Standard'],
  ['', 'None'],
])('%s is a list of the kind %s', async (annotations, kind) => {
  shop(annotations);
  expect(await model.metaModel.fetchValueListType('/Orders/Country')).toBe(kind);
});

it('finds lists in other services, for properties and parameters', async () => {
  // The reference is relative to shop/$metadata, so it leads to the service countries/. The shop's
  // own mapping needs the qualifier "own", as two lists with the same qualifier are refused.
  shop(references('../countries/$metadata') + mapping('Own', '', 'own'));
  lists('countries', mapping('Countries'));

  const info = await request();
  expect(info).toMatchObject({
    '': { CollectionPath: 'Countries' },
    own: { CollectionPath: 'Own', $model: model },
  });
  const countries = info['']!.$model as TestModel;
  // The model for the other service is made by the same class. It takes over the headers of the
  // first model and the language "de" from its meta model.
  expect(countries.settings).toEqual({
    autoExpandSelect: true,
    httpHeaders: { 'X-Own': '1' },
    metadataUrlParams: { 'kaw-language': 'de' },
    operationMode: 'Server',
    serviceUrl: `${ROOT}countries/`,
    sharedRequests: true,
  });
  // A second request gets the same model, so there is one for the service and not one for each
  // request.
  expect((await request())['']!.$model).toBe(countries);
  // The handler of the other model has to end in the promise of the first, so that both wait
  // together.
  countries.fnRetryAfter?.(new Error('later'));
  expect(model.getOrCreateRetryAfterPromise).toHaveBeenCalledOnce();

  model.metaModel.destroy();
  expect(countries.isDestroyed).toBe(true);
  model = new TestModel({ serviceUrl: `${ROOT}shop/` });
  // The target names the parameter by the action and, in brackets, the type it is bound to, while
  // the request below uses the path with (...) and $Parameter.
  lists('countries', mapping('Places'), 'com.shop.Send(com.shop.Order)/Where');
  expect(await request("/Orders('1')/com.shop.Send(...)/$Parameter/Where")).toMatchObject({
    '': { CollectionPath: 'Places' },
  });
});

it('has one list for fixed values, and only those that apply to an entity', async () => {
  // With fixed values the single mapping moves to the empty key, whatever its qualifier; "a" stays
  // readable as $qualifier.
  shop(term('ValueListWithFixedValues') + mapping('A', '', 'a'));
  expect(await request()).toMatchObject({ '': { CollectionPath: 'A', $qualifier: 'a' } });

  model = new TestModel({ serviceUrl: `${ROOT}shop/` });
  // Kind is read from the entity of the context. Here it yields "b", so only that mapping is left;
  // without a context nothing can be read, and both stay.
  shop(
    `${mapping('A', '', 'a')}${mapping('B', '', 'b')}<Annotation Term="${COMMON}ValueListRelevantQualifiers">
      <Collection><Path>Kind</Path></Collection></Annotation>`,
  );
  const context = {
    getPath: () => "/Orders('1')",
    requestProperty: async () => 'b',
  } as Partial<DataContext> as DataContext;
  expect(Object.keys(await request(undefined, context))).toEqual(['b']);
  expect(Object.keys(await request())).toEqual(['a', 'b']);
});

const fixed = term('ValueListWithFixedValues');
const place = `<PropertyValue Property="CollectionRoot" String="../one/"/>`;

// The second column is what the shop says, the third what the services "one" and "two" both say.
// The same text in both gives two mappings with an empty qualifier when the shop refers to both.
it.each([
  ['no list', '', '', `No annotation '${COMMON}ValueListReferences' for /Orders('1')/Country`],
  [
    'two fixed lists',
    fixed + mapping('A', '', 'a') + mapping('B', '', 'b'),
    '',
    'but not exactly one',
  ],
  [
    'two lists of one name',
    references('../one/', '../two/'),
    mapping('A'),
    "identical qualifier ''",
  ],
  [
    'a list elsewhere',
    references('../one/'),
    mapping('A', place),
    "Property 'CollectionRoot' is not allowed",
  ],
  [
    'another term',
    references('../one/'),
    mapping('A') + term('Label'),
    `Unexpected annotation '${COMMON}Label'`,
  ],
  [
    'no mapping',
    references('../one/'),
    '',
    `No annotation '${COMMON}ValueListMapping' in ${ROOT}one/`,
  ],
])('refuses %s', async (_case, own, other, message) => {
  shop(own);
  lists('one', other);
  lists('two', other);
  await expect(request()).rejects.toThrow(message);
});

it('lets a property say where the list of another service is', async () => {
  // The shop's mapping B and mapping A of the other service share the empty qualifier, yet B wins,
  // as its CollectionRoot points to that very service. The root is then dropped from the result
  // and lives on as $model.
  shop(references('../one/') + mapping('B', place));
  lists('one', mapping('A'));
  const info = await request();
  expect(info).toMatchObject({ '': { CollectionPath: 'B' } });
  expect(info['']).not.toHaveProperty('CollectionRoot');
  expect(info['']!.$model!.sServiceUrl).toBe(`${ROOT}one/`);

  model = new TestModel({ serviceUrl: `${ROOT}shop/` });
  // An annotation for a property that the shop does not have is refused, not skipped.
  lists('one', mapping('A'), 'com.shop.Order/Unknown');
  await expect(request()).rejects.toThrow("Unexpected annotation target 'com.shop.Order/Unknown'");
});
