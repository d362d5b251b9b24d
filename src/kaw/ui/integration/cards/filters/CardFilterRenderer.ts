import type { RendererInterface } from '../../../core/rendering/RendererInterface.ts';
import type { CardFilter } from './CardFilter.ts';

const CardFilterRenderer = {
  apiVersion: 2,

  /** The field stays while the filter loads, so that it keeps the focus. */
  render(rm: RendererInterface, filter: CardFilter): void {
    rm.openStart('div', filter).class('kawFCardFilter');
    if (filter.getProperty('_loading')) {
      rm.class('kawFCardFilterLoading').attr('aria-busy', true);
    }
    rm.openEnd();
    rm.renderControl(filter.getField()).renderControl(filter.getAggregation('_label'));
    rm.close('div');
  },
};

export default CardFilterRenderer;
