/*
 * Writes the HTML of a note card: the header with title, time and buttons, then tags, rating and
 * attachment, then the body. It only reads the card, whose methods supply the formatted strings
 * and whose onBeforeRendering has set the attachment panel by then.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { NoteTakerCard } from './NoteTakerCard.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerCard';

const NoteTakerCardRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, card: NoteTakerCard): void {
    rm.openStart('div', card).class(CLASS).openEnd();

    rm.openStart('div').class(`${CLASS}Header`).openEnd();
    rm.openStart('div').class(`${CLASS}Names`).openEnd();
    rm.openStart('div', card.getId('header')).class(`${CLASS}Title`).openEnd();
    rm.text(card.getHeader()).close('div');
    rm.openStart('div', card.getId('timestamp')).class(`${CLASS}Timestamp`).openEnd();
    rm.text(card.getFormattedTimestamp()).close('div').close('div');
    rm.renderControl(card._oEditButton).renderControl(card._oDeleteButton).close('div');

    rm.openStart('div').class(`${CLASS}Toolbar`).openEnd();
    rm.unsafeHtml(card._getFormattedTags() + card._wrapThumbToDiv(card.getId('thumb')));
    rm.close('div').renderControl(card.getAggregation('_attachmentPanel'));

    rm.openStart('div', card.getId('body')).class(`${CLASS}Content`).class(`${CLASS}Body`);
    rm.openEnd().unsafeHtml(card._getFormattedBody()).close('div');
    // The body above is written in full either way. With the default trigger of 300, a body of 300
    // characters gets no link, one of 301 does.
    if (card._offersViewAll()) {
      rm.renderControl(card._oViewAllLink);
    }
    rm.close('div');
  },
};

export default NoteTakerCardRenderer;
