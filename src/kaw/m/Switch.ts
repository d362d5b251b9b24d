/*
 * Implements a control with two states that can be changed by touch, mouse or keyboard. A press
 * begins in `ontouchstart`, is moved by `ontouchmove` and is settled by `ontouchend`, with the
 * object in `_press` as the state they share. Key presses skip that object and ask for the
 * opposite state directly. Both ways meet in `_choose`, which alone sets the state and fires the
 * change event.
 */
import { Timers } from '../base/util/Timers.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import IconPool from '../ui/core/IconPool.ts';
import stopsScrolling from '../ui/dom/stopsScrolling.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import secondPress from '../ui/events/secondPress.ts';
import touch from './library/touch.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import SwitchRenderer from './SwitchRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';
import { SwitchPress } from './switch/SwitchPress.ts';
import './library.ts';

export interface Switch extends PropagatesEnabled {}

/** On or off: by a tap, by a drag of its handle, or by Space or Enter. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class Switch extends Control {
  static {
    declareClass(this, 'kaw.m.Switch', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IOverflowToolbarContent', 'kaw.m.IToolbarInteractiveControl'],
        properties: {
          state: { type: 'boolean', group: 'Data', defaultValue: false },
          type: { type: 'kaw.m.SwitchType', defaultValue: 'Default' },
          /** Empty stands for the built-in text. With one blank for both there are no labels. */
          customTextOn: { type: 'string', defaultValue: '' },
          customTextOff: { type: 'string', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
          /** The name under which a form sends it. */
          name: { type: 'string', defaultValue: '' },
        },
        associations: { ariaLabelledBy: ariaAssociations.ariaLabelledBy },
        events: { change: { parameters: { state: { type: 'boolean' } } } },
      },
      renderer: SwitchRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<Switch>) {
    super(...args);
  }

  /**
   * `declare` gives only the types. Real class fields would be set up after `super()` returns and
   * would wipe a value stored before that.
   */
  declare _press: SwitchPress | undefined;
  declare _timers: Timers;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  override init(): void {
    this._timers = new Timers();
    IconPool.insertFontFaceStyle();
  }

  override exit(): void {
    this._timers.stopAll();
  }

  getInvisibleElementId(): string {
    return this.getId('invisible');
  }

  getInvisibleElementText(state: boolean): string {
    if (this.getType() === 'AcceptReject') {
      return getText(state ? 'SWITCH_ARIA_ACCEPT' : 'SWITCH_ARIA_REJECT');
    }
    // Trimming turns the single blank that stands for no label into an empty string. Unlike
    // `_getText`, this doesn't fall back to the built-in text.
    return (state ? this.getCustomTextOn() : this.getCustomTextOff()).trim();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      role: 'switch',
      type: getText('ACC_CTR_TYPE_SWITCH'),
      description: this.getInvisibleElementText(this.getState()),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
    };
  }

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    return { propsUnrelatedToSize: ['enabled', 'state'] };
  }

  override ontouchstart(event: ControlEvent): void {
    event.setMarked();
    const point = event.targetTouches?.[0];
    // A second finger on the switch makes the count 2, so no new press replaces the one in
    // progress.
    const isAlone = touch.countContained(event.touches, this.getId()) <= 1;
    if (point && isAlone && this._takes(event) && !stopsScrolling(event.originalEvent)) {
      this._press = new SwitchPress(this, point);
      // The focus comes later, through the timers, so that `exit` can still cancel it when the
      // switch is destroyed first.
      this._timers.restart('focus', () => this.focus());
    }
  }

  override ontouchmove(event: ControlEvent): void {
    event.setMarked();
    event.preventDefault();
    if (this._takes(event)) {
      this._press?.move(event);
    }
  }

  override ontouchend(event: ControlEvent): void {
    event.setMarked();
    const press = this._press;
    // While `goesOn` answers true the press stays stored, and a later end event settles it.
    if (press && !event.button && !press.goesOn(event)) {
      // Cleared before the choice, because handlers of the change event run within `_choose` and
      // must not find a press that is already over.
      this._press = undefined;
      this._choose(press.end());
    }
  }

  override ontouchcancel(event: ControlEvent): void {
    // Here the press is ended but its result dropped, so the state stays and no change event is
    // fired.
    if (secondPress.hasLostEntry()) {
      // the press was meant for the entry that stood here
      this._press?.end();
      this._press = undefined;
      return;
    }
    // a mouse may be released beside it
    this.ontouchend(event);
  }

  /**
   * A key may act on its way down or up, but not both: two toggles would lead from off to on and
   * back to off.
   */
  override onkeydown(event: ControlEvent): void {
    if (pressKeys.pressesOnDown(this, event)) {
      this._choose(!this.getState());
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this._choose(!this.getState());
    }
  }

  /**
   * A key held while the focus leaves is released elsewhere, so its key-up can't be relied on to
   * end the press.
   */
  override onfocusout(): void {
    pressKeys.reset(this);
  }

  /**
   * Only an empty custom text falls back to the built-in one. A blank counts as a text and is
   * kept, which the renderer's test for missing labels relies on.
   */
  _getText(state: boolean): string {
    return state
      ? this.getCustomTextOn() || getText('SWITCH_ON')
      : this.getCustomTextOff() || getText('SWITCH_OFF');
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  /**
   * Lets through events without a button, or with button 0, the main one of a mouse.
   */
  _takes(event: ControlEvent): boolean {
    return this.getEnabled() && !event.button;
  }

  /**
   * Enabled is checked again, as it may have changed since the press began. A drag that ends where
   * it started asks for the present state and fires nothing. The state is set before the event, so
   * handlers already read the new one.
   */
  _choose(state: boolean): void {
    if (this.getEnabled() && state !== this.getState()) {
      this.setState(state).fireChange({ state });
    }
  }
}
export default Switch;
