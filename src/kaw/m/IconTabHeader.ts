/*
 * Keeps a strip of tabs and leaves most of the work to four helpers made in `init`, for selection,
 * overflow, keyboard navigation and reordering. Before a rendering the selection is verified;
 * after it the overflow is updated first and the navigation second, since the latter includes the
 * overflow buttons that are shown. Taps and key presses meet in `_handleActivation`, which selects
 * a tab or opens its list. Changes to the items invalidate the surrounding bar, if there is one,
 * because its panel depends on the selection.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { IconTabBar } from './IconTabBar.ts';
import type { IconTabFilter } from './IconTabFilter.ts';
import IconTabHeaderRenderer from './IconTabHeaderRenderer.ts';
import type { Side } from './iconTabs/fitTabs.ts';
import headerMetadata from './iconTabs/headerMetadata.ts';
import { TabNavigation } from './iconTabs/TabNavigation.ts';
import { TabOverflow } from './iconTabs/TabOverflow.ts';
import { type DropEvent, TabReordering } from './iconTabs/TabReordering.ts';
import { TabSelection } from './iconTabs/TabSelection.ts';
import tabTree, { type TabItem } from './iconTabs/tabTree.ts';
import pressKeys from './shared/pressKeys.ts';
import './library.ts';

const COMPACT = 'kawUiSizeCompact';

/** A strip of tabs, of which one, at any depth, is selected. It stands alone or heads an `IconTabBar`. */
export class IconTabHeader extends Control {
  static {
    declareClass(this, 'kaw.m.IconTabHeader', {
      metadata: {
        library: 'kaw.m',
        properties: {
          ...headerMetadata.properties,
          /** A tab without a key goes by its id. */
          selectedKey: { type: 'string', defaultValue: '' },
          backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: 'Solid' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.m.IconTab', multiple: true, singularName: 'item' },
          _overflow: { type: 'kaw.m.IconTabFilter', multiple: false, visibility: 'hidden' },
          _startOverflow: { type: 'kaw.m.IconTabFilter', multiple: false, visibility: 'hidden' },
        },
        events: headerMetadata.events,
      },
      renderer: IconTabHeaderRenderer,
    });
  }

  /**
   * These are declared without being defined: `declare` emits no code, so a value set while
   * `super(...)` runs is kept. An ordinary class field would be reset to undefined right after it.
   */
  declare _selection: TabSelection;
  declare _overflow: TabOverflow;
  declare _navigation: TabNavigation;
  declare _reordering: TabReordering;
  declare _oAriaHeadText: InvisibleText | undefined;
  /** False from the start of a rendering to its very end. */
  declare _bIsRendered: boolean;
  /** A selection by code fires `select` too. */
  declare _bFireSelectEvent: boolean | undefined;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<IconTabHeader>) {
    super(...args);
  }

  override init(): void {
    this._bIsRendered = false;
    this._selection = new TabSelection(this);
    this._overflow = new TabOverflow(this);
    this._navigation = new TabNavigation(this);
    this._reordering = new TabReordering(this);
  }

  override exit(): void {
    this._selection.tab = undefined;
    this._overflow.destroy();
    this._navigation.destroy();
    // The text is held in a plain field and not in an aggregation, so it has to be destroyed by
    // hand.
    this._oAriaHeadText?.destroy();
  }

  // selection

  get oSelectedItem(): IconTabFilter | undefined {
    return this._selection.tab;
  }

  /** An empty key stands for the first tab. */
  setSelectedKey(key: string | null | undefined): this {
    this._selection.selectByKey(this.validateProperty('selectedKey', key));
    return this;
  }

  /**
   * A call without the flag counts as the user's, as in `_handleActivation`; code that selects on
   * its own has to pass true.
   */
  setSelectedItem(tab: IconTabFilter | null | undefined, isByCode = false): this {
    this._selection.select(tab, isByCode);
    return this;
  }

  /**
   * The popover lists ask here too, so a row and a tab in the strip follow the same rule.
   */
  _isSelectable(tab: IconTabFilter): boolean {
    return this._selection.isSelectable(tab);
  }

  // items

  addItem(item: TabItem): this {
    // An index beyond the end means the end. Going through `insertItem` gives added items the same
    // key check.
    return this.insertItem(item, Number.POSITIVE_INFINITY);
  }

  insertItem(item: TabItem, index: number): this {
    const key = tabTree.isFilter(item) && item.getKey();
    // A duplicate is reported but still inserted; `_findItemByKey` then returns the first match.
    // The comparison covers the top level, skips the tab itself and does not run for an empty key.
    if (key && this.getTabFilters().some((tab) => tab !== item && tab.getKey() === key)) {
      Log.warning(
        `kaw.m.IconTabHeader: duplicate key '${key}' inside the IconTabFilter. Please use unique keys.`,
      );
    }
    return this.insertAggregation('items', item, index)._invalidateWithBar();
  }

  removeItem(item: TabItem | string | number, suppressInvalidate?: boolean): TabItem | null {
    const removed = this.removeAggregation('items', item, suppressInvalidate);
    return tabTree.isItem(removed) ? removed : null;
  }

  /** Unless the change is to go unnoticed, the selection of a removed tab passes to its neighbour. */
  override removeAggregation(...args: Parameters<Control['removeAggregation']>) {
    const [name, , suppressInvalidate] = args;
    // The list has to be taken before the removal, as the tab is no longer found afterwards.
    // Removing B from A, B, C yields 1, the index at which C now stands; an item that is not a tab
    // yields -1.
    const tabs: unknown[] = this.getTabFilters();
    const removed = super.removeAggregation(...args);
    if (removed && name === 'items' && !suppressInvalidate) {
      this._selection.afterRemoval(tabs.indexOf(removed));
      // `_invalidateWithBar` may go straight to the bar, past a suppression that is set on the
      // header, so that is checked first.
      if (!this.isInvalidateSuppressed()) {
        this._invalidateWithBar();
      }
    }
    return removed;
  }

  /** The user stays at a tab when others come or go before it. */
  override _holdsUserState(aggregationName: string): boolean {
    return aggregationName === 'items';
  }

  removeAllItems(): TabItem[] {
    return this._invalidateWithBar().removeAllAggregation('items').filter(tabTree.isItem);
  }

  destroyItems(): this {
    return this._invalidateWithBar().destroyAggregation('items');
  }

  /**
   * Top level only, hidden tabs included; sub-tabs have to be fetched with `tabTree.flatten`.
   */
  getTabFilters(): IconTabFilter[] {
    return tabTree.itemsOf(this).filter(tabTree.isFilter);
  }

  getVisibleTabFilters(): IconTabFilter[] {
    return this.getTabFilters().filter((tab) => tab.getVisible());
  }

  /** The first in the order of the tree: the sub-tabs of a tab come before the tab after it. */
  _findItemByKey(key: string): IconTabFilter | undefined {
    const tabs = tabTree.flatten(this.getTabFilters()).filter(tabTree.isFilter);
    return tabs.find((tab) => tab._getNonEmptyKey() === key);
  }

  // surroundings

  _getBar(): IconTabBar | undefined {
    const parent = this.getParent<IconTabBar>();
    return parent?.isA('kaw.m.IconTabBar') ? parent : undefined;
  }

  _isInsideToolHeader(): boolean {
    return !!this.getParent()?.isA('kaw.m.IToolHeader');
  }

  _invalidateWithBar(): this {
    // The bar draws the header together with the panel, so one call on it covers both.
    (this._getBar() ?? this).invalidate();
    return this;
  }

  // rendering

  isInlineMode(): boolean {
    return this.getInline();
  }

  _isDrawnInline(): boolean {
    // Tabs with text alone are drawn inline even if the property is false; a single icon or count
    // in the strip ends that. A header without tabs counts as inline too.
    return this.getInline() || !this.getTabFilters().some((tab) => tab.getIcon() || tab.getCount());
  }

  _getInvisibleHeadText(text: string): InvisibleText {
    this._oAriaHeadText ??= new InvisibleText(this.getId('ariaHeadText'));
    return this._oAriaHeadText.setText(text);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._navigation.getEntry() ?? this.getDomRef();
  }

  override onBeforeRendering(): void {
    this._bIsRendered = false;
    this._overflow.unwatch();
    this._overflow.resetTexts();
    // Has to happen before the renderer runs, so that the strip is drawn with a verified
    // selection.
    this._selection.verify();
    this._reordering.configure(this);
  }

  override onAfterRendering(): void {
    const root = this.getDomRef()!;
    const density = this.getTabDensityMode();
    // The search starts at the parent because `closest` includes the element itself: the root may
    // still carry the class from an earlier pass and would then inherit from itself.
    const inheritsCompact = density === 'Inherit' && !!root.parentElement?.closest(`.${COMPACT}`);

    root.classList.toggle(COMPACT, density === 'Compact' || inheritsCompact);
    this._selection.mark(true);
    this.oSelectedItem?._badges.hide();
    this._overflow.watch(root);
    this._setItemsForStrip();
    for (const tab of this.getVisibleTabFilters()) {
      tab._onAfterParentRendering();
    }
    // Set last, so that whoever reads the flag during the steps above still sees an unfinished
    // rendering.
    this._bIsRendered = true;
  }

  _setItemsForStrip(): void {
    // The update comes first because `_initItemNavigation` asks `isShown`, whose answer may change
    // with it.
    this._overflow.update();
    this._initItemNavigation();
  }

  _initItemNavigation(): void {
    // Gives an array of one or none, so that spreading it leaves no gap: with only the end
    // overflow shown, the order is the tabs, then that button.
    const button = (side: Side) =>
      this._overflow.isShown(side) ? [this._overflow.getButton(side)] : [];
    this._navigation.update(
      [...button('start'), ...this.getTabFilters(), ...button('end')],
      this.oSelectedItem?._getRootTab(),
      this.getEnableTabReordering(),
    );
  }

  // input

  override ontap(event: ControlEvent): void {
    this._handleActivation(event);
  }

  override onkeydown(event: ControlEvent): void {
    if (pressKeys.pressesOnDown(this, event)) {
      this._handleActivation(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this._handleActivation(event);
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  override ondragrearranging(event: ControlEvent): void {
    this._reordering.moveInStrip(event);
  }

  _handleDragAndDrop(event: DropEvent): void {
    this._reordering.dropInStrip(event);
  }

  /** The arrow of a tab handles its press itself. */
  _handleActivation(event: ControlEvent): void {
    // The element that was hit may lie deep inside a tab, so the search goes up to the tab's
    // element and from there to its control.
    const tab = Control.closestTo(event.target.closest('.kawMITBItem'));
    if (!tabTree.isFilter(tab) || event.srcControl === tab.getAggregation('_expandIcon')) {
      return;
    }

    if (event.target.id) {
      event.preventDefault();
    }
    // An overflow button opens its list, as does a tab that has sub-tabs but cannot be selected
    // itself. For a disabled tab, or one without a list, `_expandButtonPress` does nothing, so no
    // check is needed here.
    if (tab._overflowSide || !this._isSelectable(tab)) {
      tab._expandButtonPress();
    } else {
      this.setSelectedItem(tab);
    }
  }
}

export default IconTabHeader;
