/*
 * Checks how modules are distributed among files that are loaded on demand, and which file may
 * import from which. One small set of files and modules serves the tests of assignment and of
 * refused imports.
 */
import { expect, it } from 'vitest';
import { assignFiles, mayImport, refuseUndeclaredImports } from '../../tools/filesOnDemand.ts';

const files = {
  'kaw/lib': { brings: ['kaw/friend'] },
  'kaw/lib/engine': { needs: ['kaw/lib'] },
  'kaw/other': {},
};

/** Modules with their imports, in the order of their dependencies. */
const modules = Object.entries({
  everywhere: [],
  core: [],
  both: [],
  inner: [],
  apart: ['inner'],
  'kaw/core/A': ['core', 'everywhere'],
  'kaw/friend/B': ['both', 'everywhere'],
  'kaw/lib/engine/C': ['both', 'apart', 'core'],
  'kaw/other/D': ['apart'],
}).map(([name, dependencies]) => ({ name, dependencies }));

// C matches both kaw/lib and kaw/lib/engine, and the longer path wins; A matches none and goes to
// the runtime. The package "apart" has users in two files of which neither needs the other, so it
// gets a file of its own, and "inner" follows its only user there.
it('gives each module the file of the longest path, and packages that of their users', () => {
  expect(Object.fromEntries(assignFiles(modules, files))).toEqual({
    'kaw/core/A': 'runtime',
    'kaw/friend/B': 'kaw/lib',
    'kaw/lib/engine/C': 'kaw/lib/engine',
    'kaw/other/D': 'kaw/other',
    core: 'runtime',
    everywhere: 'runtime',
    both: 'kaw/lib', // who loads the engine has it
    apart: 'apart',
    inner: 'apart',
  });
});

it.each([
  ['kaw/lib/engine', 'kaw/lib', true],
  ['kaw/lib', 'kaw/lib/engine', false],
  ['runtime', 'kaw/lib', false],
  ['kaw/other', 'runtime', true],
  ['kaw/other', 'apart', true],
  ['runtime', 'apart', false],
])('%s may import from %s: %s', (user, file, expected) => {
  expect(mayImport(user, file, files)).toBe(expected);
});

// The unchanged modules must pass first, which shows that the added import alone causes the error.
it('names an import that would make a card load one more file', () => {
  const importing = { name: 'kaw/core/E', dependencies: ['kaw/lib/engine/C'] };

  expect(() => refuseUndeclaredImports(modules, files)).not.toThrow();
  expect(() => refuseUndeclaredImports([...modules, importing], files)).toThrow(
    'kaw/core/E imports kaw/lib/engine/C, but kaw/lib/engine is a file on demand that runtime does not declare',
  );
});
