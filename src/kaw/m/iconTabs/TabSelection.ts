import type { IconTabBar } from '../IconTabBar.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import type { IconTabHeader } from '../IconTabHeader.ts';
import tabTree from './tabTree.ts';

/** Which tab of a header is selected, and all that shows it: keys, marks and the content of the bar. */
export class TabSelection {
  tab: IconTabFilter | undefined;

  private readonly header: IconTabHeader;
  /** Shown while the tab of the key is disabled: a bar with nothing below its tabs looks empty. */
  private standIn: IconTabFilter | undefined;
  /** That of the tab which was selected before tabs were removed, until the next rendering. */
  private keyBeforeRemovals: string | undefined;
  private isPreserved = false;
  /** A rendering follows, so the document is left alone. */
  private isVerifying = false;

  constructor(header: IconTabHeader) {
    this.header = header;
  }

  /** A tab that can't be selected is ignored. Without one the key stays, and nothing is fired. */
  select(tab: IconTabFilter | null | undefined, isByCode: boolean): void {
    const { header } = this;
    if (!tab) {
      this.mark(false);
      this.tab = undefined;
      return;
    }
    if (!this.isSelectable(tab)) {
      return;
    }

    const bar = header._getBar();
    const previousKey = header.getSelectedKey();
    const key = tab._getNonEmptyKey();
    this.change(tab, isByCode ? undefined : bar);
    this.writeKey(key);

    const source = bar ?? header;
    if (!isByCode || source._bFireSelectEvent) {
      source.fireSelect({ selectedItem: tab, selectedKey: key, item: tab, key, previousKey });
    }
    if (!tab.isDestroyed() && !this.isVerifying) {
      tab._badges.startHiding();
      this.bringIntoStrip(tab._getRootTab());
    }
  }

  /** A header that is not rendered keeps the key for `verify`. */
  selectByKey(given: string): void {
    const { header } = this;
    if (given === header.getSelectedKey()) {
      this.writeKey(given);
      return;
    }

    const key = given || (header.getTabFilters()[0]?._getNonEmptyKey() ?? '');
    const tab = header._findItemByKey(key);
    if (header.getDomRef() && (tab || (key && !header._getBar()))) {
      this.select(tab, true);
    }
    this.writeKey(key);
  }

  /** One that is not opens the list of its sub-tabs instead. */
  isSelectable(tabOrCopy: IconTabFilter): boolean {
    const tab = tabOrCopy._getRealTab();
    if (!tab.getEnabled()) {
      return false;
    }
    if (tab.getItems().length === 0) {
      return true;
    }
    if (tab.getInteractionMode() !== 'Auto') {
      return tab.getInteractionMode() === 'Select';
    }
    const bar = this.header._getBar();
    return !bar || tab._getNestedLevel() > 1 || hasContent(bar) || hasContent(tab);
  }

  /** Before a rendering: makes the tab fit the key, and both fit the tabs that there are now. */
  verify(): void {
    const { header } = this;
    this.keyBeforeRemovals = undefined;
    if (this.tab && this.tab._getIconTabHeader() !== header) {
      this.tab = undefined;
    }
    if (header.getItems().length === 0) {
      return;
    }

    this.endStandIn();
    const tab = this.findWanted();
    this.tab = tab;
    if (tab && this.isSelectable(tab)) {
      this.writeKey(tab._getNonEmptyKey());
    } else if (tab) {
      this.isVerifying = true;
      try {
        this.select(this.findSelectable(tab), true);
      } finally {
        this.isVerifying = false;
      }
      this.tab ??= this.findStandIn();
    }
  }

  /** For a move, in which a tab is removed only to come back. */
  preserve(move: () => void): void {
    this.isPreserved = true;
    try {
      move();
    } finally {
      this.isPreserved = false;
    }
  }

  /**
   * The tab that now stands at the index takes over from a removed one that was, or held, the selected.
   * Where all go, one after the other, the key stays: tabs that are bound may come again.
   */
  afterRemoval(index: number): void {
    if (this.isPreserved || !this.tab || this.tab._getIconTabHeader() === this.header) {
      return;
    }
    const tabs = this.header.getTabFilters();
    const next = tabs[Math.max(0, Math.min(index, tabs.length - 1))];
    this.keyBeforeRemovals ??= this.header.getSelectedKey();

    this.select(next?.getEnabled() ? this.findSelectable(next) : undefined, true);
    if (!next) {
      this.writeKey(this.keyBeforeRemovals);
      this.header._getBar()?._rerenderContent([]);
    }
  }

  /** A sub-tab has no element, so its tab in the strip bears the marks. A collapsed bar shows none. */
  mark(isSelected: boolean): void {
    const element = this.tab?._getRootTab().getDomRef();
    const isMarked = isSelected && (this.header._getBar()?.getExpanded() ?? true);

    element?.classList.toggle('kawMITBSelected', isMarked);
    element?.setAttribute('aria-selected', String(isMarked));
  }

  private findWanted(): IconTabFilter | undefined {
    const { header } = this;
    const key = header.getSelectedKey();
    const [first] = header.getVisibleTabFilters();
    let { tab } = this;

    if (!tab || (key && key !== tab._getNonEmptyKey())) {
      tab = header._findItemByKey(key) ?? (header._getBar() || !key ? first : undefined);
    }
    return tab && !tab.getVisible() && !header._isInsideToolHeader() ? (first ?? tab) : tab;
  }

  /** Only for content of its own: what tabs share, or what the page shows for them, still follows the key. */
  private findStandIn(): IconTabFilter | undefined {
    const bar = this.header._getBar();
    const tabs = bar && !hasContent(bar) ? this.header.getVisibleTabFilters() : [];
    this.standIn = tabs.flatMap((tab) => this.findSelectable(tab) ?? []).find(hasContent);
    return this.standIn;
  }

  /** The key, which is still the same, leads to the wanted tab again. But who types here has chosen this one. */
  private endStandIn(): void {
    if (this.tab && this.tab === this.standIn) {
      const content = this.header._getBar()?.getDomRef('content');
      if (content?.contains(document.activeElement)) {
        this.writeKey(this.tab._getNonEmptyKey());
      } else {
        this.tab = undefined;
      }
    }
  }

  /** The tab itself, or the first below it that can stand in for it. */
  private findSelectable(tab: IconTabFilter): IconTabFilter | undefined {
    const below = tab._getAllSubFilters().filter(tabTree.isReachable);
    return [tab, ...below].find((each) => this.isSelectable(each));
  }

  /** `pressedBar` is the bar where the user has made the change, which may open or close it. */
  private change(tab: IconTabFilter, pressedBar: IconTabBar | undefined): void {
    const former = this.tab;
    const mayToggle = !!pressedBar?.getExpandable() && tab.getVisible();

    if (tab === former) {
      if (mayToggle) {
        pressedBar?._toggleExpandCollapse();
      }
      return;
    }
    this.mark(false);
    this.tab = tab;
    if (!tab.getVisible() || this.isVerifying) {
      return;
    }

    const bar = this.header._getBar();
    this.mark(true);
    bar?.getDomRef('content')?.setAttribute('aria-labelledby', tab._getRootTab().getId());
    if (mayToggle && !bar?.getExpanded()) {
      bar?._toggleExpandCollapse(true);
    } else if (bar?.getExpanded() && (!former || hasContent(former) || hasContent(tab))) {
      bar._rerenderContent(bar._getShownContent());
    }
  }

  private writeKey(key: string): void {
    this.header.setProperty('selectedKey', key, true);
    this.header._getBar()?.setProperty('selectedKey', key, true);
  }

  /** With buttons at both ends the strip stands still for as long as it shows the tab. */
  private bringIntoStrip(root: IconTabFilter): void {
    const { header } = this;
    if (header.getTabsOverflowMode() === 'End' || !header._overflow.isInStrip(root)) {
      header._setItemsForStrip();
    } else {
      header._initItemNavigation();
    }
  }
}

export default TabSelection;

function hasContent(owner: IconTabBar | IconTabFilter): boolean {
  return owner.getContent().length > 0;
}
