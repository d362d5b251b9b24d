import type { ContinuousScale } from './continuousScale.ts';
import type { OrdinalScale } from './ordinalScale.ts';

export type PlaceScale = ContinuousScale | OrdinalScale;

/** The stretch of pixels over which a scale runs, whatever its kind. */
const scaleExtent = {
  lengthOf(scale: PlaceScale): number {
    const [first, last] = 'rangeExtent' in scale ? scale.rangeExtent() : scale.range();
    return Math.abs(last - first);
  },

  /** Takes all places as many times as far from the origin. */
  multiply(scale: PlaceScale, factor: number): void {
    if ('rangeBand' in scale && scale.rangeBand() > 0) {
      const places = scale.range();
      const ends = scale.rangeExtent().map((end) => end * factor);
      scale.rangeBands(places[0] > places.at(-1)! ? ends.reverse() : ends);
    } else {
      scale.range(scale.range().map((place) => place * factor));
    }
  },
};

export default scaleExtent;
