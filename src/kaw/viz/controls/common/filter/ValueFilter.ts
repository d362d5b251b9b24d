/*
 * Holds the list of members that a filter keeps or excludes. The list is shared: the getters hand
 * out the array itself and an update adopts the caller's, so a later change on either side shows
 * on both. Saving also puts the live array into the JSON, and it is the reader that runs it
 * through Utils.clone, on which copies of a filter rely.
 */
import className from '../utils/className.ts';
import Utils from '../utils/Utils.ts';
import AbstractFilter, { type FilterJSON } from './AbstractFilter.ts';

/** What else the data can tell of a member. */
export interface MemberInfo {
  key?: unknown;
  equals?(other: unknown): boolean;
}

/** A member of the filtered dimension. */
export interface FilterValue {
  value: unknown;
  infoValue?: MemberInfo | null;
  key?: unknown;
}

/** Keeps or excludes chosen members. */
export class ValueFilter extends AbstractFilter {
  static {
    className(this, 'kaw.viz.controls.common.filter.ValueFilter');
  }

  private _values: FilterValue[] = [];

  constructor(objectId: string, objectName: string) {
    super(AbstractFilter.VALUE_TYPE, objectId, objectName);
  }

  static fromJSON(json: FilterJSON): ValueFilter {
    const filter = new ValueFilter(json.filteredObjectId, json.filteredObjectName)._read(json);
    filter._values = Utils.clone(json.filteredValues ?? []);
    filter.hierarchyLevelId = json.hierarchyLevelId ?? null;
    return filter;
  }

  getValues(): FilterValue[] {
    return this._values;
  }

  values(): FilterValue[] {
    return this._values;
  }

  override isEmpty(): boolean {
    return this._values.length === 0;
  }

  removeAllValues(): void {
    // Emptied in place, so whoever holds the array sees it empty as well.
    this._values.length = 0;
  }

  /** Answers how many there are now. */
  addValue(value: FilterValue): number {
    return this._values.push(value);
  }

  /**
   * Removes each entry that equals the given one in both key and value; the info isn't compared.
   * An entry with a key stays if the given one has none.
   */
  removeValue({ key, value }: FilterValue): void {
    const kept = this._values.filter((one) => one.key !== key || one.value !== value);
    // Clears the array and refills it, as assigning a new one would cut off those who hold it.
    this._values.splice(0, Number.POSITIVE_INFINITY, ...kept);
  }

  updateValues(values: FilterValue[]): FilterValue[] {
    this._values = values;
    return values;
  }

  override filterTitle(): string {
    return `${this.filterName()} (${this._values.length})`;
  }

  override filterContent(): string {
    return this._values.map(({ value }) => value).join(', ');
  }

  /**
   * Without a level the JSON gets no such field, since spreading null adds nothing.
   */
  override toJSON(): FilterJSON {
    return {
      ...super.toJSON(),
      filteredValues: this._values,
      ...(this.hierarchyLevelId && { hierarchyLevelId: this.hierarchyLevelId }),
    };
  }

  override clone(): ValueFilter {
    return ValueFilter.fromJSON(this.toJSON());
  }
}
export default ValueFilter;
