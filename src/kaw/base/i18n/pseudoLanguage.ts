import type { LanguageTag } from './LanguageTag.ts';

/** Languages that exist only to test translated texts: everything is marked, none is a translation. */
const pseudoLanguages = ['kawpsd', 'kawrigi', 'kawtrc'];

/** The marker of the pseudo-language that a tag names in its private-use or variant section. */
function pseudoLanguage(
  tag: Pick<LanguageTag, 'privateUseSubtags' | 'variantSubtags'>,
): string | undefined {
  return [...tag.privateUseSubtags, ...tag.variantSubtags]
    .map((subtag) => subtag.toLowerCase())
    .find((subtag) => pseudoLanguages.includes(subtag));
}

export default pseudoLanguage;
