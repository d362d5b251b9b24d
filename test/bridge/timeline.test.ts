/*
 * Resolves timeline and web page cards on each platform and checks the manifest that the app gets
 * back. Every test starts with a fresh app and its log, sends a card through refreshCard, and
 * reads the result from the last manifest. Beside the content, the tests look at side effects:
 * which module is loaded, which addresses are opened or requested, and how many manifests are
 * sent.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
  });

  const card = () => app.manifestOf('card')?.['kaw.card'];
  // This asks for the module without loading it, so it can show that a timeline card brings it in
  // and a web page card does not.
  const hasTimeline = () => !!app.platform.window.kaw.ui.require('kaw/suite/ui/commons/Timeline');

  it('resolves the newest entries of a timeline card, and performs their actions', async () => {
    await app.call('refreshCard', 'card', 'https://files.example/timeline/manifest.json');

    const { header, content } = card();
    expect([header.status.text, hasTimeline()]).toEqual(['3 of 4', true]);
    expect(content.items).toMatchObject([
      {
        title: { value: 'Delivered' },
        dateTime: { value: '2026-12-17T11:20:00Z' },
        owner: { value: 'Noor Haddad' },
      },
      { title: { value: 'On its way' }, icon: { src: 'kaw-icon://process' } },
      { title: { value: 'Packed' }, description: { value: 'Two pallets' } },
    ]);

    // Index 1 refers to the sorted entries in the answer, here 'On its way', and not to their
    // order in the data.
    await app.call('performAction', 'card', '/kaw.card/content/items/1');
    expect(app.platform.openedUrls).toEqual(['https://shop.example/events/3']);
    expect([app.received('updatedManifest').length, logged]).toEqual([1, []]);
  });

  it('puts an entry without a date behind the others', async () => {
    // The entry without a date comes first and the older date before the newer, so leaving the
    // order of the data as it is would fail.
    const json = [
      { name: 'Some day' },
      { name: 'Old', at: '2020-01-01' },
      { name: 'New', at: '2026-01-01' },
    ];
    const item = { title: { value: '{name}' }, dateTime: { value: '{at}' } };
    await app.call('refreshCard', 'card', {
      'kaw.card': { type: 'Timeline', data: { json }, content: { item } },
    });
    const titles = card().content.items.map((entry: { title: object }) => entry.title);
    expect(titles).toEqual(['New', 'Old', 'Some day'].map((value) => ({ value })));
  });

  it('resolves a web page card, without loading its page or the timeline', async () => {
    await app.call('refreshCard', 'card', 'https://files.example/web-page/manifest.json');

    expect(card().content).toEqual({
      src: expect.stringMatching(/\/web-page\/menu\.html$/),
      minHeight: '20rem',
      sandbox: 'allow-scripts allow-forms',
      allowFullscreen: false,
    });
    expect(app.platform.network.requests.filter(({ url }) => url.endsWith('.html'))).toEqual([]);
    expect(app.platform.window.document.querySelector('iframe')).toBeNull();
    expect([app.received('updatedManifest').length, hasTimeline(), logged]).toEqual([1, false, []]);
  });
});
