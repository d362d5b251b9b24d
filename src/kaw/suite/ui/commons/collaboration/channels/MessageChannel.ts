import { BaseObject } from '../../../../../ui/base/BaseObject.ts';

/** Carries messages to the window around this page, and takes those that come from there. */
class Channel extends BaseObject {
  /** The origin of the launchpad, where it is not this page's own. */
  parentOrigin = window.location.origin;

  postMessage(message: object, targetOrigin = this.parentOrigin): void {
    window.parent.postMessage({ ...message, _fromMessageChannel: true }, targetOrigin);
  }

  /** Messages of other windows, of other origins and without the channel's mark are passed over. */
  subscribe(callback: (event: MessageEvent) => void): void {
    window.addEventListener('message', (event) => {
      // "null" stands for any sandboxed frame, also where this page has no origin itself
      const isKnown =
        event.origin !== 'null' &&
        [window.location.origin, this.parentOrigin].includes(event.origin);
      if (
        typeof callback === 'function' &&
        isKnown &&
        isNear(event.source) &&
        event.data?._fromMessageChannel === true
      ) {
        callback(event);
      }
    });
  }
}

let channel: Channel | undefined;

const MessageChannel = {
  getInstance: (): Channel => (channel ??= new Channel()),
};

/** Whether the window is the one around this page, or a frame within it. */
function isNear(source: unknown): boolean {
  return (
    source === window.parent ||
    Array.from(document.querySelectorAll('iframe')).some((frame) => frame.contentWindow === source)
  );
}

export default MessageChannel;
