import Geometry, { type Box, type Size } from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import Edges from '../../../chart/layout/Edges.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import ClippathUtil from '../util/ClippathUtil.ts';
import type { AxisPosition } from './contract.ts';

/** What the plot tells while it is panned or pinched. */
export interface Stretch {
  offset?: Point;
  xTransform?: string | null;
  yTransform?: string | null;
}

export interface AxisSight {
  position: AxisPosition;
  /** Of the axis, which is as long as the plot. */
  size: Size;
  plotSize: Size;
  /** How far labels may reach beyond the ends of the axis. */
  overhang: number;
}

/** The strip in which the line and its ticks lie: a pixel is the plot's, where half the line is. */
const LINE_STRIP = { outside: 6, inside: 1 };
/** Pixels by which the box of a text may differ from its measured length. */
const ROUNDING = 1;

/** Moves the body of an axis along with the plot. It shows along the plot only, however far it has moved. */
function stretchAxis(
  axis: NodeSelection,
  body: NodeSelection,
  { offset, xTransform, yTransform }: Stretch,
  sight: AxisSight,
): void {
  const { along, thickness } = Edges.orientation(sight.position);
  const transform = along === 'x' ? xTransform : yTransform;
  const moved = offset ?? (transform ? SVG.parseTranslation(transform) : null);
  const place = SVG.translationOf(body.node()!);

  if (moved) {
    place[along] = moved[along];
    body.attr('transform', `translate(${place.x}, ${place.y})`);
  }

  const moving = body.selectAll('.v-valueaxisline');
  const lines = moving.isEmpty() ? body.selectAll('.v-fixed-valueaxisline') : moving;
  const gridlines = body.selectAll('.v-gridlines');
  const across = sight.plotSize[thickness];
  const all = { outside: sight.size[thickness], inside: across, overhang: sight.overhang };

  clip(lines, body, stripOf(sight, place, LINE_STRIP));
  clip(gridlines, gridlines, stripOf(sight, place, { inside: across }));
  clip(axis, axis, stripOf(sight, { x: 0, y: 0 }, all));
  hideCutLabels(axis, sight);
}

/** At the end of what shows, a part of a number would read as another number. */
function hideCutLabels(axis: NodeSelection, { position, size, overhang }: AxisSight): void {
  const { along, length } = Edges.orientation(position);
  const bound = axis.select(':scope > .v-bound').node();
  if (!bound || size[length] <= 0) {
    return;
  }
  const box = Geometry.boxOf(bound);
  const room = (overhang + ROUNDING) * (box[length] / size[length]);

  axis.selectAll('.v-label').each((_datum, _index, _group, label) => {
    const { [along]: start, [length]: extent } = Geometry.boxOf(label);
    const isWhole = start >= box[along] - room && start + extent <= box[along] + box[length] + room;
    label.setAttribute('visibility', isWhole ? 'inherit' : 'hidden');
  });
}

/** Along the axis, so far out from its line and so far into the plot. The origin is in the axis' box. */
function stripOf(
  { position, size }: AxisSight,
  origin: Point,
  { outside = 0, inside = 0, overhang = 0 },
): Box {
  const { along, across, length, thickness } = Edges.orientation(position);
  const isLeading = Edges.isLeading(position);
  const line = isLeading ? size[thickness] - origin[across] : 0;

  return {
    [along]: -origin[along] - overhang,
    [across]: line - (isLeading ? outside : inside),
    [length]: size[length] + 2 * overhang,
    [thickness]: outside + inside,
  } as unknown as Box;
}

/** The clip path stands in the container, whose coordinates it has. */
function clip(nodes: NodeSelection, container: NodeSelection, { x, y, width, height }: Box): void {
  if (!nodes.isEmpty()) {
    const id = ClippathUtil.drawClippath(container, width, height, x, y);
    nodes.attr('clip-path', `url(#${id})`);
  }
}

export default stretchAxis;
