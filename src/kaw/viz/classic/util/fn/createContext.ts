import type { ModuleContext } from '../../modules/contract.ts';
import Manager, { type StyledManifest } from '../../style/Manager.ts';

/**
 * The context of a module within that of its parent, whose entries it takes over. Extras are entries
 * of its own that a parent's entry of the same name hides.
 */
function createContext(
  manifest: StyledManifest | null | undefined,
  parent?: ModuleContext | null,
  name?: string | null,
  nodeName?: string | null,
  extras?: Readonly<Record<string, unknown>> | null,
): ModuleContext {
  const { styleManager = new Manager([]), destroy: _, ...inherited } = parent ?? {};

  const context: ModuleContext = {
    styleManager: styleManager.child(manifest, name, nodeName),

    destroy() {
      for (const [key, value] of Object.entries(context)) {
        if (value !== inherited[key] && typeof value?.destroy === 'function') {
          value.destroy();
          delete context[key];
        }
      }
    },

    ...extras,
    ...inherited,
  };
  return context;
}

export default createContext;
