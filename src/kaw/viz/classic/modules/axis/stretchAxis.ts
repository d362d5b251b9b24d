import SVG from '../../../framework/common/util/SVG.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import ClippathUtil from '../util/ClippathUtil.ts';
import type { AxisPosition } from './contract.ts';

/** What the plot tells while it is panned or pinched. */
export interface Stretch {
  offset?: { x: number; y: number };
  xTransform?: string | null;
  yTransform?: string | null;
}

export interface AxisExtent {
  position: AxisPosition;
  /** Of the axis. */
  width: number;
  height: number;
}

/** The thickness of the strip in which the axis line lies. */
const LINE_SPACE = 7;

/** Moves the body of an axis along with the plot. */
function stretchAxis(
  body: NodeSelection<any, any>,
  { offset, xTransform, yTransform }: Stretch,
  extent: AxisExtent,
  hasValues: boolean,
): void {
  const isBeside = extent.position === 'left' || extent.position === 'right';
  const transform = isBeside ? yTransform : xTransform;
  const moved = offset ?? (transform ? SVG.parseTranslation(transform) : null);
  const place = SVG.translationOf(body.node()!);

  if (moved) {
    Object.assign(place, isBeside ? { y: moved.y } : { x: moved.x });
    body.attr('transform', `translate(${place.x}, ${place.y})`);
  }
  if (hasValues) {
    clipLine(body, place, extent);
  }
}

/** The line shows along the plot only, however far the body has moved. */
function clipLine(
  body: NodeSelection<any, any>,
  place: { x: number; y: number },
  { position, width, height }: AxisExtent,
): void {
  const fixed = body.selectAll('.v-fixed-valueaxisline');
  const moving = body.selectAll('.v-valueaxisline');
  const lines = moving.isEmpty() ? fixed : moving;

  if (lines.isEmpty()) {
    return;
  }
  const isBeside = position === 'left' || position === 'right';
  const [x, y] = {
    bottom: [-place.x, 0],
    top: [-place.x, height - LINE_SPACE],
    left: [width - LINE_SPACE, -place.y],
    right: [0, -place.y],
  }[position];
  const size = isBeside ? [LINE_SPACE, height] : [width, LINE_SPACE];
  lines.attr('clip-path', `url(#${ClippathUtil.drawClippath(body, size[0], size[1], x, y)})`);
}

export default stretchAxis;
