/**
 * A key is meant for what had the focus when it went down. Where it has moved the focus, as by closing or
 * opening a dialog, the browser sends all that follows to the new place: the press that a button there
 * would take for its own, repetitions, which would answer what nobody has read yet, and the release.
 */
import type { Element as ControlElement } from '../core/Element.ts';
import shownEntries, { type ShownEntry } from '../model/support/shownEntries.ts';
import type { ControlEvent } from './ControlEvent.ts';
import Keys from './KeyCodeTable.ts';

/** Those that decide something. The others may well go from row to row while they are held. */
const DECIDING = new Set<number | undefined>([Keys.ENTER, Keys.SPACE, Keys.ESCAPE]);

interface KeyPress {
  which: number | undefined;
  target: Element;
}

/** In milliseconds. Who types looks up only after a moment. */
const TYPING_TIME = 1000;
const TEXT_FIELD = 'input:not([type="checkbox"], [type="radio"]), textarea, [contenteditable]';

/** Letters, and what their typist presses between them. Input methods keep theirs to themselves. */
const TYPING_KEY = /^(.|Shift|Dead|Process|Backspace|Delete)$/u;

/** Where somebody is typing, and when the last of these keys came. */
let typed: { field: Element; time: number } | undefined;
let held: KeyPress | undefined;
/** What stood where that key went down. Its release may be what presses. */
let heldEntries: ShownEntry[] = [];
let last: KeyPress | undefined;
let isRepeating = false;

const heldKey = {
  /**
   * To be asked for each event before the controls hear of it: whether it presses or repeats a key that
   * went down elsewhere. The release of such a key has the mark "pressedElsewhere", also where the row around it
   * stands for another entry by then. A held Escape closes one thing, and not the dialog after the list in it.
   */
  isAstray(event: ControlEvent, control: ControlElement): boolean {
    const { type, which } = event;
    const isRepeated = !!(event.originalEvent as KeyboardEvent | undefined)?.repeat;
    isRepeating = isRepeated;
    if (type === 'keyup') {
      if (
        isFromElsewhere(event) ||
        shownEntries.areReplaced(heldEntries, shownEntries.of(control))
      ) {
        event.setMarked('pressedElsewhere');
      }
      // who types fast presses the next key before the last one is up
      if (which === held?.which) {
        held = undefined;
        heldEntries = [];
      }
    } else if (type === 'keydown' && !isRepeated) {
      held = { which, target: findMeant(event, control) };
      heldEntries = DECIDING.has(which) ? shownEntries.of(control, true) : [];
      last = held;
    } else if (type === 'mousedown' || type === 'touchstart') {
      last = undefined;
      typed = undefined;
    }
    const isPress = type === 'keydown' || type === 'keypress';
    return isPress && (isFromElsewhere(event) || (isRepeated && which === Keys.ESCAPE));
  },

  /** Whether what happens now comes from a key that goes on being held. */
  isRepeating(): boolean {
    return isRepeating;
  },

  /** Whether the user's last key has pressed this element, and neither mouse nor finger has come since. */
  hasPressed(element: Element | null): boolean {
    return !!element && DECIDING.has(last?.which) && isSame(last?.target, element);
  },

  /** As `hasPressed`, but each press answers for one thing only. */
  takePress(element: Element | null): boolean {
    const hasPressed = heldKey.hasPressed(element);
    if (hasPressed) {
      last = undefined;
    }
    return hasPressed;
  },
};

/**
 * Where a dialog opens by itself while somebody types, the next space or Enter comes to one of its buttons. It is
 * still meant for the field. In a row that stands for another entry by now, which nobody has seen there yet, it is
 * meant for nothing that is left.
 */
function findMeant(
  { originalEvent, target, which }: ControlEvent,
  control: ControlElement,
): Element {
  const press = (originalEvent ?? {}) as Partial<KeyboardEvent>;
  const { key = '', timeStamp = 0 } = press;
  const isShortcut = press.ctrlKey || press.metaKey || press.altKey;
  const isBlind =
    !!typed?.field.isConnected &&
    timeStamp - typed.time < TYPING_TIME &&
    which !== Keys.ESCAPE &&
    !target.matches(TEXT_FIELD);
  const meant = isBlind ? typed!.field : target;
  if (TYPING_KEY.test(key) && !isShortcut && meant.matches(TEXT_FIELD)) {
    typed = { field: meant, time: timeStamp };
  } else if (!isBlind) {
    typed = undefined;
  }
  const isUnseen =
    DECIDING.has(which) &&
    which !== Keys.ESCAPE &&
    !meant.matches(TEXT_FIELD) &&
    shownEntries.isAhead(control);
  return isUnseen ? document.documentElement : meant;
}

function isFromElsewhere({ which, target }: ControlEvent): boolean {
  return DECIDING.has(which) && held?.which === which && !isSame(held?.target, target);
}

/** A rendering may have made the element anew. */
function isSame(former: Element | undefined, element: Element): boolean {
  return former === element || (!!element.id && former?.id === element.id);
}

export default heldKey;
