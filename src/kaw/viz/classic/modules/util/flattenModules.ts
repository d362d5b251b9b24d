import type { Module } from '../contract.ts';

export interface ModuleTree {
  /** Stands between the names of a module and its parent. */
  joiner?: string;
  rootKey: string;
  rootNode: Module;
}

/** All modules of a tree by their path, such as "root.main.plot"; parents come before their children. */
function flattenModules({ joiner = '.', rootKey, rootNode }: ModuleTree): Record<string, Module> {
  const children = Object.entries<Module>(rootNode.modules?.() ?? {}).map(([key, child]) =>
    flattenModules({ joiner, rootKey: rootKey + joiner + key, rootNode: child }),
  );
  return Object.assign({ [rootKey]: rootNode }, ...children);
}

export default flattenModules;
