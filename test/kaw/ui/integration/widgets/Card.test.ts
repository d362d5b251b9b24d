/*
 * Exercises a card from its manifest to its end: resolving and loading, readiness, parameters,
 * data modes, extensions, child cards, late submits and the custom element. Most tests build a
 * manifest, show the card, flush the platform until pending work has settled, and compare the
 * resolved lines, the requests made or the collected errors. Answers are registered under paths
 * before the card asks for them; where the order of answers matters, slowHost holds them back
 * until the test delivers them. State that outlives a card, such as faked clocks, is put back by
 * the test that sets it.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { AnswerRecord, NetworkRequest } from '../../../../../platform/Network.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { VBox } from '../../../../../src/kaw/m/VBox.ts';
import { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import ServiceFactoryRegistry from '../../../../../src/kaw/ui/core/service/ServiceFactoryRegistry.ts';
import UIAreaRegistry from '../../../../../src/kaw/ui/core/UIAreaRegistry.ts';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import { Designtime } from '../../../../../src/kaw/ui/integration/Designtime.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import bootstrap from '../../../../../src/kaw/ui/integration/library-bootstrap.ts';
import { Data } from '../../../../../src/kaw/ui/integration/services/Data.ts';
import CardManifestResolver from '../../../../../src/kaw/ui/integration/util/CardManifestResolver.ts';
import loadCardEditor from '../../../../../src/kaw/ui/integration/util/loadCardEditor.ts';
import openCardShowMore from '../../../../../src/kaw/ui/integration/util/openCardShowMore.ts';
import { SkeletonCard } from '../../../../../src/kaw/ui/integration/util/SkeletonCard.ts';
import { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { SimpleType } from '../../../../../src/kaw/ui/model/SimpleType.ts';
import { platform } from '../../../../support/platform.ts';
import {
  BASE,
  entries,
  errors,
  linesOf,
  manifestOf,
  moduleOf,
  place,
  requestedUrls,
  resolved,
  show,
} from './cards.ts';

const answer = (path: string, json: unknown) =>
  platform.network.answer(`${BASE}/${path}`, { json });
const fromFile = (url: string) => ({ request: { url } });

/** A host whose answers come when the test says so. */
function slowHost() {
  // Keyed by full address: a second request for the same one replaces the first resolver, so
  // deliver answers the latest. Delivering a path that nobody has asked for throws.
  const pending = new Map<string, (json: unknown) => void>();
  const host = new Host();
  host.fetch = (url) =>
    new Promise((resolve) => {
      const headers = { 'Content-Type': 'application/json' };
      pending.set(url, (json) => resolve(new Response(JSON.stringify(json), { headers })));
    });
  // Flushes after answering, so what follows an awaited deliver sees the card after it has dealt
  // with the answer.
  const deliver = (path: string, json: unknown) => {
    pending.get(`${BASE}/${path}`)!(json);
    return platform.flush();
  };
  return { host, deliver };
}

describe('from manifest to resolved card', () => {
  it('loads texts, parameters, destinations and data, and reports its state once', async () => {
    answer(
      'manifest.json',
      manifestOf({
        configuration: {
          parameters: { top: { value: 2 }, city: { value: '{{CITY}}' } },
          destinations: { shop: { defaultUrl: `${BASE}/api/` } },
        },
        data: {
          request: { url: '{{destinations.shop}}/list', headers: { Authorization: 'secret' } },
          path: '/value',
        },
        actions: [{ type: 'Custom', parameters: { first: '{0/name}' } }],
        content: {
          maxItems: '{{parameters.top}}',
          line: '{name} {i18n>IN} {parameters>/city/value}, see {{destinations.shop}}/list',
        },
      }),
    );
    platform.network.answer(`${BASE}/i18n/i18n.properties`, 'CITY = Oslo\nIN = in');
    // The destination ends in a slash and the address goes on with one, yet the request has to
    // arrive at api/list. The first name is in braces to show that a loaded value is not read as a
    // binding.
    answer('api/list', { value: entries('{a}', 'b', 'c') });
    const events: string[] = [];
    const record = (event: { getId(): string }) => void events.push(event.getId());

    const card = await show(`${BASE}/manifest.json`, {
      manifestReady: record,
      manifestApplied: record,
      stateChanged: record,
    });

    // The whole list is compared, so an event that came twice or in another order would fail here.
    expect(events).toEqual(['manifestReady', 'manifestApplied', 'stateChanged']);
    // Data and destinations have done their work and are gone from the result, and so is the
    // Authorization header. The lines are cut to two, as the parameter 'top' says.
    expect(resolved(card)).toEqual({
      type: 'Lines',
      configuration: { parameters: { top: { value: 2 }, city: { value: 'Oslo' } } },
      actions: [{ type: 'Custom', parameters: { first: '{a}' } }],
      content: {
        lines: ['{a}', 'b'].map((name) => `${name} in Oslo, see ${BASE}/api/list`),
      },
    });
    // The counters tell the cut from the total: two items are shown of the three that were loaded.
    expect(card.getModel<JSONModel>('parameters')!.getData()).toMatchObject({
      visibleItems: 2,
      allItems: 3,
    });
    expect(card.getDomRef()?.getAttribute('data-kaw-ui-card-id')).toBe('test.orders');
    expect(errors).toEqual([]);
  });

  it('shares nothing with those who read its manifest', async () => {
    const card = await show(manifestOf({ content: { data: { json: entries('a') } } }));
    const before = CardManifestResolver.resolveCard(card);

    // Both ways of reading are tried, the resolved card and a manifest entry. A change to what
    // they return must not show in the next read.
    CardManifestResolver.resolveCard(card)['kaw.app']!.id = 'changed';
    card.getManifestEntry<{ id: string }>('/kaw.app')!.id = 'changed';

    expect(CardManifestResolver.resolveCard(card)).toEqual(before);
  });

  it('keeps its own base where another card has the same id', async () => {
    const first = await show(manifestOf({}));
    // Both manifests carry the same id, so a base kept by id would let the second card overwrite
    // that of the first.
    const second = await show(manifestOf({}), { baseUrl: 'https://other.example/x/' });

    // The blank and the slash in front are dropped before the base is added, while an address that
    // starts with two slashes is left as it is.
    expect(first.getRuntimeUrl(' /img/a.png')).toBe(`${BASE}/img/a.png`);
    expect(second.getRuntimeUrl('img/a.png')).toBe('https://other.example/x/img/a.png');
    expect(first.getRuntimeUrl('//host/a.png')).toBe('//host/a.png');
  });

  it('refuses reserved and repeated names', async () => {
    // A reserved parameter name is reported as a warning, the other two cases as errors, so the
    // log is watched separately.
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const card = await show(
      manifestOf({
        configuration: {
          parameters: { allItems: { value: 9 } },
          csrfTokens: { a: { data: { name: 'twice' } }, b: { data: { name: 'twice' } } },
        },
        data: { name: 'parameters', json: { lost: true } },
      }),
    );

    // Refused names do not hold the card up: it gets ready without them.
    expect(card.isReady()).toBe(true);
    expect(card.getModel<JSONModel>('parameters')!.getData()).not.toHaveProperty('lost');
    expect(errors).toEqual([
      expect.stringContaining("'parameters' is reserved"),
      expect.stringContaining("'twice' is already used"),
    ]);
    expect(warning.mock.calls[0][0]).toContain("'allItems' is reserved");
  });

  it('takes data from a service', async () => {
    const Orders = Data.extend(function () {
      Data.call(this);
      this.getData = async () => entries('served');
    });
    ServiceFactoryRegistry.register('test.Orders', {
      createInstance: () => new (Orders.extend())(),
    });

    // The data section names the service 'orders', the services entry leads from there to the
    // factory 'test.Orders', and that makes the instance whose getData is called.
    const card = await show({
      ...manifestOf({ data: { service: 'orders' } }),
      'kaw.zt5': { services: { orders: { factoryName: 'test.Orders' } } },
    });

    expect(linesOf(card)).toEqual(['served']);
  });
});

describe('readiness', () => {
  it('waits for the data of the card and for that of the content', async () => {
    // The two answers are delivered one by one, so that the state between them can be seen.
    const { host, deliver } = slowHost();
    const card = await show(
      manifestOf({ data: fromFile('card'), content: { data: fromFile('content') } }),
      { host },
    );
    expect(card.getDomRef()?.querySelector('.kawFCardContentPlaceholder')).not.toBeNull();

    await deliver('card', {});
    // The card's own data alone is not enough; the placeholder goes when the content has its data,
    // too.
    expect(card.isReady()).toBe(false);

    await deliver('content', entries('a'));
    expect(card.isReady()).toBe(true);
    expect(card.getDomRef()?.querySelector('.kawFCardContentPlaceholder')).toBeNull();
  });

  it.each<[string, string, 'Default' | 'ShowMore', object]>([
    ['List', 'auto', 'Default', { item: { title: '{name}' } }],
    ['List', '20rem', 'Default', { item: { title: '{name}' } }],
    ['List', 'auto', 'ShowMore', { item: { title: '{name}' } }],
    ['Object', 'auto', 'Default', { groups: [{ items: [{ value: '{/0/name}' }] }] }],
  ])(
    'leaves a %s card of height %s and overflow %s as it is while that loads anew',
    async (type, size, overflow, content) => {
      const { host, deliver } = slowHost();
      const manifest = manifestOf({ type, data: fromFile('card'), content });
      const card = await show(manifest, { host, height: size, overflow });
      await deliver('card', entries('a', 'b'));
      // Reads the inline minimum height, which is how the content is held at its size.
      const height = () => card.getBaseContent()?.getDomRef()?.style.minHeight;
      const usual = height();

      const box = { x: 0, y: 0, width: 300, height: 640 };
      // The content is given a box of 640 pixels, a height that can be recognised in the style
      // later.
      vi.spyOn(Geometry, 'boxOf').mockReturnValue(box);
      card.refreshData();
      await platform.flush();
      // Taken while the answer is outstanding: the height must be held at 640px, and after the
      // shorter list has arrived it must be back to what it was before.
      const held = height();
      await deliver('card', entries('a'));
      expect([held, height()]).toEqual(['640px', usual]);
    },
  );

  it('is reached, and reached again, by an answer that equals what the model holds', async () => {
    answer('empty', {});
    const stateChanged = vi.fn();
    const card = await show(manifestOf({ data: fromFile('empty') }), { stateChanged });

    card.refreshData();
    await platform.flush();

    expect([card.isReady(), card.isLoading()]).toEqual([true, false]);
    // Once for the first load and once for the refresh, although the second empty answer changes
    // nothing in the model. A card that waited for a model change would never get ready again.
    expect(stateChanged).toHaveBeenCalledTimes(2);
  });

  it('shows what was changed in a list while the header was still loading', async () => {
    const { host, deliver } = slowHost();
    const header = { title: '{/0/name}', data: fromFile('header') };
    const card = await show(manifestOf({ data: fromFile('card'), header }), { host });
    await deliver('card', entries('open'));

    // The list has shown 'open' but the header is still outstanding. The refresh asks for the
    // card's data again, and the second answer has to reach the list although the first loading
    // was never finished.
    card.refreshData();
    await deliver('header', entries('A'));
    await deliver('card', entries('done'));
    expect(linesOf(card)).toEqual(['done']);
  });

  it('loads its data once where its extension asks for that before there is any', async () => {
    answer('guests', entries('Tern'));
    class Eager extends Extension {
      override onCardReady() {
        // Runs before the card has loaded anything. Together with the regular load this must make
        // one request, not two.
        this.getCard()!.refreshData();
      }
    }
    const extension = moduleOf(Eager);
    const card = await show(manifestOf({ extension, data: fromFile('guests') }));
    expect([linesOf(card), requestedUrls()]).toEqual([['Tern'], [`${BASE}/guests`]]);
  });

  it("asks for the new day's data once it is refreshed after midnight, and keeps the moment within a day", async () => {
    const request = { url: 'guests', parameters: { day: '{parameters>/TODAY_ISO}' } };
    answer('guests?day=2026-12-31', entries('Tern'));
    answer('guests?day=2027-01-01', entries('Odin'));
    // Only the date is faked; timers stay real, so that flushing still works.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T08:00Z') });
    onTestFinished(() => void vi.useRealTimers());
    const line = '{name} {parameters>/NOW_ISO}';
    const card = await show(manifestOf({ data: { request }, content: { line } }));

    const refreshAt = async (time: string) => {
      vi.setSystemTime(new Date(time));
      card.refreshData();
      await platform.flush();
      return linesOf(card);
    };
    // Within the day the data is asked for again, but NOW_ISO stays at 08:00, the moment of the
    // first load. After midnight both the day in the request and the moment move on.
    expect(await refreshAt('2026-12-31T12:00Z')).toEqual(['Tern 2026-12-31T08:00:00.000Z']);
    expect(await refreshAt('2027-01-01T08:00Z')).toEqual(['Odin 2027-01-01T08:00:00.000Z']);
    // One request from the first load and one from each of the two refreshes.
    expect(requestedUrls()).toHaveLength(3);
  });

  it('applies the configuration before the data where dependencies are slower', async () => {
    let finish!: () => void;
    class Slow extends Extension {
      /**
       * The promise stays open until the test calls finish, so the extension is slower than the
       * inline data.
       */
      override loadDependencies = () => new Promise<void>((resolve) => (finish = resolve));
    }
    const card = await show(
      manifestOf({ extension: moduleOf(Slow), content: { data: { json: entries('a') } } }),
    );
    // The data is part of the manifest and there at once, yet the card has to wait for the
    // extension.
    expect(card.isReady()).toBe(false);

    finish();
    await platform.flush();

    expect(resolved(card).content).toEqual({ lines: ['a'] });
  });

  it('forgets a manifest that is replaced while its data or context is on its way', async () => {
    const { host, deliver } = slowHost();
    let answerContext!: (value: string) => void;
    host.getContextValue = () => new Promise((resolve) => (answerContext = resolve));
    const manifestApplied = vi.fn();
    const card = await show(manifestOf({ data: fromFile('old') }), { host, manifestApplied });

    // This second manifest waits for a context value while the first still waits for its data. The
    // third then replaces it, and the answers to both come late.
    card.setManifest(
      manifestOf({ configuration: { parameters: { a: { value: '{context>/a}' } } } }),
    );
    await platform.flush();
    card.setManifest(manifestOf({ data: fromFile('new') }));
    await platform.flush();
    answerContext('late');
    await deliver('old', entries('old'));
    // Neither the late context value nor the old data may make the card ready, since the third
    // manifest still waits for its own.
    expect(card.isReady()).toBe(false);

    await deliver('new', entries('new'));
    expect(linesOf(card)).toEqual(['new']);
    // Three manifests were set and two applied: the second was replaced before its context value
    // came.
    expect(manifestApplied).toHaveBeenCalledTimes(2);
    expect(errors).toEqual([]);
  });

  it('stays silent when it is destroyed while it loads', async () => {
    const listener = vi.fn();
    const card = new SkeletonCard({ manifestReady: listener, stateChanged: listener });
    answer('late.json', manifestOf({ data: fromFile('never') }));

    // The manifest is still on its way when the card is destroyed in the same turn.
    card.setManifest(`${BASE}/late.json`).refresh();
    card.destroy();
    await platform.flush();

    expect(listener).not.toHaveBeenCalled();
    // The one request is that for the manifest; the data it names is not asked for any more.
    expect(requestedUrls()).toHaveLength(1);
    expect(errors).toEqual([]);
  });
});

describe('parameters', () => {
  // The data puts both parameters into one line, so the line tells which values were used.
  const section = {
    configuration: {
      parameters: { city: { value: '{context>/user/city}' }, size: { value: 'S' } },
    },
    data: { json: entries('{{parameters.city}} {{parameters.size}}') },
    actions: [{ type: 'Custom' as const }],
  };

  it('come from the host, from the caller while loading, and later without a new extension', async () => {
    let answerContext!: (value: string) => void;
    const host = new Host();
    host.getContextValue = vi.fn(() => new Promise((resolve) => (answerContext = resolve)));
    const card = await show(manifestOf({ ...section, extension: moduleOf(Extension) }), { host });

    // Set while the context value is outstanding: the size of the caller and the city of the host
    // have to come together in the first result.
    card.setParameters({ size: 'M' });
    await platform.flush();
    answerContext('Oslo');
    await platform.flush();
    expect(linesOf(card)).toEqual(['Oslo M']);

    const extension = card.getExtension();
    card.setParameters({ city: 'Rome' });
    await platform.flush();
    // A new set of parameters replaces the former one: the size falls back to the 'S' of the
    // manifest instead of keeping 'M'.
    expect(linesOf(card)).toEqual(['Rome S']);
    expect(card.getExtension()).toBe(extension);
    // The context value is asked for once, although the parameters were applied again.
    expect(host.getContextValue).toHaveBeenCalledExactlyOnceWith('user/city');
  });

  // The server comes from a parameter of the app in the first row and from a destination of the
  // host in the second; the other source is just '/'. In both cases the manifest's headers go
  // along.
  it.each([
    ['{parameters>/api/value}/items', 'https://shop.example', '/'],
    ['{{destinations.shop}}/items', '/', 'https://shop.example'],
  ])('have the headers of the manifest sent to the server of "%s"', async (url, api, shop) => {
    const request = { url, headers: { Authorization: 'secret' } };
    const configuration = { parameters: { api: {} }, destinations: { shop: {} } };
    const host = new Host();
    host.resolveDestination = () => shop;
    platform.network.answer('https://shop.example/items', { json: entries('Ink') });
    const card = await show(manifestOf({ configuration, data: { request } }), {
      host,
      parameters: { api },
    });

    expect(linesOf(card)).toEqual(['Ink']);
    expect(platform.network.requests.at(-1)?.headers).toMatchObject({ authorization: 'secret' });
  });

  it('leave one action for one press', async () => {
    const action = vi.fn();
    const card = await show(manifestOf(section), { action });
    // Processes the manifest a second time. A press handler that was added again instead of
    // replaced would fire the action twice.
    card.setParameters({ size: 'L' });
    await platform.flush();

    card.getDomRef()?.click();

    expect(action).toHaveBeenCalledOnce();
  });
});

describe('data modes', () => {
  it.each([
    ['Inactive', 0],
    ['Auto', 1],
  ] as const)(
    '%s processes the manifest %i times, however often it renders',
    async (dataMode, times) => {
      const manifestApplied = vi.fn();
      const card = await show(manifestOf({}), { dataMode, manifestApplied });
      // Rendering again must not count as a reason to process the manifest again.
      card.invalidate();
      await platform.flush();
      expect(manifestApplied).toHaveBeenCalledTimes(times);

      card.setDataMode('Active');
      await platform.flush();
      // Switching to 'Active' processes the manifest once more in either mode: from 0 to 1 for
      // 'Inactive', from 1 to 2 for 'Auto'.
      expect(manifestApplied).toHaveBeenCalledTimes(times + 1);
    },
  );

  it('Auto loads nothing while the card is out of view', async () => {
    // An observer that observes nothing never reports the card as visible, which stands for a card
    // out of view.
    vi.spyOn(IntersectionObserver.prototype, 'observe').mockImplementation(() => {});
    await show(manifestOf({ data: fromFile('never') }), { dataMode: 'Auto' });
    expect(requestedUrls()).toEqual([]);
  });

  it('Inactive stops a card whose manifest is on its way, until it is active again', async () => {
    answer('late.json', entries('late'));
    const card = place(
      new Card({ baseUrl: BASE, manifest: manifestOf({ data: fromFile('late.json') }) }),
    );
    // Attached before the first flush, so that it runs between the arrival of the manifest and the
    // loading of the data, which then must not start.
    card.attachEventOnce('manifestReady', () => card.setDataMode('Inactive'));
    await platform.flush();
    expect(requestedUrls()).toEqual([]);

    card.setDataMode('Active');
    await platform.flush();
    expect(linesOf(card)).toEqual(['late']);
  });

  it('an inactive card keeps what it shows when a filter changes', async () => {
    const card = await show(
      manifestOf({
        configuration: { filters: { name: { type: 'Search', value: 'a' } } },
        content: { data: { json: entries('{{filters.name}}') } },
      }),
    );
    // The filter takes its new value, but the inactive card does not process it, so the line stays
    // 'a'.
    card.setDataMode('Inactive').setFilterValue('name', 'b');
    await platform.flush();

    expect(linesOf(card)).toEqual(['a']);
  });

  it('a preview shows mock data, or placeholders where some is missing', async () => {
    // Request and mock data stand side by side; a preview has to take the mock data and leave the
    // request alone.
    const data = { ...fromFile('never'), mockData: { json: entries('mock') } };
    const previewMode = 'MockData';

    const complete = await show(manifestOf({ data }), { previewMode });
    const partial = await show(manifestOf({ data, content: { data: fromFile('never') } }), {
      previewMode,
    });

    expect(linesOf(complete)).toEqual(['mock']);
    // The content has a request but no mock data, so its placeholder stays. It carries no title,
    // as nothing is being loaded.
    expect(
      partial.getDomRef()?.querySelector('.kawFCardContentPlaceholder')?.hasAttribute('title'),
    ).toBe(false);
    expect(requestedUrls()).toEqual([]);
  });
});

describe('extensions', () => {
  it('offer formatters and send requests of their own', async () => {
    class Own extends Extension {
      override init() {
        super.init();
        // Set within init, which is early enough; setting formatters on the running extension is
        // reported as an error further down.
        this.setFormatters({ shout: (text: string) => `${text}!` });
      }
      load() {
        // The data section names this method, and what its promise yields becomes the card's data.
        return this.getCard()!.request({ url: 'own' });
      }
    }
    answer('own', entries('a'));
    const card = await show(
      manifestOf({
        extension: moduleOf(Own),
        data: { extension: { method: 'load' } },
        content: { line: '{= extension.formatters.shout(${name}) }' },
      }),
    );
    expect(linesOf(card)).toEqual(['a!']);
    expect(errors).toEqual([]);

    card.getExtension()!.setFormatters({});
    expect(errors).toEqual([expect.stringContaining('must be set before')]);
    // The rejection is a list whose second entry is the response, which is where the status is
    // found.
    await expect(card.request({ url: 'missing' })).rejects.toHaveProperty('1.status', 404);
    // A request that fails for the caller does not turn into a message that covers the card.
    expect(card.getBlockingMessage()).toBeNull();
  });

  it('have formatters and types that cost no more than their own text, and wait for the data', async () => {
    const calls: unknown[] = [];
    class Own extends Extension {
      override init() {
        super.init();
        this.setFormatters({
          shout: (text: string) => {
            calls.push(text);
            return text.toUpperCase();
          },
        });
      }
    }
    // Fails on purpose: a string has no 'missing', so reading 'text' from that throws while the
    // subtitle is formatted.
    class Broken extends SimpleType {
      override formatValue(value: unknown) {
        return (value as { missing: { text: string } }).missing.text;
      }
      override parseValue() {}
      override validateValue() {}
    }
    kaw.ui.define('test/orders/Broken', [], () => Broken);
    // Loads the type beforehand, so that the manifest can name it as 'test.orders.Broken'.
    kaw.ui.requireSync('test/orders/Broken');
    // The middle row has no name, so toUpperCase throws there. That row must come out empty while
    // the ones beside it are formatted.
    answer('rows', [...entries('a'), {}, ...entries('c')]);
    const shout = (path: string) => `{path: '${path}', formatter: 'extension.formatters.shout'}`;
    const footer = { actionsStrip: [{ text: '{= extension.formatters.shout(${/1/none}) }' }] };
    const card = await show(
      manifestOf({
        extension: moduleOf(Own),
        data: fromFile('rows'),
        header: {
          title: shout('/0/name'),
          subTitle: "{path: '/0/name', type: 'test.orders.Broken'}",
        },
        content: { line: shout('name') },
        footer,
      }),
    );
    // The broken subtitle is left out and the title stays: a failure costs the text it belongs to
    // and no other.
    expect([resolved(card).header, linesOf(card)]).toEqual([{ title: 'A' }, ['A', '', 'C']]);
    // A formatter that ran before the data was there would have been called without a text first.
    expect(calls[0]).toBe('a');
  });

  it('compute an address anew for each load, since that can hold the day', async () => {
    let day = 1;
    class Own extends Extension {
      override init() {
        super.init();
        // Gives another address on every call, so a different last request shows that the
        // expression was computed again and not taken from the first load.
        this.setFormatters({ url: () => `rows/${day++}` });
      }
    }
    const data = { request: { url: '{= extension.formatters.url() }' } };
    const card = await show(manifestOf({ extension: moduleOf(Own), data }));
    const asked = () => requestedUrls().at(-1);
    const first = asked();
    card.refreshData();
    await platform.flush();
    expect([first, asked() !== first]).toEqual([expect.stringContaining('rows/'), true]);
  });

  it('bring types along, from a file beside theirs', async () => {
    // The extension names the type by a path relative to its own file, so loading the extension
    // brings the type along before a binding needs it.
    platform.network.answerAll({
      [`${BASE}/Own.js`]: `kaw.ui.define(['kaw/ui/integration/Extension', './Crowns'], (Extension) =>
        Extension.extend('test.orders.Own', {}));`,
      [`${BASE}/Crowns.js`]: `kaw.ui.define(['kaw/ui/model/SimpleType'], (SimpleType) =>
        SimpleType.extend('test.orders.Crowns', { formatValue: (value) => value + ' crowns' }));`,
    });
    const content = { line: "{path: 'name', type: 'test.orders.Crowns'}" };
    const data = { json: entries('5') };
    expect(linesOf(await show(manifestOf({ extension: './Own', data, content })))).toEqual([
      '5 crowns',
    ]);
  });

  it('send what they are given, whatever its braces hold', async () => {
    const destinations = { shop: { defaultUrl: `${BASE}/api` } };
    // This token is read from the body of the answer, at /token, and not from a response header.
    const csrfTokens = { shop: { data: { ...fromFile('token'), path: '/token' } } };
    answer('token', { token: 't1' });
    const configuration = { destinations, csrfTokens };
    const card = await show(manifestOf({ configuration, data: { json: {} } }));
    platform.network.answer(`POST ${BASE}/api/notes`, { json: {} });
    const url = '{{destinations.shop}}/notes';
    // The values look like bindings but are given by the caller of request, so they are sent as
    // they are. The placeholders in the address and in the token header are filled in all the
    // same.
    const parameters = { id: '{3F2504E0-4F89}', note: 'See {/photo}' };
    const headers = { 'Content-Type': 'application/json', 'X-CSRF-Token': '{{csrfTokens.shop}}' };
    await card.request({ url, method: 'POST', headers, parameters });
    const sent = platform.network.requests.at(-1)!;
    expect(JSON.parse(Buffer.from(sent.body!).toString())).toEqual(parameters);
    expect(new Headers(sent.headers).get('X-CSRF-Token')).toBe('t1');
  });

  it.each(['destroy', 'refresh'] as const)(
    'learn that %s() has ended their request',
    async (end) => {
      const card = await show(manifestOf({}));
      // The answer asks for a retry after a minute, so the request is still open when the card is
      // destroyed or refreshed.
      platform.network.answer(`${BASE}/busy`, { status: 503, headers: { 'Retry-After': '60' } });
      const onFailure = vi.fn();
      // The handler is attached at once, so that the later rejection is never left unhandled.
      card.request({ url: 'busy' }).catch(onFailure);
      await platform.flush();

      card[end]();
      await platform.flush();
      expect(onFailure).toHaveBeenCalledWith(['The card no longer waits for the answer.']);
    },
  );

  it.each([
    ['Missing', 'Failed to load test/orders/Missing. Check if the path is correct.'],
    ['Record', 'test/orders/Record is not a class'],
  ])('that cannot be made leave a working card: %s', async (extension, reason) => {
    // This module loads but yields a plain object, while nothing answers for 'Missing': one case
    // fails in loading, the other in making the instance.
    platform.network.answer(`${BASE}/Record.js`, 'kaw.ui.define([], () => ({}))');
    const card = await show(manifestOf({ extension, data: { json: entries('a') } }));

    expect(linesOf(card)).toEqual(['a']);
    // The failure is kept as a severe error although the card shows its data.
    expect(card.getSevereErrors()).toEqual([expect.stringContaining(reason)]);
  });

  it('a designtime module is loaded once the manifest is there, the editor entry first', async () => {
    kaw.ui.define('test/orders/Editor', [], () =>
      Designtime.extend('test.Editor', { create: () => ({ form: 1 }) }),
    );
    // The manifest names two modules, and only 'Editor' is defined. The test can pass only if that
    // entry is preferred.
    const manifest = manifestOf({ designtime: 'Other', configuration: { editor: 'Editor' } });
    const card = place(new Card({ manifest }));

    // Asked for before the manifest has been processed, so the promise has to wait for it.
    const loading = card.loadDesigntime();
    await platform.flush();

    expect((await loading).getSettings()).toEqual({ form: 1 });
    // A second call yields the same instance instead of making another.
    expect(await card.loadDesigntime()).toBe(await loading);
  });

  it('a designtime module that has failed to load is asked for again', async () => {
    const card = await show(manifestOf({ designtime: 'Late' }));
    await expect(card.loadDesigntime()).rejects.toEqual({ error: 'test/orders/Late not found' });

    // The file exists from now on. A remembered failure would make the next call reject as well.
    platform.network.answer(
      `${BASE}/Late.js`,
      "kaw.ui.define(['kaw/ui/integration/Designtime'], (base) => base)",
    );
    expect(await card.loadDesigntime()).toBeInstanceOf(Designtime);
  });

  it('the card editor gets a second try', async () => {
    // The first request takes the 503, the second the script. A third would find the list empty.
    const answers = [{ status: 503 }, "kaw.ui.define([], () => 'the editor')"];
    platform.network.answer(
      'resources/kaw/ui/integration/designtime/cardEditor/KRIEditor.js',
      () => answers.shift()!,
    );

    expect(await loadCardEditor()).toBe('the editor');
  });
});

describe('child cards', () => {
  it.each<['showCard' | 'triggerAction', string]>([
    ['showCard', 'child/manifest.json'],
    // as of `getRuntimeUrl`
    ['showCard', `${BASE}/../orders/child/manifest.json`],
    ['triggerAction', `${BASE}/../orders/child/manifest.json`],
  ])('that %s opens load "%s" with their opener\'s host, and get data', async (way, manifest) => {
    // The child has no request of its own: its lines come from the model 'order', which the opener
    // hands over as data.
    answer(
      'child/manifest.json',
      manifestOf({ content: { data: { path: 'order>/lines' }, line: '{order>name}' } }),
    );
    const host = new Host();
    host.onShowCard = vi.fn(place);
    host.onHideCard = vi.fn();
    const opener = await show(manifestOf({}), { host, referenceId: 'r1' });

    const parameters = { manifest, data: { order: { lines: entries('x') } } };
    if (way === 'showCard') {
      opener.showCard(parameters);
    } else {
      opener.triggerAction({ type: 'ShowCard', parameters });
    }
    // The host is given the child as the first argument, before the flush in which it loads.
    const [child] = vi.mocked(host.onShowCard).mock.calls[0];
    await platform.flush();
    child.hide();

    expect(linesOf(child)).toEqual(['x']);
    // The child knows its opener and takes over the opener's reference id.
    expect([child.getOpener(), child.getReferenceId()]).toEqual([opener, 'r1']);
    expect(host.onHideCard).toHaveBeenCalledWith(child);
  });

  describe.each(['by its URL', 'in place'])('that a manifest names %s', (way) => {
    // In each row, $ marks where the id goes. A plain id is sent with the header; one that climbs
    // out of notes/ sends nothing; one that names another server is sent without the manifest's
    // header; and one below a destination of the host is sent with it.
    it.each([
      ['notes/$', '7', [[`${BASE}/notes/7`, 'secret']]],
      ['notes/$', '7/../../../payments', []],
      ['$/notes', 'https://other.example', [['https://other.example/notes', undefined]]],
      ['{{destinations.shop}}/$', '7', [['https://shop.example/orders/7', 'secret']]],
    ])('send a form for "%s", also in full, where "%s" is data', async (url, id, sent) => {
      const submit = {
        url: url.replace('$', way === 'in place' ? '{/id}' : '{{parameters.id}}'),
        headers: { Authorization: 'secret' },
      };
      const form = manifestOf({
        configuration: {
          parameters: { id: {} },
          destinations: { shop: {} },
          actionHandlers: { submit },
        },
      });
      const manifest = way === 'in place' ? form : 'form.json';
      answer('form.json', form);
      answer('ticket', { id });
      const host = new Host();
      // The host's own address may contain '..': it is reduced to the orders path and still counts
      // as the destination.
      host.resolveDestination = () => 'https://shop.example/cards/../orders';
      host.onShowCard = vi.fn(place);
      const opener = await show(
        manifestOf({
          data: fromFile('ticket'),
          actions: [{ type: 'ShowCard', parameters: { manifest, parameters: { id: '{/id}' } } }],
        }),
        { host },
      );
      opener.firePress();
      await platform.flush();
      const [child] = vi.mocked(host.onShowCard).mock.calls[0];
      // The copy in the dialog has to treat the address just like the child it was made from.
      const [copy] = openCardShowMore(child).getContent() as [Card];
      await platform.flush();
      // as where the page shows the child card in its place
      opener.destroy();

      for (const card of [child, copy]) {
        // Emptied for each card, so that the requests of the child are not counted for the copy.
        platform.network.requests.length = 0;
        card.triggerAction({ type: 'Submit' });
        await platform.flush();
        const changes = platform.network.requests.filter(({ method }) => method === 'POST');
        expect(changes.map(({ url, headers }) => [url, headers.authorization])).toEqual(sent);
      }
    });
  });

  it('of a skeleton card are skeleton cards, and resolve without rendering', async () => {
    // Skeleton cards have no DOM here, so refresh starts the processing that otherwise comes with
    // being shown.
    const skeleton = new SkeletonCard({ manifest: manifestOf({}), baseUrl: BASE });
    skeleton.refresh();
    await platform.flush();
    const child = skeleton._createChildCard({
      manifest: manifestOf({ data: { json: entries('a') } }),
    });
    child.refresh();
    await platform.flush();

    expect((child as SkeletonCard).resolveManifest()['kaw.card'].content).toEqual({ lines: ['a'] });
    // Neither card is placed on a page that would clean it up, so both are destroyed by hand.
    child.destroy();
    skeleton.destroy();
  });
});

it.each(['in the same turn', 'token', 'token,notes,token'])(
  'what was submitted arrives where the page with the card ends: %s',
  async (moment) => {
    const host = new Host();
    // The moment becomes part of the token's address, so that each of the three runs fetches a
    // token of its own.
    const token = `token?${encodeURIComponent(moment)}`;
    const asked: string[] = [];
    const saved: string[] = [];
    // Signs what the child sends. The signature on the saved note shows that the extension still
    // took part after the page was gone.
    class Signing extends Extension {
      override fetch(...[url, options, request]: Parameters<Extension['fetch']>) {
        (options.headers as Headers).set('X-Signed', 'yes');
        return super.fetch(url, options, request);
      }
    }
    const serve =
      (path: string, respond: (request: NetworkRequest) => AnswerRecord) =>
      (request: NetworkRequest) => {
        asked.push(path);
        // The page is destroyed as soon as the requests so far match the moment, and before this
        // one is answered. 'in the same turn' never matches; that run destroys the page itself
        // further down.
        if (asked.join() === moment) {
          page.destroy();
        }
        return respond(request);
      };
    platform.network.answerAll({
      // tokens are shared by their address
      [`${BASE}/${token}`]: serve('token', () => ({
        headers: { 'X-CSRF-Token': `secret ${asked.length}` },
      })),
      [`POST ${BASE}/notes`]: serve('notes', ({ headers }) => {
        // The first token is refused as if it had expired, which makes the card fetch another.
        // That is the third request, so it brings 'secret 3', and the repeated note is accepted.
        if (headers['x-csrf-token'] === 'secret 1') {
          return { status: 403, headers: { 'X-CSRF-Token': 'Required' } };
        }
        saved.push(headers['x-signed']);
        return { json: {} };
      }),
    });
    const opener = await show(manifestOf({}), { host, id: 'opener' });
    // The opener sits inside a box, so destroying the box takes the opener along and, with it, the
    // child.
    const page = new VBox({ items: opener }).placeAt(document.body);
    opener.showCard({
      manifest: manifestOf({
        extension: moduleOf(Signing),
        configuration: {
          parameters: { path: { value: token } },
          csrfTokens: { t: { data: { request: { url: '{parameters>/path/value}' } } } },
          actionHandlers: {
            submit: { url: 'notes', headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } },
          },
        },
      }),
    });
    await platform.flush();
    // No reference to the child was kept, so it is looked up by its element in the dialog.
    const child = Element.closestTo<Card>('[role=dialog] .kawUiIntCard')!;

    child.triggerAction({ type: 'Submit' });
    if (moment === 'in the same turn') {
      page.destroy();
      expect(document.querySelector('[role=dialog]')).toBeNull();
      // Another card takes the id 'opener' while the submit is still running; the old one must
      // have given it up by then, and the submit must not be disturbed.
      await show(manifestOf({}), { id: 'opener' });
    }
    await platform.flush();
    // The same four requests are expected whenever the page ends, and the note is saved exactly
    // once.
    expect([asked, saved]).toEqual([['token', 'notes', 'token', 'notes'], ['yes']]);
    // After the submit the child is gone and has let go of its extension, without an error.
    expect([child.isDestroyed(), child.getExtension(), errors]).toEqual([true, undefined, []]);
  },
);

it('is offered as a custom element, which takes its card along when it goes', async () => {
  await bootstrap();
  const element = document.createElement('ui-integration-card');
  const applied = vi.fn();
  // An attribute can hold only text, so the manifest is passed as JSON.
  element.setAttribute('manifest', JSON.stringify(manifestOf({ data: { json: entries('a') } })));
  element.addEventListener('manifestApplied', applied);

  document.body.append(element);
  await platform.flush();
  expect(element.querySelector('.kawFCardLinesContent')?.textContent).toBe('a');
  expect(applied).toHaveBeenCalledOnce();
  // The card's width is not offered as a property of the element.
  expect('width' in element).toBe(false);

  // Fetched before the element is removed, since the card is to be examined afterwards.
  const card = (element as HTMLElement & { getControl(): Card }).getControl();
  element.remove();
  await platform.flush();
  expect(card.isDestroyed()).toBe(true);
});

it('is shown as a custom element also in place of another with its id', async () => {
  await bootstrap();
  // Hides the imported show within this test: here a card is shown through an element.
  const show = async (text: string) => {
    const element = document.createElement('ui-integration-card');
    const manifest = manifestOf({ data: { json: entries(text) } });
    element.id = 'sales';
    element.setAttribute('manifest', JSON.stringify(manifest));
    // The old element goes and the new one with the same id comes in a single step, so the new
    // card starts before a flush could have cleaned up after the old one.
    document.body.replaceChildren(element);
    await platform.flush();
  };

  // Three rounds, so that an element which itself took the place of another is replaced as well.
  for (const text of ['a', 'b', 'c']) {
    await show(text);
    expect(document.body.querySelector('.kawFCardLinesContent')?.textContent).toBe(text);
  }
  document.body.replaceChildren();
  await platform.flush();
  // With the last element gone, nothing may stay registered under the id.
  expect(UIAreaRegistry.get('sales')).toBeUndefined();
});
