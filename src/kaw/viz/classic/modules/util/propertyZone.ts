import Geometry, { type Box } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import cornersOf, { type Corners } from './cornersOf.ts';

/** Where the part of a chart is on the screen whose properties stand under a name. */
export interface PropertyZone {
  name: string;
  /** Each of four corners, clockwise from the top left. */
  bound: Corners[];
}

/** What is thinner cannot be hit. */
const LEAST_LENGTH = 1.5;

/** The zone of a drawn element; nothing when there is none to speak of. */
function propertyZone(
  name: string,
  element: NodeSelection | null | undefined,
  trim: (box: Box) => Box = (box) => box,
): PropertyZone[] {
  const node = element?.node();
  const whole = node && Geometry.boxOf(node);

  if (!whole || whole.width <= LEAST_LENGTH || whole.height <= LEAST_LENGTH) {
    return [];
  }
  return [{ name, bound: [cornersOf(trim(whole))] }];
}

export default propertyZone;
