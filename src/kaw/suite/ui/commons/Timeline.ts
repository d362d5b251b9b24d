import './library.ts';
import Localization from '../../../base/i18n/Localization.ts';
import Log from '../../../base/Log.ts';
import rearrangingReasons from '../../../m/list/rearrangingReasons.ts';
import type { OverflowToolbar } from '../../../m/OverflowToolbar.ts';
import type { AggregationBindingInfo } from '../../../ui/base/bindingRecords.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Filter } from '../../../ui/model/Filter.ts';
import type { TimelineFilterKind, TimelineGroupType } from './library.ts';
import { TimelineItem } from './TimelineItem.ts';
import type { TimelineNavigator } from './TimelineNavigator.ts';
import TimelineRenderer from './TimelineRenderer.ts';
import { ContentBinding, type TimelineRecord } from './timeline/ContentBinding.ts';
import type { FilterDialog } from './timeline/FilterDialog.ts';
import { Filters } from './timeline/Filters.ts';
import { Growing } from './timeline/Growing.ts';
import innerControls, { type TimelineObjects } from './timeline/innerControls.ts';
import { Layout } from './timeline/layout/Layout.ts';
import { Output } from './timeline/Output.ts';
import periods, { type TimelineGroup } from './timeline/periods.ts';
import { Scrolling } from './timeline/Scrolling.ts';
import showGroup from './timeline/showGroup.ts';
import startNavigation from './timeline/startNavigation.ts';
import timelineMetadata from './timeline/timelineMetadata.ts';
import getText from './util/getText.ts';
import { ManagedObjectRegister } from './util/ManagedObjectRegister.ts';

export interface ModelFilterSettings {
  type: TimelineFilterKind;
  filter?: Filter | null;
  /** With false, the binding gets the filter at the next `recreateFilter`. */
  refresh?: boolean;
}

interface CustomFilter extends Control {
  openBy?(opener: Control): unknown;
  open?(): unknown;
}

/** The inner controls that adaptation tools ask for as if they were aggregations. */
const TOOLBAR_PARTS = new Map([
  ['headerBar', 'HeaderBar'],
  ['searchField', 'SearchField'],
  ['sortIcon', 'SortIcon'],
  ['filterIcon', 'FilterIcon'],
]);

/** Dated entries along an axis: sorted, grouped into periods, filtered, and grown on demand. */
export class Timeline extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.Timeline', {
      metadata: timelineMetadata,
      renderer: TimelineRenderer,
    });
  }

  declare _objects: ManagedObjectRegister<TimelineObjects>;
  declare _binding: ContentBinding;
  declare _output: Output;
  declare _growing: Growing;
  declare _filters: Filters;
  declare _filterDialog: FilterDialog | undefined;
  declare _scrolling: Scrolling;
  declare _layout: Layout;
  declare oItemNavigation: TimelineNavigator | undefined;

  declare _collapsedGroups: Set<string>;
  declare _fnCustomGroupBy: ((date: unknown) => TimelineGroup) | undefined;
  declare _isAscending: boolean;
  /** There is more than one entry to sort or filter. */
  declare _hasChoice: boolean;
  declare _bRtlMode: boolean;
  declare _bRendered: boolean;
  declare _renderDblSided: boolean;
  declare _noAnimation: boolean;
  /** The timeline is busy until new entries are rendered. */
  declare _awaitsRendering: boolean;
  declare _settingsApplied: boolean;
  /** A content binding among the settings waits for the others, which decide on its order and length. */
  declare _bindOptions: AggregationBindingInfo | undefined;

  constructor(...args: Arguments<Timeline>) {
    super(...args);
    this._settingsApplied = true;
    if (this._bindOptions) {
      this.bindAggregation('content', this._bindOptions);
      this._bindOptions = undefined;
    }
  }

  override init(): void {
    this._objects = new ManagedObjectRegister();
    this._binding = new ContentBinding(this);
    this._output = new Output(this);
    this._growing = new Growing(this);
    this._filters = new Filters(this);
    this._scrolling = new Scrolling(this);
    this._layout = new Layout(this);
    this._hasChoice = true;
    innerControls.register(this);
    this.reset();
  }

  override exit(): void {
    this._objects.destroyAll();
    this._output.destroy();
    this._scrolling.destroy();
    this._layout.stopWatching();
    if (this.oItemNavigation) {
      this.removeDelegate(this.oItemNavigation);
      this.oItemNavigation.destroy();
    }
  }

  /** The search term, the time range and the model filters stay. */
  reset(): void {
    this._growing.count = 0;
    this._filters.chosen = [];
    this._collapsedGroups = new Set();
    this._setOrder(this.getSortOldestFirst());
    this._renderDblSided = this._bRendered = false;
    this._noAnimation = true;
    this._output.reset();
    this._filterDialog?.setUp();
  }

  // content

  setData(records: TimelineRecord[] | null | undefined): this {
    if (records) {
      this.setProperty('data', records, true);
      this._binding.bindRecords(records);
    }
    return this;
  }

  setContent(entries: unknown[]): this {
    for (const header of this.removeAllContent().filter((item) => item._isGroupHeader)) {
      header.destroy();
    }
    let former: TimelineGroup | undefined;
    for (const entry of entries.filter((each) => each instanceof TimelineItem)) {
      const group = this._isGrouped() ? this._formatGroupBy(entry.getDateTime()) : undefined;
      if (group && (!former || group.key !== former.key)) {
        this._output.createHeader(group);
      }
      former = group;
      this.addContent(entry);
    }
    this._growing.count = 0;
    return this;
  }

  override bindAggregation(...args: Parameters<Control['bindAggregation']>): this {
    const [name, pathOrInfo, templateOrFactory, sorter, filters] = args;
    if (name !== 'content') {
      return super.bindAggregation(...args);
    }
    const info: AggregationBindingInfo = {
      ...(typeof pathOrInfo === 'string' ? { path: pathOrInfo, sorter, filters } : pathOrInfo),
      ...(typeof templateOrFactory === 'function'
        ? { factory: templateOrFactory }
        : templateOrFactory && { template: templateOrFactory }),
    };
    if (!this._settingsApplied) {
      this._bindOptions = info;
      return this;
    }
    return super.bindAggregation(name, this._binding.complete(info));
  }

  override _bindAggregation(name: string, info: AggregationBindingInfo): void {
    super._bindAggregation(name, info);
    if (name === 'content') {
      this._binding.listen();
    }
  }

  /** The timeline is busy until the binding has its entries again, or cannot get them. */
  refreshContent(reason?: string): void {
    this._setBusy(!!this._binding.get());
    this._growing.reload(reason);
    this._binding.updateNoData();
  }

  updateContent(reason?: string): void {
    if (this._filters.model.carryOver() || !this._growing.reachReplies()) {
      return;
    }
    if (reason && rearrangingReasons.has(reason)) {
      this._scrolling.startOver();
    } else {
      this._scrolling.keepEntry();
    }
    this._setBusy(false);
    this._awaitsRendering = true;
    this._binding.updateEntries();
    this._hasChoice = this.getContent().length > 1;
    innerControls.updateHeaderBar(this);
    this.invalidate();
  }

  /** A text that the user has opened stays open. */
  override _holdsUserState(aggregationName: string): boolean {
    return aggregationName === 'content';
  }

  /** The binding calls this for each header, which its factory has added already. */
  addContentGroup(): void {}

  setSortOldestFirst(isOldestFirst: boolean): this {
    this.setProperty('sortOldestFirst', isOldestFirst);
    this._setOrder(this.getSortOldestFirst());
    return this;
  }

  setGroupBy(path: string | null | undefined): this {
    this.setProperty('groupBy', path)._binding.rearrange();
    return this;
  }

  setGroupByType(type: TimelineGroupType | null | undefined): this {
    this.setProperty('groupByType', type)._binding.rearrange();
    return this;
  }

  /** The function gives the group of a date, in place of the period of `groupByType`. */
  setCustomGrouping(groupOf: ((date: unknown) => TimelineGroup) | undefined): this {
    this._fnCustomGroupBy = groupOf;
    this._binding.rearrange();
    this.invalidate();
    return this;
  }

  getHeaderBar(): OverflowToolbar {
    return this._objects.getObject('HeaderBar');
  }

  // biome-ignore lint/suspicious/noExplicitAny: the base class answers what the name stands for
  override getAggregation(name: string, defaultValue?: unknown): any {
    const key = TOOLBAR_PARTS.get(name);
    return key ? this._objects.getObject(key) : super.getAggregation(name, defaultValue);
  }

  // filters

  /**
   * With a record, puts an application's filter in the place of the timeline's own of that kind.
   * With a flag, it is the setter of the property `modelFilter`.
   */
  setModelFilter(given: ModelFilterSettings | boolean | null | undefined): this {
    if (!given || given === true) {
      return this.setProperty('modelFilter', given);
    }
    this._filters.replace(given.type, given.filter);
    if (given.refresh !== false) {
      this.recreateFilter();
    }
    return this;
  }

  /** Adds a filter to the binding, or replaces that of the same id; null removes it. */
  setCustomModelFilter(id: string, filter: Filter | null): void {
    this._filters.model.setCustom(id, filter);
  }

  /** Chooses values of the item filter, and applies nothing. */
  setCurrentFilter(keys: unknown): void {
    if (keys) {
      this._filters.choose([keys].flat());
    }
  }

  /** An application's own words for the info bar: in place of those for the values and the range, and behind them. */
  setFilterMessages(
    messages: Partial<Pick<Filters, 'dataMessage' | 'rangeMessage' | 'customMessage'>>,
  ): void {
    Object.assign(this._filters, messages);
    this.invalidate();
  }

  recreateFilter(clears = false): void {
    this._filters.model.recreate(clears);
  }

  // rendering

  override onBeforeRendering(): void {
    this._bRtlMode = Localization.getRTL();
    this._bRendered = false;
    // of a vertical timeline, the last layout pass has decided
    this._renderDblSided =
      this.getEnableDoubleSided() && (!this._isVertical() || this._renderDblSided);
    innerControls.updateHeaderBar(this);
    this._growing.settleCount();
    this._output.update();
  }

  override onAfterRendering(): void {
    if (this._awaitsRendering) {
      this._awaitsRendering = false;
      this.setBusy(false);
    }
    startNavigation(this);
    if (!this.getShowHeaderBar()) {
      this.oItemNavigation?.setFocusedIndex(0);
    }
    this._layout.start();
    this._scrolling.attach();
    this._bRendered = true;
    this.getDomRef()?.style.setProperty('opacity', '1');
  }

  // what the inner controls and the entries call

  _sortClick(): void {
    this._isAscending = !this._isAscending;
    if (this._useModelFilter()) {
      this._binding.rearrange();
    }
    this.invalidate();
  }

  _setOrder(isAscending: boolean): void {
    if (this._isAscending !== isAscending) {
      this._isAscending = isAscending;
      this._binding.rearrange();
    }
  }

  _loadMore(): void {
    this._growing.loadMore();
  }

  _clearFilter(): void {
    this._filters.clear();
    this._filterDialog?.setUp();
  }

  /** The dialog's many controls are loaded when it first opens. */
  _openFilterDialog(): void {
    const custom: CustomFilter | null = this.getCustomFilter();
    if (!custom) {
      this._filterDialog ??= new (kaw.ui.requireSync('kaw/suite/ui/commons/timeline/FilterDialog'))(
        this,
      );
      this._filterDialog.open();
    } else if (custom.openBy) {
      custom.openBy(this._objects.getObject('FilterIcon'));
    } else if (custom.open) {
      custom.open();
    } else {
      Log.error(
        "CustomFilter is expected to have an openBy or open function. The provided instance doesn't have either.",
      );
    }
    this.fireFilterOpen();
  }

  _performExpandCollapse(groupId: string, expands: boolean): Promise<unknown> {
    return showGroup(this, groupId, expands);
  }

  _performUiChanges(force = false): void {
    this._layout.perform(force);
  }

  _formatGroupBy(value: unknown, type: TimelineGroupType = this.getGroupByType()): TimelineGroup {
    return this._fnCustomGroupBy?.(value) ?? periods.groupOf(value, type);
  }

  /** The content without group headers. */
  _getEntries(): TimelineItem[] {
    return this.getContent().filter((item) => !item._isGroupHeader);
  }

  /** The element whose offset is the scroll position. */
  _getContentArea(): HTMLElement | null {
    return this.getDomRef(this._isVertical() ? 'content' : 'contentH');
  }

  _getFilterTitle(): string {
    return this.getFilterTitle() || getText('TIMELINE_FILTER_ITEMS');
  }

  _setBusy(isBusy: boolean): void {
    if (this.getBusyIndicator()) {
      this.setBusy(isBusy);
    }
  }

  _isGrouped(): boolean {
    return this.getGroupByType() !== 'None';
  }

  _isVertical(): boolean {
    return this.getAxisOrientation() === 'Vertical';
  }

  _isLeftAlignment(): boolean {
    return this.getAlignment() === 'Left';
  }

  _useBinding(): boolean {
    return this.isBound('content');
  }

  _useModelFilter(): boolean {
    return this._useBinding() && this.getModelFilter();
  }
}

export default Timeline;
