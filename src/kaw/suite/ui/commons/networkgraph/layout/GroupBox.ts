/** How a group lies around its nodes, in pixels. */
import type { Orientation } from '../../library.ts';
import type { Group } from '../Group.ts';
import HEADER_SIZE from '../group/HEADER_SIZE.ts';
import Geometry, { type Point } from './Geometry.ts';

const MARGIN = 16;
/** Added above the nodes, and partly taken back when the top moves down. */
const HEADER = 40;
const SHRINKING = 8;
/** Room for a title and the buttons of the header. */
const CLOSED_WIDTH = 200;

const GroupBox = {
  /** What a graph engine has to leave free around the nodes. It may lay them out upside down. */
  paddingFor(orientation: Orientation): string {
    const above = MARGIN + HEADER - SHRINKING;
    const [top, bottom] = orientation === 'BottomTop' ? [MARGIN, above] : [above, MARGIN];
    return `top=${top}, left=${MARGIN}, bottom=${bottom}, right=${MARGIN}`;
  },

  /** A group that shows no nodes is as large as its header. */
  close(group: Group): void {
    group._iWidth = CLOSED_WIDTH;
    group._iHeight = HEADER_SIZE;
  },

  /** Takes the corners of the nodes. */
  putAround(group: Group, corners: Point[]): void {
    const box = Geometry.getBoundingBox(corners);
    Geometry.enlargeBox(box, MARGIN);
    const { p1, p2 } = box;
    group.setX(Math.round(p1.x));
    group.setY(Math.round(p1.y - HEADER));
    group._iWidth = p2.x - p1.x;
    group._iHeight = p2.y - p1.y + HEADER;
  },

  /** Reaches from the place of the group to its last nodes. */
  stretch(group: Group, corners: Point[]): void {
    const [x, y] = [group.getX()!, group.getY()!];
    GroupBox.putAround(group, corners);
    group._iWidth += group.getX()! - x;
    group._iHeight += group.getY()! - y;
    group.setX(x);
    group.setY(y);
  },

  /** The nodes keep their place, but for a fraction of a pixel. */
  moveTopDown(group: Group): void {
    const [top, height] = [group.getY()!, group._iHeight];
    for (const node of group.aNodes) {
      const y = node.getY() ?? Number.NaN;
      if (Number.isFinite(y)) {
        node.setY(y + (top + height - y) / height);
      }
    }
    group.setY(top + SHRINKING);
    group._iHeight -= SHRINKING;
  },
};

export default GroupBox;
