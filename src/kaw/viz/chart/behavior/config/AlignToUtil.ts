/** Puts a tooltip beside an element of a legend that stands left or right of the plot. */
import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../framework/interaction/events.ts';
import type { InteractionService } from '../../../framework/interaction/InteractionService.ts';
import type { TooltipPosition } from './tooltip/types.ts';

/** The middle of an element's left or right edge. */
type Anchor = 'l' | 'r';

export interface Alignment {
  /** What is moved. The tooltip fills in the element: itself, or its part that the selector finds. */
  source: { pos: Anchor; dom?: Element | null; selector?: string };
  target: { pos: Anchor; dom: Element };
  aspects?: 'x' | 'y' | 'xy';
}

export interface AnchoredTooltipData<Targets> {
  isAnchored: true;
  point: TooltipPosition;
  targets: Targets;
  forceStyle: Record<string, string>;
}

interface PointerEvent {
  data: { point: TooltipPosition };
}

const GAP = 10;

/** By the legend's position: the edges that meet, and the gap between them. */
const BESIDE = new Map<unknown, { own: Anchor; other: Anchor; x: number }>([
  ['left', { own: 'l', other: 'r', x: GAP }],
  ['right', { own: 'r', other: 'l', x: -GAP }],
]);

const AlignToUtil = {
  /** How far the source has to move. Of two records for one direction the later counts. */
  calculate(alignments: Alignment | Alignment[]): Partial<Point> {
    const move: Partial<Point> = {};

    for (const { source, target, aspects = 'xy' } of [alignments].flat()) {
      if (source.dom) {
        const [from, to] = [anchorOf(source.dom, source.pos), anchorOf(target.dom, target.pos)];
        for (const aspect of (['x', 'y'] as const).filter((name) => aspects.includes(name))) {
          move[aspect] = to[aspect] - from[aspect];
        }
      }
    }
    return move;
  },

  /** The alignment is written into the event's own point. */
  getTooltipData<Targets>(
    event: PointerEvent,
    service: InteractionService,
    targets: Targets,
    element: Element,
  ): AnchoredTooltipData<Targets> {
    return anchored(event, service, targets, (beside) => beside(element));
  },

  /** Level with one element, and beside another. */
  getMBCTooltipData<Targets>(
    event: PointerEvent,
    service: InteractionService,
    targets: Targets,
    elementForY: Element,
    elementForX: Element,
  ): AnchoredTooltipData<Targets> {
    return anchored(event, service, targets, (beside) => [
      { ...beside(elementForY), aspects: 'y' },
      { ...beside(elementForX), aspects: 'x' },
    ]);
  },
};

export default AlignToUtil;

function anchorOf(element: Element, anchor: Anchor): Point {
  const { x, y, width, height } = Geometry.boxOf(element);
  return { x: anchor === 'l' ? x : x + width, y: y + height / 2 };
}

function anchored<Targets>(
  { data: { point } }: PointerEvent,
  service: InteractionService,
  targets: Targets,
  align: (beside: (element: Element) => Alignment) => Alignment | Alignment[],
): AnchoredTooltipData<Targets> {
  const side = BESIDE.get(service.getModule('legendGroup')?.getPosition());

  if (side) {
    point.offset = { x: side.x };
    point.alignTo = align((dom) => ({
      source: { pos: side.own },
      target: { dom, pos: side.other },
    }));
  }
  return { isAnchored: true, point, targets, forceStyle: { padding: '0px' } };
}
