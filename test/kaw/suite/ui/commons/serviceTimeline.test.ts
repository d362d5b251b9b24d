/** A timeline over services that others have made, of whose entries it has read the newest few. */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import type { Model } from '../../../../../src/kaw/ui/model/Model.ts';
import { ODataModel as ModelV2 } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { ODataModel as ModelV4 } from '../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { type Shop, startShop } from '../../../../support/startShop.ts';
import { startShopV4 } from '../../../../support/startShopV4.ts';
import { show } from '../../../m/popups/page.ts';
import { drawn } from './timelines.ts';

const shops: Shop[] = [];
const models: Record<string, () => Model> = {};

beforeAll(async () => {
  const [v2, v4] = await Promise.all([startShop(), startShopV4()]);
  shops.push(v2, v4);
  models.V2 = () => new ModelV2(v2.url, { useBatch: false });
  models.V4 = () => new ModelV4({ serviceUrl: v4.front, operationMode: 'Server' });
});
afterAll(() => {
  for (const shop of shops) {
    shop.stop();
  }
});

it.each(['V2', 'V4'])(
  'reaches entries that were not read yet by time and by word: %s',
  async (version) => {
    const template = new TimelineItem({ title: '{Name}', dateTime: '{Since}', text: '{Price}' });
    const timeline = await show(
      new Timeline('tl', {
        models: models[version]!(),
        content: { path: '/Products', template, templateShareable: false },
        showItemFilter: false,
      }),
    );
    const expectSoon = (read: () => unknown, expected: unknown) =>
      vi.waitFor(async () => {
        await platform.flush();
        expect(read()).toBe(expected);
      });
    await expectSoon(drawn, 'Product 25,Product 24,Product 23,Product 22,Product 21,+');

    press('tl-filterIcon');
    timeline._objects.getObject('TimeFilterSelect').setSelectedKey('Day').fireChange();
    const slider = timeline._objects.getObject('TimeRangeSlider');
    await expectSoon(() => slider.getMax(), 24);
    slider.setRange([7, 10]).fireChange();
    press(timeline._objects.getObject('FilterContent')._getDialog().getBeginButton()!);
    await expectSoon(drawn, 'Product 11,Product 10,Product 09,Product 08');

    timeline._objects.getObject('SearchField').focus();
    type('uct 0');
    key('ENTER');
    await expectSoon(drawn, 'Product 09,Product 08');
    timeline.destroy();
  },
);
