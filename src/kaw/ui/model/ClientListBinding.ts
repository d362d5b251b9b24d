import deepEqual from '../../base/util/deepEqual.ts';
import { declareClass } from '../base/declareClass.ts';
import asList from './asList.ts';
import type { BindingParameters } from './Binding.ts';
import ChangeReason from './ChangeReason.ts';
import type { ClientModel } from './ClientModel.ts';
import type { Context } from './Context.ts';
import type { Filter } from './Filter.ts';
import FilterProcessor, { type NormalizeCache } from './FilterProcessor.ts';
import type FilterType from './FilterType.ts';
import findAmong from './findAmong.ts';
import { type ContextList, ListBinding } from './ListBinding.ts';
import type { Filters, MaybeContext, Sorters } from './Model.ts';
import SorterProcessor from './SorterProcessor.ts';

type Entries = Record<string, unknown> | unknown[];

/** Binds a list of a client model, or a record whose members are the entries. */
export class ClientListBinding extends ListBinding {
  static {
    declareClass(this, 'kaw.ui.model.ClientListBinding');
  }

  declare oModel: ClientModel;
  /** The entries when they were read last, by their keys. */
  declare _entries: Entries;
  /** The keys of the entries that fulfil the filters, in the order of the sorters. */
  declare _keys: string[];
  declare mNormalizeCache: NormalizeCache;
  /** They say which entries are the list's own. */
  declare _initialFilters: Filter[];
  /** End and data of the window that was handed out last. */
  declare iLastEndIndex: number;
  declare aLastContextData: string[] | null;

  constructor(
    model: ClientModel,
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ) {
    super(model, path, context, sorters, filters, parameters);
    this.iLastEndIndex = 0;
    this.aLastContextData = null;
    model.checkFilter(this.aApplicationFilters);
    this._initialFilters = this.aApplicationFilters;
    this.oCombinedFilter = FilterProcessor.combineFilters(null, this.aApplicationFilters);
    this._readContext();
  }

  override initialize(): this {
    this._reportChange({ reason: ChangeReason.Change });
    return super.initialize();
  }

  override getContexts(startIndex?: number, length?: number): ContextList {
    this._updateLastStartAndLength(startIndex, length);
    const start = startIndex || 0;
    const end = start + (length || this.oModel.iSizeLimit);
    const contexts: ContextList = this._keys.slice(start, end).map((key) => this._getContext(key));

    if (this.bUseExtendedChangeDetection) {
      const data = contexts.map((context) => this.getContextData(context));
      if (this.aLastContextData && start < this.iLastEndIndex) {
        contexts.diff = this.diffData(this.aLastContextData, data);
      }
      this.iLastEndIndex = end;
      this.aLastContextData = data;
    }
    return contexts;
  }

  override getLength(): number {
    return this._keys.length;
  }

  override retry(): void {
    if (!this._keys.length) {
      this.oModel._loadMissing();
    }
  }

  override getDistinctValues(path: string): unknown[] {
    const values = Object.keys(this._entries).map((key) => this._getValue(key, path));
    return [...new Set(values)].filter((value) => value !== null && value !== undefined);
  }

  /** The entries that have something at the path, also those that a control has filtered out. */
  findAllWith(path: string): Context[] {
    const getValue = (key: string, name: string) => this._getValue(key, name);
    return FilterProcessor.apply(Object.keys(this._entries), this.aApplicationFilters, getValue)
      .filter((key) => this._getValue(key, path))
      .map((key) => this._getContext(key));
  }

  /**
   * Those that the list has, also where a control has filtered them out. One in view is there until it leaves. A search that
   * the page has put in the place of the list's own filters doesn't tell which have left.
   */
  findOwn(contexts: Context[]): Context[] {
    if (this.aApplicationFilters !== this._initialFilters) {
      return contexts;
    }
    const inView = new Set(this._keys.map((key) => this._getEntryPath(key)));
    const getValue = (context: Context, path: string) => context.getProperty(path);
    const fitting = new Set(FilterProcessor.apply(contexts, this.aApplicationFilters, getValue));
    return contexts.filter((context) => inView.has(context.getPath()) || fitting.has(context));
  }

  override getEntries(): Entries {
    return this._entries;
  }

  /** Here a path is a place, where another entry may stand by now. */
  override findEntry(context: Context, contexts: Context[], before?: Entries): number {
    const path = context.getPath();
    const start = path.lastIndexOf('/') + 1;
    const name = path.slice(start);
    const present =
      Array.isArray(before) && Array.isArray(this._entries)
        ? findAmong(this._entries, { name, value: before[Number(name)], siblings: before })
        : name;
    return contexts.findIndex((entry) => entry.getPath() === path.slice(0, start) + present);
  }

  /** Only while each entry has its place: else the child would show another one, which has come there. */
  override hasLost(context: Context, before?: Entries): boolean {
    const { iLastStartIndex, iLastLength } = this;
    const start = iLastStartIndex || 0;
    const window = this._keys.slice(start, start + (iLastLength || this.oModel.iSizeLimit));
    return (
      !window.some((key) => this._getEntryPath(key) === context.getPath()) &&
      deepEqual(before, this._entries)
    );
  }

  override filter(filters?: Filters, filterType?: FilterType): this {
    const list = FilterProcessor.setFilters(this, filters, filterType);
    this._arrange();
    this._reportChange({ reason: ChangeReason.Filter });
    this._fireFilter({ filters: list });
    return this;
  }

  override sort(sorters?: Sorters): this {
    this.aSorters = asList(sorters);
    this._arrange();
    this._reportChange({ reason: ChangeReason.Sort });
    this._fireSort({ sorter: this.aSorters });
    return this;
  }

  override _dependsOnContext(): boolean {
    return this.isRelative();
  }

  /**
   * A change is a change of the list: other entries, or another number of them. What happens inside
   * an entry reaches its child through that child's own bindings, unless updates are to be detected.
   */
  override checkUpdate(force?: boolean): void {
    if (this.bSuspended && !force) {
      return;
    }
    const entries = this._readEntries();
    const listChanged = force || !deepEqual(this._entries, entries);
    if (listChanged) {
      this._readContext();
    } else {
      this._entries = copy(entries);
    }
    if (listChanged || this._haveEntriesChanged()) {
      this._fireChange({ reason: ChangeReason.Change });
    }
  }

  _haveEntriesChanged(): boolean {
    const { aLastContextData: lastData, iLastStartIndex: start = 0 } = this;
    return (
      this.bUseExtendedChangeDetection &&
      this.bDetectUpdates &&
      !!lastData &&
      lastData.some(
        (data, index) => data !== this.getContextData(this._getContext(this._keys[start + index])),
      )
    );
  }

  override _readContext(): void {
    this._entries = copy(this._readEntries());
    this.mNormalizeCache = new Map();
    this._arrange();
  }

  _readEntries(): Entries {
    const entries = this.oModel._getObject(this.sPath, this.oContext);
    return entries !== null && typeof entries === 'object' ? entries : [];
  }

  /** Applies filters and sorters to the entries. */
  _arrange(): void {
    const getValue = (key: string, path: string) => this._getValue(key, path);
    const keys = Object.keys(this._entries);
    const filtered = this.oCombinedFilter
      ? FilterProcessor.apply(keys, this.oCombinedFilter, getValue, this.mNormalizeCache)
      : keys;
    this._keys = SorterProcessor.apply(filtered, this.aSorters, getValue);
  }

  /** Contexts are made only for entries that are handed out. */
  _getContext(key: string): Context {
    return this.oModel.getContext(this._getEntryPath(key));
  }

  _getValue(key: string, path: string): unknown {
    return this.oModel.getProperty(`${this._getEntryPath(key)}/${path}`);
  }

  _getEntryPath(key: string): string {
    const path = this.getResolvedPath()!;
    return path.endsWith('/') ? path + key : `${path}/${key}`;
  }
}
export default ClientListBinding;

function copy(entries: Entries): Entries {
  return Array.isArray(entries) ? entries.slice() : { ...entries };
}
