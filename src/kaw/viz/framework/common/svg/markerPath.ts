import NumberUtils from '../util/NumberUtils.ts';

/** The outlines of data-point and legend markers, around the origin. */

export interface MarkerOptions {
  /** The shape's name; an unknown one gives a circle. */
  type?: string | null;
  rx: number;
  ry: number;
  /** The border is drawn on the outline, so half of it lies inside the radii and half outside. */
  borderWidth?: number;
}

type Outline = (rx: number, ry: number) => string;

const ARM = 1 / 3;
const CORNER = 0.3;
const LINE = 0.2;

const outlines = new Map<string | null | undefined, Outline>([
  ['circle', ellipse],
  ['squareWithRadius', roundedSquare],
  ['square', polygon(quarters([[-1, -1]]))],
  ['diamond', polygon(quarters([[0, -1]]))],
  ['horizontal-target-line', bar(1, LINE)],
  // callers know the misspelt name
  ['vertial-target-line', bar(LINE, 1)],
  ['squareWithLine', (rx, ry) => bar(1, LINE / 2)(rx, ry) + bar(0.55, 0.55)(rx, ry)],
  ['triangleUp', triangle(0, -1)],
  ['triangleDown', triangle(0, 1)],
  ['triangleLeft', triangle(-1, 0)],
  ['triangleRight', triangle(1, 0)],
  // biome-ignore format: the corners of one arm
  ['cross', polygon(quarters([[-ARM, -1], [ARM, -1], [ARM, -ARM]]))],
  // biome-ignore format: the corners of one arm
  ['intersection', polygon(quarters([[0, -0.4], [0.6, -1], [1, -0.6]]))],
]);

function markerPath({ type, rx, ry }: MarkerOptions): string {
  return (outlines.get(type) ?? ellipse)(NumberUtils.round(rx), NumberUtils.round(ry));
}

function ellipse(rx: number, ry: number): string {
  return `M${-rx},0A${rx},${ry} 0 1,0 ${rx},0A${rx},${ry} 0 1,0 ${-rx},0Z`;
}

function roundedSquare(rx: number, ry: number): string {
  const radius = NumberUtils.round(Math.min(rx, ry) * CORNER);
  const x = NumberUtils.round(rx - radius);
  const y = NumberUtils.round(ry - radius);
  const arc = `A${radius},${radius} 0 0,1 `;

  return (
    `M${-x},${-ry}H${x}${arc}${rx},${-y}V${y}${arc}${x},${ry}` +
    `H${-x}${arc}${-rx},${y}V${-y}${arc}${-x},${-ry}Z`
  );
}

/** Corners are given for radii of 1. */
function polygon(corners: number[][]): Outline {
  const { round } = NumberUtils;
  return (rx, ry) => `M${corners.map(([x, y]) => `${round(x * rx)},${round(y * ry)}`).join('L')}Z`;
}

// biome-ignore format: four corners
function bar(x: number, y: number): Outline {
  return polygon([[-x, -y], [x, -y], [x, y], [-x, y]]);
}

function triangle(tipX: number, tipY: number): Outline {
  return polygon([
    [tipX, tipY],
    [-tipX - tipY, -tipY + tipX],
    [-tipX + tipY, -tipY - tipX],
  ]);
}

/** The corners, and again after each of three quarter turns. */
function quarters(corners: number[][]): number[][] {
  return [
    ...corners,
    ...corners.map(([x, y]) => [-y, x]),
    ...corners.map(([x, y]) => [-x, -y]),
    ...corners.map(([x, y]) => [y, -x]),
  ];
}

export default markerPath;
