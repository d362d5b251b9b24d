/** Calls an action or a function as the metadata of the service describe it. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Message } from '../../../../core/message/Message.ts';
import { Context } from '../Context.ts';
import readingAgain from '../context/readingAgain.ts';
import { _Cache } from '../lib/_Cache.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type {
  PathCallback,
  SingleCache,
  StrictHandlingCallback,
} from '../lib/cache/SingleCache.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import type { Operation } from '../lib/helper/messages.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataMetaModel } from '../ODataMetaModel.ts';
import returnValue, { type ChangedEntity } from './returnValue.ts';

/** Of an overload, or of a navigation property that is read like a function. */
export interface OperationMetadata extends Operation {
  /**
   * Functions, actions and navigation properties share this type: a navigation property says by
   * its own $Type what it leads to, an overload says it in $ReturnType.
   */
  $EntitySetPath?: string;
  $ReturnType?: { $Type: string; $isCollection?: boolean };
  $Type?: string;
  $isCollection?: boolean;
}

/** Asks whether an action shall run although the service has warned about it. */
export type ConfirmationCallback = (messages: Message[]) => PromiseLike<boolean>;

export interface CallOptions {
  /**
   * Needs an action whose entity is known here. Otherwise the call fails before a request is made.
   */
  ignoresETag?: boolean;
  /**
   * Only actions take this. With a function or a navigation property the call fails.
   */
  confirm?: ConfirmationCallback;
  /**
   * Also lets a navigation property be called, which is refused without it.
   */
  replacesParent?: boolean;
}

const COMPONENT = 'kaw.ui.model.odata.v4.ODataContextBinding';

const call = {
  /** Throws at once for what can never be called. */
  check(binding: ODataContextBinding, replacesParent = false): void {
    const { oContext: context, sPath: path } = binding;
    const resolvedPath = binding.getResolvedPath();
    if (!binding.oOperation) {
      throw new Error(`The binding must be deferred: ${path}`);
    }
    // An absolute path has no parent, so none of the checks below can apply. Replacing a parent is
    // the one wish that cannot be met here.
    if (!binding.isRelative()) {
      if (replacesParent) {
        throw new Error('Cannot replace when operation is not relative');
      }
      return;
    }

    if (!resolvedPath || !context) {
      throw new Error(`Unresolved binding: ${path}`);
    }
    // A context of another kind has no state to check, so it passes as it is. It can still not be
    // replaced, since only a Context of this model has a list.
    const parent = context instanceof Context ? context : undefined;
    // a page can still show it, and the service would hear of the call without the state that the user knows
    parent?.getLiveBinding();
    if (parent?.isDeleted()) {
      throw new Error(`Invoke for deleted context not allowed: ${resolvedPath}`);
    }
    if (parent?.isTransient()) {
      throw new Error(`Invoke for transient context not allowed: ${resolvedPath}`);
    }
    // The parent itself would be the answer of a call that may not have been made.
    if (context.getPath().includes('(...)')) {
      throw new Error(`Nested deferred operation bindings not supported: ${resolvedPath}`);
    }
    if (replacesParent) {
      const list = parent?.getList();
      if (!parent || !list) {
        throw new Error(`Cannot replace this parent context: ${context}`);
      }
      list.checkKeepAlive(parent, true);
    }
  },

  /**
   * An action needs the state that the record has after the changes of its parts. If it puts another record in the place
   * of this one, all changes that have failed, or still may, would be lost with it. What waits for the user to save it is
   * left to the page.
   */
  saveEarlierChanges(
    binding: ODataContextBinding,
    groupId: string,
    replacesParent?: boolean,
  ): Promise<void> | undefined {
    const parent = binding.getParentContext();
    // Answering nothing, instead of a settled promise, tells the caller that there is no reason to
    // wait.
    if (!parent?.getBinding() || (!replacesParent && !isSentAsAction(binding, groupId))) {
      return undefined;
    }
    const { oRequestor: requestor } = binding.oModel;
    const updateGroupId = parent.getUpdateGroupId();
    const isAuto = binding.oModel.isAutoGroup(updateGroupId);
    // For a replacement, changes count as being saved if their group sends by itself or a request
    // of it is under way. Changes in another group where nothing runs are not being saved, so they
    // do not hold up the action. Without a replacement only the parts of the parent matter.
    const isSaving = replacesParent
      ? (isAuto || requestor.waitForRunningChangeRequests(updateGroupId).isPending()) &&
        parent.hasPendingChanges()
      : readingAgain.isSavingParts(parent);
    // Evaluated only after the wait. In an automatic group, pending changes count as failed if
    // some are parked under "$parked." and the group's name. In other groups any change still
    // pending is enough.
    const hasFailed = () =>
      (!isAuto || requestor.hasPendingChanges(`$parked.${updateGroupId}`)) &&
      parent.hasPendingChanges();

    const ready = isSaving ? readingAgain.afterSaving(parent) : readingAgain.whileRead(parent);
    return ready?.then(() => {
      // This comes first, because the pending changes of a parent that the binding has left no
      // longer concern this call.
      checkAlive(binding, parent);
      if (isSaving && hasFailed()) {
        throw new Error(`Not allowed due to pending changes: ${parent}`);
      }
    });
  },

  invoke(
    binding: ODataContextBinding,
    groupLock: _GroupLock,
    parameters: Record<string, unknown>,
    options: CallOptions,
  ): Promise<Context | undefined> {
    let path: string;
    // A missing key throws out of invoke itself instead of rejecting its promise. It does not
    // reach the catch at the end of the chain either, so the lock has to be given back here.
    try {
      path = call.getPathWithKeys(binding);
    } catch (error) {
      groupLock.unlock(true);
      throw error;
    }
    const parent = binding.getParentContext();
    let metadata: OperationMetadata | undefined;
    let cache: SingleCache | null | undefined;
    let changed: ChangedEntity | undefined;
    // Runs after success and after failure alike, as in both cases the binding has a new state
    // that dependent bindings must read.
    const update = () => {
      binding._fireChange({ reason: 'Change' });
      return binding.refreshDependentBindings('', groupLock.getGroupId(), true);
    };

    // Steps whose results are already there run at once within the SyncPromise chain. The outer
    // promise is a native one, so callers get their result asynchronously in either case.
    return Promise.resolve(
      SyncPromise.all([
        fetchMetadata(binding, path, options.replacesParent),
        binding.ready2Inherit(),
      ])
        .then(([found]) => {
          // Kept outside the chain for the later steps. The error handler can still find it
          // undefined, if the metadata themselves could not be fetched.
          metadata = found;
          return found.$kind === 'Action' ? takeTurn(parent) : undefined;
        })
        .then((editUrl) => {
          // Must stand between the wait and the request: nothing may be sent, and no cache
          // exchanged, for a binding that has moved on.
          checkAlive(binding, parent);
          changed = returnValue.findChanged(binding, parent, metadata!, editUrl);
          const all = { ...options, editUrl };
          const response = request(binding, groupLock, path, metadata!, parameters, all);
          // request has just given the binding this cache. Comparing it with binding.oCache after
          // the answer shows whether a later call has taken over. If request throws, it stays
          // unset, but then the success handler below does not run.
          cache = binding.oCache;
          return response;
        })
        .finally(() => forgetError(binding, path, parameters))
        .then(
          (response) => {
            returnValue.tellOthers(binding, parent, changed, response, cache!.iSending);
            return update().then(() =>
              returnValue.handle(binding, parent, metadata!, response, {
                replacesParent: options.replacesParent,
                // another call has begun since, and the binding shows what that answers
                isOvertaken: binding.oCache !== cache,
              }),
            );
          },
          (error: RequestError) => {
            _Helper.adjustTargetsInError(
              error,
              metadata,
              binding.oParameterContext?.getPath(),
              parent?.getPath(),
            );
            if (parent?.getBinding() && !error.strictHandlingFailed) {
              readingAgain.afterConflict(parent, error);
            }
            // The error is thrown on only after the dependents have been refreshed, and it then
            // reaches the catch below, which reports it.
            return update().then(() => {
              throw error;
            });
          },
        )
        .catch((error) => {
          // Failures from before the request, such as an unknown operation, arrive here as well as
          // those of the service and of handling the answer.
          groupLock.unlock(true);
          return call.fail(binding, path, error, parameters);
        }),
    );
  },

  /** Its list can be read again before the answer comes, and no longer have the entity that is to be replaced. */
  async whileKept(
    parent: Context,
    run: () => Promise<Context | undefined>,
  ): Promise<Context | undefined> {
    parent.bAwaitsReplacement = true;
    try {
      return await run();
    } finally {
      // If the flag has been cleared during the run, the list needs no word. Otherwise, whether
      // the run succeeded or failed, the list has to look again at a parent that it may have kept
      // only because of the flag.
      if (parent.bAwaitsReplacement) {
        parent.bAwaitsReplacement = false;
        parent.getList()?.onKeepAliveChanged(parent);
      }
    }
  },

  /** The next call takes back what is said of the error. */
  fail(
    binding: ODataContextBinding,
    path: string,
    error: RequestError,
    parameters?: Record<string, unknown>,
  ): never {
    // The former error must go before the new one is stored, or it could no longer be taken back.
    forgetError(binding, path, parameters);
    // The operation can be gone by now, for example when checkAlive has stopped the call.
    if (binding.oOperation) {
      binding.oOperation.oLastError = error;
    }
    const message = `Failed to invoke ${path}`;
    binding.oModel.messages.reportFailureOf(nameCall(path, parameters), message, COMPONENT, error);
    throw error;
  },

  /** Entities that have been created since the binding was made have their keys now. */
  getPathWithKeys(binding: ODataContextBinding): string {
    const resolvedPath = binding.getResolvedPath()!;
    // The path is rebuilt from the left, so each lookup already has the real keys of what is
    // above. With predicates (7) and (3), "/Orders($uid=a)/items($uid=b)/Do(...)" first becomes
    // "/Orders(7)", then "/Orders(7)/items(3)", and ends as "/Orders(7)/items(3)/Do(...)".
    let path = '';
    for (const segment of resolvedPath.slice(1).split('/')) {
      path += `/${segment}`;
      const index = path.indexOf('($uid=');
      if (index >= 0) {
        const entity: Entity | undefined = binding.getParentContext()!.getValue(path);
        const predicate = entity && _Helper.getPrivateAnnotation(entity, 'predicate');
        // An entity that has no key yet cannot be addressed, so the call stops before anything is
        // sent.
        if (!predicate) {
          throw new Error(`No key predicate known at ${path}`);
        }
        // The cut is made before the opening parenthesis, which the predicate brings along.
        path = path.slice(0, index) + predicate;
      }
    }
    return path;
  },
};
export default call;

/** What waits for a submit takes the state that the record has then. */
function isSentAsAction(binding: ODataContextBinding, groupId: string): boolean {
  // Anything but an action, also an operation that is not found in the metadata, gives false.
  const { oModel: model } = binding;
  const metaPath = _Helper.getMetaPath(binding.getResolvedPath()!);
  const kind = model.getMetaModel().getObject(`${metaPath}/@$zt5.overload/0/$kind`);
  return kind === 'Action' && !model.isApiGroup(groupId);
}

/**
 * The answer to a change of the entity brings the state without which the server would refuse the action. Answers where
 * the entity is changed.
 */
function takeTurn(parent: Context | undefined): SyncPromise<string | undefined> {
  if (!parent?.getBinding()) {
    return SyncPromise.resolve(undefined);
  }
  return parent.fetchCanonicalPath().then(
    (path) => {
      // Edit URLs have no leading slash: "/Orders(7)" is looked up as "Orders(7)".
      const editUrl = path.slice(1);
      const change = parent.oModel?.oRequestor.mEditUrl2PatchPromise[editUrl];
      // Without a running change this resolves at once. The second handler below covers only a
      // canonical path that cannot be found; if the change itself is rejected, that passes on and
      // the action is not sent.
      return SyncPromise.resolve(change).then(() => editUrl);
    },
    () => undefined,
  );
}

/** The user may have left while the call waited for changes, or gone on to another record. */
function checkAlive(binding: ODataContextBinding, parent: Context | undefined): void {
  if (!binding.oOperation || !binding.isResolved() || binding.getParentContext() !== parent) {
    throw new Error(`Not called, since its binding has ended meanwhile: ${binding.sPath}`);
  }
}

/** A page may make a new binding for each call, and calls of one operation may be about different things. */
function nameCall(path: string, parameters?: Record<string, unknown>): string {
  // The order of the properties counts: {"a":1,"b":2} and {"b":2,"a":1} give two names. A failure
  // is only forgotten under the name it was reported with.
  return `${path} ${JSON.stringify(parameters)}`;
}

/** What the service has said of earlier parameters, or of the same ones to another binding. */
function forgetError(
  binding: ODataContextBinding,
  path: string,
  parameters?: Record<string, unknown>,
): void {
  const { oModel: model, oOperation: operation } = binding;
  model.messages.forgetFailureOf(nameCall(path, parameters));
  // The name finds failures reported through any binding; the stored error belongs to this binding
  // and may stem from other parameters, so both are needed.
  if (operation?.oLastError) {
    model.takeBackError(operation.oLastError);
    operation.oLastError = undefined;
  }
}

function fetchMetadata(
  { oModel: model }: ODataContextBinding,
  path: string,
  replacesParent = false,
): SyncPromise<OperationMetadata> {
  const metaModel = model.getMetaModel();
  const metaPath = _Helper.getMetaPath(path);
  return metaModel
    .fetchObject(`${metaPath}/@$zt5.overload`)
    .then((overloads: OperationMetadata[] | undefined): MetadataValue => {
      if (!overloads) {
        return metaModel.fetchObject(metaPath).then((property: OperationMetadata | undefined) => {
          // Such a property is read like a function, but only to put its target in the place of
          // the parent.
          if (property?.$kind !== 'NavigationProperty' || !replacesParent) {
            throw new Error(`Unknown operation: ${path}`);
          }
          return property;
        });
      }
      // A single overload is taken without asking whether it fits. Among several, exactly one must
      // remain. The number in the message is that of all overloads, not of the fitting ones.
      const fitting = overloads.length > 1 ? findFitting(metaModel, overloads, path) : overloads;
      if (fitting.length !== 1) {
        throw new Error(`Expected a single overload, but found ${overloads.length} for ${path}`);
      }
      return fitting[0];
    });
}

/** One for an entity and one for its collection can have the same name. */
function findFitting(
  metaModel: ODataMetaModel,
  overloads: OperationMetadata[],
  path: string,
): OperationMetadata[] {
  // "/Orders(7)/Do(...)" has the owner "/Orders(7)", which ends with a key and so is one entity.
  // "/Orders/Do(...)" has the owner "/Orders", an entity set, so the overload for the collection
  // is wanted.
  const ownerPath = path.slice(0, path.lastIndexOf('/'));
  const owner = metaModel.getObject(_Helper.getMetaPath(ownerPath));
  const isOfCollection =
    !ownerPath.endsWith(')') && (owner?.$kind === 'EntitySet' || !!owner?.$isCollection);
  // Unbound overloads pass in either case. For bound ones the first parameter stands for the
  // owner.
  return overloads.filter(
    ({ $IsBound, $Parameter }) => !$IsBound || !!$Parameter?.[0]?.$isCollection === isOfCollection,
  );
}

function request(
  binding: ODataContextBinding,
  groupLock: _GroupLock,
  path: string,
  metadata: OperationMetadata,
  given: Record<string, unknown>,
  { confirm, editUrl, ignoresETag = false }: CallOptions & { editUrl?: string },
): SyncPromise<Entity | null | undefined> {
  const { oModel: model, oOperation: operation } = binding;
  const isAction = metadata.$kind === 'Action';
  const entity = isAction ? readBindingParameter(binding) : undefined;
  // This and resultMetaPath can throw, so they come before the binding is touched: a refused call
  // leaves the former result in place.
  check(binding, path, metadata, { confirm, ignoresETag: ignoresETag && !entity });
  const metaPath = resultMetaPath(model.getMetaModel(), path, metadata, given);

  binding.oReturnValueContext?.destroy();
  binding.oReturnValueContext = null;
  operation!.bAction = isAction;
  operation!.mRefreshParameters = given;

  // The copy is for the request. The given object must stay as it is, since a refresh uses it and
  // nameCall has to build the same name from it again.
  const parameters = { ...given };
  const options = returnValue.addQueryOptions(
    binding,
    metadata,
    binding.computeOperationQueryOptions(metaPath),
  );
  // "/Orders(7)/Twin(...)" is read as "Orders(7)/Twin", without the leading slash and the five
  // characters at the end.
  const requestPath =
    metadata.$kind === 'NavigationProperty'
      ? path.slice(1, -'(...)'.length)
      : model.oRequestor.getPathAndAddQueryOptions(path, metadata, parameters);
  const cache = _Cache.createSingle(
    model.oRequestor,
    requestPath,
    options,
    model.bAutoExpandSelect,
    model.bSharedRequests,
    undefined,
    isAction,
    metaPath,
  );
  cache.editUrl = editUrl;
  // Has to happen before the request starts, as invoke takes the cache from the binding as soon as
  // this function returns.
  binding.useCache(cache, options);

  const resolvedPath = binding.getResolvedPath()!.slice(1);
  const getMessagesPath: PathCallback = (response) =>
    findMessagesPath(binding, resolvedPath, metadata, response, entity);
  return isAction
    ? cache.post(
        groupLock,
        parameters,
        entity,
        ignoresETag,
        confirm && askBefore(binding, metadata, confirm),
        getMessagesPath,
      )
    : cache.fetchValue(groupLock, '', undefined, undefined, false, getMessagesPath);
}

function check(
  binding: ODataContextBinding,
  path: string,
  metadata: OperationMetadata,
  { confirm, ignoresETag }: CallOptions,
): void {
  if (confirm && metadata.$kind !== 'Action') {
    throw new Error(`Not an action: ${path}`);
  }
  if (!/^(?:Action|Function|NavigationProperty)$/.test(metadata.$kind ?? '')) {
    throw new Error(`Not an operation: ${path}`);
  }
  if (ignoresETag) {
    throw new Error(`Not a bound action: ${path}`);
  }
  if (binding.bInheritExpandSelect && !returnValue.isLikeBindingParameter(binding, metadata)) {
    throw new Error('Must not set parameter $$inheritExpandSelect on this binding');
  }
}

/** The entity that the operation is called on, as it is known here. */
function readBindingParameter(binding: ODataContextBinding): Entity | undefined {
  const { sPath: path } = binding;
  // "items(3)/Do(...)" gives "items(3)". Without a slash the index is -1, which Math.max turns
  // into 0, so that the path is empty and means the parent itself. A plain -1 would only cut off
  // the last character.
  return binding.getParentContext()?.getValue(path.slice(0, Math.max(path.lastIndexOf('/'), 0)));
}

function resultMetaPath(
  metaModel: ODataMetaModel,
  path: string,
  metadata: OperationMetadata,
  parameters: Record<string, unknown>,
): string {
  const { $kind, $ReturnType } = metadata;
  const metaPath = _Helper.getMetaPath(path);
  if ($kind === 'NavigationProperty') {
    if (!_Helper.isEmptyObject(parameters)) {
      throw new Error('Unsupported parameters for navigation property');
    }
    return metaPath;
  }
  // For a structured type the path goes on to the type, so that its properties can be found below.
  // For "Edm.String" it ends at $ReturnType.
  const isStructured = !!$ReturnType && !$ReturnType.$Type.startsWith('Edm.');
  const overloadsPath = `${metaPath}/@$zt5.overload`;
  // Found by identity: the metadata must be the very object from this array, and a copy would give
  // -1.
  const index = metaModel.getObject(overloadsPath).indexOf(metadata);
  return `${overloadsPath}/${index}/$ReturnType${isStructured ? '/$Type' : ''}`;
}

/** Messages about the entity that the operation was called on belong there. */
function findMessagesPath(
  binding: ODataContextBinding,
  path: string,
  metadata: OperationMetadata,
  response: Entity,
  entity: Entity | undefined,
): string {
  // If the answer has a context of its own, messages go there. If it has the same key as the
  // entity, they go to that entity: "Orders(7)/Do(...)" becomes "Orders(7)". In other cases they
  // stay with the operation.
  if (returnValue.isLikeBindingParameter(binding, metadata)) {
    const contextPath = returnValue.getContextPath(binding, response);
    const predicate = entity && _Helper.getPrivateAnnotation(entity, 'predicate');
    if (contextPath) {
      return contextPath;
    }
    if (
      !binding.oOperation!.bAdditionalQueryOptionsForRVC &&
      _Helper.getPrivateAnnotation(response, 'predicate') === predicate
    ) {
      return path.slice(0, path.lastIndexOf('/'));
    }
  }
  return path;
}

function askBefore(
  binding: ODataContextBinding,
  metadata: OperationMetadata,
  confirm: ConfirmationCallback,
): StrictHandlingCallback {
  return (failure) => {
    const error = failure as RequestError;
    const { oModel: model, oParameterContext } = binding;
    const parentPath = binding.getParentContext()?.getPath();
    // The targets must be adjusted before the messages are extracted, or the page would be shown
    // messages that point to parameters by the names of the service.
    _Helper.adjustTargetsInError(error, metadata, oParameterContext?.getPath(), parentPath);
    if (error.error) {
      error.error.$ignoreTopLevel = true;
    }
    const messages = _Helper
      .extractMessages(error)
      .map((message) => model.createZT5Message(message, error.resourcePath));
    const answer = confirm(messages);
    // A plain true or false is refused too, since the cache waits for a promise.
    if (!SyncPromise.isThenable(answer)) {
      throw new Error(`Not a promise: ${answer}`);
    }
    return answer;
  };
}
