import Geometry, { type Box } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';

/** Where the part of a chart is on the screen whose properties stand under a name. */
export interface PropertyZone {
  name: string;
  /** Each of four corners, clockwise from the top left. */
  bound: [x: number, y: number][][];
}

/** What is thinner cannot be hit. */
const LEAST_LENGTH = 1.5;

/** The zone of a drawn element; nothing when there is none to speak of. */
function propertyZone(
  name: string,
  element: NodeSelection<any, any> | null | undefined,
  trim: (box: Box) => Box = (box) => box,
): PropertyZone[] {
  const node = element?.node();
  const whole = node && Geometry.boxOf(node);

  if (!whole || whole.width <= LEAST_LENGTH || whole.height <= LEAST_LENGTH) {
    return [];
  }
  const { x, y, width, height } = trim(whole);
  const [right, bottom] = [x + width, y + height];
  return [
    {
      name,
      bound: [
        [
          [x, y],
          [right, y],
          [right, bottom],
          [x, bottom],
        ],
      ],
    },
  ];
}

export default propertyZone;
