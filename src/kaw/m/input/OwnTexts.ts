/**
 * Knows which texts have been in a field since it shows its entry. "Undo" leads on to what was typed for former
 * ones, as browsers keep one history for the whole page.
 */
import type { TypedEntry } from './TypedEntry.ts';

export class OwnTexts {
  private isSameEntry: (() => boolean) | undefined;
  /** Not the texts themselves: a note that is typed key by key would be kept thousands of times. */
  private readonly marks = new Set<number>();

  /** The user begins to type: for another entry, what was typed before counts no more. */
  begin(entry: TypedEntry): void {
    if (!this.isSameEntry?.()) {
      this.isSameEntry = entry.remember();
      this.marks.clear();
    }
  }

  add(text: string): void {
    this.marks.add(markOf(text));
  }

  has(text: string): boolean {
    return this.marks.has(markOf(text));
  }
}

export default OwnTexts;

function markOf(text: string): number {
  let mark = text.length;
  for (let index = 0; index < text.length; index += 1) {
    mark = (Math.imul(mark, 31) + text.charCodeAt(index)) | 0;
  }
  return mark;
}
