/*
 * Builds the list elements that draw the axis of a horizontal timeline, from the items that
 * timeline._output holds at that moment. Each item goes with its index to createPiece(), which
 * picks marker, style classes and visibility. The spacing depends on the neighbours: lengthOf()
 * looks at the item before, distanceToNext() at the one after, so the pieces have to keep the
 * order of the items.
 */
import type { Timeline } from '../Timeline.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import type { HtmlElement } from '../util/HtmlElement.ts';
import marks from './marks.ts';

const { div, element } = marks;

/** The axis of a horizontal timeline: a lead, and a piece with a marker for each entry and header. */
function axisPieces(timeline: Timeline): HtmlElement[] {
  const { items } = timeline._output;
  // Counts as last too, because its piece is the final one to be seen while its group is
  // collapsed.
  const lastHeader = items.findLast((item) => item._isGroupHeader);
  const pieces = items.map((item, index) =>
    createPiece(timeline, item, index, item._isLast || item === lastHeader),
  );
  return items.length > 0 ? [createLead(items[0]), ...pieces] : [];
}

export default axisPieces;

function createLead(first: TimelineItem): HtmlElement {
  const state =
    first._isGroupHeader && (first._isGroupCollapsed() ? 'GroupCollapsed' : 'GroupExpanded');
  const bar = div('ItemBarWrapper').addChild(div('ItemBarH'));
  return element('li', 'ItemFirstBar', state).addChild(div('ItemBarDivWrapper').addChild(bar));
}

/** A header's piece stands in for those of its entries while they are collapsed. */
function createPiece(
  timeline: Timeline,
  item: TimelineItem,
  index: number,
  isLast: boolean,
): HtmlElement {
  const isHeader = item._isGroupHeader;
  const isCollapsed = item._isGroupCollapsed();
  const hasIcon = isHeader || timeline.getShowIcons();
  const status = item._getStatusColorClass() || marks.of('NoStatus');

  const wrapper = isHeader
    ? div('ItemGroupBarIconWrapper')
    : div('ItemIconWrapper').addClass(status);
  const marker = hasIcon
    ? wrapper.addChild(item._getLineIcon())
    : div('ItemNoIconWrapper').addChild(div('ItemNoIcon').addClass(status));
  const inner = div(!hasIcon && 'ItemWrapper')
    .addStyle('display', 'flex')
    .addStyle('height', '100%')
    .addChildren(
      marker,
      div('ItemBarWrapper').addChild(div('ItemBarH', isHeader && 'ItemGroupHeaderBar')),
    );

  const kind = isHeader ? 'ItemGroupHeaderH' : lengthOf(timeline, index);
  const piece = element(
    'li',
    kind,
    !isHeader && timeline.getEnableDoubleSided() && distanceToNext(timeline, item, index),
    isLast && 'LastItem',
    isHeader && isCollapsed && 'ItemGroupCollapsedBar',
  )
    .setId(item.getId('line'))
    .setAttribute('groupid', item._groupID)
    .setAttribute('nodeType', isHeader ? 'GroupHeaderBar' : undefined);
  // Exactly one side of a group shows. Expanded, the header (true, false) is hidden and its
  // entries (false, false) are shown; collapsed, the header (true, true) is shown and its entries
  // (false, true) are hidden.
  return marks.hiddenIf(isHeader !== isCollapsed, piece.addChild(inner));
}

/**
 * On a double-sided timeline without headers, indexes 0, 1 and 2 give the base length, odd and
 * even. An entry right after a header gets the base length at an even index, but the odd one at an
 * odd index.
 */
function lengthOf(timeline: Timeline, index: number): string {
  const previous: TimelineItem | undefined = timeline._output.items[index - 1];
  const isOdd = index % 2 === 1;
  if (timeline.getEnableDoubleSided() && previous && (!previous._isGroupHeader || isOdd)) {
    return isOdd ? 'ItemHOdd' : 'ItemHEven';
  }
  return 'ItemBaseLength';
}

/** Upper and lower entries alternate in a group. What follows an upper one in its own row begins behind it. */
function distanceToNext(timeline: Timeline, item: TimelineItem, index: number): string {
  // Undefined after the last item, which then counts like an entry before a new group.
  const next: TimelineItem | undefined = timeline._output.items[index + 1];
  if (item._placementLine !== 'top') {
    return 'PieceToTop';
  }
  return next && !next._isGroupHeader ? 'PieceToBottom' : 'PieceToNextGroup';
}
