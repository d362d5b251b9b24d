/*
 * Folds or unfolds a group by going through the list items that carry its id. A header bar only
 * changes its class, while entries without a node type are switched at once or slide through
 * animateSize. The slides run together, and the promise waits for all of them.
 */
import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Timeline } from '../Timeline.ts';
import animateSize from './animateSize.ts';
import marks from './marks.ts';

/** Shows or hides the entries of a group. Settles when that can be seen. */
function showGroup(timeline: Timeline, groupId: string, isShown: boolean): Promise<unknown> {
  const isVertical = timeline._isVertical();
  const grouped = timeline.getDomRef()?.querySelectorAll<HTMLElement>('li[groupid]') ?? [];
  const slides: Promise<void>[] = [];

  // Compared in code rather than in the selector, so an id with quotes or brackets needs no
  // escaping.
  for (const member of [...grouped].filter((each) => each.getAttribute('groupid') === groupId)) {
    const kind = member.getAttribute('nodeType');
    // each entry of a vertical group has a list of its own
    const element = (isVertical && member.parentElement) || member;

    if (kind === 'GroupHeaderBar') {
      marks.toggle(member, { ItemGroupCollapsedBar: !isShown });
    } else if (!kind && timeline._noAnimation) {
      marks.show(element, isShown);
    } else if (!kind) {
      slides.push(slide(element, isVertical, isShown));
    }
  }
  return slides.length > 0 ? Promise.all(slides) : Promise.resolve();
}

export default showGroup;

function slide(element: HTMLElement, isVertical: boolean, isShown: boolean): Promise<void> {
  const [dimension, duration] = isVertical ? (['height', 250] as const) : (['width', 350] as const);
  // Has to be displayed before it is measured, as a hidden element has a size of 0.
  marks.show(element, true);
  const size = Geometry.boxOf(element)[dimension];
  const [from, to] = isShown ? [0, size] : [size, 0];

  return new Promise((resolve) => {
    animateSize(element, { dimension, from, to, duration }, () => {
      // Hiding waits for the end of the slide, which could not be seen otherwise.
      marks.show(element, isShown);
      resolve();
    });
  });
}
