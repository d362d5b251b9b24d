/**
 * What is known about a control's place in the document. It is one state, kept where each part is
 * needed:
 *
 * - `bOutput` of the control: what the last pass wrote for it: content, nothing, or a placeholder;
 * - `_bNeedsRendering` of the control: it has changed since;
 * - `mInvalidatedControls` of its UI area: it will be rendered in the next run;
 * - the render marker on its element: its output depends on more than the control itself, so nobody
 *   may skip it or anything around it;
 * - the preserve area: an element in there is out of the page, and not the control's old output;
 * - the guests: controls that an open popup shows away from their parent.
 *
 * A change sets the second and the third; rendering clears both and sets the first and the marker.
 */
import type { Control } from '../Control.ts';
import InvisibleRenderer from '../InvisibleRenderer.ts';
import type { RendererObject } from '../Renderer.ts';
import PreservedContent from './PreservedContent.ts';

const MARKER = 'data-kaw-ui-render';

const guests = new WeakSet<Control>();

const RenderState = {
  /** Attribute of elements whose control must be rendered whenever its parent is. */
  MARKER,

  getRenderer(control: Control): RendererObject | undefined {
    return control.getVisible() === false ? InvisibleRenderer : control.getRenderer();
  },

  getApiVersion(renderer: RendererObject | null | undefined): number {
    return renderer?.apiVersion ?? 1;
  },

  /** The element or the placeholder that the control has in the document. */
  getOldElement(control: Control): HTMLElement | null {
    return control.getDomRef() ?? InvisibleRenderer.getDomRef(control);
  },

  /** As `getOldElement`, but an element in the preserve area doesn't count. */
  getElementInPage(control: Control): HTMLElement | null {
    const element = control.getDomRef();
    return element && !PreservedContent.isPreservedContent(element)
      ? element
      : InvisibleRenderer.getDomRef(control);
  },

  /** While a popup shows a control, that isn't written where its parent is. */
  setGuest(control: Control, isGuest: boolean): void {
    if (isGuest) {
      guests.add(control);
    } else {
      guests.delete(control);
    }
  },

  isGuest: (control: Control): boolean => guests.has(control),

  /** The control has changed, and the next run has to render it. */
  markChanged(control: Control): void {
    control._bNeedsRendering = true;
  },

  /** The control has been rendered. */
  settle(control: Control): void {
    control._bNeedsRendering = false;
    control.getUIArea()?._onControlRendered(control);
  },

  /** The control has been left out; its next output will be a new one. */
  leaveOut(control: Control): void {
    control._bNeedsRendering = false;
    control.bOutput = false;
  },

  /**
   * Whether an unchanged control may be skipped: its renderer says that its output depends on nothing
   * else, and no delegate takes part in its rendering. With an update mode the marker on its element
   * follows the answer; mode 2 does so for controls that are never skipped, too.
   */
  canSkipRendering(control: Control, updateMode?: 1 | 2): boolean {
    const isIndependent = RenderState.getApiVersion(RenderState.getRenderer(control)) === 4;
    if (!isIndependent && updateMode !== 2) {
      return false;
    }
    const canSkip = isIndependent && !control.hasRenderingDelegate();
    if (updateMode) {
      control.getDomRef()?.toggleAttribute(MARKER, !canSkip);
    }
    return canSkip;
  },

  /** The control's old element, if a patching pass may leave it as it is. */
  findUnchanged(control: Control): Element | null {
    const mayStay =
      !control._bNeedsRendering && !!control.getParent() && RenderState.canSkipRendering(control);
    // looked up last, since most controls have changed or are new
    const old = mayStay ? RenderState.getOldElement(control) : null;
    const isOnItsOwn = old && !old.hasAttribute(MARKER) && !old.querySelector(`[${MARKER}]`);
    return isOnItsOwn ? old : null;
  },
};

export default RenderState;
