import UADetector from '../../../framework/common/util/UADetector.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import Constants from '../../util/Constants.ts';
import moveBoxes, { type Way } from './moveBoxes.ts';

/** A mark that is cut to a rectangle with round corners, whose way is in the coordinates of the mark. */
export interface RoundMark extends Way {
  node: Element;
  /** Tells it apart from the plot's other marks. */
  key: string;
  radius: number;
}

const CONTAINER = 'v-roundcorners';

/**
 * Gives marks round corners, and takes them from all others of the plot. A cut that reaches beyond its
 * mark on one side leaves the corners there as they are. Answers what "initialized" has to wait for.
 */
function roundCorners(
  root: NodeSelection,
  marks: readonly RoundMark[],
  suffix: string,
  duration?: number,
): Transition[] {
  const cut = () => drawCuts(root, marks, suffix, duration);

  if (marks.length > 0 && drawsLate()) {
    return [root.transition().duration(0).on('end', cut)];
  }
  cut();
  return [];
}

function drawCuts(
  root: NodeSelection,
  marks: readonly RoundMark[],
  suffix: string,
  duration: number | undefined,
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
  moveBoxes(cuts, new Map(cuts.nodes().map((cut, index) => [cut, marks[index]])), duration);
}

/** These browsers only take clip paths over once the marks have been painted. */
function drawsLate(): boolean {
  const isOnWindows = /Windows/.test(navigator.userAgent);
  return UADetector.isMobile() || (UADetector.isSafari() && isOnWindows);
}

export default roundCorners;
