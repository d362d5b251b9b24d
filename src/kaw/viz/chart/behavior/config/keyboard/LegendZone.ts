/*
 * Lets the keyboard focus walk the legend: items are found by id, the focused one is kept in the
 * service's statuses, and the legend's cells are handed over for navigation. An item is revealed
 * before it is found, because revealing may load further items and then scrolls the legend by just
 * the part that overhangs its bounds.
 */
import Geometry from '../../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import UADetector from '../../../../framework/common/util/UADetector.ts';
import type { Cell, ElementId, NavigatorOptions } from '../../../components/accessibility/types.ts';
import type { Box } from '../../../components/contracts.ts';
import type ColorLegend from '../../../components/legend/ColorLegend.ts';
import MBCLegend from '../../../components/legend/MBCLegend.ts';
import ChartConstants from '../../../components/util/ChartConstants.ts';
import FocusZone, { type FoundId } from './FocusZone.ts';
import Zones from './Zones.ts';

/** The items of the colour legend, or the ranges of a measure's colours. */
export class LegendZone extends FocusZone {
  readonly number = Zones.LEGEND;

  hasElements(): boolean {
    return this._items().length > 0;
  }

  find(id: ElementId): Element | undefined {
    return this._items().find((item) => DataGraphics.getContext<Cell>(item)?.id === Number(id));
  }

  focusedId(): FoundId {
    return this._service.getStatus('hoveredLegendLabelId');
  }

  remember(element: Element, id: ElementId): void {
    this._service
      .setStatus('keyArrowHoveredLegendLabel', element)
      .setStatus('hoveredLegendLabelId', id);
  }

  override reveal(id: ElementId): void {
    const legend = this._legend();
    if (!legend?.getScrollbar()) {
      return;
    }
    if (!this.find(id)) {
      // The item is looked up again after loading; if it is still not there, no shift results and
      // nothing scrolls.
      legend.loadMore();
    }

    const item = this.find(id);
    const [bound] = this._service.getNodes(
      this._service.NodeType.LEGEND_BODY_BOUND_SELECTION,
      false,
    );
    const axis = legend.isHorizontal() ? 'x' : 'y';
    const shift = item && bound && overhangOf(Geometry.boxOf(item), Geometry.boxOf(bound), axis);

    if (shift) {
      // Both boxes are measured in the window, so the shift is divided by the chart's scale before
      // scrolling: 20 pixels at a ratio of 2 scroll by 10.
      legend.scroll(shift / this._service.getTransformScaleRatio()[axis]);
    }
  }

  protected _describeNavigator(): [string, NavigatorOptions] {
    const legend = this._legend();
    const { MBCLEGEND_NAVIGATOR, COLORLEGEND_NAVIGATOR } = ChartConstants;

    return [
      legend instanceof MBCLegend ? MBCLEGEND_NAVIGATOR : COLORLEGEND_NAVIGATOR,
      { cells: legend?._getItemCells() },
    ];
  }

  private _items(): Element[] {
    const items = this._legend()?.getParent()?.selectAll('.v-legend-item, .v-mbc-legend-item');
    return items?.map(({ node }) => node) ?? [];
  }

  private _legend(): ColorLegend | undefined {
    return this._service.getModule('legendGroup.legend');
  }
}

/** Negative at the start. Some browsers measure less exactly. */
function overhangOf(item: Box, bound: Box, axis: 'x' | 'y'): number | undefined {
  const side = axis === 'x' ? 'width' : 'height';
  const tolerance = UADetector.isIE() || UADetector.isFirefox() ? 2 : 0;
  // For a bound from 100 to 300, an item from 280 to 320 gives 180 + 40 - 200 = 20, and one from
  // 90 to 130 gives -10. The end is tested first, so an item that overhangs both sides is aligned
  // by its end.
  const before = item[axis] - bound[axis];
  const beyond = before + item[side] - bound[side];

  if (beyond > tolerance) {
    return beyond;
  }
  return before < -tolerance ? before : undefined;
}

export default LegendZone;
