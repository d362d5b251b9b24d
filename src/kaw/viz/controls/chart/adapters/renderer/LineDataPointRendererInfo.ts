/*
 * Tells when marker settings apply and when they call for a renderer. The icon's colour also
 * becomes the data point colour in the series style.
 */
import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** The icons that mark the points of lines. */
export class LineDataPointRendererInfo extends RendererInfoBase {
  override readonly implClassPath =
    'kaw/viz/controls/chart/adapters/renderer/LineDataPointRendererInfo';
  override readonly generator = 'lineMarkerRenderer';

  override suits(chartType: string): boolean {
    // Only types that end in 'line' suit, so 'line_stacked' would not.
    return /line$/.test(chartType);
  }

  override _seriesStyle({ iconColor: color }: Parameters) {
    return color ? { dataPoint: { color } } : undefined;
  }

  override _renderSpecified({ iconSVG, iconColor, iconSize }: Parameters): boolean {
    // Any one setting is enough, but an empty text or a size of 0 counts as unset.
    return !!(iconSVG || iconColor || iconSize);
  }
}
export default LineDataPointRendererInfo;
