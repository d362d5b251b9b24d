/*
 * Writes a feed content from top to bottom: the value, then the content text through the inner
 * text control, then the subheader.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { FeedContent } from './FeedContent.ts';
import cutValue from './tile/cutValue.ts';
import lengthClass from './tile/lengthClass.ts';
import openContentRoot from './tile/openContentRoot.ts';

const FeedContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, feed: FeedContent): void {
    openContentRoot(rm, feed, 'kawMFC');
    const value = cutValue(feed.getValue(), feed.getTruncateValueTo());
    // Tested after the cut: without a value there is no element for it, while the content text and
    // the subheader keep their containers even when empty.
    if (value) {
      rm.openStart('div', feed.getId('value')).class('kawMFCValue').class(feed.getValueColor());
      // The length class follows the cut value, since that is the text shown.
      rm.class(lengthClass(value)).openEnd().text(value).close('div');
    }
    rm.openStart('div').class('kawMFCCTxt').openEnd();
    rm.renderControl(feed.getAggregation('_contentText')).close('div');
    rm.openStart('div', feed.getId('subheader')).class('kawMFCSbh').openEnd();
    rm.text(feed.getSubheader()).close('div');
    rm.close('div');
  },
};

export default FeedContentRenderer;
