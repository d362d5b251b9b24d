/*
 * Joins what is known of a data point into one array of rows, dimensions before measures. The
 * context and the two special measures are properties of the array itself, so a copy made with
 * map, filter or spread loses them.
 */
import type { DetailRow, DetailRows } from '../tooltip/types.ts';

type Fields =
  | readonly { key: string | number | null; value: unknown; text?: string }[]
  | Readonly<Record<string, unknown>>;

/** What is known of one data point. */
export interface PointRecord {
  dimension?: Fields | null;
  measure?: Fields | null;
  context?: DetailRows['_context'];
  timeMeasure?: number;
  shareMeasure?: number;
}

function readDetailRows({ dimension, measure, context, ...places }: PointRecord): DetailRows {
  return Object.assign([...rowsOf('dimension', dimension), ...rowsOf('measure', measure)], {
    _context: context,
    timeMeasure: places.timeMeasure,
    shareMeasure: places.shareMeasure,
  });
}

function rowsOf(type: DetailRow['type'], fields: Fields | null | undefined): DetailRow[] {
  // A list entry with key 7, value 3.14 and text "3.1" becomes the row 7 with "3.1"; without a
  // text the raw value stands. Absent fields give no rows.
  const entries: [string, unknown][] = Array.isArray(fields)
    ? fields.map(({ key, value, text }) => [String(key), text ?? value])
    : Object.entries(fields ?? {});
  return entries.map(([name, value]) => ({ type, id: name, name, value }));
}

export default readDetailRows;
