import { statSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { Script } from 'node:vm';
import { buildSync } from 'esbuild';
import { compileModule, type Definition, findSources, type SourceFile } from './modules.ts';
import { compilePackage } from './packages.ts';

/**
 * Runs the runtime straight from its sources, in this process's own global scope: for tests and
 * for tools that ask the loaded classes. The loader is the real one; a module is compiled when
 * it is first needed. A document and a window have to stand on the global object before.
 */
export function startFromSources(): void {
  bootScript('loader/index.ts').runInThisContext();

  const { require } = (globalThis as any).kaw.ui;
  const contents: Record<string, () => void> = {};
  for (const source of findSources()) {
    contents[`${source.name}.js`] = () => moduleScript(source).runInThisContext();
  }
  require.preload(contents, 'sources', 'src/');
}

/** A start-up unit of src/boot as one plain script. */
export function bootScript(unit: string): Script {
  return cached(`boot/${unit}`, 0, () => {
    const { outputFiles } = buildSync({
      entryPoints: [join(import.meta.dirname, '../src/boot', unit)],
      bundle: true,
      write: false,
      format: 'iife',
      target: 'es2022',
      sourcemap: 'inline',
    });
    return new Script(outputFiles[0].text, { filename: resolve('src/boot', unit) });
  });
}

function moduleScript(source: SourceFile): Script {
  return cached(source.file, statSync(source.file).mtimeMs, () => {
    const definition = compileModule(source);
    definition.dependencies.filter(isPackage).forEach(preloadPackage);
    return new Script(definitionCall(definition), { filename: source.file });
  });
}

function preloadPackage(name: string): void {
  (globalThis as any).kaw.ui.require.preload({
    [`${name}.js`]: () =>
      cached(
        `package/${name}`,
        0,
        () => new Script(definitionCall(compilePackage(name))),
      ).runInThisContext(),
  });
}

function isPackage(name: string): boolean {
  return !name.startsWith('kaw/');
}

export function definitionCall({ name, dependencies, factory }: Definition): string {
  return `kaw.ui.define(${JSON.stringify(name)}, ${JSON.stringify(dependencies)}, ${factory});`;
}

/** Compiled scripts outlive the runtime of one test file; a changed source is compiled anew. */
const scripts = new Map<string, { changed: number; script: Script }>();

function cached(key: string, changed: number, compile: () => Script): Script {
  let entry = scripts.get(key);
  if (entry?.changed !== changed) {
    scripts.set(key, (entry = { changed, script: compile() }));
  }
  return entry!.script;
}
