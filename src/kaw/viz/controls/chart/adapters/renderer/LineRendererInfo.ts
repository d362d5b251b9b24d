import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** Colours, widths and dashes of lines. */
export class LineRendererInfo extends RendererInfoBase {
  override readonly implClassPath = 'kaw/viz/controls/chart/adapters/renderer/LineRendererInfo';
  override readonly generator = 'lineRenderer';

  override _seriesStyle({ color }: Parameters) {
    return color ? { line: { color } } : undefined;
  }

  override _renderSpecified({ dash, color, width }: Parameters): boolean {
    return !!(dash || color || width);
  }

  /** One width for all lines is a property of the chart. */
  override _renderGeneral({ dash, color }: Parameters): boolean {
    return !!(dash || color);
  }
}
export default LineRendererInfo;
