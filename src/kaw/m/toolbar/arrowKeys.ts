/** Arrow keys move the focus through the controls of a toolbar, unless the focused one needs them. */
import type { Control } from '../../ui/core/Control.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';

const VERTICAL: number[] = [Keys.ARROW_UP, Keys.ARROW_DOWN];
const FORWARD: number[] = [Keys.ARROW_RIGHT, Keys.ARROW_DOWN];
const ARROWS: number[] = [Keys.ARROW_LEFT, Keys.ARROW_RIGHT, ...VERTICAL];

/** The keys that controls of exactly these classes keep for themselves. */
const OWN_KEYS = new Map([
  ['kaw.m.Select', VERTICAL],
  ['kaw.m.ComboBox', VERTICAL],
  ['kaw.m.Breadcrumbs', ARROWS],
  ['kaw.m.Slider', ARROWS],
  ['kaw.m.RangeSlider', ARROWS],
]);

const arrowKeys = {
  isInteractive(control: Control & { _getToolbarInteractive?(): boolean }): boolean {
    return (
      control.getVisible() &&
      control.isA('kaw.m.IToolbarInteractiveControl') &&
      !!control._getToolbarInteractive?.()
    );
  },

  /** Passes over controls that can't take the focus, and stops at the ends. */
  moveFocus(event: ControlEvent, controls: Control[]): void {
    const key = event.which ?? 0;
    // a field that shows suggestions has used the key for these
    if (!ARROWS.includes(key) || event.isMarked()) {
      return;
    }
    const focused = document.activeElement;
    const index = controls.findIndex((control) => control.getDomRef()?.contains(focused));
    const isForward = FORWARD.includes(key);
    if (index < 0 || keepsKey(controls[index], key) || movesCaret(focused, isForward)) {
      return;
    }

    const candidates = isForward ? controls.slice(index + 1) : controls.slice(0, index).reverse();
    const next = candidates.find((control) => Focusable.isFocusable(control.getFocusDomRef()));
    if (next) {
      event.preventDefault();
      event.setMarked();
      next.focus();
    }
  },
};

function keepsKey(control: Control, key: number): boolean {
  return !!OWN_KEYS.get(control.getMetadata().getName())?.includes(key);
}

/** A field is left only from the end of its text at which the caret stands. */
function movesCaret(element: Element | null, isForward: boolean): boolean {
  const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
  if (!isField || element.selectionStart === null) {
    return false;
  }
  const { selectionStart, selectionEnd, value } = element;
  return selectionStart !== selectionEnd || selectionStart !== (isForward ? value.length : 0);
}

export default arrowKeys;
