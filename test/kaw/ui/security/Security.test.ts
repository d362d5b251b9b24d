/*
 * Writes settings into the global configuration and checks what Security answers from them. That
 * configuration outlives a single case, so the keys behind the service and the frame options are
 * reset before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import GlobalConfigurationProvider from '../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Security from '../../../../src/kaw/ui/security/Security.ts';

const keys = [
  'kawUiFrameOptions',
  'kawUiAllowlistService',
  'kawUiWhitelistService',
  'kawAllowlistService',
  'kawWhitelistService',
];

beforeEach(() => {
  for (const key of keys) {
    GlobalConfigurationProvider.set(key, undefined);
  }
});

// A page's own key beats the server's. With the older server key alone, the frame options turn to
// trusted without being set, while an explicit value such as deny is given back as it is.
it.each([
  [{}, undefined, 'allow'],
  [{ kawWhitelistService: '/server' }, '/server', 'trusted'],
  [{ kawUiWhitelistService: '/page', kawAllowlistService: '/server' }, '/page', 'allow'],
  [{ kawUiAllowlistService: '/page', kawUiFrameOptions: 'deny' }, '/page', 'deny'],
])('answers service and frame options for %j', (settings, service, frameOptions) => {
  for (const [key, value] of Object.entries(settings)) {
    GlobalConfigurationProvider.set(key, value);
  }
  expect(Security.getAllowlistService()).toBe(service);
  expect(Security.getFrameOptions()).toBe(frameOptions);
});

it('keeps its own list of token handlers', () => {
  const configured = async () => ({});
  GlobalConfigurationProvider.set('kawUiSecurityTokenHandlers', [configured]);
  expect(Security.getSecurityTokenHandlers()).toEqual([configured]);

  const handlers = [() => undefined];
  Security.setSecurityTokenHandlers(handlers);
  // Growing the caller's array afterwards must not show up in the answer, so the setter has to
  // copy the list.
  handlers.push(() => undefined);
  expect(Security.getSecurityTokenHandlers()).toEqual([handlers[0]]);

  // A refused list must leave the former one in force, hence the length of one afterwards.
  expect(() => Security.setSecurityTokenHandlers(['text' as any])).toThrow('Not a function: text');
  expect(Security.getSecurityTokenHandlers()).toHaveLength(1);
  Security.setSecurityTokenHandlers([]);
  expect(Security.getSecurityTokenHandlers()).toEqual([]);
});
