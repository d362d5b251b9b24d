/*
 * Draws a card by spreading the base renderer's members into one object and overriding some of
 * them. A card drawn in the document goes through the base `render`, called with this object as
 * `this`, so what it calls on `this` finds the overrides. A card drawn by the host takes a shorter
 * path here, without the container attributes.
 */
import CardBaseRenderer from '../../../f/CardBaseRenderer.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { Card } from './Card.ts';

const CardRenderer = {
  ...CardBaseRenderer,

  /** Nobody sees a card that the host draws, so it has no more than a frame for what works in the document. */
  render(rm: RendererInterface, card: Card): void {
    if (!card._isDrawnByHost()) {
      CardBaseRenderer.render.call(this, rm, card);
      return;
    }
    rm.openStart('div', card).class('kawFCard').openEnd();
    // The content section brings the filter bar along, so the other branch draws the bar by itself
    // and neither path draws it twice.
    if (card.getBaseContent()?._needsDocument()) {
      this.renderContentSection(rm, card);
    } else {
      rm.renderControl(card.getFilterBar());
    }
    this.renderFooterSection(rm, card);
    rm.close('div');
  },

  renderContainerAttributes(rm: RendererInterface, card: Card): void {
    const type = card._processing.get('/kaw.card/type');
    // A falsy value, such as `undefined` without a footer, leaves its class out. `String` lets a
    // missing type compare as 'undefined' instead of throwing.
    const classes = {
      kawUiIntCard: true,
      kawUiIntCardAnalytical: String(type).toLowerCase() === 'analytical',
      kawUiIntCardWithFooter: card.getCardFooter()?.getVisible(),
      kawFCardTransparent: card.getDesign() === 'Transparent',
      kawFCardPreview: card.getPreviewMode() === 'Abstract',
      [`kawUiIntCard${card.getDisplayVariant()}`]: true,
      kawFCardLoadingDelayed: card.getAggregation('_loadingProvider')?.getDelayed(),
    };

    CardBaseRenderer.renderContainerAttributes.call(this, rm, card);
    for (const [name, applies] of Object.entries(classes)) {
      if (applies) {
        rm.class(name);
      }
    }
    this.renderCardAppId(rm, card);
    this.renderHelpId(rm, card);
  },

  /** Until a header can take the focus, the card does. */
  isTabStop(card: Card): boolean {
    const isHeaderShown = !!card.getCardHeader()?.getVisible();
    // In any mode but 'Active', even a visible header leaves a card with a manifest as the tab
    // stop.
    const hasHeader = isHeaderShown && card._getActualDataMode() === 'Active';
    return card.isFocusStop() || (!!card.getManifest() && !hasHeader);
  },

  renderCardAppId(rm: RendererInterface, card: Card): void {
    const id = card._processing.get('/kaw.app/id');
    if (id) {
      rm.attr('data-kaw-ui-card-id', id);
    }
  },

  renderHelpId(rm: RendererInterface, card: Card): void {
    // An empty `helpId` also falls back to the app id.
    const id = card._processing.getConfiguration().helpId || card._processing.get('/kaw.app/id');
    if (id && !card.data('help-id')) {
      rm.attr('data-help-id', id);
    }
  },

  renderContentSection(rm: RendererInterface, card: Card): void {
    rm.renderControl(card.getFilterBar());
    // Called on the base renderer itself, so `this` in there doesn't see the overrides.
    CardBaseRenderer.renderContentSection(rm, card);
  },
};

export default CardRenderer;
