/** Binds an aggregation to a list of entries, for each of which it hands out a context. */
import diff, { type DiffStep } from '../../base/util/array/diff.ts';
import { declareClass } from '../base/declareClass.ts';
import type { EventHandler } from '../base/EventProvider.ts';
import asList from './asList.ts';
import { Binding, type BindingParameters } from './Binding.ts';
import ChangeReason from './ChangeReason.ts';
import type { Context } from './Context.ts';
import type { Filter } from './Filter.ts';
import type FilterType from './FilterType.ts';
import type { Filters, MaybeContext, Model, Sorters } from './Model.ts';
import type { Group, Sorter } from './Sorter.ts';
import type { FilterNode } from './toFilterTree.ts';

/** Contexts with what the control wants to know about them. */
export type ContextList = Context[] & {
  /** How the contexts differ from those handed out before, from front to back. */
  diff?: DiffStep[];
  /** More is on its way. */
  dataRequested?: boolean;
  bExpectMore?: boolean;
};

export interface ChangeDetectionConfig {
  /** An entry that takes the place of another is no difference: its child is used again. */
  replace?: boolean;
  symbol?: unknown;
}

export type EntryKey = string | ((context: Context) => string);

export abstract class ListBinding extends Binding {
  static {
    declareClass(this, 'kaw.ui.model.ListBinding', { metadata: { abstract: true } });
  }

  declare aSorters: Sorter[];
  declare aFilters: Filter[];
  declare aApplicationFilters: Filter[];
  declare oCombinedFilter: Filter | null | undefined;

  declare bUseExtendedChangeDetection: boolean;
  /** Changes inside an entry count, because nobody else brings them to its child. */
  declare bDetectUpdates: boolean;
  declare _entryKey: EntryKey | undefined;
  declare _changeDetectionConfig: ChangeDetectionConfig | undefined;

  /** The window that was asked for last. */
  declare iLastStartIndex: number | undefined;
  declare iLastLength: number | undefined;
  declare iLastThreshold: number | undefined;
  declare bKeepCurrent: boolean | undefined;
  /** Whether the children were grouped at their last update; the aggregation's own note. */
  declare bWasGrouped: boolean | undefined;

  constructor(
    model: Model,
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ) {
    super(model, path, context, parameters);
    this.aSorters = asList(sorters);
    this.aFilters = [];
    this.aApplicationFilters = asList(filters);
    this.oCombinedFilter = null;
    this.bUseExtendedChangeDetection = false;
    this.bDetectUpdates = true;
  }

  /** The contexts known for the range; missing ones are requested. */
  abstract getContexts(
    startIndex?: number,
    length?: number,
    threshold?: number,
    keepCurrent?: boolean,
  ): ContextList;

  /** Replaces the filters of one kind. */
  abstract filter(filters?: Filters, filterType?: FilterType): this;
  abstract sort(sorters?: Sorters): this;

  /**
   * Tells that a user asks for more entries. Some bindings don't ask a server again by themselves after
   * it has failed.
   */
  allowRetry(): void {}

  /** Whether entries may be missing, since the last read of them has failed. */
  isMissing(): boolean {
    return false;
  }

  /** The user opens the list, or types for it: what is missing is asked for once more. */
  retry(): void {
    if (this.isMissing() && !this.isReading() && !this.isSuspended()) {
      this.allowRetry();
      this._fireChange({ reason: ChangeReason.Change });
    }
  }

  getLength(): number {
    return 0;
  }

  isLengthFinal(): boolean {
    return true;
  }

  /** The different values at the path, where the binding knows them all. */
  getDistinctValues(_path: string): unknown[] | null {
    return null;
  }

  /** The combined filter as an expression tree. */
  getFilterInfo(includeOrigin?: boolean): FilterNode | null {
    return this.oCombinedFilter?.getAST(includeOrigin) ?? null;
  }

  // entries

  /** What `findEntry` needs to know of the present entries once they have changed. */
  getEntries(): unknown {
    return undefined;
  }

  /**
   * The place among the present contexts of the entry for which a context stood; -1 when it is gone.
   * `_before` are the entries of that time.
   */
  findEntry(context: Context, contexts: Context[], _before?: unknown): number {
    const path = context.getPath();
    return contexts.findIndex((present) => present === context || present.getPath() === path);
  }

  /** Whether entries are on their way that may take the place of the present ones. */
  isReading(): boolean {
    return false;
  }

  /** Whether an entry that is not among the present ones may come again with those that are on their way. */
  isAwaited(_context: Context): boolean {
    return false;
  }

  /** Whether a new entry stands behind all others, also behind those that are awaited. */
  isLast(_context: Context): boolean {
    return false;
  }

  /**
   * Whether the present entries have come without one that is still shown, and that nobody here has deleted. `_before`
   * are the entries of when it came into view.
   */
  hasLost(_context: Context, _before?: unknown): boolean {
    return false;
  }

  // groups

  isGrouped(): boolean {
    return !!this.aSorters[0]?.getGroupFunction();
  }

  /** Nothing for an entry that stays where it is until its group has been read. */
  getGroup(context: Context): Group | undefined {
    return this.aSorters[0].getGroup(context);
  }

  // change detection

  /** From now on contexts come with their differences from those handed out before. */
  enableExtendedChangeDetection(
    detectUpdates: boolean,
    key?: EntryKey,
    config?: ChangeDetectionConfig,
  ): void {
    this.bUseExtendedChangeDetection = true;
    this.bDetectUpdates = detectUpdates;
    this._entryKey = key;
    this._changeDetectionConfig = config;
  }

  /** A text that stays the same exactly as long as the data of the context does. */
  getContextData(context: Context): string {
    const key = this._entryKey;
    if (key && !this.bDetectUpdates) {
      return typeof key === 'function' ? key(context) : String(context.getProperty(key));
    }
    return this.getEntryData(context);
  }

  getEntryData(context: Context): string {
    try {
      return JSON.stringify(context.getObject()) ?? '';
    } catch {
      // it refers to itself, so its place has to do
      return context.getPath();
    }
  }

  diffData(oldData: string[], newData: string[]): DiffStep[] {
    const replace = !!this._changeDetectionConfig?.replace;
    return diff(oldData, newData, { replace }).filter((step) => step.type !== 'replace');
  }

  _updateLastStartAndLength(
    startIndex?: number,
    length?: number,
    threshold?: number,
    keepCurrent?: boolean,
  ): void {
    this.iLastStartIndex = startIndex;
    this.iLastLength = length;
    this.iLastThreshold = threshold;
    this.bKeepCurrent = keepCurrent;
  }

  // events

  attachSort(handler: EventHandler, listener?: object): this {
    return this.attachEvent('sort', handler, listener);
  }

  detachSort(handler: EventHandler, listener?: object): this {
    return this.detachEvent('sort', handler, listener);
  }

  _fireSort(parameters: { sorter?: Sorters }): void {
    this.fireEvent('sort', parameters);
  }

  attachFilter(handler: EventHandler, listener?: object): this {
    return this.attachEvent('filter', handler, listener);
  }

  detachFilter(handler: EventHandler, listener?: object): this {
    return this.detachEvent('filter', handler, listener);
  }

  _fireFilter(parameters: { filters?: Filters }): void {
    this.fireEvent('filter', parameters);
  }
}
export default ListBinding;
