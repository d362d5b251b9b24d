import RendererInfoBase, { type Parameters } from './RendererInfoBase.ts';

/** Shapes and colours of slices. A colour alone is no shape. */
export class PieDataPointRendererInfo extends RendererInfoBase {
  override readonly implClassPath =
    'kaw/viz/controls/chart/adapters/renderer/PieDataPointRendererInfo';
  override readonly generator = 'pieSliceRenderer';

  override _renderSpecified({ sliceShape }: Parameters): boolean {
    return !!sliceShape;
  }
}
export default PieDataPointRendererInfo;
