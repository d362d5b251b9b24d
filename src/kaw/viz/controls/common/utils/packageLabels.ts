import type AnalysisObject from '../feeds/AnalysisObject.ts';
import type AbstractFilter from '../filter/AbstractFilter.ts';

/** The present names of analysis objects and of the levels of hierarchies. */
interface Labels {
  objects: Map<string, AnalysisObject>;
  levels: Map<string, string>;
}

/** Gives what is in a saved package the names that it has by now. */
const packageLabels = {
  /** The objects that stand for the levels of hierarchies count, too. */
  index(given: readonly AnalysisObject[]): Labels {
    const objects = new Map<string, AnalysisObject>();
    const levels = new Map<string, string>();
    const queue = [...given];

    for (const object of queue) {
      objects.set(object.id(), object);
      for (const level of object.hierarchyLevels() ?? []) {
        const analysis = level.analysis();
        levels.set(level.id(), level.name());
        if (analysis && !queue.includes(analysis)) {
          queue.push(analysis);
        }
      }
    }
    return { objects, levels };
  },

  renameAll(stored: readonly AnalysisObject[], { objects }: Labels): void {
    for (const object of stored) {
      const current = objects.get(object.id());
      object.name(current?.name() ?? object.name());

      for (const level of object.hierarchyLevels() ?? []) {
        const own = current?.hierarchyLevels()?.find((one) => one.id() === level.id());
        const analysis = level.analysis();
        level.name(own?.name() ?? level.name());
        if (analysis && analysis.id() === own?.analysis()?.id()) {
          analysis.name(own.analysis()!.name());
        }
      }
    }
  },

  renameFilters(filters: readonly AbstractFilter[], { objects, levels }: Labels): void {
    for (const filter of filters) {
      const { hierarchyLevelId } = filter;
      const name = hierarchyLevelId
        ? levels.get(hierarchyLevelId)
        : objects.get(filter.id())?.name();
      if (name !== undefined) {
        filter.rename(name);
      }
    }
  },
};

export default packageLabels;
