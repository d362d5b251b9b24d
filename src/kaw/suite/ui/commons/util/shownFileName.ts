import withoutTurns from '../../../../m/shared/withoutTurns.ts';

/** A name as people may read it: "gpj.exe" that is turned round can't end it as "exe.jpg". */
function shownFileName(name: unknown): string {
  return withoutTurns(String(name ?? ''));
}

export default shownFileName;
