import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { Box } from '../../../chart/components/contracts.ts';
import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import tagLayout, { type TagLayoutSettings } from './tagLayout.ts';
import type { Tag } from './types.ts';

/** After so many words without a place there is none for smaller ones either, or none worth the search. */
const MOST_MISSES = 10;
const TURN = 2 * Math.PI;
const UPRIGHT = 270;

/** Words around the middle of the plot, the heaviest in it, as close to each other as they get. */
const wordleLayout = tagLayout.by((settings) => {
  const taken = new BoxIndex<Tag>();
  let misses = 0;

  for (const [index, tag] of settings.data.entries()) {
    if (tag.fontSize !== null && misses < MOST_MISSES) {
      const isPlaced = directionsOf(tag, index, settings).some((isUpright) =>
        place(tag, index, isUpright, settings, taken),
      );
      misses = isPlaced ? 0 : misses + 1;
    }
  }
});

/** Whether the word stands upright: what is tried first, and then. No word is cut that need not be. */
function directionsOf(tag: Tag, index: number, settings: TagLayoutSettings): boolean[] {
  const { textDirection, width, height } = settings;
  if (textDirection !== 'Mixed') {
    return [textDirection === 'Vertical'];
  }
  const isUpright = index % 2 === (height > width ? 0 : 1);
  const isTooLong = tagLayout.measure(tag, settings).width > (isUpright ? height : width);
  return [isUpright !== isTooLong, isUpright === isTooLong];
}

function place(
  tag: Tag,
  index: number,
  isUpright: boolean,
  settings: TagLayoutSettings,
  taken: BoxIndex<Tag>,
): boolean {
  const { width, height } = settings;

  tag.word.val = tag.originalWord;
  const box = tagLayout.fit(tag, index, isUpright ? height : width, settings);
  if (!box) {
    return false;
  }
  const [length, thickness] = [box.width, box.height];
  const size = isUpright
    ? { width: thickness, height: length }
    : { width: length, height: thickness };
  const spot = findSpot(size, { width, height }, (one) => !taken.overlaps(one));
  if (!spot) {
    return false;
  }

  taken.add(spot, tag);
  // a turned text begins below, and its letters stand on its right edge
  tag.x = isUpright ? spot.x - box.y : spot.x;
  tag.y = isUpright ? spot.y + spot.height : spot.y - box.y;
  tag.rotate = isUpright ? UPRIGHT : undefined;
  return true;
}

/**
 * The first free one on a spiral that fills the plot and ends at its corners. Along the edges it keeps to
 * the plot, since a word of the plot's whole length has room only there.
 */
function findSpot(size: Size, plot: Size, isFree: (box: Box) => boolean): Box | null {
  const [roomX, roomY] = [plot.width - size.width, plot.height - size.height];
  const step = Math.max(Math.min(size.width, size.height) / 2, 3);
  const shorter = Math.max(Math.min(plot.width, plot.height), 1);
  const [stretchX, stretchY] = [plot.width / shorter, plot.height / shorter];
  const end = shorter / Math.SQRT2;

  for (let radius = 0, angle = 0; radius <= end && roomX >= 0 && roomY >= 0; ) {
    const box = {
      x: within(roomX, roomX / 2 + radius * stretchX * Math.cos(angle)),
      y: within(roomY, roomY / 2 + radius * stretchY * Math.sin(angle)),
      ...size,
    };
    if (isFree(box)) {
      return box;
    }
    const turn = Math.min(step / Math.max(radius, step), 1);
    angle += turn;
    radius += (step * turn) / TURN;
  }
  return null;
}

function within(room: number, place: number): number {
  return Math.min(Math.max(place, 0), room);
}

export default wordleLayout;
