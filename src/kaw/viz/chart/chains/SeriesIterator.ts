import type { FieldMetadata, Tuple } from '../../framework/chartmodel/types.ts';

/** A dimension feed counts its tuples, a measure feed its measures. */
interface Counted {
  metaData: readonly FieldMetadata[];
  rowArray?: readonly Tuple[];
}

/** One choice from each feed. */
export interface Combination {
  index: number;
  /** For each feed the position of its tuple or measure. */
  positions: number[];
  /** The tuple of each dimension feed. */
  data: { key: string; value: Tuple }[];
  mndIndex: number | undefined;
  /** The rows that all its tuples have; undefined without any tuple, where it has all rows. */
  reference(): number[] | undefined;
}

/** Runs through the combinations of the feeds that tell series apart; the last feed varies fastest. */
export class SeriesIterator {
  private readonly _results: readonly Counted[];
  private readonly _feeds: readonly string[];
  private readonly _sizes: readonly number[];
  private _index = 0;

  constructor(results: readonly Counted[], feeds: readonly string[]) {
    this._results = results;
    this._feeds = feeds;
    this._sizes = results.map(({ rowArray, metaData }) => (rowArray ?? metaData).length);
  }

  hasNext(): boolean {
    return this._index < this._sizes.reduce((count, size) => count * size, 1);
  }

  next(): Combination | null {
    if (!this.hasNext()) {
      return null;
    }
    const index = this._index++;
    const positions: number[] = [];

    this._sizes.reduceRight((rest, size, feed) => {
      positions[feed] = rest % size;
      return Math.floor(rest / size);
    }, index);

    const data = this._results.flatMap(({ rowArray }, feed) =>
      rowArray ? [{ key: this._feeds[feed], value: rowArray[positions[feed]] }] : [],
    );
    const tuples = data.map(({ value }) => value);

    return {
      index,
      positions,
      data,
      mndIndex:
        tuples.findLast(({ mndIndex }) => typeof mndIndex === 'number')?.mndIndex ?? undefined,
      reference: () =>
        tuples.length > 0 ? tuples.map(({ reference }) => reference!).reduce(intersect) : undefined,
    };
  }
}

function intersect(first: number[], second: number[]): number[] {
  const rows = new Set(first);
  return second.filter((row) => rows.has(row));
}

export default SeriesIterator;
