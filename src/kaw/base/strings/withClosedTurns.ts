import directionMarks from './directionMarks.ts';

const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;
const EMBEDDING_END = '\u202c';
const ISOLATE_END = '\u2069';

/**
 * A text that others follow. Marks in it can turn the direction of writing and leave it so: then it gets their
 * ends, or a "13" behind a name would read as 31.
 */
function withClosedTurns(text: string): string {
  if (!directionMarks.areWanted()) {
    return text;
  }
  /** How many embeddings are open, at first outside of all isolates, and then in each that is open. */
  const open = [0];
  for (const mark of text.match(TURNS) ?? []) {
    const last = open.length - 1;
    if (mark === EMBEDDING_END) {
      open[last] = Math.max(0, open[last]! - 1);
    } else if (mark < '\u2066') {
      open[last]! += 1;
    } else if (mark !== ISOLATE_END) {
      open.push(0);
    } else if (last > 0) {
      open.pop();
    }
  }
  const ends = open.reverse().map((count) => EMBEDDING_END.repeat(count));
  return text + ends.join(ISOLATE_END);
}

export default withClosedTurns;
