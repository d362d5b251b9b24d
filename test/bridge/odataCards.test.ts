/** A component card over an OData V2 service, on the built files and through the bridge. */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const FOLDER = 'https://files.example/stock';

describe.each(['android', 'ios'] as const)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
  });

  const load = () => app.call('refreshCard', 'stock', `${FOLDER}/manifest.json`);
  const text = () =>
    app.platform.window.document.querySelector('.kawUiComponentContainer')?.textContent;

  it('shows the rows of the service', async () => {
    await load();
    await app.platform.clock.advance(1000);

    expect(text()).toMatch(/Claw hammer.*Tools.*18\.90.*Wood screws.*Fasteners.*4\.20/);
    expect(app.manifestOf('stock')?.['kaw.card'].header.title).toBe('Stock');
    const { requests } = app.platform.network;
    expect(requests.filter(({ url }) => url.includes('/service/')).map(({ url }) => url)).toEqual([
      `${FOLDER}/service/$metadata?kaw-language=EN`,
      `${FOLDER}/service/Products?$skip=0&$top=1000&$orderby=Name%20asc&$expand=Category`,
    ]);
    expect(logged).toEqual([]);
  });

  it.each(['$metadata', 'Products'])('is answered also without %s', async (file) => {
    app.platform.network.answer(`${FOLDER}/service/${file}`, { status: 500 });
    await load();
    await app.platform.clock.advance(1000);

    expect(app.received('updatedManifest')).toHaveLength(1);
    expect(text()).toContain('Nothing in stock');
    expect(logged.length).toBeGreaterThan(0);
  });
});
