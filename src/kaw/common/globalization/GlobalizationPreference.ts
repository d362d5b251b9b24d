let instance: GlobalizationPreference | undefined;

/**
 * Holds the preferred viewing locale (PVL) of the process. Locales are named by their language, or
 * by language and region joined with "_".
 */
export class GlobalizationPreference {
  static readonly DOCUMENT_LOCALE = 'en';

  _preferredViewingLocale: string | null = null;

  static getInstance(): GlobalizationPreference {
    return (instance ??= new GlobalizationPreference());
  }

  static resetInstance(): void {
    instance = new GlobalizationPreference();
  }

  pvl(): string | null {
    return this._preferredViewingLocale;
  }

  /** Whether a locale is set that is not blank. */
  hasPvl(): boolean {
    return !!this._preferredViewingLocale?.trim();
  }

  setPvl(locale: string | null): void {
    this._preferredViewingLocale = locale;
  }

  pvlIsoLanguageCode(): string | null {
    return this._preferredViewingLocale?.split('_')[0] ?? null;
  }

  documentLocale(): string {
    return GlobalizationPreference.DOCUMENT_LOCALE;
  }

  documentIsoLanguageCode(): string {
    return GlobalizationPreference.DOCUMENT_LOCALE;
  }
}

export default GlobalizationPreference;
