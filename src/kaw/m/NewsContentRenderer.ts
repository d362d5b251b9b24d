import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NewsContent } from './NewsContent.ts';

const NewsContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, news: NewsContent): void {
    const tooltip = news.getTooltip();

    rm.openStart('div', news).class('kawMNwC').attr('role', 'presentation');
    rm.attr('aria-label', typeof tooltip === 'string' ? tooltip : '');
    if (news.hasListeners('press')) {
      rm.class('kawMPointer').attr('tabindex', '0');
    }
    rm.openEnd();

    rm.openStart('div', news.getId('title')).class('kawMNwCCTxt');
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
