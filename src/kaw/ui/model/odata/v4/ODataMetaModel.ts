/**
 * The metadata of an OData V4 service as a model. Its paths lead through the entity container and the types:
 * "/Orders/Price" is a property, "/Orders/" a type, "/Orders/Price@Measures.Unit" an annotation.
 */

import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import asList from '../../asList.ts';
import type { BindingParameters } from '../../Binding.ts';
import BindingMode from '../../BindingMode.ts';
import { ClientModel } from '../../ClientModel.ts';
import type { Context } from '../../Context.ts';
import type { Filters, MaybeContext, Sorters } from '../../Model.ts';
import type { SimpleType, TypeOptions } from '../../SimpleType.ts';
import _Helper from './lib/_Helper.ts';
import type { MetadataRequestor } from './lib/_MetadataRequestor.ts';
import type { Scope } from './lib/metadata/Scope.ts';
import type { MetadataValue } from './lib/queryOptions.ts';
import annotationValue from './metaModel/annotationValue.ts';
import callAnnotation, { type ComputedDetails } from './metaModel/callAnnotation.ts';
import fetchDeclaration, { type Found } from './metaModel/fetchDeclaration.ts';
import fetchUpdateData, { type UpdateData } from './metaModel/fetchUpdateData.ts';
import getAllPathReductions from './metaModel/getAllPathReductions.ts';
import { MetaListBinding } from './metaModel/MetaListBinding.ts';
import { MetaPropertyBinding } from './metaModel/MetaPropertyBinding.ts';
import type { Overload } from './metaModel/operations.ts';
import { PathEvaluation } from './metaModel/PathEvaluation.ts';
import propertyTypes from './metaModel/propertyTypes.ts';
import { ScopeLoader } from './metaModel/ScopeLoader.ts';
import type { ServiceModel } from './metaModel/ServiceModel.ts';
import type ValueListKind from './metaModel/ValueListKind.ts';
import { type Mappings, ValueLists } from './metaModel/ValueLists.ts';
import { Waiting } from './metaModel/Waiting.ts';

export interface PathParameters {
  /** Functions that the path can name behind "@@". */
  scope?: object;
  $$valueAsPromise?: boolean;
}

/** A context of the data, which can read values that are not there yet. */
export interface DataContext extends Context {
  fetchValue(path: string, listener?: null, isCached?: boolean): SyncPromise<MetadataValue>;
  requestProperty(path: string): Promise<unknown>;
}

const COMPONENT = 'kaw.ui.model.odata.v4.ODataMetaModel';
const UNITS = ['@Org.OData.Measures.V1.Unit', '@Org.OData.Measures.V1.ISOCurrency'];

export class ODataMetaModel extends ClientModel {
  static {
    declareClass(this, COMPONENT);
  }

  readonly oRequestor: MetadataRequestor;
  readonly sUrl: string;
  readonly aAnnotationUris: string[];
  readonly oModel: ServiceModel;
  readonly bSupportReferences: boolean;
  readonly sLanguage: string | undefined;
  /** Its annotations override those here. */
  oMetaModelForAnnotations: ODataMetaModel | null = null;
  readonly documents: ScopeLoader;
  readonly valueLists: ValueLists;

  constructor(
    requestor: MetadataRequestor,
    url: string,
    annotationUris: string | string[] | undefined,
    model: ServiceModel,
    supportReferences = true,
    language?: string,
  ) {
    super();
    this.sDefaultBindingMode = BindingMode.OneTime;
    this.mSupportedBindingModes = { OneTime: true, OneWay: true };
    this.mUnsupportedFilterOperators = { All: true, Any: true };
    this.oRequestor = requestor;
    this.sUrl = url;
    this.aAnnotationUris = asList(annotationUris);
    this.oModel = model;
    this.bSupportReferences = supportReferences;
    this.sLanguage = language;
    this.documents = new ScopeLoader({
      requestor,
      url,
      annotationUris: this.aAnnotationUris,
      supportsReferences: supportReferences,
      requestAnnotationChanges: () => model._requestAnnotationChanges(),
      getTarget: (path) => this.getObject(`${path}@$zt5.target`),
    });
    this.valueLists = new ValueLists(this);
  }

  // documents

  /** All metadata. With `isPrefetch` it is only loaded ahead. */
  fetchEntityContainer(isPrefetch?: false): SyncPromise<Scope>;
  fetchEntityContainer(isPrefetch?: boolean): SyncPromise<Scope> | null;
  fetchEntityContainer(isPrefetch?: boolean): SyncPromise<Scope> | null {
    return this.documents.fetchEntityContainer(isPrefetch);
  }

  forgetFailure(): boolean {
    return this.documents.forgetFailure();
  }

  /** By document the ETag, or else when it was changed last. */
  getETags(): Record<string, string | Date | null> {
    return this.documents.mETags;
  }

  /** When the latest change was made to any document. */
  getLastModified(): Date {
    return this.documents.oLastModified;
  }

  _copyAnnotations(metaModel: ODataMetaModel): void {
    this.oMetaModelForAnnotations = metaModel;
    this.documents.oAnnotationSource = metaModel.documents;
  }

  _getAnnotationsForSchema(namespace: string): Record<string, Record<string, unknown>> {
    return this.documents._getAnnotationsForSchema(namespace);
  }

  // paths

  /** A path that begins with "@" or "./" belongs to the context as well. */
  override resolve(path?: string, context?: MaybeContext): string | undefined {
    if (!path) {
      return context?.getPath();
    }
    if (path.startsWith('/')) {
      return path;
    }
    if (!context) {
      return undefined;
    }
    if (path.startsWith('.') && !path.startsWith('./')) {
      throw new Error(`Unsupported relative path: ${path}`);
    }
    const start = context.getPath();
    const isJoined = path.startsWith('@') || start.endsWith('/');
    return start + (isJoined ? '' : '/') + path.replace(/^\.\//, '');
  }

  fetchObject(
    path?: string,
    context?: MaybeContext,
    parameters: PathParameters = {},
  ): SyncPromise<MetadataValue> {
    const resolvedPath = this.resolve(path, context);
    if (!resolvedPath) {
      Log.error('Invalid relative path w/o context', path, COMPONENT);
      return SyncPromise.resolve(null);
    }

    return this.fetchEntityContainer().then((scope) => {
      const evaluation = new PathEvaluation(scope, resolvedPath, {
        getSchema: (namespace, log) => this.documents._getOrFetchSchema(scope, namespace, log),
        compute: (call, value, details, warn) =>
          callAnnotation(
            call,
            value,
            { ...details, ...this._computedDetails(resolvedPath, parameters) },
            this._ownFunctions(),
            parameters.scope,
            warn,
          ),
      });
      try {
        return evaluation.evaluate();
      } catch (reason) {
        if (reason instanceof Waiting) {
          return reason.promise.then(() => this.fetchObject(path, context, parameters));
        }
        throw reason;
      }
    });
  }

  /** The value when it is there; bindings are told when it comes. */
  override getObject(
    path?: string,
    context?: MaybeContext,
    parameters?: PathParameters,
  ): MetadataValue {
    const value = this.fetchObject(path, context, parameters);
    if (value.isFulfilled()) {
      return value.getResult();
    }
    value.then(() => this.getBindings().length > 0 && this.checkUpdate(false, true)).caught();
    return undefined;
  }

  requestObject(
    path?: string,
    context?: MaybeContext,
    parameters?: PathParameters,
  ): Promise<MetadataValue> {
    return Promise.resolve(this.fetchObject(path, context, parameters));
  }

  override _getObject(path?: string, context?: MaybeContext): MetadataValue {
    return this.getObject(path, context);
  }

  /** For the metadata of what a path leads to in the data. */
  getMetaContext(path: string): Context {
    return this.getContext(_Helper.getMetaPath(path));
  }

  createBindingContext(path: string, context?: MaybeContext): Context | null {
    const resolvedPath = this.resolve(path, context);
    return resolvedPath ? this.getContext(resolvedPath) : null;
  }

  /** The data path without detours, which lead to another entity and back. */
  getReducedPath(path: string, basePath: string): string {
    return this.getAllPathReductions(path, basePath, true)[0]!;
  }

  /** The path with every choice of such detours removed. */
  getAllPathReductions(
    path: string,
    rootPath: string,
    isSingle?: boolean,
    stopsAtCollections?: boolean,
  ): string[] {
    const getObject = (metaPath: string) => this.getObject(metaPath);
    return getAllPathReductions(path, rootPath, getObject, isSingle, stopsAtCollections);
  }

  // what changes need

  /** Where a change of what the path leads to is sent, and to which entity it belongs. */
  fetchUpdateData(
    propertyPath: string,
    context: DataContext,
    withoutEditUrl?: boolean,
  ): SyncPromise<UpdateData> {
    const path = this.resolve(propertyPath, context)!;
    return fetchUpdateData(
      path,
      (metaPath) => this.fetchObject(metaPath),
      (entityPath) => context.fetchValue(entityPath, null, true),
      withoutEditUrl,
    );
  }

  fetchCanonicalPath(context: DataContext): SyncPromise<string> {
    return this.fetchUpdateData('', context).then(({ editUrl, entityPath, propertyPath }) => {
      if (!editUrl) {
        throw new Error(`${context.getPath()}: No canonical path for transient entity`);
      }
      // what a derived type adds is still the entity
      if (_Helper.withoutCasts(propertyPath)) {
        throw new Error(
          `Context ${context.getPath()} does not point to an entity. It should be ${entityPath}`,
        );
      }
      return `/${editUrl}`;
    });
  }

  /** Of the property that a change of the one at the path takes along. */
  getUnitOrCurrencyPath(path: string): string | undefined {
    const metaPath = _Helper.getMetaPath(path);
    const annotations = this.getObject(`${metaPath}@`);
    return UNITS.map((term) => annotations?.[term]?.$Path).find(Boolean);
  }

  // annotations

  /** What an annotation says for an entity. */
  requestValue4Annotation(
    rawValue: unknown,
    annotationPath: string,
    context: DataContext,
  ): Promise<unknown> {
    const dataPath = _Helper.getMetaPath(context.getPath());
    const [name, ...rest] = _Helper.getRelativePath(annotationPath, dataPath)?.split('/') ?? [];
    const partner = rest.length > 0 && this.getObject(`${dataPath}/${name}`)?.$Partner;
    const overload: Overload | undefined = partner
      ? { $kind: 'Action', $IsBound: true, $Parameter: [{ $Name: partner }] }
      : undefined;
    return annotationValue.request(rawValue, (path) => context.requestProperty(path), overload);
  }

  /** Which property says where a service has its lists of codes is not known. */
  async requestCurrencyCodes(): Promise<null> {
    return null;
  }

  async requestUnitsOfMeasure(): Promise<null> {
    return null;
  }

  // types and value lists

  /** The type that formats, parses and checks the values at the path. */
  fetchZT5Type(path: string, formatOptions?: TypeOptions): SyncPromise<SimpleType> {
    const specialType = propertyTypes.getSpecialType(path.slice(path.lastIndexOf('/') + 1));
    if (specialType) {
      return SyncPromise.resolve(specialType);
    }
    return fetchDeclaration(path, (metaPath) => this.fetchObject(metaPath))
      .catch((error) => this.oModel.getReporter()(error))
      .then((declaration) => this._typeOf(declaration || undefined, path, formatOptions));
  }

  fetchValueListType(path: string): SyncPromise<ValueListKind> {
    return this.valueLists.fetchValueListType(path);
  }

  /** How to read the lists from which the values at the path are chosen, by qualifier. */
  requestValueListInfo(
    path: string,
    autoExpandSelect?: boolean,
    context?: DataContext,
  ): Promise<Mappings> {
    return this.valueLists.requestValueListInfo(path, autoExpandSelect, context);
  }

  getOrCreateSharedModel(
    url: string,
    copyAnnotations?: boolean,
    autoExpandSelect?: boolean,
  ): ServiceModel {
    return this.valueLists.getOrCreateSharedModel(url, copyAnnotations, autoExpandSelect);
  }

  /** The root of a service, given relative to this one or by its metadata. */
  getAbsoluteServiceUrl(url: string): string {
    const ownUrl = _Helper.makeAbsolute(this.oModel.sServiceUrl, document.baseURI);
    return _Helper.makeAbsolute(url, ownUrl).replace(/\$metadata(?=\?|$)/, '');
  }

  // bindings

  override bindProperty(
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ): MetaPropertyBinding {
    return new MetaPropertyBinding(this, path, context, parameters);
  }

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ): MetaListBinding {
    return new MetaListBinding(this, path, context, sorters, filters, parameters);
  }

  override destroy(): void {
    this.valueLists.destroy();
    super.destroy();
  }

  _computedDetails(path: string, { $$valueAsPromise }: PathParameters): ComputedDetails {
    const context = this.getContext(path.slice(0, path.lastIndexOf('@@')) || '/');
    return { ...($$valueAsPromise !== undefined && { $$valueAsPromise }), context };
  }

  _ownFunctions(): Record<string, unknown> {
    return {
      requestCurrencyCodes: () => this.requestCurrencyCodes(),
      requestUnitsOfMeasure: () => this.requestUnitsOfMeasure(),
    };
  }

  /** Without options it is made once for a property. */
  _typeOf(found: Found | undefined, path: string, formatOptions?: TypeOptions): SimpleType {
    const rawType = propertyTypes.getRawType();
    const warn = (problem: string) => {
      Log.warning(`${problem}, using ${rawType.getName()}`, path, COMPONENT);
      return rawType;
    };
    if (!found) {
      return warn(`No metadata for path '${path}'`);
    }
    const { property, owner, typeKey } = found;

    const { parseKeepsEmptyString, ...others } = formatOptions ?? {};
    const options = property.$Type === 'Edm.String' ? (formatOptions ?? {}) : others;
    const hasOptions = Object.keys(options).length > 0;
    if (!hasOptions && owner[typeKey]) {
      return owner[typeKey];
    }
    const type = property.$isCollection
      ? warn('Unsupported collection type')
      : propertyTypes.isSupported(property.$Type)
        ? propertyTypes.create(property, hasOptions ? options : undefined)
        : warn(`Unsupported type '${property.$Type}'`);
    if (!hasOptions) {
      owner[typeKey] = type;
    }
    return type;
  }
}
export default ODataMetaModel;
