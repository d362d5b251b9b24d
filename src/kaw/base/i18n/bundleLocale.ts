import LanguageTag from './LanguageTag.ts';
import pseudoLanguage from './pseudoLanguage.ts';

/**
 * Files with texts are named after their locale, as in "messagebundle_de_CH.properties". These names
 * keep some language codes that are older than those of language tags.
 */

const olderCodes = new Map([
  ['he', 'iw'],
  ['nb', 'no'],
  ['yi', 'ji'],
]);
const currentCodes = new Map([...olderCodes].map(([current, older]) => [older, current]));

const regionsOfScripts: Record<string, string | undefined> = { Hans: 'CN', Hant: 'TW' };

const bundleLocale = {
  /**
   * The locale as file names have it, or undefined for a text that is no language tag. With
   * `keepLanguage`, the language is called as the text calls it.
   */
  normalize(locale: string | null | undefined, keepLanguage = false): string | undefined {
    const tag = LanguageTag.parse(locale);
    if (!tag) {
      return undefined;
    }
    const marker = pseudoLanguage(tag);
    if (marker) {
      return `en_US_${marker}`;
    }

    let { language, region } = tag;
    if (language === 'zh' && !region && tag.script) {
      region = regionsOfScripts[tag.script] ?? null;
    }
    if (language === 'sr' && tag.script === 'Latn') {
      language = keepLanguage ? 'sr_Latn' : 'sh';
    } else if (!keepLanguage) {
      language = olderCodes.get(language) ?? language;
    }

    if (!region) {
      return language;
    }
    return tag.variant
      ? `${language}_${region}_${tag.variant.replace('-', '_')}`
      : `${language}_${region}`;
  },

  /** The locale of a file as servers want it in the header "Accept-Language". */
  toAcceptLanguage(locale: string): string {
    const [language = '', ...rest] = (bundleLocale.normalize(locale) ?? '').split('_');
    return [currentCodes.get(language) ?? language, ...rest].join('-') || '*';
  },
};

export default bundleLocale;
