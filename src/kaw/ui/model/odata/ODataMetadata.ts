/**
 * What an OData V2 service says about itself in its "$metadata" document. Loads the document, merges
 * further ones into it, and answers questions about its types, sets, paths and functions.
 */
import assert from '../../../base/assert.ts';
import Localization from '../../../base/i18n/Localization.ts';
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';
import associations, { type PropertyLink } from './v2/metadata/associations.ts';
import functionPaths from './v2/metadata/functionPaths.ts';
import loadMetadata, {
  type LoadFailure,
  type LoadHandle,
  type LoadResult,
  type SendRequest,
} from './v2/metadata/loadMetadata.ts';
import mergeMetadata from './v2/metadata/mergeMetadata.ts';
import metadataPaths, { type AnnotationPath } from './v2/metadata/metadataPaths.ts';
import navigationPaths, { type SplitPath } from './v2/metadata/navigationPaths.ts';
import { ResourcePath } from './v2/metadata/ResourcePath.ts';
import type {
  Annotation,
  AssociationEnd,
  EntityContainer,
  EntitySet,
  EntityType,
  Extension,
  FunctionImport,
  MetadataDocument,
  MetadataValue,
  NavigationProperty,
  Property,
  Schema,
  SchemaElement,
  StructuredType,
} from './v2/metadata/types.ts';
import type { WireRequest } from './v2/wire/types.ts';

export interface MetadataSettings {
  /**
   * Taken as true when left out. With false, `withCredentials` is not put into the request.
   */
  async?: boolean;
  headers?: Record<string, string>;
  user?: string | undefined;
  password?: string | undefined;
  withCredentials?: boolean | undefined;
  /** The document itself, so that nothing is requested. */
  metadata?: string | undefined;
}

/**
 * Look-ups read the one document in `oMetadata` through `_getSchemas` and `_getContainers`, and
 * many keep their answers in maps. Whatever changes the document must therefore call
 * `_forgetAnswers`, as `_handleLoaded` and `merge` do. Some look-ups also write onto the elements
 * they find, such as a type's namespace, and others rely on that.
 */
export class ODataMetadata extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.model.odata.ODataMetadata');
  }

  declare sUrl: string;
  declare sMetadata: string | undefined;
  declare bAsync: boolean;
  declare mHeaders: Record<string, string>;
  declare sUser: string | undefined;
  declare sPassword: string | undefined;
  declare bWithCredentials: boolean | undefined;

  declare mRequestHandles: Record<string, LoadHandle>;
  declare oRequestHandle: LoadHandle | null | undefined;
  declare sMetadataBody: string | undefined;
  declare oMetadata: MetadataDocument | undefined;
  declare bLoaded: boolean;
  declare bFailed: boolean;
  declare oFailedEvent: ReturnType<typeof setTimeout> | undefined;
  declare fnReject: (reason: LoadFailure) => void;
  declare _resolveLoaded: (result: LoadResult) => void;
  /** Stays pending when loading fails; the other one is then rejected. */
  declare _loaded: Promise<LoadResult>;
  declare _loadedOrFailed: Promise<LoadResult>;

  /** Types by the names under which they were asked for. */
  declare mEntityTypes: Map<string, EntityType>;
  /** Association ends by type and navigation property; null where there is none. */
  declare _mGetEntityAssociationEndCache: Map<string, AssociationEnd | null>;
  /** The set of each type, by the type's qualified name. */
  declare _entitySetMap: Map<string, EntitySet> | undefined;
  /**
   * Undefined until a set is first asked for by name, and again after `_forgetAnswers`.
   */
  declare mEntitySets: Map<string, EntitySet> | undefined;
  declare _resourcePaths: Map<string, ResourcePath>;

  /** Loads nothing yet. */
  constructor(url: string, settings: MetadataSettings = {}) {
    super();
    this.sUrl = url;
    this.sMetadata = settings.metadata;
    this.bAsync = settings.async ?? true;
    this.mHeaders = settings.headers ?? {};
    this.sUser = settings.user;
    this.sPassword = settings.password;
    this.bWithCredentials = settings.withCredentials;
    this.mRequestHandles = {};
    this.bLoaded = false;
    this.bFailed = false;
    this.mEntityTypes = new Map();
    this._mGetEntityAssociationEndCache = new Map();
    this._resourcePaths = new Map();

    // The function given to a promise runs at once, so `_resolveLoaded` is set before the
    // constructor ends.
    this._loaded = new Promise((resolve) => {
      this._resolveLoaded = resolve;
    });
    // Success passes from the first promise to this one; a failure rejects this one alone. Once
    // rejected it stays so, even if a later attempt loads the document and resolves the first.
    this._loadedOrFailed = new Promise((resolve, reject) => {
      this._loaded.then(resolve);
      this.fnReject = reject;
    });
    // whoever waits for it hears of the failure; nobody has to
    this._loadedOrFailed.catch(() => {});
  }

  /**
   * "Collection(NS.Product)" is one; "NS.Product", a missing return type and a missing function
   * import are not.
   */
  static _returnsCollection(functionImport?: FunctionImport | null): boolean {
    return /^Collection\(.+\)$/.test(functionImport?.returnType ?? '');
  }

  // loading

  /** Settles when the document is there; with `rejects` also when it cannot be loaded. */
  loaded(rejects?: boolean): Promise<LoadResult> {
    return rejects ? this._loadedOrFailed : this._loaded;
  }

  isLoaded(): boolean {
    return this.bLoaded;
  }

  _checkMetadataLoaded(): boolean {
    return !!this.oMetadata;
  }

  getServiceMetadata(): MetadataDocument | undefined {
    return this.oMetadata;
  }

  _loadMetadata(url = this.sUrl, suppressEvents = false, send?: SendRequest): Promise<LoadResult> {
    return loadMetadata(this, url, suppressEvents, send);
  }

  /**
   * The order of the headers matters: those from the settings can replace 'kaw-cancel-on-close',
   * but an 'Accept-Language' among them gives way to the language of the runtime.
   */
  _createRequest(url: string): WireRequest {
    return {
      headers: {
        'kaw-cancel-on-close': 'true',
        ...this.mHeaders,
        'Accept-Language': Localization.getLanguageTag().toString(),
      },
      requestUri: url,
      method: 'GET',
      user: this.sUser,
      password: this.sPassword,
      async: this.bAsync,
      ...(this.bAsync && { withCredentials: this.bWithCredentials }),
    };
  }

  _handleLoaded(document: MetadataDocument, result: LoadResult, suppressEvents?: boolean): void {
    // The document is in place and the old answers are gone before the promise resolves and the
    // event fires, so that listeners who ask at once get answers from the new document. On a
    // repeated load the promise keeps its first result, while the event fires again.
    this.oMetadata = document;
    this.bLoaded = true;
    this.bFailed = false;
    this._forgetAnswers();
    this._resolveLoaded(result);
    if (!suppressEvents) {
      this.fireEvent('loaded', result);
    }
  }

  /** Adds a further document to the target; the entity sets that it names go into the list. */
  merge(
    target: MetadataDocument,
    source: MetadataDocument,
    entitySets: EntitySet[] = [],
  ): MetadataDocument {
    // The names are appended to the caller's own list. Afterwards the kept answers are dropped,
    // since a set or type that was not found before may exist now.
    entitySets.push(...mergeMetadata(target, source));
    this._forgetAnswers();
    return target;
  }

  /** Whether the service wants its requests in batches. */
  getUseBatch(): boolean {
    // The last container with the attribute decides: "true" and then "False" gives false. Without
    // the attribute the list is empty and the answer is false as well.
    const flags = this._getContainers().flatMap((container) => {
      const extension = this._getOwnExtension(container, 'use-batch');
      return extension ? [extension.value] : [];
    });
    const flag = flags.at(-1);
    return typeof flag === 'string' ? flag.toLowerCase() === 'true' : !!flag;
  }

  /** An attribute of our own namespace. */
  _getOwnExtension(element: SchemaElement | undefined, name: string): Extension | undefined {
    // Where the document states no such namespace, the name alone is compared.
    const namespace = this.oMetadata?.extensionNamespace;
    return element?.extensions?.find(
      (extension) =>
        extension.name === name && (namespace === undefined || extension.namespace === namespace),
    );
  }

  // types

  /** What lacks the name of its type has none that could be found. */
  _splitName(name = ''): { namespace: string | undefined; name: string } {
    // The last dot separates: "NS.Sub.Product" gives "NS.Sub" and "Product", while "Product" has
    // the namespace undefined.
    const dot = name.lastIndexOf('.');
    return { namespace: dot < 0 ? undefined : name.slice(0, dot), name: name.slice(dot + 1) };
  }

  _getEntityTypeByName(fullName: string): EntityType | null | undefined {
    assert(fullName, 'sName not defined!');
    // Null means that there was no name or no document to search; a name that the document lacks
    // gives undefined.
    if (!fullName || !this.oMetadata) {
      return null;
    }
    let type = this.mEntityTypes.get(fullName);
    if (!type) {
      const { namespace, name } = this._splitName(fullName);
      // A name without a namespace fits any schema. The search goes on after a match, so the type
      // from the last fitting schema is kept. Misses are not stored and are searched for again.
      for (const schema of this._getSchemas()) {
        const found =
          (!namespace || schema.namespace === namespace) &&
          schema.entityType?.find((candidate) => candidate.name === name);
        if (found) {
          // The marks go onto the document's own element. `_getEntityAssociationEnd` builds its
          // cache key from the namespace, and `_getEntitySetByType` looks up by the qualified
          // name.
          found.namespace = schema.namespace;
          found.entityType = `${schema.namespace}.${found.name}`;
          this.mEntityTypes.set(fullName, found);
          type = found;
        }
      }
    }
    return type;
  }

  /** The type's own members and those that it has from its base types. */
  _getMembers(type: EntityType, kind: 'property'): Property[];
  _getMembers(type: EntityType, kind: 'navigationProperty'): NavigationProperty[];
  _getMembers(type: EntityType, kind: 'property' | 'navigationProperty'): SchemaElement[] {
    // Inherited members come first: a base type with ID and Name and a derived one with Salary
    // give ID, Name, Salary.
    return this._getLine(type).flatMap<SchemaElement>((ancestor) => ancestor[kind] ?? []);
  }

  /** A base type has the key for all that derive from it. */
  _getKeyPropertyNames(type: EntityType): string[] {
    // The search starts at the topmost base type. Where no type in the line has a key, the result
    // is empty.
    const owner = this._getLine(type).find(({ key }) => key);
    return (owner?.key?.propertyRef ?? []).map(({ name }) => name);
  }

  /** The base types from the first one on, and the type itself. */
  _getLine(type: StructuredType): EntityType[] {
    const line: StructuredType[] = [];
    let next: StructuredType | null | undefined = type;
    // Each base type goes to the front: for C based on B based on A the line grows from C to B, C
    // and then A, B, C. It ends at a base type that cannot be found, and at one already in the
    // line, as types that derive from each other in a circle would otherwise loop forever.
    while (next && !line.includes(next)) {
      line.unshift(next);
      next = next.baseType
        ? (this._getEntityTypeByName(next.baseType) ?? this._getComplexType(next.baseType))
        : undefined;
    }
    return line;
  }

  _getComplexType(fullName: string): StructuredType | undefined {
    // Without a namespace nothing is found, because `_getObjectMetadata` requires one. Simple
    // types such as "Edm.String" normally give undefined too, which ends a path in
    // `_getPropertyMetadata`.
    const { namespace, name } = this._splitName(fullName);
    return this._getObjectMetadata('complexType', name, namespace);
  }

  /** The property at a path, which may lead through complex types and navigation properties. */
  _getPropertyMetadata(type: EntityType | null | undefined, path: string): Property | undefined {
    let owner: StructuredType | null | undefined = type;
    let property: Property | undefined;

    // For "Supplier(1)/Address/City", "Supplier" is no property, so the owner becomes the type at
    // the far end of the navigation. "Address" is a property there and its complex type the next
    // owner, in which "City" is found. A path that ends at a navigation property gives undefined,
    // and so does one that goes on below a simple property.
    for (const name of path.replace(/^\//, '').split('/')) {
      if (!owner) {
        return undefined;
      }
      const [member] = name.split('(');
      property = this._getMembers(owner, 'property').find((one) => one.name === member);
      owner = property
        ? this._getComplexType(property.type)
        : this._getEntityTypeByNavProperty(owner, member);
    }
    return property;
  }

  /** The first element of a kind, such as "association", in a schema. */
  _getObjectMetadata(kind: string, name?: string, namespace?: string): MetadataValue {
    if (!name || !namespace) {
      return undefined;
    }
    for (const schema of this._getSchemas()) {
      const element =
        schema.namespace === namespace &&
        schema[kind]?.find((one: SchemaElement) => one.name === name);
      if (element) {
        // Writes the namespace onto the element itself and returns that same object, not a copy.
        return Object.assign(element, { namespace: schema.namespace });
      }
    }
    return undefined;
  }

  // navigation

  _getNavigationProperty(type: EntityType, name: string): NavigationProperty | undefined {
    return this._getMembers(type, 'navigationProperty').find((property) => property.name === name);
  }

  _getNavigationPropertyNames(type: EntityType): string[] {
    return this._getMembers(type, 'navigationProperty').map(({ name }) => name);
  }

  /** Where a navigation property leads to. */
  _getEntityAssociationEnd(type: EntityType, name: string): AssociationEnd | null {
    // This null is not stored, so that the question is asked anew once the document is there.
    if (!this.oMetadata) {
      return null;
    }
    const cacheKey = `${type.namespace}.${type.name}/${name}`;
    let end = this._mGetEntityAssociationEndCache.get(cacheKey);
    // Undefined means not looked up yet, null that there is no such end. A test for any empty
    // value would repeat the search for each navigation property without one.
    if (end === undefined) {
      end = associations.findEnd(this, type, name);
      this._mGetEntityAssociationEndCache.set(cacheKey, end);
    }
    return end;
  }

  _getEntityTypeByNavProperty(type: EntityType, name: string): EntityType | null | undefined {
    const end = this._getEntityAssociationEnd(type, name);
    return end && this._getEntityTypeByName(end.type);
  }

  /**
   * Goes by the property itself, so its owner need not be known; the cache of ends is not used
   * here.
   */
  _getEntityTypeByNavPropertyObject(property: NavigationProperty): EntityType | null | undefined {
    const end = associations.endOf(this, property);
    return end && this._getEntityTypeByName(end.type);
  }

  /** Which properties of the far entity hold the values of which properties of this one. */
  _getReferentialConstraintsMapping(type: EntityType, name: string): Record<string, string> {
    return associations.mapConstraint(this, type, name);
  }

  /** The navigation property whose target a property names with its value. */
  _getNavPropertyRefInfo(type: EntityType, propertyName: string): PropertyLink | undefined {
    return associations.findLink(this, type, propertyName);
  }

  // sets

  _findEntitySetByName(name: string): EntitySet | undefined {
    // Of sets with the same name in several containers the last one stays. Asked before the
    // document is there, this stores an empty map, which `_handleLoaded` has to drop.
    this.mEntitySets ??= new Map(
      this._getContainers()
        .flatMap((container) => container.entitySet ?? [])
        .map((set) => [set.name, set]),
    );
    return this.mEntitySets.get(name);
  }

  _getEntitySetByType(type: EntityType): EntitySet | undefined {
    this._fillElementCaches();
    return this._entitySetMap?.get(type.entityType ?? `${type.namespace}.${type.name}`);
  }

  /** Prepares the look-ups that go from types to sets and navigation properties. */
  _fillElementCaches(): void {
    // Runs once for each state of the document, as `_forgetAnswers` clears the map. Without a
    // document nothing is stored.
    if (this._entitySetMap || !this.oMetadata) {
      return;
    }
    this._entitySetMap = new Map();
    for (const set of this._getContainers().flatMap(({ entitySet }) => entitySet ?? [])) {
      const type = this._getEntityTypeByName(set.entityType);
      if (type) {
        // This map, with inherited navigation properties in it, and `__entityType` on the set
        // exist only after this method has run; code that reads them must see to that first.
        type.__navigationPropertiesMap = Object.fromEntries(
          this._getMembers(type, 'navigationProperty').map((property) => [property.name, property]),
        );
        set.__entityType = type;
      }
      // Where several sets have the same type, the last one is the answer for that type.
      this._entitySetMap.set(set.entityType, set);
    }
  }

  /** Whether the service answers requests that go straight to entities of the type. */
  _isAddressable(type?: EntityType | null): boolean {
    const set = type ? this._getEntitySetByType(type) : undefined;
    // Only the text 'false' denies it. A type without a set, or a set without the attribute,
    // counts as addressable.
    return this._getOwnExtension(set, 'addressable')?.value !== 'false';
  }

  // paths

  /** What a path addresses. Paths that differ only in their keys share the answer. */
  _getResource(path: string): ResourcePath {
    // "/Products(1)/Supplier?$expand=Category" becomes "Products()/Supplier". The empty
    // parentheses stay, because "Products" is a list and "Products()" one entity of it.
    const names = path
      .replace(/\?.*/s, '')
      .split('/')
      .filter(Boolean)
      .map((segment) => segment.replace(/\(.*/s, '()'));
    const key = names.join('/');
    let resource = this._resourcePaths.get(key);
    if (!resource) {
      resource = new ResourcePath(this, names);
      // What is worked out without a document says nothing about the service and is not kept.
      if (this.oMetadata) {
        this._resourcePaths.set(key, resource);
      }
    }
    return resource;
  }

  _getEntityTypeByPath(path?: string | null): EntityType | undefined {
    return path ? this._getResource(path).type : undefined;
  }

  _getEntitySetByPath(path: string): EntitySet | undefined {
    const type = this._getEntityTypeByPath(path);
    // The set to which the path itself leads comes first; the one found by type is a fallback, and
    // the last of several. A path without an entity type has no set.
    return type && (this._getResource(path).entitySet ?? this._getEntitySetByType(type));
  }

  _isCollection(path: string): boolean {
    return this._getResource(path).isCollection;
  }

  _getReducedPath(path: string): string {
    return navigationPaths.reduce(this, path);
  }

  _splitByLastNavigationProperty(path: string): SplitPath {
    return navigationPaths.splitAtLast(this, path);
  }

  getKeyPropertyNamesByPath(path: string): string[] | undefined {
    // For "/Products(1)/Supplier" the type of "/Products(1)" is found first and then followed
    // along "Supplier", whose key, if there is one, is cut off. With a slash at 0 or none, as in
    // "/Products(1)", the whole path is looked up.
    const slash = path.lastIndexOf('/');
    let type: EntityType | null | undefined;
    if (slash > 0) {
      const owner = this._getEntityTypeByPath(path.slice(0, slash));
      type = owner && this._getEntityTypeByNavProperty(owner, path.slice(slash + 1).split('(')[0]);
    } else {
      type = this._getEntityTypeByPath(path);
    }
    return type ? this._getKeyPropertyNames(type) : undefined;
  }

  // functions

  _getFunctionImportMetadataByName(name: string): FunctionImport[] {
    return this._getContainers()
      .flatMap((container) => container.functionImport ?? [])
      .filter((functionImport) => functionImport.name === name);
  }

  _getFunctionImportMetadata(name: string, method: string): FunctionImport | undefined {
    // A function import that states no method fits whichever is asked for. The first fit wins, so
    // one without a method that stands before one with 'POST' is returned for 'POST' as well.
    return this._getFunctionImportMetadataByName(name).find(
      ({ httpMethod = method }) => httpMethod === method,
    );
  }

  _getCanonicalPathOfFunctionImport(
    functionImport: FunctionImport,
    parameters: Record<string, unknown>,
  ): string {
    return functionPaths.canonicalPath(this, functionImport, parameters);
  }

  // annotations

  _getAnnotation(path: string): MetadataValue {
    return metadataPaths.read(this, path);
  }

  _getV4AnnotationObject(
    type: EntityType,
    property: SchemaElement,
    path: AnnotationPath,
  ): Annotation | undefined {
    // A single term is supported; with more segments the assertion reports the path and there is
    // no result.
    if (path.length > 1) {
      assert(false, `'${path.join('/')}' is not a valid annotation path`);
      return undefined;
    }
    const prefix = type.namespace ? `${type.namespace}.` : '';
    const target = `${prefix}${type.name}/${property.name}`;
    // Each schema contributes its first unqualified block for a target such as "NS.Product/Name".
    // The blocks are joined in the order of the schemas, so that below the last annotation with
    // the term prevails over earlier ones.
    const all = this._getSchemas().flatMap(
      ({ annotations }) =>
        annotations?.find((one) => one.target === target && !one.qualifier)?.annotation ?? [],
    );
    return all.filter(({ term }) => term === path[0]).at(-1);
  }

  override destroy(): void {
    for (const handle of Object.values(this.mRequestHandles)) {
      // Set before the abort, because aborting may call the error handler straight away.
      handle.bSuppressErrorHandlerCall = true;
      handle.abort();
    }
    // A failure event that is still waiting must not fire on a destroyed object.
    clearTimeout(this.oFailedEvent);
    super.destroy();
  }

  _getSchemas(): Schema[] {
    // Empty before loading, so that look-ups over the schemas then find nothing instead of
    // throwing.
    return this.oMetadata?.dataServices.schema ?? [];
  }

  _getContainers(): EntityContainer[] {
    return this._getSchemas().flatMap((schema) => schema.entityContainer ?? []);
  }

  /** With more in the document, earlier answers may no longer hold. */
  _forgetAnswers(): void {
    // The two maps set to undefined are built whole on the next question, and undefined is the
    // sign for that. The others fill entry by entry and need only be emptied.
    this.mEntitySets = undefined;
    this._entitySetMap = undefined;
    this.mEntityTypes.clear();
    this._mGetEntityAssociationEndCache.clear();
    this._resourcePaths.clear();
  }
}
export default ODataMetadata;
