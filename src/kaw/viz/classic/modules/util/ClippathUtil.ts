import SharedUtil from '../../../chart/components/util/ClippathUtil.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';

const ClippathUtil = {
  /** The id of the container's one rectangular clip path, which is made or changed. */
  drawClippath(
    container: NodeSelection,
    width: number,
    height: number,
    x?: number,
    y?: number,
  ): string {
    return SharedUtil.drawClippath(new Selection(container.node()!), width, height, x, y);
  },

  removeClippath(container: NodeSelection): void {
    new Selection(container.node()!).child(Constants.CSS.CLASS.CLIPPATH)?.remove();
  },
};

export default ClippathUtil;
