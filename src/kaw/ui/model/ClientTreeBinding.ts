/*
 * Turns nested model data into contexts for a tree, reading them afresh from the model on each
 * request instead of holding a node structure. Root, node and count requests all end in
 * _getEntries, which walks the data below a path, leaves out what the filter hides, notes the
 * number of entries, then sorts and cuts out the range. A filter has to run ahead of such reads:
 * applyFilter walks the whole tree once and leaves its result in filterInfo, which later reads
 * consult. When checkUpdate finds that the data differs from the snapshot, _readContext renews
 * snapshot, caches and filter result before the change is fired.
 */
import { declareClass } from '../base/declareClass.ts';
import asList from './asList.ts';
import type { BindingParameters } from './Binding.ts';
import ChangeReason from './ChangeReason.ts';
import type { ClientModel } from './ClientModel.ts';
import type { Context } from './Context.ts';
import { DataSnapshot } from './DataSnapshot.ts';
import FilterProcessor, { type NormalizeCache } from './FilterProcessor.ts';
import FilterType from './FilterType.ts';
import type { Filters, MaybeContext, ModelData, Sorters } from './Model.ts';
import SorterProcessor from './SorterProcessor.ts';
import { TreeBinding } from './TreeBinding.ts';

/** A context that knows whose child it is; noted while a filter walks through the tree. */
type NodeContext = Context & { _parentContext?: NodeContext };

interface FilterInfo {
  /** The entries that match, and their ancestors. */
  aFilteredContexts: Context[];
  /**
   * Ancestors kept for the sake of a match are not counted, so this can be smaller than the length
   * of aFilteredContexts.
   */
  iMatches: number;
  /** The parent whose children were added last. */
  oParentContext: Partial<NodeContext> | undefined;
}

/**
 * Binds nested lists and records of a client model. The parameter `arrayNames` names the members that
 * hold the entries below an entry; without it all members count.
 */
export class ClientTreeBinding extends TreeBinding {
  static {
    declareClass(this, 'kaw.ui.model.ClientTreeBinding');
  }

  declare oModel: ClientModel;
  /** Number of the entries below a path. */
  declare _mLengthsCache: Record<string, number>;
  declare filterInfo: FilterInfo;
  /**
   * Outlives a change of filters, since the entries stay the same, but is replaced in
   * _readContext, where their values may have changed.
   */
  declare mNormalizeCache: NormalizeCache;
  /** The filter itself reads the entries, and wants them all. */
  declare bIsFiltering: boolean;
  /**
   * Compared in checkUpdate, so that changes made inside the same data object are noticed too.
   */
  declare _snapshot: DataSnapshot;

  constructor(
    model: ClientModel,
    path: string,
    context?: MaybeContext,
    filters?: Filters,
    parameters?: BindingParameters,
    sorters?: Sorters,
  ) {
    super(model, path, context, filters, parameters, sorters);
    this.oContext = context || ('' as unknown as undefined);
    this._mLengthsCache = {};
    this.filterInfo = noMatches();
    this.mNormalizeCache = new Map();
    this.bIsFiltering = false;
    this._snapshot = new DataSnapshot(this._readData());

    // filter() already runs through applyFilter here, so mNormalizeCache and bIsFiltering must
    // have been set above.
    if (this.aApplicationFilters.length) {
      model.checkFilter(this.aApplicationFilters);
      if (this._readData()) {
        this.filter(this.aApplicationFilters, FilterType.Application);
      }
    }
  }

  override initialize(): this {
    this._reportChange({ reason: ChangeReason.Change });
    return super.initialize();
  }

  override getRootContexts(startIndex?: number, length?: number): Context[] {
    const path = this.getResolvedPath();
    if (path === undefined) {
      return [];
    }
    // A list has no node of its own to show, so its entries are the roots even with
    // bDisplayRootNode. The range applies to entries, not to a single displayed root.
    if (this.oModel.isList(path)) {
      return this._getEntries(path, startIndex, length);
    }
    const root = this.oModel.getContext(path);
    return this.bDisplayRootNode ? [root] : this.getNodeContexts(root, startIndex, length);
  }

  override getNodeContexts(context: Context, startIndex?: number, length?: number): Context[] {
    return this._getEntries(context.getPath(), startIndex, length);
  }

  override hasChildren(context?: Context | null): boolean {
    return !!context && this.getChildCount(context) > 0;
  }

  getChildCount(context?: Context | null): number {
    const path = context ? context.getPath() : this.getResolvedPath();
    if (path === undefined) {
      return 0;
    }
    const key = this._sanitizePath(path);
    // Tests for the key, not the value, because 0 is a valid count. _getEntries stores the count
    // before it cuts out the range, so the size limit doesn't lower it.
    if (!(key in this._mLengthsCache)) {
      this._getEntries(path);
    }
    return this._mLengthsCache[key];
  }

  override getCount(): number | undefined {
    if (!this.isResolved()) {
      return undefined;
    }
    return this.oCombinedFilter
      ? this.filterInfo.iMatches
      : ClientTreeBinding._getTotalNodeCount(this._readData(), this._getArrayNames(), true);
  }

  /** Counts the records in nested data, below the given members only if there are any. */
  static _getTotalNodeCount(data: ModelData, memberNames?: string[], skipSelf?: boolean): number {
    if (data === null || typeof data !== 'object') {
      return 0;
    }
    const count = (sum: number, child: unknown) =>
      sum + ClientTreeBinding._getTotalNodeCount(child, memberNames);
    if (Array.isArray(data)) {
      return data.reduce(count, 0);
    }
    const children = (memberNames ?? Object.keys(data)).map((name) => data[name]);
    return children.reduce(count, skipSelf ? 0 : 1);
  }

  // filters and sorters

  override filter(filters?: Filters, filterType?: FilterType): this {
    const list = FilterProcessor.setFilters(this, filters, filterType);
    this.applyFilter();
    this._reportChange({ reason: ChangeReason.Filter });
    this._fireFilter({ filters: list });
    return this;
  }

  /**
   * Nothing is rearranged here: the sorters take effect whenever entries are read, and neither
   * matches nor counts depend on the order.
   */
  sort(sorters?: Sorters): this {
    this.aSorters = asList(sorters);
    this._reportChange({ reason: ChangeReason.Sort });
    return this;
  }

  applyFilter(): void {
    this._mLengthsCache = {};
    this.filterInfo = noMatches();
    this._applyFilterRecursive();
    // The walk has read children unfiltered and so cached their full counts; kept, these would
    // make getChildCount include hidden entries.
    this._mLengthsCache = {};
  }

  /** Finds the entries that match, the deepest first, so that their ancestors can be kept. */
  _applyFilterRecursive(parent?: NodeContext): void {
    if (!this.oCombinedFilter) {
      return;
    }
    const children = this._readAllChildren(parent);
    for (const child of children) {
      child._parentContext = parent;
      this._applyFilterRecursive(child);
    }

    const matches = FilterProcessor.apply(
      children,
      this.oCombinedFilter,
      (child, path) => this.oModel.getProperty(path, child),
      this.mNormalizeCache,
    );
    const info = this.filterInfo;
    if (matches.length) {
      info.aFilteredContexts.push(...matches);
      info.iMatches += matches.length;
    }
    // The second condition carries a match upwards: a child that was noted as parent has a match
    // somewhere below it. If only A1 below A matches, A1 and then A are added and A is noted. One
    // level up, A is found among the children, so its own parent is kept as well, while iMatches
    // stays 1.
    if (matches.length || children.includes(info.oParentContext as NodeContext)) {
      if (parent) {
        info.aFilteredContexts.push(parent);
      }
      info.oParentContext = parent;
    }
  }

  _readAllChildren(parent?: Context): NodeContext[] {
    // Lifts the filter for this one read, since aFilteredContexts is still being filled. The reset
    // must happen even if reading throws, or later reads would show hidden entries. The huge
    // length keeps the model's size limit from cutting off children.
    this.bIsFiltering = true;
    try {
      return parent
        ? this.getNodeContexts(parent, 0, Number.MAX_VALUE)
        : this.getRootContexts(0, Number.MAX_VALUE);
    } finally {
      this.bIsFiltering = false;
    }
  }

  _applySorter(contexts: Context[]): Context[] {
    return SorterProcessor.apply(contexts, this.aSorters, (context, path) =>
      this.oModel.getProperty(path, context),
    );
  }

  // changes

  override _dependsOnContext(): boolean {
    return this.isRelative();
  }

  override checkUpdate(force?: boolean): void {
    if (this.bSuspended && !force) {
      return;
    }
    if (force || !this._snapshot.isUpToDate(this._readData())) {
      this._readContext();
      this._fireChange({ reason: ChangeReason.Change });
    }
  }

  override _readContext(): void {
    this._snapshot = new DataSnapshot(this._readData());
    this.mNormalizeCache = new Map();
    this.applyFilter();
  }

  // entries

  _readData(): unknown {
    return this.oModel._getObject(this.sPath, this.oContext);
  }

  _getArrayNames(): string[] | undefined {
    return this.mParameters?.arrayNames;
  }

  /** The contexts of the entries below a path, sorted, within the range. */
  _getEntries(path: string, startIndex?: number, length?: number): Context[] {
    const prefix = this._sanitizePath(path);
    const contexts: Context[] = [];
    this._forEachEntry(this.oModel._getObject(path), (entry, key) =>
      this._saveSubContext(entry, contexts, prefix, key),
    );

    this._mLengthsCache[prefix] = contexts.length;
    const start = startIndex || 0;
    // Sorting comes before slicing, so a range refers to sorted positions: start 10 and length 5
    // give the entries 10 to 14. A missing or zero length means the size limit.
    return this._applySorter(contexts).slice(start, start + (length || this.oModel.iSizeLimit));
  }

  /** Calls back with each entry of a list, or with each entry that the members of a record hold. */
  _forEachEntry(data: ModelData, callback: (entry: unknown, key: string) => void): void {
    if (data === null || typeof data !== 'object') {
      return;
    }
    if (Array.isArray(data)) {
      data.forEach((entry, index) => {
        callback(entry, String(index));
      });
      return;
    }
    for (const name of this._getArrayNames() ?? Object.keys(data)) {
      const member = data[name];
      if (Array.isArray(member)) {
        member.forEach((entry, index) => {
          // The key must lead from the parent to the entry: the second entry of "nodes" below
          // "/root/" gets the path "/root/nodes/1".
          callback(entry, `${name}/${index}`);
        });
      } else {
        callback(member, name);
      }
    }
  }

  /** Adds the context of an entry, unless it is no structure or the filter hides it. */
  _saveSubContext(entry: unknown, contexts: Context[], prefix: string, key: string): void {
    if (entry === null || typeof entry !== 'object') {
      return;
    }
    const context = this.oModel.getContext(prefix + key);
    const isFiltered = !!this.oCombinedFilter && !this.bIsFiltering;
    // Compares by identity, so the model must hand out the same context object for a path as it
    // did during the filter walk.
    if (!isFiltered || this.filterInfo.aFilteredContexts.includes(context)) {
      contexts.push(context);
    }
  }

  /** The path with a slash at its end. */
  _sanitizePath(path: string): string {
    return path.endsWith('/') ? path : `${path}/`;
  }
}
export default ClientTreeBinding;

/**
 * Makes new objects for every run, as the walk pushes into the array. The empty object is no child
 * of any node, so it means that no parent has been noted yet.
 */
function noMatches(): FilterInfo {
  return { aFilteredContexts: [], iMatches: 0, oParentContext: {} };
}
