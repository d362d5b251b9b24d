/*
 * Registers module definitions by id with the define and require of one installation, then asks
 * for them through the default context or through a named one made by require.config. The
 * assertions compare what each context got: when a value is built, from which definition, and
 * where it is published. The tests share one registry, so a definition made in one stays for the
 * next; new ids and contexts keep them apart.
 */
import { expect, it, vi } from 'vitest';
import NumberUtils from '../../../src/kaw/viz/framework/common/util/NumberUtils.ts';
import installModuleLoader from '../../../src/kaw/viz/moduleloader/installModuleLoader.ts';

const { define, require } = installModuleLoader();

it('builds the latest definition once, after its dependencies, in the context that asks first', () => {
  define('a/sum', ['./one'], () => 'replaced');
  // Replaces the definition above before anybody has asked for it. Its dependency "./one" resolves
  // to "a/one", which may be defined later because nothing is built before the first require. An
  // id without a definition arrives as undefined.
  define('a/sum', ['./one', 'missing', 'require'], (
    one: number,
    missing: unknown,
    own: typeof require,
  ) => [one, missing, own.defined!('a/one')]);
  define('a/one', 1);
  const other = require.config({ context: 'other' });

  expect(require(['a/sum'], (sum: unknown) => sum)).toEqual([1, undefined, true]);
  expect(other('a/sum')).toBeUndefined();
  // The default context has built its array by now and keeps it, so its first entry is still 1.
  // The other context had got nothing so far and therefore builds from this newer definition.
  define('a/sum', 'anew');
  expect([require('a/sum')[0], other('a/sum')]).toEqual([1, 'anew']);
  expect(installModuleLoader().require).toBe(require);
});

it('publishes into what stands there already, under the name of the first export map', () => {
  const standing = { kept: 1, replaced: 1 };
  kaw.viz.probe = standing;
  const mapped = require.config({ context: 'mapped', exportMap: { probe: 'kaw.viz.probe' } });
  require.config({ context: 'mapped', exportMap: { probe: 'kaw.viz.elsewhere' } });
  define('probe', ['exports'], { replaced: 2 });
  define('kaw/viz/fresh/VERSION', ['exports'], '1.9.1');
  // The last two entries belong to the two definitions just made, so no other define may come
  // between them and this line.
  mapped(define.__autoLoad.slice(-2));

  expect(kaw.viz.probe).toBe(standing);
  expect(standing).toEqual({ kept: 1, replaced: 2 });
  expect(mapped('probe')).toEqual({ replaced: 2 });
  expect(kaw.viz.fresh.VERSION).toBe('1.9.1');
});

it("knows the engine's modules by their ids, unless somebody defines one anew", () => {
  const id = 'kaw/viz/framework/common/util/NumberUtils';
  const second = require.config({ context: 'second engine' });
  define(id, 'its own');

  expect(second(id)).toBe('its own');
  expect(require(id)).toBe(NumberUtils);
  expect([require('kaw/viz/nothing'), require('kaw/base/Log')]).toEqual([undefined, undefined]);
});

it('tries a failed definition again, and names a module that depends on itself', () => {
  // Throws on the first call alone. A loader that remembered the failure would never reach the
  // second result, "fine".
  const factory = vi
    .fn(() => 'fine')
    .mockImplementationOnce(() => {
      throw new Error('not yet');
    });
  define('shaky', factory);
  define('hen', ['egg'], {});
  define('egg', ['hen'], {});

  expect(() => require('shaky')).toThrow('not yet');
  expect(require('shaky')).toBe('fine');
  expect(() => require('hen')).toThrow('"hen" depends on itself');
});
