import type { Input } from '../Input.ts';

/** As types write it: "0", "0.00" or "0,00". */
const ZERO = /^0([.,]0+)?$/;

/**
 * To be called when the user comes to a field. A click beside a number at its far side puts the caret before that,
 * and 12 would become 120. So the first click on a zero selects it. A later one places the caret, as to make 0.05 of
 * 0.00, unless that comes before the zero.
 */
function replaceZero(field: Input): void {
  const inner = field._getInner()!;
  if (!isAtFarSide(field, inner)) {
    return;
  }
  const visit = new AbortController();
  const { signal } = visit;
  /** The text that the user has already clicked or typed. */
  let known: string | undefined;

  const onPress = ({ button }: MouseEvent) => {
    // on selected text, the caret would come only after the click
    if (!button && ZERO.test(inner.value)) {
      getSelection()?.removeAllRanges();
    }
  };
  const onClick = () => {
    const isFirst = inner.value !== known;
    known = inner.value;
    const isUntouched = ZERO.test(inner.value) && !inner.readOnly && !field._isEdited();
    const isCaret = inner.selectionStart === inner.selectionEnd;
    if (isUntouched && isCaret && (isFirst || isCaretBefore(inner))) {
      inner.select();
    }
  };
  const onInput = () => {
    known = inner.value;
  };

  inner.addEventListener('mousedown', onPress, { signal });
  // the device's own event: with a finger, the caret comes after the tap
  inner.addEventListener('click', onClick, { signal });
  inner.addEventListener('input', onInput, { signal });
  inner.addEventListener('blur', () => visit.abort(), { signal });
}

export default replaceZero;

/** An element for numbers doesn't tell. Nobody needs the caret behind its plain 0, since .5 is 0.5. */
function isCaretBefore({ selectionStart, value }: HTMLInputElement): boolean {
  return selectionStart === 0 || (selectionStart === null && value === '0');
}

/** On pages from right to left, elements for numbers have these at the right, too, and write them from the left. */
function isAtFarSide(field: Input, inner: HTMLInputElement): boolean {
  return field.getTextAlign() === 'End' || inner.style.textAlign === 'right';
}
