/*
 * Specialises the card shelf to a single dimension. The constructor builds a fixed description
 * with room for one card, and the overrides supply the event names, the test for new objects and
 * the menu entries. A menu choice either swaps the level on the card and reports a change, or
 * raises an action with the ids that the owner needs.
 */
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import AnalyticalType from '../../feeds/AnalyticalType.ts';
import FeedItemType from '../../feeds/FeedItemType.ts';
import FeedUtils from '../../feeds/FeedUtils.ts';
import Shelf from '../../feeds/valueobjects/Shelf.ts';
import LangManager from '../../managers/LangManager.ts';
import className from '../../utils/className.ts';
import type MenuGroup from '../menu/MenuGroup.ts';
import CardShelf, { type ShelfEventTypes, type Wrapped } from './CardShelf.ts';
import PlayerFieldShelfEvent from './PlayerFieldShelfEvent.ts';

const EVENT_TYPES: ShelfEventTypes = {
  clickAdd: PlayerFieldShelfEvent.CLICK_ADD_PLAYER_FIELD,
  action: PlayerFieldShelfEvent.ACTION_CHANGED,
  changed: PlayerFieldShelfEvent.PLAYER_FIELD_CHANGED,
  dragged: PlayerFieldShelfEvent.PLAYER_FIELD_EMPTY_CHANGED,
  kept: PlayerFieldShelfEvent.PLAYER_FIELD_DROP_DENY,
};

/** The dimension whose members a chart is played through. */
export class PlayerFieldShelf extends CardShelf {
  static {
    className(this, 'kaw.viz.controls.common.views.PlayerFieldShelf');
  }

  constructor(element: HTMLElement | Wrapped) {
    // Callers pass only the element, so action events from this shelf carry "playerField" as their
    // feedItemID.
    super(
      element,
      Object.assign(new Shelf(), {
        id: 'playerField',
        name: LangManager.get('VIZ_COMMON_ANIMATION'),
        type: FeedItemType.DIMENSION,
        analysisType: AnalyticalType.DIMENSION,
        feedItemType: FeedItemType.DIMENSION,
        capacity: 1,
      }),
    );
  }

  override _eventTypes(): ShelfEventTypes {
    return EVENT_TYPES;
  }

  override _createEvent(type: string, data?: object): PlayerFieldShelfEvent {
    return new PlayerFieldShelfEvent(type, this, data);
  }

  override _isFull(): boolean {
    // Agrees with the capacity of 1 set in the constructor but does not read it, so changing that
    // number alone leaves this answer as it is.
    return this._cards().length > 0;
  }

  override _isValidToken(object: AnalysisObject): boolean {
    // The shelf's own moving card is let through first, because its object would fail the id
    // comparison below.
    return (
      this._isOwnCardMoving() ||
      (FeedUtils.feedCompatible(this._shelf.feedItemType, object.type(), object.dataType()) &&
        !this.analyses().some((other) => other.id() === object.id()))
    );
  }

  override _menuGroupsOf(object: AnalysisObject): MenuGroup[] {
    // Hierarchies offer levels but no actions, measures offer their actions, and other types get
    // no entries.
    switch (object.type()) {
      case AnalyticalType.HIERARCHY:
        return [this._levelGroup(object)];
      case AnalyticalType.MEASURE:
        return object.actions() ?? [];
      default:
        return [];
    }
  }

  override _menuItemChosen(card$: Wrapped, id: string, level: AnalysisObject | undefined): void {
    if (level) {
      // The new level must be on the card before listeners hear of the change.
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
}
export default PlayerFieldShelf;
