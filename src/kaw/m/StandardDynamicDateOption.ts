/*
 * Gives a standard key its texts, its input fields and its dates for the value help of a dynamic
 * date range. Formatting, parsing and the calculation of dates are passed on to helpers, with the
 * key or the value as input. Keys that count units work through a PeriodFamily, which adds a
 * choice of units to the page and turns what was entered into the value of the chosen one. Other
 * keys have no family, and the results of the plain path stand.
 */
import type CalendarWeekNumbering from '../base/i18n/date/CalendarWeekNumbering.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, Settings } from '../ui/base/declared.ts';
import type { UniversalDate } from '../ui/core/date/UniversalDate.ts';
import { DayDate } from '../ui/unified/DayDate.ts';
import type { DynamicDateFormat } from './DynamicDateFormat.ts';
import { DynamicDateOption } from './DynamicDateOption.ts';
import type { DynamicDateRange } from './DynamicDateRange.ts';
import { DynamicDateValueHelpUIType } from './DynamicDateValueHelpUIType.ts';
import fieldDates from './datePicker/fieldDates.ts';
import dynamicDateKeys, { type DynamicDateValue } from './dynamicDate/dynamicDateKeys.ts';
import optionGroups from './dynamicDate/optionGroups.ts';
import { PeriodFamily } from './dynamicDate/PeriodFamily.ts';
import standardDates from './dynamicDate/standardDates.ts';
import getText from './shared/getText.ts';

/** The type of a parameter, and the keys of the texts above and below it. */
type Parameter = [type: string, textKey?: string, additionalKey?: string];

/** Of the keys that don't ask for each of their values by itself. */
const PARAMETERS = new Map<string, Parameter[]>([
  ['DATERANGE', [['daterange']]],
  ['SPECIFICMONTHINYEAR', [['custommonth']]],
  [
    'DATETIMERANGE',
    [
      ['datetime', 'DDR_DATETIMERANGE_FROM_LABEL'],
      ['datetime', 'DDR_DATETIMERANGE_TO_LABEL'],
    ],
  ],
  [
    'TODAYFROMTO',
    [
      ['int', 'DDR_TODAYFROMTO_FROM_LABEL', 'DDR_TODAYFROMTO_FROM_ADDITIONAL_LABEL'],
      ['int', 'DDR_TODAYFROMTO_TO_LABEL', 'DDR_TODAYFROMTO_TO_ADDITIONAL_LABEL'],
    ],
  ],
]);

/** These have the title of their twins without a time. */
const DATE_TWINS = new Map([
  ['FROMDATETIME', 'FROM'],
  ['TODATETIME', 'TO'],
  ['DATETIMERANGE', 'DATERANGE'],
]);

/** The option of a standard key. One that counts units stands for all offered ones of its direction. */
export class StandardDynamicDateOption extends DynamicDateOption {
  static {
    declareClass(this, 'kaw.m.StandardDynamicDateOption', { metadata: { library: 'kaw.m' } });
  }

  constructor(...args: Arguments<StandardDynamicDateOption>) {
    super(...args);
  }

  override format(
    value: DynamicDateValue,
    formatter: DynamicDateFormat,
    keepsCount?: boolean,
  ): string {
    return formatter.format(value, keepsCount);
  }

  override parse(text: string, formatter: DynamicDateFormat): DynamicDateValue | undefined {
    return formatter.parse(text, this.getKey());
  }

  override toDates(
    value: DynamicDateValue,
    numbering?: CalendarWeekNumbering | null,
  ): UniversalDate[] {
    return standardDates(value, numbering);
  }

  override getText(range: DynamicDateRange): string {
    const title = getText(`DYNAMIC_DATE_${this.getKey()}_TITLE`);
    // The addition is needed when the range offers the twin too, as both would have the same
    // title. For example, FROMDATETIME looks for FROM, and gets the bracketed text if that is on
    // offer.
    if (range.getOption(DATE_TWINS.get(this.getKey()))) {
      return `${title} (${getText('DYNAMIC_DATE_DATETIME_TITLE')})`;
    }
    return this._getFamily(range)?.getTitle() ?? title;
  }

  override getGroup(): string {
    return optionGroups.ofStandardKey(this.getKey());
  }

  /** A text without parameters doesn't tell its dates. */
  override enhanceFormattedValue(): boolean {
    return dynamicDateKeys.kindsOf(this.getKey()).length === 0;
  }

  override getValueHelpUITypes(): DynamicDateValueHelpUIType[] {
    const key = this.getKey();
    // Is undefined for a key that counts no units, and its fields then have no text.
    const label = dynamicDateKeys.toPeriod(key) && 'DDR_LASTNEXTX_LABEL';
    // An entry in the map wins. Otherwise there is one field for each kind of the key, so a key
    // without kinds has an empty list. TODAYFROMTO, for example, gets two int fields, each with a
    // text above and below.
    const parameters =
      PARAMETERS.get(key) ?? dynamicDateKeys.kindsOf(key).map((kind): Parameter => [kind, label]);
    return parameters.map(([type, textKey, additionalKey]) =>
      toType({
        type,
        text: textKey && getText(textKey),
        additionalText: additionalKey && getText(additionalKey),
      }),
    );
  }

  override getValueHelpOutput(range: DynamicDateRange): DynamicDateValue | null {
    const output = super.getValueHelpOutput(range);
    // The output may be null, and its values may be empty; first is then undefined and fails the
    // date check.
    const [first] = output?.values ?? [];
    // The field for a month can hand over a whole date, while the value is to carry the month's
    // number. A copy is returned, so the output of the base class stays as it was.
    if (output?.operator === 'SPECIFICMONTH' && fieldDates.isDate(first)) {
      return { ...output, values: [DayDate.fromLocalJSDate(first).getMonth()] };
    }
    // A null output is returned as it is. The family may change the operator to that of the chosen
    // unit; where it has nothing to give, the output stands.
    return output && (this._getFamily(range)?.toValue(output.values) ?? output);
  }

  override alignValueHelpUI(range: DynamicDateRange): void {
    this._getFamily(range)?.align(this._getParameters(range));
  }

  override _getPageTypes(range: DynamicDateRange): DynamicDateValueHelpUIType[] {
    // The key's own fields come first and the choice of units after them. The choices are left out
    // of getValueHelpUITypes, so its callers see the real parameters alone.
    return [
      ...this.getValueHelpUITypes(),
      ...(this._getFamily(range)?.describeChoices().map(toType) ?? []),
    ];
  }

  override _getOwnValue(range: DynamicDateRange): DynamicDateValue | null {
    const value = range.getValue();
    // This option also stands for the other units of its direction, so a value with one of those
    // units counts as its own, though the operator differs from the key.
    return value && this._getFamily(range)?.hasUnitOf(value) ? value : super._getOwnValue(range);
  }

  /**
   * Builds a new family on each call, so nothing has to be kept in step with the range. It gives
   * undefined for a key without a period, and callers must allow for that.
   */
  _getFamily(range: DynamicDateRange): PeriodFamily | undefined {
    const period = dynamicDateKeys.toPeriod(this.getKey());
    return period && new PeriodFamily(range, period.direction);
  }
}
export default StandardDynamicDateOption;

/**
 * Takes one argument, so it can be passed to map directly without the index reaching the
 * constructor.
 */
function toType(settings: Settings<DynamicDateValueHelpUIType>): DynamicDateValueHelpUIType {
  return new DynamicDateValueHelpUIType(settings);
}
