/*
 * Builds a floating menu of the objects that fit a feed, and reports the one that is chosen. The
 * constructor filters the objects and makes the items; open puts the menu on the page, places it
 * and starts listening for keys, outside clicks and resizing; close undoes this and destroys the
 * control. Each item carries its object as jQuery data. Mouse and keys share one highlight, a
 * class on the item, which the key handler reads to know what to choose, unfold or move from.
 */
import CSSConst from '../../constants/CSSConst.ts';
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import AnalyticalType from '../../feeds/AnalyticalType.ts';
import FeedUtils from '../../feeds/FeedUtils.ts';
import LangManager from '../../managers/LangManager.ts';
import UIControl from '../../UIControl.ts';
import className from '../../utils/className.ts';
import createPart from '../../utils/createPart.ts';
import Utils from '../../utils/Utils.ts';
import watchOutside from '../watchOutside.ts';
import FeedListEvent from './FeedListEvent.ts';
import KeyboardMode from './KeyboardMode.ts';
import placeFeedList from './placeFeedList.ts';

type Wrapped = JQuery<HTMLElement>;

/** Where a list opens, on the page: beside something of that width. */
export interface Dock {
  x: number;
  y: number;
  shelfWidth: number;
}

const { COMMON_PREFIX } = CSSConst;
const LIST = `${COMMON_PREFIX}feedlist`;
const ITEM = `${LIST}-li`;
const HIGHLIGHT = `${ITEM}-highlight`;
const BUTTON = `${ITEM}-button`;
const ICON = `${COMMON_PREFIX}tab-icon`;

const HEADERS: Readonly<Record<string, string>> = {
  measure: 'VIZ_FEEDLIST_MEASURES',
  dimension: 'VIZ_FEEDLIST_DIMENSIONS',
  subtotal: 'VIZ_FEEDLIST_SUBTOTALS',
  geography: 'VIZ_FEEDLIST_GEOGRAPHIES',
};

/** Offers the analysis objects that a feed takes and does not hold yet. Made for one opening. */
export class FeedList extends UIControl<FeedListEvent> {
  static {
    className(this, 'kaw.viz.controls.common.views.FeedList');
  }

  /**
   * The delayed removal in close runs after destroy and still needs the element.
   */
  private readonly _root$ = this._dom$;
  private readonly _container$ = createPart(`${LIST}-container`);
  private readonly _content$ = createPart(`${LIST}-content`);
  private readonly _header$ = createPart(`${LIST}-header`);
  private readonly _list$ = createPart(`${LIST}-items`, 'ul');
  private readonly _arrow$ = createPart(`${LIST}-arrow`);
  private _dock: Dock | (() => Dock) | undefined;
  private _stopWatching: (() => void) | undefined;
  private _opener: HTMLElement | null = null;
  private readonly _keyboard = new KeyboardMode(() => this._highlight(null));

  constructor(
    element: HTMLElement,
    offered: readonly AnalysisObject[] | null | undefined,
    feedingType: string,
    excluded: readonly { id(): string }[],
  ) {
    super(element);
    const listed = (offered ?? []).filter(
      (object) =>
        !excluded.some((other) => other.id() === object.id()) &&
        FeedUtils.feedCompatible(feedingType, object.type(), object.dataType()),
    );
    const label = LangManager.get(HEADERS[feedingType.toLowerCase()] ?? '');

    // The number is set once. A hierarchy counts as one, whether its levels are shown or not, and
    // without offered objects the header shows 0.
    this._header$.text(`${label} (${listed.length})`);
    this._list$.attr({ role: 'menu', 'aria-label': label });
    this._list$.append(...listed.map((object) => this._createItem(object, object.name())));
    this._content$.append(this._header$, this._list$);
    this._container$.append(this._arrow$, this._content$);
    this._root$.addClass(LIST).append(this._container$);
  }

  open(dock: Dock | (() => Dock)): void {
    this._dock = dock;
    this._opener = document.activeElement as HTMLElement | null;
    // Comes before _relocate, since an element outside the document has no size by which it could
    // be placed.
    this._root$.appendTo(document.body);
    this._dispatchEvent(new FeedListEvent(FeedListEvent.DROP_DOWN_OPENED, this));
    this._relocate();
    this._stopWatching = watchOutside(
      (target) => this._root$[0].contains(target),
      () => this.close(),
    );
    // Caught on the way down from the document, so the list gets the keys before the focused
    // element does. close has to pass the same flag, or the listener would stay.
    document.addEventListener('keydown', this._onKey, true);
    window.addEventListener('resize', this._relocate);
  }

  close(): void {
    // A choice, a click outside and a key can each lead here, and a listener of the choice may
    // have closed the list already. A missing `_dom` marks a list that is done with.
    if (!this._dom) {
      return;
    }
    this._returnFocus();
    this._stopWatching?.();
    document.removeEventListener('keydown', this._onKey, true);
    window.removeEventListener('resize', this._relocate);
    this._keyboard.end();
    Utils.delay(() => this._root$.remove(), 1);
    this._dispatchEvent(new FeedListEvent(FeedListEvent.DROP_DOWN_CLOSED, this));
    this._dock = undefined;
    this.destroy();
  }

  locate(dock: Dock, side?: 'left' | 'right'): void {
    const { _root$: root$, _container$: container$, _content$: content$ } = this;
    const parts = { root$, container$, content$, header$: this._header$, list$: this._list$ };
    const placed = placeFeedList({ ...parts, arrow$: this._arrow$ }, dock, side);
    container$
      .toggleClass(`${LIST}-container-right`, placed === 'right')
      .toggleClass(`${LIST}-container-left`, placed === 'left');
  }

  private readonly _relocate = (): void => {
    const dock = this._dock;
    if (dock) {
      // A function is asked anew each time, so the list finds its place again after the window or
      // its own height has changed.
      this.locate(typeof dock === 'function' ? dock() : dock);
    }
  };

  // items

  private _createItem(object: AnalysisObject, name: string): Wrapped {
    const item$ = createPart(ITEM, 'li')
      .attr({ role: 'menuitem', tabindex: -1 })
      .data('__item', object)
      .append(createPart(`${COMMON_PREFIX}text-ellipsis`, 'span').text(name))
      .on('mouseenter', () => this._highlight(item$))
      .on('mouseleave', () => item$.removeClass(HIGHLIGHT))
      .on('click', () => this._choose(item$));

    // The entry of a level carries the hierarchy as well, with that level selected, so the type
    // does not tell the two apart. The name that is passed in does: for a level it is the level's
    // own.
    if (object.type() === AnalyticalType.HIERARCHY && object.name() === name) {
      const button$ = createPart(BUTTON)
        .attr('command', 'open')
        .data('__items', object)
        .append(createPart(`${ICON} ${ITEM}-plus-icon`, 'span'))
        .on('click', (event) => {
          // Otherwise the click would reach the item, too, and choose the hierarchy.
          event.stopPropagation();
          this._toggle(item$, button$.attr('command') === 'open');
        });
      item$.append(button$);
    }
    return item$;
  }

  /** Shows the levels of a hierarchy below it, or takes them away. */
  private _toggle(item$: Wrapped, isOpening: boolean): void {
    const button$ = item$.children(`.${BUTTON}`);
    const hierarchy = button$.data('__items') as AnalysisObject | undefined;
    // `command` names what the button would do next, so Ctrl+ArrowDown on an open hierarchy
    // changes nothing. Nor does either arrow on an item without a button, or when nothing is
    // highlighted.
    if (!hierarchy || (button$.attr('command') === 'open') !== isOpening) {
      return;
    }
    const levels = hierarchy.hierarchyLevels() ?? [];
    if (isOpening) {
      item$.after(
        ...levels.map((level) => {
          const object = hierarchy.clone().selectedHierarchyLevelID(level.id());
          return this._createLevel(object, level.name());
        }),
      );
    } else {
      // The levels stand directly behind their hierarchy, so for one with 3 levels the next 3
      // items go.
      item$.nextAll().slice(0, levels.length).remove();
    }
    button$
      .attr('command', isOpening ? 'close' : 'open')
      .toggleClass(`${BUTTON}-close`, isOpening)
      .children()
      .attr('class', `${ICON} ${ITEM}-${isOpening ? 'minus' : 'plus'}-icon`);
    // The list has another height now. It is placed first, and only then measured for a scroll
    // bar.
    this._relocate();
    this._offsetButtons();
  }

  private _createLevel(object: AnalysisObject, name: string): Wrapped {
    return this._createItem(object, name).addClass(`${ITEM}-level`);
  }

  /** Buttons keep clear of the scroll bar. */
  private _offsetButtons(): void {
    const isScrolling = this._list$[0].scrollHeight > (this._list$.outerHeight() ?? 0);
    this._list$.find(`.${BUTTON}`).toggleClass(`${BUTTON}-offset`, isScrolling);
  }

  private _highlight(item$: Wrapped | null): void {
    this._list$.children(`.${HIGHLIGHT}`).removeClass(HIGHLIGHT);
    item$?.addClass(HIGHLIGHT);
  }

  private _choose(item$: Wrapped): void {
    const selectedItem = item$.data('__item') as AnalysisObject;
    // whoever hears of the choice may draw the opener anew, and keeps the focus there
    this._returnFocus();
    this._dispatchEvent(new FeedListEvent(FeedListEvent.ITEM_SELECTED, this, { selectedItem }));
    this.close();
  }

  private _returnFocus(): void {
    // Arrow keys bring the focus into the list. If it is anywhere else, for instance where the
    // user has just clicked, it stays there.
    if (this._list$[0].contains(document.activeElement)) {
      this._opener?.focus();
    }
  }

  // keys

  private readonly _onKey = (event: KeyboardEvent): void => {
    const highlighted$ = this._list$.children<HTMLElement>(`.${HIGHLIGHT}`);
    if (['ArrowDown', 'ArrowUp', 'Enter', ' ', 'Escape'].includes(event.key)) {
      // the button that has opened the list may still have the focus
      event.preventDefault();
      event.stopPropagation();
    }

    switch (event.key) {
      case 'ArrowDown':
      case 'ArrowUp':
        if (event.ctrlKey) {
          this._toggle(highlighted$, event.key === 'ArrowDown');
        } else {
          this._move(highlighted$, event.key === 'ArrowDown');
        }
        break;
      case 'Enter':
      case ' ':
        if (highlighted$.length > 0) {
          this._choose(highlighted$);
        }
        break;
      case 'Escape':
      // Tab keeps its default action. If the focus was in the list, close has put it back on the
      // opener by then, and the browser goes on from there.
      case 'Tab':
        this.close();
        break;
    }
  };

  private _move(from$: Wrapped, isDown: boolean): void {
    this._keyboard.begin();
    // Without a highlight both directions begin at the first item. At either end there is no
    // neighbour, and the highlight stays where it is.
    const to$ =
      from$.length === 0 ? this._list$.children().first() : isDown ? from$.next() : from$.prev();
    if (to$.length > 0) {
      this._highlight(to$ as Wrapped);
      // The focus must not scroll the list by itself, as the scrolling is handed to KeyboardMode
      // in the next step.
      to$[0].focus({ preventScroll: true });
      this._keyboard.scroll(() => to$[0].scrollIntoView({ block: 'nearest' }));
    }
  }
}
export default FeedList;
