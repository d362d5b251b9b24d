/*
 * Checks cards that show a whole component: its creation, the hooks it gets called on, the data
 * and models handed to it, and its end together with the card. Each test defines a new component
 * class with spied hooks and a manifest that refers to it by id. The instances are not returned by
 * the card but read from the `this` values that the spy of onCardReady has recorded, so they are
 * available only after the card has been shown.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { UIComponent } from '../../../../../src/kaw/ui/core/UIComponent.ts';
import type { CardManifest } from '../../../../../src/kaw/ui/integration/manifest.ts';
import { platform } from '../../../../support/platform.ts';
import { resolved, show } from '../widgets/cards.ts';

/**
 * Runs on through all tests. Classes and modules are registered globally by name, so a repeated id
 * would meet the component of an earlier test.
 */
let count = 0;

function defineCard() {
  const id = `test.tile${count++}`;
  const hooks = {
    onCardReady: vi.fn(),
    tileSetVisible: vi.fn(),
    tileRefresh: vi.fn(),
    exit: vi.fn(),
  };
  // The spies belong to the class and are shared by its instances; their recorded contexts tell
  // which instance was called.
  const Tile = UIComponent.extend(`${id}.Component`, {
    ...hooks,
    createContent: () => new Text({ text: 'inside' }),
  });
  // Registers the class under the path that follows from its id, such as
  // 'test/tile0/Component.js', so no request is needed to load it. Only the first dot is replaced,
  // which is enough as an id here has just one.
  kaw.ui.loader._.defineModuleSync(`${id.replace('.', '/')}/Component.js`, Tile);
  const configuration = { componentData: { size: 2 } };
  const manifest = {
    'kaw.app': { id },
    'kaw.card': { type: 'Component', configuration },
  } as CardManifest;
  return { hooks, manifest, configuration };
}

it('shows the component, tells it of its card, and ends it with the card', async () => {
  const { hooks, manifest, configuration } = defineCard();
  const card = await show(manifest);
  card.refreshData();
  await platform.flush();

  const component = hooks.onCardReady.mock.contexts[0] as UIComponent;
  expect([
    card.isReady(),
    card.getDomRef()?.querySelector('.kawUiComponentContainer')?.textContent,
  ]).toEqual([true, 'inside']);
  expect([hooks.onCardReady.mock.calls[0][0] === card, component.getComponentData()?.size]).toEqual(
    [true, 2],
  );
  // The refresh of the card must reach the component exactly once, and the first display must not
  // count as one.
  expect([hooks.tileSetVisible.mock.lastCall, hooks.tileRefresh.mock.calls.length]).toEqual([
    [true],
    1,
  ]);
  expect(resolved(card).configuration).toEqual(configuration);

  card.destroy();
  expect(hooks.exit).toHaveBeenCalledTimes(1);
});

it('hands the parameters that data has filled to the component as they came', async () => {
  const { hooks, manifest } = defineCard();
  // Replaces componentData as a whole, so the size from the definition is gone and only the
  // placeholder for the parameter is left.
  Object.assign(manifest['kaw.card']!.configuration!, {
    parameters: { hive: { value: '' } },
    componentData: { hive: '{{parameters.hive}}' },
  });
  const opener = await show({
    'kaw.app': { id: 'test.opener' },
    'kaw.card': { type: 'List', data: { json: {} }, content: {} },
  } as CardManifest);
  // The value has the form of a binding, with braces around it. It has to arrive as plain text and
  // must not be resolved as a path on its way through the manifest.
  opener.showCard({ manifest, parameters: { hive: '{3F2504E0-4F89}' } });
  await platform.flush();

  const component = hooks.onCardReady.mock.contexts[0] as UIComponent;
  expect(component.getComponentData()?.hive).toBe('{3F2504E0-4F89}');
});

it('gives two cards with one id the models from their own folders, in every language', async () => {
  const { hooks, manifest } = defineCard();
  const models = {
    '': { type: 'kaw.ui.model.json.JSONModel', uri: 'data.json' },
    i18n: {
      type: 'kaw.ui.model.resource.ResourceModel',
      settings: { bundleName: `${manifest['kaw.app']!.id}.texts`, supportedLocales: ['en', 'de'] },
    },
  };
  const folders = ['https://cards.example/a', 'https://cards.example/b'];
  // Both cards share id, bundle name and manifest and load at the same time; only the base URL
  // differs. A cache keyed by id or bundle name alone would give one card the texts of the other.
  const showing = folders.map((baseUrl) => {
    platform.network.answer(`${baseUrl}/data.json`, JSON.stringify({ baseUrl }));
    platform.network.answer(`${baseUrl}/texts_en.properties`, `from=from ${baseUrl}`);
    platform.network.answer(`${baseUrl}/texts_de.properties`, `from=aus ${baseUrl}`);
    return show({ ...manifest, 'kaw.zt5': { models } }, { baseUrl });
  });
  await Promise.all(showing);

  const components = hooks.onCardReady.mock.contexts as UIComponent[];
  const textModels = components.map((each) => each.getModel('i18n')!);
  const texts = () => textModels.map((each) => each.getProperty('from'));
  expect(components.map((each) => each.getModel()?.getProperty('/baseUrl'))).toEqual(folders);
  expect(texts()).toEqual(folders.map((folder) => `from ${folder}`));

  Localization.setLanguage('de');
  onTestFinished(() => Localization.setLanguage(null));
  // Passes the language change on to the models by hand. The flush after it lets the German texts
  // load, which must again come from each card's own folder.
  for (const model of textModels) {
    model._handleLocalizationChange?.();
  }
  await platform.flush();
  expect(texts()).toEqual(folders.map((folder) => `aus ${folder}`));
});

it('makes no component for an abstract preview', async () => {
  const { hooks, manifest } = defineCard();
  const card = await show(manifest, { previewMode: 'Abstract' });
  // The card has to become ready although there is no component to report.
  expect([card.isReady(), hooks.onCardReady.mock.calls]).toEqual([true, []]);
});
