/*
 * Covers the groundwork of the classic charts: class inheritance with _super, filling of message
 * texts, loading of language files and scripts, and the configuration. The loading tests use a
 * simulated network that answers just the addresses a test has registered, so every other request
 * fails and drives the search onward. Since requests follow one another, the tests flush the
 * platform before they look at the results.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Class from '../../../../src/kaw/viz/classic/base/Class.ts';
import loadResource from '../../../../src/kaw/viz/classic/base/utils/loadResource.ts';
import loadScript from '../../../../src/kaw/viz/classic/base/utils/loadScript.ts';
import ResouceBundleUtils from '../../../../src/kaw/viz/classic/base/utils/ResouceBundleUtils.ts';
import config from '../../../../src/kaw/viz/classic/config.ts';
import env from '../../../../src/kaw/viz/framework/core/env.ts';
import { platform } from '../../../support/platform.ts';

describe('Class', () => {
  const Shape = Class.define({
    constructor(this: any, size: number) {
      this.size = size;
    },
    name: () => 'shape',
    describe(this: any) {
      return `${this.name()} of ${this.size}`;
    },
    plain: () => 'base',
  });
  const plain = () => 'derived';
  const Square = Shape.extend({
    // The base constructor gets the same arguments and has already stored the size, so this one
    // only picks the colour and makes no call upward.
    constructor(this: any, _size: number, color: string) {
      this.color = color;
    },
    plain,
    name(this: any) {
      return `square ${this._super()}`;
    },
    // Calling name() first sets and uses its own _super. Afterwards _super must again mean the
    // base of describe, or the second part would not read 'square shape of 2'.
    describe(this: any) {
      // another method with a base comes between
      return `${this.name()}, ${this._super()}, ${this.color}`;
    },
  });

  it('runs the constructors from the base on, and lets each method reach its own base', () => {
    const tile = new (Square.extend({ name: () => 'tile' }))(3, 'red');

    expect(new Square(2, 'red').describe()).toBe('square shape, square shape of 2, red');
    expect(tile.describe()).toBe('tile, tile of 3, red');
    // Outside a running method _super is undefined, so nothing of the last call lingers on the
    // instance.
    expect([tile instanceof Square, tile instanceof Shape, tile._super]).toEqual([
      true,
      true,
      undefined,
    ]);
    // A method that does not use _super is kept as the very same function, without a wrapper.
    expect(new Square().plain).toBe(plain);
  });

  it('extends native classes, and lets a base make the constructor', () => {
    class Native {
      kind = 'native';
      greet() {
        return this.kind;
      }
    }
    const Derived = Class.define(Native).extend({
      greet(this: any) {
        return `hello ${this._super()}`;
      },
    });
    expect(new Derived().greet()).toBe('hello native');

    // When the base has a chain function, extend passes the given constructor to it and lets it
    // build the class.
    const chain = vi.fn(() => class {} as any);
    const own = function Own() {};
    Object.assign(Class.define(Native), { chain }).extend({ constructor: own });
    expect(chain).toHaveBeenCalledWith(own);
  });
});

// Values go in literally, so '$&' is not read as a replacement pattern. Places are filled one
// index after the other: a '{1}' brought in by the first value is filled by the second, and stays
// if there is none.
it.each([
  [null, ['a'], ''],
  ['{0} of {1}, {0}', ['$&', 2], '$& of 2, $&'],
  ['{0} and {1}', ['{1}'], '{1} and {1}'],
  ['{0} and {1}', ['{1}', 'x'], 'x and x'],
  ['{0}', undefined, '{0}'],
])('fills %j with %j', (text, values, filled) => {
  expect(ResouceBundleUtils.substitute(text, values)).toBe(filled);
});

describe('loading', () => {
  const HOME = 'https://cards.example/';
  const getUrl = (folder: string, id: string) => `${HOME}${folder}/${id}.js`;
  // The ids fall back from de_CH to de to en, and null then ends the search.
  const degrade = (id: string) => ({ de_CH: 'de', de: 'en' })[id] ?? null;

  it('looks in the new folder, then for the next id, and reports each folder once', async () => {
    const asked: string[] = [];
    const found = 'a/resources/framework/langs';
    platform.network.answer(getUrl(found, 'de'), '');
    const done = vi.fn();
    const onComplete = vi.fn();
    const request = {
      id: 'de_CH',
      paths: ['a/resources/langs/sdk', 'b/resources/langs/charts'],
      degrade,
      onPathComplete: done,
      onComplete,
      getUrl(folder: string, id: string) {
        asked.push(`${folder} ${id}`);
        return getUrl(folder, id);
      },
    };
    loadResource(request);
    // Each failure starts the next request, so one flush is not enough; it is repeated until the
    // whole search has ended.
    await vi.waitFor(async () => {
      await platform.flush();
      expect(onComplete).toHaveBeenCalled();
    });

    expect(asked.filter((place) => place.startsWith('b'))).toEqual([
      'b/resources/langs/charts de_CH',
      'b/resources/chart/langs de_CH',
      'b/resources/langs/charts de',
      'b/resources/chart/langs de',
      'b/resources/langs/charts en',
      'b/resources/chart/langs en',
    ]);
    const err = expect.any(Error);
    // Each path is reported once: with the folder where the file was found, or with the requested
    // folder, a null id and the error. The final call lists just the failures, together with the
    // id first asked for.
    expect(done).toHaveBeenCalledTimes(2);
    expect(done).toHaveBeenCalledWith(found, 'de', undefined);
    expect(done).toHaveBeenCalledWith('b/resources/langs/charts', null, err);
    const failed = { path: 'b/resources/langs/charts', id: null, err };
    expect(onComplete.mock.calls).toEqual([[[failed], 'de_CH']]);

    loadResource({ ...request, id: 'de', paths: [found], onComplete: done });
    // Nothing is awaited here: a file that is already loaded completes the request before
    // loadResource returns.
    expect(done).toHaveBeenLastCalledWith([], 'de');
  });

  it('leaves no script element behind', async () => {
    const count = document.querySelectorAll('script').length;
    const errors: unknown[] = [];
    platform.network.answer(`${HOME}fine.js`, 'globalThis.ran = true');
    loadScript(`${HOME}fine.js`, (error) => errors.push(error));
    await platform.flush();
    loadScript(`${HOME}missing.js`, (error) => errors.push(error));
    await platform.flush();

    expect(errors).toEqual([undefined, expect.any(Error)]);
    expect(document.querySelectorAll('script')).toHaveLength(count);
  });
});

describe('config', () => {
  afterEach(() => {
    // The environment setting outlives the test and would keep overruling the switch.
    delete env.getEnvSetting().enableCanvg;
  });

  it('keeps the last value of an id, and lets the environment overrule the switch', () => {
    config.register({ id: 'viz/bar', value: 1 }).register({ id: 'viz/bar', value: 2 });
    // Names inherited from Object, such as toString, do not count as registered ids.
    expect([config.get('viz/bar'), config.get('toString')]).toEqual([2, undefined]);
    expect(config.getConfigs()['viz/bar']).toBe(2);

    expect(config.enableCanvg(true).enableCanvg()).toBe(true);
    env.initialize({ enableCanvg: false });
    expect(config.enableCanvg()).toBe(false);
  });
});
