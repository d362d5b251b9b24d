/*
 * Places values on the spokes of a web and draws the result as layers of SVG groups. Parsing fills
 * the series and the categories, and drawing has to come after it, since the web, the value scale
 * and the lines are built from those two fields. One scale serves the rings, the value axis and
 * the markers, which keeps them in step. Selecting markers needs no new drawing of the lines:
 * their opacity is changed in place, judged by the state the markers are in.
 */
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ContinuousScale, Interval } from '../svg/continuousScale.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import scale from '../svg/scale.ts';
import type Transition from '../svg/Transition.ts';
import ignite from '../util/ignite.ts';
import Scaler from '../util/Scaler.ts';
import type { AxisModule } from './axis/contract.ts';
import valueTicks from './axis/valueTicks.ts';
import type { ModuleContext, ResolvedModuleManifest } from './contract.ts';
import BasePlot, { type RenderOptions } from './plot/BasePlot.ts';
import drawMarkers, { type Marker } from './plot/drawMarkers.ts';
import markStates from './plot/markStates.ts';
import TextPen from './plot/TextPen.ts';
import type { DataRange } from './plot/ValueAxis.ts';
import RadarWeb from './radar/RadarWeb.ts';
import radarPoints, { type RadarCategory, type RadarPoint } from './radar/radarPoints.ts';
import valueRange from './radar/valueRange.ts';

const MARKER_SIZE = { least: 4, usual: 6, most: 32 };
/**
 * Handed to the scaler as a rough number of ticks; the rings drawn are those that `valueTicks`
 * answers.
 */
const RINGS = 4;
const DURATION = 1000;
/**
 * The opacity of lines whose series has no selected marker while another one has.
 */
const GRAY = 0.4;
/** Of a surface, through which those below show. */
const SURFACE_OPACITY = 0.3;

/** A web with a spoke for each category, and around its centre a closed line for each series. */
export class Radar extends BasePlot {
  /**
   * One list for each series, with points that have no value still in it. They are left out only
   * when markers are made.
   */
  private _series: RadarPoint[][] = [];
  private _categories: RadarCategory[] = [];
  /** One that a container has for several radars together. */
  private _sharedRange: Interval | null = null;
  private readonly _valueAxis: AxisModule;
  private readonly _labelPen = new TextPen(this._styleManager, 'v-polar-axis-label');
  private readonly _titlePen = new TextPen(this._styleManager, 'v-polar-axis-title');

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    this._valueAxis = ignite<AxisModule>('kaw.viz.modules.axis', context, 'v-valueaxis');
  }

  override properties(values?: PropertyTree | null): unknown {
    const result = super.properties(values);
    const { marker } = this._props;

    // The negated test also catches a size that is missing or not a number, since comparisons with
    // those are false. 4 and 32 stay as they are, while 3 or 40 becomes 6. Reading the properties
    // without an argument corrects nothing.
    if (
      values !== undefined &&
      !(marker.size >= MARKER_SIZE.least && marker.size <= MARKER_SIZE.most)
    ) {
      marker.size = MARKER_SIZE.usual;
    }
    return result;
  }

  parseData(): void {
    const series = radarPoints.read(this._data!);
    const categories = radarPoints.categories(this._data!);

    // Has to run before the fields are overwritten, as it compares the new counts with the old
    // ones. A flag that is already set stays set, even if the counts are equal.
    this._dataStructureChange ||=
      series.length !== this._series.length || categories.length !== this._categories.length;
    this._dataValueChange = true;
    this._series = series;
    this._categories = categories;
  }

  /** Everything follows from the size. */
  makeScales(): void {}

  /** Without an argument it is that of the radar's own values. */
  primaryDataRange(range?: DataRange | null): unknown {
    // The answer leaves a shared range out of account, so a container can ask each radar for its
    // own values even after it has set one. Null removes the shared range, and the next drawing
    // uses the radar's own again.
    if (range === undefined) {
      const [min, max] = this._ownRange();
      return { min, max };
    }
    this._sharedRange = range && [Number(range.min), Number(range.max)];
    return this;
  }

  draw(options: RenderOptions): Transition[] {
    const [top, bottom] = this._drawTitles();
    const size = { width: this._width!, height: this._height! - top - bottom };
    const texts = this._categories.map(({ text }) => text);
    const web = new RadarWeb(size, texts, this._labelPen);
    // The origin of this group is the centre of the web, and all layers in it count from there.
    // With a height of 400 and only an upper title of 20, the web has 380 pixels and its centre
    // lies at 20 + 190 = 210.
    const group = layer(this._datashapesgroup!, 'v-spiderweb').attr(
      'transform',
      `translate(${size.width / 2},${top + size.height / 2})`,
    );
    // The range runs backwards because y grows downwards: the lowest value is at the radius, the
    // highest at 0. The distance from the centre is therefore the radius minus the scaled value.
    // With a radius of 100 and a domain from 0 to 50, the value 20 scales to 60 and lies 40 from
    // the centre.
    const values = scale
      .linear()
      .domain(this._sharedRange ?? this._ownRange())
      .range([web.radius, 0]);

    Scaler.getRoughTickNum(values, RINGS);
    // SVG paints later siblings on top, so the order in which the layers are first made puts the
    // grid at the bottom, and lines and markers above the axis.
    this._drawGrid(layer(group, 'v-polar-grid'), web, values);
    this._drawLabels(layer(group, 'v-polar-axis'), web);
    this._drawValueAxis(layer(group, 'v-valueaxis'), values);
    return this._drawSeries(group, web, values, this.isAnimated(options));
  }

  fillOf(fillColor: string, graphType = this.shapePalette()[0]): string {
    const { drawingEffect } = this._props;
    return this._effectManager.register({
      drawingEffect,
      fillColor,
      direction: 'vertical',
      graphType,
    });
  }

  override get overhang(): number {
    // A marker on the outermost ring has its middle on the web's edge, so half of it reaches
    // beyond; a size of 6 gives 4.
    return this._props.marker.size / 2 + 1;
  }

  colorPalette(): string[] {
    return this._props.colorPalette;
  }

  shapePalette(): string[] {
    return this._props.shapePalette;
  }

  // The lines of series with selected markers stay bright

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    // The lines are judged by the classes of the marks, so the base class has to change those
    // first.
    super.highlight(nodes, isHover);
    this._showSelected();
  }

  override unhighlight(...given: Parameters<BasePlot['unhighlight']>): void {
    super.unhighlight(...given);
    this._showSelected();
  }

  override clear(isGray = false): void {
    super.clear(isGray);
    this._lines()?.attr('opacity', isGray ? GRAY : null);
  }

  override destroy(): void {
    this._valueAxis.destroy();
    super.destroy();
  }

  private _ownRange(): Interval {
    // Missing values drop out here, while zeros count.
    const values = this._series.flat().flatMap(({ val }) => val ?? []);
    return valueRange(values, this._props.valueAxis?.scale);
  }

  private _lines(): NodeSelection | undefined {
    return this._datashapesgroup?.selectAll('.v-dataline');
  }

  private _showSelected(): void {
    const selected = new Set(
      this.marks()
        .filter(markStates.isSelected)
        .map((node) => DataGraphics.getContext<RadarPoint>(node)!.series),
    );
    // Compares a line's position among the lines with the series number in the points. The two
    // match only as long as every series has a line, even one without values. If nothing is
    // selected, the attribute goes and all lines are fully opaque again.
    this._lines()?.attr('opacity', (_points, series) =>
      selected.size > 0 && !selected.has(series) ? GRAY : null,
    );
  }

  /** That of the values above the web, where their axis ends, and that of the categories below it. */
  private _drawTitles(): [top: number, bottom: number] {
    const { valueAxis, polarAxis } = this._props;
    const lineHeight = this._titlePen.lineHeight;
    const titles = [
      { ...valueAxis.title, middle: lineHeight / 2 },
      { ...polarAxis.title, middle: this._height! - lineHeight / 2 },
    ];

    // A hidden title keeps its text element and gets an empty string, which erases what an earlier
    // drawing wrote. It takes no height from the web.
    this._datashapesgroup!.selectAll(':scope > text')
      .join('text', titles, { 'text-anchor': 'middle' })
      .attr('x', this._width! / 2)
      .attr('y', ({ middle }) => this._titlePen.baseline(middle))
      .each(({ visible, text }, _index, _group, node) =>
        this._titlePen.write(node, visible ? text : '', this._width!),
      );
    const [top, bottom] = titles.map(({ visible }) => (visible ? lineHeight : 0));
    return [top, bottom];
  }

  private _drawGrid(group: NodeSelection, web: RadarWeb, values: ContinuousScale): void {
    // Rings and spokes are both finished path strings, so a single join can draw them.
    const rings = valueTicks(values, {}).map(({ value }) => web.ring(web.radius - values(value)));
    const spokes = this._categories.map((_, spoke) => {
      const { x, y } = web.at(spoke, web.radius);
      return `M0,0L${x},${y}`;
    });

    group
      .selectAll('path')
      .join('path', [...rings, ...spokes], { fill: 'none' })
      .attr('stroke', this._effectManager.register({ fillColor: this._props.polarGrid.color }))
      .attr('d', (path) => path);
  }

  private _drawLabels(group: NodeSelection, web: RadarWeb): void {
    group
      .selectAll('text')
      .join('text', [...web.labels], { class: 'v-axis-item', 'text-anchor': 'middle' })
      .attr('x', ([, { x }]) => x)
      .attr('y', ([, { y }]) => this._labelPen.baseline(y))
      .each(([spoke, { width }], _index, _group, node) => {
        // The entry carries the number of its spoke, and the category is looked up by that, not by
        // the position in the list of labels.
        const { text, path } = this._categories[spoke];
        this._labelPen.write(node, text, width);
        Object.assign(node, { labelContexts: [{ path }] });
      });
  }

  /** It stands on the first spoke. */
  private _drawValueAxis(group: NodeSelection, values: ContinuousScale): void {
    const { label, scale: range } = this._props.valueAxis;
    const [height] = values.range();

    const axis = this._valueAxis;

    axis.properties({
      scale: range,
      label: { ...label, formatString: this._patternOf(label?.formatString) },
      gridline: { visible: false },
    });
    // The scale and the sizes have to be set before the preferred size is asked for, because the
    // width found there both sizes the axis and moves it. The shift puts its lower right corner at
    // the centre and its top one radius higher.
    axis.scale(values);
    axis.space(this._width!);
    axis.plotSize({ width: 0, height });
    const { width } = axis.getPreferredSize();

    axis.width(width);
    axis.height(height);
    group.attr('transform', `translate(${-width},${-height})`).call(axis);
  }

  /** Of several patterns that of the first data point's measure; measures beyond the last share that. */
  private _patternOf(patterns: unknown): unknown {
    if (!Array.isArray(patterns)) {
      return patterns;
    }
    // Without any points the first pattern of the first group is taken. With two patterns in a
    // group, a measure index of 3 gives the second one.
    const { mg = 0, mi = 0 } = this._series[0]?.[0]?.ctx.path ?? {};
    const ofGroup = patterns[Number(mg)];
    return ofGroup?.[Math.min(Number(mi), ofGroup.length - 1)];
  }

  /** Lines and markers come out of the centre. */
  private _drawSeries(
    group: NodeSelection,
    web: RadarWeb,
    values: ContinuousScale,
    isAnimated: boolean,
  ): Transition[] {
    // Making the markers also gives the points their colours, which the lines read below, so this
    // has to come first. A missing value has no marker, and the line joins its neighbours
    // directly.
    const series = this._series.map((points) =>
      points.flatMap((point) => (point.val === null ? [] : this._markerOf(point, web, values))),
    );
    const isNew = this.isNewDrawing();
    const isSurface = this._props.surface.fill.visible;
    const lineColor = ([marker]: Marker<RadarPoint>[]) =>
      this._effectManager.register({ fillColor: marker?.point.color ?? 'none' });
    const lines = layer(group, 'v-lines')
      .selectAll('path')
      .join('path', series, { class: 'v-dataline', 'stroke-linejoin': 'round' })
      .attr('stroke', lineColor)
      .attr('stroke-width', 2)
      .attr('fill', (markers) => (isSurface ? lineColor(markers) : 'none'))
      .attr('fill-opacity', SURFACE_OPACITY);
    const movements = drawMarkers(layer(group, 'v-markers'), series.flat(), {
      // The space keeps keys apart: series 1 with order 12 and series 11 with order 2 would
      // otherwise both be "112".
      key: ({ series: place, order }) => `${place} ${order}`,
      look: this.markLook,
      isNew,
      ...(isAnimated && { duration: DURATION, origin: { x: 0, y: 0 } }),
    });

    if (!isAnimated) {
      lines.attr('d', pathOf);
      return movements;
    }
    if (isNew) {
      // A new line starts with all its points in the centre, as many as it will have at the end,
      // so that each number in the path has a counterpart to move to. Lines that exist already
      // start from their present shape.
      lines.attr('d', (markers) => pathOf(markers.map(() => ({ x: 0, y: 0 }))));
    }
    return [...movements, lines.transition().duration(DURATION).attr('d', pathOf)];
  }

  /** Values beyond the range lie at its ends. */
  private _markerOf(point: RadarPoint, web: RadarWeb, values: ContinuousScale): Marker<RadarPoint> {
    // The point must have a value; the caller has sorted out the others. Colour and shape are also
    // written into the point itself, and palettes start over: index 7 in a palette of five takes
    // the entry at 2.
    const [min, max] = values.domain();
    const distance = web.radius - values(Math.min(Math.max(point.val!, min), max));
    const [colors, shapes] = [this.colorPalette(), this.shapePalette()];
    const { size } = this._props.marker;

    point.color = colors[point.colorIndex % colors.length];
    point.shape = shapes[point.shapeIndex % shapes.length];
    return {
      ...web.at(point.order, distance),
      point,
      shape: point.shape,
      width: size,
      height: size,
      fill: this.fillOf(point.color, point.shape),
    };
  }
}

/** A part of the drawing, which is made when it is missing. */
function layer(parent: NodeSelection, name: string): NodeSelection {
  // Only direct children count, so a group of the same name deeper down is left alone.
  return parent.selectAll(`:scope > .${name}`).join('g', [null], { class: name });
}

/** Nothing joins a series without values. */
function pathOf(places: readonly { x: number; y: number }[]): string | null {
  // Null removes the attribute. Places at 0,-10 and 10,0 give "M0,-10L10,0Z", where the Z leads
  // back to the first place.
  return places.length > 0 ? `M${places.map(({ x, y }) => `${x},${y}`).join('L')}Z` : null;
}

export default Radar;
