import Base from '../../../elements/common/Base.ts';
import type { Operation } from '../../../modules/operationsOf.ts';

/**
 * The base of what answers the input on a chart. Handlers say what to do by the key of a trigger, and
 * decorations are what they can ask the chart's modules for, by name.
 */
export class BaseBehavior extends Base {
  _decorations: Record<string, Operation[]> = {};
  _triggerHandlers: Record<string, Operation[]> = {};

  /** Is called after every drawing. */
  initialize(): void {}

  registerDecorations(): void {}

  registerTriggerHandlers(): void {}

  getTriggerHandler(key: string): Operation[] | undefined {
    return this._triggerHandlers[key];
  }

  /** Nothing happens where nobody answers. */
  runDecoration(name?: string, ...given: unknown[]): void {
    for (const decoration of this._decorations[name ?? ''] ?? []) {
      decoration(...given);
    }
  }

  protected _addDecorations(decorations: Readonly<Record<string, Operation>>): void {
    add(this._decorations, decorations);
  }

  protected _addTriggerHandlers(handlers: Readonly<Record<string, Operation>>): void {
    add(this._triggerHandlers, handlers);
  }
}

function add(lists: Record<string, Operation[]>, more: Readonly<Record<string, Operation>>): void {
  for (const [name, operation] of Object.entries(more)) {
    lists[name] = [...(lists[name] ?? []), operation];
  }
}

export default BaseBehavior;
