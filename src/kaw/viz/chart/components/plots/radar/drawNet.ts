/*
 * Draws the line and the area of one radar series as a single element and puts it before the
 * parent's first child. The colour is settled first because the fill falls back to it;
 * RadarRenderer then builds the element, and the resolved values are stored on it beside the
 * series context. The points may have gaps, but where neither a rule nor the others' colour
 * applies, at least one must exist.
 */
import ContextBuilder from '../../../../framework/chartmodel/ContextBuilder.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import RadarRenderer from '../../renderers/RadarRenderer.ts';
import type { DrawnPoints } from '../../renderers/SeriesRenderer.ts';
import type BasePlot from '../BasePlot.ts';

/** Puts the net of a series beneath its markers. A rule for the series goes before the settings. */
function drawNet(plot: BasePlot, parent: Element, points: DrawnPoints, seriesIndex: number): void {
  const { _properties: properties, _semanticMgr: semantics } = plot;
  const context = ContextBuilder.buildSeriesLineContext(plot._data!, seriesIndex);
  const line = semantics.analyzeSeriesStyle(context, 'line')?.line;
  const area = semantics.analyzeSeriesStyle(context, 'area')?.area;
  // A line rule goes first, then the colour of unselected points, and last the plot's own colour
  // for the first point that exists.
  const color = NameColorUtils.convertColor(
    line?.color ?? othersColor(plot) ?? plot._getColor(points.find(Boolean)!.dpConfig.rawData!),
  );
  const graphic = {
    color,
    fill: area?.color ? NameColorUtils.convertColor(area.color) : color,
    visible: area?.visible ?? properties.get<boolean>('area.visible'),
    opacity: area?.opacity || properties.get<number>('area.opacity'),
    strokeVisible: properties.get<boolean>('line.visible'),
    strokeWidth: properties.get<number>('line.width'),
    drawingEffect: plot._drawingEffect,
  };
  const net = RadarRenderer({ graphic, points, effectManager: plot._effectManager });

  net.setAttribute('class', Constants.CSS.CLASS.RADAR_NET);
  DataGraphics.setDatum(net, context);
  // pointSum leaves out the gaps: five places with two of them empty give 3. The visibility is
  // that of the area, not of the line.
  DataGraphics.setData(net, {
    seriesIndex,
    color,
    pointSum: points.filter(Boolean).length,
    fill: graphic.fill,
    visibility: graphic.visible ? 'visible' : 'hidden',
    opacity: graphic.opacity,
  });
  parent.insertBefore(net, parent.firstChild);
}

/** Where rules stand in place of the palette, a net has the colour of what they do not select. */
function othersColor({ _semanticMgr: semantics }: BasePlot): string | undefined {
  const hasRules = semantics.hasDataPointColorStyle() || semantics.hasDataPointLineStyle();
  // An empty colour becomes undefined, since the caller's ?? would otherwise stop at it and never
  // reach the plot's own colour.
  return hasRules && semantics.shouldChangeColor()
    ? semantics.getOthersStyle('color')?.properties?.color || undefined
    : undefined;
}

export default drawNet;
