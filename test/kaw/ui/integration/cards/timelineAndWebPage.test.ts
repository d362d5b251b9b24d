/*
 * Shows timeline and web page cards from small manifests and checks what reaches the page. Each
 * card gets its content section and its JSON data separately, so bindings such as {title} or
 * {/src} have to be resolved on the way. The timeline tests then press or key the rendered entries
 * and read the URLs that the platform recorded. The web page tests read the attributes of the
 * iframe, or the blocking message that stands in its place.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, errors, resolved, show } from '../widgets/cards.ts';

/**
 * The data hangs on the card itself, not on the content, so both the item template and a path such
 * as {/src} can reach it.
 */
const showCard = (type: string, content: object, json: object = {}) =>
  show({ 'kaw.app': { id: 'test.card' }, 'kaw.card': { type, data: { json }, content } });

describe('a timeline card', () => {
  const item = {
    title: { value: '{title}' },
    ownerImage: { value: '{picture}' },
    actions: [{ type: 'Navigation', parameters: { url: 'https://shop.example/{id}' } }],
  };

  it('draws data as text, keeps room for its entries, and runs their actions', async () => {
    const card = await showCard('Timeline', { item, maxItems: 3 }, [
      { id: 7, title: '<b>x</b>', picture: 'ida.png' },
    ]);
    const content = card.getCardContent()!.getDomRef()!;
    const title = content.querySelector('.kawSuiteUiCommonsTimelineItemShellHdr');

    press(title);
    await platform.flush();
    // The markup in the title comes out as characters, since textContent still holds the tags. The
    // 21rem are expected with maxItems 3 although the data has a single entry, so room is kept for
    // entries that may still come.
    expect([title?.textContent, content.style.minHeight]).toEqual([' <b>x</b>', '21rem']);
    expect(resolved(card)).toMatchObject({
      content: { items: [{ ownerImage: { value: `${BASE}/ida.png` } }] },
    });
    expect([platform.openedUrls.at(-1), errors]).toEqual(['https://shop.example/7', []]);
  });

  it('runs an action by Enter, where the entry enables it', async () => {
    // The second entry has no isOpen, so its binding gives no value and the action counts as
    // disabled.
    const actions = [{ ...item.actions[0], enabled: '{isOpen}' }];
    await showCard('Timeline', { item: { actions } }, [{ id: 1, isOpen: true }, { id: 2 }]);
    // The platform keeps a growing list of opened URLs. Remembering its length limits the check to
    // what the Enter keys add: one URL for two entries.
    const before = platform.openedUrls.length;

    for (const entry of document.querySelectorAll('.kawSuiteUiCommonsTimelineItemOutline')) {
      key('ENTER', entry);
    }
    await platform.flush();
    expect(platform.openedUrls.slice(before)).toEqual(['https://shop.example/1']);
  });

  it('says that it has no entries', async () => {
    expect((await showCard('Timeline', { item }, [])).getBlockingMessage()?.type).toBe('NoData');
  });
});

describe('a web page card', () => {
  beforeEach(() => platform.network.answer('https://pages.example/', ''));
  // A function, because the iframe may appear or be replaced after the card is first shown.
  const frame = () => document.querySelector('iframe');

  // An absolute https URL passes unchanged, and a relative path is put below the card's base. The
  // refused ones include spellings that a URL parser reads differently from how they look: a
  // backslash counts as a slash, so '/\\' starts a host name, and tabs and leading spaces are
  // dropped before the scheme is read.
  it.each([
    ['https://pages.example/?b=c:d', 'https://pages.example/?b=c:d'],
    ['pages/a.html', `${BASE}/pages/a.html`],
    ['http://pages.example/', undefined],
    ['//pages.example/', undefined],
    ['/\\pages.example/', undefined],
    ['/javascript:alert(1)', undefined],
    [' java\tscript:alert(1)', undefined],
    ['data:text/html,x', undefined],
    ['', undefined],
  ])('with the source %j loads %s', async (src, url) => {
    const card = await showCard('WebPage', { src: '{/src}' }, { src });
    // Without an iframe the optional chain gives undefined, while an iframe lacking a src would
    // give null. The refused cases therefore prove that no frame was drawn at all.
    expect([frame()?.getAttribute('src'), card.getBlockingMessage()?.type]).toEqual([
      url,
      url ? undefined : 'Error',
    ]);
  });

  it('takes the refusal back when the source changes', async () => {
    const card = await showCard('WebPage', { src: '{/src}' }, { src: 'ftp://pages.example' });
    // The first source was refused, so there is a message to be replaced. The new value must bring
    // the frame back without loading the card again.
    card.getModel<JSONModel>()!.setProperty('/src', 'https://pages.example/');
    await platform.flush();
    expect(frame()?.src).toBe('https://pages.example/');
  });

  // An empty sandbox is kept as an empty attribute, which is the strictest setting, and is not
  // mistaken for a missing one. A minHeight that tries to close the calc and add further styles
  // falls back to the default height, 148px.
  it.each([
    [{}, ['allow-scripts allow-forms', null, null, 'calc(148px)']],
    [{ sandbox: '', minHeight: '20rem' }, ['', null, null, 'calc(20rem - 2px)']],
    [
      { minHeight: '9px); position: fixed; inset: calc(2px' },
      ['allow-scripts allow-forms', null, null, 'calc(148px)'],
    ],
    [
      { omitSandbox: true, allow: 'camera', allowFullscreen: true },
      [null, 'camera', 'true', 'calc(148px)'],
    ],
  ])('gives the frame the settings %j', async (settings, [sandbox, allow, fullscreen, height]) => {
    await showCard('WebPage', { src: 'a.html', ...settings });
    const written = ['sandbox', 'allow', 'allowfullscreen'].map((name) =>
      frame()?.getAttribute(name),
    );
    expect([...written, frame()?.style.height]).toEqual([sandbox, allow, fullscreen, height]);
  });
});
