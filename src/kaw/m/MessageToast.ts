/** Shows a short message at the bottom of the window. It goes by itself, and never takes the focus. */
import { Popup } from '../ui/core/Popup.ts';
import fade from './popup/fade.ts';

export interface ToastOptions {
  /** Milliseconds for which the message shows. */
  duration?: number;
}

const DURATION = 3000;

/** The one that is in view. */
let shown: Popup | undefined;

const MessageToast = {
  show(message: string, { duration = DURATION }: ToastOptions = {}): void {
    const element = document.createElement('div');
    element.className = 'kawMMessageToast';
    element.setAttribute('role', 'alert');
    element.textContent = message;

    const popup = new Popup(element).setAnimations(null, (_$root, _duration, done) =>
      fade(element, 0, done),
    );
    let timer = 0;
    // nobody reads it while the phone is in a pocket, or used for a call: its time begins when the page is seen
    const restart = () => {
      window.clearTimeout(timer);
      if (document.visibilityState !== 'hidden') {
        timer = window.setTimeout(() => popup.close(), duration);
      }
    };
    restart();
    document.addEventListener('visibilitychange', restart);
    popup.attachClosed(() => {
      window.clearTimeout(timer);
      document.removeEventListener('visibilitychange', restart);
      shown = shown === popup ? undefined : shown;
      popup.destroy();
    });
    // both would show in the same place
    shown?.close(0);
    shown = popup;
    // the window gets lower when a phone is turned or its keyboard comes
    popup.open(0, 'center bottom', 'center bottom', window, '0 -64', 'fit', true);
  },
};

export default MessageToast;
