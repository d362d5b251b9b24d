/*
 * Works out the boxes of all cells before drawing, then draws each cell and, where wanted, a name
 * inside it. `_preRender` fills the boxes, the name settings and the common part of the name
 * requests, so it has to run before `_getPosition` and `_drawDataPoint` use them. `_drawDataPoint`
 * extends the node from the base with the name, centres it, and leaves its lower edge in the
 * point's data. Whether there is a second category decides the layout and whether the settings
 * alone can make names show.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Box } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import HeatMapDataLabels from '../datalabels/HeatMapDataLabels.ts';
import BarRenderer from '../renderers/BarRenderer.ts';
import LabelRenderer, { type CellNameRequest } from '../renderers/HeatMapDimensionLabelRenderer.ts';
import CellNames, { type NameSettings } from '../util/CellNames.ts';
import BasePlot from './BasePlot.ts';
import layOutCells from './heatmap/layOutCells.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { DataPointRenderer, PointContext, PointNode, WrapperConfig } from './types.ts';

/**
 * A coloured cell for each data point: in the grid of two categories, which the axes name, or for one
 * category in rows of cells that carry their names.
 */
export class HeatMapPlot extends BasePlot {
  override _dataPointRenderer: DataPointRenderer = BarRenderer;
  private _cells: Box[] = [];
  private _names: NameSettings<CellNameRequest> = {};
  /** What the requests for the names of one drawing have in common. */
  private _shared!: Omit<CellNameRequest, 'ctx' | 'text' | 'dpSize' | 'background'>;

  override destroy(): void {
    super.destroy();
    this._names.destroy?.();
    this._names = {};
    this._cells = [];
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels {
    return new HeatMapDataLabels(runtime, { name });
  }

  override _preRender(): void {
    const properties = this._properties;

    this._cells = this._calculatePreferredLayout();
    this._names = properties.get('dimensionLabel');
    this._shared = {
      styles: this._names.style ?? {},
      dataLabelVisible: properties.get('dataLabel.visible'),
      dataLabelColor: properties.get('dataLabel.style.color'),
      colorRange: properties.get('dataLabel.style.colorRange'),
      ellipsisText: [],
      ellipsisOptions: { reverseDots: this._runtime.envManager().reverseDots() },
    };
  }

  _calculatePreferredLayout(): Box[] {
    // The border goes into the layout as a width of 1 or 0; a missing axis counts as no columns or
    // no rows.
    const border = this._properties.get('border.visible') ? 1 : 0;
    const columns = this._data?.categoryAxis?.rowArray.length ?? 0;
    const rows = this._data?.categoryAxis2?.rowArray.length ?? 0;

    return this._isOnlyOneCategory()
      ? layOutCells.ofOneCategory(columns, this._size, border)
      : layOutCells.ofTwoCategories(columns, rows, this._size, border);
  }

  override _getPosition(_seriesIndex: number, itemIndex: number): Box | null {
    // Cells are listed by item alone, so the series index plays no part. An item beyond the layout
    // has no position.
    return this._cells[itemIndex] ?? null;
  }

  override _getMarkBox(position: Box): Box {
    // The mark fills its whole cell.
    return position;
  }

  override _buildConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
  ): WrapperConfig {
    return { ...super._buildConfig(raw, position, context), twoDirection: true };
  }

  override _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    const node = super._drawDataPoint(renderer, point);
    // When the base draws no node, no name is asked for either.
    const label = node && this._drawDimensionLabel(point);

    if (label) {
      node.appendChild(label.node);
      this._centre(label, point);
    }
    return node;
  }

  /** A rule for the cell goes before the settings. */
  private _drawDimensionLabel(point: DataPointInfo): Selection | null {
    const { graphic, ctx } = point.getConfig()!;
    const { renderer, visible } = this._names;
    // Answers undefined when neither a rule nor another style concerns the property. Since `??`
    // passes over only null and undefined, a rule that answers false also beats the settings.
    const byRule = (name: 'dimensionLabel' | 'dataLabel') =>
      this._semanticMgr.hasRuleForProp(name) || this._semanticMgr.othersStyleHas(name)
        ? CellNames.showsBy(this._semanticMgr.analyzeDataPointForProperty(ctx, name)?.[name])
        : undefined;
    const isShown = byRule('dimensionLabel') ?? (visible && this._isOnlyOneCategory());

    // A custom renderer is asked even when the name is not to show, and may still supply a node.
    if (!isShown && !renderer) {
      return null;
    }
    // The common part is spread first, so that the visibility given by a rule can replace the
    // common one below.
    const request: CellNameRequest = {
      ...this._shared,
      ctx,
      text: this._nameOf(point.getRawData()),
      dpSize: { width: graphic.width, height: graphic.height },
      background: graphic.fill,
      dataLabelVisible: byRule('dataLabel') ?? this._shared.dataLabelVisible,
    };
    // The custom renderer also receives the built-in one, to which it can delegate. If it answers
    // nothing, the built-in one steps in, but only for a name that is to show.
    const node = renderer?.(request, LabelRenderer) || (isShown && LabelRenderer.renderer(request));
    return node ? new Selection(node).datum(ctx) : null;
  }

  private _nameOf({ categoryAxis = [] }: SeriesItem): string {
    const fields = this._data?.categoryAxis?.metaData;

    // Hidden levels are left out and an empty member reads as "null". Each piece brings its own
    // separator, so the slice removes the last slash; with no level left the result is an empty
    // string.
    return categoryAxis
      .filter((_, level) => !fields?.[level]?.hidden)
      .map((member) => (member ? `${DataUtils.getLabelText(member)} / ` : 'null /'))
      .join('')
      .slice(0, -2);
  }

  /** The data label is told where the name ends, so that it can stand beneath. */
  private _centre(label: Selection, point: DataPointInfo): void {
    const { width, height } = point.getPosition()!;
    // The size is read back from the label because a custom renderer may have chosen another than
    // the common style; 12px stands in when it set none.
    const style = { ...this._shared.styles, fontSize: label.attr('font-size') ?? '12px' };

    label.attrs({
      class: 'v-dimensionlabel v-heatmapdimensionlabel',
      'fill-opacity': 1,
      'text-anchor': 'middle',
      x: NumberUtils.round(width / 2),
      y: NumberUtils.round(AxisText.baseline(height / 2, style)),
    });
    if (label.text()) {
      // Half the cell plus half the text: a cell 40 high with text 14 high gives 27. A label
      // without text leaves the field untouched.
      point.getData()!.nameBottom = (height + AxisText.measure('', style).height) / 2;
    }
  }

  private _isOnlyOneCategory(): boolean {
    // A second axis that is missing and one without fields are treated alike.
    return !this._data?.categoryAxis2?.metaData.length;
  }
}

export default HeatMapPlot;
