/**
 * Finds the steps that turn one list into another. They are applied in order, each at its index in
 * the list as the steps before it have left it; an inserted element then stands at its final index.
 */

export interface DiffStep {
  type: 'insert' | 'delete' | 'replace';
  index: number;
}

export interface DiffOptions<T> {
  /** Two elements are the same when their symbols are. By default their JSON text counts. */
  symbol?: (value: T) => string | number;
  /** Whether a deletion and an insertion at the same place become one replacement. */
  replace?: boolean;
}

function diff<T>(
  oldList: readonly T[],
  newList: readonly T[],
  options: DiffOptions<T> | DiffOptions<T>['symbol'] = {},
): DiffStep[] {
  const { symbol = toText, replace = false } =
    typeof options === 'function' ? { symbol: options } : options;
  const kept = keptElements(oldList.map(symbol), newList.map(symbol));
  const steps: DiffStep[] = [];
  let old = 0;
  let index = 0;

  for (const [keptOld, keptNew] of [...kept, [oldList.length, newList.length]]) {
    while (replace && old < keptOld && index < keptNew) {
      steps.push({ type: 'replace', index });
      old += 1;
      index += 1;
    }
    for (; old < keptOld; old += 1) {
      steps.push({ type: 'delete', index });
    }
    for (; index < keptNew; index += 1) {
      steps.push({ type: 'insert', index });
    }
    old += 1;
    index += 1;
  }
  return steps;
}

function toText(value: unknown): string {
  return typeof value === 'string' ? value : JSON.stringify(value);
}

type Pair = [oldIndex: number, newIndex: number];

/**
 * The elements that can stay, as pairs of their old and new index. The n-th occurrence of a symbol is
 * the same element in both lists; of these pairs the longest run that keeps its order stays.
 */
function keptElements(oldSymbols: unknown[], newSymbols: unknown[]): Pair[] {
  const places = new Map<unknown, number[]>();
  for (let index = newSymbols.length - 1; index >= 0; index -= 1) {
    const known = places.get(newSymbols[index]);
    if (known) {
      known.push(index);
    } else {
      places.set(newSymbols[index], [index]);
    }
  }

  const pairs: Pair[] = [];
  oldSymbols.forEach((symbol, oldIndex) => {
    const newIndex = places.get(symbol)?.pop();
    if (newIndex !== undefined) {
      pairs.push([oldIndex, newIndex]);
    }
  });
  return longestAscendingRun(pairs);
}

/** Ascending by new index; the pairs are given in the order of their old index. */
function longestAscendingRun(pairs: Pair[]): Pair[] {
  // ends[n] is the pair with the smallest new index that ends an ascending run of n + 1 pairs
  const ends: number[] = [];
  const before: (number | undefined)[] = [];

  pairs.forEach(([, newIndex], current) => {
    let low = 0;
    let high = ends.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (pairs[ends[middle]][1] < newIndex) {
        low = middle + 1;
      } else {
        high = middle;
      }
    }
    before[current] = ends[low - 1];
    ends[low] = current;
  });

  const run: Pair[] = [];
  for (let at = ends.at(-1); at !== undefined; at = before[at]) {
    run.push(pairs[at]);
  }
  return run.reverse();
}

export default diff;
