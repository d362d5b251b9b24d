/** The locale that was in force when it was first asked for: later changes don't reach it. */
import Localization from '../../base/i18n/Localization.ts';
import { Locale } from '../../ui/core/Locale.ts';
import { LocaleData } from '../../ui/core/LocaleData.ts';

let locale: Locale | undefined;
let localeData: LocaleData | undefined;

const firstLocale = {
  getLocale(): Locale {
    locale ??= new Locale(Localization.getLanguageTag());
    return locale;
  },

  getLocaleData(): LocaleData {
    localeData ??= LocaleData.getInstance(firstLocale.getLocale());
    return localeData;
  },
};

export default firstLocale;
