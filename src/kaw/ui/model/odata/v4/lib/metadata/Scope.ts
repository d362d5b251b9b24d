/**
 * The metadata of a service: schemas by namespace, and what they hold by qualified name. Each has its `$kind`;
 * an operation is the list of its overloads.
 */
import type { MetadataValue } from '../queryOptions.ts';

export interface Scope {
  $Version?: string;
  /** The qualified name of the service's container. */
  $EntityContainer?: string;
  /** By URI, other documents with the namespaces that they define. */
  $Reference?: Record<string, { $Include?: string[]; $IncludeAnnotations?: object[] }>;
  /** By target and then by term. */
  $Annotations?: Record<string, Record<string, MetadataValue>>;
  /** From the headers of the response. */
  $Date?: string;
  $ETag?: string;
  $LastModified?: string;
  [name: string]: MetadataValue;
}
