/** An insight card on the built files. */
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import { NativeApp } from '../../tools/NativeApp.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const files = { 'https://files.example/': join(import.meta.dirname, '../../examples') };

/**
 * Builds a fresh app for each test. The close is registered before the first await, so the
 * platform is closed even when start-up or the test itself fails. The flush lets pending start-up
 * work finish before the first call goes in.
 */
async function start(): Promise<NativeApp> {
  const app = new NativeApp(startBuilt(dist, 'android', { files, time: 'controlled' }));
  onTestFinished(() => app.platform.close());
  await app.platform.flush();
  return app;
}

it('asks for the rows of its filters, and shows its key figure', async () => {
  const app = await start();
  await app.call('refreshCard', 'a', 'https://files.example/insight/manifest.json');

  // Takes the first request for the rows; without one the destructuring throws and the test fails
  // here.
  const { url } = app.platform.network.requests.find((one) => one.url.includes('/Revenue.json'))!;
  // The year in the filter follows the clock, so a quote, four digits and a dash become 'Y-:
  // '2026-01-01 turns into 'Y-01-01. Month, day and time are still compared exactly.
  expect(decodeURIComponent(url).replace(/'\d{4}-/g, "'Y-")).toBe(
    "https://files.example/insight/service/Revenue.json?$filter=(startswith(Region,'North')) and " +
      "((PostedOn ge datetime'Y-01-01T00:00:00' and PostedOn le datetime'Y-12-31T23:59:59'))" +
      '&$orderby=Amount desc&$inlinecount=allpages&$skip=0&$top=13',
  );
  const { header, content } = app.manifestOf('a')!['kaw.card'];
  expect(header).toMatchObject({
    mainIndicator: { number: '1.2', unit: 'M', trend: 'Up', state: 'Critical' },
    sideIndicators: [{ number: '1.5M' }, { number: '-17.7%' }],
  });
  // The number and the currency are joined by a no-break space, so a plain space in the expected
  // text would not match.
  expect(content.groups[0].items[0].info).toEqual({ value: '812K\u00a0EUR', state: 'Success' });
});

it('hands a row and the filters on to a navigation, without what is sensitive', async () => {
  // Builds one filter on one property. What is in more is spread last and so wins over the
  // defaults: { Option: 'BT', High: '7' } turns the equality into a range from Low to 7, while
  // Sign stays I.
  const option = (PropertyName: string, Low: string, more = {}) => ({
    PropertyName,
    Ranges: [{ Sign: 'I', Option: 'EQ', Low, High: null, ...more }],
  });
  const filter = (...given: Parameters<typeof option>) => ({
    value: JSON.stringify({ SelectionVariantID: '', SelectOptions: [option(...given)] }),
  });
  // Of these three only Year may come out under ibnParams. Boss is marked sensitive, and Hired is
  // expected among the select options instead, as a range of real dates.
  const state = {
    ibnParams: { Year: '2026', Boss: 'Eve', Hired: 'LASTDAYS' },
    sensitiveProps: { Salary: true, Boss: true },
  };
  const parameters = {
    state: { value: JSON.stringify(state) },
    _relevantODataFilters: { value: ['Region', 'Boss', 'Hired'] },
    _relevantODataParameters: { value: [] },
    _semanticDateRangeSetting: { value: '{"Hired":true}' },
    Hired: { type: 'datetime', ...filter('Hired', 'LASTDAYS', { Option: 'BT', High: '7' }) },
    Region: filter('Region', 'North'),
    Boss: filter('Boss', 'Eve'),
  };
  // The single quotes matter: each ${...} has to reach the card as text for its own binding, and a
  // template literal would try to evaluate it here.
  const action = {
    type: 'Navigation',
    parameters:
      '{= extension.formatters.formatNavigationParameters(${parameters>/state/value}, ${}) }',
  };
  const section = {
    type: 'List',
    extension: 'module:kaw/insights/CardExtension',
    configuration: { parameters },
    data: { request: { url: 'https://api.example/people' } },
    content: { item: { title: '{Name}', actions: [action] } },
  };
  const app = await start();
  // The name contains braces that look like a binding. They have to arrive unchanged as 'Ada
  // {Salary}', and the 9000 must not show up in their place or as an option of its own.
  app.platform.network.answer('https://api.example/people', {
    json: [{ Name: 'Ada {Salary}', Salary: 9000, __metadata: { uri: 'People(1)' } }],
  });
  const manifest = { 'kaw.app': { id: 'people' }, 'kaw.card': section };
  await app.call('refreshCard', 'a', JSON.stringify(manifest));

  const { document, kaw } = app.platform.window;
  const { id } = document.querySelector('.kawFCard')!;
  const card = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<Card>(id)!;
  const handedOn: string[] = [];
  // Attached before either action is triggered, so that both the call over the bridge and the
  // press on the row are recorded, in that order.
  card.getHostInstance()!.attachAction((event) => {
    handedOn.push(String(event.getParameter('parameters')));
  });
  await app.call('performAction', 'a', '/kaw.card/content/groups/0/items/0');
  // the app draws the rows, so there is no element to click
  const [row] = card.findElements(
    true,
    (element) => element.isA('kaw.m.ListItemBase') && !!element.getBindingContext(),
  );
  row.fireEvent('press');
  await app.platform.flush();

  const { content, messageStrip } = app.manifestOf('a')!['kaw.card'];
  const text = content.groups[0].items[0].actions[0].parameters;
  // Both ways must hand on exactly the text that the manifest sent to the app holds, and neither
  // may leave a message strip behind.
  expect([handedOn, messageStrip]).toEqual([[text, text], undefined]);
  // Overrides for the expected range: relative days have become a last day that runs to its final
  // millisecond. Only the shape is matched, since the dates depend on the clock.
  const days = { Option: 'BT', High: expect.stringMatching(/^\d{4}-\d\d-\d\dT23:59:59.999$/) };
  // The comparison is exact, so Boss, Salary or __metadata would fail it as extra entries. The
  // order counts as well: the row's own value comes first, then the filters.
  expect(JSON.parse(text)).toEqual({
    ibnParams: { Year: '2026' },
    selectionVariant: {
      Parameters: [],
      SelectOptions: [
        option('Name', 'Ada {Salary}'),
        option('Region', 'North'),
        option('Hired', expect.stringMatching(/^\d{4}-\d\d-\d\dT00:00:00.000$/), days),
      ],
    },
  });
});
