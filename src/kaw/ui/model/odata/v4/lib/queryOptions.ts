/** What travels between the model, its caches and the requestor: query options and the metadata they need. */
import type { SyncPromise } from '../../../../base/SyncPromise.ts';

/** Option names to values. Names that do not begin with "$" are options of the service's own. */
export interface QueryOptions {
  /** Paths of properties; absent means all. */
  $select?: string[];
  /** By the path of a navigation property, which can begin with complex properties. */
  $expand?: Record<string, QueryOptions>;
  $filter?: string;
  $orderby?: string;
  $search?: string;
  $apply?: string;
  $count?: boolean;
  $skip?: number;
  $top?: number;
  $levels?: number | string;
  /** Filters beside a data aggregation, which become parts of `$apply` and never reach a URL. */
  $$filterBeforeAggregate?: string;
  $$filterOnAggregate?: string;
  [customOption: string]: unknown;
}

/** The name of a key property, or an alias with the path of a property within a complex one. */
export type KeyEntry = string | Record<string, string>;

/** What stands at some place of the metadata: an element, a list of them, an annotation or a plain value. */
// biome-ignore lint/suspicious/noExplicitAny: its reader knows which of them
export type MetadataValue = any;

/** An entity type or a complex type: its properties by name, besides members that begin with "$" or "@". */
export interface StructuredType {
  $kind?: string;
  $Key?: KeyEntry[];
  [member: string]: MetadataValue;
}

/** Structured types by meta path, a resource path without key predicates: "/Orders/Items". */
export type TypeMap = Record<string, StructuredType>;

/** Reads the metadata at an absolute meta path; settled at once for what is loaded. */
export type FetchMetadata = (metaPath: string) => SyncPromise<MetadataValue>;
