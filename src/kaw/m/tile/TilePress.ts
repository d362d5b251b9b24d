/**
 * Turns touches and keys on a generic tile into its pressed look and its `press`. A key acts when it
 * comes up, and only if it went down on the tile; Escape or Shift in between takes it back.
 */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import PseudoEvents from '../../ui/events/PseudoEvents.ts';
import type { GenericTile } from '../GenericTile.ts';

/**
 * Also serves as the record that the tile looks pressed: `release` checks for it before it removes
 * anything.
 */
const ACTIVE = 'kawMGTPressActive';
const LINE_ACTIVE = 'kawMGTLineModePress';
const MORE_VISIBLE = 'kawMGTVisible';

/**
 * `keyDown` and `keyUp` work as a pair through `heldKeys` and `isCancelled`, while `touch`,
 * `release` and `tap` need neither. Both ways end in `firePress` with parameters from
 * `_scopeButtons`, and both first pass `belongsToInnerControl` and `isAllowed`.
 */
export class TilePress {
  private readonly tile: GenericTile;
  private readonly heldKeys = new Set<number | undefined>();
  /**
   * Decided anew with each key that goes down on the tile itself, so a cancelled press does not
   * block the next one.
   */
  private isCancelled = false;

  constructor(tile: GenericTile) {
    this.tile = tile;
  }

  touch(event: ControlEvent): void {
    const { tile } = this;
    if (!tile._scopeButtons.isOnMore(event)) {
      tile.getDomRef()?.classList.remove('kawMGTActionButtonPress');
    }
    this.showActive(true);
    // Toggled by the mode, so a class left from line mode goes away too.
    tile.toggleStyleClass(LINE_ACTIVE, tile.getMode() === 'LineMode');
  }

  /** Ends the pressed look. */
  release(): void {
    if (this.tile.hasStyleClass(ACTIVE)) {
      this.showActive(false);
      this.tile.removeStyleClass(LINE_ACTIVE);
    }
  }

  tap(event: ControlEvent): void {
    const { tile } = this;
    if (this.belongsToInnerControl(event) || !this.isAllowed(event)) {
      return;
    }
    tile.getDomRef()?.focus();
    const parameters = tile._scopeButtons.pressOf(event, tile._isIconMode());
    // In the remove scope, a tap that comes out as a plain press fires nothing, but its default
    // action is still prevented below.
    if (parameters.scope !== 'ActionRemove' || parameters.action !== 'Press') {
      tile.firePress(parameters);
    }
    event.preventDefault();
  }

  keyDown(event: ControlEvent): void {
    const { tile, heldKeys } = this;
    if (this.belongsToInnerControl(event)) {
      return;
    }
    // Enter down, Shift down, Enter up: the flag is set when Enter comes up, and no press is
    // fired.
    this.isCancelled = event.which === Keys.SHIFT || event.which === Keys.ESCAPE;
    // Has to be asked before the key is added, or the first event would look like a repetition.
    const isRepeated = heldKeys.has(event.which);
    heldKeys.add(event.which);
    if (!isRepeated && this.isSelectKeyHeld()) {
      event.preventDefault();
    }
    if (PseudoEvents.events.kawselect.fnCheck(event) && tile.getState() !== 'Disabled') {
      this.showActive(true);
      event.preventDefault();
    }
    if (event.which === Keys.TAB && tile._isIconModeOfTypeTwoByHalf()) {
      this.revealMoreButton(event);
    }
  }

  keyUp(event: ControlEvent): void {
    const { tile } = this;
    if (this.belongsToInnerControl(event)) {
      return;
    }
    const wentDownHere = this.heldKeys.delete(event.which);
    // With Enter and Space both down, letting go of one keeps the pressed look until the other
    // comes up.
    if (this.isCancelled || !this.isSelectKeyHeld()) {
      this.release();
    }
    const isMeant = wentDownHere && !this.isCancelled && !event.isMarked('pressedElsewhere');
    const acts = isMeant && this.isAllowed(event);
    // The scope buttons are not asked unless the key may act, and they may still return nothing
    // for it.
    const parameters = acts && tile._scopeButtons.pressOfKey(event, tile._isIconMode());
    if (parameters) {
      tile.firePress(parameters);
      event.preventDefault();
    }
    tile._labels.updateLabel();
  }

  /** For a tile that loses the focus: the keys will come up elsewhere. */
  forgetKeys(): void {
    // The look has to end before the set is emptied, since the check reads the set. A key that
    // comes up later is no longer found and fires nothing.
    if (this.isSelectKeyHeld()) {
      this.release();
    }
    this.heldKeys.clear();
  }

  private showActive(isActive: boolean): void {
    this.tile.toggleStyleClass(ACTIVE, isActive);
    this.tile.getDomRef('hover-overlay')?.classList.toggle(ACTIVE, isActive);
  }

  /** Links, action buttons and the button of an article have presses of their own. */
  private belongsToInnerControl({ target }: ControlEvent): boolean {
    const { tile } = this;
    // `contains` is also true for the element itself, hence the first test. A tile whose own root
    // is the link therefore still handles its presses.
    const isBelow = (outer: Element | null, inner: Element | null) =>
      outer !== inner && !!outer?.contains(inner);

    return (
      isBelow(tile.getDomRef('actionButtons'), target) ||
      isBelow(tile.getDomRef('navigateActionContainer'), target) ||
      isBelow(tile.getDomRef(), target.closest('a'))
    );
  }

  private isAllowed(event: ControlEvent): boolean {
    const { tile } = this;
    // While the actions view shows, the more button in icon mode is the one place that still
    // reacts. A disabled tile does not react even there.
    const isMoreAction = tile._isIconMode() && tile._scopeButtons.isOnMore(event);
    return tile.getState() !== 'Disabled' && (!tile._showsActionsView() || isMoreAction);
  }

  private isSelectKeyHeld(): boolean {
    return this.heldKeys.has(Keys.ENTER) || this.heldKeys.has(Keys.SPACE);
  }

  /** Tab can only get to the button while it shows. */
  private revealMoreButton(event: ControlEvent): void {
    const buttons = this.tile._scopeButtons;
    const classes = buttons.more?.getDomRef()?.classList;
    // Tab on the button hides it again as the focus moves on. Tab elsewhere on the tile shows it
    // before the browser moves the focus, and Shift+Tab from there changes nothing.
    if (buttons.isOnMore(event)) {
      classes?.remove(MORE_VISIBLE);
    } else if (!event.shiftKey) {
      classes?.add(MORE_VISIBLE);
    }
  }
}

export default TilePress;
