/** What turns the text behind it around, so that "gpj.exe" would end the name as "exe.jpg". */
const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;

/** A name as people may read it: it can't hide what kind of file it is. */
function shownFileName(name: unknown): string {
  return String(name ?? '').replace(TURNS, '');
}

export default shownFileName;
