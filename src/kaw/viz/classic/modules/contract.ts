/** What the engine's modules and those who put them together agree on. */

import type { ModuleManifest, PropertyDefinitions } from '../manifests/types.ts';
import type Manager from '../style/Manager.ts';

/** What a module finds of its chart. Containers add to it for the modules that they hold. */
export interface ModuleContext {
  /** The styles of the module's own parts. */
  styleManager?: Manager;
  /** Ends what was made for this context; what it has of its parent goes on. */
  destroy?(): void;
  [name: string]: any;
}

/**
 * A module as its parent drives it. All but the drawing is optional, so ask for an operation before
 * you call it. Accessors read without an argument; with one they write and answer the module.
 */
export interface Module {
  /** Draws into the selection, in the way that further arguments say. */
  (selection?: any, ...how: any[]): unknown;
  /** Its name in its parent. */
  alias?: string;
  [operation: string]: any;
}

/** The registered manifest as a module finds it. */
export interface ResolvedModuleManifest extends ModuleManifest {
  /** The default values as a new tree. */
  props(_?: null): Record<string, any>;
  /**
   * A new module. It gets a context of its own within the given one, whose styles stand under the
   * class name. With true for the class name it shares the given context.
   */
  execute(
    context?: ModuleContext | null,
    className?: string | true | null,
    nodeName?: string | null,
    extras?: Readonly<Record<string, unknown>> | null,
  ): Module;
  properties?: PropertyDefinitions;
}

/** A class, or a function that answers the module. */
export type ModuleFactory =
  | (new (
      manifest: ResolvedModuleManifest,
      context: ModuleContext,
    ) => object)
  | ((manifest: ResolvedModuleManifest, context: ModuleContext) => object);
