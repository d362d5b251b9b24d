export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}
type Point = readonly [x: number, y: number];

const tan = (degrees: number) => Math.tan((degrees * Math.PI) / 180);
const round = (value: number) => Math.round(value * 1000) / 1000;

/** What of a shape shows for a value from 0 to 100, as a polygon that covers it. */
const filling = {
  /**
   * Grows from one corner to the opposite one, behind an edge that stands across the angle: 0 is upwards,
   * 90 to the left. The angle must lie between two of the axes.
   */
  linear({ x, y, width, height }: Box, angle: number, value: number): Point[] {
    const [right, bottom] = [x + width, y + height];
    const corners: [start: Point, end: Point][] = [
      [
        [right, bottom],
        [x, y],
      ],
      [
        [right, y],
        [x, bottom],
      ],
      [
        [x, y],
        [right, bottom],
      ],
      [
        [x, bottom],
        [right, y],
      ],
    ];
    const [start, end] = corners[Math.floor(angle / 90) % 4];
    const slope = tan(180 - angle);
    const edgeAt = ([px, py]: Point) => py - slope * px;
    const edge = edgeAt(start) + ((edgeAt(end) - edgeAt(start)) / 100) * value;
    return [start, [start[0], slope * start[0] + edge], [(start[1] - edge) / slope, start[1]]];
  },

  /** Sweeps around the centre like the hand of a clock, or against it. */
  circular(box: Box, value: number, isCounterClockwise: boolean): Point[] {
    const { x, y, width, height } = box;
    const sweep = 3.6 * value;
    const center: Point = [x + width / 2, y + height / 2];
    const offset = (base: number, size: number) => (tan(base - sweep) * size) / 2;
    const isWithin = (from: number, to: number) => from < sweep && sweep < to;
    const passed: [boolean, () => Point][] = [
      [isWithin(0, 45), () => [center[0] - offset(0, height), y]],
      [sweep >= 45, () => [x + width, y]],
      [isWithin(45, 135), () => [x + width, center[1] - offset(90, width)]],
      [sweep >= 135, () => [x + width, y + height]],
      [isWithin(135, 225), () => [center[0] + offset(180, height), y + height]],
      [sweep >= 225, () => [x, y + height]],
      [isWithin(225, 315), () => [x, center[1] + offset(270, width)]],
      [sweep >= 315, () => [x, y]],
      [sweep > 315 && sweep <= 360, () => [center[0] - offset(360, height), y]],
    ];
    const mirror = ([px, py]: Point): Point => [isCounterClockwise ? 2 * center[0] - px : px, py];
    const corners = passed.flatMap(([isPassed, point]) => (isPassed ? [mirror(point())] : []));
    return [[center[0], y], ...corners, center];
  },

  /** As the attribute of a polygon. */
  toText: (points: readonly Point[]): string =>
    points.map((point) => `${point.map(round).join(',')} `).join(''),
};

export default filling;
