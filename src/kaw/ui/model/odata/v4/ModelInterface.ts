/** What the requestor and the caches use of the model that owns them. */
import type { RequestError } from './lib/helper/errors.ts';
import type { Entity } from './lib/helper/predicates.ts';
import type { FetchMetadata } from './lib/queryOptions.ts';

/** A message as the server wrote it. */
export interface ServerMessage {
  code?: string;
  message?: string;
  numericSeverity?: number | null;
  technical?: boolean;
  target?: string;
  additionalTargets?: string[];
  longtextUrl?: string;
  transition?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: services add annotations of their own
  [annotation: string]: any;
}

/** A change of an entity that the server has taken. */
export interface SavedChange {
  /** From the root of the service. */
  editUrl: string;
  /** As the cache that has sent the change knows it. */
  entity: Entity;
  /** What was changed, and what the server has answered. */
  data: Entity;
  /** The state that the change was based on. */
  formerETag?: string;
}

export interface ModelInterface {
  fetchMetadata: FetchMetadata;
  /** The submit mode, for the property "submit". */
  getGroupProperty(groupId: string, name: string): string;
  /** A group that had no queue has got one; the model submits automatic groups. */
  onQueueCreated?(groupId: string): void;
  getReporter(): (error: RequestError) => void;
  isIgnoreETag(): boolean;
  /** The headers of every response, also of those within a batch. */
  onHttpResponse(headers: Record<string, string>): void;

  /** Asked by the requestor before its first batch. */
  getOptimisticBatchEnabler(): ((key: string) => boolean | Promise<boolean>) | null | undefined;
  /** The pause that the server has asked for, if any; with an error, the model may begin one. */
  getOrCreateRetryAfterPromise(error?: Error): PromiseLike<unknown> | null | undefined;

  /** Adds messages to those of the model unless `isSilent`; answers their records. */
  reportTransitionMessages(
    messages: ServerMessage[],
    resourcePath: string,
    isSilent?: boolean,
    originalResourcePath?: string,
  ): unknown[];
  /** Replaces the messages of the entities that have been read. */
  reportStateMessages(
    resourcePath: string,
    messages: Record<string, ServerMessage[]>,
    keyPredicates?: string[],
  ): void;

  /** Other caches may have the same entity. */
  onSaved?(change: SavedChange): void;
  /** What had failed with the error has succeeded since, or nobody wants it any more. */
  takeBackError(error: Error): void;

  /** For each path as many calls of the second as of the first. */
  fireDataRequested(path: string): void;
  fireDataReceived(error: Error | undefined, path: string): void;
}
