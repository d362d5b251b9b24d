/*
 * Holds the two ends and the null flag that range filters share, and the texts that show them. A
 * subclass takes the ends from its own JSON fields and hands them to the shared reader, which sets
 * them and leaves the rest to the base class. The ends aren't compared with each other.
 */
import LangManager from '../managers/LangManager.ts';
import AbstractFilter, { type FilterJSON } from './AbstractFilter.ts';

/** Keeps what lies between two ends. Null is no end. */
export abstract class RangeFilter<Bound> extends AbstractFilter {
  private _min: Bound | null = null;
  private _max: Bound | null = null;
  private _excludesNull = false;

  getMin(): Bound | null {
    return this._min;
  }

  setMin(min: Bound | null): void {
    this._min = min;
  }

  getMax(): Bound | null {
    return this._max;
  }

  setMax(max: Bound | null): void {
    this._max = max;
  }

  isExcludeNull(): boolean {
    return this._excludesNull;
  }

  setExcludeNull(excludesNull: boolean): void {
    this._excludesNull = excludesNull;
  }

  /**
   * One end is enough to make a filter count; the null flag has no say.
   */
  override isEmpty(): boolean {
    return this._min === null && this._max === null;
  }

  override filterTitle(): string {
    return `${this.filterName()}(${LangManager.get('VIZ_COMMON_BETWEEN')})`;
  }

  override filterContent(): string {
    return `(${this._min}  -  ${this._max})`;
  }

  protected _readRange(json: FilterJSON, min: Bound | null, max: Bound | null): this {
    // Emptiness is tested against null alone, so an undefined end would make a filter without ends
    // look filled.
    this._min = min ?? null;
    this._max = max ?? null;
    this._excludesNull = !!json.excludeNull;
    return this._read(json);
  }
}
export default RangeFilter;
