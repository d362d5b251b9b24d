/** Questions about the points of a touch event. */
interface TouchPoint {
  identifier?: number;
  target?: EventTarget | null;
}

const touch = {
  /** The point with that identifier, or with that of another point. */
  find<Point extends TouchPoint>(
    touches: ArrayLike<Point> | null | undefined,
    wanted: number | TouchPoint,
  ): Point | undefined {
    const identifier = typeof wanted === 'number' ? wanted : wanted.identifier;
    return Array.from(touches ?? []).find((point) => point.identifier === identifier);
  },

  /** How many of the points lie on the element with that id, or inside it. */
  countContained(touches: ArrayLike<TouchPoint> | null | undefined, id: string): number {
    const element = document.getElementById(id);
    const isInside = ({ target }: TouchPoint) =>
      target instanceof Node && element?.contains(target);
    return Array.from(touches ?? []).filter(isInside).length;
  },
};

export default touch;
