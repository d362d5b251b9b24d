import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import createBarRenderer from './createBarRenderer.ts';

/** Draws one segment of a stack. Its edges are crisp, so that no seam shows between segments. */
const StackedBarRenderer = createBarRenderer({
  adapt: ({ graphic, effectManager, horizontal }) => ({
    graphic: { ...graphic, shapeRendering: 'crispEdges', isNegative: undefined },
    effectManager,
    horizontal,
  }),

  describe(shape, { graphic: { width, height } }) {
    const bTinyValue = width !== 0 && height !== 0 && Math.min(width, height) < 1;
    DataGraphics.setData(shape, { bTinyValue });
  },
});

export default StackedBarRenderer;
