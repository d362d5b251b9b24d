import opensKeyboard from './opensKeyboard.ts';

const NONE = 'none';

/**
 * Gives the focus back to a field, as when a picker has closed, without the on-screen keyboard: that would
 * cover the page, and scroll it to the field. It comes when the user touches the field.
 */
function focusWithoutKeyboard(field: Element | null | undefined, giveFocus: () => void): void {
  const isTyping = field === document.activeElement;
  if (field && !isTyping && opensKeyboard(field) && field.getAttribute('inputmode') !== NONE) {
    keepAway(field);
  }
  giveFocus();
}

function keepAway(field: Element): void {
  const mode = field.getAttribute('inputmode');
  const listening = new AbortController();
  const restore = () => {
    listening.abort();
    if (mode === null) {
      field.removeAttribute('inputmode');
    } else {
      field.setAttribute('inputmode', mode);
    }
  };
  field.setAttribute('inputmode', NONE);
  for (const type of ['touchstart', 'mousedown', 'blur']) {
    field.addEventListener(type, restore, { passive: true, signal: listening.signal });
  }
}

export default focusWithoutKeyboard;
