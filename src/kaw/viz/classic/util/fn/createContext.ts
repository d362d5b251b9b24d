import type { ModuleContext } from '../../modules/contract.ts';
import Manager, { type StyledManifest } from '../../style/Manager.ts';

/**
 * The context of a module within that of its parent, whose entries it takes over; one with a getter
 * stays up to date. Extras are entries of its own that a parent's entry of the same name hides.
 */
function createContext(
  manifest: StyledManifest | null | undefined,
  parent?: ModuleContext | null,
  name?: string | null,
  nodeName?: string | null,
  extras?: Readonly<Record<string, unknown>> | null,
): ModuleContext {
  const { styleManager, destroy: _, ...inherited } = Object.getOwnPropertyDescriptors(parent ?? {});
  const parentStyles: Manager = styleManager?.value ?? new Manager([]);

  const context: ModuleContext = {
    styleManager: parentStyles.child(manifest, name, nodeName),

    destroy() {
      const entries = Object.entries(Object.getOwnPropertyDescriptors(context));

      for (const [key, { value }] of entries) {
        if (value !== inherited[key]?.value && typeof value?.destroy === 'function') {
          value.destroy();
          delete context[key];
        }
      }
    },

    ...extras,
  };
  return Object.defineProperties(context, inherited);
}

export default createContext;
