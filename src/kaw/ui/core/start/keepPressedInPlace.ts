/** In milliseconds: some controls take the focus a moment after they were touched. */
const FOCUS_DELAY = 100;

/**
 * Keyboards of phones compose each word until the next one begins. Who scrolls on meanwhile and presses something
 * ends that, and the browser scrolls back to the word before it tells what was pressed. So the press would be lost,
 * and the next one would meet whatever has come below the finger. What is scrolled around the word stays so.
 */
function keepPressedInPlace(): void {
  let aroundWord: Element[] = [];
  let pressedAt = 0;
  let places: { area: Element; left: number; top: number }[] = [];

  const begin = (event: Event) => {
    aroundWord = event.composedPath().filter((part) => part instanceof Element);
  };
  const remember = () => {
    pressedAt = Date.now();
    places = aroundWord.map((area) => ({ area, left: area.scrollLeft, top: area.scrollTop }));
  };
  const restore = () => {
    if (Date.now() - pressedAt < FOCUS_DELAY) {
      for (const { area, left, top } of places) {
        area.scrollLeft = left;
        area.scrollTop = top;
      }
    }
    aroundWord = [];
  };

  window.addEventListener('compositionstart', begin, { capture: true });
  for (const type of ['touchstart', 'touchend', 'mousedown']) {
    window.addEventListener(type, remember, { capture: true, passive: true });
  }
  window.addEventListener('compositionend', restore, { capture: true });
}

export default keepPressedInPlace;
