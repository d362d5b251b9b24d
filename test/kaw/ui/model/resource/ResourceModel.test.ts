/*
 * Checks how a ResourceModel delivers the texts of properties files through bindings and direct
 * reads. The network helper answers for the files, so a test picks the language, builds the model
 * from a bundle URL or a finished bundle, and compares what comes out. The German files are
 * deliberately thinner than the English ones, which shows where a text comes from after a language
 * change.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { ResourceBundle } from '../../../../../src/kaw/base/i18n/ResourceBundle.ts';
import { ResourceModel } from '../../../../../src/kaw/ui/model/resource/ResourceModel.ts';
import { platform } from '../../../../support/platform.ts';

platform.network.answerAll({
  'texts_en.properties': 'hello=Hello\nname={0}',
  'texts_de.properties': 'hello=Hallo',
  'card_en.properties': 'hello=Hi\nbye=Bye',
  'card_de.properties': 'bye=Tschau',
});

const source = (name: string) => ({
  bundleUrl: `${name}.properties`,
  supportedLocales: ['en', 'de'],
});

afterEach(() => {
  Localization.setLanguage(null);
});

it('gives the texts of its bundle by key, and follows the language', () => {
  Localization.setLanguage('en');
  const model = new ResourceModel(source('texts'));
  const binding = model.bindProperty('hello');
  const changed = vi.fn();
  binding.attachChange(changed);
  expect(binding.getValue()).toBe('Hello');

  Localization.setLanguage('de');
  // Calls the handler directly, so the binding must have the German text and have fired its change
  // event by the next line.
  model._handleLocalizationChange();
  expect(binding.getValue()).toBe('Hallo');
  expect(changed).toHaveBeenCalledOnce();
});

it('is enhanced without touching a bundle that others use too', () => {
  Localization.setLanguage('en');
  const report = vi.spyOn(console, 'assert').mockReturnValue();
  const shared = ResourceBundle.create(source('texts'));
  const model = new ResourceModel({ bundle: shared });
  const binding = model.bindProperty('bye');
  binding.attachChange(() => {});
  // The English texts have no 'bye', and the lookup reports that through console.assert, which is
  // mocked to keep the output quiet.
  expect(report).toHaveBeenCalledWith(false, expect.stringContaining("for key 'bye'"));
  model.enhance(ResourceBundle.create(source('card')));

  expect(model.getProperty('hello')).toBe('Hi');
  expect(binding.getValue()).toBe('Bye');
  expect(shared.getText('hello')).toBe('Hello');
  expect((model.getResourceBundle() as ResourceBundle).getText('name', ['x'])).toBe('x');

  Localization.setLanguage('de');
  model._handleLocalizationChange();
  // card_de has no 'hello', so 'Hallo' from texts_de wins over the English 'Hi' of the card.
  expect([model.getProperty('hello'), model.getProperty('bye')]).toEqual(['Hallo', 'Tschau']);
});

it('shows the texts as soon as an asynchronous bundle is there', async () => {
  Localization.setLanguage('en');
  const model = new ResourceModel({ ...source('card'), async: true });
  const binding = model.bindProperty('bye');
  binding.attachChange(() => {});
  expect(binding.getValue()).toBeNull();

  const bundle = await model.getResourceBundle();
  expect(binding.getValue()).toBe('Bye');
  // Once loaded, the model returns the bundle itself and no longer a promise.
  expect(model.getResourceBundle()).toBe(bundle);
});
