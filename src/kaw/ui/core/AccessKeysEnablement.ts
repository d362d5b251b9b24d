/**
 * Access keys: while Alt is held, controls highlight the first letter of their text, and that letter
 * moves the focus to the next control that has it.
 */
import type { Control } from './Control.ts';
import ElementRegistry from './ElementRegistry.ts';
import LabelEnablement from './LabelEnablement.ts';

/** A control with the properties `accesskey` and `highlightAccKeysRef`, which its renderer reads. */
export interface AccessKeyControl extends Control {
  /** A field has none: the text of its label counts. */
  getText?(): string;
  /** It is registered. (A set of thousands of fields would cost each collection of garbage.) */
  _takesAccessKey?: boolean;
}

let highlighted: AccessKeyControl[] = [];
let isListening = false;

const AccessKeysEnablement = {
  /** Style class of a text whose first letter is highlighted. */
  CSS_CLASS: 'kawUiAccKeysHighlighted',

  /** The registration ends with the control. */
  registerControl(control: AccessKeyControl): void {
    control._takesAccessKey = true;
    if (!isListening) {
      isListening = true;
      document.addEventListener('keydown', onKeyDown);
      document.addEventListener('keyup', (event) => event.key === 'Alt' && endHighlight());
      window.addEventListener('blur', endHighlight);
    }
  },
};

function onKeyDown(event: KeyboardEvent): void {
  if (event.key === 'Alt') {
    highlight();
  } else if (event.altKey && !event.ctrlKey && event.key && focusNext(event.key.toLowerCase())) {
    event.preventDefault();
  }
}

function highlight(): void {
  const controls = ElementRegistry.filter(
    (element) => !!(element as AccessKeyControl)._takesAccessKey,
  ) as AccessKeyControl[];
  highlighted = controls.filter((control) => textOf(control) && control.getDomRef());
  for (const control of highlighted) {
    const [letter] = textOf(control).toLowerCase();
    control.setProperty('accesskey', letter).setProperty('highlightAccKeysRef', true);
  }
}

function textOf(control: AccessKeyControl): string {
  return (control.getText?.() ?? LabelEnablement._getLabelTexts(control)[0] ?? '').trim();
}

function endHighlight(): void {
  for (const control of highlighted.splice(0)) {
    if (!control.isDestroyed()) {
      control.setProperty('highlightAccKeysRef', false);
    }
  }
}

/** Answers whether there is a control with that key. */
function focusNext(key: string): boolean {
  const candidates = highlighted.filter(
    (control) => control.getProperty('accesskey') === key && control.isFocusable(),
  );
  const current = candidates.findIndex(
    (control) => control.getFocusDomRef() === document.activeElement,
  );
  candidates[(current + 1) % candidates.length]?.focus();
  return candidates.length > 0;
}

export default AccessKeysEnablement;
