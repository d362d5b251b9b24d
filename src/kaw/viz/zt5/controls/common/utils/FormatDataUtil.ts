import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import readDate from '../../../../../ui/core/date/readDate.ts';
import Format from '../../../../api/env/Format.ts';
import FormatManager from '../../../../framework/common/format/FormatManager.ts';
import ObjectUtils from '../../../../framework/common/util/ObjectUtils.ts';

/** One field of a data point. */
export interface PointEntry {
  id?: string;
  type?: string;
  value?: unknown;
  /** A measure as the data had it, where that was a text. */
  strValue?: string;
  formatString?: string;
  unit?: string;
  dataName?: unknown;
  /** For a value that is a share too. */
  bothValue?: { value?: unknown; percentage?: number; primaryKey?: string };
}

export interface PointEntries extends Array<PointEntry> {
  /** The place, among the measures, of the one that is a time. */
  timeMeasure?: number;
  /** The places of the dimensions that are times. */
  timeDimensions?: number[];
}

export interface PointData {
  val?: PointEntries | null;
  isTimeSeries?: boolean;
}

/** A list has the pattern of values and then that of shares, as for the chart's own tooltips. */
type Pattern = string | string[] | { formatPattern?: string; dataUnit?: string };

export interface PointFormat {
  /** One for all measures, or one for each by its id. */
  formatString?: Pattern | Record<string, Pattern> | null;
  chartType?: string;
}

const SHARE = '0.00%';

/** Formats the values of a data point for a popover or a tooltip. */
const FormatDataUtil = {
  /** A copy; the data itself where it has no values. */
  formatData(
    { data, timeTooltipData }: { data: PointData; timeTooltipData?: PointEntry[] },
    { formatString, chartType }: PointFormat,
  ): PointData {
    if (!data.val?.length) {
      return data;
    }
    const copy = ObjectUtils.clone({ ...data, val: data.val });
    const general = isPattern(formatString) ? formatString : undefined;
    const byId = new Map<unknown, Pattern>(general ? [] : Object.entries(formatString ?? {}));

    const stamp = copy.val.filter(isMeasure)[copy.val.timeMeasure ?? -1];

    toDate(stamp);
    if (timeTooltipData && chartType?.includes('time')) {
      presentTimes(copy, timeTooltipData, byId);
    }
    copy.val.forEach((entry, place) => {
      if (isMeasure(entry)) {
        const pattern =
          byId.get(entry.id) ||
          (entry === stamp ? stampPattern(entry) : general || entry.formatString);
        formatEntry(entry, pattern, !copy.val.timeDimensions?.includes(place));
      }
    });
    return copy;
  },
};

export default FormatDataUtil;

function isPattern(format: unknown): format is Pattern {
  return isPlainObject(format)
    ? !!(format.formatPattern || format.dataUnit)
    : typeof format === 'string' || Array.isArray(format);
}

function isMeasure({ type }: PointEntry): boolean {
  return type?.toLowerCase() === 'measure';
}

/** The format of all measures is one of numbers. */
function stampPattern({ formatString }: PointEntry): string {
  return formatString || FormatManager.DEFAULT_FORMAT_DATE_TIME;
}

function codeOf(pattern: Pattern | undefined, isShare = false): string | undefined {
  if (Array.isArray(pattern)) {
    return isShare ? (pattern[1] ?? SHARE) : pattern[0];
  }
  return typeof pattern === 'object' ? pattern.formatPattern : pattern;
}

function toDate(entry: PointEntry | undefined): void {
  if (entry) {
    entry.value = readDate(entry.value as number | string);
  }
}

/** Times that have a format are formatted like measures; else the chart's own texts stand in. */
function presentTimes(
  data: PointData & { val: PointEntries },
  ofChart: PointEntry[],
  byId: Map<unknown, Pattern>,
): void {
  const { val } = data;
  const times = (val.timeDimensions ?? []).map((place) => val[place]);

  if (times.some(({ id }) => codeOf(byId.get(id)))) {
    for (const entry of times) {
      entry.type = 'measure';
      toDate(entry);
    }
  } else {
    data.isTimeSeries = true;
    data.val = ObjectUtils.clone(ofChart).map((entry, place) =>
      val[place]?.dataName ? { ...entry, dataName: val[place].dataName } : entry,
    );
  }
}

function formatEntry(entry: PointEntry, pattern: Pattern | undefined, takesUnit: boolean): void {
  const isShare = entry.bothValue?.primaryKey === 'percentage';
  const value = isShare ? entry.bothValue?.percentage : entry.strValue || entry.value;

  entry.value = Format.format(value, isShare && !pattern ? SHARE : codeOf(pattern, isShare));
  if (takesUnit && typeof pattern === 'object' && 'dataUnit' in pattern && pattern.dataUnit) {
    entry.unit = pattern.dataUnit;
  }
}
