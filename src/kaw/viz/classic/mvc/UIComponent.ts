import type { Size } from '../../../ui/dom/Geometry.ts';
import jQuery from '../../../ui/dom/jQuery.ts';
import type { Box } from '../../chart/components/contracts.ts';
import Observable, { type ObservableConfig } from '../base/Observable.ts';
import LinkedHashSet from '../base/utils/LinkedHashSet.ts';
import autosizing from './autosizing.ts';
import type { Point, PointArguments } from './componentSpace.ts';
import componentSpace from './componentSpace.ts';
import type { TouchListener } from './FrameInput.ts';
import type MouseEvent from './MouseEvent.ts';
import Sight from './Sight.ts';

export interface UIComponentOptions extends ObservableConfig {
  /** The beginning of the component's id. */
  id?: string;
  hidden?: boolean;
  autoResizingMask?: number;
  pin?: Point;
  position?: Point;
  size?: Size | { w: number; h: number };
}

type Reaction = (old: never, present: never) => void;

const STYLE = {
  position: 'relative',
  overflow: 'visible',
  'font-size': '10px',
  'box-sizing': 'border-box',
  '-moz-box-sizing': 'border-box',
  '-ms-box-sizing': 'border-box',
  '-webkit-box-sizing': 'border-box',
  '-webkit-user-select': 'none',
  '-webkit-tap-highlight-color': 'rgba(0,0,0,0)',
};
/** Under which name an element knows its component. */
const DATA_NAME = 'selfComp';
/** Masks from here on are ignored in the options. */
const MASK_LIMIT = 32;

let count = 0;

/**
 * A rectangle of the engine's user interface, with an element of its own. Components stand in a tree:
 * each has its place in its parent, follows the size of that, and hands mouse events on to it.
 */
export class UIComponent extends Observable {
  static readonly Autosizing = autosizing.Autosizing;

  readonly id: string;
  readonly container: HTMLElement = document.createElement('div');
  /** The top of the tree; that is its own root. */
  root?: UIComponent;
  parent?: UIComponent;
  /** The last one lies in front. */
  readonly children = new LinkedHashSet<UIComponent>(({ id }) => id);
  readonly gestureDetectors: TouchListener[] = [];
  /** Without it the component lays its children out itself, in `doLayout`. */
  autoResizable = true;
  /** How the component follows its parent's size: flags of `Autosizing`. */
  autoResizingMask = 0;
  readonly sight = new Sight(this);

  private _place: Point = { x: 0, y: 0 };
  private _pin: Point = { x: 0.5, y: 0.5 };
  private _size: Size = { width: 1, height: 1 };

  /** What the component does itself when it has changed. */
  private readonly _reactions: Record<string, Reaction> = {
    sizeChanged: (old: Size, size: Size) => this._resized(old, size, this._pin.x || this._pin.y),
    widthChanged: (old: number, width: number) =>
      this._resized({ ...this._size, width: old }, { ...this._size, width }, this._pin.x),
    heightChanged: (old: number, height: number) =>
      this._resized({ ...this._size, height: old }, { ...this._size, height }, this._pin.y),
    positionChanged: () => this._placeElement(),
    pinChanged: () => this._placeElement(),
  };

  constructor(options: UIComponentOptions = {}) {
    super(options);
    const { id = 'UIComp', hidden, autoResizingMask = 0, pin, position, size } = options;

    this.id = `${id}_${++count}`;
    this.container.id = this.id;
    jQuery(this.container).data(DATA_NAME, this);
    for (const [name, value] of Object.entries(STYLE)) {
      this.container.style.setProperty(name, value);
    }
    if (autoResizingMask < MASK_LIMIT) {
      this.autoResizingMask = autoResizingMask;
    }
    if (hidden) {
      this.markHide();
    }
    this._pin = pin ? pointOf([pin]) : this._pin;
    this._size = size ? sizeOf([size]) : this._size;
    this._resizeElement(this._size);
    if (position) {
      this._place = pointOf([position]);
      this._placeElement();
    }
    this.on(this._reactions);
  }

  /** The component in whose element the node lies. */
  static of(node: unknown): UIComponent | undefined {
    for (let element = node as Element | null; element; element = element.parentElement) {
      const component = jQuery(element).data(DATA_NAME);
      if (component) {
        return component;
      }
    }
    return undefined;
  }

  get events(): string[] {
    return [
      ...['beforeShow', 'afterShow', 'beforeHide', 'afterHide'],
      ...['sizeChanged', 'widthChanged', 'heightChanged', 'positionChanged', 'pinChanged'],
      ...['click', 'dblclick', 'mousedown', 'mouseup', 'mouseenter', 'mouseleave', 'mousemove'],
    ];
  }

  /** The component's own reaction to its changes can't be removed. */
  override un(...given: Parameters<Observable['un']>): void {
    const [type] = given;

    super.un(...given);
    if (given.length === 1 && Object.hasOwn(this._reactions, type)) {
      this.on(type, this._reactions[type]);
    }
  }

  // Place and size. Each reads without arguments; otherwise it writes, and answers the component

  /** Where the pin point lies in the parent. */
  position(): Point;
  position(...position: [Point] | [x: number, y: number]): this;
  position(...given: [] | [Point] | [number, number]): Point | this {
    if (given.length === 0) {
      return { ...this._place };
    }
    const old = this._place;
    this._place = pointOf(given);
    return this._tell('positionChanged', old, this._place);
  }

  size(): Size;
  size(...size: [Size] | [width: number, height: number]): this;
  size(...given: [] | [Size] | [number, number]): Size | this {
    if (given.length === 0) {
      return { ...this._size };
    }
    const old = this._size;
    this._size = sizeOf(given);
    return this._tell('sizeChanged', old, this._size);
  }

  width(): number;
  width(width: number): this;
  width(width?: number): number | this {
    return this._length('width', width);
  }

  height(): number;
  height(height: number): this;
  height(height?: number): number | this {
    return this._length('height', height);
  }

  /** The point that `position` places, as shares of width and height. */
  pin(): Point;
  pin(...pin: [Point] | [x: number, y: number]): this;
  pin(...given: [] | [Point] | [number, number]): Point | this {
    if (given.length === 0) {
      return { ...this._pin };
    }
    const old = this._pin;
    this._pin = pointOf(given);
    return this._tell('pinChanged', old, this._pin);
  }

  /** The component's rectangle in its parent. */
  frame(): Box;
  frame(...frame: [Box] | [x: number, y: number, width: number, height: number]): this;
  frame(...given: [] | [Box] | [number, number, number, number]): Box | this {
    const { _place: place, _size: size, _pin: pin } = this;

    if (given.length === 0) {
      return { x: place.x - pin.x * size.width, y: place.y - pin.y * size.height, ...size };
    }
    const [x, y, width, height] = given.length === 1 ? boxNumbers(given[0]) : given.map(Number);
    this._size = { width, height };
    this._place = { x: x + width * pin.x, y: y + height * pin.y };
    return this._tell('sizeChanged', size, this._size)._tell('positionChanged', place, this._place);
  }

  // The tree

  append(child?: UIComponent): this | undefined {
    if (!child) {
      return undefined;
    }
    child.detach();
    this.children.add(child);
    this.container.append(child.container);
    child._join(this);
    return this;
  }

  detach(): this {
    const { parent } = this;

    if (parent) {
      const wasVisible = this.visibility();
      parent.children.remove(this);
      this.container.remove();
      this.parent = undefined;
      this._spreadRoot(undefined);
      this.sight.detach(wasVisible);
    }
    return this;
  }

  insertBefore(sibling: UIComponent): this {
    return this._insert(sibling, 'before');
  }

  insertAfter(sibling: UIComponent): this {
    return this._insert(sibling, 'after');
  }

  bringToFront(): this {
    if (this.parent && this.parent.children.last() !== this) {
      this.parent.children.moveToLast(this);
      this.parent.container.append(this.container);
    }
    return this;
  }

  sendToBack(): this {
    if (this.parent && this.parent.children.first() !== this) {
      this.parent.children.moveToFirst(this);
      this.parent.container.prepend(this.container);
    }
    return this;
  }

  // What is seen

  visibility(): boolean {
    return this.sight.isVisible();
  }

  /** Tells that the tree is in the document now. Who holds a tree says so to its top component. */
  markAttached(): void {
    if (!this.parent) {
      this._spreadRoot(this);
    }
    this.sight.attach();
  }

  markDetached(): void {
    this.sight.detach();
  }

  markHide(): void {
    this.sight.hide();
  }

  markShow(): void {
    this.sight.show();
  }

  // Points and mouse events

  /** Brings a point from another component's space, or else the root's, into this one's. */
  pointFrom(...given: PointArguments): Point {
    const { point, other } = componentSpace.read(given);
    return componentSpace.convert(point, this, other);
  }

  /** Brings a point of this component's space into that of another, or else of the root. */
  pointTo(...given: PointArguments): Point {
    const { point, other = this.root } = componentSpace.read(given);
    return this.root ? componentSpace.convert(point, other!, this) : point;
  }

  /** The visible component below the point, which is in this one's space: the one in front, and deepest. */
  hitTest(...given: [Point] | [x: number, y: number]): UIComponent | undefined {
    return componentSpace.hitTest(this, pointOf(given));
  }

  /** Where the element is in the page. */
  pagePosition(): Point {
    const { left, top } = jQuery(this.container).offset() ?? { left: 0, top: 0 };
    return { x: left, y: top };
  }

  /** Fires the event here and then on each component around this one, until a listener stops it. */
  fireMouseEvent(event: MouseEvent): void {
    this.fireEvent(event.type, event);

    if (this.parent && event.shouldBubble()) {
      const { x, y } = this.frame();
      const local = event.currentLocalXY;

      event.currentTarget = this.parent;
      event.currentLocalXY = { x: local.x + x, y: local.y + y };
      this.parent.fireMouseEvent(event);
    }
  }

  /** The detector watches this component from now on. */
  addGestureDetector(detector: TouchListener & { watchedComponent?: UIComponent }): void {
    this.gestureDetectors.push(detector);
    detector.watchedComponent = this;
  }

  /** Ends the component with all below it. */
  destroy(): void {
    if (this.parent) {
      this.detach();
    } else {
      this.markDetached();
    }
    for (const child of this.children.values()) {
      child.destroy();
    }
    this.doDestroy();
    jQuery(this.container).remove();
    this.gestureDetectors.length = 0;
    this.purgeListeners();
  }

  // What subclasses do at these moments

  doBeforeShow(): void {}

  doAfterShow(): void {}

  doBeforeHide(): void {}

  doAfterHide(): void {}

  doContentResize(_old: Size, _size: Size): void {}

  doLayout(): void {}

  doDestroy(): void {}

  /** Whether a point within the frame lies on what the component shows. */
  pointContent(_x: number, _y: number): boolean {
    return true;
  }

  /** Only a new value is told. */
  private _tell<Value extends object>(type: string, old: Value, value: Value): this {
    if (Object.entries(value).some(([name, part]) => part !== old[name as keyof Value])) {
      this.fireEvent(type, { ...old }, { ...value });
    }
    return this;
  }

  private _length(name: keyof Size, length: number | undefined): number | this {
    if (length === undefined) {
      return this._size[name];
    }
    return length > 0 ? this.size({ ...this._size, [name]: length }) : this;
  }

  private _resized(old: Size, size: Size, isPinned: unknown): void {
    this._resizeElement(size);
    if (isPinned) {
      this._placeElement();
    }
    this.doContentResize(old, size);

    if (this.autoResizable) {
      for (const child of this.children.values()) {
        child.frame(autosizing.follow(child.frame(), child.autoResizingMask, old, size));
      }
    } else {
      this.doLayout();
    }
  }

  private _resizeElement({ width, height }: Size): void {
    Object.assign(this.container.style, { width: `${width}px`, height: `${height}px` });
  }

  private _placeElement(): void {
    const { x, y } = this.frame();
    Object.assign(this.container.style, { left: `${x}px`, top: `${y}px` });
  }

  private _insert(sibling: UIComponent, where: 'before' | 'after'): this {
    const { parent } = sibling;

    if (parent && sibling !== this) {
      this.detach();
      parent.children[where === 'before' ? 'insertBefore' : 'insertAfter'](this, sibling);
      sibling.container[where](this.container);
      this._join(parent);
    }
    return this;
  }

  private _join(parent: UIComponent): void {
    this.parent = parent;
    this._spreadRoot(parent.root);
    if (parent.sight.isAttached) {
      this.markAttached();
    }
  }

  private _spreadRoot(root: UIComponent | undefined): void {
    const open: UIComponent[] = [this];

    for (let component = open.pop(); component; component = open.pop()) {
      component.root = root;
      open.push(...component.children.values());
    }
  }
}

function pointOf(given: readonly [Point] | readonly number[]): Point {
  const [x, y] = typeof given[0] === 'object' ? [given[0].x, given[0].y] : (given as number[]);
  return { x: Number(x), y: Number(y) };
}

function sizeOf(given: readonly [UIComponentOptions['size']] | readonly number[]): Size {
  const [size] = given;

  if (typeof size === 'object') {
    const { width, height } = 'w' in size ? { width: size.w, height: size.h } : size;
    return { width: Number(width), height: Number(height) };
  }
  return { width: Number(size), height: Number(given[1]) };
}

function boxNumbers({ x, y, width, height }: Box): number[] {
  return [x, y, width, height].map(Number);
}

export default UIComponent;
