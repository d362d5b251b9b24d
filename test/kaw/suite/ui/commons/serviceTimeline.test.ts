/** A timeline over services that others have made, of whose entries it has read the newest few. */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import RenderingScheduler from '../../../../../src/kaw/ui/core/RenderingScheduler.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { Model } from '../../../../../src/kaw/ui/model/Model.ts';
import { DateTime } from '../../../../../src/kaw/ui/model/odata/type/DateTime.ts';
import { ODataModel as ModelV2 } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { ODataModel as ModelV4 } from '../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../support/openOrders.ts';
import { platform } from '../../../../support/platform.ts';
import { ScriptedService } from '../../../../support/ScriptedService.ts';
import { type Shop, startShop } from '../../../../support/startShop.ts';
import { startShopV4 } from '../../../../support/startShopV4.ts';
import { show } from '../../../m/popups/page.ts';
import { all, drawn } from './timelines.ts';

/**
 * The metadata the V2 models below work with: one set, Events, with a string key. At may be null,
 * as it carries no Nullable="false", and that allows entries without a date.
 */
const EVENTS = `<edmx:Edmx Version="1.0" xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx">
<edmx:DataServices xmlns:m="http://schemas.microsoft.com/ado/2007/08/dataservices/metadata" m:DataServiceVersion="2.0">
<Schema Namespace="events" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
<EntityType Name="Event"><Key><PropertyRef Name="ID"/></Key>
<Property Name="ID" Type="Edm.String" Nullable="false"/><Property Name="At" Type="Edm.DateTime"/></EntityType>
<EntityContainer Name="Container" m:IsDefaultEntityContainer="true">
<EntitySet Name="Events" EntityType="events.Event"/></EntityContainer>
</Schema></edmx:DataServices></edmx:Edmx>`;

const shops: Shop[] = [];
/**
 * Filled in beforeAll, since the service URLs exist once the shops run. The it.each tables are
 * evaluated earlier, so they hold version names, and the tests look the model up by them.
 */
const models: Record<string, () => Model> = {};

beforeAll(async () => {
  const [v2, v4] = await Promise.all([startShop(), startShopV4()]);
  shops.push(v2, v4);
  // A function that makes a new model, so that no test finds entries which another has already
  // read.
  models.V2 = () => new ModelV2(v2.url, { useBatch: false });
  // In the mode 'Server' sorting and filtering are left to the service, so entries not read yet
  // are reached too.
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
    // Requests are answered at a time of their own, so this renders and compares until the value
    // fits or waitFor gives up.
    const expectSoon = (read: () => unknown, expected: unknown) =>
      vi.waitFor(async () => {
        await platform.flush();
        expect(read()).toBe(expected);
      });
    await expectSoon(drawn, 'Product 25,Product 24,Product 23,Product 22,Product 21,+');

    press('tl-filterIcon');
    // Setting the key or the range from code raises no change event, so fireChange stands in for
    // the user's hand.
    timeline._objects.getObject('TimeFilterSelect').setSelectedKey('Day').fireChange();
    const slider = timeline._objects.getObject('TimeRangeSlider');
    await expectSoon(() => slider.getMax(), 24);
    // The slider counts days from the oldest: 0 is Product 01 and 24 is Product 25, so 7 to 10 are
    // Products 08 to 11. None of them is among the five read at first.
    slider.setRange([7, 10]).fireChange();
    press(timeline._objects.getObject('FilterContent')._getDialog().getBeginButton()!);
    await expectSoon(drawn, 'Product 11,Product 10,Product 09,Product 08');

    timeline._objects.getObject('SearchField').focus();
    // Both filters hold together: Products 01 to 07 contain the word as well, but lie outside the
    // days chosen.
    type('uct 0');
    key('ENTER');
    await expectSoon(drawn, 'Product 09,Product 08');
    timeline.destroy();
  },
);

// counts holds the entries drawn at first and after loading more. Without lazyLoading a page is
// five; with it 13 come first, and then the 25 that the shop has.
it.each([
  { version: 'V2', settings: {}, counts: [5, 10] },
  { version: 'V4', settings: {}, counts: [5, 10] },
  { version: 'V2', settings: { lazyLoading: true }, counts: [13, 25] },
  { version: 'V4', settings: { lazyLoading: true }, counts: [13, 25] },
])('reads anew what its user has come to: %o', async ({ version, settings, counts }) => {
  const template = new TimelineItem({ title: '{Name}', dateTime: '{Since}' });
  const content = { path: '/Products', template, templateShareable: false };
  const timeline = await show(new Timeline({ models: models[version]!(), content, ...settings }));
  const drawnSoon = (count: number) =>
    vi.waitFor(async () => {
      await platform.flush();
      expect(all('ItemShell')).toHaveLength(count);
    });
  await drawnSoon(counts[0]!);
  timeline._loadMore();
  await drawnSoon(counts[1]!);

  const hasArrived = new Promise((resolve) => {
    // The listener is attached before refresh is called, so the event cannot be missed. Afterwards
    // the second count must hold again; falling back to the first page would take away what the
    // user had loaded.
    timeline.getBinding('content')!.attachEventOnce('dataReceived', resolve).refresh();
  });
  await hasArrived;
  await drawnSoon(counts[1]!);
  timeline.destroy();
});

it('offers the whole time also where some entries have no date', async () => {
  const service = new ScriptedService(EVENTS);
  // Oldest first, with the undated entry at the front: a request for the first one by 'At asc'
  // without the filter gets no date from it.
  const inOrder = [null, '2024-01-10', '2024-02-10', '2024-03-10'];
  service.respond = ({ path }) => {
    const { pathname, searchParams } = new URL(path, service.url);
    if (pathname.endsWith('$count')) {
      return { body: '4' };
    }
    const isDated = searchParams.get('$filter') === 'At ne null';
    const days = inOrder.filter((day) => day || !isDated);
    // reverse works in place, but on the new array from filter, so inOrder keeps its order for the
    // next request.
    const ordered = searchParams.get('$orderby') === 'At asc' ? days : days.reverse();
    const results = ordered.slice(0, Number(searchParams.get('$top'))).map((day) => {
      const At = day && `/Date(${Date.parse(day)})/`;
      return service.entity(`Events('${day}')`, { ID: `${day}`, At });
    });
    return { d: { results } };
  };
  const timeline = await show(
    new Timeline('tl', {
      models: new ModelV2(service.url, { useBatch: false }),
      growingThreshold: 2,
      showItemFilter: false,
      content: {
        path: '/Events',
        template: new TimelineItem({ dateTime: '{At}' }),
        templateShareable: false,
      },
    }),
  );
  await vi.waitFor(async () => {
    await platform.flush();
    expect(document.querySelector('#tl-filterIcon:enabled')).toBeTruthy();
  });
  press('tl-filterIcon');
  const slider = timeline._objects.getObject('TimeRangeSlider');
  // January to March make the positions 0 to 2. The loaded window of two entries reaches back just
  // to February and would give 1.
  await vi.waitFor(() => expect(slider.getMax()).toBe(2));
  timeline.destroy();
});

it('offers more entries while the service has not told how many there are', async () => {
  const service = new ScriptedService(EVENTS);
  service.respond = ({ path }) => {
    const { pathname, searchParams } = new URL(path, service.url);
    if (pathname.endsWith('$count')) {
      // Not a number, so the timeline cannot tell from it whether more entries follow. It offers
      // more until a page reaches the end of the list.
      return { body: 'not counted' };
    }
    // An absent $skip gives null, and Number(null) is 0, so the first page starts at the front.
    const start = Number(searchParams.get('$skip'));
    const page = ['c', 'b', 'a'].slice(start, start + Number(searchParams.get('$top')));
    return { d: { results: page.map((ID) => service.entity(`Events('${ID}')`, { ID })) } };
  };
  const template = new TimelineItem({ title: '{ID}', dateTime: '{At}' });
  const timeline = await show(
    new Timeline('tl', {
      models: new ModelV2(service.url, { useBatch: false }),
      growingThreshold: 2,
      content: { path: '/Events', template, templateShareable: false },
    }),
  );
  const expectSoon = (expected: string) =>
    vi.waitFor(async () => {
      await platform.flush();
      expect(drawn()).toBe(expected);
    });
  await expectSoon('c,b,+');
  press(timeline._objects.getObject('MoreButton'));
  await expectSoon('c,b,a');
  timeline.destroy();
});

it('asks a service by itself for more where there is room, but not again once that has failed', async () => {
  vi.spyOn(Log, 'error').mockReturnValue(undefined);
  // Each element now reports the same 600 by 600 box, however many entries it holds, so there
  // seems to be room for more.
  const box = new DOMRect(0, 0, 600, 600);
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(box);
  const service = new ScriptedService(EVENTS);
  const fail = vi.fn(() => ({ status: 500 }));
  service.respond = ({ path }) => {
    const { pathname, searchParams } = new URL(path, service.url);
    if (pathname.endsWith('$count')) {
      return { body: '50' };
    }
    const start = Number(searchParams.get('$skip'));
    const results = Array.from({ length: Number(searchParams.get('$top')) }, (_, index) =>
      service.entity(`Events('${start + index}')`, { ID: `${start + index}` }),
    );
    return start > 0 ? fail() : { d: { results } };
  };
  const template = new TimelineItem({ title: '{ID}', dateTime: '{At}' });
  const timeline = await show(
    new Timeline('tl', {
      models: new ModelV2(service.url, { useBatch: false }),
      lazyLoading: true,
      content: { path: '/Events', template, templateShareable: false },
    }),
  );
  await vi.waitFor(() => expect(fail).toHaveBeenCalled());
  // Gives a second request five chances to go out before the calls are counted; without them a
  // repeated one could come too late to be seen.
  for (let turn = 0; turn < 5; turn++) {
    await platform.flush();
  }
  expect(fail).toHaveBeenCalledOnce();
  timeline.destroy();
});

// a V2 service sends a day as its midnight in universal time, which is the evening before in Los Angeles
it('shows, groups and filters the days of a V2 service as its other controls do', async () => {
  // A date without a time is parsed as midnight in universal time. Read in local time, Feb 1 would
  // fall into January and Mar 1 into February.
  const days = ['2024-01-31', '2024-02-01', '2024-02-29', '2024-03-01'].map((day) => new Date(day));
  const type = new DateTime({}, { displayFormat: 'Date' });
  const template = new TimelineItem({
    title: { path: 'day', type },
    dateTime: { path: 'day', type },
  });
  const timeline = await show(
    new Timeline('tl', {
      models: new JSONModel(days.map((day) => ({ day }))),
      groupByType: 'Month',
      sortOldestFirst: true,
      content: { path: '/', template, templateShareable: false },
    }),
  );
  expect(drawn()).toBe(
    'January 2024,Jan 31, 2024,February 2024,Feb 1, 2024,Feb 29, 2024,March 2024,Mar 1, 2024',
  );
  expect(all('ItemShellDateTime')[0]!.textContent).toContain('1/31/24');

  press('tl-filterIcon');
  timeline._objects.getObject('TimeFilterSelect').setSelectedKey('Month').fireChange();
  // The positions count months from January, so 1 to 1 is February alone; its first and last day
  // prove both ends of the range.
  timeline._objects.getObject('TimeRangeSlider').setRange([1, 1]).fireChange();
  press(timeline._objects.getObject('FilterContent')._getDialog().getBeginButton()!);
  await platform.flush();
  expect(drawn()).toBe('February 2024,Feb 1, 2024,Feb 29, 2024');
  timeline.destroy();
});

it('says that there are no entries once the service has answered', async () => {
  const { model } = openOrders(0);
  const template = new TimelineItem({ title: '{Note}' });
  const content = { path: '/Orders', template, templateShareable: false };
  const timeline = await show(new Timeline({ content }));
  // The metadata is fetched before the network is held, so that what is held back afterwards is
  // the request for the entries.
  await Promise.all([model.getMetaModel()!.requestObject('/'), platform.flush()]);
  const network = new HeldNetwork(() => 0);
  timeline.setModel(model);
  await network.letThrough(0);
  // Renders while the answer is still held: a list without entries must not be called empty yet.
  // The count is stored for the comparison below, because finishing the network changes the page.
  RenderingScheduler.renderNow();
  const early = all('NoTextWrapper').length;

  await network.finish();
  await platform.flush();
  expect([early, all('NoTextWrapper').length]).toEqual([0, 1]);
  timeline.destroy();
});

it('waits with that for entries that are read along with their record', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true });
  const template = new TimelineItem({ title: '{Text}' });
  // A relative path, so nothing is read until bindElement names the order; the items then come
  // with that record and not by a request of the list's own.
  const content = { path: 'Items', template, templateShareable: false };
  const timeline = await show(new Timeline({ models: model, content }));
  const network = new HeldNetwork(() => 0);
  timeline.bindElement("/Orders('1')");
  await network.letThrough(1);
  RenderingScheduler.renderNow();
  const early = all('NoTextWrapper').length;

  await network.finish();
  await platform.flush();
  expect([early, timeline.getContent().length]).toEqual([0, 1]);
  timeline.destroy();
});
