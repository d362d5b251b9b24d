/** The formatters that write key figures in short, and the one that reads periods. */
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import { NumberFormat } from '../../ui/core/format/NumberFormat.ts';

type Count = number | string;

export interface ShortNumberSettings {
  NumberOfFractionalDigits?: Count;
  percentageAvailable?: boolean;
  /** For a card that binds no target. */
  manifestTarget?: Count;
}

export interface ScaleSettings {
  numberOfFractionalDigits?: Count;
  /** The number whose scale is used. */
  scaleFactor?: Count;
  style?: 'short' | 'long' | 'standard';
}

/** The month, from 0, and the day on which the nth period of a year begins. Weeks count from 1 January. */
const PERIOD_STARTS = new Map<string, (n: number) => [number, number]>([
  ['yearmonth', (n) => [n - 1, 1]],
  ['yearquarter', (n) => [3 * (n - 1), 1]],
  ['yearweek', (n) => [0, 1 + 7 * (n - 1)]],
]);

const kpiTexts = {
  /** The number without its scale; or only the scale, which a header shows as the unit. */
  formatShortNumber(value: unknown, settings?: ShortNumberSettings, scaleOnly = false): string {
    const options = shortOptions(settings?.NumberOfFractionalDigits, value);
    const format = NumberFormat.getFloatInstance({ ...options, showScale: false });
    if (scaleOnly) {
      return `${format.getScale() ?? ''}${settings?.percentageAvailable ? '%' : ''}`;
    }
    // a binding asks before its data has come
    return Number.isNaN(Number(value)) ? '' : format.format(Number(value));
  },

  /** In the scale of the value, unless that is 0. */
  formatTargetValue(value: unknown, target: unknown, settings: ShortNumberSettings = {}) {
    if (Number.isNaN(Number(value))) {
      return '';
    }
    const shown = target || settings.manifestTarget;
    const options = shortOptions(decimalsOf(settings), Number(value) === 0 ? target : value);
    return shown ? NumberFormat.getFloatInstance(options).format(Number(shown)) : undefined;
  },

  formatDeviationPercent(value: unknown, target: unknown, settings: ShortNumberSettings = {}) {
    if (Number.isNaN(Number(value))) {
      return '';
    }
    const goal = Number(target || settings.manifestTarget);
    const format = NumberFormat.getPercentInstance(shortOptions(decimalsOf(settings)));
    return goal ? format.format((Number(value) - goal) / goal) : undefined;
  },

  /** The text in brackets is the last argument. */
  formatCurrencyValue(
    { numberOfFractionalDigits, scaleFactor }: ScaleSettings,
    hasBrackets: boolean,
    value: unknown,
    currency?: string,
    ...rest: unknown[]
  ): string {
    const options = { ...shortOptions(numberOfFractionalDigits, scaleFactor), showMeasure: true };
    const text = NumberFormat.getCurrencyInstance(options).format(Number(value), currency);
    return hasBrackets ? `${text} (${[currency, ...rest].at(-1)})` : text;
  },

  /** A number among the parts stands for the value of that index. Without settings, values stay as they are. */
  formatNumbersInPattern(
    settings: ScaleSettings | null | undefined,
    parts: (string | number)[] | null | undefined,
    ...values: unknown[]
  ): string {
    const format =
      settings &&
      NumberFormat.getFloatInstance({
        ...settings,
        ...shortOptions(settings.numberOfFractionalDigits || 0, settings.scaleFactor),
        style: settings.style || 'short',
      });
    const texts = values.map((value) => {
      const number = Number.parseFloat(String(value));
      return format && !Number.isNaN(number) ? format.format(number) : value;
    });
    return (parts ?? []).map((part) => (typeof part === 'number' ? texts[part] : part)).join('');
  },

  /** The start, in universal time, of a period such as "202703". The settings are the last argument. */
  parsePeriodDate(value: unknown, ...rest: [...unknown[], { propertyType?: string }]) {
    const { propertyType = '' } = rest.at(-1) as { propertyType?: string };
    const text = String(value);
    const [year, n] = [text.slice(0, 4), text.slice(4)].map((part) => Number.parseInt(part, 10));
    const start = PERIOD_STARTS.get(propertyType)?.(n);

    return start && ZT5Date.getInstance(Date.UTC(year, ...start));
  },
};

export default kpiTexts;

function shortOptions(decimals: Count | undefined, reference?: unknown) {
  const [digits, shortRefNumber] = [decimals, reference].map((given) =>
    Number.isNaN(Number(given ?? NaN)) ? undefined : Number(given),
  );
  return {
    style: 'short',
    showScale: true,
    ...(digits === undefined ? {} : { minFractionDigits: digits, maxFractionDigits: digits }),
    ...(shortRefNumber === undefined ? {} : { shortRefNumber }),
  } as const;
}

/** Those of a target and a deviation: from none to two. */
function decimalsOf({ NumberOfFractionalDigits }: ShortNumberSettings): number {
  return Math.min(Math.max(Number(NumberOfFractionalDigits) || 0, 0), 2);
}
