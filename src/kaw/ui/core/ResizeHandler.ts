/**
 * Tells when the size of an element of the document changes. A control stands for its root element,
 * also after that was rendered anew. A size of 0 is not known yet and tells nothing.
 */
import uid from '../../base/util/uid.ts';
import type { Control } from './Control.ts';
import IntervalTrigger from './IntervalTrigger.ts';

export interface Size {
  width: number;
  height: number;
}

export interface ResizeEvent {
  type: 'resize';
  target: Element;
  size: Size;
  oldSize: Size;
  /** Present when a control was registered. */
  control?: Control;
}

export type ResizeListener = (event: ResizeEvent) => void;

interface Registration {
  reference: Control | Element;
  listener: ResizeListener;
  size: Size;
  /** The ids of all registrations of the same control. */
  ofControl: Set<string> | undefined;
}

const registrations = new Map<string, Registration>();

/** By the id of the control: each asks for them at its end, and most have none. */
const idsOfControls = new Map<string, Set<string>>();

const suspended = new WeakSet<Element>();

const ResizeHandler = {
  /** The native app's document has none. No size changes there, so no time goes into looking. */
  hasLayout: true,

  /** Answers the id with which the registration ends. */
  register(reference: Control | Element, listener: ResizeListener): string {
    const id = uid();
    const size = measure(getDomRef(reference));
    const ofControl = isControl(reference) ? getIdsOf(reference.getId()).add(id) : undefined;
    registrations.set(id, { reference, listener, size, ofControl });
    if (ResizeHandler.hasLayout) {
      IntervalTrigger.addListener(checkSizes);
    }
    return id;
  },

  /** An id that is absent or unknown is ignored. */
  deregister(id?: string | null): void {
    if (!id) {
      return;
    }
    registrations.get(id)?.ofControl?.delete(id);
    if (registrations.delete(id) && registrations.size === 0) {
      IntervalTrigger.removeListener(checkSizes);
    }
  },

  deregisterAllForControl(controlId: string): void {
    idsOfControls.get(controlId)?.forEach(ResizeHandler.deregister);
    idsOfControls.delete(controlId);
  },

  /** While an element is suspended, nobody is told about it or anything inside it. */
  suspend(element?: Element | null): void {
    if (element) {
      suspended.add(element);
    }
  },

  /** Changes since the suspension are told now. */
  resume(element?: Element | null): void {
    if (element && suspended.delete(element)) {
      checkSizes();
    }
  },
};

function getIdsOf(controlId: string): Set<string> {
  const ids = idsOfControls.get(controlId) ?? new Set();
  idsOfControls.set(controlId, ids);
  return ids;
}

function checkSizes(): void {
  // A listener may end other registrations; a map leaves out what is gone by then.
  for (const registration of registrations.values()) {
    const { reference, listener, size: oldSize } = registration;
    const target = getDomRef(reference);
    const size = measure(target);
    const isKnown = size.width > 0 || size.height > 0;
    const hasChanged = size.width !== oldSize.width || size.height !== oldSize.height;

    if (target && isKnown && hasChanged && !isSuspended(target)) {
      registration.size = size;
      const control = isControl(reference) ? { control: reference } : {};
      listener({ type: 'resize', target, size, oldSize, ...control });
    }
  }
}

function isControl(reference: Control | Element): reference is Control {
  return 'getDomRef' in reference;
}

function getDomRef(reference: Control | Element): Element | null {
  return isControl(reference) ? reference.getDomRef() : reference;
}

function measure(element: Element | null): Size {
  const { width = 0, height = 0 } = element?.getBoundingClientRect() ?? {};
  return { width, height };
}

function isSuspended(element: Element): boolean {
  for (let node: Element | null = element; node; node = node.parentElement) {
    if (suspended.has(node)) {
      return true;
    }
  }
  return false;
}

export default ResizeHandler;
