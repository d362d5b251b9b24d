/** Writes a timeline: its bars and messages, and the entries along a vertical or horizontal axis. */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { Timeline } from './Timeline.ts';
import type { TimelineItem } from './TimelineItem.ts';
import axisPieces from './timeline/axisPieces.ts';
import filterMessage from './timeline/filterMessage.ts';
import type { ScrollerSide } from './timeline/innerControls.ts';
import marks from './timeline/marks.ts';
import getText from './util/getText.ts';
import { HtmlElement } from './util/HtmlElement.ts';

const { div, element } = marks;

const TimelineRenderer = {
  apiVersion: 2,

  // The whole tree is put together first and written by the last statement. By then placeItems has
  // told the items their places, which they need before they are rendered.
  render(rm: RendererInterface, timeline: Timeline): void {
    const isVertical = timeline._isVertical();
    const root = div(isVertical ? 'V' : 'H')
      .addClass(marks.of(''))
      .addControlData(timeline);
    // Only a horizontal timeline passes its height on. Its width is passed on only with scrolling
    // enabled, while a vertical one always passes it.
    root.addStyle('height', isVertical ? '' : timeline.getHeight());
    root.addStyle('width', isVertical || timeline.getEnableScroll() ? timeline.getWidth() : '');

    addBars(root, timeline);
    root.addChildren(...createFades(timeline), createContent(timeline));
    root.getRenderer().render(rm);
  },
};

export default TimelineRenderer;

function addBars(root: HtmlElement, timeline: Timeline): void {
  const objects = timeline._objects;
  const title = objects.getObject('AccessibilityTitle');
  const message = filterMessage(timeline);
  // Without a filter message this stays undefined, which leaves out both the message bar and its
  // id in the label below.
  const info = message ? objects.getObject('FilterMessageText').setText(message) : undefined;
  const customMessage = timeline.getCustomMessage();

  root.setAttribute('role', 'presentation');
  // The title names the timeline, followed by the filter message if there is one.
  root.setAttribute('aria-labelledby', [title.getId(), ...(info ? [info.getId()] : [])], true);
  root.addChildren(
    title,
    timeline.getShowHeaderBar() && timeline.getHeaderBar(),
    info && objects.getObject('FilterMessage'),
    !!customMessage && objects.getObject('MessageStrip').setText(customMessage).setVisible(true),
  );
}

/** Hidden until the layout pass finds something beyond them. */
function createFades(timeline: Timeline): HtmlElement[] {
  const fadeout = timeline.getScrollingFadeout();
  const isVertical = timeline._isVertical();
  const sides: ScrollerSide[] = isVertical ? ['Top', 'Bottom'] : ['Left', 'Right'];

  // A vertical timeline gets TopScroller and BottomScroller, a horizontal one
  // HorizontalLeftScroller and HorizontalRightScroller; with 'None' there are no fades at all.
  return (fadeout === 'None' ? [] : sides).map((side) => {
    const fade = isVertical
      ? div('VerticalScroller', `${side}Scroller`)
      : div('HorizontalScroller', `Horizontal${side}Scroller`);
    if (fadeout === 'AreaWithButtons') {
      const icon = timeline._objects.getObject(`ScrollerIcon${side}`);
      fade.addChild(div('ScrollerIconWrapper', `ScrollerIconWrapper${side}`).addChild(icon));
    }
    return marks.hiddenIf(true, fade);
  });
}

function createContent(timeline: Timeline): HtmlElement {
  // The ids differ by axis: "scroll" and "content" when vertical, "scrollH" and "contentH" when
  // horizontal.
  const [suffix, direction] = timeline._isVertical() ? ['', 'V'] : ['H', 'H'];
  const scroll = div(`Scroll${direction}`).setId(timeline.getId(`scroll${suffix}`));
  // Has to come before the rows are made, since createRows sorts the items by the placement line
  // set here.
  const groups = placeItems(timeline);

  // There are no groups exactly when there are no items. While the binding is still waiting, the
  // text is held back so that it does not claim a lack of data too early.
  if (groups.length === 0 && !timeline._binding.isWaiting) {
    const text = new HtmlElement('span').addChildEscaped(
      timeline.getNoDataText() || getText('TIMELINE_NO_DATA'),
    );
    scroll.addChild(div('NoTextWrapper').addChild(text));
  }
  scroll.addChildren(
    ...(timeline._isVertical() ? createLists(timeline, groups) : createRows(timeline)),
  );
  return div(`Contents${direction}`)
    .setId(timeline.getId(`content${suffix}`))
    .addChildren(scroll, timeline.getLazyLoading() && div('End'));
}

/** Tells each item where it stands, and answers them by group. Without headers, all are one group. */
function placeItems(timeline: Timeline): TimelineItem[][] {
  const { items } = timeline._output;
  const isDouble = timeline.getEnableDoubleSided();
  const groups: TimelineItem[][] = [];
  let position = 0;

  // The position counts the entries within a group and leaves its header out. In a double-sided
  // timeline the header and the first entry are both at 0 and go to the top, the second entry at 1
  // to the bottom, the third at 2 to the top again.
  for (const [index, item] of items.entries()) {
    // The first item opens a group even if it is no header, so there is always a last group to
    // push to.
    if (item._isGroupHeader || index === 0) {
      groups.push([]);
      position = 0;
    }
    const next: TimelineItem | undefined = items[index + 1];
    const isTop = isDouble ? position % 2 === 0 : timeline._isLeftAlignment();

    item._orientation = timeline._isVertical() ? 'V' : 'H';
    item._index = index;
    item._isLast = !next;
    item._position = timeline.getAlignment();
    item._placementLine = isTop ? 'top' : 'bottom';
    // True only for the second entry of a group, the first one on the bottom side.
    item._isFirstGroupEvenItem = isDouble && timeline._isGrouped() && position === 1;
    // Marks the item just before a header whose group is expanded; the last item has no next one
    // and gets no such class.
    item._additionalBarClass =
      next?._isGroupHeader && !next._isGroupCollapsed() ? marks.of('GroupNextExpanded') : '';
    position += item._isGroupHeader ? 0 : 1;
    groups[groups.length - 1].push(item);
  }
  return groups;
}

/**
 * Each group becomes a list of its own. The button for more entries follows in a separate list, so
 * it belongs to no group.
 */
function createLists(timeline: Timeline, groups: TimelineItem[][]): HtmlElement[] {
  const lists = groups.map((items) => {
    const list = timeline._isGrouped()
      ? div('Group').setAttribute('role', 'listbox')
      : element('ul', 'ItemUlWrapper').setAttribute('role', 'list');
    return list.addChildren(...items);
  });
  return timeline._output.showsMore
    ? [
        ...lists,
        element('ul', 'ItemUlWrapper', 'ShowMoreWrapper').addChild(createShowMore(timeline)),
      ]
    : lists;
}

/**
 * Reads the items straight from the output and splits them by placement line, so the groups do not
 * matter here. In a single-sided timeline one of the outer rows stays empty but is still written.
 */
function createRows(timeline: Timeline): HtmlElement[] {
  const { items, showsMore } = timeline._output;
  const createRow = (name: string, children: (HtmlElement | TimelineItem)[]) =>
    div(`Horizontal${name}Line`).addChild(new HtmlElement('ul').addChildren(...children));

  return [
    createRow(
      'Top',
      items.filter((item) => item._placementLine === 'top'),
    ),
    createRow('Middle', [
      ...axisPieces(timeline),
      ...(showsMore ? [createShowMore(timeline)] : []),
    ]),
    createRow(
      'Bottom',
      items.filter((item) => item._placementLine !== 'top'),
    ),
  ];
}

/**
 * One button object serves both axes and only changes its icon, as a rendering builds either lists
 * or rows. In the horizontal case the wrapper is a list item because it joins the axis pieces in
 * the middle row's list.
 */
function createShowMore(timeline: Timeline): HtmlElement {
  const [tag, direction, icon] = timeline._isVertical()
    ? ['div', 'V', 'kaw-icon://drill-down']
    : ['li', 'H', 'kaw-icon://process'];
  const button = timeline._objects.getObject('MoreButton').setIcon(icon);
  return element(tag, 'ItemGetMoreButton', `ItemGetMoreButton${direction}`).addChild(button);
}
