import type CalendarWeekNumbering from '../base/i18n/date/CalendarWeekNumbering.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import type { UniversalDate } from '../ui/core/date/UniversalDate.ts';
import { Element } from '../ui/core/Element.ts';
import type { DynamicDateFormat } from './DynamicDateFormat.ts';
import type { DynamicDateRange } from './DynamicDateRange.ts';
import type { DynamicDateValueHelpUIType } from './DynamicDateValueHelpUIType.ts';
import type { DynamicDateValue } from './dynamicDate/dynamicDateKeys.ts';
import optionGroups from './dynamicDate/optionGroups.ts';
import './library.ts';

/**
 * One way of naming a day or a period. An option keeps nothing of a control: the controls of its
 * parameters are with the range that shows them.
 */
export abstract class DynamicDateOption extends Element {
  static {
    declareClass(this, 'kaw.m.DynamicDateOption', {
      metadata: { abstract: true, library: 'kaw.m', properties: { key: { type: 'string' } } },
    });
  }

  constructor(...args: Arguments<DynamicDateOption>) {
    super(...args);
  }

  abstract format(
    value: DynamicDateValue,
    formatter: DynamicDateFormat,
    keepsCount?: boolean,
  ): string;
  abstract parse(text: string, formatter: DynamicDateFormat): DynamicDateValue | undefined;
  /** The start and the end, or the one boundary of an open range. */
  abstract toDates(
    value: DynamicDateValue,
    numbering?: CalendarWeekNumbering | null,
  ): UniversalDate[];

  getText(_range: DynamicDateRange): string {
    return this.getKey();
  }

  /** A new list. An option without parameters applies as soon as it is pressed. */
  getValueHelpUITypes(_range?: DynamicDateRange): DynamicDateValueHelpUIType[] {
    return [];
  }

  /** The number or the name of a group; 0 comes before the standard ones. */
  getGroup(): number | string {
    return 0;
  }

  getGroupHeader(): string {
    return optionGroups.getHeader(this.getGroup());
  }

  /** Whether the dates follow the text of a value. */
  enhanceFormattedValue(): boolean {
    return false;
  }

  /** The controls of the value help with their labels. They tell `onChange` of the user's changes. */
  createValueHelpUI(
    range: DynamicDateRange,
    onChange: (option: DynamicDateOption) => void,
  ): Control[] {
    const { page, parameters } = kaw.ui.requireSync('kaw/m/dynamicDate/createValueHelp')({
      range,
      key: this.getKey(),
      types: this._getPageTypes(range),
      value: this._getOwnValue(range),
      onChange: () => onChange(this),
    });
    range._parameters.set(this.getKey(), parameters);
    return page;
  }

  validateValueHelpUI(range: DynamicDateRange): boolean {
    return this._getParameters(range).every(
      (parameter) => parameter.isValid?.() ?? !!parameter.read(),
    );
  }

  /** Null while a choice is missing. */
  getValueHelpOutput(range: DynamicDateRange): DynamicDateValue | null {
    const readings = this._getParameters(range).map((parameter) => parameter.read());
    const values = readings.flatMap((reading) => reading ?? []);
    return readings.every(Boolean) ? { operator: this.getKey(), values } : null;
  }

  /** Brings the value help in line with what is chosen in it. */
  alignValueHelpUI(_range: DynamicDateRange): void {}

  _getPageTypes(range: DynamicDateRange): DynamicDateValueHelpUIType[] {
    return this.getValueHelpUITypes(range);
  }

  /** The value of the range, where the value help is to begin with it. */
  _getOwnValue(range: DynamicDateRange): DynamicDateValue | null {
    const value = range.getValue();
    return value?.operator === this.getKey() ? value : null;
  }

  _getParameters(range: DynamicDateRange) {
    return range._parameters.get(this.getKey()) ?? [];
  }
}
export default DynamicDateOption;
