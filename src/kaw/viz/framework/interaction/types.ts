/** The rows of a behaviour table: which handler runs when an event happens on what, in which charts. */

import type Behavior from './Behavior.ts';
import type { EventName, LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';

/** One name or several. */
export type Names = string | readonly string[];

export interface TriggerHooks {
  onAfterRegistered?: ((this: Behavior) => void) | null;
  onBeforeUnregistered?: ((this: Behavior) => void) | null;
}

/** When a handler runs. Targets are CSS classes, chart types are chart ids; "*" or nothing is all. */
export interface TriggerEntry extends TriggerHooks {
  name: EventName;
  targets?: Names | null;
  excludeTargets?: Names | null;
  supportedChartTypes?: Names | null;
  /** The chart events that the handler may fire. It only informs the reader. */
  declaredEvents?: readonly string[];
  /** It runs before the chart's own handling and displaces none; its handler answers false to skip that. */
  isLeading?: boolean;
}

export interface MethodEntry<Method extends string = string> extends TriggerEntry {
  method: Method;
}

/** An entry as an action keeps it. Null stands for a value that names nothing. */
export interface Trigger extends Required<TriggerHooks> {
  name: EventName;
  targets: '*' | readonly string[] | null;
  excludeTargets: readonly string[] | null;
  supportedChartTypes: '*' | readonly string[] | null;
  /** In the action of a class: the handler's method. */
  method?: string;
  isLeading?: boolean;
}

export interface FunctionDefinition {
  id: string;
  handlerType?: undefined;
  triggerEvent?: TriggerEntry;
  /** It may ask for the event that its trigger names. */
  handler?(event: LogicalEvent, service: InteractionService, id: string): unknown;
  /** Runs before the action leaves a behaviour. */
  destroy?(): void;
}

export type Handler = NonNullable<FunctionDefinition['handler']>;

/** Written with `classDefinition`, which has the compiler check the methods. */
export interface ClassDefinition {
  id: string;
  handlerType: 'class';
  triggerEvent: readonly MethodEntry[];
  /** A class, of which each chart gets an instance, or an object with the methods. */
  handler: object;
  /** For the entries that name none. */
  supportedChartTypes?: readonly string[];
}

export type BehaviorDefinition = FunctionDefinition | ClassDefinition;
export type BehaviorTable = readonly BehaviorDefinition[];
