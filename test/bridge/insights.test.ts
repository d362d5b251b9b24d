/** An insight card on the built files. */
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { NativeApp } from '../../tools/NativeApp.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const files = { 'https://files.example/': join(import.meta.dirname, '../../examples') };

it('asks for the rows of its filters, and shows its key figure', async () => {
  const app = new NativeApp(startBuilt(dist, 'android', { files, time: 'controlled' }));
  onTestFinished(() => app.platform.close());
  await app.platform.flush();
  await app.call('refreshCard', 'a', 'https://files.example/insight/manifest.json');

  const { url } = app.platform.network.requests.find((one) => one.url.includes('/Revenue.json'))!;
  expect(decodeURIComponent(url).replace(/'\d{4}-/g, "'Y-")).toBe(
    "https://files.example/insight/service/Revenue.json?$filter=(startswith(Region,'North')) and " +
      "((PostedOn ge datetime'Y-01-01T00:00:00' and PostedOn le datetime'Y-12-31T00:00:00'))" +
      '&$orderby=Amount desc&$inlinecount=allpages&$skip=0&$top=13',
  );
  const { header, content } = app.manifestOf('a')!['kaw.card'];
  expect(header).toMatchObject({
    mainIndicator: { number: '1.2', unit: 'M', trend: 'Up', state: 'Critical' },
    sideIndicators: [{ number: '1.5M' }, { number: '-17.7%' }],
  });
  expect(content.groups[0].items[0].info).toEqual({ value: '812K\u00a0EUR', state: 'Success' });
});
