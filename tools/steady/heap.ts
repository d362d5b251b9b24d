/** The memory of this process. */
import { getHeapStatistics, setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

setFlagsFromString('--expose-gc');
const collect: (options?: { type: 'minor' }) => void = runInNewContext('gc');

/** Moves the young objects that last to the old ones, which later work would else have to do. */
export function settleYoungObjects(): void {
  collect({ type: 'minor' });
  collect({ type: 'minor' });
}

/** What waits for a collection is let go of a turn later, so there are several. */
export async function collectGarbage(): Promise<void> {
  for (let round = 0; round < 3; round++) {
    await new Promise((resolve) => setImmediate(resolve));
    collect();
  }
}

/** The bytes that are in use. */
export async function measureHeap(): Promise<number> {
  await collectGarbage();
  return getHeapStatistics().used_heap_size;
}
