import Geometry from '../../../ui/dom/Geometry.ts';
import type Selection from '../common/svg/Selection.ts';
import EventDispatch from '../common/util/EventDispatch.ts';
import type { InputEventName, InputEvents, LogicalEvent, Point } from './events.ts';
import scaleOf from './scaleOf.ts';

/** By flag, the events that it lets through. An event that no flag names always passes. */
export type Switches = Readonly<Record<string, readonly InputEventName[]>>;

/** A press that moves further than this many pixels is no click. */
const PRESS_DISTANCE = 4;

/** Listens to the user's input on a chart's root, and makes logical events of it. */
export abstract class BaseMonitor {
  protected readonly _root: Selection;
  private readonly _types: readonly InputEventName[];
  private readonly _switches: Switches;
  private readonly _offByDefault: readonly string[];
  private readonly _dispatch: EventDispatch;
  private readonly _listening: [on: Selection, name: string][] = [];
  private readonly _flags: Record<string, unknown> = {};

  /** All flags are on but those that are named as off. */
  constructor(
    root: Selection,
    types: readonly InputEventName[],
    switches: Switches,
    off: readonly string[],
  ) {
    this._root = root;
    this._types = types;
    this._switches = switches;
    this._offByDefault = off;
    this._dispatch = new EventDispatch(...types);
  }

  /** A point of the window in whole pixels of the element, however CSS scales that. */
  static getRelativeCoordinate(point: Point, element: Element): Point {
    const box = Geometry.boxOf(element);
    const scale = scaleOf(element);

    return {
      x: Math.round((point.x - box.x) / scale.x),
      y: Math.round((point.y - box.y) / scale.y),
    };
  }

  /** Takes the flags, such as `enableKeyboard`, from a record that may hold more. Null is the default. */
  setProperties(properties: object | undefined): this {
    Object.assign(this._flags, properties);
    return this;
  }

  setAllHandler(handler: ((event: LogicalEvent<InputEventName>) => void) | null): this {
    for (const type of this._types) {
      this._dispatch.on(type, handler);
    }
    return this;
  }

  getDispatch(): EventDispatch {
    return this._dispatch;
  }

  getMonitorEventTypes(): readonly InputEventName[] {
    return this._types;
  }

  /** Forgets a press that is under way. */
  abstract resetStatus(): void;

  destroy(): void {
    this.resetStatus();
    this._dispatch.destroy();
    for (const [target, name] of this._listening.splice(0)) {
      target.on(name, null);
    }
  }

  protected _listen<E extends Event>(
    target: Selection,
    type: string,
    react: (event: E) => void,
  ): void {
    const name = `${type}.monitor`;

    target.on(name, react);
    this._listening.push([target, name]);
  }

  protected _hasLeft(start: Point, point: Point): boolean {
    return Math.hypot(point.x - start.x, point.y - start.y) > PRESS_DISTANCE;
  }

  protected _send<Name extends InputEventName>(name: Name, data: InputEvents[Name]): void {
    const isOff = Object.entries(this._switches).some(
      ([flag, names]) =>
        names.includes(name) && !(this._flags[flag] ?? !this._offByDefault.includes(flag)),
    );

    if (!isOff) {
      const pointToChart = BaseMonitor.getRelativeCoordinate(data.point, this._root.node);
      this._dispatch.fire(name, { name, data: { ...data, pointToChart } });
    }
  }
}

export default BaseMonitor;
