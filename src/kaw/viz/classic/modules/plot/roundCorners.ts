import type { Box } from '../../../../ui/dom/Geometry.ts';
import UADetector from '../../../framework/common/util/UADetector.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import Constants from '../../util/Constants.ts';

/** A mark that is cut to a rectangle with round corners. */
export interface RoundMark {
  node: Element;
  /** Tells it apart from the plot's other marks. */
  key: string;
  radius: number;
  /** In the coordinates of the mark, now and at the end of its movement. */
  from: Box;
  to: Box;
}

export interface Timing {
  delay(index: number): number;
  duration: number;
}

const CONTAINER = 'v-roundcorners';
const SIDES = ['x', 'y', 'width', 'height'] as const;

/**
 * Gives marks round corners, and takes them from all others of the plot. A cut that reaches beyond its
 * mark on one side leaves the corners there as they are. Answers what "initialized" has to wait for.
 */
function roundCorners(
  root: NodeSelection<any, any>,
  marks: readonly RoundMark[],
  suffix: string,
  timing?: Timing,
): Transition[] {
  const cut = () => drawCuts(root, marks, suffix, timing);

  if (marks.length > 0 && drawsLate()) {
    return [root.transition().duration(0).on('end', cut)];
  }
  cut();
  return [];
}

function drawCuts(
  root: NodeSelection<any, any>,
  marks: readonly RoundMark[],
  suffix: string,
  timing: Timing | undefined,
): void {
  const idOf = ({ key }: RoundMark) => `roundCorner-clip-${key}-${suffix}`;
  const cuts = root
    .selectAll(`:scope > .${CONTAINER}`)
    .join('defs', marks.length > 0 ? [marks] : [], { class: CONTAINER })
    .selectAll('clipPath')
    .join('clipPath', marks, { class: Constants.CSS.CLASS.CLIPPATH })
    .attr('id', idOf)
    .selectAll('rect')
    .join('rect', (mark: RoundMark) => [mark])
    .attr('rx', ({ radius }) => radius)
    .attr('ry', ({ radius }) => radius);

  for (const mark of marks) {
    mark.node.setAttribute('clip-path', `url(#${idOf(mark)})`);
  }
  for (const side of SIDES) {
    cuts.attr(side, ({ from, to }) => (timing ? from : to)[side]);
  }
  if (timing) {
    const movement = cuts
      .transition()
      .delay((_mark, _index, place) => timing.delay(place))
      .duration(timing.duration);
    for (const side of SIDES) {
      movement.attr(side, ({ to }) => to[side]);
    }
  }
}

/** These browsers only take clip paths over once the marks have been painted. */
function drawsLate(): boolean {
  const isOnWindows = /Windows/.test(navigator.userAgent);
  return UADetector.isMobile() || (UADetector.isSafari() && isOnWindows);
}

export default roundCorners;
