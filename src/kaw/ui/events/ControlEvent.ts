/**
 * The events that controls handle: events of the document, wrapped, and events that the framework
 * makes itself. Each can carry marks, by which handlers tell others what has been done about it. The
 * marks belong to the document's event, so they are there for every wrapper of it.
 */
import type { DragSession } from '../core/dnd/DragSession.ts';
import type { Element as ControlElement } from '../core/Element.ts';
import jQuery from '../dom/jQuery.ts';
import PseudoEvents from './PseudoEvents.ts';

export interface TouchPoint {
  identifier?: number;
  target?: EventTarget | null;
  pageX: number;
  pageY: number;
  clientX: number;
  clientY: number;
}

export interface ControlEvent {
  type: string;
  target: HTMLElement;
  currentTarget: HTMLElement;
  relatedTarget?: HTMLElement | null;
  timeStamp: number;
  originalEvent?: Event;
  /** The element in which the event arose. */
  srcControl?: ControlElement | null;

  key?: string;
  code?: string;
  keyCode?: number;
  which?: number;
  button?: number;
  shiftKey?: boolean;
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;

  pageX?: number;
  pageY?: number;
  clientX?: number;
  clientY?: number;
  touches?: ArrayLike<TouchPoint>;
  targetTouches?: ArrayLike<TouchPoint>;
  changedTouches?: ArrayLike<TouchPoint>;

  /** Of "kawfocusleave": the control that gets the focus. */
  relatedControlId?: string | null;
  /** Of the events of a drag that a configuration has allowed. */
  dragSession?: DragSession;

  preventDefault(): void;
  isDefaultPrevented(): boolean;
  stopPropagation(): void;
  isPropagationStopped(): boolean;
  /** With `stopHandlers` the handlers that follow on the same element are left out too. */
  stopImmediatePropagation(stopHandlers?: boolean): void;
  isImmediatePropagationStopped(): boolean;
  isImmediateHandlerPropagationStopped(): boolean;

  /** Names of the pseudo events, such as "kawenter", that the event stands for. */
  getPseudoTypes(): string[];

  setMark(name: string, value: unknown): void;
  getMark(name: string): unknown;
  /** Without a name: a control has handled the event. */
  setMarked(name?: string): void;
  isMarked(name?: string): boolean;

  [property: string]: unknown;
}

/** A `ControlEvent` as the wrapper of elements hands it to listeners. */
// biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
export type WrappedEvent = any;

const HANDLED = 'handledByControl';

const marks = new WeakMap<object, Map<string, unknown>>();

// biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
const { stopImmediatePropagation } = (jQuery.Event as any).prototype;

const extension: Partial<ControlEvent> & ThisType<ControlEvent> = {
  getPseudoTypes() {
    return PseudoEvents.getNames(this);
  },

  setMark(name, value) {
    const owner = this.originalEvent ?? this;
    const own = marks.get(owner);
    if (own) {
      own.set(name, value);
    } else {
      marks.set(owner, new Map([[name, value]]));
    }
  },

  getMark(name) {
    return marks.get(this.originalEvent ?? this)?.get(name);
  },

  setMarked(name = HANDLED) {
    this.setMark(name, true);
  },

  isMarked(name = HANDLED) {
    return !!this.getMark(name);
  },

  stopImmediatePropagation(stopHandlers) {
    if (stopHandlers) {
      this.isImmediateHandlerPropagationStopped = () => true;
    }
    stopImmediatePropagation.call(this);
  },

  isImmediateHandlerPropagationStopped: () => false,
};

// biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
Object.assign((jQuery.Event as any).prototype, extension);
// documents may leave out one of the two names of the key
// biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
(jQuery.event as any).addProp('which', (event: KeyboardEvent) => event.which || event.keyCode);

/** Makes an event that comes from the framework and not from the document. */
function createEvent(type: string, properties: Partial<ControlEvent> = {}): ControlEvent {
  return new jQuery.Event(type, properties) as unknown as ControlEvent;
}

export default createEvent;
