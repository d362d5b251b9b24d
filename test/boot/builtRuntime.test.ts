/*
 * Starts the built files, not the sources, in a simulated platform and watches them from outside:
 * the events sent to the app, the requests made and the resulting page. Code given to platform.run
 * works inside that platform and leaves its findings on its window, where the test picks them up.
 * Since much of it goes on asynchronously, platform.flush has to come between an action and the
 * look at its result. Closing the platform ends a test's use of it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { engineOf, prepareStart, startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const readable = useBuild('--readable');

// The second engine's runner falls back to the first without a word.
it('runs on the engine that the command has asked for', () => {
  const { platform } = prepareStart(dist, 'ios');
  // Without ENGINE in the environment the tests expect V8.
  expect(engineOf(platform)).toBe(process.env.ENGINE ?? 'V8');
  platform.close();
});

describe.each(['android', 'ios'] as const)('the built runtime on %s', (name) => {
  it('asks nothing of the app before it says that it has started', () => {
    const { platform, start } = prepareStart(dist, name);
    const { Integration } = platform.window as any;
    const calls: string[] = [];
    // The wrapping has to happen between prepareStart and start, so that calls made while the
    // runtime starts are seen. Each wrapper notes the name and passes the call on, which leaves
    // the behaviour as it was.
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

    // The text comes from the German bundle and is put into a control that is then placed on the
    // page, so that one look at the element proves the loader, the texts and the rendering
    // together.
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
      'https://cards.example/resources/kaw/ui/core/cldr/en.json',
      'https://cards.example/resources/kaw/ui/core/messagebundle_de.properties',
    ]);
    platform.close();
  });

  it('changes a bound form in place', async () => {
    const platform = startBuilt(dist, name);
    const { document } = platform.window;
    // The backslash keeps the outer template string from filling in the braces. The runtime gets a
    // plain dollar sign there, and the expression binds to the row itself: 'a' becomes 'A'.
    platform.run(`
      const load = kaw.ui.requireSync;
      const [Label, Text, VBox] = ['Label', 'Text', 'VBox'].map((name) => load('kaw/m/' + name));
      const JSONModel = load('kaw/ui/model/json/JSONModel');
      window.model = new JSONModel({ price: 1234.5, rows: ['a', 'b'] });
      window.form = new VBox('form', {
        models: model,
        items: [
          new Label({ text: 'Price', labelFor: 'price' }),
          new Text('price', {
            text: "{path: '/price', type: 'kaw.ui.model.type.Float', formatOptions: {minFractionDigits: 2}} EUR",
          }),
          new VBox('rows', {
            items: { path: '/rows', template: new Text({ text: '{= \${}.toUpperCase() }' }) },
          }),
        ],
      }).placeAt('content');
    `);
    await platform.flush();

    // These elements are fetched before the model changes, so that the comparisons further down
    // can tell an updated element from a new one with the same content.
    const [price, rows] = ['price', 'rows'].map((id) => document.getElementById(id)!);
    const [firstRow] = rows.children;
    expect([price.textContent, rows.textContent]).toEqual(['1,234.50 EUR', 'AB']);

    // Of the rows, the first stays, the second changes from b to x and a third is added. This
    // shows both an update and an insertion.
    platform.run(`model.setProperty('/price', 2); model.setProperty('/rows', ['a', 'x', 'c']);`);
    await platform.flush();
    expect([price.textContent, rows.textContent]).toEqual(['2.00 EUR', 'AXC']);
    // Comparing the objects matters here: a form drawn anew would show the same text in other
    // elements.
    expect(document.getElementById('price')).toBe(price);
    expect(rows.children[0]).toBe(firstRow);

    platform.run('form.destroy()');
    await platform.flush();
    expect(document.getElementById('content')!.childElementCount).toBe(0);
    platform.close();
  });
});

// The start must end the same way when the loader asks for debug sources: one event, and a core
// that is ready.
it('starts in debug mode too, where bundles of libraries are left out', async () => {
  const platform = startBuilt(dist, 'android', { query: '?kaw-ui-debug=true' });
  const { ui } = (platform.window as any).kaw;
  await platform.flush();

  expect(platform.events).toEqual([{ name: 'zt5Booted', payload: null }]);
  expect([ui.loader.config().debugSources, ui.getCore().bReady]).toEqual([true, true]);
  platform.close();
});

it('tells file and line in the stack traces of a readable build', () => {
  const platform = startBuilt(readable, 'android');
  // The value of the last expression comes back from run, here the stack of the error that create
  // throws for texts.json.
  const stack = platform.run(`
    try {
      kaw.ui.requireSync('kaw/base/i18n/ResourceBundle').create({ url: 'texts.json' });
    } catch (error) {
      error.stack;
    }
  `) as string;

  // Takes the first place in the stack whose path begins with kaw/, which must also be a path
  // below the source folder, since the file is read from there.
  const [, file, line] = stack.match(/\((kaw\/.*?):(\d+)/)!;
  const source = readFileSync(join(import.meta.dirname, '../../src', file), 'utf8').split('\n');
  expect(source[Number(line) - 1]).toContain('throw new');
  platform.close();
});

describe('a library on demand', () => {
  // The name of the package's file stands as a string in a bundle that contains it. The runtime
  // must do without it, and the library that uses it brings it along.
  it('has the outside packages that nobody else needs', () => {
    const hasFormats = (file: string) =>
      readFileSync(join(dist, file), 'utf8').includes('"d3-format.js"');
    const files = ['runtime.js', 'resources/kaw/viz/classic/library-preload.js'];
    expect(files.map(hasFormats)).toEqual([false, true]);
  });

  // All three ways end in done with the same class, so the checks can be shared.
  it.each([
    ['require', `kaw.ui.require(['kaw/suite/ui/commons/Timeline'], done)`],
    ['requireSync', `done(kaw.ui.requireSync('kaw/suite/ui/commons/Timeline'))`],
    [
      'an XML view',
      `kaw.ui.requireSync('kaw/ui/core/mvc/XMLView').create({
        definition: '<mvc:View xmlns:mvc="kaw.ui.core.mvc" xmlns="kaw.suite.ui.commons"><Timeline/></mvc:View>',
      }).then((view) => done(view.getContent()[0].constructor))`,
    ],
  ])('is fetched once when %s asks for one of its modules', async (_way, code) => {
    const platform = startBuilt(dist, 'android');
    // Has to run before the code under test, which calls done by its name.
    platform.run(
      `const done = (Timeline) => { window.found = Timeline.getMetadata().getName(); };`,
    );
    platform.run(code);
    await platform.flush();

    expect(platform.run('window.found')).toBe('kaw.suite.ui.commons.Timeline');
    const scripts = platform.network.requests.filter(({ url }) => /suite.*\.js$/.test(url));
    // Exactly one script may be requested: a second would mean that the library was fetched twice,
    // or a module by itself beside it.
    expect(scripts.map(({ url }) => url)).toEqual([
      expect.stringMatching(/kaw\/suite\/ui\/commons\/library-preload\.js$/),
    ]);
    platform.close();
  });

  it('brings the classic charts, which bin a cross table for their modules', async () => {
    const platform = startBuilt(dist, 'android');
    // With two bins the greatest value keeps its own, FR with 40, and the rest is added up as
    // Others: 5 for DE and 20 for ES make 25, while the null of IT adds nothing.
    platform.run(`
      kaw.ui.requireSync('kaw/ui/core/Lib').load('kaw.viz.classic').then(() => {
        const load = (name) => kaw.ui.requireSync('kaw/viz/classic/' + name);
        const land = { name: 'land', values: ['DE', 'FR', 'IT', 'ES'] };
        const dataset = new (load('api/data/CrosstableDataset'))();
        dataset.data({
          analysisAxis: [{ index: 1, data: [land] }],
          measureValuesGroup: [{ index: 1, data: [{ name: 'sales', values: [[5, 40, null, 20]] }] }],
        });
        const [{ feeds }] = load('feeds/XY').feeds;
        const adapter = load('data/createDataAdapter')(feeds, dataset._crosstableDataset);

        const modules = load('modules/Manifest');
        modules.register(...load('modules/manifests/DataTransform').module);
        const transform = modules.get('kaw.viz.modules.datatransform').execute();
        transform.data(adapter).properties({ autoBinning: { enable: true, binNumber: 2 } });
        const [labels] = adapter.getAnalysisAxisDataByIdx(0).values;
        const [values] = adapter.getMeasureValuesGroupDataByIdx(0).values;
        window.seen = labels.rows.map(({ val }, row) => val + ' ' + values.rows[0][row].val);
      });
    `);
    await platform.flush();

    expect(platform.run('window.seen')).toEqual(['FR 40', 'Others 25']);
    platform.close();
  });

  it.each([
    ['in one file', '', ['library-preload.js']],
    [
      'module by module in debug mode',
      '?kaw-ui-debug=true',
      ['library-dbg.js', 'framework/common/util/Constants-dbg.js'],
    ],
  ])('comes %s', async (_way, query, files) => {
    const platform = startBuilt(dist, 'android', { query });
    platform.run(`
      kaw.ui.requireSync('kaw/ui/core/Lib').load('kaw.viz').then(() => {
        kaw.ui.require(['kaw/viz/framework/common/util/Constants'], (constants) => {
          window.isThere = !!constants;
        });
      });
    `);
    await platform.flush();

    expect(platform.run('window.isThere')).toBe(true);
    // Cuts each address down to the path below kaw/viz/; requests for anything else give an empty
    // array and vanish in flatMap.
    const scripts = platform.network.requests.flatMap(
      ({ url }) => url.match(/kaw\/viz\/(.*\.js)$/)?.[1] ?? [],
    );
    // Other scripts may have been requested too, so these files need only be among them.
    expect(scripts).toEqual(expect.arrayContaining(files));
    platform.close();
  });
});
