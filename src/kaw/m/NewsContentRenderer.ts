/*
 * Writes the tile content's root and in it two blocks, title and subheader, around the text
 * controls that the news content has filled beforehand. The last close ends the root that
 * `openContentRoot` left open.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NewsContent } from './NewsContent.ts';
import openContentRoot from './tile/openContentRoot.ts';

const NewsContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, news: NewsContent): void {
    openContentRoot(rm, news, 'kawMNwC');
    rm.openStart('div', news.getId('title')).class('kawMNwCCTxt');
    // Without a subheader the title block gets the extending class; the subheader block is written
    // all the same.
    rm.class(news.getSubheader() ? '' : 'kawMNwCExtend').openEnd();
    rm.renderControl(news.getAggregation('_contentText')).close('div');
    rm.openStart('div', news.getId('subheader'))
      .class('kawMNwCSbh')
      .class('kawMNwCExtend')
      .openEnd();
    rm.renderControl(news.getAggregation('_subheaderText')).close('div');
    rm.close('div');
  },
};

export default NewsContentRenderer;
