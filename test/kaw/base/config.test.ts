/*
 * Fills the places from which `config` takes its values (the global object, the URL, the bootstrap
 * script and meta tags) and checks which value a read gets and how it is converted. The sources
 * are filled once for the whole file, so the tests share them and use different keys where a
 * change would disturb others. Values set at run time come in two kinds: those of a writable
 * instance, which other readers do not see, and those of `GlobalConfigurationProvider`, which
 * `config.get` sees too.
 */
import { beforeAll, describe, expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import config from '../../../src/kaw/base/config.ts';
import Log from '../../../src/kaw/base/Log.ts';

const { Type } = config;
const errors: string[] = [];

// Test keys are no keys of the framework.
const read = (name: string, options: object = {}): any =>
  config.get({ name, type: Type.String, ...options } as any);

beforeAll(() => {
  // the sources are read once, at the first read
  window['kaw-ui-config'] = {
    'xx-future': 'first',
    xxFuture: 'second',
    animationmode: 'minimal',
    order: 'global',
    flag: true,
    switch: true,
    Bad_name: 1,
    list: 'a, b,,c',
  };
  // Changes the query of the current address without loading a page.
  history.replaceState(
    null,
    '',
    '?kaw-ui-order=url&kaw-ui-debug=x&foo-bar=1&kaw_ui=2&kaw-ui-twice=1&kaw-ui-twice=2',
  );
  // The type `text/plain` keeps the browser from running the script, so it only carries
  // attributes. HTML turns attribute names into small letters, so `compatVersion` arrives as
  // `compatversion`.
  document.head.innerHTML = `
    <script id="kaw-ui-bootstrap" src="/app/resources/kaw-ui-core.js" type="text/plain"
      data-kaw-ui-order="bootstrap" data-kaw-ui-compatVersion="edge"></script>
    <meta name="kaw-allowlist-service" content="/allow"><meta name="kaw-ui-order" content="meta">
    <meta name="kaw_meta" content=""><meta name="viewport" content="x">`;
  // The spy has to be in place before the first read, because that read reports the invalid names.
  vi.spyOn(Log, 'error').mockImplementation((message) => void errors.push(message));
  read('any', { external: true });
});

describe('sources', () => {
  it('reports names that are no keys, once and only when they look like ours', () => {
    expect(errors).toEqual([
      "Invalid configuration option 'Bad_name' in global['kaw-ui-config']!",
      "Invalid configuration option 'kaw_ui' in url!",
      "Invalid configuration option 'kaw_meta' in meta tag!",
    ]);
  });

  it('asks the URL first, but only for readers that accept it', () => {
    expect(read('kawUiOrder', { external: true })).toBe('url');
    expect(read('kawUiOrder')).toBe('bootstrap');
    expect(read('kawUiDebug', { external: true })).toBe('x');
    expect(read('kawUiDebug')).toBeUndefined();
    expect(read('fooBar', { external: true })).toBe('1');
    expect(read('kawAllowlistService')).toBe('/allow');
  });

  it('takes the first value of an option that is set twice, and says so at the first read', () => {
    const error = vi.spyOn(Log, 'error').mockReturnValue();

    // `xx-future` and `xxFuture` both stand for the key `kawUiXxFuture`, and the one that comes
    // first in the object wins.
    expect(read('kawUiXxFuture')).toBe('first');
    expect(read('kawUiTwice', { external: true })).toBe('1');
    // Even after the cache is dropped, another read must not repeat the message, so two messages
    // remain.
    config._.invalidate();
    read('kawUiXxFuture');
    expect(error.mock.calls.map(([message]) => message)).toEqual([
      "Configuration option 'xx-future' was set multiple times. Value 'first' will be used",
      "Configuration option 'kaw-ui-twice' was set multiple times. Value '1' will be used",
    ]);
  });

  it('finds options that are written in small letters', () => {
    expect(read('kawUiAnimationMode')).toBe('minimal');
    expect(read('kawUiCompatVersion')).toBe('edge');
  });
});

describe('types', () => {
  const AnimationMode = { full: 'full', minimal: 'minimal' };

  it.each([
    ['true', Type.Boolean, true],
    ['X', Type.Boolean, true],
    ['false', Type.Boolean, false],
    ['', Type.Boolean, false],
    [false, Type.String, 'false'],
    ['a, b,,c', Type.StringArray, ['a', 'b', 'c']],
    [[1, 'b'], Type.StringArray, ['1', 'b']],
    ['minimal', AnimationMode, 'minimal'],
    ['7', Number, 7],
  ])('reads %j as %j', (value, type, expected) => {
    // A new instance for each case keeps its value from the other cases and from plain `config`
    // reads.
    const writable = config.getWritableInstance();
    writable.set('kawUiTheme', value);
    expect(writable.get({ name: 'kawUiTheme', type })).toEqual(expected);
  });

  it('answers the default while nothing is set, computed at each read', () => {
    const defaultValue = vi.fn(() => 'computed');
    const callback = () => {};

    expect(read('unset', { type: Type.Boolean })).toBe(false);
    // A default that is given as undefined differs from none at all: it replaces the type's own
    // default, which is false here.
    expect(read('unset', { type: Type.Boolean, defaultValue: undefined })).toBeUndefined();
    expect(read('unset', { type: Type.StringArray })).toEqual([]);
    expect(read('unset', { defaultValue }) + read('unset', { defaultValue })).toBe(
      'computedcomputed',
    );
    expect(defaultValue).toHaveBeenCalledTimes(2);
    // For `Type.Code` a function is the value itself, so it is returned and not called to compute
    // a default.
    expect(read('unset', { type: Type.Code, defaultValue: callback })).toBe(callback);
  });

  it('ignores a value that is not in the enumeration', () => {
    const error = vi.spyOn(Log, 'error').mockReturnValue();

    // Without `external` the read finds `bootstrap`, which is no animation mode, so the default is
    // used and an error is logged. `checkEnum` throws for such a value instead.
    expect(read('kawUiOrder', { type: AnimationMode, defaultValue: 'full' })).toBe('full');
    expect(error).toHaveBeenCalled();
    expect(() => config._.checkEnum(AnimationMode, 'none', 'animationMode')).toThrow(
      /animationMode/,
    );
  });

  it('gives each reader a list of its own', () => {
    // If the reader got the cached array itself, the pushed entry would show up in the next read.
    read('kawUiList', { type: Type.StringArray }).push('mine');
    expect(read('kawUiList', { type: Type.StringArray })).toEqual(['a', 'b', 'c']);
  });
});

describe('values set at run time', () => {
  it('count first for reads through the same writable instance, even when they are false', () => {
    const writable = config.getWritableInstance();
    const flag = { name: 'kawUiFlag', type: Type.Boolean } as any;

    expect(writable.get(flag)).toBe(true);
    writable.set(flag.name, false);
    expect(writable.get(flag)).toBe(false);
    expect(config.get(flag)).toBe(true);
    // Undefined takes the value back, so the page's true counts again, whereas false is a value
    // like any other.
    writable.set(flag.name, undefined);
    expect(writable.get(flag)).toBe(true);
    expect(() => writable.set('KawUiFlag' as any, 1)).toThrow(
      new TypeError("Invalid configuration key 'KawUiFlag'!"),
    );
  });

  it('can switch off for the whole runtime what the page has switched on', () => {
    const flag = { name: 'kawUiSwitch', type: Type.Boolean, external: true } as any;

    expect(config.get(flag)).toBe(true);
    // This value stays for the rest of the file, so the test has a key that the other tests do not
    // read.
    GlobalConfigurationProvider.set('kawUiSwitch', false);
    expect(config.get(flag)).toBe(false);
  });
});
