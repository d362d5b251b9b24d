/*
 * Boots the module loader into the global scope and checks it through `kaw.ui`: stored content,
 * scripts, bundles, failures, cycles and homes. Modules reach the loader by two routes. An
 * asynchronous `require` appends a script element, which `answerScripts` intercepts and answers in
 * a later task; `requireSync` sends a request, which `platform.network` answers. Tests in which
 * both routes may be taken for a module have to prepare both. Settings made with `config` belong
 * to the loader of one test, since the hook boots a new one before the next.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { bootScript } from '../../tools/sourceRuntime.ts';
import { platform } from '../support/platform.ts';

const scope = globalThis as any;
const trace: string[] = [];

// each test gets a loader with an empty table
beforeEach(() => {
  scope.kaw = undefined;
  scope.trace = trace;
  // Emptied in place and not replaced, because module texts run in the global scope and reach this
  // same array through `globalThis.trace`.
  trace.length = 0;
  bootScript('loader/index.ts').runInThisContext();
});

/**
 * Turns the callback form into a promise. The values stay in an array, so a module value that is
 * itself a promise would not be awaited on the way.
 */
const requireList = (names: string[]) =>
  new Promise<unknown[]>((resolve, reject) => {
    kaw.ui.require(names, (...values) => resolve(values), reject);
  });

/** Answers script requests of the document, which does not load any. */
function answerScripts(answer: (url: string) => string | undefined): string[] {
  const requested: string[] = [];
  // A further call within a test replaces the answers, since the spy on `appendChild` takes the
  // latest implementation. The list returned by the former call is then no longer filled.
  vi.spyOn(document.head, 'appendChild').mockImplementation(((script: HTMLScriptElement) => {
    const url = script.getAttribute('src')!;
    requested.push(url);
    // Answers in a later task, as a document does, so the loader finishes its own call before the
    // script runs.
    setTimeout(() => {
      const text = answer(url);
      if (text !== undefined) {
        try {
          // biome-ignore lint/complexity/noCommaOperator: scripts run in global scope
          // biome-ignore lint/security/noGlobalEval: stands for the document's script engine
          (0, eval)(text);
        } catch (error) {
          // A browser reports an error of a script to the window. `currentScript` is set during
          // the event so that a listener can tell which script it came from.
          const running = vi.spyOn(document, 'currentScript', 'get').mockReturnValue(script);
          window.dispatchEvent(Object.assign(new window.Event('error'), { error }));
          running.mockRestore();
        }
      }
      // A script that throws still gets `load`, as in a browser. `error` stands for a script that
      // could not be fetched, which a test asks for with `undefined`.
      script.dispatchEvent(new window.Event(text === undefined ? 'error' : 'load'));
    });
    return script;
  }) as any);
  return requested;
}

it('takes a page that comes in place of a script for a failure, after which it can be had', async () => {
  // The first answer is HTML, which fails to parse as a script; the second defines the module.
  // `shift` hands them out one per request.
  const answers = ['<!doctype html><title>Sign in</title>', "kaw.ui.define([], () => 'there')"];
  answerScripts(() => answers.shift());
  await expect(requireList(['a/X'])).rejects.toThrow('failed to load');
  // The prefix `a/` covers `a/X`, so the next call requests the module again and gets the second
  // answer.
  kaw.ui.loader._.forgetFailures('a/');
  expect(await requireList(['a/X'])).toEqual(['there']);
});

describe('stored content', () => {
  it('runs when it is first needed, and gives nested anonymous definitions their own value', () => {
    // An entry is either the text of a script or an array with a factory at its end, preceded by
    // its dependencies if it has some.
    kaw.ui.require.preload({
      'a/Outer.js': `trace.push('outer'); kaw.ui.define([], () => ({ inner: kaw.ui.requireSync('a/Inner'), own: 1 }))`,
      'a/Inner.js': [() => 'inner value'],
    });

    // With a single name, `require` looks a value up and starts nothing: the result is
    // `undefined`, and the empty trace shows that the text has not run.
    expect(kaw.ui.require('a/Outer')).toBeUndefined();
    expect(trace).toEqual([]);
    // The factory of `a/Outer` asks for `a/Inner` while it is itself running. Neither definition
    // gives its name, so the loader must not mix up whose value is whose.
    expect(kaw.ui.requireSync('a/Outer')).toEqual({ inner: 'inner value', own: 1 });
    expect(kaw.ui.require('a/Inner')).toBe('inner value');
  });

  it('may name what comes with it by its place, whichever way it is asked for', async () => {
    const preload = (folder: string) =>
      kaw.ui.require.preload({
        [`${folder}/User.js`]: [[1, './Other', 2], (...values: unknown[]) => values.join()],
        [`${folder}/First.js`]: [[2], (second: string) => `first of ${second}`],
        [`${folder}/Second.js`]: [() => 'second'],
        [`${folder}/Other.js`]: [() => 'other'],
      });
    preload('a');
    preload('b');

    // One folder is asked for synchronously and the other asynchronously, so that both ways have
    // to resolve the numbers by themselves.
    expect(kaw.ui.requireSync('a/User')).toBe('first of second,other,second');
    expect(await requireList(['b/User'])).toEqual(['first of second,other,second']);
  });

  it('keeps what came first, and leaves out what is excluded', () => {
    kaw.ui.loader.config({ ignoreBundledResources: (resource) => resource.startsWith('b/') });
    kaw.ui.require.preload({ 'a/X.js': [() => 1], 'b/X.js': [() => 1] });
    // A second entry for a resource that is already stored is ignored, so the value remains 1.
    kaw.ui.require.preload({ 'a/X.js': [() => 2] });

    expect(kaw.ui.requireSync('a/X')).toBe(1);
    // State 0 is that of a resource that the loader knows nothing about.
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
    // The message names the module that threw, not `a/User`, which was asked for. The original
    // error is kept as the cause.
    expect(error.message).toContain("Failed to execute 'a/Broken'");
    expect(error.cause).toBe(cause);
    // Asking again, this time synchronously, gives the same failure.
    expect(() => kaw.ui.requireSync('a/User')).toThrow("Failed to execute 'a/Broken'");
  });

  it('keeps the failure of one definition from the others of the same script', async () => {
    kaw.ui.require.preload({
      'a/bundle.js': `
        kaw.ui.define('a/Broken', [], () => { throw new Error('broken'); });
        kaw.ui.define('a/Whole', [], () => 'whole');`,
    });
    // Runs the script that holds both definitions. It succeeds as a whole, although the factory of
    // `a/Broken` throws.
    kaw.ui.requireSync('a/bundle');

    expect(await requireList(['a/Whole'])).toEqual(['whole']);
    await expect(requireList(['a/Broken'])).rejects.toThrow("Failed to execute 'a/Broken': broken");
  });

  // The last two rows define nothing and leave a global object. `old/style/Module.js` is looked up
  // as `old.style.Module`, which gives `c`; where that is absent, the shim names `old.Name`, which
  // gives `d`.
  it.each([
    ['its exports', `kaw.ui.define(['exports'], (exports) => { exports.a = 1; })`, { a: 1 }],
    ['new exports', `kaw.ui.define(['module'], (module) => { module.exports = 'b'; })`, 'b'],
    ['the global object', `globalThis.old = { style: { Module: 'c' } }`, 'c'],
    ['a global name of its own', `globalThis.old = { style: {}, Name: 'd' }`, 'd', ['old.Name']],
  ])('finds a value in %s', async (_place, text, value, exports?: string[]) => {
    kaw.ui.loader.config({ shim: { 'old/style/Module.js': { exports } } });
    kaw.ui.require.preload({ 'old/style/Module.js': text });
    expect(await requireList(['old/style/Module'])).toEqual([value]);
  });

  it('hands over a value that is a promise as it is', async () => {
    const promise = Promise.resolve('its result');
    kaw.ui.define('a/Promise', [], () => promise);
    const values: unknown[] = [];
    // Calls `require` directly, because the test has to look at `values` before the callback can
    // have run.
    kaw.ui.require(['a/Promise'], (value) => values.push(value));

    expect(values).toEqual([]); // never inside the call
    await vi.waitUntil(() => values.length > 0);
    // Identity matters here: the callback gets the promise, not the string that it resolves to.
    expect(values[0]).toBe(promise);
  });
});

describe('loading through the document', () => {
  it('loads what is missing, with its dependencies', async () => {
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

    const { guessResourceName } = kaw.ui.loader._;
    // The way back from a URL to a resource name ignores the query. A URL below no configured path
    // gives `undefined`.
    expect(guessResourceName('https://host/app/part/One.js?v=1')).toBe('app/part/One.js');
    expect(guessResourceName(new URL('base/lib/Two.js', document.baseURI).href)).toBe('lib/Two.js');
    expect(guessResourceName('https://elsewhere/app/One.js')).toBeUndefined();
  });

  it('finishes a module at once that still waits for others, when it is asked to', async () => {
    // The two routes give `a/Slow` different values, so the result tells which of them was used.
    answerScripts(() => `kaw.ui.define([], () => 'too late')`);
    platform.network.answer('resources/a/Slow.js', `kaw.ui.define([], () => 'slow')`);
    kaw.ui.define('a/Waiting', ['a/Slow'], (slow: string) => ({ slow }));
    const later = requireList(['a/Waiting', 'a/Slow']);
    expect(kaw.ui.require('a/Waiting')).toBeUndefined();

    // Does not wait for the script that is under way: it fetches `a/Slow` by request and then
    // finishes `a/Waiting` with it.
    const value = kaw.ui.requireSync('a/Waiting');
    expect(value).toEqual({ slow: 'slow' });
    // The earlier asynchronous request gets the very same object, so the factory has not run a
    // second time for it.
    expect((await later)[0]).toBe(value);
    await platform.flush();
    // The value of the synchronous request stays, whatever the script brings afterwards.
    expect(kaw.ui.require('a/Slow')).toBe('slow');
  });

  it('tries a second URL once, then fails', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(console, 'error').mockImplementation(() => {});
    // With debug sources the loader asks for the `-dbg` file first and falls back to the plain
    // one. The error names the URL that was tried last.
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
    // `c/B` needs `c/A`, which is still waiting for it, and gets `undefined` in its place: `B with
    // undefined`. `c/A` then receives that text.
    expect(await requireList(['c/A'])).toEqual(['A with B with undefined']);
  });
});

describe('a bundle', () => {
  // `lib/Single` lies below a bundled path without being in the bundle, and `more/all` brings a
  // module from outside its own folder.
  const contents: Record<string, string> = {
    'lib/all.js': `kaw.ui.require.preload({
      'lib/One.js': [['lib/inner/Two'], (two) => 'one, ' + two],
      'lib/Three.js': [[], () => 'three'],
    })`,
    'lib/inner/all.js': `kaw.ui.require.preload({ 'lib/inner/Two.js': [[], () => 'two'] })`,
    'lib/Single.js': `kaw.ui.define([], () => 'single')`,
    'more/all.js': `kaw.ui.require.preload({ 'other/Four.js': [[], () => 'four'] })`,
  };

  beforeEach(() => {
    // `lib/inner/Two` matches both paths. The longer one decides, so it comes from
    // `lib/inner/all`.
    kaw.ui.loader.config({ bundles: { lib: 'lib/all', 'lib/inner': 'lib/inner/all' } });
  });

  it('is fetched once, before the first module that it may bring', async () => {
    const requested = answerScripts((url) => contents[url.replace('resources/', '')]);

    // Both calls need `lib/all` at the same time and share one request for it.
    expect(await Promise.all([requireList(['lib/One', 'lib/Three']), requireList(['lib/One'])]))
      // the longest path tells the bundle
      .toEqual([['one, two', 'three'], ['one, two']]);
    // The bundle for `lib` has already arrived without this module, so the module is requested
    // from a file of its own.
    expect(await requireList(['lib/Single'])).toEqual(['single']);
    expect(requested).toEqual(
      ['lib/all', 'lib/inner/all', 'lib/Single'].map((name) => `resources/${name}.js`),
    );
  });

  it('may bring single modules, which are known before', async () => {
    kaw.ui.loader.config({ bundledModules: { 'more/all': ['other/Four'] } });
    const requested = answerScripts((url) => contents[url.replace('resources/', '')]);
    // Reads the state without loading anything, which the list of requests further down confirms.
    const isKnown = (name: string) => kaw.ui.loader._.getModuleState(`${name}.js`) !== 0;

    expect(['other/Four', 'other/Five'].map(isKnown)).toEqual([true, false]);
    expect(await requireList(['other/Four'])).toEqual(['four']);
    expect(requested).toEqual(['resources/more/all.js']);
  });

  it('comes at once for who asks so, also while it is under way', async () => {
    answerScripts((url) => contents[url.replace('resources/', '')]);
    // The same contents are offered on both routes, since the bundle is first asked for as a
    // script and then by a synchronous request.
    for (const [file, text] of Object.entries(contents)) {
      platform.network.answer(`resources/${file}`, text);
    }
    const later = requireList(['lib/One']);

    expect(kaw.ui.requireSync('lib/One')).toBe('one, two');
    expect(await later).toEqual(['one, two']);
  });

  it('that is missing is named, and can be tried again', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const requested = answerScripts(() => undefined);
    await expect(requireList(['lib/One'])).rejects.toThrow(/'lib\/One'.*resources\/lib\/all\.js/);
    // When the bundle fails, its module fails as well; no file `lib/One.js` is tried in its place.
    expect(requested).toHaveLength(1);

    kaw.ui.loader._.forgetFailures('lib/');
    answerScripts((url) => contents[url.replace('resources/', '')]);
    expect(await requireList(['lib/One'])).toEqual(['one, two']);
  });

  it('is left alone for modules that are kept out of bundles', async () => {
    // The prefix `lib/S` matches `lib/Single`, which is therefore requested directly and does not
    // pull in `lib/all`.
    kaw.ui.loader.config({ ignoreBundledResources: (resource) => resource.startsWith('lib/S') });
    const requested = answerScripts((url) => contents[url.replace('resources/', '')]);
    await requireList(['lib/Single']);
    expect(requested).toEqual(['resources/lib/Single.js']);
  });
});

it('tells who waits for whom in a cycle', async () => {
  const error = vi.fn();
  const nothing = () => {};
  const log = { isLoggable: () => true, error, warning: nothing, debug: nothing };
  // Gives the loader a log module to report to. The dependency names below have no files, so
  // nothing but the definitions themselves can complete the cycle.
  kaw.ui.loader._.defineModuleSync('kaw/base/Log.js', log);
  // Swallows the scripts that the loader appends, so that no answer, good or bad, interferes.
  vi.spyOn(document.head, 'appendChild').mockReturnThis();

  kaw.ui.define('A', ['C'], () => 1);
  kaw.ui.define('C', ['B'], () => 1);
  kaw.ui.define('B', ['A'], () => 1);
  // The third definition closes the cycle. The report walks from A along its dependencies until A
  // comes up again, one more space of indentation per step.
  expect(error).toHaveBeenCalledExactlyOnceWith(
    'Dependency cycle detected: ',
    'A.js\n  -> C.js\n   -> B.js\n    -> A.js',
    'kaw.ui.ModuleSystem',
  );
});

it('keeps the first value of a module', () => {
  // Silences the assertion and records it. The second definition is reported and dropped, without
  // an exception.
  const assertion = vi.spyOn(console, 'assert').mockReturnValue();
  const { defineModuleSync } = kaw.ui.loader._;
  defineModuleSync('a/Value.js', 'first');
  defineModuleSync('a/Value.js', 'second');

  expect(kaw.ui.require('a/Value')).toBe('first');
  expect(assertion).toHaveBeenCalledWith(false, 'Module a/Value.js is already settled');
});

it('gives a definition its own require, which refuses modules that have not run', () => {
  kaw.ui.require.preload({
    'a/b/Waiting.js': [() => 1],
    'a/b/Self.js': [['require'], (r: any) => r] as any,
  });
  // The module returns the `require` it was given, which resolves names relative to `a/b`.
  const require = kaw.ui.requireSync<typeof kaw.ui.require>('a/b/Self');

  // The factory is stored but has not run. The global `require` answers `undefined` in that case,
  // whereas the local one throws.
  expect(() => require('./Waiting')).toThrow(
    "Module 'a/b/Waiting.js' has not been loaded yet. Use require(['a/b/Waiting.js']) to load it.",
  );
  // `../` leads from `a/b` to `a`, which lies below the default folder `resources/`.
  expect(require.toUrl('../picture.png')).toBe('resources/a/picture.png');
});

it.each(['', '/'])(
  'finds modules on its own host only, with the URL "%s" for their folder',
  (url) => {
    kaw.ui.loader.config({ paths: { 'my/card': url } });
    // Joined carelessly to an empty URL or a slash, these names would be read as addresses of
    // another host: URL parsing takes backslashes for slashes and drops tabs. A path with a host
    // of its own in `paths` is a different matter and not covered here.
    const origins = [
      'x',
      '//evil.test/x',
      '\\\\evil.test/x',
      '\t//evil.test/x',
      'https://evil.test/x',
    ].map((name) => new URL(kaw.ui.require.toUrl(`my/card/${name}`), document.baseURI).host);
    expect(new Set(origins)).toEqual(new Set([location.host]));
  },
);

it('applies the base URL before all other options, and warns about unknown ones', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // `baseUrl` comes last in the object on purpose. The path still resolves to `x-url/y.png`, and
  // an unmapped name lands below `all/`.
  kaw.ui.loader.config({ paths: { x: 'x-url' }, colour: 'red', baseUrl: 'all/' } as any);

  expect(kaw.ui.require.toUrl('x/y.png')).toBe('x-url/y.png');
  expect(kaw.ui.require.toUrl('z')).toBe('all/z');
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    'configuration option colour not supported (ignored)',
  );
});

it('reports a request that the document refuses as an error of its own', () => {
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {
    // The `name` has a getter and no setter, so the loader can't simply assign to it. It has to
    // throw an error of its own that carries the message along.
    throw Object.defineProperty(new Error('offline'), 'name', { get: () => 'NetworkError' });
  });
  expect(() => kaw.ui.requireSync('far/away')).toThrow(/failed to load 'far\/away'.*offline/);
});

describe('homes', () => {
  it('keep modules of one name apart, each with what lies beside it, also when that is loaded later', async () => {
    const { openHome } = kaw.ui.loader._;
    const requested = answerScripts((url) =>
      url.endsWith('Late.js')
        ? `kaw.ui.define([], () => 'late of ${url}')`
        : `kaw.ui.define(['require'], (require) => () => new Promise((done) => require(['./Late'], done)))`,
    );
    const enter = (host: string) => openHome('my/card', `https://${host}/`, host);
    const load = async (host: string) => {
      // Decides which home the name `my/card` stands for from now on, so it must come before the
      // modules are required.
      enter(host);
      const [loadLate] = await requireList(['my/card/Main']);
      return loadLate as () => Promise<string>;
    };
    const one = await load('one');
    const other = await load('other');

    // The home `other` is the current one at this point. `./Late` nevertheless comes from the host
    // that this `Main` was loaded from.
    expect(await one()).toBe('late of https://one/Late.js');
    expect(await other()).toBe('late of https://other/Late.js');
    expect(await load('one')).toBe(one);
    // Two times `Main` and two times `Late`. Opening the home `one` again reuses its module, which
    // the identity check above shows too.
    expect(requested).toHaveLength(4);
    expect(kaw.ui.require.toUrl('my/card/a.json')).toBe('https://one/a.json');
  });
});
