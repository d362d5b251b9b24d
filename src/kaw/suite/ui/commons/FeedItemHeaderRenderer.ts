/*
 * Fills the list item with two blocks: a picture with the source and age on top of it, and a text
 * block with the title and description. Each text part is written by renderText, which derives
 * both the id and the style class from the name of the part. The age is worked out from the
 * publication date on every rendering, so it is as old as the last one.
 */
import toCssUrl from '../../../m/imageUtils/toCssUrl.ts';
import ListItemBaseRenderer from '../../../m/ListItemBaseRenderer.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { FeedItemHeader } from './FeedItemHeader.ts';
import FeedItemUtils from './util/FeedItemUtils.ts';

const CLASS = 'kawSuiteUiCommonsFeedItemHeader';

const FeedItemHeaderRenderer = ListItemBaseRenderer.extend(
  'kaw.suite.ui.commons.FeedItemHeaderRenderer',
  {
    renderLIContent(rm: RendererInterface, item: FeedItemHeader): void {
      const image = item.getImage();
      const age = FeedItemUtils.calculateFeedItemAge(item.getPublicationDate());
      rm.openStart('div').class(CLASS).class('kawSuiteUiCommonsPointer').openEnd();

      rm.openStart('div', item.getId('feedItemHeaderImage')).class(`${CLASS}Image`);
      rm.style('background-image', image && toCssUrl(image)).openEnd();
      rm.openStart('div').class(`${CLASS}LowerText`).openEnd();
      renderText(rm, item, 'Source', item.getSource());
      renderText(rm, item, 'Age', age);
      // Closes the lower text and then the picture, so source and age lie inside the element with
      // the background image.
      rm.close('div').close('div');

      rm.openStart('div').class(`${CLASS}Text`).openEnd();
      rm.openStart('div', item.getId('feedItemHeaderTitleAndDesc')).class(`${CLASS}Description`);
      rm.class(`${CLASS}DescriptionMultiCol`).openEnd();
      renderText(rm, item, 'Title', item.getTitle(), `${CLASS}TitleMultiCol`);
      rm.openStart('div', item.getId('feedItemHeaderDesc')).class(`${CLASS}Height`);
      rm.attr('tabindex', 0).openEnd().renderControl(item._getDescriptionControl());
      // From the inside out, these close the description, the block of title and description, the
      // text block and the outer div.
      rm.close('div').close('div').close('div').close('div');
    },
  },
);

export default FeedItemHeaderRenderer;

function renderText(
  rm: RendererInterface,
  item: FeedItemHeader,
  part: string,
  text: string | null,
  styleClass = '',
): void {
  // The part "Age" gives an id ending in feedItemHeaderAge and the class name with Age appended.
  rm.openStart('div', item.getId(`feedItemHeader${part}`))
    .class(CLASS + part)
    .class(styleClass);
  rm.attr('tabindex', 0).openEnd();
  // A null text still leaves its element in place, just empty.
  rm.text(text ?? '').close('div');
}
