/*
 * Sorts the `$select` items of a binding by metadata: each is checked, then either stays in
 * `$select` or is merged as a nested `$expand`. The caller's options keep their own `$select`, as
 * the result is built in a copy.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';
import type { ParentContext } from './ownCache.ts';

/** Where `$select` names properties of other entities, these become part of `$expand`. */
function resolveSelect(
  binding: ODataParentBinding,
  context: ParentContext,
  options: QueryOptions,
): SyncPromise<QueryOptions> {
  const { oModel: model, sPath: path } = binding;
  const metaPath = _Helper.getMetaPath(model.resolve(path, context)!);
  const fetchMetadata = (each: string) => model.getMetaModel().fetchObject(each);
  const resolved: QueryOptions = { ..._Helper.clone(options), $select: [] };

  const resolve = (item: string): SyncPromise<void> => {
    const itemPath = `${metaPath}/${item}`;
    // For `ns.*` only the star is cut, so the metadata is asked for `ns.`.
    return _Helper
      .fetchPropertyAndType(fetchMetadata, item.endsWith('.*') ? itemPath.slice(0, -1) : itemPath)
      .then((property) => {
        if (!property && !itemPath.endsWith('/*')) {
          throw new Error(`Invalid (navigation) property '${item}' in $select of ${binding}`);
        }
        const wrapped = _Helper.wrapChildQueryOptions(metaPath, item, {}, fetchMetadata);
        if (wrapped) {
          _Helper.aggregateExpandSelect(resolved, wrapped);
        } else {
          _Helper.addToSelect(resolved, [item]);
        }
      });
  };
  // `$select` must be set here. The items fill `resolved` as they settle, so it is complete only
  // after all of them.
  return SyncPromise.all(options.$select!.map(resolve)).then(() => resolved);
}

export default resolveSelect;
