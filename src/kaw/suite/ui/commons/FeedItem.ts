/*
 * Declares an article as a plain element that takes its properties from the shared
 * articleProperties and passes both of its addresses, image and link, through setAllowedUrl.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import articleProperties from './feeds/articleProperties.ts';
import setAllowedUrl from './feeds/setAllowedUrl.ts';
import './library.ts';

/** An article of a feed tile. */
export class FeedItem extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.FeedItem', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: articleProperties,
      },
    });
  }

  constructor(...args: Arguments<FeedItem>) {
    super(...args);
  }

  /**
   * The class name and the property name go along because the helper serves FeedItemHeader as
   * well. Its result is returned, which keeps the setter chainable.
   */
  setImage(url: string | null | undefined): this {
    return setAllowedUrl(this, 'FeedItem', 'image', url);
  }

  setLink(url: string | null | undefined): this {
    return setAllowedUrl(this, 'FeedItem', 'link', url);
  }
}
export default FeedItem;
