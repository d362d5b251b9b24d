/*
 * Copies the details of a selection, giving each entry whose target holds drawn data an SVG string
 * built from that data's shape and colour. Other entries go on as the same objects, and the
 * details passed in are not changed.
 */
import type { SelectionEventEntry } from '../../../chart/behavior/config/handler/RuntimeSelectionHelperHandler.ts';
import type { NodeData } from '../../../chart/components/plots/types.ts';
import markerPath from '../../../framework/common/svg/markerPath.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';

const RADIUS = 5;

/** Gives each drawn point of the selection's details the markup of a small mark in its shape and colour. */
function withShapeStrings(details: { data: readonly SelectionEventEntry[] }): object {
  const data = details.data.map((entry) => {
    const drawn = DataGraphics.getData<NodeData>(entry.target);
    return drawn ? { ...entry, shapeString: markupOf(drawn) } : entry;
  });
  return { ...details, data };
}

function markupOf({ shape, color }: NodeData): string {
  const size = 2 * RADIUS;
  // With a radius of 5 this is "-5 -5 10 10", so the origin is the centre of the picture.
  const viewBox = `${-RADIUS} ${-RADIUS} ${size} ${size}`;
  const svg = Selection.create('svg', { width: size, height: size, viewBox });
  // A shape that isn't a string becomes a square.
  const type = typeof shape === 'string' ? shape : 'square';

  svg.append('path', {
    d: markerPath({ type, rx: RADIUS, ry: RADIUS }),
    fill: ColorUtils.safePaint(color),
  });
  return svg.node.outerHTML;
}

export default withShapeStrings;
