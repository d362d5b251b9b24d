/*
 * Holds what the mouse and touch monitors share: a dispatcher for the chart's events, the
 * properties that can silence them, and the names under which they listen. A subclass sets the
 * root, registers its listeners through `_listen`, and hands what it makes of them to `_send`,
 * which checks the event's switch before it dispatches. `destroy` takes the listeners off again
 * and ends the triggers.
 */
import type { Point } from '../../chart/components/contracts.ts';
import createDispatcher, { type Dispatcher } from '../svg/createDispatcher.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type { InputData, InputName } from './contract.ts';

/** By event, the property that switches it off. An event without one always passes. */
export type Switches = Partial<Record<InputName, string>>;

/** Those that mouse and fingers share. */
const SHARED: Switches = {
  click: 'enableClick',
  hover: 'enableHover',
  mousedown: 'enableMouseDown',
  mouseup: 'enableMouseUp',
  mouseover: 'enableMouseOver',
  mouseout: 'enableMouseOut',
};
const NAMESPACE = 'monitor';

/** Makes the events of a chart's interaction from those of the document. */
export abstract class BaseMonitor {
  /** A press that ends farther away, in pixels, is no click. */
  static readonly CLICK_DISTANCE = 10;

  protected _root: NodeSelection | null = null;
  private readonly _events: Dispatcher<InputName>;
  private readonly _switches: Switches;
  private readonly _listening = new Set<string>();
  private _properties: Record<string, unknown> = {};

  constructor(types: readonly InputName[], switches?: Switches) {
    this._events = createDispatcher(...types);
    this._switches = { ...SHARED, ...switches };
  }

  getDispatch(): Dispatcher<InputName> {
    return this._events;
  }

  setProperties(properties: object): void {
    Object.assign(this._properties, properties);
  }

  destroy(): void {
    for (const name of this._listening) {
      this._root?.on(name, null);
    }
    this._listening.clear();
    this._root = null;
    this._properties = {};
    // `on` is the dispatcher's own method, so it is left out; what remains are the triggers of the
    // events.
    const { on: _, ...triggers } = this._events;
    for (const trigger of Object.values(triggers)) {
      trigger.destroy();
    }
  }

  /**
   * Only an explicit false switches off: a property that has never been set counts as on.
   */
  protected _isOn(property: string | undefined): boolean {
    return !property || this._properties[property] !== false;
  }

  /**
   * Here a property that has never been set counts as off.
   */
  protected _isSet(property: string): boolean {
    return Boolean(this._properties[property]);
  }

  /**
   * `_root` must be set before. A repeated registration, as after another drawing, adds no second
   * name to the set.
   */
  protected _listen<E extends Event>(
    type: string,
    react: (event: E) => void,
    isCaptured = false,
  ): void {
    const name = `${type}.${NAMESPACE}`;

    this._listening.add(name);
    this._root!.on<E>(name, react, isCaptured);
  }

  protected _send(name: InputName, data: InputData): void {
    if (this._isOn(this._switches[name])) {
      this._events[name]({ name, data });
    }
  }

  /**
   * From (100, 100) to (106, 108) the distance is exactly 10, still a click; to (107, 108) it is
   * about 10.6 and none. Without a known start there is no click.
   */
  protected _isClick(start: Point | undefined, end: Point): boolean {
    const { CLICK_DISTANCE } = BaseMonitor;
    return Boolean(start && Math.hypot(end.x - start.x, end.y - start.y) <= CLICK_DISTANCE);
  }
}

export default BaseMonitor;
