/*
 * Draws one chart as up to two plots, one for the bars and one for the lines, over a single set of
 * scales. A draw splits the data by shape, ends plots that no longer fit, then makes or reuses a
 * plot for each shape that has data and hands it its share, its properties and copies of the
 * scales. The plots last from one draw to the next, so later calls such as highlighting go to
 * those that the last draw left. What a draw waits for is kept too, and is stopped before the next
 * draw or the end of the chart.
 */
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { Interval } from '../svg/continuousScale.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import ignite from '../util/ignite.ts';
import type { ModuleWith } from './contract.ts';
import modules from './Manifest.ts';
import axisSeries from './plot/axisSeries.ts';
import type { Movement, RenderOptions } from './plot/BasePlot.ts';
import directions, { type Direction } from './plot/directions.ts';
import measureShapes, { type MeasureShape } from './plot/measureShapes.ts';
import SeriesPlot from './plot/SeriesPlot.ts';
import seriesColors from './plot/seriesColors.ts';
import ValueAxis from './plot/ValueAxis.ts';
import whenDrawn from './plot/whenDrawn.ts';
import type { FormatRule } from './util/selectionUtil.ts';

type Nodes = Element | readonly Element[];
/** One of the plots of which it is made. */
type ShapePlot = ModuleWith<
  | ('data' | 'properties' | 'parent' | 'size' | 'primaryScale' | 'secondScale' | 'categoryScale')
  | ('highlight' | 'unhighlight' | 'clear' | 'applyFormatConditions' | 'dispatch' | 'destroy')
>;

/** The plots that draw the two shapes, by the direction in which they lie. Lines are above bars. */
const PLOTS = new Map<Direction, Record<MeasureShape, string>>([
  [directions.LYING, { bar: 'kaw.viz.modules.bar', line: 'kaw.viz.modules.horizontalline' }],
  [directions.STANDING, { bar: 'kaw.viz.modules.verticalbar', line: 'kaw.viz.modules.line' }],
]);
/**
 * The order counts: shares are built in it, and SVG paints later elements over earlier ones.
 */
const SHAPES: readonly MeasureShape[] = ['bar', 'line'];

/** Some measures are bars and others lines. It has a plot for each shape, and gives both its own scales. */
export class Combination extends SeriesPlot {
  private _plots = new Map<MeasureShape, ShapePlot>();
  /**
   * The direction for which the kept plots were made. A plot's module depends on it, so a plot
   * can't outlive a change.
   */
  private _drawnDirection: Direction | null = null;
  private _awaited: ReturnType<typeof whenDrawn>[] = [];

  /**
   * The ends come from all series of an axis together, whatever their shape, so bars and lines on
   * one axis can be compared. Both axes get the same headroom, even if only one bears lines.
   */
  arrange(groups: SeriesGroups): [Interval, Interval] {
    const [first, second] = axisSeries.of(groups).map((series) => axisSeries.endsOf(series.flat()));

    this._valueAxis1.headroom = this._valueAxis2.headroom = ValueAxis.FOR_MARKERS;
    return [first, second];
  }

  /** For the legend, a shape for each of its items. */
  shapePalette(): string[] {
    const { dataShape, line } = this._props;
    const shapes = measureShapes.ofSeries(this._groups, dataShape);
    const markers: string[] = [line.marker.shape].flat();
    // Markers are counted among the lines alone, so bars use none up. With bar, line, bar, line
    // the lines are at places 1 and 3 and take markers 0 and 1; a third line starts again at 0 if
    // there are only two markers.
    const lines = [...shapes.keys()].filter((place) => shapes[place] === 'line');
    const ofSeries = shapes.map((shape, place) =>
      shape === 'bar' ? 'squareWithRadius' : markers[lines.indexOf(place) % markers.length],
    );
    return seriesColors.inLegendOrder(ofSeries, this._groups);
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  /**
   * Half a marker lies beyond its point, and one pixel is added: a marker of size 6 gives 4.
   */
  override get overhang(): number {
    return this._props.line.marker.size / 2 + 1;
  }

  override isPart(): boolean {
    // The second axis is asked only if it is in use.
    const axes = [this._valueAxis1, ...(this._isDualAxis ? [this._valueAxis2] : [])];
    return super.isPart() || axes.some((axis) => axis.leavesOut());
  }

  draw(options: RenderOptions): Movement[] {
    const shares = SHAPES.flatMap((shape) => {
      // A shape without data yields no share, so it gets no group and its plot is ended below.
      const data = measureShapes.shareOf(this._data!, this._props.dataShape, shape);
      return data ? { shape, data } : [];
    });
    const isAnimated = this.isAnimated(options);

    this._stopWaiting();
    // Must come before any plot is fetched, as it drops those made for another direction.
    this._keepPlots(shares.map(({ shape }) => shape));
    this._datashapesgroup!.selectAll(':scope > .v-combination')
      .join('g', shares, { class: 'v-combination' }, ({ shape }) => shape)
      .each(({ shape, data }, _index, _group, node) => {
        const plot = this._plotOf(shape);

        this._feed(plot, data, this._propertiesOf(shape, isAnimated));
        this._awaited.push(whenDrawn(plot));
        plot(NodeSelection.of(node), options);
      });
    return this._awaited;
  }

  // What others do with marks is done by the plot to which these belong

  override highlight(nodes: Nodes, isHover = false): void {
    this._divide(nodes, (plot, own) => plot.highlight(own, isHover));
  }

  override unhighlight(nodes: Nodes, isStillSelected = false, isNoneSelected = false): void {
    this._divide(nodes, (plot, own) => plot.unhighlight(own, isStillSelected, isNoneSelected));
  }

  override clear(isGray = false): void {
    for (const plot of this._plots.values()) {
      plot.clear(isGray);
    }
  }

  /**
   * The given selection is not used: each plot works on its own parent, but with the data of the
   * whole chart.
   */
  override applyFormatConditions(
    rules: readonly FormatRule[] | null | undefined,
    _selection: NodeSelection,
    data: MultiAxesDataAdapter,
  ): void {
    for (const plot of this._plots.values()) {
      plot.applyFormatConditions(rules, plot.parent(), data);
    }
  }

  override destroy(): void {
    this._stopWaiting();
    this._keepPlots([]);
    super.destroy();
  }

  private _stopWaiting(): void {
    for (const movement of this._awaited) {
      movement.stop();
    }
    // A new list, not an emptied one, since the old one was handed to the caller of the draw.
    this._awaited = [];
  }

  /** Ends those of other shapes, and all if the direction has changed. */
  private _keepPlots(shapes: readonly MeasureShape[]): void {
    for (const [shape, plot] of this._plots) {
      // An empty list of shapes ends every plot. Deleting the current entry while a Map is
      // iterated is allowed.
      if (!shapes.includes(shape) || this._drawnDirection !== this.direction) {
        plot.destroy();
        this._plots.delete(shape);
      }
    }
    this._drawnDirection = this.direction;
  }

  private _plotOf(shape: MeasureShape): ShapePlot {
    let plot = this._plots.get(shape);

    if (!plot) {
      plot = ignite<ShapePlot>(
        modules.get(PLOTS.get(this.direction)![shape], true)!,
        this._context,
      );
      this._plots.set(shape, plot);
    }
    return plot;
  }

  /**
   * The shape's own properties are spread last, so they win over the values set here.
   */
  private _propertiesOf(shape: MeasureShape, isAnimated: boolean): PropertyTree {
    const { drawingEffect, orientation, [shape]: own } = this._props;
    const [first, second] = this._colorsOf(shape);

    return {
      colorPalette: first,
      primaryValuesColorPalette: first,
      secondaryValuesColorPalette: second,
      tooltip: { enabled: false },
      animation: { dataLoading: isAnimated, dataUpdating: isAnimated, resizing: isAnimated },
      drawingEffect,
      orientation,
      drawClipPath: false,
      isCombination: true,
      ...own,
    };
  }

  /** The colours that the series of a shape have in the whole chart, for each value axis. */
  private _colorsOf(shape: MeasureShape): [string[], string[]] {
    const { MG1, hasMND, MNDOnColor } = this._groups;
    const colors = this.colors();
    const shapes = measureShapes.ofSeries(this._groups, this._props.dataShape);
    // categories that name the measures give each series both shapes
    const isShared = hasMND && !MNDOnColor;
    // Places run through the first axis and on into the second. With two series on the first,
    // colours a, b, c and shapes bar, line, line, the lines get b for the first axis and c for the
    // second.
    const isOwn = (place: number) => isShared || shapes[place] === shape;

    return [
      colors.filter((_color, place) => place < MG1.length && isOwn(place)),
      colors.filter((_color, place) => place >= MG1.length && isOwn(place)),
    ];
  }

  private _feed(plot: ShapePlot, data: MultiAxesDataAdapter, properties: PropertyTree): void {
    plot.properties(properties);
    plot.data(data);
    plot.size(this.size() as Size);
    // Each plot gets its own copies, so that the two don't work on the same scale objects.
    plot.primaryScale(this._valueAxis1.scale.copy());
    plot.secondScale(this._valueAxis2.scale.copy());
    plot.categoryScale(this._categoryScale.copy());
  }

  private _divide(nodes: Nodes, work: (plot: ShapePlot, own: Element[]) => void): void {
    for (const plot of this._plots.values()) {
      // Takes one node or a list. Nodes outside a plot are left out for it, and a plot without a
      // parent gets none; one with no nodes of its own is not called.
      const own = [nodes].flat().filter((node) => plot.parent()?.node()?.contains(node));

      if (own.length > 0) {
        work(plot, own);
      }
    }
  }
}

export default Combination;
