/*
 * Turns points the plot has already laid out into paths, rectangles and polylines on a layer that
 * the caller hands in. Sets of points are first split by shape: bars are gathered into shared
 * outlines, while points of lines are rebuilt into segments, and those that no segment touches
 * fall back to the single marker that a hovered point also gets. Colours for all of these start
 * from a point's or segment's own colour, to which the look's setting is then applied. Nothing is
 * kept between calls, so clearing older shapes is up to the caller.
 */
import type { PathPoint } from '../../../../framework/common/svg/simplifyPoints.ts';
import SVG from '../../../../framework/common/util/SVG.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type LayerModel from '../../../../framework/interaction/LayerModel.ts';
import BaseLinePlot from '../../../components/plots/BaseLinePlot.ts';
import type BasePlot from '../../../components/plots/BasePlot.ts';
import type { WrapperConfig } from '../../../components/plots/types.ts';
import type { DrawnPoints } from '../../../components/renderers/SeriesRenderer.ts';
import LineSeriesUtil from '../../../components/util/LineSeriesUtil.ts';
import lineDashOf from '../../../components/util/lineDashOf.ts';
import Paint, { type ColorSetting, type Colors, type Look } from '../Paint.ts';

const NO_POINTER = { pointerEvent: 'none' };
const BORDER_WIDTH = 2;
const MARKER_SIZE = 6;

/** The shapes that stand for hovered and selected points, from what the plot has laid out for them. */
const BigDataShapes = {
  /** Bars as outlines, and the points of lines as lines. */
  addAll(
    layer: LayerModel,
    plot: BasePlot,
    points: readonly WrapperConfig[],
    look: Look,
    service: InteractionService,
  ): void {
    // A point without a series index counts as series 0. Points whose shape is neither bar nor
    // line are left out.
    const shaped = (shape: string) =>
      points.filter(({ seriesIndex = 0 }) => plot.getDataPointShape(seriesIndex) === shape);

    BigDataShapes.addOutlines(layer, shaped('bar'), look, service);
    BigDataShapes.addLines(layer, plot, shaped('line'), look, service);
  },

  addMarker(layer: LayerModel, point: WrapperConfig, look: Look, service: InteractionService) {
    const { shape, size = MARKER_SIZE, drawingEffect } = point.graphic;
    const [x, y] = point.data.translate;
    // Only an explicit false hides the border; a look with no stroke at all still gets one, with
    // the default width.
    const isBordered = look.stroke?.visible !== false;
    const stroke = colorsOf(point, look.stroke?.color, service);

    layer.addPath({
      ...NO_POINTER,
      d: SVG.generateMarkerPath({ type: shape, rx: size / 2, ry: size / 2, borderWidth: 2 }),
      offset: { x, y },
      fill: chosen(colorsOf(point, look.color, service, drawingEffect)),
      opacity: look.opacity || 1,
      stroke: isBordered ? chosen(stroke) : 'none',
      strokeWidth: isBordered ? Paint.getWidth(look.stroke?.width, BORDER_WIDTH) : 0,
    });
  },

  // Takes no notice of the look's stroke: the border has the custom fill colour or, without one,
  // the point's own colour darkened by 20%. The bar must have a position.
  addBar(layer: LayerModel, point: WrapperConfig, look: Look, service: InteractionService): void {
    const { drawingEffect } = point.graphic;
    const { customizedColor, defaultColor } = colorsOf(point, look.color, service, drawingEffect);

    layer.addRect({
      ...NO_POINTER,
      ...point.position!,
      fill: customizedColor ?? defaultColor,
      stroke: customizedColor ?? colorsOf(point, 'darken(20%)', service).customizedColor,
      strokeWidth: BORDER_WIDTH,
      opacity: Number(look.opacity ?? 1),
    });
  },

  /** One path around all the bars that follow each other with one series and colour. */
  addOutlines(
    layer: LayerModel,
    bars: readonly WrapperConfig[],
    { color: setting }: Look,
    service: InteractionService,
  ): void {
    // Without colour rules the bars of a series share one colour, so it is worked out once per
    // run; with rules each bar has to be asked.
    const hasRules = service.getSemanticManager().hasDataPointColorStyle();
    const runs: { series?: number; color?: string; points: PathPoint[] }[] = [];

    for (const bar of bars) {
      // Only the latest run is compared, so bars of series 0, 0, 1, 0 make three runs, and the
      // order of the bars is kept.
      const last = runs.at(-1);
      const isSameSeries = last && last.series === bar.seriesIndex;
      const color =
        isSameSeries && !hasRules ? last.color : chosen(colorsOf(bar, setting, service));

      if (!isSameSeries || last.color !== color) {
        runs.push({ series: bar.seriesIndex, color, points: [] });
      }
      // The null parts the corners of one bar from those of the next within the shared list.
      runs.at(-1)!.points.push(...outlineOf(bar), null);
    }
    for (const { color, points } of runs) {
      layer.addPolyLine({ ...NO_POINTER, points, color, width: 1 });
    }
  },

  /** The lines between those of the points that are neighbours; a point without any gets a marker. */
  addLines(
    layer: LayerModel,
    plot: BasePlot,
    points: readonly WrapperConfig[],
    look: Look,
    service: InteractionService,
  ): void {
    // Ids of the points that some segment touches. Given points 3, 4 and 7 of a series, 3 and 4
    // are joined by a line and 7 is left for a marker.
    const joined = new Set<number | undefined>();

    // In any other kind of plot there are no segments, so every point ends up as a marker.
    for (const [seriesIndex, drawn] of plot instanceof BaseLinePlot ? seriesOf(plot, points) : []) {
      const style = (plot as BaseLinePlot).getSeriesStyle(seriesIndex);
      const segments = LineSeriesUtil.buildLineSegments(drawn, {
        semantics: service.getSemanticManager(),
        effects: service.getEffectManager(),
        style,
        keepDashRuns: true,
      });

      for (const { points: corners, color: base, type } of segments) {
        const { dash, linecap } = lineDashOf(type, style.lineWidth);

        layer.addPolyLine({
          ...NO_POINTER,
          points: corners,
          color: chosen(Paint.getColors(service, null, look.color, { base })),
          width: style.lineWidth,
          strokeDashArray: dash,
          linecap,
        });
        for (const { id } of corners) {
          joined.add(id);
        }
      }
    }
    for (const point of points.filter(({ dataId }) => !joined.has(dataId))) {
      BigDataShapes.addMarker(layer, point, look, service);
    }
  },
};

function chosen({ customizedColor, defaultColor }: Colors): string | undefined {
  return customizedColor ?? defaultColor;
}

/** Such plots spare their points the rules, so these are asked here. */
function colorsOf(
  { rawData, graphic }: WrapperConfig,
  setting: ColorSetting | undefined,
  service: InteractionService,
  drawingEffect?: string,
): Colors {
  const { dp } = rawData ?? {};
  const ruled = service
    .getSemanticManager()
    .analyzeDataPoint('color', dp?.context(), false, dp?.additionCtx())?.color;
  // The colour from a rule goes before the laid-out fill, and the look's setting then works on the
  // result.
  const base = Paint.getColors(service, null, ruled).customizedColor ?? graphic.fill;

  return Paint.getColors(service, null, setting, { base, drawingEffect });
}

/** From the base out to the value and back. */
function outlineOf({ position, horizontal, rawData }: WrapperConfig): [number, number][] {
  const { x, y, width, height } = position!;
  const [right, bottom] = [x + width, y + height];
  // A missing value becomes NaN, which is not below 0, so the bar is treated as positive.
  const isNegative = Number(rawData?.valueAxis ?? rawData?.valueAxis2) < 0;
  const [low, high] = horizontal ? [x, right] : [bottom, y];
  // An upright bar with y 20 and height 30 has its base at 50 and tip at 20; a negative one runs
  // from 20 to 50. The edge at the base is not drawn, as the four corners start and end there.
  const [base, tip] = isNegative ? [high, low] : [low, high];

  // biome-ignore format: four corners
  return horizontal
    ? [[base, y], [tip, y], [tip, bottom], [base, bottom]]
    : [[x, base], [x, tip], [right, tip], [right, base]];
}

/** By series: its shown points in their order, with a gap for each that is not among the given. */
function seriesOf(plot: BasePlot, points: readonly WrapperConfig[]): Map<number, DrawnPoints> {
  // Points are matched by identity, so they must be the very objects the plot lists; copies would
  // all turn into gaps.
  const given = new Set(points);
  const series = new Map(
    points.map(({ seriesIndex = 0 }): [number, DrawnPoints] => [seriesIndex, []]),
  );

  for (const dpConfig of plot.getDataPointInfos()) {
    const { position, seriesIndex = 0 } = dpConfig;
    const isGiven = position && given.has(dpConfig);
    // The gap keeps points apart that are not neighbours: with 3, 4 and 7 given out of 3 to 7, the
    // list is 3, 4, gap, gap, 7. Series without a given point have no entry and are skipped.
    series.get(seriesIndex)?.push(isGiven ? { position, dpConfig, dataPoint: null } : undefined);
  }
  return series;
}

export default BigDataShapes;
