/** The content of a popup, and its place in the static area of the page while the popup is open. */
import Log from '../../../base/Log.ts';
import uid from '../../../base/util/uid.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import containsOrEquals from '../../dom/containsOrEquals.ts';
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';
import EventBus from '../EventBus.ts';
import PopupOpenState from '../PopupOpenState.ts';
import { RenderManager } from '../RenderManager.ts';
import StaticArea from '../StaticArea.ts';
import type { UIArea } from '../UIArea.ts';
import Reference from './Reference.ts';

export type PopupContent = ControlElement | HTMLElement;

const COMPONENT = 'kaw.ui.core.Popup';

export abstract class PopupWithContent extends ManagedObject {
  oContent: PopupContent | null = null;
  eOpenState: PopupOpenState = PopupOpenState.CLOSED;
  /** Opening has been completed, closing has not. */
  bOpen = false;

  /** Names the popup in the document and on the event bus. */
  _sPopupId = uid();
  /** The content belongs to the static area, having no parent of its own. */
  _bContentAddedToStatic = false;
  /** The content names the static area as its UI area, and stays with its parent. */
  _bUIAreaPatched = false;

  /** Without a duration, the popup's own counts; 0 closes at once. */
  abstract close(duration?: number): void;

  /** From the start of opening until closing is complete. */
  isOpen(): boolean {
    return this.eOpenState !== PopupOpenState.CLOSED;
  }

  /** Open or on the way there. */
  _isShown(): boolean {
    return this.eOpenState === PopupOpenState.OPEN || this.eOpenState === PopupOpenState.OPENING;
  }

  getOpenState(): PopupOpenState {
    return this.eOpenState;
  }

  setContent(content: PopupContent | null): this {
    this.oContent = content;
    return this;
  }

  getContent(): PopupContent | null {
    return this.oContent;
  }

  /**
   * The content root, perhaps an empty set. A control that has none is rendered, unless this is only
   * a look-up; `forceRender` renders it again.
   */
  _$(forceRender = false, lookUpOnly = false): JQuery<HTMLElement> {
    const content = this.oContent;
    let root = this._getContentRoot();
    if (
      content instanceof Control &&
      !content.bIsDestroyed &&
      (forceRender || (!root && !lookUpOnly))
    ) {
      Log.info(`Rendering of popup content: ${content.getId()}`, null, COMPONENT);
      renderIntoStaticArea(content, root);
      root = this._getContentRoot();
    }
    root?.setAttribute(Reference.POPUP_ATTRIBUTE, this._sPopupId);
    return root ? jQuery(root) : jQuery<HTMLElement>([]);
  }

  _getContentRoot(): HTMLElement | null {
    const content = this.oContent;
    return content instanceof ControlElement ? content.getDomRef() : content;
  }

  /** Lets the static area take care of the content. */
  _attachContent(area: UIArea): void {
    const content = this.oContent;
    if (content instanceof ControlElement) {
      content.removeDelegate(keepOutOfSight);
    }
    if (content instanceof Control) {
      if (content.getParent()) {
        content.getUIArea = () => area;
        this._bUIAreaPatched = true;
      } else {
        area.addAggregation('content', content, true);
        this._bContentAddedToStatic = true;
        // The area keeps its elements in order: it must not have to move this one while it is open.
        const formerRoot = content.getDomRef();
        if (formerRoot) {
          area.getRootNode()!.append(formerRoot);
        }
      }
    } else if (Reference.isElement(content) && !content.isConnected) {
      area.getRootNode()!.append(content);
    }
  }

  _detachContent(): void {
    if (this._bContentAddedToStatic) {
      const domNode = this._$(false, true)[0];
      EventBus.getInstance().publish('kaw.ui', '__beforePopupClose', { domNode });
      StaticArea.getUIArea().removeAggregation('content', this.oContent as Control, true);
    } else if (this._bUIAreaPatched) {
      delete (this.oContent as Partial<Control>).getUIArea;
    }
    this._bContentAddedToStatic = false;
    this._bUIAreaPatched = false;
  }

  /** Hides the root. A plain element that stands in the static area was put there by the popup. */
  _hideContent(): void {
    const content = this.oContent;
    const $root = this._$(false, true);
    const { activeElement } = document;
    if (containsOrEquals($root[0], activeElement)) {
      // keys must not reach what nobody can see
      (activeElement as HTMLElement).blur();
    }
    $root.stop(true, true).hide().removeClass('kawUiPopupInitial');
    if (content instanceof ControlElement) {
      content.addDelegate(keepOutOfSight);
    } else if (isInStaticArea(content)) {
      content!.remove();
    }
  }
}

/**
 * Looks after controls whose popup has closed: when such a control is rendered anew in the place that
 * the popup has left it in, it stays hidden. This ends when it is shown elsewhere.
 */
const keepOutOfSight = {
  canSkipRendering: true,
  onAfterRendering({ srcControl }: ControlEvent): void {
    const control = srcControl as Control;
    const root = control.getDomRef();
    if (isInStaticArea(root) && control.getUIArea() !== StaticArea.getUIArea()) {
      root!.style.display = 'none';
    } else if (root) {
      control.removeDelegate(keepOutOfSight);
    }
  },
};

function isInStaticArea(element: HTMLElement | null): boolean {
  return !!element && element.parentElement === StaticArea.getDomRef();
}

function renderIntoStaticArea(control: Control, root: HTMLElement | null): void {
  if (root) {
    RenderManager.preserveContent(root, true, false);
  }
  const renderManager = new RenderManager();
  renderManager.render(control, StaticArea.getDomRef());
  renderManager.destroy();
}

export default PopupWithContent;
