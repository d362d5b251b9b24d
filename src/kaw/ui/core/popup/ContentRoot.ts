/** Where the content of a popup stands: in the static area of the page while the popup is open. */
import Log from '../../../base/Log.ts';
import containsOrEquals from '../../dom/containsOrEquals.ts';
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';
import EventBus from '../EventBus.ts';
import type { Popup } from '../Popup.ts';
import { RenderManager } from '../RenderManager.ts';
import RenderState from '../rendering/RenderState.ts';
import StaticArea from '../StaticArea.ts';
import type { UIArea } from '../UIArea.ts';
import Reference, { type PopupReference } from './Reference.ts';

export class ContentRoot {
  private readonly _popup: Popup;
  /**
   * How the static area looks after a control: as its child, when that has no parent of its own, else
   * as a guest, which stays with its parent and only names the static area as its UI area.
   */
  private _place: 'child' | 'guest' | undefined;

  constructor(popup: Popup) {
    this._popup = popup;
  }

  /** None before the content has been rendered. */
  get(): HTMLElement | null {
    const content = this._popup.oContent;
    return content instanceof ControlElement ? content.getDomRef() : content;
  }

  /** As `get`, after rendering a control that has no root; `forceRender` renders it again. */
  getRendered(forceRender = false): HTMLElement | null {
    const content = this._popup.oContent;
    const root = this.get();

    if (content instanceof Control && !content.bIsDestroyed && (forceRender || !root)) {
      Log.info(`Rendering of popup content: ${content.getId()}`, null, 'kaw.ui.core.Popup');
      renderIntoStaticArea(content, root);
    }
    return this.get();
  }

  attach(area: UIArea): void {
    const content = this._popup.oContent;

    if (content instanceof ControlElement) {
      content.removeDelegate(keepOutOfSight);
    }
    if (content instanceof Control) {
      if (content.getParent()) {
        content.getUIArea = () => area;
        RenderState.setGuest(content, true);
        this._place = 'guest';
      } else {
        area.addAggregation('content', content, true);
        this._place = 'child';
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

  detach(): void {
    const content = this._popup.oContent as Control;

    if (this._place === 'child') {
      const domNode = this.get() ?? undefined;
      EventBus.getInstance().publish('kaw.ui', '__beforePopupClose', { domNode });
      StaticArea.getUIArea().removeAggregation('content', content, true);
    } else if (this._place === 'guest') {
      delete (content as Partial<Control>).getUIArea;
      RenderState.setGuest(content, false);
    }
    this._place = undefined;
  }

  /** Writes what every content root carries while its popup is open. */
  style(): void {
    const root = this.get();

    if (root) {
      const { _sPopupId, _bShadow, _iZIndex, isFixed } = this._popup;
      const position = isFixed ? 'fixed' : 'absolute';
      const display = root.style.display === 'none' ? '' : root.style.display;
      const zIndex = String(_iZIndex);

      root.setAttribute(Reference.POPUP_ATTRIBUTE, _sPopupId);
      root.classList.toggle('kawUiShd', _bShadow);
      Object.assign(root.style, { display, position, visibility: 'visible', zIndex });
    }
  }

  /** Whether one of the sides has a place. */
  isPlaced(): boolean {
    const { left, right, top, bottom } = this.get()!.style;
    return [left, right, top, bottom].some((value) => value !== '' && value !== 'auto');
  }

  /** A plain element that stands in the static area was put there by the popup, and leaves it. */
  hide(reference: PopupReference): void {
    const content = this._popup.oContent;
    const root = this.get();
    const { activeElement } = document;

    if (containsOrEquals(root, activeElement)) {
      // keys must not reach what nobody can see
      (activeElement as HTMLElement).blur();
    }
    if (root) {
      Reference.remember(root, reference);
      jQuery(root).stop(true, true).hide().removeClass('kawUiPopupInitial');
    }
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

export default ContentRoot;
