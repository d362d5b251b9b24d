/*
 * Exercises the sharing of pages, cards and contacts together with the window messages that carry
 * the provider's configuration. Navigation is replaced by spies that write each target to opened,
 * which most tests read as their result. Where a launchpad is needed, startLaunchpad puts a
 * simulated one behind the module loader, and the loader is restored after each test. Shared
 * addresses make a round trip: their details go into a stored state under a key, and expanding the
 * address reads that state again. The remaining tests cover messages between windows, a simulated
 * broker, and the popover of a contact.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import UrlParsing from '../../../../../src/kaw/hubtop/utils/UrlParsing.ts';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import URLHelper from '../../../../../src/kaw/m/library/URLHelper.ts';
import MessageBox from '../../../../../src/kaw/m/MessageBox.ts';
import CollaborationHelper from '../../../../../src/kaw/suite/ui/commons/collaboration/CollaborationHelper.ts';
import ContactHelper from '../../../../../src/kaw/suite/ui/commons/collaboration/ContactHelper.ts';
import MessageChannel from '../../../../../src/kaw/suite/ui/commons/collaboration/channels/MessageChannel.ts';
import contactDirectory from '../../../../../src/kaw/suite/ui/commons/collaboration/contactDirectory.ts';
import page from '../../../../../src/kaw/suite/ui/commons/collaboration/page.ts';
import ServiceContainer from '../../../../../src/kaw/suite/ui/commons/collaboration/ServiceContainer.ts';
import type { MessageBroker } from '../../../../../src/kaw/suite/ui/commons/collaboration/shell.ts';
import TeamsHelperService from '../../../../../src/kaw/suite/ui/commons/collaboration/TeamsHelperService.ts';
import CollaborationMessageBroker from '../../../../../src/kaw/suite/ui/commons/windowmessages/CollaborationMessageBroker.ts';
import CollaborationMessageConsumer from '../../../../../src/kaw/suite/ui/commons/windowmessages/CollaborationMessageConsumer.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

const PROVIDER = {
  isShareAsLinkEnabled: 'X',
  isShareAsTabEnabled: 'X',
  isShareAsCardEnabled: 'X',
  isDirectCommunicationEnabled: 'ENABLED',
  shareAsLinkUrl: 'https://chat.example/link',
  shareAsTabUrl: 'https://chat.example/tab',
};
const STORE =
  'https://cards.example/kaw/opu/odata4/kaw/oxu_ui_card_srv/srvd_a2x/kaw/oxu_ui_card/0001/';

/** What this page goes to, and what it opens beside itself. */
const opened: string[] = [];
/**
 * Keeps the real loader, because startLaunchpad replaces it. Its replacement also calls this
 * constant for other modules, which avoids calling itself.
 */
const require = kaw.ui.require;

beforeEach(() => {
  // Empties the array in place, since the spies and the tests all hold this one array.
  opened.length = 0;
  vi.spyOn(page, 'go').mockImplementation((url) => void opened.push(url));
  vi.spyOn(URLHelper, 'redirect').mockImplementation((url) => void opened.push(url));
});

afterEach(() => {
  kaw.ui.require = require;
});

/** A launchpad that remembers states and resolves every application. */
function startLaunchpad(url: string) {
  // The states live as long as one launchpad. Keys count up from K1 by the number of stored
  // states, so a state must receive data before the next one is created, or both get the same key.
  // An unknown key yields a state whose data is undefined.
  const states = new Map<string, unknown>();
  const stateOf = (key: string) => ({
    getKey: () => key,
    getData: () => states.get(key),
    setData: (data: unknown) => states.set(key, data),
    save: async () => {},
  });
  const services: Record<string, unknown> = {
    AppState: {
      transient: false,
      createEmptyAppState: () => stateOf(`K${states.size + 1}`),
      getAppState: async (key: string) => stateOf(key),
    },
    URLParsing: UrlParsing,
    NavTargetResolution: { resolveHashFragment: async () => {} },
  };
  const launchpad = {
    url,
    inAppRuntime: () => false,
    // Reads the url at the time of the call, so a test moves the page to another address by
    // assigning launchpad.url.
    getQMBUrlAsync: async () => launchpad.url,
    getServiceAsync: async (name: string) => services[name],
  };
  const withLaunchpad = (name: any) =>
    name === 'kaw/hubtop/Container' ? launchpad : require(name);
  // Copies the properties of the real loader onto the replacement, so that code which uses more
  // than the plain call still finds them.
  kaw.ui.require = Object.assign(withLaunchpad, require) as typeof require;
  return launchpad;
}

const APP = 'https://cards.example/pad?x=1#Order-show~list?id=5&/detail/7';

describe('a shared address', () => {
  it('is short, and leads back to the page and its state', async () => {
    const launchpad = startLaunchpad(APP);
    const { url } = await CollaborationHelper.compactHash(APP);
    // The parameter id=5 and the inner route /detail/7 have moved into state K1, while the
    // application, its context ~list and the query before the hash stay readable.
    expect(url).toBe('https://cards.example/pad?x=1#Order-show~list&/kaw-url-hash=K1');

    // Other parts may be appended to the address after it was shared. The key must end at a comma
    // or an ampersand: with ",K9" added, K1 is still the state to read.
    for (const added of ['', ',K9', '&kaw-ui-cardId=c1', '&kaw-stageview-hash=1']) {
      launchpad.url = url + added;
      await CollaborationHelper.processAndExpandHash();
    }
    expect(opened).toEqual([APP, APP, APP, APP]);
  });

  it('never leads to another origin or to a script', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const launchpad = startLaunchpad(APP);
    for (const target of [
      'https://evil.example/',
      'javascript:alert(1)',
      'java\nscript:alert(1)',
      'blob:https://cards.example/1',
    ]) {
      // Stores the foreign target in a state, then opens the resulting hash on this origin, as
      // someone following a prepared address would. The newline in the third target is ignored
      // when a URL is parsed, and a blob URL reports the origin inside it, so neither a look at
      // the prefix nor a comparison of origins is enough.
      const { url } = await CollaborationHelper.compactHash(`${target}#A-b`);
      launchpad.url = `https://cards.example/pad#${url.split('#')[1]}`;
      await CollaborationHelper.processAndExpandHash();
    }
    // The set ignores how often the page navigates; it proves that the one target reached is this
    // page with its application and no stored details.
    expect(new Set(opened)).toEqual(new Set(['https://cards.example/pad#A-b&/']));
  });

  it('stays as it is where it names no application, or the launchpad fails', async () => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const launchpad = startLaunchpad(APP);
    const url = 'https://cards.example/my-pad';
    expect(await CollaborationHelper.compactHash(url)).toEqual({ url });
    // The address does name an application this time, but the services cannot be reached. Sharing
    // then falls back to the long address instead of failing.
    launchpad.getServiceAsync = () => Promise.reject(new Error('down'));
    expect(await CollaborationHelper.compactHash(APP)).toEqual({ url: APP });
  });

  it('stays as it is without a launchpad, which offers nothing either', async () => {
    expect(await CollaborationHelper.compactHash(APP)).toEqual({ url: APP });
    const service = (await ServiceContainer.getServiceAsync())!;
    expect([service.getOptions(), await CollaborationHelper.isTeamsModeActive()]).toEqual([
      [],
      false,
    ]);
  });
});

describe('the chat service', () => {
  const service = new TeamsHelperService(PROVIDER);
  // The chat address carries its details as JSON in the context parameter, and what the receiver
  // gets back is the subEntityId in it.
  const contextOf = (url: string) =>
    JSON.parse(new URL(url).searchParams.get('context')!).subEntityId;

  it('gets a page as a tab', async () => {
    startLaunchpad(APP);
    await service._shareAsTab({ url: APP, appTitle: 'Orders', subTitle: '' });
    // The added parameters go in two places: ahead of x=1 in the query, and after id=5 in the hash
    // but before the inner route, which has to stay last.
    expect(contextOf(opened[0])).toEqual({
      url:
        'https://cards.example/pad?kaw-hubtop-config=lean&kaw-collaboration-teams=true&kaw-ui-fesr-env=MST:T&x=1' +
        '#Order-show~list?id=5&kaw-hubtop-navmode=explace&kaw-hubtop-next-navmode=explace&/detail/7',
      appTitle: 'Orders',
      subTitle: '',
      mode: 'tab',
    });
  });

  it.each([
    ['https://chat.example/link', 'https://chat.example/link?msgText=Cut%20%EF%BF%BD&'],
    ['javascript:alert(1)//', 'closed'],
    [undefined, 'closed'],
  ])('gets a link in a window of its own, at %s', async (shareAsLinkUrl, expected) => {
    vi.spyOn(console, 'error').mockReturnValue();
    // Stands in for the new window. Closing it writes "closed" into the address, so one field
    // shows whether the window was led to the chat or shut.
    const chat = { location: { href: '' }, close: () => (chat.location.href = 'closed') };
    vi.spyOn(window, 'open').mockReturnValue(chat as unknown as Window);
    // The title ends in half of a surrogate pair, as a text cut in the middle of an emoji does.
    // encodeURIComponent throws on that, so the half has to become U+FFFD, encoded as %EF%BF%BD.
    await new TeamsHelperService({ shareAsLinkUrl })._shareAsChat({
      url: APP,
      appTitle: 'Cut \ud83d',
    });
    expect(chat).toMatchObject({ opener: null });
    expect(chat.location.href).toContain(expected);
  });

  const card = { url: `${APP}`, appTitle: 'Orders', cardId: 'c1', cardManifest: { a: 'é' } };

  it('gets a card once that is stored', async () => {
    platform.network.answer(`HEAD ${STORE}`, { headers: { 'X-CSRF-Token': 'T' } });
    platform.network.answer(`POST ${STORE}Card`, { json: { card_id: 'c1', version: '2' } });
    // The version in the address comes from the store's answer, so the chat can be opened only
    // after the card has been saved.
    await service._shareAsCard(card);
    expect(contextOf(opened[0])).toMatchObject({ mode: 'card', cardId: 'c1', version: '2' });
  });

  it('waits for another press where the store took so long that the browser opens no window', async () => {
    // Pretends that the user's last press has expired, after which browsers block new windows. The
    // property is removed again afterwards, since navigator outlives the test.
    Object.assign(navigator, { userActivation: { isActive: false } });
    onTestFinished(() => void Reflect.deleteProperty(navigator, 'userActivation'));
    platform.network.answer(`HEAD ${STORE}`, {});
    platform.network.answer(`POST ${STORE}Card`, { json: { card_id: 'c1' } });
    await service._shareAsCard(card);
    await platform.flush();
    // The card is stored, but nothing opens by itself; a dialog offers a button whose press allows
    // the window.
    expect(opened).toEqual([]);
    press(document.querySelector('.kawMDialog button')!.id);
    await expect.poll(() => opened.length).toBe(1);
    expect(contextOf(opened[0])).toMatchObject({ cardId: 'c1' });
  });

  // The first three answers have a successful status, so the status alone does not prove that the
  // card was stored.
  it.each([
    ['refuses the card', { json: { error: { code: 'OTHER' } } }],
    ['answers something else', { json: {} }],
    ['answers no JSON', { body: '<html>' }],
    ['fails', { status: 500 }],
  ])('gets nothing when the store %s, and the user is told', async (_case, answer) => {
    const told = vi.spyOn(MessageBox, 'error').mockReturnValue();
    platform.network.answer(`HEAD ${STORE}`, {});
    platform.network.answer(`POST ${STORE}Card`, answer as any);
    await service._shareAsCard(card);
    expect([opened, told.mock.calls]).toEqual([[], [['The card could not be shared']]]);
    await platform.flush();
    // The dialog that asks for another press must not appear either, as there is no card to share.
    expect(document.querySelector('.kawMDialog')).toBeNull();
  });
});

it('mails a message at once where nothing else is offered', async () => {
  const mailed = vi.spyOn(URLHelper, 'triggerEmail').mockReturnValue();
  const service = new TeamsHelperService(PROVIDER);
  const opener = new Button().placeAt('content');
  await platform.flush();
  // The message is no address, so mail is the one choice left and no popover is shown. A title of
  // blanks counts as none, which leaves the subject undefined.
  service.getCollaborationPopover(undefined, { data: 'Hello', title: ' ' }, opener, false);
  expect(mailed.mock.calls).toEqual([[undefined, undefined, 'Hello']]);

  service.getCollaborationPopover(undefined, { data: 'https://a.example' }, opener, true);
  await platform.flush();
  const texts = [...document.querySelectorAll('.kawMPopover button')].map((one) => one.textContent);
  expect(texts).toEqual(['Email', 'Copy Link']);
});

it('takes messages only from near windows of known origin', () => {
  const heard: unknown[] = [];
  const channel = MessageChannel.getInstance();
  channel.subscribe(({ data }) => heard.push(data.text));
  // A plain Event has no origin, source or data, so they are assigned to it. Dispatching is
  // synchronous, and heard is therefore complete as soon as the last send returns.
  const send = (text: string, origin: string, source: unknown, _fromMessageChannel = true) =>
    window.dispatchEvent(
      Object.assign(new Event('message'), { origin, source, data: { text, _fromMessageChannel } }),
    );
  send('ours', window.location.origin, window.parent);
  send('unmarked', window.location.origin, window.parent, false);
  send('foreign', 'https://evil.example', window.parent);
  send('far', window.location.origin, {});
  channel.parentOrigin = 'null'; // as on a page without an origin
  // Every window without an origin reports the text "null", so two equal values do not show that
  // they belong together, and the message is dropped.
  send('sandboxed', 'null', window.parent);
  // The channel is one shared instance, so its origin is put back for later users.
  channel.parentOrigin = window.location.origin;
  expect(heard).toEqual(['ours']);
});

it('learns the provider from the launchpad beside it, and from nobody else', async () => {
  type Receive = (sender: string, channel: string, name: string, data?: string) => void;
  const clients = new Map<string, Receive | undefined>();
  // Passes messages between clients in memory and, by refusing an id that is already connected,
  // makes two simultaneous requests collide.
  const broker = {
    async connect(id: string) {
      if (clients.has(id)) {
        throw new Error('connected already');
      }
      clients.set(id, undefined);
    },
    subscribe: async (id: string, _channels: unknown, receive: Receive) => clients.set(id, receive),
    async publish(...[on, sender, , name, targets, data]: Parameters<MessageBroker['publish']>) {
      // Sends the consumer a false configuration from an unknown sender ahead of the real
      // delivery. The real one then waits for goOn, which keeps the first request open while the
      // second fails.
      clients.get(CONSUMER)?.('stranger', on, name, '{"sProvider":"EVIL"}');
      await requested;
      for (const target of targets) {
        clients.get(target)?.(sender, on, name, data);
      }
    },
    disconnect: (id: string) => clients.delete(id),
  };
  const CONSUMER = 'kaw-suite-ui-commons-collaboration-client-appruntime';
  let goOn!: () => void;
  const requested = new Promise<void>((resolve) => (goOn = resolve));
  startLaunchpad(APP).getServiceAsync = async () => broker;

  const configuration = { sProvider: 'COLLABORATION_MSTEAMS', oProviderConfig: PROVIDER };
  CollaborationMessageBroker.startInstance(configuration);
  const first = CollaborationMessageConsumer.getProviderConfiguration();
  const second = CollaborationMessageConsumer.getProviderConfiguration();
  // This is awaited before goOn on purpose. If the refused request disconnected the shared id, the
  // first one would lose its receiver and never get its configuration.
  expect(await second).toEqual({}); // its client is refused, and the first one's stays
  goOn();
  expect(await first).toEqual(configuration);
});

describe('a person', () => {
  const contacts = new ContactHelper();

  // Being out of office adds to Available but replaces Away, in icon and tooltip alike. A profile
  // without an activity counts as offline.
  it.each([
    [{ activity: 'InAMeeting' }, 'Error', 'circle-task-2', 'In a meeting'],
    [
      { activity: 'Available', isoutofoffice: true },
      'Success',
      'sys-enter',
      'Available, Out of office',
    ],
    [{ activity: 'Away', isoutofoffice: true }, 'Information', 'offsite-work', 'Out of office'],
    [{}, 'Error', 'message-error', 'Offline'],
  ])('%j has a badge', (profile, badgeValueState, icon, badgeTooltip) => {
    expect(contacts.determineContactStatus(profile)).toMatchObject({
      badgeValueState,
      badgeIcon: `kaw-icon://${icon}`,
      badgeTooltip,
    });
  });

  it('is shown in a popover, whose buttons call just them', async () => {
    vi.spyOn(contactDirectory, 'fetchContact').mockResolvedValue({
      mail: 'a&b=1@x.example',
      name: 'Ann',
    });
    const opener = new Button().placeAt('content');
    await platform.flush();
    // Loads and opens the same person twice; one popup must remain, not one for each round.
    for (let round = 0; round < 2; round++) {
      const popover = await contacts.loadContactPopover('a&b=1@x.example', {}, true);
      popover.openBy(opener);
      await platform.flush();
    }
    const popups = [...document.querySelectorAll('.kawMPopover')].filter((popup) =>
      popup.textContent?.includes('Ann'),
    );
    expect(popups).toHaveLength(1);
    const [, , video] = popups[0].querySelectorAll('button');
    press(video);
    // The ampersand and the equals sign in the address are encoded. Left as they are, they would
    // end the users parameter and start another one in the call link.
    expect(opened).toEqual([
      'https://teams.microsoft.com/l/call/0/0?users=a%26b%3D1@x.example&withVideo=true',
    ]);
    expect(popups[0].querySelector('a')?.getAttribute('href')).toBe('mailto:a%26b%3D1@x.example');
    contacts.afterClose();
  });

  it('has the focus on the address, also when the chat service does not know them', async () => {
    const opener = new Button().placeAt('content');
    await platform.flush();
    (await contacts.loadContactPopover('ann@x.example', {})).openBy(opener);
    await platform.flush();
    expect(document.activeElement?.textContent).toBe('ann@x.example');
    contacts.afterClose();
  });

  it('takes the place of another, also of one that is still being loaded', async () => {
    // Starts the three loads without waiting, two from one helper and one from another. The last
    // request wins across helpers, and the overtaken ones still resolve, but to popovers already
    // destroyed.
    const loaded = [contacts, contacts, new ContactHelper()].map((one, index) =>
      one.loadContactPopover(`${index}@x.example`, {}),
    );
    const popovers = await Promise.all(loaded);
    expect(popovers.map((popover) => popover.isDestroyed())).toEqual([true, true, false]);
    contacts.afterClose();
  });
});
