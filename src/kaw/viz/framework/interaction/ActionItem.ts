import type InteractionService from './InteractionService.ts';

/** All handlers of one routing share the record: what one writes into its data, the next sees. */
export interface LogicalEvent {
  name: string;
  data: Record<string, any>;
  /** Only the entries for all chart types run. Handlers do not see the flag. */
  useDefault?: boolean;
}

export type Handler = (event: LogicalEvent, service: InteractionService, id: string) => unknown;

/** When a handler runs. Targets are CSS classes; "*" or nothing stands for all. */
export interface TriggerEntry {
  name: string;
  targets?: string | readonly string[] | null;
  excludeTargets?: string | readonly string[] | null;
  supportedChartTypes?: string | readonly string[] | null;
  /** In a definition of the type "class": the handler's method. */
  method?: string;
  onAfterRegistered?(): void;
  onBeforeUnregistered?(): void;
}

export interface FunctionDefinition {
  id: string;
  handlerType?: undefined;
  triggerEvent?: TriggerEntry;
  handler?: Handler;
  /** Runs before the action leaves a behaviour. */
  destroy?(): void;
}

export interface ClassDefinition {
  id: string;
  handlerType: 'class';
  triggerEvent: readonly TriggerEntry[];
  /** A class, of which each behaviour gets an instance, or an object with the methods. */
  handler: object;
  /** For the entries that name none. */
  supportedChartTypes?: readonly string[];
}

export type BehaviorDefinition = FunctionDefinition | ClassDefinition;

export interface Route {
  trigger: TriggerEntry;
  run(event: LogicalEvent, service: InteractionService): unknown;
}

/** One action of a behaviour: its triggers, each with what it runs. */
export class ActionItem {
  readonly routes: readonly Route[];
  private readonly _definition: BehaviorDefinition;

  /** Throws a text for a definition of the type "class" that is not complete. */
  constructor(definition: BehaviorDefinition) {
    this._definition = { ...definition };
    this.routes =
      definition.handlerType === 'class' ? classRoutes(definition) : functionRoutes(definition);
  }

  /** The copy of a class's action has a handler instance of its own. */
  clone(): ActionItem {
    return new ActionItem(this._definition);
  }
}

function functionRoutes({ id, triggerEvent, handler, destroy }: FunctionDefinition): Route[] {
  if (!triggerEvent) {
    return [];
  }
  return [
    {
      trigger: { ...triggerEvent, ...(destroy && { onBeforeUnregistered: destroy }) },
      run: (event, service) => (typeof handler === 'function' ? handler(event, service, id) : null),
    },
  ];
}

function classRoutes(definition: ClassDefinition): Route[] {
  requireMembers(definition, 'id', 'handler', 'triggerEvent');
  const { handler, triggerEvent, supportedChartTypes } = definition;
  if (!Array.isArray(triggerEvent)) {
    throw 'triggerEvent must be an array.';
  }
  for (const entry of triggerEvent) {
    requireMembers(entry, 'name', 'method');
  }

  const methods = typeof handler === 'function' ? Reflect.construct(handler, []) : handler;
  return triggerEvent.map((entry) => ({
    trigger: { supportedChartTypes, ...entry },
    run: (event, service) => methods[entry.method](event, service),
  }));
}

function requireMembers<T>(record: T, ...names: (keyof T & string)[]): void {
  const missing = names.find((name) => record[name] === null || record[name] === undefined);
  if (missing) {
    throw `${missing} must be defined.`;
  }
}

export default ActionItem;
