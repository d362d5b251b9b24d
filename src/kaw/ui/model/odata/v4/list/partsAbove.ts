/**
 * The rows that have come with the entity above a list. While the list reads for itself, as in a search, these miss what
 * is done to its rows. Then it goes on to read for itself also without a search, until the entity above is read again.
 */
import type { ParentContext } from '../binding/ownCache.ts';
import { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity, EntityList } from '../lib/cache/types.ts';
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

  areOutdated(binding: ODataListBinding, context: ParentContext): boolean {
    const rows = findRows(binding, findOwner(binding, context)?.getValue());
    return !!rows && outdated.has(rows);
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
