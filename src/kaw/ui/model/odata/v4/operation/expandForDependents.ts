import _Helper from '../lib/_Helper.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/**
 * What is bound to the answer of an operation cannot ask for more later, so that with automatic `$expand` and
 * `$select` other entities that it shows come along. Of the entity itself all properties come, unless the options select
 * some.
 */
function expandForDependents(
  binding: ODataContextBinding,
  metaPath: string,
  queryOptions: QueryOptions,
): QueryOptions {
  const { oElementContext: context, oModel: model } = binding;
  if (!model.bAutoExpandSelect || !context) {
    return queryOptions;
  }
  const result = _Helper.clone(queryOptions);
  const fetchMetadata = (path: string) => model.getMetaModel().fetchObject(path);

  const visit = (dependent: AnyBinding, prefix: string) => {
    const path = _Helper.buildPath(prefix, _Helper.getMetaPath(dependent.getPath() ?? ''));
    if (path.startsWith('/') || path.includes('@') || dependent.oCache) {
      return;
    }
    const wrapped = path && _Helper.wrapChildQueryOptions(metaPath, path, {}, fetchMetadata);
    if (wrapped) {
      const { $expand, $select } = wrapped;
      _Helper.aggregateExpandSelect(result, {
        ...($expand && { $expand }),
        ...($select && result.$select && { $select }),
      });
    }
    for (const each of (dependent as Partial<ODataParentBinding>).getDependentBindings?.() ?? []) {
      visit(each, path);
    }
  };
  for (const dependent of model.getDependentBindings(context)) {
    visit(dependent, '');
  }
  if (result.$select) {
    // by its key the entity is known again
    _Helper.selectKeyProperties(result, model.getMetaModel().getObject(`${metaPath}/`));
  }
  return result;
}

export default expandForDependents;
