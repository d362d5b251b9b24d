/** The options that a dynamic date range offers: which they are, how they are listed, and which stand in for others. */
import type { DynamicDateOption } from '../DynamicDateOption.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import DynamicDateUtil from '../DynamicDateUtil.ts';
import dynamicDateKeys, { type DynamicDateValue } from './dynamicDateKeys.ts';
import optionGroups from './optionGroups.ts';

/** A count of days, and the option that says the same. */
const ONE_DAY = [
  { counted: 'LASTDAYS', count: 1, named: 'YESTERDAY' },
  { counted: 'NEXTDAYS', count: 1, named: 'TOMORROW' },
  { counted: 'LASTDAYS', count: 0, named: 'TODAY' },
  { counted: 'NEXTDAYS', count: 0, named: 'TODAY' },
];

export class OfferedOptions {
  /** By the names of their groups. Groups of the application's own follow the standard ones in this order. */
  readonly customHeaders = new Map<string, string>();
  private readonly range: DynamicDateRange;

  constructor(range: DynamicDateRange) {
    this.range = range;
  }

  getAll(): DynamicDateOption[] {
    const standard = this.range
      .getStandardOptions()
      .flatMap((key) => DynamicDateUtil.getOption(key) ?? []);
    return [...standard, ...this.range.getCustomOptions()];
  }

  find(key: string): DynamicDateOption | undefined {
    return this.range.getStandardOptions().includes(key)
      ? DynamicDateUtil.getOption(key)
      : this.range.getCustomOptions().find((option) => option.getKey() === key);
  }

  /** By group and key, with headers as texts. Folded, the first that counts units stands for its direction. */
  list(options: DynamicDateOption[], fold: boolean): (DynamicDateOption | string)[] {
    const groups = [...optionGroups.NAMES, ...this.customHeaders.keys()];
    const numberOf = (group: number | string) =>
      typeof group === 'number' ? group : groups.indexOf(group) + 1;
    const sorted = options.toSorted(
      (one, other) =>
        numberOf(one.getGroup()) - numberOf(other.getGroup()) ||
        dynamicDateKeys.positionOf(one.getKey()) - dynamicDateKeys.positionOf(other.getKey()),
    );

    const directions = new Set<string>();
    const entries = new Set<DynamicDateOption | string>();
    for (const option of sorted) {
      const direction = fold && dynamicDateKeys.toPeriod(option.getKey())?.direction;
      if (direction && directions.has(direction)) {
        continue;
      }
      directions.add(direction || '');
      const custom = this.customHeaders.get(groups[numberOf(option.getGroup()) - 1]);
      const header = this.range.getEnableGroupHeaders() && (custom ?? option.getGroupHeader());
      if (header) {
        entries.add(header);
      }
      entries.add(option);
    }
    return [...entries];
  }

  /** The last 1 day becomes yesterday, and so on, where that is offered. */
  toNamedDay(value: DynamicDateValue): DynamicDateValue {
    const { operator, values } = value;
    const row = ONE_DAY.find(
      ({ counted, count }) => counted === operator && count === Number(values[0]),
    );
    return row && this.find(row.named) ? { operator: row.named, values: [] } : value;
  }

  /** The reverse, where only the count is offered. */
  toCountedDay(value: DynamicDateValue): DynamicDateValue {
    const row = ONE_DAY.find(({ named, count }) => named === value.operator && count === 1);
    return row && !this.find(row.named) && this.find(row.counted)
      ? { operator: row.counted, values: [1] }
      : value;
  }
}

export default OfferedOptions;
