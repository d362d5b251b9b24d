/*
 * Carries out the attribute and event dependencies that a chart type declares between its modules.
 * connectionsOf turns one declaration into the module pairs it stands for; connect uses them to
 * copy values and register listeners, and disconnect to remove the listeners. Listener names are
 * not stored but computed again from the module map, so disconnect needs a map that yields the
 * same pairs in the same order as at connect.
 */
import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';
import type { AttributeDependency, EventDependency, VizManifest } from '../manifests/types.ts';
import type { Module } from '../modules/contract.ts';
import operationsOf from '../modules/operationsOf.ts';
import type { ModuleMap } from '../modules/util/flattenModules.ts';
import modulePaths from './modulePaths.ts';

interface Connection {
  source: Module | undefined;
  target: Module | undefined;
  sourcePath: string;
  /** Under which name the target listens at the source. */
  name: string;
}

/** Joins the modules of a chart as its type says. */
export class Wiring {
  private readonly _attributes: AttributeDependency[];
  private readonly _events: EventDependency[];

  constructor({ attributes, events }: NonNullable<VizManifest['dependencies']> = {}) {
    this._attributes = (attributes ?? []).filter((dependency) => dependency !== null);
    this._events = (events ?? []).filter((dependency) => dependency !== null);
  }

  /** Hands present values on, and has modules listen to each other. It can be done again at any time. */
  connect(modules: ModuleMap): void {
    // Values go first, so these writes happen before this call has registered its listeners.
    for (const dependency of this._attributes) {
      for (const { source, target } of connectionsOf(modules, dependency)) {
        const read = operationsOf(source)[dependency.source];
        const write = operationsOf(target)[dependency.target];

        if (!read || !write) {
          FunctionUtils.error('dependency configuration error');
        }
        write.call(target, read.call(source));
      }
    }
    for (const dependency of this._events) {
      for (const connection of connectionsOf(modules, dependency)) {
        listen(connection, dependency);
      }
    }
  }

  disconnect(modules: ModuleMap): void {
    for (const dependency of this._events) {
      for (const { source, name } of connectionsOf(modules, dependency)) {
        // Null in place of a listener takes off the one under that name; sources without a
        // dispatch are passed over.
        source?.dispatch?.()?.on(name, null);
      }
    }
  }
}

/**
 * Either end can be undefined, since a path is resolved even when no module stands at it.
 */
function listen({ source, target, sourcePath, name }: Connection, { listener }: EventDependency) {
  if (!source || !target) {
    return FunctionUtils.error('dependency configuration error: source or target does not exist!');
  }
  const operation = operationsOf(target)[listener];
  if (!operation) {
    return FunctionUtils.error('dependency configuration error');
  }
  const events = source.dispatch?.();
  if (!events) {
    return FunctionUtils.error(
      `dependency configuration error:${sourcePath} does not support event!`,
    );
  }
  events.on(name, operation);
}

/**
 * If "root.plot" is a list of two and the target is "root.legend", the pairs are plot[0] and
 * plot[1] with the legend, and the names end in "root.legend.0" and "root.legend.1". Attribute
 * dependencies may lack a type; connect ignores their names.
 */
function connectionsOf(
  modules: ModuleMap,
  dependency: AttributeDependency | EventDependency,
): Connection[] {
  const present = modulePaths.expand(modules);
  const type = 'type' in dependency ? dependency.type : '';

  return modulePaths.pairsOf(modules, dependency).map(([sourcePath, targetPath], position) => ({
    source: present[sourcePath],
    target: present[targetPath],
    sourcePath,
    name: `${type}.${targetPath}.${position}`,
  }));
}

export default Wiring;
