/**
 * The ids of a payload are names within it, and a server may have chosen them. As ids of the page's elements they
 * would stand for the controls there: another card would draw into this one's element, or read its fields there.
 */
import type { CardElement, ToggleVisibilityAction } from 'adaptivecards';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';

const { render } = AdaptiveCards.CardElement.prototype;

/** Gives the elements of payloads ids that no control can have. */
function keepIdsInside(): void {
  AdaptiveCards.CardElement.prototype.render = renderWithOwnId;
  Object.assign(AdaptiveCards.ToggleVisibilityAction.prototype, {
    updateAriaControlsAttribute: nameTargets,
  });
}

export default keepIdsInside;

function renderWithOwnId(this: CardElement): HTMLElement | undefined {
  const element = render.call(this);
  if (element && this.id) {
    element.id = toElementId(this.id);
  }
  return element;
}

function nameTargets(this: ToggleVisibilityAction): void {
  const ids = Object.keys(this.targetElements).map(toElementId);
  this.renderedElement?.setAttribute('aria-controls', ids.join(' '));
}

function toElementId(id: string): string {
  return `payload/${id}`;
}
