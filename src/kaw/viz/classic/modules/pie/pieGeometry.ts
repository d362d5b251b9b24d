import type { Sector } from '../../../chart/components/plots/types.ts';

/** A selected sector moves out by this share of the radius, and stays inside the plot. */
const OFFSET = 0.08;
const PADDING_RATIO = 1 + OFFSET;
/** From how many times its base on the shorter side a plot has that part of the padding. */
const PADDING_STEPS = [
  { least: 2, part: 1 },
  { least: 1 / 2, part: 1 / 4 },
  { least: 1 / 4, part: 1 / 8 },
];
const HOLE = 0.5;

/** How large a flat pie is, and what each of its members has of it. */
const pieGeometry = {
  OFFSET,

  radius(width: number, height: number, maximum = Infinity): number {
    const room = Math.min(width, height) / 2 - paddingOf(width, height);
    return Math.max(Math.min(room, maximum), 0);
  },

  holeRadius: (radius: number): number => HOLE * radius,

  /** Clockwise from the top, in the order of the values. Those that are not above 0 have no angle. */
  angles(values: readonly (number | null)[]): Pick<Sector, 'startAngle' | 'endAngle'>[] {
    const parts = values.map((value) => Math.max(value ?? 0, 0));
    const total = parts.reduce((sum, part) => sum + part, 0);
    let endAngle = 0;

    return parts.map((part) => {
      const startAngle = endAngle;
      endAngle += part > 0 ? (part / total) * 2 * Math.PI : 0;
      return { startAngle, endAngle };
    });
  },
};

function paddingOf(width: number, height: number): number {
  const base = ((PADDING_RATIO - 1) / PADDING_RATIO / 2) * height;
  const step = PADDING_STEPS.find(({ least }) => Math.min(width, height) >= least * base);

  return base * (step?.part ?? 0);
}

export default pieGeometry;
