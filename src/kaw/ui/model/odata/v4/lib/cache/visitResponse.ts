/**
 * Prepares what the server sent, in place, before it enters the cache: entities learn their keys,
 * collections their counts, and URLs become absolute. Messages in it go to the model.
 */
import type { ModelData } from '../../../../Model.ts';
import type { ServerMessage } from '../../ModelInterface.ts';
import type { _Cache } from '../_Cache.ts';
import _Helper from '../_Helper.ts';
import tidyMessage from '../helper/tidyMessage.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { OvertakingChange } from '../requestor/SavedChanges.ts';
import catchUp from './catchUp.ts';
import type { Entity, EntityList } from './types.ts';

const MESSAGES = '@com.kaw.vocabularies.Common.v1.Messages';
const MEDIA_LINK = /@(?:odata\.)?mediaReadLink$/;

/** A key predicate at the very end of a path. Within the texts of a key, "(" and "/" are encoded or quoted. */
const LAST_PREDICATE = /\((?:[^'()/]|'[^'/]*')*\)$/;

export interface Place {
  metaPath?: string;
  /** Of a single entity. */
  rootPath?: string;
  /** Of the first element, when the response is a page of the cache's own collection. */
  start?: number;
  /** Whether the cache goes on with the path under which it reported messages before. */
  keepsReportedPath?: boolean;
}

function visitResponse(cache: _Cache, response: ModelData, types: TypeMap, place: Place): void {
  const { metaPath = cache.sMetaPath, rootPath, start, keepsReportedPath } = place;
  const baseUrl = cache.oRequestor.getServiceUrl() + cache.sResourcePath;
  const missed = response && cache.oRequestor.savedChanges.findMissed(response);
  const visitor = new Visitor(cache, types, missed ?? []);

  if (start !== undefined) {
    visitor.elementKeys = [];
    const contextUrl = toAbsolute(response['@odata.context'], baseUrl);
    visitor.visitCollection(response.value, metaPath, '', contextUrl, start);
  } else if (isRecord(response)) {
    if (rootPath) {
      visitor.isRootAwaited = true;
    }
    visitor.visitEntity(response, metaPath, rootPath ?? '', baseUrl);
  }

  if (visitor.hasMessages && !cache.bSharedRequest) {
    if (!keepsReportedPath) {
      cache.sReportedMessagesPath = cache.sOriginalResourcePath;
    }
    cache.oRequestor
      .getModelInterface()
      .reportStateMessages(cache.sOriginalResourcePath, visitor.messages, visitor.elementKeys);
  }
}
export default visitResponse;

class Visitor {
  readonly messages: Record<string, ServerMessage[]> = {};
  /** Whether the server sent messages at all; an empty list takes earlier ones back. */
  hasMessages = false;
  /** The entities that the response is about; absent when it is about the whole resource. */
  elementKeys?: string[];
  isRootAwaited = false;
  private readonly cache: _Cache;
  private readonly types: TypeMap;
  /** What was saved while the response was on its way. */
  private readonly missed: OvertakingChange[];

  constructor(cache: _Cache, types: TypeMap, missed: OvertakingChange[]) {
    this.cache = cache;
    this.types = types;
    this.missed = missed;
  }

  /** The start is given for the cache's own collection. */
  visitCollection(
    collection: EntityList,
    metaPath: string,
    path: string,
    contextUrl: string,
    start?: number,
  ): void {
    const byPredicate: Record<string, Entity> = {};

    collection.forEach((element, index) => {
      if (!isRecord(element)) {
        return;
      }
      const position = (start ?? 0) + index;
      this.visitEntity(element, metaPath, path, contextUrl, position);

      const predicate = _Helper.getPrivateAnnotation<string | undefined>(element, 'predicate');
      if (predicate) {
        byPredicate[predicate] = element;
        collection.$byPredicate = byPredicate;
      }
      if (start !== undefined) {
        this.elementKeys!.push(predicate || String(position));
      }
    });
  }

  /** The position is given for an element of a collection, the path then being the collection's. */
  visitEntity(
    entity: Entity,
    metaPath: string,
    ownerPath: string,
    ownerUrl: string,
    position?: number,
  ): void {
    const contextUrl = toAbsolute(entity['@odata.context'], ownerUrl);
    this.cache.calculateKeyPredicate(entity, this.types, metaPath);
    const predicate = _Helper.getPrivateAnnotation<string | undefined>(entity, 'predicate');
    const path =
      position === undefined
        ? withPredicate(ownerPath, predicate)
        : _Helper.buildPath(ownerPath, predicate || position);

    if (this.missed.length > 0) {
      catchUp(entity, _Helper.buildPath(this.cache.sResourcePath, path), this.missed);
    }
    if (this.isRootAwaited) {
      this.isRootAwaited = false;
      this.elementKeys = [path];
    }
    const messagesPath: string | undefined = this.types[metaPath]?.[MESSAGES]?.$Path;
    this.takeMessages(entity, messagesPath, path, contextUrl);

    for (const name of Object.keys(entity)) {
      if (MEDIA_LINK.test(name)) {
        entity[name] = toAbsolute(entity[name], contextUrl);
      }
      if (name.includes('@') || name === messagesPath) {
        continue;
      }
      const value = entity[name];
      const memberMetaPath = `${metaPath}/${name}`;
      const memberPath = _Helper.buildPath(path, name);

      if (Array.isArray(value)) {
        countCollection(value, entity, name);
        const memberUrl = toAbsolute(entity[`${name}@odata.context`], contextUrl);
        // the answer of an operation that gives a list has the type of its elements
        const isAnswer = name === 'value' && path === '' && !this.types[metaPath]?.value;
        this.visitCollection(value, isAnswer ? metaPath : memberMetaPath, memberPath, memberUrl);
      } else if (isRecord(value)) {
        this.visitEntity(value, memberMetaPath, memberPath, contextUrl);
      }
    }
  }

  private takeMessages(
    entity: Entity,
    messagesPath: string | undefined,
    path: string,
    contextUrl: string,
  ): void {
    const found: unknown = messagesPath && _Helper.drillDown(entity, messagesPath);
    if (found === undefined) {
      return;
    }

    this.hasMessages = true;
    // what is no message must not fail an answer, which may be that to a change
    const messages: ServerMessage[] = Array.isArray(found) ? found.filter(isRecord) : [];
    if (messages.length > 0) {
      this.cache.checkSharedRequest();
      this.messages[path] = messages;
      for (const message of messages) {
        tidyMessage(message);
        if (message.longtextUrl) {
          message.longtextUrl = _Helper.makeAbsolute(message.longtextUrl, contextUrl);
        }
      }
    }
  }
}

function isRecord(value: unknown): value is Entity {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A missing URL leaves that of the owner in force. */
function toAbsolute(url: string | undefined, baseUrl: string): string {
  return url ? _Helper.makeAbsolute(url, baseUrl) : baseUrl;
}

/** An entity that has just been created was asked for by the predicate of the client. */
function withPredicate(path: string, predicate: string | undefined): string {
  return predicate ? path.replace(LAST_PREDICATE, () => predicate) : path;
}

function countCollection(collection: EntityList, owner: Entity, name: string): void {
  const count = Number.parseInt(owner[`${name}@odata.count`], 10);
  collection.$created = 0;
  if (count >= 0) {
    collection.$count = count;
  } else {
    collection.$count = owner[`${name}@odata.nextLink`] ? undefined : collection.length;
  }
}
