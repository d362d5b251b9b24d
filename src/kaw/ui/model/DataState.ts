/**
 * What a binding knows of its value and its messages, and what of it has changed since the last
 * report.
 */
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Message } from '../core/message/Message.ts';

interface State {
  /** The value of the binding, converted by the model. */
  value: unknown;
  /** The value as the model holds it. */
  originalValue: unknown;
  /** The last input that could not be parsed or was not valid. */
  invalidValue: unknown;
  /** Messages about the control's property. */
  controlMessages: Message[];
  /** Messages that the model holds for the binding's path. */
  modelMessages: Message[];
}

export type DataStateChanges = Partial<Record<keyof State | 'messages', boolean>>;

const NO_MESSAGES: Message[] = [];

const INITIAL_STATE: State = {
  value: undefined,
  originalValue: undefined,
  invalidValue: undefined,
  controlMessages: NO_MESSAGES,
  modelMessages: NO_MESSAGES,
};

export class DataState extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.DataState');
  }

  readonly _state: State = { ...INITIAL_STATE };
  _changes: DataStateChanges = {};

  /** Back to the start; what was set until now counts as changed. */
  reset(): void {
    this._set(INITIAL_STATE);
  }

  /** Whether something has changed since the flag was cleared, which `false` does. */
  changed(changed?: false): boolean {
    if (changed === false) {
      this._changes = {};
    }
    return Object.keys(this._changes).length > 0;
  }

  /** The names of what has changed, and `messages` when messages of either kind have. */
  getChanges(): DataStateChanges {
    return { ...this._changes };
  }

  getValue(): unknown {
    return this._state.value;
  }

  setValue(value: unknown): void {
    this._set({ value });
  }

  getOriginalValue(): unknown {
    return this._state.originalValue;
  }

  setOriginalValue(originalValue: unknown): void {
    this._set({ originalValue });
  }

  getInvalidValue(): unknown {
    return this._state.invalidValue;
  }

  setInvalidValue(invalidValue: unknown): void {
    this._set({ invalidValue });
  }

  getControlMessages(): Message[] {
    return this._state.controlMessages;
  }

  setControlMessages(controlMessages: Message[] = NO_MESSAGES): void {
    this._set({ controlMessages });
  }

  getModelMessages(): Message[] {
    return this._state.modelMessages;
  }

  setModelMessages(modelMessages: Message[] = NO_MESSAGES): void {
    this._set({ modelMessages });
  }

  /** The messages that the control shows, those about its own input first. */
  getMessages(): Message[] {
    return [...this._state.controlMessages, ...this._state.modelMessages];
  }

  getAllMessages(): Message[] {
    return this.getMessages();
  }

  _set(state: Partial<State>): void {
    for (const name of Object.keys(state) as (keyof State)[]) {
      if (!isSame(this._state[name], state[name])) {
        this._changes[name] = true;
        if (name === 'controlMessages' || name === 'modelMessages') {
          this._changes.messages = true;
        }
      }
    }
    Object.assign(this._state, state);
  }
}
export default DataState;

/** Lists of messages are the same when they hold the same messages. */
function isSame(a: unknown, b: unknown): boolean {
  return (
    Object.is(a, b) ||
    (Array.isArray(a) &&
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((entry, index) => entry === b[index]))
  );
}
