/*
 * Tells when bar shape settings apply and when they call for a renderer of their own. A fill also
 * becomes the colour of the data points in the series style.
 */
import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** The shapes of bars and columns. */
export class BarShapeRendererInfo extends RendererInfoBase {
  override readonly implClassPath = 'kaw/viz/controls/chart/adapters/renderer/BarShapeRendererInfo';
  override readonly generator = 'barShapeRenderer';

  override suits(chartType: string): boolean {
    // The type must end in the word: 'stacked_bar' suits, 'bar_stacked' does not.
    return /(bar|column)$/.test(chartType);
  }

  override _seriesStyle({ dataPointShapeFill: color }: Parameters) {
    return color ? { dataPoint: { color } } : undefined;
  }

  override _renderSpecified({ dataPointShape, dataPointShapeFill }: Parameters): boolean {
    return !!(dataPointShape || dataPointShapeFill);
  }
}
export default BarShapeRendererInfo;
