/** What a user does with mouse, finger and keyboard, as the events that a device sends for it. */
import Keys from '../../src/kaw/ui/events/KeyCodeTable.ts';

/** An element, the id of one, or a rendered control. */
export type Target = Element | string | { getDomRef(): Element | null } | null | undefined;

export type KeyName = keyof typeof Keys;

const CHARACTERS: Partial<Record<KeyName, string>> = { SPACE: ' ', PLUS: '+', MINUS: '-' };
const FOCUSABLE = '[tabindex], button, input, textarea, select, a[href]';
const BUBBLING = { bubbles: true, cancelable: true };

/** One mouse event. */
export function mouse(type: string, target: Target, init: MouseEventInit = {}): MouseEvent {
  return send(target, new MouseEvent(type, { ...BUBBLING, ...init }));
}

/** Mouse down, the focus that it brings, mouse up and click. It may be released somewhere else. */
export function press(
  target: Target,
  { releaseOn = target, ...init }: MouseEventInit & { releaseOn?: Target } = {},
): void {
  const start = elementOf(target);
  const end = elementOf(releaseOn);
  if (!mouse('mousedown', start, { buttons: 1, ...init }).defaultPrevented) {
    start.closest<HTMLElement>(FOCUSABLE)?.focus();
  }
  mouse('mouseup', end, init);
  let common: Element | null = start;
  while (common && !common.contains(end)) {
    common = common.parentElement;
  }
  if (common && !init.button) {
    mouse('click', common, init);
  }
}

/** One event of one finger. */
export function touch(
  type: string,
  target: Target,
  { x = 0, y = 0, cancelable = true } = {},
): Event {
  const point = { clientX: x, clientY: y, pageX: x, pageY: y };
  const changedTouches = [{ identifier: 0, target: elementOf(target), ...point }];
  const touches = type === 'touchstart' || type === 'touchmove' ? changedTouches : [];
  const event = new Event(type, { ...BUBBLING, cancelable });
  return send(target, Object.assign(event, { touches, targetTouches: touches, changedTouches }));
}

/** A finger goes down and up, and the device sends the events of a mouse after it. */
export function tap(target: Target): void {
  const element = elementOf(target);
  touch('touchstart', element);
  touch('touchend', element);
  press(element);
}

export function swipe(target: Target, direction: 'left' | 'right'): void {
  const end = { x: direction === 'left' ? 0 : 200 };
  touch('touchstart', target, { x: 100 });
  touch('touchmove', target, end);
  touch('touchend', target, end);
}

/** Key down and key up. Without a target both go to what has the focus then. Answers the first. */
export function key(name: KeyName, target?: Target, init?: KeyboardEventInit): KeyboardEvent {
  const down = keyDown(name, target, init);
  keyUp(name, target, init);
  return down;
}

export function keyDown(name: KeyName, target?: Target, init?: KeyboardEventInit): KeyboardEvent {
  return sendKey('keydown', name, target, init);
}

export function keyUp(name: KeyName, target?: Target, init?: KeyboardEventInit): KeyboardEvent {
  return sendKey('keyup', name, target, init);
}

/** Key by key into what has the focus. In a text field each takes the place of the selection. */
export function type(text: string): void {
  for (const letter of text) {
    // the code of the character "." is that of the key Delete
    const keyCode = letter === '.' ? 190 : letter.toUpperCase().charCodeAt(0);
    const init = { ...BUBBLING, key: letter, keyCode };
    const target = document.activeElement;
    const isTaken = ['keydown', 'keypress'].some(
      (name) => send(target, new KeyboardEvent(name, init)).defaultPrevented,
    );
    if (!isTaken) {
      edit(letter);
    }
    send(document.activeElement, new KeyboardEvent('keyup', init));
  }
}

/** As from a menu: no key tells of it. */
export function paste(text: string): void {
  const event = new Event('paste', BUBBLING);
  const clipboardData = { getData: () => text };
  if (document.activeElement!.dispatchEvent(Object.assign(event, { clipboardData }))) {
    edit(text);
  }
}

/** Removes the selection of the focused text field, else the character before the caret. */
export function backspace(init?: KeyboardEventInit): void {
  keyDown('BACKSPACE', undefined, init);
  edit('');
  keyUp('BACKSPACE', undefined, init);
}

function edit(text: string): void {
  const field = document.activeElement as HTMLInputElement;
  if (!field.matches('input, textarea') || field.readOnly) {
    return;
  }
  const { value, selectionStart, selectionEnd } = field;
  const end = selectionEnd ?? value.length;
  const from = selectionStart ?? end;
  const start = text || from < end ? from : Math.max(from - 1, 0);
  field.value = value.slice(0, start) + text + value.slice(end);
  if (selectionStart !== null) {
    field.setSelectionRange(start + text.length, start + text.length);
  }
  const inputType = text ? 'insertText' : 'deleteContentBackward';
  send(field, Object.assign(new Event('input', { bubbles: true }), { inputType }));
}

function sendKey(type: string, name: KeyName, target: Target, init?: KeyboardEventInit) {
  const word = name.toLowerCase().replace(/(?:^|_)(.)/g, (_, first: string) => first.toUpperCase());
  const isLetter = name.length === 1;
  const event = new KeyboardEvent(type, {
    ...BUBBLING,
    key: CHARACTERS[name] ?? (isLetter ? name.toLowerCase() : word),
    code: isLetter ? `Key${name}` : word,
    keyCode: Keys[name],
    ...init,
  });
  return send(target === undefined ? document.activeElement : target, event);
}

function send<Sent extends Event>(target: Target, event: Sent): Sent {
  elementOf(target).dispatchEvent(event);
  return event;
}

function elementOf(target: Target): Element {
  const named = typeof target === 'string' ? document.getElementById(target) : target;
  const element = named && 'getDomRef' in named ? named.getDomRef() : named;
  if (!element) {
    throw new Error(`The target of the gesture is not in the document: ${target}`);
  }
  return element;
}
