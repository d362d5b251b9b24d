/**
 * A layer over the whole page that shows one control. Only the control's element moves there, so the
 * control keeps its place in the tree, its models and its events.
 */
import type { Control } from '../../../../ui/core/Control.ts';
import Stacking from '../../../../ui/core/popup/Stacking.ts';
import StaticArea from '../../../../ui/core/StaticArea.ts';

export class FullScreenLayer {
  readonly #control: Control;
  readonly #element = document.createElement('div');
  /** Keeps the place in the page to which the control's element returns. */
  readonly #place = document.createElement('span');
  readonly #observer: MutationObserver;

  /** `leave` is called when the user presses Escape. */
  constructor(control: Control, leave: () => void) {
    this.#control = control;
    this.#element.className = 'kawSuiteUiCommonsFullScreen';
    this.#element.style.zIndex = String(Stacking.getNextZIndex());
    this.#element.addEventListener('keydown', (event) => {
      if (event.key === 'Escape' && !event.defaultPrevented) {
        leave();
      }
    });
    StaticArea.getDomRef().append(this.#element);

    // a rendering of the control's parent takes the element back into the page
    this.#observer = new MutationObserver(() => this.#takeControl());
    this.#takeControl();
    this.#observer.observe(this.#element, { childList: true });
  }

  close(): void {
    this.#observer.disconnect();
    const root = this.#control.getDomRef();
    if (root && this.#place.isConnected) {
      keepFocus(root, () => this.#place.replaceWith(root));
    }
    this.#element.remove();
    this.#place.remove();
  }

  #takeControl(): void {
    const root = this.#control.getDomRef();
    if (root && root.parentElement !== this.#element) {
      keepFocus(root, () => {
        root.replaceWith(this.#place);
        this.#element.replaceChildren(root);
      });
    }
  }
}
export default FullScreenLayer;

/** What moves in the document loses the focus, and the user would go on at the start of the page. */
function keepFocus(root: Element, move: () => void): void {
  const { activeElement } = document;
  move();
  if (root.contains(activeElement)) {
    (activeElement as HTMLElement).focus({ preventScroll: true });
  }
}
