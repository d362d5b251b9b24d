/** The arithmetic of a step input, without the residue of floating point. */
import type { StepInput } from '../StepInput.ts';
import decimals from '../shared/decimals.ts';

/** Decimals at which a quotient of two decimal numbers is still exact. */
const EXACT = 9;

const steps = {
  /** Where a signed count of steps leads. */
  move(input: StepInput, from: number, count: number): number {
    const step = Math.abs(input.getStep());
    const precision = Math.min(decimals.countOf(step) + decimals.countOf(count), 20);
    let target = from + step * count;
    if (steps.keepsToMultiples(input)) {
      const toGrid = count > 0 ? Math.floor : Math.ceil;
      const index = toGrid(decimals.round(target / step, EXACT));
      target = (Math.abs(count) < 1 ? index + Math.sign(count) : index) * step;
    }
    return steps.limit(input, decimals.round(target, Math.max(precision, decimals.countOf(from))));
  },

  /** The lower limit wins where the two cross. */
  limit(input: StepInput, value: number): number {
    return Math.max(Math.min(value, input.getMax() ?? Infinity), input.getMin() ?? -Infinity);
  },

  keepsToMultiples(input: StepInput): boolean {
    return input.getStepMode() === 'Multiple' && input.getStep() !== 0;
  },

  isMultiple(input: StepInput, value: number): boolean {
    return Number.isInteger(decimals.round(value / input.getStep(), EXACT));
  },
};

export default steps;
