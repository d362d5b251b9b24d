/**
 * The rows that have come with the entity above a list. While the list reads for itself, as in a search, these miss what
 * is done to its rows. Then it goes on to read for itself also without a search, until the entity above is read again.
 */
import type { ParentContext } from '../binding/ownCache.ts';
import { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity, EntityList } from '../lib/cache/types.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

const outdated = new WeakSet<EntityList>();

const partsAbove = {
  /** With a predicate only if that row is among them. */
  outdate(binding: ODataListBinding, predicate?: string): void {
    const owner = binding.oCache ? findOwner(binding, binding.oContext) : undefined;
    // an answer that is on its way may be older than the change
    owner
      ?.fetchValue('', null, true)
      .then((entity: Entity | undefined) => {
        const rows = findRows(binding, entity);
        if (rows && (predicate === undefined || rows.$byPredicate?.[predicate])) {
          outdated.add(rows);
        }
      })
      .caught();
  },

  /** The list is about to ask for itself, which has to wait for rows that are being added or deleted there. */
  waitForChanges(binding: ODataListBinding): void {
    const owner = findOwner(binding, binding.oContext);
    if (!findRows(binding, owner?.getValue())) {
      return;
    }
    const follow = (above: _Cache) => {
      const saving = above.getPendingRequestsPromise();
      if (saving) {
        binding.oCachePromise
          .then((cache) => {
            cache?.addPendingRequest();
            saving.finally(() => cache?.removePendingRequest());
          })
          .caught();
      }
    };
    owner!.withCache(follow, '', true).caught();
  },

  /** Until the list has read for itself, its users see these rows, and go on there. */
  handOver(binding: ODataListBinding): void {
    const rows = findRows(binding, findOwner(binding, binding.oContext)?.getValue());
    if (rows) {
      binding.oCachePromise
        .then((cache) => {
          if (cache) {
            cache.mFormerElements = { ...rows.$byPredicate };
          }
        })
        .caught();
    }
  },

  /** Whether a list without a search of its own shows these rows. */
  canServe(binding: ODataListBinding, context: ParentContext): boolean {
    const owner = findOwner(binding, context);
    const rows = findRows(binding, owner?.getValue());
    if (!rows || !outdated.has(rows)) {
      return true;
    }
    const hasUnsaved = rows.some((row) => row?.[clientAnnotations.IS_TRANSIENT]);
    if (hasUnsaved) {
      // such as one that the service has refused, which is only there: so the others are read again
      outdated.delete(rows);
      Promise.resolve()
        .then(() => owner!.requestSideEffects([binding.sPath], '$auto'))
        .catch(binding.oModel.getReporter());
    }
    return hasUnsaved;
  },
};
export default partsAbove;

function findOwner(binding: ODataListBinding, context: ParentContext): Context | undefined {
  const isAbove = binding.isRelative() && context instanceof Context && !!context.getBinding();
  return isAbove ? context : undefined;
}

function findRows(binding: ODataListBinding, entity: Entity | undefined): EntityList | undefined {
  const rows: unknown = _Helper.drillDown(entity, _Helper.withoutCasts(binding.sPath));
  return Array.isArray(rows) ? rows : undefined;
}
