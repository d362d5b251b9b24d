import type { Module } from './contract.ts';

/** What it takes and answers, who looks it up knows. */
// biome-ignore lint/suspicious/noExplicitAny: what it is, its caller knows
export type Operation = (...given: any[]) => any;

type Operations = Readonly<Record<string, Operation | undefined>>;

/** The operations of a module by names that are not known here, such as those that a manifest gives. */
function operationsOf(module: Module | undefined): Operations {
  return (module ?? {}) as Operations;
}

export default operationsOf;
