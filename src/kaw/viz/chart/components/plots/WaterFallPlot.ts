/*
 * Draws waterfall bars through the column plot, putting its own label sizes, data labels, value
 * scale handler and fill colours in place of the inherited ones. A showing clears the old link
 * lines, lets the base class draw the bars, then adds a new group of lines. The fill is settled
 * earlier, point by point, in _completeConfig. Subclasses change the joins through
 * _getLinkSegments and the colours through _fillOf.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import WaterFallTypeScale from '../../scales/WaterFallTypeScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Size } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import valueLabelSize from '../datalabels/valueLabelSize.ts';
import WaterfallDataLabels from '../datalabels/WaterfallDataLabels.ts';
import ColumnPlot from './ColumnPlot.ts';
import type AxisHandler from './handlers/AxisHandler.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import ScaleHandler from './ScaleHandler.ts';
import type { PointNode, WrapperConfig } from './types.ts';
import LinkLines, { type LinkSegment } from './waterfall/LinkLines.ts';

/** Bars from one level of a running total to the next, coloured by kind and sign and joined by link lines. */
export class WaterFallPlot extends ColumnPlot {
  /** Links and recaps belong to single bars, however many there are. */
  override isBigDataMode(): boolean {
    return false;
  }

  override getLabelSize(_data: ChartData, value: number, format: unknown): Size {
    return valueLabelSize(value, this._properties.origin, format);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new WaterfallDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  override _getValueScaleHandlers(isHorizontal: boolean): AxisHandler[] {
    return [ScaleHandler.getWaterfallScaleHandler('valueAxis', { isHorizontal })];
  }

  /** The link lines are drawn anew for each showing, over the bars. */
  override _showDataPoints(group: SVGGElement): PointNode[] {
    const { LINK_LINE_GROUP } = Constants.CSS.CLASS;
    const parent = new Selection(group);
    // A group shown a second time still holds the former lines, which would otherwise stay beside
    // the new ones.
    parent.child(LINK_LINE_GROUP)?.remove();

    const nodes = super._showDataPoints(group);
    // SVG paints later siblings on top, so this group must be appended after the base class has
    // drawn.
    this._drawLine(parent.append('g', { class: LINK_LINE_GROUP }));
    return nodes;
  }

  /** Rules go before the colours of the kinds. */
  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    const semantics = this._semanticMgr;
    // The given fill stays where a rule matched this point. It also stays for unmatched points
    // when colour rules exist in override mode.
    if (
      !config.matchSemantic &&
      !(semantics.hasDataPointColorStyle() && semantics.isOverrideMode())
    ) {
      config.graphic.fill = NameColorUtils.convertColor(this._fillOf(point.getRawData(), config));
    }
  }

  _drawLine(group: Selection): void {
    if (this._properties.get('linkline.visible')) {
      LinkLines.draw(this, group, this._getLinkSegments());
    }
  }

  /**
   * Override this to join the bars in another order, as the time waterfall does by their
   * positions.
   */
  protected _getLinkSegments(): LinkSegment[] {
    return LinkLines.overCategories(this);
  }

  protected _fillOf(raw: SeriesItem, { data }: WrapperConfig): string | null | undefined {
    const colors = this._properties.proxy('dataPoint.color');
    // Only the first entry of waterfallType counts. This test comes first, so a total keeps its
    // colour whatever its sign, even with semantic colouring off.
    if (WaterFallTypeScale.kindOf(raw.waterfallType?.[0]) === WaterFallTypeScale.TOTAL) {
      return colors.get<string>('total');
    }
    // Only an explicit false turns semantic colouring off; an absent setting leaves it on.
    if (colors.get('isSemanticColoring') === false) {
      const palette = this._properties.get<string[] | undefined>('colorPalette');
      return data.color ?? palette?.[0] ?? Constants.COLOR.KAWColorSingleAxis[0];
    }
    // A valueAxis of -5 takes the negative colour; 0, null and values that are no number fail the
    // comparison and take the positive one.
    return colors.get<string>(Number(raw.valueAxis) < 0 ? 'negative' : 'positive');
  }
}

export default WaterFallPlot;
