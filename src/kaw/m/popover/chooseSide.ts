/** Decides on which side of its opener a popover stands. Left and Right follow the direction of texts. */
import type { Size } from '../../ui/dom/Geometry.ts';
import type { PlacementType } from '../library.ts';

export type Side = 'Top' | 'Right' | 'Bottom' | 'Left';
export type Axis = 'vertical' | 'horizontal';

export interface Room {
  /** Between the opener and the margins, as the screen shows them. */
  spaces: Record<Side, number>;
  popover: Size;
  arrowOffset: number;
  area: Size;
  /** The area without its margins. */
  usable: Size;
}

export interface Choice {
  side: Side;
  /** Absent where the choice says nothing about flipping. */
  flip?: { axis: Axis; isFlipped: boolean };
}

interface Rule {
  axis: Axis;
  preferred?: Side;
  /** Goes to the opposite side when the preferred one is too small, even if that is smaller but can be used. */
  flips?: boolean;
}

const AXES = {
  vertical: { sides: ['Top', 'Bottom'], along: 'height', across: 'width' },
  horizontal: { sides: ['Left', 'Right'], along: 'width', across: 'height' },
} as const;

const OPPOSITE = { Top: 'Bottom', Bottom: 'Top', Left: 'Right', Right: 'Left' } as const;

const RULES: Record<Exclude<PlacementType, Side | 'Auto'>, Rule> = {
  Vertical: { axis: 'vertical' },
  VerticalPreferredTop: { axis: 'vertical', preferred: 'Top' },
  VerticalPreferedTop: { axis: 'vertical', preferred: 'Top' },
  VerticalPreferredBottom: { axis: 'vertical', preferred: 'Bottom' },
  VerticalPreferedBottom: { axis: 'vertical', preferred: 'Bottom' },
  PreferredTopOrFlip: { axis: 'vertical', preferred: 'Top', flips: true },
  PreferredBottomOrFlip: { axis: 'vertical', preferred: 'Bottom', flips: true },
  Horizontal: { axis: 'horizontal' },
  HorizontalPreferredLeft: { axis: 'horizontal', preferred: 'Left' },
  HorizontalPreferedLeft: { axis: 'horizontal', preferred: 'Left' },
  HorizontalPreferredRight: { axis: 'horizontal', preferred: 'Right' },
  HorizontalPreferedRight: { axis: 'horizontal', preferred: 'Right' },
  PreferredLeftOrFlip: { axis: 'horizontal', preferred: 'Left', flips: true },
  PreferredRightOrFlip: { axis: 'horizontal', preferred: 'Right', flips: true },
};

/** In pixels. With less of it in sight, nobody could use a popover that is larger. */
const LEAST_USABLE = { width: 300, height: 150 };

/** Undefined where the sizes allow no decision. */
function chooseSide(placement: PlacementType, room: Room, isRTL: boolean): Choice | undefined {
  const mirror = (side: Side) =>
    isRTL && AXES.horizontal.sides.some((each) => each === side) ? OPPOSITE[side] : side;
  if (isSide(placement) && isUsable(mirror(placement), room)) {
    return { side: placement };
  }
  const isFree = placement === 'Auto' || isSide(placement);
  const choice = isFree ? chooseFreely(room) : follow(RULES[placement], room);
  return choice && { ...choice, side: mirror(choice.side) };
}

function isSide(placement: PlacementType): placement is Side {
  return placement in OPPOSITE;
}

function isUsable(side: Side, room: Room): boolean {
  const axis = side === 'Left' || side === 'Right' ? 'horizontal' : 'vertical';
  const { along } = AXES[axis];
  return (
    room.popover[along] === 0 ||
    room.spaces[side] >= Math.min(needed(axis, room), LEAST_USABLE[along])
  );
}

function follow({ axis, preferred, flips }: Rule, room: Room): Choice {
  if (preferred && room.spaces[preferred] > needed(axis, room)) {
    return { side: preferred, flip: { axis, isFlipped: false } };
  }
  if (preferred && flips) {
    const opposite = OPPOSITE[preferred];
    const isFlipped = isUsable(opposite, room) || room.spaces[opposite] > room.spaces[preferred];
    return { side: isFlipped ? opposite : preferred, flip: { axis, isFlipped } };
  }
  const [first, second] = AXES[axis].sides;
  return { side: room.spaces[first] > room.spaces[second] ? first : second };
}

/** The longer axis of the area is tried first. */
function chooseFreely(room: Room): Choice | undefined {
  const isLandscape = room.area.width > room.area.height;
  const order: Axis[] = isLandscape ? ['horizontal', 'vertical'] : ['vertical', 'horizontal'];
  const axis = order.find((each) =>
    AXES[each].sides.some((side) => needed(each, room) <= room.spaces[side]),
  );
  return axis ? follow({ axis }, room) : chooseLeastCut(room);
}

/** Where it fits nowhere: the side that shows most of it. */
function chooseLeastCut(room: Room): Choice | undefined {
  if (!(room.popover.width * room.popover.height > 0)) {
    return undefined;
  }
  const vertical = bestOf('vertical', room);
  const horizontal = bestOf('horizontal', room);
  const isVertical =
    vertical.shown === horizontal.shown
      ? room.area.height > room.area.width
      : vertical.shown > horizontal.shown;
  return { side: (isVertical ? vertical : horizontal).side };
}

function bestOf(axis: Axis, { popover, usable, spaces }: Room): { side: Side; shown: number } {
  const { sides, across } = AXES[axis];
  const breadth = Math.min(popover[across], usable[across]);
  const [first, second] = sides.map((side) => ({ side, shown: breadth * spaces[side] }));
  return first.shown >= second.shown ? first : second;
}

function needed(axis: Axis, room: Room): number {
  return room.popover[AXES[axis].along] + room.arrowOffset;
}

export default chooseSide;
