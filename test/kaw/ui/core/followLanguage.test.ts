/** Controls with texts of their own or in inner controls, on a page whose user changes the language. */
import { beforeEach, expect, it } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import type { ResourceBundle } from '../../../../src/kaw/base/i18n/ResourceBundle.ts';
import { CalendarInCard } from '../../../../src/kaw/f/CalendarInCard.ts';
import type { Button } from '../../../../src/kaw/m/Button.ts';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { DatePicker } from '../../../../src/kaw/m/DatePicker.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { SearchField } from '../../../../src/kaw/m/SearchField.ts';
import { SelectDialog } from '../../../../src/kaw/m/SelectDialog.ts';
import { StepInput } from '../../../../src/kaw/m/StepInput.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { TimePickerClocks } from '../../../../src/kaw/m/TimePickerClocks.ts';
import { Token } from '../../../../src/kaw/m/Token.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { ViewSettingsDialog } from '../../../../src/kaw/m/ViewSettingsDialog.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import ElementRegistry from '../../../../src/kaw/ui/core/ElementRegistry.ts';
import { HTML } from '../../../../src/kaw/ui/core/HTML.ts';
import StaticArea from '../../../../src/kaw/ui/core/StaticArea.ts';
import UIAreaRegistry from '../../../../src/kaw/ui/core/UIAreaRegistry.ts';
import localization from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { ResourceModel } from '../../../../src/kaw/ui/model/resource/ResourceModel.ts';
import { CalendarLegend } from '../../../../src/kaw/ui/unified/CalendarLegend.ts';
import { platform } from '../../../support/platform.ts';

// The callbacks read the registries when the language changes, so controls created later in a test
// are reached too. The language goes back to English because each test leaves it at German.
beforeEach(() => {
  localization.registerForUpdate('Elements', () => ElementRegistry.all() as Record<string, object>);
  localization.registerForUpdate('UIAreas', () => UIAreaRegistry.all() as Record<string, object>);
  Localization.setLanguage('en');
});

const place = (control: Control) => control.placeAt('content');

// Each row gives the German texts that must appear after the change. Dialogs are opened instead of
// being placed, as they bring themselves into the page.
it.each<[string, () => { destroy(): void }, string[]]>([
  ['CalendarInCard', () => place(new CalendarInCard()), ['Zurück', 'Heute', 'Weiter']],
  ['CalendarLegend', () => place(new CalendarLegend()), ['Heute', 'Arbeitstag']],
  ['ComboBox', () => place(new ComboBox()), ['Optionen anzeigen']],
  ['DatePicker', () => place(new DatePicker()), ['Auswahl öffnen']],
  ['List', () => place(new List()), ['Keine Daten']],
  ['SearchField', () => place(new SearchField()), ['Suchen']],
  ['StepInput', () => place(new StepInput()), ['Verringern', 'Erhöhen']],
  [
    'TimePickerClocks',
    () => place(new TimePickerClocks().setShowCurrentTimeButton(true)),
    ['Jetzt'],
  ],
  ['Token', () => place(new Token()), ['Entfernen']],
  ['SelectDialog', () => new SelectDialog().open(), ['Abbrechen']],
  ['ViewSettingsDialog', () => new ViewSettingsDialog().open(), ['Zurücksetzen', 'Abbrechen']],
])('%s', async (_name, create, texts) => {
  const control = create();
  // The English state has to be rendered first. Otherwise the control would be rendered in German
  // from the start, and nothing would show that it follows a change.
  await platform.flush();
  Localization.setLanguage('de');
  await platform.flush();

  // The whole body is searched, since an open dialog is not rendered inside the content area.
  const shown = document.body.innerHTML;
  // Filtering for the missing texts makes a failure name exactly those.
  expect(texts.filter((text) => !shown.includes(text))).toEqual([]);
  control.destroy();
});

it('leaves a text that an application has put in place of its own', async () => {
  const dialog = new SelectDialog('choice').open();
  await platform.flush();
  // The button is created by the dialog, but its text now belongs to the application. An update
  // that set the translated text without looking would overwrite it with the German one.
  (ElementRegistry.get('choice-cancel') as Button).setText('Not now');
  Localization.setLanguage('de');
  await platform.flush();
  expect(document.getElementById('choice-cancel')?.textContent).toBe('Not now');
  dialog.destroy();
});

// The dialog is an item of the box, yet its element is in the static area while it is open. When
// the box is rendered again, it must not pull the dialog back into its own markup.
it('a dialog that stands in the page stays open, and markup keeps what others have put there', async () => {
  const markup = new HTML({ content: '<div></div>' });
  const dialog = new Dialog();
  const page = place(new VBox({ items: [markup, dialog] }));
  await platform.flush();
  dialog.open();
  await platform.flush();
  // Changes the page behind the control's back. The content property still holds the empty
  // element, so rendering from it would lose this text.
  markup.getDomRef()!.firstElementChild!.textContent = 'A map';

  Localization.setLanguage('de');
  await platform.flush();
  expect(StaticArea.contains(dialog.getDomRef())).toBe(true);
  expect(markup.getDomRef()!.textContent).toBe('A map');
  page.destroy();
});

it('a dialog that stands in the page also follows a language of the other direction', async () => {
  // Arabic runs from right to left and German from left to right, so this change affects the
  // direction of the page as well as its texts. The empty list inside the dialog shows whether
  // inner controls follow.
  Localization.setLanguage('ar');
  const dialog = new Dialog({ content: new List() });
  const page = place(new VBox({ items: [dialog] }));
  await platform.flush();
  dialog.open();
  await platform.flush();

  Localization.setLanguage('de');
  await platform.flush();
  expect(dialog.getDomRef()!.textContent).toContain('Keine Daten');
  page.destroy();
});

it('a formatter that reads texts by itself has the former ones until the new ones are there', async () => {
  // The bundles come from prepared answers, one file for each language.
  platform.network.answerAll({
    'states_en.properties': 'open=Open',
    'states_de.properties': 'open=Offen',
  });
  const texts = new ResourceModel({
    bundleUrl: 'states.properties',
    supportedLocales: ['en', 'de'],
    async: true,
  });
  // The formatter below calls getText on the result at once, which a pending promise does not
  // offer. The first bundle therefore has to be loaded before the control is made.
  await texts.getResourceBundle();
  const seen: string[] = [];
  // The binding names only the state, so nothing in it tells that the text also depends on the
  // resource model. Each result is noted to show what users would have seen in between.
  const formatter = (state: string) => {
    const text = (texts.getResourceBundle() as ResourceBundle).getText(state)!;
    seen.push(text);
    return text;
  };
  // The key undefined stands for the model without a name, which a path such as /state refers to.
  const models = { undefined: new JSONModel({ state: 'open' }), i18n: texts };
  const text = place(new Text({ models, text: { path: '/state', formatter } }));
  await platform.flush();

  Localization.setLanguage('de');
  await platform.flush();
  // The formatter may run several times for one language, so repeats are dropped. The set keeps
  // the order of first use: any key or missing text shown between the two would appear here.
  expect([...new Set(seen)]).toEqual(['Open', 'Offen']);
  expect(text.getDomRef()!.textContent).toBe('Offen');
  text.destroy();
});
