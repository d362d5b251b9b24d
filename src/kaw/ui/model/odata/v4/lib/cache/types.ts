/** The shapes of cached data, as caches, bindings and contexts see them. */

import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache } from '../_Cache.ts';
import type { _Requestor as Requestor } from '../_Requestor.ts';
import type { ChangeListener, ChangeListeners } from '../helper/changes.ts';
import type { Entity } from '../helper/predicates.ts';

export type { ChangeListener, ChangeListeners, Entity, Requestor };

/** Remembers where a deleted element was, so that it can return when its deletion fails. */
export interface Deletion {
  /** Whether the client had created the element. */
  created: boolean;
  /** Absent for a deletion on the client alone. */
  groupId?: string;
  predicate: string;
  /** Absent for an element that was not in the list, or when the list has been read anew. */
  index?: number;
}

/** A list of entities that knows them by key predicate; the created ones come first. */
export interface EntityList extends Array<ModelData> {
  /** Those that are not in the list count too, if they are kept alive or being deleted. */
  $byPredicate?: Record<string, Entity>;
  /** How many there are on the server and among the active created ones; absent while unknown. */
  $count?: number;
  /** How many created elements there are. */
  $created?: number;
  /** In the order of their indexes, those without index first. */
  $deleted?: Deletion[];
  /** The list in the body of the POST that is to create the elements, or what makes it. */
  $postBodyCollection?: Entity[] | (() => void);
  /** Set when the list came back with a created entity, and a binding may take it over. */
  $transfer?: boolean;
  /** The reading of an open range behind the end of the list. */
  $tail?: SyncPromise<unknown>;
}

/** Is to be added to a collection as soon as that has been read. */
export interface AwaitedCreation {
  /** Of the collection. */
  path: string;
  /** What the user enters meanwhile goes along with it. */
  enter(change: Entity): void;
  add(target: _Cache): void;
  giveUp(error: Error): void;
}

/** A PATCH or DELETE that waits to be sent, or for its answer. */
export interface ChangeRequest extends PromiseLike<unknown> {
  /** Tells whether the entity survives a refresh of its list; a DELETE has no such test. */
  $isKeepAlive?: () => boolean;
  /** Gives up a request that the requestor has not got yet. */
  $withdraw?: () => void;
}

/** Settles when no request counts as pending any more. */
export interface PendingRequests extends SyncPromise<void> {
  $count: number;
  $resolve: () => void;
}
