import type { ClassDefinition, MethodEntry } from './types.ts';

type MethodOf<T> = {
  [Name in keyof T & string]: T[Name] extends (...args: never[]) => unknown ? Name : never;
}[keyof T & string];

interface Row<T> extends Pick<ClassDefinition, 'id' | 'supportedChartTypes'> {
  handler: new () => T;
  triggerEvent: readonly MethodEntry<NoInfer<MethodOf<T>>>[];
}

/** A row of a behaviour table whose triggers call the methods of one handler per chart. */
function classDefinition<T extends object>(row: Row<T>): ClassDefinition {
  return { ...row, handlerType: 'class' };
}

export default classDefinition;
