/*
 * Picks the colour and shape feeds out of the chart's data by the type of their scale, and feeds
 * the chosen ones to a merger that yields the legend's items. The marker shape, the rules and the
 * feeds all have to be in place before the final merge.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import ColorShapeScaleMerger from '../../../../framework/scale/ColorShapeScaleMerger.ts';
import type { LegendFeed } from '../../../../framework/scale/legend/types.ts';
import type { ChartData } from '../../../views/ChartData.ts';
import type ColorLegend from '../ColorLegend.ts';

/** Finds the scales that a colour legend explains, and joins them into its items. */
const LegendScales = {
  /** The colour feeds in the order of their names, and the last shape feed. */
  split(data: ChartData): { colors: LegendFeed[]; shape: LegendFeed | null } {
    // Sorting makes the result independent of the order in which the data was filled, including
    // which shape feed is the last.
    const feeds = Object.keys(data)
      .sort()
      .map((name) => data[name]);
    const ofType = (type: string) =>
      feeds.filter((feed): feed is LegendFeed => Object(feed).scale?.getType?.() === type);

    return { colors: ofType('color'), shape: ofType('shape').at(-1) ?? null };
  },

  /** Rules that override the palette stand in place of the series. */
  merge(legend: ColorLegend, colorScales: readonly LegendFeed[]): ColorShapeScaleMerger {
    const marks = legend._runtime.markManager();
    const semantics = legend._runtime.semanticManager();
    const hasRules = semantics.hasDataPointColorStyle() || semantics.hasDataPointLineStyle();
    // A configured shape wins. The shape of the marks is used only in their 'single' mode;
    // otherwise there is none.
    const shape = markerShapeOf(legend) || (marks.getMode() === 'single' ? marks.getShape() : null);
    const scale = new ColorShapeScaleMerger(marks);

    if (shape && !marks.locked()) {
      marks.setShape(shape);
    }
    if (hasRules) {
      scale.setSemanticColorScale(semantics.getDataPointColorScale());
    }
    for (const feed of hasRules && semantics.isOverrideMode() ? [] : colorScales) {
      scale.addColorScale(feed);
    }
    scale.setShapeScale(legend._shapeScale);
    scale.merge(shape, Boolean(legend._properties.get('ignoreNoValue')), legend._data ?? {});
    return scale;
  },
};

function markerShapeOf({ _properties: own }: ColorLegend): string | undefined {
  const plot = 'plotArea.marker.shape';
  const wanted = own.get<string>('marker.shape') || own.origin.get<string>(plot);

  // A shape that legends do not know falls back to the default, the legend's own before that of
  // the plot.
  return Constants.LEGEND_MARKER_SHAPE.some((shape) => shape === wanted)
    ? wanted
    : own.getDefault<string>('marker.shape') || own.origin.getDefault<string>(plot);
}

export default LegendScales;
