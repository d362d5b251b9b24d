/** Loads the test recorder when Ctrl, Shift, the left Alt key and T are pressed together. */

const ALT = 18;
const T = 84;

let isLeftAlt = false;

const RecorderHotkeyListener = {
  init(): void {
    document.addEventListener('keydown', onKeyDown);
  },
};

function onKeyDown(event: KeyboardEvent): void {
  if (event.keyCode === ALT) {
    // a platform that doesn't tell the two Alt keys apart gives no location
    isLeftAlt = typeof event.location !== 'number' || event.location === 1;
  } else if (event.shiftKey && event.altKey && event.ctrlKey && event.keyCode === T && isLeftAlt) {
    event.preventDefault();
    // a key that is held down sends more events
    if (!event.repeat) {
      startRecorder();
    }
  }
}

function startRecorder(): void {
  kaw.ui.require(
    ['kaw/ui/testrecorder/Bootstrap'],
    (bootstrap: { init(options: string[]): void }) => bootstrap.init(['true']),
    (error) =>
      console.warn(`Could not load module 'kaw/ui/testrecorder/Bootstrap'! Details: ${error}`),
  );
}

export default RecorderHotkeyListener;
