import assert from '../assert.ts';
import type { ConfigurationKey } from '../config/keys.ts';
import config from '../config.ts';
import type { EventWith } from '../Event.ts';
import Log from '../Log.ts';
import CalendarType from './date/CalendarType.ts';
import CalendarWeekNumbering from './date/CalendarWeekNumbering.ts';
import LanguageTag from './LanguageTag.ts';
import Localization from './Localization.ts';
import SettingChanges from './SettingChanges.ts';

/**
 * The settings that every formatter of dates and numbers reads: the format locale, the formats that
 * the user has chosen on the server platform (TELK), the calendar and the way to count weeks.
 */

/**
 * Formats that replace those of the locale. Locale data applies them when the tag of its locale has
 * the private-use subtag "kawufmt".
 */
export interface CustomLocaleData {
  datePatterns?: { [style: string]: string };
  timePatterns?: { [style: string]: string };
  dayPeriods?: { [width: string]: string[] };
  numberSymbols?: { [kind: string]: string };
}

/** The parameters of the "change" event: the new values of what has changed. */
export interface FormattingChanges extends CustomLocaleData {
  languageTag: string;
  TELKDateFormat: string;
  TELKTimeFormat: string;
  TELKNumberFormat: string;
  calendarWeekNumbering: CalendarWeekNumbering;
}

/** A setting whose values are codes of the server platform, each standing for a row of formats. */
interface TelkSetting<Row> {
  name: 'TELKDateFormat' | 'TELKTimeFormat' | 'TELKNumberFormat';
  legacyKey: ConfigurationKey;
  /** The codes as the message about a wrong one lists them. */
  codes: string;
  rows: Map<string, Row>;
  /** Puts the formats into force; without a row, those of the locale are back. */
  install(row: Row | undefined): void;
}

interface TimeFormat {
  short: string;
  medium: string;
  dayPeriods: string[];
}

const COMPONENT = 'kaw.base.i18n.Formatting';
const CUSTOM_FORMATS = 'kawufmt';

const settings = config.getWritableInstance();
const changes = new SettingChanges<FormattingChanges>();
const customLocaleData: CustomLocaleData = {};
let isInitialized = false;

const Formatting = {
  /** The locale by whose customs dates and numbers are written: the configured one, or the language. */
  getLanguageTag(): LanguageTag {
    return (
      settings.get({ name: 'kawUiFormatLocale', type: toLanguageTag, external: true }) ??
      withCustomFormats(Localization.getLanguageTag())
    );
  },

  /** Without a tag, the format locale follows the language. */
  setLanguageTag(languageTag?: LanguageTag | string | null): void {
    const tag = languageTag ? LanguageTag.parse(String(languageTag)) : undefined;
    if (languageTag && !tag) {
      assert(false, 'vLanguageTag must be a BCP47 language tag or Java Locale id or null');
      return;
    }
    changes.collect(() => {
      const before = Formatting.getLanguageTag().toString();
      settings.set('kawUiFormatLocale', tag?.toString());

      const after = Formatting.getLanguageTag().toString();
      if (after !== before) {
        changes.record('languageTag', after);
      }
    });
  },

  getTELKDateFormat(): string | undefined {
    return getCode(telkDateFormat);
  },

  setTELKDateFormat(code?: string | null): void {
    setCode(telkDateFormat, code?.toUpperCase());
  },

  getTELKTimeFormat(): string | undefined {
    return getCode(telkTimeFormat);
  },

  setTELKTimeFormat(code?: string | null): void {
    setCode(telkTimeFormat, code);
  },

  getTELKNumberFormat(): string | undefined {
    return getCode(telkNumberFormat);
  },

  setTELKNumberFormat(code?: string | null): void {
    setCode(telkNumberFormat, code?.toUpperCase());
  },

  getCalendarWeekNumbering(): CalendarWeekNumbering {
    return settings.get({
      name: 'kawUiCalendarWeekNumbering',
      type: CalendarWeekNumbering,
      defaultValue: CalendarWeekNumbering.Default,
      external: true,
    });
  },

  /** Throws for a value outside the enumeration. */
  setCalendarWeekNumbering(numbering: CalendarWeekNumbering): void {
    config._.checkEnum(CalendarWeekNumbering, numbering, 'calendarWeekNumbering');
    changes.collect(() => {
      if (numbering !== Formatting.getCalendarWeekNumbering()) {
        changes.record('calendarWeekNumbering', numbering);
        settings.set('kawUiCalendarWeekNumbering', numbering);
      }
    });
  },

  /** The configured calendar, else that of the TELK date format, else that of the language. */
  getCalendarType(): CalendarType {
    const configured: string | undefined = settings.get({
      name: 'kawUiCalendarType',
      type: config.Type.String,
      external: true,
    });

    if (configured) {
      const calendarType = Object.values(CalendarType).find(
        (name) => name.toLowerCase() === configured.toLowerCase(),
      );
      if (calendarType) {
        return calendarType;
      }
      Log.warning(
        `Parameter 'calendarType' is set to ${configured} which isn't a valid value and therefore ignored. The calendar type is determined from format setting and current locale`,
        '',
        COMPONENT,
      );
    }
    return (
      telkDateFormat.rows.get(Formatting.getTELKDateFormat() ?? '')?.calendarType ??
      Localization.getPreferredCalendarType()
    );
  },

  /** Without a pattern, that of the locale is back in force; likewise in the next three. */
  setDatePattern(style: 'short' | 'medium', pattern?: string): void {
    customize('datePatterns', style, pattern);
  },

  setTimePattern(style: 'short' | 'medium', pattern?: string): void {
    customize('timePatterns', style, pattern);
  },

  _setDayPeriods(width: 'abbreviated', texts?: string[]): void {
    customize('dayPeriods', width, texts);
  },

  setNumberSymbol(kind: 'group' | 'decimal', symbol?: string): void {
    customize('numberSymbols', kind, symbol);
  },

  /** The formats in force as they are at this moment; only to be read. */
  getCustomLocaleData(): CustomLocaleData {
    return customLocaleData;
  },

  /** What the action changes is announced in one event. */
  changeTogether(action: () => void): void {
    changes.collect(action);
  },

  attachChange(listener: (event: EventWith<Partial<FormattingChanges>>) => void): void {
    changes.attachChange(listener);
  },

  detachChange(listener: (event: EventWith<Partial<FormattingChanges>>) => void): void {
    changes.detachChange(listener);
  },
};

const { Gregorian, Islamic, Japanese, Persian } = CalendarType;

const telkDateFormat: TelkSetting<{ pattern: string; calendarType: CalendarType }> = {
  name: 'TELKDateFormat',
  legacyKey: 'kawUiLegacyDateFormat',
  codes: "['1','2','3','4','5','6','7','8','9','A','B','C']",
  rows: new Map([
    ['1', { pattern: 'dd.MM.yyyy', calendarType: Gregorian }],
    ['2', { pattern: 'MM/dd/yyyy', calendarType: Gregorian }],
    ['3', { pattern: 'MM-dd-yyyy', calendarType: Gregorian }],
    ['4', { pattern: 'yyyy.MM.dd', calendarType: Gregorian }],
    ['5', { pattern: 'yyyy/MM/dd', calendarType: Gregorian }],
    ['6', { pattern: 'yyyy-MM-dd', calendarType: Gregorian }],
    ['7', { pattern: 'Gyy.MM.dd', calendarType: Japanese }],
    ['8', { pattern: 'Gyy/MM/dd', calendarType: Japanese }],
    ['9', { pattern: 'Gyy-MM-dd', calendarType: Japanese }],
    ['A', { pattern: 'yyyy/MM/dd', calendarType: Islamic }],
    ['B', { pattern: 'yyyy-MM-dd', calendarType: Islamic }],
    ['C', { pattern: 'yyyy/MM/dd', calendarType: Persian }],
  ]),
  install(row) {
    Formatting.setDatePattern('short', row?.pattern);
    Formatting.setDatePattern('medium', row?.pattern);
  },
};

const telkTimeFormat: TelkSetting<TimeFormat> = {
  name: 'TELKTimeFormat',
  legacyKey: 'kawUiLegacyTimeFormat',
  codes: "['0','1','2','3','4']",
  rows: new Map([
    ['0', { short: 'HH:mm', medium: 'HH:mm:ss', dayPeriods: ['AM', 'PM'] }],
    ['1', { short: 'hh:mm a', medium: 'hh:mm:ss a', dayPeriods: ['AM', 'PM'] }],
    ['2', { short: 'hh:mm a', medium: 'hh:mm:ss a', dayPeriods: ['am', 'pm'] }],
    ['3', { short: 'KK:mm a', medium: 'KK:mm:ss a', dayPeriods: ['AM', 'PM'] }],
    ['4', { short: 'KK:mm a', medium: 'KK:mm:ss a', dayPeriods: ['am', 'pm'] }],
  ]),
  install(row) {
    Formatting.setTimePattern('short', row?.short);
    Formatting.setTimePattern('medium', row?.medium);
    Formatting._setDayPeriods('abbreviated', row?.dayPeriods);
  },
};

const telkNumberFormat: TelkSetting<{ group: string; decimal: string }> = {
  name: 'TELKNumberFormat',
  legacyKey: 'kawUiLegacyNumberFormat',
  codes: "[' ','X','Y']",
  rows: new Map([
    [' ', { group: '.', decimal: ',' }],
    ['X', { group: ',', decimal: '.' }],
    ['Y', { group: ' ', decimal: ',' }],
  ]),
  install(row) {
    Formatting.setNumberSymbol('group', row?.group);
    Formatting.setNumberSymbol('decimal', row?.decimal);
  },
};

function getCode({ name, legacyKey }: TelkSetting<unknown>): string | undefined {
  const type = config.Type.String;
  const code: string | undefined = settings.get({
    name: `kawUi${name}`,
    type,
    defaultValue: () => settings.get({ name: legacyKey, type, external: true }),
    external: true,
  });
  return code ? code.toUpperCase() : undefined;
}

function setCode<Row>(setting: TelkSetting<Row>, code: string | null | undefined): void {
  const { name, codes, rows } = setting;
  const key = code || '';
  if (key && !rows.has(key)) {
    assert(false, `sFormatId must be one of ${codes} or empty`);
    return;
  }
  changes.collect(() => {
    if (key !== getCode(setting) || !isInitialized) {
      settings.set(`kawUi${name}`, key);
      changes.record(name, key);
      setting.install(rows.get(key));
    }
  });
}

function customize<Kind extends keyof CustomLocaleData>(
  kind: Kind,
  name: string,
  value: string | string[] | undefined,
): void {
  const before: Record<string, unknown> = customLocaleData[kind] ?? {};
  if (before[name] === value) {
    return;
  }
  changes.collect(() => {
    const after = { ...before, [name]: value };
    if (value === undefined) {
      delete after[name];
    }
    customLocaleData[kind] = after as CustomLocaleData[Kind];
    if (Object.keys(after).length === 0) {
      delete customLocaleData[kind];
    }
    changes.record(kind, after as FormattingChanges[Kind]);
  });
}

/** Marks the tag when its locale data isn't that of the plain locale. */
function withCustomFormats(tag: LanguageTag): LanguageTag {
  const isCustomized =
    Object.keys(customLocaleData).length > 0 ||
    Formatting.getCalendarWeekNumbering() !== CalendarWeekNumbering.Default;

  if (!isCustomized || tag.privateUseSubtags.includes(CUSTOM_FORMATS)) {
    return tag;
  }
  return LanguageTag.parse(`${tag}${tag.privateUse ? '' : '-x'}-${CUSTOM_FORMATS}`)!;
}

function toLanguageTag(value: string): LanguageTag | undefined {
  const tag = LanguageTag.parse(value);
  if (value && !tag) {
    Log.warning(`The configured format locale '${value}' is ignored`, '', COMPONENT);
  }
  return tag;
}

// codes from the configuration bring their formats from the start
for (const setting of [telkDateFormat, telkNumberFormat, telkTimeFormat]) {
  const code = getCode(setting);
  if (code) {
    setCode(setting as TelkSetting<unknown>, code);
  }
}
isInitialized = true;

export default Formatting;
