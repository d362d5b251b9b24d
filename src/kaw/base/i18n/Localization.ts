import assert from '../assert.ts';
import config from '../config.ts';
import type { EventWith } from '../Event.ts';
import Log from '../Log.ts';
import CalendarType from './date/CalendarType.ts';
import TimezoneUtils from './date/TimezoneUtils.ts';
import LanguageTag from './LanguageTag.ts';
import pseudoLanguage from './pseudoLanguage.ts';
import SettingChanges from './SettingChanges.ts';

/**
 * The settings that tell where the user is at home: the language of the user interface with its
 * writing direction, the time zone, and the languages and terminologies that texts come in. What is
 * not configured follows from the language, or is asked from the platform.
 */

/** The parameters of the "change" event: the new values of what has changed. */
export interface LocalizationChanges {
  language: string;
  rtl: boolean;
  timezone: string;
}

/** What language tags and locales have in common. */
type LanguageParts = Pick<
  LanguageTag,
  'language' | 'script' | 'region' | 'variantSubtags' | 'privateUseSubtags'
>;

const COMPONENT = 'kaw.base.i18n.Localization';
const DEFAULT_LANGUAGE = 'en';

const settings = config.getWritableInstance();
const changes = new SettingChanges<LocalizationChanges>();

const Localization = {
  /** The current language as the text of a language tag. */
  getLanguage(): string {
    return Localization.getLanguageTag().toString();
  },

  getLanguageTag(): LanguageTag {
    return (
      settings.get({ name: 'kawUiLanguage', type: toLanguageTag, external: true }) ??
      LanguageTag.parse(globalThis.navigator?.language) ??
      new LanguageTag(DEFAULT_LANGUAGE)
    );
  },

  /** Without a language, the configured one or that of the platform is back in force. */
  setLanguage(language?: LanguageTag | string | null): void {
    const tag = language ? LanguageTag.parse(String(language)) : undefined;
    if (language && !tag) {
      assert(false, 'Localization.setLanguage: the language must be a BCP-47 language tag');
      return;
    }
    changes.collect(() => {
      const before = { language: Localization.getLanguage(), rtl: Localization.getRTL() };
      settings.set('kawUiLanguage', tag?.toString());

      recordDifference('language', before.language, Localization.getLanguage());
      recordDifference('rtl', before.rtl, Localization.getRTL());
    });
  },

  /** Whether the user interface is written from right to left. */
  getRTL(): boolean {
    return settings.get({
      name: 'kawUiRtl',
      type: config.Type.Boolean,
      defaultValue: () => isRightToLeft(Localization.getLanguageTag()),
      external: true,
    });
  },

  /** Without a value, the language decides. */
  setRTL(rtl?: boolean | null): void {
    changes.collect(() => {
      const before = Localization.getRTL();
      settings.set('kawUiRtl', rtl ?? undefined);
      recordDifference('rtl', before, Localization.getRTL());
    });
  },

  /** The IANA id of the time zone in which dates and times are shown and entered. */
  getTimezone(): string {
    return (
      settings.get({ name: 'kawUiTimezone', type: toTimezone, external: true }) ??
      TimezoneUtils.getLocalTimezone()
    );
  },

  /** Without an id, the configured zone or that of the platform is back in force. */
  setTimezone(timezone?: string | null): void {
    if (timezone && !TimezoneUtils.isValidTimezone(timezone)) {
      assert(false, 'Localization.setTimezone: the time zone must be a known IANA time zone id');
      return;
    }
    changes.collect(() => {
      const before = Localization.getTimezone();
      settings.set('kawUiTimezone', timezone || undefined);
      recordDifference('timezone', before, Localization.getTimezone());
    });
  },

  /** The locales that texts exist in, for bundles that don't say so themselves; empty for any. */
  getSupportedLanguages(): string[] {
    return settings.get({
      name: 'kawUiSupportedLanguages',
      type: config.Type.StringArray,
      external: true,
    });
  },

  /** Names of the terminologies whose texts go before the general ones, the most important first. */
  getActiveTerminologies(): string[] | undefined {
    return settings.get({
      name: 'kawUiActiveTerminologies',
      type: config.Type.StringArray,
      defaultValue: undefined,
      external: true,
    });
  },

  /** The calendar that is usual in the current language. */
  getPreferredCalendarType(): CalendarType {
    return preferredCalendars.get(Localization.getLanguageTag().language) ?? CalendarType.Gregorian;
  },

  /** The code by which the server platform knows the current language, or the empty text. */
  getKAWLogonLanguage(): string {
    return Localization._getKAWLogonLanguage(Localization.getLanguageTag());
  },

  /**
   * Servers know languages by two letters. A language that these don't tell from another one has no
   * code; servers then go by the language tag that requests carry besides.
   */
  _getKAWLogonLanguage(locale: LanguageParts): string {
    const { language, script, region } = locale;
    const isTraditionalChinese =
      language === 'zh' && (script ? script === 'Hant' : /^(TW|HK|MO)$/.test(region ?? ''));

    if (language.length !== 2 || isTraditionalChinese || pseudoLanguage(locale)) {
      return '';
    }
    if (language === 'sr' && script === 'Latn') {
      return 'SH';
    }
    return (logonLanguages.get(language) ?? language).toUpperCase();
  },

  /** What the action changes is announced in one event. */
  changeTogether(action: () => void): void {
    changes.collect(action);
  },

  attachChange(listener: (event: EventWith<Partial<LocalizationChanges>>) => void): void {
    changes.attachChange(listener);
  },

  detachChange(listener: (event: EventWith<Partial<LocalizationChanges>>) => void): void {
    changes.detachChange(listener);
  },
};

/** Where one language has two codes, servers know only this one. */
const logonLanguages = new Map([
  ['iw', 'he'],
  ['ji', 'yi'],
  ['in', 'id'],
  ['nb', 'no'],
]);

const preferredCalendars = new Map<string, CalendarType>([
  ['fa', CalendarType.Persian],
  ['ps', CalendarType.Persian],
  ['th', CalendarType.Buddhist],
]);

const rightToLeftScripts = new Set(['Adlm', 'Arab', 'Hebr', 'Nkoo', 'Rohg', 'Syrc', 'Thaa']);
const rightToLeftLanguages = new Set([
  'ar',
  'ckb',
  'dv',
  'fa',
  'he',
  'iw',
  'ji',
  'ps',
  'sd',
  'syr',
  'ug',
  'ur',
  'yi',
]);

function isRightToLeft({ language, script }: LanguageTag): boolean {
  return script ? rightToLeftScripts.has(script) : rightToLeftLanguages.has(language);
}

function toLanguageTag(value: string): LanguageTag | undefined {
  const tag = LanguageTag.parse(value);
  if (value && !tag) {
    Log.warning(
      `The configured language '${value}' is no language tag and is ignored`,
      '',
      COMPONENT,
    );
  }
  return tag;
}

function toTimezone(value: string): string | undefined {
  if (TimezoneUtils.isValidTimezone(value)) {
    return value;
  }
  if (value) {
    Log.warning(`The configured time zone '${value}' is not known and is ignored`, '', COMPONENT);
  }
  return undefined;
}

function recordDifference<Name extends keyof LocalizationChanges>(
  name: Name,
  before: LocalizationChanges[Name],
  after: LocalizationChanges[Name],
): void {
  if (before !== after) {
    changes.record(name, after);
  }
}

export default Localization;
