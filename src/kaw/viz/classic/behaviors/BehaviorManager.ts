/*
 * Connects the monitors of mouse and fingers with the registered behaviours. Each trigger of a
 * behaviour becomes an entry of its own; an event from a monitor goes through the entries in
 * order, and those whose event name and element fit have their logic run. Calls by name take the
 * other way, through `apiTrigger`, and look at no element. Behaviours and properties may be set
 * before the first `initialize`, since both are kept here until monitors exist.
 */
import pointerInUse from '../../framework/common/util/pointerInUse.ts';
import type { EventManager } from '../modules/event/Manager.ts';
import GlobalConstants from '../modules/GlobalConstants.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import elementutil from '../util/elementutil.ts';
import type { BehaviorDefinition, InputEvent, InputName, Logic, Trigger } from './contract.ts';
import MouseMonitor from './MouseMonitor.ts';
import TouchMonitor from './TouchMonitor.ts';

interface Entry {
  name: string;
  trigger: Trigger;
  pattern: RegExp | null;
  logic: Logic;
  root: Element | null;
}

const DOM_TRIGGER = 'dom';
const API_TRIGGER = 'api';
const LAYER = 'v-eventLayer';
const { NEGATIVE } = GlobalConstants.TRIGGER.CSS.MATCHMODE;
/** Mouse and fingers have these in common. */
const SHARED: readonly InputName[] = [
  ...(['click', 'hover', 'lassostart', 'lassomove', 'lassoend'] as const),
  ...(['mousedown', 'mouseup', 'mouseover', 'mouseout', 'mouseleave'] as const),
];
const GESTURES: readonly InputName[] = [
  ...(['panstart', 'panmove', 'panend', 'pinchstart', 'pinchmove', 'pinchend'] as const),
];

/** Brings the input on a chart, and the calls that concern its selection, to the chart's behaviours. */
export class BehaviorManager {
  static readonly DOM_TRIGGER = DOM_TRIGGER;
  static readonly API_TRIGGER = API_TRIGGER;

  /** In the order in which they have been registered. */
  private _entries: readonly Entry[] = [];
  private _monitors: readonly (MouseMonitor | TouchMonitor)[] = [];
  private _endFollowing?: () => void;
  private _layer: NodeSelection | null = null;
  private _properties: object = {};

  /** Begins to listen to a drawn chart. It is called after every drawing. */
  initialize(root: NodeSelection, eventManager: EventManager): void {
    // The layer is made once and kept, but the chart's size may differ after a drawing, so it is
    // copied each time.
    this._layer ??= createLayer(root);
    this._layer.attr('width', root.attr('width')).attr('height', root.attr('height'));

    if (this._monitors.length === 0) {
      this._endFollowing = pointerInUse.follow(root.node()!);
      this._monitors = [
        this._hear(new MouseMonitor(), [...SHARED, 'contextmenu']),
        this._hear(new TouchMonitor(), [...SHARED, ...GESTURES]),
      ];
    }
    // The monitors outlive a drawing, yet they are given the root each time. Properties come
    // first, so that those set before the monitors existed already count.
    for (const monitor of this._monitors) {
      monitor.setProperties(this._properties);
      monitor.registerEvent(root, eventManager);
    }
  }

  /** What the monitor is to know, such as which events to leave out. */
  setProperties(properties: object): void {
    this._properties = { ...this._properties, ...properties };
    for (const monitor of this._monitors) {
      monitor.setProperties(properties);
    }
  }

  registerNewBehavior({ name, triggers, logic, rootNode }: BehaviorDefinition): void {
    const root = rootNode?.node() ?? null;
    const entries = Object.values(triggers).map((trigger): Entry => {
      // Without the "g" flag `test` keeps no position between calls, so one pattern can serve for
      // all events.
      const pattern = trigger.target ? new RegExp(trigger.target, 'i') : null;
      // The spread comes after the default, so a type that the trigger names itself wins.
      return { name, trigger: { type: DOM_TRIGGER, ...trigger }, pattern, logic, root };
    });
    // A name that is already there gets further entries and does not lose its old ones. The array
    // is replaced, not changed: an event that is being handled goes on with the entries it began
    // with.
    this._entries = [...this._entries, ...entries];
  }

  removeBehavior(name: string): void {
    this._entries = this._entries.filter((entry) => entry.name !== name);
  }

  /** Answers what the last behaviour answers. */
  apiTrigger(name: string, ...given: unknown[]): unknown {
    // Every matching logic runs, each with its own copy of the arguments as one list. Without a
    // match the answer is undefined.
    return this._entries
      .filter(({ trigger }) => trigger.type === API_TRIGGER && trigger.api === name)
      .map(({ logic, trigger }) => logic([...given], trigger))
      .at(-1);
  }

  /**
   * The properties stay, so a later `initialize` hands them to the new monitors.
   */
  destroy(): void {
    this._endFollowing?.();
    for (const monitor of this._monitors) {
      monitor.destroy();
    }
    this._monitors = [];
    this._entries = [];
    this._layer = null;
  }

  private _hear<Monitor extends MouseMonitor | TouchMonitor>(
    monitor: Monitor,
    names: readonly InputName[],
  ): Monitor {
    for (const name of names) {
      monitor.getDispatch().on(name, (event: InputEvent) => this._handle(event));
    }
    return monitor;
  }

  private _handle(event: InputEvent): void {
    for (const entry of this._entries) {
      const { trigger, logic } = entry;

      if (trigger.type === DOM_TRIGGER && trigger.event === event.name && isMet(entry, event)) {
        logic(event, trigger);
      }
    }
  }
}

/** Notes in the event which element has been found. */
function isMet({ trigger, pattern, root }: Entry, { data }: InputEvent): boolean {
  const found = pattern && findElement(data.target, pattern, root);
  const isNegative = trigger.matchMode === NEGATIVE;

  // A trigger without a pattern is never met by input. Otherwise a positive one needs a found
  // element, and a negative one needs that none was found.
  if (!pattern || Boolean(found) === isNegative) {
    return false;
  }
  // All entries share the event's data, so this holds for the logic that runs next, until another
  // entry that is met overwrites it.
  data.currentTarget = isNegative ? data.target : found;
  return true;
}

function findElement(
  target: Element | null | undefined,
  pattern: RegExp,
  root: Element | null,
): Element | null {
  // The root itself is still tested before the search ends there. With a null root it climbs to
  // the top of the document. The pattern may match anywhere in the attribute: "bar" also finds
  // "v-bar-label".
  for (let element = target; element; element = element.parentElement) {
    // The attribute is read because `className` of an SVG element is not a string.
    if (pattern.test(element.getAttribute('class') ?? '')) {
      return element;
    }
    if (element === root) {
      return null;
    }
  }
  return null;
}

/** It takes the input where nothing else is drawn, and lies beneath all of the chart. */
function createLayer(root: NodeSelection): NodeSelection {
  // A fill with no opacity is invisible but still receives pointer input, which a fill of "none"
  // would not by default.
  const look = { class: LAYER, x: 0, y: 0, 'fill-opacity': 0 };

  return elementutil.isDIV(root)
    ? root.insert('svg', ':first-child', { ...look, style: 'position:absolute;left:0;top:0' })
    : root.insert('rect', ':scope > g', look);
}

export default BehaviorManager;
