/** Operations of the model that its parts do: which part, and what the operation is called there. */

import type { Parts } from './createParts.ts';
import type { ODataModel } from './ODataModel.ts';

/**
 * Each entry maps a method name of the model to a part and to the name of the operation there. The
 * table is used twice: the types below derive the signatures of the model's methods from it, and
 * forwardOperations defines the methods themselves on the prototype. A call such as
 * model._request(...) thus ends in model._parts.access.send(...), with the same arguments and
 * result. The parts are looked up on the model at each call, so _parts has to be filled before the
 * first one. Similar names may lead to different operations: getKey goes to store.getKey, but
 * _getKey to store.getKeyOfData.
 */
const operations = {
  // the service and its metadata
  addAnnotationUrl: ['annotations', 'addUrl'],
  getMetaModel: ['documents', 'getMetaModel'],
  metadataLoaded: ['documents', 'loaded'],
  createCodeListModelParameters: ['documents', 'createCodeListModelParameters'],
  _createMetadataUrl: ['documents', 'createMetadataUrl'],
  _getAnnotationCacheKey: ['documents', 'getAnnotationCacheKey'],
  _isReady: ['documents', 'isReady'],
  _whenMetadataLoaded: ['documents', 'whenReady'],

  // reading
  requestSideEffects: ['reading', 'requestSideEffects'],
  _read: ['reading', 'read'],
  _isReloadNeeded: ['selection', 'isReloadNeeded'],
  _getInstanceAnnotationValue: ['metadataValues', 'readOfContext'],
  callAfterUpdate: ['updates', 'after'],
  _refreshBindings: ['updates', 'refresh'],

  // entities
  getEntityByPath: ['store', 'findByPath'],
  getKey: ['store', 'getKey'],
  removeInternalMetadata: ['store', 'removeInternalMetadata'],
  _addEntity: ['store', 'add'],
  _getEntity: ['store', 'get'],
  _getETag: ['store', 'getETag'],
  _getKey: ['store', 'getKeyOfData'],
  _removeEntity: ['store', 'remove'],

  // paths
  resolveDeep: ['paths', 'resolveDeep'],
  getDeepPathForCanonicalPath: ['paths', 'findDeepPath'],
  resolveFromCache: ['paths', 'findInCache'],
  _getResourcePath: ['paths', 'getResourcePath'],
  _isCanonicalRequestNeeded: ['paths', 'isCanonicalNeeded'],
  _normalizeKey: ['paths', 'normalize'],
  _normalizePath: ['paths', 'resolveForRequest'],
  _updateContext: ['paths', 'moveContext'],
  _writePathCache: ['paths', 'write'],

  // changes
  create: ['changeRequests', 'create'],
  remove: ['changeRequests', 'remove'],
  createEntry: ['creation', 'createEntry'],
  deleteCreatedEntry: ['creation', 'delete'],
  callFunction: ['functions', 'call'],
  submitChangesWithChangeHeaders: ['submission', 'submit'],
  getPendingChanges: ['changes', 'getPending'],
  isLaundering: ['inFlight', 'has'],
  decreaseLaundering: ['inFlight', 'release'],
  getForeignKeysFromReferentialConstraints: ['creation', 'getForeignKeys'],
  _addSubEntitiesToPayload: ['subEntities', 'addToPayload'],
  _cleanupAfterCreate: ['creation', 'cleanUp'],
  _createFunctionImportParameters: ['functions', 'toUrlValues'],
  _discardEntityChanges: ['changes', 'discard'],
  _getRefreshAfterChange: ['changeRequests', 'refreshesAfter'],
  _processChange: ['changeRequests', 'fromChange'],
  _resetChanges: ['changes', 'reset'],
  _updateChangedEntity: ['changes', 'confirm'],

  // requests
  getDeferredGroups: ['queues', 'getDeferred'],
  setDeferredGroups: ['queues', 'setDeferred'],
  abortInternalRequest: ['queues', 'abort'],
  createCustomParams: ['factory', 'writeOptions'],
  getHeaders: ['factory', 'getShared'],
  setHeaders: ['factory', 'setCustom'],
  _addUrlParams: ['factory', 'addParameters'],
  _createBatchRequest: ['factory', 'createBatch'],
  _createEventInfo: ['outcomes', 'createEventInfo'],
  _createRequest: ['factory', 'create'],
  _createRequestUrl: ['factory', 'createUrl'],
  _createRequestUrlWithNormalizedPath: ['factory', 'createUrlOfPath'],
  _decreaseDeferredRequestCount: ['queues', 'countDown'],
  _getHeader: ['factory', 'getHeader'],
  _getHeaders: ['factory', 'assembleHeaders'],
  _handleError: ['outcomes', 'handleError'],
  _isDeferred: ['queues', 'isDeferred'],
  _isHeaderPrivate: ['factory', 'isPrivate'],
  _processAborted: ['outcomes', 'processAborted'],
  _processError: ['outcomes', 'processError'],
  _processRequest: ['queues', 'process'],
  _processRequestQueue: ['dispatcher', 'process'],
  _processRequestQueueAsync: ['dispatcher', 'processLater'],
  _pushToRequestQueue: ['queues', 'push'],
  _request: ['access', 'send'],
  _resolveGroup: ['queues', 'resolveGroup'],

  // token and retry
  refreshSecurityToken: ['token', 'refresh'],
  resetSecurityToken: ['token', 'reset'],
  securityTokenAvailable: ['token', 'get'],
  checkAndProcessRetryAfterError: ['retryAfter', 'checkError'],
  createRetryAfterError: ['retryAfter', 'createError'],
  onRetryAfterRejected: ['retryAfter', 'reject'],

  // messages
  getMessagesByEntity: ['messages', 'findByEntity'],
  setPersistTechnicalMessages: ['messages', 'persistTechnical'],
  _parseResponse: ['messages', 'read'],
} as const;

/**
 * The literal names survive here because of "as const". With plain strings, neither the part nor
 * the operation of an entry could be looked up in Parts.
 */
type Table = typeof operations;
/**
 * The compiler can't tell that the second name of an entry belongs to the part that the first one
 * names, so the condition checks it. A name that the part doesn't have gives never, and then calls
 * of the model's method don't compile.
 */
type Operation<Part, Name> = Name extends keyof Part ? Part[Name] : never;
/**
 * For _getETag this reads Parts['store']['getETag'], so a changed signature in a part reaches the
 * callers of the model without an edit here.
 */
export type Operations = {
  [Name in keyof Table]: Operation<Parts[Table[Name][0]], Table[Name][1]>;
};

/**
 * The interface merges with the class of the same name and adds types only. At run time the
 * methods exist once forwardOperations has been given the prototype.
 */
declare module './ODataModel.ts' {
  interface ODataModel extends Operations {}
}

/** Gives the class the operations as methods. */
function forwardOperations(prototype: ODataModel): void {
  for (const [name, [part, operation]] of Object.entries(operations)) {
    // An arrow function would not do here: "this" has to be the model on which the method is
    // called, as all models share the prototype.
    const forward = function (this: ODataModel, ...args: unknown[]): unknown {
      // The operation runs with its part as "this", not the model, since it works on the fields of
      // the part.
      return Reflect.get(this._parts[part], operation).apply(this._parts[part], args);
    };
    // Properties defined like this are not enumerable, as methods of a class are. Being writable,
    // they can still be replaced by assignment on a single model.
    Object.defineProperty(prototype, name, { value: forward, writable: true, configurable: true });
  }
}

export default forwardOperations;
