import type { Extent } from './directions.ts';

/** In pixels: smaller gaps between bars do not count. */
const LEAST_GAP = 5;

/** A bar in the middle of its band. It has its usual share of that, unless a gap is wanted that is possible. */
function barInBand(band: number, share: number, gap?: unknown): Pick<Extent, 'side' | 'thickness'> {
  const wanted = Number(gap);
  const thickness = wanted >= LEAST_GAP && wanted <= band ? band - wanted : band * share;

  return { side: (band - thickness) / 2, thickness };
}

export default barInBand;
