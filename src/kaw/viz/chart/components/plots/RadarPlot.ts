/*
 * Draws series as nets over branches that radiate from one centre, with an angle for each
 * category. Before the points are placed, the plot size, category names and label boxes are turned
 * into one geometry, which positions, gridlines, branches and data labels then share. The look of
 * the markers is settled in the same step and copied into the config of each point. An axis title
 * may take a strip at the bottom, and the geometry then gets only the height above it.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import ValueScale from '../../scales/ValueScale.ts';
import AxisTitle from '../axis/sub/AxisTitle.ts';
import type { Box, Size } from '../contracts.ts';
import RadarDataLabels from '../datalabels/RadarDataLabels.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import GridlineRenderer from '../renderers/GridlineRenderer.ts';
import PathRenderer from '../renderers/PathRenderer.ts';
import SeriesRenderer from '../renderers/SeriesRenderer.ts';
import BasePlot from './BasePlot.ts';
import MarkerSettings from './line/MarkerSettings.ts';
import Branches, { type PolarAxisSettings } from './radar/Branches.ts';
import drawNet from './radar/drawNet.ts';
import RadarGeometry from './radar/RadarGeometry.ts';
import type { ConfigOptions, PointContext, WrapperConfig } from './types.ts';

/** A branch for each category around one centre, and for each series a net through its values. */
export class RadarPlot extends BasePlot {
  /**
   * This only narrows the type. Without "declare", the field could be set to undefined once the
   * base constructor has returned, and a value stored there would be lost.
   */
  declare _dataLabels: RadarDataLabels | null;
  override _dataPointRenderer = PathRenderer;
  override _notNeedClippath = true;
  /** What the labels of the value axis cover, from the centre outwards; the plot area tells it. */
  _valueLabelBoxes: Box[] = [];
  /**
   * Holds no category names until _preRender replaces it, so that the status getter has something
   * to read before the first drawing.
   */
  private _geometry = new RadarGeometry(this._size, []);
  private _marker = { size: 0, shape: '', d: '', opacity: 1 };
  private readonly _axisTitle = new AxisTitle(this._runtime, { name: 'plotArea.polarAxis' });

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    const marks = runtime.markManager();

    marks.setMode('dual');
    marks.lock();
    marks.setShape(MarkerSettings.shapeOf(this._properties));
    this._semanticMgr.setUseSemanticPattern(true);
    this._axisTitle.setPosition('bottom');
    runtime.statusManager().add('polarAxisLabelRenderInfo', {
      serializable: false,
      // Reads the field at each call, because _preRender replaces the whole geometry. Labels
      // stored here directly would stay those of the empty first one.
      get: () => this._geometry.labels,
    });
  }

  /** Where branches and labels lie in a plot of this size. It does not depend on the values. */
  geometryFor({ width, height }: Size): RadarGeometry {
    const { visible, label } = this._properties.get<PolarAxisSettings>('polarAxis');

    // The title strip is taken off first: a height of 400 with a title of 30 leaves 370. Hidden
    // labels pass no style, and of the value labels only the last box counts, which is undefined
    // while the list is empty.
    return new RadarGeometry(
      { width, height: height - this._titleHeight(height) },
      Branches.namesOf(this._data?.categoryAxis),
      visible && label.visible ? label.style : undefined,
      this._valueLabelBoxes.at(-1),
    );
  }

  override render(selection: Selection): void {
    const { width, height } = this._realSize;
    // Measured from the same full height as in geometryFor, so the title fits exactly into the
    // strip that the geometry leaves free.
    const titleHeight = this._titleHeight(height);

    super.render(selection);
    if (titleHeight > 0) {
      const holder = selection.append('g', { class: 'v-m-polarAxis' });
      this._axisTitle.setSize({ width, height: titleHeight }).setTitleHiddenItems();
      this._axisTitle.render(holder.translate(0, height - titleHeight));
    }
  }

  override destroy(): void {
    super.destroy();
    this._axisTitle.destroy();
  }

  override _getDataLabels(name: string, runtime: Runtime): RadarDataLabels {
    return new RadarDataLabels(runtime, { name });
  }

  override _getSeriesRenderer(): SeriesRenderer {
    return new SeriesRenderer((group, points, index) => drawNet(this, group, points, index));
  }

  /** A hidden marker is drawn without opacity, so that it can still be selected. */
  override _preRender(): void {
    // Has to come first: the crowding test below needs radius and angles, and _getPosition and
    // _drawGridlines read the field later.
    const { radius, angles } = (this._geometry = this.geometryFor(this._realSize));
    const marker = this._properties.proxy('marker');
    const size = MarkerSettings.sizeOf(this._properties, 'marker');
    const shape = MarkerSettings.shapeOf(this._properties);
    // The circumference is shared out among the categories: a radius of 100 and 20 categories
    // leave about 31 pixels each. Without categories the result is Infinity or NaN, and neither
    // counts as crowded.
    const isCrowded = (2 * Math.PI * radius) / angles.length < metrics.LINE.CROWDED_BELOW;
    const isVisible = marker.get('visible') && !(isCrowded && marker.get('displayMode') === 'auto');
    const d = SVG.generateMarkerPath({ type: shape, rx: size / 2, ry: size / 2 });

    this._marker = { size, shape, d, opacity: isVisible ? 1 : 0 };
  }

  override _drawGridlines(main: Selection): void {
    const { center, angles, radius, labels } = this._geometry;
    const values = this._data?.valueAxis;
    const polarAxis = this._properties.get<PolarAxisSettings>('polarAxis');

    if (values?.scale) {
      // A scale of its own, running from the centre to the rim, leaves the scale of the data with
      // the range from which _getPosition takes shares.
      const scale = new ValueScale(values.scale.getDomain(), [0, radius]);
      const settings = this._properties.get<{ visible: boolean }>('gridline');

      scale.setTickHint(values.tickHint);
      GridlineRenderer.drawRadarGridLine(main, center, angles, scale, settings);
    }
    if (polarAxis.visible) {
      Branches.draw(main, this._geometry, polarAxis, this._runtime.envManager());
    }
    this._dataLabels?.setCenter(center, [...labels, ...this._valueLabelBoxes]);
  }

  /** A value beyond a fixed end of the axis stays at that end, since nothing would cut it off. */
  override _getPosition(_seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    const scale = this._data?.valueAxis?.scale;
    const { angles, radius } = this._geometry;
    if (!scale || NumberUtils.isNoValue(raw.valueAxis) || itemIndex >= angles.length) {
      return null;
    }
    // The scale gives a share of the radius: 0.25 of 120 is 30 pixels, while 1.2 is held at 1 and
    // ends at 120.
    const distance = NumberUtils.valueInRange(scale.scale(raw.valueAxis), [0, 1]) * radius;

    // The height carries the distance from the centre, not a marker size, so _getMarkBox takes the
    // size from _marker instead.
    return { ...this._geometry.pointAt(angles[itemIndex], distance), width: 0, height: distance };
  }

  override _getMarkBox({ x, y }: Box): Box {
    const { size } = this._marker;
    return { x: x - size / 2, y: y - size / 2, width: size, height: size };
  }

  override _isSupportNoFill(): boolean {
    return true;
  }

  /** The markers follow the style of their series, as those in the legend do. */
  override _buildWrapperConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
    options: ConfigOptions = {},
  ): WrapperConfig {
    const seriesStyle = this._styles.ofSeries(options.seriesIndex ?? 0);
    return super._buildWrapperConfig(raw, position, context, { ...options, seriesStyle });
  }

  override _buildConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
  ): WrapperConfig {
    const config = super._buildConfig(raw, position, context);
    // The size stays out of the graphic, since the path in d is already generated at that size.
    const { size, ...look } = this._marker;

    Object.assign(config.graphic, look);
    return config;
  }

  /** 0 where there is no title, or too little would be left above it. */
  private _titleHeight(plotHeight: number): number {
    // A given text wins even when it is empty. Otherwise the visible fields are joined, as in
    // "Country / Year", with the id standing in for an empty name.
    const given = this._properties.get('polarAxis.title.text');
    const fields = this._data?.categoryAxis?.metaData.filter(({ hidden }) => !hidden) ?? [];
    const text = fields.map(({ id, name }) => name || id).join(' / ');

    // The text must be set before the size is asked for. Render relies on this call too, as it
    // sets no text itself.
    this._axisTitle.setData({
      text: typeof given === 'string' ? given : text,
      isCustomized: true,
      items: [],
    });
    const { maxHeight } = this._axisTitle.getPreferredSize();
    return plotHeight - maxHeight >= metrics.RADAR.MIN_HEIGHT_FOR_TITLE ? maxHeight : 0;
  }
}

export default RadarPlot;
