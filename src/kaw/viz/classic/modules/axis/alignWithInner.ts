import type CategoryLevel from './CategoryLevel.ts';

/** Moves each label of a level beside the first one of the next inner level that it covers. */
function alignWithInner(outer: CategoryLevel, inner: CategoryLevel): void {
  const spanOf = (level: CategoryLevel, item: number) => level.source.itemIndexRange![item];
  const partners = inner.labelsToDraw;
  let next = 0;

  for (const label of outer.labelsToDraw) {
    const [first, last] = spanOf(outer, label.originalIndex);

    while (next < partners.length && spanOf(inner, partners[next].originalIndex)[1] < first) {
      next += 1;
    }
    const partner = partners[next];
    if (partner && spanOf(inner, partner.originalIndex)[0] <= last) {
      label.middle = partner.middle;
    }
  }
}

export default alignWithInner;
