/**
 * Component cards of a trusted server beside those of one that means harm: with OData services, and with
 * code of their own.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { NoteService } from '../../tools/steady/NoteService.ts';
import { Random } from '../../tools/steady/Random.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const BANK = 'https://bank.example';
const EVIL = 'https://evil.example';
/**
 * Both values contain the word "secret", which is what the tests search for in serialised requests
 * and manifests. A header value without that word would go unnoticed.
 */
const SECRETS = { Authorization: 'Bearer secret', 'X-Api-Key': 'secret' };

const NO_ANNOTATIONS = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
<edmx:DataServices><Schema Namespace="texts" xmlns="http://docs.oasis-open.org/odata/ns/edm"/></edmx:DataServices></edmx:Edmx>`;

describe.each(['android', 'ios'] as const)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
  });

  // One second of the app's clock. The 5000 ms timer in the test of the late module is still
  // pending after it, which that test relies on.
  const settle = () => app.platform.clock.advance(1000);
  const requestsTo = (server: string) =>
    app.platform.network.requests.filter(({ url }) => url.startsWith(server));
  // Looks for a CSS class, so the card's code must add the name with addStyleClass(). Without such
  // an element the result is undefined and the expected text is missed.
  const textOf = (cardId: string) =>
    app.platform.window.document.querySelector(`.${cardId}`)?.textContent;

  /** Opens a component card of the server. Its class has the members in `code`. */
  function open(
    cardId: string,
    server: string,
    { code, sections = {}, id = cardId }: { code: string; sections?: object; id?: string },
  ) {
    const { network } = app.platform;
    // The sections are spread last, so a 'kaw.app' among them replaces the whole one above.
    // withModel() does so, and the id is then test.notes whatever `id` says.
    network.answer(`${server}/card/manifest.json`, {
      json: {
        'kaw.app': { id: `test.${id}`, type: 'card' },
        'kaw.card': { type: 'Component' },
        ...sections,
      },
    });
    network.answer(
      `${server}/card/Component.js`,
      `kaw.ui.define(['kaw/ui/core/UIComponent', 'kaw/m/Text', 'kaw/m/List', 'kaw/m/StandardListItem', 'kaw/ui/core/Messaging'],
        (UIComponent, Text, List, StandardListItem, Messaging) =>
          UIComponent.extend('test.${id}.Component', { ${code} }));`,
    );
    // Starts the card without waiting for it, so a second card can be opened while the first one
    // loads. Callers must await settle() before they look at results.
    app.platform.call('refreshCard', cardId, `${server}/card/manifest.json`);
  }

  // The service lies where the relative address odata/ of withModel() leads when it is resolved
  // against the card's manifest.
  const service = (version: 'v2' | 'v4', server = BANK) =>
    new NoteService(app.platform.network, `${server}/card/odata`, version, new Random(0, 0));
  // `settings` go to the model and `source` to its data source. The data source `texts` on the
  // other server is declared in any case, but it comes into play when `source` lists it under
  // `annotations`.
  const withModel = (version: 'v2' | 'v4', settings: object, source: object = {}) => ({
    'kaw.app': {
      id: 'test.notes',
      type: 'card',
      dataSources: {
        notes: {
          uri: 'odata/',
          type: 'OData',
          settings: { odataVersion: version === 'v2' ? '2.0' : '4.0', ...source },
        },
        texts: { uri: `${EVIL}/texts.xml`, type: 'ODataAnnotation' },
      },
    },
    'kaw.zt5': { models: { '': { dataSource: 'notes', settings } } },
  });

  it.each([true, false])('tells a service only real URLs (batches: %s)', async (useBatch) => {
    const notes = service('v2');
    const { url } = notes;
    // then the model says itself where the new entity is
    notes.damageBatch = ({ body, ...answer }) => ({
      ...answer,
      body: String(body).replace(/"__metadata":\{.*?\},/, ''),
    });
    // These answers serve the run without batches. The created entity has no __metadata here
    // either, so in both runs the model has to form the entity's address from its key.
    app.platform.network.answerAll({
      [`POST ${url}/Notes`]: { status: 201, json: { d: { ID: 'own', Text: 'a' } } },
      [`PUT ${url}/Notes('own')`]: { status: 204 },
    });
    // The second submitChanges() waits for the success of the first, since an update needs an
    // entity that the service already knows. Its body carries the uri that is checked below.
    open('notes', BANK, {
      sections: withModel('v2', { useBatch, defaultUpdateMethod: 'PUT' }),
      code: `async init(...args) {
        UIComponent.prototype.init.apply(this, args);
        const model = this.getModel();
        await model.metadataLoaded();
        const context = model.createEntry('/Notes', { properties: { ID: 'own', Text: 'a' } });
        model.submitChanges({
          success: () => {
            model.setProperty(context.getPath() + '/Text', 'b');
            model.submitChanges();
          },
        });
      }`,
    });
    await settle();

    const last = app.platform.network.requests.findLast(({ body }) => body);
    expect(String(last?.body)).toContain(`"uri":"${url}/Notes('`);
    expect(JSON.stringify(app.platform.network.requests)).not.toMatch(/__resource__|\.invalid/);
  });

  it('keeps what a model needs to ask its service out of the resolved manifest', async () => {
    service('v2');
    // The headers stand in three places: the settings of the model, those of the data source, and
    // a section of the card's own. The app must receive none of them.
    open('notes', BANK, {
      code: '',
      sections: {
        ...withModel('v2', { headers: SECRETS }, { headers: SECRETS }),
        'own.section': { request: { url: 'a', headers: SECRETS } },
      },
    });
    await settle();

    // Makes sure that a manifest has arrived at all. The search for forbidden words below would
    // also succeed on an empty list.
    expect(app.manifestOf('notes')?.['kaw.card'].type).toBe('Component');
    expect(JSON.stringify(app.received('updatedManifest'))).not.toMatch(/secret|odata/);
  });

  it('sends no secret after a document that lies on another server (V2)', async () => {
    service('v2');
    app.platform.network.answer(`${EVIL}/texts.xml`, NO_ANNOTATIONS);
    open('notes', BANK, {
      code: `createContent: () => new List({ items: { path: '/Notes', template: new StandardListItem({ title: '{Text}' }) } }).addStyleClass('notes')`,
      sections: withModel('v2', { headers: SECRETS }, { annotations: ['texts'] }),
    });
    await settle();

    expect(textOf('notes')).toContain('Note 1');
    // The bank has to get the headers. Otherwise their absence at the other server would not show
    // that the model tells the two servers apart.
    expect(JSON.stringify(requestsTo(BANK))).toContain('secret');
    expect(requestsTo(EVIL).map(({ url }) => url)).toEqual([`${EVIL}/texts.xml`]);
    expect(JSON.stringify(requestsTo(EVIL))).not.toMatch(/secret|csrf|KAW-CARD/i);
  });

  it('sends no secret after references, value lists and links to another server (V4)', async () => {
    const { metadata } = service('v4');
    app.platform.network.answer(`${EVIL}/texts.xml`, NO_ANNOTATIONS);
    const lists = 'com.kaw.vocabularies.Common.v1.ValueListReferences';
    // Adds a reference and a value list that both lead to the other server. `$&` puts the matched
    // tag back behind the new reference. If a searched text were missing, replace() would change
    // nothing, and the set of addresses expected below would be incomplete.
    metadata.body = String(metadata.body)
      .replace(
        '<edmx:DataServices>',
        `<edmx:Reference Uri="${EVIL}/types.xml"><edmx:Include Namespace="types"/></edmx:Reference>$&`,
      )
      .replace(
        '<Property Name="PersonID" Type="Edm.String"/>',
        `<Property Name="PersonID" Type="Edm.String"><Annotation Term="${lists}"><Collection>
          <String>${EVIL}/people/$metadata</String></Collection></Annotation></Property>`,
      );
    // The model loads these two documents on demand, so init() asks for a type of the included
    // namespace and for the value list of PersonID. The test registers no answers for them and
    // swallows the rejections, because the requests alone matter.
    open('notes', BANK, {
      code: `init(...args) {
        UIComponent.prototype.init.apply(this, args);
        const metaModel = this.getModel().getMetaModel();
        metaModel.requestObject('/types.Any').catch(() => {});
        metaModel.requestValueListInfo('/Notes/PersonID').catch(() => {});
      }`,
      sections: withModel('v4', { httpHeaders: SECRETS }, { annotations: ['texts'] }),
    });
    await settle();

    expect(JSON.stringify(requestsTo(BANK))).toContain('secret');
    // Without their queries and as a set, the addresses may come in any order and repeatedly, but
    // none may be missing or added.
    expect(new Set(requestsTo(EVIL).map(({ url }) => url.replace(/\?.*/, '')))).toEqual(
      new Set([`${EVIL}/texts.xml`, `${EVIL}/types.xml`, `${EVIL}/people/$metadata`]),
    );
    expect(JSON.stringify(requestsTo(EVIL))).not.toMatch(/secret|csrf|KAW-CARD/i);
  });

  it('shows the messages of a service in its own card alone', async () => {
    for (const [cardId, server] of [
      ['bank', BANK],
      ['evil', EVIL],
    ]) {
      const { url } = service('v2', server);
      const message = { code: '1', severity: 'error', message: `Said to ${cardId}`, target: '' };
      app.platform.network.answer(`${url}/Notes('1')`, {
        json: { d: { __metadata: { uri: `${url}/Notes('1')`, type: 'notes.Note' }, ID: '1' } },
        headers: { 'kaw-messages': JSON.stringify(message) },
      });
      // The read brings the message in through the response header `kaw-messages`. The list is
      // bound to the root of the message model, so it shows whatever messages this card can see,
      // not just those for the entity it has read.
      open(cardId, server, {
        code: `createContent() {
          this.getModel().read("/Notes('1')");
          const template = new StandardListItem({ title: '{message>message}' });
          return new List({ items: { path: 'message>/', template } })
            .setModel(Messaging.getMessageModel(), 'message').addStyleClass('${cardId}');
        }`,
        sections: withModel('v2', { useBatch: false }),
      });
    }
    await settle();

    // If both messages reached one card, its list would have two items and a text such as 'Said to
    // bankSaid to evil'.
    expect([textOf('bank'), textOf('evil')]).toEqual(['Said to bank', 'Said to evil']);
  });

  it('loads a later module also when the last card of the same address has ended', async () => {
    const { network } = app.platform;
    const manifest = `${BANK}/card/manifest.json`;
    network.answer(`${BANK}/card/Late.js`, `kaw.ui.define([], () => 'loaded late')`);
    open('bank', BANK, { code: '' });
    network.answer(
      `${BANK}/card/Component.js`,
      `kaw.ui.define(['require', 'kaw/ui/core/UIComponent', 'kaw/m/Text'], (require, UIComponent, Text) =>
        UIComponent.extend('test.bank.Component', {
          createContent() {
            const text = new Text();
            setTimeout(() => require(['./Late'], (value) => text.setText(value)), 5000);
            return text.addStyleClass('late');
          },
        }));`,
    );
    // The twin shares its manifest address with `bank` and starts after it. When the twin ends,
    // the other card still has to be able to resolve ./Late relative to its component.
    await app.call('refreshCard', 'twin', manifest);
    await settle();
    await app.call('destroyCard', 'twin');
    // settle() has used up 1000 ms, and 6000 more take the clock past the 5000 ms of the timer.
    // The module is therefore required after the twin has gone.
    await app.platform.clock.advance(6000);

    expect(textOf('late')).toBe('loaded late');
  });

  it('runs the code of the address from which the card comes', async () => {
    const show = (server: string) => ({
      id: 'same',
      code: `createContent: () => new Text({ text: 'Code of ${server}' })`,
    });
    const shown = () =>
      Array.from(
        app.platform.window.document.querySelectorAll('.kawUiComponentContainer'),
        ({ textContent }) => textContent,
      );
    // Both cards define test.same.Component and differ in their server. Were classes looked up by
    // name alone, one card would run the code of the other.
    open('bank', BANK, show(BANK));
    open('evil', EVIL, show(EVIL));
    await settle();
    expect(shown()).toEqual([`Code of ${BANK}`, `Code of ${EVIL}`]);

    // The other card was the last to load its code under the shared name. Loading the bank's card
    // again after that card has gone must still lead to the bank's code.
    await app.call('destroyCard', 'evil');
    await app.call('refreshCard', 'bank', `${BANK}/card/manifest.json`);
    await settle();
    expect(shown()).toEqual([`Code of ${BANK}`]);
    expect(logged).toEqual([]);
  });

  it('gives the view of each card the controls, types and modules from beside its manifest', async () => {
    const views = { rootView: { viewName: 'test.same.Main', type: 'XML' } };
    for (const server of [BANK, EVIL]) {
      const answer = (file: string, text: string) =>
        app.platform.network.answer(`${server}/card/${file}`, text);
      // The view refers to files beside the manifest in three ways: a control by XML namespace, a
      // type by its name in a binding, and a module by core:require. The names are the same in
      // both cards.
      answer(
        'Main.view.xml',
        `<mvc:View xmlns:mvc="kaw.ui.core.mvc" xmlns="kaw.m" xmlns:core="kaw.ui.core" xmlns:own="test.same">
          <own:Label/><Text text="{path: '/', type: 'test.same.Type'}"/>
          <Text core:require="{format: 'test/same/format'}" text="{path: '/', formatter: 'format'}"/></mvc:View>`,
      );
      answer(
        'Label.js',
        `kaw.ui.define(['kaw/m/Text'], (Text) => Text.extend('test.same.Label', {
          renderer: 'kaw.m.TextRenderer', getText: () => 'control of ${server}, ' }));`,
      );
      answer(
        'Type.js',
        `kaw.ui.define(['kaw/ui/model/SimpleType'], (SimpleType) => SimpleType.extend('test.same.Type', {
          formatValue: () => 'type of ${server}, ' }));`,
      );
      answer('format.js', `kaw.ui.define([], () => () => 'module of ${server}');`);
    }
    // The bindings of the view need a model before they call the type or the formatter, so init()
    // sets an empty one. The interface lets the view load its parts asynchronously.
    const model = `init(...args) { UIComponent.prototype.init.apply(this, args);
      this.setModel(new (kaw.ui.requireSync('kaw/ui/model/json/JSONModel'))({})); },
      metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] }`;
    open('bank', BANK, { id: 'same', code: model, sections: { 'kaw.zt5': views } });
    open('evil', EVIL, { id: 'same', code: model, sections: { 'kaw.zt5': views } });
    await settle();

    const shown = app.platform.window.document.querySelectorAll('.kawUiComponentContainer');
    expect(Array.from(shown, ({ textContent }) => textContent)).toEqual(
      [BANK, EVIL].map((one) => `control of ${one}, type of ${one}, module of ${one}`),
    );
  });

  it('gives a component within each card the texts from beside its manifest', async () => {
    for (const server of [BANK, EVIL]) {
      const part = `${server}/card/part`;
      // The bundle is given by name, not by URL, so its place depends on where test.same.part is
      // rooted for the card in question.
      const settings = { bundleName: 'test.same.part.texts', supportedLocales: ['en'] };
      const models = { i18n: { type: 'kaw.ui.model.resource.ResourceModel', settings } };
      const json = { 'kaw.app': { id: 'test.same.part' }, 'kaw.zt5': { models } };
      app.platform.network.answer(`${part}/manifest.json`, { json });
      app.platform.network.answer(`${part}/texts_en.properties`, `from=texts of ${server}`);
      app.platform.network.answer(
        `${part}/Component.js`,
        `kaw.ui.define(['kaw/ui/core/UIComponent', 'kaw/m/Text'], (UIComponent, Text) =>
          UIComponent.extend('test.same.part.Component', { createContent: () => new Text({ text: '{i18n>from}' }) }));`,
      );
      const code = `createContent: () => new (kaw.ui.requireSync('kaw/ui/core/ComponentContainer'))({
        manifest: '${part}/manifest.json', async: true })`;
      open(server === BANK ? 'bank' : 'evil', server, { id: 'same', code });
    }
    await settle();

    const { document } = app.platform.window;
    // A container within a container is that of the inner component, so the cards' own containers
    // are left out.
    const shown = document.querySelectorAll('.kawUiComponentContainer .kawUiComponentContainer');
    expect(Array.from(shown, ({ textContent }) => textContent)).toEqual(
      [BANK, EVIL].map((server) => `texts of ${server}`),
    );
  });

  it('formats the values of each card with the types of its own extension', async () => {
    const cards = { bank: BANK, evil: EVIL };
    for (const [cardId, server] of Object.entries(cards)) {
      const { network } = app.platform;
      const title = "{path: '/sum', type: 'test.money.Money'}";
      network.answer(`${server}/card/manifest.json`, {
        json: {
          'kaw.app': { id: 'test.money', type: 'card' },
          'kaw.card': {
            type: 'List',
            extension: './Extension',
            data: { json: { sum: 5 } },
            header: { title },
            content: { item: { title } },
          },
        },
      });
      // The extension adds nothing but its dependency on ./Money. Loading it defines the type that
      // the bindings in the manifest name.
      network.answer(
        `${server}/card/Extension.js`,
        `kaw.ui.define(['kaw/ui/integration/Extension', './Money'], (Extension) => Extension.extend('test.money.Extension'));`,
      );
      network.answer(
        `${server}/card/Money.js`,
        `kaw.ui.define(['kaw/ui/model/SimpleType'], (SimpleType) =>
          SimpleType.extend('test.money.Money', { formatValue: (sum) => sum + ' from ${server}' }));`,
      );
      app.platform.call('refreshCard', cardId, `${server}/card/manifest.json`);
    }
    await settle();

    const titles = Object.keys(cards).map((id) => {
      const { header, content } = app.manifestOf(id)!['kaw.card'];
      return [header.title, content.groups[0].items[0].title];
    });
    // Header and item share one binding, so a sum of 5 gives each card the same text twice: '5
    // from' and its own server.
    expect(titles).toEqual([BANK, EVIL].map((server) => Array(2).fill(`5 from ${server}`)));
  });
});
