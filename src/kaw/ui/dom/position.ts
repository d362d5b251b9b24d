/**
 * Places an element next to another one: its anchor `my` comes to lie on the anchor `at` of the other.
 * Anchors are a horizontal and a vertical word with optional offsets, such as "left+10 bottom".
 */
/// <reference types="jqueryui" />
import jQuery from './jQuery.ts';
import 'jquery-ui/ui/version';
import 'jquery-ui/ui/position';

export interface Placement {
  my: string;
  at: string;
  /** An event stands for the place of the pointer. */
  of: Element | Document | Window | JQuery.Event;
  /** What to do where the element would leave the area: "flip", "fit", "flipfit" or "none". */
  collision?: string | undefined;
  /** The area that bounds the element; the window by default. */
  within?: Element | Window | undefined;
}

function position(element: Element, placement: Placement): void {
  jQuery(element).position(placement as JQueryUI.JQueryPositionOptions);
}

export default position;
