/** Nothing is left behind: cards or charts are made, used and destroyed, and what remains is counted. */

import { setTimeout as pause } from 'node:timers/promises';
import type { PlatformName } from '../startBuilt.ts';
import { collectGarbage, measureHeap } from './heap.ts';
import { type Holdings, WatchedApp } from './WatchedApp.ts';

export interface Leftovers {
  name: string;
  /** By how much each holding has grown. */
  growth: Holdings;
  /** Cards or charts that the collector could not take. */
  kept: number;
  /** By how many bytes the heap has grown. */
  heap: number;
  faults: string[];
}

/** Something that comes and goes in a runtime, again and again. */
export interface Mortal {
  name: string;
  /** The function makes it, uses it, and ends it. It answers what was wrong. */
  prepare(app: WatchedApp, census: Census): (id: string) => Promise<string[]>;
}

/** `warmUp` lives come before the count, since the first ones load code and fill caches. */
export async function leftovers(
  dist: string,
  platform: PlatformName,
  { name, prepare }: Mortal,
  { count, warmUp, onLife }: { count: number; warmUp: number; onLife?: () => void },
): Promise<Leftovers> {
  const app = new WatchedApp(dist, platform);
  const faults = new Set<string>();
  const census = new Census();

  try {
    await app.platform.flush();
    const live = prepare(app, census);
    const repeat = async (first: number, amount: number) => {
      for (let number = first; number < first + amount; number++) {
        const found = await live(`life${number}`);
        [...app.getEscapes(), ...found].forEach(faults.add, faults);
        app.forget();
        onLife?.();
      }
      await app.waitUntil(() => app.platform.clock.timerCount === 0);
      const holdings: Holdings = { ...app.countHoldings(), listeners: app.countListeners() };
      const kept = await census.countLasting();
      return { heap: await measureHeap(), kept, holdings };
    };

    const before = await repeat(0, warmUp);
    const after = await repeat(warmUp, count);
    const growth = Object.entries(after.holdings).map(([holding, n]) => [
      holding,
      n - before.holdings[holding],
    ]);
    return {
      name,
      growth: Object.fromEntries(growth),
      kept: after.kept - before.kept,
      heap: after.heap - before.heap,
      faults: [...faults],
    };
  } finally {
    app.close();
  }
}

/** Counts the objects that are still in memory, without keeping them there. */
class Census {
  #members: WeakRef<object>[] = [];

  add(member: object): void {
    this.#members.push(new WeakRef(member));
  }

  /** Code that the engine still compiles in the background holds what it was last used for, a moment longer. */
  async countLasting(): Promise<number> {
    for (let attempt = 0; attempt < 10; attempt++) {
      await collectGarbage();
      this.#members = this.#members.filter((member) => member.deref());
      if (!this.#members.length) {
        break;
      }
      await pause(100);
    }
    return this.#members.length;
  }
}
