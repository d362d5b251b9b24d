/*
 * Covers reading and writing in an XMLModel, and then how models load data over the network. The
 * loading tests fix two promises: a load ends with one completed event whether it succeeds or
 * fails, and overlapping loads never let an outdated answer replace newer data. The answers come
 * from the network helper, where a function as the answer allows a delay, so the order of arrival
 * can differ from the order of the calls.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Sorter } from '../../../../../src/kaw/ui/model/Sorter.ts';
import { XMLModel } from '../../../../../src/kaw/ui/model/xml/XMLModel.ts';
import { platform } from '../../../../support/platform.ts';

const FEED =
  '<rss><channel><item id="2"><title>B</title></item><item id="1"><title>A</title></item></channel></rss>';

describe('XMLModel', () => {
  it('reads and writes texts and attributes, and lists elements', () => {
    const model = new XMLModel();
    model.setXML(FEED);
    // Paths start below the root element, so 'rss' does not appear in them.
    const list = model.bindList('/channel/item', null, new Sorter('@id'));
    // Index 0 counts in document order and so means title B, although the sorted list puts it
    // second.
    const title = model.bindProperty('title', model.getContext('/channel/item/0'));
    title.attachChange(() => {});

    expect(title.getValue()).toBe('B');
    expect(list.getContexts().map((context) => context.getProperty('title'))).toEqual(['A', 'B']);
    expect(model.setProperty('/channel/item/0/title', 'C')).toBe(true);
    expect(model.setProperty('/channel/item/0/@id', 3)).toBe(true);
    // No such element exists, and writing does not create one.
    expect(model.setProperty('/channel/none', 'C')).toBe(false);
    expect(title.getValue()).toBe('C');
    expect(model.getXML()).toContain('<item id="3"><title>C</title>');
  });
});

describe('loading data', () => {
  platform.network.answerAll({
    'feed.xml': FEED,
    'broken.xml': '<a>',
    'a.json': '{"a": 1}',
    'b.json': 'oops',
  });

  it.each([
    [XMLModel, 'feed.xml', true],
    [XMLModel, 'broken.xml', false],
    [JSONModel, 'a.json', true],
    [JSONModel, 'b.json', false],
    [JSONModel, 'missing.json', false],
  ])('ends %o with one event for %s', async (ModelClass: any, url, success) => {
    const model = new ModelClass();
    const completed = vi.fn();
    model.attachRequestCompleted(completed);

    // Turns either outcome into a boolean, so a rejected load still reaches the check of the
    // event.
    const loaded = await model.loadData(url).then(
      () => true,
      () => false,
    );
    expect(loaded).toBe(success);
    expect(completed).toHaveBeenCalledOnce();
  });

  it.each([204, 200])(
    'begins a record that the service does not have yet, in place of the one before: %i',
    async (status) => {
      // An answer with a status and no body stands for a record without data.
      platform.network.answerAll({
        'visits/1': '{"note": "Two guests"}',
        'visits/2': { status },
      });
      const model = new JSONModel();
      const note = model.bindProperty('/note');
      await model.loadData('visits/1');
      await model.loadData('visits/2');
      expect(note.getValue()).toBeUndefined();
      // The old note is gone, and writing through the binding builds the new record from nothing.
      note.setValue('One guest');
      expect(model.getData()).toEqual({ note: 'One guest' });
    },
  );

  const later = (text: string) => new Promise<string>((resolve) => setTimeout(resolve, 20, text));

  it('gives each caller the data of its address, whichever answer comes first', async () => {
    platform.network.answerAll({ 'first.json': () => later('{"n": 1}'), 'last.json': '{"n": 2}' });
    const model = new JSONModel();
    // Reads the data as soon as its own load ends. Although last.json answers at once and
    // first.json after 20 ms, each caller has to find its own number.
    const read = (url: string) => model.loadData(url).then(() => model.getData());

    expect(await Promise.all([read('first.json'), read('last.json')])).toEqual([
      { n: 1 },
      { n: 2 },
    ]);
  });

  it('shows what was asked for last though another address hangs, and drops what that brings', async () => {
    vi.useFakeTimers();
    // Registered up front, so real timers return even if an expectation fails.
    onTestFinished(() => void vi.useRealTimers());
    let answer = (_: string) => {};
    const heavy = new Promise<string>((resolve) => {
      answer = resolve;
    });
    platform.network.answerAll({ 'all.json': () => heavy, 'bears.json': '{"n": 2}' });
    const model = new JSONModel();
    const first = model.loadData('all.json');
    model.loadData('bears.json');

    // Lets ten seconds of fake time pass, after which the model must no longer be waiting for the
    // first address.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(model.getData()).toEqual({ n: 2 });
    answer('{"n": 1}');
    await expect(first).rejects.toThrow('later data');
    expect(model.getData()).toEqual({ n: 2 });
  });

  it.each([
    ['goes on without one that is late, and drops that', '{"n": 2}', { n: 2 }],
    ['takes a late answer where the next one could not be read', 'oops', { n: 1 }],
  ])('of one address again and again %s', async (_, second, data) => {
    // The first call gets the slow answer and the second the quick one.
    const answers = [later('{"n": 1}'), second];
    platform.network.answerAll({ 'news.json': () => answers.shift()! });
    const model = new JSONModel();
    const ended: number[] = [];
    const load = (number: number) =>
      model
        .loadData('news.json')
        .catch(() => {})
        .then(() => ended.push(number));

    await Promise.all([load(1), load(2)]);
    // The second load ends first in both rows; whether the late answer still counts depends on
    // whether the second could be read.
    expect(ended).toEqual([2, 1]);
    expect(model.getData()).toEqual(data);
  });
});
