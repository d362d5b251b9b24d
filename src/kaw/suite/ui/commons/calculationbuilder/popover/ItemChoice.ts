import type { CalculationBuilderItemKind } from '../../library.ts';

/** What the user has picked for a part of the expression. */
export interface ItemChoice {
  type: CalculationBuilderItemKind;
  key: string;
}

export type Choose = (choice: ItemChoice) => void;
