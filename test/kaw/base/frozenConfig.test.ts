/*
 * Follows two options through the stages of freezing: one is read with `freeze`, the other stays
 * open until `GlobalConfigurationProvider.freeze()`. Nothing thaws them afterwards, so a test
 * added below would start with everything frozen.
 */
import { expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import config from '../../../src/kaw/base/config.ts';
import Log from '../../../src/kaw/base/Log.ts';

const read = (name: string, freeze = false) =>
  config.get({ name, type: config.Type.String, freeze } as any);

it('keeps values that were read with freeze, and in the end all', () => {
  const error = vi.spyOn(Log, 'error').mockReturnValue();
  window['kaw-ui-config'] = { frozen: 'before', open: 'before' };
  expect([read('kawUiFrozen', true), read('kawUiOpen')]).toEqual(['before', 'before']);

  GlobalConfigurationProvider.set('kawUiFrozen', 'set');
  window['kaw-ui-config'] = { frozen: 'after', open: 'after' };
  // The last freeze still takes in the new global object: `open` becomes `after`, while `frozen`
  // keeps `before` and the attempt is reported. The set that follows comes too late for `open` as
  // well.
  GlobalConfigurationProvider.freeze();
  GlobalConfigurationProvider.set('kawUiOpen', 'late');

  expect([read('kawUiFrozen'), read('kawUiOpen')]).toEqual(['before', 'after']);
  expect(error.mock.calls.map(([message]) => message)).toEqual([
    "Configuration option 'kawUiFrozen' was frozen and cannot be changed to set!",
    "Configuration option 'kawUiFrozen' was frozen and cannot be changed to after!",
    "Configuration option 'kawUiOpen' was frozen and cannot be changed to late!",
  ]);
});
