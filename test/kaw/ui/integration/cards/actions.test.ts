/*
 * Checks how card actions are attached to controls, resolved against data, offered to listeners
 * and carried out. A template button gets the action and is then repeated for the entries of a
 * small list, so one action can differ from button to button. Pressing the buttons leaves traces
 * in the opened addresses, the service calls or the log. Host, service and the current card are
 * shared at module level: a test must create its card before using it, and the hook below destroys
 * it afterwards.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { VBox } from '../../../../../src/kaw/m/VBox.ts';
import ServiceFactoryRegistry from '../../../../../src/kaw/ui/core/service/ServiceFactoryRegistry.ts';
import {
  type AttachOptions,
  CardActions,
} from '../../../../../src/kaw/ui/integration/cards/actions/CardActions.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import type {
  CardAction,
  ConfigurationSection,
} from '../../../../../src/kaw/ui/integration/manifest.ts';
import { Navigation } from '../../../../../src/kaw/ui/integration/services/Navigation.ts';
import BindingHelper from '../../../../../src/kaw/ui/integration/util/BindingHelper.ts';
import { SkeletonCard } from '../../../../../src/kaw/ui/integration/util/SkeletonCard.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';

const host = new Host();
const service = new Navigation();
ServiceFactoryRegistry.register('test.Way', { createInstance: async () => service });
let card: SkeletonCard;

afterEach(() => {
  card.destroy();
  // Empties the list in place, as the tests read this same array through the platform helper.
  platform.openedUrls.length = 0;
});

async function createCard(configuration?: ConfigurationSection): Promise<void> {
  // The second entry says "false" as a text, which would be truthy in plain JavaScript, so tests
  // can see that it counts as disabled.
  card = new SkeletonCard({ host }).setManifest({
    'kaw.app': { id: 'test.actions', type: 'card' },
    'kaw.zt5': { services: { Way: { factoryName: 'test.Way' } } },
    'kaw.card': {
      type: 'List',
      configuration,
      data: {
        json: [
          { id: 'a', open: true },
          { id: 'b', open: 'false' },
        ],
      },
    },
  });
  card.refresh();
  await platform.flush();
}

/** One button for each entry of the card's data, all with that action. */
async function createButtons(
  action: CardAction,
  options?: Partial<AttachOptions>,
): Promise<Button[]> {
  await createCard();
  const template = new Button();
  // Attaching comes before the list binding, because the buttons are cloned from the template and
  // take the action with them. The second action in the list must stay unused: no test expects its
  // address to be opened.
  new CardActions({ card }).attach({
    area: 'ContentItem',
    control: card,
    actionControl: template,
    actions: BindingHelper.createBindingInfos([action, { type: 'Navigation', url: 'second' }]),
    ...options,
  });
  const box = new VBox({ items: { path: '/', template, templateShareable: false } });
  // As a dependent, the box gets the models of the card. That creates its buttons at once, so they
  // can be returned in the next line.
  card.addDependent(box);
  return box.getItems() as Button[];
}

const pressAll = (buttons: Button[]) => buttons.map((button) => button.firePress());

describe('an attached action', () => {
  // Bindings resolve per entry, giving "to/a" and "to/b". An address on the action itself wins
  // over one in its parameters, and the text "false" disables it in both buttons.
  it.each<[CardAction, string[]]>([
    [{ parameters: { url: 'to/{id}' } }, ['to/a', 'to/b']],
    [{ url: 'own/{id}', parameters: { url: 'other' } }, ['own/a', 'own/b']],
    [{ url: 'x', enabled: 'false' }, []],
  ])('%j opens %j', async (action, urls) => {
    pressAll(await createButtons({ type: 'Navigation', ...action }));
    expect(platform.openedUrls).toEqual(urls.map((url) => new URL(url, location.href).href));
  });

  it('hands parameters that are one text to its listeners as they are', async () => {
    // The cast is needed because parameters are typed as an object. The whole text resolves to "a"
    // or "b", and the action must still open its own address.
    const parameters = '{id}' as never;
    const heard: unknown[] = [];
    const buttons = await createButtons({ type: 'Navigation', url: 'own', parameters });

    card.attachAction((event) => heard.push(event.getParameter('parameters')));
    pressAll(buttons);
    expect([heard, platform.openedUrls.length]).toEqual([['a', 'b'], 2]);
  });

  // The samples mix upper and lower case, a leading blank, tabs and a line break. Browsers ignore
  // these when they read a scheme, so comparing the start of the raw text would not be enough.
  it.each([
    'javascript:alert(1)',
    ' \tJava\nScript:alert(1)',
    'vbscript:x',
    'data:text/html,<script>alert(1)</script>',
    'Data:\timage/svg+xml;base64,PHN2Zy8+',
  ])('refuses %j', async (url) => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    (await createButtons({ type: 'Navigation', url }))[0].firePress();
    expect([platform.openedUrls, error.mock.calls.length]).toEqual([[], 1]);
  });

  it('shows in each item whether it is enabled there', async () => {
    const buttons = await createButtons(
      { type: 'Custom', enabled: '{open}' },
      { enabledPropertyName: 'text', enabledPropertyValue: 'on', disabledPropertyValue: 'off' },
    );
    expect(buttons.map((button) => button.getText())).toEqual(['on', 'off']);
  });

  it('is disabled in each item until its service agrees, and leaves navigating to that', async () => {
    // The service answers asynchronously and agrees for "b" alone. Until then both buttons are
    // disabled, as the first check reads them before any flush.
    vi.spyOn(service, 'enabled').mockImplementation(
      async ({ parameters }) => parameters?.id === 'b',
    );
    const navigate = vi.spyOn(service, 'navigate');
    const buttons = await createButtons(
      { type: 'Navigation', service: 'Way', url: 'never', parameters: { id: '{id}' } },
      { enabledPropertyName: 'enabled' },
    );
    const states = () => buttons.map((button) => button.getEnabled());
    expect(states()).toEqual([false, false]);

    await platform.flush();
    expect(states()).toEqual([false, true]);
    buttons[1].firePress();
    await platform.flush();
    // The service gets the resolved parameters without the address, and the action's own address
    // is not opened.
    expect(navigate.mock.calls).toEqual([[{ parameters: { id: 'b' } }]]);
    expect(platform.openedUrls).toEqual([]);
  });
});

// Listeners are asked in the order extension, card, host, and the action's own handler comes last.
// Whoever prevents the event ends the chain, so the later ones do not see it.
it.each([
  ['extension', ['extension']],
  ['card', ['extension', 'card']],
  ['host', ['extension', 'card', 'host']],
  ['nobody', ['extension', 'card', 'host', 'handler']],
])('an action that %s stops is seen by %j', async (stopper, expected) => {
  await createCard();
  const extension = new Extension();
  card.setAggregation('_extension', extension);
  const seen: string[] = [];
  const listeners = Object.entries({ extension, card, host }).map(([name, listener]) => {
    const handler = (event: { preventDefault(): void }) => {
      seen.push(name);
      if (name === stopper) {
        event.preventDefault();
      }
    };
    listener.attachEvent('action', handler);
    // The host outlives the test, so its listener has to be detached, or it would record the
    // actions of later tests.
    return () => listener.detachEvent('action', handler);
  });

  const action: CardAction = { type: 'Custom', action: () => seen.push('handler') };
  // The result is true just when nobody has prevented the action.
  expect(CardActions.fireAction({ card, host, action, source: card })).toBe(stopper === 'nobody');
  expect(seen).toEqual(expected);
  listeners.map((detach) => detach());
});

// The typed note looks like a binding and has to be sent as that text. The same braces written in
// the manifest's parameters are a real binding and become "a", while a form field that does not
// exist is sent as null.
it.each([
  [undefined, { note: '{/0/id}' }],
  [
    { text: '{form>/note}', absent: '{form>/other}', id: '{/0/id}' },
    { text: '{/0/id}', absent: null, id: 'a' },
  ],
])('submitting with the parameters %j sends what was typed as it is', async (parameters, body) => {
  const url = 'https://api.example/submit';
  const headers = { 'Content-Type': 'application/json' };
  await createCard({ actionHandlers: { submit: { url, headers, parameters } } });
  platform.network.answer(`POST ${url}`, 'done');
  card.getModel<JSONModel>('form')!.setData({ note: '{/0/id}' });

  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  const request = platform.network.requests.at(-1)!;
  expect(JSON.parse(new TextDecoder().decode(request.body as Uint8Array))).toEqual(body);
});
