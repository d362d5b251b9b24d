import { describe, expect, it, vi } from 'vitest';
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
    const list = model.bindList('/channel/item', null, new Sorter('@id'));
    const title = model.bindProperty('title', model.getContext('/channel/item/0'));
    title.attachChange(() => {});

    expect(title.getValue()).toBe('B');
    expect(list.getContexts().map((context) => context.getProperty('title'))).toEqual(['A', 'B']);
    expect(model.setProperty('/channel/item/0/title', 'C')).toBe(true);
    expect(model.setProperty('/channel/item/0/@id', 3)).toBe(true);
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

    const loaded = await model.loadData(url).then(
      () => true,
      () => false,
    );
    expect(loaded).toBe(success);
    expect(completed).toHaveBeenCalledOnce();
  });

  it('leaves the data of the last request, whichever answer comes first', async () => {
    platform.network.answerAll({
      'first.json': () => new Promise((resolve) => setTimeout(resolve, 20, '{"n": 1}')),
      'last.json': '{"n": 2}',
    });
    const model = new JSONModel();
    const completed: string[] = [];
    model.attachRequestCompleted((event) => completed.push(event.getParameter('url')));

    await Promise.all([model.loadData('first.json'), model.loadData('last.json')]);
    expect(model.getData()).toEqual({ n: 2 });
    // an answer that is late holds up no other
    expect(completed).toEqual(['last.json', 'first.json']);
  });
});
