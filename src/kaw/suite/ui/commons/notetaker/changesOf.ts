import deepEqual from '../../../../base/util/deepEqual.ts';
import type { NoteTexts } from './NoteForm.ts';

/** What changes as a whole. */
const PARTS = [['title'], ['body'], ['tags'], ['thumbUp', 'thumbDown']] as const;

/** The parts in which a note differs from the former one. */
function changesOf(note: NoteTexts, former: NoteTexts): Partial<NoteTexts> {
  const changed = PARTS.filter((part) => part.some((name) => !deepEqual(note[name], former[name])));
  return Object.fromEntries(changed.flat().map((name) => [name, note[name]]));
}

export default changesOf;
