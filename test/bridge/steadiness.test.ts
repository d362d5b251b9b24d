/**
 * A small fixed sample of the long runs of `npm run steady`. It counts what a collection leaves, so it
 * runs on V8 alone: JavaScriptCore's collector is conservative, and may keep an object that is garbage.
 */

import { beforeAll, describe, expect, it } from 'vitest';
import { damagedCases } from '../../tools/steady/damagedCases.ts';
import { collectGarbage } from '../../tools/steady/heap.ts';
import { leftovers, type Mortal } from '../../tools/steady/leftovers.ts';
import { card, classicChart, notesCard } from '../../tools/steady/mortals.ts';
import { allSpecimens } from '../../tools/steady/specimens.ts';
import { WatchedApp } from '../../tools/steady/WatchedApp.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

it.each([
  ['android', 1],
  ['ios', 2],
] as const)(
  'answers damaged cards on %s beside healthy ones, and keeps nothing of them',
  async (platform, seed) => {
    // The faults of the whole sample are gathered before anything is asserted, each with the
    // description of its case, so that one failing run lists them together instead of stopping at
    // the first.
    const faults = [];
    const kinds = new Set<number>();
    const numbers = [...Array(40).keys()];
    for await (const outcome of damagedCases('cards', dist, platform, seed, numbers)) {
      faults.push(...outcome.faults.map((fault) => `${outcome.description}: ${fault}`));
      kinds.add(outcome.figures['cards with an error message']);
    }

    expect(faults).toEqual([]);
    // Both figures have to occur among the 40 cases: 1 where the damage turned a card into an
    // error message, 0 where it did not. A sample with only one of them would show too little,
    // even without faults.
    expect(kinds).toEqual(new Set([1, 0]));
  },
);

it.each([
  ['loses no change of a user, whatever services answer', 'services'],
  ['shows saved charts, or says clearly that they are damaged', 'charts'],
] as const)('%s', async (_title, subject) => {
  const faults = [];
  // The figures are stored as JSON because a Set compares objects by identity: two equal objects
  // would count as two, and the size check below would pass without any real difference.
  const figures = new Set<string>();
  for await (const outcome of damagedCases(subject, dist, 'ios', 3, [...Array(40).keys()])) {
    faults.push(...outcome.faults.map((fault) => `${outcome.description}: ${fault}`));
    figures.add(JSON.stringify(outcome.figures));
  }

  expect(faults).toEqual([]);
  // More than one distinct set of figures shows that the damage did change the outcome. With a
  // single one, the empty list of faults could come from 40 cases that ran alike.
  expect(figures.size).toBeGreaterThan(1);
});

const cards = allSpecimens().filter(({ name }) => /^(full-|component)/.test(name));
it.each([
  ...cards.map(card),
  ...[notesCard('v2'), notesCard('v4')],
  ...[classicChart('chart'), classicChart('authored chart')],
])('leaves nothing behind of $name', async (mortal) => {
  const rounds = { warmUp: 2, count: 4 };
  const { growth, kept, faults } = await leftovers(dist, 'android', mortal, rounds);

  expect(faults).toEqual([]);
  // Only amounts above zero count, so a figure that shrinks is no failure. Comparing the remaining
  // pairs with an empty list makes a failure print the name and the amount of what stayed.
  expect(Object.entries({ ...growth, kept }).filter(([, amount]) => amount > 0)).toEqual([]);
});

it('lets go of the last list that has changed', async () => {
  const mortal: Mortal = {
    name: 'filtered list',
    prepare: (app, census) => async (id) => {
      await app.call('refreshCard', id, 'https://healthy.example/filtered-list/manifest.json');
      const cards = app.platform.window.kaw.ui.requireSync('kaw/bridge/cardRegistry')._cards;
      // The card has to enter the census while the registry still lists it, thus before it is
      // destroyed. The filter is changed only afterwards, so the list that changes belongs to a
      // card that is being watched.
      census.add(cards.get(id)!.card!);
      await app.call('setFilterValue', id, 'region', 'south');
      await app.call('destroyCard', id);
      return [];
    },
  };

  // There is no warm-up and just one round, so no later card can change a list and thereby push
  // this one out of whatever remembers the last change. More rounds could hide that.
  expect(await leftovers(dist, 'android', mortal, { warmUp: 0, count: 1 })).toMatchObject({
    kept: 0,
    faults: [],
  });
});

it('lets go of what was parsed and searched', async () => {
  const app = new WatchedApp(dist, 'android');
  // The parsed document goes straight into the WeakRef. A variable for it here, or a global one in
  // the script, would be a strong reference and keep it alive; hence the function around the
  // script.
  const parsed = new WeakRef(
    app.platform.run(`(() => {
      const answer = new DOMParser().parseFromString('<a/>', 'text/xml');
      answer.querySelector('a');
      return answer;
    })()`) as object,
  );
  // A WeakRef keeps its target alive until the job that created it has ended, so the collection
  // has to be awaited before the reference is read.
  await collectGarbage();

  expect(parsed.deref()).toBeUndefined();
  app.close();
});

describe('what the long runs have found', () => {
  const showing = (parameters: object) => ({
    header: { actions: [{ type: 'ShowCard', parameters }] },
  });
  // An object whose toString is the number 1 cannot be turned into a text: String() of it throws a
  // TypeError. Code that merely joins the id to a string fails on it.
  const field = { type: 'Input', id: { toString: 1 }, value: '{/text}' };
  let app: WatchedApp;

  beforeAll(async () => {
    app = new WatchedApp(dist, 'android');
    await app.platform.flush();
    // Vitest runs a function returned from beforeAll as the cleanup after the last test. The cases
    // share this one app, which is why each compares its holdings with its own first round.
    return () => app.close();
  });

  it.each([
    ['a filter that is a text', { configuration: { filters: { a: 'text' } } }],
    [
      'a feed without a list',
      { type: 'Analytical', content: { chartType: 'pie', feeds: [{ values: 0 }] } },
    ],
    [
      'a template with a broken path',
      { type: 'Calendar', content: { legendItem: { path: '{', template: {} } } },
    ],
    [
      'a chart type that is no text',
      { type: 'Analytical', content: { chartType: { toString: 1 } } },
    ],
    ['an empty text for its paginator', { footer: { paginator: '' } }],
    ['an empty text for its tokens', { configuration: { csrfTokens: '' } }],
    [
      'empty texts for data',
      { header: { data: '' }, configuration: { filters: { a: { data: '' } } } },
    ],
    ['a button that is none', { footer: { actionsStrip: [null] } }],
    ['a billion items at most', { type: 'List', content: { maxItems: 1e9, item: {} } }],
    ['a billion entries in its legend', { type: 'Calendar', content: { maxLegendItems: 1e9 } }],
    [
      'a group title that is no text',
      {
        type: 'Table',
        data: { json: [{}] },
        content: {
          row: { columns: [{}] },
          group: { title: { toString: 1 }, order: { path: 'a' } },
        },
      },
    ],
    [
      'a billion stars',
      {
        type: 'Object',
        content: { groups: [{ items: [{ type: 'RatingIndicator', maxValue: 1e9 }] }] },
      },
    ],
    ['an extension that is not there', { extension: 'missing' }],
    ['a child card with broken settings', showing({ manifest: 'child.json', parameters: 'text' })],
    ['a field whose id is no text', { type: 'Object', content: { groups: [{ items: [field] }] } }],
    [
      'a validation that leads nowhere',
      {
        type: 'Object',
        content: { groups: [{ items: [{ ...field, id: 'a', validations: ['{nowhere>/x}'] }] }] },
      },
    ],
  ])('answers a card with %s, and keeps nothing of it', async (_case, section) => {
    const manifest = {
      'kaw.app': { id: 'test.found' },
      'kaw.card': { data: { json: { text: 'a' } }, ...section },
    };
    const live = async () => {
      app.forget();
      await app.call(
        'refreshCard',
        'a',
        app.serve({ name: 'found', files: { 'manifest.json': manifest } }),
      );
      await app.operate('a', 'typed');
      await app.call('destroyCard', 'a');
      // The manifest is looked up after the card has been destroyed. This makes sure that the card
      // was answered at all, since a card that did nothing would leave nothing behind either.
      expect([!!app.manifestOf('a'), app.getEscapes()]).toEqual([true, []]);
      await collectGarbage();
      return app.countHoldings();
    };

    // The first life may load modules or fill caches that stay for good, so it serves as the
    // baseline. The second has to end with exactly the same holdings, or something stays behind
    // with each card.
    const afterFirst = await live();
    expect(await live()).toEqual(afterFirst);
  });
});
