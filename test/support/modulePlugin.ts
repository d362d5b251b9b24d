import { resolve } from 'node:path';
import type { Plugin } from 'vitest/config';
import { compileModule, moduleNameOf } from '../../tools/modules.ts';

/**
 * Has tests import modules of the runtime from its own loader, as the app does: what a test
 * holds is what the other modules see, and modules run when they are first needed.
 */
export function runtimeModules(): Plugin {
  return {
    name: 'runtime-modules',
    enforce: 'pre',
    load(id) {
      const file = resolve(id.split('?')[0]);
      const name = moduleNameOf(file);
      if (!name) {
        return undefined;
      }
      const names = compileModule({ name, file }).exportedNames;
      return [
        `const value = globalThis.kaw.ui.requireSync(${JSON.stringify(name)});`,
        'export default value;',
        ...names.map((exported) => `export const ${exported} = value;`),
      ].join('\n');
    },
  };
}
