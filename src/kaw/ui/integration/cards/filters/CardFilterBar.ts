/*
 * Draws the filters of a card inside one div, and passes requests to refresh or to show loading on
 * to them. The layout in the content aggregation is what gets rendered, while the loops walk the
 * list in _filters. Neither is derived from the other, so whoever fills the bar has to supply
 * both.
 */
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import { Control } from '../../../core/Control.ts';
import type { RendererInterface } from '../../../core/rendering/RendererInterface.ts';
import type { CardFilter } from './CardFilter.ts';

/** The filters of a card, above its content. */
export class CardFilterBar extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.CardFilterBar', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: {
          /** The layout that holds the filters. */
          content: { type: 'kaw.ui.core.Control', multiple: false },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, bar: CardFilterBar): void {
          rm.openStart('div', bar).class('kawFCardFilterBar').openEnd();
          rm.renderControl(bar.getContent()).close('div');
        },
      },
    });
  }

  constructor(...args: Arguments<CardFilterBar>) {
    super(...args);
  }

  declare _filters: CardFilter[];

  /**
   * Until _setFilters is called the list is empty, and the loops do nothing.
   */
  override init(): void {
    this._filters = [];
  }

  refreshData(): void {
    for (const filter of this._filters) {
      filter.refreshData();
    }
  }

  showLoadingPlaceholders(): void {
    for (const filter of this._filters) {
      filter._setLoading(true);
    }
  }

  hideLoadingPlaceholders(): void {
    for (const filter of this._filters) {
      filter._setLoading(false);
    }
  }

  _getFilters(): CardFilter[] {
    return this._filters;
  }

  /**
   * The array is kept and not copied, so a later change to it by the caller reaches the loops too.
   */
  _setFilters(filters: CardFilter[]): this {
    this._filters = filters;
    return this;
  }
}
export default CardFilterBar;
