/** The parts of a list that stay in view while its rows scroll, and that must not hide the focused row. */
import { ManagedObjectWatcher } from '../../ui/base/ManagedObjectWatcher.ts';
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import nextFrame from '../../ui/dom/nextFrame.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { Sticky } from '../library.ts';
import scrollDelegateOf from './scrollDelegateOf.ts';

interface Area {
  bit: number;
  isShown(list: ListBase): boolean;
  find(list: ListBase): Element | null | undefined;
}

/** From the top down. */
const AREAS: Record<Sticky, Area> = {
  HeaderToolbar: {
    bit: 1,
    isShown: (list) => list.getHeaderToolbar()?.getVisible() ?? !!list.getHeaderText(),
    find: (list) => list.getHeaderToolbar()?.getDomRef() ?? list.getDomRef('header'),
  },
  InfoToolbar: {
    bit: 2,
    isShown: (list) => !!list.getInfoToolbar()?.getVisible(),
    find: (list) => list.getInfoToolbar()?.getDomRef()?.parentElement,
  },
  ColumnHeaders: {
    bit: 4,
    isShown: (list) => list._hasColumnHeaders(),
    // it is the cells that stick, not their row
    find: (list) => list.getDomRef('tblHeader')?.firstElementChild,
  },
  GroupHeaders: {
    bit: 8,
    isShown: (list) => list.isGrouped(),
    find: (list) => list.getDomRef()?.querySelector('li.kawMGHLI, .kawMGHLI > td'),
  },
};

export class StickyAreas {
  readonly _list: ListBase;
  /** As the document shows it. */
  _iStickyValue = 0;
  _watcher: ManagedObjectWatcher | undefined;
  _resizeId: string | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  destroy(): void {
    this._watcher?.disconnect();
    ResizeHandler.deregister(this._resizeId);
  }

  afterRendering(): void {
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = undefined;
    this._watchToolbars();
    if (this._iStickyValue > 0) {
      this._place();
      // heights are unknown while the list is hidden
      this._resizeId = ResizeHandler.register(this._list, () => this._place());
    }
  }

  /** A toolbar hides and shows without a rendering of the list. */
  _watchToolbars(): void {
    const list = this._list;
    this._watcher?.disconnect();
    for (const toolbar of [list.getHeaderToolbar(), list.getInfoToolbar()]) {
      if (toolbar && list.getSticky()?.length) {
        this._watcher ??= new ManagedObjectWatcher(() => list._updateStickyClasses());
        this._watcher.observe(toolbar, { properties: ['visible'] });
      }
    }
  }

  /** The bits of the areas that stick. */
  getValue(): number {
    this._iStickyValue = this._getAreas().reduce((value, { bit }) => value | bit, 0);
    return this._iStickyValue;
  }

  updateClasses(): void {
    const former = this._iStickyValue;
    const value = this.getValue();
    const classes = this._list.getDomRef()?.classList;
    if (classes && value !== former) {
      classes.remove(`kawMSticky${former}`);
      classes.toggle('kawMSticky', value > 0);
      classes.toggle(`kawMSticky${value}`, value > 0);
      this._place();
    }
  }

  /** Each area stops below those above it that stick too. */
  _place(): void {
    const areas = this._getAreas();
    let top = 0;
    for (const [name, area] of Object.entries(AREAS)) {
      const element = areas.includes(area) && area.find(this._list);
      const place = element ? `${top}px` : '';
      this._list.getDomRef()?.style.setProperty(`--kawMSticky${name}`, place);
      top += element ? Math.trunc(PageGeometry.boxOf(element).height) : 0;
    }
    this._list.getDomRef()?.style.setProperty('--kawMStickyRows', `${top}px`);
  }

  /**
   * Scrolls an element out from under the areas. One that is further up stays there: it has the focus back, as
   * after a dialog, and its user has scrolled on since.
   */
  keepInView(element: Element): void {
    const scroller = this._iStickyValue > 0 && scrollDelegateOf(this._list, true);
    if (!scroller) {
      return;
    }
    const box = Geometry.boxOf(element);
    const top = Math.round(box.y);
    const isCovered = this._getBoxes().some(
      ({ y, height }) => height > 0 && Math.trunc(y + height) > top && box.y + box.height >= y,
    );
    if (isCovered) {
      const offset = -this._getHeight() - this._list.getStickyFocusOffset();
      nextFrame(() => scroller.scrollToElement(element, 0, [0, offset], true));
    }
  }

  /** Waits for a rendering that is due. Rejects where there is no row, or nothing that scrolls. */
  async scrollTo(row: ListItemBase | undefined): Promise<void> {
    const scroller = scrollDelegateOf(this._list, true);
    if (!row || !scroller) {
      return Promise.reject();
    }
    await new Promise((resolve) => setTimeout(resolve, 0));
    const element = row.getDomRef();
    if (element) {
      scroller.scrollToElement(element, 0, [0, -this._getHeight()], true);
    }
  }

  /** Unless the top is in view or below it, or the user is at work in a row. */
  scrollToTop(): void {
    const list = this._list;
    const root = list.getDomRef();
    const scroller = scrollDelegateOf(list, true);
    const container = scroller?.getContainerDomRef();
    const isAtWork = list.getItemsContainerDomRef()?.contains(document.activeElement);
    if (root && scroller && container && !isAtWork && !list._isGrowingUpwards()) {
      const hidden = Geometry.boxOf(container).y - Geometry.boxOf(root).y;
      if (hidden > 0) {
        scroller.scrollTo(scroller.getScrollLeft(), scroller.getScrollTop() - hidden);
      }
    }
  }

  _getAreas(): Area[] {
    return (this._list.getSticky() ?? [])
      .map((name) => AREAS[name])
      .filter((area) => area.isShown(this._list));
  }

  _getBoxes() {
    return this._getAreas()
      .flatMap((area) => area.find(this._list) ?? [])
      .map((element) => Geometry.boxOf(element));
  }

  _getHeight(): number {
    return this._getBoxes().reduce((sum, { height }) => sum + Math.trunc(height), 0);
  }
}
export default StickyAreas;
