import type { PointContext } from './types.ts';

/** The value of the measure that a context shows; not a number where it shows none. */
function measureValueOf(context: PointContext | null | undefined): number {
  return typeof context === 'object' && context?.measureNames !== undefined
    ? Number(context[context.measureNames] ?? Number.NaN)
    : Number.NaN;
}

export default measureValueOf;
