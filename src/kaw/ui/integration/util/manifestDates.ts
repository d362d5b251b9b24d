/** Dynamic dates as manifests and models write them: JSON, with options in any case, as "lastDays". */
import fieldDates from '../../../m/datePicker/fieldDates.ts';
import dynamicDateKeys, {
  type DynamicDateValue,
  type ValueKind,
} from '../../../m/dynamicDate/dynamicDateKeys.ts';
import readDate from '../../core/date/readDate.ts';
import { DayDate } from '../../unified/DayDate.ts';
import cardLog from './cardLog.ts';

export interface ManifestDate {
  option: string;
  /** Days as "2024-12-31", moments as texts by ISO 8601, counts as numbers. */
  values: (string | number)[];
}

const manifestDates = {
  /** Null for an empty value, and for one that is logged since it doesn't fit its option. */
  read(option: unknown, given: unknown): DynamicDateValue | null {
    const operator = String(option ?? '').toUpperCase();
    const entries: unknown[] = Array.isArray(given) ? given : [];
    const kinds = dynamicDateKeys.kindsOf(operator);
    if (!operator || (kinds.length > 0 && entries.every(isEmpty))) {
      return null;
    }
    const values = kinds.flatMap((kind, index) => readEntry(entries[index], kind) ?? []);
    if (!dynamicDateKeys.isStandard(operator) || values.length < kinds.length) {
      cardLog.error(`The date value of the option '${option}' is not valid.`);
      return null;
    }
    return { operator, values };
  },

  write({ operator, values }: DynamicDateValue, option: string): ManifestDate {
    const isDay = dynamicDateKeys.kindsOf(operator)[0] === 'date';
    const writeDate = (date: Date) => (isDay ? manifestDates.writeDay(date) : date.toISOString());
    return {
      option,
      values: values.map((entry) => (fieldDates.isDate(entry) ? writeDate(entry) : entry)),
    };
  },

  /** The day in the configured zone. */
  writeDay(date: Date): string {
    return DayDate.fromLocalJSDate(date)
      .toKey()
      .replace(/(\d\d)(\d\d)$/, '-$1-$2');
  },
};

export default manifestDates;

function isEmpty(entry: unknown): boolean {
  return entry === undefined || entry === null || entry === '';
}

function readEntry(entry: unknown, kind: ValueKind): Date | number | undefined {
  if (isEmpty(entry)) {
    return undefined;
  }
  if (kind !== 'date' && kind !== 'datetime') {
    return Number.isInteger(Number(entry)) ? Number(entry) : undefined;
  }
  const isInstant = fieldDates.isDate(entry) || typeof entry === 'number';
  const date = readDate(isInstant ? entry : String(entry));
  return DayDate.fromUTCDate(date).isSupported() ? date : undefined;
}
