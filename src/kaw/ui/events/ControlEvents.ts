/** The document events that reach the handlers of controls. */
import jQuery from '../dom/jQuery.ts';
import type { ControlEvent } from './ControlEvent.ts';

export type AnyEventHandler = (event: ControlEvent) => void;

const events = [
  'click',
  'dblclick',
  'contextmenu',
  'focusin',
  'focusout',
  'keydown',
  'keypress',
  'keyup',
  'mousedown',
  'mouseout',
  'mouseover',
  'mouseup',
  'select',
  'selectstart',
  'dragstart',
  'dragenter',
  'dragover',
  'dragleave',
  'dragend',
  'drop',
  'compositionstart',
  'compositionend',
  'paste',
  'cut',
  'input',
  'change',
];

const allEvents = events.join(' ');

const ControlEvents = {
  events,

  /** Listens to every one of the events, wherever it arises in the document. */
  bindAnyEvent(handler?: AnyEventHandler | null): void {
    if (handler) {
      // biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
      jQuery(document).on(allEvents, handler as any);
    }
  },

  unbindAnyEvent(handler?: AnyEventHandler | null): void {
    if (handler) {
      // biome-ignore lint/suspicious/noExplicitAny: the wrapper has no types for this
      jQuery(document).off(allEvents, handler as any);
    }
  },
};

export default ControlEvents;
