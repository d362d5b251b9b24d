/*
 * Covers the life of a component: loading it with its manifest, making its models, owning services
 * and nested components, and being shown in a container. Names come from newName or
 * defineComponent, files are answered by a scripted network, and a flush lets pending work end
 * before the result is read. The list logged collects complaints, so an empty one is part of many
 * expectations. Hooks are shared between cases and are taken off after each.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import config from '../../../../../src/kaw/base/config.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Uri } from '../../../../../src/kaw/base/util/Uri.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { Component } from '../../../../../src/kaw/ui/core/Component.ts';
import { ComponentContainer } from '../../../../../src/kaw/ui/core/ComponentContainer.ts';
import ComponentHooks from '../../../../../src/kaw/ui/core/ComponentHooks.ts';
import ComponentRegistry from '../../../../../src/kaw/ui/core/ComponentRegistry.ts';
import type { ComponentClass } from '../../../../../src/kaw/ui/core/component/types.ts';
import { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import { Lib } from '../../../../../src/kaw/ui/core/Lib.ts';
import ServiceFactoryRegistry, {
  type ServiceInstance,
} from '../../../../../src/kaw/ui/core/service/ServiceFactoryRegistry.ts';
import { UIComponent } from '../../../../../src/kaw/ui/core/UIComponent.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { openOrders } from '../../../../support/openOrders.ts';
import { platform } from '../../../../support/platform.ts';
import { ScriptedService } from '../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';
import {
  create,
  defineComponent,
  defineModule,
  later,
  logged,
  newName,
  place,
  serve,
  viewText,
} from './apps.ts';

/**
 * The interface marks a component whose content is created asynchronously. Without it the root
 * view would have to be there at once.
 */
const ASYNC = { metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] } };
const JSON_MODEL = 'kaw.ui.model.json.JSONModel';

// A hook left behind would change the manifests or record the models of later cases.
afterEach(() => {
  for (const hook of Object.values(ComponentHooks)) {
    hook.deregister();
  }
});

describe('loading', () => {
  it('brings manifest, texts, models and root view without a synchronous request', async () => {
    const name = newName();
    serve(name, '/manifest.json', {
      'kaw.app': {
        id: name,
        title: '{{title}}',
        i18n: 'i18n.properties',
        dataSources: { main: { type: 'JSON', uri: 'data.json' } },
      },
      'kaw.zt5': {
        rootView: { viewName: `${name}.Main`, id: 'main' },
        models: {
          '': 'main',
          i18n: { type: 'kaw.ui.model.resource.ResourceModel', uri: 'i18n.properties' },
        },
      },
    });
    serve(name, '/i18n.properties', 'title=Stock');
    serve(name, '/data.json', { count: 3 });
    serve(name, '/Main.view.xml', viewText('<Text id="text" text="{i18n>title}: {/count}"/>'));
    // The class is defined directly as a module, so only the manifest and what it refers to have
    // to come over the network.
    defineModule(
      `${name}.Component`,
      UIComponent.extend(`${name}.Component`, {
        metadata: { manifest: 'json', ...ASYNC.metadata },
      }),
    );
    // The hook answers a new object with one more section. The component works with this answer,
    // as the entry "my.mark" shows below.
    ComponentHooks.onPreprocessManifest.register((json) => ({
      ...json,
      'my.mark': { seen: true },
    }));

    const component = await Component.create({ name, id: 'app' });
    const container = place(new ComponentContainer({ component, width: '5rem' }));
    await platform.flush();

    // The id is built from the component id "app", the view id "main" and the control id "text".
    const text = Element.getElementById('app---main--text');
    expect([container.getDomRef()?.textContent, Component.getOwnerComponentFor(text)]).toEqual([
      'Stock: 3',
      component,
    ]);
    // The title is given as "{{title}}" in the manifest and comes out with the text of the bundle
    // already put in.
    expect([
      component.getManifestEntry('/kaw.app/title'),
      component.getManifestEntry('my.mark'),
    ]).toEqual(['Stock', { seen: true }]);
    // Only requests for the files of the component count here; what the framework itself loads is
    // left out.
    const own = platform.network.requests.filter(({ url }) => url.includes('/apps/'));
    expect([own.filter((request) => request.isSync), logged]).toEqual([[], []]);

    component.destroy();
    await platform.flush();
    // The component takes its controls with it, but the container lives on and is merely empty.
    expect([text?.isDestroyed(), container.getDomRef()?.textContent]).toEqual([true, '']);
  });

  it('answers from a manifest that was given, merged over those of the base classes', async () => {
    // Three levels take part: this base class, the class derived from it, and the manifest handed
    // to load.
    const base = defineComponent({ config: { a: 1, b: 1, list: [1, 2] } });
    const name = defineComponent(
      { config: { c: 1 } },
      {},
      kaw.ui.requireSync(`${base.replace('.', '/')}/Component`),
    );
    // The id leads to the class. The value of b replaces that of the base, and a list replaces a
    // list as a whole, so [1, 2] and [3] give [3].
    const manifest = { 'kaw.app': { id: name }, 'kaw.zt5': { config: { b: 2, list: [3] } } };
    const View = (await Component.load({ manifest })) as ComponentClass & typeof Component;
    const component = new View();

    expect(component._getManifestEntry('/kaw.zt5/config', true)).toMatchObject({ a: 1, b: 2 });
    expect(component._getManifestEntry('/kaw.zt5/config/list', true)).toEqual([3]);
    // Without the second argument only the manifest that was given is asked. The entry c stands in
    // the manifest of the class, so it is not found.
    expect(component.getManifestEntry('/kaw.zt5/config/c')).toBeUndefined();
    // What load answers for a given manifest is a class bound to that manifest, and it cannot be
    // extended.
    expect(() => View.extend('apps.More')).toThrow('not supported');
    // With preloadOnly no class is prepared, and the answer is just true.
    expect(await Component.load({ manifest }, { preloadOnly: true })).toBe(true);
  });

  it.each([
    ['a root view of another kind', { rootView: 5 }, 'is invalid'],
    ['a view that is not there', { rootView: 'apps.Missing' }, 'Not Found'],
    [
      'a service to wait for that has no factory',
      { services: { a: { factoryName: 'none', startup: 'waitFor' } } },
      'not found',
    ],
  ])('fails for %s, and leaves the id free', async (_, section, message) => {
    await expect(create(defineComponent(section, ASYNC), 'again')).rejects.toThrow(message);
    // The id was taken while the creation ran. An empty registry shows that the failed component
    // has been cleared away, so a new attempt could use the same id.
    expect(ComponentRegistry.size).toBe(0);
  });

  it.each([
    ['/Component.js', 'create'],
    ['/Component.js', 'load'],
    ['/Main.controller.js', 'create'],
  ] as const)(
    'succeeds at the next try when %s could not be loaded by "%s"',
    async (file, firstTry) => {
      const name = newName();
      // The modules are served as source text so that they really pass through the loader, which
      // is where the failure has to be forgotten.
      const code: Record<string, string> = {
        '/Component.js': `kaw.ui.define(['kaw/ui/core/UIComponent'], (Base) => Base.extend('${name}.Component', {
          metadata: { manifest: 'json', interfaces: ['kaw.ui.core.IAsyncContentCreation'] } }))`,
        '/Main.controller.js': `kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Base) => Base.extend('${name}.Main'))`,
      };
      const rootView = `${name}.Main`;
      serve(name, '/manifest.json', { 'kaw.app': { id: name }, 'kaw.zt5': { rootView } });
      serve(name, '/Main.view.xml', viewText('<Text />', `controllerName="${name}.Main"`));
      for (const [path, text] of Object.entries(code)) {
        serve(name, path, text);
      }
      const url = kaw.ui.require.toUrl(name.replace('.', '/') + file);
      // This answer replaces the good one served just before, for one file only. The row decides
      // whether the component or the controller of its root view fails.
      platform.network.answer(url, { status: 503 });
      await expect(Component[firstTry]({ name })).rejects.toThrow('failed to load');

      // The file is back. The second attempt succeeds only if the loader has not kept the failed
      // module as a final result.
      serve(name, file, code[file]);
      const component = await Component.create({ name });
      expect(component.isA(`${name}.Component`)).toBe(true);
    },
  );

  it('takes the modules from one file beside a manifest that is known by its URL', async () => {
    vi.spyOn(Lib, 'getPreloadMode').mockReturnValue('async');
    const name = newName();
    const path = `${name.replace('.', '/')}/Component`;
    // The bundle registers the module under its full name, and the base class is passed in once
    // its dependency is resolved.
    const bundle = `kaw.ui.require.preload({'${path}.js': [['kaw/ui/core/Component'], (Base) => Base.extend('${name}.Component')]})`;
    // The class name is known only from the id in the manifest. The bundle is expected beside the
    // manifest, not in the folder that the name would lead to.
    platform.network.answer('elsewhere/manifest.json', JSON.stringify({ 'kaw.app': { id: name } }));
    platform.network.answer('elsewhere/Component-preload.js', bundle);

    const component = await Component.create({ manifest: 'elsewhere/manifest.json' });
    expect([component.isA(`${name}.Component`), logged]).toEqual([true, []]);
  });

  it('makes and finds a component at once through the older factory', () => {
    const name = defineComponent({ models: { a: { type: JSON_MODEL, settings: { x: 1 } } } });
    // Everything happens within this call: the next lines read the model and the component data
    // without waiting. The same factory, called with a mere id, finds the component again.
    const component: Component = kaw.ui.component({ name, id: 'old', componentData: { y: 2 } });
    expect([
      kaw.ui.component('old'),
      component.getModel('a')?.getProperty('/x'),
      component.getComponentData(),
    ]).toEqual([component, 1, { y: 2 }]);
  });

  it('runs the constructor function of an author, and converts metadata of old', async () => {
    const name = newName();
    // This is the call of a base constructor as written without class syntax; the arguments are
    // passed on as they came.
    function construct(this: object, ...args: unknown[]) {
      Reflect.apply(UIComponent.apply, UIComponent, [this, args]);
    }
    // Here includes and config stand directly in the metadata. They are turned into manifest
    // entries, which is why x is found below "/kaw.zt5/config".
    const metadata = { includes: ['a.css'], config: { x: 1 } };
    const Old = UIComponent.extend(`${name}.Component`, {
      constructor: construct,
      metadata: metadata as object,
    });
    serve(name, '/a.css', '');
    expect([
      new Old().getManifestEntry('/kaw.zt5/config/x'),
      Old.getMetadata().getIncludes(),
    ]).toEqual([1, ['a.css']]);
  });
});

describe('models', () => {
  // Each row gives the data source, the class expected for it and the number of log entries. An
  // unknown OData version falls back to the v2 model with a complaint, while an unknown type gives
  // no class at all.
  it.each([
    [{}, 'odata.v2.ODataModel', 0],
    [{ settings: { odataVersion: '4.0' } }, 'odata.v4.ODataModel', 0],
    [{ settings: { odataVersion: '3.0' } }, 'odata.v2.ODataModel', 1],
    [{ type: 'XML' }, 'xml.XMLModel', 0],
    [{ type: 'Other' }, undefined, 1],
  ])('finds the class for the data source %j', (source, type, complaints) => {
    // The model is the plain string "s", a short form that refers to the data source by name; its
    // class has to be derived from that source.
    const found = Component._findManifestModelClasses({
      models: { m: 's' },
      dataSources: { s: source },
      componentName: 'c',
    });
    expect([found?.m?.type, logged.length]).toEqual([type && `kaw.ui.model.${type}`, complaints]);
  });

  it('leaves out a class that is missing, and any function that is no model', async () => {
    // The function is reachable under a global name that the manifest uses as a model type. It
    // must not be called just because the name leads to something callable.
    const evil = vi.fn();
    vi.stubGlobal('evil', evil);
    const component = await create(
      defineComponent({ models: { a: { type: 'evil' }, b: { type: JSON_MODEL } } }),
    );
    vi.unstubAllGlobals();

    // The faulty model is left out without stopping the other one.
    expect([Object.keys(component.oModels), evil.mock.calls]).toEqual([['b'], []]);
    expect(logged.slice(1)).toEqual([
      expect.stringContaining('could not be loaded'),
      expect.stringContaining('is no kaw.ui.model.Model'),
    ]);
  });

  it('loads a model whose settings are a list from its data source, and keeps what a base class says', async () => {
    const base = defineComponent({ models: { a: { type: JSON_MODEL, uri: 'data.json' } } });
    const Base = kaw.ui.requireSync<typeof Component>(`${base.replace('.', '/')}/Component`);
    // The derived class gives only settings, and these as a list. The type and the URL come from
    // the entry of the base class.
    const name = defineComponent({ models: { a: { settings: [false] } } }, {}, Base);
    serve(name, '/data.json', { count: 3 });
    const component = await create(name);
    await platform.flush();

    expect(component.getModel('a')?.getProperty('/count')).toBe(3);
    // Preparing the model must not write into the metadata, which is shared by every instance of
    // the class; the type is therefore still the plain name.
    expect(component.getMetadata().getModels().a.type).toBe(JSON_MODEL);
  });

  it('shows what the services of the manifest hold, and what its documents say of them', async () => {
    // Two services take part, one answered by the scripted v2 service and one by the v4 orders.
    const shop = new ScriptedService(shopMetadata);
    shop.answers['GET Products(1)'] = { d: shop.entity('Products(1)', { ID: 1, Name: 'Saw' }) };
    const { model: other, urls } = openOrders(1);
    // Builds an annotation document with a single label whose text repeats its target, so the page
    // shows which document a label came from.
    const documentOf = (target: string) =>
      `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx"><edmx:DataServices>
        <Schema Namespace="texts" xmlns="http://docs.oasis-open.org/odata/ns/edm"><Annotations Target="${target}">
        <Annotation Term="com.kaw.vocabularies.Common.v1.Label" String="Label of ${target}"/>
        </Annotations></Schema></edmx:DataServices></edmx:Edmx>`;
    const name = newName();
    const orders = { odataVersion: '4.0', annotations: ['orderTexts'], operationMode: 'Server' };
    // The annotation documents are data sources of their own, and a service refers to them by
    // their names.
    const dataSources = {
      shop: { uri: `${shop.url}/`, settings: { annotations: ['shopTexts'] } },
      shopTexts: { type: 'Annotations', uri: 'texts/shop.xml' },
      orders: { uri: other.sServiceUrl, settings: orders },
      orderTexts: { type: 'Annotations', uri: 'texts/orders.xml' },
    };
    // "shop" is the short form with all settings from the data source. The model without a name
    // has preload set, so it is created before the other, which the recorded order confirms.
    const models = {
      shop: 'shop',
      '': { dataSource: 'orders', preload: true, settings: { autoExpandSelect: true } },
    };
    serve(name, '/manifest.json', {
      'kaw.app': { id: name, dataSources },
      'kaw.zt5': { models, rootView: { viewName: `${name}.Main` } },
    });
    serve(name, '/texts/shop.xml', documentOf('shop.types.Product/Price'));
    serve(name, '/texts/orders.xml', documentOf('example.Order/Note'));
    serve(
      name,
      '/Main.view.xml',
      viewText(`
        <Text binding="{shop>/Products(1)}" text="{shop>Name}"/>
        <Text text="{shop>/Products(1)/Price/##com.kaw.vocabularies.Common.v1.Label/String}"/>
        <List items="{/Orders}">
          <StandardListItem title="{Note}" description="{Note##@com.kaw.vocabularies.Common.v1.Label}"/>
        </List>`),
    );
    defineModule(
      `${name}.Component`,
      UIComponent.extend(`${name}.Component`, {
        metadata: { manifest: 'json', ...ASYNC.metadata },
      }),
    );
    const heard: unknown[] = [];
    ComponentHooks.onModelCreated.register(({ modelId }) => void heard.push(modelId));

    // The real get is kept before the spy takes its place, so every option but the client is still
    // answered by the configuration.
    const { get } = config;
    vi.spyOn(config, 'get').mockImplementation((option) =>
      option.name === 'kawClient' ? '100' : get(option as never),
    );

    // There is no token for the shop or its texts, which lets both kinds of source meet in one
    // manifest.
    const cacheTokens = { dataSources: { orders: 'a', orderTexts: 'b' } };
    const component = await Component.create({ name, asyncHints: { cacheTokens } });
    const container = place(new ComponentContainer({ component }));
    await platform.flush();

    // The text is put together from the name, the label of the price, the title of the single
    // order and the label of its note.
    expect(container.getDomRef()?.textContent).toBe(
      'SawLabel of shop.types.Product/PriceNote 1Label of example.Order/Note',
    );
    // One request serves the list. It asks for Note because a binding uses it, and for ID as well,
    // though nothing on the page shows it.
    expect([heard, urls(), logged]).toEqual([
      ['', 'shop'],
      ['GET Orders?$select=ID,Note&$skip=0&$top=1000'],
      [],
    ]);
    const user = 'kaw-language=EN&kaw-client=100&kaw-context-token';
    // Each token is found with its own source, "a" at the service metadata and "b" at the
    // annotation document, after language and client.
    expect(platform.network.requests.map(({ url }) => url)).toEqual(
      expect.arrayContaining([
        `${other.sServiceUrl}$metadata?${user}=a`,
        expect.stringMatching(`texts/orders.xml\\?${user}=b$`),
      ]),
    );
  });

  it('gives the texts of a manifest and of its models in the active terminology', async () => {
    const name = defineComponent();
    const terminologies = { shop: { bundleUrl: 'shop.properties' } };
    // One settings object is used for the texts of the manifest and for the model, so both have to
    // come to the same result.
    const settings = { bundleUrl: 'texts.properties', terminologies };
    serve(name, '/texts.properties', 'who=Partner');
    // The text of the active terminology goes before the general one, and so "Partner" becomes
    // "Customer" in both places.
    serve(name, '/shop_en.properties', 'who=Customer');
    const manifest = {
      'kaw.app': { id: name, title: '{{who}}', i18n: settings },
      'kaw.zt5': { models: { i18n: { type: 'kaw.ui.model.resource.ResourceModel', settings } } },
    };
    const component = await Component.create({ manifest, activeTerminologies: ['shop'] });

    expect([
      component.getManifestEntry('/kaw.app/title'),
      component.getModel('i18n')?.getProperty('who'),
    ]).toEqual(['Customer', 'Customer']);
  });

  const USER = 'kaw-language=EN&kaw-client=100';
  // An old token in the URL is replaced. When parameters are passed, the token moves out of the
  // URL into them. Nothing is added when the client of the URL differs from the configured one,
  // here 200 and 100, or when the language is absent. Each row leaves exactly one log entry.
  it.each([
    [`/s?${USER}&kaw-context-token=old`, undefined, `/s?${USER}&kaw-context-token=new`, undefined],
    [`/s?${USER}&kaw-context-token=new`, {}, `/s?${USER}`, { 'kaw-context-token': 'new' }],
    ['/s?kaw-language=EN&kaw-client=200', {}, '/s?kaw-language=EN&kaw-client=200', {}],
    ['/s?kaw-client=100', undefined, '/s?kaw-client=100', undefined],
  ])('applies a cache token to %s', (url, parameters, expectedUrl, expectedParameters) => {
    vi.spyOn(config, 'get').mockImplementation(
      ({ name }) => (name === 'kawClient' ? '100' : undefined) as never,
    );
    const info = { cacheToken: 'new', componentName: 'c', dataSource: 's' };
    const result = Component._applyCacheToken(new Uri(url), info, parameters);
    // The parameters are changed in place, so the object from the row itself is compared.
    expect([String(result), parameters, logged.length]).toEqual([
      expectedUrl,
      expectedParameters,
      1,
    ]);
  });
});

describe('what a component owns', () => {
  it('asks a factory once, and refuses a service that comes after the end', async () => {
    // The promise stays open until deliver is called, which lets the component end while the
    // service is still on its way.
    const [promise, deliver] = later<ServiceInstance>();
    const createInstance = vi.fn(() => promise);
    ServiceFactoryRegistry.register('slow', { createInstance });
    const services = { a: { factoryName: 'slow' }, b: { factoryName: 'none', optional: true } };
    const component = await create(defineComponent({ services }));

    const asked = component.getService('a');
    expect(component.getService('a')).toBe(asked);
    // An optional service without a factory still rejects when it is asked for, but nothing is
    // logged.
    await expect(component.getService('b')).rejects.toThrow('not found in ServiceFactoryRegistry');
    await expect(component.getService('c')).rejects.toThrow('Service c not declared!');
    component.destroy();
    const destroy = vi.fn();
    // The instance arrives after the end of the component. Nobody can use it any more, so it is
    // destroyed once and the request rejects.
    deliver({ destroy });

    await expect(asked).rejects.toThrow('as its Component was destroyed');
    expect([createInstance.mock.calls.length, destroy.mock.calls.length, logged]).toEqual([
      1,
      1,
      [],
    ]);
  });

  it('destroys a component that it has asked for, however late that comes', async () => {
    const exit = vi.fn();
    // With manifest set to false the nested component is made from its class alone, without a
    // manifest file to load.
    const componentUsages = {
      child: { name: defineComponent({}, { exit }), manifest: false, componentData: { a: 1 } },
    };
    const owner = await create(defineComponent({ componentUsages }));
    expect(() => owner.createComponent('other')).toThrow('not declared');

    // The data from the usage and that from the call are merged, { a: 1 } and { b: 2 } giving both
    // entries.
    const coming = owner.createComponent({ usage: 'child', componentData: { b: 2 } });
    // The owner ends before the child has come. The promise still resolves, but the child has been
    // through its exit by then.
    await owner.destroy();
    const child = await coming;
    expect([child.getComponentData(), child._sOwnerId, exit.mock.calls.length]).toEqual([
      { a: 1, b: 2 },
      owner.getId(),
      1,
    ]);
  });

  it('rests and wakes with its components, its bus and its router', async () => {
    const keepAlive = { supported: true };
    const onDeactivate = vi.fn();
    const componentUsages = {
      kept: { name: defineComponent({ keepAlive }, { onDeactivate }), manifest: false },
      plain: { name: defineComponent(), manifest: false },
    };
    // The owner and "kept" support keep-alive while "plain" does not, which matters at the end of
    // the case.
    const owner = await create(
      defineComponent({ keepAlive, componentUsages, routing: { routes: [] } }),
    );
    const child = await owner.createComponent('kept');
    const heard: unknown[] = [];
    // A nested component follows its owner and cannot be put to rest alone.
    expect(() => child.deactivate()).toThrow('nested components');

    owner.getRouter()?.initialize();
    // The router has to be running before this call, so that the stop can be seen.
    owner.deactivate();
    // Subscribing works while the bus rests, but the event with the value 1 is lost and not
    // delivered later. After the owner wakes, the same subscription hears 2.
    owner
      .getEventBus()
      .subscribe('a', 'b', (_a, _b, data) => heard.push(data))
      .publish('a', 'b', 1);
    expect([
      child.isActive(),
      onDeactivate.mock.calls.length,
      owner.getRouter()?.isInitialized(),
    ]).toEqual([false, 1, false]);
    expect(() => owner.createComponent('plain')).toThrow('inactive owner');

    owner.activate();
    owner.getEventBus().publish('a', 'b', 2);
    await owner.createComponent('plain');
    // One nested component without support is enough to take the support from the owner, although
    // its own manifest declares it.
    expect([heard, child.isActive(), owner.isKeepAliveSupported()]).toEqual([[2], true, false]);
  });

  it('hears the window only while it lives', async () => {
    const onWindowUnload = vi.fn();
    const component = await create(defineComponent({}, { onWindowUnload }));
    window.dispatchEvent(new window.Event('unload'));
    component.destroy();
    // The second event comes after the end, so a count of 2 would mean that the listener is still
    // on the window.
    window.dispatchEvent(new window.Event('unload'));
    expect(onWindowUnload).toHaveBeenCalledTimes(1);
  });
});

describe('the container', () => {
  // The text reads the model without a name, which the component does not have. It can only come
  // from the container.
  const createContent = () => new Text({ text: '{/text}' });

  it.each([
    [true, 'outer'],
    [false, ''],
  ])('with propagateModel %s shows "%s"', async (propagateModel, expected) => {
    const component = await create(defineComponent({}, { createContent }));
    const container = place(new ComponentContainer({ component, propagateModel }));
    container.setModel(new JSONModel({ text: 'outer' }));
    await platform.flush();
    expect(container.getDomRef()?.textContent).toBe(expected);
  });

  it('is rendered together with what it shows, and only once', async () => {
    const component = await create(defineComponent({}, { createContent }));
    const container = place(new ComponentContainer({ component }));
    await platform.flush();
    const rendered = vi.fn();
    const content = component.getRootControl()!;
    // The delegate is added after the first rendering, so that only the one caused below is
    // counted.
    content.addEventDelegate({ onAfterRendering: rendered });

    // Both are marked. The container writes its content along with itself, so the mark on the
    // content must not lead to a second rendering.
    content.invalidate();
    container.invalidate();
    await platform.flush();
    expect(rendered).toHaveBeenCalledTimes(1);
  });

  it('says in the console why something stays blank or dead', async () => {
    const viewName = newName();
    // The view names a handler without a controller to hold it, and a property that the button
    // does not know.
    serve(viewName, '.view.xml', viewText('<Button press=".sav" titel="Save"/>'));
    const models = { '': { type: JSON_MODEL, uri: 'missing.json' } };
    // The first component reports its model and its view. The second replaces init without calling
    // that of the base class and adds one message of its own.
    for (const name of [
      defineComponent({ rootView: viewName, models }, ASYNC),
      defineComponent({ rootView: viewName }, { init: () => {} }),
    ]) {
      place(new ComponentContainer({ component: await create(name) }));
      await platform.flush();
    }
    expect(vi.mocked(Log.error).mock.calls.map(([message]) => message)).toEqual([
      expect.stringContaining('missing.json could not be loaded'),
      expect.stringMatching(`${viewName}: "press" of kaw.m.Button .*".sav"`),
      expect.stringContaining(`${viewName}: "titel" of kaw.m.Button is unknown`),
      expect.stringContaining('Mandatory init() not called'),
    ]);
    expect(vi.mocked(Log.error).mock.lastCall?.slice(1, 3)).toEqual([null, 'kaw.ui.support']);
  });

  it('destroys a component that comes after its end', async () => {
    const [exit, componentCreated] = [vi.fn(), vi.fn()];
    const manifest = { 'kaw.app': { id: defineComponent({}, { exit }) } };
    // The container is destroyed in the same step in which it begins to load. The component that
    // arrives later has no holder, so it is ended at once and componentCreated stays silent.
    new ComponentContainer({ manifest, async: true, componentCreated }).destroy();
    await platform.flush();
    expect([exit.mock.calls.length, componentCreated.mock.calls.length]).toEqual([1, 0]);
  });
});
