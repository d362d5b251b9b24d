/*
 * Writes each box into the element of the same alias, in the way its kind needs: a transform for a
 * `g`, CSS for a `div`, and for the rest size attributes with the place in CSS. A box whose alias
 * has no element is skipped.
 */
import type { Box } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import elementutil from '../elementutil.ts';

/** Places the elements of modules; one without bounds stays where it is. */
function domposition(
  bounds: Readonly<Record<string, Box>>,
  elements: Readonly<Record<string, NodeSelection | undefined>>,
): void {
  for (const [alias, { x, y, width, height }] of Object.entries(bounds)) {
    const element = elements[alias];

    if (element && elementutil.isGElement(element)) {
      // A `g` has no size of its own, so width and height go unused here.
      element.attr('transform', `translate(${x}, ${y})`);
    } else if (element && elementutil.isDIV(element)) {
      setStyles(element, { ...placeOf(x, y), overflow: 'hidden', ...lengths({ width, height }) });
    } else if (element) {
      setStyles(element.attr('width', width).attr('height', height), placeOf(x, y));
    }
  }
}

function placeOf(left: number, top: number): Record<string, string> {
  return { position: 'absolute', 'box-sizing': 'border-box', ...lengths({ left, top }) };
}

/**
 * CSS lengths need a unit: `{ left: 10 }` becomes `{ left: '10px' }`.
 */
function lengths(values: Record<string, number>): Record<string, string> {
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, `${value}px`]));
}

function setStyles(element: NodeSelection, styles: Record<string, string>): void {
  for (const [name, value] of Object.entries(styles)) {
    element.style(name, value);
  }
}

export default domposition;
