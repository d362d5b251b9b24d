/**
 * Selectors of the wrapped elements for keyboard work, and the way from a wrapped element to its
 * control.
 */
import { Element as ControlElement } from '../../core/Element.ts';
import Focusable from '../Focusable.ts';
import jQuery from '../jQuery.ts';

declare global {
  interface JQuery {
    /** The controls that hold the wrapped elements; with an index, the one for that element. */
    control(): ControlElement[];
    control(index: number): ControlElement | undefined;
  }
}

Object.assign(jQuery.expr.pseudos, {
  focusable: Focusable.isFocusable,
  kawFocusable: Focusable.isFocusable,
  kawTabbable: Focusable.isTabbable,
});

// biome-ignore lint/suspicious/noExplicitAny: one control or all of them
jQuery.fn.control = function (this: JQuery, index?: number): any {
  if (index !== undefined) {
    return ControlElement.closestTo(this.get(index));
  }
  const controls = this.toArray().map((element) => ControlElement.closestTo(element));
  return [...new Set(controls)].filter((control) => control !== undefined);
};

export default jQuery;
