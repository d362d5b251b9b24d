/** What the metadata needs of the model of its service. */
import type { RequestError } from '../lib/helper/errors.ts';
import type { ODataMetaModel } from '../ODataMetaModel.ts';
import type { AnnotationChange } from './ScopeLoader.ts';

export interface ServiceModel {
  readonly sServiceUrl: string;
  getMetaModel(): ODataMetaModel;
  getReporter(): (error: RequestError) => void;
  /** Those of the application, which apply on top of all annotations. */
  _requestAnnotationChanges(): PromiseLike<AnnotationChange[] | undefined>;
  /** For a further model of the same application. */
  getHttpHeaders(): Record<string, string | undefined>;
  getOrCreateRetryAfterPromise(error?: Error): PromiseLike<unknown> | null | undefined;
  setRetryAfterHandler(handler: (error: Error) => PromiseLike<unknown> | null | undefined): unknown;
  destroy(): void;
}
