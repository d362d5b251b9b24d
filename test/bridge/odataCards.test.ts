/** Component cards over OData services, on the built files and through the bridge. */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';
import { EntityStore } from '../support/EntityStore.ts';

const dist = useBuild();
const FOLDER = 'https://files.example/stock';
const ORDERS = 'https://files.example/orders';

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  // Each test gets its own app and its own log, so answers set on the network by one test don't
  // reach the next.
  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
  });

  const load = () => app.call('refreshCard', 'stock', `${FOLDER}/manifest.json`);
  // Gives undefined as long as no component has been rendered.
  const text = () =>
    app.platform.window.document.querySelector('.kawUiComponentContainer')?.textContent;

  it('shows the rows of the service', async () => {
    await load();
    await app.platform.clock.advance(1000);

    // The order is part of the check: hammer before screws, as the request sorts by name.
    expect(text()).toMatch(/Claw hammer.*Tools.*18\.90.*Wood screws.*Fasteners.*4\.20/);
    expect(app.manifestOf('stock')?.['kaw.card'].header.title).toBe('Stock');
    const { requests } = app.platform.network;
    // Exactly these two requests, in this order. The category comes along through $expand, so a
    // further request for it would fail the test.
    expect(requests.filter(({ url }) => url.includes('/service/')).map(({ url }) => url)).toEqual([
      `${FOLDER}/service/$metadata?kaw-language=EN`,
      `${FOLDER}/service/Products?$skip=0&$top=1000&$orderby=Name%20asc&$expand=Category`,
    ]);
    expect(logged).toEqual([]);
  });

  // Whichever file fails, the app must still get its one updatedManifest and not be left waiting.
  // The card then shows its text for an empty list, and the failure has to leave a trace in the
  // log.
  it.each(['$metadata', 'Products'])('is answered also without %s', async (file) => {
    app.platform.network.answer(`${FOLDER}/service/${file}`, { status: 500 });
    await load();
    await app.platform.clock.advance(1000);

    expect(app.received('updatedManifest')).toHaveLength(1);
    expect(text()).toContain('Nothing in stock');
    expect(logged.length).toBeGreaterThan(0);
  });

  it('pages through a V4 service, draws a chart of all rows, and saves what the user enters', async () => {
    // Five orders against pages of three, so that the second page is a short one.
    const store = new EntityStore(
      [1, 2, 3, 4, 5].map((id) => ({
        ID: String(id),
        Note: `Note ${id}`,
        Amount: `${id}.50`,
        Currency: 'EUR',
        Customer: { ID: `C${id}`, Name: `Customer ${id}` },
      })),
    );
    const sent: string[] = [];
    // Each route is answered by the same store, so a later read would see what a PATCH has
    // changed.
    for (const route of ['GET Orders', "GET Orders('2')", "PATCH Orders('2')"]) {
      const [method, path] = route.split(' ') as [string, string];
      app.platform.network.answer(`${method} ${ORDERS}/service/${path}`, (request) => {
        const url = request.url.slice(`${ORDERS}/service/`.length);
        // Going through Headers finds the entry whatever its case and whatever form the request's
        // headers have.
        const headers = { 'if-match': new Headers(request.headers).get('if-match')! };
        const body = request.body ? JSON.parse(String(request.body)) : undefined;
        sent.push(`${method} ${decodeURIComponent(url)}`);
        const answer = store.respond({ method, url, headers, body });
        return { ...answer, headers: { ...answer.headers, 'odata-version': '4.0' } };
      });
    }
    await app.call('refreshCard', 'orders', `${ORDERS}/manifest.json`);
    await app.platform.clock.advance(1000);
    const { document, kaw } = app.platform.window;
    // Goes from the DOM element to the control that has the same id, so events can be fired on the
    // control itself. It throws when nothing matches the selector.
    const controlAt = (selector: string) =>
      kaw.ui
        .require<any>('kaw/ui/core/Element')
        .getElementById(document.querySelector(selector)!.id);
    // The chart has a point for each of the five orders while the list still stands at 3 / 5, so
    // the chart doesn't depend on the pages loaded.
    expect(document.querySelectorAll('.v-datapoint')).toHaveLength(5);
    expect(text()).toMatch(/Customer 1.*Customer 3.*3 \/ 5/);

    // Loads the next page, and the flush lets its rows arrive. Only then is the second row opened
    // and its note changed.
    controlAt('[id$="orders-trigger"]').firePress();
    await app.platform.flush();
    controlAt('li:nth-child(2)').firePress();
    controlAt('.kawMInput').setValue('By the back door');
    await app.platform.flush();
    expect(text()).toMatch(/Customer 2By the back door.*Customer 5Note 5/);
    expect(store.orders[1]!.Note).toBe('By the back door');
    // Requests ending in Name) are left out. Of the rest, the first page asks for three rows, the
    // second only for the two that remain (3 + 2 = 5), and the change is sent as a single PATCH.
    expect(sent.filter((request) => !request.endsWith('Name)'))).toEqual([
      expect.stringMatching(/^GET Orders.*&\$skip=0&\$top=3$/),
      expect.stringMatching(/^GET Orders.*&\$skip=3&\$top=2$/),
      "PATCH Orders('2')",
    ]);
    expect(logged).toEqual([]);
  });
});
