/**
 * Events that a key press or the mouse stands for beside its own type: a control reacts to "kawenter"
 * or "kawnext" without reading key codes. An event is a pseudo event when its type is in the list and
 * the check accepts it.
 */
import Localization from '../../base/i18n/Localization.ts';
import Keys from './KeyCodeTable.ts';

/** What the checks read of a key event. */
export interface KeyEvent {
  type: string;
  keyCode?: number | undefined;
  which?: number | undefined;
  key?: string | undefined;
  button?: number | undefined;
  shiftKey?: boolean | undefined;
  altKey?: boolean | undefined;
  ctrlKey?: boolean | undefined;
  metaKey?: boolean | undefined;
}

export interface PseudoEvent {
  sName: string;
  aTypes: string[];
  fnCheck(event: KeyEvent): boolean;
}

type Check = (event: KeyEvent) => boolean;
type Modifier = 'shift' | 'alt' | 'ctrl';

const keyOf = (event: KeyEvent) => event.keyCode || event.which;

/** The Command key of a Mac counts as Ctrl. */
function hasExactly(event: KeyEvent, modifiers: Modifier[]): boolean {
  return (
    !!event.shiftKey === modifiers.includes('shift') &&
    !!event.altKey === modifiers.includes('alt') &&
    !!(event.ctrlKey || event.metaKey) === modifiers.includes('ctrl')
  );
}

/** One of the keys, with exactly these modifier keys held. */
const press =
  (keys: number[], ...modifiers: Modifier[]): Check =>
  (event) =>
    keys.includes(keyOf(event)!) && hasExactly(event, modifiers);

/** One of the keys, with at least one modifier key held. */
const pressModified =
  (keys: number[]): Check =>
  (event) =>
    keys.includes(keyOf(event)!) && !hasExactly(event, []);

const either =
  (...checks: Check[]): Check =>
  (event) =>
    checks.some((check) => check(event));

/**
 * Arrow keys follow the direction of writing: one of the sideways keys leads towards the end of the
 * line. It does the same as one of the vertical keys.
 */
const towards = (
  side: 'start' | 'end',
  vertical: number,
  check: (keys: number[]) => Check,
): Check => {
  const leftToRight = check([side === 'end' ? Keys.ARROW_RIGHT : Keys.ARROW_LEFT, vertical]);
  const rightToLeft = check([side === 'end' ? Keys.ARROW_LEFT : Keys.ARROW_RIGHT, vertical]);
  return (event) => (Localization.getRTL() ? rightToLeft : leftToRight)(event);
};

/** "+" and "-" may need a modifier key, so the character counts and not the key. */
const types =
  (character: string): Check =>
  (event) =>
    event.key === character && !event.ctrlKey && !event.metaKey;

const checks: Record<string, Check> = {
  kawenter: press([Keys.ENTER]),
  kawspace: press([Keys.SPACE]),
  kawselect: press([Keys.ENTER, Keys.SPACE]),
  kawselectmodifiers: pressModified([Keys.ENTER, Keys.SPACE]),
  kawescape: press([Keys.ESCAPE]),
  kawdelete: press([Keys.DELETE]),
  kawbackspace: press([Keys.BACKSPACE]),
  kawbackspacemodifiers: pressModified([Keys.BACKSPACE]),

  kawup: press([Keys.ARROW_UP]),
  kawupmodifiers: pressModified([Keys.ARROW_UP]),
  kawdown: press([Keys.ARROW_DOWN]),
  kawdownmodifiers: pressModified([Keys.ARROW_DOWN]),
  kawleft: press([Keys.ARROW_LEFT]),
  kawleftmodifiers: pressModified([Keys.ARROW_LEFT]),
  kawright: press([Keys.ARROW_RIGHT]),
  kawrightmodifiers: pressModified([Keys.ARROW_RIGHT]),

  kawnext: towards('end', Keys.ARROW_DOWN, press),
  kawnextmodifiers: towards('end', Keys.ARROW_DOWN, pressModified),
  kawprevious: towards('start', Keys.ARROW_UP, press),
  kawpreviousmodifiers: towards('start', Keys.ARROW_UP, pressModified),
  kawincrease: towards('end', Keys.ARROW_UP, press),
  kawincreasemodifiers: towards('end', Keys.ARROW_UP, pressModified),
  kawdecrease: towards('start', Keys.ARROW_DOWN, press),
  kawdecreasemodifiers: towards('start', Keys.ARROW_DOWN, pressModified),

  kawhome: press([Keys.HOME]),
  kawhomemodifiers: pressModified([Keys.HOME]),
  kawend: press([Keys.END]),
  kawendmodifiers: pressModified([Keys.END]),
  kawpageup: press([Keys.PAGE_UP]),
  kawpageupmodifiers: pressModified([Keys.PAGE_UP]),
  kawpagedown: press([Keys.PAGE_DOWN]),
  kawpagedownmodifiers: pressModified([Keys.PAGE_DOWN]),

  kawplus: types('+'),
  kawminus: types('-'),

  kawshow: either(press([Keys.F4]), press([Keys.ARROW_DOWN], 'alt')),
  kawhide: either(press([Keys.F4]), press([Keys.ARROW_UP], 'alt')),

  kawtabnext: press([Keys.TAB]),
  kawtabprevious: press([Keys.TAB], 'shift'),
  kawskipforward: press([Keys.F6]),
  kawskipback: press([Keys.F6], 'shift'),

  /** Moves what has the focus among its neighbours, as dragging it would. */
  dragrearranging: press(
    [Keys.ARROW_LEFT, Keys.ARROW_RIGHT, Keys.ARROW_UP, Keys.ARROW_DOWN, Keys.HOME, Keys.END],
    'ctrl',
  ),
};

const isPrimaryButton: Check = (event) => !event.button;

const events: Record<string, PseudoEvent> = {
  tap: { sName: 'tap', aTypes: ['click'], fnCheck: () => true },
  touchstart: { sName: 'touchstart', aTypes: ['mousedown'], fnCheck: isPrimaryButton },
  touchmove: { sName: 'touchmove', aTypes: ['mousemove'], fnCheck: () => true },
  touchend: { sName: 'touchend', aTypes: ['mouseup'], fnCheck: isPrimaryButton },
};
for (const [sName, fnCheck] of Object.entries(checks)) {
  events[sName] = { sName, aTypes: ['keydown'], fnCheck };
}

const PseudoEvents = {
  /** All pseudo events by name. */
  events,

  /** Names of the pseudo events that an event stands for. */
  getNames(event: KeyEvent): string[] {
    return Object.keys(events).filter((name) => {
      const { aTypes, fnCheck } = events[name];
      return aTypes.includes(event.type) && fnCheck(event);
    });
  },
};

export default PseudoEvents;
