import className from '../utils/className.ts';

export interface FilterJSON {
  filteredObjectId: string;
  filteredObjectName: string;
  filterType: string;
  /** True for a filter that keeps its values. */
  isReverse: boolean;
  isGlobalFilter: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: members of saved filters
  [member: string]: any;
}

/** A restriction of the chart to some members of a dimension. It keeps its values, or excludes them. */
export abstract class AbstractFilter {
  static readonly VALUE_TYPE = 'VALUE_FILTER_TYPE';
  static readonly NUMERIC_RANGE_TYPE = 'NUMERIC_RANGE_TYPE';
  static readonly DATE_RANGE_TYPE = 'DATE_RANGE_TYPE';

  static {
    className(this, 'kaw.viz.controls.common.filter.AbstractFilter');
  }

  /** The level whose members are filtered, where those of a hierarchy are. */
  hierarchyLevelId: string | null = null;

  private readonly _type: string;
  private readonly _objectId: string;
  private _objectName: string;
  private _isReverse = true;
  private _isGlobal = false;

  constructor(type: string, objectId: string, objectName: string) {
    this._type = type;
    this._objectId = objectId;
    this._objectName = objectName;
  }

  abstract clone(): AbstractFilter;

  getType(): string {
    return this._type;
  }

  /** Of a hierarchy it is what stands for the filtered level. */
  getFilteredObjectId(): string {
    return this._objectId;
  }

  id(): string {
    return this._objectId;
  }

  analysisObjectId(): string {
    return this._objectId;
  }

  getFilteredObjectName(): string {
    return this._objectName;
  }

  filterName(): string {
    return this._objectName;
  }

  /** The filtered object has another name now. */
  rename(name: string): void {
    this._objectName = name;
  }

  setReverseSelection(isReverse: boolean): void {
    this._isReverse = isReverse;
  }

  isReverseSelection(): boolean {
    return this._isReverse;
  }

  isExcluded(): boolean;
  isExcluded(isExcluded: boolean): void;
  isExcluded(isExcluded?: boolean) {
    if (isExcluded === undefined) {
      return !this._isReverse;
    }
    this._isReverse = !isExcluded;
    return undefined;
  }

  isGlobalFilter(): boolean;
  isGlobalFilter(isGlobal: boolean): this;
  isGlobalFilter(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._isGlobal;
    }
    [this._isGlobal] = given;
    return this;
  }

  isEmpty(): boolean {
    return false;
  }

  filterTitle(): string {
    return this._objectName;
  }

  filterContent(): string {
    return this._objectName;
  }

  toJSON(): FilterJSON {
    return {
      filteredObjectId: this._objectId,
      filteredObjectName: this._objectName,
      filterType: this._type,
      isReverse: this._isReverse,
      isGlobalFilter: this._isGlobal,
    };
  }

  /** Takes over what all filters have, and answers the filter. */
  protected _read({ isReverse, isGlobalFilter }: FilterJSON): this {
    this._isReverse = !!isReverse;
    this._isGlobal = !!isGlobalFilter;
    return this;
  }
}
export default AbstractFilter;
