/**
 * The logical events and the statuses through which the behaviours of one chart talk to each other.
 * The handler that answers an event, or owns a status, adds it to these interfaces beside its code.
 */

export interface Point {
  x: number;
  y: number;
}

/** What the user has done, and where. */
export interface InputData {
  /** In the window. */
  point: Point;
  /** In whole pixels of the chart. Input that a handler makes up may lack it. */
  pointToChart?: Point;
  target: Element;
  /** Of a press: its target and those above it as it went down. They may have been drawn anew since. */
  path?: readonly Element[];
  /** Written by the routing: the element that has the class which the trigger names. */
  currentTarget?: Element;
  /** The control key, or the command key. */
  ctrlKey?: boolean;
  /** Positive away from the user; 120 is one notch. */
  wheelDelta?: number;
  originalEvent?: Event;
  byKeyboard?: boolean;
}

export interface PinchData extends InputData {
  /** The distance of the fingers, as a multiple of that at the start. */
  scale: number;
}

export interface TouchChangeData extends InputData {
  totalTouchesNumber: number;
  /** Negative when fingers have been lifted. */
  changedTouchesNumber: number;
}

export type NoData = Record<never, never>;

type Gesture<Kind extends string> = `${Kind}${'start' | 'move' | 'end'}`;
export type KeyEventName =
  `${'left' | 'up' | 'right' | 'down'}arrow` | ('tab' | 'enter' | 'space' | 'plus' | 'minus');

/** The events of the monitors. Only these are matched against the targets of a trigger. */
export interface InputEvents
  extends Record<'hover' | 'click' | 'down' | 'up' | 'contextmenu' | 'wheelmove', InputData>,
    Record<Gesture<'lasso' | 'drag'> | KeyEventName | 'blur', InputData>,
    Record<Gesture<'pinch'>, PinchData> {
  touchchange: TouchChangeData;
}

export interface InteractionEvents extends InputEvents {
  afterBehaviorLoaded: NoData;
  standAloneInitialized: NoData;
  afterChartRendered: NoData;
  beforeBehaviorUnloaded: NoData;
  /** How far the plot's content is moved. */
  plotScroll: Partial<Point>;
}

export interface InteractionStatuses {
  /** Ids, the newest first. The list is replaced, never changed. */
  selectedDataPoints: readonly string[];
}

export type InputEventName = keyof InputEvents;
export type EventName = keyof InteractionEvents;

/** All handlers of one routing share the data: what one writes into it, the next sees. */
export interface LogicalEvent<Name extends EventName = EventName> {
  name: Name;
  data: InteractionEvents[Name];
}

/** With the flag only the handlers for all chart types run. No handler sees it. */
export interface FiredEvent extends LogicalEvent {
  useDefault?: boolean;
}

/** What follows an event's name when it is fired. The data may be left out where the event needs none. */
export type DataAndFlag<Name extends EventName> = NoData extends InteractionEvents[Name]
  ? [data?: InteractionEvents[Name], useDefault?: boolean]
  : [data: InteractionEvents[Name], useDefault?: boolean];
