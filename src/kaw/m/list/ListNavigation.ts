/**
 * Moves the keyboard focus into a list, among its rows and out of it. The Tab key meets the list as one
 * stop at either end, its root and the element after it, which pass the focus on to the current row.
 */
import { ItemNavigation } from '../../ui/core/delegate/ItemNavigation.ts';
import focusOwner from '../../ui/core/element/focusOwner.ts';
import Reference from '../../ui/core/popup/Reference.ts';
import Device from '../../ui/Device.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import focusRing from '../popup/focusRing.ts';
import rearrangingReasons from './rearrangingReasons.ts';
import tabbablesIn from './tabbablesIn.ts';

const STOPS = '.kawMLIBFocusable, .kawMTblCellFocusable';

export class ListNavigation {
  readonly _list: ListBase;
  /** Ids of the parts between which Alt and the arrow keys move. */
  readonly _aNavSections = new Set<string>();
  /** The rows have changed while the focus was elsewhere. */
  _bItemNavigationInvalidated = false;
  /** The focus was among the rows when these began to change. */
  private wasInside = false;
  /** At which item that was. */
  private formerIndex = -1;
  /** Since then a search or another order has brought other rows. */
  private isRearranged = false;
  /** The focus has stayed on the list itself, and goes on to a row only when the user moves it. */
  private isResting = false;
  /** Where the row stood that has left the focus to the list, if one has. */
  private lostIndex = -1;
  /** To this one the user has come by "More" in a table for editing, and goes on to its fields. */
  private pageStart: HTMLElement | null = null;
  /** The user has come by Tab before the rows of a search or another order, and means the first of these. */
  private isAhead = false;

  constructor(list: ListBase) {
    this._list = list;
  }

  start(onlyIfFocused?: boolean): void {
    const list = this._list;
    this.keepFocusSoon();
    const root = Device.system.desktop && list.getNavigationRoot();
    if (!root) {
      return;
    }
    const isBare = !list.getShowNoData() && !list._hasVisibleItems();
    list.getDomRef()?.classList.toggle('kawMListPreventFocus', isBare);

    if (isBare) {
      this.destroyItemNavigation();
    } else if (onlyIfFocused && !root.contains(document.activeElement)) {
      this._bItemNavigationInvalidated = true;
    } else {
      list._oItemNavigation ??= this._createItemNavigation();
      list._oItemNavigation.setPageSize(list.getGrowingThreshold()).setRootDomRef(root);
      list.setNavigationItems(list._oItemNavigation, root);
      this._bItemNavigationInvalidated = false;
      this.passFocusOn();
    }
  }

  /** To be told before rows go. */
  noteFocus(): void {
    if (!this.wasInside && this._list.getNavigationRoot()?.contains(focusOwner.get())) {
      this.wasInside = true;
      this.isRearranged = false;
      this.formerIndex = this._list._oItemNavigation?.getFocusedIndex() ?? -1;
    }
  }

  /** When the rows that have gone have left the page, too. */
  keepFocusSoon(): void {
    if (this.wasInside) {
      this._list._updates._timers.restart('focus', () => this.keepFocus());
    }
  }

  destroyItemNavigation(): void {
    const list = this._list;
    if (list._oItemNavigation) {
      list.removeDelegate(list._oItemNavigation);
      list._oItemNavigation.destroy();
      list._oItemNavigation = undefined;
    }
  }

  setRows(navigation: ItemNavigation, root: HTMLElement): void {
    const selector = this._list._skipGroupHeaderFocus() ? '.kawMLIB:not(.kawMGHLI)' : '.kawMLIB';
    const rows = Array.from(root.querySelectorAll<HTMLElement>(selector)).filter(
      (row) => row.parentElement === root,
    );
    navigation.setItemDomRefs(rows);
    if (navigation.getFocusedIndex() < 0) {
      navigation.setFocusedIndex(this._list._isGrowingUpwards() ? rows.length - 1 : 0);
    }
  }

  forgetFocusedRow(): void {
    if (document.activeElement !== this._list.getDomRef('nodata')) {
      this._list._oItemNavigation?.setFocusedIndex(-1);
    }
  }

  /** Whoever comes to other rows, or to another order, begins with the first one, and not where somebody was before. */
  startOver(): void {
    this.isRearranged = true;
    if (this.isAhead) {
      this.isAhead = false;
      this.formerIndex = 0;
      // who has pressed a field meanwhile means that one, and who reads the rows goes on from one that stays
      const owner = this._list.getKeyboardMode() === 'Edit' ? focusOwner.get() : null;
      if (owner?.matches(STOPS) && this._list.getNavigationRoot()?.contains(owner)) {
        this.rest(0);
      }
    }
    const row = this._list._oItemNavigation?.getFocusedDomRef();
    if (!row?.contains(document.activeElement)) {
      this.forgetFocusedRow();
      this._bItemNavigationInvalidated = true;
    }
  }

  /** A focus that has come to the root goes on to the current row. */
  passFocusOn(): void {
    if (!this.isResting && document.activeElement === this._list.getNavigationRoot()) {
      this.focusPrevious();
    }
  }

  /**
   * A row that goes may take the focus with it. The list has it then and not another row, since that
   * would open by an Enter that was meant for the former one.
   */
  private keepFocus(): void {
    const { activeElement, body } = document;
    const isReleased =
      activeElement === body || activeElement?.hasAttribute(Reference.POPUP_ATTRIBUTE);
    const isLost = this.wasInside && isReleased;
    this.wasInside = false;
    if (isLost && Device.system.desktop) {
      this.rest(this.formerIndex);
    }
  }

  /** Gives the focus to the list itself. */
  rest(lostIndex = -1): void {
    const list = this._list;
    this.lostIndex = lostIndex;
    const noData = list.getDomRef('nodata');
    this.forgetFocusedRow();
    this.isResting = !noData;
    list._bIgnoreFocusIn = !noData;
    (noData ?? list.getNavigationRoot())?.focus({ preventScroll: true });
    list._bIgnoreFocusIn = false;
    this.start();
  }

  /**
   * An arrow key leads from the list itself to its current row. Where a row has gone, that is the next one: from the first,
   * another Delete would take an entry that nobody has looked for.
   */
  enterRows(): void {
    // a search that finds the same rows has forgotten the current one, and renders none
    this.start();
    if (this.isResting && this.lostIndex >= 0 && !this.isRearranged) {
      this._list._oItemNavigation?.setFocusedIndex(this.lostIndex);
    }
    this.focusPrevious();
  }

  focusPrevious(): void {
    const row = this._list._oItemNavigation?.getFocusedDomRef();
    if (row) {
      this.isAhead = this.awaitsOtherRows();
      this._list._announcements.bAnnounceDetails = true;
      // a text that is typed before the answer would go to a former row
      const entersField = this._list.getKeyboardMode() === 'Edit' && !this.isAhead;
      focusRing.enter((entersField && this.findField(row)) || row);
    }
  }

  /** From the header of a group, or a row whose fields are disabled, the Tab key would leave the list. */
  private findField(stop: HTMLElement): HTMLElement | null {
    const scope = this._list.getNavigationRoot()!;
    const { element, startOver } = Focusable.findTabbable(stop, { scope, forward: true });
    return startOver ? null : element;
  }

  private awaitsOtherRows(): boolean {
    const list = this._list;
    const isReading = !!list._getItemsBinding()?.isReading();
    return isReading && rearrangingReasons.has(list._updates._reason ?? '');
  }

  focusRow(index: number, firstInteractive?: boolean): Promise<void> {
    const row = this._list._positions.getRowAt(index);
    if (!row) {
      return Promise.reject();
    }
    const inner = firstInteractive ? row.getTabbables()[0] : undefined;
    (inner ?? row).focus();
    return Promise.resolve();
  }

  /** The row has come by "More". A key that is pressed once more, for the next page, changes no field there. */
  enterPage(row: ListItemBase): void {
    row.focus();
    this.pageStart = this._list.getKeyboardMode() === 'Edit' ? row.getFocusDomRef() : null;
  }

  onFocusIn(event: ControlEvent): void {
    const list = this._list;
    const { target } = event;
    if (list._bIgnoreFocusIn) {
      list._bIgnoreFocusIn = false;
      event.stopImmediatePropagation(true);
      return;
    }
    this.isResting &&= [target, event.relatedTarget].some(focusOwner.isLayer);
    if (this._bItemNavigationInvalidated) {
      this.start();
    }
    list.setFakeFocus(null);

    if (target === list.getDomRef('nodata')) {
      list._announcements.sayNoData(target);
    } else if (target === list.getNavigationRoot()) {
      this.passFocusOn();
      event.stopImmediatePropagation(true);
    } else if (target !== list.getDomRef('after')) {
      this._noteStopAround(target);
    } else if (!event.isMarked() && list._oItemNavigation) {
      this.focusPrevious();
      event.setMarked();
    }
  }

  /** From a row, a cell, or the last control of the rows, Tab leaves the list. */
  onTab(event: ControlEvent, forward: boolean): void {
    const list = this._list;
    const root = list.getNavigationRoot();
    const { target } = event;
    if (event.isMarked() || !root?.contains(target)) {
      return;
    }
    if (target === root) {
      if (forward && this.isResting && this.lostIndex >= 0) {
        this.goOnAfterLostRow();
      }
      return;
    }
    if (forward && target === this.pageStart) {
      this.pageStart = null;
    } else if (
      target.matches(STOPS) ||
      Focusable.findTabbable(target, { scope: root, forward }).startOver
    ) {
      this.forwardTab(forward);
      event.setMarked();
    }
  }

  /**
   * Who has typed into a row that has gone means the field of the next one, not that of the first. The key's own
   * effect leads there from the row.
   */
  private goOnAfterLostRow(): void {
    const list = this._list;
    const items = list._oItemNavigation?.getItemDomRefs() ?? [];
    const hasFields = (item: HTMLElement) =>
      item.matches('.kawMLIB') && tabbablesIn(item).length > 0;
    // the header of the next group may stand there
    const next = items.slice(this.lostIndex).find(hasFields);
    if (next) {
      list._bIgnoreFocusIn = true;
      next.focus({ preventScroll: true });
      list._bIgnoreFocusIn = false;
    } else if (this.lostIndex >= items.length || items.some(hasFields)) {
      this.forwardTab(true);
    }
  }

  /** Puts the focus on the list's end, from where the key's own effect takes it further. */
  forwardTab(forward: boolean): void {
    const list = this._list;
    list._bIgnoreFocusIn = true;
    const end = forward ? list.getDomRef('after') : list.getNavigationRoot();
    end?.focus({ preventScroll: true });
    list._bIgnoreFocusIn = false;
  }

  onSectionKey(event: ControlEvent, forward: boolean): void {
    const isOnStop = event.target.matches(STOPS) || this._aNavSections.has(event.target.id);
    if (event.which !== Keys.F4 && isOnStop && !event.isMarked() && this._navToSection(forward)) {
      event.preventDefault();
      event.setMarked();
    }
  }

  _navToSection(forward: boolean): HTMLElement | undefined {
    const sections = [...this._aNavSections].flatMap((id) => document.getElementById(id) ?? []);
    const current = Math.max(
      0,
      sections.findIndex((section) => section.contains(document.activeElement)),
    );
    const others = [...sections.slice(current + 1), ...sections.slice(0, current)];
    const target = (forward ? others : others.reverse())
      .map((section) => this._getEntryOf(section))
      .find((element) => Focusable.isFocusable(element));
    target?.focus();
    return target;
  }

  _getEntryOf(section: HTMLElement): HTMLElement | undefined {
    if (section !== this._list.getItemsContainerDomRef()) {
      return Focusable.isFocusable(section) ? section : tabbablesIn(section)[0];
    }
    const current = this._list._oItemNavigation?.getFocusedDomRef();
    return current && section.contains(current)
      ? current
      : (section.querySelector<HTMLElement>('.kawMLIB') ?? undefined);
  }

  /** The navigation goes on from the row or cell in which a control has got the focus. */
  _noteStopAround(target: HTMLElement): void {
    const navigation = this._list._oItemNavigation;
    const stop = !target.matches(STOPS) && target.closest<HTMLElement>(STOPS);
    const index = navigation && stop ? navigation.getItemDomRefs().indexOf(stop) : -1;
    if (navigation && index >= 0) {
      const column = this._list.getKeyboardMode() === 'Edit' ? 0 : index % navigation.iColumns;
      navigation.setFocusedIndex(index - column);
    }
  }

  _createItemNavigation(): ItemNavigation {
    const navigation = new ItemNavigation(null, [], true)
      .setCycling(false)
      .setTableMode(true, true)
      .setColumns(1)
      .setDisabledModifiers({
        kawnext: ['alt', 'meta', 'ctrl'],
        kawprevious: ['alt', 'meta', 'ctrl'],
      });
    this._list.addDelegate(navigation);
    return navigation;
  }
}
export default ListNavigation;
