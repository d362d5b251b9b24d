import { beforeEach, describe, expect, it, vi } from 'vitest';
import { bootScript } from '../../tools/sourceRuntime.ts';

const scope = globalThis as any;
const trace: string[] = [];

// each test gets a loader with an empty table
beforeEach(() => {
  scope.kaw = undefined;
  scope.trace = trace;
  trace.length = 0;
  bootScript('loader/index.ts').runInThisContext();
});

const requireList = (names: string[]) =>
  new Promise<unknown[]>((resolve, reject) => {
    kaw.ui.require(names, (...values) => resolve(values), reject);
  });

/** Answers script requests of the document, which does not load any. */
function answerScripts(answer: (url: string) => string | undefined): string[] {
  const requested: string[] = [];
  vi.spyOn(document.head, 'appendChild').mockImplementation(((script: HTMLScriptElement) => {
    const url = script.getAttribute('src')!;
    requested.push(url);
    setTimeout(() => {
      const text = answer(url);
      if (text !== undefined) {
        // biome-ignore lint/complexity/noCommaOperator: scripts run in global scope
        // biome-ignore lint/security/noGlobalEval: stands for the document's script engine
        (0, eval)(text);
      }
      script.dispatchEvent(new window.Event(text === undefined ? 'error' : 'load'));
    });
    return script;
  }) as any);
  return requested;
}

describe('stored content', () => {
  it('runs when it is first needed, and gives nested anonymous definitions their own value', () => {
    kaw.ui.require.preload({
      'a/Outer.js': `trace.push('outer'); kaw.ui.define([], () => ({ inner: kaw.ui.requireSync('a/Inner'), own: 1 }))`,
      'a/Inner.js': [() => 'inner value'],
    });

    expect(kaw.ui.require('a/Outer')).toBeUndefined();
    expect(trace).toEqual([]);
    expect(kaw.ui.requireSync('a/Outer')).toEqual({ inner: 'inner value', own: 1 });
    expect(kaw.ui.require('a/Inner')).toBe('inner value');
  });

  it('keeps what came first, and leaves out what is excluded', () => {
    kaw.ui.loader.config({ ignoreBundledResources: (resource) => resource.startsWith('b/') });
    kaw.ui.require.preload({ 'a/X.js': [() => 1], 'b/X.js': [() => 1] });
    kaw.ui.require.preload({ 'a/X.js': [() => 2] });

    expect(kaw.ui.requireSync('a/X')).toBe(1);
    expect(kaw.ui.loader._.getModuleState('b/X.js')).toBe(0);
  });

  it('shares a failure with all that need the module', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const cause = new Error('broken');
    kaw.ui.require.preload({
      'a/Broken.js': [
        () => {
          throw cause;
        },
      ],
      'a/User.js': [['./Broken'], () => 1] as any,
    });

    const error = await requireList(['a/User']).catch((reason) => reason);
    expect(error.message).toContain("Failed to execute 'a/Broken'");
    expect(error.cause).toBe(cause);
    expect(() => kaw.ui.requireSync('a/User')).toThrow("Failed to execute 'a/Broken'");
  });

  it('hands over a value that is a promise as it is', async () => {
    const promise = Promise.resolve('its result');
    kaw.ui.define('a/Promise', [], () => promise);
    const values: unknown[] = [];
    kaw.ui.require(['a/Promise'], (value) => values.push(value));

    expect(values).toEqual([]); // never inside the call
    await vi.waitUntil(() => values.length > 0);
    expect(values[0]).toBe(promise);
  });
});

describe('loading through the document', () => {
  it('loads what is missing, with its dependencies, and finishes at once when asked to', async () => {
    kaw.ui.loader.config({ paths: { app: 'https://host/app' }, baseUrl: 'base/' });
    const requested = answerScripts((url) =>
      url.endsWith('Main.js')
        ? `kaw.ui.define(['./part/One', 'lib/Two'], (one, two) => one + two)`
        : `kaw.ui.define([], () => '${url}')`,
    );

    expect(await requireList(['app/Main'])).toEqual([
      'https://host/app/part/One.jsbase/lib/Two.js',
    ]);
    expect(requested[0]).toBe('https://host/app/Main.js');
    expect(kaw.ui.loader._.guessResourceName('https://host/app/part/One.js')).toBe(
      'app/part/One.js',
    );
  });

  it('tries a second URL once, then fails', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(console, 'error').mockImplementation(() => {});
    kaw.ui.loader.config({ debugSources: true });
    const requested = answerScripts(() => undefined);

    const error = await requireList(['a/Missing']).catch((reason) => reason);
    expect(requested).toEqual(['resources/a/Missing-dbg.js', 'resources/a/Missing.js']);
    expect(error.message).toContain("failed to load 'a/Missing' from resources/a/Missing.js");
  });

  it('breaks a cycle instead of waiting for ever', async () => {
    answerScripts((url) =>
      url.endsWith('A.js')
        ? `kaw.ui.define(['./B'], (b) => 'A with ' + b)`
        : `kaw.ui.define(['./A'], (a) => 'B with ' + a)`,
    );
    expect(await requireList(['c/A'])).toEqual(['A with B with undefined']);
  });
});

it('gives a definition its own require, which refuses modules that have not run', () => {
  kaw.ui.require.preload({
    'a/b/Waiting.js': [() => 1],
    'a/b/Self.js': [['require'], (r: any) => r] as any,
  });
  const require = kaw.ui.requireSync('a/b/Self');

  expect(() => require('./Waiting')).toThrow(
    "Module 'a/b/Waiting.js' has not been loaded yet. Use require(['a/b/Waiting.js']) to load it.",
  );
  expect(require.toUrl('../picture.png')).toBe('resources/a/picture.png');
});

it('applies the base URL before all other options, and warns about unknown ones', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  kaw.ui.loader.config({ paths: { x: 'x-url' }, colour: 'red', baseUrl: 'all/' } as any);

  expect(kaw.ui.require.toUrl('x/y.png')).toBe('x-url/y.png');
  expect(kaw.ui.require.toUrl('z')).toBe('all/z');
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    'configuration option colour not supported (ignored)',
  );
});
