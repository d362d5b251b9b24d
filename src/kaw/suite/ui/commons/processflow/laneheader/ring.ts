import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import type { ProcessFlowLaneHeader } from '../../ProcessFlowLaneHeader.ts';
import type { LaneState } from '../layout/laneStates.ts';

/** In units of the picture, a square of 56. */
const CENTER = 28;
const OUTER_CIRCLE = { radius: 24, width: 1 };
const INNER_RADIUS = 22;
const THICKNESS = 5;
/** Half of what lies between two sectors, in radians. */
const HALF_GAP = Math.PI / 80;
/** Of the ring, for a state that has any nodes. */
const LEAST_SHARE = 0.02;

const CLASS = 'suiteUiCommonsProcessFlowHeaderIcon';
const SLOTS = ['Positive', 'Negative', 'Neutral', 'Planned', 'Critical'];
const colorOf = (slot: number) => `suiteUiProcessFlowLaneHeader${SLOTS[slot]}`;

/** The ring around the icon of a lane: how its nodes divide among the states. */
const ring = {
  render(rm: RendererInterface, header: ProcessFlowLaneHeader): void {
    const states = header.getState();
    writeCircle(rm, header.getId('donut-circle'), OUTER_CIRCLE);
    if (!states?.length) {
      return;
    }
    const shares = ring.rescale(ring.rescale(slotsOf(states)), LEAST_SHARE);
    const count = shares.filter((share) => share > 0).length;
    if (count <= 1) {
      const slot = shares.findIndex((share) => share > 0);
      const radius = INNER_RADIUS + THICKNESS / 2;
      const color = colorOf(slot < 0 ? SLOTS.indexOf('Neutral') : slot);
      const circle = { radius, width: THICKNESS };
      writeCircle(rm, header.getId('donut-circle-inner'), circle, color);
      return;
    }
    writeSectors(rm, header, shares, count);
  },

  /** So that the positive values add up to one, with none below the least. */
  rescale(values: readonly number[], least = 0): number[] {
    const positive = values.filter((value) => value > 0);
    const sum = positive
      .filter((value) => value > least)
      .reduce((all, one) => all + one - least, 0);
    const rest = 1 - positive.length * least;
    return values.map((value) =>
      value <= 0 ? 0 : value <= least ? least : ((value - least) * rest) / sum + least,
    );
  },

  /** The outline of a part of the ring. Angles run clockwise from the right. */
  sectorPath(start: number, end: number, inner = INNER_RADIUS, outer = inner + THICKNESS): string {
    const point = (angle: number, radius: number) =>
      [Math.cos(angle), Math.sin(angle)]
        .map((part) => (CENTER + radius * part).toFixed(3))
        .join(',');
    const isLarge = (end - start) % (2 * Math.PI) > Math.PI ? 1 : 0;
    return [
      `M${point(start, inner)}`,
      `L${point(start, outer)}`,
      `A${outer},${outer} 0 ${isLarge} 1 ${point(end, outer)}`,
      `L${point(end, inner)}`,
      `A${inner},${inner} 0 ${isLarge} 0 ${point(start, inner)}`,
      'z',
    ].join('');
  },
};

export default ring;

/** Unknown states count as planned. */
function slotsOf(states: readonly LaneState[]): number[] {
  const values = SLOTS.map(() => 0);
  for (const { state, value } of states) {
    const slot = SLOTS.indexOf(state);
    values[slot < 0 ? SLOTS.indexOf('Planned') : slot] = value;
  }
  return values;
}

function writeCircle(
  rm: RendererInterface,
  id: string,
  { radius, width }: { radius: number; width: number },
  color?: string,
): void {
  rm.openStart('circle', id).class(`${CLASS}Fill`);
  if (color) {
    rm.class(color);
  }
  rm.attr('stroke-width', width).attr('cx', CENTER).attr('cy', CENTER).attr('r', radius);
  rm.openEnd().close('circle');
}

function writeSectors(
  rm: RendererInterface,
  header: ProcessFlowLaneHeader,
  shares: readonly number[],
  count: number,
): void {
  const room = 1 - (count * HALF_GAP) / Math.PI;
  let start = -Math.PI / 2;
  let index = 0;

  for (const [slot, share] of shares.entries()) {
    if (share > 0) {
      const end = start + 2 * Math.PI * share * room;
      rm.openStart('path', header.getId(`donut-segment-${index++}`)).attr('opacity', '1');
      rm.attr('d', ring.sectorPath(start, end)).class(colorOf(slot)).openEnd().close('path');
      start = end + 2 * HALF_GAP;
    }
  }
}
