/**
 * Holds the metadata of a service: its document merged with the annotation files, and with the schemas of
 * referenced documents, which are read only when somebody needs them.
 */

import Log from '../../../../../base/Log.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { MetadataRequestor } from '../lib/_MetadataRequestor.ts';
import type { Scope } from '../lib/metadata/Scope.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';

export interface AnnotationChange {
  /** Leads to an element of the metadata, and behind "@" to the term. */
  path: string;
  value: unknown;
}

type Annotations = Record<string, Record<string, MetadataValue>>;

/** Logs for the path that is being evaluated. */
export type LogStep = (level: 'debug' | 'warning', ...text: string[]) => void;

export interface ScopeSettings {
  requestor: MetadataRequestor;
  url: string;
  annotationUris: string[];
  supportsReferences: boolean;
  requestAnnotationChanges(): PromiseLike<AnnotationChange[] | undefined>;
  /** The name under which the annotations of an element are kept. */
  getTarget(path: string): string | undefined;
}

const SPAN = 'A schema cannot span more than one document: ';

export class ScopeLoader {
  oMetadataPromise: SyncPromise<Scope> | null = null;
  aAnnotationChanges: AnnotationChange[] = [];
  /** By namespace the documents that are said to hold it, and whether they have been read for it. */
  mSchema2MetadataUrl: Record<string, Record<string, boolean>> = Object.create(null);
  mMetadataUrl2Promise: Record<string, SyncPromise<Scope>> = Object.create(null);
  /** By document its ETag, or else when it was changed last. */
  mETags: Record<string, string | Date | null> = {};
  oLastModified = new Date(0);
  /** Its annotations override those here. */
  oAnnotationSource: ScopeLoader | null = null;
  private readonly settings: ScopeSettings;

  constructor(settings: ScopeSettings) {
    this.settings = settings;
  }

  /** With `isPrefetch` the documents are only loaded, and nobody gets them yet. */
  fetchEntityContainer(isPrefetch?: false): SyncPromise<Scope>;
  fetchEntityContainer(isPrefetch?: boolean): SyncPromise<Scope> | null;
  fetchEntityContainer(isPrefetch?: boolean): SyncPromise<Scope> | null {
    if (this.oMetadataPromise) {
      return this.oMetadataPromise;
    }
    const { requestor, url, annotationUris } = this.settings;
    const reads = [
      requestor.read(url, false, isPrefetch),
      ...annotationUris.map((uri) => requestor.read(uri, true, isPrefetch)),
    ];
    if (isPrefetch) {
      return null;
    }

    const changes = this.settings.requestAnnotationChanges();
    this.oMetadataPromise = SyncPromise.all([changes, ...reads]).then(([found, ...documents]) => {
      const [scope, ...annotationFiles] = documents as Scope[];
      this.aAnnotationChanges = found ?? [];
      this._mergeAnnotations(scope!, annotationFiles);
      return scope!;
    });
    // whoever asks for the scope meets its failure
    this.oMetadataPromise.then((scope) => this._changeAnnotations(scope)).caught();
    return this.oMetadataPromise;
  }

  /** Whoever asks next has the documents loaded again. Answers false if nothing has failed. */
  forgetFailure(): boolean {
    const hasFailed = !!this.oMetadataPromise?.isRejected();
    if (hasFailed) {
      this.oMetadataPromise = null;
    }
    return hasFailed;
  }

  /** The schema, a promise of it while its document is read, or nothing when no document has it. */
  _getOrFetchSchema(scope: Scope, namespace: string, log: LogStep): MetadataValue {
    if (Object.hasOwn(scope, namespace)) {
      return scope[namespace];
    }
    const urls = this.mSchema2MetadataUrl[namespace];
    if (!urls) {
      return undefined;
    }
    const [url, ...others] = Object.keys(urls) as [string, ...string[]];
    if (others.length > 0) {
      const all = [url, ...others].join(', ');
      this._reportAndThrowError(`${SPAN}schema is referenced by following URLs: ${all}`, namespace);
    }

    urls[url] = true;
    log('debug', 'Namespace ', namespace, ' found in $Include of ', url);
    const included = this.fetchReferenced(url, log).then((document) => {
      if (!Object.hasOwn(document, namespace)) {
        log('warning', url, ' does not contain ', namespace);
        return;
      }
      log('debug', 'Including ', namespace, ' from ', url);
      this.include(document, namespace, scope);
    });

    if (!Object.hasOwn(scope, namespace)) {
      scope[namespace] = included;
    }
    return scope[namespace];
  }

  /** Notes what a document refers to, and its version. Throws where documents contradict each other. */
  validate(url: string, scope: Scope): Scope {
    if (!this.settings.supportsReferences) {
      return scope;
    }
    for (const [uri, reference] of Object.entries(scope.$Reference ?? {})) {
      const referencedUrl = _Helper.makeAbsolute(uri, this.settings.url);
      if (reference.$IncludeAnnotations) {
        this._reportAndThrowError('Unsupported IncludeAnnotations', url);
      }
      for (const namespace of reference.$Include ?? []) {
        if (Object.hasOwn(scope, namespace)) {
          this._reportAndThrowError(`${SPAN}${namespace} - is both included and defined`, url);
        }
        this._addUrlForSchema(namespace, referencedUrl, url);
      }
    }

    const lastModified = scope.$LastModified ? new Date(scope.$LastModified) : null;
    this.mETags[url] = scope.$ETag ?? lastModified;
    const date = lastModified ?? (scope.$Date ? new Date(scope.$Date) : new Date());
    if (date > this.oLastModified) {
      this.oLastModified = date;
    }
    delete scope.$Date;
    delete scope.$ETag;
    delete scope.$LastModified;
    return scope;
  }

  _addUrlForSchema(namespace: string, url: string, referencingUrl?: string): void {
    const urls = (this.mSchema2MetadataUrl[namespace] ??= {});
    const [first] = Object.keys(urls);

    if (first !== undefined && !(url in urls) && urls[first]) {
      this._reportAndThrowError(
        `${SPAN}${namespace} - expected reference URI ${first} but instead saw ${url}`,
        referencingUrl,
      );
    }
    urls[url] ??= false;
  }

  /** Annotation files win over the service's own document, and later ones over earlier ones. */
  _mergeAnnotations(scope: Scope, annotationFiles: Scope[]): void {
    const { url, annotationUris } = this.settings;
    this.validate(url, scope);
    scope.$Annotations = {};

    for (const [name, element] of Object.entries(scope)) {
      if (element?.$kind === 'Schema') {
        this._addUrlForSchema(name, url);
        this._doMergeAnnotations(element, scope.$Annotations);
      }
    }
    for (const [index, file] of annotationFiles.entries()) {
      const fileUrl = annotationUris[index]!;
      this.validate(fileUrl, file);
      for (const [name, element] of Object.entries(file)) {
        if (name.startsWith('$')) {
          continue;
        }
        if (Object.hasOwn(scope, name)) {
          this._reportAndThrowError(SPAN + name, fileUrl);
        }
        scope[name] = element;
        if (element.$kind === 'Schema') {
          this._addUrlForSchema(name, fileUrl);
          this._doMergeAnnotations(element, scope.$Annotations, true);
        }
      }
    }
  }

  /** Takes the annotations out of the schema. With privilege they replace others. */
  _doMergeAnnotations(
    schema: { $Annotations?: Annotations },
    target: Annotations,
    isPrivileged?: boolean,
  ): void {
    for (const [name, terms] of Object.entries(schema.$Annotations ?? {})) {
      target[name] = isPrivileged ? { ...target[name], ...terms } : { ...terms, ...target[name] };
    }
    delete schema.$Annotations;
  }

  /** A change of something in a referenced schema waits until that is included. */
  _changeAnnotations(scope: Scope): void {
    const annotations = scope.$Annotations!;

    if (this.oAnnotationSource) {
      const namespaces = Object.keys(scope).filter((name) => scope[name]?.$kind === 'Schema');
      for (const namespace of namespaces) {
        const $Annotations = this.oAnnotationSource._getAnnotationsForSchema(namespace);
        this._doMergeAnnotations({ $Annotations }, annotations, true);
      }
    }
    for (const { path, value } of this.aAnnotationChanges) {
      const at = path.indexOf('@');
      const target = this.settings.getTarget(path.slice(0, at));
      if (target) {
        (annotations[target] ??= {})[path.slice(at)] = value;
      }
    }
  }

  /** Those whose targets lie in the namespace. */
  _getAnnotationsForSchema(namespace: string): Annotations {
    const scope = this.oMetadataPromise?.isFulfilled() ? this.oMetadataPromise.getResult() : {};
    const own = Object.entries((scope.$Annotations ?? {}) as Annotations).filter(
      ([target]) => target === namespace || _Helper.namespace(target) === namespace,
    );
    return Object.fromEntries(own);
  }

  _reportAndThrowError(message: string, details: string | undefined): never {
    Log.error(message, details, 'kaw.ui.model.odata.v4.ODataMetaModel');
    throw new Error(message);
  }

  /** A document is read once, whatever it is needed for. */
  private fetchReferenced(url: string, log: LogStep): SyncPromise<Scope> {
    if (!this.mMetadataUrl2Promise[url]) {
      log('debug', 'Reading ', url);
      const document = SyncPromise.resolve(this.settings.requestor.read(url)) as SyncPromise<Scope>;
      this.mMetadataUrl2Promise[url] = document.then((scope) => this.validate(url, scope));
    }
    return this.mMetadataUrl2Promise[url]!;
  }

  private include(document: Scope, namespace: string, scope: Scope): void {
    const isInside = (name: string) =>
      name === namespace ||
      (_Helper.namespace(name) === namespace && document[name].$kind !== 'Schema');

    for (const name of Object.keys(document).filter(
      (key) => !key.startsWith('$') && isInside(key),
    )) {
      scope[name] = document[name];
    }
    this._doMergeAnnotations(scope[namespace], scope.$Annotations!);
    this._changeAnnotations(scope);
  }
}
export default ScopeLoader;
