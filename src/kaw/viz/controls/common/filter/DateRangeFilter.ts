/*
 * Keeps dates between two ends that are held as text however they arrive: the setters and the JSON
 * reader pass each end through the same conversion, so a Date and its ISO text end up alike.
 * Saving writes the ends as they are held, and a copy is made by saving and reading back.
 */
import className from '../utils/className.ts';
import AbstractFilter, { type FilterJSON } from './AbstractFilter.ts';
import RangeFilter from './RangeFilter.ts';

/** Its dates are saved as ISO texts, which is also how they are shown. */
export class DateRangeFilter extends RangeFilter<string> {
  static {
    className(this, 'kaw.viz.controls.common.filter.DateRangeFilter');
  }

  constructor(objectId: string, objectName: string) {
    super(AbstractFilter.DATE_RANGE_TYPE, objectId, objectName);
  }

  static fromJSON(json: FilterJSON): DateRangeFilter {
    return new DateRangeFilter(json.filteredObjectId, json.filteredObjectName)._readRange(
      json,
      toText(json.minDate),
      toText(json.maxDate),
    );
  }

  override setMin(min: string | Date | null): void {
    super.setMin(toText(min));
  }

  override setMax(max: string | Date | null): void {
    super.setMax(toText(max));
  }

  override toJSON(): FilterJSON {
    return {
      ...super.toJSON(),
      minDate: this.getMin(),
      maxDate: this.getMax(),
      excludeNull: this.isExcludeNull(),
    };
  }

  override clone(): DateRangeFilter {
    return DateRangeFilter.fromJSON(this.toJSON());
  }
}
export default DateRangeFilter;

function toText(date: string | Date | null | undefined): string | null {
  // An invalid Date throws a RangeError here, while text is taken without a check. Undefined turns
  // into null, which means no end.
  return date instanceof Date ? date.toISOString() : (date ?? null);
}
