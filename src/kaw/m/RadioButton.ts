/*
 * Keeps at most one button on record as selected for each group, where a group is either a group
 * control or a shared group name. Setting the selection stamps the button with a rising number and
 * then settles the group, which deselects the older of two rivals. Taps and keys end in
 * `_selectByUser`, which also fires the event. Because a button may be selected before it has a
 * parent, or change its group later, the group is settled again before rendering.
 */
import { Timers } from '../base/util/Timers.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { Label } from './Label.ts';
import type { RadioButtonGroup } from './RadioButtonGroup.ts';
import RadioButtonRenderer from './RadioButtonRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';

/**
 * Shared by all buttons, so that stamps can be compared across groups.
 */
let lastSelectionNumber = 0;
/** The selected button of each group, by the group's key. */
const selectedByGroup = new Map<string, RadioButton>();

/**
 * Merges with the class below, so that the type checker knows the members that the propagator
 * adds.
 */
export interface RadioButton extends PropagatesEnabled {}

/** One of several options. Selecting it deselects the others of its group control, or of its group name. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class RadioButton extends Control {
  static {
    declareClass(this, 'kaw.m.RadioButton', {
      metadata: {
        library: 'kaw.m',
        properties: {
          selected: { type: 'boolean', group: 'Data', defaultValue: false },
          text: { type: 'string', defaultValue: '' },
          groupName: { type: 'string', defaultValue: 'kawMRbDefaultGroup' },
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          /** The width is that of the whole button, not of its text alone. */
          useEntireWidth: { type: 'boolean', defaultValue: false },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
          wrapping: { type: 'boolean', defaultValue: false },
          wrappingType: { type: 'kaw.m.WrappingType', defaultValue: 'Normal' },
          valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
        },
        aggregations: { _label: { type: 'kaw.m.Label', multiple: false, visibility: 'hidden' } },
        associations: ariaAssociations,
        events: { select: { parameters: { selected: { type: 'boolean' } } } },
      },
      renderer: RadioButtonRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  /** Stamp of the last selection: where two contradict each other, the later one holds. */
  declare _iSelectionNumber: number;
  /**
   * Keeps the index asked for even while the button is disabled and its element carries -1.
   */
  declare _iTabIndex: number;
  declare _isParentEditable: boolean;
  /** The group in which the button is on record as the selected one. */
  declare _claimedGroup: string | undefined;
  declare _timers: Timers;

  constructor(...args: Arguments<RadioButton>) {
    super(...args);
  }

  /**
   * The first number handed out is 1, above the -1 of a button that was never selected.
   */
  static getNextSelectionNumber(): number {
    lastSelectionNumber += 1;
    return lastSelectionNumber;
  }

  override init(): void {
    this._iSelectionNumber = -1;
    this._iTabIndex = 0;
    this._isParentEditable = true;
    this._timers = new Timers();
  }

  /**
   * A select event still waiting must not fire on a destroyed button, and the module's map must
   * not go on holding it.
   */
  override exit(): void {
    this._timers.stopAll();
    this._releaseGroup();
  }

  setSelected(selected: boolean | null | undefined): this {
    this.setProperty('selected', selected);
    // Asks the getter instead of the argument, which may be null or undefined.
    if (this.getSelected()) {
      this._iSelectionNumber = RadioButton.getNextSelectionNumber();
    }
    // until it has a parent, nobody knows among which buttons it will stand
    if (this.getParent()) {
      this._settleGroup();
    }
    return this;
  }

  setTabIndex(tabIndex: number): this {
    this._iTabIndex = tabIndex;
    this.getDomRef()?.setAttribute('tabindex', String(this.getEnabled() ? tabIndex : -1));
    return this;
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const state = this.getSelected() ? 'ACC_CTR_STATE_CHECKED' : 'ACC_CTR_STATE_NOT_CHECKED';
    return {
      role: 'radio',
      type: getText('ACC_CTR_TYPE_RADIO'),
      description: `${this.getText() ?? ''} ${getText(state)}`,
      enabled: this.getEnabled(),
      editable: this.getEditable(),
    };
  }

  override onBeforeRendering(): void {
    // Catches up for a button that was selected before it had a parent, and moves the record if
    // the group has changed since.
    this._settleGroup();
    this._updateLabelProperties();
  }

  override ontouchstart(event: ControlEvent): void {
    event.setMarked();
  }

  /**
   * When the button can't be changed, the event stays unmarked and the focus is left alone.
   */
  override ontap(event: ControlEvent): void {
    if (this._isChangeable()) {
      event.setMarked();
      this.applyFocusInfo();
      this._selectByUser();
    }
  }

  override onkawselect(event: ControlEvent): void {
    // Suppressed even when the button can't be changed, since `ontap` checks that only afterwards.
    event.preventDefault();
    this.ontap(event);
  }

  override onkawnext(event: ControlEvent): void {
    this._keyboardHandler(event, true);
  }

  override onkawprevious(event: ControlEvent): void {
    // The same call as for the next button: the direction is read from the event's type, and
    // `true` means that the button reached is also selected.
    this._keyboardHandler(event, true);
  }

  override onkawnextmodifiers(event: ControlEvent): void {
    if (event.ctrlKey) {
      // With Ctrl the focus moves but the selection stays where it is.
      this._keyboardHandler(event, false);
    }
  }

  override onkawpreviousmodifiers(event: ControlEvent): void {
    this.onkawnextmodifiers(event);
  }

  /** Moves among the buttons of the same group name; a group control does that itself. */
  _keyboardHandler(event: ControlEvent, select: boolean): void {
    const next = this._getGroupControl() ? this : this._getNextFocusItem(event);
    if (next === this) {
      // With a group control, or no other button to go to, the event is left untouched for others
      // to handle.
      return;
    }
    event.preventDefault();
    event.setMarked();
    next.focus();
    // Read-only buttons can be reached with the keys, so this has to be checked before selecting.
    if (select && next._isChangeable()) {
      next._selectByUser();
    }
  }

  /**
   * Goes through the enabled buttons of the group in document order and wraps around. Of three
   * buttons, the last one steps forward to 3 % 3 = 0, the first; the first steps back to -1, which
   * `at` reads as the last. If no button is enabled, the index is NaN, `at` finds nothing in the
   * empty list and the button itself is returned.
   */
  _getNextFocusItem(event: ControlEvent): RadioButton {
    const key = this._getGroupKey();
    const buttons = Array.from(
      document.querySelectorAll('.kawMRb'),
      (node): RadioButton | undefined => Control.getElementById(node.id),
    ).filter((button) => button?._getGroupKey() === key && button.getEnabled());
    // Matches the type with modifiers too, as that starts the same way.
    const step = event.type.startsWith('kawnext') ? 1 : -1;
    return buttons.at((buttons.indexOf(this) + step) % buttons.length) ?? this;
  }

  /**
   * Only this path fires the event. A selection by `setSelected`, and the deselection of the rival
   * it causes, go without one.
   */
  _selectByUser(): void {
    if (!this.getSelected()) {
      this.setSelected(true);
      this._timers.start(() => this.fireSelect({ selected: true }));
    }
  }

  _isChangeable(): boolean {
    // Without a group control, only the button's own two properties count.
    return (
      this.getEnabled() && this.getEditable() && (this._getGroupControl()?.getEditable() ?? true)
    );
  }

  _setEditableParent(isEditable: boolean): void {
    this._isParentEditable = isEditable;
  }

  _getLabel(): Label {
    let label = this.getAggregation('_label');
    if (!label) {
      label = new Label(this.getId('label')).addStyleClass('kawMRbBLabel');
      this.setAggregation('_label', label, true);
    }
    return label;
  }

  _updateLabelProperties(): void {
    this.toggleStyleClass('kawMRbHasLabel', !!this.getText());
    // When the width is meant for the whole button, the label must not take it as its own.
    this._getLabel()
      .setText(this.getText())
      .setWidth(this.getUseEntireWidth() ? 'auto' : this.getWidth())
      .setTextDirection(this.getTextDirection())
      .setTextAlign(this.getTextAlign())
      .setWrappingType(this.getWrappingType())
      .setWrapping(this.getWrapping());
  }

  _getGroupControl(): RadioButtonGroup | undefined {
    const parent = this.getParent<RadioButtonGroup>();
    return parent?.isA('kaw.m.RadioButtonGroup') ? parent : undefined;
  }

  _getGroupKey(): string {
    // The prefix keeps names apart from control ids: a group named "g1" has the key "name:g1", a
    // group control with the id "g1" has "g1". Buttons that leave the group name at its default
    // share one group.
    return this._getGroupControl()?.getId() ?? `name:${this.getGroupName()}`;
  }

  /** Of two selected buttons of a group, the one that was selected last stays so. */
  _settleGroup(): void {
    // The key may have changed since the button was recorded, so the old record goes first. This
    // also ensures that the rival found below is never the button itself.
    this._releaseGroup();
    if (!this.getSelected()) {
      return;
    }
    const key = this._getGroupKey();
    const rival = selectedByGroup.get(key);
    // A record is stale if its button has lost its parent or moved to another group; such a button
    // stays selected and its record is overwritten.
    if (rival?.getParent() && rival._getGroupKey() === key) {
      // If this button has stamp 4 and the rival 7, this one gives way. With 7 against 4, the
      // rival is deselected below.
      if (rival._iSelectionNumber > this._iSelectionNumber) {
        // Comes back into this method through `setSelected`, but ends there after the release, as
        // the button is no longer selected.
        this.setSelected(false);
        return;
      }
      rival.setSelected(false);
    }
    selectedByGroup.set(key, this);
    this._claimedGroup = key;
  }

  _releaseGroup(): void {
    // Another button may have taken over the group since, and its record must stay.
    if (this._claimedGroup && selectedByGroup.get(this._claimedGroup) === this) {
      selectedByGroup.delete(this._claimedGroup);
    }
    this._claimedGroup = undefined;
  }
}
export default RadioButton;
