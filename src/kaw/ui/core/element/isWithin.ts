import type { Element as ControlElement } from '../Element.ts';

/** Whether an element is the other one or belongs to it, wherever it is shown. */
function isWithin(inner: ControlElement, outer: ControlElement): boolean {
  let current: ReturnType<ControlElement['getParent']> | undefined = inner;
  while (current && current !== outer) {
    current = current.getParent();
  }
  return !!current;
}

export default isWithin;
