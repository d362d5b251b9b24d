/*
 * The shared core of lists and tables, which mostly passes calls on. Each collaborator is created
 * in init with a reference to the list; public methods, browser events and the on... reports of
 * the rows are routed to the one in charge. Changes of rows drop the counted positions, and
 * anything that depends on the rows in the document is brought up to date after rendering or
 * through _onShownRowsChange. A change of the items binding first clears what belonged to the old
 * one. Empty methods and those with fixed answers are there for subclasses to override.
 */
import type { AggregationBindingInfo } from '../ui/base/bindingRecords.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import type { ItemNavigation } from '../ui/core/delegate/ItemNavigation.ts';
import type { Element as ControlElement, FocusInfo } from '../ui/core/Element.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Context } from '../ui/model/Context.ts';
import type { ListBinding } from '../ui/model/ListBinding.ts';
import type { Group } from '../ui/model/Sorter.ts';
import type { CheckBox } from './CheckBox.ts';
import type { GrowingEnablement } from './GrowingEnablement.ts';
import ListBaseRenderer from './ListBaseRenderer.ts';
import type { ListItemBase } from './ListItemBase.ts';
import type { ListMode } from './library.ts';
import { ItemPositions, type Position } from './list/ItemPositions.ts';
import { ListAnnouncements } from './list/ListAnnouncements.ts';
import { ListBusyState } from './list/ListBusyState.ts';
import { ListNavigation } from './list/ListNavigation.ts';
import { ListSelection } from './list/ListSelection.ts';
import { ListSwipe, type SwipeCallback } from './list/ListSwipe.ts';
import { ListUpdates, type UpdateDetails, type UpdateInfo } from './list/ListUpdates.ts';
import listMetadata from './list/listMetadata.ts';
import { RangeSelection } from './list/RangeSelection.ts';
import { ReaderPlace } from './list/ReaderPlace.ts';
import { RowKeys } from './list/RowKeys.ts';
import { RowMenu } from './list/RowMenu.ts';
import { StickyAreas } from './list/StickyAreas.ts';
import getText from './shared/getText.ts';
import './library.ts';

/**
 * The base of lists and tables. It holds the rows and hears their reports; the work is done by the
 * collaborators in list/.
 */
export class ListBase extends Control {
  static {
    declareClass(this, 'kaw.m.ListBase', { metadata: listMetadata, renderer: ListBaseRenderer });
  }

  static getInvisibleText = ListAnnouncements.getInvisibleText;

  /**
   * These are only declared and not real class fields, which would be set to undefined once
   * super() returns and so wipe out whatever was stored while it ran.
   */
  declare _positions: ItemPositions;
  declare _updates: ListUpdates;
  declare _busyState: ListBusyState;
  declare _selection: ListSelection;
  declare _range: RangeSelection;
  declare _navigation: ListNavigation;
  declare _rowKeys: RowKeys;
  declare _rowMenu: RowMenu;
  declare _announcements: ListAnnouncements;
  declare _sticky: StickyAreas;
  declare _readerPlace: ReaderPlace;
  declare _swipe: ListSwipe;
  /**
   * Present only while the list grows; setGrowing keeps it in step with the property.
   */
  declare _oGrowingDelegate: GrowingEnablement | undefined;
  declare _oItemNavigation: ItemNavigation | undefined;

  /** Rows are being rendered by the list, not one by itself. */
  declare _bRendering: boolean;
  /** The next focus event is of the list's own making. */
  declare _bIgnoreFocusIn: boolean;
  /** As the last rendering has shown them. */
  declare _lastMode: ListMode | undefined;
  /**
   * Compared with the present rows to notice that the list has to change between showing rows and
   * showing that it has none.
   */
  declare _showsRows: boolean;

  constructor(...args: Arguments<ListBase>) {
    super(...args);
  }

  override init(): void {
    // Setters such as setMode already use these, so they have to exist before any property is set.
    this._positions = new ItemPositions(this);
    this._updates = new ListUpdates(this);
    this._busyState = new ListBusyState(this);
    this._selection = new ListSelection(this);
    this._range = new RangeSelection(this);
    this._navigation = new ListNavigation(this);
    this._rowKeys = new RowKeys(this);
    this._rowMenu = new RowMenu(this);
    this._announcements = new ListAnnouncements(this);
    this._sticky = new StickyAreas(this);
    this._readerPlace = new ReaderPlace(this);
    this._swipe = new ListSwipe(this);
  }

  override exit(): void {
    this._swipe.destroy();
    this._oGrowingDelegate?.destroy();
    // Later calls test for the delegate with ?. and must not reach a destroyed one.
    this._oGrowingDelegate = undefined;
    this._navigation.destroyItemNavigation();
    this._busyState.destroy();
    this._sticky.destroy();
    this._updates.destroy();
  }

  // rows

  /** The list's own array, for walks that are too frequent for a copy each. */
  _getRows(): readonly ListItemBase[] {
    // This is the live array: don't change it, and don't add or remove rows while walking it, or
    // some are skipped. getVisibleItems and getSelectedItems answer new arrays.
    return this.mAggregations.items ?? [];
  }

  getVisibleItems(): ListItemBase[] {
    return this._getRows().filter((item) => item.getVisible());
  }

  _hasVisibleItems(): boolean {
    return this._getRows().some((item) => item.getVisible());
  }

  _isGrowingUpwards(): boolean {
    return this.getGrowing() && this.getGrowingDirection() === 'Upwards';
  }

  shouldRenderItems(): boolean {
    return true;
  }

  _getElementsPerRow(): number {
    return 1;
  }

  getItemsContainerDomRef(): HTMLElement | null {
    return this.getDomRef('listUl');
  }

  destroyItems(suppressInvalidate?: boolean): this {
    // A list that is already empty is not invalidated.
    if (this._getRows().length > 0) {
      this.destroyAggregation('items', 'KeepDom');
      if (!suppressInvalidate) {
        this._updates.invalidateUnlessBinding();
      }
    }
    return this;
  }

  override _beforeRemoval(removed: unknown, suppressInvalidate?: boolean | string): void {
    super._beforeRemoval(removed, suppressInvalidate);
    // Done for whatever is removed, not only for rows; counting again is cheap to ask for, while
    // stale positions would be announced wrongly.
    this._positions.reset();
  }

  isGrouped(): boolean {
    return !!this._getItemsBinding()?.isGrouped();
  }

  addItemGroup(
    group: Group,
    header?: ListItemBase | null,
    suppressInvalidate?: boolean,
  ): ListItemBase {
    // A header that is passed in is used as it is; only null or undefined has one made from the
    // group.
    const row = header ?? this.getGroupHeaderTemplate(group);
    this.addAggregation('items', row, suppressInvalidate);
    return row;
  }

  getGroupHeaderTemplate(group: Group): ListItemBase {
    // Looked up by name when a header is needed, so that this module doesn't have to import it.
    const Header = kaw.ui.requireSync('kaw/m/GroupHeaderListItem');
    // Only null and undefined are passed over: a group with key 0 and no text is titled "0", and
    // an empty text wins over the key.
    return new Header().setTitle(String(group.text ?? group.key ?? ''));
  }

  setNoData(content: Control | string | null | undefined): this {
    return this.setAggregation('noData', content);
  }

  getNoDataText(): string {
    // An empty text counts as not set and gives the default one.
    return this.getProperty('noDataText') || getText('LIST_NO_DATA');
  }

  // binding

  _getItemsBinding(): ListBinding | undefined {
    return this.getBinding('items');
  }

  _getContextOf(item: ListItemBase): Context | null | undefined {
    // A row can have contexts in several models; the one meant is that of the items binding.
    return item.getBindingContext(this.getBindingInfo('items')?.model);
  }

  /** The user also works in a row whose context menu is open, or that was swiped. */
  override _findFocusedChild(aggregationName: string): ManagedObject | undefined {
    // An open context menu goes before a swiped row. Without either, and for other aggregations,
    // the usual search decides.
    const row =
      aggregationName === 'items' ? (this._rowMenu.getRow() ?? this._swipe.getRow()) : undefined;
    return row ?? super._findFocusedChild(aggregationName);
  }

  override bindAggregation(...args: Parameters<Control['bindAggregation']>): this {
    // Wrapped in a function so that the updates can run the binding themselves and know when it
    // begins and ends. It has to be an arrow function, as super is not available in an ordinary
    // one.
    const bind = () => super.bindAggregation(...args);
    return args[0] === 'items' ? this._updates.whileBinding(bind) : bind();
  }

  override _bindAggregation(name: string, info: AggregationBindingInfo): void {
    if (name === 'items') {
      // The old state has to go first; cleared afterwards, it would take what the new binding has
      // already brought with it.
      this._resetItemsBinding();
      // The binding is made with the info that listenTo hands back, not with the one passed in;
      // otherwise the updates would hear nothing of it.
      this._updates.listenTo(info, (heard) => super._bindAggregation(name, heard));
    } else {
      super._bindAggregation(name, info);
    }
  }

  /** What the binding has asked for is no longer awaited. */
  override _detachAggregationBindingHandlers(name: string): void {
    super._detachAggregationBindingHandlers(name);
    if (name === 'items') {
      this._busyState.hide();
    }
  }

  /** The binding also ends when its model is taken away. */
  override updateBindings(...args: Parameters<Control['updateBindings']>): void {
    super.updateBindings(...args);
    if (!this._getItemsBinding()) {
      this._busyState.hide();
    }
  }

  _resetItemsBinding(): void {
    if (this.isBound('items')) {
      this._updates.reset();
      // Remembered selections go too, as their entries belong to the old binding. No event is
      // fired, since the user has changed nothing.
      this.removeSelections(true, false, true);
      this._oGrowingDelegate?.reset();
      this._busyState.hide();
      this._navigation.forgetFocusedRow();
    }
  }

  refreshItems(reason: string): void {
    this._updates.refresh(reason);
  }

  updateItems(reason: string, details?: UpdateDetails): void {
    this._updates.update(reason, details);
  }

  _fireUpdateFinished(info: UpdateInfo): void {
    this.fireUpdateFinished(info);
  }

  /** Hook: the groups may have changed. */
  _updateInvisibleGroupText(): void {}

  override setBusy(busy: boolean, section?: string): this {
    // Only a real change is passed on, so calling this twice with true has the busy state follow
    // once. Null counts as false.
    if (!!busy !== this.getBusy()) {
      super.setBusy(busy, section);
      this._busyState.follow();
    }
    return this;
  }

  override _putsOffBusyLayer(): boolean {
    return this._busyState.isInUse();
  }

  // growing

  setGrowing(growing: boolean | null | undefined): this {
    this.setProperty('growing', growing);
    // The property is read back after it was set, so that null has become its default. Setting
    // true twice finds the delegate in place and keeps it, along with the pages it has loaded.
    if (this.getGrowing() !== !!this._oGrowingDelegate) {
      this._oGrowingDelegate?.destroy();
      this._oGrowingDelegate = this.getGrowing()
        ? new (kaw.ui.requireSync('kaw/m/GrowingEnablement'))(this)
        : undefined;
      if (!this._oGrowingDelegate && this._getItemsBinding()) {
        // the entries of the pages that were not loaded
        this.updateItems('Change');
      }
    }
    return this;
  }

  setGrowingThreshold(threshold: number | null | undefined): this {
    // No rendering is needed, as the rows already shown stay as they are.
    return this.setProperty('growingThreshold', threshold, true);
  }

  /** Loads so many more entries; by default one page. */
  requestItems(count?: number): void {
    // Leaving out the count is fine, but 0 or less is an error, as is any request to a list that
    // doesn't grow.
    if (!this._oGrowingDelegate || (count !== undefined && count <= 0)) {
      throw new Error(
        "The prerequisites to use 'requestItems' are not met. Please read the documentation for more details.",
      );
    }
    this._oGrowingDelegate.requestNewPage(count);
  }

  getMaxItemsCount(): number {
    // Counts the entries of the binding, not only those loaded: with 20 rows of 100 entries this
    // is 100. Without a binding the rows themselves are counted, hidden ones included.
    return this._getItemsBinding()?.getLength() ?? this._getRows().length;
  }

  /** Whether a new page makes all rows be rendered again. */
  checkGrowingFromScratch(): boolean {
    return false;
  }

  // selection

  setMode(mode: ListMode | null | undefined): this {
    // Has to be read before the property changes, since it tells whether the old mode could
    // select.
    const wasSelecting = this._selection.isOn();
    // Prepared while the old mode is still set, and with the validated value, so that null arrives
    // as the default mode.
    this._selection.prepareMode(this.validateProperty('mode', mode));
    this.setProperty('mode', mode);
    if (!wasSelecting) {
      // Only needed when selecting was off until now; between two selecting modes, the preparation
      // above has to be enough.
      this._selection.followMode();
    }
    return this;
  }

  getLastMode(): ListMode | undefined {
    // Differs from getMode between a call of setMode and the next rendering.
    return this._lastMode;
  }

  getSelectedItem(): ListItemBase | null {
    return this._selection._oSelectedItem ?? null;
  }

  getSelectedItems(): ListItemBase[] {
    // Asks the rows themselves, so selections that are remembered without a row are missing here;
    // getSelectedContexts(true) includes them.
    return this._getRows().filter((item) => item.getSelected());
  }

  /** Without a row, nothing is selected any more. */
  setSelectedItem(
    item: ListItemBase | null | undefined,
    selected = true,
    fireEvent?: boolean,
  ): this {
    this._selection.set(item, selected, fireEvent);
    return this;
  }

  /** With `all`, also those that are remembered but have no row now. */
  getSelectedContexts(all?: boolean): Context[] {
    return this._selection.getContexts(all);
  }

  selectAll(fireEvent?: boolean): this {
    this._selection.selectAll(fireEvent);
    return this;
  }

  /** With `all`, the remembered selections are forgotten too. */
  removeSelections(all?: boolean, fireEvent?: boolean, keepTwoWay?: boolean): this {
    this._selection.removeAll(all, fireEvent, keepTwoWay);
    return this;
  }

  isAllSelectableSelected(): boolean {
    return this._selection.isAllSelected();
  }

  /** Hook: one row or many have changed their selection. */
  _afterSelectionChange(): void {}

  /** Hook: the box at which the user is told that not all entries were selected. */
  _getSelectAllCheckbox(): CheckBox | undefined {
    return undefined;
  }

  // swiping

  swipeOut(callback?: SwipeCallback): this {
    this._swipe.out(callback);
    return this;
  }

  override onswipeleft(event: ControlEvent): void {
    this._swipe.start(event, 'left');
  }

  override onswiperight(event: ControlEvent): void {
    this._swipe.start(event, 'right');
  }

  // keyboard and focus

  getNavigationRoot(): HTMLElement | null {
    return this.getDomRef('listUl');
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getNavigationRoot();
  }

  override applyFocusInfo(info?: FocusInfo): this {
    // The entry that had the focus is gone, so there is no row to give the focus back to.
    if (info?.ofLostEntry) {
      this._navigation.rest();
      return this;
    }
    return super.applyFocusInfo(info);
  }

  /** Registers a part between which Alt and the arrow keys move. Answers the id. */
  addNavSection(id: string): string {
    // The sections are cleared before each rendering, so a part has to be registered anew every
    // time the list is rendered.
    this._navigation._aNavSections.add(id);
    return id;
  }

  _startItemNavigation(onlyIfFocused?: boolean): void {
    this._navigation.start(onlyIfFocused);
  }

  setNavigationItems(navigation: ItemNavigation, root: HTMLElement): void {
    this._navigation.setRows(navigation, root);
  }

  focusPrevious(): void {
    this._navigation.focusPrevious();
  }

  _setFocus(index: number, firstInteractive?: boolean): Promise<void> {
    return this._navigation.focusRow(index, firstInteractive);
  }

  scrollToIndex(index: number): Promise<void> {
    return this._sticky.scrollTo(this._positions.getRowAt(index));
  }

  getStickyStyleValue(): number {
    return this._sticky.getValue();
  }

  /** Pixels that stay free above a focused row, below the sticky areas. */
  getStickyFocusOffset(): number {
    return 0;
  }

  _updateStickyClasses(): void {
    this._sticky.updateClasses();
  }

  _hasColumnHeaders(): boolean {
    return false;
  }

  override onfocusin(event: ControlEvent): void {
    this._navigation.onFocusIn(event);
  }

  override onkeydown(event: ControlEvent): void {
    this._rowKeys.onKeyDown(event);
  }

  override onkawtabnext(event: ControlEvent): void {
    this._navigation.onTab(event, true);
  }

  override onkawtabprevious(event: ControlEvent): void {
    this._navigation.onTab(event, false);
  }

  override onkawshow(event: ControlEvent): void {
    this._navigation.onSectionKey(event, true);
  }

  override onkawhide(event: ControlEvent): void {
    this._navigation.onSectionKey(event, false);
  }

  // what screen readers say

  getAriaRole(): string {
    return 'list';
  }

  /** Rows are counted within their group. */
  _hasNestedGrouping(): boolean {
    return false;
  }

  _skipGroupHeaderFocus(): boolean {
    return false;
  }

  getSize(): number {
    return this._positions.getSize();
  }

  getAccessbilityPosition(item: ListItemBase): Position {
    return this._positions.getPosition(item);
  }

  getAccessibilityStates(): string {
    return this._announcements.getStates();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { description: this._announcements.getDescription(), focusable: true };
  }

  /** Has screen readers say the text for the element; by default for the one that has the focus. */
  updateInvisibleText(text: string, element?: Element | null, prepend?: boolean): void {
    this._announcements.say(text, element, prepend);
  }

  setInvisibleTextAssociation(item: ListItemBase): void {
    this._announcements.sayRow(item);
  }

  removeInvisibleTextAssociation(element: Element | null): void {
    this._announcements.takeBack(element);
  }

  /** Shows a row as focused while the focus is elsewhere, as in the field of a list of suggestions. */
  setFakeFocus(item?: ListItemBase | null): void {
    this._announcements.setFakeFocus(item);
  }

  // reports of the rows

  onItemInserted(item: ListItemBase, selected: boolean): void {
    this._positions.reset();
    this._selection.onInserted(item, selected);
  }

  onItemRemoved(_item: ListItemBase): void {
    // The focus is noted before the positions are dropped, for each row that leaves.
    this._navigation.noteFocus();
    this._positions.reset();
  }

  onItemVisibilityChange(_item: ListItemBase): void {
    this._positions.reset();
    // Remembered until the row has been rendered; onItemDOMUpdate then starts the navigation again
    // with the rows as they are.
    this._navigation._bItemNavigationInvalidated = true;
    if (this.bOutput === true) {
      this._updates.afterVisibilityChange();
    }
    // When the last visible row is hidden, _showsRows is still true but no row is left, so the
    // whole list is rendered. Hiding one of three visible rows doesn't get here.
    if (this.bOutput === true && this._showsRows !== this._hasVisibleItems()) {
      this.invalidate();
    }
  }

  /** Rows have come or gone without a rendering of the list: what counts them has to follow. */
  _onShownRowsChange(): void {
    // The last two steps are also those of onAfterRendering, so a new step that depends on the
    // shown rows probably belongs in both places.
    this._positions.updateDocument();
    this._startItemNavigation(true);
    this._updateInvisibleGroupText();
  }

  /** A row keeps its elements when it is rendered, unless it has come into view. */
  onItemDOMUpdate(_item: ListItemBase): void {
    // While the list itself renders, onAfterRendering starts the navigation once for all rows.
    // Without this test, a list of 100 rows could do so 100 times.
    if (!this._bRendering && this._navigation._bItemNavigationInvalidated) {
      this._startItemNavigation(true);
    }
  }

  onItemSelect(item: ListItemBase, selected: boolean): void {
    // True means that the range has dealt with the change, this row included; passing it on would
    // handle the row a second time.
    if (!this._range.extendTo(item, selected)) {
      this._selection.onUserChange(item, selected);
    }
  }

  onItemSelectedChange(item: ListItemBase, selected: boolean): void {
    this._selection.onChange(item, selected);
  }

  onItemAfterSelectedChange(_item: ListItemBase, _selected: boolean): void {
    this._selection.afterChange();
  }

  onItemPress(listItem: ListItemBase, srcControl?: ControlElement | null): void {
    // An inactive row reports its press as well, but the application doesn't hear of it.
    if (listItem.getType() !== 'Inactive') {
      this.fireItemPress({ listItem, srcControl });
    }
  }

  onItemDelete(listItem: ListItemBase): void {
    // Noted before the event, because a listener will often delete the entry at once, and the row
    // may then have lost its context.
    listItem._deletedPath = listItem.getBindingContextPath();
    this.fireDelete({ listItem });
  }

  onItemKeyDown(item: ListItemBase, event: ControlEvent): void {
    this._range.onKeyDown(item, event);
  }

  onItemKeyUp(_item: ListItemBase, event: ControlEvent): void {
    this._range.onKeyUp(event);
  }

  onItemUpDownModifiers(item: ListItemBase, event: ControlEvent, direction: -1 | 1): void {
    // From the row itself, the keys extend or move the range. From a control inside it they only
    // move on with Ctrl or Meta and without Shift: Ctrl+Down in a field goes to the neighbouring
    // row, while Ctrl+Shift+Down is left to the field.
    if (event.srcControl === item) {
      this._range.step(item, event, direction);
    } else if ((event.ctrlKey || event.metaKey) && !event.shiftKey) {
      this.onItemArrowUpDown(item, event);
    }
  }

  onItemArrowUpDown(item: ListItemBase, event: ControlEvent): void {
    this._rowKeys.moveToNeighbour(item, event);
  }

  onItemFocusIn(
    item: ListItemBase,
    focused: ControlElement | null | undefined,
    event: ControlEvent,
  ): void {
    // Done for whatever got the focus, even a control deep in the row, as sticky areas could cover
    // it.
    this._sticky.keepInView(event.target);
    // The row is only announced when it has the focus itself, and not if the event is marked as
    // having been announced already.
    if (focused === item && !event.isMarked('contentAnnouncementGenerated')) {
      this._announcements.onRowFocus(item);
    }
  }

  onItemContextMenu(item: ListItemBase, event: ControlEvent): void {
    this._rowMenu.open(item, event);
  }

  // rendering

  override onBeforeRendering(): void {
    // Set before any row is rendered, so that their onItemDOMUpdate reports are recognised as part
    // of this rendering.
    this._bRendering = true;
    this._showsRows = this._hasVisibleItems();
    this._positions.reset();
    // The renderer and subclasses register their sections again; without clearing, parts that are
    // no longer shown would stay in the order.
    this._navigation._aNavSections.clear();
    this._swipe.beforeRendering();
  }

  override onAfterRendering(): void {
    // From here on, a report of a rendered row means that the row was rendered by itself.
    this._bRendering = false;
    this._lastMode = this.getMode();
    this._sticky.afterRendering();
    // With true, the navigation is only started if the list has the focus; otherwise the cost is
    // put off until it gets it.
    this._startItemNavigation(true);
    this._updateInvisibleGroupText();
  }
}
export default ListBase;
