import decimals from './decimals.ts';

export interface Total {
  /** Credits are positive. */
  sum: string;
  /** The common currency; empty where there was none. */
  measure: string;
  /** False where the currencies differ, or an amount is missing or can't be read, and the sum says nothing. */
  correct: boolean;
}

/** The parts may be only some of those that there are. */
function totalOf(parts: readonly Total[], isWhole: boolean): Total {
  const total: Total = { sum: '0', measure: '', correct: isWhole };
  for (const { sum, measure, correct } of parts) {
    if (!correct || !decimals.isKnown(sum) || (total.measure && total.measure !== measure)) {
      return { ...total, correct: false };
    }
    total.measure = measure;
    total.sum = decimals.sum(total.sum, sum);
  }
  return total;
}

export default totalOf;
