import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import RatingIndicatorRenderer from './RatingIndicatorRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** A row of stars, of which as many are filled as the value says. The user picks whole ones. */
export class RatingIndicator extends Control {
  static {
    declareClass(this, 'kaw.m.RatingIndicator', {
      metadata: {
        library: 'kaw.m',
        properties: {
          value: { type: 'float', group: 'Data', defaultValue: 0, bindable: true },
          /** The number of stars. */
          maxValue: { type: 'int', defaultValue: 5 },
          /** Whether the value is shown to the nearest whole star or the nearest half. */
          visualMode: { type: 'kaw.m.RatingIndicatorVisualMode', defaultValue: 'Half' },
          iconSize: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          /** It is a picture, and takes no focus. */
          displayOnly: { type: 'boolean', defaultValue: false },
        },
        associations: ariaAssociations,
        events: { change: { parameters: { value: { type: 'float' } } } },
      },
      renderer: RatingIndicatorRenderer,
    });
  }

  constructor(...args: Arguments<RatingIndicator>) {
    super(...args);
  }

  /** A tap on the last filled star takes the rating back. */
  override ontap(event: ControlEvent): void {
    const star = event.target.closest('[data-rating]');
    if (star) {
      const value = Number(star.getAttribute('data-rating'));
      this._choose(value === this.getValue() ? 0 : value, event);
    }
  }

  override onkawincrease(event: ControlEvent): void {
    this._choose(Math.floor(this._getShownValue()) + 1, event);
  }

  override onkawdecrease(event: ControlEvent): void {
    this._choose(Math.ceil(this._getShownValue()) - 1, event);
  }

  override onkawhome(event: ControlEvent): void {
    this._choose(0, event);
  }

  override onkawend(event: ControlEvent): void {
    this._choose(this.getMaxValue(), event);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      role: this.getDisplayOnly() ? 'img' : 'slider',
      type: getText('ACC_CTR_TYPE_RATING'),
      description: this._getValueText(),
      focusable: this._isFocusable(),
      enabled: this.getEnabled(),
      editable: this._isFocusable() && this.getEditable(),
    };
  }

  /** The property keeps what it was given, so that a model's 3.7 is not written back as 3.5. */
  _getShownValue(): number {
    const parts = this.getVisualMode() === 'Half' ? 2 : 1;
    return this._limit(Math.round((this.getValue() || 0) * parts) / parts);
  }

  _getValueText(): string {
    return getText('RATING_VALUE_TEXT', this._getShownValue(), this.getMaxValue());
  }

  _isFocusable(): boolean {
    return this.getEnabled() && !this.getDisplayOnly();
  }

  _choose(wanted: number, event: ControlEvent): void {
    if (!this._isFocusable() || !this.getEditable()) {
      return;
    }
    event.setMarked();
    event.preventDefault();
    const value = this._limit(wanted);
    if (value !== this.getValue()) {
      this.setValue(value).fireChange({ value });
    }
  }

  _limit(value: number): number {
    return Math.max(0, Math.min(value, this.getMaxValue()));
  }
}
export default RatingIndicator;
