/** The keyboard of a select: moving the selection, finding an item by its first letters, opening. */
import { Timers } from '../../base/util/Timers.ts';
import type { Item } from '../../ui/core/Item.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import coreItems, { type NavigationKey } from '../inputUtils/coreItems.ts';
import type { Select } from '../Select.ts';

/** Milliseconds after which a letter begins a new search. */
const TYPING_PAUSE = 1000;

/**
 * Space and Enter share one path: down() records the press and up() acts on it, so nothing toggles
 * before the key is released.
 */
const isAction = ({ which }: ControlEvent) => which === Keys.SPACE || which === Keys.ENTER;

export class SelectKeys {
  private readonly select: Select;
  private readonly timers = new Timers();
  private typed = '';
  private isActionKeyDown = false;
  private isActionCancelled = false;

  constructor(select: Select) {
    this.select = select;
  }

  destroy(): void {
    // A typing pause still running would otherwise call back after the select is gone.
    this.timers.stopAll();
  }

  down(event: ControlEvent): void {
    const { which } = event;
    // Stays set through key repeats and other keys that go down meanwhile; only up() clears it.
    this.isActionKeyDown ||= isAction(event);
    if (which === Keys.ARROW_DOWN || which === Keys.ARROW_UP || which === Keys.SPACE) {
      event.preventDefault();
    }
    // Counts only during a hold: with neither Space nor Enter down this stores false, and the next
    // press works as usual.
    if (which === Keys.SHIFT || which === Keys.ESCAPE) {
      this.isActionCancelled = this.isActionKeyDown;
    }
    // After "New", a Space that still finds "New Zealand" joins the search text, which becomes
    // "New ", and its release is cancelled in up().
    if (which === Keys.SPACE && this.isWithinText()) {
      this.isActionCancelled = true;
      this.type(event);
    }
  }

  up(event: ControlEvent): void {
    if (!isAction(event)) {
      return;
    }
    const isMeant =
      !event.shiftKey && !this.isActionCancelled && !event.isMarked('pressedElsewhere');
    if (this.select._isChangeable() && isMeant) {
      event.setMarked();
      this.toggle();
    }
    // Cleared on every release of Space or Enter, even one that toggled nothing, so that a
    // cancelled press can't block the next.
    this.isActionKeyDown = false;
    this.isActionCancelled = false;
  }

  /** F4, and Alt with an arrow. */
  show(event: ControlEvent): void {
    if (this.select._isChangeable() && !event.isMarked()) {
      event.setMarked();
      event.preventDefault();
      this.toggle();
    }
  }

  /**
   * The revert is tried first, so a step made while the list is closed is taken back too. With
   * nothing to revert and nothing open, the event stays unmarked.
   */
  escape(event: ControlEvent): void {
    const { select } = this;
    if (!select._isChangeable()) {
      return;
    }
    this.forgetTyped();
    if (this.isActionKeyDown) {
      // takes back the key that is held, and nothing else
      event.setMarked();
    } else if (select._selection.revert() || select.isOpen()) {
      event.setMarked();
      select.close();
    }
  }

  navigate(event: ControlEvent, key: NavigationKey): void {
    const { select } = this;
    if (select._isChangeable()) {
      event.setMarked();
      event.preventDefault();
      this.forgetTyped();
      this.moveTo(coreItems.step(select.getSelectableItems(), select.getSelectedItem(), key));
    }
  }

  /** One letter, repeated, goes through the items that begin with it. */
  type(event: ControlEvent): void {
    const { select } = this;
    // A named key, or a missing one, has no single character, so its code is converted instead.
    const letter = event.key?.length === 1 ? event.key : String.fromCharCode(event.which ?? 0);
    if (!select._isChangeable() || event.which === Keys.ENTER) {
      return;
    }
    event.setMarked();
    this.typed += letter;
    this.timers.restart('pause', this.forgetTyped, TYPING_PAUSE);

    // "bbb" searches for "b" again and so moves on, while "ber" is searched as a whole.
    const item = select.searchNextItemByText(new Set(this.typed).size === 1 ? letter : this.typed);
    if (!item || (select._isIconOnly() && !select.isOpen())) {
      return;
    }
    // Fires before the selection moves, and not when the search lands on the item already
    // selected.
    if (item.getId() !== select.getSelectedItemId()) {
      select.fireLiveChange({ selectedItem: item });
    }
    this.moveTo(item);
  }

  /** The next letter begins a new search. */
  readonly forgetTyped = (): void => {
    this.typed = '';
  };

  /** The space in "New Zealand" opens nothing. */
  private isWithinText(): boolean {
    return !!this.typed && !!this.select.searchNextItemByText(`${this.typed} `);
  }

  private toggle(): void {
    this.forgetTyped();
    // Runs only when the toggle is about to close the list, and before it does.
    if (this.select.isOpen()) {
      this.select._checkSelectionChange();
    }
    this.select.toggleOpenState();
  }

  private moveTo(item: Item | undefined): void {
    if (item) {
      // Only shows the step: SelectSelection.commit() reports it later, and until then revert()
      // can undo it.
      this.select._selection.show(item);
      this.select.scrollToItem(item);
    }
  }
}

export default SelectKeys;
