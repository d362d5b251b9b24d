import type { Box } from '../contracts.ts';

interface Edges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Entry<Item> extends Edges {
  item: Item;
}

/** Its edges enclose all its entries. Only a group of many has halves. */
interface Group<Item> extends Edges {
  entries: Entry<Item>[];
  halves?: Group<Item>[];
}

const FEW = 12;

/**
 * Boxes in nested groups of neighbours, so that a search passes over whole groups that it cannot touch,
 * however densely they lie.
 */
export class BoxIndex<Item> {
  /** Each is more than twice as large as the next, so adding and searching may take turns. */
  private readonly _groups: Group<Item>[] = [];
  private _loose: Entry<Item>[] = [];

  add({ x, y, width, height }: Box, item: Item): void {
    this._loose.push({ left: x, top: y, right: x + width, bottom: y + height, item });
  }

  /** Whether the box overlaps another. */
  overlaps(box: Box): boolean {
    return this._some(box, (gap) => gap < 0);
  }

  /** Whether the box overlaps or touches that of an item which passes the test. */
  touches(box: Box, test: (item: Item) => boolean): boolean {
    return this._some(box, (gap, item) => gap <= 0 && test(item));
  }

  private _some(box: Box, test: (gap: number, item: Item) => boolean): boolean {
    const isHit = (entry: Entry<Item>) => test(gapBetween(box, entry), entry.item);
    const holdsHit = (group: Group<Item>): boolean =>
      !(gapBetween(box, group) > 0) && (group.halves?.some(holdsHit) ?? group.entries.some(isHit));

    if (this._loose.length > FEW) {
      this._groupLoose();
    }
    return this._loose.some(isHit) || this._groups.some(holdsHit);
  }

  private _groupLoose(): void {
    let entries = this._loose;

    while ((this._groups.at(-1)?.entries.length ?? Infinity) <= 2 * entries.length) {
      entries = this._groups.pop()!.entries.concat(entries);
    }
    this._groups.push(groupOf(entries));
    this._loose = [];
  }
}

export default BoxIndex;

function groupOf<Item>(entries: Entry<Item>[]): Group<Item> {
  const [left, right] = spanOf(entries, 'left', 'right');
  const [top, bottom] = spanOf(entries, 'top', 'bottom');
  const halves = entries.length > FEW ? halve(entries)?.map(groupOf) : undefined;

  return { left, top, right, bottom, entries, halves };
}

/** By the edge in which they differ most; nothing where they cannot be told apart. */
function halve<Item>(entries: Entry<Item>[]): Entry<Item>[][] | undefined {
  const { edge, low, high } = (['left', 'top', 'right', 'bottom'] as const)
    .map((edge) => {
      const [low, high] = spanOf(entries, edge, edge);
      return { edge, low, high };
    })
    .reduce((a, b) => (b.high - b.low > a.high - a.low ? b : a));
  const halves: Entry<Item>[][] = [[], []];

  for (const entry of entries) {
    halves[entry[edge] < (low + high) / 2 ? 0 : 1].push(entry);
  }
  return halves.every((half) => half.length > 0) ? halves : undefined;
}

/** The least of one edge, and the most of the other. */
function spanOf(entries: Edges[], first: keyof Edges, last: keyof Edges): [number, number] {
  let low = Infinity;
  let high = -Infinity;

  for (const entry of entries) {
    low = Math.min(low, entry[first]);
    high = Math.max(high, entry[last]);
  }
  return [low, high];
}

/** Negative where they overlap. */
function gapBetween({ x, y, width, height }: Box, { left, top, right, bottom }: Edges): number {
  return Math.max(x - right, left - (x + width), y - bottom, top - (y + height));
}
