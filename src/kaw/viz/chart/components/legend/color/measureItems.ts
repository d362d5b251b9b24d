/*
 * Wraps the label of each item to the width it may take and derives the row height, the item width
 * and the offsets that all items share. The items are changed in place: they get their text width,
 * their number of lines and, where a label wraps, a list of lines as text. They should therefore
 * come fresh from their entries, since a list from an earlier run would be joined with commas by
 * String. The metrics returned are the part that an Unmeasured domain lacks to be a ContentDomain.
 */
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import metrics from '../../../layout/metrics.ts';
import StyleUtils from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import type ColorLegend from '../ColorLegend.ts';
import type { ContentDomain, ItemMetrics } from '../types.ts';

const { LEGEND } = metrics;

/** What is known of a domain before it is measured. */
export type Unmeasured = Omit<ContentDomain, keyof ItemMetrics>;

/**
 * Measures and wraps the labels, and answers the sizes that all items share. Unless the legend
 * scrolls sideways, no label is wider than the room beside its marker. The lines of a column that cannot
 * scroll move closer before it leaves out names.
 */
function measureItems(legend: ColorLegend, domain: Unmeasured): ItemMetrics {
  const css = StyleUtils.convertToCss(legend._labelFont);
  const fontSize = legend._labelFontSize();
  const isHorizontal = legend.isHorizontal();
  const scrolls = legend._isScrollable();

  const markerSize = legend._getMarkerSize();
  const markerMarginRight = LEGEND.MARKER_MARGIN_RIGHT * fontSize;
  const paddingWidth = markerMarginRight + (isHorizontal ? LEGEND.ITEM_GAP * fontSize : 0);
  const miscWidth = markerSize + paddingWidth;
  const thickness = Math.max(fontSize, markerSize);
  const barSpace = scrolls && !isHorizontal ? legend._scroller.thumbSpace : 0;
  // However narrow the offer is, a label keeps enough room for one wide letter and the dots.
  const room = Math.max(
    Math.floor(domain.maxWidth - legend._getMarkerWidth() - paddingWidth - barSpace),
    Math.ceil(TextUtils.getTextLength('M...', css)),
  );

  // Without items the smallest width stays infinite, while the largest width and the number of
  // lines stay 0.
  let [minTextWidth, maxTextWidth, lines] = [Number.POSITIVE_INFINITY, 0, 0];
  for (const item of domain.items) {
    const limit = scrolls && isHorizontal ? Number.POSITIVE_INFINITY : room;
    const wrapped = TextUtils.wrapText(String(item.text), [' '], limit, domain.wrap, css);
    const width = Math.ceil(wrapped.maxWidth);

    item.textSize = { width };
    item.line = wrapped.lines.length;
    item.text = item.line > 1 ? wrapped.lines : item.text;
    minTextWidth = Math.min(minTextWidth, width);
    maxTextWidth = Math.max(maxTextWidth, width);
    lines += item.line;
  }

  // One more line is counted for the dots when the domain holds fewer items than the legend has.
  const needed = lines + (domain.items.length < legend._itemCount() ? 1 : 0);
  const spacious = thickness + legend._itemMargin * fontSize;
  // Taking the smaller of both keeps the range below from turning upside down when the item margin
  // is small.
  const tightest = Math.min(thickness * LEGEND.TIGHTEST_ROW, spacious);
  // For example, a height of 90 with five lines needed suggests 18 for each, which is then kept
  // between the two bounds.
  const eachRowHeight =
    isHorizontal || scrolls
      ? spacious
      : NumberUtils.valueInRange(domain.height / needed, [tightest, spacious]);
  const labelWidth = isHorizontal ? Math.min(maxTextWidth, LEGEND.MAX_TEXT_WIDTH) : maxTextWidth;
  const shapeX = LEGEND.HORIZONTAL_OFFSET + markerSize / 2;
  // For maxRowCount the quotient is rounded before it is floored, so that a tiny fraction lost in
  // the division does not cost a row; at least one row remains.
  return {
    eachRowHeight,
    eachItemWidth: labelWidth + miscWidth + barSpace,
    miscWidth,
    paddingWidth,
    maxTextWidth,
    minTextWidth,
    ellipsisItemWidth: TextUtils.getTextLength('...', css),
    textHeight: fontSize,
    markerSize,
    markerMarginRight,
    textX: LEGEND.HORIZONTAL_OFFSET + markerSize + markerMarginRight,
    textY: (eachRowHeight - fontSize) / 2,
    shapeX,
    shapeY: eachRowHeight / 2,
    postRenderX: shapeX,
    postRenderY: eachRowHeight / 2,
    lines,
    maxRowCount: Math.max(Math.floor(NumberUtils.round(domain.height / eachRowHeight)), 1),
    availableLabelCount: domain.items.length,
  };
}

export default measureItems;
