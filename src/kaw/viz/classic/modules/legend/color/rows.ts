import type { Size } from '../../../../../ui/dom/Geometry.ts';
import type { Arrangement, Header, ItemPlace, Items, Lengths } from './types.ts';

/** Items side by side: their texts have all the same room, which is at most this. */
const WIDEST_TEXT = 80;

const rows = {
  /** From left to right, and then in the next row. */
  wrapped(items: Items, room: Size, lengths: Lengths): Arrangement {
    const count = countOf(items);
    const rowCount = Math.floor(room.height / lengths.row);
    const { textWidth, cell, columnCount } = cellOf(items, room, lengths, rowCount);
    const placeOf = (index: number): ItemPlace => ({
      x: (index % columnCount) * cell,
      y: Math.floor(index / columnCount) * lengths.row,
      textWidth,
    });

    return withDots({
      places: Array.from({ length: Math.min(count, rowCount * columnCount) }, (_, index) =>
        placeOf(index),
      ),
      headers: [],
      count,
      lengths,
    });
  },

  /** Each group below its own members. A long one goes on beside itself. */
  grouped(items: Items, room: Size, lengths: Lengths): Arrangement {
    const levels = items.groups[0]?.subgroup.length ?? 0;
    const longest = Math.max(...items.groups.map(({ count }) => count));
    const rowCount = Math.min(Math.floor(room.height / lengths.row) - levels, longest);
    const { textWidth, cell, columnCount } = cellOf(items, room, lengths, rowCount);
    const places: ItemPlace[] = [];
    const headers: Header[] = [];
    let column = 0;

    for (const { subgroup, count } of rowCount > 0 ? items.groups : []) {
      const columns = Math.min(Math.ceil(count / rowCount), columnCount - column);
      if (columns <= 0) {
        break;
      }
      headers.push({ x: column * cell, y: 0, subgroup, width: columns * cell - lengths.gap });
      for (let index = 0; index < Math.min(count, columns * rowCount); index++) {
        const x = (column + Math.floor(index / rowCount)) * cell;
        places.push({ x, y: (levels + (index % rowCount)) * lengths.row, textWidth });
      }
      column += columns;
    }
    return withDots({ places, headers, count: countOf(items), lengths });
  },

  /** In one row, each as long as its text; up to the first that ends beyond the room. */
  endless(items: Items, room: Size, lengths: Lengths): Arrangement {
    const places: ItemPlace[] = [];
    let x = 0;

    for (let index = 0; index < countOf(items) && x < room.width; index++) {
      const textWidth = items.widthOf(index);
      places.push({ x, y: 0, textWidth });
      x += lengths.textStart + textWidth + lengths.gap;
    }
    return { places, headers: [], width: Math.max(x - lengths.gap, 0), height: lengths.row };
  },
};

function countOf({ groups }: Items): number {
  return groups.reduce((sum, { count }) => sum + count, 0);
}

function cellOf(items: Items, { width }: Size, { textStart, gap }: Lengths, rowCount: number) {
  // more than these cannot show, whatever their texts are
  const most = Math.max(Math.ceil(width / (textStart + gap)) * rowCount, 0);
  const seen = Array.from({ length: Math.min(countOf(items), most) }, (_, i) => items.widthOf(i));
  const textWidth = Math.min(Math.max(...seen, 0), WIDEST_TEXT);
  const cell = textStart + textWidth + gap;

  return { textWidth, cell, columnCount: Math.floor((width + gap) / cell) };
}

/** The dots take the place of the last item, if there are more. */
function withDots(request: {
  places: ItemPlace[];
  headers: Header[];
  count: number;
  lengths: Lengths;
}): Arrangement {
  const { places, headers, count, lengths } = request;
  const ends = (read: (place: ItemPlace) => number) => Math.max(...places.map(read), 0);
  const width = ends(({ x, textWidth }) => x + lengths.textStart + textWidth);
  const height = ends(({ y }) => y + lengths.row);
  const last = places.length < count ? places.at(-1) : undefined;

  return {
    places: last ? places.slice(0, -1) : places,
    headers,
    dots: last && { x: last.x + lengths.textStart, y: last.y },
    width,
    height,
  };
}

export default rows;
