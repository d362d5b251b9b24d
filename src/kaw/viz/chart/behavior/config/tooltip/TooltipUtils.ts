/** Turns the raw rows of a tooltip into what is shown. The rows are changed in place. */
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import FormatManager, {
  type FormatOptions,
} from '../../../../framework/common/format/FormatManager.ts';
import UnitFormat from '../../../../framework/common/format/UnitFormat.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import createDateInstance from '../../../../framework/common/util/createDateInstance.ts';
import FiscalUtil from '../../../../framework/common/util/FiscalUtil.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import buildEventGraphicInfo from './buildEventGraphicInfo.ts';
import type { TimeText, TooltipProperties, TooltipRow, TooltipRows } from './types.ts';

/**
 * Writes a measure's value or share when only one of them is shown. The combined text of value and
 * share is written by UnitFormat.format whatever is passed here.
 */
export type ValueFormatter = (
  value: unknown,
  pattern: string | undefined,
  unitFormatType: string | null,
  options: FormatOptions,
) => unknown;

interface MeasureSettings {
  properties: TooltipProperties;
  /** Shares are shown whatever the body type says. */
  isAlwaysShare: boolean;
  withoutUnit: boolean;
  formatter: ValueFormatter;
}

const ONLY_SHARES = 'timeseries_100_stacked_column';

const TooltipUtils = {
  /** Rows without a value stay as they are. */
  format<Record extends { data?: TooltipRows }>(
    record: Record,
    properties: TooltipProperties,
    service?: InteractionService,
    withoutUnit = false,
    formatter: ValueFormatter = UnitFormat.format,
  ): Record {
    // Values are overwritten with their texts, so a record should come here with raw rows and only
    // once.
    const rows = record.data;
    if (!Array.isArray(rows)) {
      return record;
    }
    const isAlwaysShare = !!service?._getChartType().includes(ONLY_SHARES);
    const settings = { properties, isAlwaysShare, withoutUnit, formatter };
    // timeMeasure counts within this filtered list, whereas timeDimensions holds positions among
    // all rows. With a dimension, an empty measure and two filled ones, a timeMeasure of 1 means
    // the last row.
    const measures = rows.filter(
      (row) => row.type === 'Measure' && !row.bTimeRange && hasValue(row),
    );

    measures.forEach((row, index) => {
      row.value =
        index === rows.timeMeasure ? timeStampText(row, properties) : measureText(row, settings);
    });
    TooltipUtils.formatTimeRows(rows, properties);
    return record;
  },

  formatTimeRows(rows: TooltipRows, properties: TooltipProperties): void {
    const formats = properties.get('tooltip.formatString');
    const isUTC = properties.get<boolean>('general.showAsUTC');
    const isFiscal = FiscalUtil.hasFiscalLevel(properties);

    // Without timeDimensions nothing happens, and a position that has no row is skipped.
    for (const row of rows.timeDimensions?.map((index) => rows[index]) ?? []) {
      if (row?.type !== 'Dimension' || !hasValue(row)) {
        continue;
      }
      // a fiscal stamp would be read as milliseconds
      if (isFiscal && row.bValueDate && !row['value.d']) {
        FiscalUtil.tooltipDataToDate(row);
      } else {
        TooltipUtils.formatTimeDimension(row, formats, isUTC);
      }
    }
  },

  /** A display text wins over the time axis, and that over any format. */
  formatTimeDimension(row: TooltipRow, formats: unknown, isUTC?: boolean): void {
    const { 'value.d': display, timeAxis } = row;
    const time = row.value as number | string;

    // The result is an object with the text under day, or whatever form the time axis gives, not a
    // plain text as for measures.
    row.value = display
      ? { day: display }
      : (timeAxis?.getFormatTimeValue(time) ?? dateText(row, formats, isUTC));
  },

  /** What a format setting that goes by field has for this one. */
  formatOfField(formats: unknown, id: string | undefined): unknown {
    // Only a map of fields is searched, and only its own keys, so an id that equals the name of an
    // inherited method finds nothing. A single text or a list gives undefined here; settingOf
    // applies such a setting to measures, while dateText passes over it.
    return id !== undefined && isPlainObject(formats) && Object.hasOwn(formats, id)
      ? formats[id]
      : undefined;
  },

  buildEventGraphicInfo,
};

export default TooltipUtils;

function hasValue({ value }: TooltipRow): boolean {
  // 0, false and an empty text do count as values.
  return value !== null && value !== undefined;
}

function timeStampText(row: TooltipRow, properties: TooltipProperties): unknown {
  // strValue is preferred to value, and its leading digits are read as a whole number in base 10.
  const date = createDateInstance(Number.parseInt(String(row.strValue ?? row.value), 10));
  const pattern = patternAt(row.formatString, 0) ?? FormatManager.DEFAULT_FORMAT_DATE_TIME;
  return FormatManager.format(date, pattern, properties.get<boolean>('general.showAsUTC'));
}

function measureText(row: TooltipRow, settings: MeasureSettings): unknown {
  const { properties, formatter } = settings;
  const { bothValue: both, unit } = row;
  const bodyType = properties.get('tooltip.bodyMeasureValue.type');
  const setting = settingOf(row, properties.get('tooltip.formatString'));
  const sharePattern = FormatManager.getPercentagePattern(2);
  const suffix = unit ? ` ${unit}` : '';
  // Uses UnitFormat.format unless told otherwise; the cases below that show a single number hand
  // over the caller's formatter.
  const write = (value: unknown, pattern?: string, by: ValueFormatter = UnitFormat.format) =>
    by(value, pattern, properties.get('tooltip.unitFormatType'), {
      decimalFormatString: UnitFormat.getDecimalFormatString(
        UnitFormat.SUPPORT_CUSTOM_COMPONENTS.TOOLTIP,
      ),
    });

  if (both && bodyType === 'valueAndPercentage') {
    // Only a list can have a pattern for the share here. A single text belongs to the value, and
    // the share then takes the percentage pattern. The unit stands between them, as in "value unit
    // (share)".
    const second = Array.isArray(setting) ? patternAt(setting, 1) : undefined;
    const share = write(both.percentage, second ?? sharePattern);
    return `${write(both.value, patternAt(setting, 0))}${suffix} (${share})`;
  }
  if (both && (bodyType === 'percentage' || settings.isAlwaysShare)) {
    // With the share alone, a single text in the setting does serve as its pattern. No unit is
    // added to a share.
    return write(both.percentage, patternAt(setting, 1) ?? sharePattern, formatter);
  }

  // The unit follows only a plain value: a row without a share, or one whose body type asks for
  // the value. In the remaining case the row's own strValue or value is written without it.
  const isPlain = !both || bodyType === 'value';
  const value = both && isPlain ? both.value : (row.strValue ?? row.value);
  const text = write(value, patternAt(setting, 0), formatter);
  return suffix && isPlain && !settings.withoutUnit ? `${text}${suffix}` : text;
}

function settingOf(row: TooltipRow, formats: unknown): unknown {
  // A map is asked for this field, while a text or list holds for every measure. If that yields
  // nothing, the row's own format is used.
  const setting = isPlainObject(formats) ? TooltipUtils.formatOfField(formats, row.id) : formats;
  return setting || row.formatString;
}

/** A list has the pattern of values and then that of shares; a text serves both. */
function patternAt(setting: unknown, index: 0 | 1): string | undefined {
  const pattern = Array.isArray(setting) ? setting[index] : setting;
  // An empty text becomes undefined, so that the callers' ?? moves on to the next pattern.
  return (typeof pattern === 'string' && pattern) || undefined;
}

function dateText(row: TooltipRow, formats: unknown, isUTC?: boolean): TimeText {
  const date = createDateInstance(TimeUtil.timeGiven(row.value, isUTC));
  // Checked before formatting, so that an unreadable time ends as a translated message instead of
  // going through a pattern.
  if (Number.isNaN(date.getTime())) {
    return { day: LangManager.get('IDS_INVALID_DATE') };
  }
  const pattern =
    patternAt(TooltipUtils.formatOfField(formats, row.id), 0) ??
    patternAt(row.formatString, 0) ??
    FormatManager.DEFAULT_FORMAT_DATE_TIME;

  return { day: String(FormatManager.format(date, pattern, isUTC)) };
}
