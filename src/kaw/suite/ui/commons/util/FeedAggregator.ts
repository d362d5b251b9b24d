/** Reads articles from RSS feeds into one model. */
import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';
import { JSONModel } from '../../../../ui/model/json/JSONModel.ts';
import { XMLModel } from '../../../../ui/model/xml/XMLModel.ts';
import dates from './dates.ts';

interface Article {
  title: string;
  link: string;
  description: string;
  pubDate: Date | null;
  /** The title of the feed. */
  source: string;
  image: string;
}

const FeedAggregator = {
  /**
   * Answers a model that gets its "items" when all feeds have answered; then it calls back. They stand
   * feed by feed, in the order in which these arrive. A feed that can't be read has none.
   */
  getFeeds(
    urls: string[],
    includedTerms?: string[] | null,
    excludedTerms?: string[] | null,
    callback?: (() => void) | null,
  ): JSONModel {
    const model = new JSONModel();
    const items: Article[] = [];

    const read = async (url: string) => {
      const feed = new XMLModel();
      await feed.loadData(url).catch(() => {});
      const document: Document = feed.getData();
      FeedAggregator.filterItems(document, includedTerms, excludedTerms);
      items.push(...articlesOf(document));
    };
    Promise.all(urls.map(read)).then(() => {
      model.setData({ items });
      callback?.();
    });
    return model;
  },

  /** Takes out the articles whose title has none of the first terms, or one of the others. */
  filterItems(
    document: Document,
    includedTerms?: string[] | null,
    excludedTerms?: string[] | null,
  ): void {
    for (const item of itemsOf(channelOf(document))) {
      const title = textOf(item, 'title').toLowerCase();
      const hasOneOf = (terms: string[]) =>
        terms.some((term) => term && title.includes(term.toLowerCase()));
      if (
        (includedTerms?.length && !hasOneOf(includedTerms)) ||
        (excludedTerms && hasOneOf(excludedTerms))
      ) {
        item.remove();
      }
    }
  },
};

export default FeedAggregator;

function articlesOf(document: Document): Article[] {
  const channel = channelOf(document);
  const items = itemsOf(channel);
  if (!items.some((item) => childOf(item, 'title'))) {
    return [];
  }

  const source = textOf(channel, 'title');
  // an article without a picture has that of the one before it
  let image = textOf(childOf(channel, 'image'), 'url');
  return items.map((item) => {
    const date = ZT5Date.getInstance(textOf(item, 'pubDate'));
    image = textOf(item, 'image') || image;
    return {
      title: textOf(item, 'title'),
      link: textOf(item, 'link'),
      description: textOf(item, 'description'),
      pubDate: dates.isDate(date) ? date : null,
      source,
      image,
    };
  });
}

/** A model that has loaded nothing holds no document. */
function channelOf(document: Partial<Document>): Element | undefined {
  const root = document.documentElement;
  return root?.nodeName === 'rss' ? childOf(root, 'channel') : undefined;
}

function itemsOf(channel: Element | undefined): Element[] {
  return Array.from(channel?.children ?? []).filter((child) => child.nodeName === 'item');
}

function childOf(parent: Element | undefined, name: string): Element | undefined {
  return Array.from(parent?.children ?? []).find((child) => child.nodeName === name);
}

function textOf(parent: Element | undefined, name: string): string {
  return childOf(parent, name)?.textContent ?? '';
}
