/*
 * Gives the items their positions in a column or in rows, and notes in the domain how many of them
 * have room, where the dots stand and how far the content extends. The row height, the counts of
 * columns and rows, and each item's colIndex and itemWidth must be settled before. Rows are first
 * placed from left to right; a right-to-left legend that does not scroll is mirrored afterwards,
 * because that needs the finished extent.
 */
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type ColorLegend from '../ColorLegend.ts';
import type { ContentDomain } from '../types.ts';

/**
 * Turns the items' cells into positions. Where the legend does not scroll and cannot show them all,
 * the dots take the place behind the last one that has room.
 */
function placeItems(legend: ColorLegend, domain: ContentDomain): void {
  const scrolls = legend._isScrollable();
  // The legend's own count may exceed the items at hand; this difference alone is enough to bring
  // up the dots.
  const total = scrolls ? domain.items.length : legend._itemCount();

  if (legend.isHorizontal()) {
    placeInRows(domain, total, scrolls ? Number.POSITIVE_INFINITY : domain.width);
    if (legend._isRTL() && !scrolls) {
      mirror(domain);
    }
  } else {
    placeInColumn(domain, total, scrolls ? Number.POSITIVE_INFINITY : domain.height);
    domain.extent = domain.width - (scrolls ? legend._scroller.thumbSpace : 0);
  }
}

function placeInColumn(domain: ContentDomain, total: number, height: number): void {
  const { items } = domain;
  const bottoms: number[] = [];

  items.forEach((item, index) => {
    // The gap goes before the item that follows _intervalIndex. With -1 that is the first item, so
    // _intervalLen has to be 0 then, as startDomain sets it.
    const gap = index === domain._intervalIndex + 1 ? domain._intervalLen : 0;
    item.pos = { x: 0, y: (bottoms.at(-1) ?? 0) + gap };
    bottoms.push(item.pos.y + item.line * domain.eachRowHeight);
  });

  const within = (limit: number) =>
    bottoms.filter((bottom) => NumberUtils.round(bottom - limit) <= 0).length;
  const showsAll = within(height) === total;
  // The dots need one text height. With rows of 20, a text height of 12, a height of 70 and five
  // items of one line, three would fit, but only two end by 58, so the dots start at 40.
  domain.shownCount = showsAll ? total : within(height - domain.textHeight);
  domain.overflowAt = showsAll ? null : { x: 0, y: bottoms[domain.shownCount - 1] ?? 0 };
}

function placeInRows(domain: ContentDomain, total: number, width: number): void {
  const { items, columnCount, eachRowHeight } = domain;
  const cells = columnCount * domain.rowCount;
  // Where the cells do not suffice, the last one goes to the dots: 3 columns and 2 rows show 5 of
  // 8 items, and the dots stand in the third column of the second row.
  const shownCount =
    total <= cells ? Math.min(total, items.length) : Math.min(cells - 1, items.length);
  const hasDots = shownCount < total;

  const widths = columnWidths(domain, shownCount, hasDots, width);
  const lefts = [0];
  // There is one more left edge than there are columns; the last one is the right end of the
  // content and becomes the extent.
  widths.forEach((own, column) => {
    lefts.push(lefts[column] + own + (column === domain._intervalIndex ? domain._intervalLen : 0));
  });
  const placeOf = (index: number) => ({
    x: lefts[index % columnCount] ?? 0,
    y: Math.floor(index / columnCount) * eachRowHeight,
  });

  items.forEach((item, index) => {
    item.pos = placeOf(index);
    if (index < shownCount) {
      item.itemWidth = widths[item.colIndex];
      item.labelWidth = item.itemWidth - domain.miscWidth;
    }
  });
  domain.shownCount = shownCount;
  domain.overflowAt = hasDots ? placeOf(shownCount) : null;
  domain.extent = lefts[widths.length];
}

/** Where the columns are too wide together, the widest give way. */
function columnWidths(
  domain: ContentDomain,
  shownCount: number,
  hasDots: boolean,
  width: number,
): number[] {
  const widths: number[] = [];
  const widen = (index: number, own: number) => {
    const column = index % domain.columnCount;
    widths[column] = Math.max(widths[column] ?? 0, own);
  };

  for (let index = 0; index < shownCount; index++) {
    widen(index, domain.items[index].itemWidth);
  }
  if (hasDots) {
    widen(shownCount, domain.ellipsisItemWidth);
  }

  // the gap behind the last column may lie outside
  let left = width + (hasDots ? 0 : domain.paddingWidth - domain.markerMarginRight);
  left -= domain._intervalLen;
  // Going from the narrowest up, each column that needs less than an equal share leaves the rest
  // to the wider ones. Widths of 50, 100 and 200 in a room of 240: 50 is below 80, which leaves
  // 190; 100 exceeds 95, so the columns become 50, 95 and 95. Sorting a copy keeps the widths in
  // column order.
  for (const [index, own] of widths.toSorted((a, b) => a - b).entries()) {
    const share = left / (widths.length - index);
    if (own > share) {
      return widths.map((other) => Math.min(other, share));
    }
    left -= own;
  }
  return widths;
}

function mirror(domain: ContentDomain): void {
  for (const item of domain.items) {
    // An item at 0 that is 30 wide moves to 70 in an extent of 100, as x is still its left edge.
    item.pos.x = domain.extent - item.pos.x - item.itemWidth;
  }
  if (domain.overflowAt) {
    domain.overflowAt.x = domain.extent - domain.overflowAt.x - domain.ellipsisItemWidth;
  }
}

export default placeItems;
