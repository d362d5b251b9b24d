/*
 * Writes the card as nested blocks, with the kind on top, then a header of picture and titles,
 * then the content.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { BusinessCard } from './BusinessCard.ts';

const CLASS = 'kawSuiteUiCommonsBusinessCard';

const BusinessCardRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, card: BusinessCard): void {
    rm.openStart('div', card).class(CLASS).style('width', card.getWidth());
    // The tooltip belongs to the root element, so it has to be written before openEnd closes the
    // tag.
    writeTooltip(rm, card);
    rm.openEnd();
    writeText(rm, 'Type', card.getType());

    rm.openStart('div').class(`${CLASS}Header`).openEnd();
    rm.renderControl(card._image);
    rm.openStart('div').class(`${CLASS}Titles`).openEnd();
    rm.renderControl(card.getFirstTitle());
    writeText(rm, 'SecondTitle', card.getSecondTitle());
    // Closes the titles first and then the header; the root stays open for the content.
    rm.close('div').close('div');

    rm.renderControl(card.getContent()).close('div');
  },
};

export default BusinessCardRenderer;

/**
 * Part "Type" gives the class "kawSuiteUiCommonsBusinessCardType". An empty text leaves no element
 * behind.
 */
function writeText(rm: RendererInterface, part: string, text: string | null): void {
  if (text) {
    rm.openStart('div').class(`${CLASS}${part}`).openEnd().text(text).close('div');
  }
}
