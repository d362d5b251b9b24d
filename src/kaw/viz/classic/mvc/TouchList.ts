import type { Point } from './componentSpace.ts';
import UIComponent from './UIComponent.ts';

/** What is read of a touch of the document, or of a pointer that stands for one. */
export interface DomTouch {
  identifier: number;
  target: unknown;
  pageX: number;
  pageY: number;
}

export interface TouchPoint {
  identifier: number;
  target: UIComponent;
  localXY: Point;
  pageXY: Point;
}

/** Touches on components. */
export class TouchList {
  private readonly _touches: readonly TouchPoint[];

  constructor(touches: readonly TouchPoint[]) {
    this._touches = touches;
  }

  /** Leaves out touches beside all components. */
  static of(touches: ArrayLike<DomTouch>): TouchList {
    return new TouchList(Array.from(touches).flatMap((touch) => pointOf(touch) ?? []));
  }

  length(): number {
    return this._touches.length;
  }

  item(index: number): TouchPoint | undefined {
    return this._touches[index];
  }

  all(): readonly TouchPoint[] {
    return this._touches;
  }

  identifiers(): number[] {
    return this._touches.map(({ identifier }) => identifier);
  }

  /** The identifier 0 stands for none. */
  identifiedTouch(identifier?: number): TouchPoint | undefined {
    return identifier ? this._touches.find((touch) => touch.identifier === identifier) : undefined;
  }
}

function pointOf({ identifier, target, pageX: x, pageY: y }: DomTouch): TouchPoint | undefined {
  const component = UIComponent.of(target);
  if (!component) {
    return undefined;
  }
  const origin = component.pagePosition();
  return {
    identifier,
    target: component,
    localXY: { x: x - origin.x, y: y - origin.y },
    pageXY: { x, y },
  };
}

export default TouchList;
