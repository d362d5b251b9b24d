import { readdirSync, statSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { Script } from 'node:vm';
import { bootDirectory, bundleBootUnit } from './bootUnits.ts';
import { compileModule, type Definition, findSources } from './modules.ts';
import { compilePackage } from './packages.ts';

/**
 * Runs the runtime straight from its sources, in this process's own global scope: for tests and
 * for tools that ask the loaded classes. The loader is the real one; a module is compiled when
 * it is first needed. A document and a window have to stand on the global object before.
 */
export function startFromSources(): void {
  bootScript('loader/index.ts').runInThisContext();

  const contents: Record<string, () => void> = {};
  for (const source of findSources()) {
    contents[`${source.name}.js`] = () =>
      run(source.file, statSync(source.file).mtimeMs, () => compileModule(source));
  }
  (globalThis as any).kaw.ui.require.preload(contents, 'sources', 'src/');
}

/** A start-up unit of src/boot as one plain script. */
export function bootScript(unit: string): Script {
  const changes = readdirSync(bootDirectory, { recursive: true, encoding: 'utf8' }).map(
    (path) => statSync(join(bootDirectory, path)).mtimeMs,
  );

  return cached(`boot/${unit}`, Math.max(...changes), () => {
    const text = bundleBootUnit(unit, { sourcemap: 'inline' });
    return { script: new Script(text, { filename: resolve('src/boot', unit) }) };
  }).script;
}

/** Defines a module, and lets the loader know the packages that it needs. */
function run(file: string, changed: number, compile: () => Definition): void {
  const { script, packages = [] } = cached(file, changed, () => {
    const definition = compile();
    return {
      script: new Script(definitionCall(definition), { filename: file }),
      packages: definition.dependencies.filter((name) => !name.startsWith('kaw/')),
    };
  });

  for (const name of packages) {
    (globalThis as any).kaw.ui.require.preload({
      [`${name}.js`]: () => run(`package/${name}`, 0, () => compilePackage(name)),
    });
  }
  script.runInThisContext();
}

function definitionCall({ name, dependencies, factory }: Definition): string {
  return `kaw.ui.define(${JSON.stringify(name)}, ${JSON.stringify(dependencies)}, ${factory});`;
}

interface Compiled {
  script: Script;
  packages?: string[];
}

/**
 * Compiled scripts by file, with the time of the file's last change. They outlive this module, which
 * starts anew with each test file.
 */
const compiled: Map<string, Compiled & { changed: number }> = ((
  globalThis as any
).__compiledSources ??= new Map());

function cached(key: string, changed: number, compile: () => Compiled): Compiled {
  let entry = compiled.get(key);
  if (entry?.changed !== changed) {
    compiled.set(key, (entry = { changed, ...compile() }));
  }
  return entry;
}
