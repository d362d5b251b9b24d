/**
 * Brings what a service says about its data into the messages of the runtime. State messages belong to an
 * entity and are replaced when it is read again; transition messages belong to one request and stay.
 */
import Log from '../../../../../base/Log.ts';
import attempt from '../../../../../base/util/attempt.ts';
import Messaging from '../../../../core/Messaging.ts';
import { Message } from '../../../../core/message/Message.ts';
import MessageType from '../../../../core/message/MessageType.ts';
import asList from '../../../asList.ts';
import _Helper from '../lib/_Helper.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import ODataUrlParser from '../lib/ODataUrlParser.ts';
import type { ServerMessage } from '../ModelInterface.ts';
import type { ODataModel } from '../ODataModel.ts';

/** By numeric severity. */
const TYPES: Record<number, MessageType> = {
  1: MessageType.Success,
  2: MessageType.Information,
  3: MessageType.Warning,
  4: MessageType.Error,
};

export class ModelMessages {
  private readonly model: ODataModel;
  /** Those that each error has brought. */
  private readonly byError = new WeakMap<Error, Message[]>();
  /** By the path of the data that could not be read, or of the operation that has failed. */
  private readonly failures = new Map<string | undefined, RequestError>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** The cache path leads from the resource to the entity that the target is relative to. */
  create(
    message: ServerMessage,
    resourcePath?: string,
    cachePath?: string,
    originalMessage = message,
  ): Message {
    const { code, message: text, numericSeverity, technical, transition, longtextUrl } = message;
    const hasTarget = typeof message.target === 'string';
    const path = hasTarget ? resourcePath?.split('?', 1)[0] : resourcePath;
    const toAbsolute = (target: string) =>
      this.normalizeTarget(
        target.startsWith('/') ? target : `/${_Helper.buildPath(path, cachePath, target)}`,
      );

    return new Message({
      code,
      descriptionUrl:
        longtextUrl && path !== undefined
          ? _Helper.makeAbsolute(longtextUrl, this.model.sServiceUrl + path)
          : undefined,
      message: text,
      persistent: !hasTarget || !!transition,
      processor: this.model,
      target: hasTarget
        ? [message.target!, ...asList(message.additionalTargets)].map(toAbsolute)
        : '',
      technical,
      technicalDetails: _Helper.createTechnicalDetails(originalMessage),
      type: TYPES[numericSeverity ?? 0] ?? MessageType.None,
    });
  }

  /** Key predicates that mean the same become the same; what cannot be understood stays as it is. */
  normalizeTarget(target: string): string {
    if (target.includes('$uid=')) {
      return target;
    }
    let metaPath = '';
    try {
      return target
        .split('/')
        .map((segment) => {
          const [, name = '', predicate] = /^([^(]*)(\(.*)?$/s.exec(segment)!;
          metaPath = segment ? `${metaPath}/${name}` : metaPath;
          return predicate ? name + this.normalizePredicate(predicate, metaPath) : segment;
        })
        .join('/');
    } catch {
      return target;
    }
  }

  reportState(
    resourcePath: string,
    messages: Record<string, ServerMessage[]>,
    cachePaths: string[] = [''],
  ): void {
    const added = Object.entries(messages).flatMap(([path, list]) =>
      list.map((message) => this.create(message, resourcePath, path)),
    );
    const outdated = new Set<Message>();
    const entityPaths = cachePaths.map((path) => `/${_Helper.buildPath(resourcePath, path)}`);
    for (const [target, list] of Object.entries(this.model.mMessages ?? {})) {
      if (entityPaths.some((path) => _Helper.hasPathPrefix(target, path))) {
        for (const message of list.filter(({ persistent }) => !persistent)) {
          outdated.add(message);
        }
      }
    }
    if (added.length > 0 || outdated.size > 0) {
      update([...outdated], added);
    }
  }

  reportTransition(
    messages: ServerMessage[],
    resourcePath?: string,
    isSilent?: boolean,
    originalResourcePath?: string,
  ): Message[] | undefined {
    if (messages.length === 0) {
      return undefined;
    }
    const adjust = this.findAdjustment(resourcePath, originalResourcePath);
    const records = messages.map((message) => {
      const copy = { ...message, transition: true };
      adjust?.(copy);
      return this.create(copy, resourcePath, undefined, message);
    });
    if (!isSilent) {
      update([], records);
    }
    return records;
  }

  /** Logs every failure, and shows its messages once however many report it. */
  reportError(logMessage: string, component: string, error: RequestError): void {
    const { canceled, message, status } = error;
    if ((canceled as unknown) === 'noDebugLog') {
      return;
    }
    const subject = status && logMessage === message ? 'A request has failed' : logMessage;
    const details = _Helper.toLogText(error);
    if (canceled) {
      Log.debug(subject, details, component);
      return;
    }
    Log.error(subject, details, component);
    if (!error.$reported) {
      error.$reported = true;
      const messages = this.reportTransition(_Helper.extractMessages(error), error.resourcePath);
      this.byError.set(error, messages ?? []);
    }
  }

  /** What is said of it stays until the same has succeeded. */
  reportFailureOf(
    path: string | undefined,
    logMessage: string,
    component: string,
    error: RequestError,
  ): void {
    // several may have waited for the same answer
    if (!error.canceled && this.failures.get(path) !== error) {
      this.forgetFailureOf(path);
      this.failures.set(path, error);
    }
    this.model.reportError(logMessage, component, error);
  }

  forgetFailureOf(path: string | undefined): void {
    const error = this.failures.get(path);
    if (error) {
      this.failures.delete(path);
      this.takeBackError(error);
    }
  }

  /** Also what was said of the batch that had failed as a whole. */
  takeBackError(error: RequestError): void {
    const messages = [error, error.cause].flatMap((each) => this.byError.get(each) ?? []);
    update(messages, []);
  }

  /** A text may stand there escaped or not. */
  private normalizePredicate(predicate: string, metaPath: string): string {
    const keys = ODataUrlParser.parseKeyPredicate(predicate);
    const encode = (literal: string) => encodeURIComponent(decodeURIComponent(literal));
    if ('' in keys) {
      return `(${encode(keys['']!)})`;
    }

    const type = this.model.getMetaModel().getObject(`${metaPath}/`);
    const names: string[] = (type?.$Key ?? []).map((key: string | object) =>
      typeof key === 'string' ? key : Object.keys(key)[0],
    );
    if (names.length === 0 || names.some((name) => !Object.hasOwn(keys, name))) {
      throw new Error(`No key of ${metaPath}: ${predicate}`);
    }
    const pairs = names.map((name) => (names.length > 1 ? `${name}=` : '') + encode(keys[name]!));
    return `(${pairs.join(',')})`;
  }

  /** What an operation says of its binding parameter is said of the entity that it was called on. */
  private findAdjustment(
    resourcePath: string | undefined,
    originalResourcePath: string | undefined,
  ): ((message: ServerMessage) => void) | undefined {
    if (resourcePath === undefined) {
      return undefined;
    }
    const path = `/${resourcePath.split('?', 1)[0]}`;
    const metaPath = _Helper.getMetaPath(path);
    const metaModel = this.model.getMetaModel();
    if (!Array.isArray(metaModel.getObject(metaPath))) {
      return undefined;
    }
    const [overload] = metaModel.getObject(`${metaPath}/@$zt5.overload`) ?? [];
    const basePath = path.slice(0, path.lastIndexOf('/'));
    return (message) =>
      _Helper.adjustTargets(message, overload, undefined, basePath, originalResourcePath);
  }
}
export default ModelMessages;

/**
 * Whoever shows the messages may fail. The answer that has brought them must not fail with that: a refused change would
 * be lost, and an accepted one sent again.
 */
function update(outdated: Message[], added: Message[]): void {
  attempt(
    () => Messaging.updateMessages(outdated, added),
    'Messages could not be shown',
    'kaw.ui.model.odata.v4.ODataModel',
  );
}
