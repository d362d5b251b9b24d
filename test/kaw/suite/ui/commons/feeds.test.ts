/*
 * Tests a tile that changes between news articles, the single article and its row in a list, and
 * the reading of feeds into a model. Time is faked throughout: `pass` moves the clock and lets
 * pending promises run, and nothing is rendered or loaded until it is awaited. The tile has a
 * fixed id, by which the helpers find the article on show and the one waiting behind it, so a test
 * destroys its tile before the next one builds another. Feeds are written by a library and served
 * from a fake network.
 */
import { Feed } from 'feed';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { List } from '../../../../../src/kaw/m/List.ts';
import { FeedItem } from '../../../../../src/kaw/suite/ui/commons/FeedItem.ts';
import { FeedItemHeader } from '../../../../../src/kaw/suite/ui/commons/FeedItemHeader.ts';
import { FeedTile } from '../../../../../src/kaw/suite/ui/commons/FeedTile.ts';
import FeedAggregator from '../../../../../src/kaw/suite/ui/commons/util/FeedAggregator.ts';
import FeedItemUtils from '../../../../../src/kaw/suite/ui/commons/util/FeedItemUtils.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const NOW = new Date('2026-03-01T12:00:00Z');

// the runtime counts on its timers, so they stay the same for all tests
vi.useFakeTimers();
afterAll(() => {
  vi.useRealTimers();
});
// Tests move the fake clock on as they run, so it is put back before each one. The ages and
// publication dates below are reckoned from this moment.
beforeEach(() => {
  vi.setSystemTime(NOW);
});

/**
 * One millisecond is enough for a pending rendering. The asynchronous variant also lets promise
 * callbacks run between timers, which the synchronous one would not.
 */
const pass = (milliseconds = 1) => vi.advanceTimersByTimeAsync(milliseconds);

/**
 * Five seconds per article is the default here; a test's own settings come later in the spread and
 * win.
 */
async function show(settings: Settings<FeedTile>): Promise<FeedTile> {
  const tile = new FeedTile('tile', { displayDuration: 5, ...settings }).placeAt('content');
  await pass();
  return tile;
}

const itemsNamed = (...titles: string[]) => titles.map((title) => new FeedItem({ title }));
const shown = () => document.getElementById('tile-feedTileTitle')?.textContent;
const waiting = () => document.getElementById('tile-next-feedTileTitle')?.textContent;
const background = (id: string) => document.getElementById(`tile-${id}`)!.style.backgroundImage;

// Ages are rounded down to whole units: 47 hours are 1 day, 48 are 2. A date in the future, here
// an hour ahead, counts as 0 minutes and does not go negative.
it.each([
  [20_000, '0 minutes ago'],
  [MINUTE, '1 minute ago'],
  [59 * MINUTE, '59 minutes ago'],
  [HOUR, '1 hour ago'],
  [47 * HOUR, '1 day ago'],
  [48 * HOUR, '2 days ago'],
  [-HOUR, '0 minutes ago'],
])('says how old an article of %d milliseconds is', (age, expected) => {
  expect(FeedItemUtils.calculateFeedItemAge(new Date(+NOW - age))).toBe(expected);
});

it('goes round and round through the articles, until it is gone', async () => {
  const tile = await show({ items: itemsNamed('A', 'B', 'C') });
  const seen = [shown()];
  for (let slide = 0; slide < 3; slide++) {
    // Each round waits the five seconds of display and 160 milliseconds more, so that the change
    // is over before the title is read.
    await pass(5000 + 60 + 100);
    seen.push(shown());
  }
  // Three changes over three articles lead back to the first, with the second waiting again.
  // Exactly one item may be hidden, or leftovers of earlier changes would pile up.
  expect(seen).toEqual(['A', 'B', 'C', 'A']);
  expect(waiting()).toBe('B');
  expect(document.querySelectorAll('#tile .kawSuiteFTItemHidden')).toHaveLength(1);

  // rendering gives the article its full time again
  await pass(4000);
  tile.invalidate();
  await pass(4000);
  expect(shown()).toBe('A');

  // This second completes the five since the new rendering, so the tile is destroyed at about the
  // moment of a change. No timer may outlive it even then.
  await pass(1000);
  tile.destroy();
  await pass();
  expect(vi.getTimerCount()).toBe(0);
});

it('stands still with one article, and goes on when more come', async () => {
  const tile = await show({ items: itemsNamed('A') });
  await pass(6000);
  expect(shown()).toBe('A');
  // The tile has been idle for more than a full turn. The added article must set it going again
  // without a new rendering being asked for.
  tile.addItem(itemsNamed('B')[0]);
  await pass(5200);
  expect(shown()).toBe('B');
  tile.destroy();
});

it('takes a staged model between two articles, also one that changes nothing', async () => {
  const model = (...titles: string[]) => new JSONModel(titles.map((title) => ({ title })));
  const tile = await show({
    models: model('A', 'B', 'C'),
    items: { path: '/', template: new FeedItem({ title: '{title}' }) },
  });
  await pass(5200);
  await pass(5200);
  expect(shown()).toBe('C');

  // A staged model waits for the end of the current turn: C stays on show, and the first article
  // of the new model follows it in place of A.
  tile.stageModel(model('D', 'E'));
  expect(shown()).toBe('C');
  await pass(5000);
  expect(shown()).toBe('D');

  // Staging the model already in use costs one turn in which D stays, after which the round goes
  // on to E. It must neither stop the tile nor stage the same change for ever.
  tile.stageModel(tile.getModel()!);
  await pass(5000);
  expect(shown()).toBe('D');
  await pass(5200);
  expect(shown()).toBe('E');
  tile.destroy();
});

it('has default images for articles without one, and refuses unsafe addresses', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Fixes where the default images begin. With 0.5 and two images the waiting article B gets
  // `1.png`, and from there they are dealt in turn: `0.png`, `1.png`, and `0.png` again for A
  // further down.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  const [first, second] = itemsNamed('A', 'B');
  first.setImage('a".png').setImage('').setImage('javascript:1').setLink('javascript:2');
  expect([first.getImage(), first.getLink()]).toEqual(['a".png', null]);

  const tile = await show({ items: [first, second], defaultImages: ['0.png', '1.png'] });
  // The quote in the address has to be escaped in the style, or it would end the CSS string early.
  expect(background('feedTileImage')).toContain('a\\"');
  expect(background('next-feedTileImage')).toContain('1.png');
  expect([tile.getDefaultImage(), tile.getDefaultImage()]).toEqual(['0.png', '1.png']);

  // Neither call replaces the two images already set. Switching off article images then makes A
  // fall back to a default one, although it has its own.
  tile.setDefaultImages(['javascript:3']).setDefaultImages([]).setDisplayArticleImage(false);
  await pass();
  expect(tile.getDefaultImages()).toEqual(['0.png', '1.png']);
  expect(background('feedTileImage')).toContain('0.png');
  const texts = log.mock.calls.map(([text]) => text);
  expect(texts).toEqual([
    expect.stringContaining("Invalid Url:'javascript:1'. Property 'image' of FeedItem not set"),
    expect.stringContaining("Invalid Url:'javascript:2'. Property 'link' of FeedItem not set"),
    expect.stringContaining("Invalid Url:'javascript:3"),
    expect.stringContaining('Default Images are not set because supplied Urls are invalid'),
  ]);
  tile.destroy();
  // Gives back the real `Math.random` and `console.error`, which later tests would otherwise find
  // replaced.
  vi.restoreAllMocks();
});

it('shows an article as a row, without what could run code', async () => {
  const links: (string | null)[] = [];
  const row = new FeedItemHeader('row', {
    title: 'Title',
    link: '/article',
    description: '<b>Text</b><script>run()</script>',
    press: (event) => links.push(event.getParameter('link')),
  });
  const list = new List({ items: [row] }).placeAt('content');
  await pass();
  // The row is a list item and an article header in one, so its id must not be written twice.
  expect(document.querySelectorAll('#row')).toHaveLength(1);
  // Nothing may stand between the bold text and the closing tag, so the script has to vanish with
  // its content and not just lose its tags.
  expect(document.getElementById('row-feedItemHeaderDesc')!.innerHTML).toMatch(
    /<b>Text<\/b><\/div>/,
  );

  press('row-feedItemHeaderTitle');
  row.focus();
  // Pressing the title and hitting Enter on the focused row lead to the same event with the same
  // link, hence two equal entries.
  key('ENTER', row);
  await pass();
  expect(links).toEqual(['/article', '/article']);
  list.destroy();
});

it('shows nothing of the article that a row has stood for before', async () => {
  const model = new JSONModel([{ text: 'First', link: '/1', image: '/1.png' }]);
  const template = new FeedItemHeader({ description: '{text}', link: '{link}', image: '{image}' });
  const list = new List({ items: { path: '/', template }, models: model }).placeAt('content');
  await pass();
  // The new record has neither link nor image. Both must go back to null, or the row would lead to
  // the article it showed before.
  model.setData([{ text: 'Second' }]);
  await pass();
  const [row] = list.getItems() as FeedItemHeader[];
  expect([row.getLink(), row.getImage(), row.getDomRef()!.textContent]).toEqual([
    ...[null, null],
    expect.stringMatching(/Second$/),
  ]);
  list.destroy();
});

/** A feed as others write it. */
function feedOf(title: string, articles: { title: string; date?: Date }[]): string {
  const feed = new Feed({ title, copyright: '', image: `https://news.example/${title}.png` });
  // An article without a date gets the current fake time. The markup in the description has to
  // come through as text, since the feed library escapes it.
  for (const { date = NOW, ...article } of articles) {
    feed.addItem({ ...article, date, link: 'https://news.example/1', description: '<p>' });
  }
  return feed.rss2();
}

it('joins feeds in one model, filtered by their titles', async () => {
  const articles = ['Steel up', 'Wood and STEEL', 'Wood'].map((title) => ({ title }));
  // One address answers with a page that is no feed, and `missing` has no answer at all. Both add
  // nothing, and the articles of the good feed still arrive.
  platform.network.answerAll({
    'https://news.example/a': feedOf('A', articles),
    'https://news.example/b': '<html/>',
  });
  // The first list of terms says what a title must contain, the second what it must not; leaving
  // one out passes undefined. The callback is due exactly once per request, also when there are no
  // addresses.
  const read = async (urls: string[], ...terms: string[][]) => {
    const callback = vi.fn();
    const model = FeedAggregator.getFeeds(urls, terms[0], terms[1], callback);
    await pass(100);
    expect(callback).toHaveBeenCalledOnce();
    return model.getProperty('/items');
  };
  const all = ['a', 'b', 'missing'].map((name) => `https://news.example/${name}`);

  // Case does not matter: "steel" finds "Steel up" and "Wood and STEEL", and "wood" then strikes
  // out the second. One article remains, carrying the title and image of its feed.
  const items = await read(all, ['steel', ''], ['wood']);
  expect(items).toEqual([
    {
      title: 'Steel up',
      link: 'https://news.example/1',
      description: '<p>',
      pubDate: expect.any(Date),
      source: 'A',
      image: 'https://news.example/A.png',
    },
  ]);
  // Compared as a number because the item holds a real date. A feed writes times in whole seconds,
  // and the fake time has no fraction to lose.
  expect(+items[0].pubDate).toBe(+NOW);
  expect(await read(all, [''])).toEqual([]);
  expect(await read(all, [], [''])).toHaveLength(3);
  expect(await read([])).toEqual([]);
});
