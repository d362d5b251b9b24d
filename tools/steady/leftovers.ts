/** Nothing is left behind: cards are made, drawn, operated and destroyed, and what remains is counted. */

import type { PlatformName } from '../startBuilt.ts';
import { measureHeap } from './heap.ts';
import type { Specimen } from './specimens.ts';
import { type Holdings, WatchedApp } from './WatchedApp.ts';

export interface Leftovers {
  name: string;
  /** By how much each holding has grown. */
  growth: Holdings;
  /** Cards that the collector could not take. */
  keptCards: number;
  /** By how many bytes the heap has grown. */
  heap: number;
  faults: string[];
}

/** `warmUp` cards come before the count, since the first ones load code and fill caches. */
export async function leftovers(
  dist: string,
  platform: PlatformName,
  specimen: Specimen,
  { count, warmUp, onCard }: { count: number; warmUp: number; onCard?: () => void },
): Promise<Leftovers> {
  const app = new WatchedApp(dist, platform);
  const url = app.serve(specimen);
  const faults = new Set<string>();
  const cards = new CardCensus();
  const live = async (first: number, amount: number) => {
    for (let number = first; number < first + amount; number++) {
      (await liveOnce(app, `card${number}`, url, cards)).forEach(faults.add, faults);
      onCard?.();
    }
    await app.waitUntil(() => app.platform.clock.timerCount === 0);
    return { heap: await measureHeap(), kept: cards.living, holdings: app.countHoldings() };
  };

  try {
    await app.platform.flush();
    const before = await live(0, warmUp);
    const after = await live(warmUp, count);
    const growth = Object.entries(after.holdings).map(([name, n]) => [
      name,
      n - before.holdings[name],
    ]);
    return {
      name: specimen.name,
      growth: Object.fromEntries(growth),
      keptCards: after.kept - before.kept,
      heap: after.heap - before.heap,
      faults: [...faults],
    };
  } finally {
    app.close();
  }
}

async function liveOnce(app: WatchedApp, id: string, url: string, cards: CardCensus) {
  await app.call('refreshCard', id, url);
  const section = app.manifestOf(id)?.['kaw.card'];
  cards.add(
    app.platform.window.kaw.ui.requireSync('kaw/bridge/cardRegistry')._cards.get(id)!.card!,
  );

  app.requestImage(id, id);
  await app.platform.flush();
  const timersAtRest = await app.countFirings();
  await app.operate(id, 'typed', 4);
  await app.call('destroyCard', id);
  const timersAfterEnd = await app.countFirings();

  const hasImage = ['Analytical', 'Lumidra'].includes(section?.type);
  const faults = [
    ...app.getEscapes(),
    ...(timersAtRest > 0 ? ['timers fire though the card is answered'] : []),
    ...(timersAfterEnd > 0 ? ['timers fire though the card is gone'] : []),
    ...(!section || section.content?.message ? ['the card shows no content'] : []),
    ...(hasImage && app.received('updatedSVG').length !== 1 ? ['the card has no image'] : []),
  ];
  app.forget();
  return faults;
}

/** Counts the cards that are still in memory, without keeping them there. */
class CardCensus {
  #cards: WeakRef<object>[] = [];

  add(card: object): void {
    this.#cards.push(new WeakRef(card));
  }

  get living(): number {
    this.#cards = this.#cards.filter((card) => card.deref());
    return this.#cards.length;
  }
}
