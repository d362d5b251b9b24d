/*
 * Joins the metadata of the classes with the text of their files, and lists the descendants of
 * Element that have no constructor and are not among the open classes.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { findSources, isTypesOnly } from '../../tools/modules.ts';
import { findClasses } from '../../tools/types/findClasses.ts';
import { OPEN_CLASSES } from '../../tools/types/printClasses.ts';

test('every class of elements has a constructor, without which its settings are not checked', () => {
  const modules = findSources().filter((source) => !isTypesOnly(source));
  const classes = findClasses(modules);

  const unchecked = modules.filter(({ name, file }) => {
    const className = name.replaceAll('/', '.');
    // A module without a class gives undefined and drops out. The pattern wants exactly two spaces
    // of indentation, so the constructor of a more deeply nested class doesn't count.
    return (
      classes.get(className)?.isA('kaw.ui.core.Element') &&
      !OPEN_CLASSES.includes(className) &&
      !/^ {2}constructor\(/m.test(readFileSync(file, 'utf8'))
    );
  });
  expect(unchecked.map(({ name }) => name)).toEqual([]);
});
