/*
 * Collects the builder's custom operators, variables and functions as rows with a key, a title and
 * a group title, keeps those that fit the word and sorts them by title across all groups.
 */
import ignoringCase from '../../../../base/strings/ignoringCase.ts';
import type { CalculationBuilder } from '../CalculationBuilder.ts';
import getText from '../util/getText.ts';

interface Suggestion {
  key: string;
  title: string;
  grouptitle: string;
}

/** A word fits where the title, or a word in it, begins with it. */
function findSuggestions(builder: CalculationBuilder, word: string): Suggestion[] {
  const titleOf = (key: string) => getText(`CALCULATION_BUILDER_${key}_TITLE`);
  // Lets a variable show its own group's title; one whose group isn't found here falls back to the
  // general title for variables.
  const groups = new Map(builder.getGroups().map((group) => [group.getKey(), group._getTitle()]));
  const candidates = [
    ...builder._getCustomOperators().map((operator) => ({
      ...operator,
      grouptitle: titleOf('OPERATORS'),
    })),
    ...builder.getVariables().map((variable) => ({
      key: variable.getKey(),
      title: variable._getLabel(),
      grouptitle: groups.get(variable.getGroup()) ?? titleOf('VARIABLES'),
    })),
    ...builder._getAllFunctions().map(({ key, title }) => ({
      key,
      title,
      grouptitle: titleOf('FUNCTIONS'),
    })),
  ];
  const sortKey = ({ title }: Suggestion) => title.toUpperCase();
  // The space put before both texts ties a match to the start of a word: " pr" is found in " Net
  // price", " ice" is not.
  return candidates
    .filter(({ title }) => ignoringCase.includes(` ${title}`, ` ${word}`))
    .sort((one, other) => (sortKey(one) < sortKey(other) ? -1 : 1));
}

export default findSuggestions;
