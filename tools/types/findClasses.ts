import type { ManagedMetadata } from '../../src/kaw/ui/base/ManagedMetadata.ts';
import type { SourceFile } from '../modules.ts';

/** Managed classes by their registered names, which are the names of their modules with dots. */
export type Classes = Map<string, ManagedMetadata>;

/** An app's own library. Classes that stand on it exist only where the app is. */
const APP_LIBRARY = 'kaw/suite/ui/microchart/';

/** Runs the modules, on a runtime that has been started, and answers those that are managed classes. */
export function findClasses(modules: SourceFile[]): Classes {
  const Managed = kaw.ui.requireSync<typeof ManagedMetadata>('kaw/ui/base/ManagedMetadata');
  const found: Classes = new Map();
  const misnamed = new Map<string, string>();

  for (const { name: module } of modules) {
    try {
      const metadata = kaw.ui.requireSync<{ getMetadata?(): unknown }>(module)?.getMetadata?.();
      if (!(metadata instanceof Managed)) {
        continue;
      }
      const name = metadata.getName();
      if (name === module.replaceAll('/', '.')) {
        found.set(name, metadata);
      } else {
        misnamed.set(name, module);
      }
    } catch (error) {
      const { message } = error as Error;
      if (!message.includes(APP_LIBRARY)) {
        console.warn(`src/${module}.ts is left out: ${message}`);
      }
    }
  }

  // a module may be a second name of a class, but one has to be the first
  for (const [name, module] of misnamed) {
    if (!found.has(name)) {
      console.warn(`src/${module}.ts is left out: its class is declared as ${name}`);
    }
  }
  return found;
}
