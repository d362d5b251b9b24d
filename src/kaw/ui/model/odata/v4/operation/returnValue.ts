/**
 * What becomes of the entity that an operation answers. Where the operation was called on an entity of the same set, the
 * answer has a context of its own there, or takes the place of that entity in its list.
 */
import type { SyncPromise } from '../../../../base/SyncPromise.ts';
import { Context } from '../Context.ts';
import pendingChanges from '../context/pendingChanges.ts';
import { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import savedEntity from '../lib/requestor/savedEntity.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { OperationMetadata } from './call.ts';

/** What an action is called on. When the answer comes, the user can have gone on to something else. */
export interface ChangedEntity {
  editUrl: string;
  readUrl: string;
  entity: Entity;
}

const returnValue = {
  /** Whether the operation answers an entity of the set that it is called on an entity of. */
  isLikeBindingParameter(
    binding: ODataContextBinding,
    metadata: OperationMetadata,
    parent = binding.getParentContext(),
  ): boolean {
    if (!parent?.getBinding()) {
      return false;
    }
    if (metadata.$kind !== 'NavigationProperty') {
      const { $EntitySetPath, $IsBound, $ReturnType } = metadata;
      return (
        !!$IsBound &&
        !!$ReturnType &&
        !$ReturnType.$isCollection &&
        !!$EntitySetPath &&
        !$EntitySetPath.includes('/')
      );
    }

    const [, setName = '', ...below] = _Helper.getMetaPath(parent.getPath()).split('/');
    const name = binding.sPath.replace('(...)', '');
    if (metadata.$isCollection || name.includes('/') || below.length > 0) {
      return false;
    }
    const set = binding.oModel.getMetaModel().getObject(`/${setName}`);
    return (
      set?.$kind === 'EntitySet' &&
      set.$Type === metadata.$Type &&
      set.$NavigationPropertyBinding?.[name] === setName
    );
  },

  /** For an entity that is reached through another one, the answer has to say which that is. */
  addQueryOptions(
    binding: ODataContextBinding,
    metadata: OperationMetadata,
    queryOptions: QueryOptions,
  ): QueryOptions {
    const operation = binding.oOperation!;
    operation.bAdditionalQueryOptionsForRVC = false;
    const segments = _Helper.getMetaPath(binding.getResolvedPath()!).split('/');
    const isPossible =
      segments.length === 4 &&
      returnValue.isLikeBindingParameter(binding, metadata) &&
      hasContext(binding);
    const [, setName = '', property = ''] = segments;
    const { $Partner: partner, target } = isPossible ? findPartner(binding, setName, property) : {};
    if (!partner || !target) {
      return queryOptions;
    }

    const metaModel = binding.oModel.getMetaModel();
    const expanded: QueryOptions = {};
    _Helper.selectKeyProperties(expanded, metaModel.getObject(`/${target}/${partner}/`));
    const added: QueryOptions = { $expand: { [partner]: expanded } };
    if (queryOptions.$select) {
      _Helper.selectKeyProperties(added, metaModel.getObject(`/${target}/`));
    }
    const result = _Helper.clone(queryOptions);
    _Helper.aggregateExpandSelect(result, added);
    operation.bAdditionalQueryOptionsForRVC = true;
    return result;
  },

  /** Without leading "/"; nothing where the entity cannot have a context. */
  getContextPath(binding: ODataContextBinding, response: Entity): string | undefined {
    const predicate = predicateOf(response);
    const parentPath = binding.getParentContext()?.getPath().slice(1);
    if (!parentPath || !predicate || !hasContext(binding)) {
      return undefined;
    }
    if (!binding.oOperation!.bAdditionalQueryOptionsForRVC) {
      const setName = parentPath.replace(/\(.*$/s, '');
      return parentPath.includes('/') ? undefined : setName + predicate;
    }

    const [setName = '', property = ''] = _Helper.getMetaPath(`/${parentPath}`).slice(1).split('/');
    const { $Partner: partner = '' } = findPartner(binding, setName, property);
    const owner: Entity | undefined = response[partner];
    const ownerPredicate = owner && binding.oModel.getKeyPredicate(`/${setName}`, owner);
    return ownerPredicate && `${setName}${ownerPredicate}/${property}${predicate}`;
  },

  /** Nothing unless the action answers the entity that it is called on. */
  findChanged(
    binding: ODataContextBinding,
    parent: Context | undefined,
    metadata: OperationMetadata,
    editUrl: string | undefined,
  ): ChangedEntity | undefined {
    const entity: Entity | undefined =
      editUrl && returnValue.isLikeBindingParameter(binding, metadata, parent)
        ? parent!.getValue()
        : undefined;
    return entity && { editUrl: editUrl!, readUrl: parent!.getPath().slice(1), entity };
  },

  /** Lists and forms may have been asked for before an action has changed its entity, and come after it. */
  tellOthers(
    binding: ODataContextBinding,
    parent: Context | undefined,
    changed: ChangedEntity | undefined,
    response: Entity | null | undefined,
    sending: number,
  ): void {
    if (!changed || !response || predicateOf(changed.entity) !== predicateOf(response)) {
      return;
    }
    const { editUrl, readUrl } = changed;
    // a list that has gone on to another record keeps the former state
    const entity: Entity = (parent!.getBinding() && parent!.getValue()) ?? { ...changed.entity };
    const data = savedEntity.membersOf(response);
    const news = savedEntity.findNews(entity, data);
    const change = { editUrl, entity, data, formerETag: entity['@odata.etag'] };
    savedEntity.tell(binding.oModel.oRequestor, change, { readUrl, sending, news });
  },

  /** The binding may have gone since the call, as with a dialog that has been closed; its entity has changed all the same. */
  handle(
    binding: ODataContextBinding,
    parent: Context | undefined,
    metadata: OperationMetadata,
    response: Entity | null | undefined,
    { replacesParent, isOvertaken }: { replacesParent?: boolean; isOvertaken?: boolean },
  ): Context | undefined {
    const predicate = response && predicateOf(response);
    if (response && predicate && returnValue.isLikeBindingParameter(binding, metadata, parent)) {
      const bindingParameter: Entity | undefined = parent!.getValue();
      if (bindingParameter && predicateOf(bindingParameter) === predicate) {
        parent!.patch(response);
      }
      const path = binding.oOperation && returnValue.getContextPath(binding, response);
      if (path && replacesParent) {
        return replaceParent(binding, parent!, path, response, predicate);
      }
      if (path && !isOvertaken) {
        const { mCacheQueryOptions, oModel: model } = binding;
        binding.oReturnValueContext = Context.createNewContext(model, binding, `/${path}`);
        binding.oCache!.setResourcePath(path);
        // who shows the entity may need more of it
        binding.forgetNeeds();
        binding.mLateQueryOptions = undefined;
        binding.mAggregatedQueryOptions = _Helper.clone(mCacheQueryOptions ?? {});
        binding.bAggregatedQueryOptionsInitial = false;
        return binding.oReturnValueContext;
      }
    }
    if (replacesParent) {
      throw new Error('Cannot replace w/o return value context');
    }
    return undefined;
  },

  /** Null when the context is another one. */
  refresh(
    binding: ODataContextBinding,
    context: Context,
    groupId?: string,
    keepsCacheOnError = false,
  ): SyncPromise<unknown> | null {
    if (binding.oReturnValueContext !== context) {
      return null;
    }
    const { mCacheQueryOptions, mLateQueryOptions, oCache, oCachePromise, oModel: model } = binding;
    const options = _Helper.clone(binding.computeOperationQueryOptions());
    const { $expand, $select } = _Helper.clone(mLateQueryOptions ?? {});
    _Helper.aggregateExpandSelect(options, {
      ...($expand && { $expand }),
      // without a selection all properties come
      ...($select && options.$select && { $select }),
    });
    const cache = _Cache.createSingle(
      model.oRequestor,
      context.getPath().slice(1),
      options,
      true,
      model.bSharedRequests,
    );
    binding.useCache(cache, options);
    binding.createReadGroupLock(groupId, true);

    const refreshing = context.refreshDependentBindings('', groupId, true, keepsCacheOnError);
    return keepsCacheOnError
      ? refreshing.catch((error) => {
          Object.assign(binding, { mCacheQueryOptions, oCache, oCachePromise });
          oCache!.setActive(true);
          return context.checkUpdateInternal().then(() => {
            throw error;
          });
        })
      : refreshing;
  },
};
export default returnValue;

function predicateOf(entity: Entity): string | undefined {
  return _Helper.getPrivateAnnotation(entity, 'predicate');
}

/** An entity of a set, or one that is reached from there in one step. */
function hasContext(binding: ODataContextBinding): boolean {
  const segments = binding.getParentContext()?.getPath().slice(1).split('/') ?? [];
  return segments.length > 0 && segments.length <= 2 && segments[0]!.includes('(');
}

function findPartner(
  { oModel: model }: ODataContextBinding,
  setName: string,
  property: string,
): { $Partner?: string; target?: string } {
  const metaModel = model.getMetaModel();
  return {
    $Partner: metaModel.getObject(`/${setName}/${property}`)?.$Partner,
    target: metaModel.getObject(`/${setName}`)?.$NavigationPropertyBinding?.[property],
  };
}

function replaceParent(
  binding: ODataContextBinding,
  parent: Context,
  path: string,
  response: Entity,
  predicate: string,
): Context {
  const isBelowOther = parent.getPath().slice(1).split('/', 1)[0] !== path.split('/', 1)[0];
  if (binding.oOperation!.bAdditionalQueryOptionsForRVC && isBelowOther) {
    throw new Error('Cannot replace due to changed key predicate for navigation property in path');
  }
  binding.useCache(null);
  if (parent.getPath() === `/${path}`) {
    parent.setNewGeneration();
    return parent;
  }

  // a draft that has become active is gone, with what was said of it
  binding.oModel.reportStateMessages(parent.getPath().slice(1), {});
  const typed = pendingChanges.take(parent);
  const result = parent.getList()!.doReplaceWith(parent, response, predicate);
  result.setNewGeneration();
  for (const { propertyPath, value, groupId } of typed) {
    // a service may refuse changes of active records. In an automatic group these would go along with the next action, and
    // keep the record from being edited again
    const retries = binding.oModel.isApiGroup(groupId);
    // who has typed it hears of a failure by a message
    result.setProperty(propertyPath, value, groupId, retries).catch(() => {});
  }
  return result;
}
