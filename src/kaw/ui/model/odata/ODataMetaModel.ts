/**
 * The metadata of an OData V2 service with its annotations, as a model to which controls can bind. Its
 * paths lead through the schema: "/dataServices/schema/0/entityType/1/property/2/name".
 */
import { declareClass } from '../../base/declareClass.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { BindingParameters } from '../Binding.ts';
import type { Context } from '../Context.ts';
import { JSONModel } from '../json/JSONModel.ts';
import { type Filters, type MaybeContext, Model, type ModelData, type Sorters } from '../Model.ts';
import type { ODataMetadata } from './ODataMetadata.ts';
import type { SchemaElement } from './v2/metadata/types.ts';
import buildTree from './v2/metaModel/buildTree.ts';
import { type CodeList, type CodeListProperties, CodeLists } from './v2/metaModel/CodeLists.ts';
import metadataUtils, { type ValueList } from './v2/metaModel/metadataUtils.ts';
import { type PendingRequest, ValueLists } from './v2/metaModel/ValueLists.ts';
import type { ODataModel } from './v2/ODataModel.ts';
import type { AddedAnnotations, ServiceAnnotations } from './v2/ServiceAnnotations.ts';

export interface AnnotationChange {
  path: string;
  value: unknown;
}

interface SharedModel {
  /** Reads code lists, for two of them. */
  oModel: ODataModel;
  bFirstCodeListRequested: boolean;
}

/** Paths that ask for a code list, and the terms under which services name theirs. */
const CODE_LIST_TERMS: Record<string, string> = {
  '/##@@requestCurrencyCodes': 'CurrencyCodes',
  '/##@@requestUnitsOfMeasure': 'UnitsOfMeasure',
};

/**
 * The tree lives in an inner JSONModel, which the constructor fills once the data model's
 * annotations are there. Look-ups and bindings resolve their path here and then ask the inner
 * model; look-ups by name walk the same tree through `_findAll`. What is asked before loading
 * finds nothing.
 */
export class ODataMetaModel extends Model {
  static {
    declareClass(this, 'kaw.ui.model.odata.ODataMetaModel');
  }

  oDataModel: ODataModel;
  oMetadata: ODataMetadata;
  /** Holds the tree. */
  oModel = new JSONModel();
  oLoadedPromiseSync: SyncPromise<void>;
  /** They wait until what they change has been loaded. */
  aAnnotationChanges: AnnotationChange[] | undefined;
  mQName2PendingRequest: Record<string, PendingRequest> = {};
  mContext2Promise: Record<string, Promise<Record<string, ValueList>>> = {};
  oSharedModelCache: SharedModel | undefined;

  private readonly _codeLists = new CodeLists(this);
  private readonly _valueLists = new ValueLists(this);

  constructor(metadata: ODataMetadata, annotations: ServiceAnnotations, dataModel: ODataModel) {
    super();
    this.oMetadata = metadata;
    this.oDataModel = dataModel;
    this.sDefaultBindingMode = 'OneTime';
    this.mSupportedBindingModes = { OneTime: true };

    // Reads `annotations.data` when it runs, not when the model is made, so that what has arrived
    // by then goes into the tree.
    const build = () => this.oModel.setData(buildTree(metadata, annotations.data));
    // When the annotations fail, or building the tree throws, this promise rejects, the inner
    // model stays without a tree and `loaded` rejects too.
    const loaded = dataModel.pAnnotationsLoaded.then(build);
    this.oLoadedPromiseSync = SyncPromise.resolve(loaded) as SyncPromise<void>;
    this.oLoadedPromiseSync.caught();
  }

  /** The term of the code list for which a path asks. */
  static getCodeListTerm(path: string): string | undefined {
    return Object.hasOwn(CODE_LIST_TERMS, path) ? CODE_LIST_TERMS[path] : undefined;
  }

  static cleanupCodeListModelURLParameters(model: ODataModel, metadataUrl: string): void {
    CodeLists.cleanUrlParameters(model, metadataUrl);
  }

  loaded(): Promise<void> {
    return Promise.resolve(this.oLoadedPromiseSync);
  }

  // the tree

  /** Nothing before it is loaded. With `asPath`, the path of what is there. */
  _getObject(path = '', context?: MaybeContext, asPath?: boolean): ModelData {
    const resolvedPath = this.resolve(path, context);
    const isLoaded = this.oLoadedPromiseSync.isFulfilled();
    const value = isLoaded && resolvedPath ? this.oModel._getObject(resolvedPath) : undefined;
    // A null in the tree comes out as undefined. With `asPath` it still counts as present, since
    // that test rules out undefined alone, and the caller gets its path.
    return asPath && value !== undefined ? resolvedPath : (value ?? undefined);
  }

  override getProperty(path?: string, context?: MaybeContext): ModelData {
    return this._getObject(path, context);
  }

  createBindingContext(path: string): Context {
    return this.getContext(path);
  }

  override bindProperty(path: string, context?: MaybeContext, parameters?: BindingParameters) {
    // The inner model makes the binding. The context has done its part once the path is resolved,
    // so none is passed on; an unresolvable path goes on as it is.
    return this.oModel.bindProperty(this.resolve(path, context) ?? path, undefined, parameters);
  }

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ) {
    const resolvedPath = this.resolve(path, context) ?? path;
    return this.oModel.bindList(resolvedPath, undefined, sorters, filters, parameters);
  }

  // elements by their names

  getODataEntityContainer(asPath: true): string | undefined;
  getODataEntityContainer(asPath?: false): SchemaElement | undefined;
  getODataEntityContainer(asPath?: boolean): SchemaElement | string | undefined {
    const containers = this._findAll('entityContainer');
    // The attribute is text, hence the comparison with 'true'. Where no container is marked the
    // first one counts; without containers the result is undefined.
    const found =
      containers.find(({ element }) => element.isDefaultEntityContainer === 'true') ??
      containers[0];
    return asPath ? found?.path : found?.element;
  }

  getODataEntitySet(name: string): SchemaElement | null {
    const sets = this._findAll('entityContainer').flatMap(({ element }) => element.entitySet ?? []);
    return sets.find((set) => set.name === name) ?? null;
  }

  /** By its qualified name. */
  getODataEntityType(fullName: string): SchemaElement | null {
    return this._findType(fullName)?.element ?? null;
  }

  getODataFunctionImport(name: string, asPath: true): string | undefined;
  getODataFunctionImport(name: string, asPath?: false): SchemaElement | undefined;
  getODataFunctionImport(name: string, asPath?: boolean): SchemaElement | string | undefined {
    // The first container that has the name decides. The second function import of the very first
    // container has the path "/dataServices/schema/0/entityContainer/0/functionImport/1".
    for (const { element, path } of this._findAll('entityContainer')) {
      const index = metadataUtils.findIndex(element.functionImport, name);
      if (index >= 0) {
        return asPath ? `${path}/functionImport/${index}` : element.functionImport[index];
      }
    }
    return undefined;
  }

  getFunctionImportParameterContext(functionName: string, parameterName: string): Context {
    // Before the tree is loaded no function import is found, so a call that comes too early throws
    // the same error as a wrong name.
    const path = this.getODataFunctionImport(functionName, true);
    if (!path) {
      throw new Error(`Function import "${functionName}" not found`);
    }
    const index = metadataUtils.findIndex(this.getObject(path).parameter, parameterName);
    if (index < 0) {
      throw new Error(
        `Parameter "${parameterName}" not found for function import "${functionName}"`,
      );
    }
    return this.createBindingContext(`${path}/parameter/${index}`);
  }

  /** The context of the type or property to which a path of the data model leads. */
  getMetaContext(dataPath: string): Context | undefined {
    // "/Products(1)/Address/City" leads to no entity type, so "/Products(1)/Address" is asked
    // about first, and for that "/Products(1)", which does lead to one. "Address" is then found
    // among that type's properties and "City" in the complex type of "Address", which gives a path
    // such as "/dataServices/schema/0/complexType/0/property/1".
    const type = this.oMetadata._getEntityTypeByPath(dataPath);
    if (type) {
      const found = this._findType(type.entityType!);
      return found && this.createBindingContext(found.path);
    }
    const slash = dataPath.lastIndexOf('/');
    // With the slash at 0, or none, nothing stands above the name, and the recursion ends.
    const owner = slash > 0 ? this.getMetaContext(dataPath.slice(0, slash)) : undefined;
    // An owner of a simple type such as "Edm.String" has no such path, so what is asked below it
    // comes out as undefined.
    const ownerPath = owner && this._getComplexTypePath(owner.getPath());
    const members = ownerPath ? this.getObject(ownerPath).property : undefined;
    const index = metadataUtils.findIndex(members, dataPath.slice(slash + 1));
    return index < 0 ? undefined : this.createBindingContext(`${ownerPath}/property/${index}`);
  }

  // code lists, value lists and changes

  fetchCodeList(term: string): SyncPromise<CodeList | null> {
    return this._codeLists.fetch(term);
  }

  _getPropertyNamesForCodeListCustomizing(collection: string): CodeListProperties {
    return this._codeLists.getProperties(collection);
  }

  _getOrCreateSharedModelCache(): SharedModel {
    if (!this.oSharedModelCache) {
      // ODataModel is imported as a type alone and has no value here at run time. The data model's
      // own constructor stands in, which also keeps a derived class.
      const DataModel = this.oDataModel.constructor as typeof ODataModel;
      const oModel = new DataModel(this.oDataModel.getCodeListModelParameters());
      this.oSharedModelCache = { oModel, bFirstCodeListRequested: false };
    }
    return this.oSharedModelCache;
  }

  /** By qualifier, for the context of a property or of a function's parameter. */
  getODataValueLists(context: Context): Promise<Record<string, ValueList>> {
    return this._valueLists.get(context);
  }

  _sendBundledRequest(): void {
    this._valueLists.send();
  }

  /** Brings in what the service has sent later. */
  _mergeMetadata({ annotations }: AddedAnnotations): void {
    // Needs a loaded tree, and metadata into which the further document has already been merged: a
    // second tree is built from that metadata and compared with this one by name. The schemas and
    // containers must be known here already; what can be new are entity types and sets.
    const tree = this.oModel.getData();
    const added = buildTree(this.oMetadata, {});
    for (const schema of added.dataServices.schema) {
      const own = tree.dataServices.schema.find(
        ({ namespace }: SchemaElement) => namespace === schema.namespace,
      );
      // New types go to the end. With Product and Supplier known and Unit added, the first two
      // keep their objects, with the annotations on them, and the indexes 0 and 1, on which
      // existing paths rest.
      own.entityType = [...(own.entityType ?? []), ...missingIn(own.entityType, schema.entityType)];
      for (const container of schema.entityContainer ?? []) {
        const index = metadataUtils.findIndex(own.entityContainer, container.name);
        const { entitySet = [] } = own.entityContainer[index];
        own.entityContainer[index].entitySet = [
          ...entitySet,
          ...missingIn(entitySet, container.entitySet),
        ];
      }
    }
    // Comes last, so that annotations for the types and sets just added find their targets.
    buildTree.annotate(tree, annotations, this.oMetadata);
  }

  _applyAnnotationChanges(): void {
    // The filter writes as it goes: a change whose target exists is set and drops out, one without
    // a target waits for the next call. So a change replaces a value that is there and does not
    // add a member. Before loading there are no targets, and the whole list stays.
    const open = (this.aAnnotationChanges ?? []).filter(({ path, value }) => {
      const target = this._getObject(path, undefined, true);
      if (target) {
        this.oModel.setProperty(target, value);
      }
      return !target;
    });
    this.aAnnotationChanges = open.length ? open : undefined;
  }

  override destroy(): void {
    // The shared model was made here and ends with this one; the data model that was passed in is
    // left alone.
    this.oSharedModelCache?.oModel.destroy();
    this.oModel.destroy();
    super.destroy();
  }

  _findAll(kind: string): { element: SchemaElement; path: string }[] {
    const schemas: SchemaElement[] = this.oModel.getData()?.dataServices?.schema ?? [];
    return schemas.flatMap((schema, index) =>
      (schema[kind] ?? []).map((element: SchemaElement, position: number) => ({
        element,
        path: `/dataServices/schema/${index}/${kind}/${position}`,
        namespace: schema.namespace,
      })),
    );
  }

  /**
   * The namespace must match exactly, so a name without one finds no type. Where an entity type
   * and a complex type share a name, the entity type wins.
   */
  _findType(fullName: string): { element: SchemaElement; path: string } | undefined {
    const schemas: SchemaElement[] = this.oModel.getData()?.dataServices?.schema ?? [];
    const { namespace, name } = this.oMetadata._splitName(fullName);
    // The schema's index is read back from the path: split at its slashes,
    // "/dataServices/schema/0/entityType/2" begins with an empty text, so the "0" is at position
    // 3.
    return [...this._findAll('entityType'), ...this._findAll('complexType')].find(
      ({ element, path }) =>
        element.name === name && schemas[Number(path.split('/')[3])].namespace === namespace,
    );
  }

  /** Where the members of an element are: in it, or in the type that it has. */
  _getComplexTypePath(path: string): string | undefined {
    const element = this.getObject(path);
    // An entity type has no `type`, so its own path is the answer. A property of type "NS.Address"
    // gives the path of that complex type, one of a simple type undefined.
    return element.type ? this._findType(element.type)?.path : path;
  }
}
export default ODataMetaModel;

function missingIn(known: SchemaElement[] = [], added: SchemaElement[] = []): SchemaElement[] {
  return added.filter(({ name }) => metadataUtils.findIndex(known, name) < 0);
}
