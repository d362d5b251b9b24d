/** Somebody writes a reply to the oldest entry in view while newer entries arrive. */
import { expect, it } from 'vitest';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { Filter } from '../../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { Model } from '../../../../../src/kaw/ui/model/Model.ts';
import { ODataModel } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { press, type } from '../../../../support/gestures.ts';
import { createRows, openOrders } from '../../../../support/openOrders.ts';
import { ProductStore } from '../../../../support/ProductStore.ts';
import { ScriptedService } from '../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';
import { flush, show } from '../../../m/popups/page.ts';
import { drawn } from './timelines.ts';

/**
 * Where the entries of a timeline come from. add and remove change the data where it lives, so
 * with a model the timeline learns of it through its binding and not by a call on itself.
 */
interface Source {
  settings: Settings<Timeline>;
  /** Two newer entries. */
  add(timeline: Timeline): void;
  /** The entry "2". */
  remove(timeline: Timeline): void;
}

/**
 * The number serves as the time too, so a higher title means a newer entry, which is drawn further
 * up.
 */
const createEntry = (title: number) => new TimelineItem({ title: `${title}`, dateTime: title });

/**
 * With templateShareable false the template belongs to this one binding and is destroyed with it,
 * so bound has to be called anew for another timeline.
 */
const bound = (model: Model, path: string, title: string, dateTime: string) => ({
  models: model,
  content: { path, template: new TimelineItem({ title, dateTime }), templateShareable: false },
});

function fromRecords(modelFilter: boolean): Source {
  const records = [1, 2, 3, 4];
  const model = new JSONModel(records.map((at) => ({ at })));
  return {
    settings: { ...bound(model, '/', '{at}', '{at}'), modelFilter },
    add: () => model.setData([...model.getData(), { at: 5 }, { at: 6 }]),
    remove: () => model.setData(model.getData().filter(({ at }: { at: number }) => at !== 2)),
  };
}

/**
 * Factories, not finished sources: the two it.each runs over these keys change and destroy what
 * they get, so each test needs its own. A kind added here is covered by both runs.
 */
const SOURCES: Record<string, () => Source> = {
  'own entries': () => ({
    settings: { content: [1, 2, 3, 4].map(createEntry) },
    add: (timeline) => timeline.addContent(createEntry(5)).addContent(createEntry(6)),
    // Entries given as controls keep the order of content, in which index 1 is the entry "2",
    // although it is drawn third.
    remove: (timeline) => timeline._getEntries()[1]!.destroy(),
  }),
  records: () => fromRecords(true),
  'records that it filters itself': () => fromRecords(false),
  V2: () => {
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 4);
    const model = new ODataModel(service.url, { useBatch: false });
    return {
      settings: bound(model, '/Products', '{ID}', '{ID}'),
      add() {
        store.products.push(...[5, 6].map((ID) => ({ ID, Name: 'new', Price: '0' })));
        model.refresh();
      },
      remove() {
        store.products.splice(1, 1);
        model.refresh();
      },
    };
  },
  // Six rows are made but four are put in the store; add brings rows 5 and 6 later. Title and time
  // come from different properties here, so Created has to rise with ID for the expected order.
  V4: () => {
    const rows = createRows(6);
    const { model, store } = openOrders(rows.slice(0, 4), { autoExpandSelect: true });
    return {
      settings: bound(model, '/Orders', '{ID}', '{Created}'),
      add() {
        store.orders.push(...rows.slice(4));
        model.refresh();
      },
      remove() {
        store.orders.splice(1, 1);
        model.refresh();
      },
    };
  },
};

/** In the message about a reply that was not sent, which this closes. */
async function readGivenBack(): Promise<string | undefined> {
  // Both are looked up before the press, which closes the box; the value can still be read from
  // the detached textarea. Without a textarea the result is undefined.
  const [field, button] = ['textarea', 'button'].map((each) =>
    document.querySelector(`.kawMMessageBox ${each}`),
  );
  press(button);
  await flush();
  return (field as HTMLTextAreaElement | null)?.value;
}

it.each(Object.keys(SOURCES))('keeps the entry in view, and what was typed: %s', async (name) => {
  const { settings, add } = SOURCES[name]!();
  const timeline = await show(
    new Timeline({ enableSocial: true, growingThreshold: 3, ...settings }),
  );
  await flush();
  expect(drawn()).toBe('4,3,2,+');
  const entry = timeline._getEntries().find((each) => each.getTitle() === '2')!;
  const posted: unknown[] = [];
  entry.attachReplyPost((event) => posted.push(event.getParameter('value')));
  press(entry.getId('replyLink'));
  await flush();
  type('Thanks');

  add(timeline);
  // A window of three would now end at 6,5,4. It grows to five because the entry 2 has an open
  // reply, and 1 stays behind the "+". Polling is needed since the services answer later.
  await expect.poll(drawn).toBe('6,5,4,3,2,+');
  press(entry.getId('replyButton'));
  expect(posted).toEqual(['Thanks']);
  timeline.destroy();
});

it.each(Object.keys(SOURCES))(
  'shows what was written when the entry is deleted: %s',
  async (name) => {
    const { settings, remove } = SOURCES[name]!();
    const timeline = await show(new Timeline({ enableSocial: true, ...settings }));
    await flush();
    const entry = timeline._getEntries().find((each) => each.getTitle() === '2')!;
    press(entry.getId('replyLink'));
    await flush();
    type('Thanks');

    remove(timeline);
    await expect.poll(drawn).toBe('4,3,1');
    expect(await readGivenBack()).toBe('Thanks');
    timeline.destroy();
  },
);

it('keeps a text whose popover was closed, until it is sent or the entry is another one', async () => {
  const content = [1, 2].map(createEntry);
  const timeline = await show(new Timeline({ enableSocial: true, growingThreshold: 2, content }));
  const entry = content[0]!;
  const posted: unknown[] = [];
  entry.attachReplyPost((event) => posted.push(event.getParameter('value')));
  const open = async () => {
    press(entry.getId('replyLink'));
    await flush();
  };
  await open();
  type('Thanks');
  // as it does when newer entries push its opener out of the window
  entry._objects.getObject('ReplyPop').close();
  timeline.addContent(createEntry(3));
  await flush();

  // The first round sends the kept text. That empties the field, so the second press has nothing
  // to send and posted keeps its single value.
  for (const _ of ['the kept text', 'nothing, which is no reply']) {
    await open();
    press(entry.getId('replyButton'));
    await flush();
  }
  expect(posted).toEqual(['Thanks']);

  await open();
  type('Not for others');
  // A new title alone leaves it the same entry, so the popover stays open. Title and time changed
  // together, as below, make it another one: the popover closes and the text comes back in the
  // message.
  entry.setTitle('The same with another title');
  await flush();
  expect(entry._objects.getObject('ReplyPop').isOpen()).toBe(true);
  entry.setTitle('Another record').setDateTime(new Date());
  await flush();
  expect(entry._objects.getObject('ReplyPop').isOpen()).toBe(false);
  expect(await readGivenBack()).toBe('Not for others');
  await open();
  press(entry.getId('replyButton'));
  expect(posted).toEqual(['Thanks']);
  timeline.destroy();
});

it('keeps the reply when the time of its record changes, but not for the record that takes its place', async () => {
  const model = new JSONModel([{ id: 'a', at: 1 }]);
  const content = bound(model, '/', '{id}', '{at}');
  const timeline = await show(new Timeline({ enableSocial: true, ...content }));
  const entry = timeline.getContent()[0]!;
  const posted: unknown[] = [];
  entry.attachReplyPost((event) => posted.push(event.getParameter('value')));
  press(entry.getId('replyLink'));
  await flush();
  type('Thanks');
  // The id stays and the time moves from 1 to 60,000: still the same record, so the text typed
  // before can be sent.
  model.setData([{ id: 'a', at: 60_000 }]);
  await flush();
  press(entry.getId('replyButton'));
  await flush();
  expect(posted).toEqual(['Thanks']);

  press(entry.getId('replyLink'));
  await flush();
  type('Not for others');
  model.setData([{ id: 'b', at: 60_000 }]);
  await flush();
  // Whether the control is destroyed or reused for record b is left open; what counts is that it
  // no longer holds a reply meant for a.
  expect(entry.isDestroyed() || !entry._social.isWriting()).toBe(true);
  expect(await readGivenBack()).toBe('Not for others');
  timeline.destroy();
});

it('shows no count where the next record has no replies', async () => {
  const model = new JSONModel([{ at: 1, replies: 2 }]);
  const template = new TimelineItem({ dateTime: '{at}', replyCount: '{replies}' });
  const content = { path: '/', template, templateShareable: false };
  const timeline = await show(new Timeline({ enableSocial: true, models: model, content }));
  // Looked up at each call, as the new data may bring another control.
  const readLink = () =>
    document.getElementById(timeline.getContent()[0]!.getId('replyLink'))!.textContent;
  expect(readLink()).toBe('Reply (2)');

  model.setData([{ at: 1, replies: 0 }]);
  await flush();
  expect(readLink()).toBe('Reply');
  timeline.destroy();
});

it.each(['None', 'Year'] as const)(
  'keeps the entry until the reply is sent when the filters no longer find it, in groups: %s',
  async (groupByType) => {
    // Just record 2 takes the given state, so with 'closed' the filter on 'open' finds 1 and 3,
    // while 2 stays in the timeline for its unsent reply.
    const incidents = (state: string) =>
      [1, 2, 3].map((id) => ({ id, state: id === 2 ? state : 'open' }));
    const model = new JSONModel(incidents('open'));
    const settings = bound(model, '/', '{id}', '{id}');
    const content = { ...settings.content, filters: new Filter('state', 'EQ', 'open') };
    const timeline = await show(
      new Timeline({ enableSocial: true, groupByType, models: model, content }),
    );
    const entry = timeline._getEntries().find((each) => each.getTitle() === '2')!;
    const posted: unknown[] = [];
    entry.attachReplyPost((event) => posted.push(event.getParameter('value')));
    press(entry.getId('replyLink'));
    await flush();
    type('Thanks');
    model.setData(incidents('closed'));
    await flush();
    press(entry.getId('replyButton'));
    expect(posted).toEqual(['Thanks']);

    // The reply is out, so this change lets go of entry 2, which the filter still does not find; 4
    // shows that the new data has arrived.
    model.setData([...incidents('closed'), { id: 4, state: 'open' }]);
    await flush();
    expect(timeline._getEntries().map((each) => each.getTitle())).toEqual(['4', '3', '1']);
    timeline.destroy();
  },
);

it('lets go of the entry when very many have come, so that a forgotten text makes no endless page', async () => {
  const content = [1, 2].map(createEntry);
  const timeline = await show(new Timeline({ enableSocial: true, growingThreshold: 2, content }));
  press(content[0]!.getId('replyLink'));
  await flush();
  type('Thanks');

  // Added without a wait in between. Two newer entries widen the window, as the first test shows,
  // but 248 would mean drawing 250 entries for the sake of one text, so the window falls back to
  // two.
  for (let title = 3; title <= 250; title++) {
    timeline.addContent(createEntry(title));
  }
  await flush();
  expect(drawn()).toBe('250,249,+');
  timeline.destroy();
});
