/*
 * Exercises the navigation handler from its construction to the data it hands to a link. The first
 * tests need no shell and look at pure results: hashes, split parameters and mixed variants, and
 * the errors when no service is there. The block "in a shell" puts a service in memory behind
 * `kaw.ui.require`, so that states can be stored, loaded and made to fail. `createHandler` ties
 * each handler to a fresh hash changer in `hash`, where tests read which key has reached the URL.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import type { AppData } from '../../../../src/kaw/qo/navigation/handler/AppData.ts';
import type { NavigationService } from '../../../../src/kaw/qo/navigation/handler/AppStates.ts';
import innerStateKey from '../../../../src/kaw/qo/navigation/handler/innerStateKey.ts';
import type { Mode, ParamHandlingMode } from '../../../../src/kaw/qo/navigation/library.ts';
import { NavigationHandler } from '../../../../src/kaw/qo/navigation/NavigationHandler.ts';
import { SelectionVariant } from '../../../../src/kaw/qo/navigation/SelectionVariant.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { HashChanger } from '../../../../src/kaw/ui/core/routing/HashChanger.ts';
import { UIComponent } from '../../../../src/kaw/ui/core/UIComponent.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { platform } from '../../../support/platform.ts';

const PEOPLE = 'https://erp.example/people/';
/**
 * One property of each kind matters: Name is plain, Salary is annotated as sensitive and Count as
 * a measure. The last test expects just Name to pass.
 */
const PEOPLE_METADATA = `<Edmx Version="4.0"><DataServices><Schema Namespace="people">
  <EntityType Name="Person">
    <Property Name="Name" Type="Edm.String"/>
    <Property Name="Salary" Type="Edm.Decimal">
      <Annotation Term="com.kaw.vocabularies.PersonalData.v1.IsPotentiallySensitive"/>
    </Property>
    <Property Name="Count" Type="Edm.Int32">
      <Annotation Term="com.kaw.vocabularies.Analytics.v1.Measure"/>
    </Property>
  </EntityType>
  <EntityContainer Name="Container"><EntitySet Name="People" EntityType="people.Person"/></EntityContainer>
</Schema></DataServices></Edmx>`;

/**
 * Compares the code alone, so it serves thrown errors and rejected promises alike, whatever else
 * they carry.
 */
const withCode = (code: string) =>
  expect.objectContaining({ errorCode: `NavigationHandler.${code}` });
/**
 * Gives one "name=low,low" entry for each property. Several ranges are joined by commas, so
 * "Both=v,u" stands for two values of one name.
 */
const lowsOf = (variant: SelectionVariant) =>
  variant
    .getPropertyNames()
    .map((name) => `${name}=${variant.getValue(name)!.map(({ Low }) => Low)}`);

class App extends UIComponent {
  static {
    const manifest = { 'kaw.app': { id: 'test.app' }, 'kaw.zt5': { routing: { routes: [] } } };
    declareClass(this, 'test.app.Component', { metadata: { manifest } });
  }
}

/**
 * Replaced by each `createHandler`, so it belongs to the handler created last.
 */
let hash: HashChanger;

/**
 * A mode or handling that is left out reaches the handler as undefined. The hash starts as
 * "Orders", which lets a test tell an untouched hash from one that got a key.
 */
function createHandler(mode?: Mode, handling?: ParamHandlingMode, model?: Model) {
  hash = new HashChanger();
  hash.replaceHash('Orders');
  const component = new App({ _routerHashChanger: hash }).setModel(model);
  return new NavigationHandler(component, mode, handling);
}

beforeEach(() => {
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  vi.spyOn(Log, 'error').mockImplementation(() => {});
});

it('takes the component of a controller, and refuses what leads to none', () => {
  const component = new App();
  expect(new NavigationHandler({ getOwnerComponent: () => component }).oComponent).toBe(component);

  // No owner at all, an owner without the method, one whose member is not a function, and one
  // whose method returns nothing.
  for (const owner of [undefined, {}, { getOwnerComponent: 1 }, { getOwnerComponent() {} }]) {
    expect(() => new NavigationHandler(owner as never)).toThrow(withCode('INVALID_INPUT'));
  }
});

// An old key is replaced in place within the query, but one in the path is taken out and the new
// one goes to the query. The key "$1" would be expanded as a group reference if it were passed on
// as a plain replacement string, so it also proves that keys are inserted literally.
it.each([
  ['', '?kaw-iapp-state=$1'],
  ['a?x=1', 'a?x=1&kaw-iapp-state=$1'],
  ['a?kaw-iapp-state=OLD&x=1', 'a?kaw-iapp-state=$1&x=1'],
  ['a/kaw-iapp-state=OLD/b', 'a/b?kaw-iapp-state=$1'],
  ['kaw-iapp-state=OLD?x=1', '?x=1&kaw-iapp-state=$1'],
])('puts a key into the hash "%s"', (given, expected) => {
  expect(innerStateKey.write(given, '$1')).toBe(expected);
  expect(innerStateKey.read(expected)).toBe('$1');
});

it.each<[ParamHandlingMode, string]>([
  ['SelVarWins', 'Both=v'],
  ['URLParamWins', 'Both=u'],
  ['InsertInSelOpt', 'Both=v,u'],
])('splits inbound parameters where %s', (handling, both) => {
  const handler = createHandler('ODataV4', handling);
  // "Both" is in the variant and in the URL, so the handling decides about it. "Preset" is in both
  // too, but is listed as a default: the variant keeps v, and u goes to the defaulted variant.
  const variant = new SelectionVariant().addParameter('Both', 'v').addParameter('Preset', 'v');
  const url = {
    Both: ['u'],
    Preset: 'u',
    constructor: ['1', '2'],
    'KAW-client': '1',
    dwkApplicationId: 'x',
  };
  const split = handler._splitInboundNavigationParameters(variant, url, ['Preset']);

  expect(lowsOf(split.oNavigationSelVar)).toEqual([both, 'Preset=v', 'constructor=1,2']);
  expect(lowsOf(split.oDefaultedSelVar)).toEqual(['Preset=u']);

  // If defaults are all there is, they make up the navigation variant themselves, and the flag
  // says so.
  const defaults = handler._splitInboundNavigationParameters(new SelectionVariant(), { A: '1' }, [
    'A',
  ]);
  expect([lowsOf(defaults.oNavigationSelVar), defaults.bNavSelVarHasDefaultsOnly]).toEqual([
    ['A=1'],
    true,
  ]);
  expect(() => handler._splitInboundNavigationParameters(variant, { A: [] }, [])).toThrow(
    withCode('INVALID_INPUT'),
  );
});

it('lets attributes replace what a variant has', () => {
  const handler = createHandler();
  const variant = new SelectionVariant()
    .addParameter('P', 'p')
    .addSelectOption('A', 'I', 'BT', '1', '2');
  // A number replaces the range 1 to 2 of "A", null is skipped, an empty string is kept unless
  // flag 1 is set, and a date becomes its ISO text. "P" has no attribute and stays as it was.
  const attributes = { A: 5, B: null, C: '', D: new Date(0) };
  const mix = (flags?: number) =>
    lowsOf(handler.mixAttributesAndSelectionVariant(attributes, variant, flags));

  expect(mix()).toEqual(['A=5', 'C=', 'D=1970-01-01T00:00:00.000Z', 'P=p']);
  expect(mix(1)).not.toContain('C=');
  expect(() => mix(2)).toThrow(withCode('INVALID_INPUT'));
});

it('stores and loads nothing without a shell', async () => {
  const handler = createHandler();

  // Empty data needs no state, so this gives an empty key even though no service can be reached.
  await expect(handler.storeInnerAppStateAsync({})).resolves.toBe('');
  // Each way of storing ends in a rejected promise with the same code, also the one that returns
  // an object at once. Loading fails with a code of its own.
  for (const attempt of [
    () => handler.storeInnerAppStateAsync({ a: 1 }),
    () => handler.storeInnerAppState({ a: 1 }),
    () => handler.storeInnerAppStateWithImmediateReturn({ a: 1 }).promise,
    () => handler.processBeforeSmartLinkPopoverOpens(undefined, '{}', undefined, null),
  ]) {
    await expect(attempt()).rejects.toEqual(withCode('NO.XAPPSERVICE'));
  }
  await expect(handler._loadAppState('K', 'iAppState')).rejects.toEqual(
    withCode('_getAppNavigationServiceAsync.failed'),
  );
  expect(hash.getHash()).toBe('Orders');
});

describe('in a shell', () => {
  let saved: Map<string, AppData>;
  let isOffline: boolean;

  const service: NavigationService = {
    // The key counts the states that have data so far: the first is K0, and the number grows only
    // once `setData` has been called.
    createEmptyAppState: () => stateOf(`K${saved.size}`),
    getAppState: async (_, key) => stateOf(key),
    getHref: async ({ appSpecificRoute }) => `#A-b&/${appSpecificRoute}`,
  };
  const stateOf = (key: string) => ({
    getKey: () => key,
    getData: () => saved.get(key),
    setData: (data: AppData) => void saved.set(key, data),
    // Reads `isOffline` at the time of the call, so a test can break the saving halfway through.
    save: () => (isOffline ? Promise.reject(new Error('offline')) : Promise.resolve()),
  });

  beforeEach(() => {
    [saved, isOffline] = [new Map(), false];
    const container = { getServiceAsync: async () => service, getService: () => service };
    // Taken before the spy is in place; otherwise `find` would end up calling itself for every
    // other module.
    const { require } = kaw.ui;
    const find = (...args: [string]) =>
      args[0] === 'kaw/hubtop/Container' ? container : require(...args);
    // The spy is a bare function, so the properties that belong to the real `require` are copied
    // onto it.
    Object.assign(vi.spyOn(kaw.ui, 'require').mockImplementation(find as never), require);
  });

  it('saves data once, and again when the same record has changed', async () => {
    const handler = createHandler();
    const data = { page: 1 };
    const keys = [
      await handler.storeInnerAppStateAsync(data),
      await handler.storeInnerAppState(data),
    ];
    // The same object is changed in place, so the handler must compare contents, not references,
    // to notice. This makes K1: one hit and two misses in all. With both flags true the hash keeps
    // K0.
    data.page = 2;
    keys.push(await handler.storeInnerAppStateAsync(data, true, true));

    expect(keys).toEqual(['K0', 'K0', 'K1']);
    expect(hash.getHash()).toBe('Orders?kaw-iapp-state=K0');
    expect(handler._oLastSavedInnerAppData).toMatchObject({ iCacheHit: 1, iCacheMiss: 2 });

    isOffline = true;
    await expect(handler.storeInnerAppStateAsync({ page: 3 }, false)).rejects.toEqual(
      withCode('AppStateSave.failed'),
    );
    // The text is not valid JSON, and this is reported as a parse error although saving would fail
    // as well. Neither failure touches the hash.
    await expect(handler.storeInnerAppStateAsync({ selectionVariant: '{' })).rejects.toEqual(
      withCode('AppStateSave.parseError'),
    );
    expect(hash.getHash()).toBe('Orders?kaw-iapp-state=K0');
  });

  it('loads under OData V2 only the members that it knows', async () => {
    const handler = createHandler('ODataV2');
    const selectionVariant = new SelectionVariant().addParameter('P', '1').toJSONString();
    const { appStateKey, promise } = handler.storeInnerAppStateWithImmediateReturn({
      selectionVariant,
      other: 1,
    });
    // The key is returned at once, but the state can be relied on only after the promise has
    // settled.
    await promise;
    const loaded = await handler._loadAppState(appStateKey, 'hybrid');

    // "other" is dropped, and members that were not stored come back as empty defaults. The
    // variant stays text at the top level and is parsed within `data`.
    expect(loaded).toMatchObject({
      selectionVariant,
      appStateKey,
      tableVariantId: '',
      valueTexts: {},
    });
    expect(loaded.data).toEqual({
      selectionVariant: JSON.parse(selectionVariant),
      tableVariantId: '',
      customData: {},
    });
    expect(lowsOf(loaded.oSelectionVariant!)).toEqual(['P=1']);
    await expect(handler._loadAppState('unknown', 'iAppState')).rejects.toEqual(
      withCode('getDataFromAppState.failed'),
    );
  });

  // A doubled slash in the context URL has to lead to the same service; otherwise its metadata
  // would not be applied to the attributes.
  it.each(['people/', 'people//'])(
    'keeps sensitive properties and measures of %s from a link',
    async (path) => {
      const model = new ODataModel({ serviceUrl: PEOPLE });
      platform.network.answer(`${PEOPLE}$metadata`, PEOPLE_METADATA);
      const handler = createHandler('ODataV4', undefined, model);
      const variant = new SelectionVariant()
        .setFilterContextUrl(`https://erp.example/${path}$metadata#People`)
        .toJSONString();
      const event = {
        semanticAttributes: { Name: 'Ada', Salary: 9000, Count: 3, KAW__Messages: [] },
        setSemanticAttributes: vi.fn(),
        setAppStateKey: vi.fn(),
        open: vi.fn(),
      };
      // Texts can give a property away as well, so Salary is named here too and must not appear in
      // the saved state.
      const valueTexts = { Texts: [{ PropertyTexts: [{ PropertyName: 'Salary' }] }] };

      // nothing is known to be harmless yet
      await handler.processBeforeSmartLinkPopoverOpens(event, variant);
      expect(event.setSemanticAttributes).toHaveBeenLastCalledWith({});

      // Loads the metadata. Until then the annotations are unknown and each attribute is held
      // back, even Name.
      await model.getMetaModel().requestObject('/');
      await handler.processBeforeSmartLinkPopoverOpens(event, variant, { page: 1 }, { valueTexts });
      expect(event.setSemanticAttributes).toHaveBeenLastCalledWith({ Name: 'Ada' });
      // Two states have been saved before this one, hence K2; it is the one that the link carries,
      // so its whole content is searched.
      expect(event.setAppStateKey).toHaveBeenLastCalledWith('K2');
      expect(JSON.stringify(saved.get('K2'))).not.toMatch(/Salary|Count/);
    },
  );
});
