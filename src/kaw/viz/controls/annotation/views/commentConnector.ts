import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** The size of the arrow, and the room between the line and the box. */
const [ARROW, GAP] = [10, 6];

/** Joins the box of a comment with its data point by a line and an arrowhead. */
const commentConnector = {
  ARROW,
  GAP,

  /** Where the arrow meets the data point. That of a sector is on its arc. */
  anchorOf(point: Element): Box {
    const datum = DataGraphics.getContext(point) as PropertyTree | undefined;
    const plot = point.parentElement?.closest('.v-m-plot');
    if (!datum?.r || typeof datum.midAngle !== 'function' || !plot) {
      return point.getBoundingClientRect();
    }
    const angle = datum.midAngle();
    const { left, top } = plot.getBoundingClientRect();
    const width = Number(plot.querySelector('rect')?.getAttribute('width') ?? 0);
    return {
      left: left + width / 2 + datum.r * Math.sin(angle),
      top: top + 6 + datum.r - datum.r * Math.cos(angle),
      width: 1,
      height: 1,
    };
  },

  /** Whether the data point is a sector on the left side of its pie. */
  isLeftSector(point: Element): boolean {
    const datum = DataGraphics.getContext(point) as PropertyTree | undefined;
    return typeof datum?.midAngle === 'function' && Math.sin(datum.midAngle()) < 0;
  },

  /** From the middle of the box's left edge to the middle of the anchor's top edge. */
  draw(line$: JQuery<HTMLElement>, arrow$: JQuery<HTMLElement>, box: Box, anchor: Box, layer: Box) {
    const from = { x: box.left, y: box.top + box.height / 2 };
    const to = { x: anchor.left + anchor.width / 2, y: anchor.top };
    const [dx, dy] = [from.x - to.x, from.y - to.y];
    const length = Math.hypot(dx, dy);
    const angle = (Math.atan2(dy, dx) * 180) / Math.PI;
    const [left, top] = [to.x - layer.left, to.y - layer.top];

    line$.css({
      left,
      top,
      width: Math.max(0, Math.floor(length) - GAP),
      transform: `rotate(${angle}deg)`,
      'transform-origin': '0 0',
    });
    arrow$.css({
      left: left - ARROW / 2,
      top: top - ARROW,
      transform: `rotate(${angle + 90}deg)`,
      'transform-origin': '50% 100%',
    });
  },
};

export default commentConnector;
