/** Puts the entries of a vertical timeline on the two sides of its axis, or back on one. */
import Geometry from '../../../../../ui/dom/Geometry.ts';
import isDisplayed from '../../../../../ui/dom/isDisplayed.ts';
import type { Timeline } from '../../Timeline.ts';
import marks from '../marks.ts';
import measure from './measure.ts';

/** In pixels: the least offset between two entries, where the columns part, and the gap above a marker. */
const STAGGER = 40;
/**
 * An offsetLeft above this counts as the right column, one below it as the left.
 */
const COLUMN_BORDER = 100;
const BAR_GAP = 8;

const doubleSided = {
  // Alternates the sides by order alone, without measuring. space relies on the ItemOdd classes
  // set here, so a change of sides has to come first.
  assignSides(timeline: Timeline): void {
    const content = timeline._getContentArea();
    const isDouble = timeline._renderDblSided;
    const putOnSide = (element: Element | null, isLeftOfTwo: boolean) => {
      const isLeft = isDouble ? isLeftOfTwo : timeline._isLeftAlignment();
      marks.toggle(element, { ItemWrapperVLeft: isLeft, ItemWrapperVRight: !isLeft });
    };

    marks.toggle(content, { DblSided: isDouble });
    for (const header of marks.findAll(content, 'GroupHeader')) {
      marks.toggle(header, { GroupHeaderDblSided: isDouble });
      putOnSide(header, true);
    }
    for (const entries of listsOf(timeline)) {
      // Lowers the second entry, the first on the right, so that it does not start level with the
      // first on the left.
      entries[1]?.style.setProperty('margin-top', isDouble ? `${STAGGER}px` : 'auto');
      for (const [index, entry] of entries.entries()) {
        // Counting restarts in each list, so every group begins on the left: 0 left, 1 right, 2
        // left.
        const isLeft = index % 2 === 0;
        marks.toggle(entry, {
          Item: !isDouble,
          ItemOdd: isDouble && isLeft,
          ItemEven: isDouble && !isLeft,
        });
        putOnSide(entry.firstElementChild, isLeft);
        // Margins and bar heights were measured for the former arrangement and would distort the
        // new one.
        entry.style.removeProperty('margin-bottom');
      }
    }
    for (const bar of marks.findAll(content, 'ItemBarV')) {
      bar.style.removeProperty('height');
    }
  },

  /** Keeps the entries in their columns and in order, and draws each bar down to the next marker. */
  space(timeline: Timeline): void {
    const lists = listsOf(timeline).map((entries) => entries.filter(isDisplayed));
    for (const entries of lists) {
      // Staggering comes before the bars, because its margins move the markers between which the
      // bars are measured.
      stagger(entries, timeline._bRtlMode);
    }
    // Flattened, so that the bar of a group's last entry reaches the first marker of the next
    // group.
    drawBars(lists.flat(), timeline.getShowIcons() ? 'ItemBarIconWrapperV' : 'ItemNoIcon');
  },
};

export default doubleSided;

/** The entries of a group count as one list, though each has a list element of its own. */
function listsOf(timeline: Timeline): HTMLElement[][] {
  // A Map keeps the order of insertion, so the groups follow in the order of their first entries.
  const lists = new Map<string | undefined, HTMLElement[]>();
  for (const item of timeline._output.items) {
    const element = !item._isGroupHeader && item.getFocusDomRef()?.closest('li');
    if (element) {
      const list = lists.get(item._groupID) ?? [];
      list.push(element);
      lists.set(item._groupID, list);
    }
  }
  return [...lists.values()];
}

/**
 * Goes from top to bottom and reads the offsets anew in each round, since a margin set for one
 * entry moves those after it.
 */
function stagger(entries: HTMLElement[], isRtl: boolean): void {
  for (const entry of entries) {
    entry.style.removeProperty('margin-bottom');
  }
  for (let index = 2; index < entries.length; index++) {
    const [above, previous, entry] = entries.slice(index - 2, index + 1);
    // In a right-to-left layout the sides are swapped: an ItemOdd entry is then expected on the
    // right.
    const isLeft = marks.has(entry, 'ItemOdd') !== isRtl;
    const offset = entry.offsetTop - previous.offsetTop;

    // The entry has landed in the wrong column. A margin under the previous entry makes up the
    // difference: if the entry above ends at 300 and this one starts at 200, it is 300 - 200 + 40
    // = 140px.
    if (isLeft ? entry.offsetLeft > COLUMN_BORDER : entry.offsetLeft < COLUMN_BORDER) {
      const end = measure.style(above, 'margin-top') + above.offsetTop + measure.height(above);
      measure.setSize(previous, 'margin-bottom', end - entry.offsetTop + STAGGER);
    } else if (offset < STAGGER) {
      // Starts too close to its neighbour: with an offset of 10, the entry above gets 30px more.
      // Its present margin is added in, as the round before may have set one.
      measure.setSize(
        above,
        'margin-bottom',
        measure.style(above, 'margin-bottom') + STAGGER - offset,
      );
    }
  }
}

function drawBars(entries: HTMLElement[], markerName: string): void {
  const markers = entries.map((entry) => marks.find(entry, markerName));
  const boxes = markers.map((marker) => marker && Geometry.boxOf(marker));
  for (const [index, entry] of entries.entries()) {
    const [own, next] = [boxes[index], boxes[index + 1]];
    if (own && next) {
      // With markers at 100 and 300, the upper one 32 high, the bar gets 300 - 100 - 32 - 8 =
      // 160px. Where either marker is missing, as after the last entry, the bar keeps its height.
      measure.setSize(
        marks.find(entry, 'ItemBarV'),
        'height',
        next.y - own.y - own.height - BAR_GAP,
      );
    }
  }
}
