/**
 * Finds the steps that turn one list of texts into another. They are applied in order, each at its
 * index in the list as the steps before it have left it; an inserted text then stands at its final
 * index.
 */

export interface DiffStep {
  type: 'insert' | 'delete' | 'replace';
  index: number;
}

/** With `replace`, a deletion and an insertion at the same place become one replacement. */
function diff(
  oldList: readonly string[],
  newList: readonly string[],
  { replace = false } = {},
): DiffStep[] {
  const kept = keptElements(oldList, newList);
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

type Pair = [oldIndex: number, newIndex: number];

/**
 * The elements that can stay, as pairs of their old and new index. The n-th occurrence of a text is
 * the same element in both lists; of these pairs the longest run that keeps its order stays.
 */
function keptElements(oldList: readonly string[], newList: readonly string[]): Pair[] {
  const places = new Map<string, number[]>();
  for (let index = newList.length - 1; index >= 0; index -= 1) {
    const known = places.get(newList[index]);
    if (known) {
      known.push(index);
    } else {
      places.set(newList[index], [index]);
    }
  }

  const pairs: Pair[] = [];
  oldList.forEach((text, oldIndex) => {
    const newIndex = places.get(text)?.pop();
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
