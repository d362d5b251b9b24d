/** Knows the locales that group the digits above the thousands in twos. */

const LANGUAGES = ['bn', 'gu', 'hi', 'kn', 'kok', 'ml', 'mr', 'pa', 'ta', 'te'];
const LOCALES = new Set<unknown>(['en_IN', ...LANGUAGES.flatMap((name) => [name, `${name}_IN`])]);

const GlobalizationNumericUtil = {
  isTwoDigitGroupingCountry(locale: unknown): boolean {
    return LOCALES.has(locale);
  },
};

export default GlobalizationNumericUtil;
