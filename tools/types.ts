/**
 * Writes types/, what the compiler can't read from the sources: `npm run types`
 * - what classes get from their metadata: accessors, settings, events;
 * - the value of each module by its name;
 * - the window that src/ may rely on.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createPlatform } from '../platform/index.ts';
import type Log from '../src/kaw/base/Log.ts';
import { findSources, isTypesOnly } from './modules.ts';
import { startFromSources } from './sourceRuntime.ts';
import { findClasses } from './types/findClasses.ts';
import { printClasses } from './types/printClasses.ts';
import { printWindowTypes } from './windowTypes.ts';

const folder = join(import.meta.dirname, '../types');
const files = new Map([['window.d.ts', printWindowTypes()]]);

createPlatform({ realm: 'shared' }).publish();
startFromSources();

const modules = findSources().filter((source) => !isTypesOnly(source));
const classes = findClasses(modules);
// names that are no data types are looked up all the same, and that is no trouble here
kaw.ui.requireSync<typeof Log>('kaw/base/Log').setLevel(-1);
files.set('kaw.classes.d.ts', printClasses(classes));
files.set('kaw.modules.d.ts', printModules());
writeFiles();

console.log(`types/: ${modules.length} modules, ${classes.size} managed classes`);
// what the modules have started needs no end of its own
process.exit();

function printModules(): string {
  const lines = modules.map(
    ({ name }) => `  '${name}': typeof import('../src/${name}.ts').default;`,
  );
  return `interface KawModules {\n${lines.join('\n')}\n}\n`;
}

function writeFiles(): void {
  mkdirSync(folder, { recursive: true });
  for (const [name, text] of files) {
    const file = join(folder, name);
    // what stays the same is not written, so that a compiler at work never reads half a file
    if (!existsSync(file) || readFileSync(file, 'utf8') !== text) {
      writeFileSync(file, text);
    }
  }
  for (const name of readdirSync(folder).filter((entry) => !files.has(entry))) {
    rmSync(join(folder, name));
  }
}
