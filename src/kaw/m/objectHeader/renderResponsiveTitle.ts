/** The title block of a responsive object header: title, markers, intro and icon, and the numbers beside them. */
import Localization from '../../base/i18n/Localization.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Device from '../../ui/Device.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';
import deviceKind from '../shared/deviceKind.ts';
import writeDirection from '../shared/writeDirection.ts';
import common from './common.ts';

/**
 * Counted in characters as the title's iterator yields them, without the dots that follow a cut.
 */
const MAX_TITLE_LENGTH = { uprightPhone: 50, other: 80 };

function renderResponsiveTitle(rm: RendererInterface, header: ObjectHeader): void {
  const isUprightPhone = deviceKind.isPhone() && !Device.orientation.landscape;

  rm.openStart('div', header.getId('titlenumdiv')).class('kawMOHRTitleNumberDiv').openEnd();
  rm.openStart('div', header.getId('titlediv')).class('kawMOHRTitleDiv');
  // On an upright phone the icon is still written below, but with a class for hiding it, so the
  // title gets no class for an icon beside it.
  rm.class(header._hasIcon() && !isUprightPhone ? 'kawMOHRTitleIcon' : '');
  rm.class(header.getNumber() ? '' : 'kawMOHRTitleDivFull').openEnd();
  renderTitle(rm, header, MAX_TITLE_LENGTH[isUprightPhone ? 'uprightPhone' : 'other']);
  common.renderIcon(rm, header, 'kawMOHR', isUprightPhone ? 'kawMOHRHideIcon' : '');
  rm.close('div');
  rm.renderControl(header.getAggregation('_objectNumber'));
  common.renderAdditionalNumbers(rm, header);
  rm.close('div');
}

export default renderResponsiveTitle;

function renderTitle(rm: RendererInterface, header: ObjectHeader, maxLength: number): void {
  const heading = common.getHeadingTag(header);

  rm.openStart('div', header.getId('title')).class('kawMOHRTitle');
  rm.class(header._isTitleLink() ? 'kawMOHRTitleActive' : '');
  rm.class(header.getShowTitleSelector() ? 'kawMOHRTitleFollowArrow' : '').openEnd();
  rm.openStart('div', header.getId('title-arrow')).style('display', 'inline-block').openEnd();
  rm.openStart(heading).openEnd();

  rm.openStart('span').class('kawMOHRTitleTextContainer');
  // The direction is set on the span around both text and markers, so it holds for the two
  // together.
  writeDirection(rm, header.getTitleTextDirection());
  rm.openEnd();
  renderText(rm, header, maxLength);
  renderMarkers(rm, header);
  rm.close('span');

  common.renderArrow(rm, header, 'kawMOHR');
  rm.close(heading).close('div');
  // The intro follows once the heading is closed: it sits in the title's div but is no part of the
  // heading.
  common.renderIntro(rm, header, 'kawMOHR');
  rm.close('div');
}

function renderText(rm: RendererInterface, header: ObjectHeader, maxLength: number): void {
  const tag = header._isTitleLink() ? 'a' : 'span';
  // Spreading splits by code points, so the cut can't tear an emoji made of two code units apart.
  const characters = [...header.getTitle()];
  const ellipsis = characters.length > maxLength ? '...' : '';
  // With a limit of 80, a title of 80 characters stays whole. One of 81 is cut to 80, loses any
  // space at the cut, and gets the dots.
  const shown = ellipsis ? characters.slice(0, maxLength).join('').trim() : header.getTitle();
  const text = shown + ellipsis;
  // With markers, the last word is kept out of the wrappable span. In 'Order of goods' it begins
  // at 9, so 'Order of ' may wrap and 'goods' stays with the markers. The search runs on the text
  // without dots, whose positions hold in the full text too. Without markers everything goes into
  // the span.
  const wrappableEnd = header._getVisibleMarkers().length > 0 ? findLastWord(shown) : text.length;

  rm.openStart(tag, header.getId('txt')).class('kawMOHRTitleText');
  if (header._isTitleLink()) {
    common.writeLink(rm, header);
  }
  rm.openEnd();
  rm.openStart('span', header.getId('titletxtwrap')).class('kawMOHRTitleTextWrappable').openEnd();
  rm.text(text.slice(0, wrappableEnd)).close('span');
  rm.text(text.slice(wrappableEnd)).close(tag);
}

/** Where the part begins that stays on one line with the markers. A single character is too little for that. */
function findLastWord(text: string): number {
  // Without a space lastIndexOf() gives -1, so the start is 0 and the whole title stays together.
  // In 'Plan B' the last word would begin at 5 and have one character, so the result is 0 as well.
  const start = text.lastIndexOf(' ') + 1;
  return text.length - start === 1 ? 0 : start;
}

function renderMarkers(rm: RendererInterface, header: ObjectHeader): void {
  const markers = header._getVisibleMarkers();
  if (markers.length === 0) {
    return;
  }
  // True only for a direction set explicitly against that of the page: 'RTL' on a left-to-right
  // page, or 'LTR' on a right-to-left one.
  const isOpposite = header.getTitleTextDirection() === (Localization.getRTL() ? 'LTR' : 'RTL');
  rm.openStart('span', header.getId('markers')).class('kawMObjStatusMarker');
  rm.class(isOpposite ? 'kawMObjStatusMarkerOpposite' : '').openEnd();
  for (const marker of markers) {
    rm.renderControl(marker);
  }
  rm.close('span');
}
