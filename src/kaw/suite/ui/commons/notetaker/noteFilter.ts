/** Which notes the user wants to see. */
import ignoringCase from '../../../../base/strings/ignoringCase.ts';

/** What is not set, or empty, lets every note pass. */
export interface Criteria {
  thumbUp?: boolean;
  thumbDown?: boolean;
  /** A note has one of them. */
  tags?: string[] | null;
  /** Title or text have one of these words in them. */
  search?: string[] | null;
}

export interface Note {
  title?: string | null;
  body?: string | null;
  tags?: string[] | null;
  thumbUp?: boolean | null;
  thumbDown?: boolean | null;
}

const noteFilter = {
  shows(note: Note, criteria: Criteria | null | undefined): boolean {
    const { thumbUp, thumbDown } = criteria ?? {};
    const [tags, search] = [criteria?.tags ?? [], criteria?.search ?? []];
    return (
      ((!thumbUp && !thumbDown) ||
        !!(thumbUp && note.thumbUp) ||
        !!(thumbDown && note.thumbDown)) &&
      (tags.length === 0 || tags.some((tag) => note.tags?.includes(tag))) &&
      (search.length === 0 || search.some((word) => contains(note, word)))
    );
  },
};

function contains({ title, body }: Note, word: string): boolean {
  return [title, body].some((text) => ignoringCase.includes(text ?? '', word));
}

export default noteFilter;
