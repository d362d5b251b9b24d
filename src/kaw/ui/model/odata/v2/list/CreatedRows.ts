/** The entities that a list binding has made, from their making until they are rows like all others. */
import { Filter } from '../../../Filter.ts';
import type { Context } from '../Context.ts';
import type { CreateEntryParameters } from '../changes/EntityCreation.ts';
import { EntityKeys } from '../entities/EntityKeys.ts';
import type { Entity, KeyList, KeySet } from '../entities/EntityStore.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export type CreationParameters = Pick<
  CreateEntryParameters,
  'changeSetId' | 'error' | 'expand' | 'groupId' | 'inactive' | 'success'
>;

const SUPPORTED = new Set(['changeSetId', 'error', 'expand', 'groupId', 'inactive', 'success']);

export class CreatedRows {
  private readonly binding: ODataListBinding;
  /** The list to which the saved entities have been compared; it knows nothing of later ones. */
  private comparedTo: KeyList | undefined;

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  create(data: Entity | undefined, isAtEnd: boolean, parameters: CreationParameters): Context {
    const { binding } = this;
    const { oModel: model } = binding;
    // while the first rows are still being read, or counted, a new one takes its place below them
    const isOnItsWay =
      (binding.bPendingRequest && !binding.aKeys.length) || binding._count.isRunning();
    const isOpen = !binding.bLengthFinal && !isOnItsWay;
    if ((binding.isFirstCreateAtEnd() ?? isAtEnd) && isOpen) {
      throw new Error('Must know the final length to create at the end');
    }
    for (const name of Object.keys(parameters)) {
      if (!SUPPORTED.has(name)) {
        throw new Error(`Parameter '${name}' is not supported`);
      }
    }
    if (binding.oContext?.wasMadeHere?.()) {
      // the rows that came with the answer are the list's own
      binding._leaveExpandedList();
    }
    if (binding.bUseExpandedList) {
      throw new Error('The collection has been read via $expand while reading the parent entity');
    }
    if (!model.oMetadata.isLoaded()) {
      throw new Error('Metadata is not loaded');
    }
    if (!binding.isResolved() || model._parts.store.isBelowRemoved(binding)) {
      throw new Error(`Binding is unresolved: there is no entity for '${binding.sPath}'`);
    }

    binding._compareExpandedList();
    const isDeep = binding._hasTransientParentContext();
    const expand = parameters.expand ?? (model.bUseBatch && binding.mParameters?.expand);
    const context = model.createEntry(binding.sPath, {
      context: binding.oContext,
      properties: data,
      ...parameters,
      ...(!isDeep && {
        refreshAfterChange: false,
        ...(expand && { expand }),
      }),
    })!;
    model
      ._getCreatedContextsCache()
      .addContext(context, binding.getResolvedPath()!, binding.sCreatedEntitiesKey, isAtEnd);
    if (!isDeep && !expand && binding.mParameters?.expand) {
      // the model reads what a new entity leads to only where there are batches
      context.created()!.then(
        () => this.readRelated(context),
        () => {},
      );
    }
    if (parameters.inactive) {
      this.awaitActivation(context);
    }
    // below a new entity, the first row brings the binding to life
    binding.initialize();
    binding._fireChange({ reason: 'Add' });
    return context;
  }

  private readRelated(context: Context): void {
    const { mParameters, oModel: model } = this.binding;
    const urlParameters = { $expand: mParameters!.expand };
    model.read('', { context, urlParameters, isOptional: true });
  }

  /** A binding takes over the inactive entities that an earlier one has made for the same list. */
  adopt(): void {
    for (const context of this.binding._getCreatedContexts()) {
      if (context.isInactive()) {
        this.awaitActivation(context);
      }
    }
  }

  fireActivate(context: Context): void {
    const { binding } = this;
    if (binding.bIsBeingDestroyed) {
      return;
    }
    if (binding.fireEvent('createActivate', { context }, true)) {
      context.finishActivation();
      binding._fireChange({ reason: 'Change' });
    } else {
      context.cancelActivation();
      this.awaitActivation(context);
    }
  }

  /**
   * From now on the saved entities are rows like all others. Lists that have shown them along with this one have left
   * them out of their own rows, and need them there now.
   */
  releaseSaved(): Context[] {
    const { binding } = this;
    const isAtEnd = binding.isFirstCreateAtEnd();
    const cache = binding.oModel._getCreatedContextsCache();
    const path = binding.getResolvedPath() ?? '';
    const saved = cache.removePersistedContexts(path, binding.sCreatedEntitiesKey);
    this.handToOthers(saved, isAtEnd);
    return saved;
  }

  private handToOthers(saved: Context[], isAtEnd: boolean | undefined): void {
    const { binding } = this;
    if (!saved.length) {
      return;
    }
    for (const other of binding.oModel.getBindings().slice() as ODataListBinding[]) {
      if (
        other !== binding &&
        other.isA('kaw.ui.model.odata.v2.ODataListBinding') &&
        other.getResolvedPath() === binding.getResolvedPath() &&
        other.sCreatedEntitiesKey === binding.sCreatedEntitiesKey &&
        !binding.oModel._parts.store.isBelowRemoved(other)
      ) {
        other._refresh();
        other._formerRows.include(saved, isAtEnd);
      }
    }
  }

  /**
   * Reads those again that were changed since they were saved, or all, as the list asks only for its other rows. Like
   * those they are read as a part of the list: not every service answers for a single entity, and what no longer fits
   * the list's filters leaves it.
   */
  readAgain(changedKeys?: KeySet): void {
    const { binding } = this;
    const { oModel: model, mParameters: { select, expand } = {} } = binding;
    const leavingKeys = model._parts.queues.getDeletedKeys();
    const saved = binding._getCreatedPersistedContexts().filter((context) => {
      const key = context.getKey();
      return (!changedKeys || key in changedKeys) && !leavingKeys.includes(key);
    });
    const filters = saved.map((context) =>
      binding._getFilterForPredicate(EntityKeys.predicateOf(context.getKey())),
    );
    if (filters.length) {
      model.read(binding.sPath, {
        context: binding.oContext,
        groupId: binding.sGroupId,
        canonicalRequest: binding.bCanonicalRequest,
        filters: [new Filter(filters, false), ...this.getCriteria()],
        urlParameters: model.createCustomParams({ select, expand }),
        success: (data) => {
          if (!data?.__next) {
            this.dropMissing(saved, data?.results ?? []);
          }
        },
      });
    }
  }

  /** What the server is asked to filter the rows by. */
  private getCriteria(): Filter[] {
    const { binding } = this;
    const { oCombinedFilter: filter } = binding;
    return filter && filter !== Filter.NONE && !binding.useClientMode() ? [filter] : [];
  }

  /** Those that are not among the entities which the server has sent are no longer in the list, or deleted. */
  private dropMissing(saved: Context[], sent: Entity[]): void {
    const { binding } = this;
    const keys = new Set(sent.map((entity) => binding.oModel.getKey(entity)));
    const missing = binding
      ._getCreatedPersistedContexts()
      .filter((context) => saved.includes(context) && !keys.has(context.getKey()));
    if (missing.length) {
      this.release(missing);
      binding.bNeedsUpdate = true;
    }
  }

  /** Saved entities that are among the server's rows are rows like all others. Answers whether there were any. */
  join(keys: string[]): boolean {
    const { binding } = this;
    const joined = binding
      ._getCreatedPersistedContexts()
      .filter((context) => keys.includes(binding.oModel.getKey(context)!));
    const isAtEnd = binding.isFirstCreateAtEnd();
    this.release(joined);
    binding._formerRows.keepSaved(joined, isAtEnd);
    binding._count.include(joined);
    return joined.length > 0;
  }

  /** Lists that share saved entities can only let go of them together: each finds its own among the server's rows. */
  private release(contexts: Context[]): void {
    const { binding } = this;
    const isAtEnd = binding.isFirstCreateAtEnd();
    for (const context of contexts) {
      context.resetCreatedPromise();
      binding.oModel._getCreatedContextsCache().findAndRemoveContext(context);
    }
    this.handToOthers(contexts, isAtEnd);
  }

  /** Lets go of saved entities that the server no longer has in the list. Answers whether there were any. */
  cleanUp(): boolean {
    const { binding } = this;
    const { oModel: model, oCreatedPersistedToRemove: waiting } = binding;
    const discarded: string[] = [];
    if (!binding.bSuspended) {
      discarded.push(...waiting);
      waiting.clear();
    }

    const keys: KeyList | undefined = model._getObject(binding.sPath, binding.oContext);
    if (keys?.sideEffects && keys !== this.comparedTo) {
      this.comparedTo = keys;
      for (const context of binding._getCreatedPersistedContexts()) {
        const key = model.getKey(context)!;
        if (!keys.includes(key)) {
          if (binding.bSuspended) {
            waiting.add(key);
          } else {
            discarded.push(key);
          }
        }
      }
    }
    for (const key of discarded) {
      model._discardEntityChanges(key, true);
    }
    return discarded.length > 0;
  }

  /** Where all rows are here, saved entities join them. Answers whether there were any. */
  moveToAllKeys(): boolean {
    const { binding } = this;
    const saved = binding._removePersistedCreatedContexts();
    const keys = saved.map((context) => binding.oModel.getKey(context)!);
    binding.aAllKeys = [...keys, ...(binding.aAllKeys ?? [])];
    return keys.length > 0;
  }

  private awaitActivation(context: Context): void {
    const { binding } = this;
    context
      .fetchActivationStarted()
      .then(() => binding.fireCreateActivate(context))
      .catch(binding.oModel.getReporter(binding._getComponent()));
  }
}
export default CreatedRows;
