import type { Box, Point, Size } from '../../../chart/components/contracts.ts';
import PiePlacement from '../../../chart/components/datalabels/PiePlacement.ts';
import Placement, { type Side } from '../../../chart/components/datalabels/Placement.ts';
import BoundingBox from '../../util/BoundingBox.ts';
import type { DataLabelSettings, Label, Place, Surroundings } from './types.ts';

/** A place and whether the label has room there, whatever else lies there. */
export type Option = Place & { hasRoom: boolean };

/** Between the end of a mark and its label. */
const GAP = 3;
/** The part of a text's height above its letters, and below them. */
const BLANK_SHARE = 1 / 6;
const OPPOSITE = { up: 'down', down: 'up', left: 'right', right: 'left' } as const;

/** Where a label may go, the wanted place first. There is none for a mark that does not show. */
function placesFor(label: Label, surroundings: Surroundings): Option[] {
  const { settings, plot, isVertical } = surroundings;
  const ink = inkOf(label.textBox, isVertical);
  const shift = surroundings.shiftOf?.(label, ink);
  if (shift) {
    return [{ box: boxAround(label.point.box, shift, ink), isInside: true, hasRoom: true }];
  }
  const [inside, outside] =
    settings.paintingMode === 'polarCoordinate'
      ? placesOfSector(label, plot, settings)
      : placesOfBox(label, surroundings);
  const isPacked = settings.isStackMode || settings.isTreeMap || settings.isMekko;
  const beyond = settings.outsideVisible && !isPacked ? outside : [];
  const isFirstInside = settings.position !== 'outside' || isPacked;
  const [first, second] = isFirstInside ? [inside, beyond] : [beyond, inside];

  const options = settings.automaticInOutside ? [...first, ...second] : first;
  return shift === null ? options.map((option) => ({ ...option, hasRoom: false })) : options;
}

function boxAround(mark: Box, shift: Point, ink: Size): Box {
  const x = mark.x + (mark.width - ink.width) / 2 + shift.x;
  const y = mark.y + (mark.height - ink.height) / 2 + shift.y;
  return { x, y, ...ink };
}

/** Those on the mark, and those beyond it. */
function placesOfBox(label: Label, { plot, isLying, isVertical, settings }: Surroundings) {
  const { point, textBox } = label;
  const shown = BoundingBox.intersection(point.box, plot);
  if (!shown) {
    return [[], []];
  }

  const size = inkOf(textBox, isVertical);
  const visible = settings.isTreeMap ? lineBelowMiddle(shown, textBox.height) : shown;
  const isTooLong =
    settings.respectShapeWidth &&
    (isLying ? size.width > point.box.width : size.height > point.box.height);
  const isWithin = size.width <= visible.width && size.height <= visible.height;
  const at = (side: Side, mark: Box): Place => {
    const ink = { x: 0, y: 0, ...size };
    return { box: { ...ink, ...Placement.at(side, mark, ink, GAP) }, isInside: side === 'inside' };
  };
  const onMark = { ...at('inside', visible), hasRoom: isWithin || settings.positionPreference };

  return [
    [{ ...onMark, hasRoom: onMark.hasRoom && !isTooLong }],
    sidesOf(label, isLying, settings).map((side) => {
      const place = at(side, point.box);
      const box = isLying ? place.box : movedToSide(place.box, plot);
      return { ...place, box, hasRoom: Placement.contains(plot, box) && !isTooLong };
    }),
  ];
}

/** Half of a label is often wider than the room beside the first or the last mark. */
function movedToSide(box: Box, { x, width }: Box): Box {
  return { ...box, x: Math.max(Math.min(box.x, x + width - box.width), x) };
}

/** A rectangle of a treemap has its name in the middle. */
function lineBelowMiddle(box: Box, lineHeight: number): Box {
  const start = (box.height + lineHeight) / 2;
  return { ...box, y: box.y + start, height: Math.min(lineHeight, box.height - start) };
}

/** A bar has its label at its end. That of a marker can be on either side, and is better away from zero. */
function sidesOf(
  { point, isNegative }: Label,
  isLying: boolean,
  { outsidePosition }: DataLabelSettings,
): Exclude<Side, 'inside'>[] {
  const towardsEnd = isLying ? 'right' : 'up';

  if (outsidePosition !== 'up') {
    return [outsidePosition];
  }
  const side = isNegative ? OPPOSITE[towardsEnd] : towardsEnd;
  return point.node.tagName === 'rect' ? [side] : [side, OPPOSITE[side]];
}

function placesOfSector({ point, textBox }: Label, plot: Box, { isDonut }: DataLabelSettings) {
  const size = inkOf(textBox, false);
  const ink = { x: 0, y: 0, ...size };
  const [inside, outside] = [undefined, 0].map((distance) => {
    const placement = new PiePlacement(point, { distance }, isDonut);
    return { placement, box: { ...ink, ...placement.translationOf(ink) } };
  });
  const isWithin = inside.placement.holds(size) && inside.placement.overhangOf(size) === 0;

  return [
    [{ box: inside.box, isInside: true, hasRoom: isWithin }],
    [{ box: outside.box, isInside: false, hasRoom: Placement.contains(plot, outside.box) }],
  ];
}

/** What the letters cover. */
function inkOf({ width, height }: Size, isVertical: boolean): Size {
  const letters = height * (1 - 2 * BLANK_SHARE);
  return isVertical ? { width: letters, height: width } : { width, height: letters };
}

export default placesFor;
