import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';
import type { Module } from '../modules/contract.ts';
import type { ModuleMap } from '../modules/util/flattenModules.ts';

interface Dependency {
  sourceModule: string;
  targetModule: string;
}

/** Finds the modules of a chart by their paths, such as "root.main.plot" or "root.main.plot[1].xAxis". */
const modulePaths = {
  /** With an entry for each module of a list, under the path with its index. */
  expand(modules: ModuleMap): Record<string, Module> {
    const entries = Object.entries(modules).flatMap(([path, module]) =>
      Array.isArray(module)
        ? module.map((one, index): [string, Module] => [`${path}[${index}]`, one])
        : [[path, module] as [string, Module]],
    );
    return Object.fromEntries(entries);
  },

  /** The paths of the modules for which a path stands. */
  resolve(modules: ModuleMap, path: string): string[] {
    return path.split('.').reduce<string[]>((prefixes, segment, depth) => {
      const candidates = depth === 0 ? [segment] : prefixes.map((prefix) => `${prefix}.${segment}`);

      return candidates.flatMap((candidate) => {
        const present = modules[candidate];
        return Array.isArray(present)
          ? present.flatMap((module, index) =>
              module === undefined ? [] : `${candidate}[${index}]`,
            )
          : candidate;
      });
    }, []);
  },

  /** Source and target of each dependency for which this one stands. Two lists are joined in pairs. */
  pairsOf(modules: ModuleMap, { sourceModule, targetModule }: Dependency): [string, string][] {
    const sources = modulePaths.resolve(modules, sourceModule);
    const targets = modulePaths.resolve(modules, targetModule);

    if (sources.length > 1 && targets.length > 1) {
      if (sources.length !== targets.length) {
        FunctionUtils.error(`Error on resolving dependency:${sourceModule},${targetModule}`);
      }
      return sources.map((source, index) => [source, targets[index]]);
    }
    return sources.flatMap((source) => targets.map((target): [string, string] => [source, target]));
  },
};

export default modulePaths;
