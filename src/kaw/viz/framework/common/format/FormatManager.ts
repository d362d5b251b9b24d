import isPlainObject from '../../../../base/util/isPlainObject.ts';
import { type ListenerRecord, Listeners } from '../util/Listeners.ts';
import XCFormat, { type FormatOptions } from './XCFormat.ts';

/**
 * Formats every value that a chart shows. The application may install a formatter of its own; what
 * that declines goes to the default formatter. The choice and the locale hold for all charts.
 */

export type { FormatOptions } from './XCFormat.ts';

export interface Formatter {
  /** Declines a value by answering `DEFAULT_FORMATTED_VALUE`. */
  format(
    value: unknown,
    code?: unknown,
    utc?: boolean | string | null,
    options?: FormatOptions | null,
  ): unknown;
  locale?(id: string): unknown;
}

/** Component id → its settings. */
export type ComponentFormats = Record<string, FormatOptions | undefined>;

const listeners = new Listeners<[]>();
let formatter: Formatter = XCFormat;
let lastDefaultFlag: boolean | undefined;
let componentFormats: ComponentFormats | undefined;

const FormatManager = {
  DEFAULT_FORMATTED_VALUE: XCFormat.DEFAULT_FORMATTED_VALUE,
  DEFAULT_FORMAT_DATE_TIME: XCFormat.DEFAULT_FORMAT_DATE_TIME,
  DEFAULT_FORMAT_TIME: XCFormat.DEFAULT_FORMAT_TIME,
  DEFAULT_FORMAT_SHORT_DATE: XCFormat.DEFAULT_FORMAT_SHORT_DATE,
  DEFAULT_FORMAT_LONG_DATE: XCFormat.DEFAULT_FORMAT_LONG_DATE,
  DEFAULT_FORMAT_NUMBER: XCFormat.DEFAULT_FORMAT_NUMBER,
  DEFAULT_FORMAT_BOOLEAN: XCFormat.DEFAULT_FORMAT_BOOLEAN,

  /** The components that may have decimal settings of their own. */
  SUPPORT_CUSTOM_COMPONENTS: {
    DATALABEL: 'dataLabel',
    TOOLTIP: 'tooltip',
    VALUEAXIS: 'valueAxis',
    MBCLegend: 'MBCLegend',
    SIZELEGEND: 'sizeLegend',
  } as const,

  /**
   * The text of a value; the value itself where the code cannot show it; the marker
   * `DEFAULT_FORMATTED_VALUE` where no formatter knows the pattern. Numbers come with their unit
   * format type in the place of `utc`.
   */
  format<Value>(
    value: Value,
    code?: unknown,
    utc?: boolean | string | null,
    options?: FormatOptions | null,
  ): string | Value {
    const result = formatter.format(value, code, utc, options) as string | Value;
    return result === XCFormat.DEFAULT_FORMATTED_VALUE
      ? XCFormat.format(value, code, utc, options)
      : result;
  },

  /** As `format`, where an application's formatter knows the pattern by a name, and the default one needs a code. */
  formatNamed<Value>(value: Value, name: string, code: string, utc: boolean): string | Value {
    const isDefault = formatter === XCFormat;
    const result = isDefault
      ? XCFormat.DEFAULT_FORMATTED_VALUE
      : (formatter.format(value, name, utc) as string | Value);
    return result === XCFormat.DEFAULT_FORMATTED_VALUE ? XCFormat.format(value, code, utc) : result;
  },

  /** Installs a formatter, if it is one, and answers the present one. */
  formatFunc(candidate?: Formatter | null): Formatter {
    if (typeof candidate?.format === 'function') {
      formatter = candidate;
    }
    return formatter;
  },

  /** Sets the locale of the formatters. */
  apply(localeId: string): void {
    const id = localeId.replaceAll('-', '_');
    XCFormat.locale(id);
    formatter.locale?.(id);
  },

  /** Whether values without a format code get the locale's number format. */
  useDefaultFormatter(flag?: boolean): boolean {
    if (flag !== undefined && flag !== lastDefaultFlag) {
      XCFormat.useDefaultFormatter(flag);
      lastDefaultFlag = flag;
      FormatManager.onFormatChanged();
    }
    return XCFormat.useDefaultFormatter();
  },

  /** The settings of the components; they are taken only while the default formatter is on. */
  customDefaultFormatter(settings?: ComponentFormats): ComponentFormats | undefined {
    if (settings !== undefined && lastDefaultFlag === true) {
      componentFormats = settings;
    }
    return componentFormats;
  },

  /** Null where the settings have none for the component; nothing where there are no settings. */
  getDecimalFormatString(component: string): string | null | undefined {
    return componentFormats ? componentFormats[component]?.decimalFormatString || null : undefined;
  },

  /** The format code of a percentage. */
  getPercentagePattern(decimals: number): string {
    return decimals > 0 ? `0${XCFormat.getDecimalSeparator()}${'0'.repeat(decimals)}%` : '0%';
  },

  /**
   * The code for the first value of a measure's data label. The label's format is a code, a list with
   * a code for each value, a list of such lists, or a record of these by measure id.
   */
  getFirstFormatPattern(
    format: unknown,
    { key }: { key?: string | null; value?: unknown } = {},
  ): string | undefined {
    const entry = isPlainObject(format) ? format[String(key)] : format;
    const [code] = [entry].flat(2);
    return typeof code === 'string' && code !== '' ? code : undefined;
  },

  onFormatChanged(): void {
    listeners.notify();
  },

  addListener(listener: ListenerRecord<[]>): void {
    listeners.add(listener);
  },

  removeListener(listener: ListenerRecord<[]>): void {
    listeners.remove(listener);
  },
};

export default FormatManager;
