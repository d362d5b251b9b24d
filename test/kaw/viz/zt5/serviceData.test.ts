/** Charts over services that others have made. */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import CountMode from '../../../../src/kaw/ui/model/odata/CountMode.ts';
import { ODataModel as V2Model } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { Context as V4Context } from '../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { ODataModel as V4Model } from '../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import adaptCharts from '../../../../src/kaw/viz/host/adaptCharts.ts';
import { Column } from '../../../../src/kaw/viz/zt5/Column.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import { VizFrame } from '../../../../src/kaw/viz/zt5/controls/VizFrame.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { textsOf } from '../../../support/charts.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { ProductStore } from '../../../support/ProductStore.ts';
import { platform } from '../../../support/platform.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { startShop, until } from '../../../support/startShop.ts';
import { startShopV4 } from '../../../support/startShopV4.ts';

/**
 * The V2 service is at 0 and the V4 service at 1. Both are unset while the tests are being
 * collected, so the table below holds functions that open a model and run only after beforeAll.
 */
let shops: [Awaited<ReturnType<typeof startShop>>, Awaited<ReturnType<typeof startShopV4>>];
beforeAll(async () => {
  const root = document.body.appendChild(document.createElement('div'));
  root.innerHTML = '<div id="charts"></div>';
  for (const [name, value] of Object.entries({ id: 'root', width: '900px', height: '300px' })) {
    root.setAttribute(name, value);
  }
  adaptCharts('root');
  shops = await Promise.all([startShop(), startShopV4()]);
});
afterAll(() => {
  for (const shop of shops) {
    shop.stop();
  }
});

it.each([
  ['V2', () => new V2Model(shops[0].url)],
  [
    'V4',
    () =>
      new V4Model({ serviceUrl: shops[1].front, operationMode: 'Server', autoExpandSelect: true }),
  ],
])(
  'a chart draws all rows of a %s service, and those that it is then asked for',
  async (_, open) => {
    const chart = showColumns(open(), '/Products', 'Name', 'Price');
    await hasColumns(chart, 25);

    const rows = chart.getDataset()!.getBinding('data') as ListBinding;
    rows.filter(new Filter('ID', 'LE', 3));
    await hasColumns(chart, 3);
    // Sorting leaves the count at three, so hasColumns could not tell whether the new order has
    // arrived. The names on the axis are polled for that.
    rows.sort(new Sorter('Price', true));
    const names = () =>
      textsOf(chart.getDomRef()!, '.v-m-categoryAxis').filter((text) =>
        text.startsWith('Product '),
      );
    await until(async () => {
      await platform.flush();
      return names()[0] === 'Product 03';
    });
    expect(names()).toEqual(['Product 03', 'Product 02', 'Product 01']);
    chart.destroy();
  },
);

it('a chart reads the rows of a V4 service in as many pages as that makes of them', async () => {
  const { model, store, service, operations } = openOrders(60, { autoExpandSelect: true });
  store.maxPageSize = 25;
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 60);
  // 60 rows in pages of 25 make three requests: 25, 25 and 10.
  expect(service.requests).toHaveLength(3);

  const counts: number[] = [];
  // From here each page takes 100 ms longer, and the columns in view are counted before it is
  // answered. Three times 60 means that the old rows stay until the last page is in.
  operations.Orders = async (request) => {
    await new Promise((resolve) => setTimeout(resolve, 100));
    counts.push(chart.getDomRef()!.querySelectorAll('.v-datapoint').length);
    return store.respond(request);
  };
  chart.getDataset()!.getBinding('data')!.refresh(true);
  await until(() => service.requests.length === 6);
  await hasColumns(chart, 60);
  expect(counts).toEqual([60, 60, 60]);
  chart.destroy();
});

it('a chart takes a V4 service by its pages where that counts more rows than a page of the browser can hold', async () => {
  const { model, store, operations } = openOrders(60, { autoExpandSelect: true });
  store.maxPageSize = 25;
  // Adds a total of 1e9 to an answer that has none of its own, since the spread comes later. The
  // rows still end after 60, so the chart has to go by the pages and not by the total.
  operations.Orders = async (request) => {
    const { json, ...answer } = await store.respond(request);
    return { ...answer, json: { '@odata.count': 1e9, ...(json as object) } };
  };
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 60);
  chart.destroy();
});

// The numbers are the answers to the requests in turn, where 0 lets one pass. A failing first page
// leaves the 60 old rows as they are; a failing third one, after 50 rows were read, leaves none.
it.each([
  ['stays when it could not be read again', [500], 60],
  ['has no data rather than a part of them', [0, 0, 500], 0],
])('a chart %s, and asks for nothing until the next refresh', async (_, answers, count) => {
  const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, service, failures } = openOrders(60, { autoExpandSelect: true });
  store.maxPageSize = 25;
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 60);

  failures.push(...answers);
  service.requests.length = 0;
  const rows = chart.getDataset()!.getBinding('data') as ListBinding;
  rows.refresh();
  // In the first case the 60 columns are there all along, so hasColumns would be satisfied before
  // the reading was over. The logged error is the sign that it has ended.
  await until(async () => {
    await platform.flush();
    return logged.mock.calls.length > 0;
  });
  await hasColumns(chart, count);
  expect(service.requests).toHaveLength(answers.length);

  rows.refresh();
  await hasColumns(chart, 60);
  logged.mockRestore();
  chart.destroy();
});

it.each([
  ['chart', (model: Model) => showColumns(model, '/Orders', 'ID', 'Amount')],
  [
    'classic chart',
    (model: Model) =>
      new Column({ models: model, dataset: createDataset('/Orders', 'ID', 'Amount') }).placeAt(
        'charts',
      ),
  ],
])(
  'a %s shows no part of its rows while it is read again, also right after a failure',
  async (_, show) => {
    const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, operations } = openOrders(60, { autoExpandSelect: true });
    store.maxPageSize = 25;
    const chart = show(model);
    await hasColumns(chart, 60);

    const counts: number[] = [];
    const bothAreAsked = until(() => counts.length === 2);
    // The number of requests so far decides the answer: the first fails with 503 and the second
    // brings 25 rows, both at the same moment; the last two pages come 100 ms after they are asked
    // for. With the failed one that makes four requests.
    operations.Orders = async (request) => {
      const turn = counts.length;
      counts.push(chart.getDomRef()!.querySelectorAll('.v-datapoint').length);
      // the failure and the first rows come together, the other rows later
      await (turn < 2 ? bothAreAsked : new Promise((resolve) => setTimeout(resolve, 100)));
      return turn === 0 ? { status: 503, json: {} } : store.respond(request);
    };
    // The second refresh waits until the request of the first is out. Asked in one go, the two
    // might share a request, and the failure would not meet the new rows.
    for (const asked of [1, 2]) {
      chart.getDataset()!.getBinding('data')!.refresh(true);
      await until(() => counts.length === asked);
    }
    await until(async () => {
      await platform.flush();
      return counts.length === 4;
    });
    await hasColumns(chart, 60);

    expect(counts).not.toContain(25);
    logged.mockRestore();
    chart.destroy();
  },
);

// Ten products stand against a limit of four, set by the model in three cases and by the service
// in the last. Four columns at any time would be a part taken for the whole.
it.each([
  ['the model reads at once', CountMode.Inline, 4, Number.POSITIVE_INFINITY],
  ['the model reads at once', CountMode.Request, 4, Number.POSITIVE_INFINITY],
  ['the model reads at once', CountMode.None, 4, Number.POSITIVE_INFINITY],
  ['the service sends at once', CountMode.Inline, 100, 4],
])(
  'a chart shows no part of the rows of a V2 service where these are more than %s (%s)',
  async (_, defaultCountMode, sizeLimit, maxPageSize) => {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 10);
    store.maxPageSize = maxPageSize;
    const counts = new Set<number>();
    const model = new V2Model(service.url, { defaultCountMode });
    model.setSizeLimit(sizeLimit);
    const chart = showColumns(model, '/Products', 'Name', 'Price');
    chart.addEventDelegate({
      // Counts after each rendering, because a part that is shown for a moment would be gone by
      // the time of the last check.
      onAfterRendering: () =>
        counts.add(chart.getDomRef()!.querySelectorAll('.v-datapoint').length),
    });
    await hasColumns(chart, 10);
    expect([...counts]).not.toContain(4);
    chart.destroy();
  },
);

it('a chart has all rows of a V4 service that sends empty pages before it has found the next ones', async () => {
  const { model, store, operations } = openOrders(60, { autoExpandSelect: true });
  const orders = store.orders.map((order, place) => ({ ...order, place }));
  // Of sixty orders only those at places 20 to 29 and 50 to 59 can be seen, twenty in all. The
  // service looks at ten places a page, so two empty pages come before each full one, and an empty
  // page must not count as the end.
  const visible = orders.filter(({ place }) => Math.floor(place / 10) % 3 === 2);
  operations.Orders = async ({ url }) => {
    const options = new URL(url, 'https://service.example').searchParams;
    // Without a token the reading starts behind the visible rows to skip: for $skip=10 that is
    // place 29 + 1 = 30. With neither option the sum is NaN, which the next line turns into 0.
    const start = options.get('$skiptoken') ?? visible[Number(options.get('$skip')) - 1]?.place + 1;
    const from = Number(start) || 0;
    const value = visible.filter(({ place }) => place >= from && place < from + 10);
    const next = `https://inner.example/Orders?$skiptoken=${from + 10}`;
    return { json: { value, ...(from + 10 < orders.length && { '@odata.nextLink': next }) } };
  };
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 20);
  chart.destroy();
});

it('a chart has all rows of a V4 service that passes those before a page one by one', async () => {
  const { model, store, operations } = openOrders(61, { autoExpandSelect: true });
  operations.Orders = async ({ url }) => {
    const options = new URL(url, 'https://service.example').searchParams;
    // A request by $skip starts at 0 and gets an empty page with a link for each of the first 60
    // orders, 60 pages in a row, before the last order comes. The link of the very first page
    // leads to that order at once.
    const passed = Number(options.get('$skiptoken') ?? (options.has('$skip') ? 0 : 60));
    const next = { '@odata.nextLink': `Orders?$skiptoken=${passed + 1}` };
    const isFirst = !options.has('$skip') && !options.has('$skiptoken');
    const value = isFirst ? store.orders.slice(0, 60) : passed < 60 ? [] : store.orders.slice(60);
    return { json: { value, ...((isFirst || passed < 60) && next) } };
  };
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 61);
  chart.destroy();
});

it.each([0, 3])(
  'a chart shows its %i rows, and does not ask without end, where only empty pages follow that each promise more',
  async (count) => {
    const { model, store, service, operations } = openOrders(count, { autoExpandSelect: true });
    operations.Orders = async (request) => {
      const { json, ...answer } = await store.respond(request);
      const asked = service.requests.length;
      // Only the first answer has rows; those after it are empty and still link to a next page,
      // until 200 requests have been made.
      const value = asked > 1 ? [] : (json as { value: object[] }).value;
      // ends at last, so that the test does, too
      const next = asked < 200 && { '@odata.nextLink': `Orders?$skiptoken=${asked}` };
      return { ...answer, json: { ...(json as object), value, ...next } };
    };
    const chart = showColumns(model, '/Orders', 'ID', 'Amount');
    // With no rows the count is right from the start, so the test first waits until the empty
    // pages are being followed.
    await until(() => service.requests.length > 2);
    await hasColumns(chart, count);
    expect(service.requests.length).toBeLessThan(100);
    chart.destroy();
  },
);

it('a chart asks a service that fails at first, or for a search, once and not without end', async () => {
  const logged = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, service, failures } = openOrders(3, { autoExpandSelect: true });
  // Twenty failures are in store, so a chart that asked again would fail again and show up as a
  // second request. What is left of them is dropped, so that the next refresh succeeds.
  const fail = async (ask: () => void) => {
    service.requests.length = 0;
    failures.push(...Array(20).fill(503));
    ask();
    await until(() => service.requests.length > 0);
    await platform.flush();
    expect(service.requests).toHaveLength(1);
    await hasColumns(chart, 0);
    failures.length = 0;
  };
  let chart: VizFrame;
  await fail(() => {
    chart = showColumns(model, '/Orders', 'ID', 'Amount');
  });
  const rows = chart!.getDataset()!.getBinding('data') as ListBinding;
  rows.refresh();
  await hasColumns(chart!, 3);
  await fail(() => rows.filter(new Filter('ID', 'EQ', '1')));
  logged.mockRestore();
  chart!.destroy();
});

it('a chart over a V4 service follows what is saved elsewhere, once for all rows, and keeps its selection where it does not show that', async () => {
  const { model } = openOrders(3, { autoExpandSelect: true });
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 3);
  // A second list on the same model stands for the other place where orders are saved. It reads
  // Note, which the chart does not, so saving that must leave the selection alone.
  const reading = model.bindList('/Orders', undefined, [], [], { $select: 'Note' });
  const [order] = await reading.requestContexts(0, 1);
  const save = async (name: string, value: string) => {
    await order!.setProperty(name, value);
    await hasColumns(chart, 3);
  };
  chart.vizSelection([{ data: { ID: '2' } }]);

  await save('Note', 'wet');
  expect(chart.vizSelection()).toHaveLength(1);
  // A value of 900 stretches the axis far enough for a mark at 800.
  await save('Amount', '900');
  expect(textsOf(chart.getDomRef()!, '.v-m-valueAxis')).toContain('800');

  const changed = vi.fn();
  chart.getDataset()!.attachEvent('dataChange', changed);
  const orders = await reading.requestContexts(0, 3);
  // Three orders change together, and the chart has to gather them: one dataChange for all, not
  // one per order.
  await Promise.all(orders.map((each) => each.setProperty('Amount', '7000')));
  await hasColumns(chart, 3);
  expect(textsOf(chart.getDomRef()!, '.v-m-valueAxis')).toContain('8k');
  expect(changed).toHaveBeenCalledOnce();
  chart.destroy();
});

it('a chart of the parts of a V4 record follows what is typed into them, and what is taken back', async () => {
  // The group 'later' holds changes back, so the typed text is only in the model, and the chart
  // must follow that.
  const { model } = openOrders([{ ID: '1', Items: [{ ID: 'a', Text: '5' }] }], {
    autoExpandSelect: true,
    updateGroupId: 'later',
  });
  const form = new VBox({
    models: model,
    objectBindings: { path: "/Orders('1')" },
    items: [showColumns(undefined, 'Items', 'ID', 'Text')],
  });
  form.placeAt('charts');
  const chart = form.getItems()[0] as VizFrame;
  await hasColumns(chart, 1);
  const [item] = await model
    .bindList('Items', form.getBindingContext() as V4Context)
    .requestContexts();

  // The promise stays open as nothing is sent, so it is not awaited; the catch takes up the
  // rejection when the change is taken back.
  item!.setProperty('Text', '900').catch(() => {});
  await hasColumns(chart, 1);
  expect(textsOf(chart.getDomRef()!, '.v-m-valueAxis')).toContain('800');
  model.resetChanges('later');
  await hasColumns(chart, 1);
  expect(textsOf(chart.getDomRef()!, '.v-m-valueAxis')).not.toContain('800');
  form.destroy();
});

it('a chart that is read again right after a save stays in view until the answer', async () => {
  const { model } = openOrders(3, { autoExpandSelect: true });
  const chart = showColumns(model, '/Orders', 'ID', 'Amount');
  await hasColumns(chart, 3);
  const dataset = chart.getDataset() as FlattenedDataset;
  const drawn: boolean[] = [];
  // Notes for each change whether the dataset has rows. A single false would mean that the chart
  // was emptied between the save and the answer.
  dataset.attachEvent('dataChange', () => drawn.push(dataset.hasRows()));

  const [order] = await model.bindList('/Orders').requestContexts(0, 1);
  await order!.setProperty('Amount', '900');
  (dataset.getBinding('data') as ListBinding).refresh();
  await until(async () => {
    await platform.flush();
    return textsOf(chart.getDomRef()!, '.v-m-valueAxis').includes('800');
  });
  expect(drawn).not.toContain(false);
  chart.destroy();
});

/** A column for each row, by a column of texts and one of numbers. */
function showColumns(
  models: Model | undefined,
  path: string,
  name: string,
  number: string,
): VizFrame {
  // Without a model the key is left out entirely, so that a chart inside a form takes the form's
  // model by inheritance.
  return new VizFrame({
    ...(models && { models }),
    vizType: 'column',
    dataset: createDataset(path, name, number),
    feeds: [
      new FeedItem({ uid: 'categoryAxis', type: 'Dimension', values: [name] }),
      new FeedItem({ uid: 'valueAxis', type: 'Measure', values: [number] }),
    ],
  }).placeAt('charts');
}

function createDataset(path: string, name: string, number: string): FlattenedDataset {
  return new FlattenedDataset({
    dimensions: [new DimensionDefinition({ name, value: `{${name}}`, axis: 1 })],
    measures: [new MeasureDefinition({ name: number, value: `{${number}}` })],
    data: { path },
  });
}

/**
 * Flushes before each look and waits for the exact number. A number that is already in view
 * satisfies it at once, so it cannot show by itself that a refresh has ended.
 */
function hasColumns(chart: Control, count: number): Promise<unknown> {
  return until(async () => {
    await platform.flush();
    return chart.getDomRef()?.querySelectorAll('.v-datapoint').length === count;
  });
}
