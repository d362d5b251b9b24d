/** What the input monitors, the behaviour manager and the behaviours of a chart tell each other. */

import type { Point } from '../../chart/components/contracts.ts';
import type NodeSelection from '../svg/NodeSelection.ts';

export type InputName =
  | 'click'
  | 'hover'
  | `mouse${'down' | 'up' | 'over' | 'out' | 'leave'}`
  | 'contextmenu'
  | `${'lasso' | 'pan' | 'pinch'}${'start' | 'move' | 'end'}`;

export interface InputData {
  /** In the window; of a context menu in the page. */
  point?: Point;
  target?: Element | null;
  /** What the trigger has found, from the target on outwards. */
  currentTarget?: Element | null;
  /** The key that adds to a selection, which is another one on a Mac. Fingers have none. */
  ctrlKey?: boolean;
  button?: number;
  /** Of a pinch, with two decimals. */
  scale?: number;
  /** The gesture has been broken off, as by a second finger. */
  isCancelled?: boolean;
}

export interface InputEvent {
  name: InputName;
  data: InputData;
}

/** What sets a behaviour off: input on an element, or without an `event` a call of the chart's interface. */
export interface Trigger {
  /** "dom" unless it says "api". */
  type?: string;
  event?: InputName;
  api?: string;
  /** A regular expression for the class attribute of the element, or of one around it. Case has no meaning. */
  target?: string;
  /** "negative" wants that no element matches. */
  matchMode?: string;
  /** By which the behaviour knows what to do. */
  key: string;
}

/** The manager hands it the event, or a list of the arguments of a call. */
// biome-ignore lint/suspicious/noExplicitAny: the trigger tells which of them it is
export type Logic = (input: any, trigger: Trigger) => unknown;

export interface BehaviorDefinition {
  name: string;
  triggers: Readonly<Record<string, Trigger>>;
  logic: Logic;
  /** Beyond it no element is looked for. */
  rootNode: NodeSelection | null;
}
