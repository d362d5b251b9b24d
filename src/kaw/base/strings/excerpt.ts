const LENGTH = 200;

/** A text from outside as a message may quote it: a long one is cut, around a position if given. */
function excerpt(text: string, position = 0): string {
  const start = Math.max(0, Math.min(position - LENGTH / 2, text.length - LENGTH));
  const end = start + LENGTH;
  return `${start > 0 ? '…' : ''}${text.slice(start, end)}${end < text.length ? '…' : ''}`;
}

export default excerpt;
