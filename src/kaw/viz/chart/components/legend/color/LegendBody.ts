/*
 * Draws the items, the dots for omitted ones, the split line and the scroll bar into nodes that
 * are found again on the next draw. The group and domain of the last draw are kept, so that
 * `translate` can move the items on a scroll event without drawing them again. The item groups are
 * emptied and refilled on each draw, while dots and split line are removed and added anew. A
 * centred legend then reduces its width, which the bound and the final shift depend on.
 */
import drawGraph from '../../../../framework/common/mark/drawGraph.ts';
import type { Selection, Values } from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import metrics from '../../../layout/metrics.ts';
import AxisText from '../../axis/renderer/AxisText.ts';
import type ColorLegend from '../ColorLegend.ts';
import type { ContentDomain, DomainItem, ItemInfo } from '../types.ts';

const OFFSET = metrics.LEGEND.HORIZONTAL_OFFSET;
const ITEM_CLASS = 'v-legend-element';

/** Draws what stands below the title of a colour legend. Its nodes serve from render to render. */
export class LegendBody {
  private readonly _legend: ColorLegend;
  /**
   * Null before the first draw and after `remove`; `translate` then does nothing.
   */
  private _drawn: { groups: Selection; domain: ContentDomain } | null = null;
  /** Of a centred legend. It never shrinks, so that the legend does not jump. */
  private _widestWidth = 0;

  constructor(legend: ColorLegend) {
    this._legend = legend;
  }

  draw(parent: Selection, domain: ContentDomain, infos: readonly ItemInfo[]): void {
    const legend = this._legend;
    const font = legend._labelFont;
    const content = parent.ensure('g', 'v-content').translate(0, legend._pos.y);
    const bound = content.ensure('rect', 'v-legend-body-bound');
    const groups = content.ensure('g', 'v-groups v-label viz-legend-valueLabel');

    // Set before the scroller is updated, because its scroll event leads to `translate`, which has
    // to find this domain and not the former one.
    this._drawn = { groups, domain };
    content.attrs(AxisText.attributes(font, legend._paint(font.color)));
    groups.attr('role', 'group');
    this._drawItems(groups, domain, infos);
    this._drawDots(groups, domain);
    this._drawSplitLine(groups, domain);
    legend._scroller.update(content, domain);

    // Changes the width of the legend, so it must precede the bound and `translate`, which both
    // read it.
    if (legend._isCentred()) {
      this._narrow(parent, domain);
    }
    // Transparent rather than without fill, so that the space between the items still receives
    // pointer events. It is wider by the offset by which the items are moved to the left.
    bound.attrs({
      fill: 'transparent',
      x: legend._isRTL() ? 0 : -OFFSET,
      width: legend.width() + OFFSET,
      height: domain.height,
    });
    this.translate();
  }

  drawnItems(): readonly DomainItem[] {
    return this._drawn?.domain.items ?? [];
  }

  remove(parent: Selection | null): void {
    // Done even without a parent. It also sets the scroll offset back to 0.
    this._legend._scroller.destroy();
    parent?.child('v-content')?.remove();
    this._drawn = null;
  }

  /** Moves the items to where they are scrolled; from right to left they begin at the right edge. */
  translate(): void {
    const legend = this._legend;
    const { x, y } = legend._scroller.offset();

    if (this._drawn) {
      // The space that the items leave over. A width of 300 and an extent of 220 leave 80; content
      // that is wider than the legend leaves 0, not a negative shift.
      const free = Math.max(legend.width() - this._drawn.domain.extent, 0);
      const isRightAligned = legend._isRTL() && legend.isHorizontal();
      this._drawn.groups.translate(x + (isRightAligned ? free + OFFSET : 0), y);
    }
  }

  drawMarkers(
    groups: readonly Selection[],
    domain: ContentDomain,
    infos: readonly ItemInfo[],
  ): void {
    const bgColor = this._legend._getBGColor();
    const effects = this._legend._runtime.effectManager();

    // Groups, items and infos are matched by index, so all three must have the same order.
    groups.forEach((group, index) => {
      const { shape } = domain.items[index];
      const { shapeOptions } = infos[index];
      const path = group.append('path', {
        class: 'v-legend-marker',
        transform: `translate(${this.markerX(domain, infos[index])},${domain.shapeY})`,
      });

      // An object as shape stands for a line style: a horizontal stroke of twice `rx`, centred on
      // the marker. Other shapes are drawn into the same path by `drawGraph`.
      if (typeof shape === 'object') {
        path.attrs({ d: `M${-shapeOptions.rx},0H${shapeOptions.rx}`, ...(shape.style as Values) });
      } else {
        drawGraph({ bgColor, node: path.node, ...shapeOptions }, effects);
      }
    });
  }

  /** The middle of an item's marker. */
  markerX(domain: ContentDomain, { eventLayerWidth }: ItemInfo): number {
    return this._legend._isRTL()
      ? eventLayerWidth - OFFSET - this._legend._getMarkerWidth() / 2
      : domain.shapeX;
  }

  private _drawItems(parent: Selection, domain: ContentDomain, infos: readonly ItemInfo[]): void {
    const legend = this._legend;
    const { items, eachRowHeight } = domain;
    const groups = parent.join('g', ITEM_CLASS, items);
    // Null for a legend that cannot be selected, whose items then state no position or set size.
    const setSize = legend.isSelectable() ? legend._navigableCount() : null;

    groups.forEach((group, index) => {
      const { id, pos, line, cls } = items[index];
      const classes = { [Constants.CSS.CLASS.LEGENDITEM]: true, ...cls };

      // The group may come from an earlier draw, so its old rectangle, marker and label have to go
      // first. Of the classes only those with a truthy value are kept, and `cls` can switch off
      // the default one. Ids count from 0 but `aria-posinset` from 1.
      group.empty().attrs({
        class: [
          ITEM_CLASS,
          ...Object.keys(classes).filter((name) => Reflect.get(classes, name)),
        ].join(' '),
        role: 'option',
        transform: `translate (${pos.x - OFFSET},${pos.y})`,
        'legendlabel-id': id,
        'aria-posinset': setSize === null ? null : id + 1,
        'aria-setsize': setSize,
      });
      const width = infos[index].eventLayerWidth;
      // Covers the whole cell, with all lines of its label, so that the gaps between marker and
      // text react to the pointer as well.
      group.append('rect', { fill: 'transparent', width, height: line * eachRowHeight });
    });

    // Later nodes are painted over earlier ones, so markers and labels follow the rectangle.
    legend._createShapeItems(groups, domain, infos);
    groups.forEach((group, index) => {
      this._drawLabel(group, items[index], domain, infos[index]);
    });
  }

  private _drawLabel(
    group: Selection,
    item: DomainItem,
    domain: ContentDomain,
    info: ItemInfo,
  ): void {
    const legend = this._legend;
    const isRTL = legend._isRTL();
    // What the marker takes at the right end of a mirrored item. If that is 30 of an item of 120,
    // the label has 90, starting from 0.
    const marker = OFFSET + legend._getMarkerWidth() + domain.markerMarginRight;
    const text = group.append('text', {
      transform: `translate(${isRTL ? 0 : domain.textX}, ${domain.textY})`,
    });

    legend._drawText(text, [item.text].flat().join(''), {
      font: legend._labelFont,
      width: isRTL ? info.eventLayerWidth - marker : info.expectedWidth,
      lines: item.line,
      lineHeight: domain.eachRowHeight,
    });
  }

  /** They stand for the items that are left out, and are no item themselves. */
  private _drawDots(parent: Selection, domain: ContentDomain): void {
    const legend = this._legend;
    const { overflowAt: at, ellipsisItemWidth, textHeight } = domain;

    // The parent outlives a draw, so the old dots would stay if no items are left out any more.
    parent.child('v-legend-overflow')?.remove();
    if (at) {
      const isAtRight = legend._isRTL() && !legend.isHorizontal();
      const x = isAtRight ? domain.extent - OFFSET - ellipsisItemWidth : at.x;
      // The y of a text is its baseline, so most of the text height is added: 17 for a height of
      // 20.
      const y = at.y + (legend.isHorizontal() ? domain.textY : 0) + 0.85 * textHeight;
      const anchor = legend._runtime.envManager().textAnchor();
      parent
        .append('text', { class: 'v-legend-overflow', 'text-anchor': anchor, x, y })
        .text('...');
    }
  }

  /** Between the items of rules and those of series. */
  private _drawSplitLine(parent: Selection, domain: ContentDomain): void {
    const { _intervalIndex: index, _intervalLen: gap } = domain;
    // No line is drawn without a gap, or if no item follows it.
    const next = index >= 0 && gap > 0 ? domain.items[index + 1] : undefined;

    parent.child('v-split-lines')?.remove();
    if (!next) {
      return;
    }
    const isMirrored = next.pos.x < domain.items[index].pos.x;
    // When mirrored, the next item lies to the left and the gap begins at its right edge. With a
    // gap of 10, a next item at 100 puts the line at 90; mirrored, one at 40 that is 50 wide puts
    // it at 100.
    const x = isMirrored ? next.pos.x + next.itemWidth + gap : next.pos.x - gap;
    // The middle of the gap: 55 for a next item at 60 and a gap of 10.
    const y = next.pos.y - gap / 2;
    const ends = this._legend.isHorizontal()
      ? { x1: x, y1: 0, x2: x, y2: domain.eachRowHeight }
      : { x1: 0, y1: y, x2: domain.extent, y2: y };

    parent.append('g', { class: 'v-split-lines' }).append('line', {
      stroke: '#d8d8d8',
      'stroke-width': 1,
      'shape-rendering': 'crispEdges',
      ...ends,
    });
  }

  /** The legend gives back the width that it does not use, so that its group can centre it. */
  private _narrow(parent: Selection, domain: ContentDomain): void {
    const legend = this._legend;
    // The space after the last item separates it from nothing and can be given back, but not when
    // the dots follow.
    const lastGap = domain.overflowAt ? 0 : domain.paddingWidth - domain.markerMarginRight;
    // The title's width counts only if the body stands below it.
    const title = legend._pos.y > 0 ? (legend._titleText?.maxWidth ?? 0) : 0;

    // After a draw that needed 180, one that needs 150 keeps 180. The width available now is still
    // the upper limit.
    this._widestWidth = Math.max(this._widestWidth, domain.extent - lastGap, title);
    legend.width(Math.min(this._widestWidth, domain.width));
    if (legend._isRTL()) {
      // The title was placed for the full width. If 180 of 300 remain, it moves by -120 to stay at
      // the right edge.
      parent.child('viz-legend-title')?.translate(legend.width() - domain.width, 0);
    }
  }
}

export default LegendBody;
