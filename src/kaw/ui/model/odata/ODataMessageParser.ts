/**
 * Reads the messages in the answers of an OData V2 service, and keeps the runtime's messages in step:
 * what an answer says of an entity takes the place of what was said of it before.
 */
import Log from '../../../base/Log.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Message } from '../../core/message/Message.ts';
import { MessageParser } from '../../core/message/MessageParser.ts';
import isRefusal from './isRefusal.ts';
import { ODataMetadata } from './ODataMetadata.ts';
import { ServerMessages } from './v2/messages/ServerMessages.ts';
import TargetPaths from './v2/messages/TargetPaths.ts';
import type { RequestInfo, WireAnswer } from './v2/messages/types.ts';
import type { ODataModel } from './v2/ODataModel.ts';
import type { RequestRecord } from './v2/requests/types.ts';
import findHeader from './v2/wire/findHeader.ts';

type KeySet = Record<string, true>;

const COMPONENT = 'kaw.ui.model.odata.ODataMessageParser';
const BATCH: ReadonlySet<string> = new Set(['$batch']);

export class ODataMessageParser extends MessageParser {
  static {
    declareClass(this, COMPONENT);
  }

  declare _processor: ODataModel | null;

  _serviceUrl: string;
  _metadata: ODataMetadata;
  _bPersistTechnicalMessages: boolean;
  /** The server's messages that are shown now. */
  _lastMessages: Message[] = [];

  private readonly _reader = new ServerMessages(this);
  /** The changes that were under way when a message came: without batches, the others of the same save. */
  private readonly _companions = new WeakMap<Message, RequestRecord[]>();
  /** What has been answered with a message. */
  private readonly _requests = new WeakMap<Message, RequestRecord>();

  constructor(serviceUrl: string, metadata: ODataMetadata, persistsTechnicalMessages = false) {
    super();
    this._serviceUrl = serviceUrl;
    this._metadata = metadata;
    this._bPersistTechnicalMessages = persistsTechnicalMessages;
  }

  _setPersistTechnicalMessages(persists: boolean): void {
    this._bPersistTechnicalMessages = persists;
  }

  getHeaderField(): string {
    return 'kaw-messages';
  }

  /** The keys name the entities that the request has read and changed. */
  override parse(
    response: WireAnswer,
    request: RequestRecord,
    readKeys: KeySet = {},
    changedKeys: KeySet = {},
    isScopeSupported = false,
  ): void {
    const { statusCode } = response;
    const isRead = request.method === 'GET';
    if (isRead && statusCode === 204) {
      return;
    }

    const info: RequestInfo = { request, response, url: request.requestUri };
    let messages: Message[];
    if (response.problem) {
      messages = isRefusal(statusCode, response.body ?? '')
        ? this.readBody(info)
        : [this._reader.createGeneric(info)];
      Log.error(`${response.problem}: ${describe(info)}`, undefined, COMPONENT);
    } else if (statusCode >= 200 && statusCode < 300) {
      messages = this._reader.readHeader(info);
    } else if (statusCode >= 400 && statusCode < 600) {
      messages = this.readBody(info);
      logFailure(info, messages);
    } else {
      messages = [this._reader.createGeneric(info)];
      Log.error(
        `Request failed with unsupported status code ${statusCode}: ${describe(info)}`,
        undefined,
        COMPONENT,
      );
    }
    if (!isRead || statusCode !== 424) {
      this._propagateMessages(messages, info, readKeys, changedKeys, !isScopeSupported);
    }
  }

  _createMessage(...args: Parameters<ServerMessages['create']>): Message {
    return this._reader.create(...args);
  }

  _getBodyMessages(...args: Parameters<ServerMessages['joinDetails']>): Message[] {
    return this._reader.joinDetails(...args);
  }

  /** The targets about which an answer says everything that there is to say. */
  _getAffectedTargets(
    messages: Message[],
    { request, url }: RequestInfo,
    readKeys: KeySet,
    changedKeys: KeySet,
  ): Set<string> {
    const affected = new Set(['', ...Object.keys(readKeys), ...Object.keys(changedKeys)]);
    if (request.created && request.key) {
      affected.add(request.key);
    }
    const path = TargetPaths.withoutService(withoutQuery(url), this._serviceUrl);
    const entitySet = this._metadata._getEntitySetByPath(path);
    // neither a count nor one entity says anything of the others: that a list could not be read holds on
    const isOfOne = request.method === 'GET' && !this._metadata._isCollection(path);
    if (entitySet && !isOfOne && !path.endsWith('/$count')) {
      affected.add(entitySet.name);
    }
    for (const target of messages.flatMap((message) => message.getTargets()).filter(Boolean)) {
      const normalized = withoutSlash(target);
      affected.add(normalized);
      const slash = normalized.lastIndexOf('/');
      if (slash > 0) {
        affected.add(normalized.slice(0, slash));
      }
    }
    return affected;
  }

  /** Lets go of what the answer has overtaken, and shows what it brings. */
  _propagateMessages(
    messages: Message[],
    info: RequestInfo,
    readKeys: KeySet,
    changedKeys: KeySet,
    isSimpleLifecycle: boolean,
  ): void {
    const { request, response } = info;
    let kept = this._lastMessages;

    if (findHeader(this.getHeaderField(), request.headers) === 'transientOnly') {
      if (messages.some((message) => !message.getPersistent() && !message.getTechnical())) {
        Log.error(
          'Unexpected non-persistent message in response, but requested only transition messages',
          undefined,
          COMPONENT,
        );
      }
    } else {
      const affected = this._getAffectedTargets(messages, info, readKeys, changedKeys);
      const isSuccess =
        !response.problem && response.statusCode >= 200 && response.statusCode < 300;
      const isFound = isSuccess && request.method === 'GET';
      const accepted = new Set(isSuccess ? Object.keys(changedKeys) : []);
      // what was wrong with a change is over when the server accepts another one
      const isOver = (message: Message) =>
        (message.getTechnical() &&
          (isAbout(message, accepted) ||
            (accepted.size > 0 && this.isOfDeleted(message, request)) ||
            (isSuccess && isAbout(message, BATCH) && this.isNothingLeft(accepted)))) ||
        (!message.getPersistent() &&
          (isSuccess || isSimpleLifecycle || message.getTechnical()) &&
          (isAbout(message, affected) ||
            isBelow(message, request, readKeys) ||
            isOfFailure(message, request)));
      kept = this._lastMessages.filter(
        (message) => !isOver(message) || (isFound && this.isOfOpenChange(message)),
      );
    }

    const removed = this._lastMessages.filter((message) => !kept.includes(message));
    this._lastMessages = [...kept, ...messages];
    const companions = this._processor?._parts.inFlight.getChanges() ?? [];
    for (const message of messages) {
      this._companions.set(message, companions);
      this._requests.set(message, request);
    }
    this._processor?.fireMessageChange({ oldMessages: removed, newMessages: messages });
  }

  /** What has failed as a whole may have held changes, which are to be told of until they are saved. */
  private isNothingLeft(accepted: Set<string>): boolean {
    return accepted.size > 0 || !this._processor?.hasPendingChanges();
  }

  /** That the entity has been read puts nothing right: without batches, that follows when the same save changes others. */
  private isOfOpenChange(message: Message): boolean {
    const key = message.getTechnical() && this._requests.get(message)?.key;
    return !!key && !!this._processor?.mChangedEntities[key];
  }

  /** Nobody can put right what was wrong with a change of an entity that others have deleted. The next save ends it. */
  private isOfDeleted(message: Message, request: RequestRecord): boolean {
    const [key] = withoutSlash(message.getTargets()[0] ?? '').split('/');
    const isOfSameSave = this._companions.get(message)?.includes(request);
    return !isOfSameSave && !!this._processor?._parts.store.isRemoved(key);
  }

  private readBody(info: RequestInfo): Message[] {
    try {
      return this._reader.readBody(info);
    } catch (error) {
      Log.debug('Failed to parse error messages from the response body', error, COMPONENT);
      return [this._reader.createGeneric(info)];
    }
  }
}
export default ODataMessageParser;

/** "/Products(1)/Name" is about the entity "Products(1)". */
function isAbout(message: Message, affected: ReadonlySet<string>): boolean {
  const targets = message.getTargets();
  return (targets.length ? targets : ['']).some((target) => {
    const normalized = withoutSlash(target);
    const end = normalized.lastIndexOf(')/');
    return affected.has(end < 0 ? normalized : normalized.slice(0, end + 1));
  });
}

/** Whether a request for a whole object has passed by the message's target. */
function isBelow(message: Message, request: RequestRecord, readKeys: KeySet): boolean {
  const { deepPath, entityTypes, functionMetadata, key, updateAggregatedMessages } = request;
  // with a new entity go those that were made below it
  const isCreation = !!key && !!entityTypes;
  if (!(updateAggregatedMessages || isCreation) || !deepPath) {
    return false;
  }
  const starts = ODataMetadata._returnsCollection(functionMetadata)
    ? Object.keys(readKeys).map((key) => deepPath + key.slice(key.indexOf('(')))
    : [deepPath];
  return message.aFullTargets.some((target) => starts.some((start) => target.startsWith(start)));
}

/** Whether the message tells that the same was asked for before, and failed. */
function isOfFailure(message: Message, { deepPath = '' }: RequestRecord): boolean {
  return message.getTechnical() && message.aFullTargets.includes(deepPath);
}

function withoutSlash(target: string): string {
  return target.replace(/^\//, '');
}

/** The URL's query can hold what nobody else should read. */
function describe({ request, url }: RequestInfo): string {
  return `${request.method} ${withoutQuery(url)}`;
}

/** What the service says in its answer is for the user, and not for the log. */
function logFailure(info: RequestInfo, messages: Message[]): void {
  Log.error(
    `Request failed with status code ${info.response.statusCode}: ${describe(info)}`,
    messages.length ? undefined : 'Another request in the same change set failed',
    COMPONENT,
  );
}
