import coreItems from './coreItems.ts';

/** From where to select the text of an item that the keyboard has reached, so that what was typed stays. */
function calculateSelectionStart(
  range: { start: number; end: number } | null | undefined,
  newText: string,
  typedText: string,
  afterGroupHeader?: boolean,
): number {
  const isCompleting = range && (range.start !== range.end || afterGroupHeader);
  return isCompleting && coreItems.startsWith(newText, typedText) ? range.start : 0;
}

export default calculateSelectionStart;
