/**
 * Points to an entity of a V4 service: a row of a list, the entity of a binding, or with its header all of a
 * list. Only bindings make such contexts. The data are in their caches; the context knows what the client has
 * made of its entity.
 */

import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import { Context as BaseContext } from '../../Context.ts';
import type { Filter } from '../../Filter.ts';
import type { ModelData } from '../../Model.ts';
import changing from './context/changing.ts';
import deletion from './context/deletion.ts';
import hierarchy, { type Move } from './context/hierarchy.ts';
import keepingAlive from './context/keepingAlive.ts';
import pendingChanges from './context/pendingChanges.ts';
import readingAgain, { type PathExpression } from './context/readingAgain.ts';
import selection from './context/selection.ts';
import type { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import type { DeletionCallback } from './lib/cache/deleteEntity.ts';
import type { ChangeListener, ChangeListeners, Entity, EntityList } from './lib/cache/types.ts';
import clientAnnotations from './lib/clientAnnotations.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import type { AnyBinding, CacheProcessor } from './ODataBinding.ts';
import type { ODataListBinding } from './ODataListBinding.ts';
import type { ODataModel } from './ODataModel.ts';
import type { ODataParentBinding } from './ODataParentBinding.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.Context';

const readCanonicalPath = _Helper.createGetMethod<string>('fetchCanonicalPath', true);

let lastGeneration = 0;

function nextGeneration(): number {
  lastGeneration += 1;
  return lastGeneration;
}

export class Context extends BaseContext {
  static {
    declareClass(this, COMPONENT);
  }

  /** The index of what has no data: a template, by which a list learns what its rows need, or a deleted row. */
  static readonly VIRTUAL = Number.MIN_SAFE_INTEGER;

  declare oModel: ODataModel;
  oBinding: ODataParentBinding | undefined;
  /** How the creation of the entity ends, where the client has created it; once for callers outside. */
  oCreatedPromise: Promise<unknown> | undefined;
  oSyncCreatePromise: SyncPromise<unknown> | undefined;
  oDeletePromise: SyncPromise<void> | null = null;
  /** While the deletion waits for the entity to be read or saved. */
  fnWithdrawDeletion: (() => void) | undefined;
  /** Of a new row, also when its list shows the rows of another record. */
  oNewEntity: Entity | undefined;
  bFiringCreateActivate = false;
  iGeneration: number;
  /** False once a row was activated, 1 if it was changed and may not become active. */
  bInactive: boolean | 1 | undefined;
  /** Negative for created rows. Absent for what is no row, or not in its list. */
  iIndex: number | undefined;
  /** Of a created row: whether it stands behind the rows of the server, with the others. */
  isAtEnd = false;
  /** With 'shown' until two refreshes in a row find that nobody shows it; after the first it is 'unshown'. */
  bKeepAlive: boolean | 'shown' | 'unshown' | undefined = false;
  bOutOfPlace = false;
  /** While an action is under way that puts another entity in its place. */
  bAwaitsReplacement = false;
  bSelected = false;
  fnOnBeforeDestroy: (() => void) | undefined;
  /** Of a header: who listens to its selection. */
  mChangeListeners: ChangeListeners | undefined;

  constructor(
    model: ODataModel,
    binding: ODataParentBinding,
    path: string,
    index?: number,
    createPromise?: SyncPromise<unknown>,
    generation = 0,
    isInactive = false,
  ) {
    if (!path.startsWith('/')) {
      throw new Error(`Not an absolute path: ${path}`);
    }
    if (path.endsWith('/')) {
      throw new Error(`Unsupported trailing slash: ${path}`);
    }
    super(model, path);
    this.oBinding = binding;
    this.iGeneration = generation;
    this.bInactive = isInactive || undefined;
    this.iIndex = index;
    if (createPromise) {
      this.setCreated(createPromise);
    }
  }

  static create(
    model: ODataModel,
    binding: ODataParentBinding,
    path: string,
    index?: number,
    createPromise?: SyncPromise<unknown>,
    isInactive?: boolean,
  ): Context {
    return new Context(model, binding, path, index, createPromise, 0, isInactive);
  }

  /** What depends on it does not go on with data that were read before, unless those are of the given generation. */
  static createNewContext(
    model: ODataModel,
    binding: ODataParentBinding,
    path: string,
    generation = nextGeneration(),
  ): Context {
    return new Context(model, binding, path, undefined, undefined, generation);
  }

  /** Whether a binding there belongs to a template, and has nothing to read. */
  static isBelowVirtual(context: BaseContext | null | undefined): boolean {
    return !!context?.getPath().includes(`/${Context.VIRTUAL}`);
  }

  /** Whether a binding there belongs to an entity that is being created. */
  static isBelowTransient(context: BaseContext | null | undefined): boolean {
    return !!context?.getPath().includes('($uid=');
  }

  getBinding(): ODataParentBinding | undefined {
    return this.oBinding;
  }

  /** Throws for a context that has ended; a control can have one until its list has been read again. */
  getLiveBinding(): ODataParentBinding {
    if (!this.oBinding) {
      throw new Error(`The context has ended: ${this}`);
    }
    return this.oBinding;
  }

  /** The list whose row or header the context is. */
  getList(): ODataListBinding | undefined {
    const binding = this.oBinding as ODataListBinding | undefined;
    return binding?.getHeaderContext ? binding : undefined;
  }

  isHeader(): boolean {
    return this.getList()?.oHeaderContext === this;
  }

  getGroupId(): string {
    return this.getLiveBinding().getGroupId();
  }

  getUpdateGroupId(): string {
    return this.getLiveBinding().getUpdateGroupId();
  }

  // states

  /** True until the entity is saved; nothing for one that the client has not created. */
  isTransient(): boolean | undefined {
    const creation = this.oSyncCreatePromise;
    return creation?.isPending() || (creation?.isFulfilled() ? false : undefined);
  }

  isInactive(): boolean | 1 | undefined {
    return this.bInactive;
  }

  isDeleted(): boolean {
    return !!this.oDeletePromise;
  }

  isKeepAlive(): boolean {
    return !!this.bKeepAlive;
  }

  isSelected(): boolean {
    return this.bSelected;
  }

  isOutOfPlace(): boolean {
    return this.bOutOfPlace;
  }

  isExpanded(): boolean | undefined {
    return hierarchy.isExpanded(this);
  }

  isVirtual(): boolean {
    return this.iIndex === Context.VIRTUAL;
  }

  /** Settles when the entity that the client has created is saved, or was deleted before. */
  created(): Promise<unknown> | undefined {
    return this.oCreatedPromise;
  }

  setCreated(promise: SyncPromise<unknown>): void {
    this.oSyncCreatePromise = promise;
    this.oCreatedPromise = Promise.resolve(promise).then(() => undefined);
    // who needs it asks for it
    this.oCreatedPromise.catch(() => {});
  }

  /** What was entered into the row has been taken back. */
  setInactive(): void {
    this.bInactive = true;
  }

  /** As the user counts the rows. */
  getIndex(): number | undefined {
    const list = this.getList();
    const { iIndex: index } = this;
    if (index === undefined || !list?.isFirstCreateAtEnd()) {
      return this.getModelIndex();
    }
    if (index >= 0) {
      return index;
    }
    return (list.bLengthFinal ? list.iMaxLength : 0) - index - 1;
  }

  /** The position among the contexts of the list, where created ones come first. */
  getModelIndex(): number | undefined {
    const created = this.getList()?.iCreatedContexts ?? 0;
    return this.iIndex === undefined ? undefined : this.iIndex + created;
  }

  /** A higher one than that of its data means that these are out of date. */
  getGeneration(): number {
    return this.iGeneration || (this.oBinding?.getParentContext()?.getGeneration() ?? 0);
  }

  setNewGeneration(): void {
    this.iGeneration = nextGeneration();
  }

  override toString(): string {
    const { iIndex: index } = this;
    const selected = this.bSelected ? ';selected' : '';
    const end = this.oModel ? (this.isDeleted() ? ';deleted' : '') : ';destroyed';
    if (index === undefined) {
      return `${this.sPath}${end}${selected}`;
    }
    const creation = {
      true: this.isInactive() ? ';inactive' : ';transient',
      false: ';createdPersisted',
      undefined: '',
    }[String(this.isTransient())];
    return `${this.sPath}[${index}${end || creation + selected}]`;
  }

  // reading

  /** Reads at a path of the context, or at an absolute one. The listener hears of changes there. */
  fetchValue(
    path = '',
    listener?: ChangeListener | null,
    isCached?: boolean,
  ): SyncPromise<ModelData> {
    const { oModel: model, oBinding: binding, sPath: ownPath } = this;
    if (this.isVirtual() || !binding) {
      return SyncPromise.resolve(undefined);
    }

    if (this.isHeader()) {
      const headerPath = _Helper.getRelativePath(path, ownPath) ?? path;
      if (headerPath !== '$count') {
        return this.fetchHeaderValue(headerPath, listener, isCached);
      }
      return binding.fetchValue(`${ownPath}/$count`, listener, isCached);
    }
    const isResolved = !path || path.startsWith('/');
    const absolutePath = path ? model.resolve(path, this)! : ownPath;
    const reducedPath = isResolved ? absolutePath : this.reducePath(absolutePath);
    const read = () => binding.fetchValue(reducedPath, listener, isCached);
    return isCached ? read() : read().catch((error) => readingAgain.catchUp(model, error, read));
  }

  fetchPrimitiveValue(
    path: string,
    isExternal?: boolean,
    isCached?: boolean,
  ): SyncPromise<ModelData> {
    if (!this.oModel) {
      // a row whose context has ended can still be in view
      return SyncPromise.resolve(undefined);
    }
    const resolvedPath = this.oModel.resolve(path, this)!;
    const type = isExternal ? this.oModel.getMetaModel().fetchZT5Type(resolvedPath) : undefined;

    return SyncPromise.all([this.fetchValue(path, null, isCached), type]).then(
      ([value, propertyType]) => {
        if (value !== null && typeof value === 'object') {
          const error = new Error(`Accessed value is not primitive: ${resolvedPath}`);
          throw Object.assign(error, { isNotPrimitive: true });
        }
        return propertyType ? propertyType.formatValue(value, 'string') : value;
      },
    );
  }

  /** What is at hand; nothing is requested. */
  override getProperty(path = '', isExternal?: boolean): ModelData {
    this.oBinding?.checkSuspended();
    const value = this.fetchPrimitiveValue(path, isExternal, true);
    if (value.isRejected()) {
      const error = value.getResult();
      value.caught();
      if (error.isNotPrimitive) {
        throw error;
      }
      if (!error.$cached) {
        Log.warning(error.message, path, COMPONENT);
      }
      return undefined;
    }
    value.caught();
    return value.isFulfilled() ? value.getResult() : undefined;
  }

  /** Reads properties also when nobody has needed them yet. */
  requestProperty(path: string | string[], isExternal?: boolean): Promise<ModelData> {
    const binding = this.getLiveBinding();
    const paths = Array.isArray(path) ? path : [path];
    binding.checkSuspended();

    const values = paths.map((each) =>
      binding.fetchIfChildCanUseCache(this, each, undefined, true).then((reducedPath) => {
        if (reducedPath) {
          // a template's context has gone by the time that the metadata are there
          return this.oModel && this.fetchPrimitiveValue(reducedPath, isExternal);
        }
        Log.error(`Not a valid property path: ${each}`, undefined, COMPONENT);
        return undefined;
      }),
    );
    return Promise.all(values).then((found) => (Array.isArray(path) ? found : found[0]));
  }

  /** The value at hand, as it is in the cache. */
  getValue(path?: string): ModelData {
    const value = this.fetchValue(path, null, true);
    value.caught();
    return value.isFulfilled() ? value.getResult() : undefined;
  }

  /** A copy of the data at hand, without what only caches and bindings may know. */
  override getObject(path?: unknown): ModelData {
    return _Helper.publicClone(this.getValue(typeof path === 'string' ? path : undefined));
  }

  requestObject(path?: string): Promise<ModelData> {
    this.getLiveBinding().checkSuspended();
    return Promise.resolve(this.fetchValue(path)).then((value) => _Helper.publicClone(value));
  }

  fetchCanonicalPath(): SyncPromise<string> {
    return this.getLiveBinding().oModel.getMetaModel().fetchCanonicalPath(this);
  }

  /** Throws when the metadata or the key of the entity are not there yet. */
  getCanonicalPath(): string {
    return readCanonicalPath.call(this);
  }

  requestCanonicalPath(): Promise<string> {
    return Promise.resolve(this.fetchCanonicalPath());
  }

  /** One that lets through just the entity; null where the row stands for all. */
  getFilter(): Filter | null {
    if (!this.getList() || this.isTransient()) {
      throw new Error(`Not a list context path to an entity: ${this}`);
    }
    const predicate = this.sPath
      .slice(_Helper.getPredicateIndex(this.sPath))
      .replace(/,?\$isTotal=true\)$/, ')');
    if (predicate === '()') {
      return null;
    }
    const metaModel = this.oModel.getMetaModel();
    const metaPath = _Helper.getMetaPath(this.sPath);
    const type = metaModel.getObject(`${metaPath}/`);
    return _Helper.getFilterForPredicate(predicate, type, metaModel, metaPath, true);
  }

  withCache<Result>(
    processor: CacheProcessor<Result>,
    path = '',
    isSync?: boolean,
    alsoWithoutCache?: boolean,
  ): SyncPromise<Result | undefined> {
    const absolutePath = path ? this.oModel.resolve(path, this)! : this.sPath;
    return this.oBinding!.withCache(processor, absolutePath, isSync, alsoWithoutCache);
  }

  getQueryOptionsForPath(path: string): QueryOptions {
    return this.oBinding!.getQueryOptionsForPath(path);
  }

  /** Hands over the rows that came back with the entity when it was created. */
  getAndRemoveCollection(path: string): EntityList | undefined {
    const take: CacheProcessor<EntityList | undefined> = (cache, cachePath) =>
      cache.getAndRemoveCollection(cachePath);
    return this.withCache(take, path, true).getResult();
  }

  // changing

  override setProperty(
    path: string,
    value: unknown,
    groupId?: string | null,
    retries?: boolean,
  ): ModelData {
    return changing.setProperty(this, path, value, groupId, retries);
  }

  /** Without lock the change stays here. With `skipsRetry` a change that the server refuses is taken back. */
  doSetProperty(
    path: string,
    value: unknown,
    groupLock?: _GroupLock | null,
    skipsRetry?: boolean,
    isUpdating?: boolean,
  ): SyncPromise<unknown> {
    return changing.doSetProperty(this, path, value, groupLock ?? null, skipsRetry, isUpdating);
  }

  /** Takes over what an operation has answered about the same entity. */
  patch(data: Entity): void {
    this.withCache((cache, path) => cache.patch(path, data), '', true).caught();
  }

  /** With null as group the entity is forgotten here, and stays on the server. */
  delete(groupId?: string | null, doNotRequestCount?: boolean): Promise<void> {
    return deletion.delete(this, groupId, doNotRequestCount);
  }

  doDelete(
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    path: string,
    etagEntity: Entity | null | undefined,
    binding: AnyBinding,
    callback: DeletionCallback,
  ): SyncPromise<void> {
    return deletion.doDelete(this, groupLock, editUrl, path, etagEntity, binding, callback);
  }

  hasPendingChanges(): boolean {
    return pendingChanges.has(this);
  }

  resetChanges(): Promise<void> {
    return pendingChanges.reset(this);
  }

  /** The entity has got its key. */
  adjustPredicate(
    transientPredicate: string,
    predicate: string,
    onPathChange?: (oldPath: string, newPath: string) => void,
  ): void {
    const oldPath = this.sPath;
    this.sPath = oldPath.replace(transientPredicate, () => predicate);
    onPathChange?.(oldPath, this.sPath);
    for (const binding of this.oModel.getDependentBindings(this)) {
      binding.adjustPredicate(transientPredicate, predicate);
    }
  }

  /** The entity is saved, and what was created with it. */
  updateAfterCreate(skipsRefresh?: boolean, groupId?: string): SyncPromise<unknown> {
    const bindings = this.oModel.getDependentBindings(this) as Partial<ODataParentBinding>[];
    return SyncPromise.all(
      bindings.map((binding) => binding.updateAfterCreate?.(skipsRefresh, groupId)),
    );
  }

  // reading again

  requestRefresh(groupId?: string, ...allowsRemoval: [boolean?]): Promise<void> {
    return readingAgain.requestRefresh(this, groupId, allowsRemoval);
  }

  /** Reads what may have changed on the server, as the annotations of a service list it. */
  requestSideEffects(paths: PathExpression[], groupId?: string): Promise<void> {
    return readingAgain.requestSideEffects(this, paths, groupId);
  }

  requestSideEffectsInternal(paths: string[], groupId?: string): SyncPromise<unknown> | undefined {
    return readingAgain.requestInternal(this, paths, groupId);
  }

  refreshDependentBindings(
    resourcePathPrefix: string,
    groupId?: string,
    checksUpdate?: boolean,
    keepsCacheOnError?: boolean,
  ): SyncPromise<unknown> {
    return SyncPromise.all(
      this.oModel
        .getDependentBindings(this)
        .map((binding) =>
          binding.refreshInternal(resourcePathPrefix, groupId, checksUpdate, keepsCacheOnError),
        ),
    );
  }

  checkUpdate(): void {
    this.checkUpdateInternal().catch(this.oModel.getReporter());
  }

  checkUpdateInternal(): SyncPromise<unknown> {
    const bindings = this.oModel.getDependentBindings(this);
    return SyncPromise.all(bindings.map((binding) => binding.checkUpdateInternal()));
  }

  // selection and keep-alive

  /** Of a header: selects or deselects all rows. */
  setSelected(isSelected: boolean): void {
    selection.set(this, isSelected);
  }

  doSetSelected(isSelected: boolean, keepsCache?: boolean): boolean {
    return selection.setOne(this, isSelected, keepsCache);
  }

  /** The context outlives its row in the list, until that is taken back. The callback hears of its end. */
  setKeepAlive(
    isKeepAlive: boolean,
    onBeforeDestroy?: () => void,
    requestsMessages?: boolean,
  ): void {
    keepingAlive.set(this, isKeepAlive, onBeforeDestroy, requestsMessages);
  }

  /** Also a row whose selection differs from that of the list stays, so that it is not forgotten. */
  isEffectivelyKeptAlive(): boolean {
    return keepingAlive.isEffective(this);
  }

  /**
   * The entity has gone, so nothing keeps the context any more, nor does its selection. Who has asked for it hears of that
   * at once: by the end of the context, a form may show the next record, and would be closed with that.
   */
  resetKeepAlive(): void {
    this.bAwaitsReplacement = false;
    this.bKeepAlive = false;
    this.bSelected = !!this.getList()?.oHeaderContext?.isSelected();
    this.tellEnd();
  }

  private tellEnd(): void {
    const { fnOnBeforeDestroy: onBeforeDestroy } = this;
    this.fnOnBeforeDestroy = undefined;
    onBeforeDestroy?.();
  }

  /** Puts a context that is kept alive in the place of this row. */
  replaceWith(other: Context): void {
    this.getLiveBinding().checkSuspended();
    if (this.isTransient() || this.isDeleted()) {
      throw new Error(`Cannot replace ${this}`);
    }
    const isFit =
      other.oBinding === this.oBinding &&
      other.iIndex === undefined &&
      !other.isDeleted() &&
      other.isKeepAlive();
    if (!isFit) {
      throw new Error(`Cannot replace with ${other}`);
    }
    const element: Entity = other.getValue();
    this.getList()!.doReplaceWith(
      this,
      element,
      _Helper.getPrivateAnnotation(element, 'predicate'),
    );
  }

  // hierarchies

  expand(all?: boolean): Promise<void> {
    return hierarchy.expand(this, all);
  }

  collapse(all?: boolean): void {
    hierarchy.collapse(this, all);
  }

  move(target: Move): Promise<void> {
    return hierarchy.move(this, target);
  }

  /** Null for a root; nothing if the parent was not read. */
  getParent(): Context | null | undefined {
    return hierarchy.getParent(this);
  }

  requestParent(): Promise<Context | null | undefined> {
    return hierarchy.requestParent(this);
  }

  /** The next one, or with -1 the one before; null where there is none, nothing if that is not known here. */
  getSibling(offset?: number): Context | null | undefined {
    return hierarchy.getSibling(this, offset);
  }

  requestSibling(offset?: number): Promise<Context | null | undefined> {
    return hierarchy.requestSibling(this, offset);
  }

  isAncestorOf(other: Context | null | undefined): boolean {
    return hierarchy.isAncestorOf(this, other);
  }

  override destroy(): void {
    const { oModel: model } = this;
    this.tellEnd();

    // controls that lose their own context fall back to this one for a moment, and must not read there
    this.oBinding = undefined;
    for (const binding of model?.getDependentBindings(this) ?? []) {
      binding.setContext(undefined);
    }
    this.mChangeListeners = undefined;
    this.oCreatedPromise = undefined;
    this.oSyncCreatePromise = undefined;
    this.bInactive = undefined;
    this.bKeepAlive = undefined;
    this.bSelected = false;
    (this as { oModel?: ODataModel }).oModel = undefined;
    super.destroy();
  }

  private fetchHeaderValue(
    path: string,
    listener: ChangeListener | null | undefined,
    isCached?: boolean,
  ): SyncPromise<ModelData> {
    if (path === '') {
      if (listener) {
        throw new Error('Cannot register change listener for header context object');
      }
      return this.oBinding!.fetchValue(`${this.sPath}/$count`, null, isCached).then((count) => ({
        [clientAnnotations.IS_SELECTED]: this.bSelected,
        $count: count,
      }));
    }
    if (path !== clientAnnotations.IS_SELECTED) {
      throw new Error(`Invalid header path: ${path}`);
    }
    if (listener) {
      const mChangeListeners = (this.mChangeListeners ??= Object.create(null) as ChangeListeners);
      _Helper.registerChangeListener({ mChangeListeners }, '', listener);
      listener.onRegistered?.(() => {
        mChangeListeners[''] = mChangeListeners['']!.filter((each) => each !== listener);
      });
    }
    return SyncPromise.resolve(this.bSelected);
  }

  /** Where the path leads back to an entity above, that one's data count. */
  reducePath(absolutePath: string): string {
    const { oModel: model, oBinding: binding } = this;
    return model.bAutoExpandSelect
      ? model.getMetaModel().getReducedPath(absolutePath, binding!.getBaseForPathReduction())
      : absolutePath;
  }
}
export default Context;
