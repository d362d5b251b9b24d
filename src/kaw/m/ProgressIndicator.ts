/*
 * Keeps a percentage within 0 to 100 and remembers how far it last moved, which the renderer turns
 * into the length of the bar's animation. A tap measures the text that is showing and, if it is
 * cut off, opens a popover with the full text. That popover is created on first need and then
 * reused.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import { Icon } from '../ui/core/Icon.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Popover } from './Popover.ts';
import ProgressIndicatorRenderer from './ProgressIndicatorRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';

/** A bar that is filled to a percentage, with a text on it. A text that is cut off shows on a tap. */
export class ProgressIndicator extends Control {
  static {
    declareClass(this, 'kaw.m.ProgressIndicator', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IFormContent'],
        properties: {
          percentValue: { type: 'float', group: 'Data', defaultValue: 0 },
          displayValue: { type: 'string', group: 'Data', defaultValue: '' },
          showValue: { type: 'boolean', defaultValue: true },
          state: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          enabled: { type: 'boolean', defaultValue: true },
          displayOnly: { type: 'boolean', defaultValue: false },
          displayAnimation: { type: 'boolean', defaultValue: true },
        },
        aggregations: {
          _popover: { type: 'kaw.m.Popover', multiple: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
      },
      renderer: ProgressIndicatorRenderer,
    });
  }

  constructor(...args: Arguments<ProgressIndicator>) {
    super(...args);
  }

  /** The value before the last change, less the value after it. */
  declare _fPercentValueDiff: number;
  /**
   * Created together with the popover, so it is undefined until a cut-off text is first tapped.
   */
  declare _oPopoverText: Text | undefined;

  /**
   * With no difference yet, the first rendering gets a transition of 0 ms.
   */
  override init(): void {
    this._fPercentValueDiff = 0;
  }

  /** A value beyond 0 or 100 becomes that limit; what is no number changes nothing. */
  setPercentValue(value: number | string | null | undefined): this {
    // Null and undefined count as 0. A string is read up to its first character that fits no
    // number, so "42abc" gives 42, while "abc" gives NaN.
    const number = Number.parseFloat(String(value ?? 0));
    if (Number.isNaN(number)) {
      Log.warning(
        `${this}: percentValue (${value}) is not a valid number! The provided value will not be set!`,
      );
      // data that has no number there must not show that of the record before
      return this.isPropertyBeingUpdated('percentValue') ? this.setPercentValue(0) : this;
    }
    // 120 becomes 100 and -5 becomes 0; both are logged but still set.
    const percent = Math.min(Math.max(number, 0), 100);
    if (percent !== number) {
      Log.warning(
        `${this}: percentValue (${value}) is not correct! Setting the percentValue to ${percent}`,
      );
    }
    // Compares the limited value: at 100, setting 120 changes nothing and keeps the earlier
    // difference.
    if (percent !== this.getPercentValue()) {
      // Has to be taken before the property is set, while the getter still returns the old value.
      // Going from 30 to 80 stores -50; the sign is dropped when the duration is worked out.
      this._fPercentValueDiff = this.getPercentValue() - percent;
      this.setProperty('percentValue', percent);
      this.getDomRef()?.setAttribute('aria-valuenow', String(percent));
      // Reads the percentage back through the getter, so it must follow `setProperty`.
      this.getDomRef()?.setAttribute('aria-valuetext', this._getAriaValueText());
    }
    return this;
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      role: 'progressbar',
      type: getText('ACC_CTR_TYPE_PROGRESS'),
      description:
        this.getDisplayValue() || getText('ACC_CTR_STATE_PROGRESS', this.getPercentValue()),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
    };
  }

  override ontap(event: ControlEvent): void {
    // The same limit as in the renderer: at 51 the left text is measured, at exactly 50 the right
    // one.
    const text = this.getDomRef(this.getPercentValue() > 50 ? 'textLeft' : 'textRight');
    // Content wider than its box means that the text is cut off. For a text that fits, the event
    // stays unmarked.
    if (text && text.scrollWidth > text.clientWidth) {
      event.setMarked();
      this._getPopover().openBy(this);
    }
  }

  /**
   * The display value replaces the percentage. With neither a display value nor a text for the
   * state, 30 gives "30%", the trailing space being trimmed.
   */
  _getAriaValueText(): string {
    const value = this.getDisplayValue() || `${this.getPercentValue()}%`;
    return `${value} ${ValueStateSupport.getAdditionalText(this.getState()) ?? ''}`.trim();
  }

  _getPopover(): Popover {
    const popover = this.getAggregation('_popover') ?? this._createPopover();
    // Set at each opening, because the display value may have changed since the popover was
    // created.
    this._oPopoverText?.setText(this.getDisplayValue());
    return popover;
  }

  _createPopover(): Popover {
    // The class is loaded only when a popover is needed; the import at the top brings in just its
    // type.
    const PopoverClass = kaw.ui.requireSync('kaw/m/Popover');
    this._oPopoverText = new Text();
    const popover: Popover = new PopoverClass(this.getId('popover'), {
      showHeader: false,
      placement: 'Bottom',
      content: [
        this._oPopoverText,
        new Icon({ src: 'kaw-icon://decline', press: () => popover.close() }),
      ],
    });
    this.setAggregation('_popover', popover.addStyleClass('kawMPIPopover'), true);
    return popover;
  }
}

export default ProgressIndicator;
