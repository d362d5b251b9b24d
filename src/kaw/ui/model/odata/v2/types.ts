import type BindingMode from '../../BindingMode.ts';
import type CountMode from '../CountMode.ts';
import type MessageScope from '../MessageScope.ts';
import type OperationMode from '../OperationMode.ts';
import type { Headers } from './wire/types.ts';

/** How a model talks to its service. */
export interface ODataModelSettings {
  serviceUrl?: string;
  /** Go with every request. */
  serviceUrlParams?: Record<string, string>;
  metadataUrlParams?: Record<string, string>;
  /** The metadata document itself, so that it is not requested. */
  metadata?: string;
  headers?: Headers;
  user?: string;
  password?: string;
  withCredentials?: boolean;
  /** Whether payloads are JSON, and not Atom. */
  json?: boolean;
  useBatch?: boolean;
  /** Whether changes carry a token that the service gives out. */
  tokenHandling?: boolean;
  disableHeadRequestForToken?: boolean;
  disableSoftStateHeader?: boolean;
  /** Only this is requested, so that the server is awake for others. */
  warmupUrl?: string;
  /** One request after the other. */
  sequentializeRequests?: boolean;

  defaultBindingMode?: BindingMode;
  defaultCountMode?: CountMode;
  defaultOperationMode?: OperationMode;
  /** "MERGE" sends what has changed, "PUT" the whole entity. */
  defaultUpdateMethod?: 'MERGE' | 'PUT';
  /** Whether bindings read again after a change. */
  refreshAfterChange?: boolean;
  canonicalRequests?: boolean;
  preliminaryContext?: boolean;

  annotationURI?: string | string[];
  /** Whether the metadata counts as loaded only together with the annotations. */
  loadAnnotationsJoined?: boolean;
  skipMetadataAnnotationParsing?: boolean;
  ignoreAnnotationsFromMetadata?: boolean;
  useCache?: boolean;

  messageScope?: MessageScope;
  persistTechnicalMessages?: boolean;
}
