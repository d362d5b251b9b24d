/** What the annotations of a service say, from its metadata and from documents of their own. */
import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import type { AnnotationValue } from './metadata/readAnnotation.ts';
import type { MetadataDocument } from './metadata/types.ts';
import type { ODataModel } from './ODataModel.ts';
import metadataPayload from './wire/metadataPayload.ts';

type Terms = Record<string, AnnotationValue>;

/** The terms of types and containers stand under their qualified names. */
export interface Annotations {
  /** By type, then by property. */
  propertyAnnotations?: Record<string, Record<string, Terms>>;
  /** By container, then by entity set, function import, or "function import/parameter". */
  EntityContainer?: Record<string, Record<string, Terms>>;
  [name: string]: Terms | Record<string, Record<string, Terms>> | undefined;
}

export interface AddedAnnotations {
  annotations: Annotations;
}

export class ServiceAnnotations {
  data: Annotations = {};

  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Takes the documents of the configuration. Rejects when one of them can't be had. */
  async load(urls: string[], readsMetadata: boolean): Promise<void> {
    const { oMetadata } = this.model;
    const loads = Promise.all(urls.map((url) => this.request(url)));
    // it may fail before its turn comes
    loads.catch(() => {});
    await oMetadata.loaded(true);
    if (readsMetadata) {
      this.add(oMetadata.oMetadata!);
    }
    // later documents win
    for (const document of await loads) {
      this.add(document);
    }
  }

  /** Loads a further part of the metadata, relative to the service, with its types and annotations. */
  async addUrl(url: string): Promise<AddedAnnotations> {
    const { oMetadata } = this.model;
    const document = await this.request(this.model._createMetadataUrl(url));
    oMetadata.merge(oMetadata.oMetadata!, document);
    return { annotations: this.add(document) };
  }

  /** Answers what the document itself has. */
  private add(document: MetadataDocument): Annotations {
    const own: Annotations = {};
    for (const annotations of [this.data, own]) {
      this.collect(document, annotations);
    }
    return own;
  }

  private request(url: string): Promise<MetadataDocument> {
    const { model } = this;
    return new Promise((resolve, reject) => {
      const request = model.oMetadata._createRequest(url);
      const take = (document: MetadataDocument | undefined) =>
        document ? resolve(document) : reject(new Error('Invalid annotation document'));
      model._request(request, take, reject, metadataPayload, undefined, undefined, true);
    });
  }

  private collect(document: MetadataDocument, annotations: Annotations): void {
    const targets = document.dataServices.schema.flatMap((schema) => schema.annotations ?? []);

    for (const { target, qualifier, annotation = [] } of targets) {
      const [owner, ...rest] = target.split('/');
      const member = rest.join('/');
      const kind = this.isContainer(owner) ? 'EntityContainer' : 'propertyAnnotations';
      const terms = memberOf(annotations, member ? [kind, owner, member] : [owner]);
      for (const { term, value } of annotation) {
        if (!isForbiddenName(term)) {
          terms[qualifier ? `${term}#${qualifier}` : term] = value;
        }
      }
    }
  }

  private isContainer(fullName: string): boolean {
    const { oMetadata } = this.model;
    const { namespace, name } = oMetadata._splitName(fullName);
    return !!oMetadata._getObjectMetadata('entityContainer', name, namespace);
  }
}
export default ServiceAnnotations;

/** The record at the names, which is made where it is missing. */
// biome-ignore lint/suspicious/noExplicitAny: records within records, down to the annotations
function memberOf(root: Record<string, any>, names: string[]): Record<string, any> {
  return names.some(isForbiddenName)
    ? {}
    : names.reduce((record, name) => (record[name] ??= {}), root);
}
