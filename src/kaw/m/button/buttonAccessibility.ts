/** Which hidden texts name and describe a button. */
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import type { AccessibilityValues } from '../../ui/core/rendering/accessibilityState.ts';
import type { Button } from '../Button.ts';
import type { ButtonType } from '../library.ts';
import toAriaHasPopup from '../shared/toAriaHasPopup.ts';

/**
 * A type without an entry here, such as Default, yields an empty id and so adds nothing to the
 * description.
 */
const TYPE_TEXTS: Partial<Record<ButtonType, string>> = {
  Accept: 'BUTTON_ARIA_TYPE_ACCEPT',
  Reject: 'BUTTON_ARIA_TYPE_REJECT',
  Attention: 'BUTTON_ARIA_TYPE_ATTENTION',
  Emphasized: 'BUTTON_ARIA_TYPE_EMPHASIZED',
  Critical: 'BUTTON_ARIA_TYPE_CRITICAL',
  Negative: 'BUTTON_ARIA_TYPE_NEGATIVE',
  Success: 'BUTTON_ARIA_TYPE_SUCCESS',
};

const buttonAccessibility = {
  // Whether the button has a text decides which generator makes the values; the rest is then set
  // on that same object. Both generators are reached through this, so the method must be called on
  // the object and not detached from it.
  generateAccProps(button: Button): AccessibilityValues {
    const values = button._getText()
      ? this.generateTextButtonAccProps(button)
      : this.generateIconOnlyButtonAccProps(button);
    // the attribute "disabled" says it
    values.disabled = null;
    if (button.getAccessibleRole() === 'Link') {
      values.role = 'link';
    }
    values.haspopup = toAriaHasPopup(button.getAriaHasPopup());
    return values;
  },

  generateTextButtonAccProps(button: Button): AccessibilityValues {
    // Without a tooltip the id stays empty, and appended drops it.
    const tooltipId = button._getTooltip() ? button.getId('tooltip') : '';
    return {
      labelledby: appended(button._determineSelfReferencePresence() ? button.getId('content') : ''),
      describedby: appended(tooltipId, ...stateTextIds(button)),
    };
  },

  /** The tooltip is the button's name, unless labels give it one. */
  generateIconOnlyButtonAccProps(button: Button): AccessibilityValues {
    // With labels the tooltip moves to the description, referred to by id; otherwise its text
    // becomes the label itself.
    const type = button._determineAccessibilityType();
    return type === 'Labelled' || type === 'Combined'
      ? { describedby: appended(button.getId('tooltip'), ...stateTextIds(button)) }
      : { label: button._getTooltip(), describedby: appended(...stateTextIds(button)) };
  },

  /** Empty for a type of which there is nothing to say. */
  getButtonTypeAriaLabelId(type: ButtonType): string {
    const key = TYPE_TEXTS[type];
    return key ? InvisibleText.getStaticId('kaw.m', key) : '';
  },

  getBadgeTextId(button: Button): string {
    // Empty both for a button without badge rules and while its badge is not shown.
    return button._badgeRules?.getTextId() ?? '';
  },
};

/** A button that has one of these counts as described. */
function stateTextIds(button: Button): string[] {
  return [
    buttonAccessibility.getButtonTypeAriaLabelId(button.getType()),
    buttonAccessibility.getBadgeTextId(button),
  ];
}

/**
 * Joins the ids in the order given and skips empty ones: '', 'a' and 'b' give the value 'a b', to
 * be appended. If none is left the result is undefined rather than an empty reference.
 */
function appended(...ids: string[]): AccessibilityValues[string] {
  const value = ids.filter(Boolean).join(' ');
  return value ? { value, append: true } : undefined;
}

export default buttonAccessibility;
