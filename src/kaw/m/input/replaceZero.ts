import boundType from '../datePicker/boundType.ts';
import type { Input } from '../Input.ts';

/** As types write it: "0", "0.00" or "0,00". */
const ZERO = /^0([.,]0+)?$/;

/** With its measure, as "0.00 EUR", and the marks that this has on pages from right to left. */
const MEASURED_ZERO = /^\D*0([.,]0+)?\D*$/;

/**
 * To be called when the user comes to a field. A click beside a number at its far side puts the caret before that,
 * and 12 would become 120. So the first click on a zero selects it. A later one places the caret, as to make 0.05 of
 * 0.00, unless that comes before the zero.
 */
function replaceZero(field: Input): void {
  const inner = field._getInner()!;
  if (!isAtFarSide(inner)) {
    return;
  }
  const visit = new AbortController();
  const { signal } = visit;
  /** The text that the user has already clicked or typed. */
  let known: string | undefined;

  // on selected text, the caret would come only after the click
  const dropSelection = () => {
    if (isZero(field, inner.value)) {
      getSelection()?.removeAllRanges();
    }
  };
  const onPress = ({ button }: MouseEvent) => {
    if (!button) {
      dropSelection();
    }
  };
  const onClick = () => {
    const isFirst = inner.value !== known;
    known = inner.value;
    const isReplaceable = isZero(field, inner.value) && !inner.readOnly;
    const isCaret = inner.selectionStart === inner.selectionEnd;
    if (isReplaceable && isCaret && (isFirst || isCaretBefore(inner))) {
      inner.select();
    }
  };
  const onInput = () => {
    known = inner.value;
  };
  const onBlur = () => {
    visit.abort();
    // the text stays selected where Tab leads to a button, and the focus where another window comes to the front
    if (document.activeElement !== inner) {
      dropSelection();
    }
  };

  inner.addEventListener('mousedown', onPress, { signal });
  // the device's own event: with a finger, the caret comes after the tap
  inner.addEventListener('click', onClick, { signal });
  inner.addEventListener('input', onInput, { signal });
  inner.addEventListener('blur', onBlur, { signal });
}

export default replaceZero;

function isZero(field: Input, text: string): boolean {
  return ZERO.test(text) || (MEASURED_ZERO.test(text) && boundType.isLocalNumber(field));
}

/** An element for numbers doesn't tell. Nobody needs the caret behind its plain 0, since .5 is 0.5. */
function isCaretBefore({ selectionStart, value }: HTMLInputElement): boolean {
  return selectionStart === null ? value === '0' : !/\d/.test(value.slice(0, selectionStart));
}

/** Also that of its column in a table. On pages from right to left, texts begin there. */
function isAtFarSide(inner: HTMLInputElement): boolean {
  const { direction, textAlign } = getComputedStyle(inner);
  return direction === 'rtl' || !['left', 'start'].includes(textAlign);
}
