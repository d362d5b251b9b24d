/*
 * Follows the imports of each class to everything that runs with it, and lists the property types
 * whose library module is not among that.
 */
import { expect, test } from 'vitest';
import { compileModule, findSources, isTypesOnly } from '../../tools/modules.ts';
import { findClasses } from '../../tools/types/findClasses.ts';

/** It runs before any page. */
const CORE = 'kaw/ui/core/library';

test('a class runs the library that has the types of its settings, as it may be the first of its page', () => {
  const modules = findSources().filter((source) => !isTypesOnly(source));
  const imports = new Map(modules.map((each) => [each.name, compileModule(each).dependencies]));

  const missing = [...findClasses(modules)].flatMap(([name, metadata]) => {
    const run = new Set([name.replaceAll('.', '/')]);
    // A Set that grows while it is iterated also yields its new entries, so this loop reaches
    // indirect imports too. Entries are unique, so a cycle of imports ends.
    for (const module of run) {
      for (const imported of imports.get(module) ?? []) {
        run.add(imported);
      }
    }
    const types = Object.values(metadata.getAllProperties()).map(({ type }) => type);
    return types
      .filter((type) => {
        // A type 'kaw.m.Size[]' would give the module kaw/m/Size and the library kaw/m/library. A
        // type with a module of its own is passed over, as is one whose library is not among the
        // modules.
        const module = type.replace('[]', '').replaceAll('.', '/');
        const library = module.replace(/[^/]+$/, 'library');
        return (
          !imports.has(module) && imports.has(library) && library !== CORE && !run.has(library)
        );
      })
      .map((type) => `${name}: ${type}`);
  });
  expect(missing).toEqual([]);
});
