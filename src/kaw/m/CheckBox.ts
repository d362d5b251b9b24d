/*
 * Toggles a boolean on a tap or a key press and reports it with the select event. Keys take the
 * same path as taps: pressKeys decides whether the press or the release of a key counts, and ontap
 * does the rest. The pressed look is a class set directly in the DOM and is independent of the
 * selected state.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import CheckBoxRenderer from './CheckBoxRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';

export interface CheckBox extends PropagatesEnabled {}

/** A box that the user ticks and unticks. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class CheckBox extends Control {
  static {
    declareClass(this, 'kaw.m.CheckBox', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IToolbarInteractiveControl'],
        properties: {
          selected: { type: 'boolean', group: 'Data', defaultValue: false },
          text: { type: 'string', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          /** The box shows that it is being pressed. */
          activeHandling: { type: 'boolean', defaultValue: true },
        },
        associations: ariaAssociations,
        events: {
          /** The user has ticked or unticked the box. */
          select: { parameters: { selected: { type: 'boolean' } } },
        },
      },
      renderer: CheckBoxRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<CheckBox>) {
    super(...args);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const state = this.getSelected() ? 'ACC_CTR_STATE_CHECKED' : 'ACC_CTR_STATE_NOT_CHECKED';
    // The box's text comes before its state; trim removes the leading space when the text is
    // empty.
    return {
      role: 'checkbox',
      type: getText('ACC_CTR_TYPE_CHECKBOX'),
      description: `${this.getText()} ${getText(state)}`.trim(),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
      editable: this.getEditable(),
    };
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  override ontouchstart(event: ControlEvent): void {
    event.setMarked();
    // A box that is disabled or read-only, or has activeHandling off, shows no pressed look.
    this._showPressed(this.getActiveHandling() && this._isChangeable());
  }

  override ontouchend(): void {
    this._showPressed(false);
  }

  override ontouchcancel(): void {
    this._showPressed(false);
  }

  /**
   * The event is marked only when the box can change, so a tap on a read-only box is left for
   * controls further up.
   */
  override ontap(event: ControlEvent): void {
    if (this._isChangeable()) {
      event.setMarked();
      this.focus();
      this._toggle();
    }
  }

  override onkeydown(event: ControlEvent): void {
    // Only one of the two key handlers should answer for a given key, otherwise one stroke would
    // toggle the box twice and leave it as it was.
    if (pressKeys.pressesOnDown(this, event)) {
      this.ontap(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this.ontap(event);
    }
  }

  override onfocusout(): void {
    // A key can be released after the focus has moved on, so its half-finished press is forgotten
    // here.
    pressKeys.reset(this);
  }

  _isChangeable(): boolean {
    return this.getEnabled() && this.getEditable();
  }

  /** The user has pressed the box. */
  _toggle(): void {
    // The property changes first, so handlers already find the new state: an unticked box fires
    // with selected true. Calling setSelected from code does not pass through here and fires no
    // select event.
    this.setSelected(!this.getSelected());
    this.fireSelect({ selected: this.getSelected() });
  }

  /** What the box shows. */
  _getMark(): boolean | 'mixed' {
    // Only true or false here; the type leaves room for a subclass that returns "mixed".
    return this.getSelected();
  }

  _showPressed(isPressed: boolean): void {
    // Before the first rendering there is no element, and the call does nothing.
    this.getDomRef('CbBg')?.classList.toggle('kawMCbActiveStateOn', isPressed);
  }
}
export default CheckBox;
