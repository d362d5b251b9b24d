import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import scaleOf from '../../../framework/interaction/scaleOf.ts';
import NodeSelection from '../../svg/NodeSelection.ts';

const NAME = 'v-finger-mark';
/** Larger than the tip of a finger, in pixels. */
const RADIUS = 28;
const LOOK = { class: NAME, r: RADIUS, fill: '#000000', opacity: 0.08, 'pointer-events': 'none' };

/** Shows the user which fingers a chart follows. Points are in the window; none takes the marks away. */
function markFingers(chart: SVGSVGElement, points: readonly Point[]): void {
  const origin = Geometry.boxOf(chart);
  const scale = scaleOf(chart);

  NodeSelection.of(chart)
    .selectAll(`:scope > .${NAME}`)
    .join('circle', points, LOOK)
    .attr('cx', ({ x }) => (x - origin.x) / scale.x)
    .attr('cy', ({ y }) => (y - origin.y) / scale.y);
}

export default markFingers;
