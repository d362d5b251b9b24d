/**
 * The form of the data files in `kaw/ui/core/cldr/`, one per locale. They are written by
 * `tools/locale/generate.ts` and read by `LocaleData` only. What equals its fallback is left out:
 * stand-alone names fall back to the format names, the calendars to "generic" and then to
 * "Gregorian", plural categories to "other".
 */

export type Width = 'abbreviated' | 'wide' | 'narrow' | 'short';
export type NameContext = 'format' | 'standAlone';

/** A name, or a list of alternatives: the first is written, each is read. */
export type Name = string | string[];
export type Names = Partial<Record<NameContext, Partial<Record<Width, Name[]>>>>;

export interface CalendarData {
  months?: Names;
  days?: Names;
  quarters?: Names;
  /** Before noon, after noon. */
  dayPeriods?: Partial<Record<Width, string[]>>;
  flexibleDayPeriods?: Partial<Record<NameContext, Partial<Record<Width, Record<string, string>>>>>;
  /** Era number → name. */
  eras?: Partial<Record<Width, Record<string, string>>>;
  /** Style ("full" … "short") → pattern. */
  datePatterns?: Record<string, string>;
  timePatterns?: Record<string, string>;
  dateTimePatterns?: Record<string, string>;
  /** Skeleton → pattern. */
  skeletons?: Record<string, string>;
  /** Field → how it joins a pattern that lacks it ({0} pattern, {1} field), where not "{0} {1}". */
  appendItems?: Record<string, string>;
  /** Skeleton → greatest differing field → pattern of both dates. */
  intervals?: Record<string, Record<string, string>>;
  intervalFallback?: string;
}

export type CalendarName =
  'Gregorian' | 'generic' | 'Islamic' | 'Japanese' | 'Persian' | 'Buddhist';

/** Plural category → text; one text where all categories share it. */
export type PluralTexts = string | Record<string, string>;

export interface RelativeTexts {
  /** Signed difference → fixed text, as "1" → "tomorrow". */
  fixed: Record<string, string>;
  future: PluralTexts;
  past: PluralTexts;
}

export interface NumberData {
  symbols: Record<string, string>;
  decimal: string;
  percent: string;
  /** Context ("standard", "accounting", with "kaw-" for a trailing code) → pattern. */
  currency: Record<string, string>;
  /** Style → power of ten → pattern. */
  compactDecimal: Record<string, Record<string, PluralTexts>>;
  /** The same with a currency. */
  compactCurrency: Record<string, Record<string, PluralTexts>>;
}

export interface LocaleFile {
  id: string;
  /** The region whose habits hold where the locale names none. */
  region: string;
  /** Plural category → rule; "other" has none. */
  plurals: Record<string, string>;
  numbers: NumberData;
  /** Region without a file of its own → its separators, where the decimal one differs. */
  regionalSeparators?: Record<string, { decimal: string; group: string }>;
  /** Currency code → symbol, where it is not the code itself. */
  currencySymbols: Record<string, string>;
  /** What differs in regions that have no file of their own: region → currency code → symbol or code. */
  regionalSymbols?: Record<string, Record<string, string>>;
  /** Unit code → "unitPattern-count-…" → pattern. */
  units: Record<string, Record<string, string>>;
  calendars: Partial<Record<CalendarName, CalendarData>>;
  /** Day-period key → the time of day at which it is, or from and before which. */
  dayPeriodRules: Record<string, string[]>;
  /** "narrow" and "wide" text of a calendar week. */
  calendarWeek: Record<string, string>;
  /** Scale → style → texts. */
  relative: Record<string, Partial<Record<Width, RelativeTexts>>>;
  /** First part of a zone id → rest of it → name. */
  zones: Record<string, Record<string, string>>;
}
