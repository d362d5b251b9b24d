/**
 * Work that builds objects may break off before they have a parent. Nobody would ever destroy those,
 * and their registry would keep them, and their ids, for good.
 */
import type { ManagedObject } from './ManagedObject.ts';

/** What the work that is under way has made so far. */
const made: ManagedObject[] = [];
let depth = 0;

const unfinishedWork = {
  /**
   * Where the work throws, its objects live on only while somebody holds them. They are not destroyed,
   * since some may be in use: those that have got a parent, and those that many controls share.
   */
  guard<Result>(work: () => Result): Result {
    const start = made.length;

    depth++;
    try {
      return work();
    } catch (error) {
      made.splice(start).forEach(letGo);
      throw error;
    } finally {
      if (--depth === 0 && made.length > 0) {
        made.length = 0;
      }
    }
  },

  note(object: ManagedObject): void {
    if (depth > 0) {
      made.push(object);
    }
  },
};

export default unfinishedWork;

function letGo(object: ManagedObject): void {
  if (!object.getParent()) {
    object._kawui_candidateForDestroy = true;
  }
  object.loosen();
}
