/*
 * Holds the cards of one feed and decides which analysis objects may join them, what their menus
 * offer and what the owner hears. The handling of cards is inherited from CardShelf, and the
 * overridden methods supply the event names and the answers for this feed. A menu choice ends in
 * _menuItemChosen, which either puts another level on the card or passes an action on to the
 * owner. Updating a card with a hierarchy also remembers it until the owner clears it.
 */
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import AnalyticalType from '../../feeds/AnalyticalType.ts';
import FeedItemType from '../../feeds/FeedItemType.ts';
import FeedUtils from '../../feeds/FeedUtils.ts';
import SubtotalItemType from '../../feeds/SubtotalItemType.ts';
import className from '../../utils/className.ts';
import type MenuGroup from '../menu/MenuGroup.ts';
import CardShelf, { type ShelfEventTypes, type Wrapped } from './CardShelf.ts';
import FeedingShelfEvent from './FeedingShelfEvent.ts';

const EVENT_TYPES: ShelfEventTypes = {
  clickAdd: FeedingShelfEvent.CLICK_ADD_FEEDING,
  action: FeedingShelfEvent.ACTION_CHANGED,
  changed: FeedingShelfEvent.FEEDING_CHANGED,
  dragged: FeedingShelfEvent.FEEDING_EMPTY_CHANGED,
  kept: FeedingShelfEvent.FEEDING_DROP_DENY,
};

/** The analysis objects of one feed of a chart. */
export class FeedingShelf extends CardShelf {
  static {
    className(this, 'kaw.viz.controls.common.views.FeedingShelf');
  }

  private _lastHierarchy: AnalysisObject | undefined;

  removeCard(card: Element): void {
    this._removeCard(card);
  }

  /** The hierarchy whose level was shown last, until the owner clears it. */
  lastHierarchyOjbectUpdated(): AnalysisObject | undefined;
  lastHierarchyOjbectUpdated(object: AnalysisObject | undefined): this;
  /**
   * The number of arguments tells a read from a write, so an explicit undefined clears the field
   * instead of reading it.
   */
  lastHierarchyOjbectUpdated(...given: [] | [AnalysisObject | undefined]) {
    if (given.length === 0) {
      return this._lastHierarchy;
    }
    [this._lastHierarchy] = given;
    return this;
  }

  /** That with the id of the object; else one whose text has its name. */
  getCardFromAnalysisObject(object: AnalysisObject): HTMLElement | undefined {
    const kinds: readonly unknown[] = [FeedItemType.LEVEL, FeedItemType.HIERARCHY];
    const isLevelled = kinds.includes(object.dataType());
    // A level or hierarchy is looked up by the name of its selected level; without one, its own
    // name is used.
    const name = (isLevelled && object.selectedHierarchyLevel()?.name()) || object.name();
    const cards = this._cards();
    // The id is tried on all cards before any text is compared, because the text test accepts a
    // substring: "Year" would also match a card that reads "Fiscal Year".
    const found =
      cards.find((card$) => this._objectOf(card$)?.id() === object.id()) ??
      cards.find((card$) => card$.text().includes(name));
    return found?.[0];
  }

  override _eventTypes(): ShelfEventTypes {
    return EVENT_TYPES;
  }

  override _createEvent(type: string, data?: object): FeedingShelfEvent {
    return new FeedingShelfEvent(type, this, data);
  }

  override _isFull(): boolean {
    return this._cards().length >= this._shelf.capacity;
  }

  override _updateCard(card$: Wrapped, object: AnalysisObject): void {
    super._updateCard(card$, object);
    card$.attr('id', object.id());
    if (object.type() === AnalyticalType.HIERARCHY) {
      this._lastHierarchy = object;
    }
  }

  /**
   * A card of this shelf that is being moved passes at once, since its object is already here and
   * would fail the duplicate test. Another object must have no aggregation target, suit the feed,
   * and match no card here by its id or as the target of that card's aggregation.
   */
  override _isValidToken(object: AnalysisObject): boolean {
    const isThere = (other: AnalysisObject) =>
      other.id() === object.id() || other.aggregationTarget() === object.id();
    return (
      this._isOwnCardMoving() ||
      (!object.aggregationTarget() &&
        FeedUtils.feedCompatible(this._shelf.feedItemType, object.type(), object.dataType()) &&
        !this.analyses().some(isThere))
    );
  }

  override _menuGroupsOf(object: AnalysisObject): MenuGroup[] {
    return [
      ...(object.type() === AnalyticalType.HIERARCHY ? [this._genHierarchyLevels(object)] : []),
      ...(object.actions() ?? []),
    ];
  }

  override _menuItemChosen(card$: Wrapped, id: string, level: AnalysisObject | undefined): void {
    if (level) {
      // The card is updated before the event is raised, so a listener that reads the shelf finds
      // the new level.
      this._updateCard(card$, level);
      this._raise(EVENT_TYPES.changed);
    } else {
      this._raise(EVENT_TYPES.action, {
        feedItemID: this._shelf.id,
        analysisObjectID: this._objectOf(card$)?.id(),
        actionID: id,
      });
    }
  }

  /** The levels of a subtotal are offered without the words of subtotals. */
  private _genHierarchyLevels(object: AnalysisObject): MenuGroup {
    if (object.aggregationType()) {
      SubtotalItemType.sanitizeAnalysisObjects(object.hierarchyLevels() ?? []);
    }
    return this._levelGroup(object);
  }
}
export default FeedingShelf;
