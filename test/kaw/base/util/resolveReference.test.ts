/*
 * Checks how a dotted name is looked up in the given variables, the loaded modules and the global
 * object, and which receiver a function found that way is bound to.
 */
import { expect, it } from 'vitest';
import resolveReference from '../../../../src/kaw/base/util/resolveReference.ts';

/**
 * Module code is strict, so an unbound call with undefined returns undefined here instead of the
 * global object.
 */
function self(this: unknown) {
  return this;
}
const controller = { handler: self, inner: { handler: self } };
const holder = { handler: self };
/**
 * A key that exists with the value undefined ends the search: 'absent' gives undefined with these
 * variables, but 'global' with an empty object.
 */
const variables = { '.': controller, holder, handler: self, absent: undefined };

it.each([
  ['.handler', {}, controller],
  ['.inner.handler', {}, controller],
  ['.handler', { bindDotContext: false }, undefined],
  ['holder.handler', {}, holder],
  ['holder.handler', { bindContext: false }, undefined],
  ['handler', {}, undefined],
  ['handler', { preferDotContext: true }, controller],
])('binds %s with %j', (name, options, receiver) => {
  const found = resolveReference(name, variables, options);
  expect(found.call(undefined)).toBe(receiver);
});

it('asks the variables, then loaded modules if wanted, then the global object', () => {
  const scope = globalThis as any;
  scope.absent = 'global';
  scope.kaw.ui.define('kaw/test/Found', [], () => 'module');
  const probing = { useProbingRequire: true };

  expect(resolveReference('absent', variables)).toBeUndefined();
  expect(resolveReference('absent', {})).toBe('global');
  expect(resolveReference('.missing', variables)).toBeUndefined();
  scope.kaw.ui.requireSync('kaw/test/Found');
  expect(resolveReference('kaw.test.Found', {}, probing)).toBe('module');
  // The module is loaded by now, yet a search without the probing option does not reach it.
  expect(resolveReference('kaw.test.Found')).toBeUndefined();
});

it.each(['eval', 'Function', 'window.setTimeout', 'constructor.constructor', '.constructor'])(
  'does not hand out %s, which could run data as code',
  (name) => {
    expect(resolveReference(name, variables)).toBeUndefined();
  },
);
