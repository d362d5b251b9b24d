/** Decides which items of a strip that is too narrow stay in it. The selected tab always does. */

export type Side = 'start' | 'end';

export interface StripItem {
  width: number;
  isSeparator: boolean;
}

export interface Fit<Item> {
  hidden: Item[];
  /** The overflow buttons to show. */
  sides: Side[];
}

/** Answers the width that the strip has beside these overflow buttons. */
export type Room = (...sides: Side[]) => number;

/**
 * With one button, a run from the first item stays. With one at each end, a run around the selected
 * tab does, which reaches back as far as it can.
 */
function fitTabs<Item extends StripItem>(
  all: Item[],
  selected: number,
  room: Room,
  hasBothEnds: boolean,
): Fit<Item> {
  // a separator stays with the selected tab that follows it
  const index = all[selected - 1]?.isSeparator ? selected - 1 : selected;
  const taken = widthOf(all.slice(index, selected + 1));
  const before = all.slice(0, index);
  const after = all.slice(selected + 1);
  const items = [...before, ...after];
  const overflows = (part: Item[], otherSide: Side) =>
    part.length > 0 && Math.min(room(), room(otherSide)) < widthOf(part) + taken;

  if (!hasBothEnds || !overflows(before, 'end')) {
    return { sides: ['end'], hidden: items.slice(countFitting(items, room('end') - taken)) };
  }
  if (!overflows(after, 'start')) {
    const first = findFirstFitting(before, room('start') - taken - widthOf(after));
    return { sides: ['start'], hidden: before.slice(0, first) };
  }
  const free = room('start', 'end') - taken;
  const first = findFirstFitting(before, free);
  const end = first + countFitting(items.slice(first), free);
  return { sides: ['start', 'end'], hidden: [...items.slice(0, first), ...items.slice(end)] };
}

export default fitTabs;

function widthOf(items: StripItem[]): number {
  return items.reduce((sum, { width }) => sum + width, 0);
}

/** From the front. The run never ends with a separator. */
function countFitting(items: StripItem[], free: number): number {
  let count = 0;
  for (let used = 0; count < items.length && used + items[count].width <= free; count++) {
    used += items[count].width;
  }
  return items[count - 1]?.isSeparator ? count - 1 : count;
}

function findFirstFitting(items: StripItem[], free: number): number {
  return items.length - countFitting(items.slice().reverse(), free);
}
