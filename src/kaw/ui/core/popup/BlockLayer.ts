/**
 * The layer that all modal popups share. It lies right under the topmost of them, so that nobody can
 * reach what is below. What it looks like follows from one list: the modal popups that are open.
 */
import Eventing from '../../../base/Eventing.ts';
import Geometry from '../../dom/Geometry.ts';
import type { Popup } from '../Popup.ts';
import ResizeHandler from '../ResizeHandler.ts';
import StaticArea from '../StaticArea.ts';
import pageScrolling from './pageScrolling.ts';
import WithinArea from './WithinArea.ts';

export interface BlockLayerEntry {
  zIndex: number;
  popup: Popup;
}

/** The layer has appeared or gone. */
export interface BlockLayerStateChange {
  visible: boolean;
  zIndex: number;
}

const LAYER_ID = 'kaw-ui-blocklayer-popup';
const LAYER_CLASS = 'kawUiBLy';

/** The last one lies on top. */
const stack: BlockLayerEntry[] = [];
const events = new Eventing<{ change: BlockLayerStateChange }>();
let areaObserver: string | undefined;

const BlockLayer = {
  stack,
  events,

  getTopPopup(): Popup | undefined {
    return stack.at(-1)?.popup;
  },

  add(popup: Popup): void {
    if (stack.some((entry) => entry.popup === popup)) {
      return;
    }
    const zIndex = getLayerZIndex(popup);
    stack.push({ zIndex, popup });
    update();
    if (stack.length === 1) {
      events.fireEvent('change', { visible: true, zIndex });
    }
  },

  /** The layer stays for the modal popups that are left. */
  remove(popup: Popup): void {
    const index = stack.findIndex((entry) => entry.popup === popup);
    if (index < 0) {
      return;
    }
    const [{ zIndex }] = stack.splice(index, 1);
    update();
    if (stack.length === 0) {
      events.fireEvent('change', { visible: false, zIndex });
    }
  },

  /** The popup has another z-index or other style classes. */
  refresh(popup: Popup): void {
    const entry = stack.find((candidate) => candidate.popup === popup);
    if (entry) {
      entry.zIndex = getLayerZIndex(popup);
      update();
    }
  },
};

function getLayerZIndex(popup: Popup): number {
  return popup._iZIndex - 2;
}

/** Shows the layer as the top entry wants it, or hides it when there is none. */
function update(): void {
  ResizeHandler.deregister(areaObserver);
  areaObserver = undefined;

  const top = stack.at(-1);
  if (!top) {
    pageScrolling.release();
    const layer = document.getElementById(LAYER_ID);
    if (layer) {
      layer.className = LAYER_CLASS;
      Object.assign(layer.style, { visibility: 'hidden', display: 'none' });
    }
    return;
  }

  const layer = document.getElementById(LAYER_ID) ?? createLayer();
  layer.className = [LAYER_CLASS, top.popup._sModalCSSClass].filter(Boolean).join(' ');
  Object.assign(layer.style, {
    zIndex: String(top.zIndex),
    visibility: 'visible',
    display: 'block',
  });

  const area = WithinArea.getDomRef(top.popup._oLastPosition?.within);
  cover(layer, area);
  if (area === window) {
    pageScrolling.hold();
  } else {
    pageScrolling.release();
    areaObserver = ResizeHandler.register(area as Element, () => cover(layer, area));
  }
}

function createLayer(): HTMLElement {
  const layer = document.createElement('div');
  layer.id = LAYER_ID;
  layer.tabIndex = 0;
  StaticArea.getDomRef().append(layer);
  return layer;
}

/** Covers the area; the whole window when that is the area, or its size is not known. */
function cover(layer: HTMLElement, area: Element | Window): void {
  const box = area === window ? undefined : Geometry.boxOf(area as Element);
  const place =
    box && box.width > 0 && box.height > 0
      ? {
          left: `${box.x}px`,
          top: `${box.y}px`,
          width: `${box.width}px`,
          height: `${box.height}px`,
        }
      : { left: '0', top: '0', width: '100%', height: '100%' };
  Object.assign(layer.style, { position: 'fixed', ...place });
}

export default BlockLayer;
