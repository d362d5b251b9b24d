/*
 * Keeps one clip path for each suffix as a child of the given group, and answers the id by which
 * other elements refer to it.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import guid from '../../../framework/common/util/guid.ts';

const ClippathUtil = {
  /** The id of the group's rectangular clip path of this suffix, which is made or resized. */
  drawClippath(
    selection: Selection,
    width: number,
    height: number,
    x?: number,
    y?: number,
    suffix?: string,
  ): string {
    const name = Constants.CSS.CLASS.CLIPPATH + (suffix ? `-${suffix}` : '');
    // A negative width or height is invalid on an SVG rect, so it becomes 0, which clips
    // everything away.
    const box = { x, y, width: Math.max(width, 0), height: Math.max(height, 0) };
    const present = selection.child(name);

    if (present) {
      // Resizing in place keeps the id, so existing references stay valid.
      present.children()[0].attrs(box);
      return present.attr('id')!;
    }
    const id = `clip-path-${guid()}`;
    selection
      .insert('clipPath', selection.node.firstChild, { class: name, id })
      .append('rect', box);
    return id;
  },
};

export default ClippathUtil;
