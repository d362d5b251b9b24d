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
  let mode: string | null;
  const hide = () => {
    if (field.getAttribute('inputmode') !== NONE) {
      mode = field.getAttribute('inputmode');
      field.setAttribute('inputmode', NONE);
    }
  };
  // a rendering takes away what it has not written, as after the pick of a date
  const renderings = new MutationObserver(hide);
  const listening = new AbortController();
  const restore = () => {
    renderings.disconnect();
    listening.abort();
    if (mode === null) {
      field.removeAttribute('inputmode');
    } else {
      field.setAttribute('inputmode', mode);
    }
  };
  hide();
  renderings.observe(field, { attributeFilter: ['inputmode'] });
  // the touch of a label comes as a click
  for (const type of ['touchstart', 'mousedown', 'click', 'blur']) {
    field.addEventListener(type, restore, { passive: true, signal: listening.signal });
  }
}

export default focusWithoutKeyboard;
