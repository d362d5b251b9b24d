/**
 * Every card is answered. A damaged card is made, drawn, operated and destroyed beside its healthy
 * twin, which must come out as it does alone. A case follows from the seed and its number alone.
 */

import { CaseWatch, type Outcome } from './CaseWatch.ts';
import { damage } from './damage.ts';
import type { Random } from './Random.ts';
import { allSpecimens, type Specimen } from './specimens.ts';
import type { WatchedApp } from './WatchedApp.ts';

/**
 * One of these goes with the second image of the damaged card. Even a size of zero, NaN or less
 * than zero must get exactly one answer.
 */
const SIZES = [
  [600, 400],
  [320, 180],
  [1, 1],
  [20_000, 30],
  [0, 400],
  [Number.NaN, -1],
];
const MAX_OPERATIONS = 12;

/**
 * Listed once, as `alone` finds a specimen by its identity.
 */
const specimens = allSpecimens();

export function damagedCards(app: WatchedApp) {
  const alone = new Map<Specimen, string>();

  return async (random: Random): Promise<Omit<Outcome, 'number'>> => {
    const specimen = random.pick(specimens);
    // `showAlone` gets no `random`, so a case draws the same whether or not its specimen has been
    // shown before.
    if (!alone.has(specimen)) {
      alone.set(specimen, await showAlone(app, specimen));
    }
    return runCase(app, specimen, alone.get(specimen)!, random);
  };
}

/** Also has the runtime make what it makes once and keeps. */
async function showAlone(app: WatchedApp, specimen: Specimen): Promise<string> {
  app.forget();
  await app.call('refreshCard', 'healthy', app.serve(specimen));
  app.requestImage('healthy', 'healthy');
  await app.platform.flush();
  // Taken before the card is operated: `runCase` does not operate the healthy twin, so nothing
  // that follows from typing may be in the expected text.
  const shown = describeHealthy(app);

  await app.operate('healthy', 'typed');
  await app.call('performAction', 'healthy', '/nowhere');
  await app.call('destroyCard', 'healthy');
  await app.waitUntil(() => app.platform.clock.timerCount === 0);
  return shown;
}

async function runCase(app: WatchedApp, specimen: Specimen, expected: string, random: Random) {
  const watch = new CaseWatch(app);
  const { texts, damages } = damage(specimen, random);

  // the cards
  app.send('refreshCard', 'damaged', app.serve(specimen, texts));
  // Sent without waiting for the damaged card, so that both are in work at the same time.
  app.send('refreshCard', 'healthy', app.serve(specimen));
  watch.demand(await app.waitUntil(() => app.manifestOf('damaged')), 'the card has no answer');
  // Read before a second refresh or the user can bring another manifest.
  const isErrorCard = app.manifestOf('damaged')?.['kaw.card'].content?.message?.type === 'error';

  // their images
  const keys = ['first', 'second'];
  app.requestImage('damaged', keys[0]);
  app.requestImage('damaged', keys[1], random.pick(SIZES), 'dark');
  app.requestImage('healthy', 'healthy');
  if (random.oneIn(8)) {
    // The same damaged texts again, while the images are still awaited: each of them must be
    // answered once all the same.
    app.send('refreshCard', 'damaged', app.serve(specimen, texts));
  }
  await app.waitUntil(() => keys.every((key) => app.answersTo(key).length > 0));

  // the user
  await app.operate('damaged', 'typed', MAX_OPERATIONS);
  // Where no child card has been shown, this holds at once.
  const isEachAnswered = () =>
    app.received('showCard').every(({ cardId }) => app.manifestOf(cardId));
  watch.demand(await app.waitUntil(isEachAnswered), 'a child card has no answer');
  watch.demand(describeHealthy(app) === expected, 'the healthy card is disturbed');

  // the end
  app.send('destroyCard', 'damaged');
  app.send('destroyCard', 'healthy');
  await watch.expectNothingLeft();
  // Counted only after the cards are gone, so that a late second answer is found too.
  const answers = keys.map((key) => app.answersTo(key));
  watch.demand(
    answers.every(({ length }) => length === 1),
    'an image has not one answer',
  );

  const images = answers.flat().filter((answer) => answer.startsWith('<svg')).length;
  return {
    description: `${specimen.name}: ${damages.join('; ')}`,
    figures: {
      'cards with an error message': Number(isErrorCard),
      'images drawn': images,
      'images refused': answers.flat().length - images,
    },
    ...watch.result,
  };
}

/** The ids within an image are new each time. */
function describeHealthy(app: WatchedApp): string {
  // All manifests count, in their order, so one update too many is a disturbance as well. In the
  // images, `id="a1"` becomes `id=""` and `url(#a1)` becomes `url(#)`.
  const manifests = app.received('updatedManifest').filter(({ cardId }) => cardId === 'healthy');
  const images = app
    .answersTo('healthy')
    .map((svg) => svg.replace(/(?<=id="|by="|url\(#)[^")]+/g, ''));
  return JSON.stringify([manifests, images]);
}
