/*
 * Shows the objects of a feed as cards and keeps them nowhere but on the card elements, so
 * analyses() reads the shelf's content back from the page. Cards come in through _addCardAt and go
 * through _removeCard, whether a button, the owner or CardDragging asks for it. After a change
 * _analysesChanged adapts the placeholder and the add icon, and raises the event by which the
 * owner learns of it. Subclasses decide on the events, the capacity, the objects that fit and the
 * menus of the cards.
 */
import interactions from '../../../../../ui/dom/interactions.ts';
import PageGeometry from '../../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../constants/CSSConst.ts';
import type Event from '../../events/Event.ts';
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import AnalyticalType from '../../feeds/AnalyticalType.ts';
import type Shelf from '../../feeds/valueobjects/Shelf.ts';
import LangManager from '../../managers/LangManager.ts';
import type { UIConfig } from '../../records.ts';
import UIControl from '../../UIControl.ts';
import createPart from '../../utils/createPart.ts';
import pressable from '../../utils/pressable.ts';
import DockStrategy from '../menu/DockStrategy.ts';
import MenuGroup from '../menu/MenuGroup.ts';
import MenuItem from '../menu/MenuItem.ts';
import PopUpMenu from '../menu/PopUpMenu.ts';
import PopUpMenuEvent from '../menu/PopUpMenuEvent.ts';
import CardDragging from './CardDragging.ts';
import type { Dock } from './FeedList.ts';

export type Wrapped = JQuery<HTMLElement>;

const { FEEDINGSHELF_PREFIX: SHELF, COMMON_PREFIX } = CSSConst;
const CARD = `${SHELF}card`;
const ICON = `${COMMON_PREFIX}icon`;
const SMALL_ICON = `${COMMON_PREFIX}icon16`;
const TAB_ICON = `${COMMON_PREFIX}tab-icon`;
/**
 * Key of the jQuery data in which a card element holds its object. The order of the objects is
 * that of the elements.
 */
const OBJECT = '__analysis';
const REMOVE = 'card-operation-div';

/** The types of the events that a shelf raises. */
export interface ShelfEventTypes {
  clickAdd: string;
  action: string;
  changed: string;
  dragged: string;
  kept: string;
}

/**
 * A column of cards, one for each analysis object of a feed. The user adds, moves and removes them. The
 * owner hears of it, and reads the objects back.
 */
export abstract class CardShelf extends UIControl {
  readonly _shelf: Shelf;
  readonly _list$ = createPart(`${SHELF}item-list`);
  private readonly _placeholder$ = createPart(`${SHELF}item-ph`);
  private readonly _addIcon$ = createPart(`${SHELF}item-add-icon ${TAB_ICON}`);
  private readonly _dragging: CardDragging;
  private _menu: PopUpMenu | undefined;
  private _isFeedingEnabled = true;

  constructor(element: HTMLElement | Wrapped, shelf: Shelf, configuration?: UIConfig) {
    super(element, configuration);
    this._shelf = shelf;
    this._createChildren();
    this._dragging = new CardDragging(this, this._dom$);
  }

  // what the two kinds of shelves differ in

  abstract _eventTypes(): ShelfEventTypes;
  abstract _createEvent(type: string, data?: object): Event;
  /**
   * While this is true, the placeholder and the add icon are hidden, and an object dropped from
   * elsewhere replaces a card.
   */
  abstract _isFull(): boolean;
  abstract _isValidToken(object: AnalysisObject): boolean;

  /** What the menu of a card offers. Without groups the card has none. */
  abstract _menuGroupsOf(object: AnalysisObject): MenuGroup[];

  /** The id belongs to no level of the object where that is undefined. */
  abstract _menuItemChosen(card$: Wrapped, id: string, level: AnalysisObject | undefined): void;

  // the objects

  analyses(): AnalysisObject[];
  analyses(objects: AnalysisObject[]): this;
  analyses(objects?: AnalysisObject[]) {
    if (!objects) {
      return this._cards()
        .map((card$) => this._objectOf(card$))
        .filter((object) => !!object);
    }
    dropDuplicates(objects);
    // Noted before the cards go, because an element that leaves the document loses the focus.
    const returnFocus = this._holdFocus();
    // one that is being dragged goes as well: it has a new card if it is still here
    this._list$.children(`.${CARD}`).remove();
    for (const object of objects) {
      this._addCardAt(object, -1);
    }
    returnFocus();
    this._analysesChanged();
    return this;
  }

  /** Who has gone to a button of a card by keys stays there when the chart has followed and all cards are new. */
  private _holdFocus(): () => void {
    const buttons = () => this._list$.find<HTMLElement>('[role="button"]').toArray();
    // This is -1 if the focus is elsewhere; then there is neither a name nor a successor, and
    // nothing is focused. Otherwise the button at the same place must have the same label, too: if
    // the fourth button had the focus and the fourth is now the remove button of another object,
    // it is left alone.
    const place = buttons().indexOf(document.activeElement as HTMLElement);
    const name = buttons()[place]?.getAttribute('aria-label');
    return () => {
      const successor = buttons()[place];
      if (successor?.getAttribute('aria-label') === name) {
        successor?.focus();
      }
    };
  }

  shelf(): Shelf {
    return this._shelf;
  }

  addAnalysis(object: AnalysisObject): void {
    this._addCardAt(object, -1);
    this._analysesChanged();
  }

  /**
   * A card that was replaced by a redraw during its drag is no longer a child, so nothing is
   * removed then, but the change is raised all the same.
   */
  _removeCard(card: Element): void {
    this._list$
      .children()
      .filter((_, child) => child === card)
      .remove();
    this._analysesChanged();
  }

  /** Whether the shelf takes another object now. */
  enableFeeding(isEnabled: boolean): void {
    this._isFeedingEnabled = isEnabled;
    this._dom$.toggleClass(`${SHELF}disabled`, !isEnabled);
  }

  /** Whether the object may be dropped here. On a full shelf it takes the place of another. */
  _accepts(object: AnalysisObject): boolean {
    const isOwn = this._dragging.isOwnCardMoving();
    // Even with feeding disabled, own cards may change their order and a full shelf may exchange a
    // card. _isValidToken has to agree in each of these cases.
    return (isOwn || this._isFeedingEnabled || this._isFull()) && this._isValidToken(object);
  }

  _isOwnCardMoving(): boolean {
    return this._dragging.isOwnCardMoving();
  }

  /** Where the list of further objects opens. */
  popUpDock(): Dock {
    const { x, width: shelfWidth } = PageGeometry.placeOf(this._dom$[0]);
    const { y, height } = PageGeometry.placeOf(this._list$[0]);
    return { x, y: y + height / 2, shelfWidth };
  }

  override destroy(): void {
    // The body outlives the shelf, so its listener has to be taken off by hand.
    document.body.removeEventListener('mouseup', this._leave);
    this._menu?.close();
    this._dragging.destroy();
    super.destroy();
  }

  _raise(type: string, data?: object): void {
    this._dispatchEvent(this._createEvent(type, data));
  }

  // cards

  /** Those that stand on the shelf. One that is being dragged does not. */
  _cards(): Wrapped[] {
    // `_dragging` is not set before the last step of the constructor, hence the optional call.
    return this._list$
      .children<HTMLElement>(`.${CARD}`)
      .toArray()
      .filter((card) => !this._dragging?.isMoving(card))
      .map((card) => interactions(card));
  }

  _objectOf(card$: Wrapped): AnalysisObject | undefined {
    return card$.data(OBJECT);
  }

  /**
   * Raises no change itself. The callers do so once they are done, which lets analyses() add many
   * cards with a single event.
   */
  _addCardAt(object: AnalysisObject, index: number): Wrapped {
    const card$ = createPart(CARD);
    const isHierarchy = object.type() === AnalyticalType.HIERARCHY;
    const hasMenu = isHierarchy || this._menuGroupsOf(object).length > 0;

    if (isHierarchy) {
      card$
        .addClass(`${SHELF}card-hierarchy`)
        .append(createPart(`${SHELF}hierarchy-card-icon ${ICON}`, 'span'));
    }
    if (hasMenu) {
      card$.toggleClass(`${SHELF}card-measure`, !!object.actions());
      card$.append(this._createCardAction(card$, isHierarchy));
    }
    const remove$ = pressable(box(REMOVE, `${SHELF}card-operation ${SMALL_ICON}`));
    remove$.on('click', () => {
      // Read before the removal, which would lose the focus. _removeCard also shows the add icon
      // again if there is room, and a hidden icon could not take the focus.
      const hadFocus = remove$[0] === document.activeElement;
      this._removeCard(card$[0]);
      if (hadFocus) {
        this._addIcon$.trigger('focus');
      }
    });
    card$.append(
      remove$,
      createPart(
        `${SHELF}card-text ${SHELF}card-text-with-icon-${hasMenu ? 2 : 1} ${COMMON_PREFIX}text-ellipsis`,
      ),
    );
    // Needs the text and the remove button in place, since it looks for both among the children of
    // the card.
    this._updateCard(card$, object);
    this._insert(card$, index);
    this._dragging.enable(card$, object);
    return card$;
  }

  /** A hierarchy shows its selected level. */
  _updateCard(card$: Wrapped, object: AnalysisObject): void {
    const text = object.selectedHierarchyLevel()?.name() ?? object.name();
    card$.data(OBJECT, object).attr('title', text).children(`.${SHELF}card-text`).text(text);
    card$
      .children(`.${SHELF}${REMOVE}`)
      .attr('aria-label', `${LangManager.get('VIZ_SHELF_REMOVE')}: ${text}`);
  }

  /**
   * To be called after the cards have changed. The event comes last, when placeholder and icon fit
   * the new number of cards, as listeners may read the shelf at once.
   */
  _analysesChanged(): void {
    const isFull = this._isFull();
    this._placeholder$.toggleClass(`${SHELF}item-ph-half`, this._cards().length > 0);
    this._addIcon$.css('display', isFull ? 'none' : '');
    if (isFull) {
      this._placeholder$.detach();
    } else {
      this._placeholder$.appendTo(this._list$);
    }
    this._raise(this._eventTypes().changed);
  }

  /** The levels of a hierarchy, as items of a menu. */
  _levelGroup(object: AnalysisObject): MenuGroup {
    return new MenuGroup(
      (object.hierarchyLevels() ?? []).map((level) =>
        new MenuItem(level.id(), level.name()).selected(level.selected()),
      ),
    );
  }

  private _createCardAction(card$: Wrapped, isHierarchy: boolean): Wrapped {
    const icon = isHierarchy
      ? `${SHELF}action-icon-hierarchy ${ICON}`
      : `${SHELF}action-icon-measure ${SMALL_ICON}`;
    const action$ = pressable(box('action-icon-div', icon), LangManager.get('VIZ_SHELF_OPTIONS'));

    return action$.on('click', () => {
      // Read at the click, since _updateCard may have given the card another object by then.
      const object = this._objectOf(card$)!;
      this._menu?.close();
      this._menu = new PopUpMenu(document.createElement('div'), this._menuGroupsOf(object));
      this._menu.addEventListener(PopUpMenuEvent.ITEM_SELECTED, ({ data }) => {
        const id = data.selectedItem.id();
        const isLevel = object.hierarchyLevels()?.some((level) => level.id() === id);
        // A chosen level is passed on as a clone with that level selected, so the card's object is
        // not changed by the choice itself. For the id of any other menu entry this is undefined.
        const changed = isLevel ? object.clone().selectedHierarchyLevelID(id) : undefined;
        this._menuItemChosen(card$, id, changed);
      });
      this._menu.open(action$, DockStrategy.DOWN_WITH_ARROW);
    });
  }

  private _insert(card$: Wrapped, index: number): void {
    // The index counts only cards that are not being dragged. With 3 cards, 1 means before the
    // second, while -1 or 3 means the end, which is in front of the placeholder as long as that is
    // attached.
    const next$ = index < 0 ? undefined : this._cards()[index];
    if (next$) {
      next$.before(card$);
    } else if (this._placeholder$.parent().length > 0) {
      this._placeholder$.before(card$);
    } else {
      this._list$.append(card$);
    }
  }

  // parts

  private _createChildren(): void {
    const add = () => this._isFeedingEnabled && this._raise(this._eventTypes().clickAdd);
    // Both parts answer the mouse, but only the icon is made a button for the keyboard below,
    // which gives the two a single tab stop.
    for (const part$ of [this._placeholder$, this._addIcon$]) {
      part$
        .on('click', add)
        .on('mousedown mouseenter', () => this._active(true))
        .on('mouseleave', this._leave);
    }
    // A press that began on the shelf may end outside it, so the active look is taken away
    // wherever on the page the mouse button is let go.
    document.body.addEventListener('mouseup', this._leave);
    pressable(this._addIcon$, `${LangManager.get('VIZ_SHELF_ADD')}: ${this._shelf.name ?? ''}`);

    this._placeholder$.append(createPart(`${SHELF}item-ph-text`, 'a'));
    this._dom$
      .addClass(`${SHELF}view`)
      .append(
        createPart(`${SHELF}item`).append(
          createPart(`${SHELF}item-title`).text(this._shelf.name ?? ''),
          createPart(`${SHELF}item-content`).append(
            this._list$.append(this._placeholder$),
            this._addIcon$,
          ),
        ),
      );
  }

  private readonly _leave = (): void => this._active(false);

  private _active(isActive: boolean): void {
    if (this._isFeedingEnabled) {
      this._list$.toggleClass(`${SHELF}item-list_active`, isActive);
      this._addIcon$.toggleClass(`${SHELF}item-add-icon_active`, isActive);
    }
  }
}
export default CardShelf;

function box(name: string, icon: string): Wrapped {
  return createPart(SHELF + name)
    .css({ width: 19, height: 22 })
    .append(createPart(icon, 'span'));
}

/** The first with an id stays, in the caller's list too. */
function dropDuplicates(objects: AnalysisObject[]): void {
  const ids = new Set<string>();
  // The index stays after a removal, as the next object moves into the gap: for the ids a, b, a, c
  // the second a goes at index 2, and c is looked at there next.
  for (let index = 0; index < objects.length; ) {
    const id = objects[index].id();
    if (ids.has(id)) {
      objects.splice(index, 1);
    } else {
      ids.add(id);
      index++;
    }
  }
}
