/*
 * Checks how a manifest replaces placeholders, translates texts, merges changes and resolves
 * addresses. Most tests call load(), which wraps a card section in a minimal JSON and waits until
 * the manifest has loaded it, and then read the result by path. What a manifest fetches comes from
 * the platform's network, where a test registers its answer before it loads. Clock and spies are
 * put back after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import type { CardManifest } from '../../../../../src/kaw/ui/integration/manifest.ts';
import { Manifest } from '../../../../../src/kaw/ui/integration/util/Manifest.ts';
import { platform } from '../../../../support/platform.ts';

const BASE = 'https://cards.example/travel';

async function load(section: object, changes?: Record<string, unknown>[]) {
  const json: CardManifest = { 'kaw.app': { id: 'test.travel' }, 'kaw.card': section };
  const manifest = new Manifest('kaw.card', json, BASE, changes);
  await manifest.load();
  return manifest;
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// A text that is nothing but one placeholder takes over the value with its type, so count gives
// the number 0, while 'top {{parameters.count}}' gives 'top 0'. The city '$&' has to come out
// literally, though String.replace would read it in a replacement string as the matched text. The
// inherited name constructor gives an empty text, and an unknown parameter leaves its placeholder
// standing.
it.each([
  ['{{parameters.city}} {{parameters.cityCode}}', '$& OSL'],
  ['{{parameters.count}}', 0],
  ['top {{parameters.count}}', 'top 0'],
  ['{{parameters.place.zip}}', '0150'],
  ['at {{parameters.place}}', 'at {"zip":"0150"}'],
  ['{{parameters.place.constructor}}', ''],
  ['{{parameters.viaFilter}}', 'fast'],
  ['{{dataSources.shop.uri}}/items', '/shop/items'],
  ['{{parameters.unknown}}', '{{parameters.unknown}}'],
  ['{{parameters.TODAY_ISO}}..{{parameters.TODAY_ISO}}', '2030-01-01..2030-01-01'],
])('replaces %s by %o', (text, expected) => {
  // Half past midnight at +02:00 is still 22:30 of the day before in UTC, hence 2030-01-01.
  vi.useFakeTimers({ now: new Date('2030-01-02T00:30:00+02:00') });
  const values = {
    city: '$&',
    cityCode: 'OSL',
    count: 0,
    place: { zip: '0150' },
    viaFilter: '{{filters.shipper}}',
  };
  const parameters = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, { value }]),
  );

  expect(
    Manifest._processPlaceholder(text, parameters, { shop: { uri: '/shop' } }, { shipper: 'fast' }),
  ).toBe(expected);
});

it('starts from the unreplaced JSON each time, and takes only declared parameters', async () => {
  const manifest = await load({
    configuration: {
      parameters: {
        label: { value: 'To {{parameters.city}}' },
        city: { value: 'Oslo', type: 'string' },
      },
      filters: { shipper: { value: 'any' } },
    },
    title: '{{parameters.label}} by {{filters.shipper}}',
  });

  const given = { city: 'Rome', extra: 1 };
  manifest.processParameters(given);
  // Changing the object after the call must have no effect: processFilters() builds the title
  // anew, and it still has to say Rome.
  given.city = 'Paris';
  manifest.processFilters(new Map([['shipper', 'ship']]));
  expect(manifest.get('/kaw.card/title')).toBe('To Rome by ship');

  // Without a given city the default Oslo comes back, and an empty filter value counts as none, so
  // its default comes back too.
  manifest.processParameters({});
  manifest.processFilters(new Map([['shipper', '']]));
  expect(manifest.get('/kaw.card/title')).toBe('To Oslo by any');
  expect(manifest.getProcessedParameters({ city: 'Bern', extra: 1 })).toEqual({
    label: { value: 'To Bern' },
    city: { value: 'Bern', type: 'string' },
  });
});

it('refuses parameters and filters that the manifest has no section for', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const manifest = await load({});

  manifest.processParameters({ city: 'Rome' });
  manifest.processFilters(new Map([['shipper', 'ship']]));

  expect(error).toHaveBeenCalledTimes(2);
});

it('loads texts only for translation keys, and translates whole texts only', async () => {
  platform.network.answer(`${BASE}/i18n/i18n.properties`, 'TITLE = Trips');
  const untranslated = await load({ a: '{{destinations.x}}', b: '{{csrfTokens.x}}' });
  const translated = await load({ texts: ['{{TITLE}}', 'My {{TITLE}}', '{{destinations.x}}'] });

  expect(untranslated.getResourceBundle()).toBeUndefined();
  expect(translated.get('/kaw.card/texts')).toEqual([
    'Trips',
    'My {{TITLE}}',
    '{{destinations.x}}',
  ]);
});

it.each([
  ['card.json', './x'],
  ['/card.json', '/x'],
  ['shop/card.json', 'shop/x'],
])('of the URL %s has its files in the same folder', async (manifestUrl, expected) => {
  platform.network.answer(manifestUrl, { json: { 'kaw.app': { id: 'test.beside' } } });
  // With null for the JSON, load() has to fetch it from manifestUrl, whose folder then becomes the
  // base.
  const manifest = new Manifest('kaw.card', null);
  await manifest.load({ manifestUrl });
  expect(manifest.resolveUrl('x')).toBe(expected);
});

it('merges changes into a copy, and never into prototypes', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const section = { header: { title: 'old' } };
  const manifest = await load(section, [
    { '/kaw.card/header/title': 'new', '/__proto__/polluted': true },
  ]);

  expect(manifest.get('/kaw.card/header/title')).toBe('new');
  // The title is a string, and a path that goes on into it must not reach the string's own length,
  // 3.
  expect(manifest.get('/kaw.card/header/title/length')).toBeUndefined();
  expect(section.header.title).toBe('old');
  expect({}).not.toHaveProperty('polluted');
});

it('finds data sections from the outside in, and none in lists', async () => {
  // The outermost section stands last here and is still found first, so the order follows the
  // depth and not the keys.
  const manifest = await load({
    header: { data: { name: 'b', data: { name: 'c' } } },
    actions: [{ data: { name: 'never' } }],
    data: { name: 'a' },
  });

  expect(manifest.findDataSections().map(({ name }) => name)).toEqual(['a', 'b', 'c']);
});
