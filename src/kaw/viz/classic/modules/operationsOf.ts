import type { Module } from './contract.ts';

type Operations = Readonly<Record<string, ((...given: any[]) => any) | undefined>>;

/** The operations of a module by names that are not known here, such as those that a manifest gives. */
function operationsOf(module: Module | undefined): Operations {
  return (module ?? {}) as Operations;
}

export default operationsOf;
