/** How the parameters of a function are written: an entry is a fixed token, or empty for a parameter. */
import type { Token } from './tokens.ts';

const parameterTemplate = {
  /** What follows the name of a function that has just been chosen. */
  toTokens(template: string[] | undefined): Token[] {
    return [...withDefault(template), ')'].map((key) => ({ key }));
  },

  countParameters(template: string[] | undefined): number {
    return withDefault(template).filter((entry) => !entry).length;
  },

  withDefault,
};

/** A function without a template has one parameter. */
function withDefault(template: string[] | undefined): string[] {
  return template?.length ? template : [''];
}

export default parameterTemplate;
