/*
 * Joins two inner buttons, one with the text and one with the arrow, into one control with a press
 * event for each. Both buttons are made in init and brought up to date before each rendering.
 * Pointer presses arrive through the inner buttons, while keys are handled on the control itself,
 * with pressKeys deciding when a key counts as a press. The renderer writes the root element that
 * takes the focus for both.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { Button } from './Button.ts';
import buttonAccessibility from './button/buttonAccessibility.ts';
import lookOfButton from './button/lookOfButton.ts';
import SplitButtonRenderer from './SplitButtonRenderer.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';

const ARROW_KEYS = ['kawshow', 'kawhide', 'kawup', 'kawdown'];

export interface SplitButton extends PropagatesEnabled {}

/** A button with an arrow beside it. For the keyboard the two are one stop. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class SplitButton extends Control {
  static {
    declareClass(this, 'kaw.m.SplitButton', {
      metadata: {
        library: 'kaw.m',
        properties: lookOfButton.properties,
        aggregations: {
          _textButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
          _arrowButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: { press: {}, arrowPress: { parameters: { keyboard: { type: 'boolean' } } } },
      },
      renderer: SplitButtonRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<SplitButton>) {
    super(...args);
  }

  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  override init(): void {
    const text = new Button(this.getId('textButton'), { press: () => this.firePress() });
    const arrow = new Button(this.getId('arrowButton'), {
      icon: 'kaw-icon://slim-arrow-down',
      ariaHasPopup: 'Menu',
      press: () => this.fireArrowPress({ keyboard: false }),
    });
    // The renderer puts the tabindex on the root div. If the inner buttons stayed in the tab
    // chain, Tab would stop inside the control as well.
    text._bExcludeFromTabChain = true;
    arrow._bExcludeFromTabChain = true;
    this.setAggregation('_textButton', text.addStyleClass('kawMSBText'));
    this.setAggregation('_arrowButton', arrow.addStyleClass('kawMSBArrow'));
  }

  override onBeforeRendering(): void {
    // The width is written on the root div by the renderer, so null goes to the text button in its
    // place.
    lookOfButton.handOn(this, this._getTextButton(), { width: null });
    this._getArrowButton()
      .setType(this.getType())
      .setTooltip(getText('SPLIT_BUTTON_ARROW_TOOLTIP'));
  }

  override onkeydown(event: ControlEvent): void {
    // A marked event has already been dealt with by another handler, and acting on it again would
    // answer one key twice.
    if (event.isMarked() || !this.getEnabled()) {
      return;
    }
    if (event.getPseudoTypes().some((name) => ARROW_KEYS.includes(name))) {
      event.setMarked();
      // Keeps the browser from its own answer to the key, such as scrolling the page on an arrow.
      event.preventDefault();
      this.fireArrowPress({ keyboard: true });
    } else if (pressKeys.pressesOnDown(this, event)) {
      this.firePress();
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this.firePress();
    }
  }

  override onfocusout(): void {
    // If the focus leaves while a key is down, its keyup goes to another element. The
    // half-finished press is therefore dropped here.
    pressKeys.reset(this);
  }

  /** The arrow looks held while what it has opened is open. */
  setArrowState(isOn: boolean): void {
    this._getArrowButton().toggleStyleClass('kawMSBActive', isOn);
  }

  getTitleAttributeValue(): string {
    // An empty tooltip counts as given, because ?? passes on for null and undefined alone. Without
    // a tooltip, a button with text gets no title, and one without text gets the description of
    // its icon.
    return (
      this.getTooltip_AsString() ?? (this.getText() ? '' : this._getTextButton()._describeIcon())
    );
  }

  getButtonTypeAriaLabelId(): string {
    return buttonAccessibility.getButtonTypeAriaLabelId(this.getType());
  }

  /**
   * The result is never missing after init, which fills both aggregations; the renderer relies on
   * that.
   */
  _getTextButton(): Button {
    return this.getAggregation('_textButton')!;
  }

  _getArrowButton(): Button {
    return this.getAggregation('_arrowButton')!;
  }
}

export default SplitButton;
