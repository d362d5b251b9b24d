/** A criterion for the order of a list, which may also group its entries. */
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Context } from './Context.ts';
import compareValues from './compareValues.ts';
import type { ModelData } from './Model.ts';

export interface Group {
  /** Entries with the same key belong to one group. Those of one day may have a `Date` each. */
  key: ModelData;
  [member: string]: unknown;
}

/** Answers the group of an entry: its key, or a record with the key. */
export type GroupFunction = (context: Context) => unknown;
export type SortComparator = (a: ModelData, b: ModelData) => number;

export class Sorter extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.Sorter');
  }

  declare sPath: string;
  declare bDescending: boolean;
  declare fnGroup: GroupFunction | undefined;
  declare fnCompare: SortComparator | undefined;

  /** With `true` as group function, entries with the same value at the path form a group. */
  constructor(
    path: string,
    descending = false,
    group?: GroupFunction | boolean | null,
    comparator?: SortComparator | null,
  ) {
    super();
    this.sPath = path;
    this.bDescending = !!descending;
    this.fnCompare = comparator ?? undefined;
    this.fnGroup =
      typeof group === 'function'
        ? group
        : group
          ? (context) => context.getProperty(this.sPath)
          : undefined;
  }

  /** Absent values come last; values that cannot be compared stay as they are. */
  static defaultComparator(a: unknown, b: unknown): number {
    const aIsAbsent = a === null || a === undefined;
    const bIsAbsent = b === null || b === undefined;
    return aIsAbsent || bIsAbsent
      ? Number(aIsAbsent) - Number(bIsAbsent)
      : compareValues(a, b) || 0;
  }

  getPath(): string {
    return this.sPath;
  }

  isDescending(): boolean {
    return this.bDescending;
  }

  getGroupFunction(): GroupFunction | undefined {
    return this.fnGroup;
  }

  getComparator(): SortComparator | undefined {
    return this.fnCompare;
  }

  getGroup(context: Context): Group {
    const group = this.fnGroup?.(context);
    return group !== null && typeof group === 'object' && 'key' in group
      ? (group as Group)
      : { key: group };
  }
}
export default Sorter;
