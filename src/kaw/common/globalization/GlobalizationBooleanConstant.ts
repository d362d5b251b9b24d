import { GlobalizationPreference } from './GlobalizationPreference.ts';

/** The words for true and false. */

type Words = readonly [trueText: string, falseText: string];

const ENGLISH: Words = ['true', 'false'];
const WORDS = new Map<unknown, Words>([
  ['de', ['wahr', 'falsch']],
  ['es', ['verdadero', 'falso']],
  ['fr', ['vrai', 'faux']],
  ['it', ['vero', 'falso']],
  ['nl', ['waar', 'onwaar']],
  ['pt', ['verdadeiro', 'falso']],
]);

const GlobalizationBooleanConstant = {
  /** In the language of the preferred viewing locale, else in English. */
  getBooleanStrings(): Words {
    return WORDS.get(GlobalizationPreference.getInstance().pvlIsoLanguageCode()) ?? ENGLISH;
  },
};

export default GlobalizationBooleanConstant;
