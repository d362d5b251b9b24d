/**
 * Touch devices send the mouse events of a touch some time after it. When the touch has opened or
 * closed a popup, they would hit what lies in its place by then: a shield catches them. Shields are
 * used again and again.
 */
import StaticArea from '../StaticArea.ts';

/** Mouse events come 300 milliseconds after their touch, if the device is not busy. */
const DURATION = 500;
const CAUGHT = ['touchstart', 'mousedown', 'mouseup', 'click'];

const pool: HTMLElement[] = [];

const ShieldLayers = {
  /** Covers what lies below the z-index for a moment. Answers the function that ends it earlier. */
  show(zIndex: number): () => void {
    const layer = pool.pop() ?? createLayer();
    layer.style.zIndex = String(zIndex);
    StaticArea.getDomRef().append(layer);

    let timer: number | undefined;
    const hide = () => {
      if (timer !== undefined) {
        clearTimeout(timer);
        timer = undefined;
        document.removeEventListener('click', hide, true);
        window.removeEventListener('click', hide);
        layer.remove();
        pool.push(layer);
      }
    };
    timer = window.setTimeout(hide, DURATION);
    // the last event of the touch, wherever it hits: who presses from now on means what is there
    document.addEventListener('click', hide, true);
    // a mouse or a pen has shown the shield by that event itself, which ends here
    window.addEventListener('click', hide);
    return hide;
  },
};

function createLayer(): HTMLElement {
  const layer = document.createElement('div');
  Object.assign(layer.style, { position: 'fixed', inset: '0' });
  for (const type of CAUGHT) {
    layer.addEventListener(type, (event) => {
      event.stopPropagation();
      // a touch that stops a scrolling page has no default to prevent
      if (event.cancelable) {
        event.preventDefault();
      }
    });
  }
  return layer;
}

export default ShieldLayers;
