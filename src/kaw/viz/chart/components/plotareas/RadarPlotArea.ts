/*
 * Lays out a radar and the value axis that lies over it. The two depend on each other: the title
 * of the axis narrows the plot, the plot's radius decides the scale, and the scale decides how
 * wide the axis labels are. layout therefore measures the axis roughly, takes the radius from the
 * plot, sets the scale for it and measures again. The boxes of the value labels then go to the
 * plot before its geometry is asked for a second time.
 */
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import calcScale from '../../scales/calcScale.ts';
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';
import type { ChartData } from '../../views/ChartData.ts';
import RadarValueAxis from '../axis/RadarValueAxis.ts';
import XYContainer from '../container/XYContainer.ts';
import type { Box, LayoutResult } from '../contracts.ts';
import RadarPlot from '../plots/RadarPlot.ts';
import type RadarGeometry from '../plots/radar/RadarGeometry.ts';
import createPlot from './createPlot.ts';
import type { PlotAreaOptions } from './XYPlotArea.ts';

/**
 * A radar with its value axis. The axis lies over the plot: its labels stand along the upright
 * branch, and its title to the left of all that the radar covers.
 */
export class RadarPlotArea extends XYContainer<ChartData, PlotAreaOptions> {
  /**
   * Field initialisers run right after the super call, so the base constructor has to set _options
   * and _runtime, and both children exist when they are registered below.
   */
  readonly _plot = createPlot(this._options.renderType, RadarPlot, this._runtime);
  readonly _valueAxis = new RadarValueAxis(this._runtime, { name: 'valueAxis' });

  constructor(runtime: Runtime, options: PlotAreaOptions) {
    super(runtime, options);
    this.setChild('plot', this._plot, { position: 'center' });
    this.setChild('valueAxis', this._valueAxis, { position: 'left' });
  }

  override setData(data: ChartData): this {
    super.setData(data);
    // No radius is known yet, so the shortest permitted length gives a provisional scale with
    // which the axis can be measured.
    this._setScaleFor(0);
    return this;
  }

  override layout(): LayoutResult {
    const { width, height } = this._size;
    const axis = this._valueAxis;
    const labelHeight = axis._body.getLabelHeight();

    const rough = axis.getPreferredSize({ width: width / 2, height: height / 2 });
    // What the axis needs besides its body is the width of the title, which is kept free to the
    // left of the plot.
    const title = rough.width - rough.bodySize;
    // without the names of the branches, the topmost value would reach over the plot
    const top = this._properties.get('plotArea.polarAxis.label.visible') ? 0 : labelHeight / 2;
    const plot = { x: title, y: top, width: width - title, height: height - top };
    const geometry = this._plot.geometryFor(plot);
    const { center, radius } = geometry;

    // This has to come before the next measurement, because the width of the labels depends on the
    // ticks of the new scale.
    this._setScaleFor(radius);
    const { bodySize } = axis.getPreferredSize({ width: width / 2, height: radius });
    this._plot._valueLabelBoxes = this._labelBoxes(geometry, bodySize, labelHeight);

    const { labels } = this._plot.geometryFor(plot);
    // This is the leftmost point of the radar, the axis body and the branch labels, counted from
    // the plot's left edge. As the plot starts one title width in, the same number is where the
    // title begins: with a title of 20 and a point at 30, the title runs from 30 to 50, just up to
    // that point.
    const covered = Math.min(center.x - Math.max(radius, bodySize), ...labels.map(({ x }) => x));
    const x = Math.max(covered, 0);
    // the axis has no ticks, so its labels move up to the branch
    const right = title + center.x + metrics.AXIS.TICK_LENGTH;
    // The box ends at the centre of the radar and is one radius high, so the axis runs along the
    // upright branch.
    const valueAxis = { x, y: top + center.y - radius, width: right - x, height: radius };

    this._layoutResult = NumberUtils.preciseObject({ plot, valueAxis });
    this._postLayout(this._layoutResult);
    return this._layoutResult;
  }

  /** The rings are as many as suit the radar's diameter. */
  private _setScaleFor(radius: number): void {
    const data = this._data;
    const source = data?.valueAxis;

    if (data && source) {
      const length = Math.max(2 * radius, metrics.PLOT.FEWEST_STEPS.length);
      // Each call starts from the scale in _data, not from the result of an earlier call, so
      // repeated layouts do not build on each other.
      const valueAxis = { ...source, ...calcScale(source.scale, [0, length]) };

      this._valueAxis.setData(valueAxis);
      this._plot.setData({ ...data, valueAxis });
    }
  }

  private _labelBoxes({ center, radius }: RadarGeometry, bodySize: number, height: number): Box[] {
    const scale = this._plot.getData()?.valueAxis?.scale;
    const { TICK_LENGTH, LABEL_GAP } = metrics.AXIS;
    const width = bodySize - TICK_LENGTH - LABEL_GAP;

    // The scale answers shares of the radius: with a centre at 120, a radius of 100 and labels 12
    // high, a tick at 0.5 gets its top at 64. Without a scale or any label width there are no
    // boxes.
    return (scale && width > 0 ? ValueScaleUtil.getTicks(scale) : []).map((tick) => ({
      x: center.x - LABEL_GAP - width,
      y: center.y - scale!.scale(tick) * radius - height / 2,
      width,
      height,
    }));
  }
}

export default RadarPlotArea;
