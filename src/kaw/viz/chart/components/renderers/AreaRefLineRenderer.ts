/*
 * Creates an SVG line at its own origin and sets its far end from the size in the config's
 * position. Drawing calls update for that end, so new and changed lines share one calculation.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { WrapperConfig } from '../plots/types.ts';

/** Draws the line from a point of an area, at the origin, to the base of its band. */
function renderer(config: WrapperConfig): SVGElement {
  const { fill: fillColor, opacity = 1 } = config.graphic;
  // Zero is kept and hides the line, while 1 or a value outside the range gives null.
  const translucency = opacity >= 0 && opacity < 1 ? opacity : null;
  const { node } = Selection.create('line', {
    class: Constants.CSS.CLASS.AREA_REF_LINE,
    stroke: config.effectManager?.register({ fillColor }),
    'fill-opacity': translucency,
    'stroke-opacity': translucency,
    x1: 0,
    y1: 0,
    'pointer-events': 'none',
  });
  update(node, config);
  return node;
}

function update(line: SVGElement, { position }: WrapperConfig): void {
  const { width = 0, height = 0 } = position ?? {};
  // A width of 30 and a height of 80 end the line at -30, 80. Subtracting from 0 avoids -0 for a
  // missing width.
  new Selection(line).attrs({ x2: NumberUtils.round(0 - width), y2: NumberUtils.round(height) });
}

const AreaRefLineRenderer = Object.assign(renderer, { update });

export default AreaRefLineRenderer;
