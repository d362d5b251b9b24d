/** Writes the position of a popup into the styles of its content root. */
import Localization from '../../../base/i18n/Localization.ts';
import PageGeometry from '../../dom/PageGeometry.ts';
import position from '../../dom/position.ts';
import cssTypes from '../cssTypes.ts';
import PopupPosition, { type AbsolutePlace } from './PopupPosition.ts';
import Reference from './Reference.ts';
import WithinArea from './WithinArea.ts';

function place(root: HTMLElement, record: PopupPosition): void {
  if (typeof record.at === 'string') {
    placeAtReference(root, record, record.at);
  } else {
    placeFreely(root, record.at);
  }
}

/**
 * Clearing left and right first drops what an earlier placing left behind, and display has to be
 * block because a hidden root has no size to measure. Without a target the method ends there, with
 * those styles already reset.
 */
function placeAtReference(root: HTMLElement, record: PopupPosition, anchor: string): void {
  Object.assign(root.style, { display: 'block', left: '', right: '' });
  // An event is handed on as it is, since getDomRef answers null for one.
  const of = Reference.isEvent(record.of) ? record.of : Reference.getDomRef(record.of);
  if (!of) {
    return;
  }

  const isRTL = Localization.getRTL();
  position(root, {
    ...PopupPosition.convertPositionRTL(record.my, anchor, isRTL),
    of,
    collision: record.collision ?? undefined,
    within: WithinArea.getDomRef(record.within),
  });
  // Has to follow position, because the right edge is computed from where the popup has just been
  // put.
  if (isPositionFixingNeeded(record.my, isRTL)) {
    fixRightEdge(root);
  }
}

/** A popup that is aligned by its right edge keeps it when its content becomes wider. */
function isPositionFixingNeeded(my: string, isRTL: boolean): boolean {
  return my.includes('right') || my.includes(isRTL ? 'begin' : 'end');
}

/**
 * Swaps left for right, so that a wider popup grows to the left: in a frame 1000 wide, a popup at
 * x 700 with width 200 gets right 100px.
 */
function fixRightEdge(root: HTMLElement): void {
  const frame = PageGeometry.frame();
  if (frame.width > 0) {
    const { x, width } = PageGeometry.placeOf(root);
    Object.assign(root.style, { left: '', right: `${frame.width - (x + width)}px` });
  }
}

/**
 * A root already held by its right edge stays so: with a document width of 1000, left 300 and
 * width 200, right becomes 500px. Otherwise a usable left wins over right.
 */
function placeFreely(root: HTMLElement, { left, right, top }: AbsolutePlace): void {
  const documentWidth = document.documentElement.clientWidth;
  const hasRight = root.style.right !== '' && root.style.right !== 'auto';
  if (typeof left === 'number' && typeof top === 'number' && hasRight && documentWidth > 0) {
    const { width } = PageGeometry.boxOf(root);
    Object.assign(root.style, { right: `${documentWidth - (left + width)}px`, top: `${top}px` });
    return;
  }

  const side = toSize(left) === undefined ? { right: toSize(right) } : { left: toSize(left) };
  const styles = { ...side, top: toSize(top) };
  // All or nothing: a left of 20 without a usable top changes no style.
  if (Object.values(styles).every((size) => size !== undefined)) {
    Object.assign(root.style, styles);
  }
}

/**
 * A number counts as pixels, so 12 gives "12px"; a string that is no CSS size counts as missing.
 */
function toSize(value: string | number | undefined): string | undefined {
  if (typeof value === 'number') {
    return `${value}px`;
  }
  return value !== undefined && cssTypes.isSize(value) ? value : undefined;
}

export default place;
