import type { MeasureValue } from './types.ts';

/** From here on, whole numbers are no longer exact. */
const BIG_NUMBER = 2 ** 53;

/** The number that a cell holds, or null. The text of a very large number stays, with all its digits. */
function toMeasureValue(cell: unknown): MeasureValue {
  if (typeof cell === 'number') {
    return Number.isNaN(cell) ? null : cell;
  }
  if (typeof cell !== 'string' || cell.trim() === '') {
    return null;
  }
  const value = Number(cell);
  if (Number.isNaN(value)) {
    return null;
  }
  return Math.abs(value) < BIG_NUMBER ? value : cell;
}

export default toMeasureValue;
