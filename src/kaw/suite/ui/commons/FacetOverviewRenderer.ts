/*
 * Writes the tile as a title row followed by a content area, inside one focusable element with the
 * role of a note. That element is described by the ids of its own parts, so the ids listed in
 * render must match those written below it. The quantity and the hover icon are left out when the
 * facet has none.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { FacetOverview } from './FacetOverview.ts';

const FacetOverviewRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, facet: FacetOverview): void {
    // A quantity of 3 gives title-text, qty and content. With -1 the qty part is dropped, because
    // renderTitle writes no element with that id.
    const parts = ['title-text', ...(hasQuantity(facet) ? ['qty'] : []), 'content'];
    const described = parts.map((part) => facet.getId(part));
    rm.openStart('div', facet).class(facet.hasListeners('press') ? 'kawSuiteFovClickable' : '');
    rm.class('kawSuiteFov').style('width', facet.getWidth()).style('height', facet.getHeight());
    rm.attr('role', 'note').attr('aria-describedby', described.join(' ')).attr('tabindex', 0);
    writeTooltip(rm, facet);
    rm.openEnd();
    renderTitle(rm, facet);

    rm.openStart('div', facet.getId('content')).class('kawSuiteFovContent');
    rm.style('height', facet.getHeightType() === 'Auto' ? 'auto' : '').openEnd();
    // Without content, the label for missing content takes its place, except at height XS, where
    // null is handed over instead.
    const isTooLowForText = facet.getHeightType() === 'XS';
    rm.renderControl(
      facet.getContent() ?? (isTooLowForText ? null : facet.getAggregation('_noData')),
    );
    rm.close('div').close('div');
  },
};

export default FacetOverviewRenderer;

function hasQuantity(facet: FacetOverview): boolean {
  // Zero is a quantity like others and shows as "(0)".
  return facet.getQuantity() >= 0;
}

function renderTitle(rm: RendererInterface, facet: FacetOverview): void {
  const icon = facet.getAggregation('_hoverIcon');
  rm.openStart('div', facet.getId('title')).class('kawSuiteFovTitle').openEnd();
  rm.openStart('div', facet.getId('title-text')).class('kawSuiteFovTitleText').openEnd();
  rm.text(facet.getTitle()).close('div');
  if (hasQuantity(facet)) {
    rm.openStart('div', facet.getId('qty')).class('kawSuiteFovQty').openEnd();
    rm.text(`(${facet.getQuantity()})`).close('div');
  }
  if (icon) {
    rm.openStart('div', facet.getId('hover-icon')).class('kawSuiteFovHoverIcon').openEnd();
    rm.renderControl(icon).close('div');
  }
  rm.close('div');
}
