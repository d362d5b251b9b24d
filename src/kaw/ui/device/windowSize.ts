import type { OperatingSystem } from './detect.ts';
import handlers from './handlers.ts';
import media from './media.ts';

/**
 * Watches the window's size and orientation. A burst of events gives one notification. On a touch
 * device the keyboard on the screen makes the window lower, which must not be taken for a turn.
 */

interface DeviceFacts {
  readonly os: OperatingSystem;
  readonly support: { touch: boolean; orientation: boolean; matchmedia: boolean };
}

/**
 * A phone zooms out while something is too wide for it, such as a popover that still stands where it was before a
 * turn. When that has gone, only this tells that the window has its own size again.
 */
type ZoomingWindow = Window & { visualViewport?: EventTarget | null };

type Attach<Info> = (handler: (info: Info) => void, listener?: object | null) => void;

const NOTIFICATION_DELAY = 50;

/** Resizes that follow each other more quickly belong to one movement of the keyboard. */
const KEYBOARD_MOVEMENT = 300;

let device: DeviceFacts;
let width = 0;
let height = 0;
/** When listeners were last told of them. */
let formerWidth = 0;
let formerHeight = 0;
let lastResize = Number.NEGATIVE_INFINITY;
let isKeyboardShown = false;
let isTurnPending = false;
let notification: ReturnType<typeof setTimeout> | undefined;

const windowSize = {
  orientation: {
    landscape: false,
    portrait: true,
    ...eventOperations<{ landscape: boolean }>('orientation'),
  },

  resize: eventOperations<{ width: number; height: number }>('resize'),

  start(facts: DeviceFacts): void {
    device = facts;
    ({ innerWidth: width, innerHeight: height } = window);
    formerWidth = width;
    formerHeight = height;
    window.addEventListener('resize', onResize);
    window.addEventListener('orientationchange', onTurn);
    if (!facts.os.ios) {
      // there it also tells of each pinch, which changes the window's size
      (window as ZoomingWindow).visualViewport?.addEventListener('resize', onResize);
    }
  },

  /** Reads the orientation anew, and answers whether it has changed. */
  detectOrientation(): boolean {
    const { orientation } = windowSize;
    const landscape = isLandscape(isTurnPending);
    const hasChanged = landscape !== orientation.landscape;

    orientation.landscape = landscape;
    orientation.portrait = !landscape;
    return hasChanged;
  },
};

function eventOperations<Info>(event: string): {
  attachHandler: Attach<Info>;
  detachHandler: Attach<Info>;
} {
  return {
    attachHandler: (handler, listener) => handlers.attach(event, handler, listener),
    detachHandler: (handler, listener) => handlers.detach(event, handler, listener),
  };
}

function onResize(): void {
  const { innerWidth, innerHeight } = window;
  const isKeyboardResize =
    device.os.ios && isTextFocused() && !isTurnPending && innerWidth === width;

  if (isKeyboardResize || (innerWidth === width && innerHeight === height)) {
    return;
  }
  const now = Date.now();
  if (innerWidth === width && now - lastResize > KEYBOARD_MOVEMENT) {
    isKeyboardShown = innerHeight < height;
  }
  lastResize = now;
  width = innerWidth;
  height = innerHeight;

  media.checkAfterResize();
  notifySoon();
}

function onTurn(): void {
  isTurnPending = true;
  notifySoon();
}

function notifySoon(): void {
  clearTimeout(notification);
  notification = setTimeout(() => {
    const hasTurned = windowSize.detectOrientation();
    isTurnPending = false;

    if (hasTurned) {
      handlers.call('orientation', { landscape: windowSize.orientation.landscape });
    }
    handlers.call('resize', { width: window.innerWidth, height: window.innerHeight });
    const isTurned = device.support.touch && window.innerWidth !== formerWidth;
    if (isTurned ? hasKeyboard() : window.innerHeight < formerHeight) {
      // after the renderings that the listeners have asked for, and the scrolling with which they end
      setTimeout(keepTextInSight, NOTIFICATION_DELAY, isTurned ? 'center' : 'nearest');
    }
    formerWidth = window.innerWidth;
    formerHeight = window.innerHeight;
  }, NOTIFICATION_DELAY);
}

/** The browser has done so before dialogs, tables and the like had their new sizes. */
function keepTextInSight(block: ScrollLogicalPosition): void {
  if (isTextFocused()) {
    document.activeElement?.scrollIntoView?.({ block });
  }
}

/**
 * Who has no keyboard on the screen is not typing, and may have scrolled on. That of iOS lies over the
 * window, and leaves with the focus.
 */
function hasKeyboard(): boolean {
  return device.os.ios ? !document.activeElement?.matches('[inputmode=none]') : isKeyboardShown;
}

function isTextFocused(): boolean {
  return !!document.activeElement?.matches('input, textarea, select, [contenteditable]');
}

function isLandscape(hasTurned: boolean): boolean {
  const { os, support } = device;
  const hasMovingKeyboard = os.android && support.touch && support.orientation;

  if (hasMovingKeyboard && isKeyboardShown) {
    return hasTurned !== windowSize.orientation.landscape;
  }
  if (!hasMovingKeyboard && support.matchmedia && support.orientation) {
    return window.matchMedia('(orientation: landscape)').matches;
  }
  return window.innerWidth > window.innerHeight;
}

export default windowSize;
