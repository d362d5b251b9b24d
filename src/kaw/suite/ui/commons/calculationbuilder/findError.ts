import type { ValidationError } from './tokens.ts';

/** The first of a token's errors is the one that is shown. */
function findError(errors: ValidationError[], index: number): ValidationError | undefined {
  return errors.find((error) => error.index === index);
}
export default findError;
