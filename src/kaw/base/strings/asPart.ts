import directionMarks from './directionMarks.ts';

const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;
const EMBEDDING_END = '\u202c';
const ISOLATE_END = '\u2069';

/**
 * A date from right to left: in Arabic, marks between its numbers turn it round. Behind a Latin word, its first number
 * would stay there alone, with the year between it and the month.
 */
const TURNED_DATE = /\p{Nd}(?:\u200f\p{P}|\s[\p{sc=Arab}\p{sc=Hebr}]+\s\p{Nd})/u;

/** The text as a part of another one, where it keeps its own direction of writing, and the others theirs. */
function asPart(text: string): string {
  if (!directionMarks.areWanted()) {
    return text;
  }
  const closed = closeTurns(text);
  return TURNED_DATE.test(text) ? `\u2068${closed}${ISOLATE_END}` : closed;
}

export default asPart;

/** Marks can turn the direction and leave it so: without their ends, a "13" behind a name would read as 31. */
function closeTurns(text: string): string {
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
