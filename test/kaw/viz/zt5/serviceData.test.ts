/** Charts over services that others have made. */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import { ODataModel as V2Model } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { ODataModel as V4Model } from '../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import adaptCharts from '../../../../src/kaw/viz/host/adaptCharts.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import { VizFrame } from '../../../../src/kaw/viz/zt5/controls/VizFrame.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';
import { startShop, until } from '../../../support/startShop.ts';
import { startShopV4 } from '../../../support/startShopV4.ts';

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
    const chart = new VizFrame({
      models: open(),
      vizType: 'column',
      dataset: new FlattenedDataset({
        dimensions: [new DimensionDefinition({ name: 'Product', value: '{Name}' })],
        measures: [new MeasureDefinition({ name: 'Price', value: '{Price}' })],
        data: { path: '/Products' },
      }),
      feeds: [
        new FeedItem({ uid: 'categoryAxis', type: 'Dimension', values: ['Product'] }),
        new FeedItem({ uid: 'valueAxis', type: 'Measure', values: ['Price'] }),
      ],
    }).placeAt('charts');
    const hasColumns = (count: number) =>
      until(async () => {
        await platform.flush();
        return chart.getDomRef()?.querySelectorAll('.v-datapoint').length === count;
      });
    await hasColumns(25);

    const rows = chart.getDataset()!.getBinding('data') as ListBinding;
    rows.filter(new Filter('ID', 'LE', 3));
    await hasColumns(3);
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
