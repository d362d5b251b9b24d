import NumberUtils from '../../framework/common/util/NumberUtils.ts';

/** A shape by the name that plots know it by; an unknown one is a square. */
export interface MarkerRequest {
  type?: string | null;
  /** Half the width and half the height, with the border. */
  rx: number;
  ry: number;
  borderWidth?: number | null;
}

/** A path around the origin, from the largest x and y. */
type Outline = (x: number, y: number) => string;
type Corners = readonly (readonly [x: number, y: number])[];

/** What a rounded corner takes of the shorter side, and an arm of the cross of the whole. */
const CORNER = 0.3;
const ARM = 1 / 3;
const { round } = NumberUtils;

const triangleUp = polygon([0, -1], [1, 1], [-1, 1]);
const triangleDown = polygon([0, 1], [-1, -1], [1, -1]);
const triangleLeft = polygon([-1, 0], [1, -1], [1, 1]);
const triangleRight = polygon([1, 0], [-1, 1], [-1, -1]);
const square = crossing([-1, -1], [1, -1], [1, 1], [-1, 1]);

const OUTLINES = new Map<string, Outline>([
  ['circle', (x, y) => `M${-x},0A${x},${y} 0 1,0 ${x},0A${x},${y} 0 1,0 ${-x},0z`],
  ['cross', cross],
  ['diamond', polygon([0, -1], [1, 0], [0, 1], [-1, 0])],
  ['triangle-up', triangleUp],
  ['triangleUp', triangleUp],
  ['triangle-down', triangleDown],
  ['triangleDown', triangleDown],
  ['triangle-left', triangleLeft],
  ['triangleLeft', triangleLeft],
  ['triangle-right', triangleRight],
  ['triangleRight', triangleRight],
  // biome-ignore format: one arm a line
  ['intersection', crossing(
    [0, -0.4], [0.6, -1], [1, -0.6],
    [0.4, 0], [1, 0.6], [0.6, 1],
    [0, 0.4], [-0.6, 1], [-1, 0.6],
    [-0.4, 0], [-1, -0.6], [-0.6, -1],
  )],
  ['squareWithRadius', roundedSquare],
]);

/**
 * The outline of a marker. That of one without extent has the same commands, with all numbers 0, so a
 * marker can grow out of it.
 */
function markerPath({ type, rx, ry, borderWidth }: MarkerRequest): string {
  const [x, y] = [rx, ry].map((radius) => round(Math.max(radius - (borderWidth ?? 0) / 2, 0)));
  return (OUTLINES.get(type ?? '') ?? square)(x, y);
}

/** Corners are those of a marker that reaches from -1 to 1. */
function polygon(...corners: Corners): Outline {
  return (x, y) => {
    const [first, ...others] = pointsOf(corners, x, y);
    return `M${first}L${others.join(' ')}Z`;
  };
}

function crossing(...corners: Corners): Outline {
  return (x, y) => `M${pointsOf(corners, x, y).join('L')}Z`;
}

function pointsOf(corners: Corners, x: number, y: number): string[] {
  return corners.map((corner) => `${round(corner[0] * x)},${round(corner[1] * y)}`);
}

function cross(x: number, y: number): string {
  const [a, b] = [round(x * ARM), round(y * ARM)];
  return `M${-a},${-y}H${a}V${-b}H${x}V${b}H${a}V${y}H${-a}V${b}H${-x}V${-b}H${-a}Z`;
}

function roundedSquare(x: number, y: number): string {
  const radius = Math.min(x, y) * CORNER;
  const [a, b] = [round(x - radius), round(y - radius)];

  return (
    `M${-a},${-y}L${a},${-y}Q${x},${-y} ${x},${-b}L${x},${b}Q${x},${y} ${a},${y}` +
    `L${-a},${y}Q${-x},${y} ${-x},${b}L${-x},${-b}Q${-x},${-y} ${-a},${-y}Z`
  );
}

export default markerPath;
