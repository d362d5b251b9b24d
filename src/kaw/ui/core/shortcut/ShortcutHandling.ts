/**
 * What a shortcut is: a key with modifier keys, as in "Ctrl+Shift+S". The Command key of a Mac counts
 * as Ctrl, so one text serves all platforms.
 */
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { Element } from '../Element.ts';

export interface NormalizedShortcut {
  /** In lower case, as events name it; the blank is "space". */
  key: string;
  ctrl: boolean;
  shift: boolean;
  alt: boolean;
}

/** A text, or the key and those modifier keys that are held. */
export type ShortcutSpec = string | (Partial<NormalizedShortcut> & { key: string });

export type ShortcutCallback = (event: ControlEvent) => void;

/** A shortcut of a control. */
export interface ShortcutRecord {
  shortcutSpec: NormalizedShortcut;
  platformIndependentShortcutString: string;
  delegate: { onkeydown(event: ControlEvent): void };
}

type Modifier = 'ctrl' | 'shift' | 'alt';

/** Key of the custom data that holds a control's list of records. */
const DATA_KEY = 'kaw.ui.core.Shortcut';
/** Only the innermost control that has the shortcut reacts to it. */
const HANDLED = 'handledAsShortcut';

const MODIFIERS: Modifier[] = ['ctrl', 'shift', 'alt'];

const modifierNames = new Map<string, Modifier>([
  ['ctrl', 'ctrl'],
  ['control', 'ctrl'],
  ['cmd', 'ctrl'],
  ['command', 'ctrl'],
  ['meta', 'ctrl'],
  ['shift', 'shift'],
  ['alt', 'alt'],
  ['option', 'alt'],
]);

/** Other names of keys. */
const keyNames = new Map([
  [' ', 'space'],
  ['spacebar', 'space'],
  ['esc', 'escape'],
  ['del', 'delete'],
  ['ins', 'insert'],
  ['return', 'enter'],
  ['plus', '+'],
  ['minus', '-'],
  ['up', 'arrowup'],
  ['down', 'arrowdown'],
  ['left', 'arrowleft'],
  ['right', 'arrowright'],
]);

const ShortcutHandling = {
  DATA_KEY,

  /** Equal shortcuts get equal forms. */
  getNormalizedShortcutSpec(spec: ShortcutSpec): NormalizedShortcut {
    const { key: given, ...held } = typeof spec === 'object' ? spec : parse(spec);
    const key = normalizeKey(given);
    return {
      key,
      ctrl: !!held.ctrl,
      shift: !!held.shift && !isSymbol(key),
      alt: !!held.alt,
    };
  },

  getNormalizedShortcutString(spec: NormalizedShortcut): string {
    return [...MODIFIERS.filter((modifier) => spec[modifier]), spec.key].join('+');
  },

  /** Throws for a combination that would keep users from typing or from moving on. */
  validateKeyCombination(spec: NormalizedShortcut): void {
    const text = ShortcutHandling.getNormalizedShortcutString(spec);
    if (!spec.key || modifierNames.has(spec.key)) {
      throw new Error(`The shortcut "${text}" needs a key besides the modifier keys`);
    }
    if (spec.key === 'tab') {
      throw new Error(`The shortcut "${text}" is not possible: the Tab key moves the focus`);
    }
    if (!spec.ctrl && !spec.alt && (spec.key.length === 1 || spec.key === 'space')) {
      throw new Error(`The shortcut "${text}" needs Ctrl or Alt, or users could not type it`);
    }
  },

  getShortcuts(control: Element): ShortcutRecord[] {
    return control.data(DATA_KEY) ?? [];
  },

  findShortcut(control: Element, spec: NormalizedShortcut): ShortcutRecord | undefined {
    const text = ShortcutHandling.getNormalizedShortcutString(spec);
    return ShortcutHandling.getShortcuts(control).find(
      (record) => record.platformIndependentShortcutString === text,
    );
  },

  /** Calls back when the event is the shortcut. The browser then does nothing of its own. */
  handleKeydown(
    spec: NormalizedShortcut,
    _givenSpec: ShortcutSpec,
    callback: ShortcutCallback,
    event: ControlEvent,
  ): void {
    if (!event.isMarked(HANDLED) && matches(spec, event)) {
      event.setMarked(HANDLED);
      event.preventDefault();
      callback(event);
    }
  },
};

/** The last part is the key, which may be "+" itself. A command need not have a text. */
function parse(text = ''): Partial<NormalizedShortcut> & { key: string } {
  const [, modifiers = '', key = ''] = /^((?:[^+]+\+)*)(\+|[^+]*)$/.exec(text.trim()) ?? [];
  const result: Partial<NormalizedShortcut> & { key: string } = { key };

  for (const name of modifiers.split('+').slice(0, -1)) {
    const modifier = modifierNames.get(name.trim().toLowerCase());
    if (!modifier) {
      throw new Error(`The shortcut "${text}" has an unknown modifier key: "${name.trim()}"`);
    }
    result[modifier] = true;
  }
  return result;
}

function normalizeKey(given: string): string {
  const key = (given.length > 1 ? given.trim() : given).toLowerCase();
  return keyNames.get(key) ?? key;
}

/** Whether such a character needs the Shift key depends on the keyboard. */
function isSymbol(key: string): boolean {
  return key.length === 1 && !/[\p{L}\d]/u.test(key);
}

function matches(spec: NormalizedShortcut, event: ControlEvent): boolean {
  const hasModifiers =
    spec.ctrl === !!(event.ctrlKey || event.metaKey) &&
    spec.alt === !!event.altKey &&
    (spec.shift === !!event.shiftKey || isSymbol(spec.key));
  return (
    hasModifiers && (normalizeKey(event.key ?? '') === spec.key || getKeyCap(event) === spec.key)
  );
}

/** Letters and digits are also known by what is printed on the key: modifier keys change the character. */
function getKeyCap({ keyCode = 0 }: ControlEvent): string {
  const isPlain = (keyCode >= 48 && keyCode <= 57) || (keyCode >= 65 && keyCode <= 90);
  return isPlain ? String.fromCharCode(keyCode).toLowerCase() : '';
}

export default ShortcutHandling;
