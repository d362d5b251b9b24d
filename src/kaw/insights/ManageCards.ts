/*
 * Keeps the cards in its default aggregation and leaves all drawing to the renderer, which reads
 * them back with getCards.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import ManageCardsRenderer from './ManageCardsRenderer.ts';
import './library.ts';

/** Shows the insight cards of a user, one below the other. */
export class ManageCards extends Control {
  static {
    // Renaming the aggregation also means changing defaultAggregation and the getCards call of the
    // renderer.
    declareClass(this, 'kaw.insights.ManageCards', {
      metadata: {
        library: 'kaw.insights',
        defaultAggregation: 'cards',
        aggregations: { cards: { type: 'kaw.ui.core.Control', multiple: true } },
      },
      renderer: ManageCardsRenderer,
    });
  }

  constructor(...args: Arguments<ManageCards>) {
    super(...args);
  }
}

export default ManageCards;
