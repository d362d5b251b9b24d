/*
 * Searches the printed declarations by pattern, for global names as well as for types and members.
 */
import { expect, it } from 'vitest';
import { printWindowTypes } from '../../tools/windowTypes.ts';

it('prints the declarations of a browser without the names that the native app lacks', () => {
  const text = printWindowTypes();
  const names = ['document', 'setTimeout', 'HTMLElement', 'structuredClone', 'CSS', 'Worker'];
  // With the m flag, ^ matches at the start of each line, and \b keeps CSS from being found in a
  // longer name such as CSSRule.
  const declared = (name: string) =>
    new RegExp(`^declare (var|function|namespace) ${name}\\b`, 'm').test(text);
  // The other three names have to be absent for this list to be equal.
  expect(names.filter(declared)).toEqual(['document', 'setTimeout', 'HTMLElement']);

  // as a type, and as a member of the window
  expect(text).toMatch(/^interface Worker\b/m);
  expect(text).not.toMatch(/\brequestAnimationFrame\(/);
});
