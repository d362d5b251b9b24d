import type { Module } from '../contract.ts';

/** All modules of a chart by their paths. A place can hold several of a kind. */
export type ModuleMap = Record<string, Module | Module[]>;

export interface ModuleTree {
  /** Stands between the names of a module and its parent. */
  joiner?: string;
  rootKey: string;
  rootNode: Module | Module[];
}

/**
 * All modules of a tree by their path, such as "root.main.plot"; parents come before their children. A
 * place that holds several is a list, with the children of each below "root.main.plot[0]".
 */
function flattenModules({ joiner = '.', rootKey, rootNode }: ModuleTree): ModuleMap {
  const places: [string, Module][] = Array.isArray(rootNode)
    ? rootNode.map((node, index) => [`${rootKey}[${index}]`, node])
    : [[rootKey, rootNode]];
  const children = places.flatMap(([path, node]) =>
    Object.entries(node?.modules?.() ?? {}).map(([key, child]) =>
      flattenModules({ joiner, rootKey: path + joiner + key, rootNode: child }),
    ),
  );
  return Object.assign({ [rootKey]: rootNode }, ...children);
}

export default flattenModules;
