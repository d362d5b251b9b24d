/** The options of dynamic dates by their keys, and what can be asked of them without a control. */
import type CalendarWeekNumbering from '../base/i18n/date/CalendarWeekNumbering.ts';
import Log from '../base/Log.ts';
import type { UniversalDate } from '../ui/core/date/UniversalDate.ts';
import type { DynamicDateFormat } from './DynamicDateFormat.ts';
import type { DynamicDateOption } from './DynamicDateOption.ts';
import dynamicDateKeys, { type DynamicDateValue } from './dynamicDate/dynamicDateKeys.ts';
import { StandardDynamicDateOption } from './StandardDynamicDateOption.ts';

export type { DynamicDateValue };

/** A standard option enters when it is first asked for. All controls share it. */
const options = new Map<string, DynamicDateOption>();

const DynamicDateUtil = {
  getStandardKeys: dynamicDateKeys.getAll,

  addOption(option: DynamicDateOption): void {
    options.set(option.getKey(), option);
  },

  getOption(key: string): DynamicDateOption | undefined {
    if (!options.has(key) && dynamicDateKeys.isStandard(key)) {
      options.set(key, new StandardDynamicDateOption({ key }));
    }
    return options.get(key);
  },

  /** All readings of a text: by the options of applications first, then in the order of the standard keys. */
  parse(text: string, formatter: DynamicDateFormat, keys?: string[]): DynamicDateValue[] {
    const wanted = [...new Set(keys ?? [...options.keys(), ...dynamicDateKeys.getAll()])];
    wanted.sort(
      (one, other) => dynamicDateKeys.positionOf(one) - dynamicDateKeys.positionOf(other),
    );
    return DynamicDateUtil._parseBy(
      text,
      formatter,
      wanted.flatMap((key) => DynamicDateUtil.getOption(key) ?? []),
    );
  },

  /**
   * The start and the end of what a value stands for at this moment; of FROM, TO and their twins with a
   * time, the one boundary. None for an operator that is no option.
   */
  toDates(value: DynamicDateValue, numbering?: CalendarWeekNumbering | null): UniversalDate[] {
    return DynamicDateUtil.getOption(value.operator)?.toDates(value, numbering) ?? [];
  },

  _parseBy(
    text: string,
    formatter: DynamicDateFormat,
    readers: DynamicDateOption[],
  ): DynamicDateValue[] {
    if (typeof text !== 'string') {
      Log.error('DynamicDateFormat can only parse a String.');
      return [];
    }
    return readers.flatMap((option) => {
      const reading = option.parse(text.trim(), formatter);
      return reading ? { ...reading, operator: option.getKey() } : [];
    });
  },
};

export default DynamicDateUtil;
