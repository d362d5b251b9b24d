import type { Box } from '../contracts.ts';
import directionsOf from '../plots/directionsOf.ts';

/** What the band of an area covers in a category: from the place of its value back to its base. */
export interface BandPlace extends Box {
  /** What it covers on the way to the next category, where it does not run there straight. */
  bends?: readonly Bend[];
}

interface Bend extends Box {
  /** How far it is on the way. */
  share: number;
}

interface Cut {
  share: number;
  /** Where the band begins and ends, counted from zero. */
  start: number;
  end: number;
}

type Band = readonly (BandPlace | null | undefined)[];
type Ring = number[][];

/**
 * The bands of area charts, in pixels. They are stacked on both sides of zero, the last series next to it. On
 * the way to a value on the other side a band gets thinner until it is gone, and begins there anew; all bands
 * beyond it bend at that place.
 */
const AreaBands = {
  /** Gives the places of all series on a value axis their bends. */
  bend(bands: readonly Band[], isHorizontal: boolean): void {
    const { category, value } = directionsOf(isHorizontal);
    const towardsBase = isHorizontal ? -1 : 1;
    const lengthOf = (place: Band[number]) => place?.[value.side] ?? 0;
    const lowest = bands.findLast((band) => band.some(Boolean))?.find(Boolean);

    if (!lowest || !bands.some((band) => band.some((place) => lengthOf(place) < 0))) {
      return;
    }
    const zero = lowest[value.key] + towardsBase * lengthOf(lowest);
    const longest = Math.max(...bands.map(({ length }) => length));

    for (let index = 0; index < longest - 1; index++) {
      const [before, after] = [index, index + 1].map((at) => bands.map((band) => band[at]));
      const cuts = cutsBetween(before.map(lengthOf), after.map(lengthOf));

      for (const [series, from] of before.entries()) {
        const to = after[series];
        if (from && to) {
          const way = to[category.key] - from[category.key];
          from.bends = cuts[series].map(({ share, start, end }) => ({
            ...{ share, x: 0, y: 0, width: 0, height: 0 },
            [category.key]: from[category.key] + share * way,
            [value.key]: zero - towardsBase * end,
            [value.side]: end - start,
          }));
        }
      }
    }
  },

  /** The outlines of a band over neighbouring places. It has one on each side of zero. */
  outline(places: readonly BandPlace[]): Ring[] {
    const last = places.length - 1;
    return ringsOf(
      places.flatMap((place, index) =>
        place.bends && index < last ? [place, ...place.bends] : place,
      ),
    );
  },

  /** Those of the part that belongs to one place: it reaches halfway to each neighbour. */
  outlineOfShare(place: BandPlace, before?: BandPlace | null, after?: BandPlace | null): Ring[] {
    return ringsOf([
      ...(before ? bendsBetween(before, place).filter(({ share }) => share >= 0.5) : []),
      place,
      ...(after ? bendsBetween(place, after).filter(({ share }) => share <= 0.5) : []),
    ]);
  },
};

/**
 * By series: the cuts between which its band runs straight, and one halfway. A series that changes sides has
 * two at the same place. Where none does there are no cuts.
 */
function cutsBetween(before: readonly number[], after: readonly number[]): Cut[][] {
  const changes = before.map((value, series) =>
    value < 0 === after[series] < 0 ? undefined : value / (value - after[series]),
  );
  const places = new Set(changes.filter((share) => share !== undefined));
  const cuts = before.map((): Cut[] => []);

  for (const share of places.size > 0 ? [...places.add(0.5)].sort((a, b) => a - b) : []) {
    const tips = { above: 0, below: 0 };
    const cut = (series: number, value: number, isBelow: boolean) => {
      const side = isBelow ? 'below' : 'above';
      const start = tips[side];
      tips[side] += value;
      cuts[series].push({ share, start, end: tips[side] });
    };

    for (let series = before.length - 1; series >= 0; series--) {
      const [from, to] = [before[series], after[series]];
      if (changes[series] === share) {
        cut(series, 0, from < 0);
        cut(series, 0, to < 0);
      } else {
        const value = from + share * (to - from);
        cut(series, value, value < 0);
      }
    }
  }
  return cuts;
}

function bendsBetween(from: BandPlace, to: BandPlace): readonly Bend[] {
  const halfway = (member: keyof Box) => (from[member] + to[member]) / 2;
  const [x, y] = [halfway('x'), halfway('y')];

  return from.bends?.length
    ? from.bends
    : [{ share: 0.5, x, y, width: halfway('width'), height: halfway('height') }];
}

/** Each runs along the values and back along the bases. A new one begins where the band changes sides. */
function ringsOf(places: readonly (Box & Partial<Bend>)[]): Ring[] {
  const runs: Box[][] = [];

  for (const [index, place] of places.entries()) {
    const changesSides = place.share !== undefined && place.share === places[index - 1]?.share;
    if (index === 0 || changesSides) {
      runs.push([]);
    }
    runs.at(-1)!.push(place);
  }
  return runs.map((run) => [
    ...run.map(({ x, y }) => [x, y]),
    ...run.toReversed().map(({ x, y, width, height }) => [x - width, y + height]),
  ]);
}

export default AreaBands;
