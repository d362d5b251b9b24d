// Pictures of different runs can meet in one page, so the counter alone would not do.
const run = Math.random().toString(36).slice(2, 8);
let count = 0;

/** A text that no other call gives. It begins with a letter and may stand in an element's id. */
function guid(): string {
  return `v${run}-${(count++).toString(36)}`;
}

export default guid;
