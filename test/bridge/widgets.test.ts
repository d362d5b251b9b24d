/** Widgets of the analytics service on the built files, with a small script in place of the service's. */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { NativeApp } from '../../tools/NativeApp.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { PLATFORMS } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

/**
 * Drives the widget bridge on every platform: prepareQEX loads the script and boots a tenant,
 * refreshCard sets up a card, and generateQEX asks for an image of it. Results come back as
 * messages, qexPrepareCompleted for a tenant and updatedSVG, errorSVG or widgetSummary for a card,
 * and the tests read these in order. The script that the simulated network serves decides by a
 * card's story whether an export succeeds, throws, hangs or leaves its image in the DOM.
 */
const dist = useBuild();
const SCRIPT_URL = 'https://cards.example/lumidra/widget.js';
const TENANT = 'https://tenant.example/app/';

/**
 * Runs in the page once loaded. An export returns story, width, scheme and a drawing number joined
 * by commas, such as sales,400px,light,1. The number is stored on the widget element at its first
 * export, so a repeated number proves that the same element was used again. For the story inside,
 * the export returns an empty string and the image sits two shadow roots deep, where the page has
 * to find it.
 */
const SCRIPT = `{
  const widgetIn = (id) => document.getElementById(id).querySelector('qex-widget');
  const settingsIn = (id) => JSON.parse(widgetIn(id).getAttribute('settings'));
  let drawings = 0;

  kaw.qex = { api: { widget: {
    setup(settings) { window.widgetSettings = settings; },
    preload({ proxy }, { renderComplete: { onSuccess, onFailure } }) {
      fetch(proxy + 'boot').then(({ ok, status }) =>
        ok ? onSuccess() : onFailure({ message: 'Refused', details: status }));
    },
    async export(id) {
      const { content, colorScheme } = settingsIn(id);
      const width = document.getElementById(id).parentNode.getAttribute('width');
      if (content.story === 'broken') throw new Error('No such story');
      if (content.story === 'silent' && colorScheme === 'dark') return new Promise(() => {});
      if (content.story === 'inside') {
        const outer = widgetIn(id).attachShadow({ mode: 'open' });
        outer.innerHTML = '<style></style><div><viz-renderer></viz-renderer></div>';
        outer.querySelector('viz-renderer').attachShadow({ mode: 'open' }).innerHTML =
          '<div><div class="highcharts-container"><svg>cut</svg></div></div>';
        return '';
      }
      return '<svg>' + [content.story, width, colorScheme, widgetIn(id).drawing ??= ++drawings] + '</svg>';
    },
    getWidgetSummary: async (id) => settingsIn(id).content.summary,
  } } };
}`;

/**
 * The data holds the story sales, so content can either bind it with {/story} or name a story of
 * its own.
 */
function widgetCard(content: object) {
  return {
    'kaw.app': { id: 'test.widget', type: 'card' },
    'kaw.card': { type: 'Lumidra', data: { json: { story: 'sales' } }, content },
  };
}

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;

  beforeEach(async () => {
    for (const level of ['warn', 'error'] as const) {
      vi.spyOn(console, level).mockImplementation(() => {});
    }
    // With controlled time, timeouts pass only when a test advances the clock.
    app = new NativeApp(startBuilt(dist, name, { time: 'controlled' }));
    // These answers are the defaults for a successful preparation; a test replaces one by
    // answering the same URL again.
    app.platform.network.answer(SCRIPT_URL, { body: SCRIPT });
    app.platform.network.answer(`${TENANT}boot`, { json: {} });
    await app.platform.flush();
  });
  afterEach(() => app.platform.close());

  const requestsTo = (url: string) =>
    app.platform.network.requests.filter((one) => one.url === url);
  const images = () => app.received('updatedSVG').map(({ key, svg }) => `${key}: ${svg}`);

  it('prepares a tenant with one load of the script, which a card shares', async () => {
    // Spaces around the address and the missing slash at its end must not matter: the boot request
    // still goes to the tenant's address with its slash. This call and the refresh are not
    // awaited, so they overlap with the next preparation.
    app.platform.call('prepareQEX', ` ${TENANT.slice(0, -1)} `);
    app.platform.call('refreshCard', 'a', widgetCard({}));
    await app.call('prepareQEX', TENANT);
    await app.call('prepareQEX', TENANT);

    // Every call gets its own result, though the script was requested once for all three and the
    // card.
    expect(app.received('qexPrepareCompleted')).toEqual(Array(3).fill({ success: true }));
    expect(requestsTo(SCRIPT_URL)).toHaveLength(1);
    expect(requestsTo(`${TENANT}boot`)[0].headers['X-KAW-CARD-ID']).toBe('kaw.lumidra.data');
    expect(Reflect.get(app.platform.window, 'widgetSettings')).toMatchObject({ debugLog: 'true' });
  });

  it('lends its login to no card whose data names the tenant', async () => {
    app.platform.network.answer(`${TENANT}pay`, { json: [] });
    await app.call('prepareQEX', TENANT);
    // The address reaches the request through a binding to the card's data, after the tenant is
    // prepared, so a login added for the tenant would show up here.
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.list', type: 'card' },
      'kaw.card': {
        type: 'List',
        data: { name: 'data', json: { url: `${TENANT}pay` } },
        content: { data: { request: { url: '{data>/url}' } }, item: {} },
      },
    });

    // The comparison is exact, so a single additional header fails the test.
    expect(requestsTo(`${TENANT}pay`).map(({ headers }) => headers)).toEqual([
      { accept: 'application/json' },
    ]);
  });

  it('filters what lies under the tenant, and nothing else', async () => {
    // The spy has to be in place before the first preparation, which is the one that adds the
    // filter; the second must add none.
    const addFilter = vi.spyOn(app.platform.window.kaw.poc, 'addFilter');
    await app.call('prepareQEX', TENANT);
    await app.call('prepareQEX', TENANT);

    expect(addFilter).toHaveBeenCalledOnce();
    const { regexes, syncHandler } = addFilter.mock.calls[0][0] as any;
    // Port 443 is the default for https, so the second address is the same place written
    // differently.
    const inside = [`${TENANT}x?y`, 'https://tenant.example:443/app/'];
    // These catch a dot that matches any character, a prefix that ends in the middle of a segment,
    // and the tenant's address inside another site's query.
    const outside = [
      'https://tenant-example/app/',
      'https://tenant.example/apps',
      `https://a.example/?${TENANT}`,
    ];
    expect([...inside, ...outside].filter((url) => regexes[0].test(url))).toEqual(inside);
    // Called directly, the handler gives back the body as text, so the empty JSON object arrives
    // as '{}'.
    expect(syncHandler('GET', `${TENANT}boot`, null, null)).toMatchObject({
      statusCode: 200,
      data: '{}',
    });
  });

  // Each row holds the arguments, the answers that replace the defaults, and the message expected.
  // They fail at successive steps: no address, an address without https, a script that defines no
  // widget, a script that does not load, and a refused boot.
  it.each([
    [[], {}, 'QEX Prepare: Error processing prepare QEX: no QEX Tenant Destination provided'],
    [
      ['http://t.example'],
      {},
      'Unable to set up filters for QEX tenant destination http://t.example/',
    ],
    [
      [TENANT],
      { [SCRIPT_URL]: { body: '' } },
      'QEX Prepare: QEX widget was not available after script was loaded',
    ],
    [
      [TENANT],
      { [SCRIPT_URL]: { status: 404 } },
      expect.stringMatching(/^Failed: .*could not be loaded/),
    ],
    [[TENANT], { [`${TENANT}boot`]: { status: 403 } }, 'Failed to preload QEX: Refused: 403'],
  ])('reports why %j with %j is not prepared', async (given, answers, message) => {
    for (const [url, answer] of Object.entries(answers)) {
      app.platform.network.answer(url, answer);
    }
    // An empty list stands for a call with null as the tenant.
    await app.call('prepareQEX', ...(given.length > 0 ? given : [null]));
    expect(app.received('qexPrepareCompleted')).toEqual([{ success: false, message }]);
  });

  it('serves images in turn, with the summary where it is wanted, until the card ends', async () => {
    await app.call('refreshCard', 'a', widgetCard({ story: '{/story}', summary: 'Sales rise' }));
    // The first three calls are not awaited, so they wait in line and must be answered in the
    // order they were made. Only this one asks for the summary.
    app.platform.call('generateQEX', 'a', 400, 300, 'light', 'one', null, true);
    app.platform.call('generateQEX', 'a', 200, 100, 'dark', 'two', null);
    app.platform.call('generateQEX', 'a', 200, 100, 'dark', 'kept', null, false, true);
    // Size and scheme equal those of the two before. With true as the last argument the card keeps
    // drawing 2; with false it is drawn anew as 3.
    await app.call('generateQEX', 'a', 200, 100, 'dark', 'anew', null, false, false);

    expect(images()).toEqual([
      'one: <svg>sales,400px,light,1</svg>',
      'two: <svg>sales,200px,dark,2</svg>',
      'kept: <svg>sales,200px,dark,2</svg>',
      'anew: <svg>sales,200px,dark,3</svg>',
    ]);
    expect(app.received('updatedSVG')[0].isWidget).toBe(true);
    expect(app.received('widgetSummary')).toEqual([{ cardId: 'a', summary: 'Sales rise' }]);

    await app.call('destroyCard', 'a');
    // Ending the card must also remove the element that held its widget.
    expect(app.platform.window.document.querySelector('[id^="--LumidraContent--"]')).toBeNull();
  });

  it('gives up an export that never ends, and goes on with the next', async () => {
    await app.call('refreshCard', 'a', widgetCard({ story: 'silent' }));
    // This story never settles in the dark scheme but does in the light one. The call returns
    // while its export is still pending, and the next export waits behind it.
    await app.call('generateQEX', 'a', 400, 300, 'dark', 'stuck');
    await app.call('generateQEX', 'a', 400, 300, 'light', 'next');
    // Takes the clock far enough for the stuck export to be given up, which lets the next one run.
    await app.platform.clock.advance(30_000);

    expect(app.received('errorSVG')).toMatchObject([
      { key: 'stuck', message: expect.stringContaining('No export within') },
    ]);
    // No timer may remain, neither from the export that was given up nor from the one that
    // finished.
    expect([images(), app.platform.clock.timerCount]).toEqual([
      ['next: <svg>silent,400px,light,1</svg>'],
      0,
    ]);
  });

  it('answers failures, and goes on with the card as it is refreshed', async () => {
    // Nothing answers this address, so the card has no manifest when its image is asked for.
    await app.call('refreshCard', 'a', 'https://cards.example/missing.json');
    await app.call('generateQEX', 'a', 400, 300, 'light', 'other');
    await app.call('refreshCard', 'a', widgetCard({ story: 'broken' }));
    await app.call('generateQEX', 'a', 400, 300, 'light', 'broken');
    // The same card recovers after two failures. Its summary is empty, so no widgetSummary follows
    // although the next call asks for one.
    await app.call('refreshCard', 'a', widgetCard({ story: 'inside', summary: '' }));
    await app.call('generateQEX', 'a', 400, 300, 'light', 'inside', null, true);

    expect(app.received('errorSVG').map(({ message, isWidget }) => [message, isWidget])).toEqual([
      ['Missing or invalid manifest for QEX', true],
      ['Error processing QEX: Could not extract SVG from DOM: Error: No such story', true],
    ]);
    // The export returned an empty string, so this image was taken from the nested shadow roots.
    expect(images()).toEqual(['inside: <svg>cut</svg>']);
    expect(app.received('widgetSummary')).toEqual([]);
  });
});
