import LineRenderer, {
  type LineConfig,
  type LineDrawer,
  type LineOperations,
} from '../renderers/LineRenderer.ts';
import smoothPath from '../renderers/smoothPath.ts';

/** An application's renderer of lines; an empty answer leaves the line to the default one. */
export type CustomLineRenderer = ((
  config: LineConfig,
  operations: LineOperations,
) => SVGElement | null | undefined) &
  Partial<Pick<LineOperations, 'update'>>;

/** Chooses what draws the lines of a plot. */
const LineRendererUtil = {
  getRenderer(custom: CustomLineRenderer | null | undefined, isSmoothed: boolean) {
    return custom ?? LineRendererUtil.getDefaultRenderer(isSmoothed);
  },

  getDefaultRenderer(isSmoothed: boolean): LineDrawer {
    return isSmoothed ? LineRenderer(smoothPath) : LineRenderer();
  },
};

export default LineRendererUtil;
