/*
 * Covers what a card tells its user when something goes wrong: failures to make the card, messages
 * that take the place of the content, and the strip above it. Tests swap the answer of a fake
 * address between failing and succeeding, refresh one part or the whole card, and read the outcome
 * from the resolved manifest. Messages have owners in effect: one part that recovers must not
 * clear what another part, or the application, still has to say.
 */
import { describe, expect, it, vi } from 'vitest';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import type { CardManifest } from '../../../../../src/kaw/ui/integration/manifest.ts';
import CardManifestResolver from '../../../../../src/kaw/ui/integration/util/CardManifestResolver.ts';
import { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { platform } from '../../../../support/platform.ts';
import {
  BASE,
  entries,
  errors,
  LinesContent,
  linesOf,
  manifestOf,
  moduleOf,
  requestedUrls,
  resolved,
  show,
} from './cards.ts';

/**
 * The word 'secret' stands in the query and in a header, so that a test can search all output for
 * it. The address is relative and is resolved against `BASE`.
 */
const failing = { request: { url: 'broken?token=secret', headers: { Authorization: 'secret' } } };
/**
 * Calling this again replaces the answer for the same address, which is how a test lets the link
 * recover.
 */
const answerFailing = (answer: object) =>
  platform.network.answer(`${BASE}/broken?token=secret`, answer);

describe('a card that cannot be made is ready, and says why', () => {
  it.each<[string, CardManifest | string, string]>([
    ['missing manifest', `${BASE}/missing.json`, 'Not Found'],
    ['unknown type', manifestOf({ type: 'Chart' }), 'CHART content type is not supported.'],
    ['no type', manifestOf({ type: undefined }), 'Card type property is mandatory!'],
    ['no card section', { 'kaw.app': { id: 'a' } }, "There must be a 'kaw.card' section"],
    [
      'unknown destination',
      manifestOf({ data: { request: { url: '{{destinations.x}}' } } }),
      "'x'",
    ],
  ])('%s', async (_, manifest, reason) => {
    const stateChanged = vi.fn();
    const card = await show(manifest, { stateChanged });

    expect(card.isReady()).toBe(true);
    // One notice is expected even though the card was never made; someone who waits for it would
    // otherwise wait forever.
    expect(stateChanged).toHaveBeenCalledOnce();
    expect(card.getFailure()?.description).toContain(reason);

    // The same card must recover with a new manifest, dropping the old failure.
    card.setManifest(manifestOf({ data: { json: entries('a') } })).setBaseUrl(BASE);
    await platform.flush();
    expect([card.getFailure(), linesOf(card)]).toEqual([null, ['a']]);
  });
});

it.each([
  [{ content: { groups: {} } }, '"/kaw.card/content/groups" is no list'],
  [{ type: 'Table', content: { columns: [{}], rows: {} } }, '"/kaw.card/content/rows" is no list'],
  [
    { configuration: { filters: { region: { type: 'Select', items: {} } } } },
    '"/kaw.card/configuration/filters/region/items" is no list',
  ],
])('tells where a record stands in place of a list: %j', async (section, details) => {
  const card = await show(manifestOf({ type: 'Object', ...(section as object) }));
  // The details contain quotes, which are escaped inside the serialized card. Serializing them too
  // gives the same escapes, and the slice removes the outer quotes, so the text can be found at
  // any depth.
  expect(JSON.stringify(resolved(card))).toContain(JSON.stringify(details).slice(1, -1));
});

it('names the file of texts that is missing', async () => {
  vi.spyOn(console, 'assert').mockImplementation(() => {});
  const manifest = manifestOf({ header: { title: '{{title}}' } });
  // The spread comes first, so this `kaw.app` section wins and names a file for which no answer is
  // set up.
  await show({ ...manifest, 'kaw.app': { id: 'a', i18n: 'words.properties' } });
  expect(errors).toContain('The card names texts, but there is no file "words.properties".');
});

describe('blocking messages', () => {
  it.each([
    ['card', { data: failing }],
    ['content', { content: { data: failing } }],
  ])(
    'a failed request of the %s shows without its secrets, until one succeeds',
    async (_, section) => {
      // The body carries the secret as well, so query, header and body are all covered by the
      // search below.
      answerFailing({ status: 500, statusText: 'Oops', body: 'secret' });
      const card = await show(manifestOf(section));

      expect([card.isReady(), card.getFailure()]).toEqual([true, null]);
      // An exact comparison: no lines remain beside the message and no strip appears. The details
      // keep status, status text and the address up to its query.
      expect(resolved(card)).toEqual({
        type: 'Lines',
        content: {
          message: expect.objectContaining({
            type: 'error',
            illustrationType: 'kawIllus-ErrorScreen',
            details: '500 Oops (broken)',
          }),
        },
      });
      expect(card.getBlockingMessage()?.httpResponse?.status).toBe(500);
      expect(JSON.stringify([CardManifestResolver.resolveCard(card), errors])).not.toContain(
        'secret',
      );

      answerFailing({ json: entries('a') });
      card.refreshAllData();
      await platform.flush();
      expect(resolved(card).content).toEqual({ lines: ['a'] });
    },
  );

  it('of two failed requests, the one that still fails stays in view', async () => {
    answerFailing({ status: 500, statusText: 'Oops' });
    platform.network.answer(`${BASE}/other`, { status: 404 });
    const content = { data: failing };
    // The content has its own request, and the card has another. When the card's recovers, the
    // content's 500 must remain until its own refresh succeeds.
    const card = await show(manifestOf({ content, data: { request: { url: 'other' } } }));

    platform.network.answer(`${BASE}/other`, { json: entries('a') });
    card.getDataProvider()?.triggerDataUpdate();
    await platform.flush();
    expect(resolved(card).content).toMatchObject({ message: { details: '500 Oops (broken)' } });

    answerFailing({ json: entries('b') });
    card.getBaseContent()?.refreshData();
    await platform.flush();
    expect(linesOf(card)).toEqual(['b']);
  });

  it.each(['rows', 'settings'])(
    'go when parts that read each other load again, of which the %s had failed',
    async (failed) => {
      const json = { title: 'North', rows: entries('a') };
      const answerBoth = (status: number) => {
        for (const name of ['rows', 'settings']) {
          platform.network.answer(`${BASE}/${name}`, name === failed ? { status, json } : { json });
        }
      };
      // Each part puts the title of the other into its address, so neither can ask its final
      // question before the other has loaded.
      const reading = (name: string, other: string) => ({
        name,
        request: { url: `${name}?of={${other}>/title}` },
      });
      // The answers are set without a query, so one answer serves `?of=` and `?of=North` alike.
      // The failing part answers 500 with the same body as a success.
      answerBoth(500);
      const card = await show(
        manifestOf({
          data: { ...reading('rows', 'settings'), path: 'rows>/rows' },
          header: { title: '{settings>/title}', data: reading('settings', 'rows') },
        }),
      );

      answerBoth(200);
      card.refreshData();
      await platform.flush();
      const { header, content, messageStrip } = resolved(card);
      expect([header?.title, content?.message, messageStrip]).toEqual([
        'North',
        undefined,
        undefined,
      ]);
      // Both parts must have asked again with the title of the other; a part that stopped after
      // its first request would lack `North` in its address.
      expect(requestedUrls()).toEqual(
        expect.arrayContaining(['rows', 'settings'].map((name) => `${BASE}/${name}?of=North`)),
      );
    },
  );

  it('a header that fails leaves the rows in view', async () => {
    answerFailing({ json: {} });
    platform.network.answer(`${BASE}/rows`, { json: entries('a') });
    const header = { title: 'T', data: failing };
    const card = await show(manifestOf({ header, data: { request: { url: 'rows' } } }));

    answerFailing({ status: 500 });
    card.getCardHeader()?.refreshData();
    // The header loads at first and fails on refresh. As the rows are intact, the error goes to
    // the strip and does not cover the content.
    await platform.flush();
    expect(resolved(card)).toMatchObject({
      content: { lines: ['a'] },
      messageStrip: { text: 'Unable to load the data', type: 'Error' },
    });
  });

  it('what has not been sent on a lost link is still told once that is back', async () => {
    answerFailing({ json: {} });
    const header = { title: 'T', data: failing };
    const card = await show(manifestOf({ header, data: { json: entries('a') } }));
    card.showMessage('Not sent', 'Error');

    // The failed refresh must not replace the application's message with its own, and the good one
    // after it must not clear the message along with the error of the link.
    for (const status of [500, 200]) {
      answerFailing({ status, json: {} });
      card.refreshData();
      await platform.flush();
      expect(resolved(card).messageStrip).toEqual({ text: 'Not sent', type: 'Error' });
    }
  });

  // A reason that is a text ends up in the details; without one, the check asks just for a message
  // of type error.
  it.each([
    ['with a reason', 'no charts', { details: 'no charts' }],
    ['without one', undefined, {}],
  ])('dependencies that fail %s end the waiting', async (_, reason, shown) => {
    vi.spyOn(LinesContent.prototype, 'loadDependencies').mockRejectedValue(reason);
    const apply = vi.spyOn(LinesContent.prototype, 'applyConfiguration');
    const card = await show(manifestOf({ content: { data: { json: entries('a') } } }));

    expect(card.isReady()).toBe(true);
    expect(resolved(card).content?.message).toMatchObject({ type: 'error', ...shown });
    // The content is not configured after its dependencies have failed, as it could need what was
    // not loaded.
    expect(apply).not.toHaveBeenCalled();
  });

  it('an extension replaces the message and the report of an error', async () => {
    // The title comes out as '{403}', which looks like a binding but has to be shown as it is. The
    // image name holds a quote and a bracket, which could end a `url("…")` in a style too early.
    class Own extends Extension {
      override overrideBlockingMessage(response?: { status: number }) {
        return { type: 'NoData' as const, title: `{${response?.status}}`, imageSrc: 'a").png' };
      }
    }
    answerFailing({ status: 403 });
    const card = await show(manifestOf({ extension: moduleOf(Own), content: { data: failing } }));

    expect(resolved(card).content?.message).toEqual({
      type: 'noData',
      illustrationType: 'kawIllus-NoData',
      illustrationSize: 'Auto',
      title: '{403}',
      imageSrc: `${BASE}/a").png`,
    });
    // The resolved manifest keeps the name unchanged; the quote is encoded as `%22` where the
    // address enters the style.
    const image = card.getDomRef()?.querySelector<HTMLElement>('.kawUiIntCardCustomImage');
    expect(image?.style.backgroundImage).toContain('a%22');
    expect(errors).toEqual([]);
  });

  it('an extension that names no type of message leaves the error to the card', async () => {
    class Own extends Extension {
      override overrideBlockingMessage() {
        // 'Warning' is not accepted as a type here, so the whole replacement is dropped, title
        // included, and the card's own message is used.
        return { type: 'Warning' as never, title: 'mine' };
      }
    }
    answerFailing({ status: 500, statusText: 'Oops' });
    const card = await show(manifestOf({ extension: moduleOf(Own), content: { data: failing } }));
    expect(resolved(card).content?.message).toMatchObject({ details: '500 Oops (broken)' });
    expect(errors[0]).toContain('failed to replace');
  });

  it('no data: the manifest goes before the defaults, where it names what exists', async () => {
    // The illustration 'NoEntries' is taken over, but 'Large' is not accepted as a size and gives
    // way to 'Spot'. The title is left out and comes from the defaults. The description is
    // resolved against the card's data, although the message replaces the content.
    const noData = { type: 'NoEntries', size: 'Large', description: 'In {/place}' };
    const card = await show(
      manifestOf({
        configuration: { messages: { noData } },
        data: { json: { place: 'Oslo', list: [] } },
        content: { data: { path: '/list' } },
      }),
    );

    expect(resolved(card).content?.message).toEqual({
      type: 'noData',
      illustrationType: 'kawIllus-NoEntries',
      illustrationSize: 'Spot',
      title: 'Nothing',
      description: 'In Oslo',
    });
  });
});

describe('the message strip', () => {
  const manifest = manifestOf({ data: { json: entries('a') } });

  it('is refused before there is a content', () => {
    const card = new Card();
    card.showMessage('early');
    expect(errors).toEqual([expect.stringContaining("'showMessage' cannot be used before")]);
    card.destroy();
  });

  // Braces stay as written unless they form a path that has a value: `{/0/name}` gives 'a', while
  // JSON, a lone brace and a nested `{/orders/{id}}` are left alone.
  it.each([
    ['{"error": 1}', '{"error": 1}'],
    ['No value for {id}', 'No value for {id}'],
    ['open { brace', 'open { brace'],
    ['No route {/orders/{id}}', 'No route {/orders/{id}}'],
    ['Saved {/0/name}', 'Saved a'],
  ])('shows %s as %s, in one change of state', async (text, shown) => {
    const card = await show(manifest);
    const stateChanged = vi.fn();
    card.attachStateChanged(stateChanged);

    // The second message replaces the first before the flush, so the busy state of 'Loading' must
    // go with it and listeners hear of a single change.
    card.showMessage('first', 'Loading');
    card.showMessage(text, 'Error');
    await platform.flush();

    expect(resolved(card).messageStrip).toEqual({ text: shown, type: 'Error' });
    expect(card.getBaseContent()?.getBusy()).toBe(false);
    expect(errors).toEqual([]);
    expect(stateChanged).toHaveBeenCalledOnce();
  });

  it('calls nothing that the application has loaded for a text that a server may have written', async () => {
    const pay = vi.fn();
    kaw.ui.define('my/bank', [], { pay });
    // Loads the module beforehand, so that the name `my.bank.pay` refers to a real function and a
    // call through the text would be noticed.
    kaw.ui.requireSync('my/bank');
    const card = await show(manifest);
    // One text calls the function in an expression and the other names it as a formatter. The
    // message must still appear, with its plain beginning kept.
    for (const call of ["{= my.bank.pay('x') }", "{path: '/0/name', formatter: 'my.bank.pay'}"]) {
      card.showMessage(`Refused {/0/name} ${call}`, 'Error');
      expect(card.getBaseContent()?.getMessage()?.text).toContain('Refused');
      expect(pay).not.toHaveBeenCalled();
    }
  });

  it('stands before the content, and leaves nothing there', async () => {
    const card = await show(manifest);
    const root = card.getBaseContent()!.getDomRef()!;
    const before = root.innerHTML;

    card.showMessage('Saved', 'Success');
    await platform.flush();
    expect(root.firstElementChild?.textContent).toContain('Saved');
    card.hideMessage();
    await platform.flush();
    // Comparing the markup as a whole also catches an empty wrapper that is left behind.
    expect(root.innerHTML).toBe(before);
  });

  it('closes a toast after a time that grows with its words, and never its successor', async () => {
    const card = await show(manifest);
    const stateChanged = vi.fn();
    vi.useFakeTimers();

    card.showMessage('short', 'Toast');
    vi.advanceTimersByTime(2000);
    card.showMessage('word '.repeat(20).trim(), 'Toast');
    // By now 7399 ms have passed since the first toast, so a timer of it that was left running
    // could close the second. The second has stood for 5399 ms and must be gone by 6399.
    vi.advanceTimersByTime(5399);
    expect(card.getMessage()?.type).toBe('Toast');

    // Listening starts here, so the one expected change is the closing of the toast and not its
    // appearance.
    card.attachStateChanged(stateChanged);
    vi.advanceTimersByTime(1000);
    expect(card.getMessage()).toBeUndefined();
    expect(stateChanged).toHaveBeenCalledOnce();
  });
});
