/** The parts of an expression, as its two views and the syntax check hand them to each other. */
import type { CalculationBuilderItemKind } from '../library.ts';

export interface Token {
  /** An operator, a literal, or the key of a variable or function. Empty for a parameter that is to be given. */
  key: string;
  /** Stands in place of the kind that the key would have. */
  type?: CalculationBuilderItemKind | '';
}

export interface ValidationError {
  /** The place of the faulty token in the expression. */
  index: number;
  title: string;
}
