/** The text of an entry. A long one is cut: a vertical entry expands it in place, a horizontal one in a popover. */
import type { Link } from '../../../../m/Link.ts';
import deviceKind from '../../../../m/shared/deviceKind.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import animateSize from '../timeline/animateSize.ts';
import marks from '../timeline/marks.ts';
import getText from '../util/getText.ts';
import { HtmlElement } from '../util/HtmlElement.ts';

/**
 * Builds an entry's text with its link for more or less, and answers a press of that link.
 * createElements makes the elements for a rendering; toggle later works on the resulting DOM,
 * which it finds by the ids given there. Both draw on isExpanded through getMarkup and getLink, so
 * text and caption agree. Only toggling a vertical entry sets isExpanded; a horizontal one keeps
 * its cut text.
 */
const MAX_CHARACTERS = { mobile: 500, desktop: 800 };
/** In pixels. */
const POPOVER_GAP = 8;
const POPOVER_ROOM = 200;

export class BodyText {
  private readonly item: TimelineItem;
  private isExpanded = false;

  constructor(item: TimelineItem) {
    this.item = item;
  }

  createElements(): HtmlElement[] {
    const { item } = this;
    const isCut = item.getText().length > getLimit();
    // An entry that has become horizontal starts cut again, since its link opens the popover and
    // could no longer collapse the text.
    this.isExpanded &&= item._orientation === 'V';

    const text = new HtmlElement('span').setId(item.getId('realtext')).addClass('kawUiSelectable');
    const wrapper = marks.div('ItemTextWrapper').addChild(text.addChild(this.getMarkup()));
    if (isCut) {
      const dots = new HtmlElement('span')
        .setId(item.getId('threeDots'))
        .addClass('kawMFeedListItemTextString');
      wrapper.setAttribute('expandable', true).setAttribute('expanded', this.isExpanded);
      wrapper.addChild(marks.hiddenIf(this.isExpanded, dots.addChildEscaped(' ... ')));
    }
    return [wrapper, marks.hiddenIf(!isCut, marks.div('ItemShowMore').addChild(this.getLink()))];
  }

  toggle(): void {
    const text = this.item.getDomRef('realtext');
    if (text?.parentElement && this.item._orientation === 'V') {
      this.toggleInPlace(text, text.parentElement);
    } else if (text?.parentElement) {
      this.openPopover(text.parentElement);
    }
  }

  private toggleInPlace(text: HTMLElement, wrapper: HTMLElement): void {
    const timeline = this.item._getTimeline();
    // Measured before the text changes, as the animation starts from the old height.
    const from = Geometry.boxOf(wrapper).height;
    const arrange = () => timeline?._performUiChanges();

    this.isExpanded = !this.isExpanded;
    wrapper.setAttribute('expanded', String(this.isExpanded));
    marks.show(this.item.getDomRef('threeDots'), !this.isExpanded);
    text.innerHTML = this.getMarkup();
    // Called for its effect alone: it gives the link the caption for the new state.
    this.getLink();

    if (timeline?._renderDblSided || timeline?._noAnimation) {
      arrange();
    } else {
      animateSize(
        wrapper,
        { dimension: 'height', from, to: Geometry.boxOf(wrapper).height, duration: 250 },
        arrange,
      );
    }
  }

  /** The popover covers the cut text, and moves up where the window ends too soon. */
  private openPopover(wrapper: HTMLElement): void {
    const objects = this.item._objects;
    const link = this.getLink();
    const element = link.getDomRef() ?? wrapper;
    const { y, height } = Geometry.boxOf(element);
    // With a window 800 high and the link at 700, 100 of the 200 pixels wanted are lacking.
    const lack = Math.max(0, POPOVER_ROOM - (Geometry.windowSize().height - y));
    // With the text at 10, the link at 130 and 20 high, and no lack, this is 10 - 130 - 20 - 8 =
    // -148. A link without height gives 0.
    const offset = height && wrapper.offsetTop - element.offsetTop - height - POPOVER_GAP - lack;

    objects.getObject('FullText').setText(this.item.getText());
    objects.getObject('FullTextPopover').setOffsetY(Math.floor(offset)).openBy(link);
  }

  private getLink(): Link {
    const key = this.isExpanded ? 'TIMELINE_TEXT_SHOW_LESS' : 'TIMELINE_TEXT_SHOW_MORE';
    return this.item._objects.getObject('ExpandButton').setText(getText(key));
  }

  private getMarkup(): string {
    const text = this.item.getText();
    // Cut before it is encoded, so that the limit counts the text's own characters and no escape
    // is split.
    return HtmlElement.encode(this.isExpanded ? text : cut(text, getLimit()), true);
  }
}

export default BodyText;

function getLimit(): number {
  return deviceKind.isDesktop() ? MAX_CHARACTERS.desktop : MAX_CHARACTERS.mobile;
}

/** Behind the last whole word; where there is none, behind the last whole character. */
function cut(text: string, limit: number): string {
  if (text.length <= limit) {
    return text;
  }
  // A blank at the limit itself still counts: with one at 500, a word that ends at 499 stays
  // whole. One at 0 would leave nothing, so it is passed over.
  const blank = text.lastIndexOf(' ', limit);
  return blank > 0 ? text.slice(0, blank) : text.slice(0, limit).replace(/[\ud800-\udbff]$/, '');
}
