/*
 * Drives the kernel and the bundle loader through a real module loader, with bundles defined as
 * modules on the spot. The loader tests go through load, which starts the bundle loader on the
 * current kernel and settles once loading has succeeded or failed; results are then read back from
 * that kernel. The module loader is shared by the whole file, while the kernel is replaced before
 * each test. The last test needs no kernel and checks the style sheet plugin alone.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { LoaderConfiguration } from '../../../src/kaw/bi/framework/BundleLoader/BundleContexts.ts';
import BundleLoader from '../../../src/kaw/bi/framework/BundleLoader/BundleLoader.ts';
import ImportPlugin from '../../../src/kaw/bi/framework/BundleLoader/ImportPlugin.ts';
import DIKernel from '../../../src/kaw/bi/framework/kernel/DIKernel.ts';
import type { DeclaredBundle } from '../../../src/kaw/bi/framework/types.ts';
import CssPlugin from '../../../src/kaw/viz/libs/CssPlugin.ts';
import installModuleLoader from '../../../src/kaw/viz/moduleloader/installModuleLoader.ts';

const { define, require } = installModuleLoader();
globalThis.requirejs = require;
let kernel: DIKernel;
/**
 * Numbers the contexts, so that no two calls of load share one by name.
 */
let loaders = 0;

beforeEach(() => {
  kernel = new DIKernel();
});

function load(ids: string[], bundles: DeclaredBundle[], configuration?: LoaderConfiguration) {
  for (const bundle of bundles) {
    // The last part of the id names the module: 'x.main' is defined as 'main-bundle'.
    define(`${bundle.id.split('.').at(-1)}-bundle`, bundle);
  }
  // This has to precede the look-up below, because the kernel is new in each test and loadBundles
  // is fetched from it by name.
  BundleLoader.init(kernel, { requireConfig: { context: `loader${++loaders}` }, ...configuration });
  const loadBundles = kernel.getInstance<BundleLoader['loadBundles']>('bundleLoader.loadBundles')!;
  return new Promise<void>((done, failed) => loadBundles(ids, done, failed));
}

describe('the kernel', () => {
  it('builds an instance once, from the providers that are not being built', () => {
    const factory = vi.fn((earlier, all) => ({ earlier, all }));
    kernel.register({ provide: 'x', instance: 'first' });
    kernel.register({ provide: 'x', instance: 'second' });
    // The factory wins over the instance given beside it. While it runs, its own component is left
    // out, so 'x' means the latest of the others, 'second', and '*x' lists 'first' and 'second'.
    kernel.register({ provide: 'x', instance: 'ignored', factory, dependencies: ['x', '*x'] });

    expect(kernel.getInstance('x')).toEqual({ earlier: 'second', all: ['first', 'second'] });
    expect(kernel.getAllInstances('x')).toHaveLength(3);
    expect(factory).toHaveBeenCalledOnce();
  });

  it('refuses an empty component, and forgets one whose factory fails', () => {
    kernel.register({ provide: 'x', instance: 'sound' });
    // Parsing '{' throws a SyntaxError. The component is then dropped, and the second request
    // below falls back to 'sound'.
    kernel.register({ provide: 'x', factory: () => JSON.parse('{') });

    expect(() => kernel.register({ id: 'c', provide: 'x', instance: '' })).toThrow(
      'component c cannot be registered - valid instance or factory not provided',
    );
    expect(() => kernel.getInstance('x')).toThrow(SyntaxError);
    expect(kernel.getInstance('x')).toBe('sound');
  });
});

describe('the bundle loader', () => {
  it('loads what a bundle names, and gives each component the services before it', async () => {
    define('widget', 'the widget');
    // 'x.base' is not requested but comes in through loadAfter, and 'x.missing', which nothing
    // defines, does not make the load fail.
    await load(
      ['x.main', 'x.missing'],
      [
        { id: 'x.base', components: [{ provide: 'core', instance: 'the core' }] },
        {
          id: 'x.main',
          version: '2.0',
          loadAfter: ['x.base'],
          dependencies: ['core'],
          components: [
            { provide: 'a', module: 'widget' },
            { provide: 'b', instance: { parts: ['module!widget'], none: null } },
            { provide: 'c', factory: (...given) => given },
            { provide: 'd', factory: (...given) => given, includedDependencies: ['*a'] },
          ],
        },
      ],
      { baseUrl: 'charts/', repoPath: 'bundles' },
    );

    // A factory without a list of its own receives the bundle's dependencies first, then the
    // instances of the components before it. With such a list, 'd' receives only what that names:
    // one array of all 'a' instances.
    expect(kernel.getInstance('c')).toEqual([
      'the core',
      'the widget',
      { parts: ['the widget'], none: null },
    ]);
    expect(kernel.getInstance('d')).toEqual([['the widget']]);
    expect(kernel.get('a')!.exportedMetadata).toMatchObject({
      id: 'x.main.a',
      framework: { bundleUrl: 'charts/bundles/x/x.main', bundleVersion: '2.0' },
    });
  });

  it('asks the component filter, and runs a guest in the context of its host', async () => {
    const isComponentEnabled = ({ provide }: { provide: string }) => provide !== 'unwanted';
    const helpers = () => kernel.getInstance<any>('bundleLoader.getHelpers');
    define('shared', {});
    await load(
      ['host', 'guest'],
      [
        {
          id: 'host',
          components: [
            { provide: 'bundleLoader.componentFilter', instance: { isComponentEnabled } },
            { provide: 'unwanted', instance: 1 },
            { provide: 'ofHost', module: 'shared' },
          ],
        },
        { id: 'guest', hostBundle: 'host', components: [{ provide: 'ofGuest', module: 'shared' }] },
      ],
    );

    expect(kernel.get('unwanted')).toBeUndefined();
    // toBe compares identity, so the guest must have received the very object that the context of
    // the host hands out.
    expect(kernel.getInstance('ofGuest')).toBe(helpers().getRequireContext('host')('shared'));
    expect(kernel.getInstance('ofGuest')).toBe(kernel.getInstance('ofHost'));
  });

  it('loads a host that only its guest names', async () => {
    const components = [{ provide: 'ofHost', instance: 1 }];
    await load(
      ['lodger'],
      [
        { id: 'house', components },
        { id: 'lodger', hostBundle: 'house', loadAfter: ['house'] },
      ],
    );

    expect(kernel.getInstance('ofHost')).toBe(1);
  });

  // The two 'Infinity' cases are a component that includes its own service, and one that includes
  // a service which a later component provides.
  it.each<[Omit<DeclaredBundle, 'id'>, string]>([
    [{ hostBundle: 'h' }, "Bundle 'bad' specified an invalid hostBundle of 'h'"],
    [{ components: [{ provide: 'a' }] }, 'component bad.a cannot be registered'],
    [
      { components: [{ provide: 'a', instance: 1, includedDependencies: ['*a'] }] },
      'Infinity and beyond!',
    ],
    [
      {
        components: [
          { provide: 'a', instance: 1, includedDependencies: ['b'] },
          { provide: 'b', instance: 1 },
        ],
      },
      'Infinity and beyond!',
    ],
  ])('fails for %j', async (bundle, reason) => {
    // A load that succeeds would yield undefined, on which toContain fails too, so a missing error
    // cannot go unnoticed.
    expect(await load(['bad'], [{ id: 'bad', ...bundle }]).catch(String)).toContain(reason);
  });

  it('lets a bundle import only what another exports', async () => {
    define('open/door', 'come in');
    // The export works as a prefix: 'open/' covers 'open/door', and the slash in front of the
    // imported name below makes no difference.
    await load(['house'], [{ id: 'house', exports: ['open/'] }]);
    // The plugin reports through one function that also carries an error method, so resolve and
    // reject are joined into such a callback.
    const importing = (name: string) =>
      new Promise((done, error) =>
        new ImportPlugin(kernel).load(name, null, Object.assign(done, { error })),
      );

    expect(await importing('house:/open/door')).toBe('come in');
    await expect(importing('house:safe')).rejects.toThrow(
      'Attempting to import safe which is not exported by house',
    );
    await expect(importing('hut:door')).rejects.toThrow(
      'Error importing door from non-existent bundle hut',
    );
  });

  it('answers requests from the resources that a bundle carries, until that is ended', async () => {
    // Settles after a failed request too, because loadend follows either outcome; anything but
    // status 200 gives false.
    const request = () =>
      new Promise((resolve) => {
        const xhr = new XMLHttpRequest();
        xhr.onloadend = () => resolve(xhr.status === 200 && xhr.responseText);
        xhr.open('GET', 'https://cards.example/charts/x/x.pack/texts/a.txt?v=1');
        xhr.send();
      });
    define('resource:texts/a.txt', 'carried');
    await load(['x.pack'], [{ id: 'x.pack' }], { baseUrl: 'charts/', enableXHRInterceptor: true });

    expect(await request()).toBe('carried');
    kernel.getInstance<() => void>('bundleLoader.uninstallInterceptor')!();
    expect(await request()).toBe(false);
  });
});

it("links a carried style sheet, whose plain references lead to the sheet's folder", async () => {
  const plugin = new CssPlugin(
    () => `a{b:url("img/x.png");c:url("");d:url(https://x.example/y.png)}`,
  );
  const done = Object.assign(vi.fn(), { error: vi.fn() });
  // the document would start a load of its own
  const append = vi.spyOn(document.head, 'appendChild').mockImplementationOnce((link) => link);
  plugin.load(plugin.normalize('theme/chart', String), {}, done);
  const link = append.mock.calls[0][0] as HTMLLinkElement;

  expect(link.getAttribute('bundle_cache_src')).toBe('theme/chart.css');
  // The sheet is read back through the link's own address, against which a relative reference
  // would go astray, so that one is made absolute. The empty and the already absolute reference
  // stay as they are.
  expect(await (await fetch(link.href)).text()).toBe(
    'a{b:url(https://cards.example/theme/img/x.png);c:url("");d:url(https://x.example/y.png)}\n' +
      '/*# sourceURL=https://cards.example/theme/chart.css */',
  );
  // The error event settles the outcome, so the load event after it must not report success.
  link.dispatchEvent(new Event('error'));
  link.dispatchEvent(new Event('load'));
  expect(done.error).toHaveBeenCalledWith(new Error(`Failed to load ${link.href}`));
  expect(done).not.toHaveBeenCalled();
});
