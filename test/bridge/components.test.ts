/** A card that brings its own component, on the built files and through the bridge. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const FOLDER = 'https://files.example/component';

/**
 * Takes the place of the example's Component.js and runs inside the app. The chart marks its own
 * element with data-drawn once renderComplete fires, which lets a test see from outside that the
 * component got the event.
 */
const CHART_COMPONENT = `
  kaw.ui.define(
    [
      'kaw/ui/core/UIComponent',
      'kaw/ui/model/json/JSONModel',
      'kaw/viz/zt5/controls/VizFrame',
      'kaw/viz/zt5/controls/common/feeds/FeedItem',
      'kaw/viz/zt5/data/FlattenedDataset',
    ],
    (UIComponent, JSONModel, VizFrame, FeedItem, Dataset) =>
      UIComponent.extend('examples.component.Component', {
        createContent: () =>
          new VizFrame({
            width: '400px',
            height: '300px',
            models: new JSONModel([{ day: 'Mon', pallets: 4 }, { day: 'Tue', pallets: 1 }]),
            dataset: new Dataset({
              dimensions: { name: 'Day', value: '{day}' },
              measures: { name: 'Pallets', value: '{pallets}' },
              data: { path: '/' },
            }),
            feeds: [
              new FeedItem({ uid: 'categoryAxis', type: 'Dimension', values: ['Day'] }),
              new FeedItem({ uid: 'valueAxis', type: 'Measure', values: ['Pallets'] }),
            ],
            renderComplete: (event) => event.getSource().getDomRef().setAttribute('data-drawn', ''),
          }),
      }),
  );`;

/** The button takes its text from a module that loads with the press. */
const LATE_COMPONENT = `
  kaw.ui.define(['kaw/ui/core/UIComponent', 'kaw/m/Button'], (UIComponent, Button) =>
    UIComponent.extend('examples.component.Component', {
      createContent: () =>
        new Button({
          text: 'More',
          press: (event) => {
            const button = event.getSource();
            kaw.ui.require(['examples/deliveries/Late'], (text) => button.setText(text));
          },
        }),
    }),
  );`;

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  // A new app for each test, so that network answers, loaded modules, cards and log entries of one
  // test cannot reach another.
  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
  });

  // A function because the app changes with each test and the manifest with each load: it has to
  // be read again after every step.
  const card = () => app.manifestOf('dock')?.['kaw.card'];
  const load = () => app.call('refreshCard', 'dock', `${FOLDER}/manifest.json`);
  // Asked for a single name, require hands back the module itself without waiting. The last test
  // relies on getting nothing for a module that has not been loaded.
  const module = (path: string) => app.platform.window.kaw.ui.require<any>(`kaw/ui/core/${path}`);

  it.each(['Component.js', 'Main.controller.js'])(
    'asks again for its %s, which has come without its text',
    async (file) => {
      // The answer succeeds but is empty, unlike the 404 further down, so the failure shows only
      // when the text is used.
      app.platform.network.answer(`${FOLDER}/${file}`, '');
      await load();
      expect(card().content.message.type).toBe('error');

      const text = readFileSync(
        join(import.meta.dirname, '../../examples/component', file),
        'utf8',
      );
      // The same address now has its real text. The second load can succeed only if the empty
      // answer was not kept from the first.
      app.platform.network.answer(`${FOLDER}/${file}`, text);
      await load();
      // Compared as a whole, so that no error message may remain beside the height.
      expect(card().content).toEqual({ minHeight: '12rem' });
    },
  );

  it('loads component, view, controller and model from beside the manifest, and runs them', async () => {
    await load();
    const { document } = app.platform.window;
    const shown = document.querySelector('.kawUiComponentContainer');
    expect(shown?.textContent).toMatch(
      /Expected today.*Harbour Timber.*4 pallets.*Lind Fasteners.*1 pallet/,
    );
    expect([card().header.title, card().content, logged]).toEqual([
      'Deliveries',
      { minHeight: '12rem' },
      [],
    ]);

    // The rendered list item leads back to its control by its id, and the press is fired on the
    // control. The index 1 is the second delivery, whose address must be the one opened.
    module('Element').getElementById(shown?.querySelectorAll('li')[1].id).firePress();
    await app.platform.flush();
    expect(app.platform.openedUrls).toEqual(['https://shop.example/deliveries/D-102']);

    await load();
    // After a second load of the same card one component is registered, not two: the former one
    // has to go when its successor comes.
    expect([module('ComponentRegistry').size, logged]).toEqual([1, []]);
  });

  it.each(['Component.js', 'Main.view.xml', 'Main.controller.js'])(
    'answers an error while %s is missing, and the card once it is there',
    async (file) => {
      const text = readFileSync(
        join(import.meta.dirname, '../../examples/component', file),
        'utf8',
      );
      app.platform.network.answer(`${FOLDER}/${file}`, { status: 404 });
      await load();
      // The content is searched as text, so the check does not depend on where in it the message
      // stands.
      expect(JSON.stringify(card().content)).toContain('Card content failed to create component');
      // One load that fails must still send exactly one manifest to the native side.
      expect(app.received('updatedManifest')).toHaveLength(1);

      app.platform.network.answer(`${FOLDER}/${file}`, text);
      await load();
      expect(card().content).toEqual({ minHeight: '12rem' });
    },
  );

  it('draws a chart that the component has made, and tells it so', async () => {
    app.platform.network.answer(`${FOLDER}/Component.js`, CHART_COMPONENT);
    await load();

    const { document } = app.platform.window;
    // One mark for each of the two days in the component's own model.
    expect(document.querySelectorAll('.v-datapoint')).toHaveLength(2);
    // Climbs from the drawn chart to an element with the mark that the component sets in
    // renderComplete, so drawing and event are checked together.
    expect(document.querySelector('.v-m-root')?.closest('[data-drawn]')).not.toBeNull();
    expect(logged).toEqual([]);
  });

  it('finds what its card needs later also when another card of the same address has gone', async () => {
    app.platform.network.answer(`${FOLDER}/Component.js`, LATE_COMPONENT);
    app.platform.network.answer(`${FOLDER}/Late.js`, "kaw.ui.define([], () => 'All of it')");
    await load();
    // Both cards load their component from the same address, and the second is destroyed before
    // the first has asked for its late module. What maps that module's name to the address must
    // outlive the card that has gone.
    await app.call('refreshCard', 'gate', `${FOLDER}/manifest.json`);
    await app.call('destroyCard', 'gate');

    const button = app.platform.window.document.querySelector<HTMLElement>('.kawMBtn')!;
    button.click();
    // The press only starts the loading of the module, so the text changes from 'More' to 'All of
    // it' after the flush.
    await app.platform.flush();
    expect([button.textContent, logged]).toEqual(['All of it', []]);
  });

  it('runs nothing of components for a card of another type', async () => {
    await app.call('refreshCard', 'orders', 'https://files.example/list/manifest.json');
    // The filter keeps the names of modules that are loaded, so an empty list means none of them
    // is. This holds only in an app that has not shown a component card before.
    expect(['Component', 'ComponentRegistry', 'mvc/View'].filter(module)).toEqual([]);
  });
});
