/*
 * Provides an input field with an arrow icon at its end, without saying what the arrow opens. The
 * arrow is made in `init`, and subclasses attach their own handling to it. Reading the value
 * prefers the text in the rendered input, so Enter can store what has been typed. Before each
 * rendering the arrow is brought in line with `showButton` and the field's labels.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import type { Icon } from '../ui/core/Icon.ts';
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import ComboBoxTextFieldRenderer from './ComboBoxTextFieldRenderer.ts';
import { InputBase } from './InputBase.ts';
import getText from './shared/getText.ts';

/** A text field with an arrow at its end. The list that the arrow opens is up to its subclasses. */
export class ComboBoxTextField extends InputBase {
  static {
    declareClass(this, 'kaw.m.ComboBoxTextField', {
      metadata: {
        library: 'kaw.m',
        properties: {
          maxWidth: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: '100%' },
          showButton: { type: 'boolean', group: 'Appearance', defaultValue: true },
        },
      },
      renderer: ComboBoxTextFieldRenderer,
    });
  }

  constructor(...args: Arguments<ComboBoxTextField>) {
    super(...args);
  }

  declare _arrow: Icon;

  override init(): void {
    super.init();
    // ComboBoxBase attaches its press handlers to the arrow right after `super.init()`, so the
    // arrow has to exist when this method returns.
    this._arrow = this.addEndIcon({
      id: this.getId('arrow'),
      src: 'kaw-icon://slim-arrow-down',
      noTabStop: true,
      decorative: false,
    });
    followLanguage(this._arrow, (arrow) => arrow.setAlt(getText('COMBOBOX_BUTTON')));
  }

  /** With what the user has typed and not yet committed. */
  override getValue(): string {
    // Before the first rendering there is no input element, and the stored property answers. An
    // emptied input gives '' and not the stored value, as only null and undefined fall through.
    return this._getInner()?.value ?? super.getValue();
  }

  getArrowIcon(): Icon {
    return this._arrow;
  }

  getIcon(): Icon {
    return this._arrow;
  }

  /** The element that gets the focus when the arrow is pressed. */
  getOpenArea(): HTMLElement | null {
    // Null as long as the arrow is not rendered.
    return this._arrow.getDomRef()?.parentElement ?? null;
  }

  toggleIconPressedStyle(isPressed: boolean): void {
    this.toggleStyleClass(InputBase.ICON_PRESSED_CSS_CLASS, isPressed);
  }

  override getDomRefForValueStateMessage(): HTMLElement | null {
    return this.getDomRef();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { ...super.getAccessibilityInfo(), type: getText('ACC_CTR_TYPE_COMBO') };
  }

  override onkawenter(event: ControlEvent): void {
    super.onkawenter(event);
    // The inherited handling may run change handlers, and these may destroy the field, so that is
    // checked only afterwards. An Enter that belongs to composing a character must not store the
    // unfinished text.
    if (this._isChangeable() && !this.isComposingCharacter() && !this.isDestroyed()) {
      // an Enter that has committed something is not for the controls around
      if (this._bCheckDomValue) {
        event.setMarked();
      }
      // The typed text is read from the input and stored as the property. For "abc" the selection
      // then starts at 3, which puts the cursor at the end.
      const value = this.getValue();
      this.setValue(value).selectText(value.length);
    }
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    const arrow = this._arrow.setVisible(this.getShowButton());
    for (const id of LabelEnablement.getReferencingLabels(this)) {
      // This runs before every rendering, so a label that the arrow already has is not added
      // again.
      if (!arrow.getAriaLabelledBy().includes(id)) {
        arrow.addAssociation('ariaLabelledBy', id, true);
      }
    }
  }
}
export default ComboBoxTextField;
