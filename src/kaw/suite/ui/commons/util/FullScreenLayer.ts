/**
 * A layer over the whole page that shows one control. Only the control's element moves there, so the
 * control keeps its place in the tree, its models and its events.
 */
import uid from '../../../../base/util/uid.ts';
import PopupInstances from '../../../../m/PopupInstances.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import PopupMessages from '../../../../ui/core/popup/PopupMessages.ts';
import Reference from '../../../../ui/core/popup/Reference.ts';
import Stacking from '../../../../ui/core/popup/Stacking.ts';
import StaticArea from '../../../../ui/core/StaticArea.ts';
import jQuery from '../../../../ui/dom/jQuery.ts';
import type { WrappedEvent } from '../../../../ui/events/ControlEvent.ts';
import keepState from './keepState.ts';

export class FullScreenLayer {
  readonly #control: Control;
  readonly #element = document.createElement('div');
  /** Keeps the place in the page to which the control's element returns, as high as that was. */
  readonly #place = document.createElement('span');
  readonly #observer: MutationObserver;
  /** Who goes on to another page leaves the full screen, too. */
  readonly #instance: { owner: Control; close: () => void };
  /** The popup around the control's place in the page, such as a dialog. */
  readonly #popupId: string | undefined;
  /**
   * After all controls: what is open inside takes the key for itself, and what lies around the control's
   * place in the page, such as a dialog, must not hear it from there.
   */
  readonly #onKeyDown = (event: WrappedEvent): void => {
    if (
      event.key === 'Escape' &&
      !event.isDefaultPrevented() &&
      !event.isMarked() &&
      this.#element.contains(event.target)
    ) {
      this.#instance.close();
    }
  };

  /** `leave` is called when the user presses Escape, or leaves the page. */
  constructor(control: Control, leave: () => void) {
    this.#control = control;
    this.#element.className = 'kawSuiteUiCommonsFullScreen';
    this.#element.style.zIndex = String(Stacking.getNextZIndex());
    this.#instance = { owner: control, close: leave };
    PopupInstances.addDialogInstance(this.#instance);
    this.#popupId = Reference.getParentPopupId(control);
    this.#joinPopup();
    jQuery(document).on('keydown', this.#onKeyDown);
    StaticArea.getDomRef().append(this.#element);

    const { offsetHeight } = (control.getDomRef() as HTMLElement | null) ?? {};
    this.#place.style.display = 'block';
    this.#place.style.height = `${offsetHeight ?? 0}px`;

    // a rendering of the control's parent takes the element back into the page
    this.#observer = new MutationObserver(() => this.#takeControl());
    this.#takeControl();
    this.#observer.observe(this.#element, { childList: true });
  }

  close(): void {
    PopupInstances.removeDialogInstance(this.#instance);
    this.#observer.disconnect();
    jQuery(document).off('keydown', this.#onKeyDown);
    if (this.#popupId) {
      PopupMessages.send('removeChildPopups', this.#popupId, { ids: [this.#element.id] });
    }
    const root = this.#control.getDomRef();
    if (root && this.#place.isConnected) {
      keepState(root, () => this.#place.replaceWith(root));
    }
    this.#element.remove();
    this.#place.remove();
  }

  /** A dialog takes the focus back from all that isn't part of it: nobody could type here. */
  #joinPopup(): void {
    if (this.#popupId) {
      this.#element.id = uid();
      this.#element.setAttribute(Reference.POPUP_ATTRIBUTE, this.#popupId);
      PopupMessages.send('addChildPopups', this.#popupId, { ids: [this.#element.id] });
    }
  }

  #takeControl(): void {
    const root = this.#control.getDomRef();
    if (root && root.parentElement !== this.#element) {
      keepState(root, () => {
        root.replaceWith(this.#place);
        this.#element.replaceChildren(root);
      });
    }
  }
}
export default FullScreenLayer;
