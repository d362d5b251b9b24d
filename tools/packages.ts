import { join } from 'node:path';
import { buildSync } from 'esbuild';
import type { Definition } from './modules.ts';

/** Packages that others build on at run time: there must be one copy of each. */
const shared = ['jquery', 'adaptive-expressions'];

/** Plugins of the wrapped elements take them from the global scope. */
const pluginHead = 'const jQuery = require("jquery");';

/** Bundles an outside package into one definition whose value is the package's namespace. */
export function compilePackage(name: string): Definition {
  const external = shared.filter((other) => other !== name);
  const { outputFiles } = buildSync({
    stdin: {
      contents: `import * as namespace from ${JSON.stringify(name)}; export { namespace };`,
      resolveDir: join(import.meta.dirname, '..'),
    },
    bundle: true,
    write: false,
    format: 'cjs',
    platform: 'browser',
    target: 'es2022',
    external,
    banner: { js: name.startsWith('jquery-') ? pluginHead : '' },
    legalComments: 'inline',
  });
  const text = outputFiles[0].text;
  const dependencies = external.filter((other) => text.includes(`require("${other}")`));
  const table = dependencies.map(
    (other, index) => `${JSON.stringify(other)}: $${index}.default ?? $${index}`,
  );

  return {
    name,
    dependencies,
    exportedNames: [],
    factory:
      `function (${dependencies.map((_, index) => `$${index}`).join(', ')}) { ` +
      `const module = { exports: {} }; const require = (name) => ({ ${table.join(', ')} })[name]; ` +
      `var define;\n${text}\nreturn module.exports.namespace;\n}`,
  };
}
