/*
 * Equips one window in a single call: takes away its timers, patches its prototypes, then defines
 * the functions and classes that scripts find as globals. One transport is made first and handed
 * to everything that sends or loads, and the same services go to the parts that need them.
 * Messages a window posts to itself are handled here too, through the task queue.
 */
import { createGetComputedStyle } from './computedStyle.ts';
import { createFetch } from './fetch.ts';
import { createDataTransfer, installForms } from './forms.ts';
import { installGeometry } from './geometry.ts';
import { installImages } from './images.ts';
import { installInnerText } from './innerText.ts';
import { createMatchMedia } from './matchMedia.ts';
import { installMouse } from './mouse.ts';
import { installObjectUrls } from './objectUrls.ts';
import { createObservers } from './observers.ts';
import { createPerformance } from './performance.ts';
import { installScripts } from './scripts.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';
import { createDate } from './time.ts';
import { createTransport } from './transport.ts';
import { createXMLHttpRequest } from './XMLHttpRequest.ts';

/**
 * Gives jsdom's window what cards need beyond it. This file and what it imports use the language
 * and the window only, since they run inside the window's own realm: what they create belongs to it.
 */
export function installDocument(window: DocumentWindow, services: DocumentServices): void {
  const transport = createTransport(window, services);

  // Comes before the installers, so that they meet a window without timers.
  removeTimers(window);
  installForms(window, services, transport);
  installGeometry(window, services);
  installImages(window, transport);
  installInnerText(window);
  installMouse(window);
  installObjectUrls(window);
  installScripts(window, services, transport);

  // The factories all run before the loop below defines anything, so each of them sees the window
  // without these additions.
  const additions = {
    ...createFetch(window, services, transport),
    ...createObservers(window, services),
    XMLHttpRequest: createXMLHttpRequest(window, services, transport),
    DataTransfer: createDataTransfer(services),
    matchMedia: createMatchMedia(window),
    performance: createPerformance(services),
    getComputedStyle: createGetComputedStyle(window),
    postMessage: createPostMessage(window, services),
    // Opening is left to the services, which get an absolute URL. The caller gets null, as there
    // is no window object to hand out.
    open: (url: string | URL) => {
      services.openUrl(new window.URL(url, window.document.baseURI).href);
      return null;
    },
  };
  for (const [name, value] of Object.entries(additions)) {
    define(window, name, value);
  }
  // With uncontrolled time the window keeps its own `Date`.
  if (services.isTimeControlled) {
    define(window, 'Date', createDate(services));
  }
}

function define(window: DocumentWindow, name: string, value: unknown): void {
  // Defining also works for names that the window has as getters, where an assignment could fail
  // or be ignored.
  Object.defineProperty(window, name, { value, writable: true, configurable: true });
}

/** Timers are the platform adapter's work, and the app has neither animation frames nor `queueMicrotask`. */
function removeTimers(window: any): void {
  // The keys are a list made beforehand, so deleting during the loop skips none of them.
  for (const name of Object.keys(window)) {
    if (/^(set|clear)(Timeout|Interval)$|AnimationFrame$|^queueMicrotask$/.test(name)) {
      delete window[name];
    }
  }
}

function createPostMessage(window: DocumentWindow, { queueTask }: DocumentServices) {
  return (data: unknown, target: string | { targetOrigin?: string } = '/') => {
    // Without a target, or with options that name none, the message is meant for the window's own
    // origin.
    const targetOrigin = typeof target === 'string' ? target : (target.targetOrigin ?? '/');
    const { origin } = window.location;
    // A message for another origin is dropped silently, but a target that is no URL throws at the
    // call.
    const isMeant =
      targetOrigin === '*' ||
      targetOrigin === '/' ||
      new window.URL(targetOrigin).origin === origin;

    if (isMeant) {
      // Queued, so listeners don't run inside the call that posts. The origin is the one read at
      // the time of posting.
      queueTask(() =>
        window.dispatchEvent(new window.MessageEvent('message', { data, origin, source: window })),
      );
    }
  };
}
