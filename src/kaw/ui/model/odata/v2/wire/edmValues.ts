/** The values of properties as payloads write them, and as the model holds them. */
import deepEqual from '../../../../../base/util/deepEqual.ts';
import readJSONDate from '../../../../core/date/readJSONDate.ts';
import type { ModelData } from '../../../Model.ts';
import ODataUtils from '../../ODataUtils.ts';

/** Milliseconds since midnight. */
export interface Time {
  __edmType: 'Edm.Time';
  ms: number;
}

const ISO_DATE = /^-?\d{4,}-\d\d-\d\dT[\d:.]+(Z|[-+]\d\d:?\d\d)?$/;
const DURATION = /^P(?:(\d+)D)?(?:T(?:(\d+)H)?(?:(\d+)M)?(?:(\d+(?:\.\d+)?)S)?)?$/;
/** Of these an empty text is a value; for all others it is none. */
const TEXTS = /^Edm\.(?:String|Binary)$/;
const NUMBERS = /^Edm\.(?:Byte|SByte|Int16|Int32|Double|Single|Float)$/;

const edmValues = {
  isConverted(type: string): boolean {
    return /^Edm\.(DateTime|DateTimeOffset|Time)$/.test(type);
  },

  /** A value of JSON. What is no value of the type stays as it is. */
  read(value: unknown, type: string): ModelData {
    if (typeof value !== 'string') {
      return value;
    }
    return type === 'Edm.Time' ? readTime(value) : readDate(value);
  },

  /** A value for JSON. */
  write(value: unknown, type?: string): ModelData {
    if (value instanceof Date) {
      return `/Date(${value.getTime()}${type === 'Edm.DateTimeOffset' ? '+0000' : ''})/`;
    }
    return isTime(value) ? writeTime(value) : value;
  },

  /** What a control knows by a text alone, such as the key of a choice. What is no value of the type stays. */
  fromControl(value: unknown, type: string): unknown {
    if (typeof value !== 'string') {
      return value;
    }
    if (!value.trim() && !TEXTS.test(type)) {
      return null;
    }
    if (type === 'Edm.Boolean') {
      return /^(true|false)$/i.test(value) ? value.toLowerCase() === 'true' : value;
    }
    const number = NUMBERS.test(type) ? Number(value) : Number.NaN;
    return Number.isNaN(number) ? value : number;
  },

  /**
   * Long numbers are texts, of which services write "5" as "5.00". Dates are of a class of their own
   * where a field has entered them.
   */
  isSame(a: unknown, b: unknown, type?: string): boolean {
    if (a instanceof Date && b instanceof Date) {
      return a.getTime() === b.getTime();
    }
    const isNumber = type === 'Edm.Decimal' || type === 'Edm.Int64';
    return deepEqual(a, b) || (isNumber && ODataUtils.getComparator(type)(a, b) === 0);
  },

  /** The text of an XML element. */
  readText(text: string, type: string | null): unknown {
    if (NUMBERS.test(type ?? '')) {
      return Number(text.replace('INF', 'Infinity'));
    }
    if (type === 'Edm.Boolean') {
      return text === 'true' || text === '1';
    }
    return type && edmValues.isConverted(type) ? edmValues.read(text, type) : text;
  },

  writeText(value: unknown, type?: string): string {
    if (value instanceof Date) {
      const text = value.toISOString();
      return type === 'Edm.DateTimeOffset' ? text : text.slice(0, -1);
    }
    return isTime(value) ? writeTime(value) : String(value);
  },
};
export default edmValues;

function isTime(value: ModelData): value is Time {
  return value !== null && typeof value === 'object' && typeof value.ms === 'number';
}

function readDate(text: string): Date | string {
  const time = readJSONDate(text);
  if (time !== undefined) {
    return new Date(time);
  }
  const [iso, zone] = ISO_DATE.exec(text) ?? [];
  const date = new Date(iso ? iso + (zone ? '' : 'Z') : Number.NaN);
  return Number.isNaN(date.getTime()) ? text : date;
}

function readTime(text: string): Time | string {
  const parts = DURATION.exec(text);
  if (!parts) {
    return text;
  }
  const [days, hours, minutes, seconds] = parts.slice(1).map((part) => Number(part ?? 0));
  const ms = Math.round((((days * 24 + hours) * 60 + minutes) * 60 + seconds) * 1000);
  return { __edmType: 'Edm.Time', ms };
}

function writeTime({ ms }: Time): string {
  const seconds = Math.floor(ms / 1000);
  const fraction = ms % 1000 ? `.${String(ms % 1000).padStart(3, '0')}` : '';
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const pad = (value: number) => String(value).padStart(2, '0');
  return `PT${pad(hours)}H${pad(minutes)}M${pad(seconds % 60)}${fraction}S`;
}
