import Formatting from '../../../base/i18n/Formatting.ts';
import { Locale } from '../../../ui/core/Locale.ts';
import { LocaleData } from '../../../ui/core/LocaleData.ts';
import localeFiles from '../../../ui/core/localeData/localeFiles.ts';
import { GlobalizationPreference } from '../GlobalizationPreference.ts';

/** A table of entries for every locale that the framework has data for, each derived from that data. */
export class LocaleTable<Entry> {
  private readonly derivations: ReadonlyMap<string, (data: LocaleData) => Entry>;

  constructor(derivations: Record<string, (data: LocaleData) => Entry>) {
    this.derivations = new Map(Object.entries(derivations));
  }

  /** The entry of exactly the given locale; without one, that of the fallback chain. */
  get(key: string, locale?: string | null): Entry | null {
    return this.exact(key, locale || this.localeFor(key));
  }

  /** Null where the locale lacks the entry, or has an empty one. */
  exact(key: string, locale: string | null | undefined): Entry | null {
    const derive = this.derivations.get(key);
    const data = derive && locale ? ownDataOf(locale) : undefined;
    return (data && derive?.(data)) || null;
  }

  /** The first that has the entry: the preferred viewing locale, its language, or English. */
  localeFor(key: string): string {
    const preference = GlobalizationPreference.getInstance();
    const candidates = [preference.pvl(), preference.pvlIsoLanguageCode()];
    return candidates.find((locale) => this.exact(key, locale)) ?? preference.documentLocale();
  }
}

/** Nothing where the framework would serve a region just as its language, or a language by English. */
function ownDataOf(name: string): LocaleData | undefined {
  const [language] = name.split('_');
  const locale = toLocale(name);
  const fallback = toLocale(name === language ? 'en' : language);
  if (!locale || !fallback) {
    return undefined;
  }

  const id = localeFiles.idFor(locale);
  const data = LocaleData.getInstance(withFormatsOfPage(locale));
  const isOwn =
    id === name || id !== localeFiles.idFor(fallback) || data.getRegionalSeparators() !== undefined;
  return isOwn ? data : undefined;
}

/** Where users have chosen formats of their own, the page marks its locale. */
function withFormatsOfPage(locale: Locale): Locale {
  const { privateUse } = Formatting.getLanguageTag();
  return privateUse && !locale.getPrivateUse() ? new Locale(`${locale}-${privateUse}`) : locale;
}

function toLocale(name: string): Locale | undefined {
  try {
    return new Locale(name.replaceAll('_', '-'));
  } catch {
    // a name that is no language tag has no data
    return undefined;
  }
}

export default LocaleTable;
