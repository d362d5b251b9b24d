/**
 * A note to the user about data or an input, reported by a model or by the framework itself. Controls
 * bind to its fields through the message model.
 */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { MessageProcessor } from './MessageProcessor.ts';
import MessageType from './MessageType.ts';

/** What a message about an input says of the field, by the id of the field. */
export type MessageReferences = Record<
  string,
  { properties: Record<string, true>; fieldGroupIds?: string[] }
>;

export interface MessageSettings {
  /** A message type; servers may have words of their own. */
  type?: string;
  message?: string;
  code?: string;
  description?: string;
  /** Where a long text is. */
  descriptionUrl?: string;
  /** Names the fields that show the message. */
  additionalText?: string;
  /** The path of what the message is about, or several. */
  target?: string | string[];
  /** The same targets as the request reached them. */
  fullTarget?: string | string[];
  /** The owner of the message. */
  processor?: MessageProcessor;
  /** It tells of a technical failure, not of the data. */
  technical?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: each kind of request has details of its own
  technicalDetails?: Record<string, any>;
  /** It stays when its targets are read again. */
  persistent?: boolean;
  references?: MessageReferences;
  /** One of the framework's own messages about an input. */
  validation?: boolean;
}

export class Message extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.message.Message');
  }

  type: string;
  message: string | undefined;
  code: string | undefined;
  description: string | undefined;
  descriptionUrl: string | undefined;
  additionalText: string | undefined;
  target: string | string[] | undefined;
  aFullTargets: string[];
  declare processor: MessageProcessor | undefined;
  technical: boolean;
  technicalDetails: Record<string, unknown> | undefined;
  persistent: boolean;
  references: MessageReferences;
  validation: boolean;
  /** Ids of the controls that show the message. */
  controlIds: string[];

  constructor(settings: MessageSettings = {}) {
    super();
    this.type = settings.type ?? MessageType.None;
    this.message = settings.message;
    this.code = settings.code;
    this.description = settings.description;
    this.descriptionUrl = settings.descriptionUrl;
    this.additionalText = settings.additionalText;
    this.target = settings.target;
    this.aFullTargets = toList(settings.fullTarget);
    this.technical = !!settings.technical;
    this.technicalDetails = settings.technicalDetails;
    this.persistent = !!settings.persistent;
    this.references = settings.references ?? {};
    this.validation = !!settings.validation;
    this.controlIds = [];
    // lists of messages are compared by content, and that of a model has no end
    Object.defineProperty(this, 'processor', { value: settings.processor });
  }

  getType(): string {
    return this.type;
  }

  getMessage(): string | undefined {
    return this.message;
  }

  getCode(): string | undefined {
    return this.code;
  }

  getAdditionalText(): string | undefined {
    return this.additionalText;
  }

  setAdditionalText(additionalText: string): void {
    this.additionalText = additionalText;
  }

  getTargets(): string[] {
    return toList(this.target);
  }

  getMessageProcessor(): MessageProcessor | undefined {
    return this.processor;
  }

  getTechnical(): boolean {
    return this.technical;
  }

  getPersistent(): boolean {
    return this.persistent;
  }

  getControlIds(): string[] {
    return this.controlIds;
  }

  addControlId(controlId: string): void {
    if (!this.controlIds.includes(controlId)) {
      this.controlIds = [...this.controlIds, controlId];
    }
  }

  removeControlId(controlId: string): void {
    this.controlIds = this.controlIds.filter((id) => id !== controlId);
  }
}
export default Message;

function toList(targets: string | string[] | undefined): string[] {
  return targets === undefined || targets === null ? [] : [targets].flat();
}
