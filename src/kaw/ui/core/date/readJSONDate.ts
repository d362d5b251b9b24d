const JSON_DATE = /^\/Date\((-?\d+)([+-]\d{1,4})?\)\/$/i;

/**
 * The moment, in milliseconds, of a text as "/Date(1700000000000)/". Where that ends in an offset, as "+0060", it tells
 * the time of a clock that is so many minutes ahead of universal time.
 */
function readJSONDate(text: string): number | undefined {
  const [, time, minutes = 0] = JSON_DATE.exec(text) ?? [];
  return time ? Number(time) - Number(minutes) * 60_000 : undefined;
}

export default readJSONDate;
