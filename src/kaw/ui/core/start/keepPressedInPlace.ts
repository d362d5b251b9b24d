/** In milliseconds: some controls take the focus a moment after they were touched. */
const FOCUS_DELAY = 100;

/**
 * Keyboards of phones compose each word until the next one begins. Who scrolls on meanwhile and presses something
 * ends that, and the browser scrolls back to the word before it tells what was pressed. So the press would be lost,
 * and the next one would meet whatever has come below the finger. What is scrolled around the pressed place stays so.
 */
function keepPressedInPlace(): void {
  let pressedAt = 0;
  let areas: { area: Element; left: number; top: number }[] = [];

  for (const type of ['touchstart', 'touchend', 'mousedown']) {
    const remember = (event: Event) => {
      pressedAt = Date.now();
      areas = event
        .composedPath()
        .filter((part) => part instanceof Element)
        .map((area) => ({ area, left: area.scrollLeft, top: area.scrollTop }));
    };
    window.addEventListener(type, remember, { capture: true, passive: true });
  }

  const restore = () => {
    if (Date.now() - pressedAt < FOCUS_DELAY) {
      for (const { area, left, top } of areas) {
        area.scrollLeft = left;
        area.scrollTop = top;
      }
    }
  };
  window.addEventListener('compositionend', restore, { capture: true });
}

export default keepPressedInPlace;
