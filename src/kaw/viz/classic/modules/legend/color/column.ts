import constants from '../constants.ts';
import type { Arrangement, Header, ItemPlace, Items, Lengths } from './types.ts';

interface Slot {
  /** That of the header, if the item has one above it. */
  top: number;
  bottom: number;
  place: ItemPlace;
  header?: Header;
}

/**
 * One item below the other, each group below its own members. Of a list that goes on elsewhere the
 * dots are left out.
 */
function column(
  items: Items,
  room: { width: number; height: number },
  lengths: Lengths,
  goesOn = false,
): Arrangement {
  const shown: Slot[] = [];
  let next: Slot | undefined;

  for (const slot of slotsOf(items, room.width, lengths)) {
    if (slot.bottom > room.height) {
      next = slot;
      break;
    }
    shown.push(slot);
  }
  if (next && !goesOn && next.top + lengths.text > room.height) {
    // the dots take the place of one more item
    next = shown.pop() ?? next;
  }

  const dots = next && !goesOn ? { x: lengths.textStart, y: next.top } : undefined;
  return {
    places: shown.map(({ place }) => place),
    headers: shown.flatMap(({ header }) => header ?? []),
    dots,
    width: room.width,
    height: dots ? dots.y + lengths.text : (shown.at(-1)?.bottom ?? 0),
  };
}

function* slotsOf({ groups }: Items, width: number, { row, textStart }: Lengths): Generator<Slot> {
  let y = 0;

  for (const { subgroup, count } of groups) {
    const x = subgroup.length * constants.INDENT;

    for (let index = 0; index < count; index++) {
      const isFirst = index === 0 && subgroup.length > 0;
      const top = y;

      y += isFirst ? subgroup.length * row : 0;
      yield {
        top,
        bottom: y + row,
        place: { x, y, textWidth: width - x - textStart },
        header: isFirst ? { x: 0, y: top, subgroup, width } : undefined,
      };
      y += row;
    }
  }
}

export default column;
