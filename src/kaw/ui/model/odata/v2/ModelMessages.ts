/** The messages of a model's service. */
import Log from '../../../../base/Log.ts';
import type { Message } from '../../../core/message/Message.ts';
import { ODataMessageParser } from '../ODataMessageParser.ts';
import type { Entity, KeySet } from './entities/EntityStore.ts';
import type { WireAnswer } from './messages/types.ts';
import type { ODataModel } from './ODataModel.ts';
import type { RequestRecord } from './requests/types.ts';

/**
 * Hands each answer to one parser, which is made with the first answer, and looks up messages in
 * the model's `mMessages`, which this class only reads.
 */
export class ModelMessages {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Trouble with messages is no reason to fail a request. */
  read(
    response: WireAnswer,
    request: RequestRecord,
    readKeys: KeySet = {},
    changedKeys: KeySet = {},
  ): void {
    const { model } = this;
    try {
      // The parser takes over the flag for technical messages as it is now; later changes reach it
      // through `persistTechnical`.
      model.oMessageParser ??= new ODataMessageParser(
        model.sServiceUrl,
        model.oMetadata,
        !!model.bPersistTechnicalMessages,
      ).setProcessor(model) as ODataMessageParser;
      model.oMessageParser.parse(
        response,
        request,
        readKeys,
        changedKeys,
        model.bIsMessageScopeSupported,
      );
    } catch (error) {
      Log.error(`Error parsing OData messages: ${error}`, undefined, model._getLogComponent());
    }
  }

  persistTechnical(persists?: boolean): void {
    const { model } = this;
    const value = !!persists;
    if (model.bPersistTechnicalMessages === value) {
      return;
    }
    // Undefined means that nobody has decided yet, so the first setting is silent and only a
    // reversal is logged.
    if (model.bPersistTechnicalMessages !== undefined) {
      Log.warning(
        `The flag whether technical messages should always be treated as persistent has been overwritten to ${value}`,
        undefined,
        model._getLogComponent(),
      );
    }
    model.bPersistTechnicalMessages = value;
    // Before the first answer there is no parser to tell; it gets the value when `read` makes it.
    model.oMessageParser?._setPersistTechnicalMessages(value);
  }

  /** Those about anything at or below the path, on whatever way it was reached. */
  findBelow(path: string): Message[] {
    // The full targets keep the way on which an entity was reached, so a message can match by that
    // even if its own target names the entity directly.
    return this.getAll().filter((message) =>
      [...message.getTargets(), ...message.aFullTargets].some((target) => target.startsWith(path)),
    );
  }

  /** Those about an entity, given by its key, its path or its data, or about anything in it. */
  findByEntity(subject: string | Entity): Message[] {
    const { model } = this;
    const key = typeof subject === 'string' ? subject.replace(/^\//, '') : model._getKey(subject);
    // The slash after the key keeps out targets whose first segment merely begins with the same
    // characters.
    const isMeant = (target: string) => target === `/${key}` || target.startsWith(`/${key}/`);
    return this.getAll().filter((message) => message.getTargets().some(isMeant));
  }

  private getAll(): Message[] {
    // A message that is listed under several keys is the same object each time, and the set lets
    // it count once.
    return [...new Set(Object.values(this.model.mMessages ?? {}).flat())];
  }
}
export default ModelMessages;
