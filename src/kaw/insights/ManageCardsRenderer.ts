/*
 * Wraps the cards in one element and lets each draw itself, in the order of the aggregation;
 * without cards the element stays empty.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ManageCards } from './ManageCards.ts';

const ManageCardsRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, control: ManageCards): void {
    rm.openStart('div', control).class('kawInsightsManageCards').openEnd();
    for (const card of control.getCards()) {
      rm.renderControl(card);
    }
    rm.close('div');
  },
};

export default ManageCardsRenderer;
