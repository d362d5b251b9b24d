/*
 * Keeps a selected index in step with the `selected` state of the buttons themselves. Changes to
 * the set of buttons or to the index end either in `_select` or in a quiet shift of the property,
 * and a stamp from `RadioButton.getNextSelectionNumber` records when the group last chose. Before
 * rendering, that stamp is weighed against those of the selected buttons, and the index may follow
 * a button. After rendering, an ItemNavigation receives the visible buttons, and focus moves made
 * by key come back as selections. A watcher on the aggregation ties the select handler to the
 * buttons as they come and go.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../ui/base/declared.ts';
import type { Event } from '../ui/base/Event.ts';
import { type Change, ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../ui/core/Control.ts';
import { ItemNavigation } from '../ui/core/delegate/ItemNavigation.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { RadioButton } from './RadioButton.ts';
import RadioButtonGroupRenderer from './RadioButtonGroupRenderer.ts';

/** Radio buttons of which at most one is selected, in one or more columns. */
export class RadioButtonGroup extends Control {
  static {
    declareClass(this, 'kaw.m.RadioButtonGroup', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** -1 for none. */
          selectedIndex: { type: 'int', group: 'Data', defaultValue: 0 },
          columns: { type: 'int', defaultValue: 1 },
          editable: { type: 'boolean', defaultValue: true },
          enabled: { type: 'boolean', defaultValue: true },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
        },
        defaultAggregation: 'buttons',
        aggregations: {
          buttons: {
            type: 'kaw.m.RadioButton',
            multiple: true,
            singularName: 'button',
            bindable: true,
          },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: {
          /** The user has selected another button. */
          select: { parameters: { selectedIndex: { type: 'int' } } },
        },
      },
      renderer: RadioButtonGroupRenderer,
    });
  }

  /** There has been a button at some time. */
  declare _hasHadButtons: boolean;
  /** The index was asked for, so it waits for its button. */
  declare _isIndexWanted: boolean;
  /** Stamp of the last change of the index. */
  declare _iSelectionNumber: number;
  /** The buttons are being replaced as a whole: the index stays. */
  declare _bUpdateButtons: boolean;
  /**
   * Undefined until the first rendering, and again while the group is disabled or has no visible
   * button that is enabled.
   */
  declare _oItemNavigation: ItemNavigation | undefined;
  declare _oObserver: ManagedObjectWatcher;

  constructor(...args: Arguments<RadioButtonGroup>) {
    super(...args);
  }

  override init(): void {
    this._iSelectionNumber = -1;
    this._oObserver = new ManagedObjectWatcher((change) => this._observeChanges(change));
    // Watching the aggregation itself, rather than hooking into `insertButton`, wires up a button
    // whichever method put it there.
    this._oObserver.observe(this, { aggregations: ['buttons'] });
  }

  override exit(): void {
    this._oObserver.disconnect();
    this._destroyItemNavigation();
  }

  /** A record without a choice has none: the first button would pass for one, and a press on it would save nothing. */
  setSelectedIndex(value: number | null | undefined): this {
    const isOpen = (value ?? null) === null && this.isPropertyBeingUpdated('selectedIndex');
    const index: number = isOpen ? -1 : this.validateProperty('selectedIndex', value);
    // -1 is the lowest valid index and clears the selection; anything below leaves the old index
    // and its stamp untouched.
    if (index < -1) {
      Log.warning('Invalid index, will not be changed');
      return this;
    }
    // This holds for -1 too: after `setSelectedIndex(-1)` the first button added does not become
    // selected by itself.
    this._isIndexWanted = true;
    return this._select(index);
  }

  addButton(button: RadioButton): this {
    return this.insertButton(button, Number.POSITIVE_INFINITY);
  }

  insertButton(button: RadioButton, position: number): this {
    // A button that is already here is moved. It must leave first, so that the count and the
    // clamped position below are reckoned without it.
    if (this.indexOfButton(button) >= 0) {
      this.removeButton(button);
    }
    const count = this.getButtons().length;
    // Infinity, as `addButton` passes it, becomes the end of the list, and a negative position
    // becomes 0.
    const index = Math.max(0, Math.min(position, count));
    const selected = this.getSelectedIndex();
    this._hasHadButtons = true;
    this.insertAggregation('buttons', button, index);

    // During a rebinding the buttons come and go one by one, and shifting the index along with
    // them would lose the user's place.
    if (this._bUpdateButtons) {
      return this;
    }
    if (button.getSelected() && !this._isIndexWanted) {
      this._select(index);
    } else if (count === 0 && !this._isIndexWanted) {
      // The first button of a group with no requested index becomes the choice. The button's own
      // `selected` is left for `onBeforeRendering` to set.
      this.setProperty('selectedIndex', 0, true);
      this._iSelectionNumber = RadioButton.getNextSelectionNumber();
    } else if (selected >= index && selected < count) {
      this.setProperty('selectedIndex', selected + 1, true);
    }
    return this;
  }

  /**
   * Takes the button, its id or its index. An id that names no element counts as -1.
   */
  removeButton(button: RadioButton | string | number): RadioButton | null {
    const named = typeof button === 'string' ? Control.getElementById<RadioButton>(button) : button;
    const index = typeof named === 'object' ? this.indexOfButton(named) : (named ?? -1);
    const removed: RadioButton | null = this.removeAggregation('buttons', index);
    const selected = this.getSelectedIndex();

    if (!removed || this._bUpdateButtons) {
      return removed;
    }
    if (this.getButtons().length === 0) {
      this._forgetSelection();
    } else if (index === selected) {
      // When the selected button goes, the first of those left takes over.
      this._select(0);
    } else if (index < selected) {
      // The same button stays selected under a lower index: with 3 selected, removing button 1
      // makes it 2.
      this.setProperty('selectedIndex', selected - 1, true);
    }
    return removed;
  }

  removeAllButtons(): RadioButton[] {
    const removed: RadioButton[] = this.removeAllAggregation('buttons');
    this._forgetSelection();
    return removed;
  }

  destroyButtons(): this {
    this.destroyAggregation('buttons');
    this._forgetSelection();
    return this;
  }

  /**
   * Raises the flag that makes `insertButton`, `removeButton` and `_forgetSelection` leave the
   * index alone. The `finally` lowers it even if the update throws; otherwise the index would stay
   * frozen for good.
   */
  updateButtons(): void {
    this._bUpdateButtons = true;
    try {
      this.updateAggregation('buttons');
    } finally {
      this._bUpdateButtons = false;
    }
  }

  /**
   * The buttons carry no listener of this group while `super.clone` runs, so none can pass to the
   * copies, whose presses would then change this group. The `finally` puts the listeners back even
   * after a failure.
   */
  override clone(...args: Parameters<Control['clone']>): this {
    const buttons = this.getButtons();
    for (const button of buttons) {
      button.detachSelect(this._handleRBSelect, this);
    }
    try {
      return super.clone(...args);
    } finally {
      for (const button of buttons) {
        button.attachSelect(this._handleRBSelect, this);
      }
    }
  }

  /** The group has no place for the focus of its own. */
  override getFocusDomRef(): HTMLElement | null {
    // With no enabled button in view the position is -1, the entry is undefined, and the inherited
    // answer is used.
    const entry = this._getVisibleButtons()[this._getSelectedIndexInRange()];
    return entry?.getFocusDomRef() ?? super.getFocusDomRef();
  }

  /** The later of the two holds: the group's index, or a button's own selection. */
  override onBeforeRendering(): void {
    const buttons = this.getButtons();
    // An unselected button counts as -1. With stamps -1, 7 and 4 and a group stamp of 5, the
    // latest is 7, so the index becomes 1; a group stamp of 8 would keep the index.
    const stamps = buttons.map((button) => (button.getSelected() ? button._iSelectionNumber : -1));
    const latest = Math.max(-1, ...stamps);
    if (latest === -1 && this._iSelectionNumber === -1) {
      this._iSelectionNumber = RadioButton.getNextSelectionNumber();
    }

    const indexed = buttons[this.getSelectedIndex()];
    if (this._iSelectionNumber < latest) {
      // The property is set without invalidating, since a rendering is already under way.
      this.setProperty('selectedIndex', stamps.indexOf(latest), true);
    } else if (indexed?.isPropertyInitial('selected')) {
      // A button whose `selected` was set explicitly, even to false, is not overruled by the
      // index.
      indexed.setSelected(true);
    }
    for (const button of buttons) {
      // The group's settings are handed down at each rendering, so a value state set on a single
      // button is replaced by the group's.
      button._setEditableParent(this.getEditable());
      button.setValueState(this.getValueState());
    }
    this._updateTabIndexes();
  }

  override onAfterRendering(): void {
    this._initItemNavigation();
  }

  _getVisibleButtons(): RadioButton[] {
    return this.getButtons().filter((button) => button.getVisible());
  }

  _getColumnCount(): number {
    // At least 1, because with 0 or less the renderer's loop over the columns would not run and no
    // button would be drawn.
    return Math.max(1, this.getColumns());
  }

  /** The position of the selected button among the visible ones; else that of the first enabled one. */
  _getSelectedIndexInRange(): number {
    // The result counts visible buttons, while `selectedIndex` counts all of them: with the first
    // of three hidden and index 2 selected, it is 1. It is -1 if no visible button is enabled.
    const visible = this._getVisibleButtons();
    const selected = this.getButtons()[this.getSelectedIndex()];
    return selected?.getVisible() && selected.getEnabled()
      ? visible.indexOf(selected)
      : visible.findIndex((button) => button.getEnabled());
  }

  /**
   * Makes the index, its stamp and the buttons agree, without firing `select`. An index with no
   * button deselects the rest and is kept, to be met by a later insertion.
   */
  _select(index: number): this {
    const buttons = this.getButtons();
    // Focus moves to the new button only if it was inside the group before; a change made by the
    // program must not pull it from elsewhere on the page.
    const hadFocus = this.getDomRef()?.contains(document.activeElement);
    this.setProperty('selectedIndex', index, true);
    this._iSelectionNumber = RadioButton.getNextSelectionNumber();

    for (const button of buttons.filter((each, at) => each.getSelected() && at !== index)) {
      button.setSelected(false);
    }
    buttons[index]?.setSelected(true);
    this._updateTabIndexes();
    if (hadFocus) {
      buttons[index]?.getDomRef()?.focus();
    }
    return this;
  }

  _forgetSelection(): void {
    // A group that has never had buttons keeps its index, as it may have been set ahead of them.
    // Otherwise the request lapses, and the next first button is chosen again.
    if (!this._bUpdateButtons && this._hasHadButtons) {
      this._isIndexWanted = false;
      this._select(-1);
    }
  }

  _updateTabIndexes(): void {
    const entry = this._getSelectedIndexInRange();
    this._oItemNavigation?.setFocusedIndex(entry).setSelectedIndex(entry);
    // One visible button at most gets 0, so that Tab enters the group at a single place; the rest
    // are reached by the navigation.
    this._getVisibleButtons().forEach((button, index) => {
      button.setTabIndex(index === entry ? 0 : -1);
    });
  }

  _initItemNavigation(): void {
    const visible = this._getVisibleButtons();
    if (!this.getEnabled() || !visible.some((button) => button.getEnabled())) {
      this._destroyItemNavigation();
      return;
    }
    if (!this._oItemNavigation) {
      this._oItemNavigation = new ItemNavigation();
      this._oItemNavigation.attachEvent(
        ItemNavigation.Events.AfterFocus,
        this._handleAfterFocus,
        this,
      );
      this.addDelegate(this._oItemNavigation);
    }
    // Refreshed after each rendering, as the elements may be new. The list runs row by row, which
    // matches the way the renderer deals the buttons out over the same number of columns.
    this._oItemNavigation
      .updateReferences(
        this.getDomRef(),
        visible.flatMap((button) => button.getDomRef() ?? []),
      )
      .setCycling(true)
      .setColumns(this._getColumnCount())
      .setDisabledModifiers({ kawnext: ['alt', 'meta'], kawprevious: ['alt', 'meta'] });
    this._updateTabIndexes();
  }

  _destroyItemNavigation(): void {
    this.removeDelegate(this._oItemNavigation);
    this._oItemNavigation?.destroy();
    // Clearing the field lets `_initItemNavigation` build a new one once the group can be used
    // again.
    this._oItemNavigation = undefined;
  }

  /** The selection follows the focus that a key has moved, unless Ctrl is held. */
  _handleAfterFocus(focus: Event<{ index: number; event?: ControlEvent }>): void {
    const cause = focus.getParameter('event');
    const button = this._getVisibleButtons()[focus.getParameter('index')];
    if (cause?.keyCode && !cause.ctrlKey && !cause.metaKey && button?._isChangeable()) {
      // The focus position counts visible buttons and has to be turned into an index among all of
      // them before it is stored.
      const index = this.indexOfButton(button);
      if (index !== this.getSelectedIndex()) {
        this.setSelectedIndex(index).fireSelect({ selectedIndex: index });
      }
    }
  }

  _handleRBSelect(event: EventOf<RadioButton, 'select'>): void {
    const index = this.indexOfButton(event.getSource());
    // The index is stored before the event fires, so a listener that reads `selectedIndex` finds
    // the new one.
    this.setSelectedIndex(index).fireSelect({ selectedIndex: index });
  }

  _observeChanges({ object, mutation, child }: Change): void {
    const button: RadioButton = child;
    if (object !== this) {
      // a button has come into view or left it, so the columns are dealt anew
      this.invalidate();
      this._initItemNavigation();
    } else if (mutation === 'insert') {
      button.attachSelect(this._handleRBSelect, this);
      this._oObserver.observe(button, { properties: ['visible'] });
    } else {
      button.detachSelect(this._handleRBSelect, this);
      this._oObserver.unobserve(button);
    }
  }
}
export default RadioButtonGroup;
