/** Finds where the lines lie over which a tile in LineMode flows. All values are in pixels. */
import Localization from '../../base/i18n/Localization.ts';
import Device from '../../ui/Device.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import isDisplayed from '../../ui/dom/isDisplayed.ts';
import type { GenericTile } from '../GenericTile.ts';
import surroundings from './surroundings.ts';

export interface Line {
  /** From the side on which the text begins, and from the top. */
  offset: { x: number; y: number };
  width: number;
}

export interface LineLayout {
  rtl: boolean;
  /** The tile was moved to a line of its own. */
  lineBreak: boolean;
  /** How far the tile's origin is from the two sides of its parent. */
  positionLeft: number;
  positionRight: number;
  lines: Line[];
}

const REM = 16;

/**
 * A tile that wraps, and is not the first in its parent, is made to begin on a new line. Answers
 * nothing on small screens and where the sizes are unknown.
 */
function measureLines(tile: GenericTile): LineLayout | undefined {
  tile.getDomRef('lineBreak')?.remove();
  const root = tile.getDomRef();
  const parent = root?.parentElement;
  const start = tile.getDomRef('startMarker');
  const end = tile.getDomRef('endMarker');
  if (!parent || !start || !end || !surroundings.isScreenLarge() || !isDisplayed(root)) {
    return undefined;
  }
  const available = parent.clientWidth;
  const lineHeight = cssPixels(root, 'line-height');
  if (!available || !lineHeight) {
    return undefined;
  }

  const countLines = () => Math.round(Geometry.boxOf(root).height / lineHeight);
  const leftOf = (element: Element) => Geometry.boxOf(element).x - Geometry.boxOf(parent).x;
  const needsBreak = parent.firstElementChild !== root && countLines() > 1;
  const lineBreak = needsBreak ? insertBreak(root, tile.getId('lineBreak')) : undefined;

  const rtl = Localization.getRTL();
  const count = countLines();
  const { width } = Geometry.boxOf(root);
  const endLeft = leftOf(end);
  const positionLeft = leftOf(lineBreak ?? root);
  const top = Math.ceil(cssPixels(root, 'margin-top'));

  function positionRight(): number {
    if (lineBreak) {
      return width - (Device.browser.firefox ? positionLeft : Math.max(positionLeft, endLeft));
    }
    return count > 1 && start
      ? width - leftOf(start) - Geometry.boxOf(start).width
      : available - positionLeft;
  }

  function lineAt(index: number): Line {
    const y = index * lineHeight + top;
    if (count === 1) {
      return { offset: { x: rtl ? available - positionLeft : positionLeft, y }, width };
    }
    const lastWidth = rtl ? width - endLeft : endLeft;
    return { offset: { x: 0, y }, width: index === count - 1 ? lastWidth : available };
  }

  // the line that holds the break is empty
  const lines = Array.from({ length: count }, (_, index) => lineAt(index)).slice(lineBreak ? 1 : 0);
  return { rtl, lineBreak: needsBreak, positionLeft, positionRight: positionRight(), lines };
}

/** Every unit but pixels counts as rem. */
function cssPixels(element: Element, property: string): number {
  const value = getComputedStyle(element).getPropertyValue(property);
  return (Number.parseFloat(value) || 0) * (value.endsWith('px') ? 1 : REM);
}

function insertBreak(root: HTMLElement, id: string): HTMLElement {
  const span = Object.assign(document.createElement('span'), { id });
  span.append(document.createElement('br'));
  root.prepend(span);
  return span;
}

export default measureLines;
