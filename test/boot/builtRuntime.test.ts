import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { prepareStart, startBuilt } from '../../tools/startBuilt.ts';

const root = join(import.meta.dirname, '../..');
let dist: string;

beforeAll(() => {
  dist = mkdtempSync(join(tmpdir(), 'runtime-'));
  const build = ['--import', './tools/typescript.mjs', 'tools/build.ts', '--to', dist];
  execFileSync(process.execPath, build, { cwd: root });
}, 60_000);

afterAll(() => rmSync(dist, { recursive: true }));

describe.each(['android', 'ios'] as const)('the built runtime on %s', (name) => {
  it('asks nothing of the app before it says that it has started', () => {
    const { platform, start } = prepareStart(dist, name);
    const { Integration } = platform.window as any;
    const calls: string[] = [];
    for (const [operation, run] of Object.entries<any>(Integration)) {
      Integration[operation] = (...args: unknown[]) => {
        calls.push(operation);
        return run(...args);
      };
    }
    start();
    expect(calls).toEqual(['sendEvent']);
    platform.close();
  });

  it('starts, tells the native app, and shows a control with a text of its library', async () => {
    const platform = startBuilt(dist, name);
    const { kaw, document } = platform.window as any;
    expect(platform.events).toEqual([{ name: 'zt5Booted', payload: null }]);

    platform.run(`
      const { requireSync } = kaw.ui;
      const Lib = requireSync('kaw/ui/core/Lib');
      const text = Lib.getResourceBundleFor('kaw.ui.core', 'de').getText('EnterInt');
      new (requireSync('kaw/m/Text'))('greeting', { text }).placeAt('content');
      Lib.load('kaw.m').then((library) => { window.loaded = library; });
    `);
    await platform.flush();

    expect(kaw.ui.getCore().bReady).toBe(true);
    expect(document.getElementById('greeting').textContent).toBe('Geben Sie eine ganze Zahl ein.');
    expect((platform.window as any).loaded).toMatchObject({
      name: 'kaw.m',
      dependencies: ['kaw.ui.core'],
    });
    // everything else came with the runtime
    expect(platform.network.requests.map(({ url }) => url)).toEqual([
      'https://cards.example/resources/kaw/ui/core/messagebundle_de.properties',
      'https://cards.example/resources/kaw/ui/core/cldr/en.json',
    ]);
    platform.close();
  });
});

it('starts in debug mode too, where bundles of libraries are left out', async () => {
  const platform = startBuilt(dist, 'android', '?kaw-ui-debug=true');
  const { ui } = (platform.window as any).kaw;
  await platform.flush();

  expect(platform.events).toEqual([{ name: 'zt5Booted', payload: null }]);
  expect([ui.loader.config().debugSources, ui.getCore().bReady]).toEqual([true, true]);
  platform.close();
});
